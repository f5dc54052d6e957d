/*
 * Checks that a stored file with three columns and the list type is recognised as a list and
 * offers to save it. The row goes through the same registry of history items as in the app.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { afterAll, expect, test } from 'vitest';
import type { FileHistoryItem } from '../../../history/browser/files/file-item.tsx';
import type { HistoryAppStore } from '../../../history/browser/model/history-owner.ts';
import { openHistoryPage } from '../../../history/browser/testing/history-page.ts';
import { activityLogStore } from '../../../history/common/activity-log-store.ts';

const page = openHistoryPage();
afterAll(() => page.close());
/**
 * Imported dynamically, because static imports would be evaluated before the page above is opened.
 */
const { createHistoryItem } = await import('../../../history/browser/model/history-items.ts');
// Imported for its effect: loading it registers the list items.
await import('./list-items.tsx');

test('a file of three columns can be saved as a list', () => {
    const message = JSON.stringify({ state: 'success', fileType: { ext: 'csv', mime: 'application/qel-list' } });
    const row = { id: '1', sid: null, oid: '1', date: new Date(0), type: 'instrument/file-download', message, deleted: false };
    const item = createHistoryItem(activityLogStore, row, new TextEncoder().encode('1,2,0.5\n1,4,0.5')) as FileHistoryItem;
    // The empty store is enough, as the instrument is used only on a click.
    expect(renderToStaticMarkup(item.renderMoreActions({} as HistoryAppStore))).toContain('Save List');
});
