import * as v from 'valibot';
import { defineService, method } from '../messages/contract.ts';

/** With this in a line of its own before the rest, the copy of a file goes with it when that is renamed. */
export interface CopyOfFile {
    path?: string | undefined;
    /** The size of the file then, and the time of its last change: a file that is renamed keeps them, and a copy of it has its own. */
    version?: { stamp: string } | undefined;
}

/**
 * Copies of what is being edited, with the changes that nobody has saved yet. They lie in the user's data, and outlive a window that
 * breaks. All methods take the name of what is edited, such as the path of a file.
 */
export const unsavedCopiesService = defineService('unsaved-copies', {
    /** The file that holds the copy; nothing when there is none, or when another window is still editing. */
    find: method<string | undefined>()(v.string()),
    /** Gives a file, with this stamp, the copy of one that was renamed into it, and answers where that is. */
    findOfRenamed: method<string | undefined>()(v.string(), v.string()),
    /** Another file stands in the place of the one that was copied. The copy waits for that. */
    setAside: method()(v.string()),
    /** The file into which the page writes it: nobody else can read that. */
    prepare: method<string>()(v.string()),
    /** Notes what is about to be saved in the place of a copy, if there is one: the application can end before the copy is dropped. */
    noteSaving: method()(v.string(), v.string()),
    findSaving: method<string | undefined>()(v.string()),
    drop: method()(v.string())
});
