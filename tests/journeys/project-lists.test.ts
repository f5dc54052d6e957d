/*
 * Plays one long user journey through the running application: a copy of the thermostat project is
 * opened at the start, and the tests click and type in it one after the other. They share `page`
 * and what earlier tests left behind, so their order counts: the last one searches for the name
 * that the first one typed, and opens the page 'Details' that the list test added. Results are
 * checked on the page through roles and texts, and in places on disk through `read`. Further
 * projects are written into the user data folder and opened beside the first by `startAgain`. Near
 * the end the application is killed and started anew.
 */
import { cpSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Application, until } from './application.ts';

const application = new Application();
/**
 * Lies in the user data folder, so that saving changes a copy and leaves the test data as it is.
 */
const file = join(application.userData, 'thermostat.qel-project');
/**
 * Parses the disk anew at each call, so that a wait can call it again until a save has arrived.
 */
const read = () => JSON.parse(readFileSync(file, 'utf8'));
/**
 * Assigned again after the restart in the last test. The helpers below look it up when they are
 * called, so they then talk to the new page without being rebuilt.
 */
let page: Page;

const tree = (name: string) => page.getByRole('tree', { name });
/**
 * Answers a function and not a promise: `expect.poll` has to ask again until the rows are right.
 * For a single snapshot it is called at once, as in `names('Pages')()`.
 */
const names = (list: string) => () => tree(list).getByRole('treeitem').allInnerTexts();
/**
 * The keys go one by one to whatever has the focus, so a test has to bring the focus to the right
 * place first. A string such as 'Control+Z' is one chord.
 */
const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
};

beforeAll(async () => {
    // Has to come before the start, which is given this path to open.
    cpSync(join(import.meta.dirname, '../data/projects/thermostat-dashboard.qel-project'), file);
    page = await application.start(file);
    await page.getByRole('toolbar', { name: 'Project' }).waitFor();
});
afterAll(() => application.dispose());

test('by keyboard alone a variable is renamed wherever it is used, found, saved, and found there again', async () => {
    // From the canvas back through the palette to the variables.
    await expect.poll(() => page.evaluate(() => document.activeElement?.className)).toContain('flow-editor');
    await press('Shift+F6', 'Shift+F6');
    // The letter goes to the variable that begins with it, here `offset`, and F2 opens its name
    // for typing.
    await press('o', 'F2');
    await page.keyboard.type('correction');
    await press('Enter');
    await expect.poll(names('Global variables')).toContainEqual(expect.stringContaining('correction'));
    // The formula in the flow has followed the new name, although just the list was edited.
    await page.locator('.action-node', { hasText: '21.5 + correction' }).waitFor();
    // One undo has to bring the formula back as well.
    await press('Control+Z');
    await page.locator('.action-node', { hasText: '21.5 + offset' }).waitFor();
    await press('Control+Y', 'Control+S');
    // The file is written some time after the key, so this waits for it. Index 1 is the second
    // global variable, the renamed one.
    await until(() => read().variables.globalVariables[1].name === 'correction');
    // Looks at the raw text and not at parsed fields, so that the old name is found wherever it
    // may have stayed behind.
    expect(readFileSync(file, 'utf8')).not.toContain('offset');
});

test('keys change what can be seen: whoever turns from one list of variables to another goes on there', async () => {
    const turnTo = (name: string) => page.getByRole('tablist', { name: 'Variables' }).getByRole('tab', { name }).click();
    const global = names('Global variables');
    // Kept to show at the end that none of the deletions below has reached this list.
    const before = await global();
    await tree('Global variables').getByRole('treeitem').first().click();
    await press('Control+C');
    await turnTo('Local');
    // Nothing was clicked in the local list before these keys. If they still went to the global
    // list, Delete would remove the variable that was selected there.
    await press('Delete', 'Control+V');
    // One row shows that the paste has arrived in the list that was turned to.
    await expect.poll(async () => (await names('Local variables')()).length).toBe(1);
    // Takes the pasted variable back before the turn to the global list.
    await press('Control+Z');
    await turnTo('Global');
    await tree('Global variables').getByRole('treeitem').first().click();
    // Tells from outside where the commands go: it is enabled while the variables take them, and
    // disabled while the structure does.
    const paste = page.getByRole('button', { name: 'Paste' });
    await expect.poll(() => paste.isEnabled()).toBe(true);
    await page.getByRole('tab', { name: 'Structure' }).click();
    // With the variables out of sight, this must not delete the one that is still selected there.
    await press('Delete');
    await expect.poll(() => paste.isEnabled()).toBe(false);
    await page.getByRole('tab', { name: 'Variables' }).click();
    await expect.poll(() => paste.isEnabled()).toBe(true);
    await expect.poll(global).toEqual(before);
});

