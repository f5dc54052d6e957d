/*
 * Carries out what the user does with the list of databases: create, open, select, activate,
 * remove. The list itself belongs to `instrumentDatabases`; only the selected path and the last
 * used folders are kept here. Creating and opening both end in `#add`, which asks whether the
 * database is to become active, lists it, selects it, and may offer a restart. Before a database
 * from elsewhere is listed, the user is asked about what it would start by itself.
 */
import { makeObservable, computed, observableRef, runInAction } from 'mobx';
import { instrumentDatabases } from '../../../platform/browser/database/instrument-databases.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import type { DatabaseInfo } from '../../../platform/common/database/databases.ts';
import { systemService } from '../../../platform/common/system/system-service.ts';
import { confirmPromise, confirmWithCare } from '../../../ui/browser/dialog/message-box.tsx';
import { showOpenDialog, showSaveDialog } from '../../../ui/browser/file-dialog/show-file-dialog.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { ViewText } from '../../../ui/browser/view-state.ts';
import { ALL_FILES } from '../../../ui/common/file-dialog.ts';
import { letWait, listStarting } from '../../common/database-transfer.ts';

const system = mainProcess.client(systemService);

export const DATABASE_FILTERS = [
    { name: 'DB files', extensions: ['db'] },
    ALL_FILES
];

const lastSavePath = new ViewText('lastDatabaseSavePath');
const lastOpenPath = new ViewText('lastDatabaseOpenPath');

/**
 * Cuts off the file name and keeps the separator, of either kind: "/data/lab.db" gives "/data/".
 * The next dialog then begins in that folder, with no name filled in.
 */
const folderOf = (path: string) => path.replace(/[^/\\]*$/, '');

/** What the settings page does with the list of databases. */
class DatabaseSettings {
    private selectedPath = '';

    constructor() {
        makeObservable<this, 'selectedPath'>(this, { selectedPath: observableRef, selected: computed });
    }

    /** The active one, unless the user has selected another that is still listed. */
    get selected(): DatabaseInfo | undefined {
        // A path that is no longer listed finds nothing, so the selection falls back to the active
        // database by itself after a removal.
        return instrumentDatabases.getDatabaseByFilePath(this.selectedPath) ?? instrumentDatabases.activeDatabase;
    }

    select(path: string): void {
        runInAction(() => (this.selectedPath = path));
    }

    /** The next start uses another database than the one that this run has open. */
    get isRestartRequired(): boolean {
        return instrumentDatabases.activeDatabase?.filePath !== instrumentDatabases.activeDatabasePath;
    }

    async createNewDatabase(): Promise<void> {
        const { filePath } = await showSaveDialog({
            title: 'Create a new database',
            filters: DATABASE_FILTERS,
            defaultPath: lastSavePath.value,
            // A text refuses the path and says why; `undefined` accepts it.
            refuse: path => (instrumentDatabases.getDatabaseByFilePath(path) ? 'This is one of your databases. Choose another name, so that nothing in it is lost.' : undefined)
        });
        if (filePath === undefined) return;
        await tellFailure(async () => {
            // The folder is remembered only after the file could be created, so a place that
            // failed is not offered again.
            await instrumentDatabases.createDatabase(filePath);
            lastSavePath.value = folderOf(filePath);
            await this.#add(filePath);
        });
    }

    async openDatabase(): Promise<void> {
        const { filePaths } = await showOpenDialog({ title: 'Open an existing database', filters: DATABASE_FILTERS, defaultPath: lastOpenPath.value });
        const [filePath] = filePaths;
        if (filePath === undefined) return;
        lastOpenPath.value = folderOf(filePath);
        await tellFailure(async () => {
            // The check comes first: a file that fails it is neither searched for what it starts
            // nor added. A database that is already listed isn't asked about again, but still goes
            // through `#add`, where it can be made active.
            await instrumentDatabases.checkDatabase(filePath);
            if (!instrumentDatabases.getDatabaseByFilePath(filePath)) await askToStart(filePath);
            await this.#add(filePath);
        });
    }

    async setAsActiveDatabase(): Promise<void> {
        const { selected } = this;
        if (!selected) return;
        // The question about a restart follows only when the change has succeeded.
        if (await tellFailure(() => instrumentDatabases.setAsActiveDatabase(selected.filePath))) await this.askForRestart();
    }

    /** Takes the selected database from the list; its file stays. */
    async deleteDatabase(): Promise<void> {
        const { selected } = this;
        // The active database can't be removed, even if a caller gets past the disabled button.
        if (selected && !selected.isActive) await tellFailure(() => instrumentDatabases.removeDatabase(selected.filePath));
    }

    async showDatabasePathInFolder(): Promise<void> {
        const { selected } = this;
        if (selected) await tellFailure(() => system.showItemInFolder(selected.filePath));
    }

    async askForRestart(): Promise<void> {
        if (!this.isRestartRequired) return;
        const detail = 'Restart is required to finish activation of new database.';
        if (await confirmPromise('Do you want to restart the application?', detail)) await system.restart();
    }

    async #add(filePath: string): Promise<void> {
        // Asked before anything is added, since `addDatabase` takes the answer along. Both callers
        // run this inside `tellFailure`, so a failure here is told there.
        const becomeActive = await confirmPromise('Do you want to make this database active?');
        await instrumentDatabases.addDatabase(filePath, becomeActive);
        // Only a listed path counts as selected, so this comes after the adding.
        this.select(filePath);
        if (becomeActive) await this.askForRestart();
    }
}

const SHOWN = 5;

/**
 * Seven names give the first five "and 2 more"; five names are shown without an addition.
 */
const enumerate = (names: readonly string[]): string => names.slice(0, SHOWN).join(', ') + (names.length > SHOWN ? ` and ${names.length - SHOWN} more` : '');

/** Whose database it is only the user knows, and what is in it can be anything. */
async function askToStart(filePath: string): Promise<void> {
    // Both lists can be empty, and then there is nothing to ask.
    const { connections, shortcuts } = await listStarting(filePath);
    const starts = [
        ...(connections.length > 0 ? [`As soon as it is in use, it connects to what is named there: ${enumerate(connections)}.`] : []),
        ...(shortcuts.length > 0 ? [`Its shortcuts run programs, or have keys of their own: ${enumerate(shortcuts)}.`] : [])
    ];
    if (starts.length === 0) return;
    const detail = `${starts.join(' ')} Agree if the database is yours, or if you know who made it. Otherwise each instrument waits until you connect it, and each of these shortcuts asks before it runs for the first time.`;
    // A refusal doesn't stop the opening: the database is still added, but `letWait` has finished
    // with it by then. If that fails, the error reaches `tellFailure` in `openDatabase`, and
    // nothing is added.
    if (!(await confirmWithCare(`Trust "${filePath}"?`, detail))) await letWait(filePath);
}

export const databaseSettings = new DatabaseSettings();
