/*
 * Tests how ShownSamples behaves while answers are on their way: whether a single high sample
 * stays visible, and which ranges are asked for. SlowSource holds back columns and samples until
 * answer is called, and then computes them with LocalSamples. The tests take turns between get,
 * which may ask, and answer, which lets one request complete.
 */
import { expect, test } from 'vitest';
import type { ColumnRange, SampleSource } from '../../common/samples/sample-source.ts';
import { WaveformFormat } from '../../common/samples/waveform-formats.ts';
import { LocalSamples } from './local-samples.ts';
import { toPixelColumns } from './pixel-columns.ts';
import { type ShownRange, ShownSamples } from './shown-samples.ts';

const LENGTH = 100_000;
const GLITCH = 45_678;
const values = new Float64Array(LENGTH);
values[GLITCH] = 7;
const local = new LocalSamples({ format: WaveformFormat.NUMBER_ARRAY, values, offset: 0, scale: 1 });

/** Answers when the test says so. */
class SlowSource implements SampleSource {
    asked: ColumnRange[] = [];
    private answers: (() => void)[] = [];

    private later<Result>(result: () => Result): Promise<Result> {
        return new Promise(resolve => this.answers.push(() => resolve(result())));
    }
    columns(range: ColumnRange) {
        this.asked.push(range);
        return this.later(() => local.columns(range));
    }
    samples = (from: number, to: number) => this.later(() => local.samples(from, to));
    dots = () => new Uint8Array();
    /**
     * Releases the oldest request. The timeout lets the promise handlers of ShownSamples run
     * before the test goes on.
     */
    async answer() {
        this.answers.shift()?.();
        await new Promise(done => setTimeout(done));
    }
}

const range = (from: number, samplesPerPixel: number): ShownRange => ({ from, samplesPerPixel, pixels: 100 });
const glitchAt = (shown: ShownSamples, asked: ShownRange) => toPixelColumns(shown.get(asked), asked).max.indexOf(7);

test('a glitch of one sample stands on its pixel at every zoom, and while better samples are on their way', async () => {
    const source = new SlowSource();
    let changes = 0;
    const shown = new ShownSamples(source, LENGTH, () => changes++);
    const whole = range(0, 1000);
    expect(glitchAt(shown, whole)).toBe(-1);
    await source.answer();
    // Sample 45678 at 1000 samples per pixel lies in column 45.
    expect([glitchAt(shown, whole), changes]).toEqual([45, 1]);

    for (const samplesPerPixel of [300, 17, 0.5]) {
        // Puts the glitch 50.2 pixels from the left.
        const zoomed = range(GLITCH - 50.2 * samplesPerPixel, samplesPerPixel);
        const early = glitchAt(shown, zoomed);
        expect(early).toBeGreaterThanOrEqual(0);
        // A coarser column marks each pixel it touches, and indexOf finds the first of them, so
        // the glitch may appear too far left but not too far right.
        expect(early).toBeLessThanOrEqual(50);
        await source.answer();
        expect(Math.abs(glitchAt(shown, zoomed) - 50)).toBeLessThanOrEqual(1);
    }
});

test('moving a little asks for nothing, and what was asked for meanwhile is asked for once', async () => {
    const source = new SlowSource();
    const shown = new ShownSamples(source, LENGTH, () => {});
    shown.get(range(50_000, 100));
    await source.answer();
    shown.get(range(51_000, 100));
    // Columns 450 to 649 are here, and 51000 to 61000 with 20 spare pixels at each side lies
    // within them.
    expect(source.asked.length).toBe(1);
    // The first range needs samples up to 66000 with its spare, more than is here, so it is asked
    // for; the other two come while that request is open.
    for (const from of [54_000, 55_000, 60_000]) shown.get(range(from, 100));
    await source.answer();
    shown.get(range(60_000, 100));
    // Each request starts 50 columns before its range: 500, 540 and 600 become 450, 490 and 550.
    // The range from 55000 was never asked for.
    expect(source.asked.map(({ first }) => first)).toEqual([450, 490, 550]);
});
