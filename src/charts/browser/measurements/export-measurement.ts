/*
 * Turns the result of a measurement into text for the clipboard or a file. Copying takes charts as
 * CSV and other results as they are formatted in the list, while saving is for charts alone. Both
 * go through the same conversion, which works in pieces so that a long line doesn't block the
 * window, and both run inside tellFailure.
 */
import { getLocale } from '../../../base/common/locale-settings.ts';
import { delay } from '../../../base/common/delay.ts';
import { UNITS } from '../../../base/common/units.ts';
import { saveFile } from '../../../platform/browser/files/file-path.ts';
import { showSaveDialog } from '../../../ui/browser/file-dialog/show-file-dialog.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { dismiss, info, success, update } from '../../../ui/browser/toast/toast.tsx';
import { ALL_FILES } from '../../../ui/common/file-dialog.ts';
import type { ChartResult } from '../../common/measurements/measurement-task.ts';
import { csvFormat } from '../../common/samples/csv-format.ts';
import { formatMeasurement } from './measurement-value.tsx';
import type { Measurement } from './measurement.ts';

/** Lines that are written before the window gets its turn. */
const PIECE = 20_000;
/** From so many on, the user sees how far it is. */
const MANY = 100_000;

/** A calculated line as CSV, in the user's way to write numbers. */
export async function chartToCsv({ data, samplingRate, xAxes, yAxes }: ChartResult): Promise<Blob> {
    const { separator, write } = csvFormat(getLocale());
    // A unit that isn't in the table gives empty brackets, so the header still has its two
    // columns.
    const symbol = (unit: string) => `[${UNITS[unit]?.unitSymbol ?? ''}]`;
    const parts = [`${symbol(xAxes.unit)}${separator}${symbol(yAxes.unit)}\n`];
    // Exactly 100,000 values still go without a toast; 100,001 get one. The toast can't be closed
    // by the user, so it stays until the dismiss below.
    const progress = data.length > MANY ? info('Exporting to CSV ...', { autoClose: false, closeButton: false, closeOnClick: false, hideProgressBar: false, progress: 0 }) : undefined;
    for (let from = 0; from < data.length; from += PIECE) {
        let text = '';
        // The x value is counted from the start of the data: with a samplingRate of 4, data[6] is
        // written at 1.5.
        for (let i = from; i < Math.min(from + PIECE, data.length); i++) text += `${write(i / samplingRate)}${separator}${write(data[i]!)}\n`;
        parts.push(text);
        if (progress === undefined) continue;
        // Counts from the start of the piece just written, so the bar stays below 1: of 200,000
        // values, the last update says 0.9.
        update(progress, { progress: from / data.length });
        // Gives the window time to draw the new progress before the next piece. Without a toast
        // the loop runs through with no pause.
        await delay(0);
    }
    if (progress !== undefined) dismiss(progress);
    return new Blob(parts);
}

export const copyMeasurement = (measurement: Measurement): Promise<boolean> =>
    tellFailure(async () => {
        const value = measurement.result?.result;
        // The check for null is needed because typeof null is 'object' as well.
        const isChart = typeof value === 'object' && value !== null;
        await navigator.clipboard.writeText(isChart ? await (await chartToCsv(value)).text() : formatMeasurement(measurement));
        success(isChart ? 'CSV copied to the clipboard' : 'Value copied to the clipboard');
    });

export const saveMeasurement = (measurement: Measurement): Promise<boolean> =>
    tellFailure(async () => {
        const { filePath } = await showSaveDialog({
            filters: [
                { name: 'CSV Files', extensions: ['csv'] },
                ALL_FILES
            ],
            extension: 'csv'
        });
        // Without a chosen path nothing is written, and no success is told.
        if (filePath === undefined) return;
        // The cast relies on the caller: the save button is enabled only while the result is a
        // chart.
        await saveFile(await chartToCsv(measurement.result!.result as ChartResult), filePath);
        success(`Saved as "${filePath}"`);
    });
