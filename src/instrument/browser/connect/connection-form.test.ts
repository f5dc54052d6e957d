/*
 * Checks how ConnectionForm turns stored parameters into text fields and back, and what
 * isValidConnectionParameters accepts. The form is built on plain objects that stand for the
 * plugged in devices, so no hardware or service takes part. Edits go in through set and load, and
 * the results are read from fields and parameters. The table at the end tests validity alone,
 * without a form.
 */
import { expect, it, test } from 'vitest';
import type { ConnectionParameters } from '../../common/connection-parameters.ts';
import { getDefaultConnectionParameters } from '../../common/extension/instrument-defaults.ts';
import type { UsbDeviceInfo } from '../../common/connection-service.ts';
import { ConnectionForm, isValidConnectionParameters } from './connection-form.ts';

/**
 * Without a timeout the form has to fall back to the default, which shows up as 60000 below.
 */
const given: ConnectionParameters = { ...getDefaultConnectionParameters({}), timeout: undefined };
// Only the port and the baud rate are given, so the form must fill in the other serial settings
// itself.
given.serialParameters = { port: '/dev/ttyUSB0', baudRate: 19200 };

/**
 * Opens a form with the given serial paths and USB devices present. The VISA names are an empty
 * list rather than null, as null would mean that there is no library.
 */
function open(parameters = given, plugged = ['/dev/ttyUSB0'], usbDevices: UsbDeviceInfo[] = []) {
    const form = new ConnectionForm(parameters, ['ethernet', 'serial', 'usbtmc'], { serialPorts: { devices: plugged.map(path => ({ path })) }, usbDevices: { devices: usbDevices }, visaResources: { names: [] } });
    return { form, plugged };
}

it('gives what it shows, and of the other interfaces what it was given', () => {
    const { form } = open();
    // 'visa' is offered although it wasn't among the available connections.
    expect(form.types).toEqual(['ethernet', 'serial', 'usbtmc', 'visa']);
    // Fields hold text: the address is trimmed, and '5555' and '20' come out as numbers.
    form.set({ address: ' 10.0.0.7 ', port: '5555', delay: '20' });
    expect(form.parameters).toEqual({ ...given, ethernetParameters: { address: '10.0.0.7', port: 5555 }, timeout: 60000, delay: 20 });
    // Only the parameters of the selected type are taken from the fields. The edited address thus
    // gives way to the given one here, but stays in its field and returns with the type below.
    form.set({ type: 'serial', baudRate: '9600' });
    expect(form.parameters).toMatchObject({
        type: 'serial',
        ethernetParameters: given.ethernetParameters,
        serialParameters: { port: '/dev/ttyUSB0', baudRate: 9600, dataBits: 8, stopBits: 1, parity: 'none', flowControl: 'none' }
    });
    form.set({ type: 'ethernet' });
    expect(form.parameters.ethernetParameters.address).toBe('10.0.0.7');
    form.set({ address: '[::1]' });
    expect(form.parameters.ethernetParameters.address).toBe('::1');
});

it('keeps the edits when its owner shows the same parameters again, or those that it has reported', () => {
    const { form } = open();
    form.set({ address: 'bench' });
    // Copies are used because load compares by content, not by identity. The first equals what was
    // given, the second what the form reports, so both leave the fields alone.
    form.load(structuredClone(given));
    form.load(structuredClone(form.parameters));
    expect(form.fields.address).toBe('bench');
    // This differs from both, so all fields are read anew and the edit is lost.
    form.load({ ...given, type: 'usbtmc', ethernetParameters: { address: 'other', port: 1 } });
    expect(form.fields).toMatchObject({ type: 'usbtmc', address: 'other' });
});

it('takes a serial port for missing while its device is unplugged', () => {
    // An empty list means that nothing is plugged in, so the stored port counts as none. An
    // undefined list would leave it as it is.
    const { form } = open({ ...given, type: 'serial' }, []);
    expect(form.parameters.serialParameters.port).toBe('');
    expect(isValidConnectionParameters(form.parameters)).toBe(false);
});

it('finds the chosen USB device among others of its kind, and the only instrument when none was chosen', () => {
    const supply = { idVendor: 0x1ab1, idProduct: 0xe11, isInstrument: true };
    const mouse = { idVendor: 0x46d, idProduct: 0xc077, isInstrument: false };
    const [left, right] = [{ ...supply, serialNumber: 'L' }, { ...supply, serialNumber: 'R' }];
    const find = (devices: UsbDeviceInfo[], usbtmcParameters: ConnectionParameters['usbtmcParameters']) =>
        open({ ...given, type: 'usbtmc', usbtmcParameters }, [], devices).form.parameters.usbtmcParameters;
    // A vendor of 0 stands for no choice.
    const none = { idVendor: 0, idProduct: 0 };
    const of = (serialNumber?: string) => ({ idVendor: supply.idVendor, idProduct: supply.idProduct, ...(serialNumber && { serialNumber }) });
    expect(find([mouse, left, right], of('R'))).toEqual(of('R'));
    // Without a serial number the first device of that kind is taken.
    expect(find([mouse, left, right], of())).toEqual(of('L'));
    // A chosen device that is absent isn't replaced by its sibling, even if that is the only
    // instrument.
    expect(find([mouse, left], of('R'))).toEqual(none);
    expect(find([mouse, left], none)).toEqual(of('L'));
    // With two instruments and no choice, the form doesn't pick one.
    expect(find([mouse, left, right], none)).toEqual(none);
    expect(find([mouse], none)).toEqual(none);
});

/**
 * Changes replace whole groups of parameters; what isn't named, such as the type, stays as given.
 */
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
