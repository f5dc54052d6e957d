/*
 * Checks in which order scheduled tasks start, and that neither a failing nor a waiting task stops
 * the next. Each task notes its name as it starts, in a list that is emptied before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { delay } from './delay.ts';
import { Priority, scheduleTask } from './task-scheduler.ts';

let started: string[];
beforeEach(() => void (started = []));

/**
 * Hands on what the work returns, so that the scheduler gets its promise too.
 */
const schedule = (name: string, priority: Priority, work?: () => unknown) =>
    scheduleTask(name, priority, () => {
        started.push(name);
        return work?.();
    });
const turn = () => delay(0);
const turns = async (count: number) => {
    while (count--) await turn();
};

test('tasks start one a turn, the most urgent first, in their order', async () => {
    schedule('e', Priority.Lowest);
    // The cast lets a bare number stand for a priority; this task is expected after the lowest
    // one.
    schedule('other', 7 as Priority);
    schedule('b', Priority.High);
    schedule('c', Priority.High);
    schedule('a', Priority.Highest);
    await turn();
    expect(started).toEqual(['a']);
    await turn();
    expect(started).toEqual(['a', 'b']);
    await turns(3);
    expect(started).toEqual(['a', 'b', 'c', 'e', 'other']);
});

test('a failing task is logged and the next ones run', async () => {
    // Keeps the expected errors out of the output and collects them for the comparison below.
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    schedule('thrown', Priority.Middle, () => {
        throw new Error('first');
    });
    schedule('rejected', Priority.Middle, () => Promise.reject(new Error('second')));
    schedule('fine', Priority.Middle);
    await turns(3);
    expect(started).toEqual(['thrown', 'rejected', 'fine']);
    expect(log.mock.calls.map(([text, task, error]) => [text, task.name, error.message])).toEqual([
        ['scheduled task error', 'thrown', 'first'],
        ['scheduled task error', 'rejected', 'second']
    ]);
    log.mockRestore();
});

test('a task that waits does not hold up one scheduled meanwhile', async () => {
    let finish = () => {};
    // The promise stays open until finish is called at the end, so the next task has to start
    // while this one is still waiting.
    schedule('slow', Priority.Highest, () => new Promise<void>(resolve => (finish = resolve)));
    await turn();
    schedule('next', Priority.Low);
    await turn();
    expect(started).toEqual(['slow', 'next']);
    finish();
});
