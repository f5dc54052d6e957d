import * as v from 'valibot';

/** Numbers that a thread changes while it works, for whoever waits for it: how much is done, from 0 to 1, and what else there is to tell. */
export type SharedProgress = SharedArrayBuffer;

export const sharedProgressSchema = v.instance(SharedArrayBuffer);

const NUMBERS = 2;

/** How often it is told how far the work is, in milliseconds. */
const INTERVAL = 100;

/** In the thread. */
export function showIn(progress: SharedProgress): (...numbers: [done: number, other?: number]) => void {
    const shown = new Float64Array(progress);
    return (...numbers) => shown.set(numbers as number[]);
}

/** Tells again and again how far the work is, until it ends. */
export async function followProgress<Result>(tell: (done: number, other: number) => void, work: (progress: SharedProgress) => Promise<Result>): Promise<Result> {
    const progress = new SharedArrayBuffer(NUMBERS * Float64Array.BYTES_PER_ELEMENT);
    const shown = new Float64Array(progress);
    const timer = setInterval(() => tell(shown[0]!, shown[1]!), INTERVAL);
    try {
        return await work(progress);
    } finally {
        clearInterval(timer);
    }
}
