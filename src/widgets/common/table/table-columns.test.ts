/*
 * Checks which choices a cell's list offers. Both cases use the lookup formatter, so the keys
 * alone decide: numeric ones become numbers, others stay texts.
 */
import { expect, test } from 'vitest';
import { getColumnDefinition } from './table-columns.ts';

test.each([
    ['numbers for an enumeration', '{"0": "Off", "1": "On"}', [{ value: 0, label: 'Off' }, { value: 1, label: 'On' }]],
    ['texts for all else', '{"a": "Off"}', { a: 'Off' }]
])('a list in a cell gives %s', (_, values, expected) => {
    const column = { field: 'mode', formatter: 'lookup', editor: 'list', editorParams: `{"values": ${values}}` };
    expect(getColumnDefinition(column)).toMatchObject({ editorParams: { values: expected } });
});
