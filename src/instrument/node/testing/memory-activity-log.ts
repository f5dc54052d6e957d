/*
 * Stands in for the activity log with a plain array, which tests read directly or by type through
 * messages. Rows are changed in place, so a row that a test holds shows later updates.
 */
import type { ActivityLog, ActivityLogEntry, IncomingBlock } from '../connection/log/activity-log.ts';

/** Keeps the rows that a connection writes, for tests to read. */
export class MemoryActivityLog implements ActivityLog {
    readonly rows: (ActivityLogEntry & { id: string })[] = [];

    log(entry: ActivityLogEntry): string {
        // Counted from the rows there are, so the first row after the array was emptied is "1"
        // again.
        const id = String(this.rows.length + 1);
        this.rows.push({ ...entry, id });
        return id;
    }

    logAll(entries: ActivityLogEntry[]): void {
        for (const entry of entries) this.log(entry);
    }

    update(id: string, changes: Partial<ActivityLogEntry>): boolean {
        const row = this.rows.find(row => row.id === id);
        if (row) Object.assign(row, changes);
        // False tells the caller that there is no such row.
        return row !== undefined;
    }

    remove({ id }: { id: string }): void {
        this.rows.splice(this.rows.findIndex(row => row.id === id), 1);
    }

    /** What has come before the end isn't taken again. */
    openBlock(): IncomingBlock {
        let taken: Uint8Array = new Uint8Array();
        return {
            advance: bytes => void (taken = bytes),
            store: async (id, { data, ...changes }) => {
                // Bytes already taken win over those in the data: with three taken and five in the
                // data, only the last two come from there. The result is cut to the length of the
                // data, which has to be given.
                const bytes = Buffer.concat([taken, data!.subarray(taken.length)]);
                this.update(id, { ...changes, data: bytes.subarray(0, data!.length) });
            },
            discard: () => {}
        };
    }

    /** The messages of the rows of one type. */
    messages(type: string): string[] {
        return this.rows.filter(row => row.type === type).map(row => row.message);
    }
}
