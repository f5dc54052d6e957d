import * as v from 'valibot';
import { service } from '../../../platform/common/database/service.ts';
import type { FileType } from './file-type.ts';

const bytesSchema = v.custom<Uint8Array>(value => value instanceof Uint8Array);

/** The PNG file with the picture of a BMP file. Fails for the rare kinds of BMP that no instrument sends. */
export const convertBmpToPng = service<Uint8Array>()('instrument/bmp-to-png', bytesSchema);

/** What a long table is: it has to be read to its end. */
export const detectTableType = service<FileType>()('instrument/table-type', bytesSchema);
