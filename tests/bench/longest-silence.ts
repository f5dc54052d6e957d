import type { Page } from 'playwright-core';

/** Looks from now on for how long a page answers nothing. The answer ends that, and tells the longest such time in milliseconds. */
export async function watchSilence(page: Page): Promise<() => Promise<number>> {
    await page.evaluate(() => {
        const state = { longest: 0, last: performance.now(), isOver: false };
        const channel = new MessageChannel();
        channel.port1.onmessage = () => {
            const now = performance.now();
            state.longest = Math.max(state.longest, now - state.last);
            state.last = now;
            if (!state.isOver) channel.port2.postMessage(null);
        };
        channel.port2.postMessage(null);
        Object.assign(globalThis, { state });
    });
    return () =>
        page.evaluate(() => {
            const { state } = globalThis as unknown as { state: { longest: number; isOver: boolean } };
            state.isOver = true;
            return state.longest;
        });
}
