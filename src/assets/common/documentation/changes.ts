import type { ProjectStore } from '../../../project/common/store/project-store.ts';

/* What all comparisons of a project with a manual share. */

/** In the order of their characters. */
export function sortByName<Entry>(entries: Entry[], nameOf: (entry: Entry) => string): void {
    const keys = new Map(entries.map(entry => [entry, nameOf(entry).toUpperCase()]));
    entries.sort((a, b) => (keys.get(a)! < keys.get(b)! ? -1 : keys.get(a)! > keys.get(b)! ? 1 : 0));
}

/** The checks wait until all has changed. */
export function inOneStep(store: ProjectStore, change: () => void): void {
    store.backgroundCheckEnabled = false;
    try {
        store.undoManager.inGroup(change);
    } finally {
        store.backgroundCheckEnabled = true;
    }
}
