import { action, autorun, computed, makeObservable, observableRef, reaction, runInAction, untracked } from 'mobx';
import { Component } from '../../../pages/common/components/component.ts';
import { Transform } from '../../../pages/common/drawing/transform.ts';
import { ComponentGroup } from '../../../pages/common/flows/component-group.ts';
import { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import type { FlowFragment } from '../../../pages/common/flows/flow-fragment.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { getClassInfo, getParent, isProperAncestor, type QelNode } from '../../../project/common/model/object-tree.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { UIState } from '../../../project/common/store/ui-state.ts';
import type { EditorState } from '../session/editors/editor-registry.ts';
import { pasteFragment } from './clipboard.ts';
import { type Face, recallSelection, rememberSelection } from './view/remembered-selection.ts';
import { getCenter, recallTimeline, recallView, type RememberedView, rememberTimeline, rememberView } from './view/remembered-view.ts';
import { PageTimelineEditorState } from './timeline/page-timeline-state.ts';

/** Milliseconds. */
const REMEMBERED_AFTER = 500;

/** What can be selected on a canvas. */
export type FlowObject = Component | ConnectionLine | ComponentGroup;

export const isFlowObject = (object: unknown): object is FlowObject =>
    object instanceof Component || object instanceof ConnectionLine || object instanceof ComponentGroup;

/** How far the user is with a page or action: the part that is in view, and what is selected. */
export class FlowTabState implements EditorState {
    /** The canvas's element has this id. */
    readonly containerId = crypto.randomUUID();
    transform = new Transform();
    /** The canvas brings the selection into view as soon as it can. */
    isSelectionToBeShown = false;
    /** Nobody has seen the flow yet. */
    isNew: boolean;
    /** Each face of a page has its own; on the front only widgets count. */
    private selections: Record<Face, readonly FlowObject[]> = { front: [], back: [] };
    /** The animation of a page; where flows run. */
    readonly timeline?: PageTimelineEditorState;

    constructor(readonly flow: Flow) {
        this.resetTransform();
        const view = recallView(flow);
        this.isNew = !view;
        if (view) this.transform.set(view);
        if (flow instanceof Page && hasFlowSupport(flow)) {
            this.timeline = new PageTimelineEditorState(this);
            this.timeline.load(recallTimeline(flow));
        }
        makeObservable<this, 'selections'>(this, {
            transform: observableRef,
            isSelectionToBeShown: observableRef,
            selections: observableRef,
            selectedObjects: computed,
            selectObjects: action,
            selectObjectsAndEnsureVisible: action,
            selectAdded: action,
            selectionShown: action
        });
        if (!this.isRunning) this.selections = { front: this.findAllShown(recallSelection(flow, 'front')), back: this.findAllShown(recallSelection(flow, 'back')) };
    }

    /** The page as its device shows it, without the flow. All pages of a project show the same face; there is another one for the debugger. */
    get frontFace(): boolean {
        return this.flow instanceof Page && (this.uiState?.[this.shownFace] ?? false);
    }

    private get shownFace(): 'pageRuntimeFrontFace' | 'pageEditorFrontFace' {
        return this.isRunning ? 'pageRuntimeFrontFace' : 'pageEditorFrontFace';
    }

    /** The flow can't be seen on the front face: that gives way to it. */
    private showFlow(): void {
        if (this.uiState) this.uiState[this.shownFace] = false;
    }

    private get uiState(): UIState | undefined {
        return getProjectStore(this.flow).uiStateStore;
    }

    private get isRunning(): boolean {
        return getProjectStore(this.flow).runtime !== undefined;
    }

    /** Where the user selects. */
    private get face(): Face {
        return this.frontFace ? 'front' : 'back';
    }

    get selectedObjects(): readonly FlowObject[] {
        return this.selectedOn(this.face);
    }

    /** What was deleted meanwhile is selected no more, until undoing brings it back. */
    private selectedOn(face: Face): readonly FlowObject[] {
        const { _objectsMap } = getProject(this.flow);
        return this.selections[face].filter(object => _objectsMap.get(object.objID) === object && (face === 'back' || object instanceof Widget));
    }

    /** Objects that the canvas doesn't draw, such as an input, stand for what is around them; the screen of an LVGL page stands for the page. */
    selectObjects(objects: readonly QelNode[]): void {
        const found = this.findAllShown(objects);
        if (found.length || objects.every(object => this.findShown(object) === this.flow)) this.selections = { ...this.selections, [this.face]: found };
    }

    selectObjectsAndEnsureVisible(objects: readonly QelNode[]): void {
        const isOnFrontFace = objects.every(object => object === this.flow);
        if (!isOnFrontFace) this.showFlow();
        this.selectObjects(objects);
        this.isSelectionToBeShown = true;
    }

    selectAdded(components: readonly Component[]): void {
        if (components.some(component => !(component instanceof Widget))) this.showFlow();
        this.selectObjects(components);
    }

    /** What a double click does: it opens the selected object, or brings the page back where nothing is selected. False: there is nothing to open. */
    openSelection(): boolean {
        const [object, ...others] = this.selectedObjects;
        const { open } = object ? getClassInfo(object) : {};
        if (!object) this.resetTransform();
        else if (others.length > 0 || !open) return false;
        else open(object);
        return true;
    }

    pasteFragment(fragment: FlowFragment, text?: string): readonly Component[] {
        return pasteFragment(this, fragment, text);
    }

    selectionShown(): void {
        this.isSelectionToBeShown = false;
    }

    /** The whole page in the middle, in its own size. */
    resetTransform(): void {
        this.transform.set({ scale: 1 });
        this.centerView();
    }

    centerView(): void {
        this.transform.set({ translate: getCenter(this.flow, this.transform.scale) });
    }

    /** While the canvas is there, pages share their zoom, and the view is remembered; that of a run goes with the run. */
    keepView(): () => void {
        const stops = [this.shareZoom(), ...(this.isRunning ? [] : [this.keepPlace()])];
        return () => stops.forEach(stop => stop());
    }

    private shareZoom(): () => void {
        const { uiState } = this;
        const isShared = () => this.flow instanceof Page && uiState?.globalFlowZoom;
        const stopFollowing = autorun(() => {
            const zoom = isShared() ? uiState!.flowZoom : undefined;
            if (zoom) untracked(() => this.zoomTo(zoom));
        });
        const stopSharing = reaction(
            () => this.transform.scale,
            scale => void (isShared() && runInAction(() => (uiState!.flowZoom = scale)))
        );
        return () => {
            stopFollowing();
            stopSharing();
        };
    }

    /** Remembers what is in view, and where the animation stands. */
    private keepPlace(): () => void {
        const { timeline } = this;
        const getView = () => ({ translate: this.transform.translate, scale: this.transform.scale });
        const keep = (view: RememberedView) => {
            this.isNew = false;
            rememberView(this.flow, view);
        };
        const stopView = reaction(getView, keep, { delay: REMEMBERED_AFTER });
        const stopAnimation = reaction(() => timeline?.save(), state => state && rememberTimeline(this.flow, state), { delay: REMEMBERED_AFTER });
        return () => {
            stopView();
            stopAnimation();
            if (timeline) rememberTimeline(this.flow, timeline.save());
            keep(getView());
        };
    }

    /** While the flow is edited, its selection is remembered. */
    keepSelection(): () => void {
        const getSelections = () => ({ front: this.selectedOn('front'), back: this.selectedOn('back') });
        const keep = () => rememberSelection(this.flow, getSelections());
        const stop = reaction(getSelections, keep, { delay: REMEMBERED_AFTER });
        return () => {
            stop();
            keep();
        };
    }

    /** About the middle of the view. */
    zoomTo(scale: number): void {
        const { translate, scale: before } = this.transform;
        if (scale !== before) this.transform.set({ scale, translate: { x: (translate.x * scale) / before, y: (translate.y * scale) / before } });
    }

    private findAllShown(objects: readonly QelNode[]): readonly FlowObject[] {
        return [...new Set(objects.map(object => this.findShown(object)).filter(isFlowObject))];
    }

    private findShown(object: QelNode): FlowObject | Flow | undefined {
        for (let node: QelNode | undefined = object; node; node = getParent(node)) {
            if (!isFlowObject(node)) continue;
            if (!isProperAncestor(node, this.flow)) return undefined;
            return getClassInfo(node).isInseparable?.(node) ? this.flow : node;
        }
        return undefined;
    }
}
