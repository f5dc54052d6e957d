/** With this header the application's own calls show the word of their start record. Markup, pictures and libraries can't: they can only ask. */
export const CALL_HEADER = 'brivon-call';

/** What a page knows before its first line runs. */
export interface StartRecord {
    callWord: string;
    /** The mirrors as they stood, and how current they were. */
    revision: number;
    mirrors: Record<string, object>;
    /** The windows whose pages are connected. One that has just closed, or the page before a reload, may still be among them. */
    openWindows: string[];
}
