import { filesService, SAVE_FILE } from '../../common/files/files-service.ts';
import { mainProcess } from '../messages/main-process.ts';
import { windows } from '../windows/current-window.ts';
import { isApplicationWindow } from '../messages/window-address.ts';

declare global {
    /** Files whose place the main process looks up through the window. */
    var brivonFiles: Map<string, File> | undefined;
}

/**
 * The path of a file that was dropped or chosen. A tab of the user's own browser doesn't learn it: there it leads to a
 * copy, which lasts as long as the page.
 */
export async function getFilePath(file: File): Promise<string> {
    if (!isApplicationWindow) return copyFile(file);
    const files = (globalThis.brivonFiles ??= new Map());
    const key = crypto.randomUUID();
    files.set(key, file);
    try {
        return await windows.getFilePath(key);
    } finally {
        files.delete(key);
    }
}

async function copyFile(file: File): Promise<string> {
    await file.slice(0, 1).arrayBuffer().catch(() => Promise.reject(new Error(`"${file.name}" is a folder, or can't be read.`)));
    const path = await mainProcess.client(filesService).placeForCopy(file.name);
    await saveFile(file, path);
    return path;
}

/** Writes a file on the computer that the application runs on. A link is mostly followed. */
export async function saveFile(content: Blob, path: string, { replacesLink = false } = {}): Promise<void> {
    const request = { method: 'POST', headers: { 'content-type': 'application/octet-stream' }, body: content } as const;
    const response = await mainProcess.fetch(`${SAVE_FILE}?${new URLSearchParams({ path, ...(replacesLink && { replacesLink: 'true' }) })}`, request);
    if (!response.ok) throw new Error(await response.text());
}
