/*
 * Checks that fast dragging, clicking and typing in the editor has the same outcome as slow work.
 * For the first test a project is put together in Node with the application's own store and
 * palette, written as JSON and opened; its steps then build on one another, and most are compared
 * with the file after a save. The two tests at the end open copies of a template and check the
 * timeline on the screen alone. Away from Linux the tests are skipped, though the application is
 * still started.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Component } from '../../src/pages/common/components/component.ts';
import { newComponent } from '../../src/pages/common/palette/new-component.ts';
import { objectToJS } from '../../src/project/common/file/object-writer.ts';
import { getPalette, openEmptyProject } from '../../src/runtime/node/testing/palette-project.ts';
import { Application } from './application.ts';
import { middleOf, type Place, QuickHands } from './quick-hands.ts';

const application = new Application();
afterAll(() => application.dispose());

/**
 * The part of a saved component that is looked at here. What it contains is under one of three
 * names, depending on its kind.
 */
interface Saved {
    objID: string;
    type: string;
    left: number;
    top: number;
    width: number;
    height: number;
    components?: Saved[];
    widgets?: Saved[];
    children?: Saved[];
    connectionLines?: object[];
}

const rectOf = ({ left, top, width, height }: Saved) => [left, top, width, height];
/**
 * Takes the first of the three lists that is there, and an empty one for a component that holds
 * nothing.
 */
const insideOf = ({ components, widgets, children }: Saved) => components ?? widgets ?? children ?? [];
/**
 * Searches depth first, the component itself included, so it also finds what was dragged into
 * another container. Answers undefined if the id is nowhere.
 */
const find = (around: Saved, objID: string): Saved | undefined => (around.objID === objID ? around : insideOf(around).map(inside => find(inside, objID)).find(Boolean));

/** Two containers on an empty page, and two steps beside it. Answers the ids of their components. */
function writeProject(type: string, file: string): Record<'outer' | 'box' | 'delay' | 'log', string> {
    const { project, store, page } = openEmptyProject(type);
    store.updateObject(page, { width: 400, height: 300 });
    // Some types of page come with a screen inside. Containers then belong into that screen, while
    // the steps stay directly on the page.
    const [screen] = page.components as (Component & { children: Component[] })[];
    if (screen) store.updateObject(screen, { width: 400, height: 300 });
    const add = (name: string, left: number, top: number, size = {}) => {
        const base = name === 'Container' ? 'Widget' : 'ActionComponent';
        // Without the prefix one name serves all types: 'LVGLContainer' is found as 'Container'.
        const entry = getPalette(store, base).find(entry => entry.name.replace(/^LVGL/, '').startsWith(name))!;
        const component = store.addObject(base === 'Widget' && screen ? screen.children : page.components, newComponent(store, entry));
        // Set after adding, over what the palette entry brings along. The steps give no size and
        // keep their own.
        store.updateObject(component, { left, top, ...size });
        return component.objID;
    };
    // The page is 400 wide, so the steps at 420 are beside it. `outer` spans 20 to 170 both ways,
    // and `box` begins at 230, clear of it.
    const ids = {
        outer: add('Container', 20, 20, { width: 150, height: 150 }),
        box: add('Container', 230, 60, { width: 120, height: 80 }),
        delay: add('Delay', 420, 40),
        log: add('Log', 420, 160)
    };
    writeFileSync(file, JSON.stringify(objectToJS(project)));
    return ids;
}

let page: Page;
let hands: QuickHands;
const isPossible = process.platform === 'linux';

beforeAll(async () => {
    page = await application.start();
    // On other platforms `hands` stays undefined, which the tests that use it don't notice because
    // they are skipped.
    if (isPossible) hands = await QuickHands.on(page);
});
afterAll(() => hands?.rest());

