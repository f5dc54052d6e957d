import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { newAxesLines } from '../../../charts/common/new-axes-lines.ts';
import { activityLogStore } from '../../common/activity-log-store.ts';
import { type HistoryPage, openHistoryPage } from '../testing/history-page.ts';

let page: HistoryPage;
beforeAll(() => {
    page = openHistoryPage();
    vi.doMock('../../../charts/browser/axes/text-width.ts', () => ({ labelWidth: () => 10 }));
});
afterAll(() => page.close());

test('a chart from elsewhere that asks for billions of lines has no more than can be told apart', async () => {
    const { Waveform } = await import('./waveform-item.tsx');
    const divisions = { horizontal: 1e9, vertical: 1e9 };
    const axesLines = { ...newAxesLines(), type: 'fixed', majorSubdivision: divisions, minorSubdivision: divisions };
    const message = JSON.stringify({ viewOptions: { axesLines } });
    const item = new Waveform(activityLogStore, { id: '1', sid: null, oid: '1', date: new Date(0), type: 'instrument/file-download', message, deleted: false });
    expect(item.createChartsController('preview').xAxisController.ticks.length).toBeLessThan(200_000);
    item.dispose();
});
