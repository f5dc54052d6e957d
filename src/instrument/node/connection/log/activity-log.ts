/** A row of the history, as the connection writes it. */
export interface ActivityLogEntry {
    /** The instrument's id. */
    oid: string;
    type: string;
    /** Plain text for requests and answers, JSON text otherwise. */
    message: string;
    data?: Uint8Array;
    /** When it happened; now, unless it is given. */
    date?: Date;
    /** It goes when enough others have come that aren't recorded. Left out, that depends on its instrument. */
    temporary?: boolean;
}

/** Where a connection records what happens; the history provides it. */
export interface ActivityLog {
    /** Writes a row and gives its id. */
    log(entry: ActivityLogEntry): string;
    /** Writes several rows at once, which takes half the time. They wait while others write to the database. */
    logAll(entries: ActivityLogEntry[]): void | Promise<void>;
    /** Changes a row; false when it isn't there any more. */
    update(id: string, changes: ActivityLogChanges): boolean;
    /** For a row that turned out to say nothing. */
    remove(row: { id: string; oid: string }): void;
    /** Completes when the rows that couldn't be written have been after all; nothing when there are none. */
    whenRecovered?(): Promise<void> | undefined;
    /** When more waits to be written than should: completes when there is room again for what instruments say. */
    whenRoom?(): Promise<void> | undefined;
    /** Takes a block of so many bytes that writing them at once would hold up everybody. */
    openBlock(length: number): IncomingBlock;
}

/** A large block on its way into a row. */
export interface IncomingBlock {
    /** All that has come so far; it must stay as it is. Most of it is stored while the rest comes. */
    advance(bytes: Uint8Array): void;
    /** Changes the row, which gets the whole block as its `data`; done when it completes. */
    store(id: string, changes: ActivityLogChanges): Promise<void>;
    /** The block will never be complete. */
    discard(): void;
}

export type ActivityLogChanges = Pick<ActivityLogEntry, 'oid'> & Partial<ActivityLogEntry>;
