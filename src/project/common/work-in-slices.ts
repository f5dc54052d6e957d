/** How long work may hold the page or the process at a time, in milliseconds; a single step comes on top. */
const SLICE = 4;

/**
 * Steps through work, and lets everything else have its turn between slices. The answer stops the work; then it never completes.
 */
export function workInSlices(work: Iterator<unknown>, done: () => void): () => void {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const runSlice = () => {
        const end = performance.now() + SLICE;
        do {
            if (work.next().done) return done();
        } while (performance.now() < end && timer !== undefined);
        if (timer !== undefined) timer = setTimeout(runSlice, 0);
    };
    timer = setTimeout(runSlice, 0);
    return () => {
        clearTimeout(timer);
        timer = undefined;
    };
}
