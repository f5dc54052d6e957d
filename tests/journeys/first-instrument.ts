import type { Page } from 'playwright-core';

/** Adds the first instrument of a new user, which is then the selected one on the page "Instruments". */
export async function addFirstInstrument(page: Page, ...kind: string[]): Promise<void> {
    const button = (name: string) => page.getByRole('button', { name, exact: true });
    await button('Instruments').click();
    await button('Add your first instrument').click();
    for (const name of kind) await page.getByRole('option', { name, exact: true }).click();
    await button('OK').click();
}
