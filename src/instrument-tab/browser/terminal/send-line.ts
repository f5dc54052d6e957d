import { delay } from '../../../base/common/delay.ts';
import { parseScpi, SCPI_PART_QUERY } from '../../../base/common/scpi-parser.ts';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { headerOf, type IpcConnection } from '../../../instrument/browser/ipc-connection.ts';

/** The catalog that tells which commands send a block of bytes may still be on its way, in milliseconds. */
const CATALOG_PATIENCE = 100;

/** What can't be read as SCPI is sent as a command. */
function isQuery(line: string, commandsProtocol: string): boolean {
    if (commandsProtocol !== 'SCPI') return false;
    try {
        return parseScpi(line).some(({ tag }) => tag === SCPI_PART_QUERY);
    } catch {
        return false;
    }
}

/** Whether the instrument will answer the line. */
export async function isAnswered(line: string, instrument: InstrumentObject): Promise<boolean> {
    if (instrument.commandsProtocol !== 'SCPI') return false;
    if (isQuery(line, instrument.commandsProtocol)) return true;
    return Promise.race([instrument.isCommandSendsBackDataBlock(headerOf(line)), delay(CATALOG_PATIENCE).then(() => false)]);
}

/** Sends a line as it was typed and waits for its answer; the history records both. The connection must hold the lock. */
export const askLine = (connection: IpcConnection, line: string): Promise<unknown> =>
    isQuery(line, connection.instrument.commandsProtocol) ? connection.query(line) : connection.send(line);
