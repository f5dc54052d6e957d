import * as v from 'valibot';
import { defineEvent, defineService, method } from '../../../platform/common/messages/contract.ts';
import { waveformPlaceSchema } from './samples-service.ts';

const csvTableSchema = v.object({
    /** The names of the columns, or whole lines with their ends. */
    header: v.union([v.array(v.string()), v.string()]),
    /** What the first column counts up by. */
    step: v.number(),
    /** With it, the first column has powers of ten: it counts up exponents that begin here. */
    firstExponent: v.optional(v.number()),
    /** Rows. */
    length: v.number(),
    columns: v.array(waveformPlaceSchema),
    /** The user's way to write numbers. */
    locale: v.string()
});

/** Samples as a table: one row for each, with its place on the x axis first. */
export type CsvTable = v.InferOutput<typeof csvTableSchema>;

/** Long exports are written by the main process, a piece at a time. The page names each by an id of its own. */
export const csvExportService = defineService('charts/csv-export', {
    /** Completes when the file is written; false when the export was stopped, which leaves the file as it was. */
    write: method<boolean>()(v.string(), v.string(), csvTableSchema),
    stop: method()(v.string())
});

/** How far an export is, from 0 to 1. */
export const csvProgressEvent = defineEvent<{ id: string; done: number }>('charts/csv-progress');
