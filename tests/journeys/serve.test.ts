/*
 * Serves the application to a Chromium started here and tries out what its user, a foreign page
 * and further starts can do with it. The tests share one browser context, one page and mostly one
 * run of the application, and build on the tabs that earlier ones left, so their order counts. A
 * small HTTP server plays another program on the same machine. Near the end the page is replaced
 * once and the application killed and served again, with the shared variables following.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { type Browser, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { describeFlow, setVariable } from '../../src/actions/common/testing/describe-flow.ts';
import { Application } from './application.ts';
import { connectTo, findSuccessful } from './attempts.ts';
import { addFirstInstrument } from './first-instrument.ts';

const application = new Application();
/**
 * One entry for each request to the foreign server, undefined where no cookie came along.
 */
const cookies: (string | undefined)[] = [];
const foreignServer = createServer((request, response) => {
    cookies.push(request.headers.cookie);
    response.setHeader('content-type', 'text/html').end('<title>Foreign</title>');
});
let browser: Browser;
let page: Page;
let address: URL;

beforeAll(async () => {
    // Port 0 lets the system choose a free one, which is asked for later.
    await new Promise<void>(resolve => foreignServer.listen(0, '127.0.0.1', resolve));
    browser = await chromium.launch({ executablePath: process.env.BRIVON_BROWSER ?? '/usr/bin/chromium', args: ['--disable-background-networking'] });
    page = await (await browser.newContext()).newPage();
    address = new URL(await application.serve());
    // This uses up the address. From here on, pages of this context get in by the plain origin.
    await page.goto(address.href);
}, 60_000);
// Tabs that nobody sees draw nothing, and their timers ring once a second.
beforeEach(() => page.bringToFront());
afterAll(async () => {
    foreignServer.close();
    // The browser is missing if the preparation failed before its launch, and the application must
    // be disposed of even then.
    await browser?.close();
    await application.dispose();
});

test('the application opens in the user\'s own browser, by an address that works once', async () => {
    await page.getByRole('menubar').waitFor();
    // The part that works once is gone from the address bar, so reloading or copying the address
    // doesn't use it again.
    expect(page.url()).toBe(`${address.origin}/`);
    await page.getByRole('tab', { name: 'Home' }).waitFor();
    const second = await page.context().newPage();
    // Refused even in the context that was let in with it.
    expect((await second.goto(address.href))!.status()).toBe(403);
    await second.close();
});

/** Runs in the foreign page. Until the window has left its first, empty document, that can be seen by anybody. */
async function lookInto(opened: Window): Promise<void> {
    // Reading the address of a window from another origin throws, and the attempt fails with it. A
    // window of the page's own origin ends the loop with its real address.
    while (opened.location.href === 'about:blank') {
        // A window that the browser has cut off from its opener reads as closed. Without this the
        // loop could wait for an address that never comes.
        if (opened.closed) throw new Error('The window is out of reach');
        await new Promise(resolve => setTimeout(resolve, 20));
    }
    // The title is within reach for the same origin only. Reading it is the whole attempt.
    void opened.document.title;
}

