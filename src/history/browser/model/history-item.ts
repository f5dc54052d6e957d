import { runInAction } from 'mobx';
import type { ReactNode } from 'react';
import { formatDuration } from '../../../base/common/durations.ts';
import { trackFields } from '../../../base/common/tracked-values.ts';
import type { Store } from '../../../platform/common/database/store.ts';
import type { ActivityLogRow } from '../../common/activity-log-store.ts';
import { readRecord } from '../../common/history-conditions.ts';
import { loadData } from './history-rows.ts';
import type { HistoryAppStore } from './history-owner.ts';

/** A row of a history store. Only the activity log has temporary rows. */
export type HistoryRow = Omit<ActivityLogRow, 'temporary'> & { temporary?: boolean };

/** An audio or video note at an item: its bytes as Base64 text. */
export interface MediaNote {
    mimeType: string;
    data: string;
}

/** "chat" in the history, "thumbs" in the scrapbook. */
export type HistoryItemView = 'chat' | 'thumbs';

/**
 * One row as views show it. Kinds of rows extend this class and register themselves (history-items.ts).
 *
 * An item never changes its own message: it writes to its store, and follows when the store tells of the change. What
 * can change is observable.
 */
export class HistoryItem {
    readonly store: Store;
    readonly id: string;
    /** The session or, in a notebook, the source. */
    readonly sid: string | null;
    /** The instrument or the notebook. */
    readonly oid: string | null;
    readonly date: Date;
    readonly type: string;
    readonly deleted: boolean;
    declare message: string;
    /** Written while the instrument's history wasn't recorded. */
    declare temporary: boolean;
    /** The list that shows the item keeps this. */
    declare selected: boolean;
    /** The item is the chosen hit of a search for this text. */
    declare foundText: string;
    /** Whether a chart of several waveforms can show this one. */
    readonly canBePartOfMultiChart: boolean = false;
    private declare bytes: Uint8Array | undefined;
    /** Raised when the row has other bytes. */
    private declare dataVersion: number;
    /** Which of them `bytes` are. */
    private shownVersion = 0;
    private loading: Promise<void> | undefined;
    private parsed: { message: string; record: Record<string, any> } | undefined;

    constructor(store: Store, row: HistoryRow, data?: Uint8Array) {
        this.store = store;
        this.id = row.id;
        this.sid = row.sid;
        this.oid = row.oid;
        this.date = new Date(row.date ?? 0);
        this.type = row.type;
        this.deleted = row.deleted;
        this.message = row.message;
        this.temporary = row.temporary ?? false;
        this.selected = false;
        this.foundText = '';
        this.bytes = data;
        this.dataVersion = 0;
        if (data) this.loading = Promise.resolve();
    }

    /** The message as a record; empty when it is none. */
    get messageObject(): Record<string, any> {
        const { message } = this;
        if (this.parsed?.message !== message) this.parsed = { message, record: readRecord(message) };
        return this.parsed.record;
    }

    /** A note in the form of the rich-text editor. */
    get note(): string | undefined {
        const { note } = this.messageObject;
        return typeof note === 'string' ? note : undefined;
    }

    get mediaNote(): MediaNote | undefined {
        return this.messageObject['mediaNote'] ?? undefined;
    }

    /**
     * The row's bytes. They come when a view first reads this, which is drawn again then; until that, and for a row
     * without any, there are none.
     */
    get data(): Uint8Array | undefined {
        if (this.dataVersion >= 0) void this.loadData();
        return this.bytes;
    }

    /** The same for whoever can wait. */
    async loadData(): Promise<Uint8Array | undefined> {
        const version = this.dataVersion;
        await (this.loading ??= this.fetchData());
        return version === this.dataVersion ? this.bytes : this.loadData();
    }

    /** The row has other bytes now: these or, when they aren't at hand, those that whoever reads them next will get. */
    setData(data?: Uint8Array): void {
        this.loading = data && Promise.resolve();
        runInAction(() => {
            this.dataVersion++;
            if (!data) return;
            this.bytes = data;
            this.shownVersion = this.dataVersion;
        });
    }

    /** One line for the search results. */
    get info(): ReactNode {
        const kind = this.type.slice(this.type.indexOf('/') + 1);
        return this.message ? `${kind}: ${this.describeMessage(kind)}` : kind;
    }

    /** Nothing but a text that any window can show. */
    get isShortText(): boolean {
        return false;
    }

    getListItemElement(_appStore: HistoryAppStore, _viewType: HistoryItemView): ReactNode {
        return undefined;
    }

    getPreviewElement(_appStore: HistoryAppStore): ReactNode {
        return undefined;
    }

    /** The item is dropped: kinds that watch something stop here. */
    dispose(): void {}

    private describeMessage(kind: string): string {
        if (kind === 'answer') return this.message.slice(0, 128);
        if (kind === 'connected') return this.message.startsWith('{') ? (this.messageObject['sessionName'] ?? '') : this.message;
        if (kind !== 'disconnected') return this.message;
        const { duration } = this.messageObject;
        return typeof duration === 'number' ? formatDuration(duration) : '';
    }

    private async fetchData(): Promise<void> {
        const version = this.dataVersion;
        const data = await loadData(this.store, this.id);
        // What couldn't be read is asked for again by whoever reads it next.
        if (data === undefined && version === this.dataVersion) this.loading = undefined;
        // A row that changes all the time would never be seen if only its last bytes counted.
        if (data === undefined || version < this.shownVersion) return;
        this.shownVersion = version;
        runInAction(() => (this.bytes = data ?? undefined));
    }
}

trackFields(HistoryItem, ['message', 'temporary', 'selected', 'foundText', 'bytes', 'dataVersion']);
