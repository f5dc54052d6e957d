/*
 * Finds the vertical drag offset that makes one connection line horizontal, working from the line
 * ends as they were before the drag. Only lines with exactly one moving end count, and each is
 * measured as it would lie after `offset`.
 */
import { Component } from '../../../../pages/common/components/component.ts';
import type { Point } from '../../../../pages/common/drawing/transform.ts';
import type { Flow } from '../../../../pages/common/flows/flow.ts';
import type { FlowObject } from '../flow-tab-state.ts';

/** The way down or up at which the shortest line between what moves and what stays becomes level; nothing when none leads forwards. */
export function alignWithLine(flow: Flow, moving: readonly FlowObject[], offset: Point): number | undefined {
    const ids = new Set(moving.flatMap(object => (object instanceof Component ? object.idsInside : [])));
    let shortest = Infinity;
    let level: number | undefined;
    for (const { source, target, sourcePosition, targetPosition } of flow.connectionLines) {
        const isSourceMoving = ids.has(source);
        if (isSourceMoving === ids.has(target)) continue;
        const sign = isSourceMoving ? 1 : -1;
        const [dx, dy] = [targetPosition.x - sourcePosition.x - sign * offset.x, targetPosition.y - sourcePosition.y - sign * offset.y];
        const length = dx * dx + dy * dy;
        if (dx <= 0 || length >= shortest) continue;
        shortest = length;
        // Counted from the old positions, so it replaces `offset.y`: with the source at y 40 and
        // the target at y 100, a moving source gets 60, a moving target -60.
        level = sign * (targetPosition.y - sourcePosition.y);
    }
    return level;
}
