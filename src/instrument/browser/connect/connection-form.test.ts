import { expect, it, test } from 'vitest';
import type { ConnectionParameters } from '../../common/connection-parameters.ts';
import { getDefaultConnectionParameters } from '../../common/extension/instrument-defaults.ts';
import { ConnectionForm, isValidConnectionParameters } from './connection-form.ts';

const given: ConnectionParameters = { ...getDefaultConnectionParameters({}), timeout: undefined };
given.serialParameters = { port: '/dev/ttyUSB0', baudRate: 19200 };

function open(parameters = given, plugged = ['/dev/ttyUSB0']) {
    const form = new ConnectionForm(parameters, ['ethernet', 'serial', 'usbtmc'], { isListed: path => plugged.includes(path) });
    return { form, plugged };
}

it('gives what it shows, and of the other interfaces what it was given', () => {
    const { form } = open();
    expect(form.types).toEqual(['ethernet', 'serial']);
    form.set({ address: ' 10.0.0.7 ', port: '5555', delay: '20' });
    expect(form.parameters).toEqual({ ...given, ethernetParameters: { address: '10.0.0.7', port: 5555 }, timeout: 60000, delay: 20 });
    form.set({ type: 'serial', baudRate: '9600' });
    expect(form.parameters).toMatchObject({
        type: 'serial',
        ethernetParameters: given.ethernetParameters,
        serialParameters: { port: '/dev/ttyUSB0', baudRate: 9600, dataBits: 8, stopBits: 1, parity: 'none', flowControl: 'none' }
    });
    form.set({ type: 'ethernet' });
    expect(form.parameters.ethernetParameters.address).toBe('10.0.0.7');
});

it('keeps the edits when its owner shows the same parameters again, or those that it has reported', () => {
    const { form } = open();
    form.set({ address: 'bench' });
    form.load(structuredClone(given));
    form.load(structuredClone(form.parameters));
    expect(form.fields.address).toBe('bench');
    form.load({ ...given, type: 'usbtmc', ethernetParameters: { address: 'other', port: 1 } });
    expect(form.fields).toMatchObject({ type: 'ethernet', address: 'other' });
});

it('takes a serial port for missing while its device is unplugged', () => {
    const { form } = open({ ...given, type: 'serial' }, []);
    expect(form.parameters.serialParameters.port).toBe('');
    expect(isValidConnectionParameters(form.parameters)).toBe(false);
});

const withChanges = (changes: object) => ({ ...given, ...changes });
test.each<[boolean, string, ConnectionParameters | undefined]>([
    [false, 'nothing', undefined],
    [true, 'an address', withChanges({ ethernetParameters: { address: 'bench', port: 1 } })],
    [false, 'no address', withChanges({ ethernetParameters: { address: '', port: 1 } })],
    [false, 'no port number', withChanges({ ethernetParameters: { address: 'bench', port: NaN } })],
    [false, 'a port that there can not be', withChanges({ ethernetParameters: { address: 'bench', port: 99999 } })],
    [false, 'no delay', withChanges({ delay: NaN })],
    [false, 'no time for an answer', withChanges({ timeout: 0 })],
    [true, 'a serial port', withChanges({ type: 'serial' })],
    [false, 'half a USB device', withChanges({ type: 'usbtmc', usbtmcParameters: { idVendor: 1, idProduct: 0 } })],
    [false, 'no resource', withChanges({ type: 'visa' })],
    [true, 'a simulator', withChanges({ type: 'web-simulator' })]
])('is %s that one can connect with %s', (isValid, _, parameters) => expect(isValidConnectionParameters(parameters)).toBe(isValid));
