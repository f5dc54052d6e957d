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

const succeeds = (command: string, args: string[], signal?: AbortSignal): Promise<boolean> =>
    new Promise(resolve => execFile(command, args, { windowsHide: true, ...(signal && { signal }) }, error => resolve(!error)));

/** Nothing when Docker isn't installed. It may be, the next time. */
export async function getDockerCommandPath(): Promise<string | undefined> {
    for (const candidate of found ? [] : CANDIDATES) {
        if (isAbsolute(candidate) && !existsSync(candidate)) continue;
        if (await succeeds(candidate, ['--version'])) return (found = candidate);
    }
    return found;
}

/** Whether Docker is installed and running. The log tells what is missing. */
export async function checkDocker(log: Log, signal: AbortSignal): Promise<boolean> {
    log('Checking Docker status...');
    const command = await getDockerCommandPath();
    if (!command) log('Docker is not installed. Please install Docker Desktop.', 'error');
    else if (!(await succeeds(command, ['ps'], signal))) log('Docker is not running. Please start Docker Desktop.', 'error');
    else {
        log('Docker is ready.', 'success');
        return true;
    }
    return false;
}
