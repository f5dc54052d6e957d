import { CONTENT, DPI, State } from '../constants/codes.ts';
import { Key } from '../constants/keys.ts';
import type { Engine } from '../engine/engine.ts';
import type { LvEvent } from '../engine/events.ts';
import { placeOf } from '../input/input-device.ts';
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
        if (event.name === 'KEY') return this.press(event);
        super.handle(event);
        // A finger, which has moved the cursor.
        if (event.name === 'RELEASED' && placeOf(event)) this.chooseDigit();
    }

    /** An encoder only knows left and right; with a keyboard they lead from digit to digit. */
    private press(event: LvEvent): void {
        const isSideways = event.param === Key.left || event.param === Key.right;
        const steps = valueStepOf(event);
        if (!steps) return;
        if (!isSideways || this.hasState(State.edited)) return this.change(steps);
        const step = steps > 0 ? Math.trunc(this.stepSize / 10) : this.stepSize * 10;
        if (step <= Math.max(this.max, -this.min)) this.step = Math.max(1, step);
    }

    private chooseDigit(): void {
        const { text } = this;
        const at = Math.min(Math.max(this.cursorPosition, this.min < 0 ? 1 : 0), text.length - 1);
        this.stepSize = 10 ** text.slice(text[at] === '.' ? at : at + 1).replace('.', '').length;
        this.showDigit();
    }

    /** Writes the number with as many digits as there shall be: those of a longer one are left out at its end. */
    private update(): void {
        const digits = String(Math.abs(this.current)).padStart(this.digits, '0').slice(0, this.digits);
        const sign = this.min < 0 ? (this.current >= 0 ? '+' : '-') : '';
        const text = sign + (this.point ? `${digits.slice(0, this.point)}.${digits.slice(this.point)}` : digits);
        this.text = text;
        this.showDigit();
    }

    /** The cursor stands on the digit that changes. */
    private showDigit(): void {
        const place = Math.round(Math.log10(Math.max(1, this.stepSize)));
        const hasPointAfter = this.point > 0 && place >= this.digits - this.point;
        this.cursorPosition = this.text.length - 1 - place - (hasPointAfter ? 1 : 0);
    }
}
