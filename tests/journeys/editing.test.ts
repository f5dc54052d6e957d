/*
 * Edits projects as a user would, with keys, clipboard and mouse, and checks fields, undo history,
 * tabs and long lists. The page and the editor of one copied project are set up once and shared,
 * so a test finds what the one before has left. The first two tests compare the toolbar's next
 * undo step and end with an empty history, which the following checks depend on. The last test
 * opens a project of its own in the same window.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Application } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

let page: Page;
/**
 * The part of the page that belongs to the copied thermostat project. Searching within it keeps
 * other open projects out.
 */
let editor: Locator;

beforeAll(async () => {
    page = await application.start();
    editor = await application.openCopy(join(import.meta.dirname, '../data/projects/thermostat-dashboard.qel-project'), 'thermostat');
    // The toolbar is where nextUndo reads, so it has to be there before any test runs.
    await editor.getByRole('toolbar', { name: 'Project' }).waitFor();
});

/** What the toolbar would undo; nothing at first. */
const nextUndo = async () => /"(.*)"/.exec((await editor.getByRole('button', { name: /^Undo/ }).getAttribute('title'))!)?.[1];

test('in a field, Ctrl+Z takes back what was typed there, and then the last step of the project', async () => {
    const press = (keys: string) => page.keyboard.press(keys);
    // Exact, because a label otherwise matches by any part of it.
    const find = (label: string) => editor.getByLabel(label, { exact: true });
    const choose = (variable: string) => editor.getByRole('treeitem', { name: variable }).click();

    await choose('mode');
    await find('Description').click();
    await page.keyboard.type('Chosen by the user');
    // A key that changes nothing is no step.
    await press('Delete');
    await press('Control+z');
    // One Ctrl+Z has removed the whole sentence. Had Delete counted as a step, the text would
    // still be there. The history of the project is empty as well.
    await expect.poll(async () => [await find('Description').inputValue(), await nextUndo()]).toEqual(['', undefined]);
    await press('Control+y');
    await expect.poll(() => find('Description').inputValue()).toBe('Chosen by the user');

    // What an input method shows until its word is complete is no step.
    const keyboard = await page.context().newCDPSession(page);
    // Each text replaces the one before it as the unfinished word, and insertText then puts the
    // final character in its place. A single Ctrl+Z has to lead back past all of them.
    for (const text of ['n', 'に', 'にh', 'にほ']) await keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });
    await keyboard.send('Input.insertText', { text: '日' });
    await press('Control+z');
    await expect.poll(() => find('Description').inputValue()).toBe('Chosen by the user');

    // A name counts when it is complete. It is a step of the project then, whatever the field has made of its text.
    await find('Name').fill(' regime ');
    await press('Enter');
    // The spaces around the name are gone, and the step bears the trimmed name.
    await expect.poll(async () => [await find('Name').inputValue(), await nextUndo()]).toEqual(['regime', 'Changed (Name): Variables / regime']);
    // The field has nothing of its own to take back after Enter, so this undoes the rename in the
    // project. The earlier description is then next in line.
    await press('Control+z');
    await expect.poll(async () => [await find('Name').inputValue(), await nextUndo()]).toEqual(['mode', 'Changed (Description): Variables / mode']);

    // Code has an undo of its own, which ends where the user came into it.
    await editor.getByRole('tree', { name: 'Pages' }).getByText('Main').click();
    const code = editor.getByRole('textbox', { name: 'Data context overrides' });
    await code.click();
    await page.keyboard.type('1');
    await press('Control+z');
    // The undo stayed within the code: the project's next step is still the description.
    await expect.poll(nextUndo).toBe('Changed (Description): Variables / mode');
    await press('Control+y');
    await expect.poll(() => code.innerText()).toBe('1');
    // Takes the 1 away again, so that the code leaves no step behind for the checks below.
    await press('Control+z');

    // Nothing was typed here.
    await choose('history');
    await find('Description').click();
    // With nothing typed in this field, the key reaches the project and takes back the description
    // of mode, although another variable is selected.
    await press('Control+z');
    await expect.poll(nextUndo).toBe(undefined);
    await choose('mode');
    await expect.poll(() => find('Description').inputValue()).toBe('');
});

test('of a text of great length only what is in view is drawn; it is edited as any other', async () => {
    const description = editor.getByRole('textbox', { name: 'Description', exact: true });
    const choose = (variable: string) => editor.getByRole('treeitem', { name: variable }).click();
    await choose('history');
    // 10,000 lines of 15 characters make 150,000, far above the 20,000 that may be drawn below.
    await page.evaluate(text => navigator.clipboard.writeText(text), 'A line of many\n'.repeat(10_000));
    await description.press('Control+v');
    await choose('mode');
    // The empty description of mode shows that the selection has really changed, so that coming
    // back builds the field anew from the stored text.
    await expect.poll(() => description.inputValue()).toBe('');
    await choose('history');
    await expect.poll(() => description.innerText()).toMatch(/^A line/);
    await description.press('Control+End');
    await page.keyboard.type('The end');
    await expect.poll(() => description.innerText()).toMatch(/many\nThe end$/);
    // The end is in view, yet less than a seventh of the text is in the page.
    expect((await description.innerText()).length).toBeLessThan(20_000);
    await page.keyboard.press('Control+z');
    await expect.poll(() => description.innerText()).not.toContain('The end');
    // The typing was one step and the paste is another. Taking back both empties the history
    // again.
    await page.keyboard.press('Control+z');
    await expect.poll(nextUndo).toBe(undefined);
});

