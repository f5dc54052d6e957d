/*
 * Draws a ring whose filled part and knob show a value, and lets keys and fingers change it.
 * Value, range, mode and background angles meet in follow, which works out the indicator's angles;
 * drawing reads these and adds the rotation. The way back, from an angle to a value, is valueAt,
 * which the drag uses. Input ends in take, which sends VALUE_CHANGED, while the setters called
 * directly send nothing.
 */
import { DPI, Flag, Part } from '../constants/codes.ts';
import type { Area } from '../draw/area.ts';
import { type ArcLook, drawArc } from '../draw/arc.ts';
import type { Point } from '../draw/line.ts';
import type { Surface } from '../draw/surface.ts';
import type { Engine } from '../engine/engine.ts';
import type { LvEvent } from '../engine/events.ts';
import { placeOf } from '../input/input-device.ts';
import { colorOf, drawPart, extraSizeOf, opacityOf } from '../objects/box.ts';
import { LvObject } from '../objects/object.ts';
import { ArcDrag } from './arc-drag.ts';
import { valueStepOf } from './key-steps.ts';

/** How far beside the arc one can touch it. */
const TOUCH_ROOM = Math.trunc(DPI / 10);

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
    // An odd size loses its last pixel: content of 101 by 81 gives a radius of 40.
    const radius = Math.trunc(Math.min(contentWidth, contentHeight) / 2);
    return { radius, center: { x: area.x1 + radius, y: area.y1 + radius } };
}

/** The range may also run downwards. */
function project(value: number, from: number, to: number, start: number, end: number): number {
    // The direction turns both comparisons around for a falling range: 25 between 100 and 0,
    // brought to 0 up to 270, gives 202. Values outside end at the nearer end, and an empty range
    // is caught by the comparisons before anything is divided by zero.
    const direction = to < from ? -1 : 1;
    if ((value - to) * direction >= 0) return end;
    return (value - from) * direction <= 0 ? start : start + Math.trunc(((value - from) * (end - start)) / (to - from));
}

/** A ring or a part of one, filled as far as its value goes. Angles are in degrees, clockwise from the right. */
export class Arc extends LvObject {
    min = 0;
    max = 100;
    private current = 0;
    /**
     * Until a value is set, follow leaves the indicator alone, so angles given by setIndicator
     * outlast changes of range, mode and background.
     */
    private hasValue = false;
    mode: number = ArcMode.normal;
    rotation = 0;
    readonly background = { start: 135, end: 45 };
    readonly indicator = { start: 135, end: 270 };
    /** Where the knob has last been put. */
    private knob = 135;
    readonly drag = new ArcDrag(this);

    constructor(engine: Engine, parent: LvObject | undefined, kind = 'arc') {
        super(engine, parent, kind);
        this.flags &= ~(Flag.scrollable | Flag.scrollChainHor | Flag.scrollChainVer);
        this.touchRoom = TOUCH_ROOM;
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
        // The value is brought into the new range without an event, even if that changes it.
        this.current = Math.max(min, Math.min(max, this.current));
        this.follow();
    }

    setMode(mode: number): void {
        this.mode = mode;
        this.follow();
    }

    setRotation(rotation: number): void {
        // The stored angles don't contain the rotation, which is added when drawing and taken off
        // when dragging. So a redraw is enough.
        this.rotation = rotation;
        this.invalidate();
    }

    setBackground(angles: { start?: number; end?: number }): void {
        // An angle that is left out keeps its value. The length may change, so the indicator is
        // worked out again.
        Object.assign(this.background, angles);
        this.follow();
    }

    setIndicator(angles: { start?: number; end?: number }): void {
        // These angles last until follow runs with a value set. The knob angle from which a drag
        // counts stays as it was.
        Object.assign(this.indicator, angles);
        this.invalidate();
    }

    /** Turns the value into angles. */
    private follow(): void {
        this.invalidate();
        if (!this.hasValue) return;
        // With the background from 135 to 45 the length is 270 and the end 405, left above 360 so
        // that angles only grow. At 50 of 0 to 100 the indicator goes from 135 to 270 normally and
        // from 270 to 405 in reverse. Symmetrical starts at the middle, 270, so that 75 reaches
        // 337.
        const { min, max, current, indicator } = this;
        const { start } = this.background;
        const end = start + this.length;
        if (this.mode === ArcMode.reverse) {
            Object.assign(indicator, { start: project(current, min, max, end, start), end });
        } else if (this.mode === ArcMode.symmetrical) {
            const middle = Math.trunc((start + end) / 2);
            const zero = Math.trunc((min + max) / 2);
            if (current < zero) Object.assign(indicator, { start: project(current, min, zero, start, middle), end: middle });
            else Object.assign(indicator, { start: middle, end: project(current, zero, max, middle, end) });
        } else Object.assign(indicator, { start, end: project(current, min, max, start, end) });
        // Has to come after the angles are set, since it copies the one that moves with the value.
        this.knob = this.isKnobAtStart ? indicator.start : indicator.end;
    }

    /** How many degrees the arc covers. */
    get length() {
        const { start, end } = this.background;
        // An end below the start lies beyond the full turn: from 135 to 45 are 270 degrees. Equal
        // angles give 0, but 0 to 360 gives a full ring.
        return end < start ? end + 360 - start : end - start;
    }

    /** Where the knob is, counted from where the arc begins. */
    get angle() {
        return this.knob - this.background.start;
    }

