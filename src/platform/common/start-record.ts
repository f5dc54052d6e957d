/** What a page knows before its first line runs. */
export interface StartRecord {
    /** The mirrors as they stood, and how current they were. */
    revision: number;
    mirrors: Record<string, object>;
}
