import * as v from 'valibot';
import { defineService, method } from '../../platform/common/messages/contract.ts';

export const extensionShortcutsService = defineService('extension-shortcuts', {
    /** Stores the shortcuts of an extension that have no copy yet. */
    addMissing: method()(v.string()),
    /** Stores all of them, unless there is or was a copy of any: what the user has deleted stays deleted. */
    addFirst: method()(v.string())
});
