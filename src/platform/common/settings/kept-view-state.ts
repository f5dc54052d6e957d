import * as v from 'valibot';
import { defineMirror, defineService, method } from '../messages/contract.ts';

/**
 * What views remember, where their browser doesn't keep it from one start to the next: in the user's own browser each
 * start has another origin. A page reads it when it starts; from then on its browser has it.
 */
export const keptViewState = defineMirror<{ texts: Readonly<Record<string, string>> | null }>('view-state', { texts: null });

export const keptViewStateService = defineService('view-state', {
    /** Null removes the text. */
    keep: method()(v.string(), v.nullable(v.string()))
});
