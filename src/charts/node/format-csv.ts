/*
 * Writes a range of table rows as encoded CSV text, as a worker service. The request carries each
 * column as shared bytes with a description; the handler opens them all, then builds one line per
 * row from the x value and the value of every column.
 */
import * as v from 'valibot';
import { service } from '../../platform/common/database/service.ts';
import { implement, type WorkerService } from '../../platform/node/workers/worker-services.ts';
import { csvFormat } from '../common/samples/csv-format.ts';
import { initValuesAccesor } from '../common/samples/waveform-model.ts';
import { sharedSamplesSchema } from './prepare-samples.ts';

/** Some rows of a table, as the bytes of its text. */
export const formatCsv = service<Uint8Array>()(
    'charts/format-csv',
    v.object({ columns: v.array(sharedSamplesSchema), from: v.number(), to: v.number(), step: v.number(), firstExponent: v.optional(v.number()), locale: v.string() })
);

/** Steps are decimal numbers: more digits come only from calculating with them. */
const STEP_DIGITS = 15;

export const csvServices: WorkerService[] = [
    implement(formatCsv, ({ columns, from, to, step, firstExponent, locale }) => {
        const { separator, write } = csvFormat(locale);
        const samples = columns.map(({ bytes, description }) => initValuesAccesor({ ...description, values: new Uint8Array(bytes) }));
        let text = '';
        // Rows count from the start of the table and `to` is excluded, so pieces asked for one
        // after another join without a gap or a repeated row.
        for (let row = from; row < to; row++) {
            // With a first exponent, x grows by powers of ten: exponent 1 and step 0.5 give 10 **
            // 2 = 100 at row 2. Without one, the same row is at 1.
            const x = firstExponent === undefined ? row * step : 10 ** (firstExponent + row * step);
            // Row 3 with step 0.1 is calculated as 0.30000000000000004; rounding to the digits
            // brings back 0.3.
            text += write(Number(x.toPrecision(STEP_DIGITS)));
            for (const { value } of samples) text += separator + write(value(row));
            text += '\n';
        }
        return new TextEncoder().encode(text);
    })
];
