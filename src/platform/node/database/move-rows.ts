import { moveStoredRows } from '../../common/database/databases.ts';
import type { ApplicationDatabase } from './application-database.ts';
import type { Table } from './table.ts';
import type { Command } from './undo-manager.ts';

/** To move so many rows at once would hold up the main process. */
export const MANY_ROWS = 500;

/** How many rows watchers are told of before others have their turn. */
const SLICE = 250;

/** Rows of a table that go to the trash, or come out of it. */
export interface Move {
    table: Table;
    ids: string[];
    isTrashed: boolean;
}

/**
 * Lets a worker move them, all or none, and tells watchers in short steps. `onMoved` gets what takes it back, before anybody else writes.
 */
export function moveRows(database: ApplicationDatabase, { table, ids, isTrashed }: Move, onMoved: (commands: Command[]) => void): Promise<void> {
    return database.writeInWorker(async () => {
        const moved = await moveStoredRows({ storeName: table.store.storeName, ids: ids.map(Number), isTrashed });
        const columns = { deleted: Number(!isTrashed) };
        const commands = moved.ids.map((id, i) => ({ table, id: String(id), oid: moved.oids[i]?.toString(), columns }));
        onMoved(commands);
        void tell(database, table, commands, isTrashed);
    });
}

async function tell({ connection }: ApplicationDatabase, table: Table, commands: Command[], isTrashed: boolean): Promise<void> {
    for (let start = 0; start < commands.length && connection.open; start += SLICE) {
        table.announceMoved(commands.slice(start, start + SLICE).map(({ id }) => id), isTrashed);
        await new Promise(setImmediate);
    }
}
