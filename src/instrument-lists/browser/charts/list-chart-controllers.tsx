/*
 * Adapts the general chart controllers to lists: a table's chart selects rows and marks the
 * selected one, an envelope's chart marks the time after its end. A press is turned into a time,
 * then into a row, and stored in the shared selectedCell, from which customRender reads it back.
 * Both marks are drawn by TimeSpan, which cuts them to the visible part of the chart.
 */
import { observer } from 'mobx-react-lite';
import { clamp } from '../../../base/common/numbers.ts';
import type { AxisController } from '../../../charts/browser/axes/axis-controller.ts';
import type { IViewOptions } from '../../../charts/browser/options/view-options.ts';
import type { ChartPlace } from '../../../charts/browser/pointer/chart-mouse-handler.ts';
import { ChartController } from '../../../charts/browser/stack/chart-controller.ts';
import type { ChartMode } from '../../../charts/browser/stack/chart-mode.ts';
import { ChartsController } from '../../../charts/browser/stack/charts-controller.ts';
import type { BaseList, EnvelopeList, TableList } from '../model/instrument-list.ts';
import { findRowAt, findRowSpan, selectCell, selectedCell } from '../model/selected-cell.ts';
import { ListAxisModel } from './list-axis-model.ts';

export class ListChartsController extends ChartsController {
    constructor(
        mode: ChartMode,
        xAxisModel: ListAxisModel,
        viewOptions: IViewOptions,
        readonly list: BaseList
    ) {
        super(mode, xAxisModel, viewOptions);
    }

    /**
     * Sampled steps are an option for envelopes; a table is drawn as steps anyway.
     */
    override get chartViewOptionsProps() {
        return { showShowSampledDataOption: this.list.type === 'envelope' };
    }
}

/** A press selects the row of the table that lasts then; its time is marked. */
export class TableChartController extends ChartController {
    constructor(
        charts: ListChartsController,
        id: string,
        private readonly list: TableList,
        /** Called when the user has pressed in a row. */
        private readonly onSelect: (() => void) | undefined
    ) {
        super(charts, id);
    }

    override onDragStart({ point }: ChartPlace): undefined {
        // A press where no row is found leaves the selection alone. The row is selected before
        // onSelect runs, so the callback already finds the new selection. No handler is returned,
        // so a press starts no drag.
        const row = findRowAt(this.list.data, this.xAxisController.pxToValue(point.x));
        if (row === undefined) return;
        selectCell(row);
        this.onSelect?.();
    }

    override customRender() {
        // Without a callback for presses, the selected row isn't marked either.
        if (!this.onSelect) return null;
        const { from, to } = findRowSpan(this.list.data, selectedCell.index);
        return <TimeSpan axis={this.xAxisController} from={from} to={to} className="list-row-span" />;
    }
}

/** What lies after the end of the list is marked: the instrument won't get it. */
export class EnvelopeChartController extends ChartController {
    constructor(
        charts: ListChartsController,
        id: string,
        private readonly list: EnvelopeList
    ) {
        super(charts, id);
    }

    override customRender() {
        // If the duration reaches the maximum time, the span is empty and nothing is drawn.
        return <TimeSpan axis={this.xAxisController} from={this.list.data.duration} to={this.list.getMaxTime()} className="list-after-end" />;
    }
}

/** Fills the height of the chart for some time. */
const TimeSpan = observer(function TimeSpan({ axis, from, to, className }: { axis: AxisController; from: number; to: number; className: string }) {
    const { chartLeft, chartTop, chartWidth, chartHeight } = axis.chartsController;
    // When zoomed in, a time can lie outside the chart, so both ends are clamped: at a width of
    // 800, a span from -50 to 300 px is drawn from 0 to 300. A span wholly beyond one edge ends up
    // with both ends on that edge.
    const [start, end] = [from, to].map(time => Math.round(clamp(axis.valueToPx(time), 0, chartWidth)));
    // Written as a negation so that NaN draws nothing too.
    if (!(end! > start!)) return null;
    return <rect className={className} x={chartLeft + start!} y={chartTop} width={end! - start!} height={chartHeight} />;
});
