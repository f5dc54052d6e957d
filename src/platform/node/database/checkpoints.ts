import { checkpoint, restartLog } from '../../common/database/databases.ts';
import type { ApplicationDatabase } from './application-database.ts';
import { isBusy } from './database-errors.ts';

/** In milliseconds. */
const INTERVAL = 200;

const PAUSE_AFTER_FAILURE = 60_000;

const MATTER = 'database log';

/** Pages in the log from which on it is worth beginning anew. */
const LONG_LOG = 2000;

/**
 * Moves what was written from SQLite's log into the database file, in a worker thread: in this one, the disk would
 * hold up everything else again and again while instruments talk.
 */
export function startCheckpoints(database: ApplicationDatabase): () => void {
    const { connection, path } = database;
    const countChanges = connection.prepare('SELECT total_changes()').pluck();
    let moved = countChanges.get();
    let isRunning = false;
    let pausedUntil = 0;

    const move = async () => {
        const changes = countChanges.get();
        if (isRunning || changes === moved || performance.now() < pausedUntil) return;
        isRunning = true;
        connection.pragma('wal_autocheckpoint = 0');
        try {
            const { log, checkpointed } = await checkpoint(path);
            moved = changes;
            database.tellTrouble(MATTER);
            // When nothing is left in the log, the next write begins it anew and waits for the disk. So a worker does that too.
            if ((checkpointed === log || log > LONG_LOG) && !database.isHeld) await database.writeInWorker(() => restartLog(path));
        } catch (error) {
            // Another program is writing: the log can grow for a while.
            if (isBusy(error) || (error as { code?: string }).code === 'closing') return;
            console.error('Moving records into the database file failed:', error);
            database.tellTrouble(MATTER, `What is recorded stays in "${path}-wal" for now, which grows. ${(error as Error).message}`);
            pausedUntil = performance.now() + PAUSE_AFTER_FAILURE;
            // Meanwhile SQLite does it at large changes, in this thread.
            connection.pragma('wal_autocheckpoint = 16000');
        } finally {
            isRunning = false;
        }
    };
    const timer = setInterval(move, INTERVAL);
    timer.unref();
    return () => clearInterval(timer);
}
