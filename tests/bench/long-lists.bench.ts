/*
 * Opens a generated project in the application and measures the longest single task of the page
 * during five things that a user does. They build on each other: the long enumeration must be
 * selected before members are deleted or added, and the dialog opened by adding must be closed
 * before another is selected. The project runs last.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { Application } from '../journeys/application.ts';
import { measureWork } from './longest-task.ts';

const ROWS = 5000;
const MEMBERS = 1000;

export const name = 'Long lists: the longest time for which the page answers nothing';

export async function run() {
    const application = new Application();
    try {
        const file = join(application.userData, 'lists.qel-project');
        writeFileSync(file, makeProject());
        const page = await application.start(file);
        await page.locator('.flow-editor').waitFor();
        await page.getByRole('tab', { name: 'Variables' }).click();
        await page.getByRole('tab', { name: 'Enums' }).click();
        const longest = async (act: (page: Page) => Promise<unknown>) => (await measureWork(page, () => act(page))).longest;
        // An empty action goes first, so that the cost of the first trace and what remains of
        // opening the tabs fall on none of the figures.
        await longest(async () => {});
        // The entries are awaited from top to bottom, so their order is also the order of the
        // clicks.
        return [
            { label: `An enumeration of ${MEMBERS.toLocaleString('en')} members is selected`, value: await longest(page => page.getByText('Codes', { exact: true }).click()), limit: 100, unit: 'ms' },
            { label: 'The first of them is deleted', value: await longest(page => page.getByTitle('Delete Item').first().click()), limit: 200, unit: 'ms' },
            { label: 'One more is added', value: await longest(page => page.getByTitle('Add item').first().click()), limit: 100, unit: 'ms' },
            { label: 'Another enumeration is selected', value: await longest(selectShort), limit: 100, unit: 'ms' },
            { label: `A list of ${ROWS.toLocaleString('en')} rows begins to run`, value: await longest(runProject), limit: 300, unit: 'ms' }
        ];
    } finally {
        await application.dispose();
    }
}

/** The dialog for one more is still open. */
async function selectShort(page: Page): Promise<void> {
    await page.keyboard.press('Escape');
    await page.getByText('Short', { exact: true }).click();
}

async function runProject(page: Page): Promise<void> {
    await page.getByRole('group', { name: 'Mode' }).getByRole('button', { name: 'Run' }).click();
    // The last row need only be attached, not visible: 5000 rows of height 30 reach far below a
    // list of height 500.
    await page.getByText(`Row ${ROWS - 1}`, { exact: true }).waitFor({ state: 'attached' });
}

function makeProject(): string {
    const numbers = Array.from({ length: ROWS }, (_, index) => index);
    // Row 4999 shows the number 4999, since the variable holds each index as its value. That is
    // the text by which runProject knows the end.
    const text = { type: 'TextDashboardWidget', left: 0, top: 0, width: 100, height: 20, data: '"Row " + rows[$index]' };
    const itemWidget = { type: 'ContainerWidget', left: 0, top: 0, width: 200, height: 30, widgets: [text] };
    const list = { type: 'ListWidget', left: 10, top: 10, width: 300, height: 500, data: 'rows', itemWidget };
    const members = numbers.slice(0, MEMBERS).map(number => ({ name: `CODE_${number}`, automaticValue: true }));
    return JSON.stringify({
        settings: { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} },
        variables: { globalVariables: [{ name: 'rows', type: 'array:integer', defaultValue: JSON.stringify(numbers) }], structures: [], enums: [{ name: 'Codes', members }, { name: 'Short', members: members.slice(0, 2) }] },
        userPages: [{ name: 'Main', left: 0, top: 0, width: 1000, height: 600, components: [list], connectionLines: [] }]
    });
}
