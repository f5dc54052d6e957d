import { askProgram } from '../../../base/node/programs/ask-program.ts';
import { findProgram, isExecutable } from '../../../base/node/programs/find-program.ts';
import type { LogType } from '../../common/full-simulator/full-simulator-service.ts';

export type Log = (message: string, type?: LogType) => void;

/** Applications on macOS don't have the path of the user's terminal. */
const USUAL_PLACES =
    process.platform === 'darwin' ? ['/usr/local/bin/docker', '/opt/homebrew/bin/docker', '/Applications/Docker.app/Contents/Resources/bin/docker'] : [];

let found: string | undefined;

/** Answers what the command says against it, if it fails. */
const findFailure = (command: string, args: string[], signal?: AbortSignal): Promise<string | undefined> =>
    askProgram(command, args, { signal }).then(() => undefined, (error: Error) => error.message);

/** Nothing when Docker isn't installed. It may be, the next time. */
export async function getDockerCommandPath(): Promise<string | undefined> {
    for (const candidate of found ? [] : [findProgram('docker'), ...USUAL_PLACES]) {
        if (candidate && isExecutable(candidate) && (await findFailure(candidate, ['--version'])) === undefined) return (found = candidate);
    }
    return found;
}

/** Whether Docker is installed and running. The log tells what is missing. */
export async function checkDocker(log: Log, signal: AbortSignal): Promise<boolean> {
    log('Checking Docker status...');
    const command = await getDockerCommandPath();
    if (!command) {
        log('Docker is not installed. Please install Docker Desktop.', 'error');
        return false;
    }
    const failure = await findFailure(command, ['ps'], signal);
    if (failure === undefined) {
        log('Docker is ready.', 'success');
        return true;
    }
    log('Docker is not running. Please start Docker Desktop.', 'error');
    // It may be running, and not for this user.
    log(failure, 'error');
    return false;
}
