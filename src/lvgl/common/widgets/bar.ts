/*
 * Draws a rectangle filled according to a value, or between two values in range mode. The setters
 * limit the targets, from and to, and hand them to move, which brings them into shown at once or
 * by animation. Drawing reads only shown, so value already tells the target while the picture is
 * still on its way. Track, direction and mode then turn the shown values into the filled area.
 */
import { BaseDirection, DPI, Flag, Part } from '../constants/codes.ts';
import { type Area, heightOf, widthOf } from '../draw/area.ts';
import { fittingRadius } from '../draw/rounded.ts';
import type { Surface } from '../draw/surface.ts';
import { drawWithinRounded } from '../draw/within-rounded.ts';
import type { Engine } from '../engine/engine.ts';
import { drawBox, extraSizeOf, readBox } from '../objects/box.ts';
import { LvObject } from '../objects/object.ts';

export const BarMode = { normal: 0, symmetrical: 1, range: 2 } as const;
const THINNEST = 4;
const ANIMATION_TIME = 200;

/** A rectangle that is filled as far as its value goes. */
export class Bar extends LvObject {
    min = 0;
    max = 100;
    mode: number = BarMode.normal;
    /** The greatest value is where else the least one is: the range was given that way. */
    private isReversed = false;
    /** 0 follows the sides; 1 is horizontal, 2 vertical. */
    orientation = 0;
    private from = 0;
    private to = 0;
    /** What is drawn while the value moves there. */
    private readonly shown = { from: 0, to: 0 };

    constructor(engine: Engine, parent: LvObject | undefined, kind = 'bar') {
        super(engine, parent, kind);
        this.flags &= ~Flag.scrollable;
    }

    override get defaultWidth() {
        return DPI * 2;
    }
    override get defaultHeight() {
        return Math.trunc(DPI / 10);
    }

    get value() {
        return this.to;
    }
    get startValue() {
        return this.mode === BarMode.range ? this.from : this.min;
    }

    setRange(from: number, to: number): void {
        // Version 9 swaps a falling range, so that min stays the smaller one for all limits, and
        // remembers the direction: 100 to 0 becomes 0 to 100, drawn backwards. Version 8 keeps the
        // numbers as given.
        this.isReversed = from > to && !this.engine.traits.isVersion8;
        const [min, max] = this.isReversed ? [to, from] : [from, to];
        this.min = min;
        this.max = max;
        // Outside range mode the start is tied to the least value, and setStartValue below returns
        // without doing anything.
        this.from = this.mode === BarMode.range ? this.from : min;
        this.setValue(this.to);
        this.setStartValue(this.from);
        this.invalidate();
    }

    setMode(mode: number): void {
        this.mode = mode;
        // Sets the shown start as well, since setStartValue would refuse to move it in the new
        // mode.
        if (mode !== BarMode.range) this.from = this.shown.from = this.min;
        this.invalidate();
    }

    setValue(value: number, isAnimated = false): void {
        // The range comes first, then the start value: in range mode with a start of 30, a value
        // of 10 becomes 30.
        this.to = Math.max(this.startValue, Math.min(this.max, Math.max(this.min, value)));
        this.move('to', this.to, isAnimated);
    }

    setStartValue(value: number, isAnimated = false): void {
        if (this.mode !== BarMode.range) return;
        // The start in turn can't pass the end, so the filled part never runs the wrong way.
        this.from = Math.min(this.to, Math.max(this.min, value));
        this.move('from', this.from, isAnimated);
    }

    private move(end: 'from' | 'to', value: number, isAnimated: boolean): void {
        const { clock } = this.engine;
        const apply = (now: number) => {
            this.shown[end] = now;
            this.invalidate();
        };
        // An animation still running would overwrite the new value. Each end has its own name at
        // the clock, so both can move at the same time.
        clock.stop(this, end);
        if (!isAnimated) return apply(value);
        // Begins at what is shown and not at the former target, so that a change on the way makes
        // no jump. A duration of 0 in the style counts as not given.
        clock.animate(this, end, { from: this.shown[end], to: value, duration: this.style('anim_duration') || ANIMATION_TIME, apply });
    }

