/*
 * Adds lists to the history, both as records of a transfer and as files that contain a list. Each
 * kind of item derives a table of steps from its row, and without a table it offers neither
 * preview nor saving. Previews turn the table into a temporary list and draw it with the same
 * charts as the editor. Loading the module registers both kinds, so it has to be imported before
 * such rows are turned into items.
 */
import { computed, makeObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useMemo } from 'react';
import { type ChartData, ChartPreview } from '../../../history/browser/charts/chart-preview.tsx';
import { FileHistoryItem } from '../../../history/browser/files/file-item.tsx';
import { type ItemViewProps, ItemWithIcon } from '../../../history/browser/items/item-head.tsx';
import { PreventDraggable } from '../../../history/browser/items/prevent-draggable.tsx';
import { HistoryItem, type HistoryItemView, type HistoryRow } from '../../../history/browser/model/history-item.ts';
import { registerHistoryItem } from '../../../history/browser/model/history-items.ts';
import type { HistoryAppStore } from '../../../history/browser/model/history-owner.ts';
import { checkMime } from '../../../instrument/common/files/file-state.ts';
import { MIME_QEL_LIST } from '../../../instrument/common/files/file-type.ts';
import type { Store } from '../../../platform/common/database/store.ts';
import { TextAction } from '../../../ui/browser/action/actions.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { LIST_COLUMNS, type TableData } from '../../common/list-data.ts';
import { parseListFile } from '../../common/list-file.ts';
import { createListCharts } from '../charts/list-charts.tsx';
import { createTableListFromData } from '../model/instrument-list.ts';
import type { ListInstrument } from '../model/list-instrument.ts';
import { saveTableListData } from '../save-list.ts';
import './list-items.css';

/** A list that was read from an instrument, or sent to it. */
export class ListHistoryItem extends HistoryItem {
    constructor(store: Store, row: HistoryRow, data?: Uint8Array) {
        super(store, row, data);
        // Computed, so the table stays the same object while observed and its message does not
        // change. The memo in `ListPreview` relies on that to keep its charts.
        makeObservable(this, { table: computed });
    }

    /**
     * The steps come from the first entry of `listData`. A record without it, or one in which a
     * column is not an array, gives `undefined`. The numbers inside the columns are not checked.
     */
    get table(): TableData | undefined {
        const [data] = this.messageObject['listData'] ?? [];
        return data && LIST_COLUMNS.every(column => Array.isArray(data[column])) ? data : undefined;
    }

    get listName(): string | undefined {
        return this.messageObject['listName'];
    }

    get error(): string | undefined {
        return this.messageObject['error'];
    }

    /**
     * A sent list named Ramp gives `List "Ramp" sent to instrument`. Any other operation counts as
     * reading: `Instrument list saved as "Ramp"`, or just `Instrument list` without a name.
     */
    get text(): string {
        const { listName } = this;
        const list = listName === undefined ? 'List' : `List "${listName}"`;
        if (this.messageObject['operation'] === 'send') return `${list} sent to instrument`;
        return listName === undefined ? 'Instrument list' : `Instrument list saved as "${listName}"`;
    }

    override get info(): ReactNode {
        return this.error === undefined ? this.text : `${this.text}: ${this.error}`;
    }

    /**
     * As a thumbnail, just the picture is shown. An item without a table has no picture and falls
     * back to the full view, which also shows its text and error.
     */
    override getListItemElement(appStore: HistoryAppStore, viewType: HistoryItemView): ReactNode {
        return viewType === 'thumbs' && this.table ? this.getPreviewElement(appStore) : <ListItemView appStore={appStore} historyItem={this} />;
    }

    override getPreviewElement({ instrument }: HistoryAppStore): ReactNode {
        return this.table && <ListPreview table={this.table} instrument={instrument} />;
    }
}

const ListItemView = observer(function ListItemView(props: ItemViewProps<ListHistoryItem>) {
    const { historyItem, appStore } = props;
    const { listName, table, error } = historyItem;
    // The record holds the name of the list, not its id. So the list is looked up by its present
    // name, and without a match there is no link to the editor.
    const id = listName === undefined ? undefined : appStore.findListIdByName(listName);
    const { navigationStore, instrument } = appStore;
    return (
        <ItemWithIcon {...props} icon="material:timeline">
            <PreventDraggable className="selectable">
                {historyItem.text}
                {error !== undefined && <div className="list-item-error">{error}</div>}
            </PreventDraggable>
            {historyItem.getPreviewElement(appStore)}
            <div className="list-item-actions">
                {id !== undefined && navigationStore.changeSelectedListId && (
                    <TextAction text="Open List in Editor" title="Open List in Editor" icon="material:edit" onClick={() => navigationStore.changeSelectedListId!(id)} />
                )}
                {table && <SaveListAction instrument={instrument} listName={listName} table={table} />}
            </div>
        </ItemWithIcon>
    );
});

/**
 * Saving is asynchronous and a click handler does not wait for it, so `tellFailure` wraps the
 * call. A list from a file is passed on without a name.
 */
const SaveListAction = ({ instrument, listName, table }: { instrument: ListInstrument; listName?: string | undefined; table: TableData }) => (
    <TextAction text="Save List" title="Save List" icon="material:save" onClick={() => void tellFailure(() => saveTableListData(instrument, listName, table))} />
);

/** A file that holds a list. */
export class ListFileHistoryItem extends FileHistoryItem {
    constructor(store: Store, row: HistoryRow, data?: Uint8Array) {
        super(store, row, data);
        makeObservable(this, { table: computed });
    }

    /**
     * Decodes and parses the whole file, which is why the getter is computed. It is `undefined`
     * while the item has no data.
     */
    get table(): TableData | undefined {
        const { data } = this;
        return data && parseListFile(new TextDecoder().decode(data));
    }

    /**
     * The table is read inside an observer component rather than here, so that the preview itself
     * draws again when the table changes.
     */
    override getPreviewElement({ instrument }: HistoryAppStore): ReactNode {
        return <FilePreview historyItem={this} instrument={instrument} />;
    }

    override renderMoreActions({ instrument }: HistoryAppStore): ReactNode {
        return this.table && <SaveListAction instrument={instrument} table={this.table} />;
    }
}

const FilePreview = observer(function FilePreview({ historyItem: { table }, instrument }: { historyItem: ListFileHistoryItem; instrument: ListInstrument }) {
    return table && <ListPreview table={table} instrument={instrument} />;
});

/** The steps of a list as a still picture. */
function ListPreview({ table, instrument }: { table: TableData; instrument: ListInstrument }) {
    // Kept until the table or the instrument changes, so drawing again does not create another
    // list and other charts data.
    const data = useMemo((): ChartData => {
        const list = createTableListFromData(table);
        return {
            // The display is fixed to `split`, independent of the option chosen in the editor, and
            // no owner is passed that could take edits.
            createChartsController: mode => createListCharts(list, { instrument, displayOption: 'split', mode }),
            isZoomable: false,
            renderToolbar: () => null
        };
    }, [table, instrument]);
    return <ChartPreview data={data} className="chart-preview-stack" />;
}

registerHistoryItem({ accepts: ['instrument/list'], create: (...row) => new ListHistoryItem(...row) });
registerHistoryItem({
    rank: 1,
    // The pattern is anchored only at the start, so `instrument/file-download` matches too. The
    // type alone is not enough: the message also has to name the list MIME type.
    accepts: ({ type, message }) => /^instrument\/(file|received)/.test(type) && checkMime(message, [MIME_QEL_LIST]),
    create: (...row) => new ListFileHistoryItem(...row)
});
