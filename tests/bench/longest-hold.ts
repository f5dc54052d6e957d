import { median } from './times.ts';

export const collect = () => (globalThis as unknown as { gc(): void }).gc();

/** The longest time for which nothing else got its turn: the median of several runs, for other programs hold a process too. */
export async function longestHold(work: () => Promise<unknown>): Promise<number> {
    const holds: number[] = [];
    for (let i = 0; i < 5; i++) holds.push(await longestHoldOnce(work));
    return median(holds);
}

async function longestHoldOnce(work: () => Promise<unknown>): Promise<number> {
    collect();
    let isDone = false;
    let longest = 0;
    void work().finally(() => (isDone = true));
    for (let last = performance.now(); !isDone; ) {
        await new Promise(resolve => setImmediate(resolve));
        longest = Math.max(longest, performance.now() - last);
        last = performance.now();
    }
    return longest;
}