test('what was out of view when a flow was shown again is there when the user comes to it', async () => {
    const toolbar = page.getByRole('toolbar', { name: 'Project' });
    const steps = page.locator('.action-node');
    // The wheel acts where the pointer is, so the pointer has to be over the editor first.
    await page.locator('.flow-editor').hover({ position: { x: 5, y: 5 } });
    await page.mouse.wheel(0, 3000);
    await toolbar.getByRole('button', { name: 'Show front face' }).click();
    // Waits until the flow has really gone. Otherwise the next click could come before it was
    // taken away, and nothing would be shown again.
    await expect.poll(() => steps.count()).toBe(0);
    await toolbar.getByRole('button', { name: 'Show back face' }).click();
    // The clicks in the toolbar have moved the pointer away from the editor.
    await page.locator('.flow-editor').hover({ position: { x: 5, y: 5 } });
    await page.mouse.wheel(0, -3000);
    await expect.poll(() => steps.getByText('Log').isVisible()).toBe(true);

    // A change in the first moments finds them without their contents; their lines end where they belong all the same.
    const lines = () => page.locator('.connection-line').evaluateAll(all => all.map(line => line.getAttribute('d')));
    // The path data of the connection lines. Comparing it as text notices a line end that is off
    // by the smallest amount.
    const before = await lines();
    await page.locator('.flow-editor').focus();
    // Moves all the steps, and their lines with them, so that there is something to undo later.
    await press('Control+A', 'ArrowRight');
    await expect.poll(lines).not.toEqual(before);
    // Needs no new hover: since the last one only keys were pressed, and the pointer is still over
    // the editor.
    await page.mouse.wheel(0, 3000);
    await toolbar.getByRole('button', { name: 'Show front face' }).click();
    await expect.poll(() => steps.count()).toBe(0);
    // Runs inside the page, because a round trip from the test for each click would give the flow
    // time to finish its contents.
    await page.evaluate(async () => {
        // Compares just the beginning of the title, so whatever follows the command's name there
        // doesn't matter.
        const click = (title: string) => document.querySelector<HTMLElement>(`[role=toolbar] [title^="${title}"]`)!.click();
        click('Show back face');
        // One frame lies between showing the flow and the undo, which is the moment this is about.
        await new Promise(requestAnimationFrame);
        click('Undo');
    });
    // Equal to the paths from before the move: the steps are back, and the line ends were found
    // without the contents being there at first.
    await expect.poll(lines).toEqual(before);
    // Scrolls back up by what was scrolled down, so that the next tests find the flow in view.
    await page.locator('.flow-editor').hover({ position: { x: 5, y: 5 } });
    await page.mouse.wheel(0, -3000);
});

test('in the dialog of a new variable the focus is where the user goes on', async () => {
    await page.getByRole('tab', { name: 'Variables' }).click();
    await page.getByRole('button', { name: /^Add .*Variable/ }).click();
    const dialog = page.getByRole('dialog', { name: 'New Global Variable' });
    const type = dialog.getByLabel('Type', { exact: true });
    const hasFocus = () => type.evaluate(field => field === document.activeElement);
    // Typed without a click before it: the dialog has to put the focus into its first field by
    // itself.
    await page.keyboard.type('level');
    // With the type still missing, Enter leads on to that field and doesn't close the dialog.
    await press('Enter');
    await expect.poll(hasFocus).toBe(true);
    await dialog.getByRole('button', { name: 'Choose' }).click();
    await page.keyboard.type('double');
    await press('Enter');
    await expect.poll(() => type.inputValue()).toBe('double');
    // Asked once and not polled: by the time the chosen type is in the field, the focus has to be
    // back there too.
    expect(await hasFocus()).toBe(true);
    await press('Tab');
    // `contains` is also true for the element itself, so this holds whether the field or something
    // inside it has the focus.
    expect(await dialog.getByLabel('Default value').evaluate(field => field.contains(document.activeElement))).toBe(true);
    // A type that doesn't exist: Enter has to keep the dialog open and name the nearest one.
    await type.fill('doub');
    await press('Enter');
    await dialog.getByText('There is no type "doub". Is "double" meant?').waitFor();
    // The project would run behind it.
    await press('F5');
    // That the dialog still goes shows that it has kept the keys after F5.
    await press('Escape');
    await dialog.waitFor({ state: 'detached' });
});

