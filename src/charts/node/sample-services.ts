/*
 * Gathers the worker services for samples: preparing them, counting dots, measuring and writing
 * CSV. Preparing turns text into numbers first, then builds the pyramid over them in shared memory
 * and returns both with the description that fits the new bytes.
 */
import { implement, type WorkerService } from '../../platform/node/workers/worker-services.ts';
import { countSampleDots, prepareSamples, type SharedSamples } from './prepare-samples.ts';
import { countDots } from '../common/samples/sample-dots.ts';
import { pyramidSize, SamplePyramid } from '../common/samples/sample-pyramid.ts';
import { WaveformFormat } from '../common/samples/waveform-formats.ts';
import { initValuesAccesor } from '../common/samples/waveform-model.ts';
import { csvServices } from './format-csv.ts';
import { measureServices } from './measure-services.ts';

/** The work on samples that takes long. */
export const sampleServices: WorkerService[] = [
    implement(prepareSamples, given => {
        // From here on bytes and description must stay a pair: for text both are replaced, and the
        // old description would read the new numbers wrongly.
        const { bytes, description } = readText(given);
        const samples = initValuesAccesor({ ...description, values: new Uint8Array(bytes) });
        const pyramid = new SharedArrayBuffer(pyramidSize(samples.length));
        SamplePyramid.build(samples, pyramid);
        return { bytes, description, pyramid };
    }),
    implement(countSampleDots, ({ bytes, description, area }) => countDots(initValuesAccesor({ ...description, values: new Uint8Array(bytes) }), area)),
    ...measureServices,
    ...csvServices
];

/**
 * Other formats pass through with the same bytes.
 */
function readText({ bytes, description }: SharedSamples): SharedSamples {
    if (description.format !== WaveformFormat.CSV_STRING) return { bytes, description };
    // Offset and scale stay in the returned description and are applied when the numbers are read.
    // Applying them here too would count them twice: with offset 1 and scale 2, a stored 5 must
    // give 11, not 23.
    const { length, read } = initValuesAccesor({ ...description, offset: 0, scale: 1, values: new Uint8Array(bytes) });
    const numbers = new SharedArrayBuffer(length * Float64Array.BYTES_PER_ELEMENT);
    read(new Float64Array(numbers), 0);
    return { bytes: numbers, description: { ...description, format: WaveformFormat.FLOATS_64BIT } };
}
