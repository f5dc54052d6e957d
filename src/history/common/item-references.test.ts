/*
 * Checks both directions of a chart's references: the ids are read in the order of the links, and
 * a copy's message names the new ids instead.
 */
import { expect, test } from 'vitest';
import { getReferencedItemIds, remapReferencedItemIds } from './item-references.ts';

const newIds = new Map([['1', '11'], ['2', '12']]);
const chart = (message: unknown) => ({ type: 'instrument/chart', message: JSON.stringify(message) });

// Item 3 has no entry in `newIds`, so it is read but drops out of the copy, while `color` and
// `rulers` pass through untouched. The bare list of an old chart comes back in the newer form.
test.each([
    ['a chart', { waveformLinks: [{ id: '1', color: 'red' }, { id: '3' }, { id: '2' }], rulers: { x1: 1 } }, ['1', '3', '2'], { waveformLinks: [{ id: '11', color: 'red' }, { id: '12' }], rulers: { x1: 1 } }],
    ['an old chart', [{ id: '2' }, { id: '1' }], ['2', '1'], { waveformLinks: [{ id: '12' }, { id: '11' }] }]
])('%s refers to copies of its items', (_, message, ids, copied) => {
    expect(getReferencedItemIds(chart(message))).toEqual(ids);
    expect(JSON.parse(remapReferencedItemIds(chart(message), newIds))).toEqual(copied);
});

// In the last message neither `null` nor an id that is a number counts as a link.
test.each(['', 'not JSON', '{"waveformLinks":7}', '[null,{"id":5}]'])('a damaged chart with the message %j refers to nothing', message => {
    const row = { type: 'instrument/chart', message };
    expect(getReferencedItemIds(row)).toEqual([]);
    expect(JSON.parse(remapReferencedItemIds(row, newIds))).toEqual({ waveformLinks: [] });
});

test('other items refer to nothing and stay as they are', () => {
    const row = { type: 'instrument/request', message: '[{"id":"1"}]' };
    expect(getReferencedItemIds(row)).toEqual([]);
    expect(remapReferencedItemIds(row, newIds)).toBe(row.message);
});