    /** The value at an angle from the beginning. */
    valueAt(angle: number): number {
        // A length of 270 for 100 values gives half a step of 1 degree. So 134 degrees count as
        // 135 and give 50, where cutting off alone would give 49.
        const { min, max, length } = this;
        // Half a step more, so that values are rounded.
        const half = Math.trunc((Math.trunc((length * 8) / Math.max(1, max - min)) + 4) / 16);
        const value = project(angle + half, 0, length, min, max);
        // In reverse the knob stands at the beginning for the greatest value, so version 9 mirrors
        // the result: 30 of 0 to 100 becomes 70. Version 8 takes it unmirrored.
        return this.mode === ArcMode.reverse && !this.engine.traits.isVersion8 ? max - value + min : value;
    }

    override get extraSize(): number {
        // The knob's padding makes it larger than the ring is wide, so it can reach beyond the
        // object. Negative padding doesn't lessen the room.
        const pads = (['left', 'right', 'top', 'bottom'] as const).map(side => this.style(`pad_${side}`, Part.knob));
        return Math.max(super.extraSize, Math.max(0, ...pads) + extraSizeOf(this, Part.knob) + 2);
    }

    get circle() {
        const { area, width, height } = this;
        const pad = (side: 'left' | 'right' | 'top' | 'bottom') => this.style(`pad_${side}`);
        // The smaller side decides, and the circle stays at the upper left of the room within the
        // padding. Large padding can make the radius negative, for which draw stops after the box.
        const radius = Math.trunc(Math.min(width - pad('left') - pad('right'), height - pad('top') - pad('bottom')) / 2);
        return { center: { x: area.x1 + radius + pad('left'), y: area.y1 + radius + pad('top') }, radius };
    }

    override draw(surface: Surface): void {
        super.draw(surface);
        const { center, radius } = this.circle;
        if (radius <= 0) return;
        const { rotation, background, indicator } = this;
        drawArc(surface, center, radius, background.start + rotation, background.end + rotation, arcLookOf(this, Part.main));
        // A ring can only shrink evenly, so the largest of the four paddings counts for all sides.
        // The knob gets the same smaller radius and stays on the indicator, over which it is drawn
        // last.
        const inset = Math.max(...(['left', 'right', 'top', 'bottom'] as const).map(side => this.style(`pad_${side}`, Part.indicator)));
        drawArc(surface, center, radius - inset, indicator.start + rotation, indicator.end + rotation, arcLookOf(this, Part.indicator));
        drawPart(surface, this, Part.knob, this.knobArea(center, radius - inset));
    }

    override get isEditable() {
        return true;
    }

    /** Some arcs can only be touched on their ring. */
    override isHitAt(at: Point): boolean {
        // Without the flag the whole object can be touched. With it, a radius of 50 and a width of
        // 10 take distances from 40 to 50, widened by the touch room on both sides.
        if (!super.isHitAt(at) || !this.has(Flag.advHitTest)) return super.isHitAt(at);
        const { center, radius } = this.circle;
        const distance = Math.hypot(at.x - center.x, at.y - center.y);
        return distance >= radius - this.style('arc_width') - this.touchRoom && distance <= radius + this.touchRoom;
    }

    override handle(event: LvEvent): void {
        super.handle(event);
        const { name } = event;
        const place = placeOf(event);
        const step = valueStepOf(event);
        // A step of 0 is no step and goes on to the touch events. A step beyond the range is cut
        // off by setValue.
        if (step) this.take(this.current + step);
        else if (name === 'PRESSING' && place) this.take(this.drag.follow(place));
        else if (name === 'RELEASED' || name === 'PRESS_LOST') {
            // Forgets the turning, so that the next finger has to come near the ring again before
            // it moves anything.
            this.drag.end();
            this.engine.inputs.endEditing(this);
        }
    }

    private take(value: number | undefined): void {
        const before = this.current;
        if (value === undefined || value === before) return;
        this.setValue(value);
        // Compared once more because setValue limits the value: at a maximum of 100 a step to 101
        // changes nothing and sends no event.
        if (this.current !== before) this.send('VALUE_CHANGED');
    }

    private get isKnobAtStart() {
        const { mode, current, min, max } = this;
        // The middle has to be cut off just as in follow, or the knob would sit on the end that
        // stands still.
        return mode === ArcMode.reverse || (mode === ArcMode.symmetrical && current < Math.trunc((min + max) / 2));
    }

    private get knobAngle() {
        // Reads the indicator and not the stored knob angle, so the drawn knob also follows
        // setIndicator.
        return this.rotation + (this.isKnobAtStart ? this.indicator.start : this.indicator.end);
    }

    private knobArea(center: { x: number; y: number }, radius: number): Area {
        const half = this.style('arc_width', Part.indicator) >> 1;
        const angle = (this.knobAngle * Math.PI) / 180;
        // The knob sits on the middle of the ring's width. The tiny addition makes up for rounding
        // in the sine and cosine: 100 times the sine of 30 degrees comes out just below 50 and
        // would be cut to 49.
        const x = center.x + Math.floor((radius - half) * Math.cos(angle) + 1e-6);
        const y = center.y + Math.floor((radius - half) * Math.sin(angle) + 1e-6);
        const pad = (side: 'left' | 'right' | 'top' | 'bottom') => this.style(`pad_${side}`, Part.knob) + half;
        return { x1: x - pad('left'), y1: y - pad('top'), x2: x + pad('right'), y2: y + pad('bottom') };
    }
}
