import * as v from 'valibot';
import { instrumentStore } from '../../instrument/common/instrument-store.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import { describeDatabaseError } from '../../platform/node/database/database-errors.ts';
import type { NotificationSource } from '../../platform/node/database/notification-hub.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { HttpError, type HttpRoutes, readBody } from '../../platform/node/server/routes.ts';
import { activityLogStore } from '../common/activity-log.ts';
import { listHistoryIds, readHistoryData } from '../common/history-queries.ts';
import {
    HISTORY_DATA,
    historyService,
    NEW_ROWS,
    type NewRow,
    newRowSchema,
    type PurgeNotice,
    PURGES,
    sessionRemovalEvent
} from '../common/history-service.ts';
import { historySessionsStore } from '../common/history-sessions-store.ts';
import { ActivityLogWriter } from './activity-log.ts';
import { keepIndex } from './keep-index.ts';
import { purgeRows } from './purge-history.ts';
import { historyStore } from './read-history.ts';

interface Surroundings {
    pages: Pages;
    routes: HttpRoutes;
    database: ApplicationDatabase;
}

/** SQLite holds no larger value. */
const MAX_DATA_LENGTH = 999_000_000;

/** Lets pages write the history, read the bytes of its rows and remove many rows at once. */
export function serveHistory({ pages, routes, database }: Surroundings): { activityLog: ActivityLogWriter; close(): void } {
    const activityLog = new ActivityLogWriter(database);
    const purges: NotificationSource<PurgeNotice> = { id: PURGES };
    database.notifications.registerSource(purges);
    const tellPurge = (notice: PurgeNotice) => database.notifications.sendMessage(purges, notice);

    const log = ({ storeName, entry, options }: NewRow, data?: Uint8Array) =>
        database.whenWritable(() => {
            try {
                const date = entry.date === undefined ? undefined : new Date(entry.date);
                return activityLog.log({ ...entry, date, data }, options, historyStore(storeName));
            } catch (error) {
                throw describeDatabaseError(database.path, error);
            }
        });

    pages.serve(historyService, {
        log: (_page, row) => log(row),
        emptyTrash: async (_page, conditions) => {
            const { storeName, oids } = conditions;
            const ids = await listHistoryIds({ conditions: { ...conditions, deleted: true } });
            await purgeRows(database, historyStore(storeName), ids, { onlyTrash: true });
            tellPurge({ storeName, oids, sid: null, onlyTrash: true });
        },
        removeSession: async (page, sid) => {
            const ids = await listHistoryIds({ sid });
            const onProgress = (done: number) => page.emit(sessionRemovalEvent, { sid, done, all: ids.length });
            await purgeRows(database, activityLogStore, ids, { onProgress });
            if (ids.length) tellPurge({ storeName: activityLogStore.storeName, oids: [], sid, onlyTrash: false });
            await database.whenWritable(() => database.table(historySessionsStore).delete({ id: sid }, { deletePermanently: true }));
        }
    });

    routes.post(NEW_ROWS, async ({ body }) => {
        const { row, data } = splitNewRow(await readBody(body, MAX_DATA_LENGTH));
        return { type: 'text/plain', body: await log(row, data) };
    });
    routes.get(HISTORY_DATA, async ({ rest, query }) => {
        const data = await readHistoryData({ storeName: query.get('store') ?? activityLogStore.storeName, id: rest });
        return data ? { type: 'application/octet-stream', body: data } : undefined;
    });

    const releases = [followInstruments(database, tellPurge), keepIndex(database)];
    return { activityLog, close: () => releases.forEach(release => release()) };
}

function splitNewRow(body: Buffer): { row: NewRow; data: Uint8Array } {
    const lineEnd = body.indexOf('\n');
    try {
        return { row: v.parse(newRowSchema, JSON.parse(body.toString('utf8', 0, lineEnd))), data: body.subarray(lineEnd + 1) };
    } catch (error) {
        throw new HttpError(400, `The new row is malformed: ${(error as Error).message}`);
    }
}

/** What belongs to an instrument goes with it when it is removed for good. */
function followInstruments(database: ApplicationDatabase, tellPurge: (notice: PurgeNotice) => void): () => void {
    const { unwatch } = instrumentStore.watch(
        {
            createObject() {},
            updateObject() {},
            deleteObject: ({ id }, _op, { deletePermanently }) => {
                if (id === undefined || !deletePermanently) return;
                removeRowsOf(id).catch(error => console.error('Removing the history of an instrument failed:', error));
            }
        },
        { skipInitialQuery: true }
    );
    const removeRowsOf = async (oid: string) => {
        await purgeRows(database, activityLogStore, await listHistoryIds({ oid }));
        tellPurge({ storeName: activityLogStore.storeName, oids: [oid], sid: null, onlyTrash: false });
    };
    return unwatch;
}

