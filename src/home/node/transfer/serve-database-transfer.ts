/*
 * Serves the pages that ask to export the database to a file or to import one, and reports to the
 * asking page how far the work is. An export writes the file, then remembers a digest of its
 * shortcuts, and only then removes archived history if the options ask for it. An import prepares
 * the file, looks up that digest, and has the writing worker copy the rows in before their ids are
 * announced.
 */
import { realpath, rm } from 'node:fs/promises';
import { isAgreed, rememberAgreement } from '../../../platform/node/agreements.ts';
import type { ApplicationDatabase } from '../../../platform/node/database/application-database.ts';
import type { InstrumentDatabases } from '../../../platform/node/database/instrument-databases.ts';
import type { PageConnection, Pages } from '../../../platform/node/messages/pages.ts';
import { followProgress, type SharedProgress, showIn } from '../../../platform/node/workers/shared-progress.ts';
import { databaseTransferService, type ExportOptions, transferProgressEvent } from '../../common/database-transfer.ts';
import type { StartOfRest } from './copy-to-file.ts';
import { removeArchived } from './remove-archived.ts';
import { digestShortcuts, exportToFile, importFile, prepareImport } from './transfer-services.ts';

interface Surroundings {
    database: ApplicationDatabase;
    databases: Pick<InstrumentDatabases, 'createDatabase'>;
}

export function serveDatabaseTransfer(pages: Pages, { database, databases }: Surroundings): void {
    pages.serve(databaseTransferService, {
        exportDatabase: (page, path, options) => withProgress(page, path, progress => exportDatabase({ database, databases }, path, options, progress)),
        importDatabase: (page, path) => withProgress(page, path, progress => importDatabase(database, path, progress))
    });
}

/** The kind of agreement to what shortcuts do that the user has exported: they need no other one when they come back. */
const OWN_SHORTCUTS = 'exported shortcuts';

/** What is in an archive leaves the history only when the file is complete. */
export async function exportDatabase({ database, databases }: Surroundings, name: string, options: ExportOptions, progress: SharedProgress): Promise<void> {
    // Stays null when the export answers no start of the rest; then nothing is removed, whatever
    // the options say.
    let before: StartOfRest = null;
    await databases.createDatabase(name, async path => void (before = await exportToFile({ path, name, options, progress })));
    // Reads the file under its final name, so it has to follow `createDatabase`.
    const known = digestShortcuts(name).then(digest => rememberAgreement(OWN_SHORTCUTS, digest));
    await known.catch(error => console.warn('Exported shortcuts will ask when they come back:', error));
    // The copying is complete, so its share stays at 1 and only the second moves: 5000 of 20000
    // rows done reports (1, 0.25).
    if (options.removeHistoryAfterExport && before !== null) await removeArchived(database, name, before, removed => showIn(progress)(1, removed));
}

export async function importDatabase(database: ApplicationDatabase, name: string, progress: SharedProgress): Promise<void> {
    // Resolves links first, so that another path to the open database is refused too.
    if ((await realpath(name)) === (await realpath(database.path))) throw new Error(`"${name}" is the database that is open`);
    const path = await prepareImport(name);
    try {
        const areShortcutsOwn = await isAgreed(OWN_SHORTCUTS, await digestShortcuts(path));
        const created = await database.writeInWorker(() => importFile({ path, name, areShortcutsOwn, progress }));
        for (const [store, ids] of Object.entries(created)) database.tableNamed(store).announceCreated(ids);
    } finally {
        // A file that is already current is used in place, and `path` equals `name`: that one
        // belongs to the user and must stay.
        if (path !== name) await rm(path, { force: true });
    }
}

/** Tells a page how far the work on a file is. */
const withProgress = (page: PageConnection, path: string, work: (progress: SharedProgress) => Promise<void>): Promise<void> =>
    followProgress((done, removed) => page.emit(transferProgressEvent, { path, done, removed }), work);
