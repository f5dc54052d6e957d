import { Flag, Part } from '../constants/codes.ts';
import type { Area } from '../draw/area.ts';
import { type ArcLook, drawArc } from '../draw/arc.ts';
import type { Point } from '../draw/line.ts';
import type { Surface } from '../draw/surface.ts';
import type { Engine } from '../engine/engine.ts';
import type { LvEvent } from '../engine/events.ts';
import { placeOf } from '../input/input-device.ts';
import { colorOf, drawPart, extraSizeOf, opacityOf } from '../objects/box.ts';
import { LvObject } from '../objects/object.ts';
import { valueStepOf } from './key-steps.ts';

export const ArcMode = { normal: 0, symmetrical: 1, reverse: 2 } as const;

/** How a part draws arcs. */
export function arcLookOf(object: LvObject, part: number): ArcLook {
    const image = object.style('arc_image_src', part);
    return {
        width: object.style('arc_width', part),
        color: colorOf(object, 'arc_color', part),
        opa: (object.style('arc_opa', part) * opacityOf(object, part)) / 255,
        isRounded: object.style('arc_rounded', part) !== 0,
        image: typeof image === 'object' ? image : undefined
    };
}

/** The largest circle at the upper left of an object's content. */
export function circleIn({ contentArea: area, contentWidth, contentHeight }: LvObject): { radius: number; center: Point } {
    const radius = Math.trunc(Math.min(contentWidth, contentHeight) / 2);
    return { radius, center: { x: area.x1 + radius, y: area.y1 + radius } };
}

const project = (value: number, from: number, to: number, start: number, end: number) =>
    value >= to ? end : value <= from ? start : start + Math.trunc(((value - from) * (end - start)) / (to - from));

/** A ring or a part of one, filled as far as its value goes. Angles are in degrees, clockwise from the right. */
export class Arc extends LvObject {
    min = 0;
    max = 100;
    private current = 0;
    private hasValue = false;
    /** Whether the finger turns the arc. */
    private isTurning = false;
    mode: number = ArcMode.normal;
    rotation = 0;
    readonly background = { start: 135, end: 45 };
    readonly indicator = { start: 135, end: 270 };

    constructor(engine: Engine, parent: LvObject | undefined, kind = 'arc') {
        super(engine, parent, kind);
        this.flags &= ~(Flag.scrollable | Flag.scrollChainHor | Flag.scrollChainVer);
    }

    get value() {
        return this.current;
    }

    setValue(value: number): void {
        this.current = Math.max(this.min, Math.min(this.max, value));
        this.hasValue = true;
        this.follow();
    }

    setRange(min: number, max: number): void {
        this.min = min;
        this.max = max;
        this.current = Math.max(min, Math.min(max, this.current));
        this.follow();
    }

    setMode(mode: number): void {
        this.mode = mode;
        this.follow();
    }

    setRotation(rotation: number): void {
        this.rotation = rotation;
        this.invalidate();
    }

    setBackground(angles: { start?: number; end?: number }): void {
        Object.assign(this.background, angles);
        this.follow();
    }

    setIndicator(angles: { start?: number; end?: number }): void {
        Object.assign(this.indicator, angles);
        this.invalidate();
    }

    /** Turns the value into angles. */
    private follow(): void {
        this.invalidate();
        if (!this.hasValue) return;
        const { min, max, current, indicator } = this;
        const { start, end: lastAngle } = this.background;
        const end = lastAngle < start ? lastAngle + 360 : lastAngle;
        if (this.mode === ArcMode.reverse) {
            Object.assign(indicator, { start: project(current, min, max, end, start), end });
        } else if (this.mode === ArcMode.symmetrical) {
            const middle = Math.trunc((start + end) / 2);
            const zero = Math.trunc((min + max) / 2);
            if (current < zero) Object.assign(indicator, { start: project(current, min, zero, start, middle), end: middle });
            else Object.assign(indicator, { start: middle, end: project(current, zero, max, middle, end) });
        } else Object.assign(indicator, { start, end: project(current, min, max, start, end) });
    }

