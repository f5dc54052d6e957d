/*
 * Checks LVGL pages by the pixels and sizes that come out, in the editor as well as in a running
 * project. The tests share one application and build on each other: the second needs the display
 * that the first left running with dark colors, and the third opens the tab "tabs" that the next
 * three work in. The last one opens a copy of its own. Counts are therefore compared with what was
 * there before a step, not with fixed totals.
 */
import { cpSync } from 'node:fs';
import { join } from 'node:path';
import type { Locator } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { Application, until } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

/** The color of one pixel of a canvas, as "238,241,245". */
const colorAt = (canvas: Locator, x: number, y: number) =>
    canvas.evaluate((element, [x, y]) => (element as HTMLCanvasElement).getContext('2d')!.getImageData(x!, y!, 1, 1).data.slice(0, 3).join(), [x, y]);

/**
 * Written just as `colorAt` joins the first three bytes, without spaces, so that strings can be
 * compared.
 */
const LIGHT = '238,241,245';
const DARK = '20,24,31';
const ACCENT = '228,87,46';

test('screens for LVGL are seen and edited as LVGL draws them, and run with their flows', async () => {
    const file = join(application.userData, 'thermostat.qel-project');
    cpSync('resources/projects/examples/LVGL/Thermostat/Thermostat.qel-project', file);
    const page = await application.start(file);
    const preview = page.locator('canvas.lvgl-page-preview');
    await preview.waitFor();
    await until(async () => (await colorAt(preview, 2, 300)) === LIGHT);

    // A value of the page's style, in the grid.
    await page.getByRole('tree', { name: 'Pages' }).getByText('Home', { exact: true }).click();
    await page.getByRole('button', { name: 'Screen object' }).click();
    await page.getByRole('button', { name: /^Background/ }).click();
    const color = page.getByLabel('Color', { exact: true });
    await color.fill('#102030');
    await color.press('Enter');
    // The typed #102030 in decimal: 0x10 is 16, 0x20 is 32 and 0x30 is 48. The pixel lies at the
    // left edge of the page, where the background shows.
    await until(async () => (await colorAt(preview, 2, 300)) === '16,32,48');
    await page.keyboard.press('Control+z');
    await until(async () => (await colorAt(preview, 2, 300)) === LIGHT);
    // It is also found by its name, alone.
    await page.locator('.properties-panel').getByRole('textbox', { name: 'Search' }).fill('background color');
    // The whole list is compared, so a further style that the search let through would fail this
    // too.
    await expect.poll(() => page.locator('.properties-panel .lvgl-style-name').allInnerTexts()).toEqual(['Color']);

    await page.getByRole('group', { name: 'Mode' }).getByRole('button', { name: 'Run' }).click();
    const display = page.locator('canvas.display-canvas');
    await display.waitFor();
    await until(async () => (await colorAt(display, 2, 300)) === LIGHT);
    // The settings, and there the switch for dark colors.
    await display.click({ position: { x: 418, y: 88 } });
    // Nobody can touch them before they have come: the brightness shows when that is over.
    await until(async () => {
        // The click is repeated with each try, as one that comes too early has no effect on the
        // slider. Once it counts, the filled part reaches past 60 but not to 200, so the two
        // pixels must differ. Looking at one alone would not tell a slider that was set from one
        // filled to its end.
        await display.click({ position: { x: 100, y: 208 } });
        return (await colorAt(display, 60, 208)) === ACCENT && (await colorAt(display, 200, 208)) !== ACCENT;
    });
    await display.click({ position: { x: 400, y: 112 } });
    await until(async () => (await colorAt(display, 2, 300)) === DARK);
    expect(await page.getByRole('alert').count()).toBe(0);
});

