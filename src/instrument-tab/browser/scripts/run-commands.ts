import { delay } from '../../../base/common/delay.ts';
import type { IpcConnection } from '../../../instrument/browser/ipc-connection.ts';

/** Instruments with a protocol of their own get this time for each line, in milliseconds. */
const LINE_TIME = 1000;

/** Sends line after line, empty ones too, until it is stopped or the user gives another command. */
export const runCommands = (text: string, connection: Pick<IpcConnection, 'talk' | 'command'>, isStopped: () => boolean): Promise<void> =>
    connection.talk(async () => {
        for (const [index, line] of text.split('\n').entries()) {
            if (index > 0) await delay(LINE_TIME);
            if (isStopped()) return;
            await connection.command(line.trim(), { unlessPassed: true });
        }
    });
