/*
 * Keeps texts by key in one object in memory, which is filled from a JSON file at the start and is
 * what counts from then on. Pages get it once through a mirror; changes, from here or from a page
 * through the service, alter it in place and then ask `KeptFile` to write it whole. A damaged file
 * is put aside and told, and the state starts empty.
 */
import { join } from 'node:path';
import { putAside, readOwnFile } from '../../../base/node/own-files.ts';
import { keptViewState, keptViewStateService } from '../../common/settings/kept-view-state.ts';
import type { Notices } from '../messages/notices.ts';
import type { Pages } from '../messages/pages.ts';
import { KeptFile } from './kept-file.ts';

export const viewStatePath = (userDataFolder: string): string => join(userDataFolder, 'view-state.json');

export interface KeptViewState {
    /**
     * The live object: what `keep` changes later shows in it.
     */
    readonly texts: Readonly<Record<string, string>>;
    /** Null removes the text. */
    keep(key: string, text: string | null): void;
    /** Completes when the file holds everything. */
    saved(): Promise<void>;
}

/** Keeps what views remember in a file. */
export function keepViewState(pages: Pages, userDataFolder: string, notices: Notices): KeptViewState {
    const path = viewStatePath(userDataFolder);
    const texts = readTexts(path, notices);
    // Later changes are for pages that start after them: the others need not be told.
    pages.mirror(keptViewState).change({ texts });
    // Comes after reading, as the constructor takes the text of that moment for what the file
    // holds.
    const file = new KeptFile(path, () => JSON.stringify(texts), {
        matter: 'unsaved view state',
        kind: 'warning',
        text: "What you open and arrange can't be kept for the next start."
    });
    file.notices = notices;
    const keep = (key: string, text: string | null) => {
        if (text === null) delete texts[key];
        else texts[key] = text;
        // Nobody waits here: a failed write is told and retried by the file instead of rejecting.
        void file.save();
    };
    pages.serve(keptViewStateService, { keep: (_, key, text) => keep(key, text) });
    return { texts, keep, saved: () => file.save() };
}

function readTexts(path: string, notices: Notices): Record<string, string> {
    try {
        const texts: Record<string, unknown> = JSON.parse(readOwnFile(path));
        // `{"a":"x","b":1}` gives `{"a":"x"}`; `null` makes `Object.entries` throw and so counts
        // as damage.
        return Object.fromEntries(Object.entries(texts).filter((entry): entry is [string, string] => typeof entry[1] === 'string'));
    } catch (error) {
        if ((error as NodeJS.ErrnoException).code === 'ENOENT') return {};
        console.error(`"${path}" can't be read:`, error);
        const kept = putAside(path);
        notices.tell('view state', 'warning', `What was open, and how you had arranged it, can't be read: it was damaged.${kept === undefined ? '' : ` The damaged file is kept as "${kept}".`}`);
        return {};
    }
}
