import { defineEvent } from '../messages/contract.ts';

/**
 * What becomes of a thing that could stop the window: it is shown, its main part is drawn at this moment, that has been done but not been on
 * the screen yet, or it is gone.
 */
export type ShownStage = 'shown' | 'drawing' | 'drawn' | 'gone';

/** A page tells of it before it goes on. */
export const shownThingEvent = defineEvent<{ id: string; stage: ShownStage }>('windows/shown-thing');
