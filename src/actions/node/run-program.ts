import { type ChildProcess, spawn } from 'node:child_process';
import type { Readable, Writable } from 'node:stream';
import { delay } from '../../base/common/delay.ts';
import type { ByteStream } from '../../platform/common/messages/stream.ts';

export interface ProgramEnds {
    input: ByteStream;
    output: ByteStream | undefined;
    errors: ByteStream | undefined;
}

/** How long a program that was asked to end may go on before it is made to, in milliseconds. */
const PATIENCE = 2000;
/** How long the last output may take after the end: other programs that were started meanwhile can hold it open. */
const LAST_OUTPUT_TIME = 1000;

/**
 * Runs a program and completes with its exit code. When its input ends it has `timeToEnd` to notice. Its outputs are passed on no faster
 * than they are read.
 */
export async function runProgram(
    program: string,
    args: readonly string[],
    { input, output, errors }: ProgramEnds,
    timeToEnd: number,
    settings: Record<string, string> = {}
): Promise<number | null> {
    const ends = [input, output, errors];
    try {
        const child = spawn(program, args, {
            stdio: ['pipe', output ? 'pipe' : 'ignore', errors ? 'pipe' : 'ignore'],
            env: { ...process.env, ...settings },
            windowsHide: true
        });
        const exit = new Promise<number | null>((resolve, reject) => child.once('exit', resolve).once('error', reject));
        const outputs = [passOn(child.stdout, output), passOn(child.stderr, errors)];
        void passIn(input, child.stdin!).then(() => endProgram(child, timeToEnd));
        const code = await exit;
        await Promise.race([Promise.all(outputs), delay(LAST_OUTPUT_TIME)]);
        return code;
    } finally {
        for (const end of ends) end?.end();
    }
}

/** Who no longer reads an output must not hold the program up. */
async function passOn(output: Readable | null, stream: ByteStream | undefined): Promise<void> {
    if (!output || !stream) return;
    let isRead = true;
    for await (const chunk of output) if (isRead) await stream.write(chunk).catch(() => (isRead = false));
    stream.end();
}

async function passIn(stream: ByteStream, input: Writable): Promise<void> {
    // The program may have closed it.
    input.on('error', () => {});
    try {
        for await (const chunk of stream)
            if (input.writable && !input.write(chunk)) await new Promise(resolve => input.once('drain', resolve).once('close', resolve));
    } catch {
        // The page has gone.
    }
    input.end();
}

async function endProgram(child: ChildProcess, timeToEnd: number): Promise<void> {
    const hasEnded = () => child.exitCode !== null || child.signalCode !== null;
    const wait = (time: number) => Promise.race([new Promise(resolve => child.once('exit', resolve)), delay(time)]);
    if (!hasEnded() && timeToEnd > 0) await wait(timeToEnd);
    if (!hasEnded()) {
        child.kill();
        await wait(PATIENCE);
    }
    if (!hasEnded()) child.kill('SIGKILL');
}
