/*
 * Measures in a real browser how smoothly the history is shown. A copy of the large database gets
 * a live instrument, and the application is served from it. `measureLiveRows` lets the instrument
 * send rows and looks for the longest frame, then `measureScrolling` changes to the history tab
 * and counts late frames. The live rows come first, as their tab is the one open at the start.
 */
import { copyFileSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Locator, type Page } from 'playwright-core';
import { startBenchInstrument } from './bench-instrument.ts';
import { addLiveInstrument, historyDatabase } from './history-database.ts';
import { serveApplication } from './serve-application.ts';

export const name = 'History on the screen (1,000,000 rows)';

const SECONDS = 10;
const ROWS_BACK = 10_000;
/** Pixels per turn of the wheel. */
const STEP = 400;

export async function run() {
    const userData = mkdtempSync(join(tmpdir(), 'bench-'));
    // Started before the application, which connects the instrument on its own start and needs the
    // port by then.
    const instrument = await startBenchInstrument();
    const path = join(userData, 'storage.db');
    // The live instrument and its rows are written to this copy, so the kept database stays the
    // same from run to run.
    copyFileSync(historyDatabase(), path);
    const id = addLiveInstrument(path, instrument.port);
    const application = await serveApplication(userData);
    const browser = await chromium.launch({
        executablePath: process.env.BRIVON_BROWSER ?? '/usr/bin/chromium',
        args: ['--disable-quic', '--disable-background-networking', '--disable-component-update']
    });
    try {
        const page = await browser.newPage({ viewport: { width: 1280, height: 860 } });
        const tabs = [{ id, active: true }, { id: 'history', active: false }];
        // Runs before the scripts of the page, so the application finds the saved tabs on its
        // first load and opens the one of the live instrument.
        await page.addInitScript(saved => localStorage.setItem('home/tabs', saved), JSON.stringify(tabs));
        await page.goto(application.address);
        const longest = await measureLiveRows(page);
        const dropped = await measureScrolling(page);
        return [
            { label: `longest frame while ${SECONDS * 1000} rows come in ${SECONDS} seconds`, value: longest, limit: 50, unit: 'ms' },
            { label: `frames dropped of 100, scrolling back through ${ROWS_BACK} rows`, value: dropped, limit: 1, unit: 'frames' }
        ];
    } finally {
        // The application is closed before the folder with its database is removed.
        await browser.close();
        await application.close();
        await instrument.close();
        rmSync(userData, { recursive: true });
    }
}

async function measureLiveRows(page: Page): Promise<number> {
    const line = page.getByLabel('Command', { exact: true });
    // An empty placeholder is the sign that the line takes commands; `COUNT` is not sent earlier.
    await line.and(page.locator('[placeholder=""]')).waitFor();
    await line.fill('COUNT');
    await line.press('Enter');
    // Waits for a number of at least three digits, so that the rows are already streaming when the
    // measurement begins.
    await page.getByText(/^line \d{3,}$/).first().waitFor();
    // Timed inside the page, so that messages between test and browser do not count. The function
    // is sent there as text and cannot see `SECONDS`, which is why it is passed as an argument.
    const longest = await page.evaluate(async seconds => {
        const nextFrame = () => new Promise<number>(requestAnimationFrame);
        const start = await nextFrame();
        let longest = 0;
        for (let last = start; last - start < seconds * 1000; ) {
            const now = await nextFrame();
            longest = Math.max(longest, now - last);
            last = now;
        }
        return longest;
    }, SECONDS);
    // They were really shown as they came.
    const last = await page.getByText(/^line \d+$/).last().textContent();
    if (Number(last!.slice(5)) < SECONDS * 1000) throw new Error(`The history is behind: it shows "${last}"`);
    // Rows that kept coming would disturb the count of frames at rest.
    await line.fill('STOP');
    await line.press('Enter');
    return longest;
}

/** Per hundred frames, beyond those that a page at rest drops. The wheel is turned as fast as the page takes it. */
async function measureScrolling(page: Page): Promise<number> {
    await page.getByRole('tab', { name: 'History' }).click();
    const list = page.getByRole('grid', { name: 'History' }).and(page.locator(':visible'));
    await list.locator('[data-history-item]').first().waitFor();
    await page.waitForTimeout(1000);
    // The wheel acts on whatever is under the pointer.
    await list.hover();
    const atRest = await countLateFrames(list, 0);
    let isDone = false;
    // Not awaited here, as the count goes on in the page while the loop below turns the wheel.
    // `finally` ends that loop even if the count fails.
    const scrolling = countLateFrames(list, ROWS_BACK).finally(() => (isDone = true));
    while (!isDone) await page.mouse.wheel(0, -STEP);
    return Math.max(0, (await scrolling) - atRest);
}

/** Per hundred frames, until so many rows have gone by; their ids are numbered in order. Without rows, for five seconds. */
const countLateFrames = (list: Locator, rows: number): Promise<number> =>
    list.evaluate(async (element, rows) => {
        const nextFrame = () => new Promise<number>(requestAnimationFrame);
        const firstId = () => Number(element.querySelector<HTMLElement>('[data-history-item]')!.dataset.historyItem);
        // Older rows have lower ids: from a first row of 1,000,500, the goal for 10,000 rows is
        // 990,500.
        const goal = firstId() - rows;
        let [late, frames] = [0, 0];
        for (let last = await nextFrame(); rows ? firstId() > goal : frames < 300; frames++) {
            const now = await nextFrame();
            // At 60 frames a second one takes 16.7 ms and a missed one makes it 33.3 ms; 25 ms
            // lies between them.
            if (now - last > 25) late++;
            last = now;
        }
        return (100 * late) / frames;
    }, rows);
