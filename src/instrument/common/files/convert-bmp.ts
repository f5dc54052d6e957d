import * as v from 'valibot';
import { service } from '../../../platform/common/database/service.ts';

/** The PNG file with the picture of a BMP file. Fails for the rare kinds of BMP that no instrument sends. */
export const convertBmpToPng = service<Uint8Array>()('instrument/bmp-to-png', v.custom<Uint8Array>(value => value instanceof Uint8Array));
