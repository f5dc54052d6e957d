import * as v from 'valibot';
import { defineMirror, defineService, method } from '../../../platform/common/messages/contract.ts';

/** The project objects that were copied last. Every window has them at once: its menus and buttons depend on them. */
export const projectClipboardMirror = defineMirror<{ text: string }>('project-clipboard', { text: '' });

export const projectClipboardService = defineService('project-clipboard', { write: method()(v.string()) });
