import { LONGEST_TIME } from '../../../base/common/delay.ts';

/** Who looks at the clock so much too late has heard nothing meanwhile, in milliseconds. */
const STANDSTILL = 20;
/** What has come by then is read in this time. */
const HEARING_TIME = 100;

/** Waits for what an instrument says. It isn't to blame when the computer has stood still. */
export class Patience {
    #timer: NodeJS.Timeout | undefined;

    /** Begins anew. */
    start(milliseconds: number, onEnd: () => void): void {
        this.stop();
        const time = Math.min(milliseconds, LONGEST_TIME);
        const end = performance.now() + time;
        this.#timer = setTimeout(() => (performance.now() - end < STANDSTILL ? onEnd() : this.start(HEARING_TIME, onEnd)), time);
    }

    stop(): void {
        clearTimeout(this.#timer);
    }
}
