/*
 * Turns the expressions of a chart widget into samples with the definition that drawing a line
 * needs. getSignals asks getSignal once for a plain chart, or once per entry of charts for the
 * type 'multi', and leaves out what has no samples. The properties go through one reader, which
 * offers sample values outside of a run. Numbers, formats and units that can't be used are
 * replaced by defaults.
 */
import { UNITS } from '../../../base/common/units.ts';
import { FORMAT_CHOICES, WaveformFormat } from '../../../charts/common/samples/waveform-formats.ts';
import type { WaveformValues } from '../../../charts/common/samples/waveform-model.ts';
import type { WaveformDefinition } from '../../../history/common/waveform-definition.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getAnyValue } from '../../../pages/common/drawing/property-values.ts';
import type { QELChartWidget } from '../../common/chart/qel-chart.ts';

/** The samples of one line, and how it is shown. */
export interface Signal {
    values: NonNullable<WaveformValues['values']>;
    definition: WaveformDefinition;
}

type SignalProperty = 'chartData' | 'format' | 'samplingRate' | 'unitName' | 'color' | 'label' | 'offset' | 'scale';

/** One period of a sine. */
const SAMPLE = Float64Array.from({ length: 1000 }, (_, i) => Math.sin((2 * Math.PI * i) / 1000));

/** What is shown in the editor for all that isn't constant. */
const SAMPLES: Partial<Record<SignalProperty, unknown>> = {
    chartData: new Uint8Array(SAMPLE.buffer),
    format: 'double',
    samplingRate: 1000,
    color: '#bb8100',
    label: 'Channel 1 Voltage',
    offset: 0,
    scale: 1
};

/** The waveforms that the widget's expressions give now; those without samples are left out. */
export function getSignals(chart: QELChartWidget, flowContext: FlowContext): Signal[] {
    if (chart.chartType === 'multi') return chart.charts.flatMap((_, index) => getSignal(chart, flowContext, `charts[${index}].`) ?? []);
    return [getSignal(chart, flowContext, '')].filter(signal => signal !== undefined);
}

function getSignal(chart: QELChartWidget, flowContext: FlowContext, prefix: '' | `charts[${number}].`): Signal | undefined {
    const isRunning = flowContext.flowState !== undefined;
    // Outside of a run the 8000 bytes of SAMPLE go with the format 'double' and 1000 samples per
    // second: 1000 samples, one second. There is no sample for unitName, so that can be undefined.
    const read = (name: SignalProperty): unknown => getAnyValue(flowContext, chart, `${prefix}${name}`, isRunning ? undefined : SAMPLES[name]);
    const data = read('chartData');
    const values = typeof data === 'string' ? new TextEncoder().encode(data) : data;
    if (!(values instanceof Uint8Array) && !Array.isArray(values)) return undefined;
    const number = (name: SignalProperty, otherwise: number) => {
        const value = read(name);
        return typeof value === 'number' && Number.isFinite(value) ? value : otherwise;
    };
    const text = (name: SignalProperty) => (read(name) === undefined ? undefined : String(read(name)));
    const color = text('color');
    // Formats without a flowName are passed over first, or an unset format would match one of
    // them, as undefined equals undefined.
    const format = FORMAT_CHOICES.find(({ flowName }) => flowName !== undefined && flowName === read('format'))?.format;
    const isSingle = prefix === '';
    const unitName = text('unitName') ?? (isSingle && !isRunning ? 'voltage' : 'unknown');
    // A rate of 0 becomes 1 too, since durations are found by dividing by it. A plain array is
    // read as numbers whatever its format says; bytes are read that way when their format is
    // unknown.
    return {
        values,
        definition: {
            samplingRate: number('samplingRate', 1) || 1,
            format: Array.isArray(values) ? WaveformFormat.NUMBER_ARRAY : (format ?? WaveformFormat.NUMBER_ARRAY),
            unitName: findUnit(isSingle ? unitName.toLowerCase() : unitName),
            label: text('label'),
            color,
            colorInverse: color,
            offset: number('offset', 0),
            scale: number('scale', 1)
        }
    };
}

/**
 * Own keys alone count, so an inherited name such as 'toString' is no unit.
 */
const findUnit = (name: string): string => (Object.hasOwn(UNITS, name) ? name : 'unknown');
