import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ERROR, INFO, Toasts } from './toasts.ts';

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
