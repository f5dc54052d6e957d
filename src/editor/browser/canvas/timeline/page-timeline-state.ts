import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { isRecord } from '../../../../base/common/is-record.ts';
import type { TimelineEditorState } from '../../../../pages/common/timeline/timeline-editor-state.ts';
import type { TimelineKeyframe } from '../../../../pages/common/timeline/timeline-keyframe.ts';
import { Widget } from '../../../../pages/common/widgets/widget.ts';
import { isInPlace } from '../../../../project/common/model/children.ts';
import { isFlag, isNumber } from '../../../../ui/browser/view-state.ts';
import type { FlowTabState } from '../flow-tab-state.ts';
import { getPageTree } from '../structure/page-tree.ts';
import { clampTo, snapToTicks } from './keyframe-times.ts';

export const TIMELINE_X_OFFSET = 10;
/** Of the ruler. */
export const TIMELINE_HEIGHT = 40;
export const ROW_HEIGHT = 20;
const MARGIN = 10;

/** The animation of one page while it is edited: where it stands, and how its timeline is looked at. Times are seconds. */
export class PageTimelineEditorState implements TimelineEditorState {
    isEditorActive = false;
    position = 0;
    readonly duration = 60;
    scrollLeft = 0;
    scrollTop = 0;
    /** Pixels a second. */
    secondToPx = 200;
    private keyframes: readonly TimelineKeyframe[] = [];
    /** Of the drawing, once it is shown. */
    width: number | undefined = undefined;
    height = 0;

    constructor(readonly tabState: FlowTabState) {
        makeObservable<this, 'keyframes' | 'selection'>(this, {
            isEditorActive: observable,
            position: observable,
            scrollLeft: observable,
            scrollTop: observable,
            secondToPx: observable,
            keyframes: observableRef,
            width: observable,
            height: observable,
            selectedKeyframes: computed,
            selection: computed,
            setPosition: action,
            selectKeyframes: action,
            scrollTo: action,
            zoomAt: action
        });
    }

    /** The page's widgets, as far as the branches around them are open. */
    get rows(): readonly Widget[] {
        return getPageTree(this.tabState).allRows.map(({ object }) => object).filter(object => object instanceof Widget);
    }

    get selectedKeyframes(): readonly TimelineKeyframe[] {
        return this.keyframes.filter(isInPlace);
    }

    private get selection(): ReadonlySet<TimelineKeyframe> {
        return new Set(this.selectedKeyframes);
    }

    isSelected(keyframe: TimelineKeyframe): boolean {
        return this.selection.has(keyframe);
    }

    /** The rows in view, with their places. */
    get shownRows(): { widget: Widget; row: number }[] {
        const first = Math.floor(this.scrollTop / ROW_HEIGHT);
        const count = Math.ceil(Math.max(this.height - TIMELINE_HEIGHT, 0) / ROW_HEIGHT) + 1;
        return this.rows.slice(first, first + count).map((widget, index) => ({ widget, row: first + index }));
    }

    /** Whether a part of the timeline is in view, or so near that its border is. */
    isShown(start: number, end: number): boolean {
        return this.positionToPx(end) >= this.scrollLeft - MARGIN && this.positionToPx(start) <= this.scrollLeft + (this.width ?? 0) + MARGIN;
    }

    /** What was stored, where it can be used. */
    load(saved: unknown): void {
        if (!isRecord(saved)) return;
        if (isFlag(saved.isEditorActive)) this.isEditorActive = saved.isEditorActive;
        if (isNumber(saved.position)) this.position = clampTo(saved.position, 0, this.duration);
        if (isNumber(saved.secondToPx) && saved.secondToPx > 0) this.secondToPx = saved.secondToPx;
        if (isNumber(saved.scrollLeft)) this.scrollLeft = Math.max(saved.scrollLeft, 0);
    }

    save() {
        const { isEditorActive, position, secondToPx, scrollLeft } = this;
        return { isEditorActive, position, secondToPx, scrollLeft };
    }

    positionToPx = (position: number): number => TIMELINE_X_OFFSET + position * this.secondToPx;
    pxToPosition = (x: number): number => (x - TIMELINE_X_OFFSET) / this.secondToPx;

    get timelineWidth(): number {
        return this.positionToPx(this.duration) + TIMELINE_X_OFFSET;
    }

    /** Between the finer ticks, to which all times snap. */
    get step(): number {
        return this.secondToPx > 600 ? 0.01 : 0.1;
    }

    snap(position: number): number {
        return snapToTicks(position, this.step, this.duration);
    }

    setPosition(position: number): void {
        this.position = this.snap(clampTo(position, 0, this.duration));
    }

    /** The widgets of the keyframes are selected with them. */
    selectKeyframes(keyframes: readonly TimelineKeyframe[], position?: number): void {
        this.keyframes = keyframes;
        if (position !== undefined) this.position = position;
        this.tabState.selectObjects(keyframes);
    }

    scrollTo(left: number): void {
        const last = this.width === undefined ? Infinity : Math.max(this.timelineWidth - this.width, 0);
        this.scrollLeft = clampTo(left, 0, last);
    }

    /** The time under the pointer, which is this far from the left, stays there. */
    zoomAt(x: number, isIn: boolean): void {
        const before = this.secondToPx;
        if (isIn && before < 2000) this.secondToPx = Math.round(before * 1.2);
        if (!isIn && before > 50) this.secondToPx = Math.round(before / 1.2);
        this.scrollTo(((this.scrollLeft + x) * this.secondToPx) / before - x);
    }
}
