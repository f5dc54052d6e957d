/*
 * Turns the result of a calculation into a stack with one chart and one line, and shows it. The
 * values become local samples; their number and rate give the X axis, their summary the Y axis.
 * The line controller then gets the samples together with the rate, by which a position becomes a
 * value on X.
 */
import { useMemo } from 'react';
import { UNITS, UNKNOWN_UNIT } from '../../base/common/units.ts';
import type { ChartResult } from '../common/measurements/measurement-task.ts';
import { WaveformFormat } from '../common/samples/waveform-formats.ts';
import { type IAxisModel, newDynamicZoom, newFixedZoom } from './axes/axis-model.ts';
import { findRange } from './axes/find-range.ts';
import { LocalSamples } from './lines/local-samples.ts';
import { WaveformLineController } from './lines/waveform-line-controller.tsx';
import { ViewOptions } from './options/view-options.ts';
import { ChartController } from './stack/chart-controller.ts';
import { ChartsController } from './stack/charts-controller.ts';
import { ChartsStack } from './views/charts-stack.tsx';

/**
 * A name that isn't in the table gets the unknown unit, so the chart still appears.
 */
const unitOf = (name: string) => UNITS[name] ?? UNKNOWN_UNIT;

/** An axis that begins with its whole range. */
const axisModel = (rest: Pick<IAxisModel, 'unit' | 'minValue' | 'maxValue' | 'logarithmic' | 'smallestValue' | 'color' | 'colorInverse'>): IAxisModel => ({
    ...rest,
    defaultFrom: rest.minValue,
    defaultTo: rest.maxValue,
    dynamic: newDynamicZoom(),
    fixed: newFixedZoom(),
    defaultSubdivisionOffset: 0,
    defaultSubdivisionScale: 1,
    label: ''
});

/** A stack with the one line that a calculation gave. */
export function createGenericChart({ data, samplingRate, xAxes, yAxes }: ChartResult): ChartsController {
    const source = new LocalSamples({ format: WaveformFormat.NUMBER_ARRAY, values: data, offset: 0, scale: 1 });
    const { length } = source.waveform;
    // 41 values at a rate of 1/50 end at 40 · 50 = 2000. Without values the end is 0 instead of
    // negative. The smallest value is one step, as a logarithmic axis can't begin at 0.
    const x = axisModel({ unit: unitOf(xAxes.unit), minValue: 0, maxValue: Math.max(length - 1, 0) / samplingRate, logarithmic: xAxes.logarithmic, smallestValue: 1 / samplingRate, color: '', colorInverse: '' });
    const y = axisModel({ unit: unitOf(yAxes.unit), ...findRange(source.pyramid.summarize(0, length), yAxes), logarithmic: false, color: 'red', colorInverse: 'green' });
    const charts = new ChartsController('interactive', x, new ViewOptions());
    const chart = new ChartController(charts, 'generic');
    chart.createYAxisController(y);
    const waveform = { source, length, samplingRate, valueUnit: yAxes.unit };
    chart.lineControllers = [new WaveformLineController(chart, 'line', () => waveform)];
    charts.chartControllers = [chart];
    return charts;
}

/** Shows the result of a calculation as a chart. */
export function GenericChart({ chart }: { chart: ChartResult }) {
    // Depends on the identity of `chart`: a caller that passes a new object on each render gets
    // new controllers and loses the zoom.
    const charts = useMemo(() => createGenericChart(chart), [chart]);
    return <ChartsStack chartsController={charts} />;
}