    override get extraSize(): number {
        const pads = (['left', 'right', 'top', 'bottom'] as const).map(side => this.style(`pad_${side}`, Part.knob));
        return Math.max(super.extraSize, Math.max(0, ...pads) + extraSizeOf(this, Part.knob) + 2);
    }

    private get circle() {
        const { area, width, height } = this;
        const pad = (side: 'left' | 'right' | 'top' | 'bottom') => this.style(`pad_${side}`);
        const radius = Math.trunc(Math.min(width - pad('left') - pad('right'), height - pad('top') - pad('bottom')) / 2);
        return { center: { x: area.x1 + radius + pad('left'), y: area.y1 + radius + pad('top') }, radius };
    }

    override draw(surface: Surface): void {
        super.draw(surface);
        const { center, radius } = this.circle;
        if (radius <= 0) return;
        const { rotation, background, indicator } = this;
        drawArc(surface, center, radius, background.start + rotation, background.end + rotation, arcLookOf(this, Part.main));
        const inset = Math.max(...(['left', 'right', 'top', 'bottom'] as const).map(side => this.style(`pad_${side}`, Part.indicator)));
        drawArc(surface, center, radius - inset, indicator.start + rotation, indicator.end + rotation, arcLookOf(this, Part.indicator));
        drawPart(surface, this, Part.knob, this.knobArea(center, radius - inset));
    }

    override get isEditable() {
        return true;
    }

    override handle(event: LvEvent): void {
        super.handle(event);
        const { name } = event;
        const place = placeOf(event);
        const change = valueStepOf(event);
        if (name === 'PRESSED') this.isTurning = false;
        if (name === 'PRESSING' && place) this.isTurning ||= this.isNearRing(place);
        const value = name === 'PRESSING' && place && this.isTurning ? this.valueAtPoint(place) : change ? this.current + change : undefined;
        if (value === undefined || value === this.current) return;
        this.setValue(value);
        this.send('VALUE_CHANGED');
    }

    /** A finger that never comes near the ring turns nothing. */
    private isNearRing({ x, y }: Point): boolean {
        const { center, radius } = this.circle;
        const width = this.style('arc_width', Part.indicator);
        const inner = radius - width - Math.max(radius >> 2, width);
        return Math.hypot(x - center.x, y - center.y) > Math.max(1, inner);
    }

    /** Places outside the arc belong to its nearer end. */
    private valueAtPoint({ x, y }: Point): number {
        const { center } = this.circle;
        const { start, end } = this.background;
        const range = (end - start + 360) % 360 || 360;
        const angle = ((Math.atan2(y - center.y, x - center.x) * 180) / Math.PI - this.rotation - start + 720) % 360;
        const share = angle <= range ? angle / range : angle - range < 360 - angle ? 1 : 0;
        return Math.round(this.min + (this.mode === ArcMode.reverse ? 1 - share : share) * (this.max - this.min));
    }

    private get knobAngle() {
        const { indicator, mode, current, min, max } = this;
        const isAtStart = mode === ArcMode.reverse || (mode === ArcMode.symmetrical && current < Math.trunc((min + max) / 2));
        return this.rotation + (isAtStart ? indicator.start : indicator.end);
    }

    private knobArea(center: { x: number; y: number }, radius: number): Area {
        const half = this.style('arc_width', Part.indicator) >> 1;
        const angle = (this.knobAngle * Math.PI) / 180;
        const x = center.x + Math.floor((radius - half) * Math.cos(angle) + 1e-6);
        const y = center.y + Math.floor((radius - half) * Math.sin(angle) + 1e-6);
        const pad = (side: 'left' | 'right' | 'top' | 'bottom') => this.style(`pad_${side}`, Part.knob) + half;
        return { x1: x - pad('left'), y1: y - pad('top'), x2: x + pad('right'), y2: y + pad('bottom') };
    }
}
