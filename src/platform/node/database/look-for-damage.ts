import { fileURLToPath } from 'node:url';
import { startProgram } from '../../../base/node/programs/start-program.ts';

/** The exit status of `check-database.ts` when it has found damage. */
export const DAMAGED = 3;

/**
 * Reads a whole database file, which can take long. So a process of its own does it: the end of the application need not
 * wait for it. Answers the way to stop.
 */
export function lookForDamage(program: URL, path: string, onDamaged: () => void): () => void {
    const child = startProgram(process.execPath, [fileURLToPath(program), path]);
    child.once('error', error => console.error('The database can\'t be checked:', error));
    child.once('exit', status => status === DAMAGED && onDamaged());
    child.unref();
    return () => void child.kill();
}
