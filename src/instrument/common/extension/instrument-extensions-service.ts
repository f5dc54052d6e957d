import * as v from 'valibot';
import { service } from '../../../platform/common/database/service.ts';
import { defineService, method } from '../../../platform/common/messages/contract.ts';

export const instrumentExtensionsService = defineService('instrument-extensions', {
    /** The commands of an installed extension, as `readCommandSet` gives them. Their help pages are for a sandboxed frame. */
    loadCommands: method<Uint8Array>()(v.string()),
    /** Where the files of an installed extension are, for the sandboxed frame of its simulator. Ends with "/". */
    findSimulator: method<string>()(v.string())
});

/**
 * The commands of the extension in a folder, with the address of its help pages: a `CommandSet` as JSON text in bytes. Some
 * kinds of instruments have thousands of commands, which as records would hold up the main process on their way to a page.
 */
export const readCommandSet = service<Uint8Array>()(
    'instrument-extensions/read-commands',
    v.object({ folder: v.string(), docsUrl: v.string() })
);
