import { defineEvent } from '../messages/contract.ts';

/** What windows tell each other, by name. */
export interface SimpleMessages {
    /** Opens a section of the home window, and an item in it. */
    'home/show-section': { sectionId: string; itemId?: string };
}

export type SimpleMessage = { [Name in keyof SimpleMessages]: { message: Name; args: SimpleMessages[Name] } }[keyof SimpleMessages];

/** Sent by a page, it reaches every page, its own sender too. */
export const simpleMessageEvent = defineEvent<SimpleMessage>('shared/simple-message');
