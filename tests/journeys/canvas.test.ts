/*
 * Drives the canvas of the running program with real mouse and keyboard input, and checks the
 * outcome on the screen and in the saved project. One program and one browser page serve all
 * tests; beforeAll starts them on a project with the pages Popup and Tabs. The tests run in order
 * and build on what earlier ones left open, so a moved or skipped test changes where the next one
 * begins. Some helpers turn elements into points for the mouse, and expectSaved saves, then reads
 * the file until it holds what is expected.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { isDeepStrictEqual } from 'node:util';
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Application } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

/**
 * The place is relative to the container that holds the widget. What is in rest comes last, so it
 * would also replace a default such as the style.
 */
const widget = (objID: string, type: string, [left, top, width, height]: number[], rest = {}) => ({ objID, type, left, top, width, height, style: { useStyle: 'default' }, ...rest });
/**
 * The data is an expression, so the text needs quotes of its own: for the objID one it is "one"
 * with the quotes, and the canvas shows the bare word, which onCanvas looks for.
 */
const text = (objID: string, place: number[]) => widget(objID, 'TextDashboardWidget', place, { data: `"${objID}"` });

/** As for a popup: it begins beside the origin, and has containers in containers. */
const popup = {
    ...{ objID: 'page', name: 'Popup', left: 100, top: 50, width: 500, height: 360, localVariables: [] },
    components: [
        widget('button', 'ButtonDashboardWidget', [40, 20, 120, 40], { data: '"Count"' }),
        widget('outer', 'ContainerWidget', [40, 100, 300, 200], {
            widgets: [text('one', [10, 10, 80, 30]), widget('inner', 'ContainerWidget', [120, 40, 150, 120], { widgets: [text('two', [10, 10, 80, 30])] })]
        }),
        { objID: 'log', type: 'LogActionComponent', left: 480, top: 70, value: '"x"' }
    ],
    connectionLines: []
};

/** A button in a tab, which is smaller than it was designed. */
const tabs = {
    ...{ objID: 'tabs', name: 'Tabs', left: 0, top: 0, width: 500, height: 360, localVariables: [], connectionLines: [] },
    components: [
        widget('docking', 'ContainerWidget', [50, 30, 400, 300], {
            layout: 'docking-manager',
            widgets: [widget('first', 'ContainerWidget', [0, 0, 701, 503], { widgets: [widget('inTab', 'ButtonDashboardWidget', [100, 80, 201, 61], { data: '"In a tab"' })] }), text('second', [0, 0, 64, 32])]
        }),
        text('far', [5000, 0, 80, 30])
    ]
};

/**
 * Just the fields that the tests read. Of the components above, only the containers have widgets,
 * so it may be read only where a test knows that it has a container.
 */
interface Saved {
    objID: string;
    type: string;
    left: number;
    top: number;
    widgets: Saved[];
}

let page: Page;
let file: string;

beforeAll(async () => {
    file = join(application.userData, 'popup.qel-project');
    const settings = { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} };
    writeFileSync(file, JSON.stringify({ settings, userPages: [popup, tabs], styles: [{ name: 'default' }] }));
    page = await application.start(file);
    await page.getByRole('toolbar', { name: 'Project' }).waitFor();
    // The toolbar alone isn't enough to begin with: the palette with its widgets has to be there
    // too, as a later test drags from it.
    await page.getByRole('button', { name: 'Gauge' }).waitFor();
});

/**
 * Rounded, so that two boxes which differ by a fraction of a pixel can be compared as equal. An
 * element without a box, because it is hidden, makes this throw.
 */
async function boxOf(element: Locator) {
    const { x, y, width, height } = (await element.boundingBox())!;
    return { x: Math.round(x), y: Math.round(y), width: Math.round(width), height: Math.round(height) };
}

/**
 * Not rounded: the mouse takes fractions. The point is in the coordinates of the window, so it is
 * out of date as soon as the canvas moves or zooms.
 */
async function middleOf(element: Locator): Promise<[number, number]> {
    const { x, y, width, height } = (await element.boundingBox())!;
    return [x + width / 2, y + height / 2];
}

/** What is written in the canvas stands under what selects it. */
const press = async (element: Locator) => page.mouse.click(...(await middleOf(element)));
/**
 * Without exact, a part of a text would match too, whatever its case. The search stays within the
 * canvas because the same word can also stand in a panel, as "far" does in the structure tree.
 */
const onCanvas = (text: string) => page.locator('.flow-editor').getByText(text, { exact: true });
const frame = () => page.locator('.Brivon_FlowEditorSelection_BoundingRect');
/** The canvas may still be moving. */
const expectFramed = (element: Locator) => expect.poll(async () => isDeepStrictEqual(await boxOf(frame()), await boxOf(element))).toBe(true);

