/*
 * Builds the controllers for a list's charts from the top down: the shared time axis, a chart for
 * each entry of the arrangement, its y axes, and then the lines on them. The list's class decides
 * between envelope and table parts, and the display option decides which quantities share a chart.
 * The owner is passed down to whatever can edit; without one, the curves can't be shaped.
 */
import { CURRENT_UNIT, TIME_UNIT, TIME_UNIT_NO_CUSTOM_FORMAT, VOLTAGE_UNIT } from '../../../base/common/units.ts';
import { globalViewOptions } from '../../../charts/browser/options/global-view-options.ts';
import type { ChartController } from '../../../charts/browser/stack/chart-controller.ts';
import type { ChartMode } from '../../../charts/browser/stack/chart-mode.ts';
import type { ChartsController } from '../../../charts/browser/stack/charts-controller.ts';
import type { LineController } from '../../../charts/browser/stack/line-controller.ts';
import { editListData, type ListOwner } from '../model/edit-list.ts';
import { type BaseList, EnvelopeList, TableList } from '../model/instrument-list.ts';
import { getTableListData } from '../model/list-contents.ts';
import type { ListInstrument } from '../model/list-instrument.ts';
import type { DisplayOption } from './display-option.ts';
import { EnvelopeLineController } from './envelope-line.tsx';
import { ListAxisModel } from './list-axis-model.ts';
import { EnvelopeChartController, ListChartsController, TableChartController } from './list-chart-controllers.tsx';
import { ChartViewOptions } from './list-view-options.ts';
import { TableLineController } from './table-line.tsx';
import './list-charts.css';

interface ListChartsOptions {
    instrument: ListInstrument;
    displayOption: DisplayOption;
    mode: ChartMode;
    /** Without one, the list can't be changed. */
    owner?: ListOwner | undefined;
    /** The user has pressed in a row of the table. */
    onSelectRow?: (() => void) | undefined;
}

/**
 * These names are also the column names in the list's data and the keys of UNITS, so they must
 * stay the same in all three.
 */
type Quantity = 'voltage' | 'current';

/** What stands in each chart, from top to bottom. */
const ARRANGEMENTS: Record<DisplayOption, Quantity[][]> = {
    split: [['voltage'], ['current']],
    both: [['voltage', 'current']],
    voltage: [['voltage']],
    current: [['current']]
};

const UNITS = { voltage: VOLTAGE_UNIT, current: CURRENT_UNIT };

/** The voltage and the current of a list over its time. */
export function createListCharts(list: BaseList, options: ListChartsOptions): ChartsController {
    const { instrument, displayOption, mode, owner } = options;
    const timeUnit = list instanceof EnvelopeList ? TIME_UNIT : TIME_UNIT_NO_CUSTOM_FORMAT;
    // With an owner, a changed view option is an edit of the list. Without one it is applied to
    // the list directly, so the view of a list that can't be edited can still be adjusted.
    const viewOptions = new ChartViewOptions(list, viewOptions =>
        owner ? editListData(owner, list, { viewOptions }) : list.applyChanges({ data: { viewOptions } })
    );
    const charts = new ListChartsController(mode, new ListAxisModel(instrument, list, timeUnit), viewOptions, list);
    // "split" gives two charts with the ids "voltage" and "current", "both" gives a single one
    // with the id "both".
    charts.chartControllers = ARRANGEMENTS[displayOption].map(quantities => createChart(charts, list, quantities, options));
    return charts;
}

/** The first quantity has its axis at the left, another one at the right. */
function createChart(charts: ListChartsController, list: BaseList, quantities: Quantity[], options: ListChartsOptions): ChartController {
    const { instrument, onSelectRow } = options;
    const id = quantities.length > 1 ? 'both' : quantities[0]!;
    // Whatever isn't an EnvelopeList is taken for a table. The check doesn't narrow BaseList to
    // TableList, hence the cast.
    const chart = list instanceof EnvelopeList ? new EnvelopeChartController(charts, id, list) : new TableChartController(charts, id, list as TableList, onSelectRow);
    // With a single quantity, right is undefined and no second y axis is made.
    const [left, right] = quantities.map(quantity => new ListAxisModel(instrument, list, UNITS[quantity]));
    chart.createYAxisController(left!);
    if (right) chart.createYAxisControllerOnRightSide(right);
    // The positions must match the axes created above: index 0 belongs to the left axis, index 1
    // to the right. The axes come first, as the lines refer to them by position.
    chart.lineControllers = quantities.flatMap((quantity, index) => createLines(chart, list, quantity, index ? 'yRight' : 'y', options));
    return chart;
}

function createLines(chart: ChartController, list: BaseList, quantity: Quantity, position: 'y' | 'yRight', { instrument, owner }: ListChartsOptions): LineController[] {
    // A function, so that no step line is created for an envelope whose samples aren't shown. The
    // table is passed as a function too, so each drawing gets the list's current data.
    const steps = () => new TableLineController(chart, `table-${position}`, position, quantity, () => getTableListData(list, instrument));
    if (!(list instanceof EnvelopeList)) return [steps()];
    const curve = new EnvelopeLineController(chart, position, list, quantity, instrument, owner);
    // The option is read while the charts are being built; it decides whether the step line exists
    // at all.
    return globalViewOptions.showSampledData ? [steps(), curve] : [curve];
}
