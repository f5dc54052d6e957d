import { LONGEST_TIME } from '../../../base/common/delay.ts';
import { providedFunction } from '../../../base/common/provided.ts';
import type { Engine } from '../../../engine/common/run/engine.ts';

/** How long the engine works before the page may answer the user, in milliseconds. */
const SLICE = 5;
/** How often at most the views hear of what has changed. */
const FRAME = 16;
/** How often at least they hear of it while the engine works, even when that takes them long. */
const LONGEST_FRAME = 200;
/** How long the engine may hold up a page that is about to go. */
const LAST_TIME = 200;
/** Comes when the page has time again. */
const FRAME_IS_OVER = 'frame is over';

/** Calls back after so many milliseconds, unless the answer is called before. */
type Alarm = (milliseconds: number, ring: () => void) => () => void;

const timerAlarm: Alarm = (milliseconds, ring) => {
    const timer = setTimeout(ring, milliseconds);
    return () => clearTimeout(timer);
};

/** Where timers are late, the page provides something better. */
export const [setAlarm, provideAlarm] = providedFunction(timerAlarm);

/**
 * Lets an engine work in slices for as long as it has something to do. Messages drive it, not timers: those wait for at least four
 * milliseconds each, and for seconds in windows that nobody sees.
 */
export class MainLoop {
    private readonly channel = new MessageChannel();
    /** A message is under way that begins the next slice. */
    private isAwake = false;
    /** A slice comes before the page does anything else. */
    private isAnswering = false;
    private isOver = false;
    private stopSleeping = () => {};
    private lastFrame = -Infinity;
    /** How long the views and the browser were busy with the last frame. */
    private frameTook = 0;
    /** When the page could last do something else. */
    private lastPause = -Infinity;
    /** The page is about to go, and has no time after this moment. */
    private lastMoment: number | undefined;

    /** `showFrame` answers for how long the views can stay as they are while the engine rests. */
    constructor(
        private readonly engine: Pick<Engine, 'run' | 'onWork'>,
        private readonly showFrame: () => number
    ) {
        this.channel.port1.addEventListener('message', event => {
            this.lastPause = performance.now();
            if ((event as Event & { data: unknown }).data === FRAME_IS_OVER) {
                this.frameTook = this.lastPause - this.lastFrame;
                return;
            }
            this.isAwake = false;
            this.runSlice();
        });
        this.channel.port1.start();
        engine.onWork = () => this.goOn();
    }

    /** Something has given the engine work. */
    wake(): void {
        if (this.isAwake || this.isAnswering || this.isOver) return;
        if (this.lastMoment !== undefined) {
            if (performance.now() < this.lastMoment) this.runSoon();
            return;
        }
        this.isAwake = true;
        this.stopSleeping();
        this.channel.port2.postMessage(undefined);
    }

    /** The user has done something. The flow hears of it at once: what he does next may come into the same inputs. */
    answer(): void {
        this.lastPause = performance.now();
        this.runSoon();
    }

    /** The page is about to go: no message and no timer comes any more, so the engine does now what it can. */
    hurry(): void {
        this.lastMoment = performance.now() + LAST_TIME;
        this.isAwake = false;
        this.runSlice();
    }

    /** What comes from outside is answered before the page does anything else, unless it has had to wait for long already. */
    private goOn(): void {
        if (this.isAwake || this.isOver || performance.now() - this.lastPause > SLICE) return this.wake();
        this.runSoon();
    }

    private runSoon(): void {
        if (this.isAnswering || this.isOver) return;
        this.isAnswering = true;
        this.stopSleeping();
        queueMicrotask(() => {
            this.isAnswering = false;
            this.runSlice();
        });
    }

    end(): void {
        this.isOver = true;
        this.stopSleeping();
        this.engine.onWork = undefined;
        this.channel.port1.close();
        this.channel.port2.close();
    }

    private runSlice(): void {
        if (this.isOver) return;
        const wait = this.engine.run(SLICE);
        const now = performance.now();
        // What has happened last is shown when its frame is due, also when the engine rests until then.
        let restlessness = this.lastFrame + this.frameLength - now;
        if (restlessness <= 0) {
            this.lastFrame = now;
            restlessness = this.showFrame();
            if (!this.isOver) this.channel.port2.postMessage(FRAME_IS_OVER);
        }
        if (wait === 0) this.wake();
        else this.sleep(Math.min(wait, restlessness));
    }

    /** The views get half of the time at most: the user would wait behind them with every key. */
    private get frameLength(): number {
        return Math.max(FRAME, Math.min(2 * this.frameTook, LONGEST_FRAME));
    }

    private sleep(milliseconds: number): void {
        if (this.isAwake || this.isOver || milliseconds === Infinity) return;
        this.stopSleeping();
        this.stopSleeping = setAlarm(Math.min(milliseconds, LONGEST_TIME), () => this.wake());
    }
}