/** A canvas that has just come finds its place with the next picture. */
const untilOnCanvas = (element: Locator) =>
    expect
        .poll(() =>
            element.evaluate(node => {
                const { x, y, width, height } = node.getBoundingClientRect();
                // Whatever lies on top at the middle of the element has to belong to the canvas.
                // Outside the window elementFromPoint gives null, which contains answers with
                // false, so the poll goes on.
                return node.closest('.flow-editor')!.contains(document.elementFromPoint(x + width / 2, y + height / 2));
            })
        )
        .toBe(true);

/** What the file has after the next save. */
async function expectSaved(find: (page: { components: Saved[]; connectionLines: object[] }) => unknown, expected: unknown): Promise<void> {
    // Saves once and then reads repeatedly, because the key press returns before the file is
    // written. The function find gets the first page, Popup; changes on Tabs can't be checked with
    // it.
    await page.keyboard.press('Control+S');
    await expect.poll(() => find(JSON.parse(readFileSync(file, 'utf8')).userPages[0])).toEqual(expected);
}

test('with things still selected, each press does what it aims at, also where a page begins beside the origin', async () => {
    await press(onCanvas('Count'));
    await page.keyboard.press('Control+0');
    const button = page.locator('.flow-editor button', { hasText: 'Count' });
    await expectFramed(button);

    // The output of a new event stands at once beside the handle that would cover it.
    await page.locator('.property-grid-list', { hasText: 'Event handlers' }).getByRole('button', { name: 'Add item' }).click();
    // The new event handler gives the button an output, from which the line is drawn below.
    await page.getByRole('dialog').getByRole('button', { name: 'Add', exact: true }).click();
    await page.mouse.move(...(await middleOf(page.locator('.Brivon_FlowEditorSelection_Connector'))));
    await page.mouse.down();
    await page.mouse.move(...(await middleOf(page.locator('[data-connection-input-id="@seqin"]'))), { steps: 3 });
    // The line must have found its input before the mouse button is let go; otherwise the drag
    // could end before the canvas has noticed what is under the pointer.
    await page.locator('.loose-lines').getByText('seqin').waitFor();
    await page.mouse.up();
    // Popup starts without lines, so the list has to hold exactly this one. It may have more
    // fields than those named here.
    await expectSaved(({ connectionLines }) => connectionLines, [expect.objectContaining({ source: 'button', output: 'CLICKED', target: 'log', input: '@seqin' })]);

    const [x, y] = await middleOf(onCanvas('one'));
    // A free spot of the outer container. In units of the page, "one" has its middle at 40 + 10 +
    // 40 = 90 and 100 + 10 + 15 = 125. At full size, 120 below that is 245, still above the lower
    // edge at 300, and 90 is left of the inner container, which begins at 160.
    await page.mouse.click(x, y + 120);
    await page.keyboard.press('Control+D');
    // The copy comes last in the list and stands 20 to the right of and below its original: 40 and
    // 100 become 60 and 120.
    await expectSaved(({ components }) => components.map(({ type, left, top }) => [type, left, top]).at(-1), ['ContainerWidget', 60, 120]);
    // Takes the copy away again. It would otherwise cover the original, which the next click aims
    // at.
    await page.keyboard.press('Control+Z');

    // A selected container is dragged by what stands in it. A click there selects that.
    await page.mouse.click(x, y + 120);
    const header = (hasText: string) => page.locator('.properties-panel header', { hasText });
    await header('Container').waitFor();
    await page.mouse.move(x, y);
    await page.mouse.down();
    await page.mouse.move(x + 60, y + 30, { steps: 3 });
    await page.mouse.up();
    // The outer container started at 40 and must have moved, while the text in it keeps its 10,
    // which is relative to the container. Had the text been dragged instead, the 10 would have
    // changed. The exact distance is left open, as edges nearby may attract what is dragged.
    const placesOf = ([, outer]: Saved[]) => [outer!.left > 60, outer!.widgets[0]!.left];
    await expectSaved(({ components }) => placesOf(components), [true, 10]);
    // Undo has to bring back the place and keep the container selected. Only then is "one" at x
    // and y again, and only then does the next click show that a press without a move goes through
    // to the text.
    await page.keyboard.press('Control+Z');
    await header('Container').waitFor();
    await page.mouse.click(x, y);
    await header('Text').waitFor();

    await page.keyboard.press('Shift+F10');
    await page.getByRole('menuitem', { name: 'Duplicate' }).waitFor();
    await page.keyboard.press('Escape');

    // Into the inner container, where it was pressed.
    await page.keyboard.press('Escape');
    const [innerX, innerY] = await middleOf(onCanvas('two'));
    // A free spot of the inner container: the middle of "two" is at 165 in units of the page, 50
    // more is 215, and the container reaches from 140 to 260.
    await page.mouse.click(innerX, innerY + 50, { button: 'right' });
    await page.getByText('Add Widget...').click();
    await page.getByRole('dialog').getByRole('button', { name: 'Switch' }).click();
    // The new widget has its upper left corner where the menu was asked for. Its size is its own
    // matter, so only x and y are compared.
    await expect.poll(() => boxOf(frame())).toMatchObject({ x: Math.round(innerX), y: Math.round(innerY + 50) });
    // components[1] is the outer container and its widgets[1] the inner one. The switch has to be
    // in there, behind the text, and not on the page or in the outer container.
    await expectSaved(({ components }) => components[1]!.widgets[1]!.widgets.map(({ type }) => type), ['TextDashboardWidget', 'SwitchDashboardWidget']);
});

