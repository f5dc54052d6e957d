import { delay } from '../../../base/common/delay.ts';
import type { IpcConnection } from '../../../instrument/browser/ipc-connection.ts';

type Connection = Pick<IpcConnection, 'talk' | 'command' | 'sendAtOnce'>;

/** Instruments with a protocol of their own get this time for each line, in milliseconds. */
const LINE_TIME = 1000;

/** Sends the whole text in one piece. What only sets something must not wait: it may switch an output off. */
export const runScpi = async (text: string, connection: Connection): Promise<void> => {
    if (isOnlySetting(text)) await connection.sendAtOnce(text);
    else await connection.talk(() => connection.command(text));
};

export const isOnlySetting = (text: string): boolean => !text.includes('?');

/** Sends line after line, empty ones too, until it is stopped. */
export const runCommands = (text: string, connection: Connection, isStopped: () => boolean): Promise<void> =>
    connection.talk(async () => {
        for (const [index, line] of text.split('\n').entries()) {
            if (index > 0) await delay(LINE_TIME);
            if (isStopped()) return;
            await connection.command(line.trim());
        }
    });
