/*
 * Runs a Connection over a TCP socket against a simulated instrument in the same process, and
 * checks answers, uploads, log rows and status changes. Before each test a new instrument is
 * started and connectTo replaces the shared log and connection; status is then kept up to date by
 * the onStatus callback, and tests wait on it with reach. Because instrument, log, status and
 * connection are shared variables, the tests have to run one after the other. Afterwards the
 * connection is ended if a test has not done so already, and then the instrument is closed.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { mkdtemp, writeFile } from 'node:fs/promises';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { useSteadyClock } from '../../../base/common/testing/steady-clock.ts';
import type { BlockAnswer } from '../../common/connection-service.ts';
import { ConnectionErrorCode, ConnectionState, type ConnectionStatus } from '../../common/connection-state.ts';
import type { UploadInstructions } from '../../common/upload-instructions.ts';
import { Connection } from '../connection/connection.ts';
import { SimulatedInstrument } from '../simulator/simulated-instrument.ts';
import { parametersOf } from '../testing/connection-parameters.ts';
import { MemoryActivityLog } from '../testing/memory-activity-log.ts';
import { TRANSPORTS } from './transports.ts';

useSteadyClock();

let instrument: SimulatedInstrument;
let log: MemoryActivityLog;
let status: ConnectionStatus;
let connection: Connection;

/**
 * Replaces log and connection but ends nothing, so a connection that is still open has to be
 * disconnected first. The status of the previous connection stays until the new one reports its
 * own.
 */
const connectTo = (port: number) => {
    log = new MemoryActivityLog();
    connection = new Connection({
        instrument: () => ({
            id: '1',
            commandsProtocol: 'SCPI',
            commandLineEnding: 'newline',
            lastConnection: parametersOf({ ethernetParameters: { address: 'localhost', port }, timeout: 5000 })
        }),
        activityLog: log,
        transports: TRANSPORTS,
        onStatus: next => (status = next),
        onIdentified: () => {}
    });
    connection.connect();
};
/**
 * Looks at once and then every millisecond, so a state that is already there satisfies it too. The
 * short interval keeps the hundred reconnections below quick.
 */
const reach = (state: ConnectionState) => vi.waitFor(() => expect(status.state).toBe(state), { interval: 1 });
const query = (command: string, timeout?: number) => connection.send(command, { isQuery: true, timeout });

beforeEach(async () => {
    instrument = await SimulatedInstrument.start();
    connectTo(instrument.port);
    await reach(ConnectionState.CONNECTED);
});

afterEach(async () => {
    // Some tests end with the connection already gone, such as the one where the instrument drops
    // it.
    if (status.state !== ConnectionState.IDLE) connection.disconnect();
    await instrument.close();
});

