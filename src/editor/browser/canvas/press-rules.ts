/*
 * Decides which gesture a press on the canvas begins. The facts about the press are gathered once,
 * then tried against an ordered table of rules, and the first that fits creates the mouse handler.
 * Some rules also change the selection on the way, and a press may end there without any handler.
 * Since several rules can fit the same press, their order is part of the behaviour.
 */
import { RESIZE_HANDLES, type ResizeHandleType } from '../../../pages/common/drawing/resize-rect.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import { getHitConnector } from './gestures/connection-line-mouse-handler.tsx';
import { DragMouseHandler } from './gestures/drag-mouse-handler.ts';
import { LVGLPanMouseHandler } from './gestures/lvgl-pan-mouse-handler.ts';
import type { MouseHandler } from './gestures/mouse-handler.ts';
import { MoveConnectionLinesMouseHandler } from './gestures/move-connection-lines-mouse-handler.ts';
import { NewConnectionLineMouseHandler } from './gestures/new-connection-line-mouse-handler.ts';
import { PanMouseHandler } from './gestures/pan-mouse-handler.ts';
import { ResizeMouseHandler } from './gestures/resize-mouse-handler.ts';
import { RubberBandSelectionMouseHandler } from './gestures/rubber-band-selection-mouse-handler.tsx';
import { buttonsOf, isCommandHeld, PRIMARY_BUTTON } from '../../../ui/browser/keys-and-buttons.ts';
import { findScrollable, type HitTestResult } from './hit-test.ts';
import { WidgetTimelinePathEditorHandler } from './timeline/widget-timeline-path-editor-handler.ts';
import { getMoveable } from './view/view-state.ts';
import { COVER } from './view/view-wheel.ts';

/** A hand that has carried the page this far, in pixels, wants no menu. */
export const LONGEST_WITH_MENU = 10;

interface Press {
    context: EditorFlowContext;
    /**
     * Buttons and modifier keys are read from here, by the rules as well as by what they begin.
     */
    event: PointerEvent;
    /** What is pressed; nothing on the empty canvas. */
    hit: HitTestResult | undefined;
    /**
     * Not necessarily the target of the event: it may be what lies under the wheel's cover.
     */
    target: Element;
    /** The mark under the pointer, by its class in the selection. */
    isOn(part: string): boolean;
}

interface PressRule {
    /**
     * Any truthy value fits. Several of these run for one press, so they just look; changes to the
     * selection belong in begin.
     */
    when(press: Press): unknown;
    /** Nothing: the press does no more than select. */
    begin(press: Press): MouseHandler | undefined;
}

/** What a press begins: the first rule that fits decides. */
const RULES: readonly PressRule[] = [
    { when: ({ event }) => buttonsOf(event) !== PRIMARY_BUTTON && event.altKey, begin: scrollOrPan },
    { when: ({ event }) => buttonsOf(event) !== PRIMARY_BUTTON || event.altKey, begin: () => new PanMouseHandler() },
    { when: ({ isOn }) => isOn('_ResizeHandle'), begin: resize },
    { when: ({ target }) => pathHandleOf(target), begin: ({ target }) => new WidgetTimelinePathEditorHandler(pathHandleOf(target)!) },
    { when: ({ isOn, event }) => isOn('') && !isOn('_Connector') && !addsToSelection(event), begin: drag },
    { when: ({ hit }) => hit?.connectionOutput, begin: press => drawLine(press, 'source') },
    { when: ({ hit }) => hit?.connectionInput, begin: press => drawLine(press, 'target') },
    { when: ({ hit }) => hit, begin: selectAndDrag },
    { when: () => true, begin: () => new RubberBandSelectionMouseHandler() }
];

/**
 * Looks at the element and its ancestors, so a press on a part inside a handle counts, too.
 * Without a handle, or without its id, the rule doesn't fit.
 */
function pathHandleOf(target: Element): string | undefined {
    return target.closest<SVGElement>(`.${WidgetTimelinePathEditorHandler.CLASS_NAME}`)?.dataset.handleId;
}

export function chooseMouseHandler(context: EditorFlowContext, event: PointerEvent): MouseHandler | undefined {
    const target = findTarget(event);
    const point = context.viewState.transform.pointerEventToPagePoint(event);
    const press: Press = {
        context,
        event,
        target,
        hit: buttonsOf(event) === PRIMARY_BUTTON ? context.document.objectFromPoint(point) : undefined,
        // The part is added to the class name: '_Connector' asks for a connector pulled beside the
        // frame, '' for the selection itself. Ancestors count, so what stands within the selection
        // answers to '' as well; that is why resize handles come before dragging, and why the drag
        // rule leaves connectors out.
        isOn: part => target.closest(`.Brivon_FlowEditorSelection${part}`) !== null
    };
    // The last rule fits every press, so one is always found. With Shift held on a selected
    // widget, the drag rule is passed over and the press reaches the rules for what was hit, where
    // it can be deselected.
    return RULES.find(({ when }) => when(press))!.begin(press);
}

function scrollOrPan({ context, event }: Press): MouseHandler {
    // A scrollable widget under the pointer is scrolled; elsewhere the page moves.
    const widget = findScrollable(context, event);
    return widget ? new LVGLPanMouseHandler(widget) : new PanMouseHandler();
}

/** While the wheel turns, a cover lies over what the user sees and presses. */
function findTarget({ target, clientX, clientY }: PointerEvent): Element {
    const element = target as Element;
    if (!element.classList.contains(COVER)) return element;
    // The browser lists elements from the topmost down, so this is the first one below the cover
    // that stands in the same parent. If there is none, the cover remains the target.
    return document.elementsFromPoint(clientX, clientY).find(other => other !== element && element.parentElement!.contains(other)) ?? element;
}

function resize({ target }: Press): MouseHandler | undefined {
    const { handle } = (target as HTMLElement).dataset;
    // An unknown handle name gives no handler, and the press ends there, as later rules aren't
    // tried any more.
    return RESIZE_HANDLES.includes(handle as ResizeHandleType) ? new ResizeMouseHandler(handle as ResizeHandleType) : undefined;
}

function drag({ context: { viewState } }: Press): MouseHandler | undefined {
    // A selection in which nothing can be moved begins no drag.
    return getMoveable(viewState.selectedObjects).length ? new DragMouseHandler() : undefined;
}

/** Shift takes the lines that are there to another connector. */
function drawLine({ hit, event }: Press, side: 'source' | 'target'): MouseHandler | undefined {
    const connector = getHitConnector(hit, side);
    if (!connector) return undefined;
    return event.shiftKey ? new MoveConnectionLinesMouseHandler(connector, side) : new NewConnectionLineMouseHandler(connector, side);
}

/** Shift and Ctrl, or ⌘, add to the selection or take from it. */
export const addsToSelection = (event: PointerEvent): boolean => event.shiftKey || isCommandHeld(event);

function selectAndDrag(press: Press): MouseHandler | undefined {
    const { viewState } = press.context;
    // The rule that leads here has made sure that something was hit.
    const { object } = press.hit!;
    // A plain press leaves just this object selected; with a modifier it changes sides and the
    // others stay as they are.
    if (!addsToSelection(press.event)) viewState.selectObjects([object]);
    else if (viewState.isObjectSelected(object)) viewState.deselectObject(object);
    else viewState.selectObject(object);
    // Comes after the change, because the drag looks at the new selection. If a press with Shift
    // deselects one of three widgets, the other two can still be dragged; if it was the only one,
    // nothing begins.
    return drag(press);
}
