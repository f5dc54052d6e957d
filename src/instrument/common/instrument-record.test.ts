/*
 * Passes raw rows through the store's format and completeInstrumentRecord, as damaged or old
 * columns must not cost the user an instrument.
 */
import { expect, test } from 'vitest';
import { completeInstrumentRecord } from './instrument-record.ts';
import { instrumentStore } from './instrument-store.ts';

const read = (columns: object) => completeInstrumentRecord(instrumentStore.format.fromRow({ id: 1, ...columns }));

// The first row is broken JSON; the second parses, but its values have the wrong shapes.
test.each([
    { lastConnection: '{' },
    { lastConnection: '{"type":"ethernet","ethernetParameters":{}}', custom: '5', selectedShortcutGroups: '"A"', lastFileUploadInstructions: '[1]' }
])('an instrument stays, without what is damaged: %j', columns => {
    expect(read(columns)).toEqual(read({}));
});

// The port is text here and must come back unchanged.
test('an instrument of an old database is connected as before', () => {
    const lastConnection = { type: 'ethernet', ethernetParameters: { address: 'bench', port: '5025' } };
    expect(read({ lastConnection: JSON.stringify(lastConnection) }).lastConnection).toEqual(lastConnection);
});
