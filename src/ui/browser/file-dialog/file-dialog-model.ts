import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { findWindowsProblem, getFileName, getFolderName } from '../../../base/common/file-names.ts';
import type { FolderEntry, FolderListing, FolderPlace } from '../../../platform/common/files/files-service.ts';
import { matchesFilter, withEnding, type FileFilter, type FileSystem, type SaveDialogOptions } from '../../common/file-dialog.ts';
import { isFlag, isText, ViewState } from '../view-state.ts';

export interface FileDialogRequest {
    kind: 'open' | 'save' | 'folder';
    multiple?: boolean | undefined;
    defaultPath?: string | undefined;
    filters?: readonly FileFilter[] | undefined;
    extension?: SaveDialogOptions['extension'];
    refuse?: SaveDialogOptions['refuse'];
}

const lastFolder = new ViewState('file-dialog/folder', isText, '');
const showsHidden = new ViewState('file-dialog/hidden', isFlag, false);

const isPath = (text: string): boolean => /[\\/]/.test(text);

const isWhole = (path: string): boolean => /^([A-Za-z]:)?[\\/]/.test(path);

/** As on the command line, "~/data" is a folder in the user's own. */
const isInHome = (path: string): boolean => /^~([\\/]|$)/.test(path);

const join = (folder: string, name: string): string => {
    const separator = folder.includes('\\') ? '\\' : '/';
    return folder.endsWith(separator) ? folder + name : folder + separator + name;
};

/** Windows makes something else of some names than a file, and says nothing. */
const findNameProblem = (path: string): string | undefined => (/^([a-z]:|\\)/i.test(path) ? findWindowsProblem(getFileName(path)) : undefined);

/** What a file dialog shows and what its buttons do. */
export class FileDialogModel {
    folder: FolderListing = { path: '', entries: [] };
    places: readonly FolderPlace[] = [];
    /** Names of the marked entries. */
    selected: readonly string[] = [];
    /** What the user typed as the name; nothing while the marked entries say it. */
    typed: string | undefined = undefined;
    filter: FileFilter | undefined;
    message: string | undefined = undefined;
    private anchor: string | undefined;
    private visits = 0;
    private started: Promise<void> | undefined;

    constructor(
        readonly request: FileDialogRequest,
        private readonly files: FileSystem,
        private readonly mayReplace: (name: string) => Promise<boolean>
    ) {
        this.filter = request.filters?.[0];
        makeObservable<this, 'selectedNames'>(this, {
            selectedNames: computed,
            folder: observableRef,
            places: observableRef,
            selected: observableRef,
            typed: observable,
            filter: observableRef,
            message: observable,
            entries: computed,
            type: action,
            select: action,
            chooseFilter: action
        });
    }

    get showsHidden(): boolean {
        return showsHidden.value;
    }

    set showsHidden(shows: boolean) {
        showsHidden.value = shows;
    }

    /** Folders first; files only as far as the filter lets them. */
    get entries(): FolderEntry[] {
        const { kind } = this.request;
        const isShown = (entry: FolderEntry) =>
            (showsHidden.value || !entry.name.startsWith('.')) && (entry.isFolder || (kind !== 'folder' && matchesFilter(entry.name, this.filter)));
        const order = new Intl.Collator(undefined, { numeric: true });
        return this.folder.entries.filter(isShown).sort((a, b) => Number(b.isFolder) - Number(a.isFolder) || order.compare(a.name, b.name));
    }

    private get selectedNames(): ReadonlySet<string> {
        return new Set(this.selected);
    }

    isSelected(name: string): boolean {
        return this.selectedNames.has(name);
    }

    get name(): string {
        if (this.typed !== undefined) return this.typed;
        const names = this.chosen.map(entry => entry.name);
        return names.length > 1 ? names.map(name => `"${name}"`).join(' ') : (names[0] ?? '');
    }

    /** The marked entries that the dialog could answer with. */
    private get chosen(): FolderEntry[] {
        const wantsFolder = this.request.kind === 'folder';
        return this.entries.filter(entry => this.isSelected(entry.name) && entry.isFolder === wantsFolder);
    }

    /** Names can be typed at once, while the folder is still being read: what is typed then stays. */
    start(): Promise<void> {
        void this.files.places().then(places => runInAction(() => (this.places = places)));
        return (this.started ??= this.findStart());
    }

    /** Whether a folder is shown. */
    get isReady(): boolean {
        return this.folder.path !== '';
    }

    /** Goes to where the caller wants to start, or to the last folder, or home. */
    private async findStart(): Promise<void> {
        const { defaultPath = '', kind } = this.request;
        const name = isPath(defaultPath) ? getFileName(defaultPath) : defaultPath;
        if (kind === 'save') this.type(name);
        if (isPath(defaultPath)) {
            const isFolder = await this.visit(defaultPath, true);
            if (isFolder && kind === 'save' && this.typed === name) this.type('');
            // The user may have gone elsewhere meanwhile.
            if (isFolder || this.isReady) return;
            const isThere = await this.visit(getFolderName(defaultPath), true);
            if (isThere && kind !== 'save' && this.typed === undefined) this.select(name);
            if (isThere || this.isReady) return;
        }
        if (!(await this.visit(lastFolder.value, true))) await this.visit('');
    }

