/*
 * Shows the bytes of a data log as charts, and can make such bytes itself. DlogChart decodes them
 * once per array, and createCharts sets up one time axis and one sample reader per column, from
 * which the charts take their lines. The controller belongs to DlogChart, which destroys it when
 * new charts replace it or the view goes.
 */
import { useEffect, useMemo } from 'react';
import { LocalSamples } from '../../../charts/browser/lines/local-samples.ts';
import { ViewOptions } from '../../../charts/browser/options/view-options.ts';
import { ChartsController } from '../../../charts/browser/stack/charts-controller.ts';
import { ChartsStack } from '../../../charts/browser/views/charts-stack.tsx';
import { createDlogCharts } from '../../../history/browser/charts/dlog-charts.ts';
import { WaveformTimeAxisModel } from '../../../history/browser/charts/waveform-axes.ts';
import { decodeDlog, type DlogDescription } from '../../../history/common/dlog/decode-dlog.ts';
import { columnPlace } from '../../../history/common/dlog/dlog-columns.ts';
import { dlogUnitToBrivonUnit } from '../../../history/common/dlog/dlog-units.ts';

function createCharts(dlog: DlogDescription, bytes: Uint8Array, isInteractive: boolean): ChartsController {
    const { length, xAxis } = dlog;
    // Rows that lie 0.01 apart give 100 samples per unit of the x axis.
    const samplingRate = 1 / xAxis.step;
    const time = new WaveformTimeAxisModel({ length, samplingRate, xAxisUnit: dlogUnitToBrivonUnit(xAxis.dlogUnit), xAxisLabel: xAxis.label });
    const charts = new ChartsController(isInteractive ? 'interactive' : 'preview', time, new ViewOptions());
    time.chartsController = charts;
    // Every column gets the whole file as its values; columnPlace says where its own lie.
    const columns = dlog.yAxes.map((_, column) => new LocalSamples({ ...columnPlace(dlog, column), values: bytes }));
    charts.chartControllers = createDlogCharts(charts, dlog, (column, valueUnit) => ({ source: columns[column]!, length, samplingRate, valueUnit }));
    return charts;
}

/** A data-log file; nothing for any other bytes. */
export function DlogChart({ bytes, isInteractive }: { bytes: Uint8Array; isInteractive: boolean }) {
    const charts = useMemo(() => {
        const dlog = decodeDlog(bytes);
        return dlog && createCharts(dlog, bytes, isInteractive);
    }, [bytes, isInteractive]);
    useEffect(() => () => charts?.destroy(), [charts]);
    return charts ? <ChartsStack chartsController={charts} /> : null;
}

/** A small file with one column of voltages, for the editor. */
export function makeSampleDlog(): Uint8Array {
    const rows = 100;
    const fields = [
        // The distance of two rows: 0.01 s.
        ...[7, 0, 11, 0x0a, 0xd7, 0x23, 0x3c],
        // Of the first column: volts, up to 40, of channel 1.
        ...[5, 0, 30, 1, 1],
        ...[8, 0, 33, 1, 0, 0, 0x20, 0x42],
        ...[5, 0, 35, 1, 1]
    ];
    // The thirteenth byte is the length of this header, 16 + 25 = 41, so it follows when fields
    // change, up to 255.
    const header = [0x51, 0x45, 0x4c, 0x2d, 0x44, 0x4c, 0x4f, 0x47, 2, 0, 0, 0, 16 + fields.length, 0, 0, 0, ...fields];
    const bytes = new Uint8Array(header.length + rows * 4);
    bytes.set(header);
    // The samples begin at byte 41, where a Float32Array would throw because it needs a multiple
    // of 4; a DataView takes such an offset.
    const view = new DataView(bytes.buffer, header.length);
    // One period between 10 and 30: row 25 gives 30, row 75 gives 10.
    for (let row = 0; row < rows; row++) view.setFloat32(row * 4, 20 + 10 * Math.sin((2 * Math.PI * row) / rows), true);
    return bytes;
}
