import { execFile } from 'node:child_process';
import { existsSync } from 'node:fs';
import { isAbsolute } from 'node:path';
import type { LogType } from '../../common/full-simulator/full-simulator-service.ts';

export type Log = (message: string, type?: LogType) => void;

/** Applications on macOS don't have the path of the user's terminal. */
const CANDIDATES =
    process.platform === 'darwin'
        ? ['docker', '/usr/local/bin/docker', '/opt/homebrew/bin/docker', '/Applications/Docker.app/Contents/Resources/bin/docker']
        : ['docker'];

let found: string | undefined;

/** Answers what the command says against it, if it fails. */
const findFailure = (command: string, args: string[], signal?: AbortSignal): Promise<string | undefined> =>
    new Promise(resolve => execFile(command, args, { windowsHide: true, ...(signal && { signal }) }, (error, _output, complaint) => resolve(error ? complaint.trim() || error.message : undefined)));

/** Nothing when Docker isn't installed. It may be, the next time. */
export async function getDockerCommandPath(): Promise<string | undefined> {
    for (const candidate of found ? [] : CANDIDATES) {
        if (isAbsolute(candidate) && !existsSync(candidate)) continue;
        if ((await findFailure(candidate, ['--version'])) === undefined) return (found = candidate);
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
