/*
 * Turns a file on disk into the message and data of a history row. The size is checked before
 * anything is loaded. Then the ways part: a CSV file that yields samples becomes a waveform with
 * those samples as its data, while the rest keep a path and a range as data and are described by
 * what type detection finds. Both ways end in `write`, which makes the JSON message.
 */
import { readFileSync, statSync } from 'node:fs';
import { formatBytes } from '../../base/common/sizes.ts';
import { extractCsvSamples } from '../../instrument/common/files/csv-column.ts';
import { detectFileType, MIME_QEL_RAW } from '../../instrument/common/files/file-type.ts';
import { newAxesLines } from '../../charts/common/new-axes-lines.ts';
import { WaveformFormat } from '../../charts/common/samples/waveform-formats.ts';
import '../common/dlog/recognise-dlog.ts';
import type { Attachment, HistoryBytes } from '../common/history-queries.ts';

/** The database holds no larger value. */
export const MAX_DATA_LENGTH = 999_000_000;

/** How a chart of the file looks at first. */
const VIEW_OPTIONS = { axesLines: newAxesLines() };

/** A CSV file whose columns aren't known is taken as one of voltages. */
const ANY_CSV = { samplingRate: 1, format: WaveformFormat.CSV_STRING, unitName: 'volt', color: 'blue', colorInverse: 'blue', label: 'Voltage', offset: 0, scale: 1 };

/** Reads a file of the user's into the form of a history row. */
export function readAttachedFile(sourceFilePath: string): Attachment {
    const { size } = statSync(sourceFilePath);
    if (size > MAX_DATA_LENGTH) throw new Error(`The file has ${formatBytes(size)}; the history takes files of up to ${formatBytes(MAX_DATA_LENGTH)}.`);
    const bytes = readFileSync(sourceFilePath);
    const isCsv = sourceFilePath.toLowerCase().endsWith('.csv');
    const samples = isCsv ? extractCsvSamples(new TextDecoder().decode(bytes)) : undefined;
    if (samples) {
        // The samples go into the row's data alone; left in the definition, they would be
        // serialised into the message too.
        const { data, ...definition } = samples;
        const waveformDefinition = { ...definition, format: WaveformFormat.FLOATS_64BIT, offset: 0, scale: 1 };
        return write({ sourceFilePath, fileType: { mime: MIME_QEL_RAW }, waveformDefinition, viewOptions: VIEW_OPTIONS }, data);
    }
    const { comment, ...fileType } = detectFileType(bytes, sourceFilePath);
    // An undefined note drops out of the message, since `JSON.stringify` skips such keys.
    const note = comment === undefined ? undefined : JSON.stringify([{ insert: comment }]);
    const file = { filePath: sourceFilePath, position: 0, length: size };
    // A CSV file gets here when no samples came out of it; for other files the spread of `false`
    // adds nothing.
    return write({ sourceFilePath, fileType, ...(isCsv && { waveformDefinition: ANY_CSV, viewOptions: VIEW_OPTIONS }), note }, file);
}

const write = (record: object, data: HistoryBytes): Attachment => ({
    message: JSON.stringify({ ...record, state: 'success', dataLength: data.length }),
    data
});
