/*
 * Brings a file out of the history, to a place on disk or to the clipboard. Saving hands the main
 * process just the item's store, id and target path, while copying loads the bytes here. Failures
 * are thrown to the caller.
 */
import { getFileName } from '../../../base/common/file-names.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { showSaveDialog } from '../../../ui/browser/file-dialog/show-file-dialog.tsx';
import { success } from '../../../ui/browser/toast/toast.tsx';
import { ALL_FILES } from '../../../ui/common/file-dialog.ts';
import { historyFilesService } from '../../common/history-files-service.ts';
import type { FileHistoryItem } from './file-item.tsx';

const service = mainProcess.client(historyFilesService);

/** Asks where to, and writes the file there as it came. */
export async function saveFileOf({ store, id, fileExtension: extension, fileState }: FileHistoryItem): Promise<void> {
    // The extension "png" gives the filter "PNG Files" ahead of the one for all files.
    const { filePath } = await showSaveDialog({
        filters: extension ? [{ name: `${extension.toUpperCase()} Files`, extensions: [extension.toLowerCase()] }, ALL_FILES] : [ALL_FILES],
        defaultPath: fileState.sourceFilePath && getFileName(fileState.sourceFilePath),
        extension
    });
    // No path means that nothing was chosen, so nothing is written or announced.
    if (filePath === undefined) return;
    await service.save({ storeName: store.storeName, id }, filePath);
    success(`Saved as "${filePath}"`);
}

/** A picture as a picture, and a text as text. */
export async function copyFile(item: FileHistoryItem): Promise<void> {
    const data = await item.loadData();
    if (!data) throw new Error('The file can\'t be read');
    if (item.isImage) {
        // Not awaited: ClipboardItem accepts a promise, and the write fails if the conversion
        // does.
        const picture = toPng(new Blob([data as Uint8Array<ArrayBuffer>], { type: item.mime }));
        await navigator.clipboard.write([new ClipboardItem({ 'image/png': picture })]);
        success('Image copied to the clipboard');
    } else {
        // Decoded as UTF-8; malformed bytes become replacement characters instead of raising an
        // error.
        await navigator.clipboard.writeText(new TextDecoder().decode(data));
        success('Text copied to the clipboard');
    }
}

/** The clipboard takes no other pictures. */
async function toPng(picture: Blob): Promise<Blob> {
    if (picture.type === 'image/png') return picture;
    const bitmap = await createImageBitmap(picture);
    const canvas = new OffscreenCanvas(bitmap.width, bitmap.height);
    canvas.getContext('2d')!.drawImage(bitmap, 0, 0);
    return canvas.convertToBlob({ type: 'image/png' });
}