test.runIf(isPossible).each(['dashboard', 'firmware', 'lvgl'])('on a %s page, quick hands end where slow ones do', async type => {
    const file = join(application.userData, `${type}.qel-project`);
    const { outer, box, delay, log } = writeProject(type, file);
    await application.startAgain(file);
    const tab = page.getByRole('main', { name: type });
    const drawnPage = tab.locator('.Brivon_Page').first();
    await drawnPage.waitFor();
    await tab.locator('.flow-editor').focus();
    await page.keyboard.press('Control+0');
    // The page is 400 wide in the project, so 400 pixels on the screen mean a scale of 1. From
    // here on project coordinates need only the origin added.
    await expect.poll(async () => (await drawnPage.boundingBox())!.width).toBe(400);
    const origin = (await drawnPage.boundingBox())!;
    const at = (left: number, top: number): Place => [Math.round(origin.x + left), Math.round(origin.y + top)];
    /** By the same hands: a key that comes another way ends what the browser drags. Who doesn't wait may save before the page has heard of all. */
    const saveAndRead = async () => {
        await hands.press('Control+s');
        return JSON.parse(readFileSync(file, 'utf8')).userPages[0];
    };
    // Saves again at each attempt. A save that came too early is thus made good by the next, and
    // not read over and over.
    const expectSaved = (read: (page: Saved) => unknown, expected: unknown) => expect.poll(async () => read(await saveAndRead())).toEqual(expected);
    const expectRect = (objID: string, ...rect: number[]) => expectSaved(page => rectOf(find(page, objID)!), rect);

    // At the corner that moves its place and its size, and then all of it.
    await hands.click(at(290, 100));
    // Nobody reaches for what he doesn't see.
    await tab.locator('.Brivon_FlowEditorSelection_BoundingRect').waitFor();
    // Each round takes the upper left corner where the last one left it, while the opposite corner
    // stays at (350, 140). The first goes from (230, 60) to (213, 69) and gives 137 by 71; after
    // the third the box is at (179, 87) with 171 by 53.
    for (const [index, duration] of [50, 100, 200].entries()) {
        const [left, top] = [230 - 17 * index, 60 + 9 * index];
        await hands.drag(at(left, top), at(left - 17, top + 9), duration);
        await expectRect(box, left - 17, top + 9, 120 + 17 * (index + 1), 80 - 9 * (index + 1));
    }
    // Held inside the box and moved by (13, 107): (179, 87) becomes (192, 194), and the size
    // stays.
    await hands.drag(at(270, 110), at(283, 217));
    await expectRect(box, 192, 194, 171, 53);

    const button = tab.locator('.palette').getByRole('button', { name: 'Button', exact: true });
    // Centers and not corners, since the size of the new button depends on the type of page. They
    // count from the corner of `outer`: a drop at (95, 95) is (75, 75) inside it.
    const getPlaces = (page: Saved) => insideOf(find(page, outer)!).map(({ left, top, width, height }) => [left + width / 2, top + height / 2].map(Math.round));
    await hands.drag(await middleOf(button), at(95, 95), 30);
    await expectSaved(getPlaces, [[75, 75]]);
    // Empties `outer` again, so that the next drop is the single one in it.
    await hands.press('Control+z');
    // With Shift it snaps to nothing, also for those who press it first.
    await hands.holding('Shift', async () => hands.drag(await middleOf(button), at(97, 93)));
    // Two pixels beside the middle of `outer`, which is at (75, 75), and not pulled onto it.
    await expectSaved(getPlaces, [[77, 73]]);

    // The first output belongs to the delay and the last input to the log, as they were added in
    // this order.
    await hands.drag(await middleOf(tab.locator('[data-connection-output-id="@seqout"]').first()), await middleOf(tab.locator('[data-connection-input-id="@seqin"]').last()));
    await expectSaved(({ connectionLines }) => connectionLines, [expect.objectContaining({ source: delay, target: log, input: '@seqin' })]);

    await hands.click(at(290, 220));
    const width = tab.locator('.properties-panel').getByLabel(/^(Width|W)$/).first();
    // The double click selects the old number, so that the digits replace it.
    await hands.click(await middleOf(width), 2);
    await hands.type('123');
    // Saved with the cursor still in the field: the typed width has to be in the file without
    // Enter or a change of focus.
    await hands.press('Control+s');
    await expectRect(box, 192, 194, 123, 53);

    await tab.getByRole('tab', { name: 'Structure' }).click();
    const rows = tab.getByRole('tree', { name: 'Structure' }).getByRole('treeitem');
    await hands.drag(await middleOf(rows.last()), await middleOf(rows.first()), 30);
    // The button from the drop with Shift, and the box that was dragged in by its row.
    await expectSaved(page => insideOf(find(page, outer)!).length, 2);

    // Who thinks better of it presses Escape, and needs a moment for that: what is let go at once was meant to be dropped.
    await hands.drag(await middleOf(button), at(300, 60), 60, async () => {
        await expect.poll(() => tab.locator('.Brivon_FlowEditorSelection_BoundingRect').count()).toBe(1);
        await new Promise(resolve => setTimeout(resolve, 300));
        await hands.press('Escape');
    });
    await tab.locator('.Brivon_FlowEditorSelection_BoundingRect').waitFor({ state: 'detached' });
    // Three on each type of page: the two steps, and beside them either the screen or `outer`,
    // which now holds the box.
    await expectSaved(page => insideOf(page).length, 3);
});

