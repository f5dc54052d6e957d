import { DeletedItemsHistory } from '../../../history/browser/model/deleted-items-history.ts';
import { Filters } from '../../../history/browser/model/filters.ts';
import { History } from '../../../history/browser/model/history.ts';
import { type HistoryAppStore, HistoryItemPicker, placeholderInstrument } from '../../../history/browser/model/history-owner.ts';
import { homeHistoryNavigation } from './home-history-navigation.ts';

/** Holds the history of several instruments, or of all. */
export class HomeAppStore extends HistoryItemPicker implements HistoryAppStore {
    readonly instrument = placeholderInstrument;
    readonly filters = new Filters();
    readonly navigationStore = homeHistoryNavigation;
    readonly instrumentLists = [];
    readonly history: History;
    readonly deletedItemsHistory: DeletedItemsHistory;

    /** @param oids the instruments; none stands for all */
    constructor(readonly oids: string[]) {
        super();
        this.history = new History(this, { loadAtStart: false });
        this.deletedItemsHistory = new DeletedItemsHistory(this);
    }

    findListIdByName(): undefined {
        return undefined;
    }

    onTerminate(): void {
        this.history.onTerminate();
        this.deletedItemsHistory.onTerminate();
    }
}

let shared: HomeAppStore | undefined;

/** The one of all instruments is made once; for some instruments, each call makes one, which the caller terminates. */
export const getAppStore = (oids?: string[]): HomeAppStore => (oids?.length ? new HomeAppStore(oids) : (shared ??= new HomeAppStore([])));
