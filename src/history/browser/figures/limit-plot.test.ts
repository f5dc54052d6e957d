/*
 * Checks that limitPlot caps the bins of histograms and blanks drawings in traces and layout,
 * while small plots pass unchanged.
 */
import { expect, test } from 'vitest';
import { limitPlot } from './limit-plot.ts';

const few = { start: 0, end: 10, size: 1 };
/**
 * A million bins, more than either kind of histogram may have, whereas the range above makes only
 * ten.
 */
const many = { start: 0, end: 1e6, size: 1 };
const drawing = 'data:image/svg+xml;base64,PHN2Zz4=';

// In the third case no start or end is given, so the count comes from the values: the date counts
// as milliseconds, far more than 100000 steps of 1.
test.each([
    ['that is small stays as it is', { type: 'histogram2d', x: [0, 9], xbins: few }, { type: 'histogram2d', x: [0, 9], xbins: few }],
    ['has no more bins than a window can hold', { type: 'histogram2d', x: [0, 1e6], xbins: many, ybins: few, nbinsy: 1e9 }, { type: 'histogram2d', x: [0, 1e6], ybins: few, nbinsy: 1000 }],
    ['counts the bins of its values', { type: 'histogram', x: [0, '2024-01-01'], xbins: { size: 1 } }, { type: 'histogram', x: [0, '2024-01-01'] }],
    ['shows no drawings', { type: 'image', source: drawing }, { type: 'image', source: '' }]
])('a plot %s', (_, trace, expected) => expect(limitPlot({ data: [trace], layout: {}, config: {} }).data).toEqual([expected]));

test('a plot shows no drawings in its layout', () => {
    const picture = 'data:image/png;base64,iVBORw0KGgo=';
    // Leading spaces, capitals and a line break do not hide a drawing, and a PNG picture stays.
    expect(limitPlot({ data: [], layout: { images: [{ source: drawing }, { source: ` DATA:\nimage/svg+xml,a` }, { source: picture }] }, config: {} }).layout).toEqual({
        images: [{ source: '' }, { source: '' }, { source: picture }]
    });
});