describe('a simulated instrument', () => {
    it('is set and measured', async () => {
        await connection.send('VOLT 11;CURR 2;:OUTP ON');
        expect(await query('VOLT?')).toBe(11);
        expect(await query('MEAS:VOLT?')).toBeCloseTo(11, 1);
        // Two digits accept a difference below 0.005; the single digit for the voltage accepts one
        // below 0.05.
        expect(await query('MEAS:CURR?')).toBeCloseTo(0.5, 2);
        expect(await query('SIM:SPL? 300')).toBe(1234.5);
    });

    it('keeps its answers apart when it is slow', async () => {
        // The query gives up after 50 ms, but its answer still comes at about 200 ms, when VOLT?
        // is already waiting. That late "done" must be logged and not be taken for the voltage.
        await expect(query('SIM:SLOW? 200', 50)).rejects.toThrow('Timeout while executing query: SIM:SLOW? 200');
        expect(await query('VOLT?')).toBe(0);
        await vi.waitFor(() => expect(log.messages('instrument/answer').slice(-2)).toEqual(['done\n', '0.000\n']));
        await expect(query('SIM:SLOW? 100', 50)).rejects.toThrow('Timeout');
        // All three are requested without waiting, while the answer of the abandoned query is
        // still on its way. The upload stands between two queries, so a mix-up on either side of
        // it would show in the results.
        const requests = [query('SYST:VERS?'), connection.upload({ ...UPLOAD, sourceData: 'abc' }), query('VOLT?')];
        expect(await Promise.all(requests)).toEqual([1999, undefined, 0]);
        expect(String(instrument.model.files.get('/Data/a.bin'))).toBe('abc');
    });

    it('never gives a query the answer of another, whatever it is asked', async () => {
        const answers: [command: string, answer: unknown][] = [
            ['VOLT?', 0],
            ['*IDN?', 'QEL,Simulated Bench,SIM0001,1.0'],
            ['SYST:VERS?', 1999],
            ['SIM:SLOW? 12', 'done'],
            ['SIM:SPL? 8', 1234.5],
            ['SIM:TWIC?', 'first'],
            ['SIM:SIL?', undefined],
            ['SIM:BLOC? 100000', 100_000],
            ['NONSENSE?', { error: '**ERROR: -113,"Undefined header"' }]
        ];
        // A second answer that comes after the next query was sent can't be told from that one's, unless it is known to come.
        expect(await query('SIM:TWIC?')).toBe('first');
        await vi.waitFor(() => expect(log.messages('instrument/answer').at(-1)).toContain('second'), { interval: 1 });
        // A busy computer answers few of them in time.
        for (let round = 0, answered = 0; round < 150 || answered <= 20; round++) {
            // The choice is random, so the order differs from run to run. With a limit of 10 ms,
            // SIM:SLOW? 12 tends to answer just after it was given up, which is the hardest case
            // to tell apart.
            const [command, expected] = answers[Math.floor(Math.random() * answers.length)];
            // A timeout turns into undefined and the round is skipped. Any other error fails the
            // expectation in here, and with it the test.
            const answer = await query(command, 10).catch(({ message }: Error) => {
                expect(message).toBe(`Timeout while executing query: ${command}`);
            });
            if (answer === undefined) continue;
            // Blocks are compared by their length, everything else by value. SIM:SIL? expects
            // undefined, so whatever arrives for it is an answer that belongs to another query.
            expect((answer as BlockAnswer).data?.length ?? answer, command).toEqual(expected);
            answered++;
        }
        expect(await query('VOLT?')).toBe(0);
    });

    it('sends blocks of any size', async () => {
        const image = (await query('HCOP:SDUM:DATA?')) as BlockAnswer;
        expect(JSON.parse(image.logEntry.message).fileType).toEqual({ ext: 'png', mime: 'image/png' });
        const { data } = (await query('SIM:BLOC? 3000000')) as BlockAnswer;
        expect(data.length).toBe(3_000_000);
        // The pattern repeats every 251 bytes, which doesn't fit read sizes that are powers of
        // two: the byte at 65536 is 25, not 0. Pieces that are swapped or overwritten therefore
        // show, even when the total length is right.
        expect(data.every((byte, index) => byte === index % 251)).toBe(true);
    });

    // With chunks of 1024 bytes, 2500 leaves a remainder of 452, 1024 leaves none, and 0 has no
    // data at all.
    it.each([
        ['a file', 2500],
        ['a file of one full chunk', 1024],
        ['an empty file', 0]
    ])('takes %s', async (_, length) => {
        // The longer files contain every byte value, line feeds and quotes among them, so content
        // that is treated as text would not arrive unchanged.
        const content = Buffer.from(Array.from({ length }, (_, index) => index % 256));
        const path = join(await mkdtemp(join(tmpdir(), 'upload-')), 'source.bin');
        await writeFile(path, content);
        await connection.upload({ ...UPLOAD, sourceFilePath: path });
        expect(instrument.model.files.get('/Data/a.bin')).toEqual(content);
        const row = log.rows.at(-1)!;
        expect(JSON.parse(row.message)).toMatchObject({ state: 'success', dataLength: length, destinationFilePath: '/Data/a.bin' });
        expect(Buffer.from(row.data!)).toEqual(content);
        expect(await query('VOLT?')).toBe(0);
    });

    it('tells why it takes no file', async () => {
        // Silences one call only; a second one would be printed.
        vi.spyOn(console, 'error').mockReturnValueOnce();
        await expect(connection.upload({ ...UPLOAD, sourceData: 'x', startCommandTemplate: 'WRONG <file>' })).rejects.toThrow('Undefined header');
        await expect(connection.upload({ ...UPLOAD, sourceFilePath: '/no/such/file' })).rejects.toThrow("Can't read data from the file");
        expect(await query('VOLT?')).toBe(0);
    });

    it('may go away in mid-answer', async () => {
        await expect(query('SIM:DROP?')).rejects.toThrow('connection is disconnected');
        await reach(ConnectionState.IDLE);
        // What came before the break is still logged, ahead of the row for the disconnection.
        expect(log.rows.map(({ type }) => type).slice(-2)).toEqual(['instrument/answer', 'instrument/disconnected']);
    });

    it('can be connected again and again without anything left open', async () => {
        // The instrument lives in this process, so both ends of a socket count.
        const openFiles = () => readdirSync('/proc/self/fd').length;
        const before = openFiles();
        for (let round = 0; round < 100; round++) {
            connection.disconnect();
            expect(status.state).toBe(ConnectionState.IDLE);
            connection.connect();
            await reach(ConnectionState.CONNECTED);
        }
        // The instrument notices closed connections a little later, so the files are counted only
        // when one is left.
        await vi.waitFor(() => expect(instrument.connectionCount).toBe(1));
        expect(openFiles()).toBeLessThanOrEqual(before + 2);
    });
});