test('pages are added, copied, moved and deleted in their list', async () => {
    await page.getByRole('button', { name: 'Add Page...' }).click();
    await page.getByRole('dialog').getByLabel('Name').fill('Details');
    await press('Enter');
    await expect.poll(names('Pages')).toEqual(['Main', 'Details']);
    await page.getByRole('tab', { name: 'Details' }).waitFor();

    await tree('Pages').getByText('Details').click({ button: 'right' });
    await page.getByRole('menuitem', { name: 'Duplicate' }).click();
    await expect.poll(names('Pages')).toHaveLength(3);
    // The application chooses the name of the copy, so it is taken from the third row, behind
    // 'Main' and 'Details'.
    const [, , copy] = await names('Pages')();
    // Let go 2 pixels below the upper edge of 'Main', which puts the copy before that page and not
    // behind it.
    await tree('Pages').getByText(copy!, { exact: true }).dragTo(tree('Pages').getByText('Main'), { targetPosition: { x: 5, y: 2 } });
    await expect.poll(names('Pages')).toEqual([copy, 'Main', 'Details']);
    await press('Control+Z');
    // Only the move is undone; the copy itself stays, at its old place.
    await expect.poll(names('Pages')).toEqual(['Main', 'Details', copy]);

    await tree('Pages').getByText(copy!, { exact: true }).click();
    await press('Delete');
    // 'Details' has to remain: later tests select it and look for it in the saved file.
    await expect.poll(names('Pages')).toEqual(['Main', 'Details']);
});

test('whoever comes to the properties changes what is selected, however fast he is', async () => {
    await tree('Pages').getByText('Main').click();
    const title = page.locator('.properties-panel header');
    await title.getByText('Main').waitFor();
    // All of this happens in the page with nothing but microtasks between the steps. No frame and
    // no timer gets a turn, so the panel can't rely on one to catch up with the click.
    const shown = await tree('Pages').getByText('Details').evaluate(async (item: HTMLElement) => {
        item.click();
        await Promise.resolve();
        const panel = document.querySelector('.properties-panel')!;
        const { x, y, width, height } = panel.getBoundingClientRect();
        // Goes to whatever lies in the middle of the panel and bubbles up from there, as a real
        // press would.
        document.elementFromPoint(x + width / 2, y + height / 2)!.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
        await Promise.resolve();
        return panel.querySelector('header')!.textContent;
    });
    // At the press the panel has to have turned from 'Main' to 'Details' already, or the user
    // would edit the wrong page.
    expect(shown).toContain('Details');
});

test('what is copied in one project is pasted in another, with what it needs if the user wants that', async () => {
    await page.getByRole('tab', { name: 'Enums' }).click();
    await tree('Enums variables').getByText('Mode').click();
    await press('Control+C');

    const other = join(application.userData, 'meter.qel-project');
    cpSync(join(import.meta.dirname, '../data/projects/power-supply-firmware.qel-project'), other);
    await application.startAgain(other);
    await page.getByRole('tab', { name: 'meter' }).waitFor();
    await page.getByRole('tab', { name: 'Enums' }).click();
    const before = await names('Enums variables')();
    await page.getByRole('tree', { name: 'Enums variables' }).focus();
    // Exact, since 'No' would otherwise also match any button with these letters somewhere in its
    // name.
    const answer = (name: string) => page.getByRole('button', { name, exact: true }).click();
    await press('Control+V');
    await answer('No');
    // After 'No' just the enum itself is added, behind those that were there.
    await expect.poll(names('Enums variables')).toEqual([...before, 'Mode']);

    await page.getByRole('tab', { name: 'thermostat' }).click();
    await page.getByRole('tab', { name: 'Enums' }).click();
    await tree('Enums variables').getByText('Mode').click();
    // The new name lets the second paste be told from the first: 'Mode' is already in the other
    // project, 'Way' is not.
    await press('F2');
    await page.keyboard.type('Way');
    await press('Enter');
    await page.getByRole('tab', { name: 'Global' }).click();
    await tree('Global variables').getByText('mode').click();
    await press('Control+C');
    await page.getByRole('tab', { name: 'meter' }).click();
    await tree('Enums variables').focus();
    await page.getByRole('tab', { name: 'Global' }).click();
    await tree('Global variables').focus();
    await press('Control+V');
    // Now what the variable needs comes along. Its type has followed the renaming, so that is
    // 'Way'.
    await answer('Yes');
    // The view goes to it.
    await tree('Global variables').getByRole('treeitem', { name: 'mode', selected: true }).waitFor();
    await page.getByRole('tab', { name: 'Enums' }).click();
    // 'Mode' is still there from the first paste, and 'Way' came with the variable although only
    // the variable was copied.
    await expect.poll(names('Enums variables')).toEqual([...before, 'Mode', 'Way']);
});

