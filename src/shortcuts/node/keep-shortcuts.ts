import { instrumentStore } from '../../instrument/common/instrument-store.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import type { ExtensionsRegistry } from '../../platform/node/extensions/extensions-registry.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { copyForExtension, getExtensionShortcuts } from '../common/extension-shortcuts.ts';
import { extensionShortcutsService } from '../common/extension-shortcuts-service.ts';
import { getExtensionGroup, getInstrumentGroup } from '../common/shortcut.ts';
import { shortcutsStore } from '../common/shortcuts-store.ts';
import '../common/groups-store.ts';

type Extensions = Pick<ExtensionsRegistry, 'get' | 'onExtensionInstalled' | 'onExtensionUninstalled'>;

/** Lets shortcuts come and go with the extension, and go with the instrument, that they belong to. None of this can be undone. */
export function keepShortcuts(pages: Pages, database: ApplicationDatabase, extensions: Extensions): void {
    const shortcuts = new OwnedShortcuts(database);
    extensions.onExtensionInstalled(extension => void database.whenWritable(() => shortcuts.add(extension, () => true)));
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

class OwnedShortcuts {
    #database: ApplicationDatabase;

    constructor(database: ApplicationDatabase) {
        this.#database = database;
    }

    add(extension: Parameters<typeof getExtensionShortcuts>[0], isWanted: (originalId: string) => boolean): void {
        const wanted = getExtensionShortcuts(extension).filter(({ id }) => isWanted(id));
        this.#database.table(shortcutsStore).createAll(wanted.map(shortcut => copyForExtension(shortcut, extension.id)));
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