test('what is taken from the palette arrives, however fast the hand is; Escape and the menu put it back', async () => {
    const [x, y] = await middleOf(page.locator('.flow-editor'));
    const chip = page.getByRole('button', { name: 'QRCode', exact: true });
    await chip.scrollIntoViewIfNeeded();
    for (let times = 0; times < 8; times++) {
        await page.mouse.move(...(await middleOf(chip)));
        // The targets are 20 pixels apart, from x - 200 in the first round to x - 60 in the
        // eighth. The final count is 8 only if no drop got lost.
        await page.mouse.down();
        // Let go while it still moves.
        await page.mouse.move(x - 200 + 20 * times, y - 100, { steps: 4 });
        await page.mouse.up();
    }
    await expectSaved(({ components }) => components.filter(({ type }) => type.startsWith('QRCode')).length, 8);

    const hint = page.getByText('Click on the page to place it.');
    const leave = async () => {
        await page.getByRole('tab', { name: 'Home' }).click();
        // Hidden is enough here, since the project's view may stay in the document behind Home.
        // After the return the hint must be gone altogether, which the loop below checks with
        // detached.
        await hint.waitFor({ state: 'hidden' });
        await page.getByRole('tab', { name: 'popup' }).click();
    };
    const openMenu = async () => {
        await page.mouse.click(x + 250, y + 200, { button: 'right' });
        // Waits for the open menu first. The count below doesn't wait, and would be 0 for a menu
        // that has yet to come.
        await page.getByRole('menuitem', { name: /^Add / }).waitFor();
        // Nothing stands there.
        expect(await page.getByRole('menuitem', { name: 'Duplicate' }).count()).toBe(0);
        await page.keyboard.press('Escape');
    };
    for (const putBack of [() => page.keyboard.press('Escape'), leave, openMenu]) {
        await chip.click();
        await hint.waitFor();
        await putBack();
        await hint.waitFor({ state: 'detached' });
    }
});

test('a comment is put down with a click, and its keys are its own', async () => {
    await page.getByRole('tab', { name: 'Actions', exact: true }).click();
    await page.getByRole('button', { name: 'Comment', exact: true }).click();
    const [x, y] = await middleOf(page.locator('.flow-editor'));
    await page.mouse.click(x + 250, y + 200);
    await page.locator('.comment-hint').click();
    const comment = page.getByRole('textbox', { name: 'Comment' });
    await comment.pressSequentially('Mind the ');
    await comment.press('Control+b');
    await comment.pressSequentially('gap');
    await expect.poll(() => comment.locator('strong').allTextContents()).toEqual(['gap']);
    // Control+B must only make the text bold. By now the bold text is there, so the key has been
    // handled, and no build may have reported its success.
    expect(await page.getByText('Build successful').count()).toBe(0);
    // The browser has brought the text into view; the frame has come along.
    const node = page.locator('.Brivon_ComponentEnclosure', { has: comment }).last();
    await expectFramed(node);
});

test('what stands in a tab is selected and moved where it is seen', async () => {
    await page.getByText('Tabs', { exact: true }).dblclick();
    const button = page.locator('.flow-editor button', { hasText: 'In a tab' });
    await untilOnCanvas(button);
    const [x, y] = await middleOf(button);
    /** To a pixel: the page has any zoom. */
    const expectFrameAt = (x: number, y: number) =>
        expect.poll(async () => Math.hypot(...[await middleOf(frame()), await middleOf(button)].flatMap(([left, top]) => [left - x, top - y]))).toBeLessThan(2);
    await page.mouse.click(x, y);
    await expectFrameAt(x, y);
    await page.mouse.move(x, y);
    await page.mouse.down();
    // Who moves slowly, as a busy computer does, comes to rest at what stands around.
    await page.keyboard.down('Shift');
    // Shift is down before the first move and up only after the mouse button, so no part of the
    // drag comes to rest at a neighbour and the full 40 and 30 can be expected.
    await page.mouse.move(x + 40, y + 30, { steps: 3 });
    await page.mouse.up();
    await page.keyboard.up('Shift');
    await expectFrameAt(x + 40, y + 30);

    // Other rules for its edges, and back.
    const readSize = async () => {
        await page.keyboard.press('Control+S');
        // The way leads from the docking container to its first tab and to the button in it. The
        // file may still be that of an earlier save when it is read, so a changed size has to be
        // polled for.
        const { width, height } = JSON.parse(readFileSync(file, 'utf8')).userPages[1].components[0].widgets[0].widgets[0];
        return [width, height];
    };
    const pin = () => page.getByRole('checkbox', { name: 'Pin to all edges' }).click();
    const before = await readSize();
    // The tab is shown smaller than its designed 701 by 503, so other rules for the edges mean
    // another stored size for the same picture. The second click must give back exactly the
    // numbers from before, without a loss by rounding.
    await pin();
    await expect.poll(readSize).not.toEqual(before);
    await pin();
    await expect.poll(readSize).toEqual(before);
});

