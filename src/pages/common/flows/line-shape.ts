import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import { getDrawnRect } from '../drawing/drawn-rect.ts';
import { generateConnectionLinePath, type LineShape } from '../drawing/line-route.ts';
import type { Point } from '../drawing/transform.ts';
import type { ConnectionLine } from './connection-line.ts';

/** How far the components at the ends of a line are from where they stand; nothing for those that stay. */
export interface EndShifts {
    source?: Point | undefined;
    target?: Point | undefined;
}

/** Where the line runs, also while what is at its ends is being moved. An end without a connector goes with the other one. */
export function getConnectionLineShape(line: ConnectionLine, { source, target }: EndShifts = {}): LineShape {
    const sourceShift = source ?? (line.isValidSource ? undefined : target);
    const targetShift = target ?? (line.isValidTarget ? undefined : source);
    return generateConnectionLinePath(
        shiftPoint(line.sourcePosition, sourceShift),
        shiftRect(line.sourceComponent && getDrawnRect(line.sourceComponent), sourceShift),
        shiftPoint(line.targetPosition, targetShift),
        shiftRect(line.targetComponent && getDrawnRect(line.targetComponent), targetShift)
    );
}

const shiftPoint = (point: Point, shift: Point | undefined): Point => (shift ? { x: point.x + shift.x, y: point.y + shift.y } : point);

const shiftRect = (rect: ObjectRect | undefined, shift: Point | undefined): ObjectRect | undefined =>
    rect && shift ? { ...rect, left: rect.left + shift.x, top: rect.top + shift.y } : rect;
