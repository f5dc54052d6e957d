import { transaction } from 'mobx';

/** How long work may hold the page or the process at a time, in milliseconds; a single step comes on top. */
const SLICE = 4;

/**
 * Steps through work, and lets everything else have its turn between slices. Views see what a slice has changed at its end. The
 * answer stops the work; then it never completes.
 */
export function workInSlices(work: Iterator<unknown>, done: () => void, { slice = SLICE, isWaitedFor = false } = {}): () => void {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const runSlice = () => {
        if (timer === undefined) return;
        const end = performance.now() + slice;
        let isDone = false;
        transaction(() => {
            do isDone = work.next().done ?? false;
            while (!isDone && timer !== undefined && performance.now() < end);
        });
        // A step can stop the work of which it is a part.
        if (timer === undefined) return;
        if (isDone) done();
        else if (isWaitedFor) nextTurn(runSlice);
        else timer = setTimeout(runSlice, 0);
    };
    timer = setTimeout(runSlice, 0);
    return () => {
        clearTimeout(timer);
        timer = undefined;
    };
}

/** A browser lets timers wait for 4 ms, however short they are. */
function nextTurn(work: () => void): void {
    if ('setImmediate' in globalThis) return void setImmediate(work);
    const { port1, port2 } = new MessageChannel();
    port1.addEventListener('message', () => {
        port1.close();
        work();
    });
    port1.start();
    port2.postMessage(undefined);
}

/** For work that somebody waits for: it may hold the page a little longer, and is done much sooner. Answers what the work returns. */
const WAITED_SLICE = 12;

export function inSlices<Result>(work: Generator<unknown, Result>): Promise<Result> {
    return new Promise((resolve, reject) => {
        const settle = function* () {
            try {
                resolve(yield* work);
            } catch (error) {
                reject(error);
            }
        };
        workInSlices(settle(), () => {}, { slice: WAITED_SLICE, isWaitedFor: true });
    });
}

/** The same work without a pause. */
export function atOnce<Result>(work: Generator<unknown, Result>): Result {
    let step = work.next();
    while (!step.done) step = work.next();
    return step.value;
}