test.each(['127.0.0.1', 'brivon.localhost'])('a page of another program in the same browser, on %s, reaches nothing', async host => {
    const foreign = await page.context().newPage();
    await foreign.goto(`http://${host}:${(foreignServer.address() as AddressInfo).port}/`);
    const { origin } = address;
    // An element tells by events whether it was loaded, and this makes a promise of them that can
    // fail like the other attempts.
    const load = (element: string) => `new Promise((resolve, reject) => document.body.append(Object.assign(${element}, { onload: resolve, onerror: reject })))`;
    // These are source texts, as they run in the foreign page. A function is put in by its own
    // source, so it can use nothing else from here.
    const attempts = {
        read: `fetch('${origin}/start.js', { credentials: 'include' })`,
        'run code': `import('${origin}/pages/home.js')`,
        connect: connectTo(`${origin.replace('http', 'ws')}/messages`),
        'load a script': load(`Object.assign(document.createElement('script'), { src: '${origin}/start.js' })`),
        'look into a frame': `${load(`globalThis.frame = Object.assign(document.createElement('iframe'), { src: '${origin}' })`)}.then(() => frame.contentWindow.document.title)`,
        'look into a window': `(${lookInto})(open('${origin}'))`
    };
    // These must succeed. Without them, an empty result could also mean that the way of trying is
    // broken.
    const allowed = { 'nothing forbidden': `fetch('/')`, 'its own window': `(${lookInto})(open('/'))` };
    expect(await findSuccessful(foreign, { ...attempts, ...allowed })).toEqual(Object.keys(allowed));
    // Browsers keep cookies by host and not by port, so one that was set for this host would come
    // along to the foreign server. Requests without a cookie are filtered out.
    expect(cookies.filter(Boolean)).toEqual([]);
    // The attempts have opened windows of their own, which later tests would count or meet.
    for (const other of page.context().pages()) if (other !== page) await other.close();
});

test('a further start leaves it running, also when nobody reads what it says any more', async () => {
    // With "--serve" the further start ends with 1 and says why. Without it, as below, it ends
    // with 0.
    expect(await application.startAgain('--serve')).toBe(1);
    expect(application.output).toContain('Brivon is running already.');
    application.closeOutput();
    expect([await application.startAgain(), await application.startAgain()]).toEqual([0, 0]);
    // Loading anew shows that the application still answers after its output was closed.
    await page.reload();
    await page.getByRole('menubar').waitFor();
});

test('the browser zooms as in any of its tabs', async () => {
    await page.getByRole('menuitem', { name: 'View' }).click();
    expect(await page.getByRole('menuitem', { name: 'Zoom In' }).isEnabled()).toBe(false);
    await page.keyboard.press('Escape');
    // A bubbling event reaches the window last, so this listener sees whether one in the document
    // has kept the key from the browser. "false" means that the browser gets it and zooms.
    await page.evaluate(() => addEventListener('keydown', ({ key, defaultPrevented }) => (document.body.dataset[`key${key}`] = String(defaultPrevented))));
    await page.keyboard.press('Control++');
    expect(await page.evaluate(() => document.body.dataset['key+'])).toBe('false');
});

test('a further window is another tab of the browser, and begins with the Home tab alone', async () => {
    // Gives the first window a tab that the new one must not take over.
    await page.getByRole('menuitem', { name: 'View' }).click();
    await page.getByRole('menuitem', { name: 'History' }).click();
    await page.getByRole('menuitem', { name: 'File' }).click();
    // The wait begins together with the click, so the new page can't come unnoticed.
    const [opened] = await Promise.all([page.context().waitForEvent('page'), page.getByRole('menuitem', { name: 'New Window' }).click()]);
    await opened.getByRole('menubar').waitFor();
    expect(opened.url()).toBe(`${address.origin}/`);
    await opened.getByRole('tab', { name: 'Home' }).waitFor();
    // Counting doesn't wait for anything, so the Home tab has to be in front first.
    await opened.waitForFunction(() => document.title.startsWith('Home'));
    expect(await opened.getByRole('tab').count()).toBe(1);
    await opened.getByRole('menuitem', { name: 'View' }).click();
    await opened.getByRole('menuitem', { name: 'Shortcuts and Groups' }).click();
    // Each keeps its own tabs.
    for (const [shown, own, other] of [[opened, 'Shortcuts', 'History'], [page, 'History', 'Shortcuts']] as const) {
        await shown.bringToFront();
        await shown.reload();
        await shown.getByRole('tab', { name: own }).first().waitFor();
        // The window's own tab is there by now, so the tabs have been restored and one that is
        // missing isn't merely late.
        expect(await shown.getByRole('tab', { name: other }).count()).toBe(0);
    }
    await opened.close();
});

