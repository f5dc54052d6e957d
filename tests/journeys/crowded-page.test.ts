/*
 * Puts pages with hundreds of steps under load and checks that the canvas keeps up: the drawn
 * state after fast edits, the contents during scrolling, and the memory after closing. readCanvas
 * reduces a canvas to sorted texts, which can be compared between moments and between two views.
 * The last test needs the tabs that the first one opened, so the order matters.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { isDeepStrictEqual } from 'node:util';
import type { Locator } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { CROWDED_PAGES } from '../bench/crowded-page.ts';
import { Application, until } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

const COUNT = 400;

/** Each step with its place, and the ways of all lines. */
const readCanvas = (canvas: Locator) =>
    canvas.evaluate(canvas => {
        const steps = [...canvas.querySelectorAll<HTMLElement>('.qel-action')].map(({ textContent, style: { left, top } }) => `${textContent} ${left} ${top}`);
        const lines = [...canvas.querySelectorAll('.connection-line')].map(line => line.getAttribute('d')!);
        // Sorted, because undo and copying may put elements into the document in another order
        // without a difference in the picture.
        return { steps: steps.sort(), lines: lines.sort() };
    });

test('hundreds of steps that go, come back, move and are copied faster than they are drawn end as the file has them', async () => {
    const file = join(application.userData, 'crowded.qel-project');
    writeFileSync(file, CROWDED_PAGES['steps of a flow'](COUNT));
    const page = await application.start(file);
    const canvas = page.locator('.flow-editor').first();
    // The steps form a chain, so 400 of them have 399 lines. Lines are counted since they need the
    // steps at both ends.
    const areDrawn = async (canvas: Locator) => (await readCanvas(canvas)).lines.length === COUNT - 1;
    await until(() => areDrawn(canvas));
    const first = await readCanvas(canvas);

    await canvas.focus();
    // Nothing waits between the keys. All are selected, then copied, undone, cut, undone and
    // copied: 400, 800, 400, 0, 400 and 800 steps.
    for (const key of ['a', 'd', 'z', 'x', 'z', 'd']) await page.keyboard.press(`Control+${key}`);
    // The copies move and are deleted, which leaves 400. Three undos take back the deletion, the
    // move and the copying in turn, so the canvas must look exactly as at first.
    for (const key of ['ArrowRight', 'Delete', 'Control+z', 'Control+z', 'Control+z']) await page.keyboard.press(key);
    await until(async () => isDeepStrictEqual(await readCanvas(canvas), first));

    for (const key of ['Control+d', 'ArrowDown', 'Control+s']) await page.keyboard.press(key);
    await until(() => JSON.parse(readFileSync(file, 'utf8')).userPages[0].components.length === 2 * COUNT);
    const copy = (await application.openCopy(file, 'copy')).locator('.flow-editor');
    await until(async () => {
        const drawn = await readCanvas(copy);
        // The count comes first, as two canvases that are both only half drawn could also be
        // equal. Then the copy, drawn from the file, has to match the one that was edited.
        return drawn.steps.length === 2 * COUNT && isDeepStrictEqual(drawn, await readCanvas(canvas));
    });
});

test('what the user moves into view while a page is still being drawn is there in the same picture', async () => {
    const project = JSON.parse(CROWDED_PAGES['steps of a flow'](5 * COUNT));
    // The empty page is a place to go to, so that choosing Main again makes its 2000 steps come
    // anew.
    project.userPages.push({ ...project.userPages[0], objID: 'empty', name: 'Empty', components: [], connectionLines: [] });
    const file = join(application.userData, 'moving.qel-project');
    writeFileSync(file, JSON.stringify(project));
    const view = await application.openCopy(file, 'moved');
    const choose = (name: string) => view.getByRole('tree', { name: 'Pages' }).getByText(name, { exact: true }).click();
    await until(async () => (await readCanvas(view.locator('.flow-editor'))).lines.length === 5 * COUNT - 1);
    await choose('Empty');
    await view.getByRole('tab', { name: 'Empty' }).waitFor();
    // Not awaited, because it has to be watching before Main is chosen. It first waits for steps
    // without contents, which only that choice brings.
    const empty = view.evaluate(moveAndCountEmpty);
    await choose('Main');
    expect(await empty).toBe(0);
});

/** Runs in the page: moves the canvas with each picture until all steps have their contents, and counts those that were seen without them. */
async function moveAndCountEmpty(view: Element): Promise<number> {
    const isEmpty = ({ style }: HTMLElement) => style.display === 'none';
    const findSteps = () => [...view.querySelectorAll<HTMLElement>('.qel-action')];
    const probe = view.appendChild(document.createElement('i'));
    // Without this wait the second loop would end at once, before a single step has come, and the
    // count of 0 would prove nothing.
    while (!findSteps().some(isEmpty)) await new Promise(requestAnimationFrame);
    let count = 0;
    while (findSteps().some(isEmpty)) {
        const canvas = view.querySelector('.flow-editor')!;
        const { left, top, right, bottom } = canvas.getBoundingClientRect();
        // Turned at a point 50 pixels inside the canvas, as by a user. Each round scrolls on, so
        // that steps not yet filled come into view.
        canvas.dispatchEvent(new WheelEvent('wheel', { deltaY: 100, clientX: left + 50, clientY: top + 50, bubbles: true, cancelable: true }));
        // The program's own callbacks for this picture run now. A new observer reports once after
        // layout and before painting, so what is measured next is what will be painted.
        await new Promise(requestAnimationFrame);
        // Observers are called when all is ready for the picture.
        await new Promise(resolve => new ResizeObserver((_, observer) => (observer.disconnect(), resolve(undefined))).observe(probe));
        const surface = view.querySelector<HTMLElement>('.qel-canvas')!;
        // The size on the screen divided by that in the layout: 1000 units shown in 500 pixels
        // give 0.5, and a step at left 200 is then 100 pixels from the origin.
        const scale = surface.getBoundingClientRect().width / surface.offsetWidth;
        const origin = view.querySelector('.canvas-origin')!.getBoundingClientRect();
        // A step with display none has an empty box, so its place is worked out from its style.
        // Only the upper left corner counts.
        const isSeen = ({ style }: HTMLElement) => {
            const [x, y] = [origin.left + parseFloat(style.left) * scale, origin.top + parseFloat(style.top) * scale];
            return x > left && x < right && y > top && y < bottom;
        };
        count += findSteps().filter(step => isEmpty(step) && isSeen(step)).length;
    }
    probe.remove();
    return count;
}

test('a project that is closed leaves the memory, also the first one', async () => {
    const page = await application.window(0);
    const session = await page.context().newCDPSession(page);
    // The handle leads to the weak reference and not to the canvas itself. A plain handle to the
    // element would keep it in memory, and the test could never succeed.
    const closed = await page.locator('.flow-editor').first().evaluateHandle(canvas => new WeakRef(canvas));
    await page.getByRole('tab', { name: 'crowded' }).getByTitle('Close').click();
    // React keeps what it has drawn last but one.
    for (const name of ['Home', 'copy']) await page.getByRole('tab', { name }).first().click();
    await until(async () => {
        // Asked for in each round, since a reference still held for a moment may be gone by the
        // next. Without it the browser could put off collecting for as long as it likes.
        await session.send('HeapProfiler.collectGarbage');
        return closed.evaluate(canvas => canvas.deref() === undefined);
    });
});
