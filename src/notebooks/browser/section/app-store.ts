/*
 * Lets the history views work on a notebook, by giving them an owner of the shape they expect from
 * an instrument. The notebook's id takes the place of the instrument's, and one store object
 * serves one notebook: for another, this one is terminated and a new one made. The main history
 * and the trash share their options and are switched by the navigation store.
 */
import { action, makeObservable, observable, observableRef, reaction } from 'mobx';
import { DeletedItemsHistory } from '../../../history/browser/model/deleted-items-history.ts';
import { Filters } from '../../../history/browser/model/filters.ts';
import { History } from '../../../history/browser/model/history.ts';
import {
    type HistoryAppStore,
    HistoryItemPicker,
    type HistoryNavigation,
    type MountedHistoryView,
    placeholderInstrument
} from '../../../history/browser/model/history-owner.ts';
import { itemsStore } from '../../common/notebook-stores.ts';

const EMPTY_TEXT = "This notebook is empty. Add a note or a file here, or select items in an instrument's history and export them to it.";

/** Holds the history that consists of a notebook's items. */
export class AppStore extends HistoryItemPicker implements HistoryAppStore {
    readonly instrument = placeholderInstrument;
    readonly filters = new Filters();
    readonly navigationStore = new NotebookNavigation();
    readonly instrumentLists = [];
    readonly history: History;
    readonly deletedItemsHistory: DeletedItemsHistory;
    /**
     * Ends the reaction that leaves the trash view. That reaction runs when the count becomes zero
     * or stops being zero, not at the start, so a trash that is empty from the beginning triggers
     * nothing.
     */
    private readonly stopFollowing: () => void;

    constructor(readonly notebookId: string) {
        super();
        // Both histories read the same rows of one oid, so they must agree on the store and the
        // notebook. Sessions are off, since notebooks have none.
        const options = { store: itemsStore, isSessionsSupported: false, oid: notebookId, emptyText: EMPTY_TEXT };
        this.history = new History(this, options);
        this.deletedItemsHistory = new DeletedItemsHistory(this, options);
        // Nobody wants to look at an empty trash.
        this.stopFollowing = reaction(
            () => this.deletedItemsHistory.deletedCount === 0,
            isEmpty => isEmpty && this.navigationStore.navigateToHistory()
        );
    }

    /**
     * There are no instrument lists here, so no name can be found.
     */
    findListIdByName(): undefined {
        return undefined;
    }

    /**
     * Must be called when the notebook is no longer shown. The reaction goes first, so that it
     * can't react to the histories while they shut down.
     */
    onTerminate(): void {
        this.stopFollowing();
        this.history.onTerminate();
        this.deletedItemsHistory.onTerminate();
    }
}

/** Between the items and their trash. */
class NotebookNavigation implements HistoryNavigation {
    /**
     * Observed by reference: MobX tells when another view is mounted, but leaves the view object
     * itself as it is.
     */
    mainHistoryView: MountedHistoryView | undefined = undefined;
    showDeletedHistoryItems = false;

    constructor() {
        makeObservable(this, {
            mainHistoryView: observableRef,
            showDeletedHistoryItems: observable,
            navigateToHistory: action,
            navigateToDeletedHistoryItems: action
        });
    }

    navigateToHistory(): void {
        this.showDeletedHistoryItems = false;
    }

    navigateToDeletedHistoryItems(): void {
        this.showDeletedHistoryItems = true;
    }

    /** Notebooks have no sessions. */
    navigateToSessionsList(): void {}
}
