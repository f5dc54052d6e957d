/*
 * Shows tables that are stored as messages in the history and keeps how the user arranges them. An
 * effect builds the library's table from limited copies of the options and the stored arrangement,
 * and builds it anew when these or the zoom change. While the table lives, changes of arrangement
 * gather in a local copy; leaving the zoomed view writes that copy to the message. CSV export asks
 * the live table for a download and catches its text through a variable of the module.
 */
import { computedStruct, makeObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { objectClone, objectEqual } from '../../../base/common/objects.ts';
import type { Store } from '../../../platform/common/database/store.ts';
import { loadTabulator, type Tabulator } from '../../../ui/browser/data-table/tabulator.ts';
import { useDrawing } from '../../../ui/browser/guard-shown/guard-shown.tsx';
import { refuseDrawings } from '../../../ui/browser/html/refuse-drawings.ts';
import { showFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { AnnotatedHistoryItem } from '../items/annotated-item.tsx';
import { HistoryItemPreview } from '../items/history-item-preview.tsx';
import { type ItemViewProps, ItemWithIcon } from '../items/item-head.tsx';
import { changeMessageFields } from '../model/history-rows.ts';
import type { HistoryItemView, HistoryRow } from '../model/history-item.ts';
import { registerHistoryItem } from '../model/history-items.ts';
import type { HistoryAppStore } from '../model/history-owner.ts';
import { FigureTools } from './figure-tools.tsx';
import { limitTable } from './limit-table.ts';
import './figures.css';

type Fields = Record<string, unknown>;

/** A table that a dashboard has put into the history. */
export class TabulatorHistoryItem extends AnnotatedHistoryItem {
    constructor(store: Store, row: HistoryRow, data?: Uint8Array) {
        super(store, row, data);
        // While the content stays equal, observers get the same objects. The effect in
        // TablePreview depends on this: a new object for equal content would destroy the table and
        // build it again.
        makeObservable(this, { options: computedStruct, persistance: computedStruct });
    }

    get options(): Fields {
        return this.messageObject['options'] ?? {};
    }

    /** How the user has arranged the table, as the library keeps it. */
    get persistance(): Fields {
        return this.messageObject['persistance'] ?? {};
    }

    /**
     * Only the fields that are passed get written, so keeping an arrangement leaves the options
     * alone.
     */
    updateTabulator = (fields: { options?: Fields; persistance?: Fields }): Promise<void> => changeMessageFields(this.store, this.id, { fields });

    override getListItemElement(appStore: HistoryAppStore, viewType: HistoryItemView): ReactNode {
        return viewType === 'thumbs' ? this.getPreviewElement() : <TabulatorHistoryItemComponent appStore={appStore} historyItem={this} />;
    }

    override getPreviewElement(): ReactNode {
        return <TablePreview item={this} />;
    }
}

const TabulatorHistoryItemComponent = observer(function TabulatorHistoryItemComponent(props: ItemViewProps<TabulatorHistoryItem>) {
    const { historyItem } = props;
    // These are the stored values without the limits of the preview, so an export to JSON holds
    // the full options.
    const { options, persistance } = historyItem;
    // Filled by TablePreview once the library has loaded and the table is made, and emptied when
    // that table is destroyed. Until then toCsv fails with a message to the user.
    const table = useRef<Tabulator | undefined>(undefined);
    const toCsv = async () => {
        if (!table.current) throw new Error('The table is still being drawn');
        return new Promise<string>(resolve => {
            // Set before the download starts, because the encoder of the table passes its text to
            // whatever function stands here at that moment.
            takeCsv = resolve;
            table.current!.download('csv', 'table.csv');
        });
    };
    return (
        <ItemWithIcon {...props} icon="material:table_chart" className="file-item">
            <TablePreview item={historyItem} table={table} />
            <FigureTools
                item={historyItem}
                name="table"
                toCsv={toCsv}
                toJson={() => ({ options, persistance })}
                fromJson={({ options, persistance }) => historyItem.updateTabulator({ options: (options ?? {}) as Fields, persistance: (persistance ?? {}) as Fields })}
            />
            {historyItem.renderNote()}
            {historyItem.renderMediaNote()}
        </ItemWithIcon>
    );
});

/** Gets the file that a table makes next. */
let takeCsv: ((text: string) => void) | undefined;

/** In the list, columns share the little room that there is. A group of columns has its own. */
const withoutWidths = (columns: unknown): unknown =>
    Array.isArray(columns) ? columns.map(({ width, ...column }) => (column.columns ? { ...column, columns: withoutWidths(column.columns) } : column)) : undefined;

interface TablePreviewProps {
    item: TabulatorHistoryItem;
    /** Gets the table that is shown. */
    table?: { current: Tabulator | undefined };
}

/** Still in the list; over the whole window the user can arrange it, which is kept. */
const TablePreview = observer(function TablePreview({ item, table }: TablePreviewProps) {
    const [zoom, setZoom] = useState(false);
    const element = useRef<HTMLDivElement>(null);
    const { options, persistance } = item;
    // The hook runs on each render, as hooks must, but the ref keeps its first result, so the
    // effect can use it without being run again for it.
    const drawing = useRef(useDrawing());
    useEffect(() => {
        const holder = element.current!;
        // Takes effect before the table fills the element, and is undone in the cleanup by the
        // function returned here.
        const showDrawings = refuseDrawings(holder);
        // The library's changes go into this copy. The original stays as it was, so that the
        // cleanup can tell whether anything has changed.
        const arranged = objectClone(persistance);
        let made: Tabulator | undefined;
        let isWanted = true;
        const make = async () => {
            const TabulatorFull = await loadTabulator();
            // The cleanup may have run while the library was loading. A table made now would never
            // be destroyed.
            if (!isWanted) return;
            // The order matters: the full height of the zoomed view has to come after limitTable,
            // which may set a height of its own. The options are cloned so that the library cannot
            // alter the message.
            const settings = {
                ...limitTable(objectClone(options)),
                ...(zoom && { height: '100%' }),
                persistence: true,
                persistenceWriterFunc: (_id: string, kind: string, value: unknown) => void (arranged[kind] = value),
                // The list drops the column widths, while the zoomed view gets them as the user
                // left them. False tells the library that nothing is stored for this kind.
                persistenceReaderFunc: (_id: string, kind: string) => (kind === 'columns' && !zoom ? withoutWidths(arranged[kind]) : arranged[kind]) ?? false,
                downloadEncoder: (text: string) => {
                    takeCsv?.(text);
                    // Returning false keeps the library from offering a file of its own;
                    // FigureTools saves the text instead.
                    return false;
                }
            };
            made = drawing.current(() => new TabulatorFull(holder, settings));
            if (table) table.current = made;
        };
        make().catch(showFailure);
        // Runs before the table is rebuilt and when the view goes away. The arrangement is written
        // only after a zoomed view, only if the message still holds the object this table began
        // with, and only if something differs. A table in the list never writes, so its missing
        // widths cannot replace the stored ones.
        return () => {
            isWanted = false;
            showDrawings();
            made?.destroy();
            if (table) table.current = undefined;
            // What was imported meanwhile is newer.
            if (!zoom || item.persistance !== persistance || objectEqual(arranged, persistance)) return;
            item.updateTabulator({ persistance: arranged }).catch(error => console.error('The arrangement of a table could not be kept:', error));
        };
    }, [item, options, persistance, zoom, table]);
    return (
        <HistoryItemPreview className="figure-preview figure-table" zoom={zoom} toggleZoom={() => setZoom(!zoom)}>
            <div ref={element} />
        </HistoryItemPreview>
    );
});

registerHistoryItem({ accepts: ['instrument/tabulator'], create: (...row) => new TabulatorHistoryItem(...row) });
