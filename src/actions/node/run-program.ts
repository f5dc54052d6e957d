import type { Readable, Writable } from 'node:stream';
import { delay } from '../../base/common/delay.ts';
import { endProgram, wasEnded } from '../../base/node/programs/end-program.ts';
import { startProgram } from '../../base/node/programs/start-program.ts';
import type { ByteStream } from '../../platform/common/messages/stream.ts';
import { writeAll } from './write-all.ts';

export interface ProgramEnds {
    input: ByteStream;
    output: ByteStream | undefined;
    errors: ByteStream | undefined;
}

interface ProgramSettings {
    /** What its environment has more than ours. */
    environment?: Record<string, string>;
    /** It is removed with the program if nobody else can do it any more. */
    folder?: string | undefined;
}

/** How long the last output may take after the end: other programs that were started meanwhile can hold it open. */
const LAST_OUTPUT_TIME = 1000;

/**
 * Runs a program and completes with its exit code, or null when it was made to end. When its input ends it has `timeToEnd` to notice. Its
 * outputs are passed on no faster than they are read.
 */
export async function runProgram(
    program: string,
    args: readonly string[],
    { input, output, errors }: ProgramEnds,
    timeToEnd: number,
    { environment, folder }: ProgramSettings = {}
): Promise<number | null> {
    const ends = [input, output, errors];
    try {
        const child = startProgram(program, args, {
            stdio: ['pipe', output ? 'pipe' : 'ignore', errors ? 'pipe' : 'ignore'],
            env: { ...process.env, ...environment },
            ownFolder: folder
        });
        const exit = new Promise<number | null>((resolve, reject) => child.once('exit', resolve).once('error', reject));
        const outputs = [passOn(child.stdout, output), passOn(child.stderr, errors)];
        void passIn(input, child.stdin!).then(async () => {
            if (timeToEnd > 0) await Promise.race([exit.catch(() => {}), delay(timeToEnd)]);
            await endProgram(child);
        });
        const code = await exit;
        await Promise.race([Promise.all(outputs), delay(LAST_OUTPUT_TIME)]);
        return wasEnded(child) ? null : code;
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
    await writeAll(stream, input);
    input.end();
}
