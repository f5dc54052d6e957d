import { makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import { Priority, scheduleTask } from '../../base/common/task-scheduler.ts';
import { DeletedItemsHistory } from '../../history/browser/model/deleted-items-history.ts';
import { Filters } from '../../history/browser/model/filters.ts';
import { History } from '../../history/browser/model/history.ts';
import { type HistoryAppStore, HistoryItemPicker } from '../../history/browser/model/history-owner.ts';
import type { BaseList } from '../../instrument-lists/browser/model/instrument-list.ts';
import type { InstrumentObject } from '../../instrument/browser/instrument-object.ts';
import { takeOverField } from '../../platform/browser/windows/before-close.ts';
import { onWindowCommand } from '../../platform/browser/windows/window-commands.ts';
import { confirmWithButtons } from '../../ui/browser/dialog/message-box.tsx';
import type { UnsavedCopy } from '../../ui/browser/unsaved-copy/unsaved-copy.ts';
import { readViewText, writeViewState, writeViewText } from '../../ui/browser/view-state.ts';
import { type CommandsTree, getCommandsTree } from './commands/commands-tree.ts';
import { keepUnsavedList } from './lists/unsaved-list.ts';
import { watchLists } from './lists/watch-lists.ts';
import { NavigationStore } from './navigation/navigation-store.ts';
import { getRunningShortcut } from './scripts/execute-shortcut.ts';
import { type ScriptFailure, ScriptsModel } from './scripts/scripts-model.ts';
import { keepUnsavedScript } from './scripts/unsaved-script.ts';
import type { RunningShortcut } from './scripts/running-shortcut.ts';
import { GroupsStore } from './shortcuts/groups-store.ts';
import { ShortcutsStore } from './shortcuts/shortcuts-store.ts';
import { LineQueue } from './terminal/line-queue.ts';
import { UndoManager } from './undo/undo-manager.ts';

/** The state of one open instrument. All views of its tab reach the instrument, its history and its edits through it. */
export class InstrumentAppStore extends HistoryItemPicker implements HistoryAppStore {
    readonly instrument: InstrumentObject;
    /** The commands catalog is shown below the terminal. */
    helpVisible = false;
    filters = new Filters();
    readonly undoManager = new UndoManager();
    readonly navigationStore: NavigationStore;
    readonly shortcutsStore: ShortcutsStore;
    readonly groupsStore: GroupsStore;
    /** Both are there from `onCreate` on. */
    history: History | undefined = undefined;
    deletedItemsHistory: DeletedItemsHistory | undefined = undefined;
    /** The stored lists of the instrument. */
    readonly instrumentLists = observable<BaseList>([], { deep: false });
    /** What was typed in the terminals of this instrument and isn't done yet. */
    readonly lineQueue: LineQueue;
    readonly scriptsModel: ScriptsModel;
    #unsaved: UnsavedCopy[] = [];
    #release: (() => void)[] = [];
    #isTerminated = false;

    constructor(instrument: InstrumentObject) {
        super();
        this.instrument = instrument;
        makeObservable(this, {
            helpVisible: observable,
            filters: observableRef,
            history: observableRef,
            deletedItemsHistory: observableRef
        });
        this.lineQueue = new LineQueue(instrument);
        this.navigationStore = new NavigationStore(this);
        this.shortcutsStore = new ShortcutsStore(this);
        this.groupsStore = new GroupsStore(this);
        this.scriptsModel = new ScriptsModel(this);
    }

    /** What the instrument's extension tells of its commands. */
    get commandsTree(): CommandsTree {
        return getCommandsTree(this.instrument.instrumentExtensionId);
    }

    /** Begins the history, once. What the window remembers of this instrument comes after the first drawing. */
    onCreate(): void {
        if (this.history) return;
        runInAction(() => {
            this.history = new History(this);
            this.deletedItemsHistory = new DeletedItemsHistory(this);
        });
        this.#unsaved = [keepUnsavedScript(this.scriptsModel), keepUnsavedList(this)];
        scheduleTask('Load instrument', Priority.High, () => this.#load());
        this.#release.push(
            watchLists(this),
            () => this.#unsaved.forEach(copy => copy.end()),
            reaction(
                () => JSON.stringify(this.filters),
                () => writeViewState(this.#keyOf('filters'), this.filters)
            )
        );
    }

    /** Calls the function when the tab closes. */
    own(release: () => void): void {
        this.#release.push(release);
    }

    /** The tab is in front: it takes the commands of the menu until the returned function is called. */
    onActivate(): () => void {
        const { undoManager } = this;
        const release = [
            undoManager.report(),
            onWindowCommand('undo', undoManager.undo),
            onWindowCommand('redo', undoManager.redo),
            onWindowCommand('save', () => {
                takeOverField();
                if (undoManager.modified) void undoManager.commit();
            })
        ];
        return () => release.forEach(each => each());
    }

    /** False keeps the tab open. */
    async onBeforeAppClose(): Promise<boolean> {
        const mayClose = (await this.#confirmStop()) && (await this.undoManager.confirmSave());
        await Promise.all(this.#unsaved.map(copy => copy.settle()));
        return mayClose;
    }

    /** The shortcut that runs on this instrument. */
    get runningShortcut(): RunningShortcut | undefined {
        const running = getRunningShortcut();
        return running?.instrument === this.instrument ? running : undefined;
    }

    /** A script would go on without anybody seeing it. */
    async #confirmStop(): Promise<boolean> {
        const running = this.runningShortcut;
        if (!running) return true;
        const answer = await confirmWithButtons(`"${running.name}" is still running.`, 'It is stopped when you close.', ['Stop and Close', 'Cancel']);
        if (answer !== 0) return false;
        running.stop();
        return true;
    }

    onTerminate(): void {
        if (editors.get(this.instrument) === this) editors.delete(this.instrument);
        this.#isTerminated = true;
        this.runningShortcut?.stop();
        for (const release of this.#release) release();
        this.lineQueue.close();
        this.history?.onTerminate();
        this.deletedItemsHistory?.onTerminate();
        this.shortcutsStore.onTerminate();
        this.navigationStore.onTerminate();
    }

    toggleHelpVisible = (): void => {
        runInAction(() => (this.helpVisible = !this.helpVisible));
        writeViewText(this.#keyOf('help-visible'), this.helpVisible ? '1' : '0');
    };

    getFiltersFromLocalStorage(): Filters {
        try {
            return new Filters(JSON.parse(readViewText(this.#keyOf('filters')) ?? '{}'));
        } catch (error) {
            console.warn('getFiltersFromLocalStorage', error);
            return new Filters();
        }
    }

    /** Opens a script at the place of its error, unless the user wants to go on with something else. */
    async showScriptFailure(failure: ScriptFailure): Promise<void> {
        this.scriptsModel.showFailure(failure);
        await this.navigationStore.changeSelectedScriptId(failure.scriptId);
    }

    findListIdByName(name: string): string | undefined {
        return this.instrumentLists.find(list => list.name === name)?.id;
    }

    #load(): void {
        if (this.#isTerminated) return;
        runInAction(() => {
            this.helpVisible = readViewText(this.#keyOf('help-visible')) === '1';
            this.filters = this.getFiltersFromLocalStorage();
        });
    }

    #keyOf(name: string): string {
        return this.instrument.viewStateKey(`window/${name}`);
    }
}

const editors = new WeakMap<InstrumentObject, InstrumentAppStore>();

/** The state of the instrument's tab, shared by all who show the instrument in this window until the tab closes. */
export function getEditor(instrument: InstrumentObject): InstrumentAppStore {
    const editor = editors.get(instrument) ?? new InstrumentAppStore(instrument);
    editors.set(instrument, editor);
    return editor;
}
