/*
 * Resizes and closes a dock in the browser, then reloads the page to see what was kept.
 */
import { expect, test } from 'vitest';
import { useGallery } from '../testing/gallery-page.ts';

const openSection = useGallery();

test('a dock opens at the width it had, and whether it is open outlives the page', async () => {
    const page = await openSection('side-docks');
    const dock = page.getByRole('region', { name: 'Open, with a header' });
    const width = async () => (await dock.locator('.docking').boundingBox())!.width;
    await dock.getByRole('separator', { name: 'Resize' }).first().focus();
    await page.keyboard.press('ArrowLeft');
    // The dock is at the right, so moving the splitter left widens it: 420 + 16 = 436.
    expect(await width()).toBe(436);
    await dock.getByTitle('Hide Side bar').click();
    expect(await dock.locator('.docking').count()).toBe(0);
    await page.reload();
    // This title exists only on a closed dock.
    await dock.getByTitle('Show Side bar').click();
    expect(await width()).toBe(436);
});
