/*
 * Runs shortcuts in the page of a started application and checks them from three sides: the rows
 * of the activity log, the messages that reached the bench, and the dialogs and toasts in the
 * page. One application serves all tests, so a test that leaves a dialog open, a shortcut running
 * or the instrument disconnected disturbs those after it. Tests of something that goes on keep the
 * promise of `run`, act on the page meanwhile and await it at the end. Rows can arrive after a run
 * has ended, which is why they are mostly polled.
 */
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import type { IShortcut } from '../../../shortcuts/common/shortcut.ts';
import type { TestTab } from '../testing/shortcuts-page.tsx';
import { startTestApplication } from '../testing/test-application.ts';

/**
 * Exists in the page, not in this process. Functions given to `evaluate` run over there, so they
 * can use `tab` but no variables of a test; those have to be passed as arguments.
 */
declare const tab: TestTab;

let application: Awaited<ReturnType<typeof startTestApplication>>;

beforeAll(async () => void (application = await startTestApplication()), 60_000);
afterAll(() => application.close());
// Tests count and slice these messages, so each one starts with an empty array.
beforeEach(() => void (application.bench.messages.length = 0));

/**
 * `evaluate` hands over a single argument, hence the tuple. The promise settles when tab.run does,
 * which for a shortcut that asks something is after the answer.
 */
const run = (type: IShortcut['action']['type'], data: string, more: Partial<IShortcut> = {}) =>
    application.page.evaluate(([type, data, more]) => tab.run({ type, data }, more), [type, data, more] as const);

const rows = (type: string): { message: string; data: Buffer | null }[] =>
    application.database.connection.prepare('SELECT message, data FROM activityLog WHERE type = ? ORDER BY id').all(type) as never;
const lastRun = () => JSON.parse(rows('instrument/script').at(-1)!.message);

/** The page may still be writing when a run has ended. */
const expectRun = (expected: object) => expect.poll(lastRun).toEqual({ name: 'Test', type: 'JavaScript', done: true, ...expected });

/**
 * Gives the lock back at once, so that asking leaves nothing held. There is no false: a lock that
 * can't be had makes this reject or wait until the test times out.
 */
const isLockFree = () => application.page.evaluate(() => tab.instrument.connection.acquire(true).then(() => (tab.instrument.connection.release(), true)));

/** A failed script opens the dialog of its shortcut. */
async function closeErrorDialog(): Promise<void> {
    // The alert is awaited before Escape, which would otherwise be pressed before there is a
    // dialog to close. Waiting until it is detached keeps the next test from finding the old one.
    const dialog = application.page.getByRole('dialog');
    await dialog.getByRole('alert').waitFor();
    await application.page.keyboard.press('Escape');
    await dialog.waitFor({ state: 'detached' });
}

/** Goes on for long: each piece holds one byte. */
const UPLOAD = JSON.stringify({
    sourceData: 'x'.repeat(100_000),
    destinationFileName: 'long.txt',
    startCommandTemplate: 'MMEM:DOWN:FNAM <file>',
    sendChunkCommandTemplate: 'MMEM:DOWN:DATA <chunk>',
    chunkSize: 1
});