it.runIf(process.platform === 'linux')('has the system look after ten quiet seconds whether the instrument is still there', async () => {
    // The system's table shows ports as four hexadecimal digits: 5025 would be 13A1.
    const port = instrument.port.toString(16).toUpperCase().padStart(4, '0');
    // The other end's address, the state, what waits, and the timer that runs: 2 is the one that asks. It counts hundredths of a second.
    const timer = new RegExp(`:${port} 01 \\S+ 02:(\\w+)`);
    await vi.waitFor(() => {
        const connections = ['/proc/net/tcp', '/proc/net/tcp6'].filter(existsSync).map(path => readFileSync(path, 'latin1')).join('');
        // The timer is hexadecimal too: 3E8 is 1000, ten seconds. While no line matches, the
        // access to the missing match throws, and waitFor tries again.
        expect(parseInt(timer.exec(connections)![1]!, 16)).toBeLessThanOrEqual(1000);
    });
});

it('tells why there is no connection', async () => {
    // Listening on port 0 yields a free port; once the server is closed, connecting there is
    // refused.
    const server = createServer().listen(0, '127.0.0.1');
    await new Promise(resolve => server.once('listening', resolve));
    const { port } = server.address() as { port: number };
    await new Promise(resolve => server.close(resolve));
    connection.disconnect();
    connectTo(port);
    await reach(ConnectionState.IDLE);
    expect(status).toMatchObject({
        errorCode: ConnectionErrorCode.NOT_FOUND,
        error: 'No connection could be made because the target instrument actively refused it.'
    });
    expect(log.rows.map(({ type }) => type)).toEqual(['instrument/connect-failed']);

    // This port is out of range, so connecting throws at once instead of failing later, and the
    // status can be checked without waiting.
    connectTo(99999);
    expect(status.state).toBe(ConnectionState.IDLE);
    expect(status.error).toContain('99999');
});

/**
 * Standing below the tests is fine because their callbacks run after the whole module was
 * evaluated; code directly inside describe could not read it yet. Each test adds its own source.
 */
const UPLOAD: UploadInstructions = {
    sourceFilePath: '',
    destinationFileName: 'a.bin',
    destinationFolderPath: '/Data',
    shortFileName: false,
    startCommandTemplate: 'MMEM:DOWN:FNAM <file>',
    fileSizeCommandTemplate: 'MMEM:DOWN:SIZE <filesize>',
    sendChunkCommandTemplate: 'MMEM:DOWN:DATA <chunk>',
    finishCommandTemplate: 'MMEM:DOWN:END',
    abortCommandTemplate: 'MMEM:DOWN:ABOR',
    chunkSize: 1024
};
