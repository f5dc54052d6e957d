/*
 * Checks that `Preparations` dismisses what a page has prepared exactly once and forgets its word,
 * whether the page closes before `add` or after it.
 */
import { expect, test, vi } from 'vitest';
import { Pages } from '../messages/pages.ts';
import { Preparations } from './preparations.ts';

function connect() {
    let close = () => {};
    // The listener that comes through `onClose` is kept, so that a test can end the connection by
    // hand. The returned arrow reads `close` when it is called, not now.
    const page = new Pages().connect('window', 0, { waiting: () => 0, onEmpty: () => {}, send: () => {}, close: () => {}, onFrame: () => {}, onClose: listener => (close = listener) });
    return { page, close: () => close() };
}

test.each([
    ['after it has prepared something', false],
    ['while it prepares something', true]
])('a page that goes %s leaves nothing behind', (_, isEarly) => {
    const { page, close } = connect();
    const dismiss = vi.fn(async () => {});
    const preparations = new Preparations();
    if (isEarly) close();
    const { preparation } = preparations.add(page, { extension: {} as never, accept: async () => ({}) as never, dismiss });
    if (!isEarly) close();
    expect(dismiss).toHaveBeenCalledOnce();
    expect(preparations.take(preparation)).toBeUndefined();
});
