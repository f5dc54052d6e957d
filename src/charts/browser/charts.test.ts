/*
 * Drives the chart section of the gallery through Playwright and checks what a user can read
 * there: popovers, axis labels, ruler fields and measurements. Before each test the stack of three
 * signals gets its rulers tab opened and its first plot measured; `moveTo` and `drag` then turn
 * fractions of that plot into mouse positions. As the time axis begins with 100 ms in view, a
 * fraction of 0.3 is 30 ms until a test zooms. The expected values follow from the signals and
 * ruler positions that the gallery sets.
 */
import type { Locator, Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { useGallery } from '../../ui/browser/testing/gallery-page.ts';

const openSection = useGallery();
let page: Page;
let stack: Locator;
let plot: { x: number; y: number; width: number; height: number };

beforeEach(async () => {
    page = await openSection('charts');
    stack = page.getByRole('region', { name: 'Three signals of a million samples' });
    await stack.getByRole('tab', { name: 'Rulers' }).click();
    // Relative to the viewport and read once, so it no longer fits after scrolling. Tests of
    // stacks further down scroll first and measure their own plot.
    plot = (await stack.locator('.chart-plot').first().boundingBox())!;
});

/** A place in the first chart, as parts of its plot. */
const moveTo = (x: number, y: number, options = {}) => page.mouse.move(plot.x + x * plot.width, plot.y + y * plot.height, options);

/**
 * The way is split into four moves, so that the page sees the pointer travel while the button is
 * down.
 */
async function drag(from: [number, number], to: [number, number], button: 'left' | 'right' = 'left') {
    await moveTo(...from);
    await page.mouse.down({ button });
    await moveTo(...to, { steps: 4 });
    await page.mouse.up({ button });
}

/** What the time axis shows, by its first and last label. */
const times = async () => (await stack.locator('.chart-x-axis text').allTextContents()).toSorted((a, b) => parseFloat(a) - parseFloat(b));

test('the cursor finds a glitch of one sample among a million', async () => {
    // 45.8 ms, where the glitch is. On a plot 1000 pixels wide, a thousand samples share each
    // column, so the one that stands out must survive the reduction.
    await moveTo(0.458, 0.35);
    await expect.poll(() => page.locator('.chart-popover').textContent()).toMatch(/^Gate2.4V/);
    await page.mouse.move(0, 0);
    await expect.poll(() => page.locator('.chart-popover').count()).toBe(0);
});

test('what hardly moves can be read at the cursor, at rulers and in measurements', async () => {
    const steady = page.getByRole('region', { name: 'Signals that hardly move' });
    await steady.scrollIntoViewIfNeeded();
    const { x, y, width, height } = (await steady.locator('.chart-plot').first().boundingBox())!;
    // At 90 ms the reference is 10.00025 + 0.00015 · sin(6), about 10.00021 V. Fewer decimals
    // would show it as a plain 10 V.
    await page.mouse.move(x + 0.9 * width, y + height / 2);
    await expect.poll(() => page.locator('.chart-popover').textContent()).toMatch(/^Reference10\.0002\d+V/);
    await steady.getByRole('tab', { name: 'Rulers' }).click();
    expect([await steady.getByLabel('Y1').inputValue(), await steady.getByLabel('Y2').inputValue()]).toEqual(['10.0002V', '10.0003V']);
    await steady.getByRole('button', { name: 'Refresh' }).click();
    // Minimum, maximum and average, in the order in which the gallery lists them. The sine
    // completes a little more than one period, so it reaches both extremes and its average stays
    // near 10.00025 V.
    await expect.poll(() => steady.locator('output[title^="10."]').allTextContents()).toEqual([expect.stringMatching(/^10.0001/), '10.0004V', expect.stringMatching(/^10.0002/)]);
});

test('a line has no gaps where it is at its lowest', async () => {
    // Runs inside the page, so it can use nothing from this module, only its argument and what the
    // browser offers.
    const countGaps = (canvas: HTMLCanvasElement) => {
        const { width, height } = canvas;
        const { data } = canvas.getContext('2d')!.getImageData(0, 0, width, height);
        // Each pixel takes four bytes, the last of which is its opacity. A column counts as drawn
        // when one pixel in it isn't fully transparent.
        const isDrawn = (x: number) => Array.from({ length: height }, (_, y) => data[4 * (y * width + x) + 3]!).some(opacity => opacity > 0);
        // Leaves out ten columns at either side: with a width of 800, columns 10 to 789 are looked
        // at.
        return Array.from({ length: width - 20 }, (_, x) => x + 10).filter(x => !isDrawn(x)).length;
    };
    for (const line of await stack.locator('canvas.chart-line').all()) await expect.poll(() => line.evaluate(countGaps as never)).toBe(0);
});

test('the cursor reads a spectrum', async () => {
    const area = page.getByRole('region', { name: 'A logarithmic axis' }).locator('.chart-plot');
    await area.scrollIntoViewIfNeeded();
    const { x, y, width, height } = (await area.boundingBox())!;
    // The axis runs from 1 Hz to just under 50 kHz, about 4.7 decades, so 10 Hz lies one decade
    // in, at roughly 21% of the width.
    await page.mouse.move(x + (width * Math.log10(10)) / Math.log10(50_000), y + height / 2);
    await expect.poll(() => page.locator('.chart-popover').textContent()).toMatch(/10Hz$/);
});

test('wheel, keys and buttons move and zoom the time axis, and the scroll bar follows', async () => {
    const whole = await times();
    await moveTo(0.01, 0.5);
    await page.keyboard.down('Control');
    for (let turn = 0; turn < 4; turn++) await page.mouse.wheel(0, -100);
    await page.keyboard.up('Control');
    await expect.poll(times).toEqual(['10ms', '20ms']);
    expect(await times()).not.toEqual(whole);

    const bar = stack.locator('.chart-scroll-bar-x');
    await stack.getByRole('group', { name: 'Charts' }).press('End');
    await expect.poll(times).toContain('90ms');
    // One pixel of tolerance, since `scrollLeft` can be a fraction while the two other sizes are
    // rounded.
    await expect.poll(() => bar.evaluate(element => element.scrollLeft + element.clientWidth >= element.scrollWidth - 1)).toBe(true);
    // The other direction: here the scroll bar moves the axis, where before the key moved the bar.
    await bar.evaluate(element => (element.scrollLeft = 0));
    await expect.poll(times).toContain('0');

    for (let click = 0; click < 4; click++) await stack.locator('.chart-x-axis').getByRole('button', { name: 'Zoom Out' }).click();
    // However quickly they follow each other, four steps out take back the four that went in.
    await expect.poll(times).toEqual(['0', '50ms']);
});

test('rulers are drawn, pulled past each other, moved together and typed', async () => {
    // Without `exact`, Playwright would also accept names that merely contain this one.
    const value = (name: string) => stack.getByRole('textbox', { name, exact: true });
    const values = async () => [await value('X1').inputValue(), await value('X2').inputValue()];
    expect(await values()).toEqual(['30ms', '70ms']);
    // A click on the title, by a hand that isn't still.
    await drag([0.5, -0.04], [0.503, -0.04]);
    expect(await values()).toEqual(['30ms', '70ms']);

    // X2 is taken at 70 ms and dropped beyond X1. The fields keep the smaller value first, so the
    // unmoved 30 ms now stands in X2.
    await drag([0.7, 0.5], [0.2, 0.5]);
    expect(await values()).toEqual(['20ms', '30ms']);
    // Taken between the rulers, both move by the same 20 ms.
    await drag([0.25, 0.5], [0.45, 0.5]);
    expect(await values()).toEqual(['40ms', '50ms']);
    // Begun away from both rulers, a drag draws a new pair from where it starts to where it ends.
    await drag([0.6, 0.5], [0.8, 0.5]);
    expect(await values()).toEqual(['60ms', '80ms']);

    await value('X2').fill('1s');
    expect(await value('X2').getAttribute('aria-invalid')).toBe('true');
    await value('X1').fill('10ms');
    // 80 ms - 10 ms: the rejected 1 s, which lies beyond the end of the axis, has left X2 where it
    // was.
    expect(await stack.locator('.chart-ruler-values output').textContent()).toBe('70ms');
});

test('measurements are taken between the rulers when the user asks for it', async () => {
    const refresh = stack.getByRole('button', { name: 'Refresh' });
    await refresh.click();
    // Between 30 and 70 ms pulses begin at 32 and 52 ms, which makes 50 Hz despite the glitch
    // between them. The maximum is 3.3 V plus 0.02 V of noise, and 0.06 V below the pulses leaves
    // 3.26 V from peak to peak.
    await expect.poll(() => stack.locator('.chart-measurements output').allTextContents()).toEqual(['50Hz', '3.32V', '3.26V']);
    expect(await refresh.count()).toBe(0);
    // Moving X1 changes the measured range, so the button that went away after the refresh has to
    // return.
    await drag([0.3, 0.5], [0.1, 0.5]);
    await refresh.waitFor();

    await stack.getByRole('button', { name: 'Add Measurement' }).click();
    await page.getByRole('menuitem', { name: 'FFT' }).click();
    await refresh.click();
    await stack.getByRole('tab', { name: 'FFT (Gate)' }).waitFor();
    await expect.poll(() => stack.locator('.docking .charts').count()).toBe(1);
});

test('without rulers a drag zooms to a rectangle, and the right button moves the charts', async () => {
    // With the rulers on, the same drag would draw or move them.
    await stack.getByRole('checkbox', { name: 'Enable X axis rulers' }).uncheck();
    await drag([0.4, 0.5], [0.5, 0.52]);
    await expect.poll(times).toEqual(expect.arrayContaining(['40ms', '45ms']));
    // Pulling to the left by half the plot brings later times into view.
    await drag([0.9, 0.5], [0.4, 0.5], 'right');
    await expect.poll(times).toContain('50ms');
});
