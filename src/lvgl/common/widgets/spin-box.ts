import { CONTENT, DPI } from '../constants/codes.ts';
import type { Engine } from '../engine/engine.ts';
import type { LvEvent } from '../engine/events.ts';
import type { LvObject } from '../objects/object.ts';
import { valueStepOf } from './key-steps.ts';
import { TextArea } from './text-area.ts';

const MOST_DIGITS = 10;

/** A number whose digits are changed one by one. */
export class SpinBox extends TextArea {
    private current = 0;
    private min = -99999;
    private max = 99999;
    private stepSize = 1;
    private digits = 5;
    /** Digits before the point; 0 is none. */
    private point = 0;
    rollsOver = false;

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'spinbox');
        this.setOneLine(true);
        this.setStyle('height', CONTENT);
        this.update();
    }

    override get defaultWidth() {
        return DPI;
    }

    get value() {
        return this.current;
    }
    set value(value: number) {
        this.current = Math.max(this.min, Math.min(this.max, value));
        this.update();
    }

    get step() {
        return this.stepSize;
    }
    set step(step: number) {
        this.stepSize = step;
        this.update();
    }

    setRange(min: number, max: number): void {
        this.min = min;
        this.max = max;
        this.value = this.current;
    }

    setFormat(digits: number, point: number): void {
        this.digits = Math.min(MOST_DIGITS, digits);
        this.point = point >= this.digits ? 0 : point;
        this.update();
    }

    change(steps: number): void {
        const next = this.current + steps * this.stepSize;
        const isBeyond = next > this.max ? this.max : next < this.min ? this.min : undefined;
        if (isBeyond !== undefined && this.rollsOver && this.current === isBeyond) this.value = steps > 0 ? this.min : this.max;
        else this.value = next;
        this.send('VALUE_CHANGED');
    }

    override handle(event: LvEvent): void {
        if (event.name !== 'KEY') return super.handle(event);
        const steps = valueStepOf(event);
        if (steps) this.change(steps);
    }

    /** Writes the number with all its digits; the cursor stands on the one that changes. */
    private update(): void {
        const digits = String(Math.abs(this.current)).padStart(this.digits, '0');
        const sign = this.min < 0 ? (this.current >= 0 ? '+' : '-') : '';
        const text = sign + (this.point ? `${digits.slice(0, this.point)}.${digits.slice(this.point)}` : digits);
        this.text = text;
        const place = Math.round(Math.log10(Math.max(1, this.stepSize)));
        const hasPointAfter = this.point > 0 && place >= this.digits - this.point;
        this.cursorPosition = text.length - 1 - place - (hasPointAfter ? 1 : 0);
    }
}
