/*
 * Checks schema steps, stored types, transactions, undo and notifications on a real SQLite file,
 * in a new temporary folder for each test. `open` sets the shared `database`, and `notes` looks
 * the table up in it at each call, so a test can close the file, change it through a plain
 * connection and open it again. As every file starts out empty, ids can be foretold: the first row
 * gets '1'. Several tests compare what a watcher was told, in order, with what the rows hold.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { types } from '../../common/database/property-types.ts';
import type { StoreMessage } from '../../common/database/store.ts';
import { Store } from '../../common/database/store.ts';
import { ApplicationDatabase } from './application-database.ts';

const CREATE_VERSIONS = 'CREATE TABLE IF NOT EXISTS versions(tableName TEXT PRIMARY KEY, version INT NOT NULL);';

/**
 * Each schema step records its own version in `versions`: the first inserts 1, the second sets 2.
 * `isOpen` has no column, since it is transient, and reads as its default, false.
 */
const noteStore = new Store({
    storeName: 'bench/notes',
    versions: [
        `${CREATE_VERSIONS}
         CREATE TABLE "bench/notes"(id INTEGER PRIMARY KEY NOT NULL, oid INTEGER, text TEXT, isPinned INT, size INT, tags TEXT, date INTEGER, data BLOB);
         INSERT INTO versions(tableName, version) VALUES ('bench/notes', 1);`,
        `ALTER TABLE "bench/notes" ADD COLUMN deleted INT NOT NULL DEFAULT 0;
         UPDATE versions SET version = 2 WHERE tableName = 'bench/notes';`
    ],
    properties: {
        id: types.id,
        oid: types.foreign,
        text: types.string,
        isPinned: types.boolean,
        size: types.integer,
        tags: types.object,
        date: types.date,
        data: types.lazy(types.any),
        deleted: types.boolean,
        isOpen: types.transient(types.boolean, false)
    },
    // Watchers' filters are applied twice: here to messages about later changes, and below as SQL
    // to the rows that are there at the start. Both have to agree. A message may carry one row or
    // a list, and a list fits only if all its rows do.
    filterMessage: (message: StoreMessage, filter: { oid?: string }) => !filter.oid || [message.object].flat().every(({ oid }) => oid === filter.oid),
    prepareWhereClause: ({ oid }: { oid?: string }) => (oid ? { whereClause: 'oid = ?', params: [oid] } : undefined)
});

let folder: string;
let database: ApplicationDatabase;
const path = () => join(folder, 'storage.db');
/**
 * The assignment happens only when opening succeeds. A test that opens the file again closes the
 * earlier connection itself, as `afterEach` knows just the last one.
 */
const open = (stores = [noteStore]) => (database = new ApplicationDatabase(path(), { stores }));
const notes = () => database.table(noteStore);

beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'database-'));
});

afterEach(() => {
    database?.close();
    rmSync(folder, { recursive: true });
});

/** What watchers are told, as "operation id". */
function watchNotes(filter: object = { skipInitialQuery: true }) {
    // The caller gets this very array, which goes on filling. Tests empty it with `splice(0)` to
    // look at one action at a time.
    const told: string[] = [];
    database.notifications.watch<StoreMessage>('bench/notes', filter, ({ op, object }) =>
        told.push(...[object].flat().map(({ id }: { id: string }) => `${op} ${id}`))
    );
    return told;
}

test('a table goes through each schema step once', () => {
    open();
    const id = notes().create({ text: 'kept' });
    database.close();
    open();
    // Had the steps run again, the first would have failed on the existing table and the second on
    // the existing column.
    expect(notes().findById(id)?.text).toBe('kept');
    expect(database.connection.prepare('SELECT version FROM versions').pluck().get()).toBe(2);
});

