import * as v from 'valibot';
import { DataType, WaveformFormat } from './waveform-formats.ts';

/** A `WaveformDescription`, as it comes from elsewhere. */
export const waveformDescriptionSchema = v.object({
    format: v.picklist(Object.values(WaveformFormat)),
    offset: v.number(),
    scale: v.number(),
    length: v.optional(v.pipe(v.number(), v.integer(), v.minValue(0))),
    dlog: v.optional(
        v.object({
            dataType: v.picklist(Object.values(DataType)),
            dataOffset: v.number(),
            numBytesPerRow: v.number(),
            columnDataIndex: v.number(),
            bitMask: v.number(),
            dataContainsSampleValidityBit: v.boolean(),
            transformOffset: v.number(),
            transformScale: v.number(),
            logOffset: v.number()
        })
    )
});
