import { action, makeObservable, observable, observableRef } from 'mobx';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import type { SideDockComponent2 } from '../../../ui/browser/side-dock/side-dock.tsx';
import type { DeletedItemsHistory } from './deleted-items-history.ts';
import type { Filters } from './filters.ts';
import type { History } from './history.ts';
import type { HistoryItem } from './history-item.ts';

/** What the history asks of an owner's instrument. An `InstrumentObject` has it all. */
export type HistoryInstrument = Pick<
    InstrumentObject,
    | 'id'
    | 'commandsProtocol'
    | 'listsProperty'
    | 'listsMaxPointsProperty'
    | 'listsMinDwellProperty'
    | 'listsMaxDwellProperty'
    | 'listsDwellDigitsProperty'
    | 'listsVoltageDigitsProperty'
    | 'listsCurrentDigitsProperty'
    | 'getDigits'
    | 'firstChannel'
> & {
    readonly connection: Pick<InstrumentObject['connection'], 'isConnected' | 'isPlotterEnabled' | 'abortLongOperation'> &
        Partial<Pick<InstrumentObject['connection'], 'enablePlotter'>>;
};

/** For owners of several instruments, or of none. */
export const placeholderInstrument: HistoryInstrument = {
    id: '0',
    commandsProtocol: 'SCPI',
    connection: { isConnected: false, isPlotterEnabled: false, abortLongOperation: async () => {} },
    listsProperty: undefined,
    listsMaxPointsProperty: 0,
    listsMinDwellProperty: 0,
    listsMaxDwellProperty: 0,
    listsDwellDigitsProperty: 0,
    listsVoltageDigitsProperty: 0,
    listsCurrentDigitsProperty: 0,
    getDigits: () => 3,
    firstChannel: undefined
};

/** Asks the user to pick items of a history. */
export interface SelectHistoryItemsSpecification {
    /** "chart": items of which a chart can be made. */
    historyItemType: string;
    /** Shown while nothing is chosen. */
    message: string;
    /** Shown while there is nothing to choose from. */
    emptyMessage: string;
    okButtonText: string;
    okButtonTitle: string;
    /** The items to choose from are on their way. */
    loading: boolean;
    alertDanger?: boolean;
    onOk(): void;
}

/** The part of a mounted history view that others move. */
export interface MountedHistoryView {
    readonly history?: {
        moveToTop(): void;
        moveToBottom(): void;
        showHistoryItem(item: HistoryItem): void;
        /** The reader is nearer to the newest of the loaded items than to the oldest, or follows what comes. */
        readonly isNearEnd: boolean;
        /** The view stands at its end, and shows what comes. */
        readonly isFollowing: boolean;
        /** Those that can be seen, whole or in part. */
        readonly itemsInView: readonly HistoryItem[];
    } | null;
    /** The panel beside the list, if it has one. */
    readonly sideDock?: SideDockComponent2 | null;
}

export interface HistoryNavigation {
    /** The history view that is shown; it sets this itself while it is mounted. */
    mainHistoryView: MountedHistoryView | undefined;
    navigateToHistory(): void;
    navigateToDeletedHistoryItems(): void;
    navigateToSessionsList(): void;
    /** Opens one of the owner's `instrumentLists`. */
    changeSelectedListId?(id: string): void;
}

/** Whoever holds a history: an instrument's tab, the home window, a notebook. Models, items and views are given one. */
export interface HistoryAppStore {
    /** The instruments of a history that spans several; none stands for all. Absent for one instrument and for a notebook. */
    readonly oids?: string[];
    readonly instrument: HistoryInstrument;
    /** Absent where items are shown without their history. */
    readonly history?: History;
    readonly deletedItemsHistory?: DeletedItemsHistory;
    readonly filters: Filters;
    readonly navigationStore: HistoryNavigation;
    readonly selectHistoryItemsSpecification: SelectHistoryItemsSpecification | undefined;
    /** The picked ids, in the order of picking. */
    readonly selectedHistoryItems: ReadonlyMap<string, boolean>;
    /** Begins to ask, or without a request ends asking. */
    selectHistoryItems(request: SelectHistoryItemsSpecification | undefined): void;
    selectHistoryItem(id: string, isSelected: boolean): void;
    isHistoryItemSelected(id: string): boolean;
    readonly instrumentLists: readonly unknown[];
    findListIdByName(name: string): string | undefined;
}

/** The picking of items, as every owner offers it. Owners extend this class. */
export class HistoryItemPicker {
    selectHistoryItemsSpecification: SelectHistoryItemsSpecification | undefined = undefined;
    readonly selectedHistoryItems = observable.map<string, boolean>();

    constructor() {
        makeObservable(this, { selectHistoryItemsSpecification: observableRef, selectHistoryItems: action, selectHistoryItem: action });
    }

    selectHistoryItems(request: SelectHistoryItemsSpecification | undefined): void {
        this.selectHistoryItemsSpecification = request && observable.object(request, {}, { deep: false });
        this.selectedHistoryItems.clear();
    }

    selectHistoryItem(id: string, isSelected: boolean): void {
        if (isSelected) this.selectedHistoryItems.set(id, true);
        else this.selectedHistoryItems.delete(id);
    }

    isHistoryItemSelected(id: string): boolean {
        return this.selectedHistoryItems.has(id);
    }
}

export const moveToTopOfHistory = (view: MountedHistoryView | undefined): void => view?.history?.moveToTop();

export const moveToBottomOfHistory = (view: MountedHistoryView | undefined): void => view?.history?.moveToBottom();

export const showHistoryItem = (view: MountedHistoryView | undefined, item: HistoryItem): void => view?.history?.showHistoryItem(item);
