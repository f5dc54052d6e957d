import * as v from 'valibot';
import { defineService, method } from '../../../platform/common/messages/contract.ts';
import { WaveformFormat } from './waveform-formats.ts';
import { waveformDescriptionSchema } from './waveform-schema.ts';

const count = v.pipe(v.number(), v.integer(), v.minValue(0));

/** Samples that the main process can find again at any time, and how they are read. */
export const waveformPlaceSchema = v.object({
    /** Who has the bytes, and where they are there. */
    kind: v.string(),
    address: v.string(),
    description: waveformDescriptionSchema
});

export type WaveformPlace = v.InferOutput<typeof waveformPlaceSchema>;

/** The same samples, but never their logarithms: those are for the picture. */
export function withoutLogarithm(place: WaveformPlace): WaveformPlace {
    const { description } = place;
    return description.format === WaveformFormat.QEL_DLOG_LOGARITHMIC ? { ...place, description: { ...description, format: WaveformFormat.QEL_DLOG } } : place;
}

/** What a chart needs for its first picture. */
export interface WaveformOverview {
    length: number;
    /** The smallest and the largest sample; both 0 when there is none. */
    min: number;
    max: number;
    /** All samples in `OVERVIEW_COLUMNS` columns. */
    columns: Uint8Array;
}

export const OVERVIEW_COLUMNS = 1024;

/** So many samples stand in each column of the overview. */
export const overviewWidth = (length: number): number => Math.max(length / OVERVIEW_COLUMNS, 1);

const MAX_COLUMNS = 100_000;
const MAX_SAMPLES = 1_000_000;
const MAX_PIXELS = 16_000_000;

const pixels = v.pipe(count, v.maxValue(MAX_COLUMNS));

export const dotAreaSchema = v.pipe(
    v.object({ from: v.number(), samplesPerPixel: v.pipe(v.number(), v.gtValue(0)), width: pixels, height: pixels, lowest: v.number(), pixelsPerValue: v.number() }),
    v.check(({ width, height }) => width * height <= MAX_PIXELS, 'This is too large for one picture')
);

/** The samples that stay in the main process. Numbers come as the bytes of 64-bit floats. */
export const samplesService = defineService('charts/samples', {
    open: method<WaveformOverview>()(waveformPlaceSchema),
    columns: method<Uint8Array>()(waveformPlaceSchema, v.object({ first: v.number(), width: v.pipe(v.number(), v.gtValue(0)), count: pixels })),
    samples: method<Uint8Array>()(
        waveformPlaceSchema,
        v.pipe(
            v.object({ from: count, to: count }),
            v.check(({ from, to }) => to - from <= MAX_SAMPLES, 'These are too many samples for one message')
        )
    ),
    dots: method<Uint8Array>()(waveformPlaceSchema, dotAreaSchema)
});
