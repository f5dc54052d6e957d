import { activityLogStore } from '../../history/common/activity-log-store.ts';
import { createStoreObjectsCollection } from '../../platform/common/database/objects-collection.ts';
import { type RowOf, types } from '../../platform/common/database/property-types.ts';
import { createStore, type SchemaConnection } from '../../platform/common/database/store.ts';

// Notebooks keep copies of history items, apart from the history itself: these last when that is cleared.

/** What every notebook table has gone through. At first the version of each stood in a table of its own. */
const versionsOf = (table: string, columns: string) => ({
    storeName: table,
    versions: [
        `CREATE TABLE "${table}/version"(version INT NOT NULL);
         INSERT INTO "${table}/version"(version) VALUES (1);
         CREATE TABLE "${table}"(id INTEGER PRIMARY KEY AUTOINCREMENT NOT NULL UNIQUE, ${columns});`,
        `DROP TABLE "${table}/version";
         CREATE TABLE IF NOT EXISTS versions(tableName TEXT PRIMARY KEY, version INT NOT NULL);
         INSERT INTO versions(tableName, version) VALUES ('${table}', 2);`
    ],
    versionTables: [`${table}/version`]
});

export const notebooksStore = createStore({
    ...versionsOf('notebook/notebooks', 'deleted BOOLEAN, name TEXT NOT NULL'),
    properties: {
        id: types.id,
        deleted: types.boolean,
        name: types.name
    },
    uniqueNamesWithin: ''
});

export type Notebook = RowOf<typeof notebooksStore.declaration.properties>;

/** Where items came from. The row stays what it is when the instrument is renamed or removed, and serves all items that came from there. */
export const notebookItemSourcesStore = createStore({
    ...versionsOf('notebook/sources', 'instrumentName TEXT NOT NULL, instrumentExtensionId TEXT NOT NULL'),
    properties: {
        id: types.id,
        instrumentName: types.name,
        instrumentExtensionId: types.string
    }
});

export type NotebookItemSource = RowOf<typeof notebookItemSourcesStore.declaration.properties>;

/** The sources that this process knows; pages keep them current. */
export const notebookItemSources = createStoreObjectsCollection<NotebookItemSource>();

/** The items of all notebooks, in the form of the history's rows. */
export const itemsStore = createStore({
    ...versionsOf(
        'notebook/items',
        'date INTEGER NOT NULL, sid INTEGER, oid INTEGER NOT NULL, type TEXT NOT NULL, message TEXT NOT NULL, data TEXT, deleted BOOLEAN'
    ),
    properties: {
        id: types.id,
        date: types.date,
        /** The source. */
        sid: types.foreign,
        /** The notebook. */
        oid: types.foreign,
        type: types.string,
        message: types.string,
        /** Bytes, whatever the column says. */
        data: types.lazy(types.any),
        /** In the notebook's trash. */
        deleted: types.boolean
    },
    belongsTo: { owner: notebooksStore, rows: 'oid = ?' },
    orderBy: 'date, id',
    // A watcher names its notebook as one of the history names an instrument.
    filterMessage: activityLogStore.declaration.filterMessage!,
    prepareWhereClause: activityLogStore.declaration.prepareWhereClause!,
    getSourceDescription: sid => notebookItemSources.objects.get(sid)?.instrumentName ?? null,
    // As the history has them.
    indexes: {
        notebookItemsByDate: '(date) WHERE deleted = 0',
        notebookItemsByNotebook: '(oid, date) WHERE deleted = 0',
        notebookItemsByType: '(type, date, oid) WHERE deleted = 0',
        notebookItemsTrash: '(date) WHERE deleted = 1'
    },
    onInit: listCopies
});

/** Which ids belong to copies that have begun: what is there under such an id when the application starts is part of a notebook that never was complete. */
function listCopies(connection: SchemaConnection): void {
    connection.exec('CREATE TABLE IF NOT EXISTS notebookCopies(first INTEGER PRIMARY KEY, last INTEGER NOT NULL)');
}
