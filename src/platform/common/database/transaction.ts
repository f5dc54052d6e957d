import { databaseBackend, type StoreWriter } from './database-backend.ts';

/**
 * One action of the user that changes stored records. All changes are made in `change`, at once and without waiting;
 * they are committed whole or not at all, become one step of undo, and only then reach the watchers.
 *
 * Completes with what `change` returned: ids that it got from `create` are then the real ones, also inside lists and
 * records.
 *
 *     const id = await transaction('Add note', writer => writer.create(noteStore, { text }));
 */
export function transaction<Result>(label: string, change: (writer: StoreWriter) => Result): Promise<Result> {
    return databaseBackend().transaction(label, change);
}

/** Takes back the newest transaction of whichever window. */
export function undo(): Promise<void> {
    return databaseBackend().undo();
}

/** Brings back what was undone last. */
export function redo(): Promise<void> {
    return databaseBackend().redo();
}
