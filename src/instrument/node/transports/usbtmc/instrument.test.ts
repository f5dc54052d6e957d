/*
 * Drives a Connection through MessageTransport and Instrument down to a USBTMC device in this
 * process, with a simulated instrument behind it. DirectConnection stands where the USB library
 * would: what Instrument sends goes to the device, and what it receives comes from there.
 * connectWith builds this chain and keeps its parts in variables of the module, which query and
 * the tests use. It therefore has to run first in each test, directly or through beforeEach, and
 * afterEach takes the same parts down again.
 */
import { afterEach, beforeEach, describe, expect, it, test, vi } from 'vitest';
import { useSteadyClock } from '../../../../base/common/testing/steady-clock.ts';
import type { BlockAnswer } from '../../../common/connection-service.ts';
import { ConnectionState, type ConnectionStatus } from '../../../common/connection-state.ts';
import { Connection } from '../../connection/connection.ts';
import { Plotter } from '../../connection/plotter.ts';
import { SimulatedInstrument } from '../../simulator/simulated-instrument.ts';
import { parametersOf } from '../../testing/connection-parameters.ts';
import { MemoryActivityLog } from '../../testing/memory-activity-log.ts';
import { UsbtmcDevice } from '../../testing/usbtmc-device.ts';
import { MessageTransport } from '../message-transport.ts';
import { Instrument } from './instrument.ts';
import type { UsbConnection, UsbDirection } from './usb-connection.ts';

useSteadyClock();

/** The device in this process, with no library between. */
class DirectConnection implements UsbConnection {
    readonly interfaceNumber = 0;
    readonly packetSize = 512;
    #device: UsbtmcDevice;
    #cancel = () => {};

    constructor(device: UsbtmcDevice) {
        this.#device = device;
    }

    address = (direction: UsbDirection) => (direction === 'in' ? 0x82 : 2);
    control = async ({ request, data }: { request: number; data: Buffer | number }) => this.#device.control(request, Number(data));
    clearHalt = async () => {};
    close = async () => {};

    /**
     * True says that the whole transfer went out. For anything else Instrument would start to
     * abort it.
     */
    async send(bytes: Uint8Array): Promise<boolean> {
        this.#device.take(Buffer.from(bytes));
        await new Promise(setImmediate);
        return true;
    }

    /**
     * Resolves with the number of bytes, which may be 0, or with undefined after a cancel or
     * timeout. Instrument treats these differently: after 0 it goes on reading, after undefined it
     * aborts the transfer. A timeout of 0 sets no limit.
     */
    receive(buffer: Uint8Array, timeout = 0): Promise<number | undefined> {
        return new Promise(resolve => {
            const cancel = this.#device.give(buffer.length, bytes => {
                // Instrument hands over a view of its own buffer and looks there afterwards, so
                // the bytes have to be copied into it.
                buffer.set(bytes);
                setImmediate(resolve, bytes.length);
            });
            this.#cancel = () => cancel() && resolve(undefined);
            // The timer gets the function of this very request, not the one that #cancel holds
            // when the time is up.
            if (timeout) setTimeout(this.#cancel, timeout);
        });
    }

    cancel(direction: UsbDirection): void {
        if (direction === 'in') this.#cancel();
    }
}

let bench: SimulatedInstrument;
let device: UsbtmcDevice;
let log: MemoryActivityLog;
let status: ConnectionStatus;
let connection: Connection;

/**
 * Only maxTransferSize is for Instrument; the other options go to the simulator. Returns once the
 * connection is up.
 */
