/** The samples of one line, as far as they are measured. */
export interface MeasurementInput {
    /** The samples as they are stored. */
    values: unknown;
    samplingRate: number;
    getSampleValueAtIndex(index: number): number;
    /** The name of the unit of the values. */
    valueUnit: string;
}

/** What a measurement function gets. Of several inputs, the first one stands here too. */
export interface MeasurementTask extends MeasurementInput {
    /** Where the measured interval begins, on the x axis. */
    xStartValue: number;
    xStartIndex: number;
    xNumSamples: number;
    /** Only for functions with several. */
    inputs: MeasurementInput[];
    parameters: Record<string, any>;
    /** To be set by the function. */
    result?: MeasurementResult;
    /** The name of the unit of a number; without it, it is that of the values. */
    resultUnit?: string;
}

/** A text says why there is no number or chart. */
export type MeasurementResult = number | string | ChartResult | null | undefined;

/** A line that was calculated: entry i stands at i / samplingRate. */
export interface ChartResult {
    data: ArrayLike<number>;
    samplingRate: number;
    xAxes: { unit: string; logarithmic?: boolean | undefined };
    yAxes: { unit: string; minValue?: number | undefined; maxValue?: number | undefined };
}

export type MeasurementFunctionScript = (task: MeasurementTask) => void;
