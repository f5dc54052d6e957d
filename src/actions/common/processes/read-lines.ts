import type { FlowStream } from '../../../pages/common/running/flow-stream.ts';

/** Calls back with one line after the other, without their ends. Completes when the stream has ended. */
export async function readLines(stream: FlowStream, onLine: (line: string) => void | Promise<void>): Promise<void> {
    let rest = '';
    const read = async (text: string) => {
        const [end, ...lines] = text.split('\n');
        lines.unshift(rest + end!);
        rest = lines.pop()!;
        for (const line of lines) await onLine(line.replace(/\r$/, ''));
    };
    await stream.pipeText(read).finished;
    if (rest) await onLine(rest);
}
