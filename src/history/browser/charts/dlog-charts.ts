/*
 * Builds the charts of a data log: groupChannels sorts the columns, and each group gets a
 * controller with one shared axis and a line for each column.
 */
import { WaveformLineController } from '../../../charts/browser/lines/waveform-line-controller.tsx';
import { ChartController } from '../../../charts/browser/stack/chart-controller.ts';
import type { ChartsController } from '../../../charts/browser/stack/charts-controller.ts';
import type { ChartWaveform } from '../../../charts/browser/stack/line-controller.ts';
import { type DlogDescription, ScaleType } from '../../common/dlog/decode-dlog.ts';
import { BandLineController } from './band-line-controller.ts';
import { columnLabel, DlogWaveformAxisModel } from './dlog-axis.ts';
import { groupChannels } from './dlog-groups.ts';

type ReadColumn = (column: number, unitName: string) => ChartWaveform | undefined;

/** A chart for each group of columns with the same unit and range. */
export function createDlogCharts(charts: ChartsController, dlog: DlogDescription, readColumn: ReadColumn): ChartController[] {
    return groupChannels(dlog).map(group => {
        // The first column of a group is in no other group, which keeps this id unique within the
        // log.
        const chart = new ChartController(charts, `dlog_chart_controller_${group[0]!.column}`);
        const axis = new DlogWaveformAxisModel(group, dlog.yAxisScaleType === ScaleType.LOGARITHMIC);
        chart.createYAxisController(axis);
        chart.lineControllers = group.map(({ column, yAxis, color, colorInverse }, index) => {
            const id = `waveform-y-${column}`;
            const look = { label: columnLabel(yAxis), color, colorInverse };
            // Passed as a function, so nothing is read while the charts are being built.
            const read = () => readColumn(column, axis.unit.name);
            // Digital lines would cover each other, so each gets a band: the first of four lies
            // between 0.8 and 0.95 of the height.
            return axis.isDigital ? new BandLineController(chart, id, read, look).setBand(index, group.length) : new WaveformLineController(chart, id, read, look);
        });
        return chart;
    });
}
