/*
 * Carries a measurement from one computer to another, each played by an application with a data
 * folder of its own. The first one finds a history that was written straight into its database;
 * parts of it go into a notebook, which is removed, brought back and exported as a file. The
 * second one gets nothing but that file, dropped on its window. The helpers work on the shared
 * `page`, which is the window started last.
 */
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { WaveformFormat } from '../../src/charts/common/samples/waveform-formats.ts';
import { activityLogStore } from '../../src/history/common/activity-log-store.ts';
import { historySessionsStore } from '../../src/history/common/history-sessions-store.ts';
import { instrumentStore } from '../../src/instrument/common/instrument-store.ts';
import { ApplicationDatabase } from '../../src/platform/node/database/application-database.ts';
import { Application } from './application.ts';

const computers: Application[] = [];
let page: Page;

async function start(fill?: (database: ApplicationDatabase) => void): Promise<Application> {
    const application = new Application();
    // Noted before it starts, so that it is also disposed of when starting fails.
    computers.push(application);
    if (fill) {
        const database = new ApplicationDatabase(join(application.userData, 'storage.db'), { stores: [instrumentStore, historySessionsStore, activityLogStore] });
        fill(database);
        // The database is filled and closed before the application starts and opens the same file.
        database.close();
    }
    page = await application.start();
    return application;
}

// `splice(0)` empties the list while handing its content over, so nothing is disposed of twice.
afterEach(() => Promise.all(computers.splice(0).map(application => application.dispose())));

/**
 * These look at `page` when they are called, so after the second start the same helpers act on the
 * second window.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const menuItem = (name: string) => page.getByRole('menuitem', { name, exact: true });
const notebook = (name: string) => page.getByRole('option', { name, exact: true });
/**
 * More than one history can be in the document at a time; those that aren't visible are left out.
 */
const items = () => page.getByRole('grid', { name: 'History' }).filter({ visible: true }).getByRole('row');
const answer = async (text: string) => {
    await page.getByRole('dialog').getByRole('textbox').last().fill(text);
    await page.keyboard.press('Enter');
};

/** A measurement: what was said, the signal that was recorded, and a chart of it. */
function measure(database: ApplicationDatabase): void {
    const oid = database.table(instrumentStore).create({ label: 'Left bench', recordHistory: true });
    const log = (type: string, message: unknown, data?: Uint8Array) =>
        database.table(activityLogStore).create({ oid, date: new Date(2024, 4, 31), type, message: typeof message === 'string' ? message : JSON.stringify(message), data });
    // The bytes behind 1000 doubles, 8 for each, which makes 8000. They must stay in step with the
    // format named in the definition below.
    const data = new Uint8Array(new Float64Array(1000).map((_, index) => Math.sin(index / 50)).buffer);
    const waveformDefinition = { samplingRate: 1000, format: WaveformFormat.FLOATS_64BIT, unitName: 'volt', label: 'Ripple', offset: 0, scale: 1 };
    log('instrument/request', 'MEAS:VOLT?');
    const id = log('instrument/file-download', { state: 'success', fileType: { mime: 'application/qel-raw' }, dataLength: data.length, waveformDefinition }, data);
    // The chart holds no samples, only the id of the entry that has them. This link is what has to
    // survive the export.
    log('instrument/chart', { waveformLinks: [{ id }] });
}

test('a measurement is picked out of the history and opened on another computer, where its instrument never was', async () => {
    const { userData } = await start(measure);
    await button('Instruments').click();
    await page.getByRole('option', { name: /Left bench/ }).dblclick();
    await items().filter({ hasText: 'MEAS:VOLT?' }).click();
    // Acts on the list that the click on the row above has brought the focus to.
    await page.keyboard.press('Control+A');
    await button('Export selected history items to notebook').click();
    await menuItem('Export to a new notebook').click();
    await answer('Load step');
    await button('Show Notebook').click();
    await items().filter({ hasText: 'MEAS:VOLT?' }).getByText('Source: Left bench').waitFor();

    await button('Remove notebook').click();
    await button('Yes').click();
    await notebook('Load step').waitFor({ state: 'detached' });
    await menuItem('Edit').click();
    // Undo has to bring back the notebook together with its items, as the chart in it is exported
    // next.
    await page.getByRole('menuitem', { name: 'Undo' }).click();
    await notebook('Load step').click();
    // The chart, which brings the signal along.
    await items().last().getByText('Ripple').waitFor();
    // Near the corner of the row, so that the click selects it and doesn't land in the chart.
    await items().last().click({ position: { x: 5, y: 5 } });
    await button('Export selected history items to notebook').filter({ visible: true }).click();
    await menuItem('Export as notebook file').click();
    const path = join(userData, 'Ripple of the left bench');
    await answer(path);
    await button('Show in Folder').waitFor();

    // Nothing is filled in this time, so this computer knows neither the instrument nor its
    // history.
    await start();
    await menuItem('View').click();
    await menuItem('Notebooks').click();
    const session = await page.context().newCDPSession(page);
    // The answer to the dialog had no extension, so the export is expected to have added this one.
    const data = { items: [], files: [`${path}.qel-notebook`], dragOperationsMask: 1 };
    // A page gets a drop only after the drag has entered and moved over it, hence three events in
    // this order.
    for (const type of ['dragEnter', 'dragOver', 'drop'] as const) await session.send('Input.dispatchDragEvent', { type, x: 400, y: 400, data });
    await button('Show Notebook').click();
    await notebook('Ripple of the left bench').and(page.locator('[aria-selected=true]')).waitFor();
    // Just the chart was selected for the export, so the second item is the signal it links to.
    await expect.poll(() => items().count()).toBe(2);
    await items().last().getByText('Ripple').waitFor();
    await items().last().getByText('Source: Left bench').waitFor();
});