async function connectWith({ maxTransferSize, ...options }: { maxTransferSize?: number; keepsErrors?: boolean } = {}): Promise<void> {
    bench = await SimulatedInstrument.start(options);
    device = new UsbtmcDevice(bench.port);
    await device.ready;
    log = new MemoryActivityLog();
    connection = new Connection({
        instrument: () => ({ id: '1', commandsProtocol: 'SCPI', commandLineEnding: 'newline', lastConnection: parametersOf({ type: 'usbtmc', timeout: 5000 }) }),
        activityLog: log,
        transports: { usbtmc: host => new MessageTransport(host, async () => new Instrument(new DirectConnection(device), () => host.destination?.(), maxTransferSize)) },
        onStatus: next => (status = next),
        onIdentified: () => {}
    });
    connection.connect();
    await vi.waitFor(() => expect(status.state).toBe(ConnectionState.CONNECTED), { interval: 1 });
}
const query = (command: string, timeout?: number) => connection.send(command, { isQuery: true, timeout });

afterEach(async () => {
    if (status.state !== ConnectionState.IDLE) connection.disconnect();
    // The device has to stay until the connection is idle, because closing may still have to abort
    // a transfer on it.
    await vi.waitFor(() => expect(status.state).toBe(ConnectionState.IDLE), { interval: 1 });
    device.unplug();
    await bench.close();
});

describe('an instrument with a USB socket', () => {
    beforeEach(() => connectWith());
    // Reading without a question, or not at all after one, would have left errors in the instrument.
    afterEach(() => expect(device.errors).toEqual([]));

    it('gets each message with a header, filled up to a multiple of four', () => {
        const [question] = device.written;
        // Traced: kind 1, tag 1, its complement 0xfe and a zero; then the size 6 in four bytes,
        // the mark of the last piece and three zeros. These 12 bytes and the 6 of the text make
        // 18, so two zeros fill up to 20. The size doesn't count them.
        expect(question!.toString('latin1')).toBe('\x01\x01\xfe\0\x06\0\0\0\x01\0\0\0*IDN?\n\0\0');
    });

    it('is set and measured', async () => {
        await connection.send('CURR 2');
        await connection.send('VOLT 11;:OUTP ON');
        expect(await query('VOLT?')).toBe(11);
        expect(await query('SIM:SPL? 50')).toBe(1234.5);
        device.endsLines = false;
        expect(await query('CURR?')).toBe(2);
    });

    it('is waited for as long as the question allows', async () => {
        expect(await query('SIM:SLOW? 700')).toBe('done');
        // The limit of 50 ms given here replaces the 5000 of the connection. The late answer must
        // not be taken for that of the next question.
        await expect(query('SIM:SLOW? 300', 50)).rejects.toThrow('Timeout');
        expect(await query('VOLT?')).toBe(0);
    });

    // A first packet of 512 bytes holds 500 after the header, hence the lengths around that. The
    // largest exceeds the limit of 1 << 20 bytes for a piece, so it takes at least three requests.
    it.each([1, 499, 500, 501, 100_000, 3_000_000])('sends a block of %i bytes', async length => {
        const { data } = (await query(`SIM:BLOC? ${length}`)) as BlockAnswer;
        expect(data.length).toBe(length);
        // Because the pattern repeats after 251 bytes, a packet of 512 that is lost or comes twice
        // would shift it by 10 and be noticed.
        expect(data.every((byte, index) => byte === index % 251)).toBe(true);
        expect(await query('VOLT?')).toBe(0);
    });

    it('sends a text of several pieces', async () => {
        const { data } = (await query('SIM:BLOC:SLOW? 200000')) as BlockAnswer;
        expect(data.length).toBe(200_000);
    });

    it('hears a command that can not wait while a question is open', async () => {
        // The catch is attached at once, since disconnecting rejects this question while nobody
        // awaits it yet.
        const answer = query('SIM:SLOW? 60000').catch(String);
        await connection.send('OUTP OFF', { atOnce: true });
        await vi.waitFor(() => expect(String(device.written.at(-1))).toContain('OUTP OFF'));
        connection.disconnect();
        expect(await answer).toContain('disconnected');
    });

    it('gets what was sent before the connection ended', async () => {
        for (let round = 0; round < 5; round++) await connection.send(`VOLT ${round}`);
        connection.disconnect();
        await vi.waitFor(() => expect(bench.messages.at(-1)).toBe('VOLT 4'));
    });

    it('takes a file', async () => {
        // Contains every byte value, line ends too, which must not cut a chunk short. With chunks
        // of 1024 the last one has only 452 bytes.
        const content = Buffer.from(Array.from({ length: 2500 }, (_, index) => index % 256));
        const [start, size, chunk, end, abort] = ['FNAM <file>', 'SIZE <filesize>', 'DATA <chunk>', 'END', 'ABOR'].map(step => `MMEM:DOWN:${step}`);
        device.endsLines = false;
        await connection.upload({
            sourceFilePath: '',
            sourceData: content,
            destinationFileName: 'a.bin',
            destinationFolderPath: '/Data',
            shortFileName: false,
            startCommandTemplate: start!,
            fileSizeCommandTemplate: size!,
            sendChunkCommandTemplate: chunk!,
            finishCommandTemplate: end!,
            abortCommandTemplate: abort!,
            chunkSize: 1024
        });
        expect(bench.model.files.get('/Data/a.bin')).toEqual(content);
    });
});

