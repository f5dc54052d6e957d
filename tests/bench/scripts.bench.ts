/*
 * Compares queries sent by a shortcut's script inside the application with as many sent by a bare
 * page, both to the same bench instrument. The database is prepared and closed before the
 * application starts on it. The script reports its own time through a global function that the
 * page sets just before it clicks the shortcut, and both measurements take turns so that they meet
 * the same conditions.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { delay } from '../../src/base/common/delay.ts';
import { ApplicationDatabase } from '../../src/platform/node/database/application-database.ts';
import { getInstrumentGroup } from '../../src/shortcuts/common/shortcut.ts';
import { shortcutsStore } from '../../src/shortcuts/common/shortcuts-store.ts';
import { openBareServer, openTimedPage } from './bare-server.ts';
import { startBenchInstrument } from './bench-instrument.ts';
import { addLiveInstrument, STORES } from './history-database.ts';
import { openBrowser, type PlainPage } from './plain-browser.ts';
import { serveApplication } from './serve-application.ts';
import { measureByTurns } from './times.ts';

export const name = 'Scripts';

const QUERIES = 2000;
const TURNS = 9;

/**
 * QUERIES is filled in here, while the rest runs later in the application. Acquiring and releasing
 * the connection stay outside the measured time, and each query waits for the answer to the one
 * before.
 */
const SCRIPT = `
await connection.acquire(true);
const start = performance.now();
for (let query = 0; query < ${QUERIES}; query++) await connection.query('MEAS?');
const time = performance.now() - start;
connection.release();
globalThis.timeOfScript(time);`;

export async function run() {
    const userData = mkdtempSync(join(tmpdir(), 'bench-'));
    const instrument = await startBenchInstrument();
    const id = prepareDatabase(join(userData, 'storage.db'), instrument.port);
    const application = await serveApplication(userData);
    const browser = openBrowser();
    // A bridge for the bare page: each message becomes one query on a TCP socket of its own, and
    // what comes back is passed on as it arrives. With noDelay, the small writes are not held back
    // to be joined.
    const bare = await openBareServer(page => {
        const socket = connect({ port: instrument.port, host: '127.0.0.1', noDelay: true });
        page.on('message', () => socket.write('MEAS?\n'));
        page.on('close', () => socket.destroy());
        socket.on('data', data => page.send(String(data)));
    });
    try {
        const first = await browser.open(application.address);
        await waitFor(first, 'document.querySelector("[role=menubar]")');
        const timeBare = await openTimedPage(browser, bare.address);
        // The leading slash replaces the path and query of the printed address and keeps only its
        // origin.
        const page = await browser.open(new URL(`/?show=${id}`, application.address).href);
        // Both conditions are needed: a click before the instrument is connected would measure
        // something else.
        await waitFor(page, 'document.querySelector(".shortcut-button") && document.body.innerText.includes("Connected to")');
        // The resolver is in place before the click, so the script cannot finish too early to be
        // heard.
        const runScript = () => page.evaluate<number>('new Promise(done => { timeOfScript = done; document.querySelector(".shortcut-button").click(); })');
        const timeScript = async () => {
            const time = await runScript();
            // The history has shown all, and the next run may begin.
            await delay(500);
            return time;
        };
        const [script, plain] = (await measureByTurns([timeScript, () => timeBare(QUERIES)], { warmUp: 2, rounds: TURNS })) as [number, number];
        const shown = await page.evaluate<number>('document.querySelectorAll(".answer-item").length');
        // Without answers on the screen, the label of the result would be untrue.
        if (shown === 0) throw new Error('The history shows no answers');
        // For the rates, 2000 queries in 400 ms give 2000 / 400 * 1000 = 5000 a second.
        return [
            { label: 'a query by a script with the history on the screen, against a bare page and two sockets', value: script / plain, limit: 2.5, unit: 'times' },
            { label: 'queries by a script in a second', value: (QUERIES / script) * 1000, unit: '' },
            { label: 'the same by a bare page', value: (QUERIES / plain) * 1000, unit: '' }
        ];
    } finally {
        bare.close();
        await browser.close();
        await application.close();
        await instrument.close();
        // The folder goes last, after close has waited for the application's process to end.
        rmSync(userData, { recursive: true });
    }
}

/** An instrument with a button for the script. */
function prepareDatabase(path: string, port: number): string {
    const id = addLiveInstrument(path, port);
    const database = new ApplicationDatabase(path, { stores: [...STORES, shortcutsStore] });
    const action = { type: 'javascript', data: SCRIPT } as const;
    database.table(shortcutsStore).create({ name: 'Ask often', action, groupName: getInstrumentGroup(id), showInToolbar: true });
    database.close();
    return id;
}

async function waitFor(page: PlainPage, condition: string): Promise<void> {
    // An evaluation that fails counts as "not yet". There is no time limit.
    while (!(await page.evaluate(`!!(${condition})`).catch(() => false))) await delay(50);
}
