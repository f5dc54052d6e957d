import type { ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { stat } from 'node:fs/promises';
import { startProgram } from '../../base/node/programs/start-program.ts';

/** Whether a path leads to a pipe or a device rather than to something that is stored. */
export async function isDevice(path: string): Promise<boolean> {
    const info = await stat(path).catch(() => undefined);
    return info !== undefined && !info.isFile() && !info.isDirectory();
}

/**
 * Reads a pipe or device ("cat"), or writes to it ("tee"). Both can take for ever, and would keep one of the few threads that all files
 * of this process share; so programs of the system wait for them, until they are given up.
 */
export async function useDevice(tool: 'cat' | 'tee', path: string, givenUp: Promise<void>, use: (program: ChildProcess) => Promise<void>): Promise<void> {
    const program = startProgram(tool, ['--', path], { stdio: [tool === 'tee' ? 'pipe' : 'ignore', tool === 'cat' ? 'pipe' : 'ignore', 'pipe'] });
    const exit = once(program, 'exit');
    exit.catch(() => {});
    let complaint = '';
    program.stderr!.on('data', text => (complaint += String(text)));
    void givenUp.then(() => program.kill('SIGKILL'));
    try {
        await use(program);
        const [code] = await exit;
        if (code) throw new Error(complaint.replace(/^\w+: /, '').trim());
    } finally {
        program.kill('SIGKILL');
    }
}
