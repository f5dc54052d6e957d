import { parseScpi, SCPI_PART_QUERY } from '../../../base/common/scpi-parser.ts';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import type { IpcConnection } from '../../../instrument/browser/ipc-connection.ts';

/** Whether the instrument will answer the line. What can't be read as SCPI is sent as a command. */
export function isQuery(line: string, commandsProtocol: string): boolean {
    if (commandsProtocol !== 'SCPI') return false;
    try {
        return parseScpi(line).some(({ tag }) => tag === SCPI_PART_QUERY);
    } catch {
        return false;
    }
}

/** Sends a line as it was typed and waits for its answer; the history records both. The connection must hold the lock. */
export async function sendLine(instrument: InstrumentObject, connection: IpcConnection, line: string): Promise<void> {
    if (!isQuery(line, instrument.commandsProtocol)) return void (await connection.send(line));
    const [header = ''] = line.trimStart().split(/\s/, 1);
    await connection.query(line, { queryResponseType: await instrument.getQueryResponseType(header) });
}
