import { transaction } from 'mobx';

/** How long work may hold the page or the process at a time, in milliseconds; a single step comes on top. */
const SLICE = 4;

/**
 * Steps through work, and lets everything else have its turn between slices. Views see what a slice has changed at its end. The
 * answer stops the work; then it never completes.
 */
export function workInSlices(work: Iterator<unknown>, done: () => void): () => void {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const runSlice = () => {
        const end = performance.now() + SLICE;
        let isDone = false;
        transaction(() => {
            do isDone = work.next().done ?? false;
            while (!isDone && timer !== undefined && performance.now() < end);
        });
        // A step can stop the work of which it is a part.
        if (timer === undefined) return;
        if (isDone) done();
        else timer = setTimeout(runSlice, 0);
    };
    timer = setTimeout(runSlice, 0);
    return () => {
        clearTimeout(timer);
        timer = undefined;
    };
}
