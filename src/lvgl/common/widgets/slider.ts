import { BaseDirection, Flag, Part } from '../constants/codes.ts';
import type { Area } from '../draw/area.ts';
import type { Point } from '../draw/line.ts';
import type { Surface } from '../draw/surface.ts';
import type { Engine } from '../engine/engine.ts';
import type { LvEvent } from '../engine/events.ts';
import { placeOf } from '../input/input-device.ts';
import { drawBox, extraSizeOf, readBox, transformed } from '../objects/box.ts';
import type { LvObject } from '../objects/object.ts';
import { Bar, BarMode } from './bar.ts';
import { valueStepOf } from './key-steps.ts';

export class Slider extends Bar {
    /** A finger moves the knob that it came down nearest to. */
    private movesStart = false;

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'slider');
        this.flags = (this.flags & ~Flag.scrollChainHor) | Flag.scrollOnFocus;
    }

    override get joinsDefaultGroup() {
        return true;
    }

    override get extraSize(): number {
        const pads = (['left', 'right', 'top', 'bottom'] as const).map(side => this.style(`pad_${side}`, Part.knob));
        const half = (this.isHorizontal ? this.height : this.width) >> 1;
        return Math.max(super.extraSize, half + Math.max(0, ...pads) + extraSizeOf(this, Part.knob) + 2);
    }

    override draw(surface: Surface): void {
        super.draw(surface);
        const look = readBox(this, Part.knob);
        for (const area of this.knobAreas) drawBox(surface, transformed(this, Part.knob, area), look);
    }

    override get isEditable() {
        return true;
    }

    override handle(event: LvEvent): void {
        super.handle(event);
        const { name } = event;
        const place = placeOf(event);
        const change = valueStepOf(event);
        if ((name === 'PRESSED' || name === 'PRESSING') && place) {
            const value = this.valueAtPoint(place);
            if (name === 'PRESSED') this.movesStart = this.mode === BarMode.range && Math.abs(value - this.startValue) < Math.abs(value - this.value);
            this.take(value);
        } else if (change) {
            this.movesStart = false;
            this.take(this.value + change);
        }
    }

    private take(value: number): void {
        const before = [this.startValue, this.value];
        if (this.movesStart) this.setStartValue(value);
        else this.setValue(value);
        if (this.startValue !== before[0] || this.value !== before[1]) this.send('VALUE_CHANGED');
    }

    private valueAtPoint({ x, y }: Point): number {
        const { track, min, max } = this;
        const share = this.isHorizontal ? (x - track.x1) / Math.max(1, track.x2 - track.x1) : (track.y2 - y) / Math.max(1, track.y2 - track.y1);
        const isBackwards = this.isHorizontal && this.style('base_dir') === BaseDirection.rightToLeft;
        return Math.round(min + Math.max(0, Math.min(1, isBackwards ? 1 - share : share)) * (max - min));
    }

    /** The knob at the value, and in a range one at its beginning. */
    private get knobAreas(): Area[] {
        const { x1, y1, x2, y2 } = this.indicatorArea;
        const isBackwards = this.style('base_dir') === BaseDirection.rightToLeft;
        const isBelowZero = this.mode === BarMode.symmetrical && this.value < 0;
        if (this.isHorizontal) {
            const end = isBackwards !== isBelowZero ? x1 : x2;
            return [end, ...(this.mode === BarMode.range ? [end === x1 ? x2 : x1] : [])].map(x => this.knobAt(x));
        }
        return [isBelowZero ? y2 : y1, ...(this.mode === BarMode.range ? [y2] : [])].map(y => this.knobAt(y));
    }

    private knobAt(middle: number): Area {
        const { area, isHorizontal } = this;
        const size = isHorizontal ? this.height : this.width;
        const start = middle - (size >> 1);
        const knob = isHorizontal ? { ...area, x1: start, x2: start + size - 1 } : { ...area, y1: start, y2: start + size - 1 };
        const pad = (side: 'left' | 'right' | 'top' | 'bottom') => this.style(`pad_${side}`, Part.knob);
        return { x1: knob.x1 - pad('left'), y1: knob.y1 - pad('top'), x2: knob.x2 + pad('right'), y2: knob.y2 + pad('bottom') };
    }
}
