import { observer } from 'mobx-react-lite';
import { type ReactNode, useMemo, useState } from 'react';
import { globalViewOptions } from '../../../charts/browser/options/global-view-options.ts';
import type { ChartMode } from '../../../charts/browser/stack/chart-mode.ts';
import type { ChartsController } from '../../../charts/browser/stack/charts-controller.ts';
import { ChartsView } from '../../../charts/browser/views/charts-view.tsx';
import { classNames } from '../../../ui/browser/class-names.ts';
import { HistoryItemPreview } from '../items/history-item-preview.tsx';
import './chart-preview.css';

/** Whatever a chart can be made of. */
export interface ChartData {
    /** May give the one that it made before for the same mode. */
    createChartsController(mode: ChartMode): ChartsController;
    /** A click opens the chart over the whole window. */
    readonly isZoomable: boolean;
    renderToolbar(chartsController: ChartsController): ReactNode;
}

interface ChartPreviewProps {
    data: ChartData;
    /** What the charts are made of: with something else, they are made anew. */
    content?: unknown;
    className?: string;
}

/** A chart that stands still. A click opens it over the whole window, where it can be moved and measured. */
export const ChartPreview = observer(function ChartPreview({ data, content, className }: ChartPreviewProps) {
    const [zoom, setZoom] = useState(false);
    const charts = useMemo(() => data.createChartsController(zoom ? 'interactive' : 'preview'), [data, content, zoom]);
    const { isZoomable } = data;
    return (
        <HistoryItemPreview
            className={classNames('chart-preview', globalViewOptions.blackBackground && 'chart-preview-black', !isZoomable && 'chart-preview-still', className)}
            zoom={zoom}
            toggleZoom={() => (zoom || isZoomable) && setZoom(!zoom)}
            toolbar={zoom && data.renderToolbar(charts)}
        >
            <ChartsView chartsController={charts} tabIndex={zoom ? 0 : undefined} />
        </HistoryItemPreview>
    );
});
