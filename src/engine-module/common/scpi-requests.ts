/*
 * Sends lines to instruments singly and gives each caller a promise. The first request in the
 * queue is the one in flight; receive settles it and sends the next, so it must be called once for
 * each line sent.
 */
import type { InstrumentLineOptions } from '../../engine/common/run/engine-host.ts';

interface Request {
    send(): void;
    resolve(answer: unknown): void;
    reject(error: Error): void;
}

/** Lines for instruments, one after the other: answers don't tell to which of them they belong. */
export class ScpiRequests {
    private readonly waiting: Request[] = [];

    constructor(private readonly execute: (instrument: unknown, line: string, options: InstrumentLineOptions) => void) {}

    ask(instrument: unknown, line: string, options: InstrumentLineOptions): Promise<unknown> {
        return new Promise((resolve, reject) => {
            const send = () => {
                try {
                    this.execute(instrument, line, options);
                } catch (error) {
                    this.receive(error);
                }
            };
            // push answers the new length, so 1 means that nothing was in flight and the line can
            // go out at once.
            const isFree = this.waiting.push({ send, resolve, reject }) === 1;
            if (isFree) this.waiting[0]!.send();
        });
    }

    receive(answer: unknown): void {
        const request = this.waiting.shift();
        if (answer instanceof Error) request?.reject(answer);
        else request?.resolve(answer);
        this.waiting[0]?.send();
    }
}
