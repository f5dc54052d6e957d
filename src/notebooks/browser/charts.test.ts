/*
 * Checks how a chart that is kept in a notebook finds the waveforms it links to, with rows put
 * straight into the tables of a page database and the chart loaded through the store of notebook
 * items.
 */
import { when } from 'mobx';
import { afterAll, expect, test } from 'vitest';
import { openHistoryPage } from '../../history/browser/testing/history-page.ts';
import type { MultiWaveform } from '../../history/browser/charts/multi-waveform-item.tsx';
import { itemsStore, notebookItemSourcesStore, notebooksStore } from '../common/notebook-stores.ts';

const page = openHistoryPage([notebooksStore, notebookItemSourcesStore, itemsStore]);
/**
 * These modules are loaded only after the page is open; a static import would be evaluated before
 * the call that opens it.
 */
const { getHistoryItemById } = await import('../../history/browser/model/history-items.ts');
await import('../../history/browser/charts/multi-waveform-item.tsx');
afterAll(() => page.close());

test('in place of a waveform that was deleted from its notebook, a chart shows nothing of the history', async () => {
    const row = (id: number) => `(${id}, 1, 1, 'instrument/file-download', '{"state":"success","fileType":{"mime":"application/qel-raw"}}', 0)`;
    page.database.connection.exec(`
        INSERT INTO activityLog(id, date, oid, type, message, deleted) VALUES ${[1, 2, 90].map(row).join()};
        INSERT INTO "notebook/items"(id, date, oid, type, message, deleted) VALUES ${row(2)},
            (3, 1, 1, 'instrument/chart', '{"waveformLinks":[{"id":"1"},{"id":"2"},{"id":"90"}]}', 0)`);
    const chart = (await getHistoryItemById(itemsStore, '3')) as MultiWaveform;
    await when(() => chart.linkedWaveforms.length > 0);
    // All three linked ids exist in the history. Id 2 also has a copy in the notebook, and the
    // copy wins. Ids 1 and 90 have none: 90 still comes from the history, while 1, below the
    // chart's own id 3, counts as missing.
    expect(chart.linkedWaveforms.map(({ waveform }) => [waveform.store.storeName, waveform.id])).toEqual([['notebook/items', '2'], ['activityLog', '90']]);
    expect(chart.missingCount).toBe(1);
    chart.dispose();
    await page.settled();
});