test('Ctrl+Z also works in fields that let no key out: names in lists, and pickers, which follow', async () => {
    await editor.getByRole('treeitem', { name: 'mode' }).click();
    await page.keyboard.press('F2');
    const name = editor.getByRole('textbox', { name: 'Name' }).first();
    await page.keyboard.type('regime');
    await page.keyboard.press('Control+z');
    // The undo has to work on the text inside the list's own field and restore the old name there.
    // Escape then leaves without renaming.
    await expect.poll(() => name.inputValue()).toBe('mode');
    await page.keyboard.press('Escape');

    await editor.getByRole('tree', { name: 'Pages' }).getByText('Main').click();
    await editor.locator('.flow-editor').getByText('Warmer').click({ force: true });
    // The second picker is the one for the background color, which is read at the end.
    await editor.getByTitle('Pick a color').nth(1).click();
    const [hex, red] = [page.getByLabel('HEX'), page.getByLabel('R', { exact: true })];
    await hex.fill('#123456');
    await page.getByTitle('Switch input mode').click();
    await red.fill('200');
    await page.keyboard.press('Control+z');
    // Back to the red part of #123456: hexadecimal 12 is 18.
    await expect.poll(() => red.inputValue()).toBe('18');
    // With the focus on a button there is no text to take back, so the next Ctrl+Z undoes the
    // color itself. The picker follows to 0 and the property to empty.
    await page.getByTitle('Switch input mode').focus();
    await page.keyboard.press('Control+z');
    await expect.poll(async () => [await red.inputValue(), await editor.getByLabel('Background color', { exact: true }).inputValue()]).toEqual(['0', '']);
    await page.keyboard.press('Escape');
});

test('tabs are dropped before the first one of their row, and stay in the uppermost row when they are dragged along its edge', async () => {
    const title = (name: string) => editor.locator('.flexlayout__tab_button', { hasText: name });
    // Drags a tab by a point at the given height below its upper edge and drops it 8 pixels inside
    // the chosen side of the target. The move goes in steps so that the layout sees a drag, and
    // the button is released only once the outline shows a place to drop.
    const drag = async (name: string, height: number, target: string, side: 'left' | 'right') => {
        const [from, to] = [(await title(name).boundingBox())!, (await title(target).boundingBox())!];
        await page.mouse.move(from.x + 20, from.y + height);
        await page.mouse.down();
        const x = side === 'left' ? to.x + 8 : to.x + to.width - 8;
        await page.mouse.move(x, to.y + height, { steps: 5 });
        await editor.locator('.flexlayout__outline_rect').waitFor();
        await page.mouse.up();
    };
    // True only if both tabs are in the same row, the first further left.
    const isBefore = async (first: string, second: string) => {
        const [a, b] = [(await title(first).boundingBox())!, (await title(second).boundingBox())!];
        return a.y === b.y && a.x < b.x;
    };
    await drag('Structure', 14, 'Variables', 'left');
    await expect.poll(() => isBefore('Structure', 'Variables')).toBe(true);

    await editor.getByRole('button', { name: 'Settings' }).first().click();
    await title('Settings').waitFor();
    // Whichever tab is on the left becomes first, so the drag goes to the right and has an order
    // to reverse.
    const [first, second] = (await isBefore('Main', 'Settings')) ? ['Main', 'Settings'] : ['Settings', 'Main'];
    // Two pixels below the edge of the row, where a drop could also be taken as one above the row.
    await drag(first!, 2, second!, 'right');
    await expect.poll(() => isBefore(second!, first!)).toBe(true);
});

test('the elements of a long list have their properties where the user comes to them, and where a message leads', async () => {
    // Member 50 has no name, which gives the single message that the end of the test follows. The
    // others are found by name and value, such as CODE_99: 99.
    const members = Array.from({ length: 100 }, (_, number) => ({ name: number === 50 ? '' : `CODE_${number}`, automaticValue: true }));
    const file = join(application.userData, 'members.json');
    writeFileSync(file, JSON.stringify({ settings: { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} }, variables: { enums: [{ name: 'Codes', members }, { name: 'Others' }] } }));
    const project = await application.openCopy(file, 'codes');
    // A region is there for a member from the start, but its Name field comes only when the member
    // gets near the view. Finding the field thus tells whether the properties were drawn.
    const nameOf = (member: string) => project.getByRole('region', { name: member, exact: true }).getByRole('textbox', { name: 'Name' });
    await project.getByRole('tab', { name: 'Enums' }).click();
    await project.getByText('Codes', { exact: true }).click();
    await nameOf('CODE_0: 0').waitFor();
    expect(await nameOf('CODE_99: 99').count()).toBe(0);
    await project.getByRole('region', { name: 'CODE_99: 99', exact: true }).scrollIntoViewIfNeeded();
    await nameOf('CODE_99: 99').waitFor();
    // Who comes back finds the end of the list again.
    await project.getByText('Others', { exact: true }).click();
    // The old list has to be gone first, or the check after the return could find its leftover
    // field.
    await nameOf('CODE_99: 99').waitFor({ state: 'detached' });
    await project.getByText('Codes', { exact: true }).click();
    // Nothing scrolls to the end here beforehand: the field exists because the list came back at
    // its old position.
    await nameOf('CODE_99: 99').fill('LAST');
    await page.keyboard.press('Enter');
    await nameOf('LAST: 99').waitFor();
    await project.getByText('Checks (1)').first().click();
    await project.getByText('"Name": not set.').click();
    // The highlighted element with an empty name is member 50, which lies far from the end of the
    // list where the user was.
    await expect.poll(() => project.locator('.property-grid-highlighted').last().getByRole('textbox', { name: 'Name' }).inputValue()).toBe('');
});
