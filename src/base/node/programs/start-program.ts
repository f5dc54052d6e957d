import { type ChildProcess, spawn, type SpawnOptions } from 'node:child_process';
import { closeSync, openSync, readSync } from 'node:fs';
import { endPrograms, HAS_GROUPS } from './end-program.ts';
import { endWithApplication } from './end-with-application.ts';
import { findProgram } from './find-program.ts';

export interface ProgramOptions extends Pick<SpawnOptions, 'cwd' | 'env' | 'stdio' | 'serialization' | 'windowsVerbatimArguments'> {
    /**
     * When it ends at the latest: usually with the application, and all that it has started with it. Else `by-itself`, because it notices
     * when the application has gone, or whenever it likes.
     */
    ends?: 'with-application' | 'by-itself' | 'any-time';
    /** A folder that is removed with it if nobody else can do that any more. */
    ownFolder?: string | undefined;
}

const running = new Set<ChildProcess>();
process.on('exit', () => endPrograms([...running]));

/**
 * Starts a program, the only way to do so. A name leads to a program on the PATH and never to one in the current folder, where Windows
 * would look first: it throws when there is none. A path is taken as it stands. Without further options nothing is read from the program or
 * written to it. `endProgram` ends it.
 */
export function startProgram(program: string, args: readonly string[], { ends = 'with-application', ownFolder, ...options }: ProgramOptions = {}): ChildProcess {
    const path = isPath(program) ? program : findProgram(program);
    if (!path) throw Object.assign(new Error(`spawn ${program} ENOENT`), { code: 'ENOENT' });
    const child = spawn(path, args, { stdio: 'ignore', ...options, detached: HAS_GROUPS || ends === 'any-time', windowsHide: HAS_GROUPS || !hasWindows(path) });
    if (ends !== 'with-application') return child;
    running.add(child);
    const letGo = endWithApplication(child, ownFolder);
    const forget = () => {
        running.delete(child);
        letGo();
    };
    return child.once('exit', forget).once('error', forget);
}

const isPath = (program: string): boolean => (HAS_GROUPS ? program.includes('/') : /[\\/:]/.test(program));

/** Where the header of a program for Windows tells its place, and where it says in there what kind of program it is. */
const [HEADER_PLACE, KIND, WITH_WINDOWS] = [0x3c, 0x5c, 2];

/** Whoever hides the console of a program on Windows hides the windows too that others came to show. */
function hasWindows(path: string): boolean {
    const start = Buffer.alloc(4096);
    try {
        const file = openSync(path, 'r');
        try {
            readSync(file, start, 0, start.length, 0);
        } finally {
            closeSync(file);
        }
        return start.readUInt16LE(start.readUInt32LE(HEADER_PLACE) + KIND) === WITH_WINDOWS;
    } catch {
        return false;
    }
}
