import { computed, type IObservableArray, makeObservable, observable, runInAction } from 'mobx';
import { MANY_ROWS, type Move } from './move-rows.ts';
import type { Table } from './table.ts';

/** One write of a transaction: it knows what to write into the row the next time the transaction is undone or redone. */
export interface Command {
    table: Table;
    id: string;
    oid?: string;
    columns: Record<string, unknown>;
}

export class UndoableTransaction {
    /** Names the user's action. */
    readonly label: string;
    commands: Command[];
    /** The ids and owners in `commands`, gathered when first asked for. */
    #touched: Set<string> | undefined;

    constructor(label: string, commands: Command[] = []) {
        this.label = label;
        this.commands = commands;
    }

    /** Where all that is left to do is to move many rows to the trash, or out of it. */
    findMove(): Move | undefined {
        const [first] = this.commands;
        if (!first || this.commands.length < MANY_ROWS || first.table.store.declaration.uniqueNamesWithin !== undefined) return undefined;
        const { table, columns } = first;
        const isAlike = (command: Command) => command.table === table && Object.keys(command.columns).length === 1 && command.columns.deleted === columns.deleted;
        return 'deleted' in columns && this.commands.every(isAlike) ? { table, ids: this.commands.map(({ id }) => id), isTrashed: Boolean(columns.deleted) } : undefined;
    }

    touches(table: Table, column: 'id' | 'oid', value: string | null | undefined): boolean {
        return typeof value === 'string' && (this.#touched ??= this.#gatherTouched()).has(keyOf(table, column, value));
    }

    forgetRows(table: Table, ids: ReadonlySet<string>): void {
        const isGone = (command: Command) => command.table === table && ids.has(command.id);
        const knowsOne = ids.size < this.commands.length ? [...ids].some(id => this.touches(table, 'id', id)) : this.commands.some(isGone);
        if (!knowsOne) return;
        this.commands = this.commands.filter(command => !isGone(command));
        this.#touched = undefined;
    }

    #gatherTouched(): Set<string> {
        const keys = this.commands.map(({ table, id }) => keyOf(table, 'id', id));
        for (const { table, oid } of this.commands) if (oid !== undefined) keys.push(keyOf(table, 'oid', oid));
        return new Set(keys);
    }
}

const keyOf = (table: Table, column: 'id' | 'oid', value: string) => `${column} ${value} ${table.store.storeName}`;

/** What undo and redo need of the database that they change. */
interface ReplayingDatabase {
    atomically(change: () => void): void;
    whenWritable(work: () => void | Promise<void>): void | Promise<void>;
    /** Absent where no worker can write. */
    moveRows?(move: Move, onMoved: (commands: Command[]) => void): Promise<void>;
}

type Stack = IObservableArray<UndoableTransaction>;

/** The committed transactions of all windows, and the undone ones. Both are lost when the application quits. */
export class UndoManager {
    /** Oldest first. */
    readonly undoStack = observable.array<UndoableTransaction>([], { deep: false });
    /** The most recently undone last. A new transaction leaves them: they can be redone on top of it. */
    readonly redoStack = observable.array<UndoableTransaction>([], { deep: false });
    #database: ReplayingDatabase;

    constructor(database: ReplayingDatabase) {
        this.#database = database;
        makeObservable(this, { canUndo: computed, canRedo: computed });
    }

    get canUndo(): boolean {
        return this.undoStack.length > 0;
    }

    get canRedo(): boolean {
        return this.redoStack.length > 0;
    }

    committed(transaction: UndoableTransaction): void {
        runInAction(() => this.undoStack.push(transaction));
    }

    /** Done when it returns, unless a worker is writing to the database. */
    undo(): void | Promise<void> {
        return this.#database.whenWritable(() => {
            if (this.canUndo) return this.#replay(this.undoStack, this.redoStack, transaction => transaction.commands.toReversed());
            console.log('Undo stack is empty');
        });
    }

    redo(): void | Promise<void> {
        return this.#database.whenWritable(() => {
            if (this.canRedo) return this.#replay(this.redoStack, this.undoStack, transaction => transaction.commands);
            console.log('Redo stack is empty');
        });
    }

    removeAllTransactionsReferencingObject(table: Table, { id, oid }: { id?: string; oid?: string | null }): void {
        this.#keep(transaction => !transaction.touches(table, 'id', id) && !transaction.touches(table, 'oid', oid));
    }

    /** The rows are gone, and their ids may be given to others. */
    forgetRows(table: Table, ids: ReadonlySet<string>): void {
        for (const transaction of [...this.undoStack, ...this.redoStack]) transaction.forgetRows(table, ids);
    }

    /**
     * Each replay first takes the values that stand in the row, so that the opposite step brings back exactly those,
     * whatever was written since. If it fails, rows and stacks stay as they were. Since something was undone, its name may have been given
     * to another row.
     */
    #replay(from: Stack, to: Stack, inOrder: (transaction: UndoableTransaction) => Command[]): void | Promise<void> {
        const transaction = from.at(-1)!;
        const move = this.#database.moveRows && transaction.findMove();
        if (move) {
            return this.#database.moveRows!(move, commands => {
                runInAction(() => from.remove(transaction) && to.push(new UndoableTransaction(transaction.label, commands)));
            });
        }
        const replaced: [Command, Record<string, unknown>][] = [];
        this.#database.atomically(() => {
            for (const command of inOrder(transaction)) {
                const standing = command.table.replay(command.id, command.columns);
                if (standing) replaced.push([command, standing]);
            }
            const mayTakeName = ([{ columns }]: (typeof replaced)[0]) => 'name' in columns || 'deleted' in columns;
            if (to === this.undoStack) for (const [{ table, id }] of replaced.filter(mayTakeName)) refuseTakenName(table.findNameTakenTwice(id));
        });
        for (const [command, standing] of replaced) command.columns = standing;
        // Watchers have been told by now, and may have changed the stacks themselves.
        runInAction(() => from.remove(transaction) && to.push(transaction));
    }

    #keep(isKept: (transaction: UndoableTransaction) => boolean): void {
        const keep = (stack: UndoableTransaction[]) => {
            if (!stack.every(isKept)) stack.splice(0, stack.length, ...stack.filter(isKept));
        };
        runInAction(() => {
            keep(this.undoStack);
            keep(this.redoStack);
        });
    }
}

function refuseTakenName(name: string | undefined): void {
    if (name !== undefined) throw new Error(`Something else is called "${name}" by now. Give that another name first, then redo.`);
}
