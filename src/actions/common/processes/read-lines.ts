import type { FlowStream } from '../../../pages/common/running/flow-stream.ts';

/** Calls back with one line after the other, without their ends. Completes when the stream has ended. */
export async function readLines(stream: FlowStream, onLine: (line: string) => void | Promise<void>): Promise<void> {
    const decoder = new TextDecoder();
    let rest = '';
    const read = async (text: string) => {
        const [end, ...lines] = text.split('\n');
        lines.unshift(rest + end!);
        rest = lines.pop()!;
        for (const line of lines) await onLine(line.replace(/\r$/, ''));
    };
    stream.pipe(chunk => read(decoder.decode(chunk, { stream: true })));
    await stream.closed;
    await read(decoder.decode());
    if (rest) await onLine(rest);
}
