/*
 * Runs SerialInterface against the mock port of serialport, so no device is needed. openInterface
 * gives it a host that puts what it is told into one list, in order: state changes, received text
 * and error texts. The tests compare that list and spy on the prototype of the mock port to see
 * what is written and when it closes. The ports of the mock are shared by the tests, so each test
 * creates its own and afterEach removes them along with the spies.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { SerialPortMock } from 'serialport';
import { afterEach, expect, it, vi } from 'vitest';
import { parametersOf } from '../testing/connection-parameters.ts';
import { SerialInterface } from './serial-interface.ts';

const PATH = '/dev/ttyTest';

const mock = SerialPortMock.binding;

afterEach(() => {
    mock.reset();
    vi.restoreAllMocks();
});

function openInterface(path = PATH) {
    const events: unknown[] = [];
    const serial = new SerialInterface(
        {
            connectionParameters: parametersOf({ type: 'serial', serialParameters: { port: path, baudRate: 9600 } }),
            connected: () => events.push('connected'),
            disconnected: () => events.push('disconnected'),
            onData: bytes => events.push(Buffer.from(bytes).toString()),
            setError: (_, text) => events.push(text)
        },
        (options, opened) => new SerialPortMock(options as never, opened) as never
    );
    serial.connect();
    return { serial, events };
}

it('writes piece by piece, in order, and passes on what comes', async () => {
    mock.createPort(PATH);
    const { serial, events } = openInterface();
    await vi.waitFor(() => expect(events).toEqual(['connected']));

    const write = vi.spyOn(SerialPortMock.prototype, 'write');
    serial.write(Buffer.from('a'.repeat(150)));
    // Joins what still waits from the first call. With pieces of 64 bytes, 150 + 10 = 160 become
    // 64, 64 and 32; sent separately they would be 64, 64, 22 and 10.
    serial.write(Buffer.from('b'.repeat(10)));
    await vi.waitFor(() => expect(write).toHaveBeenCalledTimes(3));
    expect(write.mock.calls.map(([bytes]) => (bytes as Buffer).length)).toEqual([64, 64, 32]);
    expect(write.mock.calls.map(([bytes]) => String(bytes)).join('')).toBe('a'.repeat(150) + 'b'.repeat(10));

    serial.write(Buffer.from('OUTP OFF'));
    // Nobody has waited for the write, so disconnect must let it go out before it closes the port.
    serial.disconnect();
    // The port can be opened again then.
    expect(events).toEqual(['connected']);
    await vi.waitFor(() => expect(events).toEqual(['connected', 'disconnected']));
    expect(String(write.mock.lastCall![0])).toBe('OUTP OFF');
});

it('waits for a device that takes nothing until it is told to close once more', async () => {
    mock.createPort(PATH);
    const { serial, events } = openInterface();
    await vi.waitFor(() => expect(events).toEqual(['connected']));
    // This drain never calls back, which keeps disconnect waiting. The second call closes at once;
    // the timer of 5000 ms would come too late for vi.waitFor, which gives up after one second by
    // default.
    vi.spyOn(SerialPortMock.prototype, 'drain').mockReturnValue();
    const close = vi.spyOn(SerialPortMock.prototype, 'close');
    serial.disconnect();
    expect(close).not.toHaveBeenCalled();
    serial.disconnect();
    await vi.waitFor(() => expect(events).toEqual(['connected', 'disconnected']));
});

it('tells why a port can not be opened', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { events } = openInterface('/dev/ttyMissing');
    await vi.waitFor(() => expect(events).toHaveLength(2));
    expect(events).toEqual([expect.stringContaining('/dev/ttyMissing'), 'disconnected']);
    // Here making the port throws, so connect reports both events before it returns.
    expect(openInterface('').events).toEqual(['Invalid port!', 'disconnected']);
});

it('notices that the device has gone although nobody tells it', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'serial-'));
    const path = join(folder, 'tty');
    // The watcher compares device and inode of the file at this path, so the mock port needs a
    // real file beside it.
    writeFileSync(path, '');
    mock.createPort(path);
    const { events } = openInterface(path);
    await vi.waitFor(() => expect(events).toEqual(['connected']));
    rmSync(folder, { recursive: true });
    await vi.waitFor(() => expect(events).toEqual(['connected', expect.stringContaining('has gone'), 'disconnected']));
});

it('closes a port that opens after it was given up', async () => {
    mock.createPort(PATH);
    const close = vi.spyOn(SerialPortMock.prototype, 'close');
    const { serial, events } = openInterface();
    // The port isn't open yet, so the host hears of the end at once. The port that opens later
    // must still be closed, or it would stay taken.
    serial.disconnect();
    await vi.waitFor(() => expect(close).toHaveBeenCalledOnce());
    expect(events).toEqual(['disconnected']);
});