describe('JavaScript', () => {
    // Each body returns the value that is expected as the parameters of the run. The loose script
    // counts n from 20 over 21 to 22; in the row about modules, 8 is the number of arguments,
    // followed by the joined keys of `storage`.
    it.each([
        ['answers of a query are there when it resolves', `return await connection.query('*IDN?');`, expect.stringContaining('Simulated')],
        ['undeclared names may be set, as in any loose script', `n = 20; while (n < 22) n++; return n;`, 22],
        ['modules stand in their order', `return Object.keys(arguments).length + Object.keys(storage).join();`, '8getItem,setItem'],
        ['units are written by their names', `return format.voltage(0.012) + validators.required({}, 'a')`, '12mVPlease fill out this field.'],
        ['the instrument shows its properties', `return instrument.properties;`, {}],
        ['storage remembers', `storage.setItem('a', [1]); return [storage.getItem('a'), storage.getItem('b', 2)];`, [[1], 2]]
    ])('%s', async (_, code, parameters) => {
        // The wrapper lets a body use `return`, and `apply` hands the script's own arguments on,
        // so that `arguments` means the same inside it.
        await run('javascript', `session.scriptParameters = await (async function () { ${code} }).apply(null, arguments);`);
        await expectRun({ parameters });
    });

    it('fails when a row that it adds can not be written, also when it does not wait for it', async () => {
        // The message is an object, and the result of `add` is not awaited; the run must still end
        // with an error that names the field.
        await run('javascript', `session.add({ type: 'activity-log/note', message: { text: 'a' } });`);
        await expectRun({ error: expect.stringContaining('message') });
    });

    it('hears of time-outs when they are over, however many there are', async () => {
        // Measures how long a time-out of 100 ms really takes to be heard of. Taking the smallest
        // of the last three forgives one or two slow ones, but not a delay that has grown over the
        // ten rounds.
        const ask = `const begin = performance.now(); await connection.query('SIM:SIL?', { timeout: 100 }).catch(() => {}); times.push(performance.now() - begin);`;
        await run('javascript', `const times = []; for (let i = 0; i < 10; i++) { ${ask} } session.scriptParameters = Math.min(...times.slice(-3)) < 1000;`);
        await expectRun({ parameters: true });
    });

    it('can show any value', async () => {
        await run('javascript', `notify.info({ volts: [5] }); notify.info('a text');`);
        for (const text of ['{"volts":[5]}', 'a text']) await application.page.locator('.toast').getByText(text, { exact: true }).waitFor();
    });

    it('gives the bytes of a block at once', async () => {
        // The last byte, at index 299, is expected to be 299 % 251 = 48, so a block that is cut
        // short or shifted by one is noticed.
        await run('javascript', `const { data } = await connection.query('SIM:BLOC? 300'); session.scriptParameters = [data.length, data[299]];`);
        await expectRun({ parameters: [300, 299 % 251] });
    });

    // Places are line and column, counted from 1. In the first row `nothing` follows two spaces in
    // the second line: [2, 3]. In the second, `query` follows two line breaks and the 17
    // characters of "await connection.": [3, 18]. A thrown text carries no stack, so no place is
    // expected for it.
    it.each([
        ['a line of its own', 'let a = 1;\n  nothing();', 'nothing is not defined', [2, 3]],
        ['a refused request', `\n\nawait connection.query('SIM:SIL?', { timeout: 50 });`, 'Timeout while executing query: SIM:SIL?', [3, 18]],
        ['a request of a script that waited before', `await connection.query('*IDN?');\nawait connection.query('SIM:SIL?', { timeout: 50 });`, 'Timeout while executing query: SIM:SIL?', [2, 18]],
        ['a word out of place', 'let a = 1;\nlet let b;', 'let is disallowed as a lexically bound name', [2, 5]],
        ['a missing end', 'if (1) {\n', expect.stringMatching(/Unexpected/), [2, 1]],
        ['parameters without a text', `let count = 1n;\nsession.scriptParameters = count;`, 'Do not know how to serialize a BigInt', [2, 1]],
        ['a plain text', `throw 'no luck';`, 'no luck', undefined]
    ])('shows where it failed: %s', async (_, code, message, place) => {
        await run('javascript', code);
        await expectRun({ error: message });
        const dialog = application.page.getByRole('dialog');
        // The logged error is looked for, not `message`, which may be a matcher instead of a text.
        await dialog.getByRole('alert').getByText(lastRun().error).waitFor();
        if (place) {
            // The editor marks the line of the cursor in its gutter, which shows where the dialog
            // has opened the script.
            const line = dialog.locator('.cm-lineNumbers .cm-activeLineGutter');
            await expect.poll(() => line.textContent()).toBe(String(place[0]));
        }
        await closeErrorDialog();
    });

    it('stays as it was edited while it ran, when that run fails', async () => {
        const { page } = application;
        // Ends by its own error after the stop, not by "Stopped", so it is treated as a failed
        // script and not as a stopped one.
        const done = run('javascript', `while (!session.isStopped) await new Promise(done => setTimeout(done, 5)); throw new Error('Too late');`);
        await page.waitForFunction(() => tab.isShorcutRunning());
        await page.evaluate(async () => {
            const { id } = [...tab.shortcutsStore.shortcuts.values()].at(-1)!;
            await tab.shortcutsStore.updateShortcut({ id, action: { type: 'javascript', data: 'edited' } });
        });
        // The edit must be in the store before the script fails: executeShortcut compares the
        // stored code with the code that ran, and opens the dialog when they are still equal.
        await page.waitForFunction(() => [...tab.shortcutsStore.shortcuts.values()].at(-1)!.action.data === 'edited');
        await page.evaluate(() => tab.stopActiveShortcut());
        await done;
        await page.locator('.toast').getByText('Too late').waitFor();
        // `count` doesn't wait, so it is asked after the toast, when the failure has already been
        // shown.
        expect(await page.getByRole('dialog').count()).toBe(0);
    });

    it('is not lost by Escape or a press beside the dialog while it is mended', async () => {
        const { page } = application;
        await run('javascript', 'nothing();');
        const code = page.getByRole('dialog').getByRole('textbox', { name: 'Action code' });
        await code.click();
        await page.keyboard.type('let ');
        // Either way of leaving brings up a question, and "No" has to lead back to the code with
        // the typed text still there.
        for (const leave of [() => page.keyboard.press('Escape'), () => page.mouse.click(5, 5)]) {
            await leave();
            await page.getByRole('button', { name: 'No', exact: true }).click();
        }
        expect(await code.textContent()).toContain('let ');
        await page.getByRole('button', { name: 'Cancel' }).click();
        await code.waitFor({ state: 'detached' });
    });

    it('releases the lock of a script that failed, and of one that has ended when its last request is answered', async () => {
        // With `await` the script fails while it holds the lock, without it while the lock is
        // still being asked for.
        for (const wait of ['await', '']) {
            await run('javascript', `${wait} connection.acquire(true); throw new Error('stop');`);
            await closeErrorDialog();
            expect(await isLockFree()).toBe(true);
        }
        // The script ends before its first answer is there, and the callback then asks once more.
        // The messages below are compared without polling: when isLockFree comes back, both
        // requests must have gone out.
        await run('javascript', `await connection.acquire(true); connection.query('SIM:SLOW? 300').then(() => connection.query('*IDN?'));`);
        expect(await isLockFree()).toBe(true);
        expect(application.bench.messages.slice(-2)).toEqual(['SIM:SLOW? 300', '*IDN?']);
    });

    // None of these looks at session.isStopped, so stopping has to end them from outside. The
    // upload has 100,000 pieces of one byte and is far from done when the stop comes; the last
    // script swallows each failure and asks again.
    it.each([
        ['waits for what never comes', `await new Promise(() => {});`],
        ['waits for an answer that never comes', `await connection.query('SIM:SIL?');`],
        ['asks under the lock again and again', `await connection.acquire(true); while (true) await connection.query('VOLT?');`],
        ['sends a file', `await new Promise((done, failed) => connection.upload({ ...instrument.defaultFileUploadInstructions, ...${UPLOAD} }, done, failed));`],
        ['goes on whatever fails', `while (true) await connection.query('VOLT?').catch(() => {});`]
    ])('ends when it is stopped, though it %s', async (_, code) => {
        const done = run('javascript', code);
        await application.page.waitForFunction(() => tab.isShorcutRunning());
        await application.page.evaluate(() => tab.stopActiveShortcut());
        await done;
        await expectRun({ error: 'Stopped' });
        expect(await isLockFree()).toBe(true);
        // From here on nothing but the new command may reach the bench; a request left over from
        // the stopped script would show up in the slice.
        const { length } = application.bench.messages;
        await run('scpi-commands', 'VOLT 1');
        await expect.poll(() => application.bench.messages.slice(length)).toEqual(['VOLT 1']);
    });

    it('leaves the upload of somebody else alone when it is stopped', async () => {
        const upload = `connection.upload({ ...instrument.defaultFileUploadInstructions, ...${UPLOAD} })`;
        // Passed as text because the code is put together from strings. The braces keep
        // `instrument` and `connection` from becoming global names of the page.
        await application.page.evaluate(`{ const { instrument } = tab; const { connection } = instrument; ${upload}; }`);
        // Counts from the moment of the call: more than ten further messages show that the upload
        // is still being sent. It is asked before the script and again after the stop.
        const isGoingOn = () => {
            const { length } = application.bench.messages;
            return expect.poll(() => application.bench.messages.length).toBeGreaterThan(length + 10);
        };
        await isGoingOn();
        // The flag is set once the script has asked for an upload of its own, so the stop hits a
        // script that has one waiting.
        const done = run('javascript', `${upload}; globalThis.hasAsked = true; await new Promise(() => {});`);
        await application.page.waitForFunction(() => 'hasAsked' in globalThis);
        await application.page.evaluate(() => tab.stopActiveShortcut());
        await done;
        await isGoingOn();
        // Without this the long upload would go on into the following tests.
        await application.page.evaluate(() => tab.instrument.connection.abortLongOperation());
    });

    it('leaves the window free when its instrument is gone and it asks all the same', async () => {
        // The loop catches whatever fails. If each query were refused at once without a
        // connection, it would turn in microtasks alone, and the page could neither see the
        // disconnection nor carry out the stop.
        const done = run('javascript', `while (true) { try { await connection.query('VOLT?'); } catch {} }`);
        await application.page.waitForFunction(() => tab.isShorcutRunning());
        application.connection.disconnect();
        await application.page.waitForFunction(() => !tab.instrument.isConnected);
        await application.page.evaluate(() => tab.stopActiveShortcut());
        await done;
        await expectRun({ error: 'Stopped' });
        application.connection.connect();
        // Shortcuts are refused while the instrument is not connected, so the next test must not
        // start earlier.
        await application.page.waitForFunction(() => tab.instrument.isConnected);
    });

    it('does not keep an output from being switched off', async () => {
        const done = run('javascript', `await connection.acquire(true); await connection.query('SIM:SIL?');`);
        // Once this query has arrived, the script holds the lock and waits for an answer that
        // doesn't come.
        await expect.poll(() => application.bench.messages.at(-1)).toBe('SIM:SIL?');
        // Both are commands without a question and on one line, which executeShortcut sends past a
        // running shortcut instead of refusing them.
        for (const [type, command] of [['scpi-commands', 'OUTP OFF'], ['commands', 'VOLT 0']] as const) {
            await run(type, command);
            await expect.poll(() => application.bench.messages.at(-1)).toBe(command);
        }
        await application.page.evaluate(() => tab.stopActiveShortcut());
        await done;
    });

    it('is told what the samples of a chart can be', async () => {
        // The first chart names an unknown format, the second passes the whole answer where its
        // `data` belongs. The errors are expected to tell what would have been right.
        for (const [options, error] of [
            [`{ data: 'a', format: 9 }`, /format 9\..* 1 = 32-bit float, 2 = /],
            [`{ data: await connection.query('HCOP:SDUM:DATA?') }`, /the "data" of its answer/]
        ] as const) {
            await run('javascript', `await connection.acquire(true); session.addChart(${options});`);
            await expectRun({ error: expect.stringMatching(error) });
            await closeErrorDialog();
        }
    });

    it('adds charts and takes its own row away', async () => {
        const count = rows('instrument/script').length;
        // The backslashes are doubled so that the escapes are resolved in the page. The two
        // characters become the bytes 1 and 255, the array adds 3, which makes a dataLength of 3.
        await run('javascript', `session.addChart({ data: ['\\x01\\xff', new Uint8Array([3])], unitName: 'Volt' }); session.deleteScriptLogEntry();`);
        await expect.poll(() => rows('instrument/script').length).toBe(count);
        const chart = rows('instrument/file-download').at(-1)!;
        expect([...chart.data!]).toEqual([1, 255, 3]);
        expect(JSON.parse(chart.message)).toMatchObject({ state: 'success', waveformDefinition: { format: 2, unitName: 'volt' }, dataLength: 3 });
    });
});