test('numbers that nobody has asked for one by one become a chart', async () => {
    await connectWith();
    const plotter = connection.startLongOperation(host => new Plotter(host));
    await connection.send('SIM:STR 50,1000', { atOnce: true });
    // A plotter doesn't trust the first line, which may have begun before.
    await vi.waitFor(() => expect(JSON.parse(log.messages('instrument/plotter').at(-1)!)).toMatchObject({ totalNumPoints: 49 }));
    plotter.abort();
    expect(await query('VOLT?')).toBe(0);
});

test('a question that the instrument does not understand holds up nobody for good', async () => {
    await connectWith({ keepsErrors: true });
    await expect(query('NONSENSE?', 50)).rejects.toThrow('Timeout');
    // Each round must get its own answer, which shows that the aborted read has left nothing
    // behind.
    for (let round = 0; round < 3; round++) expect(await query('VOLT?')).toBe(0);
    expect(await query('SYST:ERR?')).toContain('-113');
    expect(device.errors).toEqual([]);
});

test('an instrument that takes little at once gets a message in pieces', async () => {
    await connectWith({ maxTransferSize: 63 });
    device.written.length = 0;
    // These are 7 + 91 + 1 bytes, and the line ending of the connection makes 100. Pieces of 63
    // and 37 with headers of 12 give 75 and 49, filled up to 76 and 52. Only the second has the
    // mark of the last piece.
    await connection.send(`VOLT 1;${' '.repeat(91)}\n`);
    await vi.waitFor(() => expect(device.written.map(transfer => [transfer.length, transfer[8]])).toEqual([[76, 0], [52, 1]]));
    expect(await query('VOLT?')).toBe(1);
    // With at most 63 bytes for each request, this answer has to be put together from at least 16
    // pieces.
    expect(((await query('SIM:BLOC? 1000')) as BlockAnswer).data.length).toBe(1000);
});

test('what a crashed program has left of an answer is not taken for one', async () => {
    await connectWith();
    connection.disconnect();
    await vi.waitFor(() => expect(status.state).toBe(ConnectionState.IDLE), { interval: 1 });
    // Plays the crashed program: it reads one packet of the answer and is never closed, so the
    // rest stays in the device. The next Instrument has to skip packets until one carries the tag
    // of its own request.
    const crashed = new Instrument(new DirectConnection(device), () => undefined);
    await crashed.write(Buffer.from('SIM:BLOC? 3000\n'));
    await crashed.read();
    connection.connect();
    await vi.waitFor(() => expect(status.state).toBe(ConnectionState.CONNECTED), { interval: 1 });
    expect(log.messages('instrument/answer').at(-1)).toContain('Simulated');
});
