import { getProject } from '../../../project/common/project/project-helpers.ts';
import { distanceToLine } from '../drawing/line-distance.ts';
import type { Point } from '../drawing/transform.ts';
import type { ConnectionLine } from './connection-line.ts';

/** How strongly the editor draws a line, from 0 to 1: those of hidden widgets as the project says. */
export function getLineOpacity(line: ConnectionLine): number {
    const { hiddenWidgetLines = 'dimmed', dimmedLinesOpacity = 20 } = getProject(line).settings.general;
    if (hiddenWidgetLines === 'visible' || line.isVisible) return 1;
    return hiddenWidgetLines === 'hidden' ? 0 : Number(dimmedLinesOpacity) / 100;
}

/** The line nearest to the point, if one is within reach; of two equally near ones the upper. */
export function findLineAt(lines: readonly ConnectionLine[], point: Point, reach: number): ConnectionLine | undefined {
    let found: ConnectionLine | undefined;
    let nearest = reach;
    for (const line of lines) {
        const distance = distanceToLine(line.shape, point, reach);
        if (distance > nearest || getLineOpacity(line) === 0) continue;
        nearest = distance;
        found = line;
    }
    return found;
}
