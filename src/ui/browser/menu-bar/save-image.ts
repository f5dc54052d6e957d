/*
 * Fetches the picture an image element shows, proposes a file name from its alternative text and
 * writes it to the path chosen in the dialog.
 */
import { saveFile } from '../../../platform/browser/files/file-path.ts';
import { showSaveDialog } from '../file-dialog/show-file-dialog.tsx';
import { tellFailure } from '../toast/tell-failure.ts';

/**
 * Types whose ending isn't simply the part after "image/"; "image/png" needs no entry and gives
 * "png".
 */
const ENDINGS: Record<string, string> = { 'image/jpeg': 'jpg', 'image/svg+xml': 'svg' };

/** Saves a picture as it came, where the user wants it. */
export async function saveImage({ alt, currentSrc }: HTMLImageElement): Promise<void> {
    await tellFailure(async () => {
        const picture = await (await fetch(currentSrc)).blob();
        const extension = ENDINGS[picture.type] ?? picture.type.replace('image/', '');
        // Each run of forbidden characters and spaces becomes one space: "a/b: c" gives "a b c".
        const name = alt.replace(/[\\/:*?"<>|\s]+/g, ' ').trim() || 'image';
        const filters = [{ name: 'Images', extensions: [extension] }];
        const { filePath } = await showSaveDialog({ title: 'Save Image', defaultPath: `${name}.${extension}`, extension, filters });
        if (filePath !== undefined) await saveFile(picture, filePath);
    });
}
