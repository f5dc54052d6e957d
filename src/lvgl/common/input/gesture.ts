import { Direction, Flag } from '../constants/codes.ts';
import type { Point } from '../draw/line.ts';
import type { LvObject } from '../objects/object.ts';

const SHORTEST = 50;
/** Pixels between two readings. */
const SLOWEST = 3;

/** A swipe that scrolls nothing. */
export class Gesture {
    private way: Point = { x: 0, y: 0 };
    private isOver = false;
    /** Where the last one went. */
    direction: number = Direction.none;

    begin(): void {
        this.way = { x: 0, y: 0 };
        this.isOver = false;
        this.direction = Direction.none;
    }

    /** Answers the object that has to hear of a gesture, once it is one. */
    follow(pressed: LvObject, { x, y }: Point): LvObject | undefined {
        if (this.isOver) return undefined;
        let object: LvObject | undefined = pressed;
        while (object?.has(Flag.gestureBubble)) object = object.parent;
        if (!object) return undefined;
        const isSlow = Math.abs(x) < SLOWEST && Math.abs(y) < SLOWEST;
        const way = isSlow ? { x, y } : { x: this.way.x + x, y: this.way.y + y };
        this.way = way;
        if (Math.abs(way.x) <= SHORTEST && Math.abs(way.y) <= SHORTEST) return undefined;
        this.isOver = true;
        if (Math.abs(way.x) > Math.abs(way.y)) this.direction = way.x > 0 ? Direction.right : Direction.left;
        else this.direction = way.y > 0 ? Direction.bottom : Direction.top;
        return object;
    }
}
