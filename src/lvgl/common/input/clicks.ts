import type { Point } from '../draw/line.ts';
import type { EventName } from '../engine/events.ts';

const LONGEST_PAUSE = 400;
const FARTHEST = 10;
const names: readonly EventName[] = ['SINGLE_CLICKED', 'DOUBLE_CLICKED', 'TRIPLE_CLICKED'];

/** Counts short clicks that follow each other closely. */
export class Clicks {
    private count = 0;
    private last = 0;
    private place: Point | undefined;

    /** What one more short click is. Keys have no place. */
    next(now: number, place?: Point): EventName {
        const isFar = place && this.place && Math.hypot(place.x - this.place.x, place.y - this.place.y) > FARTHEST;
        this.count = now - this.last > LONGEST_PAUSE || isFar ? 0 : this.count;
        this.last = now;
        this.place = place;
        return names[this.count++ % names.length]!;
    }
}
