/*
 * Measures in a real page how fast a property grid follows its selection, and how many frames come
 * late while a colour is dragged. Both helpers run their loops inside the page, so that messages
 * to the browser don't count. The run times two kinds of selection change first, then selects 200
 * widgets, opens the colour picker and compares a drag with the page at rest.
 */
import type { Page } from 'playwright-core';
import { startGallery } from '../../src/ui/browser/testing/gallery.ts';

export const name = 'the properties of a selection stand at once, and follow a drag on a colour';

/** Milliseconds from the choice of a selection until its properties are laid out; the median of several. */
const timeSelections = (page: Page, selections: string[]): Promise<number> =>
    page.evaluate(async names => {
        const times: number[] = [];
        // Of the 40 times the first 10 are dropped; index 15 of the remaining 30, once sorted, is
        // the upper of the two middle ones.
        for (let i = 0; i < 40; i++) {
            // Going through the names in turn makes each click change the selection: with '1' and
            // '1000', even rounds choose one object and odd ones a thousand.
            const button = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === names[i % names.length])!;
            const start = performance.now();
            button.click();
            // Lets updates that were put off to a microtask happen before the layout is asked for.
            await Promise.resolve();
            // Reading the height forces the browser to lay out at once, so that this work falls
            // into the measured time.
            void document.body.offsetHeight;
            times.push(performance.now() - start);
            // Gives the page time to paint and finish what is left, outside the measurement.
            await new Promise(resolve => setTimeout(resolve, 30));
        }
        // The first ones also compile the code.
        return times.slice(10).sort((a, b) => a - b)[15]!;
    }, selections);

const FRAMES = 120;

/** Frames that came late, with a drag over the picker's square or at rest. */
const lateFrames = (page: Page, isDragging: boolean): Promise<number> =>
    page.evaluate(
        async ([frames, isDragging]) => {
            const square = document.querySelector('.color-square')!;
            const { x, y } = square.getBoundingClientRect();
            // The events below are made by script and belong to no active pointer, for which the
            // real method would throw.
            square.setPointerCapture = () => {};
            // Stands for the held button: at rest the same events arrive, but the square is told
            // that it holds no pointer.
            square.hasPointerCapture = () => isDragging;
            const nextFrame = () => new Promise<number>(requestAnimationFrame);
            let late = 0;
            let last = await nextFrame();
            for (let i = 0; i < frames; i++) {
                // Moves one pixel right and half a pixel down for each frame, so each event brings
                // another colour.
                square.dispatchEvent(new PointerEvent('pointermove', { bubbles: true, clientX: x + 10 + i, clientY: y + 10 + i / 2 }));
                const now = await nextFrame();
                // At 60 Hz frames come 16.7 ms apart and a missed one makes 33.3 ms, so 25 lies
                // halfway. A longer gap still counts as one.
                if (now - last > 25) late++;
                last = now;
            }
            return late;
        },
        [FRAMES, isDragging] as const
    );

export async function run() {
    const gallery = await startGallery();
    try {
        const page = await gallery.open('properties-of-many-objects');
        const one = await timeSelections(page, ['1', 'Another']);
        // Half of these changes go back to a single object; the median is over both directions.
        const thousand = await timeSelections(page, ['1', '1000']);
        await page.getByRole('button', { name: '200', exact: true }).click();
        await page.getByTitle('Pick a color').first().click();
        // Taken first and subtracted below: 5 late frames in the drag and 3 at rest count as 2.
        const atRest = await lateFrames(page, false);
        const late = await lateFrames(page, true);
        return [
            { label: 'Another component', value: one, limit: 16, unit: 'ms' },
            { label: '1,000 components', value: thousand, limit: 50, unit: 'ms' },
            { label: `Colour of 200 widgets: late frames of ${FRAMES}, beyond those of the page at rest`, value: Math.max(0, late - atRest), limit: 2, unit: 'frames' }
        ];
    } finally {
        await gallery.close();
    }
}
