import type { Page } from 'playwright-core';
import { afterAll, beforeAll, onTestFinished } from 'vitest';
import { type Gallery, startGallery } from './gallery.ts';

/** For tests of views: one gallery for a test file, whose sections open in a real browser. */
export function useGallery(): (section: string) => Promise<Page> {
    let gallery: Gallery | undefined;
    beforeAll(async () => {
        gallery = await startGallery();
    }, 60_000);
    afterAll(() => gallery?.close());
    return async section => {
        const page = await gallery!.open(section);
        // What it goes on doing would slow down the tests that follow.
        onTestFinished(() => page.close());
        return page;
    };
}
