/*
 * Tests Modbus requests at two levels. The first group starts a real TCP device inside the test
 * and reaches it through a flow with one command step, so the whole way from text properties to
 * registers and back is covered. The second group calls askModbus directly on a hand-made line, an
 * object with write and intercept, under fake timers. Two of its tests keep the reader that
 * askModbus registers and call it to play incoming bytes, which lets them decide exactly when an
 * answer comes, in what pieces, and whether it is late.
 */
import { server as modbus } from 'jsmodbus';
import { type AddressInfo, createServer } from 'node:net';
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { useSteadyClock } from '../../../base/common/testing/steady-clock.ts';
import type { Intercept } from '../../../actions/common/connections/intercept.ts';
import { askModbus, type ModbusLine } from '../../../actions/common/modbus/modbus-client.ts';
import { rtuFraming, tcpFraming } from '../../../actions/common/modbus/modbus-framing.ts';
import { makeReadRequest, READ_HOLDING_REGISTERS } from '../../../actions/common/modbus/modbus-messages.ts';
import { openOutsidePage, runOutside } from '../testing/run-outside.ts';

beforeEach(() => void openOutsidePage());

async function startDevice() {
    const server = createServer();
    // Bits count from the lowest of the first byte, so discrete inputs 0, 2 and 8 are on. A
    // register takes two bytes, high byte first: the input registers hold 256 and 2, and the 20
    // holding bytes make registers 0 to 9.
    const device = new modbus.TCP(server, { coils: Buffer.alloc(4), discrete: Buffer.from([0b101, 1]), holding: Buffer.alloc(20), input: Buffer.from([1, 0, 0, 2]) });
    // Port 0 lets the system pick a free port, which can be read from the server only once it
    // listens.
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    onTestFinished(() => void server.close());
    return { device, port: (server.address() as AddressInfo).port };
}

/** Runs one command, and answers the values that it gives, "done" or its error. */
async function run(port: number, command: string, properties: object): Promise<string> {
    // Commands 01 to 04 have values to log. The others write, so their flow goes on from the step
    // itself and logs a fixed text.
    const isReading = Number(command) < 5;
    const ask = { type: 'Modbus', connection: 'link', serverAddress: '1', timeout: '3000', command, catchError: true, ...properties };
    const text = (value: string) => ({ type: 'Log', value, customInputs: [{ name: 'value', type: 'any' }] });
    const { logs, engine } = runOutside(
        {
            start: 'Start',
            open: { type: 'TCPConnect', socket: 'link', ipAddress: '"127.0.0.1"', port: String(port) },
            ready: { type: 'TCPEvent', socket: 'link', eventHandlers: [{ eventName: 'ready', handlerType: 'flow' }] },
            ask,
            result: isReading ? text('JSON.stringify(value)') : { type: 'Log', value: '"done"' },
            failed: text('value')
        },
        ['start -> open', 'open -> ready', 'ready.ready -> ask', 'ask.@error -> failed.value', isReading ? 'ask.values -> result.value' : 'ask -> result'],
        { globalVariables: [{ name: 'link', type: 'object:TCPSocket' }] }
    );
    await vi.waitFor(() => expect(logs).toHaveLength(1));
    engine.stop();
    return logs[0]!;
}

describe('a device on the network', () => {
    useSteadyClock();

    test('each command reads or writes what it names', async () => {
        const { port, device } = await startDevice();
        const from = (startingRegisterAddress: number, quantityOfRegisters = 2) => ({ startingRegisterAddress: `${startingRegisterAddress}`, quantityOfRegisters: `${quantityOfRegisters}` });
        // The order matters, as later rows read what earlier ones wrote. Coil 3, then coils 8 to
        // 10 as on, off, on, give the nine values read from coil 2. All three coil values are
        // written although the quantity says 2. Registers 1 to 3 get 513, 7 and -1, which reads
        // back as 65535.
        const rows: [command: string, properties: object, result: string][] = [
            ['05', { registerAddress: '3', coilValue: 'true' }, 'done'],
            ['15', { ...from(8), coilValues: '[true, false, true]' }, 'done'],
            ['01', from(2, 9), '[false,true,false,false,false,false,true,false,true]'],
            ['02', from(0, 9), '[true,false,true,false,false,false,false,false,true]'],
            ['06', { registerAddress: '1', registerValue: '513' }, 'done'],
            ['16', { ...from(2), registerValues: '[7, -1]' }, 'done'],
            ['03', from(1, 3), '[513,7,65535]'],
            ['04', from(0), '[256,2]'],
            ['03', from(5000), 'The answer is too short'],
            ['03', from(0, 126), 'invalid Quantity of registers: 1 to 125 at once'],
            ['05', { registerAddress: '3', coilValue: '1' }, 'invalid Coil value'],
            ['03', { ...from(0), serverAddress: '0' }, 'invalid Server address'],
            ['03', { ...from(0), timeout: '0' }, 'invalid Timeout']
        ];
        // One command at a time, since the rows share the device's memory. The command is part of
        // the comparison so that a failure names its row.
        for (const [command, properties, result] of rows) expect([command, await run(port, command, properties)]).toEqual([command, result]);
        // Registers 1 to 3 lie in bytes 2 to 7: 513 is 0201, 7 is 0007 and -1 is ffff.
        expect(device.holding.subarray(2, 8).toString('hex')).toBe('02010007ffff');
    });
});