test('lines have their ends in every tab', async () => {
    for (const name of ['Popup', 'Tabs']) await page.getByRole('tree', { name: 'Pages' }).getByText(name, { exact: true }).dblclick();
    for (const name of ['Popup', 'Tabs']) {
        // The name has to be exact: the tab that leads back to the project is called popup, and
        // would otherwise match Popup too.
        await page.getByRole('tab', { name, exact: true }).click();
        // Each canvas may bring an element with this id, and getElementById takes the first in the
        // document. That one has to be visible whichever tab is in front.
        await expect.poll(() => page.evaluate(() => document.getElementById('lineEnd')!.closest('svg')!.checkVisibility())).toBe(true);
    }
});

test('a widget that is hidden and shown again is there in the next picture, also when it has come late to its page', async () => {
    const tab = page.getByRole('tab', { name: 'Tabs', exact: true });
    await tab.hover();
    await tab.getByTitle('Close').click();
    await page.getByRole('tree', { name: 'Pages' }).getByText('Tabs', { exact: true }).click();
    await onCanvas('far').waitFor();
    await page.getByRole('tab', { name: 'Structure' }).click();
    const item = page.getByRole('tree', { name: 'Structure' }).locator('.structure-item', { hasText: 'far' });
    await item.hover();
    await item.getByTitle('Hide').click();
    await onCanvas('far').waitFor({ state: 'detached' });
    // Not awaited yet: the observer has to be in place before Show is clicked, and the promise is
    // fulfilled only afterwards. The 5000px are the left of "far", by which the new element is
    // recognized.
    const isSeen = page.evaluate(seeNext, '5000px');
    await item.getByTitle('Show').click();
    expect(await isSeen).toBe(true);
});

test('on a Mac, ⌘ adds to the selection, Ctrl and a click ask for the menu, and the only key that deletes does so', async () => {
    // Shadows the browser's own value for as long as the page lives, and nothing sets it back.
    // Tests that expect the Control key have to come before this one.
    await page.evaluate(() => Object.defineProperty(navigator, 'platform', { value: 'MacIntel' }));
    await page.getByRole('tree', { name: 'Pages' }).getByText('Popup', { exact: true }).dblclick();
    await page.getByRole('tab', { name: 'Popup', exact: true }).click();
    // Locators look for their element anew at each use, so the same two serve before the deletion,
    // for the wait until both are gone, and after undo.
    const [widget, action] = ['two', 'Log'].map(onCanvas) as [Locator, Locator];
    await untilOnCanvas(widget);
    await press(widget);
    await page.locator('.properties-panel header', { hasText: 'Text' }).waitFor();
    await page.keyboard.down('Meta');
    await press(action);
    await page.keyboard.up('Meta');
    await page.keyboard.down('Control');
    await press(widget);
    await page.keyboard.up('Control');
    await page.getByRole('menuitem', { name: 'Copy ⌘C' }).waitFor();
    await page.keyboard.press('Escape');
    await page.keyboard.press('Backspace');
    // Both have to go: the click with Control held asked for the menu and must have left the
    // selection of two as it was.
    for (const gone of [widget, action]) await gone.waitFor({ state: 'detached' });
    await page.keyboard.press('Meta+Z');
    await widget.waitFor();
});

/** Runs in the page: whether the next element that comes so far from the left is there in the same picture. */
const seeNext = (left: string) =>
    new Promise(resolve => {
        const observer = new MutationObserver(changes => {
            // Only the roots of inserted trees are in addedNodes, so the element has to be
            // inserted itself and not inside a new parent. The function is sent to the page as
            // text and can use nothing from here but its argument.
            const found = changes.flatMap(({ addedNodes }) => [...addedNodes]).find(node => node instanceof HTMLElement && node.style.left === left);
            if (found) requestAnimationFrame(() => resolve((found as HTMLElement).checkVisibility()));
        });
        observer.observe(document.body, { childList: true, subtree: true });
    });