test('a simulator works, and the keyboard is the user\'s, whatever rules for frames his browser knows', async () => {
    await page.getByRole('tab', { name: 'Home' }).click();
    await addFirstInstrument(page, 'Generic', 'SCPI Instrument');
    await page.getByLabel('Interface').selectOption('WebSimulator');
    await page.getByRole('button', { name: 'Connect', exact: true }).click();
    // The simulator sits in a frame within a frame, and its button shows that both were allowed to
    // load.
    await page.frameLocator('.foreign-page iframe').frameLocator('iframe').getByRole('button', { name: 'Output 1' }).waitFor();
    const label = page.getByLabel('Label');
    await label.click();
    // The innermost frame now reaches for the focus every millisecond, while the user is in the
    // field "Label".
    await page.frames().at(-1)!.evaluate(() => void setInterval(() => document.querySelector('button')!.focus(), 1));
    // Typing begins only after the page has noticed the theft. Keys that the frame still got would
    // be missing from "mine".
    await page.getByText('it has taken the focus').first().waitFor();
    await page.keyboard.type('mine');
    expect(await label.inputValue()).toBe('mine');
});

test('a hidden tab keeps its place when tabs are moved', async () => {
    for (const name of ['History', 'Shortcuts and Groups']) {
        await page.getByRole('menuitem', { name: 'View' }).click();
        await page.getByRole('menuitem', { name }).click();
    }
    const content = page.locator('main[aria-label=History]');
    await page.getByRole('tab', { name: 'History' }).click();
    // The added block makes the tab long enough to scroll, and 500 is a place that it wouldn't
    // have by itself.
    await content.evaluate(element => {
        element.append(Object.assign(document.createElement('div'), { style: 'height: 3000px' }));
        element.scrollTop = 500;
    });
    // Brings Shortcuts before History, which is then the last tab, and out of sight.
    await page.getByRole('tab', { name: 'Shortcuts' }).dragTo(page.getByRole('tab', { name: 'History' }));
    await expect.poll(() => page.getByRole('tab').last().textContent()).toContain('History');
    await page.getByRole('tab', { name: 'History' }).click();
    // Browsers forget how far an element was scrolled when it is taken out and put in elsewhere,
    // so the place has to be kept through the move.
    expect(await content.evaluate(element => element.scrollTop)).toBe(500);
});

test('the browser asks before it leaves an unfinished note', async () => {
    await page.getByRole('tab', { name: 'History' }).click();
    // It has its first words before its editor is there.
    let load = () => {};
    // The request for the editor is held until load is called. A promise runs its function at
    // once, so load is already the real one when the route is set.
    const isAsked = new Promise<void>(resolve => (load = resolve));
    await page.route(/note-editor/, route => isAsked.then(() => route.continue()));
    await page.getByRole('button', { name: 'Add Note' }).click();
    const note = page.getByRole('textbox', { name: 'Note' });
    await note.pressSequentially('Half a thou');
    const question = page.waitForEvent('dialog');
    // The reload comes from a timer so that this call can return. Otherwise it would be caught up
    // in the question that the reload raises.
    await page.evaluate(() => void setTimeout(() => location.reload()));
    // Dismissing means staying on the page.
    await (await question).dismiss();
    // Now the editor may come and take the place of the plain text field, with the words typed so
    // far and the caret after them.
    load();
    await page.locator('textarea[aria-label=Note]').waitFor({ state: 'detached' });
    await note.pressSequentially('ght');
    // "Half a thou" from the field and "ght" from the editor have to make one text.
    expect(await note.textContent()).toBe('Half a thought');
    await page.keyboard.press('Escape');
    await page.getByRole('button', { name: 'Yes' }).click();
    await note.waitFor({ state: 'detached' });
});

