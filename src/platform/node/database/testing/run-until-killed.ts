import { spawn } from 'node:child_process';
import { fileURLToPath } from 'node:url';

interface KilledProgram {
    program: URL;
    args: string[];
    /** Whether it has written enough for the time to begin. */
    hasBegun: (output: string) => boolean;
    /** In milliseconds. */
    time: number;
}

/** Kills a program some time after it has begun, and answers the lines that it had written by then. */
export function runUntilKilled({ program, args, hasBegun, time }: KilledProgram): Promise<string[]> {
    return new Promise((resolve, reject) => {
        const child = spawn(process.execPath, [fileURLToPath(program), ...args], { stdio: ['ignore', 'pipe', 'inherit'] });
        let output = '';
        let isTimed = false;
        child.stdout.on('data', chunk => {
            output += chunk;
            if (isTimed || !hasBegun(output)) return;
            isTimed = true;
            setTimeout(() => child.kill('SIGKILL'), time);
        });
        child.on('error', reject);
        child.on('close', (code, signal) => {
            if (signal === 'SIGKILL') resolve(output.split('\n').slice(0, -1));
            else reject(new Error(`The writing process ended by itself with status ${code}`));
        });
    });
}
