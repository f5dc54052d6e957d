export const collect = () => (globalThis as unknown as { gc(): void }).gc();

/**
 * The longest time for which nothing else got its turn. Other programs hold a process too: while they do, it gets no time of the
 * processor, and they don't come at the same step each time. So the best of several runs counts.
 */
export async function longestHold(work: () => Promise<unknown>): Promise<number> {
    const holds: number[] = [];
    for (let i = 0; i < 5; i++) holds.push(await longestHoldOnce(work));
    return Math.min(...holds);
}

async function longestHoldOnce(work: () => Promise<unknown>): Promise<number> {
    collect();
    let isDone = false;
    let longest = 0;
    void work().finally(() => (isDone = true));
    while (!isDone) {
        const start = performance.now();
        const used = process.cpuUsage();
        await new Promise(resolve => setImmediate(resolve));
        const { user, system } = process.cpuUsage(used);
        longest = Math.max(longest, Math.min(performance.now() - start, (user + system) / 1000));
    }
    return longest;
}
