/*
 * Clears fields of the gallery by keyboard and checks that typing goes on in them.
 */
import { expect, test } from 'vitest';
import { useGallery } from '../testing/gallery-page.ts';

const openSection = useGallery();

test('whoever clears a field goes on in it', async () => {
    const page = await openSection('properties');
    for (const name of ['Clear', 'Clear Search']) {
        const button = page.getByTitle(name, { exact: true });
        await button.focus();
        await page.keyboard.press('Enter');
        // The button disappears once pressed, and the focus it held must not go with it.
        expect(await button.count()).toBe(0);
        await page.keyboard.press('a');
        expect((await page.locator('input:focus').inputValue()).toLowerCase()).toBe('a');
    }
});
