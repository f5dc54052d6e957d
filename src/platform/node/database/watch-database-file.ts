import { statSync } from 'node:fs';
import { stat } from 'node:fs/promises';

/** In milliseconds. */
const INTERVAL = 1000;

/**
 * Tells when the file that is open isn't found under its name any more, or another one is, and when it is back. SQLite goes on
 * writing to it, but nobody will find that.
 */
export function watchDatabaseFile(path: string, onChange: (isThere: boolean) => void): () => void {
    const opened = statSync(path, { bigint: true, throwIfNoEntry: false });
    let isThere = true;
    const look = async () => {
        const found = await stat(path, { bigint: true }).catch((error: NodeJS.ErrnoException) => (error.code === 'ENOENT' ? undefined : opened));
        const isOpened = found !== undefined && found.ino === opened?.ino && found.dev === opened.dev;
        if (isOpened !== isThere) onChange((isThere = isOpened));
    };
    const timer = setInterval(() => void look(), INTERVAL);
    timer.unref();
    return () => clearInterval(timer);
}
