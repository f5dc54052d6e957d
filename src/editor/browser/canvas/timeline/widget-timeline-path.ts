import type { Point } from '../../../../pages/common/drawing/transform.ts';
import { getTimelineEditorState } from '../../../../pages/common/timeline/timeline-editor-state.ts';
import type { TimelineKeyframe } from '../../../../pages/common/timeline/timeline-keyframe.ts';
import type { Widget } from '../../../../pages/common/widgets/widget.ts';
import { getFromValue } from './keyframe-edits.ts';

/** What can be taken of a path: where the widget begins, where a keyframe ends, and what pulls the way between. */
export type PathHandle = 'from' | 'cp1' | 'cp2' | 'to';

export interface KeyframePath {
    keyframe: TimelineKeyframe;
    /** A start, no to two pulls, and an end; the middle of the widget runs along them. In page coordinates. */
    points: readonly Point[];
    isFirst: boolean;
}

/** The way of the widget through its keyframes; those that don't move it both ways have none. */
export function getWidgetPath(widget: Widget): readonly KeyframePath[] {
    const { rect, absolutePositionPoint } = widget;
    // LVGL counts from elsewhere when it aligns an object: what the keyframes say is compared with where the widget stands now.
    const now = widget.getTimelineRect(getTimelineEditorState(widget)?.position ?? 0);
    const toMiddle = { x: absolutePositionPoint.x - now.left + rect.width / 2, y: absolutePositionPoint.y - now.top + rect.height / 2 };
    const place = (x: number, y: number): Point => ({ x: x + toMiddle.x, y: y + toMiddle.y });
    return widget.timeline.flatMap((keyframe, index) => {
        const { left, top, controlPointsArray: pulls } = keyframe;
        if (!left.enabled || !top.enabled) return [];
        const points = [place(getFromValue(widget, keyframe, 'left'), getFromValue(widget, keyframe, 'top'))];
        for (let pull = 0; pull < pulls.length; pull += 2) points.push(place(pulls[pull]!, pulls[pull + 1]!));
        points.push(place(left.value ?? 0, top.value ?? 0));
        return [{ keyframe, points, isFirst: index === 0 }];
    });
}

/** Keeps the path smooth where two keyframes meet: the other pull goes to the far side of the joint, as far away as it was. */
export function mirrorPull(joint: Point, moved: Point, other: Point): Point {
    const length = Math.hypot(moved.x - joint.x, moved.y - joint.y);
    // On the joint itself there is no direction.
    if (length === 0) return other;
    const factor = Math.hypot(other.x - joint.x, other.y - joint.y) / length;
    return { x: joint.x - (moved.x - joint.x) * factor, y: joint.y - (moved.y - joint.y) * factor };
}
