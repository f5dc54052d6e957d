/*
 * Draws an open chain of straight pieces through a list of points and sizes itself by them. Points
 * are stored as given, in pixels or percent; only those in pixels determine the size of the
 * content, while percentages are resolved against the size of the object at each draw. Turning
 * line styles into a look takes an object and a part, so it isn't tied to this class.
 */
import { CONTENT, Flag, isPercent, Part, percentOf } from '../constants/codes.ts';
import { drawLine, type LineLook, type Point } from '../draw/line.ts';
import type { Surface } from '../draw/surface.ts';
import type { Engine } from '../engine/engine.ts';
import { colorOf, opacityOf } from '../objects/box.ts';
import { LvObject } from '../objects/object.ts';

/** How a part draws lines. */
export function lineLookOf(object: LvObject, part: number = Part.main): LineLook {
    const isRounded = object.style('line_rounded', part) !== 0;
    return {
        width: object.style('line_width', part),
        color: colorOf(object, 'line_color', part),
        opa: (object.style('line_opa', part) * opacityOf(object, part)) / 255,
        dashWidth: object.style('line_dash_width', part),
        dashGap: object.style('line_dash_gap', part),
        roundStart: isRounded,
        roundEnd: isRounded,
        dashExcess: object.engine.traits.dashExcess
    };
}

export class Line extends LvObject {
    private points: Point[] = [];
    private isInverted = false;

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'line');
        this.flags &= ~Flag.clickable;
    }

    override get defaultWidth() {
        return CONTENT;
    }
    override get defaultHeight() {
        return CONTENT;
    }

    setPoints(points: Point[]): void {
        // Keeps the caller's array itself, so later changes in it are drawn without this object
        // being told; hand the list over again to have the size follow.
        this.points = points;
        this.changed();
    }

    /** Lets higher values lie higher. */
    setInverted(isInverted: boolean): void {
        this.isInverted = isInverted;
        this.invalidate();
    }

    /** Only version 8 leaves room for the width of the line. */
    private reachOf(values: number[]): number {
        // Percentages are left out, since they depend on the very size that is asked for. The 0
        // covers an empty list and negative values. For 5, 40 and 50 % the reach is 40, and in
        // version 8 with a line_width of 3 it is 43.
        return Math.max(0, ...values.filter(value => !isPercent(value))) + (this.engine.traits.isVersion8 ? this.style('line_width') : 0);
    }

    override get selfWidth(): number {
        return this.reachOf(this.points.map(({ x }) => x));
    }
    override get selfHeight(): number {
        return this.reachOf(this.points.map(({ y }) => y));
    }

    override get extraSize(): number {
        // Part of the width of a line along an edge lies outside the area, so the object claims at
        // least line_width around itself.
        return Math.max(super.extraSize, this.style('line_width'));
    }

    override draw(surface: Surface): void {
        super.draw(surface);
        const { width, height, area } = this;
        const place = (value: number, whole: number) => (isPercent(value) ? Math.trunc((percentOf(value) * whole) / 100) : value);
        const points = this.points.map(({ x, y }) => ({
            x: area.x1 + place(x, width) - this.scroll.x,
            y: this.isInverted ? area.y1 + height - place(y, height) : area.y1 + place(y, height) - this.scroll.y
        }));
        const look = lineLookOf(this);
        // Each round end closes the joint with the next piece.
        points.slice(1).forEach((point, index) => drawLine(surface, points[index]!, point, { ...look, roundStart: look.roundStart && index === 0 }));
    }
}