    get isHorizontal() {
        // Without a set orientation a square bar counts as horizontal.
        return this.orientation === 1 || (this.orientation === 0 && this.width >= this.height);
    }

    /** Whether values grow to the left, or downwards. */
    protected get isBackwards() {
        // Two reasons to run backwards cancel each other: a reversed range in a right-to-left bar
        // grows to the right again. The text direction doesn't matter to vertical bars.
        return this.isReversed !== (this.isHorizontal && this.style('base_dir') === BaseDirection.rightToLeft);
    }

    private get isSymmetrical() {
        // Zero has to lie inside the range and not at its end; otherwise a symmetrical bar is
        // filled like a normal one.
        return this.mode === BarMode.symmetrical && this.min < 0 && this.max > 0;
    }

    override get extraSize(): number {
        return Math.max(super.extraSize, extraSizeOf(this, Part.indicator));
    }

    /** What can be filled. */
    protected get track(): Area {
        const pad = (side: 'left' | 'right' | 'top' | 'bottom') => this.style(`pad_${side}`);
        const { x1, y1, x2, y2 } = this.area;
        const area = { x1: x1 + pad('left'), y1: y1 + pad('top'), x2: x2 - pad('right'), y2: y2 - pad('bottom') };
        const { isHorizontal } = this;
        // Padding that leaves too little is ignored across the bar, and five pixels around the
        // middle are taken: a height of 10 with 4 above and below gets rows 3 to 7.
        if (isHorizontal && heightOf(area) < THINNEST)
            Object.assign(area, { y1: y1 + Math.trunc(this.height / 2) - 2, y2: y1 + Math.trunc(this.height / 2) + 2 });
        if (!isHorizontal && widthOf(area) < THINNEST)
            Object.assign(area, { x1: x1 + Math.trunc(this.width / 2) - 2, x2: x1 + Math.trunc(this.width / 2) + 2 });
        return area;
    }

    /** The filled part. */
    get indicatorArea(): Area {
        const area = this.track;
        const { isHorizontal, min, max, shown } = this;
        const length = isHorizontal ? widthOf(area) : heightOf(area);
        // Pixels from the least value: on 200 pixels for -100 to 100, zero lies at 100 and -50 at
        // 50. An empty range divides by 1.
        const place = (value: number) => Math.trunc((length * (value - min)) / Math.max(1, max - min));
        let from = place(this.mode === BarMode.range ? shown.from : min);
        let to = place(shown.to) + (isHorizontal ? this.engine.traits.barExcess : 0);
        // In that example a vertical bar at 50 fills pixels 100 to 149, and at -50 pixels 50 to
        // 100. At zero one pixel remains.
        if (this.isSymmetrical) {
            const zero = place(0);
            // On either side of zero the same pixel is the last one.
            [from, to] = shown.to > 0 ? [zero, to] : [isHorizontal ? to - 1 : to, zero + 1];
        }
        const { isBackwards } = this;
        // Vertical bars normally grow upwards from the lower edge. Both edges belong to an area,
        // hence the 1 added or taken off at the far end.
        if (!isHorizontal) return isBackwards ? { ...area, y1: area.y1 + from, y2: area.y1 + to - 1 } : { ...area, y1: area.y2 - to + 1, y2: area.y2 - from };
        return isBackwards ? { ...area, x1: area.x2 - to + 1, x2: area.x2 - from } : { ...area, x1: area.x1 + from, x2: area.x1 + to - 1 };
    }

    override draw(surface: Surface): void {
        super.draw(surface);
        const area = this.indicatorArea;
        const length = this.isHorizontal ? widthOf(area) : heightOf(area);
        // A sliver of one pixel isn't drawn, except in a symmetrical bar, where it marks zero.
        if (!this.isSymmetrical && length <= 1) return;
        const look = readBox(this, Part.indicator);
        // A gradient belongs to the whole bar, of which only a part shows.
        if (look.background.gradient) look.background.gradient.whole = this.track;
        // The indicator never shows beyond the round ends of the bar.
        const radius = fittingRadius(this.area, this.style('radius'));
        if (radius === 0) return drawBox(surface, area, look);
        drawWithinRounded(surface, this.area, radius, layer => drawBox(layer, area, look));
    }
}
