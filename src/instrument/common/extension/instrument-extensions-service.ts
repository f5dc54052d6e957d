import * as v from 'valibot';
import { service } from '../../../platform/common/database/service.ts';
import { defineService, method } from '../../../platform/common/messages/contract.ts';
import type { CommandSet } from '../scpi/command-definition.ts';

export const instrumentExtensionsService = defineService('instrument-extensions', {
    /** The commands of an installed extension. Their help pages are for a sandboxed frame. */
    loadCommands: method<CommandSet>()(v.string())
});

/** The commands of the extension in a folder, with the address of its help pages. Some kinds of instruments have thousands. */
export const readCommandSet = service<CommandSet>()(
    'instrument-extensions/read-commands',
    v.object({ folder: v.string(), docsUrl: v.string() })
);
