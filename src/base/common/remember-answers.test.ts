/*
 * Checks that callers who ask for the same key share one request, and that a failure is not
 * remembered.
 */
import { expect, test } from 'vitest';
import { rememberAnswers } from './remember-answers.ts';

test('an answer is asked for once, and again after a failure', async () => {
    const asked: string[] = [];
    let isDown = true;
    const find = rememberAnswers(async (name: string) => {
        asked.push(name);
        if (isDown) throw new Error('Not there');
        return name.toUpperCase();
    });
    // Both calls get the same failed promise, so the key is in the list once for them and once for
    // the retry.
    await expect(Promise.all([find('a'), find('a')])).rejects.toThrow('Not there');
    isDown = false;
    expect(await Promise.all([find('a'), find('a'), find('b')])).toEqual(['A', 'A', 'B']);
    expect(await find('a')).toBe('A');
    expect(asked).toEqual(['a', 'a', 'b']);
});
