/** The longest time of a timer, in milliseconds: it is 24.8 days. One that is longer ends at once. */
export const LONGEST_TIME = 2 ** 31 - 1;

export function delay(ms: number): Promise<void> {
    return new Promise(resolve => setTimeout(resolve, ms));
}

/** For long work in pieces: `await pause()` between them lets everything else have its turn after each few milliseconds. */
export function makePauses(milliseconds = 10): () => Promise<void> | undefined {
    let lastPause = performance.now();
    return () => {
        if (performance.now() - lastPause < milliseconds) return undefined;
        return delay(0).then(() => void (lastPause = performance.now()));
    };
}
