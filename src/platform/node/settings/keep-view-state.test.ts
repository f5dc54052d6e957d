/*
 * Checks against a real file that a view state which can't be written is told once, and that the
 * notice is settled when a later write succeeds.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, it, vi } from 'vitest';
import { Pages } from '../messages/pages.ts';
import { keepViewState, viewStatePath } from './keep-view-state.ts';

const folder = mkdtempSync(join(tmpdir(), 'view-state-'));
afterAll(() => {
    vi.useRealTimers();
    rmSync(folder, { recursive: true });
});

it('writes what could not be written as soon as that is possible, and says so until then', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const notices = { tell: vi.fn(), settle: vi.fn() };
    const viewState = keepViewState(new Pages(), folder, notices as never);
    const path = viewStatePath(folder);
    // A folder in the file's place makes the write fail.
    mkdirSync(path);
    viewState.keep('tabs', 'all');
    await viewState.saved();
    expect(notices.tell).toHaveBeenCalledOnce();
    rmdirSync(path);
    vi.advanceTimersByTime(5000);
    // The timer has just asked for a save that hasn't begun, so this call gets the same promise.
    await viewState.saved();
    expect(JSON.parse(readFileSync(path, 'utf8'))).toEqual({ tabs: 'all' });
    expect(notices.settle).toHaveBeenCalledOnce();
});
