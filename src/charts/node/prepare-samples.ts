import * as v from 'valibot';
import { service } from '../../platform/common/database/service.ts';
import type { WaveformDescription } from '../common/samples/waveform-model.ts';
import { dotAreaSchema } from '../common/samples/samples-service.ts';
import { waveformDescriptionSchema } from '../common/samples/waveform-schema.ts';

/** Samples in memory that all threads of the main process share. */
export interface SharedSamples {
    bytes: SharedArrayBuffer;
    description: WaveformDescription;
}

export const sharedSamplesSchema = v.object({ bytes: v.instance(SharedArrayBuffer), description: waveformDescriptionSchema });

/** Reads all samples of an area, which may be many. */
export const countSampleDots = service<Uint8Array>()('charts/count-dots', v.object({ ...sharedSamplesSchema.entries, area: dotAreaSchema }));

/** Makes the pyramid of the samples. Text becomes numbers, so that nobody has to read it again. */
export const prepareSamples = service<SharedSamples & { pyramid: SharedArrayBuffer }>()('charts/prepare-samples', sharedSamplesSchema);
