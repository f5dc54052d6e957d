import { instrumentStore } from '../../instrument/common/instrument-store.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import type { ExtensionsRegistry } from '../../platform/node/extensions/extensions-registry.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { copyForExtension, getExtensionShortcuts, getOwnChanges } from '../common/extension-shortcuts.ts';
import { extensionShortcutsService } from '../common/extension-shortcuts-service.ts';
import { getExtensionGroup, getInstrumentGroup } from '../common/shortcut.ts';
import { shortcutsStore } from '../common/shortcuts-store.ts';
import '../common/groups-store.ts';

type Extensions = Pick<ExtensionsRegistry, 'get' | 'onExtensionInstalled' | 'onExtensionUninstalled'>;

/** Lets shortcuts come and go with the extension, and go with the instrument, that they belong to. None of this can be undone. */
export function keepShortcuts(pages: Pages, database: ApplicationDatabase, extensions: Extensions): void {
    const shortcuts = new OwnedShortcuts(database);
    extensions.onExtensionInstalled((extension, replaced) => void database.whenWritable(() => shortcuts.replace(extension, replaced)));
    extensions.onExtensionUninstalled(id => void database.whenWritable(() => shortcuts.remove(getExtensionGroup(id))));
    pages.serve(extensionShortcutsService, {
        addMissing: (_, id) =>
            database.whenWritable(() => {
                const extension = extensions.get(id);
                const stored = shortcuts.findOriginals(id, { inTrash: false });
                if (extension) shortcuts.add(extension, originalId => !stored.has(originalId));
            }),
        addFirst: (_, id) =>
            database.whenWritable(() => {
                const extension = extensions.get(id);
                if (extension && shortcuts.findOriginals(id, { inTrash: true }).size === 0) shortcuts.add(extension, () => true);
            })
    });
    const gone = ({ id }: { id?: string }, { deletePermanently }: { deletePermanently?: boolean }) => {
        // The database may give the id to the next instrument.
        if (id !== undefined && deletePermanently) void database.whenWritable(() => shortcuts.remove(getInstrumentGroup(id)));
    };
    instrumentStore.watch({ createObject() {}, updateObject() {}, deleteObject: (row, _, options) => gone(row, options) }, { skipInitialQuery: true });
}

type Extension = Parameters<typeof getExtensionShortcuts>[0];

class OwnedShortcuts {
    #database: ApplicationDatabase;

    constructor(database: ApplicationDatabase) {
        this.#database = database;
    }

    add(extension: Extension, isWanted: (originalId: string) => boolean, ownChanges?: Map<string, object>): void {
        const wanted = getExtensionShortcuts(extension).filter(({ id }) => isWanted(id));
        const copies = wanted.map(shortcut => ({ ...copyForExtension(shortcut, extension.id), ...ownChanges?.get(shortcut.id) }));
        this.#database.table(shortcutsStore).createAll(copies);
    }

    /** Keys, names and buttons that the user has given to the shortcuts of the replaced version stay. */
    replace(extension: Extension, replaced: Extension | undefined): void {
        this.#database.atomically(() => {
            const ownChanges = replaced && this.#getOwnChanges(replaced);
            this.remove(getExtensionGroup(extension.id));
            this.add(extension, () => true, ownChanges);
        });
    }

    #getOwnChanges(extension: Extension): Map<string, object> {
        const table = this.#database.table(shortcutsStore);
        const definitions = new Map(getExtensionShortcuts(extension).map(definition => [definition.id, definition]));
        const sql = 'SELECT CAST(id AS TEXT) FROM "shortcuts/shortcuts" WHERE groupName = ? AND deleted = 0';
        const ids = this.#database.connection.prepare<[string], string>(sql).pluck().all(getExtensionGroup(extension.id));
        return new Map(
            ids.flatMap(id => {
                const copy = table.findById(id)!;
                const definition = definitions.get(copy.originalId ?? '');
                return definition ? [[definition.id, getOwnChanges(copy, definition)]] : [];
            })
        );
    }

    /** Those in the trash too, since nothing could bring them back. */
    remove(groupName: string): void {
        const { connection } = this.#database;
        const sql = 'DELETE FROM "shortcuts/shortcuts" WHERE groupName = ? RETURNING CAST(id AS TEXT) AS id';
        this.#database.atomically(() => {
            const gone = connection.prepare<[string], { id: string }>(sql).all(groupName);
            this.#database.table(shortcutsStore).announceDeleted(gone);
        });
    }

    /** The definitions of which there is a copy. */
    findOriginals(extensionId: string, { inTrash }: { inTrash: boolean }): Set<string> {
        const sql = 'SELECT originalId FROM "shortcuts/shortcuts" WHERE groupName = ? AND deleted <= ?';
        return new Set(this.#database.connection.prepare<[string, number], string>(sql).pluck().all(getExtensionGroup(extensionId), Number(inTrash)));
    }
}
