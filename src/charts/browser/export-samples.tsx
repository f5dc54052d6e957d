/*
 * Has the main process write samples as CSV while a toast shows the progress and offers to stop.
 * One id joins the write, its progress events and the request to stop. The toast and the listener
 * last exactly as long as the write.
 */
import { getLocale } from '../../base/common/locale-settings.ts';
import { guid } from '../../base/common/guid.ts';
import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import { Button } from '../../ui/browser/action/button.tsx';
import { showSaveDialog } from '../../ui/browser/file-dialog/show-file-dialog.tsx';
import { dismiss, info, success, update } from '../../ui/browser/toast/toast.tsx';
import { ALL_FILES } from '../../ui/common/file-dialog.ts';
import { csvExportService, csvProgressEvent, type CsvTable } from '../common/samples/csv-export.ts';

const service = mainProcess.client(csvExportService);

/** Asks where to, and writes the samples there. The user sees how far it is, and can stop it. */
export async function exportSamples(table: Omit<CsvTable, 'locale'>, defaultPath?: string): Promise<void> {
    const filters = [
        { name: 'CSV Files', extensions: ['csv'] },
        ALL_FILES
    ];
    const { filePath } = await showSaveDialog({ filters, defaultPath, extension: 'csv' });
    if (filePath === undefined) return;
    const id = guid();
    const content = (
        <div className="chart-export">
            Exporting to CSV ...
            <Button size="small" onClick={() => void service.stop(id)}>
                Stop
            </Button>
        </div>
    );
    const toast = info(content, { autoClose: false, closeButton: false, closeOnClick: false, hideProgressBar: false, progress: 0 });
    // Listens before the write begins, so that no early progress is missed. Other exports may
    // report at the same time, hence the comparison of ids.
    const unwatch = mainProcess.on(csvProgressEvent, progress => progress.id === id && update(toast, { progress: progress.done }));
    try {
        // Success is told only for a truthy result. An error passes on to the caller after the
        // cleanup below.
        if (await service.write(id, filePath, { ...table, locale: getLocale() })) success(`Saved as "${filePath}"`);
    } finally {
        unwatch();
        dismiss(toast);
    }
}