    /** Shows another folder; where that fails, the present one stays and a message says why. */
    async visit(path: string, isSilent = false): Promise<boolean> {
        const visit = ++this.visits;
        try {
            const folder = await this.files.list(await this.fromHome(path));
            // A slow folder must not replace one that was asked for later.
            if (visit === this.visits) this.show(folder);
            return true;
        } catch (error) {
            if (visit === this.visits && !isSilent) this.say((error as Error).message);
            return false;
        }
    }

    private async fromHome(path: string): Promise<string> {
        return isInHome(path) ? (await this.files.list('')).path + path.slice(1) : path;
    }

    private show(folder: FolderListing): void {
        const isFirst = !this.isReady;
        runInAction(() => {
            this.folder = folder;
            this.selected = [];
            this.message = undefined;
            if (this.request.kind !== 'save' && !isFirst) this.typed = undefined;
        });
    }

    private say(message: string): undefined {
        runInAction(() => (this.message = message));
        return undefined;
    }

    /** Goes to the folder above and marks the one that was left. */
    async up(): Promise<void> {
        const { path, parent } = this.folder;
        if (parent !== undefined && (await this.visit(parent))) this.select(getFileName(path));
    }

    async createFolder(name: string): Promise<void> {
        const path = join(this.folder.path, name);
        const problem = findNameProblem(path);
        if (problem) return this.say(problem);
        try {
            await this.files.createFolder(path);
            if (await this.visit(this.folder.path)) this.select(name);
        } catch (error) {
            this.say((error as Error).message);
        }
    }

    type(name: string): void {
        this.typed = name;
        this.message = undefined;
    }

    chooseFilter(filter: FileFilter | undefined): void {
        this.filter = filter;
    }

    /** Marks an entry. With several files allowed, `toggle` adds or removes it and `extend` marks up to it. */
    select(name: string, { toggle = false, extend = false } = {}): void {
        const names = this.entries.map(entry => entry.name);
        const from = names.indexOf(this.anchor ?? '');
        const at = names.indexOf(name);
        if (this.request.multiple && extend && from >= 0) this.selected = names.slice(Math.min(from, at), Math.max(from, at) + 1);
        else if (this.request.multiple && toggle) {
            this.selected = this.selected.includes(name) ? this.selected.filter(each => each !== name) : [...this.selected, name];
        } else this.selected = [name];
        if (!extend) this.anchor = name;
        this.message = undefined;
        const entry = this.folder.entries.find(each => each.name === name);
        if (this.request.kind !== 'save' || !entry?.isFolder) this.typed = undefined;
    }

    enterFolder(name: string): Promise<boolean> {
        return this.visit(join(this.folder.path, name));
    }

    /** The answer, or nothing when the dialog has to stay: a folder was opened or something is to be said. */
    async accept(): Promise<string[] | undefined> {
        const typed = this.name.trim();
        // The folder may be on a drive that doesn't answer.
        if (!this.isReady && !isWhole(typed) && !isInHome(typed)) await this.started;
        const { kind } = this.request;
        const { path } = this.folder;
        if (this.typed === undefined && this.chosen.length > 0 && kind !== 'save') return this.chosen.map(entry => join(path, entry.name));
        const name = await this.fromHome(this.name.trim());
        if (name === '') {
            if (kind === 'folder') return [path];
            const folder = this.selected[0];
            if (folder === undefined) return this.say(kind === 'save' ? 'Enter a name for the file.' : 'Choose a file.');
            await this.enterFolder(folder);
            return undefined;
        }
        const target = isWhole(name) ? name : join(path, name);
        const folder = await this.files.list(target).catch(() => undefined);
        if (folder) {
            if (kind === 'folder') return [folder.path];
            this.show(folder);
            this.type('');
            return undefined;
        }
        return kind === 'save' ? this.acceptNew(target) : this.acceptTyped(target);
    }

    private async acceptTyped(target: string): Promise<string[] | undefined> {
        if (this.request.kind === 'folder') return this.say(`There is no folder "${getFileName(target)}".`);
        for (const path of [target, withEnding(target, this.filter)]) if (await this.files.exists(path)) return [path];
        return this.say(`There is no file "${getFileName(target)}".`);
    }

    private async acceptNew(target: string): Promise<string[] | undefined> {
        const path = withEnding(target, this.filter, this.request.extension);
        const folder = getFolderName(path);
        if (!(await this.files.exists(folder))) return this.say(`There is no folder "${folder}".`);
        const refusal = findNameProblem(path) ?? this.request.refuse?.(path);
        if (refusal) return this.say(refusal);
        if ((await this.files.exists(path)) && !(await this.mayReplace(getFileName(path)))) return undefined;
        return [path];
    }

    /** Remembers the folder for the next dialog: that of a file may have been typed. */
    leave([path]: string[]): void {
        lastFolder.value = this.request.kind === 'folder' ? this.folder.path : getFolderName(path!);
    }
}
