/*
 * Watches whether the application's memory grows while an instrument floods it and one of two
 * windows takes nothing in. The instrument is entered in the database before the application is
 * served, then a page sends the FLOOD command. Memory is read from the process in the first and in
 * the last minute, and the difference is what counts.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { delay } from '../../src/base/common/delay.ts';
import { startBenchInstrument } from './bench-instrument.ts';
import { addLiveInstrument } from './history-database.ts';
import { serveApplication } from './serve-application.ts';
import { median } from './times.ts';

export const name = 'An instrument that sends 50,000 lines a second, with a window that stands still';

const MINUTES = 5;
/** Memory goes up and down with what is collected: it is looked at in each of so many seconds at the end of a minute. */
const SAMPLES = 20;

export async function run() {
    const userData = mkdtempSync(join(tmpdir(), 'bench-'));
    const instrument = await startBenchInstrument();
    const id = addLiveInstrument(join(userData, 'storage.db'), instrument.port);
    const application = await serveApplication(userData);
    const browser = await chromium.launch({ executablePath: process.env.BRIVON_BROWSER ?? '/usr/bin/chromium' });
    try {
        const page = await (await browser.newContext()).newPage();
        // The script runs before those of the page, so the tab of the instrument is already saved
        // as the active one when the page first looks.
        await page.addInitScript(saved => localStorage.setItem('home/tabs', saved), JSON.stringify([{ id, active: true }]));
        await page.goto(application.address);
        const line = commandLine(page);
        await line.and(page.locator('[placeholder=""]')).waitFor();
        // The window has to stand still before the flood begins, so that it is behind from the
        // first line.
        await openStandingWindow(page, id);
        await line.fill('FLOOD');
        await line.press('Enter');
        const early = await measureMinute(application.pid);
        // The two measurements take a minute each, so three more between them make five in all.
        await delay((MINUTES - 2) * 60_000);
        const late = await measureMinute(application.pid);
        return [
            { label: 'memory after one minute', value: early, unit: 'MB' },
            { label: `more of it after ${MINUTES} minutes`, value: Math.max(late - early, 0), limit: 100, unit: 'MB' }
        ];
    } finally {
        // The folder goes last, when the application that keeps its database there has been
        // closed.
        await browser.close();
        await application.close();
        await instrument.close();
        rmSync(userData, { recursive: true });
    }
}

const commandLine = (page: Page) => page.getByLabel('Command', { exact: true });

/** It shows the same instrument, and is busy with a script that never ends. */
async function openStandingWindow(page: Page, id: string): Promise<void> {
    const other = await page.context().newPage();
    await other.goto(new URL(`/?show=${id}`, page.url()).href);
    await commandLine(other).waitFor();
    // This is not awaited, as it never ends by itself. It fails when the browser is closed, and
    // without the empty handler that rejection would be reported as unhandled.
    const endless = other.evaluate(() => {
        for (;;);
    });
    endless.catch(() => {});
}

/** What the main process has for itself at the end of the next minute, in megabytes. */
async function measureMinute(pid: number): Promise<number> {
    // 40 seconds of waiting and 20 samples a second apart fill the minute.
    await delay(60_000 - SAMPLES * 1000);
    const samples: number[] = [];
    while (samples.length < SAMPLES) {
        await delay(1000);
        // Linux gives the value in kB, so 204,800 becomes 200 MB. RssAnon leaves out pages mapped
        // from files, such as the program itself.
        samples.push(Number(/^RssAnon:\s+(\d+)/m.exec(readFileSync(`/proc/${pid}/status`, 'utf8'))![1]) / 1024);
    }
    return median(samples);
}
