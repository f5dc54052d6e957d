import * as v from 'valibot';
import { defineMirror, defineService, method } from '../messages/contract.ts';

/**
 * What views remember from one start to the next. A browser alone wouldn't do: it writes its storage seconds later, and loses that when it
 * is ended before, and in the user's own browser each start has another origin. A page reads it when it starts.
 */
export const keptViewState = defineMirror<{ texts: Readonly<Record<string, string>> }>('view-state', { texts: {} });

/** Under this key stands the tab that was shown when its window stood still. */
export const HUNG_TAB_KEY = 'hung-tab';

/** Under this key stands the list of all other things with which a window stood still or crashed, until they are shown again. */
export const HUNG_THINGS_KEY = 'hung-things';

export const keptViewStateService = defineService('view-state', {
    /** Null removes the text. */
    keep: method()(v.string(), v.nullable(v.string()))
});
