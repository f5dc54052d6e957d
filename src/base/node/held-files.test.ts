/*
 * Checks with one running counter that `whenFree` repeats an act after EBUSY, but passes ENOSPC on
 * at once.
 */
import { expect, test } from 'vitest';
import { whenFree } from './held-files.ts';

test('a file that another program holds for a moment is waited for, and nothing else', async () => {
    let calls = 0;
    const failOnce = (code: string) => async () => {
        // Odd calls fail: 1 throws, 2 saves, 3 throws. A retry after ENOSPC would be call 4 and
        // succeed.
        if (++calls % 2) throw Object.assign(new Error(code), { code });
        return 'saved';
    };
    expect(await whenFree(failOnce('EBUSY'))).toBe('saved');
    await expect(whenFree(failOnce('ENOSPC'))).rejects.toThrow('ENOSPC');
});
