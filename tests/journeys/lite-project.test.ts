/*
 * Takes one project, copied from a template, through its whole life in a single window: preview,
 * run, debugger and build. The page and the display are drawn on canvases, so their content is
 * judged by the number of black pixels in fixed areas. Each stage starts from the state the one
 * before has left, and the count taken in the first run is what the second run is compared with.
 */
import { cpSync, existsSync } from 'node:fs';
import { join } from 'node:path';
import type { Locator } from 'playwright-core';
import { afterAll, test } from 'vitest';
import { Application, until } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

/** How many pixels of an area are black: before the first picture they are transparent. */
const countInk = (canvas: Locator, ...area: [x: number, y: number, width: number, height: number]) =>
    canvas.evaluate((element, area) => {
        // Four bytes stand for a pixel, so `at` steps through 0, 4, 8 and so on. A transparent
        // pixel also has 0 for red, which is why alpha must be 255 as well. An area of 120 by 24
        // has 2880 pixels.
        const { data } = (element as HTMLCanvasElement).getContext('2d')!.getImageData(...area);
        return Array.from({ length: data.length / 4 }, (_, pixel) => pixel * 4).filter(at => data[at] === 0 && data[at + 3] === 255).length;
    }, area);

test('a new project for the smallest devices is seen as there, runs, stops in the debugger, and is built', async () => {
    const file = join(application.userData, 'counter.qel-project');
    cpSync('resources/projects/templates/qel-gui-lite.qel-project', file);
    const page = await application.start(file);
    const preview = page.locator('canvas.lite-page');
    await preview.waitFor();
    // The button.
    await until(async () => (await countInk(preview, 4, 36, 120, 24)) > 2000);

    const mode = (name: string) => page.getByRole('group', { name: 'Mode' }).getByRole('button', { name });
    await mode('Run').click();
    const display = page.locator('canvas.display-canvas');
    await display.waitFor();
    const countReading = () => countInk(display, 64, 4, 60, 18);
    await until(async () => (await countReading()) > 10);
    const first = await countReading();
    await display.click({ position: { x: 20, y: 50 } });
    await until(async () => (await countReading()) !== first);

    await page.keyboard.press('Shift+F5');
    await preview.waitFor();
    await page.keyboard.press('Control+F5');
    // The number of canvases is asked first, because reading pixels would wait for a canvas that
    // isn't there. The same ink as at first means that the new run counts from the beginning
    // again.
    await until(async () => (await display.count()) === 1 && (await countReading()) === first);
    await display.click({ position: { x: 20, y: 50 } });
    await page.getByRole('listbox', { name: 'Queue' }).getByText('Main / Button@CLICKED ➝ SetVariable').waitFor();
    // The click has only put the step in the queue; this key lets it run, and then the watched
    // value is 1.
    await page.keyboard.press('F11');
    await page.getByRole('treegrid', { name: 'Watch' }).getByRole('row', { name: 'count' }).getByText('1').waitFor();

    await page.keyboard.press('Shift+F5');
    await preview.waitFor();
    await page.getByRole('button', { name: /^Build/ }).first().click();
    await until(() => ['ui.h', 'ui.c', 'qel-gui-lite.h', 'qel-gui-lite.c'].every(name => existsSync(join(application.userData, 'src/gui', name))));
});
