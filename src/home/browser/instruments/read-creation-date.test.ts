/*
 * Follows one creation entry through its life and asks readCreationDate at each stage. The stages
 * build on each other, so their order matters.
 */
import { afterAll, expect, test } from 'vitest';
import { activityLogStore } from '../../../history/common/activity-log-store.ts';
import { openHistoryPage } from '../../../history/browser/testing/history-page.ts';
import { readCreationDate } from './read-creation-date.ts';

const page = openHistoryPage();
afterAll(() => page.close());

test('the creation date is known as long as its row is there, also in the trash', async () => {
    const date = new Date(2026, 0, 2);
    const id = page.activityLog.log({ oid: '7', type: 'instrument/created', date });
    expect(await readCreationDate('7')).toEqual(date);
    // The entry is now in the trash, where the second query finds it.
    page.database.transaction('Delete', writer => writer.delete(activityLogStore, { id }));
    expect(await readCreationDate('7')).toEqual(date);
    // Now it is gone from there too, and both queries come back empty.
    page.activityLog.logDelete({ id }, { deletePermanently: true });
    expect(await readCreationDate('7')).toBeUndefined();
});
