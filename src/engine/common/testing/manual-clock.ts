import type { Clock } from '../run/clock.ts';

/** A clock that stands still until the test moves it. */
export class ManualClock implements Clock {
    private time = 0;

    now(): number {
        return this.time;
    }

    advance(milliseconds: number): void {
        this.time += milliseconds;
    }
}
