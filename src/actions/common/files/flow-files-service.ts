import * as v from 'valibot';
import { defineService, method } from '../../../platform/common/messages/contract.ts';

/** How the bytes of a file stand for text, by the names that users write; "binary" is the bytes themselves. */
export const ENCODINGS = ['ascii', 'base64', 'hex', 'ucs2', 'ucs-2', 'utf16le', 'utf-16le', 'utf8', 'utf-8', 'binary', 'latin1'] as const;
export type Encoding = (typeof ENCODINGS)[number];

const encoding = v.picklist(ENCODINGS);

/** Whole files for flows. Their text comes and goes through a stream that the page has opened, as UTF-8. */
export const flowFilesService = defineService('flow-files', {
    read: method()(v.string(), encoding, v.number()),
    /** Replaces the file by what the first stream brings, or adds it. With the second stream ends the patience with a device that takes nothing. */
    write: method()(v.string(), encoding, v.number(), v.number()),
    append: method()(v.string(), encoding, v.number(), v.number())
});
