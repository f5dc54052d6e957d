/*
 * Runs flows that use a serial port against the far end of a pair of connected ports, and checks
 * what both sides get. openSerialPair gives two paths: the flow opens one of them, and the test
 * holds the other as a plain SerialPort or puts a Modbus RTU server on it. The steps of a flow
 * share the connection through the global variable port, so SerialInit has to run before the steps
 * that name it. Results arrive as logs of the run, which is why the tests wait for them with
 * vi.waitFor.
 */
import { server as modbus } from 'jsmodbus';
import { SerialPort } from 'serialport';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { useSteadyClock } from '../../../base/common/testing/steady-clock.ts';
import { openOutsidePage, runOutside, show } from '../testing/run-outside.ts';
import { openSerialPair } from '../testing/serial-pair.ts';

useSteadyClock();
beforeEach(() => void openOutsidePage());

const globalVariables = [{ name: 'port', type: 'object:SerialConnection' }];
const failed = { type: 'Log', value: 'text', customInputs: [{ name: 'text', type: 'string' }] };
/**
 * JSON.stringify puts the path in quotes, because the property holds an expression and a bare path
 * would not be a text in it.
 */
const init = (path: string) => ({ type: 'SerialInit', connection: 'port', port: JSON.stringify(path), baudRate: '9600', dataBits: '8', stopBits: '1', parity: '"none"' });
const serial = (type: string, more: object = {}) => ({ type: `Serial${type}`, connection: 'port', ...more });

async function openPeer(path: string): Promise<SerialPort> {
    const peer = new SerialPort({ path, baudRate: 9600 });
    // The port starts to open by itself and tells by an event how that went. Without the error
    // listener a failed open would leave the caller waiting instead of rejecting.
    await new Promise<void>((resolve, reject) => peer.once('open', resolve).once('error', reject));
    onTestFinished(() => void (peer.isOpen && peer.close()));
    return peer;
}

test('a flow writes to a serial port, and reads what comes until the port closes', async () => {
    const [own, other] = await openSerialPair();
    const peer = await openPeer(other);
    let received = '';
    peer.on('data', data => {
        received += String(data);
        // A text may arrive in pieces, so the check looks at the end of all that came so far. In
        // latin1 the degree sign is the one byte 0xB0, where UTF-8 would take two; the flow still
        // has to log it as °.
        if (received.endsWith('?')) peer.write('21.5 °C', 'latin1');
    });
    const collect = { type: 'CollectStream', stream: 'stream', customInputs: [{ name: 'stream', type: 'stream' }] };
    // Connect starts reading and writing side by side. The answer passes through collect to the
    // log and to the comparison, which leads to the long last write and at once to Disconnect.
    // That ends the stream, and only then does collect go on to done.
    const { logs, ...run } = runOutside(
        {
            start: 'Start',
            init: init(own),
            connect: serial('Connect'),
            read: serial('Read'),
            collect,
            text: show,
            write: serial('Write', { data: '"question?"' }),
            isAnswer: { type: 'Compare', A: 'text', B: '"21.5 °C"', operator: '=', customInputs: [{ name: 'text', type: 'string' }] },
            last: serial('Write', { data: 'String.padStart("end", 1000, "x")' }),
            close: serial('Disconnect'),
            done: { type: 'Log', value: '"closed"' }
        },
        ['start -> init', 'init -> connect', 'connect -> read', 'connect -> write', 'read.data -> collect.stream', 'collect.data -> text.value', 'collect.data -> isAnswer.text', 'isAnswer.True -> last', 'last -> close', 'collect -> done'],
        { globalVariables }
    );
    await vi.waitFor(() => expect(run.error ?? logs).toEqual(['21.5 °C', 'closed']));
    // "question?" has 9 characters and the padded text 1000, so 1009 shows that closing the port
    // did not cut off the last write.
    await vi.waitFor(() => expect(received).toHaveLength(1009));
});

test('a port that is not there is an error, and so are settings that no port has', async () => {
    const run = (properties: object) => {
        const { logs } = runOutside(
            { start: 'Start', init: { ...init('/dev/no-port'), catchError: true, ...properties }, connect: serial('Connect', { catchError: true }), failed },
            ['start -> init', 'init -> connect', 'init.@error -> failed.text', 'connect.@error -> failed.text'],
            { globalVariables }
        );
        return logs;
    };
    // Keeps what is printed about the expected errors out of the test output.
    vi.spyOn(console, 'error').mockReturnValue();
    const missing = run({});
    await vi.waitFor(() => expect(missing.join()).toContain('This serial port is not there'));
    // Here init itself fails, so its error is the one entry in the log and connect adds none.
    const wrong = run({ dataBits: '9' });
    await vi.waitFor(() => expect(wrong).toEqual(['invalid Data bits property']));
});

test('a flow asks a Modbus device on a serial line', async () => {
    const [own, other] = await openSerialPair();
    // Two bytes make a register, high byte first: the device starts with 1, 65534 and 3.
    const device = new modbus.RTU(await openPeer(other), { holding: Buffer.from([0, 1, 0xff, 0xfe, 0, 3]) });
    const ask = { type: 'Modbus', connection: 'port', serverAddress: '1', timeout: '3000', catchError: true };
    const { logs } = runOutside(
        {
            start: 'Start',
            init: init(own),
            connect: serial('Connect'),
            write: { ...ask, command: '06', registerAddress: '2', registerValue: '-5' },
            read: { ...ask, command: '03', startingRegisterAddress: '0', quantityOfRegisters: '3' },
            values: { type: 'Log', value: 'JSON.stringify(values)', customInputs: [{ name: 'values', type: 'array:integer' }] },
            failed
        },
        ['start -> init', 'init -> connect', 'connect -> write', 'write -> read', 'read.values -> values.values', 'read.@error -> failed.text', 'write.@error -> failed.text'],
        { globalVariables }
    );
    await vi.waitFor(() => expect(logs).toHaveLength(1));
    // The write came first, so register 2 now reads as 65531, which is -5 as an unsigned 16-bit
    // number (65536 - 5). Register 2 starts at byte 4 of the buffer.
    expect(JSON.parse(logs[0]!)).toEqual([1, 65534, 65531]);
    expect(device.holding.readInt16BE(4)).toBe(-5);
});
