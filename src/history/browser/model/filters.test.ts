/*
 * Checks that stored booleans survive the way through JSON, even for the unknown switch `sounds`,
 * while the text in `notes` gives way to the default.
 */
import { expect, it } from 'vitest';
import { Filters } from './filters.ts';

it('are read back from their text, with the switches of other versions', () => {
    const stored = { scpi: false, notes: 'yes', sounds: true };
    const filters = new Filters(stored);
    filters.set('charts', false);
    expect(JSON.parse(JSON.stringify(filters))).toEqual({ ...new Filters(), scpi: false, charts: false, sounds: true });
    expect(filters.filterActivityLogEntry({ type: 'instrument/request' })).toBe(false);
});
