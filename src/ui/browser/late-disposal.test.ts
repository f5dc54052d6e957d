/*
 * Disposes of far more reactions in one turn than are let go at once: of the 3000, 200 go directly
 * and 2800 wait for a timer.
 */
import { autorun, getObserverTree, observable, runInAction } from 'mobx';
import { expect, test, vi } from 'vitest';
import './late-disposal.ts';

test('thousands that go at once hear of nothing from then on, and soon nothing remembers them', async () => {
    const value = observable.box(0);
    let calls = 0;
    const stops = Array.from({ length: 3000 }, () => autorun(() => void (value.get(), calls++)));
    for (const stop of stops) stop();
    runInAction(() => value.set(1));
    // Still the 3000 first runs.
    expect(calls).toBe(stops.length);
    await vi.waitFor(() => expect(getObserverTree(value).observers).toBeUndefined());
});
