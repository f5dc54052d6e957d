/*
 * Checks that changes are copied once the delay has passed and the browser is idle, and that
 * giving them up between those two moments prevents the copy. A set of paths stands in for the
 * disk.
 */
import { afterEach, expect, it, vi } from 'vitest';

const copies = new Set<string>();
const service = { prepare: async (name: string) => name, drop: async (name: string) => void copies.delete(name) };
vi.mock('../../../platform/browser/messages/main-process.ts', () => ({ mainProcess: { client: () => service } }));
vi.mock('../../../platform/browser/files/file-path.ts', () => ({ saveFile: async (_: Blob, path: string) => void copies.add(path) }));
vi.mock('../toast/toast.tsx', () => ({}));
/**
 * Imported only here because the module calls `mainProcess.client` while loading, which needs
 * `service` to be initialized.
 */
const { UnsavedCopy } = await import('./unsaved-copy.ts');

afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
});

it.each([
    ['kept', false, ['bench']],
    ['not written any more when the user gives them up right before', true, []]
])('changes are %s', async (_, isGivenUp, expected) => {
    vi.useFakeTimers();
    let beIdle = () => {};
    vi.stubGlobal('requestIdleCallback', (run: () => void) => (beIdle = run));
    const copy = new UnsavedCopy({ name: 'bench', title: 'Bench', unsaved: 1, getContent: async () => ['text'] });
    await vi.advanceTimersByTimeAsync(2000);
    if (isGivenUp) copy.giveUp();
    beIdle();
    await copy.settle();
    expect([...copies]).toEqual(expected);
    // Drops the copy, so the next case starts with an empty set.
    copy.end();
    await copy.settle();
});
