/*
 * Follows one press on a point of an envelope curve, from `down` through `move` to `up`. Moves are
 * snapped by the line and shown through a single `EnvelopePointEdit`; `up` then saves the change,
 * takes it back, or treats the press as a click.
 */
import { type Point, pointDistance } from '../../../base/common/geometry.ts';
import { clamp } from '../../../base/common/numbers.ts';
import type { IChartMouseHandler } from '../../../charts/browser/pointer/chart-mouse-handler.ts';
import type { CursorPoint } from '../../../charts/browser/pointer/cursor.ts';
import type { ListOwner } from '../model/edit-list.ts';
import { showEnvelopeValuePopup } from './edit-envelope-value.tsx';
import type { EnvelopeLineController } from './envelope-line.tsx';
import { EnvelopePointEdit } from './envelope-point-edit.ts';

/** A press that is shorter and moves less is a click. */
const CLICK_TIME = 250;
const CLICK_DISTANCE = 5;

/** Moves a point of a curve with the pointer. A click opens its editor. */
export class DragEnvelopePointMouseHandler implements IChartMouseHandler {
    readonly cursor = 'move';
    private readonly edit: EnvelopePointEdit;
    private readonly startTime = performance.now();
    private pressed: Point = { x: 0, y: 0 };
    private last: Point = { x: 0, y: 0 };

    constructor(
        private readonly line: EnvelopeLineController,
        private readonly owner: ListOwner,
        private readonly index: number,
        /** It was added by the same press. */
        private readonly newValue: boolean
    ) {
        this.edit = new EnvelopePointEdit(line, owner, index);
    }

    down(point: Point): void {
        this.pressed = this.last = point;
    }

    move(point: Point, event: { shiftKey: boolean }): void {
        // Set before the test below, which measures the distance to it.
        this.last = point;
        if (!this.isDragged) return;
        const { time, value } = this.line.snap(point, event);
        const { times, values } = this.edit;
        // Beyond its range the point stops at the edge: with times from 1 to 3, a pointer at 3.4
        // shows 3.
        this.edit.show({ time: clamp(time, times.min, times.max), value: clamp(value, values.min, values.max) });
    }

    findCursor(): CursorPoint {
        return { lineController: this.line, ...this.edit.point, error: this.line.powerLimitError };
    }

    up(_point: Point | undefined, _event: unknown, cancel: boolean): void {
        const { line, edit, owner, index } = this;
        // A change that is cancelled or breaks the power limit is not saved.
        if (edit.isChanged && (cancel || line.powerLimitError !== undefined)) return edit.takeBack();
        if (edit.isChanged) edit.save();
        else if (!this.isDragged && !this.newValue && !cancel) showEnvelopeValuePopup(line, owner, index);
    }

    /**
     * Either limit is enough: a press held for 300 ms without moving is a drag and opens no
     * editor, and so is a quick one that is now 6 away from its start.
     */
    private get isDragged(): boolean {
        return performance.now() - this.startTime > CLICK_TIME || pointDistance(this.pressed, this.last) > CLICK_DISTANCE;
    }
}
