/*
 * Compares revisions of a project in a git repository made for the purpose, with umlauts in its
 * paths and a symbolic link on the way to the file. beforeAll commits a first version and then a
 * renamed, changed one, and opens the program on the latter. The tests share this repository and
 * the open Changes tab: the first compares the two commits, the second adds a damaged revision,
 * and the third compares with a file outside the repository.
 */
import { execFileSync } from 'node:child_process';
import { mkdirSync, readFileSync, renameSync, symlinkSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Application } from './application.ts';

const application = new Application();
const repository = join(application.userData, 'Prüfstände');
const folder = join(repository, 'Käfer');
const file = join(folder, 'Lüfter.qel-project');
/**
 * Name and address go with each call, so commits work on a computer where git has none configured.
 * The output is kept out of the test's own, and a command that fails throws.
 */
const git = (...args: string[]) => execFileSync('git', ['-c', 'user.name=Jörg', '-c', 'user.email=j@example.org', ...args], { cwd: repository, stdio: 'pipe' });
const commit = (message: string) => {
    git('add', '-A');
    git('commit', '-q', '-m', message);
};
let page: Page;

beforeAll(async () => {
    mkdirSync(folder, { recursive: true });
    git('init', '-q');
    const project = JSON.parse(readFileSync(join(import.meta.dirname, '../data/projects/thermostat-dashboard.qel-project'), 'utf8'));
    // The indentation gives each value its own line. A few changes then leave nearly all lines as
    // they were, and by such likeness git can tell that a file was renamed.
    const save = (path: string) => writeFileSync(path, JSON.stringify({ ...project, changes: {} }, undefined, 2));
    save(join(folder, 'alt.qel-project'));
    commit('First version');
    renameSync(join(folder, 'alt.qel-project'), file);
    const [main] = project.userPages;
    const log = main.components.find(({ type }: { type: string }) => type === 'LogActionComponent');
    // Three differences go into the commit that also renames the file: the step moves by 40, the
    // last line goes, and a variable gets another default. The first test expects just these in
    // the tree.
    log.left += 40;
    main.connectionLines.pop();
    project.variables.globalVariables[1].defaultValue = '12';
    save(file);
    commit('A new name');
    symlinkSync(folder, join(application.userData, 'link'));
    // Opened through the link, the path of the file doesn't lie below the repository's folder. The
    // revisions are found only if the link is followed.
    page = await application.start(join(application.userData, 'link/Lüfter.qel-project'));
    await page.getByRole('toolbar', { name: 'Project' }).waitFor();
});
afterAll(() => application.dispose());

const revisions = () => page.getByRole('listbox', { name: 'Revisions' });
const tree = () => page.getByRole('tree', { name: 'Changes' });
/**
 * The arrow of an open or closed row is an icon font, whose name counts as text. It is cut out and
 * line breaks become single spaces, so that a row reads like "Left: 420 460".
 */
const rows = async () => (await tree().getByRole('treeitem').allInnerTexts()).map(text => text.replace(/keyboard_arrow_right|\s+/g, ' ').trim());
const viewer = (name: string) => page.locator(`.changes-viewer[aria-label^="${name}"]`);

test('revisions of a renamed project are compared, its canvases move together, and one change is taken back', async () => {
    await page.getByRole('tab', { name: 'Changes' }).click();
    // The oldest commit knows the file only by its former name. That it is listed shows that the
    // history goes on beyond the renaming.
    await expect.poll(() => revisions().locator('.revision-message > .row-text').allInnerTexts()).toEqual(['[Memory content]', 'A new name', 'First version']);
    await revisions().getByText('[Memory content]').click();
    await tree().getByText('No changes').waitFor();

    await revisions().getByText('First version').click({ button: 'right' });
    await page.getByRole('menuitem', { name: 'Select for Compare' }).click();
    const line = 'SetVariable@@error ➝ Log@error';
    const variables = ['Variables', 'Global variables', 'offset', 'Default value: "0.0" "12"'];
    await expect.poll(rows).toEqual(['Pages', 'Main', 'Components', 'Log', 'Left: 420 460', 'Connection lines', line, ...variables]);

    // What lies in no flow leaves the tree alone.
    await tree().getByText('Default value:').click();
    // Nothing is polled here: a variable isn't drawn on a canvas, so no viewer may have been
    // opened by the click.
    expect(await viewer('BEFORE').count()).toBe(0);
    await tree().getByText('Log', { exact: true }).click();
    // Measured on the screen, in pixels after scaling. The step moved from 420 to 460, and 40
    // times three quarters makes the 30 expected below.
    const leftOf = async (name: string) => (await viewer(name).locator('.action-node', { hasText: 'Log' }).boundingBox())!.x;
    // At three quarters of its size.
    await expect.poll(async () => Math.round((await leftOf('AFTER')) - (await leftOf('BEFORE')))).toBe(30);
    const before = await leftOf('AFTER');
    await viewer('BEFORE').hover({ position: { x: 20, y: 200 } });
    // The wheel turns over the viewer of the old revision, while the check looks at the new one:
    // scrolling right by 50 moves its contents left by 50.
    await page.mouse.wheel(50, 0);
    await expect.poll(() => leftOf('AFTER')).toBe(before - 50);

    await page.getByRole('button', { name: 'Revert Change' }).click();
    // The step had no other change, so its row and the one for Components go with it. The lines
    // and variables stay, since only the selected change is taken back.
    await expect.poll(rows).toEqual(['Pages', 'Main', 'Connection lines', line, ...variables]);
    await expect.poll(async () => (await leftOf('AFTER')) - (await leftOf('BEFORE'))).toBe(0);
    await page.keyboard.press('Control+Z');
    await expect.poll(async () => Math.round((await leftOf('AFTER')) - (await leftOf('BEFORE')))).toBe(30);
});

test('a revision that is damaged is named, also when another one is selected', async () => {
    const text = readFileSync(file, 'utf8');
    // The first 200 characters are no complete JSON. The whole text is committed right after, so
    // only the revision in between is damaged and the open project stays readable.
    writeFileSync(file, text.slice(0, 200));
    commit('Half a file');
    writeFileSync(file, text);
    commit('Whole again');
    // HEAD is the commit "Whole again", so the one before it is the damaged one. The message names
    // it by the first 8 digits.
    const damaged = execFileSync('git', ['rev-parse', 'HEAD~1'], { cwd: repository, encoding: 'utf8' }).slice(0, 8);
    await page.getByRole('button', { name: 'Refresh' }).click();
    await revisions().getByText('Half a file').click({ button: 'right' });
    await page.getByRole('menuitem', { name: 'Select for Compare' }).click();
    await revisions().getByText('Whole again').click();
    await page.getByText(`These revisions can't be compared. "${damaged}" can't be read: Its file is damaged.`).waitFor();
});

test('another project that is compared again is shown as it is by then', async () => {
    const other = join(application.userData, 'other.qel-project');
    const project = JSON.parse(readFileSync(file, 'utf8'));
    const compare = async (defaultValue: string) => {
        project.variables.globalVariables[1].defaultValue = defaultValue;
        // Both calls write to the same path. The second finds "8" only if the file is read again,
        // and not if the "7" from the first comparison is kept.
        writeFileSync(other, JSON.stringify(project));
        await page.getByRole('button', { name: 'Compare with other project' }).click();
        const name = page.getByRole('dialog').getByRole('textbox').last();
        await name.fill(other);
        await name.press('Enter');
        await tree().getByText(`"${defaultValue}"`).waitFor();
    };
    await compare('7');
    await compare('8');
});