test('of several projects each is left and entered by keys where the user was; one saved under another name stays that one when it is read again', async () => {
    // The trees are told apart by their label; an element without one gives null.
    const focused = () => page.evaluate(() => document.activeElement!.getAttribute('aria-label'));
    await tree('Enums variables').focus();
    await press('Control+Shift+Tab');
    // Waits until the project was really left. Without this the next check could pass before any
    // key had an effect.
    await expect.poll(focused).not.toBe('Enums variables');
    await press('Control+Tab');
    await expect.poll(focused).toBe('Enums variables');

    await press('Control+Shift+S');
    await page.getByRole('dialog').getByLabel('Name').fill('supply');
    await press('Enter');
    await page.getByRole('tab', { name: 'supply' }).waitFor();
    // The dialog took the focus for its name field and has to give it back.
    await expect.poll(focused).toBe('Enums variables');
    await page.getByRole('menuitem', { name: 'File' }).click();
    await page.getByRole('menuitem', { name: 'Reload Project' }).click();
    // Comes first because the tree from before the reload would satisfy the wait after it.
    await page.getByText('Project reloaded').waitFor();
    await tree('Enums variables').waitFor();
    expect(await page.getByRole('tab', { name: 'supply' }).getAttribute('aria-selected')).toBe('true');
    await expect.poll(focused).toBe('Enums variables');
});

test('the commands of an instrument are described beside their help pages', async () => {
    const other = join(application.userData, 'bench/bench.qel-project');
    mkdirSync(join(application.userData, 'bench'));
    const text = readFileSync(join(import.meta.dirname, '../data/projects/meter-zidi.qel-project'), 'utf8');
    // Puts the help beside the project's folder and not into it: from `bench/`, the path '../help'
    // leads to `help` in the user data folder, where the page is written below.
    writeFileSync(other, text.replace('"commandsDocFolder": "help"', '"commandsDocFolder": "../help"'));
    mkdirSync(join(application.userData, 'help'));
    writeFileSync(join(application.userData, 'help/measure.html'), '<p>Answers the voltage');
    await application.startAgain(other);
    await tree('Subsystems').getByText('MEASure').click();
    await page.getByText('No help page defined!').waitFor();
    await tree('Commands').getByText('MEASure:VOLTage?').click();
    await page.getByText('is not in the folder "../help"').waitFor();
    await page.locator('.properties-panel header', { hasText: 'MEASure:VOLTage?' }).waitFor();
    // The part after '#' names a place in the page and not a file, so `measure.html` has to be
    // found all the same.
    await page.getByLabel('Help link').fill('measure.html#end');
    // Its pages can read what else is there.
    await page.getByText('which is not a folder of its own').waitFor();
    await page.getByRole('button', { name: 'Show the Help' }).click();
    await page.frameLocator('iframe[title=Help]').getByText('Answers the voltage').waitFor();

    const parameter = page.locator('.property-grid-list', { hasText: 'Parameters' });
    await parameter.getByTitle('Add item').click();
    await parameter.getByTitle('Select').click();
    await page.getByRole('dialog').getByLabel('Boolean').check();
    await page.getByRole('button', { name: 'OK', exact: true }).click();
    await expect.poll(() => parameter.getByLabel('Type').inputValue()).toBe('Boolean');
    await page.getByRole('tab', { name: 'bench' }).getByRole('button').click();
    // The dot stands for the apostrophe, whichever character the button uses.
    await page.getByRole('button', { name: /Don.t Save/ }).click();
    await page.getByRole('tab', { name: 'bench' }).waitFor({ state: 'detached' });
});

