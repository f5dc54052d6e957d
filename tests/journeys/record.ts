import type { Page } from 'playwright-core';

/** In the open dialog for recordings: records for a second, however long the device takes to begin. */
export async function record(page: Page): Promise<void> {
    const button = (name: string) => page.getByRole('button', { name, exact: true });
    await button('Start').click();
    await page.locator('.media-elapsed', { hasText: /^00:0[1-9]/ }).waitFor();
    // Where "Stop" was, "Start" comes, which would drop the recording.
    await button('Stop').dblclick();
}
