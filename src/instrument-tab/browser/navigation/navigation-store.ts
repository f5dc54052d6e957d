import { computed, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import type { HistoryNavigation, MountedHistoryView } from '../../../history/browser/model/history-owner.ts';
import { showSessionsList } from '../../../history/browser/views/sessions/show-sessions-list.ts';
import type { InstrumentAppStore } from '../instrument-app-store.ts';
import { findInstrumentPages, type InstrumentPage } from './pages.ts';

/** The ids of pages that others lead to. */
export const PAGE_IDS = {
    startPage: 'start-page',
    terminal: 'terminal',
    deletedHistoryItems: 'deletedHistoryItems',
    scripts: 'scripts',
    lists: 'lists'
} as const;

/** Which page an instrument's tab shows. Before it shows another one, it asks about changes that aren't saved. */
export class NavigationStore implements HistoryNavigation {
    mainHistoryView: MountedHistoryView | undefined = undefined;
    selectedListId: string | undefined = undefined;
    selectedScriptId: string | undefined = undefined;
    private chosenId: string | undefined = undefined;
    readonly #appStore: InstrumentAppStore;
    readonly #stopLeavingTrash: () => void;

    constructor(appStore: InstrumentAppStore) {
        this.#appStore = appStore;
        makeObservable<this, 'chosenId'>(this, {
            mainHistoryView: observableRef,
            selectedListId: observable,
            selectedScriptId: observable,
            chosenId: observable,
            navigationItems: computed
        });
        this.#stopLeavingTrash = reaction(
            () => this.chosenId === PAGE_IDS.deletedHistoryItems && appStore.deletedItemsHistory?.deletedCount === 0,
            isTrashEmpty => isTrashEmpty && void this.navigateToHistory()
        );
    }

    get navigationItems(): readonly InstrumentPage[] {
        return findInstrumentPages(this.#appStore);
    }

    /** The chosen page, as long as the instrument has it. */
    get mainNavigationSelectedItem(): InstrumentPage | undefined {
        const find = (id: string | undefined) => this.navigationItems.find(item => item.id === id);
        return find(this.chosenId) ?? find(PAGE_IDS.startPage) ?? find(PAGE_IDS.terminal);
    }

    /** False: the user wants to go on with what isn't saved. */
    async changeMainNavigationSelectedItem({ id }: Pick<InstrumentPage, 'id'>): Promise<boolean> {
        if (!(await this.#appStore.undoManager.confirmSave())) return false;
        runInAction(() => (this.chosenId = id));
        return true;
    }

    navigateToHistory(): Promise<boolean> {
        return this.changeMainNavigationSelectedItem({ id: PAGE_IDS.terminal });
    }

    navigateToDeletedHistoryItems(): Promise<boolean> {
        return this.changeMainNavigationSelectedItem({ id: PAGE_IDS.deletedHistoryItems });
    }

    async navigateToSessionsList(): Promise<void> {
        if (await this.navigateToHistory()) await showSessionsList(this);
    }

    /** Nothing is left when they are there already. */
    async navigateToScripts(): Promise<boolean> {
        return this.mainNavigationSelectedItem?.id === PAGE_IDS.scripts || this.changeMainNavigationSelectedItem({ id: PAGE_IDS.scripts });
    }

    async changeSelectedListId(id: string | undefined): Promise<void> {
        const isShown = this.mainNavigationSelectedItem?.id === PAGE_IDS.lists;
        if (!(await this.changeMainNavigationSelectedItem({ id: PAGE_IDS.lists }))) return;
        const select = (listId: string | undefined) => runInAction(() => void (this.selectedListId = listId));
        if (isShown) return select(id);
        // The view is drawn first, so that it can scroll to the list.
        select(undefined);
        requestAnimationFrame(() => select(id));
    }

    async changeSelectedScriptId(id: string | undefined): Promise<void> {
        // Nobody leaves what is open already.
        if (this.mainNavigationSelectedItem?.id === PAGE_IDS.scripts && this.selectedScriptId === id) return;
        if (!(await this.changeMainNavigationSelectedItem({ id: PAGE_IDS.scripts }))) return;
        runInAction(() => {
            // What was typed and taken back is no change, but still the text of the other script.
            this.#appStore.scriptsModel.rollback();
            this.selectedScriptId = id;
        });
    }

    onTerminate(): void {
        this.#stopLeavingTrash();
        runInAction(() => (this.mainHistoryView = undefined));
    }
}