test('a readme is what one sees first of a project, with the pictures beside it; its links leave the application', async () => {
    const folder = join(application.userData, 'notes');
    mkdirSync(folder);
    // Relative to the working directory, unlike the paths built from `import.meta.dirname`: the
    // tests have to be started from the folder that holds `resources`.
    cpSync('resources/extensions/7b1e4c52-90f3-4d0b-a6c8-52e1f7c3b9de/image.png', join(folder, 'bench.png'));
    // Holds one of each: a picture by relative path, a link to the outside, and a script that
    // would change the title if it ran.
    writeFileSync(join(folder, 'README.md'), '# Bench\n![A bench](bench.png) [More](https://example.com/more) <script>document.title = "mine"</script>');
    const project = JSON.parse(readFileSync(join(import.meta.dirname, '../data/projects/thermostat-dashboard.qel-project'), 'utf8'));
    const other = join(application.userData, 'described.qel-project');
    writeFileSync(other, JSON.stringify({ ...project, readme: { readmeFile: 'notes/README.md' } }));
    await application.startAgain(other);
    const readme = page.getByRole('document', { name: 'Readme' });
    await readme.getByRole('heading', { name: 'Bench' }).waitFor();
    // The natural width stays 0 until the picture has been loaded and decoded, so more than 0
    // means that the file was found beside the readme.
    await expect.poll(() => readme.getByAltText('A bench').evaluate(picture => (picture as HTMLImageElement).naturalWidth)).toBeGreaterThan(0);
    await readme.getByText('More').click();
    await expect.poll(() => application.openedLinks).toContain('https://example.com/more');
    // The script in the readme has not run.
    expect(await page.title()).not.toBe('mine');
    await page.getByLabel('Readme file').fill('gone.md');
    await press('Enter');
    await readme.getByText('There is nothing to read in "gone.md".').waitFor();
    await page.getByRole('tab', { name: 'described' }).getByRole('button').click();
    await page.getByRole('button', { name: /Don.t Save/ }).click();
    await page.getByRole('tab', { name: 'described' }).waitFor({ state: 'detached' });
});

test('a project that is open in one window is shown there when another one is to open it', async () => {
    // Leaves the thermostat project first. Otherwise its tab would be selected from the beginning,
    // and the check below would show nothing.
    await page.getByRole('tab', { name: 'Home' }).click();
    await press('Control+Shift+N');
    const second = await application.window(1);
    await second.getByRole('menubar').waitFor();
    // It has tabs of its own, and edits nothing that is being edited.
    expect(await second.getByRole('tab').allInnerTexts()).not.toContain('thermostat');
    await second.getByText('thermostat.qel-project').dblclick();
    // Asked of the first window, although the double click was in the second.
    await expect.poll(() => page.getByRole('tab', { name: 'thermostat' }).getAttribute('aria-selected')).toBe('true');
    await second.close();
});

test('closing asks what to do with changes, and the next start finds everything as it was left', async () => {
    await page.getByRole('tab', { name: 'thermostat' }).click();
    await tree('Pages').getByText('Details').dblclick();
    await page.getByRole('tab', { name: 'Search' }).click();
    await page.getByLabel('Search in the project').fill('correction');
    // The count in the title, as in 'Search (3)', appears when the search has found something.
    await page.getByRole('tab').getByText(/Search \(\d+\)/).waitFor();
    await page.getByRole('tab', { name: 'thermostat' }).getByRole('button').click();
    // Several buttons may be called 'Save' at this moment; the last one in the document belongs to
    // the question.
    await page.getByRole('button', { name: 'Save', exact: true }).last().click();
    await page.getByRole('tab', { name: 'thermostat' }).waitFor({ state: 'detached' });
    expect(read().userPages.map(({ name }: { name: string }) => name)).toEqual(['Main', 'Details']);

    // Awaited before the kill, since a killed process can finish nothing.
    await application.copiesGone();
    await application.kill();
    page = await application.start(file);
    await page.getByRole('tab').getByText(/Search \(\d+\)/).waitFor();
    await expect.poll(() => page.getByLabel('Search in the project').inputValue()).toBe('correction');
    // The term, its results and the page that was open in front have all come back with the new
    // process.
    await expect.poll(() => page.getByRole('tab', { name: 'Details' }).getAttribute('aria-selected')).toBe('true');
});
