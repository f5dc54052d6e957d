/*
 * Starts the real application and checks how its windows open, take keys, load again, crash, close
 * and come back, and how its process ends. The hooks make one Application for each test and
 * dispose of it, but each test starts it itself, because some first put files into its user data
 * folder. Pages are driven through Playwright, while keys that the browser itself might act on go
 * through ScreenInput. Most outcomes arrive some time after the action, so the tests wait with
 * `until`, with a locator or for `application.ended`. A waiter for a page event is set up before
 * the action that causes it, or the event could be missed.
 */
import { existsSync, readdirSync, readFileSync, rmSync, statSync, symlinkSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { chromium, type Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { activityLogStore } from '../../src/history/common/activity-log-store.ts';
import { findMissingIndexes } from '../../src/platform/node/database/schema.ts';
import { Application, until } from './application.ts';
import { ScreenInput } from './screen-input.ts';

let application: Application;
beforeEach(() => void (application = new Application()));
afterEach(() => application.dispose());

/**
 * Gives left, top, width and height of the whole window on the screen, frame included. The
 * keyboard tests need the corner to place the pointer, and the last test compares all four.
 */
const placeOf = (page: Page) => page.evaluate(() => [screenX, screenY, outerWidth, outerHeight]);
/**
 * With `runBeforeUnload` Playwright lets the page object to closing and does not wait for it to be
 * gone. Callers therefore wait for the number of windows or for the end of the application.
 */
const tryToClose = (page: Page) => page.close({ runBeforeUnload: true });

test('the menu is used by keyboard alone, follows the theme, and closes at a second press', async () => {
    const page = await application.start();
    await page.keyboard.press('Alt+v');
    await page.keyboard.press('s');
    await page.keyboard.press('ArrowLeft');
    await page.keyboard.press('ArrowRight');
    for (let item = 0; item < 10; item++) await page.keyboard.press('ArrowDown');
    expect(await page.evaluate(() => document.activeElement?.textContent)).toContain('Switch to Dark Theme');
    await page.keyboard.press('Enter');
    await until(() => page.evaluate(() => document.documentElement.dataset.theme === 'dark'));
    expect(await page.getByRole('menu').count()).toBe(0);
    await page.keyboard.press('F10');
    await page.keyboard.press('ArrowRight');
    await page.keyboard.press('Escape');
    expect(await page.evaluate(() => document.activeElement === document.body)).toBe(true);
    // The first click opens the menu and the second closes it, so one menu is expected and then
    // none.
    for (const menus of [1, 0]) {
        await page.getByRole('menuitem', { name: 'File' }).click();
        expect(await page.getByRole('menu').count()).toBe(menus);
    }
});

test.runIf(process.platform === 'linux')('no key of the browser acts by itself, and those of the menu do', async () => {
    const page = await application.start();
    const input = await ScreenInput.open();
    // A mark on the global object is lost when the page is loaded again or left, so finding it at
    // the end shows that no key did either.
    await page.evaluate(() => Object.assign(globalThis, { isSamePage: true }));
    const [x, y] = await placeOf(page);
    // The pointer goes to a point inside the window: for one whose corner is at 100,50 that is
    // 500,350.
    input.movePointer(x! + 400, y! + 300);
    const keys = ['F1', 'F3', 'F5', 'F6', 'F7', 'F12', 'Shift+Escape', 'Alt+ArrowLeft'];
    // Single letters become chords, so "d" is pressed as "Control+d", while longer names such as
    // "F5" are pressed as they are.
    for (const key of [...keys, ...'dfghjlopstuw'].map(key => (key.length === 1 ? `Control+${key}` : key))) await input.press(key);
    await page.keyboard.press('Escape');
    // The ratio would differ from 1 if a key had zoomed the page.
    expect(await page.evaluate(() => [(globalThis as { isSamePage?: boolean }).isSamePage, devicePixelRatio])).toEqual([true, 1]);
    expect(application.windows).toHaveLength(1);

    // A shortcut of the menu has to work by the same input. This also shows that the keys arrive
    // at all, without which the checks above would pass for nothing.
    await input.press('Control+Shift+N');
    await until(() => application.windows.length === 2);
    input.close();
});

test('a text selected in a dialog is copied by key', async () => {
    const page = await application.start();
    await page.getByRole('menuitem', { name: 'Help' }).click();
    await page.getByRole('menuitem', { name: 'About' }).click();
    await page.getByRole('dialog').getByText('Build date').dblclick();
    // The selection is noted at the moment of the copy event, so the test need not read the
    // clipboard. An empty selection would leave an empty string, which the pattern below does not
    // accept.
    await page.evaluate(() => addEventListener('copy', () => (document.body.dataset.copied = String(getSelection()))));
    await page.keyboard.press('Control+C');
    await until(() => page.evaluate(() => /^\w+/.test(document.body.dataset.copied ?? '')));
});

test.runIf(process.platform === 'linux')('text is edited by keys, by the menu and by the menu of the field', async () => {
    const page = await application.start();
    const input = await ScreenInput.open();
    const [x, y] = await placeOf(page);
    input.movePointer(x! + 400, y! + 300);
    // A plain field is laid over the page, above its other content, so that editing is tested
    // apart from the fields of any view.
    await page.evaluate(() => {
        const field = document.createElement('input');
        field.id = 'field';
        field.style.cssText = 'position: fixed; left: 300px; top: 300px; z-index: 1000';
        document.body.append(field);
        field.focus();
    });
    const field = page.locator('#field');
    const press = async (...keys: string[]) => {
        for (const key of keys) await input.press(key);
    };
    // Keys from the screen reach the field some time after they are sent, so each step waits for
    // its text before the next one begins.
    const isNow = (text: string) => until(async () => (await field.inputValue()) === text, () => `The field holds "${text}"`);
    await press('a', 'b');
    await isNow('ab');
    await press('Control+a', 'Control+x');
    await isNow('');
    await press('Control+v', 'Control+v');
    await isNow('abab');
    // One undo takes back one paste only: "abab" becomes "ab", not an empty field.
    await press('Control+z');
    await isNow('ab');

    await page.getByRole('menuitem', { name: 'Edit' }).click();
    await page.getByRole('menuitem', { name: 'Paste' }).click();
    await isNow('abab');
    // The caret stands at the end after pasting, where Delete alone would remove nothing. The
    // field gets empty only if the entry chosen with "s" has selected the text.
    await press('Alt+e', 's', 'Enter', 'Delete');
    await isNow('');

    // The undo here takes back the Delete, so the whole text returns at once.
    await field.click({ button: 'right' });
    await page.getByRole('menuitem', { name: 'Undo' }).click();
    await isNow('abab');
    input.close();
});

test('a command given as soon as the menu is there is carried out when the page can', async () => {
    const page = await application.start();
    // The keys follow the start directly, without waiting for the Home tab as other tests do.
    await page.keyboard.press('Alt+h');
    await page.keyboard.press('a');
    await page.keyboard.press('Enter');
    await page.getByRole('dialog').waitFor();
});

test('a window asks each time before it closes; the last one ends the application, and what is left is the user\'s alone', async () => {
    const first = await application.start();
    await first.keyboard.press('Control+Shift+N');
    const second = await application.window(1);
    await second.getByRole('menubar').waitFor();

    // What one window says reaches the others.
    await first.getByRole('tab', { name: 'Home' }).waitFor();
    // The message is sent over a socket that the test opens inside the second window. The first
    // window already shows its Home tab, and by selecting History it shows that the message has
    // reached it.
    await second.evaluate(() => {
        const socket = new WebSocket('/messages?window=second');
        const message = { message: 'home/show-section', args: { sectionId: 'history' } };
        socket.onopen = () => socket.send(JSON.stringify([3, 'shared/simple-message', message]));
    });
    await first.getByRole('tab', { name: 'History', selected: true }).waitFor();

    // Nobody has touched the second window: it is asked all the same.
    await tryToClose(second);
    await until(() => application.windows.length === 1);

    // One whose opener has gone loads again once, not for ever.
    await first.keyboard.press('Control+Shift+N');
    const third = await application.window(1);
    await third.getByRole('menubar').waitFor();
    // The first window opened the third, so closing it leaves the third without its opener.
    await tryToClose(first);
    await until(() => application.windows.length === 1);
    // Exactly one load is awaited; the menu bar and the orderly end below show that the window is
    // usable afterwards.
    const loaded = third.waitForEvent('domcontentloaded');
    await third.keyboard.press('Control+R');
    await loaded;
    await third.getByRole('menubar').waitFor();
    await tryToClose(third);
    expect(await application.ended).toBe(0);

    // Keeps only the permission bits of the group and of others: 0o600 gives 0 and passes, 0o644
    // gives 0o044 and is reported. A file that vanished between listing and asking counts as 0
    // instead of failing the test.
    const isOpenToOthers = (name: string) => (statSync(join(application.userData, name), { throwIfNoEntry: false })?.mode ?? 0) & 0o077;
    const kept = readdirSync(application.userData, { recursive: true, encoding: 'utf8' }).filter(name => !name.startsWith('observed-browser'));
    expect(kept).toContain('storage.db');
    // Windows does not express access by these mode bits, so the check is left out there.
    if (process.platform !== 'win32') expect(kept.filter(isOpenToOthers)).toEqual([]);
});

test('Ctrl+C and a closed terminal ask for unsaved work, and Ctrl+C again ends the application at once', async () => {
    const page = await application.start();
    await page.getByRole('button', { name: 'Instruments', exact: true }).click();
    await page.getByRole('button', { name: 'History', exact: true }).click();
    await page.getByRole('button', { name: 'Add Note' }).click();
    await page.getByRole('textbox', { name: 'Note' }).pressSequentially('Fuse replaced');
    const question = page.getByRole('alertdialog', { name: 'Brivon' }).getByText('Discard the note?');
    // The note typed above is not saved, which is what makes the application ask. Answering "No"
    // has to keep the window and the note, or the question could not come a second time.
    application.signal('SIGINT');
    await question.waitFor();
    await page.getByRole('button', { name: 'No', exact: true }).click();
    await question.waitFor({ state: 'detached' });
    // What comes while the answer is on its way belongs to the question before.
    await until(() => {
        application.signal('SIGHUP');
        return question.isVisible();
    });
    // Stays undefined while the application runs. Null would be an end without an exit code, so it
    // must not be taken for "still running".
    let status: number | null | undefined;
    void application.ended.then(ended => (status = ended));
    // The question is still open and nobody answers it, so the end can only come from the repeated
    // signal.
    await until(() => {
        application.signal('SIGINT');
        return status !== undefined;
    });
    expect(status).toBe(0);
});

test('the developer tools load a window again, and do not close it', async () => {
    const page = await application.start();
    const tools = await page.context().newCDPSession(page);
    // As at Ctrl+R there, and as typed in their console.
    for (const reload of [() => tools.send('Page.reload'), () => page.evaluate('location.reload()')]) {
        const loaded = page.waitForEvent('load');
        await Promise.all([loaded, reload()]);
        await page.getByRole('menubar').waitFor();
    }
    // After two reloads the window must still close in the ordinary way and end the application
    // with status 0.
    await tryToClose(page);
    expect(await application.ended).toBe(0);
});

test('a crashed window closes alone', async () => {
    const first = await application.start();
    await first.keyboard.press('Control+Shift+N');
    const second = await application.window(1);
    await second.getByRole('menubar').waitFor();
    const crashed = second.waitForEvent('crash');
    // The navigation can't finish, because its page crashes. Its rejection is swallowed so that it
    // does not fail the test; the crash event is what counts.
    void second.goto('chrome://crash').catch(() => {});
    await crashed;
    await second.close();
    await until(() => application.windows.length === 1);
    expect(await first.getByRole('menubar').count()).toBe(1);
});

test.runIf(process.platform === 'linux')('no window of the browser stays when a crashed page leaves it its keys', async () => {
    const page = await application.start();
    const input = await ScreenInput.open();
    const [x, y] = await placeOf(page);
    input.movePointer(x! + 400, y! + 300);
    const crashed = page.waitForEvent('crash');
    void page.goto('chrome://crash').catch(() => {});
    await crashed;
    // Here the browser does act on the key, as the crashed page can't keep it from doing so.
    // Waiting for the new page first matters: there is one window before the key too, so the count
    // below would otherwise be right at once.
    const opened = page.context().waitForEvent('page');
    await input.press('Control+n');
    await opened;
    await until(() => application.windows.length === 1);
    input.close();
});

test('a crash of the browser ends the application, which says so, and loses nothing that a view remembers', async () => {
    let page = await application.start();
    await page.getByRole('menuitem', { name: 'View' }).click();
    await page.getByRole('menuitem', { name: 'History' }).click();
    await page.getByRole('tab', { name: 'History', selected: true }).waitFor();
    application.crashBrowser();
    expect(await application.ended).toBe(1);
    expect(application.output).toContain('The browser has crashed');
    // The same Application is started again on the same user data, so the selected tab must have
    // been stored before the crash.
    page = await application.start();
    await page.getByRole('tab', { name: 'History', selected: true }).waitFor();
});

test('a window loads again although the browser has lost the secret, as after a crash of its process for the network', async () => {
    const page = await application.start();
    await page.getByRole('tab', { name: 'Home' }).waitFor();
    // Clearing the cookies takes the place of the browser losing the secret.
    await page.context().clearCookies();
    const loaded = page.waitForEvent('domcontentloaded');
    await page.keyboard.press('Control+R');
    await loaded;
    await page.getByRole('tab', { name: 'Home' }).waitFor();
});

test('a window whose script could not be loaded loads again, and says so when that does not help', async () => {
    const page = await application.start();
    const home = page.getByRole('tab', { name: 'Home' });
    await home.waitFor();
    const script = /\/pages\/home\.js/;
    // Each script fails for one request only, so the next load succeeds, and the Home tab has to
    // appear without anybody pressing a button.
    for (const failing of [script, /\/pages\/home-frame\.js/]) {
        await page.route(failing, route => route.abort(), { times: 1 });
        const failed = page.waitForEvent('requestfailed', request => failing.test(request.url()));
        await page.keyboard.press('Control+R');
        await failed;
        await home.waitFor();
    }
    // Without `times` the script fails at each load, so loading again does not help and the window
    // has to show the message. The route is removed before "Try Again", which then succeeds.
    await page.route(script, route => route.abort());
    await page.keyboard.press('Control+R');
    await page.getByRole('alert').filter({ hasText: "This window can't be loaded" }).waitFor();
    await page.unroute(script);
    await page.getByRole('button', { name: 'Try Again' }).click();
    await home.waitFor();
});

test('what keeps the application from starting is told in a window, for those who see no terminal', async () => {
    // The name holds a tag on purpose: the alert must contain it letter by letter, which it would
    // not if the name were taken as markup.
    const notFolder = join(application.userData, 'not a <b>folder');
    writeFileSync(notFolder, '');
    // This `application` is never started and only lends its folder. The useless one gets a file
    // where it needs a folder, and its temporary files go where the test can find them.
    const useless = new Application({ BRIVON_USER_DATA: notFolder, TMPDIR: application.userData });
    const ended = useless.startAgain();
    const findPort = () => readdirSync(application.userData, { recursive: true, encoding: 'utf8' }).find(name => name.endsWith('DevToolsActivePort'));
    // The browser writes its port on the first line of this file. Waiting for the line break makes
    // sure that the number is complete before it is used to connect.
    await until(() => findPort() && readFileSync(join(application.userData, findPort()!), 'utf8').includes('\n'));
    const browser = await chromium.connectOverCDP(`http://127.0.0.1:${readFileSync(join(application.userData, findPort()!), 'utf8').split('\n')[0]}`);
    const page = browser.contexts()[0]!.pages()[0]!;
    await page.getByRole('alert').filter({ hasText: notFolder }).and(page.getByText('BRIVON_USER_DATA can name another one')).waitFor();
    await page.close();
    expect(await ended).toBe(1);
    // The temporary folder of the failure window must be gone once the process has ended.
    expect(readdirSync(application.userData).filter(name => name.startsWith('brivon-failure'))).toEqual([]);
    // The hook disposes of `application` only, so this second one is disposed of here.
    await useless.dispose();
});

test('the first window waits until the many rows of an older version can be found quickly', async () => {
    const path = join(application.userData, 'storage.db');
    const database = new Database(path);
    // Only the first version of the table is made, as an older application would have left it.
    database.exec(activityLogStore.declaration.versions[0] as string);
    // One row with a high id takes the place of the many rows.
    database.exec("INSERT INTO activityLog(id, date, type, message) VALUES (1000000, 1, 'activity-log/note', 'The millionth')");
    const page = await application.start();
    await page.getByRole('tab', { name: 'Home' }).waitFor();
    // Asked once and without polling, because the indexes have to be there by the time the window
    // shows its Home tab.
    expect(findMissingIndexes(database, [activityLogStore])).toEqual([]);
    database.close();
});

test('a second start joins the first and hands its project file over', async () => {
    const page = await application.start();
    // The second process has to end by itself with status 0, while the first keeps its single
    // window.
    expect(await application.startAgain()).toBe(0);
    expect(application.windows).toHaveLength(1);
    expect(application.output).toContain('[second-instance] commandLine:');
    expect(await application.startAgain('--reload-project')).toBe(0);
    await until(() => application.output.includes('[reload-project] homeWindow found: true'));
    expect(await page.getByRole('menubar').count()).toBe(1);
});

test('a window comes back where it was, also after the application was killed', async () => {
    let page = await application.start();
    const session = await page.context().newCDPSession(page);
    const { windowId } = await session.send('Browser.getWindowForTarget');
    await session.send('Browser.setWindowBounds', { windowId, bounds: { left: 70, top: 80, width: 900, height: 640 } });
    const settings = join(application.userData, '.brivon.json');
    // The height 640 in the settings file tells that the new bounds are stored. Killing the
    // application earlier would lose them.
    await until(() => existsSync(settings) && readFileSync(settings, 'utf8').includes('640'));
    await application.kill();
    page = await application.start();
    await expect.poll(() => placeOf(page)).toEqual([70, 80, 900, 640]);

    // The computer has another name now, and the display that the window was on is gone.
    await application.kill();
    // Chromium's lock is a link that names the computer and the process holding it. One with
    // another computer's name must not keep the browser from starting.
    const lock = join(application.userData, 'browser/SingletonLock');
    rmSync(lock, { force: true });
    if (process.platform !== 'win32') symlinkSync('former-name-1234', lock);
    // The stored width of the display is changed, so it no longer fits the real one. The window
    // must then open at 100,50 with 1200 by 900, not at its stored place.
    writeFileSync(settings, readFileSync(settings, 'utf8').replace('"width": 1400', '"width": 2800'));
    page = await application.start();
    await until(async () => (await placeOf(page)).join() === '100,50,1200,900');
});
