import { computed, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import { getFileName, getFolderName } from '../../../base/common/file-names.ts';
import { stringCompare } from '../../../base/common/text.ts';
import { runWindowCommand } from '../../../platform/browser/windows/window-commands.ts';
import type { RecentFile } from '../../../platform/common/settings/settings-service.ts';
import { settingsController } from '../../../ui/browser/settings/settings-controller.ts';
import { ViewText } from '../../../ui/browser/view-state.ts';
import { readFlowSupport } from './read-flow-support.ts';

const ALPHABETICALLY = 'alphabetically';

/** A project is read for its buttons when it stays selected for longer than a double click takes, in milliseconds: opening it is to have no rival. */
const PATIENCE = 500;

/** How a project file is shown: its name in two parts, and its folder. */
export function describeFile(filePath: string): { baseName: string; extension: string; dirName: string } {
    const extension = filePath.endsWith('.qel-project') ? '.qel-project' : '.qel-dashboard';
    const name = getFileName(filePath);
    return { baseName: name.endsWith(extension) ? name.slice(0, -extension.length) : name, extension, dirName: getFolderName(filePath) };
}

/** The projects that were opened before, as the Open page shows them. */
export class OpenProjectsStore {
    selectedPath: string | undefined = undefined;
    searchText = '';
    /** What the selected project itself says, as soon as it has been read. */
    private flowSupport: boolean | undefined = undefined;
    private reading: ReturnType<typeof setTimeout> | undefined;
    private readonly sort = new ViewText('homeTabProjectsSort');

    constructor() {
        makeObservable<this, 'flowSupport'>(this, { selectedPath: observable, searchText: observable, flowSupport: observableRef, mru: computed, shown: computed });
        reaction(
            () => this.selectedPath,
            path => {
                clearTimeout(this.reading);
                runInAction(() => (this.flowSupport = undefined));
                if (path) this.reading = setTimeout(() => void this.learnFlowSupport(path), PATIENCE);
            }
        );
    }

    get sortAlphabetically(): boolean {
        return this.sort.value === ALPHABETICALLY;
    }

    /** The latest first, or by name. */
    get mru(): readonly RecentFile[] {
        const { mru } = settingsController;
        return this.sortAlphabetically ? [...mru].sort((a, b) => stringCompare(getFileName(a.filePath), getFileName(b.filePath))) : mru;
    }

    get shown(): readonly RecentFile[] {
        const wanted = this.searchText.trim().toLowerCase();
        return this.mru.filter(({ filePath }) => filePath.toLowerCase().includes(wanted));
    }

    get selectedMruItem(): RecentFile | undefined {
        return settingsController.mru.find(({ filePath }) => filePath === this.selectedPath);
    }

    get hasFlowSupport(): boolean {
        return this.flowSupport ?? this.selectedMruItem?.hasFlowSupport ?? false;
    }

    toggleSort(): void {
        this.sort.value = this.sortAlphabetically ? 'most-recent' : ALPHABETICALLY;
    }

    /** The first match is the selected one, so that Enter opens it. */
    search(text: string): void {
        runInAction(() => {
            this.searchText = text;
            if (text && this.shown[0]) this.selectedPath = this.shown[0].filePath;
        });
    }

    select(filePath: string | undefined): void {
        runInAction(() => (this.selectedPath = filePath));
    }

    editProject(): void {
        clearTimeout(this.reading);
        if (this.selectedPath) runWindowCommand({ window: 'open-recent', args: [this.selectedPath] });
    }

    runProject(): void {
        clearTimeout(this.reading);
        if (this.selectedPath) runWindowCommand({ window: 'open-project', args: [this.selectedPath, true] });
    }

    copyProjectPath(): void {
        if (this.selectedPath) void navigator.clipboard.writeText(this.selectedPath);
    }

    removeFromList(): void {
        const { selectedMruItem } = this;
        if (selectedMruItem) settingsController.removeItemFromMRU(selectedMruItem);
        this.select(undefined);
    }

    /** A slow answer about another project comes too late. */
    private async learnFlowSupport(path: string): Promise<void> {
        const flowSupport = await readFlowSupport(path);
        if (path === this.selectedPath) runInAction(() => (this.flowSupport = flowSupport));
    }
}