test('an older version table counts until the table is listed in "versions"', () => {
    const connection = new Database(path());
    connection.exec(`CREATE TABLE "bench/notes"(id INTEGER PRIMARY KEY NOT NULL, oid INTEGER, text TEXT, isPinned INT, size INT, tags TEXT, date INTEGER, data BLOB);
        INSERT INTO "bench/notes"(text) VALUES ('old');
        CREATE TABLE "bench/notes/version"(version INT NOT NULL);
        INSERT INTO "bench/notes/version" VALUES (1);`);
    connection.close();
    // The old table says version 1, so only this second step is due. The first isn't even SQL and
    // would fail if it ran. This step also moves the version over to `versions`.
    const step = `ALTER TABLE "bench/notes" ADD COLUMN deleted INT NOT NULL DEFAULT 0;
        DROP TABLE "bench/notes/version"; ${CREATE_VERSIONS} INSERT INTO versions(tableName, version) VALUES ('bench/notes', 2);`;
    const { declaration } = noteStore;
    open([new Store({ ...declaration, versions: ['not run', step], versionTables: ['bench/notes/version'] })]);
    expect(notes().findById('1')).toMatchObject({ text: 'old', deleted: false });
});

test('when a schema step fails, the file stays as it was', () => {
    open().close();
    const { declaration } = noteStore;
    // Two steps are added to the two existing ones, hence version 4. The third succeeds and drops
    // the table, so the file is unchanged only if the failure of the fourth takes the third back
    // as well.
    const broken = new Store({ ...declaration, versions: [...declaration.versions, 'DROP TABLE "bench/notes"', 'nonsense'] });
    expect(() => open([broken])).toThrow('"bench/notes" could not be brought to version 4');
    open();
    expect(notes().create({ text: 'still there' })).toBe('1');
});

test('triggers of others are gone before anything is written, also under the name of one of ours', () => {
    open().close();
    const connection = new Database(path());
    const removeAll = 'BEGIN DELETE FROM "bench/notes"; END';
    // One trigger would empty the table at the next new note, the other at the next change of a
    // version. The second has a quotation mark in its name, which must be escaped to drop it.
    connection.exec(`INSERT INTO "bench/notes"(text) VALUES ('old');
        CREATE TRIGGER mine AFTER INSERT ON "bench/notes" ${removeAll}; CREATE TRIGGER "a ""b" AFTER UPDATE ON versions ${removeAll}`);
    connection.close();
    const { declaration } = noteStore;
    const own = 'CREATE TRIGGER mine AFTER INSERT ON "bench/notes" BEGIN UPDATE "bench/notes" SET size = 7 WHERE id = new.id; END';
    // This step writes to `versions`, so it would set off the foreign trigger there if that were
    // still in place, and note 1 would be lost.
    const step = "UPDATE versions SET version = 3 WHERE tableName = 'bench/notes'";
    open([new Store({ ...declaration, versions: [...declaration.versions, step], triggers: [own] })]);
    // Size 7 can only come from our own `mine`, which has replaced the foreign one of that name.
    expect(notes().findById(notes().create({ text: 'stays' }))).toMatchObject({ id: '2', text: 'stays', size: 7 });
    expect(notes().findById('1')).toBeDefined();
});

test('every type of property is stored and read back', () => {
    open();
    const date = new Date(1_700_000_000_123);
    // This `oid` is 2^53 + 1, which a JavaScript number can't hold: it would turn into
    // 9007199254740992. That is why ids travel as text.
    const full = { oid: '9007199254740993', text: 'a', isPinned: true, size: 5, tags: ['x'], date, data: new Uint8Array([1]) };
    // `data` is declared lazy and isn't among the values of the row that was read, so its column
    // is checked by a query of its own.
    expect(notes().findById(notes().create(full))).toEqual({
        id: '1', oid: '9007199254740993', text: 'a', isPinned: true, size: 5, tags: ['x'], date, deleted: false, isOpen: false
    });
    expect(notes().findById(notes().create({}))).toEqual({
        id: '2', oid: null, text: null, isPinned: false, size: 0, tags: undefined, date: null, deleted: false, isOpen: false
    });
    expect(database.connection.prepare('SELECT data FROM "bench/notes" WHERE id = 1').pluck().get()).toEqual(Buffer.from([1]));
    // A stored 0 counts as no date, not as the start of 1970.
    database.connection.exec('UPDATE "bench/notes" SET date = 0 WHERE id = 2');
    expect(notes().findById('2')?.date).toBeNull();
});

