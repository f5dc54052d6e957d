/*
 * Keeps which scrapbook files this window knows, which one is open and how the panel is shown, and
 * saves this as view state. The constructor restores the saved values but opens no file; that
 * waits for the first call of opened. Files are opened through openScrapbookFile, which lets the
 * store load first and then adds the path to the list. The open file's path is held by the store
 * alone, and selectedFile passes it on.
 */
import { computed, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import { isRecord } from '../../base/common/is-record.ts';
import { validators } from '../../base/common/validators.ts';
import { mainProcess, mirror } from '../../platform/browser/messages/main-process.ts';
import { applicationInfo } from '../../platform/common/application-info.ts';
import { filesService } from '../../platform/common/files/files-service.ts';
import { confirmPromise } from '../../ui/browser/dialog/message-box.tsx';
import { showOpenDialog } from '../../ui/browser/file-dialog/show-file-dialog.tsx';
import { showGenericDialog } from '../../ui/browser/generic-dialog/show-generic-dialog.tsx';
import { showFailure } from '../../ui/browser/toast/tell-failure.ts';
import { readViewState, writeViewState } from '../../ui/browser/view-state.ts';
import { ALL_FILES } from '../../ui/common/file-dialog.ts';
import { SCRAPBOOK_FILE_EXTENSION } from '../common/scrapbook-services.ts';
import { getScrapbookName, parseItemUrl } from './item-links.ts';
import { type ScrapbookItem, ScrapbookStore } from './scrapbook-store.ts';

const CONFIGURATION = 'ScrapbookManagerConf';

type DockOption = 'float' | 'dock';

const files = mainProcess.client(filesService);

/** Where new scrapbook files are made. */
const inScrapbooksFolder = (name: string): string => {
    // For the name Default this gives the scrapbooks folder inside the user data folder, then
    // Default with the scrapbook extension, joined with the platform's own separator.
    const { userDataFolder, pathSeparator } = mirror(applicationInfo);
    return [userDataFolder, 'scrapbooks', `${name}.${SCRAPBOOK_FILE_EXTENSION}`].join(pathSeparator);
};

/** The scrapbook files that this window knows, and how the panel shows the open one. */
export class ScrapbookManagerModel {
    files: readonly string[] = [];
    isVisible = false;
    dockOption: DockOption = 'float';
    /** The panel has the focus. */
    isFocused = false;
    readonly store = new ScrapbookStore();
    /**
     * What was saved when the window started. It isn't updated later, so openLast can still find
     * the last file after the configuration has been written again.
     */
    private readonly saved = readViewState(CONFIGURATION, isRecord, {});
    private start: Promise<void> | undefined;

    constructor() {
        // The saved record is only known to be a record, so each value is checked: entries of
        // files that aren't strings are dropped, and a dockOption other than 'dock' leaves
        // 'float'.
        const { files, isVisible, dockOption } = this.saved;
        if (Array.isArray(files)) this.files = files.filter(file => typeof file === 'string');
        this.isVisible = isVisible === true;
        if (dockOption === 'dock') this.dockOption = dockOption;
        // files is observed by reference, so it has to be replaced by a new array; pushing to it
        // would neither render nor save anything.
        makeObservable(this, { files: observableRef, isVisible: observable, dockOption: observable, selectedFile: computed });
        reaction(
            () => ({ files: this.files, selectedFile: this.selectedFile, isVisible: this.isVisible, dockOption: this.dockOption }),
            // The file that was open last is opened with the first need.
            configuration => writeViewState(CONFIGURATION, { ...configuration, selectedFile: configuration.selectedFile ?? this.saved.selectedFile })
        );
    }

    get defaultFile(): string {
        return inScrapbooksFolder('Default');
    }

    /** The file that is open. */
    get selectedFile(): string | undefined {
        return this.store.filePath;
    }

    toggle(): void {
        this.show(!this.isVisible);
    }

    show(isVisible: boolean): void {
        runInAction(() => (this.isVisible = isVisible));
    }

    dock(dockOption: DockOption): void {
        runInAction(() => (this.dockOption = dockOption));
    }

    /** Opens the file that was open last. To be awaited by whoever needs an item. Never rejects. */
    opened(): Promise<void> {
        // The first call starts the work and later ones share its promise, so the panel and
        // whoever needs an item can both call this in any order.
        return (this.start ??= this.openLast().catch(showFailure));
    }

    private async openLast(): Promise<void> {
        const areThere = await Promise.all(this.files.map(file => files.exists(file)));
        // Files that are gone from the disk leave the list, and with it the saved configuration.
        runInAction(() => (this.files = this.files.filter((_, index) => areThere[index])));
        // Looked up in the filtered list, so a last file that is gone gives undefined and the
        // default file is opened.
        const last = this.files.find(file => file === this.saved.selectedFile);
        try {
            // The await matters: without it a rejection would pass by this catch, and the default
            // file wouldn't be opened instead.
            if (last) return await this.openScrapbookFile(last);
        } catch (error) {
            showFailure(error);
        }
        // May create the file, as on a first start there is none.
        await this.openScrapbookFile(this.defaultFile, true);
    }

    /** A file that can't be opened changes nothing. */
    async openScrapbookFile(path: string, mayCreate = false): Promise<void> {
        // Rejects before the list is touched, so a path that can't be opened isn't remembered.
        await this.store.load(path, mayCreate);
        if (!this.files.includes(path)) runInAction(() => (this.files = [...this.files, path]));
    }

    async createNewScrapbookFile(): Promise<void> {
        // Compares the shown names without regard to case or outer spaces, in whatever folder the
        // known files lie: with "Mine" in the list, " mine " is taken.
        const isTaken = (name: string) => this.files.some(file => getScrapbookName(file).toLowerCase() === name.trim().toLowerCase());
        const isNew = ({ name }: { name?: string }) => (isTaken(name ?? '') ? 'Scrapbook file with the same name already exists' : null);
        const fields = [{ name: 'name', type: 'string', displayName: 'Scrabook file name', validators: [validators.required, isNew, validators.invalidCharacters('/\\:*?"<>|')] } as const];
        // A dialog that rejects counts as no answer, and nothing is created.
        const answer = await showGenericDialog({ dialogDefinition: { title: 'New Scrapbook File', fields }, values: { name: '' } }).catch(() => undefined);
        if (answer) await this.openScrapbookFile(inScrapbooksFolder(String(answer.values.name).trim()), true);
    }

    async selectScrapbookFile(): Promise<void> {
        const filters = [
            { name: 'QEL Scrapbook files', extensions: [SCRAPBOOK_FILE_EXTENSION] },
            ALL_FILES
        ];
        const { filePaths } = await showOpenDialog({ filters });
        // An empty choice does nothing. Unlike a new file, a chosen one is opened without leave to
        // create it.
        if (filePaths[0]) await this.openScrapbookFile(filePaths[0]);
    }

    /** Forgets the file, which stays on the disk. */
    async deleteScrapbookFile(path: string): Promise<void> {
        if (!(await confirmPromise('Are you sure?', 'The scrapbook leaves this list. Its file stays where it is.'))) return;
        // The default file takes over before the path leaves the list. If it can't be opened, the
        // error ends the method here and the list stays as it was.
        if (path === this.selectedFile) await this.openScrapbookFile(this.defaultFile, true);
        runInAction(() => (this.files = this.files.filter(file => file !== path)));
    }

    /** Nothing for an item of a file that isn't open, or one that is gone. */
    findItem(url: string): ScrapbookItem | undefined {
        const link = parseItemUrl(url);
        return link?.filePath === this.selectedFile ? this.store.findItem(link!.id) : undefined;
    }
}

/** The one of this window. */
export const model = new ScrapbookManagerModel();
