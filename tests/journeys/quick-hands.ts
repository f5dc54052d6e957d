import type { Locator, Page } from 'playwright-core';
import { until } from './application.ts';
import { ScreenInput } from './screen-input.ts';

export type Place = readonly [x: number, y: number];

/** A mouse tells 125 times a second where it is, whatever the page does meanwhile. */
const REPORT = 8;

/**
 * The user's hands on a page, which wait for nobody: Playwright's mouse moves on only when the page has dealt with the move before, and so
 * never meets a page that is behind. Places are those of the page. Only on Linux.
 */
export class QuickHands {
    #at: Place = [0, 0];

    static async on(page: Page): Promise<QuickHands> {
        const origin = await page.evaluate((): Place => [screenX + (outerWidth - innerWidth) / 2, screenY + outerHeight - innerHeight]);
        return new QuickHands(await ScreenInput.open(), origin);
    }

    private constructor(
        private readonly input: ScreenInput,
        private readonly origin: Place
    ) {}

    /** Moves there in so many milliseconds. */
    async moveTo(place: Place, duration = 60): Promise<void> {
        const [fromX, fromY] = this.#at;
        const reports = Math.max(1, Math.round(duration / REPORT));
        await inRhythm(reports, REPORT, index => {
            const part = (index + 1) / reports;
            this.#jump([fromX + (place[0] - fromX) * part, fromY + (place[1] - fromY) * part]);
        });
    }

    /** Presses at the first place, and lets go at the last while the hand still moves, unless there is something to do before. */
    async drag(from: Place, to: Place, duration = 60, beforeRelease?: () => Promise<unknown>): Promise<void> {
        this.#jump(from);
        this.input.holdButton(true);
        await this.moveTo(to, duration);
        await beforeRelease?.();
        this.input.holdButton(false);
    }

    async click(place: Place, times = 1): Promise<void> {
        this.#jump(place);
        await inRhythm(times, 80, () => {
            this.input.holdButton(true);
            this.input.holdButton(false);
        });
    }

    /** "\n" is the Enter key. */
    async type(text: string, milliseconds = 30): Promise<void> {
        await inRhythm(text.length, milliseconds, index => this.input.typeLetter(text[index]!));
    }

    /** A combination such as "Control+Shift+N". */
    async press(combination: string): Promise<void> {
        await this.input.press(combination);
    }

    /** Does something with a key such as "Shift" held. */
    async holding(key: string, act: () => Promise<void>): Promise<void> {
        this.input.holdKey(key, true);
        await act();
        this.input.holdKey(key, false);
    }

    /** Lets go of mouse and keyboard. */
    rest(): void {
        this.input.close();
    }

    #jump([x, y]: Place) {
        this.#at = [x, y];
        this.input.movePointer(Math.round(this.origin[0] + x), Math.round(this.origin[1] + y));
    }
}

/** Waits until the element can be seen: a view may just be drawing it anew. */
export async function middleOf(element: Locator): Promise<Place> {
    let box: Awaited<ReturnType<Locator['boundingBox']>> = null;
    await until(async () => (box = await element.boundingBox()), () => `${element} is seen`);
    const { x, y, width, height } = box!;
    return [Math.round(x + width / 2), Math.round(y + height / 2)];
}

/** However late a timer comes, the next step isn't. */
async function inRhythm(steps: number, milliseconds: number, act: (index: number) => void): Promise<void> {
    const start = performance.now();
    for (let index = 0; index < steps; index++) {
        await new Promise(resolve => setTimeout(resolve, start + index * milliseconds - performance.now()));
        act(index);
    }
}
