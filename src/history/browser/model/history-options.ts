import type { Store } from '../../../platform/common/database/store.ts';
import { activityLogStore } from '../../common/activity-log-store.ts';

/** So many rows are in view, as long as no view tells better. */
export const CONF_ITEMS_BLOCK_SIZE = 10;

/** So many blocks stay loaded. */
export const LOADED_BLOCKS = 10;

export interface HistoryOptions {
    store: Store;
    /** Show the rows of the selected session alone. */
    isSessionsSupported: boolean;
    /** False: nothing is read before `load`. */
    loadAtStart: boolean;
    /** The owner in the table; by default the owner's instrument. */
    oid?: string;
    isDeletedItemsHistory: boolean;
    /** Said where nothing was recorded, or added, yet. */
    emptyText: string;
    /** Rows that a read brings, fewer if they are long: a few screens. */
    blockSize: number;
}

export const DEFAULT_OPTIONS: HistoryOptions = {
    store: activityLogStore,
    isSessionsSupported: true,
    loadAtStart: true,
    isDeletedItemsHistory: false,
    emptyText: 'Nothing was recorded yet.',
    blockSize: 100
};
