/*
 * Checks how lists are read from and sent to an instrument, using a fake connection and a fake
 * history log. The connection records the commands and hands out prepared answers, while the log
 * collects the rows. The tests then compare commands, rows and the state of the lock.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { getList, sendList } from './list-transfer.ts';

/**
 * Hoisted because `vi.mock` is moved above the imports, and its factory needs this array.
 */
const rows = vi.hoisted(() => [] as { message: string }[]);
// `push` returns the new length, so the first row gets the id `1`.
vi.mock('../../history/browser/model/history-rows.ts', () => ({ log: async (_: unknown, row: { message: string }) => String(rows.push(row)) }));

let sent: string[];
let isLocked: boolean;

beforeEach(() => {
    // Emptied in place, since the mocked log holds on to this very array.
    rows.length = 0;
    sent = [];
    isLocked = false;
});

/** Gives these answers, one after another; an error is thrown. */
function instrumentWith(answers: unknown[]) {
    const connection = {
        acquire: async () => void (isLocked = true),
        release: () => void (isLocked = false),
        query: async (command: string) => {
            // Fails the test if a command is sent before the connection is acquired or after it is
            // released.
            expect(isLocked).toBe(true);
            sent.push(command);
            const answer = answers.shift();
            if (answer instanceof Error) throw answer;
            return answer;
        }
    };
    return { id: '4', connection, listsDwellDigitsProperty: 3, listsVoltageDigitsProperty: 3, listsCurrentDigitsProperty: 3 } as any;
}

const lastRow = () => JSON.parse(rows.at(-1)!.message);

test('a list is read column by column', async () => {
    const listData = { dwell: [0.5, 1], voltage: [12], current: [] };
    // Each answer holds the values and, after the semicolon, the reply to `*OPC?`. So `;1` is an
    // empty column.
    expect(await getList(instrumentWith(['0.5,1;1', '12;1', ';1']), 0)).toEqual({ listData, logId: '1' });
    expect(sent).toEqual(['SOUR1:LIST:dwell?;*OPC?', 'SOUR1:LIST:voltage?;*OPC?', 'SOUR1:LIST:current?;*OPC?']);
    expect(lastRow()).toEqual({ operation: 'get', listData: [listData] });
    expect(isLocked).toBe(false);
});

test('a list is sent with the digits that the instrument has, without its empty columns', async () => {
    const listData = { dwell: [0.123, 12.345], voltage: [], current: [1] };
    await sendList(instrumentWith([1, 1]), 1, 'Ramp', listData);
    // Index 1 addresses `SOUR2`. Three digits are significant digits: 12.345 is sent as 12.3,
    // while 0.123 stays whole. The record keeps the unrounded values.
    expect(sent).toEqual(['SOUR2:LIST:dwell 0.123,12.3;*OPC?', 'SOUR2:LIST:current 1;*OPC?']);
    expect(lastRow()).toEqual({ operation: 'send', listName: 'Ramp', listData: [listData] });
});

test.each([
    ['timeout', new Error('Timeout while executing query: SOUR1')],
    ['**ERROR: -222,"Data out of range"', { error: '**ERROR: -222,"Data out of range"' }]
])('a transfer that fails is recorded: %s', async (error, answer) => {
    // The first column is accepted and the second fails, either by a thrown error or by an answer
    // with `error`. Both reject, leave a record without `listData` and release the lock.
    await expect(sendList(instrumentWith([1, answer]), 0, 'Ramp', { dwell: [1], voltage: [99], current: [1] })).rejects.toThrow(error);
    expect(lastRow()).toEqual({ operation: 'send', listName: 'Ramp', error });
    expect(isLocked).toBe(false);
});
