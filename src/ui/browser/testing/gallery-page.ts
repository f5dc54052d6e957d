import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach } from 'vitest';
import { type Gallery, startGallery } from './gallery.ts';

/** For tests of views: one gallery for a test file, whose sections open in a real browser. */
export function useGallery(): (section: string) => Promise<Page> {
    let gallery: Gallery | undefined;
    /** By the test that runs. What they go on doing would slow down the next one. */
    const opened: Page[] = [];
    beforeAll(async () => {
        gallery = await startGallery();
    }, 60_000);
    beforeEach(() => void (opened.length = 0));
    afterEach(() => Promise.all(opened.map(page => page.close())));
    afterAll(() => gallery?.close());
    return async section => {
        const page = await gallery!.open(section);
        opened.push(page);
        return page;
    };
}

/** One key right after the other, though a busy computer may take a second for each. */
export async function typeQuickly(page: Page, text: string): Promise<void> {
    await page.evaluate(() => Object.defineProperty(KeyboardEvent.prototype, 'timeStamp', { value: performance.now(), configurable: true }));
    await page.keyboard.type(text);
    await page.evaluate(() => Reflect.deleteProperty(KeyboardEvent.prototype, 'timeStamp'));
}
