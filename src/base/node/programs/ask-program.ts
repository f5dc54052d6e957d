/*
 * Runs a program to its end and gives its standard output as text, or throws what it wrote to its
 * error output.
 */
import type { Readable } from 'node:stream';
import { endProgram } from './end-program.ts';
import { type ProgramOptions, startProgram } from './start-program.ts';

interface Question extends Omit<ProgramOptions, 'stdio' | 'ends'> {
    /** Ends it. */
    signal?: AbortSignal | undefined;
}

/** Runs a program that has little to say, and gives that. Fails with its complaint when it fails. */
export async function askProgram(program: string, args: readonly string[], { signal, ...options }: Question = {}): Promise<string> {
    const child = startProgram(program, args, { ...options, stdio: ['ignore', 'pipe', 'pipe'] });
    const end = () => void endProgram(child);
    signal?.addEventListener('abort', end);
    // A signal that was aborted earlier sends no event any more.
    if (signal?.aborted) end();
    // Both streams are read from the start, since a program blocks when a pipe that nobody empties
    // is full.
    const [answer, complaint] = [child.stdout!, child.stderr!].map(collect) as [() => string, () => string];
    try {
        // `close` comes after the streams have ended too, whereas `exit` may come while output is
        // still on its way.
        const code = await new Promise<number | null>((resolve, reject) => child.once('close', resolve).once('error', reject));
        if (code !== 0) throw new Error(complaint().trim() || `"${program}" has ended with ${code === null ? child.signalCode : `status ${code}`}`);
        return answer();
    } finally {
        // A signal may outlive many programs and would keep a listener for each.
        signal?.removeEventListener('abort', end);
    }
}

function collect(stream: Readable): () => string {
    let text = '';
    // With an encoding set, a character split between two pieces stays whole.
    stream.setEncoding('utf8').on('data', (piece: string) => (text += piece));
    return () => text;
}
