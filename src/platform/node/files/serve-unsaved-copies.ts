/*
 * Puts one `UnsavedCopies` for the user's data folder behind the service that pages call, and
 * gives the caller a way to remove copies from the same folder.
 */
import { unsavedCopiesService } from '../../common/files/unsaved-copies-service.ts';
import type { Pages } from '../messages/pages.ts';
import { UnsavedCopies } from './unsaved-copies.ts';

/** Answers how to remove the copy of something that is gone. */
export function serveUnsavedCopies(pages: Pages, userDataFolder: string): (name: string) => Promise<void> {
    const copies = new UnsavedCopies(userDataFolder);
    pages.serve(unsavedCopiesService, {
        find: (page, name) => copies.find(page, name),
        findOfRenamed: (_page, path, stamp) => copies.findOfRenamed(path, stamp),
        setAside: (_page, path) => copies.setAside(path),
        prepare: (page, name) => copies.prepare(page, name),
        noteSaving: (_page, name, note) => copies.noteSaving(name, note),
        findSaving: (_page, name) => copies.findSaving(name),
        drop: (page, name) => copies.drop(page, name)
    });
    // Unlike `drop`, this needs no page, and it leaves alone the entry of the page that is writing
    // the copy.
    return name => copies.remove(name);
}
