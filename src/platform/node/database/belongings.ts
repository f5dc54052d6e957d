import type Database from 'better-sqlite3';
import { listRowsOf } from '../../common/database/databases.ts';
import { allStores, LEAVING, type Store } from '../../common/database/store.ts';
import type { ApplicationDatabase } from './application-database.ts';
import { removeRows } from './remove-rows.ts';
import type { Table } from './table.ts';

/** Watchers hear of each row, as somebody may keep something of it elsewhere; of more, such as a history, they hear only whose they were. */
const MOST_TOLD = 500;

const findBelongings = (owner: Store): Store[] => allStores.filter(({ declaration }) => declaration.belongsTo?.owner === owner);

/** The ids of the rows that belong to an owner, also those in the trash. */
export function findRowsOf(connection: Database.Database, { storeName, declaration }: Store, owner: string): number[] {
    return connection.prepare<[string], number>(`SELECT id FROM "${storeName}" WHERE ${declaration.belongsTo!.rows}`).pluck().all(owner);
}

/**
 * Removes what belongs to rows that are gone for good, in the background, and then these. What the end of the application interrupts goes on
 * at the next start.
 */
export class Belongings {
    #database: ApplicationDatabase;
    #lastRemoval = Promise.resolve();

    constructor(database: ApplicationDatabase) {
        this.#database = database;
    }

    /** The rows are `LEAVING`. */
    remove(owners: Table, ids: string[]): void {
        for (const id of ids) this.#lastRemoval = this.#lastRemoval.then(() => this.#removeOwner(owners.store, id));
    }

    /** For the start: goes on where the last end of the application has interrupted it. */
    resume(): void {
        const { connection } = this.#database;
        for (const owner of allStores.filter(store => findBelongings(store).length > 0)) {
            const left = connection.prepare<[], string>(`SELECT CAST(id AS TEXT) FROM "${owner.storeName}" WHERE deleted = ${LEAVING}`).pluck().all();
            this.remove(this.#database.table(owner), left);
        }
    }

    async #removeOwner(owner: Store, id: string): Promise<void> {
        const { connection } = this.#database;
        const { storeName } = owner;
        const matter = `what belonged to "${storeName}" ${id}`;
        try {
            for (const store of findBelongings(owner)) await this.#removeRowsOf(store, id);
            await this.#database.whenWritable(() => connection.prepare(`DELETE FROM "${storeName}" WHERE id = ? AND deleted = ${LEAVING}`).run(id));
            this.#database.tellTrouble(matter);
        } catch (error) {
            // The next start goes on.
            if (!connection.open || (error as { code?: unknown }).code === 'closing') return;
            console.error("What belongs to a deleted row can't be removed:", error);
            this.#database.tellTrouble(matter, `Some of what you have deleted for good is still in the database until the next start. ${(error as Error).message}`);
        }
    }

    async #removeRowsOf(store: Store, owner: string): Promise<void> {
        const { connection, path } = this.#database;
        const find = async () => (path === ':memory:' ? findRowsOf(connection, store, owner) : listRowsOf({ storeName: store.storeName, owner }));
        // Some may have been on their way.
        for (let ids = await find(); ids.length > 0; ids = await find()) {
            await removeRows(this.#database, store.storeName, ids);
            const isToldByOwner = store.format.has('oid') && ids.length > MOST_TOLD;
            this.#database.table(store).announceDeleted(isToldByOwner ? [{ oid: owner }] : ids.map(id => ({ id: String(id) })));
        }
    }
}
