/*
 * Checks that MainLoop cuts a long rest down to what a timer can hold.
 */
import { expect, test, vi } from 'vitest';
import { MainLoop } from './main-loop.ts';

test('an engine with nothing to do for a month lets the page rest', async () => {
    const sleeps = vi.spyOn(globalThis, 'setTimeout');
    // These 30 days are 2,592,000,000 milliseconds, more than the 2,147,483,647 expected below.
    const run = vi.fn(() => 30 * 24 * 3_600_000);
    const loop = new MainLoop({ run }, () => Infinity);
    loop.wake();
    await vi.waitFor(() => expect(run).toHaveBeenCalled());
    const longest = Math.max(...sleeps.mock.calls.map(([, milliseconds]) => milliseconds ?? 0));
    loop.end();
    sleeps.mockRestore();
    // What is longer ends at once.
    expect(longest).toBe(2 ** 31 - 1);
});
