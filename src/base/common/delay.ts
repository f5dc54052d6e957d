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
