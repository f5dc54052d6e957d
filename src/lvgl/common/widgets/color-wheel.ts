import { CIRCLE, DPI, Flag, Part } from '../constants/codes.ts';
import { intersect } from '../draw/area.ts';
import type { Point } from '../draw/line.ts';
import type { Surface } from '../draw/surface.ts';
import type { Engine } from '../engine/engine.ts';
import type { LvEvent } from '../engine/events.ts';
import { placeOf } from '../input/input-device.ts';
import { drawBox, readBox } from '../objects/box.ts';
import { LvObject } from '../objects/object.ts';
import { valueStepOf } from './key-steps.ts';

export const ColorWheelMode = { hue: 0, saturation: 1, value: 2 } as const;
/** By the numbers of the modes. */
const PARTS = ['hue', 'saturation', 'value'] as const;

function toRgb(hue: number, saturation: number, value: number): number {
    const channel = (offset: number) => {
        const place = (offset + hue / 60) % 6;
        return Math.round(255 * (value / 100) * (1 - (saturation / 100) * Math.max(0, Math.min(place, 4 - place, 1))));
    };
    return (channel(5) << 16) | (channel(3) << 8) | channel(1);
}

/** A ring on which one chooses a colour; only version 8 has it. */
export class ColorWheel extends LvObject {
    mode: number = ColorWheelMode.hue;
    isModeFixed = false;
    private isOnRing = false;
    private readonly color = { hue: 0, saturation: 100, value: 100 };

    constructor(
        engine: Engine,
        parent: LvObject | undefined,
        private readonly hasRecoloredKnob: boolean
    ) {
        super(engine, parent, 'colorwheel');
        this.flags = (this.flags & ~(Flag.scrollChainHor | Flag.scrollChainVer)) | Flag.advHitTest;
    }

    override get defaultWidth() {
        return DPI * 2;
    }
    override get defaultHeight() {
        return DPI * 2;
    }

    override handle(event: LvEvent): void {
        super.handle(event);
        const place = event.name === 'PRESSED' || event.name === 'PRESSING' ? placeOf(event) : undefined;
        if (place) this.choose(place);
        const steps = valueStepOf(event);
        if (steps) this.set(this.part + steps);
        if (event.name === 'LONG_PRESSED' && !this.isOnRing && !this.isModeFixed) {
            this.mode = (this.mode + 1) % 3;
            this.invalidate();
        }
    }

    private choose({ x, y }: Point): void {
        const dx = x - this.area.x1 - this.width / 2;
        const dy = y - this.area.y1 - this.height / 2;
        this.isOnRing = Math.hypot(dx, dy) >= this.width / 2 - this.style('arc_width') * 1.5;
        if (this.isOnRing) this.set(Math.round(((Math.atan2(dx, dy) / (2 * Math.PI) + 1) % 1) * this.greatest));
    }

    get hsv(): [hue: number, saturation: number, value: number] {
        return [this.color.hue, this.color.saturation, this.color.value];
    }

    /** What the ring changes at present. */
    private get part(): number {
        return this.color[PARTS[this.mode]!];
    }
    private get greatest(): number {
        return this.mode === ColorWheelMode.hue ? 360 : 100;
    }

    private set(value: number): void {
        const { greatest, part } = this;
        const next = this.mode === ColorWheelMode.hue ? (value + greatest) % greatest : Math.max(0, Math.min(greatest, value));
        if (next === part) return;
        this.color[PARTS[this.mode]!] = next;
        this.invalidate();
        this.send('VALUE_CHANGED');
    }

    private colorAt(turn: number): number {
        const { hue, saturation, value } = this.color;
        if (this.mode === ColorWheelMode.hue) return toRgb(turn * 360, saturation, value);
        return this.mode === ColorWheelMode.saturation ? toRgb(hue, turn * 100, value) : toRgb(hue, saturation, turn * 100);
    }

    /** The colours begin at the bottom and go on to the right. */
    override draw(surface: Surface): void {
        super.draw(surface);
        const { area } = this;
        const radius = Math.min(this.width, this.height) / 2;
        const inner = radius - this.style('arc_width');
        const center = { x: area.x1 + this.width / 2, y: area.y1 + this.height / 2 };
        const visible = intersect(area, surface.clip);
        for (let y = visible.y1; y <= visible.y2; y++) {
            for (let x = visible.x1; x <= visible.x2; x++) {
                const dx = x + 0.5 - center.x;
                const dy = y + 0.5 - center.y;
                const distance = Math.hypot(dx, dy);
                const coverage = Math.max(0, Math.min(1, radius - distance + 0.5, distance - inner + 0.5));
                if (coverage > 0) surface.mix(surface.at(x, y), this.colorAt((Math.atan2(dx, dy) / (2 * Math.PI) + 1) % 1), coverage * 255);
            }
        }
        this.drawKnob(surface, center, (radius + inner) / 2);
    }

    private drawKnob(surface: Surface, center: { x: number; y: number }, distance: number): void {
        const turn = this.part / this.greatest;
        const x = Math.trunc(center.x + distance * Math.sin(turn * 2 * Math.PI));
        const y = Math.trunc(center.y + distance * Math.cos(turn * 2 * Math.PI));
        const half = this.style('arc_width') >> 1;
        const pad = (side: 'left' | 'right' | 'top' | 'bottom') => half + this.style(`pad_${side}`, Part.knob);
        const look = { ...readBox(this, Part.knob), radius: CIRCLE };
        if (this.hasRecoloredKnob) look.background.color = this.colorAt(turn);
        drawBox(surface, { x1: x - pad('left'), y1: y - pad('top'), x2: x + pad('right'), y2: y + pad('bottom') }, look);
    }
}
