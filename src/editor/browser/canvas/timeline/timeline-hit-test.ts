/*
 * Finds what lies under a point of the timeline and gives the rectangles of keyframes that this is
 * decided by. `hitTest` goes from the ruler to the row, then to the row's keyframes, and falls
 * back to the row itself. The rectangles include the ruler's height but no scrolling, so callers
 * add the scroll offsets to their points first.
 */
import type { TimelineKeyframe } from '../../../../pages/common/timeline/timeline-keyframe.ts';
import type { Widget } from '../../../../pages/common/widgets/widget.ts';
import { pointInRect } from '../../../../base/common/geometry.ts';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';
import type { Point } from '../../../../pages/common/drawing/transform.ts';
import type { KeyframeDragMode } from './keyframe-times.ts';
import { type PageTimelineEditorState, ROW_HEIGHT, TIMELINE_HEIGHT } from './page-timeline-state.ts';

/** Beside a keyframe its ends can be taken. */
const EDGE = 20;
/**
 * Split above and below: a keyframe in row 1 reaches from 61.5 to 78.5 within its row from 60 to
 * 80.
 */
const ROW_GAP = 3;

export type TimelineHit =
    | { mode: 'timeline-position' | 'rubber-band' }
    | { mode: 'row'; widget: Widget }
    | { mode: KeyframeDragMode; keyframe: TimelineKeyframe };

export const canBeEdited = ({ locked, hiddenInEditor }: Widget): boolean => !locked && !hiddenInEditor;

/** In the coordinates of the rows, which scrolling doesn't change. */
export function getKeyframeRect({ positionToPx }: PageTimelineEditorState, row: number, { start, end }: TimelineKeyframe): ObjectRect {
    // `positionToPx` is an arrow function held in a field, so it keeps its `this` when
    // destructured.
    const left = positionToPx(start);
    return { left, top: TIMELINE_HEIGHT + row * ROW_HEIGHT + ROW_GAP / 2, width: positionToPx(end) - left, height: ROW_HEIGHT - ROW_GAP };
}

/** The small square around the point at the end of a keyframe. */
export function getPointRect({ positionToPx }: PageTimelineEditorState, row: number, { end }: TimelineKeyframe): ObjectRect {
    return { left: positionToPx(end) - 2, top: TIMELINE_HEIGHT + row * ROW_HEIGHT + ROW_HEIGHT / 2 - 2, width: 4, height: 4 };
}

/** What is at a point of the drawing. */
export function hitTest(timeline: PageTimelineEditorState, { x, y }: Point): TimelineHit {
    // Checked before scrolling is added, because the ruler stays at the top when the rows scroll.
    if (y < TIMELINE_HEIGHT) return { mode: 'timeline-position' };
    const point = { x: x + timeline.scrollLeft, y: y + timeline.scrollTop };
    const row = Math.floor((point.y - TIMELINE_HEIGHT) / ROW_HEIGHT);
    const widget = timeline.rows[row];
    // Below the last row, and on a locked or hidden widget, a press begins a band.
    if (!widget || !canBeEdited(widget)) return { mode: 'rubber-band' };
    // Where two touch, the selected one is meant.
    const keyframes = [...widget.timeline].sort((a, b) => Number(timeline.isSelected(b)) - Number(timeline.isSelected(a)));
    // The first hit wins. With 0-1 and 1-2 at 200 pixels a second, x 220 is beside the end of the
    // one and inside the other; the order decides.
    for (const keyframe of keyframes) {
        const mode = hitKeyframe(point, [getKeyframeRect(timeline, row, keyframe), getPointRect(timeline, row, keyframe)]);
        if (mode) return { mode, keyframe };
    }
    return { mode: 'row', widget };
}

/**
 * The inside is tested before the strips at the sides, so the strip left of the end square doesn't
 * hide the keyframe's body.
 */
function hitKeyframe(point: Point, rects: readonly ObjectRect[]): KeyframeDragMode | undefined {
    if (rects.some(rect => pointInRect(point, rect))) return 'keyframe';
    if (rects.some(rect => pointInRect(point, { ...rect, left: rect.left - EDGE, width: EDGE }))) return 'keyframe-start';
    return rects.some(rect => pointInRect(point, { ...rect, left: rect.left + rect.width, width: EDGE })) ? 'keyframe-end' : undefined;
}
