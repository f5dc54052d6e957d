import { chmodSync, closeSync, lstatSync, mkdirSync, openSync, rmSync, statSync } from 'node:fs';
import { connect, createServer, type Server } from 'node:net';
import { homedir, tmpdir, userInfo } from 'node:os';
import { join } from 'node:path';
import { delay } from '../common/delay.ts';

/*
 * A socket on which one process of the user listens at a time. The system closes it when the process ends, however that happens.
 */

/** Nobody needs this long to remove a leftover: who holds the lock was killed meanwhile. */
const LOCK_TIMEOUT = 5000;

/** The place of the socket that stands for a name, in a folder that only the user can open. */
export async function findSocketPath(name: string): Promise<string> {
    // Most starts do without it, and it takes long to load.
    const { createHash } = await import('node:crypto');
    const hash = createHash('sha256').update(name).digest('hex').slice(0, 24);
    if (process.platform === 'win32') return `\\\\.\\pipe\\brivon-${hash}`;
    const { uid } = userInfo();
    // In the shared folder another user may have taken the name.
    const folder = [join(tmpdir(), `brivon-${uid}`), join(homedir(), '.cache/brivon')].find(folder => takeFolder(folder, uid));
    if (!folder) throw new Error('There is no folder in which only this user can write');
    return join(folder, `${hash}.sock`);
}

/** False when it isn't the user's own. */
function takeFolder(folder: string, uid: number): boolean {
    try {
        mkdirSync(folder, { recursive: true, mode: 0o700 });
    } catch (error) {
        // A link that leads nowhere, or a file.
        if (!['EEXIST', 'ENOENT', 'ENOTDIR'].includes((error as NodeJS.ErrnoException).code ?? '')) throw error;
    }
    const info = lstatSync(folder, { throwIfNoEntry: false });
    if (!info?.isDirectory() || info.uid !== uid) return false;
    chmodSync(folder, 0o700);
    return true;
}

/** Nothing while another process listens there, or has left the socket behind. */
export function listen(path: string): Promise<Server | undefined> {
    const server = createServer();
    return new Promise((resolve, reject) => {
        server.once('error', (error: NodeJS.ErrnoException) => (error.code === 'EADDRINUSE' ? resolve(undefined) : reject(error)));
        server.listen(path, () => {
            if (process.platform !== 'win32') chmodSync(path, 0o600);
            resolve(server);
        });
    });
}

/**
 * Removes the socket of a process that was killed. Only one process at a time may do so, and only after it has looked again:
 * otherwise it could remove the socket that another one has just opened.
 */
export async function removeLeftover(path: string): Promise<boolean> {
    if (process.platform === 'win32') return false;
    const lock = `${path}.lock`;
    try {
        closeSync(openSync(lock, 'wx', 0o600));
    } catch (error) {
        if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
        const since = statSync(lock, { throwIfNoEntry: false })?.mtimeMs ?? Date.now();
        // One from the future is from before the clock was set back.
        if (Math.abs(Date.now() - since) > LOCK_TIMEOUT) rmSync(lock, { force: true });
        return false;
    }
    try {
        if (await isListening(path)) return false;
        await delay(20);
        if (await isListening(path)) return false;
        rmSync(path, { force: true });
        return true;
    } finally {
        rmSync(lock, { force: true });
    }
}

function isListening(path: string): Promise<boolean> {
    return new Promise(resolve => {
        const socket = connect(path, () => {
            socket.destroy();
            resolve(true);
        });
        socket.once('error', () => resolve(false));
    });
}