test('a transaction is told after its commit, and undone and redone as a whole', () => {
    open();
    const third = notes().create({ text: 'before' });
    const told = watchNotes();
    const [first, second] = database.transaction('Add notes', writer => {
        const ids = [writer.create(noteStore, { text: '1' }), writer.create(noteStore, { text: '2' })];
        writer.update(noteStore, { id: third, text: 'after' });
        expect(told).toEqual([]);
        return ids;
    }) as [string, string];
    expect(told.splice(0)).toEqual([`create ${first}`, `create ${second}`, `update ${third}`]);

    database.undoManager.undo();
    // Undo goes backwards through the writes. Taking back a create moves the row to the trash
    // instead of removing it, so redo can restore it under the same id.
    expect(told.splice(0)).toEqual([`update ${third}`, `delete ${second}`, `delete ${first}`]);
    expect(notes().findById(third)?.text).toBe('before');
    expect(notes().findById(first)?.deleted).toBe(true);

    database.undoManager.redo();
    expect(told).toEqual([`restore ${first}`, `restore ${second}`, `update ${third}`]);
    expect(notes().findById(third)?.text).toBe('after');
    expect([database.undoManager.canUndo, database.undoManager.canRedo]).toEqual([true, false]);
});

test('undo after a redo brings back what was written in between', () => {
    open();
    const id = notes().create({ text: 'first' });
    // The large `oid` is written too, so that undo has to bring it back without rounding.
    const change = (text: string) => database.transaction('Edit note', writer => writer.update(noteStore, { id, text, oid: '9007199254740993' }));
    const text = () => notes().findById(id)?.text;
    change('second');
    database.undoManager.undo();
    // A new change leaves the redo step in place. Redo then writes 'second' over 'newer' and has
    // to note 'newer' as what it replaced: the next undo leads there, and the one after it to
    // 'first'.
    change('newer');
    database.undoManager.redo();
    expect(text()).toBe('second');
    database.undoManager.undo();
    expect(notes().findById(id)).toMatchObject({ text: 'newer', oid: '9007199254740993' });
    database.undoManager.undo();
    expect(text()).toBe('first');
});

test('a transaction that fails leaves no trace', () => {
    open();
    database.transaction('Nothing', () => {});
    const told = watchNotes();
    // Four ways to fail: a row that doesn't exist, an error after a write, an undo within a
    // transaction, and a function that returns a promise, whose writes could come after the
    // commit.
    const attempts = [
        () => database.transaction('Edit', writer => writer.update(noteStore, { id: '99', text: 'x' })),
        () => database.transaction('Add', writer => { writer.create(noteStore, {}); throw new Error('stop'); }),
        () => database.transaction('Undo', () => database.undoManager.undo()),
        () => database.transaction('Wait', async writer => writer.create(noteStore, {}))
    ];
    for (const attempt of attempts) expect(attempt).toThrow();
    expect(notes().findById('1')).toBeUndefined();
    expect(told).toEqual([]);
    expect(database.undoManager.undoStack.map(({ label }) => label)).toEqual(['Nothing']);
    // The next one is not disturbed.
    database.transaction('Add', writer => writer.create(noteStore, {}));
    // The rows taken back have used up no id, and their messages were dropped rather than kept for
    // this commit.
    expect(told).toEqual(['create 1']);
});

test('only a transaction deletes to the trash, and only its recorded writes are undone', () => {
    open();
    const [trashed, gone, bare] = ['a', 'b', 'c'].map(text => notes().create({ text })) as [string, string, string];
    database.transaction('Delete', writer => {
        writer.delete(noteStore, { id: trashed });
        // This is written with the transaction but not recorded, so the undo below brings back the
        // trashed note and leaves this text.
        writer.update(noteStore, { id: bare, text: 'unrecorded' }, { undoable: false });
    });
    // Outside a transaction there is no undo step to bring the row back, so it is removed at once.
    notes().delete({ id: gone });
    expect(notes().findById(trashed)?.deleted).toBe(true);
    expect(notes().findById(gone)).toBeUndefined();
    database.undoManager.undo();
    expect(notes().findById(trashed)?.deleted).toBe(false);
    expect(notes().findById(bare)?.text).toBe('unrecorded');
    expect(() => notes().delete({})).toThrow('must name an id or an oid');
});

