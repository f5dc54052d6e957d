/*
 * Reads or sends the columns of a channel's list, one question at a time, and leaves one record of
 * the outcome. `transferList` builds the command prefix and passes it as `ask` to `readList` or
 * `sendList`, which go through the columns in the order of `LIST_COLUMNS`. An error in any column
 * ends the loop, is recorded and reaches the caller.
 */
import { roundNumber } from '../../../../base/common/numbers.ts';
import type { Answer } from '../../../common/connection-service.ts';
import { LIST_COLUMNS, type ListTransfer, type TableData, type TransferredList } from '../../../common/list-transfer.ts';

/** The longest wait for an answer, in milliseconds. */
const CONF_TIMEOUT_MS = 1000;

interface ListTransferHost {
    /** Asks without a record. */
    ask(command: string, timeout: number): Promise<Answer | undefined>;
    /** Writes the row that tells what became of the transfer, and answers its id. */
    record(message: object): string;
}

/** Reads the list of a channel, or gives it one, column by column. The history gets the result in place of the commands. */
export async function transferList(transfer: ListTransfer, host: ListTransferHost): Promise<TransferredList> {
    const { operation, channelIndex } = transfer;
    const message = transfer.operation === 'get' ? { operation } : { operation, listName: transfer.listName };
    // Channels count from 0 here and from 1 in the command: index 1 gives "SOUR2". The "*OPC?"
    // makes a command without an answer of its own answer too.
    const ask = (command: string) => askLine(host, `SOUR${channelIndex + 1}:LIST:${command};*OPC?`);
    try {
        const listData = transfer.operation === 'get' ? await readList(ask) : await sendList(transfer, ask);
        return { listData, logId: host.record({ ...message, listData: [listData] }) };
    } catch (error) {
        host.record({ ...message, error: (error as Error).message });
        throw error;
    }
}

type Ask = (command: string) => Promise<string>;

async function readList(ask: Ask): Promise<TableData> {
    const listData: TableData = { dwell: [], voltage: [], current: [] };
    for (const column of LIST_COLUMNS) {
        const answer = await ask(`${column}?`);
        const [values, complete, ...more] = answer.split(';');
        // Exactly two parts are accepted: "0.5,1;1" gives [0.5, 1]. With "7" alone the column
        // stays empty, which passes the check below, and reading goes on.
        if (values && complete !== undefined && more.length === 0) listData[column] = values.split(',').map(Number);
        if (!listData[column].every(Number.isFinite)) throw new Error(`The instrument answered with something other than numbers: ${answer.slice(0, 100)}`);
    }
    return listData;
}

async function sendList({ listData, digits }: Extract<ListTransfer, { operation: 'send' }>, ask: Ask): Promise<TableData> {
    for (const column of LIST_COLUMNS) {
        // Only the command gets rounded values; the list returned and recorded keeps the given
        // ones.
        const values = listData[column].map(value => roundNumber(value, digits[column]));
        if (values.length > 0) await ask(`${column} ${values.join(',')}`);
    }
    return listData;
}

async function askLine(host: ListTransferHost, command: string): Promise<string> {
    const answer = await host.ask(command, CONF_TIMEOUT_MS).catch(error => {
        // Any message that begins with "Timeout" is cut to one fixed word for the record; other
        // errors pass unchanged.
        throw /^Timeout/.test(error.message) ? new Error('timeout') : error;
    });
    if (typeof answer === 'object' && 'error' in answer) throw new Error(String(answer.error));
    return String(answer);
}
