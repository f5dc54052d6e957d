/*
 * Draws one column of a table as a staircase, in which each value is held for its dwell time. The
 * table is read while the view renders, so the MobX observer sees what it depends on and draws
 * again after a change. lineColor also serves the curves of envelopes.
 */
import { observer } from 'mobx-react-lite';
import { isOnBlack } from '../../../charts/browser/options/global-view-options.ts';
import { readableOnChart } from '../../../charts/browser/lines/chart-ground.ts';
import type { ChartController } from '../../../charts/browser/stack/chart-controller.ts';
import { LineController } from '../../../charts/browser/stack/line-controller.ts';
import { countPoints, type TableData } from '../../common/list-data.ts';

/** The steps of one quantity. */
export class TableLineController extends LineController {
    readonly yMin = 0;

    constructor(
        chartController: ChartController,
        id: string,
        position: 'y' | 'yRight',
        readonly column: 'voltage' | 'current',
        /** Read again at every change. */
        readonly readTable: () => TableData
    ) {
        super(chartController, id, position);
    }

    get yMax(): number {
        return this.yAxisController.axisModel.maxValue;
    }

    getNearestValuePoint(): undefined {}
    getWaveformModel(): undefined {}

    render() {
        return <TableLineView line={this} />;
    }
}

const TableLineView = observer(function TableLineView({ line }: { line: TableLineController }) {
    return (
        <svg className="list-line" stroke={lineColor(line)}>
            <path d={drawSteps(line)} />
        </svg>
    );
});

/**
 * The color comes from the line's y axis, so line and axis match; the ground of the chart decides
 * which of its two colors is used.
 */
export function lineColor({ yAxisController: { axisModel } }: LineController): string {
    return readableOnChart(isOnBlack() ? axisModel.color : axisModel.colorInverse);
}

function drawSteps({ readTable, column, xAxisController, yAxisController }: TableLineController): string {
    const table = readTable();
    const { dwell, [column]: values } = table;
    const { chartHeight } = xAxisController.chartsController;
    const x = (time: number) => xAxisController.valueToPx(time).toFixed(2);
    const y = (value: number) => (chartHeight - yAxisController.valueToPx(value)).toFixed(2);
    // Steps without a dwell time of their own last as long as the last one given, or 1 if that is
    // missing or 0.
    const held = dwell.at(-1) || 1;
    let path = `M${x(0)} ${y(values[0] ?? 0)}`;
    let time = 0;
    // With dwell 1, 2, values 5, 3, 4 and three points, the path starts at 5, runs to time 1,
    // jumps to 3, runs to 3, jumps to 4 and runs to 5. If values run out, there is no jump and the
    // last one is held.
    for (let i = 0; i < countPoints(table); i++) {
        if (i > 0 && i < values.length) path += `V${y(values[i]!)}`;
        time += dwell[i] ?? held;
        path += `H${x(time)}`;
    }
    return path;
}
