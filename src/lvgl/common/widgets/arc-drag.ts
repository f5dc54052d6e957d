import { Flag, Part } from '../constants/codes.ts';
import type { Point } from '../draw/line.ts';
import { angleOf } from './angle-of.ts';
import type { Arc } from './arc.ts';

/** An arc that would turn farther at once takes it for a finger that has crossed the gap between its ends. */
const FARTHEST = 280;

/** A finger that turns an arc. Angles are counted from where the arc begins. */
export class ArcDrag {
    /** Degrees in a second that the arc follows the finger. */
    rate = 720;
    private isTurning = false;
    /** When the arc has last turned, or stood at one of its ends. */
    private turnedAt = 0;
    private isNearStart = true;

    constructor(private readonly arc: Arc) {}

    end(): void {
        this.isTurning = false;
    }

    /** The value to which the finger brings the arc; none as long as it turns nothing. */
    follow(place: Point): number | undefined {
        const { arc, rate } = this;
        const { now } = arc.engine.clock;
        const { center, radius } = arc.circle;
        const from = { x: place.x - center.x, y: place.y - center.y };
        if (!this.isTurning && this.isNearRing(from, radius)) {
            this.isTurning = true;
            this.turnedAt = now;
        }
        if (!this.isTurning || (from.x === 0 && from.y === 0)) return undefined;
        const wanted = this.find((angleOf(from) - arc.rotation - arc.background.start + 1080) % 360, radius);
        if (wanted === undefined) return undefined;
        const most = Math.trunc((rate * (now - this.turnedAt)) / 1000);
        const value = arc.valueAt(arc.angle + Math.max(-most, Math.min(most, wanted - arc.angle)));
        if (value !== arc.value || value === arc.min || value === arc.max) this.turnedAt = now;
        return value;
    }

    /** A finger that never comes near the ring turns nothing. */
    private isNearRing({ x, y }: Point, radius: number): boolean {
        const width = this.arc.style('arc_width', Part.indicator);
        const inner = radius - width;
        return Math.hypot(x, y) > Math.max(1, inner - (this.arc.has(Flag.advHitTest) ? width : Math.max(inner >> 2, width)));
    }

    /** Where the arc has to go. A little beyond an end still means that end, but nobody gets from one to the other that way. */
    private find(angle: number, radius: number): number | undefined {
        const { arc } = this;
        const { isVersion8, losesFullArcs, arcEndRoom } = arc.engine.traits;
        const length = losesFullArcs ? arc.length % 360 : arc.length;
        const room = Math.trunc((360 * arcEndRoom) / Math.max(1, Math.trunc((2 * radius * 314) / 100)));
        const wasNearStart = this.isNearStart;
        if (angle <= length) {
            this.isNearStart = angle <= length / 2;
            return angle;
        }
        const isBeforeStart = angle >= 360 - room;
        if (!isBeforeStart && angle > length + room) return undefined;
        this.isNearStart = isBeforeStart;
        const isAcross = Math.abs((isBeforeStart ? angle - 360 : angle) - arc.angle) > FARTHEST;
        // In version 8 only the first moment beyond the other end doesn't count.
        if (isAcross && !(isVersion8 && wasNearStart === isBeforeStart)) return arc.angle;
        return isBeforeStart ? 0 : arc.length;
    }
}
