/*
 * Turns a press on the timeline, its moves and its release into one of four things: the needle is
 * moved, a band is drawn, a row's widget is selected, or selected keyframes are shifted or
 * resized. `down` stores what `hitTest` found, `move` acts on it, and `up` finishes and clears it
 * for the next press. Times are written through the project store within one undo group, while
 * selection and position go straight to the `PageTimelineEditorState`. Each move starts from the
 * times saved at the press, so rounding doesn't add up over a drag.
 */
import { makeObservable, observableRef, runInAction } from 'mobx';
import { rectContains } from '../../../../base/common/geometry.ts';
import type { Point } from '../../../../pages/common/drawing/transform.ts';
import type { TimelineKeyframe } from '../../../../pages/common/timeline/timeline-keyframe.ts';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';
import type { UndoGroup } from '../../../../project/common/undo/undo-manager.ts';
import { clampTo, getMaxDelta, getMinDelta, type KeyframeDragMode, roundPosition } from './keyframe-times.ts';
import type { PageTimelineEditorState } from './page-timeline-state.ts';
import { canBeEdited, getPointRect, hitTest, type TimelineHit } from './timeline-hit-test.ts';

interface KeyframeDrag {
    mode: KeyframeDragMode;
    keyframe: TimelineKeyframe;
    /** The time under the pointer at the press. */
    from: number;
    /** The selected keyframes as they were then. */
    before: readonly { keyframe: TimelineKeyframe; start: number; end: number }[];
    /**
     * Both limits are found once, at the press, and hold for the whole selection, so all its
     * keyframes are shifted by the same delta.
     */
    minDelta: number;
    maxDelta: number;
}

/** What a press on the timeline begins. Points are those of the drawing. */
export class TimelineDrag {
    /**
     * Replaced as a whole on each move, so observing the reference is enough.
     */
    band: ObjectRect | undefined = undefined;
    #hit: TimelineHit | undefined;
    #start: Point = { x: 0, y: 0 };
    #keyframes: KeyframeDrag | undefined;
    /**
     * Opened by the first move of keyframes, so a press alone opens no group.
     */
    #undoGroup: UndoGroup | undefined;

    constructor(private readonly timeline: PageTimelineEditorState) {
        makeObservable(this, { band: observableRef });
    }

