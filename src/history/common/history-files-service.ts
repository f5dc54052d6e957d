import * as v from 'valibot';
import { defineService, method } from '../../platform/common/messages/contract.ts';
import type { DlogDescription } from './dlog/decode-dlog.ts';

/** The kind under which charts find the samples of history rows. */
export const HISTORY_SAMPLES = 'history';

const rowSchema = v.object({ storeName: v.string(), id: v.string() });

/** The address of a row's samples. Other bytes have another length. */
export const samplesAddress = (storeName: string, id: string, length: number): string => `${storeName}/${id}/${length}`;

/** The name of a store may have parts of its own. */
export function readSamplesAddress(address: string): { storeName: string; id: string } {
    const parts = address.split('/');
    return { storeName: parts.slice(0, -2).join('/'), id: parts.at(-2)! };
}

/** What is done with the bytes of rows without sending them to a page. */
export const historyFilesService = defineService('history/files', {
    /** Writes them into a file, given its path. */
    save: method()(rowSchema, v.string()),
    /** Describes a data log, given the address of its samples; null when it is none. */
    describeDlog: method<DlogDescription | null>()(v.string())
});
