/*
 * Checks that a name is kept where possible and otherwise gets six hex digits.
 */
import { expect, test } from 'vitest';
import { getAppletFileName } from './run-on-instrument.ts';

test("projects whose names an instrument can't write are different files there", () => {
    expect(getAppletFileName('/projects/Blink é.qel-project')).toBe('Blink é.app');
    // Both become four underscores, so only the digits differ.
    const [first, second] = ['/projects/Тест.qel-project', '/projects/Опыт.qel-project'].map(getAppletFileName);
    expect(first).toMatch(/^____-[0-9a-f]{6}\.app$/);
    expect(second).not.toBe(first);
});