test('a permanent delete drops every undo step that knows the row or its owner', () => {
    open();
    const add = (oid: string) => database.transaction('Add', writer => writer.create(noteStore, { oid }));
    add('7');
    add('8');
    const undone = add('7');
    database.undoManager.undo();
    // Before this, the undo stack holds the notes of 7 and 8, and the redo stack the second note
    // of 7, which lies in the trash. Both steps of 7 go, trashed row included, and that of 8
    // stays.
    notes().delete({ oid: '7' }, { deletePermanently: true });
    expect(notes().findById(undone)).toBeUndefined();
    expect(database.undoManager.canRedo).toBe(false);
    expect(database.undoManager.undoStack.length).toBe(1);
});

test('transactions inside a larger change are committed with it, as one undo step', () => {
    open();
    const told = watchNotes();
    const add = (text: string) => database.transaction('Add', writer => writer.create(noteStore, { text }));
    database.atomically(() => [add('a'), add('b')]);
    expect(told).toEqual(['create 1', 'create 2']);
    expect(database.undoManager.undoStack[0]?.commands.length).toBe(2);
    // The inner transaction has finished when the error comes, yet its step goes with the outer
    // change. The plain create after it must not be recorded either, so the stack still holds one
    // step.
    expect(() => database.atomically(() => { add('c'); throw new Error('stop'); })).toThrow('stop');
    notes().create({ text: 'unrecorded' });
    expect(database.undoManager.undoStack.length).toBe(1);
});

test('a delete that is taken back takes no undo step with it', () => {
    open();
    const id = database.transaction('Add', writer => writer.create(noteStore, {}));
    const failing = () =>
        database.transaction('Purge', writer => {
            writer.delete(noteStore, { id }, { deletePermanently: true });
            throw new Error('stop');
        });
    expect(failing).toThrow('stop');
    // The permanent delete would have dropped the step 'Add'. As it was rolled back, the step must
    // still be there, and undoing it puts the note in the trash.
    database.undoManager.undo();
    expect(notes().findById(id)?.deleted).toBe(true);
});

test('an undo step never touches a new row that got the id of a removed one', () => {
    open();
    const id = database.transaction('Add', writer => writer.create(noteStore, { text: 'old' }));
    notes().delete({ id });
    // Without AUTOINCREMENT, SQLite gives a new row the highest id plus one, so in an emptied
    // table it starts at 1 again. A step left over for the old row would trash the new one.
    expect(notes().create({ text: 'new' })).toBe(id);
    database.undoManager.undo();
    expect(notes().findById(id)).toMatchObject({ text: 'new', deleted: false });
});

test('a watcher gets first the rows and then the changes that fit its filter', () => {
    open();
    notes().create({ oid: '1' });
    notes().create({ oid: '2' });
    // Without `skipInitialQuery` the fitting rows are told first, as 'read'. Where none fit, as
    // for owner 3, nothing is told at all.
    const ofOne = watchNotes({ oid: '1' });
    const ofNobody = watchNotes({ oid: '3' });
    notes().create({ oid: '1' });
    notes().create({ oid: '2' });
    expect(ofOne).toEqual(['read 1', 'create 3']);
    expect(ofNobody).toEqual([]);
});

test('what a watcher writes is no part of the transaction that it was told of', () => {
    open();
    database.notifications.watch<StoreMessage>('bench/notes', { skipInitialQuery: true }, ({ object }) => {
        // The condition keeps the watcher from answering its own note without end.
        if (object.text === 'cause') notes().create({ text: 'effect' });
    });
    database.transaction('Add', writer => writer.create(noteStore, { text: 'cause' }));
    expect(database.undoManager.undoStack[0]?.commands.length).toBe(1);
    expect(notes().findById('2')?.text).toBe('effect');
});

test('what a watcher changes while it is told of an undo is an undo step of its own', () => {
    open();
    const id = database.transaction('Add', writer => writer.create(noteStore, {}));
    database.notifications.watch<StoreMessage>('bench/notes', { skipInitialQuery: true }, ({ op }) => {
        // The undo of a create is told as 'delete', so this transaction runs while the undo is
        // still telling its changes. It must land on the undo stack without clearing 'Add' from
        // the redo stack, which the redo below needs.
        if (op === 'delete') database.transaction('Answer', writer => writer.create(noteStore, {}));
    });
    const { undoManager } = database;
    undoManager.undo();
    expect([undoManager.undoStack, undoManager.redoStack].map(stack => stack.map(({ label }) => label))).toEqual([['Answer'], ['Add']]);
    undoManager.redo();
    expect(notes().findById(id)?.deleted).toBe(false);
});
