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
}

/** Where a connection records what happens; the history provides it. */
export interface ActivityLog {
    /** Writes a row and gives its id. */
    log(entry: ActivityLogEntry): string;
    /** Writes several rows at once, which takes half the time. They wait while others write to the database. */
    logAll(entries: ActivityLogEntry[]): void | Promise<void>;
    /** Changes a row; false when it isn't there any more. */
    update(id: string, changes: ActivityLogChanges): boolean;
    /** The same with so many bytes that writing them would hold up everybody; done when it completes. */
    updateInBackground(id: string, changes: ActivityLogChanges): Promise<void>;
}

export type ActivityLogChanges = Pick<ActivityLogEntry, 'oid'> & Partial<ActivityLogEntry>;
