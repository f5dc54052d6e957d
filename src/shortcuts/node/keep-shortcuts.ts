/*
 * Ties the stored copies of an extension's shortcuts to the life of the extension. Installs and
 * uninstalls told by the registry, and two requests from pages, are run through the database's
 * whenWritable and end in OwnedShortcuts. That class finds the copies by the group name made from
 * the extension's id. A copy's originalId says which definition it came from, and this is how user
 * changes find their way to a new version and how missing copies are noticed.
 */
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import type { ExtensionsRegistry } from '../../platform/node/extensions/extensions-registry.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { copyForExtension, type ExtensionWithShortcuts, getExtensionShortcuts, getOwnChanges } from '../common/extension-shortcuts.ts';
import { extensionShortcutsService } from '../common/extension-shortcuts-service.ts';
import { getExtensionGroup } from '../common/shortcut.ts';
import { shortcutsStore } from '../common/shortcuts-store.ts';
import '../common/groups-store.ts';

/**
 * The part of the registry that is needed here, so anything that has these three members will do.
 */
type Extensions = Pick<ExtensionsRegistry, 'get' | 'onExtensionInstalled' | 'onExtensionUninstalled'>;

/** Lets shortcuts come and go with the extension that they belong to. None of this can be undone. */
export function keepShortcuts(pages: Pages, database: ApplicationDatabase, extensions: Extensions): void {
    const shortcuts = new OwnedShortcuts(database);
    // Where replaced is undefined there are no own changes to carry over, and the copies are made
    // from the definitions alone.
    extensions.onExtensionInstalled((extension, replaced) => void database.whenWritable(() => shortcuts.replace(extension, replaced)));
    extensions.onExtensionUninstalled(id => void database.whenWritable(() => shortcuts.remove(getExtensionGroup(id))));
    pages.serve(extensionShortcutsService, {
        addMissing: (_, id) =>
            database.whenWritable(() => {
                // Looked up when the work runs and not when the page asks, so an extension that is
                // gone by then is passed over.
                const extension = extensions.get(id);
                if (extension) shortcuts.addMissing(extension);
            }),
        addFirst: (_, id) =>
            database.whenWritable(() => {
                const extension = extensions.get(id);
                // Copies in the trash count too: whoever has deleted them all does not get them
                // again this way, whereas addMissing would bring them back.
                if (extension && !shortcuts.hasEverHad(extension)) shortcuts.add(extension);
            })
    });
}

class OwnedShortcuts {
    #database: ApplicationDatabase;

    constructor(database: ApplicationDatabase) {
        this.#database = database;
    }

    add(extension: ExtensionWithShortcuts, ownChanges?: Map<string, object>): void {
        // Own changes are spread last and so win over the definition. A definition without an
        // entry in the map, such as one new in this version, is copied as it is.
        const copies = getExtensionShortcuts(extension).map(shortcut => ({ ...copyForExtension(shortcut, extension.id), ...ownChanges?.get(shortcut.id) }));
        this.#database.table(shortcutsStore).createAll(copies);
    }

    /** One that was deleted comes back from the trash: undo must not bring a second one. */
    addMissing(extension: ExtensionWithShortcuts): void {
        const table = this.#database.table(shortcutsStore);
        const [stored, deleted] = [this.#findCopies(extension, { inTrash: false }), this.#findCopies(extension, { inTrash: true })];
        this.#database.atomically(() => {
            // With definitions a, b and c, of which a is stored and b is in the trash, a is left
            // alone, b is restored and c is created.
            for (const shortcut of getExtensionShortcuts(extension).filter(({ id }) => !stored.has(id))) {
                const copy = copyForExtension(shortcut, extension.id);
                const id = deleted.get(shortcut.id);
                if (id === undefined) table.create(copy);
                else {
                    table.undelete({ id });
                    // The restored row keeps its id, but the fields of the current definition are
                    // written over those that it had.
                    table.update({ id, ...copy });
                }
            }
        });
    }

    /** Keys, names and buttons that the user has given to the shortcuts of the replaced version stay. */
    replace(extension: ExtensionWithShortcuts, replaced: ExtensionWithShortcuts | undefined): void {
        this.#database.atomically(() => {
            // Must come before the removal, which deletes the very rows that the changes are read
            // from.
            const ownChanges = replaced && this.#getOwnChanges(replaced);
            this.remove(getExtensionGroup(extension.id));
            this.add(extension, ownChanges);
        });
    }

    /**
     * Copies are compared with the definitions of the version they were made from. Against the new
     * version, whatever the extension itself has changed would pass for a change by the user.
     */
    #getOwnChanges(extension: ExtensionWithShortcuts): Map<string, object> {
        const table = this.#database.table(shortcutsStore);
        const definitions = new Map(getExtensionShortcuts(extension).map(definition => [definition.id, definition]));
        // Copies whose definition is not in the extension are dropped here, which is what makes
        // the lookup of the definition below certain to succeed.
        const copies = [...this.#findCopies(extension, { inTrash: false })].filter(([originalId]) => definitions.has(originalId));
        return new Map(copies.map(([originalId, id]) => [originalId, getOwnChanges(table.findById(id)!, definitions.get(originalId)!)]));
    }

    /** Those in the trash too, since nothing could bring them back. */
    remove(groupName: string): void {
        const { connection } = this.#database;
        // Ids leave the database as text, the form in which they are handled here, so a large one
        // loses no digits as a JavaScript number.
        const sql = 'DELETE FROM "shortcuts/shortcuts" WHERE groupName = ? RETURNING CAST(id AS TEXT) AS id';
        this.#database.atomically(() => {
            const gone = connection.prepare<[string], { id: string }>(sql).all(groupName);
            // The statement goes past the table, so the deletion has to be announced separately.
            // The rows hold an id and no name, which followShortcuts takes as gone for good.
            this.#database.table(shortcutsStore).announceDeleted(gone);
        });
    }

    hasEverHad(extension: ExtensionWithShortcuts): boolean {
        return [false, true].some(inTrash => this.#findCopies(extension, { inTrash }).size > 0);
    }

    /** The ids of the copies, by those of their definitions. */
    #findCopies({ id }: ExtensionWithShortcuts, { inTrash }: { inTrash: boolean }): Map<string, string> {
        // Raw rows are plain pairs, just what a Map is built from; if two copies shared an
        // originalId, the later row would win. SQLite has no booleans, so the flag is compared as
        // 0 or 1.
        const sql = 'SELECT originalId, CAST(id AS TEXT) FROM "shortcuts/shortcuts" WHERE groupName = ? AND deleted = ?';
        return new Map(this.#database.connection.prepare<[string, number], [string, string]>(sql).raw().all(getExtensionGroup(id), Number(inTrash)));
    }
}
