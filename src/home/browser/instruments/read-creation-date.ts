import { activityLogStore } from '../../../history/common/activity-log-store.ts';
import { readHistory } from '../../../history/common/history-queries.ts';

/** When an instrument was added, as its history tells. */
export async function readCreationDate(instrumentId: string): Promise<Date | undefined> {
    return (await readDate(instrumentId, false)) ?? readDate(instrumentId, true);
}

/** The row itself may be in the trash of the history. */
async function readDate(instrumentId: string, deleted: boolean): Promise<Date | undefined> {
    const conditions = {
        storeName: activityLogStore.storeName,
        oids: [instrumentId],
        sid: null,
        deleted,
        types: ['instrument/created'],
        mediaNoteTypes: [],
        forChart: false
    };
    const { rows } = await readHistory({ conditions, from: null, before: 1, after: 0 });
    return rows[0] && (activityLogStore.format.fromValues(rows[0]).date ?? undefined);
}
