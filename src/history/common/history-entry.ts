/** A row for the history, as its writer gives it. What is left out is filled in when it's written. */
export type HistoryEntry = {
    /** The instrument's id. */
    oid?: string | null;
    /** A path such as "instrument/answer". */
    type?: string;
    message?: string;
    data?: Uint8Array | null;
    date?: Date;
    /** The active session, where there is one. */
    sid?: string | null;
    /** By default, whether the instrument's history isn't recorded. */
    temporary?: boolean;
};
