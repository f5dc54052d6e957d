import type { Page } from 'playwright-core';
import { afterAll, beforeAll } from 'vitest';
import { type Gallery, startGallery } from './gallery.ts';

/** For tests of views: one gallery for a test file, whose sections open in a real browser. */
export function useGallery(): (section: string) => Promise<Page> {
    let gallery: Gallery | undefined;
    beforeAll(async () => {
        gallery = await startGallery();
    }, 60_000);
    afterAll(() => gallery?.close());
    return section => gallery!.open(section);
}
