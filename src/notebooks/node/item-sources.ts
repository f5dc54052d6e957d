/*
 * Turns the instrument of a history item into a row that names it without needing the instrument
 * itself. A row is a pair of name and extension id, and items with the same pair share it: the
 * pair is looked up first, and a row is created only when there is none. The id of that row is
 * what an item in a notebook carries in place of the instrument's id.
 */
import { instrumentStore } from '../../instrument/common/instrument-store.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import { type NotebookItemSource, notebookItemSourcesStore } from '../common/notebook-stores.ts';

export type Source = Omit<NotebookItemSource, 'id'>;

/** The name of an installed extension. */
export type FindExtensionName = (id: string) => string | undefined;

/** Knows by what names instruments are remembered in notebooks. */
export class ItemSources {
    #database: ApplicationDatabase;
    #findExtensionName: FindExtensionName;

    constructor(database: ApplicationDatabase, findExtensionName: FindExtensionName) {
        this.#database = database;
        this.#findExtensionName = findExtensionName;
    }

    /** The id of the row for all items from there. */
    insertSource({ instrumentName, instrumentExtensionId }: Source): string {
        const { connection } = this.#database;
        const find = connection.prepare('SELECT CAST(id AS TEXT) FROM "notebook/sources" WHERE instrumentName = ? AND instrumentExtensionId = ?');
        const known = find.pluck().get(instrumentName, instrumentExtensionId) as string | undefined;
        // This may write, so the caller must be where the database is writable, as
        // `copyToNotebook` is when it calls `sourceOf`.
        return known ?? this.#database.table(notebookItemSourcesStore).create({ instrumentName, instrumentExtensionId });
    }

    /** The same for an instrument, or nothing when there is none with this id any more. */
    insertSourceFromInstrumentId(id: string): string | null {
        const source = this.getSourceOfInstrument(id);
        return source ? this.insertSource(source) : null;
    }

    /**
     * Leaves out the row's own id, which has a meaning only in this database.
     */
    getSource(id: string): Source | undefined {
        const source = this.#database.table(notebookItemSourcesStore).findById(id);
        return source && { instrumentName: source.instrumentName, instrumentExtensionId: source.instrumentExtensionId };
    }

    getSourceOfInstrument(id: string): Source | undefined {
        const instrument = this.#database.table(instrumentStore).findById(id);
        if (!instrument) return undefined;
        // Without an extension this is an empty text, not null: `insertSource` compares with `=`,
        // which SQL never finds true for null, so each search would miss and add one more row.
        const instrumentExtensionId = instrument.instrumentExtensionId ?? '';
        return { instrumentName: this.#getInstrumentDescription(instrumentExtensionId, instrument.label, instrument.idn), instrumentExtensionId };
    }

    #getInstrumentDescription(extensionId: string, label: string | null, idn: string | null): string {
        // `||` passes over empty texts too: with the label '' and no idn, the name of the
        // extension is taken.
        return label || idn || this.#findExtensionName(extensionId) || '';
    }
}