// Goes on with the display that the test before left running, with dark colors and the settings
// open.
test('a display feels one finger, also when others rest on it', async () => {
    const page = await application.window(0);
    const display = page.locator('canvas.display-canvas');
    const { x, y } = (await display.boundingBox())!;
    const browser = await page.context().newCDPSession(page);
    // Positions are given relative to the display and moved by its corner here, since the protocol
    // counts from the corner of the view. Object keys are strings, so the ids are turned back into
    // numbers; they tell the fingers apart from one event to the next.
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', fingers: { [id: number]: [x: number, y: number] }) =>
        browser.send('Input.dispatchTouchEvent', { type, touchPoints: Object.entries(fingers).map(([id, [left, top]]) => ({ id: Number(id), x: x + left, y: y + top })) });
    // The first one draws the brightness to the middle. The other one stays on its slider.
    await touch('touchStart', { 0: [338, 208] });
    await touch('touchMove', { 0: [250, 208] });
    await touch('touchStart', { 0: [250, 208], 1: [60, 208] });
    await touch('touchEnd', { 0: [250, 208] });
    // The finger that remains moves from 60 to 80 on the same slider. If the display took it for
    // the first one now, the brightness would follow it to 80.
    await touch('touchMove', { 1: [80, 208] });
    await touch('touchEnd', {});
    await display.click({ position: { x: 400, y: 112 } });
    // The switch is pressed after the touches, so when its effect is seen they have been dealt
    // with as well, and the pixels below can be read without waiting. It also shows that a click
    // still gets through after the touches.
    await until(async () => (await colorAt(display, 2, 300)) === LIGHT);
    // Compared with the filled part at 60 instead of a fixed color. At 160 it is still filled and
    // at 300 no longer, which fits the 250 where the first finger let go, and not the 80 of the
    // second.
    expect(await colorAt(display, 160, 208)).toBe(await colorAt(display, 60, 208));
    expect(await colorAt(display, 300, 208)).not.toBe(await colorAt(display, 60, 208));
});

test('what comes from the palette stands in the panel or tab where it is put down', async () => {
    const page = await application.window(0);
    const project = await application.openCopy('resources/projects/templates/v0.23.0/LVGL-9.0.qel-project', 'tabs');
    const preview = project.locator('canvas.lvgl-page-preview');
    await preview.waitFor();
    await project.getByRole('tab', { name: 'Structure' }).click();
    const tree = project.getByRole('tree', { name: 'Structure' });
    // The template may already have widgets, so the loop counts from here: after Tabview one more
    // is expected, after Label four more.
    const before = await tree.getByRole('treeitem').count();
    for (const [index, name] of ['Tabview', 'Tab', 'Tab', 'Label'].entries()) {
        await project.getByRole('button', { name, exact: true }).click();
        const { x, y } = (await preview.boundingBox())!;
        // The four clicks go to the same point, so it is what already lies there that decides
        // where the next widget belongs. That is why the tree must show one before the next is
        // chosen.
        await page.mouse.click(x + 150, y + 75);
        await until(async () => (await tree.getByRole('treeitem').count()) === before + index + 1);
    }
    // Reading the text demands exactly one match, so a second item at the third level would fail
    // as well as a label at another one.
    expect(await tree.locator('[aria-level="3"]').innerText()).toContain('Label');
    // LVGL has made both tabs, and shows the one with the label: as wide as the view, below the bar.
    const sizes = () => project.locator('.flow-editor .lvgl-widget').evaluateAll(widgets => widgets.slice(-3, -1).map(({ clientWidth, clientHeight }) => [clientWidth, clientHeight]));
    await expect.poll(sizes).toEqual([[180, 100], [180, 68]]);

    // The settings have no properties there; the label, still selected, has.
    await project.getByRole('button', { name: 'Settings' }).click();
    await project.getByText('Nothing selected').waitFor();
    await project.getByRole('tab', { name: 'Main' }).click();
    await project.locator('.properties-panel header', { hasText: 'Label' }).waitFor();
});

