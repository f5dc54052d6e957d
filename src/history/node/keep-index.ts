import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import { indexHistory } from '../common/history-queries.ts';
import { dropLaterIndex } from './search-index.ts';

/** The first views come before the index. */
const START_DELAY = 3000;

/** How often new rows are taken over. */
const INTERVAL = 1000;

/** Between two steps, other work gets the threads. */
const PAUSE = 20;

const AFTER_FAILURE = 60_000;

const MATTER = 'history index';

/** Entries that are removed at once, so that the main process isn't held up. */
const BATCH = 1000;

/** Lets worker threads build the full-text index of the history and keep it current. Answers the way to stop. */
export function keepIndex(database: ApplicationDatabase): () => void {
    const { connection, path } = database;
    if (path === ':memory:') return () => {};
    dropLaterIndex(path, connection);
    const countWrites = connection.prepare('SELECT total_changes()').pluck();
    const forget = connection.prepare(
        `DELETE FROM activityLogChanges WHERE number IN (SELECT number FROM activityLogChanges WHERE number <= ? ORDER BY number LIMIT ${BATCH})`
    );
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isStopped = false;
    let indexed: unknown;
    let hasFailed = false;

    const step = async (): Promise<number> => {
        const writes = countWrites.get();
        if (writes === indexed) return INTERVAL;
        const { isComplete, change } = await indexHistory(null);
        const isForgotten = await database.whenWritable(() => isStopped || forget.run(change).changes < BATCH);
        if (!isComplete || !isForgotten) return PAUSE;
        indexed = writes;
        hasFailed = false;
        database.tellTrouble(MATTER);
        return INTERVAL;
    };
    const tellFailure = (error: Error) => {
        console.error('The history can\'t be indexed for searching:', error);
        // Another program may have had the file for a moment.
        if (hasFailed) database.tellTrouble(MATTER, `Searching the history takes longer for now: its index can't be kept. ${error.message}`);
        hasFailed = true;
    };
    const goOn = (wait: number) => {
        timer = setTimeout(() => {
            step().then(goOn, error => {
                if (!isStopped) tellFailure(error);
                goOn(AFTER_FAILURE);
            });
        }, wait);
        timer.unref();
        if (isStopped) clearTimeout(timer);
    };
    goOn(START_DELAY);
    return () => {
        isStopped = true;
        clearTimeout(timer);
    };
}
