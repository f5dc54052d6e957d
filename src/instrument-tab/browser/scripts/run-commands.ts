import { delay } from '../../../base/common/delay.ts';
import type { IpcConnection } from '../../../instrument/browser/ipc-connection.ts';

type Connection = Pick<IpcConnection, 'acquire' | 'command' | 'release'>;

/** Instruments with a protocol of their own get this time for each line, in milliseconds. */
const LINE_TIME = 1000;

/** Sends the whole text in one piece. */
export const runScpi = (text: string, connection: Connection): Promise<void> =>
    withLock(connection, async () => void (await connection.command(text)));

/** Sends line after line, empty ones too. */
export const runCommands = (text: string, connection: Connection): Promise<void> =>
    withLock(connection, async () => {
        for (const [index, line] of text.split('\n').entries()) {
            if (index > 0) await delay(LINE_TIME);
            await connection.command(line.trim());
        }
    });

/** What is said stands in the history. */
async function withLock(connection: Connection, talk: () => Promise<void>): Promise<void> {
    await connection.acquire(true);
    try {
        await talk();
    } finally {
        connection.release();
    }
}
