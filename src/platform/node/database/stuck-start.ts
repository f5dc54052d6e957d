import { existsSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';
import { CodedError } from '../../common/messages/peer.ts';

/** What the program of the thread is told. */
export interface StartToWatch {
    /** Counts on while the main process lives. */
    beats: Int32Array;
    /** Gets the path of the database with which it stands still. */
    file: string;
    /** Between two beats, in milliseconds. */
    pause: number;
}

/** Nobody waits longer for a window, in milliseconds. */
const WATCHED = 60_000;

const PAUSE = 500;

const fileIn = (userDataFolder: string): string => join(userDataFolder, 'stuck-database.txt');

/** The database with which the last start stood still until it was ended, with what the user is told. It is named once, and so tried again after that. */
export function takeStuckDatabase(userDataFolder: string): [path: string, reason: Error][] {
    const file = fileIn(userDataFolder);
    if (!existsSync(file)) return [];
    const path = readFileSync(file, 'utf8');
    rmSync(file);
    return [[path, new CodedError(`The last start stood still with the database "${path}". Choose another one in the settings, or it is tried again at the next start.`, 'stuck')]];
}

export interface StartWatch {
    /** A database is about to be opened. */
    opens(path: string): void;
    end(): void;
}

/**
 * What a database holds can keep the main process busy for ever, and then no window comes. A thread of its own watches that for the first
 * minute.
 */
export function watchStart(program: URL, userDataFolder: string, pause = PAUSE): StartWatch {
    const beats = new Int32Array(new SharedArrayBuffer(4));
    const workerData: StartToWatch = { beats, file: fileIn(userDataFolder), pause };
    const thread = new Worker(program, { workerData });
    thread.on('error', error => console.error('The start is not watched:', error));
    thread.unref();
    const heart = setInterval(() => Atomics.add(beats, 0, 1), pause).unref();
    const end = () => {
        clearInterval(heart);
        clearTimeout(timer);
        void thread.terminate();
    };
    const timer = setTimeout(end, WATCHED).unref();
    return { opens: path => thread.postMessage(path), end };
}
