/*
 * Checks how axes find their range, their divisions and their labelled lines, from plain numbers
 * and without drawing. Most tests are tables of cases whose first entry says what is expected. The
 * lines are computed for a made-up axis 1000 pixels wide; the last test takes the range through a
 * whole controller.
 */
import { describe, expect, test, vi } from 'vitest';
import { CELSIUS_UNIT, FREQUENCY_UNIT, TIME_UNIT, UNKNOWN_UNIT, VOLTAGE_UNIT } from '../../../base/common/units.ts';
import { linearTicks, logarithmicTicks, type TickAxis } from './dynamic-ticks.ts';
import { aroundValues, findRange } from './find-range.ts';
import { fromLogScale, toLogScale } from './log-scale.ts';
import { calcSubdivisionScaleAndOffset, scaleZoomIn, scaleZoomOut } from './subdivision-scale.ts';

const WIDTH = 1000;

/**
 * An even axis, unless `rest` replaces parts of it. A `scale` given there doesn't change
 * `valueToPx`, which keeps the one calculated here: with 300 for a range of 0.9, the values still
 * spread over all 1000 pixels.
 */
function axis(from: number, to: number, steps: readonly number[], rest: Partial<TickAxis> = {}): TickAxis {
    const scale = WIDTH / (to - from);
    return {
        position: 'x',
        unit: UNKNOWN_UNIT,
        from,
        to,
        scale,
        steps,
        isOnBlack: false,
        valueToPx: value => (value - from) * scale,
        toLogScale: value => value,
        toShown: value => value,
        ...rest
    };
}

/**
 * Sorted by place, so the order in which the ticks of different steps come doesn't matter.
 */
const labels = (ticks: { label: string; px: number }[]) => ticks.filter(({ label }) => label).sort((a, b) => a.px - b.px).map(({ label }) => label).join(' ');

describe('lines at round values', () => {
    test('the finer fade, and have labels where there is room', () => {
        const ticks = linearTicks(axis(0, 100, [1, 10, 100]));
        expect(labels(ticks)).toBe('0 10 20 30 40 50 60 70 80 90 100');
        // The opacity is the last word of the colour, together with its closing bracket. Lines of
        // step 1 lie 10 pixels apart here, those of step 10 lie 100 apart, and the wider the gap,
        // the stronger the line.
        const opacity = (step: number) => ticks.find(tick => tick.step === step)!.color.split(' ').at(-1);
        expect([100, 10, 1].map(opacity)).toEqual(['0.900)', '0.294)', '0.112)']);
    });

    // In the first case, steps of 100ms would leave a single label between 10ms and 130ms, so
    // every 20ms gets one, about 167 pixels apart.
    test.each([
        ['steps that leave only one label also give the next finer lines some', axis(0.01, 0.13, TIME_UNIT.units, { unit: TIME_UNIT }), '20ms 40ms 60ms 80ms 100ms 120ms'],
        ['labels far from zero have the digits that tell them apart', axis(7.6391, 7.6394, TIME_UNIT.units, { unit: TIME_UNIT }), '7.6391s 7.6392s 7.6393s 7.6394s'],
        ['long labels keep their distance', axis(40_000, 40_000.000_003_9, TIME_UNIT.units.slice(6), { unit: TIME_UNIT }), '11h 6m 40s 11h 6m 40.000001s 11h 6m 40.000002s 11h 6m 40.000003s'],
        ['between the steps of a unit there are others where nothing else could be read', axis(20.08, 20.42, CELSIUS_UNIT.units, { unit: CELSIUS_UNIT }), '20.1°C 20.2°C 20.3°C 20.4°C'],
        ['a reference that hardly moves is read to its last digits', axis(9_999_999.55, 10_000_000.45, FREQUENCY_UNIT.units, { unit: FREQUENCY_UNIT, position: 'y', scale: 300 }), '9.9999996MHz 9.9999997MHz 9.9999998MHz 9.9999999MHz 10MHz 10.0000001MHz 10.0000002MHz 10.0000003MHz 10.0000004MHz'],
        ['what an instrument says beyond its range is no row of digits', axis(9.405e37, 1.0395e38, VOLTAGE_UNIT.units, { unit: VOLTAGE_UNIT }), '9.405e+37V 1.0395e+38V'],
        ['logarithmic values are written as what they stand for', axis(0, 3, [1], { toShown: value => 10 ** value - 1 }), '0 9 99 999']
    ])('%s', (_, given, expected) => {
        expect(labels(linearTicks(given))).toBe(expected);
    });

    // Near 10,000 neighbouring floating-point numbers lie about 1.8e-12 apart, so adding a step of
    // 1e-15 gives the same number again and a loop would never move on. With 5e-322 the scale of
    // the axis even overflows to infinity.
    test.each([
        ['a steady resistance, calculated from voltage and current', linearTicks, 9_999.999_999_999_998, 10_000.000_000_000_002],
        ['what is left of a calculation that should give 0', linearTicks, 0, 5e-322],
        ['the end of a spectrum', logarithmicTicks, 1e9 - 1e-6, 1e9]
    ])('%s has an end of them, however little of it is shown', (_, ticks, from, to) => {
        expect(ticks(axis(from, to, [1e-15, 1e-12, 1e-9, 1e-6, 1e-3, 1])).length).toBeLessThan(20);
    });

    test.each([
        ['a fast signal', 50_000, 0.1, '1Hz 3Hz 10Hz 30Hz 100Hz 300Hz 1KHz 3KHz 10KHz 30KHz'],
        ['one whose first value lies far from 1', 1e9, 20_000, '10KHz 100KHz 1MHz 10MHz 100MHz 1GHz'],
        ['a slow one', 5, 0.001, '1mHz 3mHz 10mHz 30mHz 100mHz 300mHz 1Hz 3Hz']
    ])('the spectrum of %s has lines in each decade', (_, max, smallest, expected) => {
        const limit = (value: number) => Math.min(Math.max(value, 0), max);
        // The axis runs evenly from 0 to `max`, and the two functions lead from a frequency to its
        // place on it and back. `limit` keeps both within the axis.
        const given = axis(0, max, FREQUENCY_UNIT.units, {
            unit: FREQUENCY_UNIT,
            valueToPx: value => (limit(fromLogScale(value, max, smallest)) * WIDTH) / max,
            toLogScale: place => limit(toLogScale(place, max, smallest))
        });
        expect(labels(logarithmicTicks(given))).toBe(expected);
    });
});

