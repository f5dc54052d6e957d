/*
 * Adds fonts to projects through the dialogs, edits their characters and checks the result in the
 * saved file or in the list of characters. The three tests share one application: the first starts
 * it and the others open further projects in it, so they rely on running in order. Their projects
 * differ in kind: a firmware project, a very large one and one for LVGL. The helpers add a font
 * and save, and both wait for the page to confirm before they return.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { Application } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

const FONT = join(import.meta.dirname, '../../node_modules/dejavu-fonts-ttf/ttf/DejaVuSans.ttf');

async function addFont(page: Page, name: string) {
    // The tab may sit in the border or among the others, and other open projects can have one as
    // well, so the first visible one is taken.
    await page.locator('.flexlayout__border_button, .flexlayout__tab_button', { hasText: 'Fonts' }).filter({ visible: true }).first().click();
    await page.getByRole('button', { name: 'Add Font...' }).click();
    const dialog = page.getByRole('dialog', { name: 'New Font' });
    await dialog.getByLabel('Name').fill(name);
    await dialog.getByTitle('Browse').click();
    // Browsing opens a second dialog over the first, hence the index 1.
    await page.getByRole('dialog').nth(1).getByRole('textbox', { name: 'Name', exact: true }).fill(FONT);
    await page.keyboard.press('Enter');
    // The chosen path has to be back in the form before Create is pressed. It may be shown as text
    // or as the value of an input.
    await dialog.getByText('DejaVuSans.ttf').or(dialog.locator('input[value*=DejaVuSans]')).waitFor();
    await dialog.getByRole('button', { name: 'Create' }).click();
    await page.getByText(`Added ${name} font.`).waitFor();
}

/**
 * The star marks unsaved changes. Waiting for it first matters: without it the keys could be
 * pressed before the change is known, and the wait for the plain name would succeed at once with
 * an old file on the disk.
 */
async function save(page: Page, project: string) {
    await page.getByRole('tab', { name: `* ${project}` }).waitFor();
    await page.keyboard.press('Control+S');
    await page.getByRole('tab', { name: project, exact: true }).waitFor();
}

test('a font is made from a file, drawn on by hand and saved', async () => {
    const file = join(application.userData, 'device.qel-project');
    writeFileSync(file, JSON.stringify({ settings: { general: { projectType: 'firmware', projectVersion: 'v3' }, build: {} }, fonts: [], userPages: [] }));
    const read = () => JSON.parse(readFileSync(file, 'utf8'));
    const page = await application.start(file);
    await addFont(page, 'Small');

    await page.getByRole('listbox', { name: 'Characters', exact: true }).getByText('000037/0x0025 (%)').click();
    const pixels = page.locator('.glyph-pixels canvas');
    // One click changes one pixel of the character, and the same point is where the stroke further
    // down begins.
    await pixels.click({ position: { x: 125, y: 190 } });
    await save(page, 'device');
    const [{ glyphs, height }] = read().fonts;
    const findPercent = (glyphs: { encoding: number }[]): any => glyphs.find(({ encoding }) => encoding === 37);
    const percent = findPercent(glyphs);
    // The pixels are a string with two characters for each pixel, hence twice width times height.
    expect([glyphs.length, height > 14, percent.glyphBitmap.pixelArray.length]).toEqual([96, true, 2 * percent.width * percent.height]);

    // One press is one step back.
    await page.keyboard.press('Control+Z');
    await save(page, 'device');
    // The state after undo, with which the stroke is compared.
    const before: string = findPercent(read().fonts[0].glyphs).glyphBitmap.pixelArray;
    expect(before).not.toBe(percent.glyphBitmap.pixelArray);

    // A stroke so fast that the page hears of its ends alone has no holes.
    const { x, y } = (await pixels.boundingBox())!;
    await page.mouse.move(x + 125, y + 190);
    await page.mouse.down();
    // The mouse jumps in a single move, so the page gets no positions in between. The distance is
    // 64 screen pixels, four pixels of the glyph at 16 each, so five are touched with the first.
    await page.mouse.move(x + 125 + 4 * 16, y + 190);
    await page.mouse.up();
    await save(page, 'device');
    const after: string = findPercent(read().fonts[0].glyphs).glyphBitmap.pixelArray;
    // Pixel number i takes characters 2i and 2i + 1, so comparing those pairs gives the numbers of
    // the pixels that differ.
    const changed = Array.from({ length: after.length / 2 }, (_, index) => index).filter(index => after.slice(2 * index, 2 * index + 2) !== before.slice(2 * index, 2 * index + 2));
    // Counted from the first changed one, five neighbours in a row give 0 to 4. If only the ends
    // had been drawn, this would be [0, 4].
    expect(changed.map(index => index - changed[0]!)).toEqual([0, 1, 2, 3, 4]);

    // Another character of the file takes the place of this one.
    await page.getByRole('listbox', { name: 'Characters', exact: true }).getByText('000037/0x0025 (%)').dblclick();
    const selection = page.getByRole('dialog', { name: 'Select Characters' });
    await selection.getByRole('option', { name: '000037/0x0025 (%)', selected: true }).waitFor();
    // 0x0394 is 916 in decimal, the number with which the option below is listed. The search has
    // to select it by itself, since nothing clicks on it.
    await selection.getByRole('searchbox').or(selection.locator('.glyph-select input')).first().fill('0x0394');
    await selection.getByRole('option', { name: '000916/0x0394 (Δ)', selected: true }).waitFor();
    await selection.getByRole('button', { name: 'OK' }).click();
    await page.getByText('Font character: 000916/0x0394 (Δ)').waitFor();
});

