/** Milliseconds since some moment. Tests set their own. */
export interface Clock {
    now(): number;
}

export const systemClock: Clock = { now: () => performance.now() };

interface Timer {
    time: number;
    run(): void;
}

/** What is to happen later, the next first; at the same moment in the order in which it was asked for. */
export class Timers {
    private readonly timers: Timer[] = [];

    constructor(private readonly clock: Clock) {}

    add(delay: number, run: () => void): void {
        const time = this.clock.now() + Math.max(delay, 0);
        let position = this.timers.length;
        while (position > 0 && this.timers[position - 1]!.time > time) position--;
        this.timers.splice(position, 0, { time, run });
    }

    /** How long until the next one is due; infinite when there is none. */
    get remaining(): number {
        const [next] = this.timers;
        return next ? Math.max(next.time - this.clock.now(), 0) : Infinity;
    }

    /** Runs what is due by now. What that adds waits for the next call, so that no timer can hold up the rest. */
    runDue(): void {
        const now = this.clock.now();
        let count = 0;
        while (count < this.timers.length && this.timers[count]!.time <= now) count++;
        for (const timer of this.timers.splice(0, count)) timer.run();
    }

    clear(): void {
        this.timers.length = 0;
    }
}
