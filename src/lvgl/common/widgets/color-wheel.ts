/*
 * Draws a ring of colours with a knob and turns touches and key steps into a new hue, saturation
 * or value. The mode says which of the three the ring changes; input and drawing both read it, so
 * switching it changes them together. Touches go through press and hold, keys straight from
 * handle, and both end in set, which writes the colour and reports it. Drawing and touch must
 * agree that a turn starts at the bottom and goes right.
 */
import { CIRCLE, DPI, Flag, Part } from '../constants/codes.ts';
import { intersect } from '../draw/area.ts';
import type { Point } from '../draw/line.ts';
import type { Surface } from '../draw/surface.ts';
import type { Engine } from '../engine/engine.ts';
import type { LvEvent } from '../engine/events.ts';
import { LONG_PRESS, placeOf } from '../input/input-device.ts';
import { drawBox, readBox } from '../objects/box.ts';
import { LvObject } from '../objects/object.ts';
import { angleOf } from './angle-of.ts';
import { valueStepOf } from './key-steps.ts';

export const ColorWheelMode = { hue: 0, saturation: 1, value: 2 } as const;
/** By the numbers of the modes. */
const PARTS = ['hue', 'saturation', 'value'] as const;

/** A finger that moves less rests. */
const FARTHEST_REST = 10;

/**
 * Hue is in degrees, the other two in percent. At hue 120 with both others at 100 the places for
 * red, green and blue are 1, 5 and 3, which gives 0, 255 and 0, so 0x00ff00.
 */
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
    private pressedAt = 0;
    /** Where a finger rests, and since when. */
    private restsAt: Point = { x: 0, y: 0 };
    private restsSince = 0;
    private readonly color = { hue: 0, saturation: 100, value: 100 };

    constructor(
        engine: Engine,
        parent: LvObject | undefined,
        private readonly hasRecoloredKnob: boolean
    ) {
        super(engine, parent, 'colorwheel');
        // A drag along the ring turns it and should not scroll a parent, so the scroll chain flags
        // are taken away.
        this.flags = (this.flags & ~(Flag.scrollChainHor | Flag.scrollChainVer)) | Flag.advHitTest;
    }

    override get defaultWidth() {
        return DPI * 2;
    }
    override get defaultHeight() {
        return DPI * 2;
    }

    override handle(event: LvEvent): void {
        const { part, greatest } = this;
        if (event.name === 'PRESSED') this.press(placeOf(event));
        else if (event.name === 'PRESSING') this.hold(placeOf(event));
        const step = valueStepOf(event);
        // Going up wraps before the greatest value, in percent from 99 to 0; going down from 0
        // lands on it, on 100 or 360.
        if (step > 0) this.set((part + 1) % greatest);
        else if (step < 0) this.set(part > 0 ? part - 1 : greatest);
    }

    /** The second of two quick presses sets back what the ring changes. */
    private press(place: Point | undefined): void {
        const { clock, inputs } = this.engine;
        const isSecond = clock.now - this.pressedAt < LONG_PRESS;
        this.pressedAt = this.restsSince = clock.now;
        this.restsAt = place ?? { x: -1, y: -1 };
        if (!isSecond) return;
        inputs.active?.waitForRelease();
        this.set(this.mode === ColorWheelMode.hue ? 0 : 100);
    }

    /** On the ring one chooses; who rests in its middle lets it change something else. */
    private hold(place: Point | undefined): void {
        const { area, width, height, restsAt } = this;
        const { clock, inputs } = this.engine;
        const center = { x: area.x1 + (width >> 1), y: area.y1 + (height >> 1) };
        const { x, y } = place ?? center;
        if (Math.abs(x - restsAt.x) > FARTHEST_REST || Math.abs(y - restsAt.y) > FARTHEST_REST) {
            // A finger that strays more than FARTHEST_REST on either axis starts its rest anew
            // from the new place.
            this.restsSince = clock.now;
            this.restsAt = { x, y };
        }
        const from = { x: x - center.x, y: y - center.y };
        // An angle of 90 becomes 0 and one of 0 becomes 90, which in percent gives 25. The
        // remainder stays under 360, so a touch yields at most 359 or 99.
        if (Math.hypot(from.x, from.y) >= this.innerRadius) return this.set(Math.trunc((((450 - angleOf(from)) % 360) * this.greatest) / 360));
        if (this.isModeFixed || clock.now - this.restsSince <= LONG_PRESS) return;
        // The time of rest is not started anew here, so the press has to end with waitForRelease;
        // otherwise the next PRESSING would move the mode on again.
        this.mode = (this.mode + 1) % 3;
        this.invalidate();
        inputs.active?.waitForRelease();
    }

    /** Within it one doesn't touch the ring. */
    private get innerRadius(): number {
        const ring = this.style('arc_width');
        const inner = (this.width >> 1) - ring;
        // A large wheel takes touches a little inside the ring too: with an inner radius of 100
        // and a ring of 20 from 90 on, but never nearer than DPI / 2.
        return inner > DPI / 2 ? Math.max(DPI / 2, inner - (ring >> 1)) : inner;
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
        if (value === this.part) return;
        this.color[PARTS[this.mode]!] = value;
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
                // Both edges fade over one pixel: with a radius of 50, a pixel centre at distance
                // 50 is half covered and one at 50.5 not at all.
                const coverage = Math.max(0, Math.min(1, radius - distance + 0.5, distance - inner + 0.5));
                // With dx before dy the angle is 0 at the bottom and grows to the right. The left
                // gives -0.25, which adding 1 turns into 0.75.
                if (coverage > 0) surface.mix(surface.at(x, y), this.colorAt((Math.atan2(dx, dy) / (2 * Math.PI) + 1) % 1), coverage * 255);
            }
        }
        this.drawKnob(surface, center, (radius + inner) / 2);
    }

    private drawKnob(surface: Surface, center: { x: number; y: number }, distance: number): void {
        const turn = this.part / this.greatest;
        // Sine for x and cosine for y match the direction of the ring: hue 90 is a quarter turn
        // and puts the knob at the far right.
        const x = Math.trunc(center.x + distance * Math.sin(turn * 2 * Math.PI));
        const y = Math.trunc(center.y + distance * Math.cos(turn * 2 * Math.PI));
        const half = this.style('arc_width') >> 1;
        const pad = (side: 'left' | 'right' | 'top' | 'bottom') => half + this.style(`pad_${side}`, Part.knob);
        const look = { ...readBox(this, Part.knob), radius: CIRCLE };
        if (this.hasRecoloredKnob) look.background.color = this.colorAt(turn);
        drawBox(surface, { x1: x - pad('left'), y1: y - pad('top'), x2: x + pad('right'), y2: y + pad('bottom') }, look);
    }
}
