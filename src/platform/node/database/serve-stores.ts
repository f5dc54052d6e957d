import { replaceStandIns, storesService, type StoreWrite } from '../../common/database/stores-service.ts';
import type { Pages } from '../messages/pages.ts';
import type { ApplicationDatabase } from './application-database.ts';
import { describeDatabaseError } from './database-errors.ts';

/** Lets pages read and write the stores that the main process knows. */
export function serveStores(pages: Pages, database: ApplicationDatabase, runService: (name: string, input: unknown) => Promise<unknown>): void {
    const attempt = <Result>(work: () => Result): Result => {
        try {
            return work();
        } catch (error) {
            throw describeDatabaseError(database.path, error);
        }
    };
    const change = <Result>(work: () => Result) => database.whenWritable(() => attempt(work));
    pages.serve(storesService, {
        write: (_page, label, marker, writes) =>
            change(() => {
                const run = () => runWrites(database, marker, writes);
                return label === null ? run() : database.transaction(label, run);
            }),
        undo: () => change(() => database.undoManager.undo()),
        redo: () => change(() => database.undoManager.redo()),
        find: (_page, storeName, column, value) => attempt(() => database.tableNamed(storeName).findValues(column, value) ?? null),
        runService: (_page, name, input) => runService(name, input)
    });
}

function runWrites(database: ApplicationDatabase, marker: string, writes: StoreWrite[]): string[] {
    const ids: string[] = [];
    const withIds = <Value>(value: Value): Value => (typeof value === 'string' && ids.length ? (replaceStandIns(value, marker, ids) as Value) : value);
    const allWithIds = (record: object) => Object.fromEntries(Object.entries(record).map(([name, value]) => [name, withIds(value)]));

    for (const [op, storeName, content, options] of writes) {
        const table = database.tableNamed(storeName);
        if (op === 'create') ids.push(table.insert((content as unknown[]).map(withIds), options));
        else if (op === 'update') {
            const { id, columns } = content as { id: string; columns: Record<string, unknown> };
            const unknown = Object.keys(columns).find(name => !table.store.format.columns.includes(name));
            if (unknown !== undefined) throw new Error(`"${storeName}" has no column "${unknown}"`);
            table.setColumns(withIds(id), allWithIds(columns), options);
        } else if (op === 'delete') table.delete(allWithIds(content), options);
        else table.undelete(allWithIds(content) as { id: string }, options);
    }
    return ids;
}
