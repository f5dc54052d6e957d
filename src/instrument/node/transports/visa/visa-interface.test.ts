/*
 * Tests the VISA transport through whole connections to simulated instruments, with a library that
 * is set up by environment variables. Three instruments and their connections are shared by all
 * tests, so the order counts: voltages set early are relied on later, and the last test drops the
 * third instrument. Further connections take the indexes from 3 on, so that they don't overwrite
 * the statuses of the shared ones.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { useSteadyClock } from '../../../../base/common/testing/steady-clock.ts';
import type { BlockAnswer } from '../../../common/connection-service.ts';
import { ConnectionState, type ConnectionStatus } from '../../../common/connection-state.ts';
import { Connection } from '../../connection/connection.ts';
import { SimulatedInstrument } from '../../simulator/simulated-instrument.ts';
import { parametersOf } from '../../testing/connection-parameters.ts';
import { MemoryActivityLog } from '../../testing/memory-activity-log.ts';
import { installVisa } from '../../testing/visa-stand-in.ts';
import { TRANSPORTS } from '../transports.ts';
import { listVisaResources } from './visa-process.ts';

useSteadyClock();

let benches: SimulatedInstrument[];
let connections: Connection[];
const statuses: ConnectionStatus[] = [];

const resourceOf = ({ port }: SimulatedInstrument) => `TCPIP0::127.0.0.1::${port}::INSTR`;
/**
 * Looks every millisecond at the latest status alone, so a state that passes quickly can be
 * missed. An index without a status yet just goes on waiting.
 */
const reach = (index: number, state: ConnectionState) => vi.waitFor(() => expect(statuses[index]?.state).toBe(state), { interval: 1 });

const connectTo = (resource: string, index: number) => {
    const connection = new Connection({
        instrument: () => ({
            id: '1',
            commandsProtocol: 'SCPI',
            commandLineEnding: 'newline',
            lastConnection: parametersOf({ type: 'visa', visaParameters: { resource }, timeout: 5000 })
        }),
        activityLog: new MemoryActivityLog(),
        transports: TRANSPORTS,
        onStatus: status => (statuses[index] = status),
        onIdentified: () => {}
    });
    connection.connect();
    return connection;
};

beforeAll(async () => {
    benches = await Promise.all([1, 2, 3].map(() => SimulatedInstrument.start()));
    // The ports are known only when the instruments run, and the variables have to be set before
    // the first connection is made.
    for (const [name, value] of Object.entries(installVisa(benches.map(({ port }) => port)))) vi.stubEnv(name, value);
    connections = benches.map((bench, index) => connectTo(resourceOf(bench), index));
    await Promise.all(benches.map((_, index) => reach(index, ConnectionState.CONNECTED)));
});

afterAll(async () => {
    // A connection that has ended by itself, as the third does in the last test, is not
    // disconnected again.
    for (const [index, connection] of connections.entries()) if (statuses[index]!.state !== ConnectionState.IDLE) connection.disconnect();
    for (const bench of benches) await bench.close();
});

const query = (command: string, index = 0) => connections[index]!.send(command, { isQuery: true });

it('lists what the library finds, on the network too if asked', async () => {
    // The third instrument appears only when the network is searched too.
    expect(await listVisaResources(false)).toEqual(benches.slice(0, 2).map(resourceOf));
    expect(await listVisaResources(true)).toEqual(benches.map(resourceOf));
});

it('sets and measures several instruments at once, slow ones beside the others', async () => {
    // Only the second instrument gets 11 volts. The first stays at 0, which later tests read back,
    // so mixed-up sessions would show.
    await connections[1]!.send('VOLT 11;CURR 2;:OUTP ON');
    // Not awaited yet, so that the second instrument is queried while this answer is still due.
    const slow = query('SIM:SLOW? 900');
    expect(await query('VOLT?', 1)).toBe(11);
    expect(await query('SIM:SPL? 50', 1)).toBe(1234.5);
    expect(await slow).toBe('done');
});

it.each([100, 32768, 3_000_000])('receives a block of %i bytes', async length => {
    const { data } = (await query(`SIM:BLOC? ${length}`)) as BlockAnswer;
    expect(data.length).toBe(length);
    // The pattern repeats every 251 bytes, which fits no power of two. Byte 32768 of the longest
    // block has to be 138, so a piece lost or repeated at such a border would show.
    expect(data.every((byte, index) => byte === index % 251)).toBe(true);
    // Nothing of the block may be left over and be taken for the next answer.
    expect(await query('VOLT?')).toBe(0);
});

it('sends much at once', async () => {
    const content = 'x'.repeat(1_000_000);
    await connections[0]!.send(`MMEM:DOWN:FNAM "/a";:MMEM:DOWN:SIZE ${content.length}`);
    // The 7 tells how many digits the length has: 1000000 has seven, so the block begins with
    // #71000000. Content of another size may need another digit.
    await connections[0]!.send(`MMEM:DOWN:DATA #7${content.length}${content}`);
    expect(await query('MMEM:DOWN:END;*OPC?')).toBe(1);
    expect(String(benches[0]!.model.files.get('/a'))).toBe(content);
});

it('ends lines on a serial line', async () => {
    // The address is still that of the first instrument; only the prefix makes it a serial line.
    const serial = connectTo(resourceOf(benches[0]!).replace('TCPIP0', 'ASRL1'), 5);
    await reach(5, ConnectionState.CONNECTED);
    expect(await serial.send('VOLT?', { isQuery: true })).toBe(0);
    serial.disconnect();
});

it('tells when an instrument is lost, or not there', async () => {
    benches[2]!.dropConnections();
    // The query makes the loss noticeable. Its own failure is caught, since an unhandled rejection
    // would fail the test run.
    void query('VOLT?', 2).catch(() => {});
    await reach(2, ConnectionState.IDLE);
    expect(statuses[2]!.error).toContain('is lost');
    connectTo('TCPIP0::127.0.0.1::1::INSTR', 3);
    await reach(3, ConnectionState.IDLE);
    expect(statuses[3]!.error).toMatch(/^Failed to open VISA resource: .*VI_ERROR_RSRC_NFOUND/);
    connectTo('TCPIP0::off::INSTR', 4);
    await reach(4, ConnectionState.IDLE);
    expect(statuses[4]!.error).toMatch(/^Failed to open VISA resource: .*VI_ERROR_TMO/);
});
