import * as v from 'valibot';
import { defineMirror, defineService, method } from '../../platform/common/messages/contract.ts';

/** The rows of the history that belong to scripts which still run, in whatever window. The others have ended, or broke off. */
export const runningScriptsMirror = defineMirror<Record<string, boolean | undefined>>('running-scripts', {});

/** Pages run scripts, and tell which row shows each. */
export const runningScriptsService = defineService('running-scripts', {
    began: method()(v.string()),
    ended: method()(v.string())
});
