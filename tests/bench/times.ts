export const median = (values: readonly number[]): number => values.toSorted((a, b) => a - b)[values.length >> 1]!;

/** In milliseconds. */
export async function timeOf(work: () => unknown): Promise<number> {
    const start = performance.now();
    await work();
    return performance.now() - start;
}

/** The same of the processor, which others on the computer change little. For work that nothing interrupts. */
export function processorTimeOf(work: () => unknown): number {
    const start = process.cpuUsage();
    work();
    const { user, system } = process.cpuUsage(start);
    return (user + system) / 1000;
}

/** The median of each measurement. They take turns, so that whatever else the computer does meets all; the first rounds warm up. */
export async function measureByTurns(measurements: (() => Promise<number>)[], { warmUp, rounds }: { warmUp: number; rounds: number }): Promise<number[]> {
    const values: number[][] = measurements.map(() => []);
    for (let round = 0; round < warmUp + rounds; round++) {
        for (const [which, measure] of measurements.entries()) {
            const value = await measure();
            if (round >= warmUp) values[which]!.push(value);
        }
    }
    return values.map(median);
}
