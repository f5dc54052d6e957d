/*
 * Checks on faked time how long toasts stay, which of them replace or suppress others, and how
 * equal ones are grouped for display. Each test starts with a new Toasts; wait moves the clock and
 * returns what the open toasts render, oldest first. The store takes the remaining time from
 * performance.now and closes by setTimeout, so the faked clock has to move both together.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ERROR, groupToasts, INFO, latestGroups, Toasts } from './toasts.ts';

let toasts: Toasts;
beforeEach(() => {
    vi.useFakeTimers();
    toasts = new Toasts();
});
afterEach(() => vi.useRealTimers());

const wait = (time: number) => {
    vi.advanceTimersByTime(time);
    return toasts.list.map(toast => toast.render);
};

test('toasts close by themselves, errors later, and those that are told to stay do not', () => {
    // An undefined autoClose is dropped before it can overwrite the default, so the 10 seconds of
    // an error hold: 2999 + 1 + 7000.
    toasts.add(ERROR, 'an error', { autoClose: undefined });
    toasts.add(ERROR, 'stays', { autoClose: false });
    toasts.add(INFO, 'a note');
    expect(wait(2999)).toEqual(['an error', 'stays', 'a note']);
    expect(wait(1)).toEqual(['an error', 'stays']);
    expect(wait(7000)).toEqual(['stays']);
});

test('a toast stays while the pointer is over it, also when its work ends meanwhile', () => {
    const id = toasts.add(INFO, 'working', { autoClose: false });
    toasts.hold(id);
    // While held, the new time is stored but not started. Later 300 of the 500 ms run, and the
    // second hold keeps 200, which end after 199 + 1.
    toasts.update(id, { render: 'done', autoClose: 500 });
    expect(wait(5000)).toEqual(['done']);
    toasts.resume(id);
    wait(300);
    toasts.hold(id);
    expect(wait(5000)).toEqual(['done']);
    toasts.resume(id);
    expect(wait(199)).toEqual(['done']);
    expect(wait(1)).toEqual([]);
});

test('an update with the time 1 closes at once', () => {
    const id = toasts.add(INFO, 'working', { autoClose: false });
    toasts.hold(id);
    toasts.update(id, { autoClose: 1 });
    expect(wait(0)).toEqual([]);
});

test('what isn\'t true any more goes, and a part is not told beside the whole', () => {
    const fail = (matter: string) => toasts.add(ERROR, `${matter} failed`, { autoClose: false, matter });
    fail('a-view');
    fail('other');
    fail('a');
    // Not added, since the whole is already told; the call after it replaces the older toast of
    // the whole.
    fail('a-view');
    fail('a');
    expect(wait(0)).toEqual(['other failed', 'a failed']);
    toasts.settle('a');
    fail('a-view');
    expect(wait(0)).toEqual(['other failed', 'a-view failed']);
});

test('equal notes are counted, and their owners can still change each of them', () => {
    const shown = () => groupToasts(toasts.list).map(({ toast, ids }) => `${toast.render} ${ids.length}`);
    const first = toasts.add(ERROR, 'No answer', { autoClose: false });
    toasts.add(ERROR, 'Other', { autoClose: false });
    toasts.add(ERROR, 'No answer', { autoClose: false });
    toasts.add(INFO, 'No answer', { autoClose: false });
    toasts.add(INFO, 'Exporting', { autoClose: false, isLoading: true });
    toasts.add(INFO, 'Exporting', { autoClose: false, isLoading: true });
    // The type is part of the grouping key, and loading toasts never merge. A group keeps the
    // place of its first toast.
    expect(shown()).toEqual(['No answer 2', 'Other 1', 'No answer 1', 'Exporting 1', 'Exporting 1']);
    toasts.update(first, { render: 'Answered' });
    expect(shown().slice(0, 3)).toEqual(['Answered 1', 'Other 1', 'No answer 1']);
});

test('a loop that fails keeps neither all of its messages nor hides the work that goes on', () => {
    const work = toasts.add(INFO, 'Exporting', { autoClose: false, isLoading: true });
    for (let count = 0; count < 1000; count++) toasts.add(ERROR, `Failure ${count}`, { autoClose: false });
    expect(toasts.list.length).toBeLessThan(500);
    // Above 300 toasts the oldest one that isn't loading goes, so the work stays first.
    expect(toasts.list[0]!.id).toBe(work);
    expect(latestGroups(groupToasts(toasts.list), 2).map(({ toast }) => toast.render)).toEqual(['Failure 998', 'Failure 999']);
});
