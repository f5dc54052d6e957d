/*
 * Exports sample tables to files piece by piece. A generator loads the columns, yields the header
 * and then the text that worker threads make of the rows, while the file writer consumes it.
 * Before each piece it reports progress, which is also where a stopped export ends.
 */
import { writeCsvText } from '../../base/common/csv.ts';
import { writeFileSafely } from '../../base/node/safe-write.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { csvFormat } from '../common/samples/csv-format.ts';
import { csvExportService, csvProgressEvent, type CsvTable } from '../common/samples/csv-export.ts';
import { formatCsv } from './format-csv.ts';
import { loadWaveform } from './waveforms.ts';

/** Rows that a thread writes at a time. */
const PIECE = 50_000;

/**
 * Tells an export that was stopped from one that failed.
 */
class Stopped extends Error {}

/** Writes tables of samples for pages. What is not complete never takes the place of a file. */
export function serveCsvExport(pages: Pages): void {
    // The exports under way, by id. Taking an id out is the signal to stop.
    const running = new Set<string>();
    pages.serve(csvExportService, {
        write: async (page, id, path, table) => {
            running.add(id);
            const release = page.own(() => running.delete(id));
            try {
                await writeFileSafely(path, makeCsv(table, done => {
                    // Thrown inside the generator, this breaks off the writing. A stop therefore
                    // waits for the piece being made and takes effect before the next one.
                    if (!running.has(id)) throw new Stopped();
                    page.emit(csvProgressEvent, { id, done });
                }));
                return true;
            } catch (error) {
                // Stopping is an answer, not an error; other failures reach the page.
                if (error instanceof Stopped) return false;
                throw error;
            } finally {
                running.delete(id);
                release();
            }
        },
        stop: (_page, id) => void running.delete(id)
    });
}

async function* makeCsv({ header, length, step, firstExponent, locale, ...table }: CsvTable, onProgress: (done: number) => void): AsyncIterable<Uint8Array> {
    const columns = await Promise.all(table.columns.map(async place => (await loadWaveform(place)).shared));
    // A string is taken as the finished header, line end included; names are escaped and joined
    // here.
    yield new TextEncoder().encode(typeof header === 'string' ? header : writeNames(header, csvFormat(locale).separator));
    for (let from = 0; from < length; from += PIECE) {
        // The share done before this piece: 120,000 rows report 0, then about 0.42 and 0.83. The
        // value 1 is never sent; the end shows by the answer of `write`.
        onProgress(from / length);
        yield await formatCsv({ columns, from, to: Math.min(from + PIECE, length), step, firstExponent, locale });
    }
}

const writeNames = (names: readonly string[], separator: string): string => `${names.map(name => writeCsvText(name, separator)).join(separator)}\n`;
