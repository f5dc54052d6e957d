import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { onTestFinished } from 'vitest';

/** The paths of two serial ports of which each receives what is sent to the other, until the test is over. */
export async function openSerialPair(): Promise<[string, string]> {
    const program = spawn('python3', [join(import.meta.dirname, 'serial-pair.py')], { stdio: ['ignore', 'pipe', 'inherit'] });
    onTestFinished(() => void program.kill('SIGKILL'));
    const [paths] = (await once(createInterface(program.stdout), 'line')) as [string];
    return paths.split(' ') as [string, string];
}
