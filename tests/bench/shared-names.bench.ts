/*
 * Opens a crowded project and measures the longest stretch of work that each of several editor
 * actions causes, relative to that of inserting plain elements on the same page. The actions run
 * one after another in one window, so each has to leave the editor in a state that its next round
 * and the next action can use. Only the decisive key or click goes through measureWork; getting
 * ready and tidying up stay outside.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { Application } from '../journeys/application.ts';
import { measureWork } from './longest-task.ts';
import { measurePlainElements } from './plain-elements.ts';

const WIDGETS = 1000;
const PLAIN = 5000;
/** 100 ms on a computer that takes 40 ms for the plain elements. */
const LIMIT = 2.5;
const ROUNDS = 3;

export const name = `${WIDGETS.toLocaleString('en')} widgets with the same variable and style, and a keyframe each: the longest time without an answer, against plain elements`;

export async function run() {
    const application = new Application();
    try {
        const file = join(application.userData, 'crowded.qel-project');
        writeFileSync(file, JSON.stringify(makeProject()));
        const page = await application.start(file);
        await page.locator('.flow-editor').waitFor();
        // Measured on the same computer and page, this is the divisor of all results, so that the
        // limit holds on slow and fast machines alike.
        const plain = await measurePlainElements(page, PLAIN);
        const results = [];
        for (const [label, act] of [
            ['renaming the variable', rename('Variables', 'speed')],
            ['renaming the style', rename('Styles', 'common')],
            ['showing the timeline', showTimeline],
            ['opening one of as many user actions', openAction],
            ['"Put in Container"', putInContainer]
        ] as const) {
            const holds = [];
            for (let round = 0; round < ROUNDS; round++) holds.push(await act(page, round));
            // The least of the rounds counts, since other work on the computer can only lengthen a
            // round. With 60 ms here and 40 ms for the plain elements, the value is 1.5.
            const least = Math.min(...holds);
            results.push({ label: `${label} (${Math.round(least)} ms)`, value: least / plain, limit: LIMIT, unit: 'x' });
        }
        return results;
    } finally {
        await application.dispose();
    }
}

/**
 * Gives back the action for one tab and item. Only round 0 selects the item; later rounds press F2
 * on what is still selected. The round in the name makes each one a real change: speed_0, speed_1,
 * speed_2.
 */
const rename = (tab: string, name: string) => async (page: Page, round: number) => {
    if (round === 0) {
        await page.getByRole('tab', { name: tab, exact: true }).first().click();
        await page.getByRole('treeitem', { name }).first().click();
    }
    await page.keyboard.press('F2');
    await page.keyboard.type(`${name}_${round}`);
    return (await measureWork(page, () => page.keyboard.press('Enter'))).longest;
};

async function showTimeline(page: Page): Promise<number> {
    const { longest } = await measureWork(page, () => page.getByRole('button', { name: 'Show timeline' }).click());
    // Accepts either label, so that the timeline is closed again whether or not the button changes
    // its name when pressed.
    await page.getByRole('button', { name: 'Hide timeline' }).or(page.getByRole('button', { name: 'Show timeline' })).first().click();
    return longest;
}

async function openAction(page: Page, round: number): Promise<number> {
    // The palette has a tab of this name, too.
    if (round === 0) await page.getByRole('tablist').filter({ hasText: 'Pages' }).getByText('Actions', { exact: true }).click();
    // Every round opens another action, so none profits from an editor that is already open.
    const action = page.getByRole('treeitem', { name: `Action ${round}`, exact: true });
    const { longest } = await measureWork(page, () => action.dblclick());
    // Back to the page, whose widgets putInContainer selects next.
    await page.getByRole('tab', { name: 'Main', exact: true }).click();
    return longest;
}

async function putInContainer(page: Page): Promise<number> {
    // Other editors may have been opened by openAction, so only the visible one is taken.
    const canvas = page.locator('.flow-editor').filter({ visible: true });
    await canvas.press('Control+a');
    await canvas.press('Shift+F10');
    const { longest } = await measureWork(page, () => page.getByRole('menuitem', { name: 'Put in Container' }).click());
    // Undoing gives the next round the same loose widgets to put in a container.
    await canvas.press('Control+z');
    return longest;
}

function makeProject(): object {
    // The remainders keep all widgets inside the page of 800 by 480: left is at most 699 and top
    // at most 439, before the size of 100 by 32. Widget 60 stands at 780 % 700 = 80 and 420.
    // Keyframes spread over 50 starts, so widget 123 has its own from 23 to 24.
    const components = Array.from({ length: WIDGETS }, (_, index) => ({
        objID: `c${index}`,
        type: 'TextDashboardWidget',
        ...{ left: (index * 13) % 700, top: (index * 7) % 440, width: 100, height: 32 },
        data: `speed + ${index}`,
        style: { useStyle: 'common' },
        timeline: [{ objID: `k${index}`, start: index % 50, end: (index % 50) + 1, left: { enabled: true, value: index }, top: { enabled: true, value: 5 } }]
    }));
    // The ids "speed" and "common" equal the names at first, but renaming changes what is shown as
    // the name.
    return {
        settings: { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} },
        variables: { globalVariables: [{ objID: 'speed', name: 'speed', type: 'integer', defaultValue: '1' }], structures: [], enums: [] },
        styles: [{ objID: 'common', name: 'common' }],
        actions: Array.from({ length: WIDGETS }, (_, index) => ({ objID: `a${index}`, name: `Action ${index}`, components: [], connectionLines: [] })),
        userPages: [{ objID: 'page', name: 'Main', left: 0, top: 0, width: 800, height: 480, connectionLines: [], components }]
    };
}
