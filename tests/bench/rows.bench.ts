/*
 * Scrolls a long list, tree and table in a real page and counts the frames that come late. Each is
 * opened in its own section, first measured at rest and then while it scrolls, and the difference
 * is reported, so that a busy computer isn't blamed on the rows.
 */
import type { Page } from 'playwright-core';
import { startGallery } from '../../src/ui/browser/testing/gallery.ts';

export const name = '100,000 rows scroll without a dropped frame';

const FRAMES = 300;

/** Frames that came late while the element scrolled, in steps from a few rows to many pages; without one, of a page at rest. */
const lateFrames = (page: Page, selector: string | undefined): Promise<number> =>
    page.evaluate(
        async ([selector, frames]) => {
            const element = selector === undefined ? undefined : document.querySelector(selector)!;
            element?.scrollIntoView();
            const nextFrame = () => new Promise<number>(requestAnimationFrame);
            // Lets the jump to the element be drawn before the counting starts.
            await nextFrame();
            let late = 0;
            let last = await nextFrame();
            for (let frame = 0; frame < frames; frame++) {
                // The 300 frames fall into three equal parts: frames 0 to 99 move by 40 pixels,
                // 100 to 199 by 400, and the rest by 9,000.
                if (element) element.scrollTop += [40, 400, 9000][Math.floor((3 * frame) / frames)]!;
                const now = await nextFrame();
                // Halfway between one frame of a 60 Hz screen and two.
                if (now - last > 25) late++;
                last = now;
            }
            return late;
        },
        [selector, FRAMES] as const
    );

export async function run() {
    const gallery = await startGallery();
    try {
        const figures = [];
        for (const [label, section, selector] of [
            ['List', 'lists', '#many-list'],
            ['Tree', 'trees', '#many-nodes'],
            ['Table', 'tables', '#many-rows']
        ] as const) {
            const page = await gallery.open(section);
            // Gives the section time to settle, so that its opening doesn't count as lateness at
            // rest.
            await page.waitForTimeout(500);
            const atRest = await lateFrames(page, undefined);
            // Noise can make the page at rest the later one; that counts as 0.
            const value = Math.max(0, (await lateFrames(page, selector)) - atRest);
            figures.push({ label: `${label}: late frames of ${FRAMES}, beyond those of the page at rest`, value, limit: 2, unit: 'frames' });
        }
        return figures;
    } finally {
        await gallery.close();
    }
}
