import * as v from 'valibot';
import { waveformPlaceSchema } from '../samples/samples-service.ts';

const count = v.pipe(v.number(), v.integer(), v.minValue(0));

/** What is measured, besides the samples. */
export const measuredFields = {
    functionId: v.string(),
    xStartValue: v.number(),
    /** The same samples of every input. */
    xStartIndex: count,
    xNumSamples: count,
    parameters: v.record(v.string(), v.unknown())
};

export const inputFields = {
    samplingRate: v.number(),
    valueUnit: v.string()
};

/** The body of a request to `MEASURE`, which is answered with a `packResult`. */
export const measurementRequestSchema = v.object({ ...measuredFields, inputs: v.pipe(v.array(v.object({ ...inputFields, place: waveformPlaceSchema })), v.minLength(1)) });

export type MeasurementRequest = v.InferOutput<typeof measurementRequestSchema>;

export const MEASURE = '/charts/measure';
