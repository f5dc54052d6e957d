import * as v from 'valibot';
import { service } from '../../platform/common/database/service.ts';
import { inputFields, measuredFields } from '../common/measurements/measurement-request.ts';
import { sharedSamplesSchema } from './prepare-samples.ts';

/** Takes a measurement in a thread of its own. Answers a `packResult`. */
export const measure = service<Uint8Array>()('charts/measure', v.object({ ...measuredFields, inputs: v.array(v.object({ ...inputFields, ...sharedSamplesSchema.entries })) }));
