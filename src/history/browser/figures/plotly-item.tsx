/*
 * Shows plots that are stored as messages in the history, still in the list and interactive over
 * the whole window. The message is read into a figure with defaults; the preview draws a limited
 * copy of it, while export works on the figure as stored. An import writes the message, and the
 * observing views redraw from there.
 */
import { computedStruct, makeObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useMemo, useState } from 'react';
import { Plot } from '../../../charts/browser/figures/plot.tsx';
import type { Figure } from '../../../charts/browser/figures/plotly.ts';
import type { Store } from '../../../platform/common/database/store.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { AnnotatedHistoryItem } from '../items/annotated-item.tsx';
import { HistoryItemPreview } from '../items/history-item-preview.tsx';
import { type ItemViewProps, ItemWithIcon } from '../items/item-head.tsx';
import { changeMessageFields } from '../model/history-rows.ts';
import type { HistoryItemView, HistoryRow } from '../model/history-item.ts';
import { registerHistoryItem } from '../model/history-items.ts';
import type { HistoryAppStore } from '../model/history-owner.ts';
import { getScrapbookStore } from '../model/scrapbook-store.ts';
import { FigureTools } from './figure-tools.tsx';
import { limitPlot } from './limit-plot.ts';
import { formatPlotCsv } from './plot-csv.ts';
import './figures.css';

/** In the list, as wide as there is room. */
const HEIGHT_IN_LIST = 540;

/** A plot that a dashboard has put into the history. */
export class PlotlyHistoryItem extends AnnotatedHistoryItem {
    constructor(store: Store, row: HistoryRow, data?: Uint8Array) {
        super(store, row, data);
        // Comparing by structure keeps the same figure object for observers while its content is
        // equal, and the memos in PlotPreview rely on that identity to avoid preparing the plot
        // again.
        makeObservable(this, { plotlyMessage: computedStruct });
    }

    get plotlyMessage(): Figure {
        const { data, layout, config } = this.messageObject;
        // Messages may lack any of the parts. Data that is not a list becomes an empty plot, since
        // limitPlot and the CSV export go through it as a list.
        return { data: Array.isArray(data) ? data : [], layout: layout ?? {}, config: config ?? {} };
    }

    /**
     * Replaces all three parts. One that is missing from an imported file is emptied and does not
     * keep its former content.
     */
    async updatePlotly({ data, layout, config }: Partial<Figure>): Promise<void> {
        await changeMessageFields(this.store, this.id, { fields: { data: data ?? [], layout: layout ?? {}, config: config ?? {} } });
    }

    override getListItemElement(appStore: HistoryAppStore, viewType: HistoryItemView): ReactNode {
        if (viewType === 'thumbs') return <PlotPreview item={this} isThumbnail />;
        return <PlotlyItemView appStore={appStore} historyItem={this} />;
    }

    override getPreviewElement(): ReactNode {
        return <PlotPreview item={this} />;
    }
}

const PlotlyItemView = observer(function PlotlyItemView(props: ItemViewProps<PlotlyHistoryItem>) {
    const { historyItem } = props;
    // The tools below get this figure without the limits of the preview, so an exported file keeps
    // all bins and drawings.
    const { plotlyMessage } = historyItem;
    return (
        <ItemWithIcon {...props} icon="material:show_chart" className="file-item">
            <PlotPreview item={historyItem} />
            <FigureTools
                item={historyItem}
                name="plotly"
                toCsv={() => formatPlotCsv(plotlyMessage)}
                toJson={() => plotlyMessage}
                fromJson={figure => historyItem.updatePlotly(figure)}
            />
            {historyItem.renderNote()}
            {historyItem.renderMediaNote()}
        </ItemWithIcon>
    );
});

/** A still picture; over the whole window the user can work with the plot. */
const PlotPreview = observer(function PlotPreview({ item, isThumbnail = false }: { item: PlotlyHistoryItem; isThumbnail?: boolean }) {
    const [zoom, setZoom] = useState(false);
    const { plotlyMessage } = item;
    // Limiting walks through the whole figure, so it is repeated only when the message changes,
    // not on zooming.
    const { data, layout, config } = useMemo(() => limitPlot(plotlyMessage), [plotlyMessage]);
    const thumbnail = isThumbnail ? getScrapbookStore().thumbnailSize.value : undefined;
    const hasLegend = zoom || !isThumbnail;
    // Thumbnails have no room for a legend. Traces that ask for one are copied with it switched
    // off, so the stored message stays untouched; the others are passed on as they are.
    const traces = useMemo(() => (hasLegend ? data : data.map(trace => (trace.showlegend ? { ...trace, showlegend: false } : trace))), [data, hasLegend]);
    const shownLayout = useMemo(() => {
        // The size that the dashboard chose is dropped in every view. Zoomed, no size is set; in
        // the list only the height is fixed at 540; a thumbnail is a square with the side that the
        // user has set.
        const { width, height, ...rest } = layout;
        if (zoom) return rest;
        return { ...rest, ...(thumbnail === undefined ? { height: HEIGHT_IN_LIST } : { width: thumbnail, height: thumbnail }) };
    }, [layout, zoom, thumbnail]);
    return (
        <HistoryItemPreview className={classNames('figure-preview', !isThumbnail && 'figure-plot')} zoom={zoom} toggleZoom={() => setZoom(!zoom)}>
            <Plot data={traces} layout={shownLayout} config={config} />
        </HistoryItemPreview>
    );
});

registerHistoryItem({ accepts: ['instrument/plotly'], create: (...row) => new PlotlyHistoryItem(...row) });