describe('commands', () => {
    it('of SCPI are sent as one text, others line by line with a pause', async () => {
        await run('scpi-commands', 'VOLT 1\nCURR 1');
        // What went to the instrument is recorded a moment later.
        const requests = () => rows('instrument/request').map(({ message }) => message);
        await expect.poll(() => requests().at(-1)).toBe('VOLT 1\nCURR 1');
        const start = Date.now();
        await run('commands', ' VOLT 2 \nVOLT 3');
        // Two lines have one pause between them, so the run can't be over sooner than that; the
        // blanks around "VOLT 2" are gone in the log.
        expect(Date.now() - start).toBeGreaterThan(990);
        await expect.poll(() => requests().slice(-2)).toEqual(['VOLT 2', 'VOLT 3']);
        expect(await isLockFree()).toBe(true);
    });
});

// Neither shortcut counts as urgent, one because it asks and the other because it has two lines.
// So both wait behind the silent query, while "VOLT 0" overtakes them.
it.each<[string, IShortcut['action']['type'], string]>([
    ['that also asks', 'scpi-commands', 'VOLT 12;VOLT?'],
    ['of several lines', 'commands', 'VOLT 2\nVOLT 12']
])('a shortcut %s sets nothing after a later command, and says so', async (_, type, data) => {
    const { bench, page } = application;
    const silent = page.evaluate(() => tab.instrument.connection.query('SIM:SIL?').catch(() => {}));
    await expect.poll(() => bench.messages).toContain('SIM:SIL?');
    const done = run(type, data);
    // "VOLT 0" must come later than the shortcut, or there would be nothing for it to overtake.
    await page.waitForFunction(() => tab.isShorcutRunning());
    await run('scpi-commands', 'VOLT 0');
    await expect.poll(() => bench.messages).toContain('VOLT 0');
    await page.evaluate(() => tab.instrument.connection.giveUp());
    await Promise.all([silent, done]);
    // Both cases show the same text, and the toast of the first may still be there; `last` keeps
    // the locator from matching two.
    await page.locator('.toast').getByText('Test: Not sent: "VOLT 0" came later and has gone before it').last().waitFor();
    expect(bench.messages.filter(message => message.startsWith('VOLT'))).toEqual(['VOLT 0']);
});

