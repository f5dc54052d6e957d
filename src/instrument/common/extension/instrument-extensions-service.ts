import * as v from 'valibot';
import { defineService, method } from '../../../platform/common/messages/contract.ts';
import type { CommandSet } from '../scpi/command-definition.ts';

export const instrumentExtensionsService = defineService('instrument-extensions', {
    /** The commands of an installed extension. Their help pages are for a sandboxed frame. */
    loadCommands: method<CommandSet>()(v.string())
});
