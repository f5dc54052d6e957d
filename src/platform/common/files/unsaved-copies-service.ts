import * as v from 'valibot';
import { defineService, method } from '../../../platform/common/messages/contract.ts';

/**
 * Copies of projects with the changes that nobody has saved yet. They lie in the user's data, and outlive a window that breaks. All
 * methods take the path of the project.
 */
export const unsavedCopiesService = defineService('unsaved-copies', {
    /** The file that holds the copy; nothing when there is none. */
    find: method<string | undefined>()(v.string()),
    /** The file into which the page writes it: nobody else can read that. */
    prepare: method<string>()(v.string()),
    drop: method()(v.string())
});
