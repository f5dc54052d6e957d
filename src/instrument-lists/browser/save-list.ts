/*
 * Exports a table to a file: asks for the path, formats the columns with the digits of the
 * instrument, writes the text and tells the user how it went.
 */
import { getValidFileNameFromFileName } from '../../base/common/file-names.ts';
import { saveFile } from '../../platform/browser/files/file-path.ts';
import { error as showError } from '../../ui/browser/dialog/message-box.tsx';
import { showSaveDialog } from '../../ui/browser/file-dialog/show-file-dialog.tsx';
import { success } from '../../ui/browser/toast/toast.tsx';
import type { TableData } from '../common/list-data.ts';
import { formatListFile } from '../common/list-file.ts';
import { getCsvDataColumnDefinitions, type ListInstrument } from './model/list-instrument.ts';

/** Writes the steps of a list into a file that the user chooses. */
export async function saveTableListData(instrument: ListInstrument, listName: string | undefined, data: TableData): Promise<void> {
    const { filePath } = await showSaveDialog({
        filters: [{ name: 'QEL List Files', extensions: ['list'] }],
        defaultPath: listName && `${getValidFileNameFromFileName(listName)}.list`,
        extension: 'list'
    });
    // Without a path there is nothing to write, and the function ends without a message.
    if (filePath === undefined) return;
    try {
        // The `await` keeps a failed write inside the `try`. Formatting happens there too, so an
        // error from either ends in the message box and doesn't reach the caller.
        await saveFile(new Blob([formatListFile(data, getCsvDataColumnDefinitions(instrument))]), filePath);
        success(`List exported to "${filePath}".`);
    } catch (error) {
        await showError('Failed to write list file.', (error as Error).message);
    }
}