describe('a line', () => {
    beforeEach(() => void vi.useFakeTimers());
    afterEach(() => void vi.useRealTimers());

    test('requests of one line wait for each other, each goes to its own device, and late answers are skipped', async () => {
        const sent: Uint8Array[] = [];
        let take: Intercept | undefined;
        const line: ModbusLine = {
            write: async bytes => void sent.push(bytes),
            intercept: reader => {
                take = reader;
                return () => (take = undefined);
            }
        };
        const ask = (unit: number, timeout: number) => askModbus(line, tcpFraming, { unit, message: makeReadRequest(READ_HOLDING_REGISTERS, 0, 1), timeout });
        // An answer repeats the first four bytes of its request, which include the transaction
        // number. The length 5 counts the unit, the function, the byte count and the two bytes of
        // one register.
        const answer = (request: Uint8Array, value: number) => Uint8Array.of(...request.subarray(0, 4), 0, 5, request[6]!, 3, 2, 0, value);
        const first = ask(5, 20);
        const second = ask(6, 5000);
        // The rejection is awaited before the clock moves; otherwise it would come with nobody
        // handling it.
        await Promise.all([expect(first).rejects.toThrow('The device 5 has not answered within 20 ms'), vi.advanceTimersByTimeAsync(20)]);
        // Byte 6 is the unit. The second request went out only when the first had given up.
        expect(sent.map(bytes => bytes[6])).toEqual([5, 6]);
        // This answer to the first request arrives while the second waits. Its transaction number
        // does not match, so 50 must not become the second result.
        take!(answer(sent[0]!, 50));
        const right = answer(sent[1]!, 60);
        // The right answer comes in two pieces, cut after the function code, and has to be put
        // together again.
        take!(right.subarray(0, 8));
        take!(right.subarray(8));
        expect(await second).toEqual([60]);
        const refused = ask(7, 5000);
        // Advancing by 0 ms lets pending promises run, so that the request is written and its
        // reader registered before the answer is given.
        await vi.advanceTimersByTimeAsync(0);
        // A refusal is the function code with its high bit set, 3 becoming 0x83, followed by the
        // error code.
        take!(Uint8Array.of(...sent[2]!.subarray(0, 4), 0, 3, 7, 0x83, 2));
        await expect(refused).rejects.toThrow('Illegal data address (2)');
        const unanswered = ask(8, 60_000);
        await vi.advanceTimersByTimeAsync(0);
        // A reader that gets undefined learns that the connection has ended, so the request fails
        // long before its 60 seconds are over.
        take!(undefined);
        await expect(unanswered).rejects.toThrow('The connection has ended before the device 8 has answered');
    });

    test('a late answer is not taken for that to the next request where answers have no numbers', async () => {
        let take: Intercept | undefined;
        let questions = 0;
        const line: ModbusLine = {
            write: async () => void questions++,
            intercept: reader => {
                take = reader;
                return () => (take = undefined);
            }
        };
        const ask = (address: number) => askModbus(line, rtuFraming, { unit: 1, message: makeReadRequest(READ_HOLDING_REGISTERS, address, 1), timeout: 300 });
        const answer = (value: number) => take!(rtuFraming.wrap(1, Uint8Array.of(READ_HOLDING_REGISTERS, 2, 0, value), 0));
        const late = ask(0);
        const next = ask(1);
        await Promise.all([expect(late).rejects.toThrow('has not answered'), vi.advanceTimersByTimeAsync(300)]);
        // Without transaction numbers, a late answer would look like one to the next request. That
        // request is therefore held back after the timeout until the late answer, 11, has come and
        // been dropped.
        expect(questions).toBe(1);
        answer(11);
        await vi.advanceTimersByTimeAsync(0);
        expect(questions).toBe(2);
        answer(22);
        expect(await next).toEqual([22]);
        const last = ask(2);
        await vi.advanceTimersByTimeAsync(0);
        expect(questions, 'nothing late is awaited any more').toBe(3);
        answer(33);
        expect(await last).toEqual([33]);
    });

    test('only the first answer that a device fails to give is waited for any longer', async () => {
        const start = performance.now();
        const questions: number[] = [];
        const line: ModbusLine = { write: async () => void questions.push(performance.now() - start), intercept: () => () => {} };
        const request = { unit: 1, message: makeReadRequest(READ_HOLDING_REGISTERS, 0, 1), timeout: 100 };
        // Nothing ever answers this line, so all four requests fail; the empty catch keeps those
        // rejections from failing the test.
        for (let i = 0; i < 4; i++) askModbus(line, rtuFraming, request).catch(() => {});
        await vi.advanceTimersByTimeAsync(1000);
        // The first request times out at 100 ms and its answer is awaited for another 100, so the
        // second goes out at 200. The later ones follow right after each timeout, at 300 and 400.
        expect(questions).toEqual([0, 200, 300, 400]);
    });
});