describe('fixed divisions', () => {
    // The divisions have to cover the range from an offset that is a multiple of the scale. From
    // 0.95 to 8.95, eight divisions of 1 would be just wide enough but can't start at 0.95, so
    // they grow to 1.2 and reach from 0 to 9.6.
    test.each([
        [0, 100, 24, { scale: 5, offset: 0 }],
        [0.01, 0.09, 8, { scale: 0.01, offset: 0.01 }],
        [-5, 5, 8, { scale: 1.5, offset: -6 }],
        [0.95, 8.95, 8, { scale: 1.2, offset: 0 }],
        [2, 2, 8, { scale: 1e-15, offset: 2 }]
    ])('%d to %d in %i', (from, to, divisions, expected) => {
        const { scale, offset } = calcSubdivisionScaleAndOffset(from, to, divisions);
        expect(scale).toBe(expected.scale);
        // The offset may carry a rounding error, while the scale has to be the exact round number.
        expect(offset).toBeCloseTo(expected.offset);
    });

    // A scale between the steps, such as 3, goes to the next one in the direction asked for. The
    // smallest and the largest stay as they are.
    test('zoom in steps of 1, 2 and 5, to their ends', () => {
        expect([scaleZoomIn(1), scaleZoomIn(3), scaleZoomOut(5), scaleZoomIn(1e-15), scaleZoomOut(5e15)]).toEqual([0.5, 2, 10, 1e-15, 5e15]);
    });
});

// The room is a tenth of the span: 1 for the 10 from -2 to 8. With the upper limit fixed at 10 the
// span is 12, so the lower end moves by 1.2 to -3.2.
test.each([
    ['values have some room on both sides', [-2, 8], {}, [-3, 9]],
    ['a limit that is given stays', [-2, 8], { maxValue: 10 }, [-3.2, 10]]
])('%s', (_, [min, max], limits, expected) => {
    const { minValue, maxValue } = findRange({ min: min!, max: max! }, limits);
    expect([minValue, maxValue]).toEqual(expected);
});

// Equal values get a tenth of their size on both sides, so 5 gives 4.5 to 5.5. For zero that would
// be nothing, hence the fixed 0.1.
test.each([
    ['other values fill the axis', [-2, 8], [-2, 8]],
    ['the line of equal values lies in the middle', [5, 5], [4.5, 5.5]],
    ['so does that of zeros, as two equal signals have it for their difference', [0, 0], [-0.1, 0.1]],
    ['and that of what is hardly more', [0, 5e-322], [-0.1, 0.1]]
])('%s', (_, [min, max], expected) => {
    expect(aroundValues(min!, max!)).toEqual(expected);
});

test.each(['all', 'default'])('an axis of fixed divisions holds equal values as others (%s)', async zoomMode => {
    vi.stubGlobal('localStorage', { getItem: () => null, setItem() {} });
    // Loaded only now, because a static import would run before `localStorage` is replaced.
    const { FixedAxisController } = await import('./fixed-axis-controller.ts');
    const charts = { mode: 'interactive', viewOptions: { axesLines: { majorSubdivision: { vertical: 10 } } } };
    const chart = { minValue: { y: 5 }, maxValue: { y: 5 } };
    const { from, to, range } = new FixedAxisController('y', charts as never, chart as never, { fixed: { zoomMode }, defaultFrom: 5, defaultTo: 5 } as never);
    // The same range that `aroundValues` gives for two fives. A span of 0 would leave nothing to
    // divide by when values are turned into pixels.
    expect([from, to, range]).toEqual([4.5, 5.5, 1]);
});
