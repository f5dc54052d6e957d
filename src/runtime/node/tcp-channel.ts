import { connect } from 'node:net';
import { endWhenLost, LOOKS_AFTER_SILENCE } from '../../base/node/quiet-connection.ts';
import type { DebuggerChannel } from '../common/remote/debugger-channel.ts';

const CONNECT_TIMEOUT = 5000;

const REASONS: Record<string, string> = {
    ECONNRESET: 'A connection was forcibly closed by an instrument.',
    ECONNREFUSED: 'No connection could be made because the target instrument actively refused it.',
    ETIMEDOUT: 'The instrument does not answer any more.'
};

/** No more is read until `onText` has taken what came. Fails when nobody answers; after that `onClose` tells of the end, whichever side has brought it about. */
export function openTcpChannel(address: string, port: number, onText: (text: string) => void | Promise<void>, onClose: (error?: string) => void): Promise<DebuggerChannel> {
    return new Promise((resolve, reject) => {
        const socket = connect({ host: address, port, timeout: CONNECT_TIMEOUT, ...LOOKS_AFTER_SILENCE });
        endWhenLost(socket);
        let error: string | undefined;
        socket.setEncoding('latin1').on('data', async text => {
            socket.pause();
            await onText(String(text));
            socket.resume();
        });
        socket.on('timeout', () => socket.destroy(new Error(`${address} does not answer`)));
        socket.on('error', failure => (error = REASONS[(failure as NodeJS.ErrnoException).code ?? ''] ?? failure.message));
        socket.on('close', () => {
            // After a connection was made the promise is settled, and this does nothing.
            reject(new Error(`There is no debugger at ${address}, port ${port}: ${error ?? 'The instrument has closed the connection'}`));
            onClose(error);
        });
        socket.once('connect', () => {
            socket.setTimeout(0);
            socket.setNoDelay();
            resolve({ send: text => void socket.write(text, 'latin1'), close: () => void socket.destroy() });
        });
    });
}
