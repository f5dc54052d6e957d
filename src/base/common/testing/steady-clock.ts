import { afterAll, beforeAll, vi } from 'vitest';

/** As long as nothing of this process runs, time stands still for a test file: on a busy computer nobody's patience ends before an answer is read. */
export function useSteadyClock(): void {
    let ticking: ReturnType<typeof setInterval>;
    beforeAll(() => {
        vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
        ticking = setInterval(() => vi.advanceTimersByTime(10), 10);
    });
    afterAll(() => {
        clearInterval(ticking);
        vi.useRealTimers();
    });
}
