/*
 * Puts copied components on a canvas and gives each a fitting place, for both pasting and
 * duplicating. Pasted text is first read as a flow fragment; what can't be read so goes to the
 * project's general paste. Both ways into the flow run through addCopies, which takes components
 * paired with offsets, moves them within one undo group and then selects them. The offset is
 * worked out right after a component is added, since it depends on the container that it came
 * into. Pasting and duplicating also record what they made, so that a later paste can look for a
 * copy around the selection.
 */
import { rectIntersection } from '../../../base/common/geometry.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import type { Point } from '../../../pages/common/drawing/transform.ts';
import { FlowFragment } from '../../../pages/common/flows/flow-fragment.ts';
import { BESIDE, besideOthers, moveComponents } from '../../../pages/common/flows/uncover.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { clipboardDataToObject, objectsOf } from '../../../project/common/clipboard/clipboard-data.ts';
import { findCopyAround, rememberCopies, rememberPasted } from '../../../project/common/clipboard/copies.ts';
import { canPasteInto, copyProjectEditorDataToClipboard, pasteText } from '../../../project/common/clipboard/project-clipboard.ts';
import { getParent } from '../../../project/common/model/object-tree.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import type { FlowObject, FlowTabState } from './flow-tab-state.ts';
import { getBoundingRectOf, getObjectBoundingRect } from './object-rects.ts';
import { placeWhenDrawn } from './place-when-drawn.ts';

export const canPaste = ({ flow }: EditorFlowContext): boolean => canPasteInto(flow);

/**
 * An empty list leaves the clipboard as it was, rather than replacing its content with nothing.
 */
export function copyObjects({ flow }: EditorFlowContext, objects: readonly FlowObject[]): void {
    if (objects.length) copyProjectEditorDataToClipboard(flow.objectsToClipboardData(objects));
}

/** Components come near what is selected, and into view; pages, variables and the like go where they belong. */
export function pasteFromClipboard({ projectStore, flow, tabState }: EditorFlowContext, text: string): void {
    // A fragment is tried first, because only components get a place on the canvas. The text is
    // passed on with it, as pasteFragment needs it to look up and to remember copies.
    const fragment = readFragment(projectStore, text);
    if (fragment) pasteFragment(tabState, fragment, text);
    else projectStore.navigation?.showObjects(pasteText(projectStore, flow, text));
}

/**
 * Returns the added components, which may be moved once more after they are drawn. Without the
 * text, earlier copies are neither looked up nor remembered, and the fragment goes by the
 * selection alone.
 */
export function pasteFragment(tabState: FlowTabState, fragment: FlowFragment, text?: string): readonly Component[] {
    const { flow } = tabState;
    // Just the first selected object decides where the fragment goes, however many are selected.
    const [selected] = tabState.selectedObjects;
    // When the selection is in an earlier copy of this same text, the new one goes into the parent
    // of that copy, so repeated pastes stand next to each other instead of nesting.
    const copy = selected && text && findCopyAround(text, selected);
    const pasted = addCopies(tabState, () => {
        const components = FlowFragment.paste(getProjectStore(flow), flow, fragment, copy ? getParent(copy) : selected);
        const toPlace = isPiece(components) || !haveRects(components) ? besideOthers(components, { x: 0, y: 0 }) : toMiddle(tabState, components);
        return components.map(component => [component, toPlace]);
    });
    // Without known sizes no middle can be computed, so the offset inside addCopies started from
    // zero. The centering is made up for here, once the components have been drawn. Pieces are
    // left out, as their parts must keep their places relative to the page.
    if (!isPiece(pasted) && !haveRects(pasted))
        placeWhenDrawn(pasted, moved => {
            // Computed once for the whole set, so that the components keep their distances. With
            // left 10, x 30 and moved.x 5, a component goes to 45.
            const { x, y } = toMiddle(tabState, pasted);
            return ({ relativePosition: { left, top } }) => ({ x: left + x + moved.x, y: top + y + moved.y });
        });
    if (text) rememberPasted(text, pasted);
    return pasted;
}

