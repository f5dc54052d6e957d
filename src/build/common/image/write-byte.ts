import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Assets } from '../assets/asset-collector.ts';
import type { RecordWriter } from './data-buffer.ts';

const MAX = 255;

/** Writes what somebody has entered in one byte. What doesn't fit there is reported where it was entered, and is 0. */
export function writeByte(assets: Assets, writer: RecordWriter, object: QelObject, name: string, value = 0): void {
    const fits = value >= 0 && value <= MAX;
    if (!fits) assets.reportError(object, `The ${name} is ${value}. A device holds numbers from 0 to ${MAX} there`);
    writer.writeUint8(fits ? value : 0);
}

/** The same with a sign. Nothing sensible can take the place of what doesn't fit, so it ends the build. */
export function writeSignedByte(assets: Assets, writer: RecordWriter, object: QelObject, name: string, value = 0, min = -128): void {
    if (!(value >= min && value <= 127)) assets.reportError(object, `The ${name} is ${value}. A device holds numbers from ${min} to 127 there`);
    writer.writeInt8(value);
}