test.runIf(isPossible)('a keyframe that is dragged right after its button was pressed takes one step for each', async () => {
    const tab = await application.openCopy('resources/projects/templates/dashboard.qel-project', 'animated');
    await tab.getByRole('button', { name: 'Show timeline' }).click();
    await hands.click(await middleOf(tab.locator('.flow-editor').getByText('My dashboard')));
    const insert = tab.getByRole('button', { name: 'Insert Keyframe' });
    await insert.waitFor();
    const { x, y } = (await tab.locator('.page-timeline').boundingBox())!;
    await hands.click([x + 200, y + 10]);
    await hands.click(await middleOf(insert));
    const keyframe = tab.locator('.timeline-keyframe');
    // Measured as soon as the keyframe is there, and the starting point for both the drag and
    // `getWay`.
    const place = await middleOf(keyframe);
    await hands.drag(place, [place[0] + 60, place[1]], 300);
    const getWay = async () => (await middleOf(keyframe))[0] - place[0];
    // Half of the 60 pixels is enough, as the keyframe needn't stop exactly under the pointer.
    await expect.poll(getWay).toBeGreaterThan(30);
    await hands.press('Control+z');
    // The first undo takes back the drag alone and the second the insertion. Were both one step,
    // the keyframe would already be gone here.
    await expect.poll(getWay).toBeLessThan(3);
    await hands.press('Control+z');
    await keyframe.waitFor({ state: 'detached' });
});

test.runIf(isPossible)('a number that is typed into an empty field of a keyframe has all of its digits', async () => {
    const tab = await application.openCopy('resources/projects/templates/dashboard.qel-project', 'numbers');
    await tab.getByRole('button', { name: 'Show timeline' }).click();
    await hands.click(await middleOf(tab.locator('.flow-editor').getByText('My dashboard')));
    await tab.getByRole('button', { name: 'Insert Keyframe' }).click();
    await tab.getByRole('checkbox', { name: 'Top', exact: true }).check();
    const field = tab.getByLabel('Top to');
    await field.fill('');
    // Waits for the message, so that the first digit meets the field in its invalid state and
    // makes it valid again.
    await tab.getByText('Please fill out this field.').waitFor();
    // Types key by key. `fill` would set the whole number at once and couldn't show that a digit
    // after the first was lost.
    await field.pressSequentially('200');
    await expect.poll(() => field.inputValue()).toBe('200');
});
