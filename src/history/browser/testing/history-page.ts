import { mkdtempSync, rmSync } from 'node:fs';
import type { IncomingMessage } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import Database from 'better-sqlite3';
import { vi } from 'vitest';
import { delay } from '../../../base/common/delay.ts';
import { instrumentStore } from '../../../instrument/common/instrument-store.ts';
import { setDatabaseBackend } from '../../../platform/common/database/database-backend.ts';
import type { Store } from '../../../platform/common/database/store.ts';
import { noticesEvent, noticesService } from '../../../platform/common/database/stores-service.ts';
import { ApplicationDatabase } from '../../../platform/node/database/application-database.ts';
import { createMainBackend } from '../../../platform/node/database/main-backend.ts';
import { serveNotices } from '../../../platform/node/database/page-notices.ts';
import { serveStores } from '../../../platform/node/database/serve-stores.ts';
import { ConnectedPage } from '../../../platform/node/database/testing/connected-page.ts';
import { Pages } from '../../../platform/node/messages/pages.ts';
import { HttpRoutes } from '../../../platform/node/server/routes.ts';
import { activityLogStore } from '../../common/activity-log-store.ts';
import { indexHistory } from '../../common/history-queries.ts';
import { historySessionsStore } from '../../common/history-sessions-store.ts';
import type { ActivityLogWriter } from '../../node/activity-log-writer.ts';
import { serveHistory } from '../../node/serve-history.ts';
import { runHistoryService } from '../../node/testing/run-history-service.ts';

export interface HistoryPage {
    database: ApplicationDatabase;
    /** As the main process writes it. */
    activityLog: ActivityLogWriter;
    /** Lets each long read begin and end up to so many milliseconds later, so that they overlap as those of real threads. */
    maxReadDelay: number;
    /** Completes when the page has heard of all that was written, and has nothing left to read because of it. */
    settled(): Promise<void>;
    /** The page reads nothing until the returned function is called. */
    standStill(): () => void;
    /** How much was sent to it meanwhile. */
    readonly unread: number;
    close(): void;
}

/** The modules of the page count theirs from 1. */
const OWN_WATCHER = 1e9;

/** Longer than the page's models wait before they read, in milliseconds. */
const REACTION_TIME = 160;

/**
 * The main process and a page in one process, for tests of what pages do with the history. Call it before the modules of
 * the page are imported, with `await import(…)`.
 */
export function openHistoryPage(moreStores: Store[] = []): HistoryPage {
    const folder = mkdtempSync(join(tmpdir(), 'history-'));
    const database = new ApplicationDatabase(join(folder, 'storage.db'), { stores: [instrumentStore, historySessionsStore, activityLogStore, ...moreStores] });
    const reader = new Database(database.path, { readonly: true });
    let [begun, ended] = [0, 0];
    const runService = async (name: string, input: unknown) => {
        const { maxReadDelay } = opened;
        // The index for searches is kept in the background, all the time.
        const isCounted = name !== indexHistory.serviceName;
        if (isCounted) begun++;
        try {
            if (maxReadDelay) await delay(Math.random() * maxReadDelay);
            const answer = structuredClone(await runHistoryService(name, input, { databasePath: database.path, database: reader, writer: database.connection }));
            if (maxReadDelay) await delay(Math.random() * maxReadDelay);
            return answer;
        } finally {
            if (isCounted) ended++;
        }
    };
    setDatabaseBackend(createMainBackend(database, runService));
    const pages = new Pages();
    const routes = new HttpRoutes();
    serveStores(pages, database, runService);
    serveNotices(pages, database.notifications);
    const history = serveHistory({ pages, routes, database });

    const page = Object.assign(new ConnectedPage(pages), { fetch: (address: string, request?: RequestInit) => fetch(address, request) });
    vi.doMock('../../../platform/browser/messages/main-process.ts', () => ({ mainProcess: page, mirror: () => ({}) }));
    vi.stubGlobal('location', { search: '' });
    vi.stubGlobal('localStorage', { getItem: () => null, setItem() {} });
    vi.stubGlobal('fetch', vi.fn((address: string, request: { method?: string; body?: Blob } = {}) => answer(routes, address, request)));

    /** Notices stay in order: when the last one has come, so have all others. */
    const last = { id: 'last notice' };
    let arrived = () => {};
    database.notifications.registerSource(last);
    page.on(noticesEvent, notices => notices.some(([watcher]) => watcher === OWN_WATCHER) && arrived());
    const ready = page.client(noticesService).watch(OWN_WATCHER, last.id, null, false);
    // A short test has closed the page before the answer comes, and waits for nothing.
    ready.catch(() => {});
    const hearAll = async () => {
        await ready;
        await new Promise<void>(resolve => {
            arrived = resolve;
            database.notifications.sendMessage(last, null);
        });
    };
    const settled = async () => {
        await hearAll();
        for (let before = -1; before !== begun || ended !== begun; ) {
            before = begun;
            await delay(REACTION_TIME);
            await hearAll();
        }
    };

    const close = () => {
        page.close();
        history.close();
        reader.close();
        database.close();
        setDatabaseBackend(undefined);
        rmSync(folder, { recursive: true });
    };
    const opened: HistoryPage = {
        database,
        activityLog: history.activityLog,
        maxReadDelay: 0,
        settled,
        standStill: () => page.standStill(),
        get unread() {
            return page.waiting;
        },
        close
    };
    return opened;
}

async function answer(routes: HttpRoutes, address: string, { method = 'GET', body }: { method?: string; body?: Blob }): Promise<Response> {
    const bytes = Readable.from(body ? [Buffer.from(await body.arrayBuffer())] : []) as IncomingMessage;
    const found = await routes.answer(method, new URL(address, 'http://host'), bytes);
    return new Response((found?.body as string) ?? null, { status: found ? 200 : 404 });
}