describe('a shortcut does not run', () => {
    let page: Page;
    // Set before each test because the body of `describe` runs before beforeAll has started the
    // application.
    beforeEach(() => void (page = application.page));
    const answer = (name: string) => page.getByRole('button', { name, exact: true }).click();
    // Stands for the missing assertions in the tests below: whatever they do, no message may have
    // reached the bench.
    afterEach(() => expect(application.bench.messages).toEqual([]));

    it('for MicroPython, which the instrument itself runs', () => run('micropython', 'x'));

    it('when the user says no', async () => {
        const done = run('scpi-commands', 'VOLT 1', { requiresConfirmation: true });
        await page.getByText('Do you want to execute "Test" shortcut?').waitFor();
        await answer('No');
        await done;
    });

    it('out of a file, before the user has agreed once', async () => {
        // The shortcut's own key is Enter, and the same key pressed at the question must not count
        // as agreement.
        const more = { source: '/home/me/Downloads/tools.db', keybinding: 'enter' };
        const refused = run('scpi-commands', 'VOLT 1', more);
        await page.getByText('Run "Test"? This shortcut came with "/home/me/Downloads/tools.db".').waitFor();
        await page.keyboard.press('Enter');
        await refused;
        const agreed = run('javascript', 'session.scriptParameters = 7;', more);
        await page.getByText('can do all that you can').waitFor();
        await answer('Run, and trust the whole file');
        await agreed;
        await expectRun({ parameters: 7 });
        const sources = application.database.connection.prepare('SELECT DISTINCT source FROM "shortcuts/shortcuts"').pluck();
        // `pluck` gives bare values. A single null means that no stored shortcut names a file any
        // more, not just the one that was run.
        expect(sources.all()).toEqual([null]);
    });

    it('while another one runs, which can be asked to stop', async () => {
        const first = run('javascript', 'while (!session.isStopped) await new Promise(done => setTimeout(done, 5));');
        await page.waitForFunction(() => tab.isShorcutRunning());
        // Has to be a question: "VOLT 1" would be urgent and go out although another shortcut
        // runs.
        const second = run('scpi-commands', 'VOLT?');
        await page.getByText('Shortcut is running!').waitFor();
        await answer('OK');
        await second;
        await page.evaluate(() => tab.stopActiveShortcut());
        await first;
        // Other keys would make the comparison fail, so this run has ended with neither an error
        // nor parameters.
        await expectRun({});
    });

    it('without a connection', async () => {
        // The connection is not restored here, so tests that need it have to stand before this
        // one.
        application.connection.disconnect();
        await page.waitForFunction(() => !tab.instrument.isConnected);
        const done = run('scpi-commands', 'VOLT 1');
        await page.getByText('Not connected to the instrument.').waitFor();
        await answer('OK');
        await done;
    });
});
