/*
 * Answers what pages ask about samples: an overview, columns for a range, single samples or
 * counted dots. Every request first gets its waveform from the cache or loads it. Columns and
 * samples are read right here, while dots are counted by a worker service over the shared bytes.
 */
import type { Pages } from '../../platform/node/messages/pages.ts';
import { OVERVIEW_COLUMNS, overviewWidth, samplesService, type WaveformPlace } from '../common/samples/samples-service.ts';
import { readColumns, readSamples } from '../common/samples/sample-columns.ts';
import { countSampleDots } from './prepare-samples.ts';
import { type LoadedWaveform, loadWaveform } from './waveforms.ts';

/** Answers pages what they draw of samples that stay here. */
export function serveSamples(pages: Pages): void {
    pages.serve(samplesService, {
        open: (_page, place) =>
            withWaveform(place, ({ samples, pyramid }) => {
                const { length } = samples;
                const { min, max } = pyramid.summarize(0, length);
                const columns = toBytes(readColumns(samples, pyramid, { first: 0, width: overviewWidth(length), count: OVERVIEW_COLUMNS }));
                // Where the summary holds no valid range, min isn't below or equal to max, and the
                // page gets 0 for both instead.
                return { length, columns, ...(min <= max ? { min, max } : { min: 0, max: 0 }) };
            }),
        columns: (_page, place, range) => withWaveform(place, ({ samples, pyramid }) => toBytes(readColumns(samples, pyramid, range))),
        samples: (_page, place, { from, to }) => withWaveform(place, ({ samples }) => toBytes(readSamples(samples, from, to))),
        // Only the shared bytes and their description go along: the opened samples hold functions,
        // which can't be sent to a thread.
        dots: (_page, place, area) => withWaveform(place, ({ shared }) => countSampleDots({ ...shared, area }))
    });
}

/** Answers at once when the samples are here. */
function withWaveform<Result>(place: WaveformPlace, answer: (waveform: LoadedWaveform) => Result | Promise<Result>): Result | Promise<Result> {
    // The cache gives a promise only while the waveform is being made; afterwards the answer comes
    // without waiting a turn.
    const waveform = loadWaveform(place);
    return waveform instanceof Promise ? waveform.then(answer) : answer(waveform);
}

/**
 * Takes the whole buffer, so the array must fill it: 3 numbers give 24 bytes, but a part of a
 * larger array would bring its neighbours along.
 */
const toBytes = ({ buffer }: Float64Array): Uint8Array => new Uint8Array(buffer);