    down(point: Point, isAdding: boolean): void {
        const { timeline } = this;
        const hit = (this.#hit = hitTest(timeline, point));
        // Has to be set before `#takeKeyframes`, which works out the pressed time from it.
        this.#start = point;
        if ('keyframe' in hit) return this.#takeKeyframes(hit, isAdding);
        if (hit.mode === 'timeline-position') return this.move(point);
        // This also replaces the selected objects with none, so the widget of the row has to be
        // selected after it.
        timeline.selectKeyframes([]);
        if (hit.mode === 'row') timeline.tabState.selectObjects([hit.widget]);
    }

    move(point: Point): void {
        const { timeline } = this;
        if (this.#hit?.mode === 'timeline-position') timeline.setPosition(timeline.pxToPosition(point.x + timeline.scrollLeft));
        else if (this.#hit?.mode === 'rubber-band') {
            const { x, y } = this.#start;
            // The pointer may go left or up from the press: from (50, 60) to (20, 100) gives left
            // 20, top 60, width 30 and height 40.
            const band = { left: Math.min(x, point.x), top: Math.min(y, point.y), width: Math.abs(x - point.x), height: Math.abs(y - point.y) };
            runInAction(() => (this.band = band));
        } else if (this.#keyframes) this.#moveKeyframes(this.#keyframes, timeline.pxToPosition(point.x + timeline.scrollLeft));
    }

    /** Also at Escape: what was moved stays there. All of it is one undo step. */
    up(): void {
        if (this.band) this.#selectInside(this.band);
        // Compared with the press, not with the last move: keyframes that were dragged away and
        // back count as unmoved, and their group is cancelled.
        const isMoved = this.#keyframes?.before.some(({ keyframe, start, end }) => keyframe.start !== start || keyframe.end !== end);
        if (isMoved) this.#undoGroup?.close();
        else this.#undoGroup?.cancel();
        this.#undoGroup = this.#keyframes = this.#hit = undefined;
        runInAction(() => (this.band = undefined));
    }

    #takeKeyframes({ mode, keyframe }: { mode: KeyframeDragMode; keyframe: TimelineKeyframe }, isAdding: boolean): void {
        const { timeline } = this;
        const { selectedKeyframes: selected } = timeline;
        const isSelected = selected.includes(keyframe);
        // A keyframe that is deselected here is missing from `before`, so moves that follow change
        // nothing. When no other is left, the position stays where it was.
        if (isAdding && isSelected) {
            const others = selected.filter(other => other !== keyframe);
            timeline.selectKeyframes(others, others.at(-1)?.end);
        } else if (isAdding) timeline.selectKeyframes([...selected, keyframe], keyframe.end);
        else if (!isSelected) timeline.selectKeyframes([keyframe], keyframe.end);
        // Read again, as the selection may just have changed. A plain press on a selected keyframe
        // keeps the others selected, so that they can be dragged together.
        const moving = timeline.selectedKeyframes;
        this.#keyframes = {
            mode,
            keyframe,
            from: timeline.pxToPosition(this.#start.x + timeline.scrollLeft),
            before: moving.map(keyframe => ({ keyframe, start: keyframe.start, end: keyframe.end })),
            minDelta: getMinDelta(moving, mode),
            maxDelta: getMaxDelta(moving, mode, timeline.duration)
        };
    }

    /** The edge that was taken comes to a tick; the others keep their distance from it. */
    #moveKeyframes({ mode, keyframe, from, before, minDelta, maxDelta }: KeyframeDrag, position: number): void {
        const { timeline } = this;
        const taken = before.find(moving => moving.keyframe === keyframe);
        if (!taken) return;
        const edge = mode === 'keyframe-start' ? taken.start : taken.end;
        // A keyframe from 3 to 4 that is dragged from 3.5 to 2.87 has its end at 3.37, which snaps
        // to 3.4. The delta is -0.6, and the keyframe goes to 2.4-3.4.
        const delta = clampTo(timeline.snap(position - from + edge) - edge, minDelta, maxDelta);
        const store = getProjectStore(keyframe);
        this.#undoGroup ??= store.undoManager.openGroup();
        for (const { keyframe, start, end } of before) {
            // Spreading `false` adds nothing, so the edge that isn't dragged is left out of the
            // update.
            const values = {
                ...(mode !== 'keyframe-end' && { start: roundPosition(start + delta) }),
                ...(mode !== 'keyframe-start' && { end: roundPosition(end + delta) })
            };
            store.updateObject<TimelineKeyframe>(keyframe, values);
        }
        // The needle follows the end of the pressed keyframe, read after the update; while a start
        // is dragged it stays.
        if (mode !== 'keyframe-start') runInAction(() => (timeline.position = keyframe.end));
    }

    #selectInside({ left, top, width, height }: ObjectRect): void {
        const { timeline } = this;
        // The band was measured in the drawing, the squares in the scrolled rows, so the scroll
        // offsets are added.
        const band = { left: left + timeline.scrollLeft, top: top + timeline.scrollTop, width, height };
        const inside = timeline.rows.flatMap((widget, row) =>
            canBeEdited(widget) ? widget.timeline.filter(keyframe => rectContains(band, getPointRect(timeline, row, keyframe))) : []
        );
        // `Math.max` of nothing is -Infinity, so an empty band passes undefined and leaves the
        // position alone.
        timeline.selectKeyframes(inside, inside.length ? Math.max(...inside.map(({ end }) => end)) : undefined);
    }
}
