/*
 * Describes measurement functions for the dialog and binds each built-in one to the code that
 * calculates it. Whatever a function measures, it takes a task and writes its result there, so
 * callers can treat all of them alike; `arity` and `resultType` tell what has to go in and what
 * comes out.
 */
import { measureDifference, measureFft, measureSum } from './chart-functions.ts';
import { measureFrequency, measurePeriod } from './frequency-functions.ts';
import type { MeasurementFunctionScript } from './measurement-task.ts';
import { measureAverage, measureMax, measureMin, measurePeakToPeak } from './value-functions.ts';

/** A parameter of a function, as the generic dialog asks for it. */
export interface MeasurementParameter {
    /**
     * The key of the value in the task's `parameters`, and in what `visible` gets.
     */
    name: string;
    displayName?: string;
    type?: string;
    defaultValue?: unknown;
    /** Smaller numbers are refused. */
    minValue?: number;
    /**
     * The id is the value itself, as in `defaultValue`; the label is only its text.
     */
    enumItems?: { id: string; label: string }[];
    /**
     * Gets the values of the other parameters too, so one can depend on another.
     */
    visible?: (values: Record<string, unknown>) => boolean;
}

export interface MeasurementFunctionDescriptor {
    id: string;
    name: string;
    /** The number of lines that it takes; 1 when it isn't given. */
    arity?: number | undefined;
    /** "value" when it isn't given. */
    resultType?: 'value' | 'chart' | undefined;
    parametersDescription?: MeasurementParameter[] | undefined;
    /** Of an extension's function, whose code runs in pages. */
    script?: MeasurementFunctionScript | undefined;
}

/**
 * Here the code is required, whereas a descriptor alone may come without any.
 */
interface BuiltInFunction extends MeasurementFunctionDescriptor {
    measure: MeasurementFunctionScript;
}

const item = (id: string, label: string) => ({ id, label });

/**
 * `measureFft` compares these names and ids as plain strings, so both places must change together:
 * an unknown `yAxis` would silently count as decibel, an unknown `xAxis` as linear. Its own
 * default of 40 harmonics matches the one here.
 */
const FFT_PARAMETERS: MeasurementParameter[] = [
    {
        name: 'xAxis',
        displayName: 'X axis',
        type: 'enum',
        defaultValue: 'logarithmic',
        enumItems: [item('logarithmic', 'Logarithmic'), item('linear', 'Linear'), item('harmonics', 'Harmonics')]
    },
    { name: 'yAxis', displayName: 'Y axis', type: 'enum', defaultValue: 'decibel', enumItems: [item('decibel', 'Decibel'), item('linear', 'Linear')] },
    { name: 'numHarmonics', displayName: 'No. of harmonics', type: 'number', defaultValue: 40, minValue: 1, visible: values => values.xAxis === 'harmonics' }
];

/** The functions that come with the application. */
export const BUILT_IN_FUNCTIONS: readonly BuiltInFunction[] = [
    { id: 'min', name: 'Min', measure: measureMin },
    { id: 'max', name: 'Max', measure: measureMax },
    { id: 'peak-to-peak', name: 'Peak-to-peak', measure: measurePeakToPeak },
    { id: 'average', name: 'Average', measure: measureAverage },
    { id: 'period', name: 'Period', measure: measurePeriod },
    { id: 'frequency', name: 'Frequency', measure: measureFrequency },
    { id: 'fft', name: 'FFT', resultType: 'chart', parametersDescription: FFT_PARAMETERS, measure: measureFft },
    { id: 'add', name: 'A + B', arity: 2, resultType: 'chart', measure: measureSum },
    { id: 'sub', name: 'A - B', arity: 2, resultType: 'chart', measure: measureDifference }
];
