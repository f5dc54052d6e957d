/*
 * Describes plotter recordings for pages and turns text answers into new ones. A description is
 * made from bytes that the waveform loader for history samples provides, so that loader has to be
 * registered first. A conversion waits until the database is writable, then joins the answers in
 * order of time, parses them and swaps them for charts in one transaction.
 */
import { loadBytes } from '../../charts/node/waveforms.ts';
import { describeRecording, PlotterInput, type PlotterRecording } from '../../instrument/common/plotter/plotter-lines.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { activityLogStore } from '../common/activity-log-store.ts';
import { HISTORY_SAMPLES } from '../common/history-files-service.ts';
import { describePlotterRows } from '../common/plotter/describe-plotter.ts';
import { plotterService } from '../common/plotter/plotter-service.ts';

/** Lets pages show what the plotter has recorded, and make such recordings of answers. */
export function servePlotter(pages: Pages, database: ApplicationDatabase): void {
    pages.serve(plotterService, {
        describe: async (_page, address, variableNames) => {
            const bytes = await loadBytes(HISTORY_SAMPLES, address);
            return bytes ? describePlotterRows(bytes, variableNames) : null;
        },
        convertToChart: (_page, oid, ids) => database.whenWritable(() => convertToChart(database, oid, ids))
    });
}

export function convertToChart(database: ApplicationDatabase, oid: string, ids: readonly string[]): boolean {
    // Ids without a row are skipped. Rows of the same time are ordered by id as a number, so 9
    // comes before 10, since a line may go on in the next answer.
    const rows = ids.flatMap(id => database.table(activityLogStore).findById(id) ?? []).sort((a, b) => Number(a.date) - Number(b.date) || Number(a.id) - Number(b.id));
    const [first] = rows;
    if (!first) return false;
    const date = first.date ?? new Date();
    const recordings: PlotterRecording[] = [];
    const input = new PlotterInput(recording => recordings.push(recording));
    // The last line may have been cut off.
    input.receive(rows.map(({ message }) => message).join('').trim(), date.getTime());
    // The callback receives recordings while the input is read; one that is still open at the end
    // has to be fetched here.
    if (input.recording) recordings.push(input.recording);
    if (recordings.length === 0) return false;
    // Creating the charts and deleting the answers is one transaction, so a single undo brings the
    // answers back.
    database.transaction('Create chart', writer => {
        for (const recording of recordings) {
            const message = JSON.stringify(describeRecording(recording, 'success', 0));
            writer.create(activityLogStore, { oid, sid: first.sid, date, type: 'instrument/plotter', message, data: recording.data, temporary: false });
        }
        for (const { id } of rows) writer.delete(activityLogStore, { id, oid });
    });
    return true;
}
