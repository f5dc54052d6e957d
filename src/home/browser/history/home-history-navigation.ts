/*
 * Leads the user to the history from elsewhere in the window. It opens the History tab and sets
 * viewDeletedHistory, the observable flag by which that tab decides between the history and the
 * trash. An active instrument tab answers for its sessions itself.
 */
import { makeObservable, observable, observableRef, runInAction } from 'mobx';
import type { HistoryNavigation, MountedHistoryView } from '../../../history/browser/model/history-owner.ts';
import { showSessionsList } from '../../../history/browser/views/sessions/show-sessions-list.ts';
import { InstrumentTab } from '../../../instrument-tab/browser/instrument-tab.tsx';
import { getTabs } from '../../../ui/browser/tabs/window-tabs.ts';

export const HISTORY_TAB_ID = 'history';

/** Leads to the History tab, which shows the history or its trash. */
class HomeHistoryNavigation implements HistoryNavigation {
    mainHistoryView: MountedHistoryView | undefined = undefined;
    /**
     * It isn't stored: a page that is loaded again begins with the history.
     */
    viewDeletedHistory = false;

    constructor() {
        makeObservable(this, { mainHistoryView: observableRef, viewDeletedHistory: observable });
    }

    navigateToHistory(): void {
        this.show(false);
    }

    navigateToDeletedHistoryItems(): void {
        // When nothing is deleted, the reaction of the active History tab turns the flag back.
        this.show(true);
    }

    /** An instrument's tab has the sessions beside its own history. */
    navigateToSessionsList(): void {
        // Asked before show opens the History tab, as it decides whose sessions are meant.
        const { activeTab } = getTabs();
        if (activeTab instanceof InstrumentTab) return void activeTab.editor.navigationStore.navigateToSessionsList();
        this.show(false);
        void showSessionsList(this);
    }

    private show(isTrash: boolean): void {
        getTabs().openTabById(HISTORY_TAB_ID, true);
        runInAction(() => (this.viewDeletedHistory = isTrash));
    }
}

export const homeHistoryNavigation = new HomeHistoryNavigation();