test('a project that is dropped on the page gets a place of its own, where what is saved stays', async () => {
    const text = readFileSync('tests/data/projects/thermostat-dashboard.qel-project', 'utf8');
    // Runs in the page and gets the content as its argument, since nothing from here is in reach
    // there.
    const drop = (content: string) => {
        const dataTransfer = new DataTransfer();
        dataTransfer.items.add(new File([content], 'dropped.qel-project'));
        document.body.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }));
    };
    await page.evaluate(drop, text);
    const place = join(application.userData, 'kept.qel-project');
    await page.getByRole('dialog').getByRole('textbox', { name: 'Name' }).fill(place);
    await page.getByRole('button', { name: 'Keep and Open' }).click();
    await page.getByRole('tab', { name: 'kept' }).waitFor();
    // The file is kept exactly as it was dropped, not written anew in another form.
    expect(readFileSync(place, 'utf8')).toBe(text);
    // It is edited in one place at a time, and a browser lets no tab come to the front.
    const second = await page.context().newPage();
    await second.goto(address.origin);
    await second.getByRole('tab', { name: 'Home' }).click();
    await second.getByRole('button', { name: 'Open', exact: true }).click();
    await second.getByText('kept', { exact: true }).first().dblclick();
    await second.getByText('is open in another tab of your browser').waitFor();
    await second.close();
    // Nor does another one take its place.
    await page.evaluate(drop, '{}');
    await page.getByRole('dialog').getByRole('textbox', { name: 'Name' }).fill(place);
    await page.getByRole('button', { name: 'Keep and Open' }).click();
    // Even with the user's consent the file stays, because the project is open.
    await page.getByRole('alertdialog').getByRole('button', { name: 'Replace' }).click();
    await page.getByText('"kept.qel-project" is open already').waitFor();
    expect(readFileSync(place, 'utf8')).toBe(text);
    await page.getByRole('tab', { name: 'kept' }).getByTitle('Close').click();
});

