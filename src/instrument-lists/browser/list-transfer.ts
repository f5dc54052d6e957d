/*
 * Moves lists between the program and an instrument, one column per query, and leaves a history
 * row for what became of each transfer. Reading and sending differ only in the callback they hand
 * to `recorded`, which acquires the connection, lends the callback a way to ask, writes the row
 * and releases the connection again. Failures are thrown on to the caller after they have been
 * recorded.
 */
import { roundNumber } from '../../base/common/numbers.ts';
import { log } from '../../history/browser/model/history-rows.ts';
import { activityLogStore } from '../../history/common/activity-log-store.ts';
import type { IpcConnection } from '../../instrument/browser/ipc-connection.ts';
import { LIST_COLUMNS, type TableData } from '../common/list-data.ts';
import { getCsvDataColumnDefinitions, type ListInstrument } from './model/list-instrument.ts';

type Instrument = ListInstrument & { readonly connection: Pick<IpcConnection, 'acquire' | 'release' | 'query'> };

/** The longest wait for an answer, in milliseconds. */
const TIMEOUT = 1000;

/** What the history keeps of a transfer. */
interface ListMessage {
    operation: 'get' | 'send';
    listName?: string;
    listData?: [TableData];
    error?: string;
}

/** Reads the list of a channel, counted from 0. Answers it with the id of the row that records this. */
export async function getList(instrument: Instrument, channelIndex: number): Promise<{ listData: TableData; logId: string }> {
    return recorded(instrument, { operation: 'get' }, async ask => {
        const listData: TableData = { dwell: [], voltage: [], current: [] };
        for (const column of LIST_COLUMNS) {
            // For channel 0 the column dwell is asked with `SOUR1:LIST:dwell?;*OPC?`. An answer of
            // "1,2;1" splits into the values "1,2" and the completion mark "1", and the column
            // becomes [1, 2].
            const [values, complete, ...more] = (await ask(`SOUR${channelIndex + 1}:LIST:${column}?;*OPC?`)).split(';');
            // An answer without values, without the second part or with more than two parts leaves
            // the column empty; the other columns are still read.
            if (values && complete !== undefined && more.length === 0) listData[column] = values.split(',').map(Number);
        }
        return listData;
    });
}

/** Gives a list to a channel, counted from 0. */
export async function sendList(instrument: Instrument, channelIndex: number, listName: string, listData: TableData): Promise<void> {
    await recorded(instrument, { operation: 'send', listName }, async ask => {
        for (const { id, digits } of getCsvDataColumnDefinitions(instrument)) {
            const values = listData[id as keyof TableData];
            // `*OPC?` gives a command that only sets something an answer to wait for. An empty
            // column sends no command at all.
            if (values.length > 0) await ask(`SOUR${channelIndex + 1}:LIST:${id} ${values.map(value => roundNumber(value, digits)).join(',')};*OPC?`);
        }
        return listData;
    });
}

/** The commands themselves are not recorded, but what became of them. Nobody else talks to the instrument meanwhile. */
async function recorded(
    instrument: Instrument,
    message: ListMessage,
    transfer: (ask: (command: string) => Promise<string>) => Promise<TableData>
): Promise<{ listData: TableData; logId: string }> {
    const { connection, id: oid } = instrument;
    const write = (result: Partial<ListMessage>) =>
        log(activityLogStore, { oid, type: 'instrument/list', message: JSON.stringify({ ...message, ...result }) }, { undoable: false });
    // This stands before the `try`, so a connection that could not be acquired is neither released
    // nor recorded.
    await connection.acquire(false);
    try {
        const listData = await transfer(command => ask(connection, command));
        // The row is awaited here, so the connection stays acquired until the history has it.
        return { listData, logId: await write({ listData: [listData] }) };
    } catch (error) {
        await write({ error: (error as Error).message });
        throw error;
    } finally {
        connection.release();
    }
}

async function ask(connection: Instrument['connection'], command: string): Promise<string> {
    const answer = await connection.query(command, { log: false, timeout: TIMEOUT }).catch(error => {
        // Only the start of the message tells a timeout from other failures; the history and the
        // caller both get the short text.
        throw /^Timeout/.test(error.message) ? new Error('timeout') : error;
    });
    // A failure may also come as an ordinary answer with an `error` field. Throwing it lets
    // `recorded` treat it like a rejected query.
    if (typeof answer === 'object' && answer !== null && 'error' in answer) throw new Error(String(answer.error));
    return String(answer);
}