// Needs the tab "tabs" from the test before, with the label of its template.
test('a copy of a widget that LVGL aligns comes into the middle of the view', async () => {
    const page = await application.window(0);
    const project = page.getByRole('main', { name: 'tabs' });
    const widgets = project.locator('.flow-editor .lvgl-widget');
    const before = await widgets.count();
    await project.getByRole('tree', { name: 'Structure' }).getByText('Label: My device').click();
    await page.keyboard.press('Control+c');
    const canvas = (await project.locator('.flow-editor').boundingBox())!;
    // Copied before this click, which may change what is selected. The pointer now rests near the
    // corner, so a copy that landed there would be far from the middle that is asked for below.
    await page.mouse.click(canvas.x + 10, canvas.y + 10);
    await page.keyboard.press('Control+v');
    await until(async () => (await widgets.count()) === before + 1);
    await until(async () => {
        const { x, y, width, height } = (await widgets.last().boundingBox())!;
        // The distance between the two centers. One pixel off in both directions gives about 1.41
        // and passes; two pixels off in one direction do not. It is asked repeatedly, as the copy
        // may be counted before it has its final place.
        return Math.hypot(x + width / 2 - canvas.x - canvas.width / 2, y + height / 2 - canvas.y - canvas.height / 2) < 2;
    });
});

test('a widget is duplicated by the same keys in Structure as on its page', async () => {
    const page = await application.window(0);
    const labels = page.getByRole('main', { name: 'tabs' }).getByRole('tree', { name: 'Structure' }).getByText('Label: My device');
    // Copies made by earlier tests may be among them, so the number is taken here and not assumed.
    const before = await labels.count();
    await labels.first().click();
    await page.keyboard.press('Control+d');
    await expect.poll(() => labels.count()).toBe(before + 1);
    // Shows that duplicating is a single step to undo, and leaves the tab as it was for the next
    // test.
    await page.keyboard.press('Control+z');
    await expect.poll(() => labels.count()).toBe(before);
});

test('an image that has no picture yet can be found on its page', async () => {
    const page = await application.window(0);
    const project = page.getByRole('main', { name: 'tabs' });
    const { x, y } = (await project.locator('canvas.lvgl-page-preview').boundingBox())!;
    await project.locator('.palette').getByRole('button', { name: 'Image', exact: true }).click();
    await page.mouse.click(x + 20, y + 20);
    const head = project.locator('.properties-panel header');
    await head.filter({ hasText: 'Image' }).waitFor();
    // A point outside the page picture. The panel has to show the page first, otherwise the header
    // of the image could still be the one from putting it down, and the last click would prove
    // nothing.
    await page.mouse.click(x - 10, y - 10);
    await head.filter({ hasText: 'Main' }).waitFor();
    // Four pixels right of and below the point where the image was put down. It can be hit there
    // only if it takes up some room without a picture.
    await page.mouse.click(x + 24, y + 24);
    await head.filter({ hasText: 'Image' }).waitFor();
});

test('buttons that are put down on a list or pasted beside its others stand in it, one below the other', async () => {
    const page = await application.window(0);
    const project = await application.openCopy('resources/projects/templates/v0.23.0/LVGL-9.0.qel-project', 'list');
    const { x, y } = (await project.locator('canvas.lvgl-page-preview').boundingBox())!;
    const widgets = project.locator('.flow-editor .lvgl-widget');
    const before = await widgets.count();
    for (const name of ['List', 'Button']) {
        await project.getByRole('button', { name, exact: true }).click();
        await page.mouse.click(x + 100, y + 60);
        // The second widget is put down at the same point as the first, so the list must be there
        // before. After the last round this also tells that the button is selected, which is what
        // the copy below takes.
        await project.locator('.properties-panel header', { hasText: name }).waitFor();
    }
    await page.keyboard.press('Control+c');
    await page.keyboard.press('Control+v');
    // A button has a label.
    await expect.poll(() => widgets.count()).toBe(before + 5);
    // Counted from `before`, the new ones are list 0, button 1, its label 2, pasted button 3 and
    // its label 4, so the buttons are at 1 and 3. The number is passed as an argument because the
    // function runs in the page and can't see the variables of the test.
    const edges = () => widgets.evaluateAll((all, before) => [all[before + 1]!, all[before + 3]!].map(button => button.getBoundingClientRect()).map(({ left, top, bottom }) => [left, top, bottom]), before);
    await expect.poll(async () => {
        const [[left, , bottom], [nextLeft, nextTop]] = (await edges()) as [number[], number[]];
        // Equal left edges alone would also hold for two buttons on top of each other. One pixel
        // of overlap is allowed for rounding.
        return left === nextLeft && nextTop! >= bottom! - 1;
    }).toBe(true);
});