test('a run leaves everything as it should be when its tab is loaded again or closed', async () => {
    const [file, log] = ['counter.qel-project', 'log.txt'].map(name => join(application.userData, name)) as [string, string];
    // Counts up about every 5 milliseconds for as long as it runs, and appends a line to the log
    // when the page closes. The log thus tells how many runs have ended properly.
    const flow = describeFlow(
        {
            start: 'Start',
            wait: { type: 'Delay', milliseconds: '5' },
            count: setVariable('count = count + 1'),
            text: { type: 'TextDashboardWidget', data: '"Count: " + count', left: 40, top: 40, width: 160, height: 32 },
            close: { type: 'OnEvent', event: 'page_close' },
            note: { type: 'FileAppend', filePath: JSON.stringify(log), content: '"closed\n"', encoding: '"utf8"' }
        },
        ['start -> wait', 'wait -> count', 'count -> wait', 'close -> note']
    );
    const general = { projectVersion: 'v3', projectType: 'dashboard' };
    // A persistent variable is written to a file beside the project, which is read further down.
    const globalVariables = [{ name: 'count', type: 'integer', defaultValue: '0', persistent: true }];
    writeFileSync(file, JSON.stringify({ settings: { general, build: {} }, variables: { globalVariables }, userPages: [{ name: 'Main', width: 240, height: 160, ...flow }] }));
    const read = (path: string) => (existsSync(path) ? readFileSync(path, 'utf8') : '');
    for (const [index, leave] of (['reload', 'close'] as const).entries()) {
        // Opened once. After the reload its tab is there again and only has to be run.
        if (index === 0) await application.startAgain(file);
        await page.getByRole('group', { name: 'Mode' }).getByRole('button', { name: 'Run' }).click();
        const text = page.getByText('Count: ');
        const count = async () => Number((await text.textContent())!.slice('Count: '.length));
        // Goes on while nobody sees the tab, whose timers are late then.
        await page.evaluate(() => {
            // The original is taken first, for the replacement calls it. A wait of 5 milliseconds
            // becomes 60,005, so the count goes on only if it doesn't depend on this timer.
            const { setTimeout } = window;
            Object.assign(window, { setTimeout: (ring: () => void, wait = 0) => setTimeout(ring, wait + 60_000) });
        });
        const first = await count();
        await expect.poll(count).toBeGreaterThan(first + 10);
        const shown = await count();
        // The browser asks before; a tab that is closed by a script isn't asked.
        const context = page.context();
        // Accepting means leaving, which lets the reload go on.
        page.once('dialog', dialog => void dialog.accept());
        // A busy browser lets go of a closed tab only when the next one is there, which goes on with its tabs all the same.
        if (leave === 'close') await page.evaluate(() => addEventListener('pagehide', () => { for (const start = Date.now(); Date.now() < start + 2000; ); }));
        // Not awaited yet: the log and the saved count have to be right while the page may still
        // be leaving, and the next tab is opened in that time.
        const left = page[leave]();
        // One line after the reload, two after the closing. A run that ended twice would add a
        // line too many, one that ended unnoticed none.
        await expect.poll(() => read(log)).toBe('closed\n'.repeat(index + 1));
        // The count goes on after it was read, so the saved one may be higher but not lower. While
        // the file is missing, the number is NaN, which fails the comparison, and the polling goes
        // on.
        await expect.poll(() => Number(/__persistentVariables": {\s*"[^"]*": (\d+)/.exec(read(`${file}-runtime-settings`))?.[1])).toBeGreaterThanOrEqual(shown);
        if (leave === 'close') {
            // The shared variable has to point to a living tab, for the tests that follow and for
            // what runs before each of them.
            page = await context.newPage();
            await page.goto(address.origin);
        }
        await left;
    }
    const tab = page.getByRole('tab', { name: 'counter' });
    await page.getByRole('group', { name: 'Mode' }).waitFor();
    await tab.getByTitle('Close').click();
    await tab.waitFor({ state: 'detached' });
});

test('tabs and panes stay where they were put when the page is loaded again, and after a restart', async () => {
    await page.getByRole('tab', { name: 'Home' }).click();
    await page.getByRole('button', { name: 'Settings' }).click();
    const splitter = page.locator('.settings-databases .flexlayout__splitter');
    // The place of the splitter stands for the whole layout of the panes.
    const place = async () => (await splitter.boundingBox())!.x;
    const first = await place();
    await splitter.hover();
    await page.mouse.down();
    await page.mouse.move(first - 60, 300, { steps: 3 });
    await page.mouse.up();
    const moved = await place();
    // Roughly is enough here. The checks after loading compare with the place that was really
    // reached.
    expect(moved).toBeLessThan(first - 40);
    await page.reload();
    await expect.poll(place).toBe(moved);
    // The browser gives back a page as it was left.
    const anew = page.waitForEvent('load');
    // A page that the browser gives back from its memory gets this event with "persisted" set.
    // Sending it by hand spares leaving the page and coming back.
    await page.evaluate(() => dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })));
    await anew;
    await expect.poll(place).toBe(moved);
    const showScrapbook = async () => {
        await page.getByRole('menuitem', { name: 'View' }).click();
        await page.getByRole('menuitem', { name: 'Scrapbook for Project Editor' }).click();
    };
    await showScrapbook();
    await page.getByRole('dialog', { name: 'Scrapbook' }).getByRole('button', { name: 'Dock to the Side' }).click();
    const side = page.getByRole('complementary', { name: 'Scrapbook' });
    await side.getByRole('button', { name: 'Close' }).click();
    await side.waitFor({ state: 'detached' });
    // A moment later the application has it as well.
    const viewState = join(application.userData, 'view-state.json');
    // The file holds this state as JSON within a JSON string, hence the backslashes, which
    // String.raw leaves as they are. It must be written before the next step, since a killed
    // application saves nothing more.
    await expect.poll(() => readFileSync(viewState, 'utf8')).toContain(String.raw`\"isVisible\":false,\"dockOption\":\"dock\"`);

    await application.kill();
    application.output = '';
    // The new run has an address of its own that works once.
    await page.goto(await application.serve());
    await expect.poll(place).toBe(moved);
    await page.getByRole('tab', { name: 'History' }).waitFor();
    await showScrapbook();
    // The panel comes back at the side without being docked again, so its place was remembered
    // although it was closed.
    await side.waitFor();
});
