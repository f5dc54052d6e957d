/*
 * Drives the gallery's tables in a browser: sorting by clicks, the stored order and the choice of
 * rows by keys. The tests share one page, opened before the first of them, so what one stores is
 * still there for the next.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { useGallery } from '../testing/gallery-page.ts';

const openSection = useGallery();
let page: Page;
beforeAll(async () => {
    page = await openSection('tables');
});

const few = () => page.getByRole('region', { name: 'Sorted by the first column' });
const column = (index: number) => few().locator(`tbody td:nth-child(${index})`).allTextContents();

test('a click on a header sorts by it, another turns it round, and both outlive the page', async () => {
    await few().getByRole('button', { name: 'Uses' }).click();
    // The gallery computes uses as id * 31 % 97, which for ids 0 to 5 gives 0, 31, 62, 93, 27, 58.
    expect(await column(3)).toEqual(['0', '27', '31', '58', '62', '93']);
    await few().getByRole('button', { name: 'Uses' }).click();
    expect((await column(3))[0]).toBe('93');
    await page.reload();
    expect((await column(3))[0]).toBe('93');
    expect(await few().locator('th', { hasText: 'Uses' }).getAttribute('aria-sort')).toBe('descending');
});

test('a sort order that cannot be read gives way to the default', async () => {
    // One text that is not JSON, then three that parse but that `isSortOrder` refuses: an object,
    // a null entry and a bare string.
    for (const stored of ['{', '{"columnName":"uses"}', '[null]', '"name"']) {
        await page.evaluate(text => localStorage.setItem('gallery/few/sort-order', text), stored);
        await page.reload();
        expect((await column(1))[0], stored).toBe('Shortcut 1');
    }
});

test('keys choose rows in 100,000, and the header never covers the chosen one', async () => {
    const box = page.locator('#many-rows');
    const table = box.getByRole('grid');
    await table.focus();
    // Names sort as text: 1, 10, 100, 1000, 10000, 100000, 10001 and so on, so 10004 stands nine
    // places below 1 and 99999 comes last.
    for (const [key, row] of [['End', 'Shortcut 99999'], ['ArrowUp', 'Shortcut 99998'], ['Home', 'Shortcut 1'], ['PageDown', 'Shortcut 10004']]) {
        await page.keyboard.press(key);
        const chosen = table.locator('tr[aria-selected=true]');
        expect(await chosen.locator('td').first().textContent()).toBe(row);
        const [outer, head, inner] = await Promise.all([box.boundingBox(), table.locator('th').first().boundingBox(), chosen.boundingBox()]);
        expect(inner!.y).toBeGreaterThanOrEqual(head!.y + head!.height - 1);
        expect(inner!.y + inner!.height).toBeLessThanOrEqual(outer!.y + outer!.height + 1);
    }
});
