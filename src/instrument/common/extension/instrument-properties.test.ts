/*
 * Checks that badly written properties don't keep an instrument from being connected. What an
 * extension says passes through `readInstrumentProperties` and then through the functions that
 * fill in defaults, so the two are tested together.
 */
import { expect, test } from 'vitest';
import { getAvailableConnections, getDefaultConnectionParameters, getDefaultFileUploadInstructions, getSerialBaudRates } from './instrument-defaults.ts';
import { readInstrumentProperties } from './instrument-properties.ts';

test.each([
    null,
    'ethernet',
    { connection: null, channels: null, fileDownload: null, lists: null },
    { connection: 'ethernet', fileDownload: 'x' },
    { connection: { ethernet: 5025, serial: null, usbtmc: 1 } }
])('an instrument can be connected though its extension says %j', said => {
    const properties = readInstrumentProperties(said);
    // Compared with what an extension that says nothing gets, so the cases still hold when a
    // default changes.
    expect(getDefaultConnectionParameters(properties)).toEqual(getDefaultConnectionParameters({}));
    expect(getAvailableConnections(properties)).toEqual(getAvailableConnections({}));
    expect(getDefaultFileUploadInstructions(properties)).toBeUndefined();
});

test('what can be used of the properties is', () => {
    // The quoted port becomes a number, while a text in place of the list of baud rates counts as
    // missing and brings back the default list.
    const properties = readInstrumentProperties({ connection: { ethernet: { port: '1234' }, serial: { baudRates: '9600', defaultBaudRate: 4800 } }, own: 1 });
    expect(getDefaultConnectionParameters(properties)).toMatchObject({ ethernetParameters: { port: 1234 }, serialParameters: { baudRate: 4800 } });
    expect(getSerialBaudRates(properties)).toContain(115200);
    expect(properties['own']).toBe(1);
});
