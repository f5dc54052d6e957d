/*
 * Makes changes to projects, scripts and shortcuts, lets something happen to the application or
 * its files, and checks what the page offers afterwards and which copies lie in
 * `unsaved-projects`. The usual course is `change`, then `hasCopy` to know that the copy is on the
 * disk, then a kill, a reload or a save. The tests share one application and run in order: a text
 * that one test saves in "bench" is what a later one finds there, such as "from before". Copies
 * have to be gone once the changes are saved or given up, and an empty list is what several tests
 * wait for at their end.
 */
import { cpSync, mkdirSync, readFileSync, readdirSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { Application } from './application.ts';
import { addFirstInstrument } from './first-instrument.ts';

const application = new Application();
afterAll(() => application.dispose());

const file = join(application.userData, 'bench.qel-project');
// Copied before the first test runs, so that saving doesn't touch the file in the test data.
cpSync(join(import.meta.dirname, '../data/projects/thermostat-dashboard.qel-project'), file);
/** Without one that is still being written. */
const copies = () => readdirSync(join(application.userData, 'unsaved-projects')).filter(name => !name.endsWith('.tmp'));
/**
 * The first such field in the whole page. Where several projects are open, the tests look within
 * the `main` of one project instead.
 */
const description = (page: Page) => page.getByLabel('Description').first();
/**
 * Copies are found by their content, whatever their names. A test therefore needs a text that no
 * earlier copy contains, and must await this before a kill, as the copy is written some time after
 * the change.
 */
const hasCopy = (text: string) => expect.poll(() => copies().some(name => readFileSync(join(application.userData, 'unsaved-projects', name), 'utf8').includes(text))).toBe(true);

async function change(page: Page, text: string): Promise<void> {
    await description(page).fill(text);
    await page.keyboard.press('Tab');
}

test('what was not saved when the application was killed comes back, and says when the file has changed since', async () => {
    let page = await application.start(file);
    await change(page, 'from before');
    await hasCopy('from before');
    await application.kill();

    page = await application.start(file);
    await page.getByText('has changes that were not saved').waitFor();
    await page.getByRole('button', { name: 'Restore Them' }).click();
    await expect.poll(() => description(page).inputValue()).toBe('from before');
    // The asterisk marks changes that are not in the file: restoring them doesn't save them.
    await page.getByRole('tab', { name: '* bench' }).waitFor();
    // Killed once more without saving. The copy must have survived being restored, as it is
    // offered again below.
    await application.kill();

    const text = readFileSync(file, 'utf8');
    // A line break at the end changes the file but not the project in it, which is enough to count
    // as a change by another program.
    writeFileSync(file, `${text}\n`);
    page = await application.start(file);
    await page.getByText('another program has changed the file').waitFor();
    await page.getByRole('button', { name: 'Restore Them' }).click();
    await page.getByRole('tab', { name: '* bench' }).waitFor();
    await page.keyboard.press('Control+S');
    await page.getByText('was changed by another program').waitFor();
    // Saving has only asked so far; the file keeps the other program's version until "Replace It"
    // is pressed.
    expect(readFileSync(file, 'utf8')).toBe(`${text}\n`);
    await page.getByRole('button', { name: 'Replace It' }).click();
    await page.getByRole('tab', { name: 'bench', exact: true }).waitFor();
    expect(readFileSync(file, 'utf8')).toContain('from before');
    await expect.poll(copies).toEqual([]);
});

test('changes that the user gives up don\'t come back', async () => {
    const page = await application.window(0);
    await change(page, 'given up');
    await hasCopy('given up');
    // Reloading with unsaved changes asks first. After "Don't Save" the text is the one from the
    // file again, and the copy is gone with the changes.
    await page.keyboard.press('Control+R');
    await page.getByRole('button', { name: /Don.t Save/ }).click();
    await expect.poll(() => description(page).inputValue()).toBe('from before');
    expect([copies(), await page.getByRole('alertdialog').count()]).toEqual([[], 0]);
});

test('a project that is to be read again twice asks once whether to save', async () => {
    const page = await application.window(0);
    await change(page, 'given up, too');
    // The second request comes while the question of the first is still open. One answer must do
    // for both, so no dialog may be left at the end.
    for (const option of ['--reload-project', '--reload-project']) await application.startAgain(option);
    await page.getByRole('button', { name: /Don.t Save/ }).last().click();
    await page.getByText('Project reloaded').waitFor();
    expect([await description(page).inputValue(), await page.getByRole('alertdialog').count()]).toEqual(['from before', 0]);
});

test('the user hears that no copy can be kept, until there is one after all', async () => {
    const page = await application.window(0);
    const folder = join(application.userData, 'unsaved-projects');
    rmSync(folder, { recursive: true });
    // A plain file in place of the folder makes it impossible to write a copy into it.
    writeFileSync(folder, '');
    await change(page, 'for the last time');
    const notice = page.getByText('no copy of them can be kept');
    await notice.waitFor();
    rmSync(folder);
    // Nothing is changed after the obstacle is gone, so the application has to try again by
    // itself. Until it has made the folder anew, `copies` throws, and `expect.poll` simply repeats
    // the call.
    await hasCopy('for the last time');
    await notice.waitFor({ state: 'detached' });
    await page.keyboard.press('Control+S');
    await expect.poll(copies).toEqual([]);
});

test('what was saved right before the application was killed is not offered', async () => {
    let page = await application.window(0);
    await change(page, 'copied');
    // This copy is older than what is saved next. It may still be there when the application is
    // killed, and must not be offered then.
    await hasCopy('copied');
    await change(page, 'saved in time');
    // Not awaited, as the application is killed while the key press may still be under way. Its
    // failure is expected and must not fail the test.
    void page.keyboard.press('Control+S').catch(() => {});
    // Resolving with the promise of `kill` makes the test wait until the kill is done. Between two
    // looks `setImmediate` lets this process go on, which it must for the key press to be sent.
    await new Promise<void>(resolve => {
        // Nobody else gets a turn before the application is killed.
        const look = () => (readFileSync(file, 'utf8').includes('saved in time') ? resolve(application.kill()) : setImmediate(look));
        look();
    });
    page = await application.start(file);
    await expect.poll(() => description(page).inputValue()).toBe('saved in time');
    await expect.poll(copies).toEqual([]);
    expect(await page.getByRole('alertdialog').count()).toBe(0);
});

test('why a project was not saved is told until it is', async () => {
    // A folder of its own can be renamed as a whole, which takes the project away while it is
    // open.
    const folder = join(application.userData, 'stick');
    mkdirSync(folder);
    cpSync(file, join(folder, 'away.qel-project'));
    await application.startAgain(join(folder, 'away.qel-project'));
    const page = await application.window(0);
    await page.getByRole('main', { name: 'away' }).waitFor();
    // "bench" is still open as well, so the field is looked for within "away".
    const field = page.getByRole('main', { name: 'away' }).getByLabel('Description').first();
    await field.fill('on the stick');
    await page.keyboard.press('Tab');
    renameSync(folder, `${folder}-away`);
    await page.keyboard.press('Control+S');
    const failure = page.getByText('"away.qel-project" was not saved. Its folder is not there any more.');
    // Under the pointer it doesn't go by itself.
    await failure.hover();
    renameSync(`${folder}-away`, folder);
    await page.keyboard.press('Control+S');
    // The pointer still rests on the message, so it is the successful save that removes it.
    await failure.waitFor({ state: 'detached' });
    expect(readFileSync(join(folder, 'away.qel-project'), 'utf8')).toContain('on the stick');
    await expect.poll(copies).toEqual([]);
});

/** The next time that the large file is written takes until it is finished. */
function holdWriting(page: Page): { isBeingWritten: Promise<void>; finish: () => void } {
    // Replaced at once, as a promise runs its function immediately; the caller gets the real one.
    let finish = () => {};
    const isFinished = new Promise<void>(resolve => (finish = resolve));
    const isBeingWritten = new Promise<void>(resolve => {
        // Has to be set up before the save starts. It tells when the request has arrived and holds
        // it until `finish` is called; with `times: 1` a later save goes through unhindered.
        void page.route(/save-file\?.*large/, route => (resolve(), isFinished.then(() => route.continue())), { times: 1 });
    });
    return { isBeingWritten, finish };
}

test('what is changed while the file is being written for a reload is saved too', async () => {
    const large = join(application.userData, 'large.qel-project');
    const project = JSON.parse(readFileSync(file, 'utf8'));
    // So large that it doesn't go in a message.
    writeFileSync(large, JSON.stringify({ ...project, bitmaps: [{ name: 'photo', image: `data:image/png;base64,${'A'.repeat(5_000_000)}` }] }));
    await application.kill();
    const page = await application.start(large);
    await change(page, 'before saving');
    const { isBeingWritten, finish } = holdWriting(page);
    await page.keyboard.press('Control+R');
    await page.getByRole('alertdialog').getByRole('button', { name: 'Save', exact: true }).click();
    // Only from here on is a change too late for the first save. Made earlier, it would simply be
    // part of it.
    await isBeingWritten;
    await change(page, 'while saving');
    // Listening must begin before `finish()`, or the load could be over before anybody waits for
    // it.
    const reloaded = page.waitForEvent('load');
    finish();
    await reloaded;
    // The held request carried "before saving". Finding the later text after the reload means that
    // it was saved too before the page was left.
    await expect.poll(() => description(page).inputValue()).toBe('while saving');
});

test('whoever closes a window while it still saves is not asked whether to save', async () => {
    const page = await application.window(0);
    await change(page, 'saved slowly');
    const { isBeingWritten, finish } = holdWriting(page);
    await page.keyboard.press('Control+S');
    await isBeingWritten;
    const reloaded = page.waitForEvent('load');
    await page.keyboard.press('Control+R');
    // A question would be there by then.
    for (let frame = 0; frame < 10; frame++) await page.evaluate(() => new Promise(requestAnimationFrame));
    // The file is still held back at this point, so the reload has met a save that is not
    // finished.
    expect(await page.getByRole('alertdialog').count()).toBe(0);
    finish();
    await reloaded;
    // Read from the file after the reload, so the page has waited for the end of the save.
    await expect.poll(() => description(page).inputValue()).toBe('saved slowly');
});

test('a page that loses its connection keeps what is not saved until it is loaded again', async () => {
    const page = await application.window(0);
    await change(page, 'before the loss');
    application.crashNetwork();
    const reload = page.getByRole('button', { name: 'Reload', exact: true });
    await reload.waitFor();
    // Changed while there is no connection, so at first only the page itself has this text. After
    // the reload it must be offered, and not just the one from before the loss.
    await change(page, 'after the loss');
    const loaded = page.waitForEvent('load');
    await reload.click();
    await loaded;
    await page.getByRole('button', { name: 'Restore Them' }).click();
    await expect.poll(() => description(page).inputValue()).toBe('after the loss');
    await page.keyboard.press('Control+S');
    await expect.poll(copies).toEqual([]);
});

test('what was not saved goes with a project that is renamed, and not to another one in its place', async () => {
    await application.kill();
    const [first, renamed] = ['first', 'renamed'].map(name => join(application.userData, `${name}.qel-project`)) as [string, string];
    cpSync(file, first);
    await change(await application.start(first), 'before the rename');
    await hasCopy('before the rename');
    await application.kill();
    // The project moves to a new path while the application is not running, and a different one
    // takes the old path. In that one, quoted ids of 36 characters (8, a hyphen, 27 more) get
    // "-other" appended, so they differ from those in the copy.
    renameSync(first, renamed);
    // Of other pages.
    writeFileSync(first, readFileSync(file, 'utf8').replace(/"[0-9a-f]{8}-[0-9a-f-]{27}/g, '$&-other'));
    rmSync(`${first}-ui-state`);
    const page = await application.start(first);
    // Only when the project is loaded does the absence of a question mean anything.
    await page.getByRole('main', { name: 'first' }).getByRole('button', { name: 'Run' }).waitFor();
    expect(await page.getByRole('alertdialog').count()).toBe(0);
    await change(page, 'of the other one');
    // There are two copies now, one for each project, though both were made under the same path.
    await hasCopy('of the other one');
    await application.startAgain(renamed);
    await page.getByText('"renamed" has changes that were not saved').waitFor();
    await page.getByRole('button', { name: 'Restore Them' }).click();
    const project = page.getByRole('main', { name: 'renamed' });
    await expect.poll(() => project.getByLabel('Description').first().inputValue()).toBe('before the rename');
    // Saves "renamed", which is in front. The folder is empty only after "first" has been saved as
    // well.
    await page.keyboard.press('Control+S');
    await page.getByRole('tab', { name: '* first' }).click();
    await page.keyboard.press('Control+S');
    await expect.poll(copies).toEqual([]);
});

test('a script that was not saved when the application was killed comes back', async () => {
    await application.kill();
    let page = await application.start();
    await page.getByRole('tab', { name: 'Home' }).click();
    await addFirstInstrument(page);
    await page.getByRole('button', { name: 'Open in Tab', exact: true }).click();
    // Reads `page` at each call, so it works on the page after the restart. The first time the
    // script doesn't exist yet and is added by hand.
    const openScript = async () => {
        await page.getByRole('button', { name: 'Scripts', exact: true }).click();
        await page.getByRole('option', { name: 'Sweep' }).click();
    };
    await page.getByRole('button', { name: 'Scripts', exact: true }).click();
    await page.getByRole('button', { name: 'Add script' }).click();
    await page.getByRole('dialog').getByLabel('Name').fill('Sweep');
    await page.keyboard.press('Enter');
    const code = page.locator('.script-code .cm-content');
    await code.fill('VOLT 1');
    await hasCopy('VOLT 1');
    await application.kill();

    page = await application.start();
    // The question comes when the script is opened, not when the application starts.
    await openScript();
    await page.getByRole('button', { name: 'Restore Them' }).click();
    // Looked up anew, as `code` still belongs to the page from before the kill.
    await expect.poll(() => page.locator('.script-code .cm-content').textContent()).toBe('VOLT 1');
    await page.getByRole('button', { name: 'Save', exact: true }).click();
    await expect.poll(copies).toEqual([]);
});

test('so does the code of a shortcut whose dialog was open', async () => {
    await application.kill();
    let page = await application.start();
    const addShortcut = async () => {
        await page.getByRole('button', { name: 'Shortcuts', exact: true }).click();
        await page.getByRole('button', { name: 'Add Shortcut' }).click();
    };
    // A function, so that it finds the editor in the new page after the restart.
    const code = () => page.getByRole('dialog').locator('.cm-content');
    await addShortcut();
    await page.getByRole('dialog').getByLabel('Action type').selectOption('javascript');
    await code().fill('connection.command("VOLT 2")');
    await hasCopy('VOLT 2');
    await application.kill();

    page = await application.start();
    // The shortcut was never added, so there is none to open. Its code is offered when the dialog
    // for a new one opens.
    await addShortcut();
    await page.getByRole('button', { name: 'Restore Them' }).click();
    await expect.poll(() => code().textContent()).toBe('connection.command("VOLT 2")');
    // Nobody has chosen the type in this dialog, so it was restored together with the code.
    expect(await page.getByLabel('Action type').inputValue()).toBe('javascript');
    // Cancelling gives the code up, and its copy has to go too.
    await page.getByRole('button', { name: 'Cancel' }).click();
    await expect.poll(copies).toEqual([]);
});
