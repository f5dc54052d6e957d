/*
 * Plays the instrument's side of a list transfer on a bench and checks three things: the commands
 * written, the result the caller gets, and the single row left in the log. Each test hands its
 * answers to `transfer`, which gives them out one per write. Timers are faked before each test, so
 * a timeout needs no real wait.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { ListTransfer } from '../../../common/list-transfer.ts';
import { Bench, pass } from '../../testing/bench.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const digits = { dwell: 3, voltage: 3, current: 3 };
const listData = { dwell: [0.123, 12.345], voltage: [], current: [1] };
const send = { operation: 'send', channelIndex: 1, listName: 'Ramp', listData, digits } as const;

/** An instrument that gives these answers, and is silent after the last. */
async function transfer(list: ListTransfer, ...answers: string[]) {
    const bench = await new Bench().connect();
    // With the answers used up, a write gets no reply, which is how the failure cases hold a
    // transfer open. The microtask lets the write return before its answer arrives.
    bench.onWrite = () => {
        const answer = answers.shift();
        if (answer !== undefined) queueMicrotask(() => bench.receive(`${answer}\n`));
    };
    const lock = await bench.connection.acquire(bench, false, { isBrief: true });
    // A failure becomes its message here, so tests can compare it like a result and no rejection
    // goes unhandled.
    const result = bench.connection.transferList(list, lock).catch(error => error.message);
    await pass(0);
    return { bench, result, rows: () => bench.log.rows.map(({ type, message }) => [type, JSON.parse(message)]) };
}

it('reads a list column by column', async () => {
    // The last answer, "7", has no ";1" after it, so the current column stays empty.
    const { bench, result, rows } = await transfer({ operation: 'get', channelIndex: 0 }, '0.5,1;1', '12;1', '7');
    const read = { dwell: [0.5, 1], voltage: [12], current: [] };
    expect(await result).toEqual({ listData: read, logId: '1' });
    expect(bench.written).toEqual(['dwell', 'voltage', 'current'].map(column => `SOUR1:LIST:${column}?;*OPC?\n`));
    expect(rows()).toEqual([['instrument/list', { operation: 'get', listData: [read] }]]);
});

it('sends a list with the digits that the instrument has, without its empty columns', async () => {
    const { bench, result, rows } = await transfer(send, '1', '1');
    await result;
    // With three digits 12.345 goes out as 12.3, while the row below keeps the unrounded value.
    expect(bench.written).toEqual(['SOUR2:LIST:dwell 0.123,12.3;*OPC?\n', 'SOUR2:LIST:current 1;*OPC?\n']);
    expect(rows()).toEqual([['instrument/list', { operation: 'send', listName: 'Ramp', listData: [listData] }]]);
});

it.each([
    ['timeout', () => pass(1000)],
    ['aborted', ({ connection }: Bench) => connection.abortLongOperation()],
    ['**ERROR: -222,"Data out of range"', (bench: Bench) => bench.receive('**ERROR: -222,"Data out of range"\n')]
])('records a transfer that fails: %s', async (error, fail) => {
    // The only answer completes the dwell column; the transfer then waits on the current column
    // when it fails.
    const { bench, result, rows } = await transfer(send, '1');
    await fail(bench);
    expect(await result).toBe(error);
    expect(rows()).toEqual([['instrument/list', { operation: 'send', listName: 'Ramp', error }]]);
});

it('takes only numbers for a list', async () => {
    const { result } = await transfer({ operation: 'get', channelIndex: 0 }, '0.5,much;1');
    expect(await result).toMatch('0.5,much;1');
});