/**
 * True for an empty list too, so a paste that adds nothing doesn't wait for a drawing.
 */
const haveRects = (components: readonly Component[]) => components.every(({ isRectKnown }) => isRectKnown);

/** Widgets with the steps that belong to them: these stand beside the page, and those on it, only where they stood. */
const isPiece = (components: readonly Component[]) => new Set(components.map(component => component instanceof Widget)).size > 1;

/** Each copy stands a little beside its original, in the same container. */
export function duplicateObjects({ projectStore, flow, tabState }: EditorFlowContext): void {
    // Relies on one order throughout: the component at an index of the fragment is the copy of the
    // original at that index. Container, offset and remembered pair are all found by that index.
    const { selectedObjects } = tabState;
    const originals = FlowFragment.componentsOf(flow, selectedObjects);
    // Ends before the undo group, so a selection without components changes nothing.
    if (!originals.length) return;
    const fragment = FlowFragment.toJS(flow, selectedObjects);
    const copies = addCopies(tabState, () => {
        const components = FlowFragment.add(projectStore, flow, fragment, index => getParent(originals[index]!));
        return components.map((component, index) => [component, toOriginal(component, originals[index]!)]);
    });
    rememberCopies(originals.map(({ objID }) => objID), copies);
}

const readFragment = (store: ProjectStore, text: string) => FlowFragment.from(store, objectsOf(clipboardDataToObject(store, text)));

/**
 * In the same container the fixed step is enough. In another one, positions count from another
 * origin, so the distance between the absolute positions is added: with the copy at (40, 30) and
 * the original at (100, 80), the offset is (60, 50) plus BESIDE.
 */
function toOriginal(copy: Component, original: Component): Point {
    if (getParent(copy) === getParent(original)) return BESIDE;
    // What a list repeats is alone there.
    const [from, to] = [copy.absolutePositionPoint, original.absolutePositionPoint];
    return { x: to.x - from.x + BESIDE.x, y: to.y - from.y + BESIDE.y };
}

/** Moves each copy from where its original stands in its container, all in one undo step, and selects them. */
function addCopies(tabState: FlowTabState, add: () => [Component, Point][]): readonly Component[] {
    // Adding and moving share the group, so that one undo takes both back. The callback runs
    // inside it and must do its adding there, not before.
    const added = getProjectStore(tabState.flow).undoManager.inGroup(() =>
        add().map(([component, offset]) => {
            moveComponents([component], offset);
            return component;
        })
    );
    // When nothing was added, the selection stays as it is.
    if (added.length) tabState.selectAdded(added);
    return added;
}

/** From where the components are to the middle of what is in view, of the page or of the widget that they all came into. */
function toMiddle({ transform }: FlowTabState, components: readonly Component[]): Point {
    // Returns an offset, not a position. All components get the same one, so their arrangement is
    // kept.
    const [first] = components;
    if (!first) return { x: 0, y: 0 };
    const view = transform.clientToPageRect(transform.clientRect);
    const { componentAround: holder } = first;
    // The holder counts only if all components share it; with different holders, or none, the view
    // alone is the area.
    const holderRect = holder && components.every(({ componentAround }) => componentAround === holder) ? getObjectBoundingRect(holder) : view;
    // A holder that is scrolled out of view has no visible part, so its whole rectangle is used
    // and the components still land inside it.
    const area = rectIntersection(view, holderRect) ?? holderRect;

    const { left, top, width, height } = getBoundingRectOf(components);
    // For an area from 0 with width 400 and components from 20 with width 100, x is 0 + 150 - 20 =
    // 130: they then start at 150, with 150 free on both sides. Rounding keeps the offset whole.
    const toCenter = { x: Math.round(area.left + (area.width - width) / 2 - left), y: Math.round(area.top + (area.height - height) / 2 - top) };
    return besideOthers(components, toCenter);
}
