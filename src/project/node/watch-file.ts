import { type FSWatcher, watch } from 'node:fs';
import { basename, dirname } from 'node:path';

/** Whoever writes a file in parts is given this time to go on, in milliseconds. */
const QUIET = 100;

/** Watches the folder: a file that is replaced by a new one would be lost from sight. Without the folder nothing is told. */
export function watchFileChanges(path: string, onChange: () => void): () => void {
    let timer: NodeJS.Timeout | undefined;
    let watcher: FSWatcher | undefined;
    try {
        watcher = watch(dirname(path), (_event, name) => {
            if (name !== null && name !== basename(path)) return;
            clearTimeout(timer);
            timer = setTimeout(onChange, QUIET);
        });
        watcher.on('error', error => console.warn(`${path} is watched no more:`, error));
    } catch (error) {
        console.warn(`${path} can't be watched:`, error);
    }
    return () => {
        clearTimeout(timer);
        watcher?.close();
    };
}