test('a project that is longer than a message between page and main process can be gets a font too', async () => {
    const file = join(application.userData, 'large.qel-project');
    // 33 << 20 is 34,603,008 characters, so this one picture makes the project larger than 33 MiB.
    const photo = { name: 'Photo', image: `data:image/png;base64,${'A'.repeat(33 << 20)}` };
    writeFileSync(file, JSON.stringify({ settings: { general: { projectType: 'firmware', projectVersion: 'v3' }, build: {} }, fonts: [], bitmaps: [photo], userPages: [] }));
    await application.startAgain(file);
    const page = await application.window(0);
    await page.getByRole('tab', { name: 'large', selected: true }).waitFor();
    await addFont(page, 'Large');
    await save(page, 'large');
    expect(JSON.parse(readFileSync(file, 'utf8')).fonts).toHaveLength(1);
});

test('a font for LVGL is converted, and again with other characters', async () => {
    const file = join(application.userData, 'watch.qel-project');
    writeFileSync(file, JSON.stringify({ settings: { general: { projectType: 'lvgl', projectVersion: 'v3', lvglVersion: '9.2.2' }, build: {} }, fonts: [], userPages: [] }));
    await application.startAgain(file);
    const page = await application.window(0);
    await page.getByRole('tab', { name: 'watch', selected: true }).waitFor();
    await addFont(page, 'Digits');
    // Lists of the projects opened before may still be in the page, so hidden ones are left out.
    const characters = page.getByRole('listbox', { name: 'Characters', exact: true }).filter({ visible: true });
    await page.getByRole('treeitem', { name: 'Digits' }).click();
    // The list leads to the recipe alone.
    await page.getByRole('button', { name: 'View Glyphs' }).waitFor();
    // Counting doesn't wait, so this means something only because the button above is already
    // shown.
    expect(await characters.count()).toBe(0);
    await page.getByRole('button', { name: 'View Glyphs' }).click();
    await characters.getByText('(%)').waitFor();
    await page.getByTitle('Add or Remove Characters').click();
    const dialog = page.getByRole('dialog', { name: 'Add or Remove Characters' });
    // 48 to 57 are the digits 0 to 9. The percent sign is 37 and lies outside, so it has to
    // disappear, while Δ comes in by the symbols.
    await dialog.getByLabel('Ranges').fill('48-57');
    await dialog.getByLabel('Symbols').fill('Δ');
    await dialog.getByRole('button', { name: 'OK' }).click();
    await characters.getByText('(Δ)').waitFor();
    await characters.getByText('(%)').waitFor({ state: 'detached' });
});
