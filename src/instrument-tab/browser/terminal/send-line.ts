import { parseScpi, SCPI_PART_QUERY } from '../../../base/common/scpi-parser.ts';
import type { IpcConnection } from '../../../instrument/browser/ipc-connection.ts';

/** Whether the instrument will answer the line. What can't be read as SCPI is sent as a command. */
function isQuery(line: string, commandsProtocol: string): boolean {
    if (commandsProtocol !== 'SCPI') return false;
    try {
        return parseScpi(line).some(({ tag }) => tag === SCPI_PART_QUERY);
    } catch {
        return false;
    }
}

/** Sends a line as it was typed and waits for its answer; the history records both. The connection must hold the lock. */
export const sendLine = (connection: IpcConnection, line: string): Promise<unknown> =>
    isQuery(line, connection.instrument.commandsProtocol) ? connection.query(line) : connection.send(line);
