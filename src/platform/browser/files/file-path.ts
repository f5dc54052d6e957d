import { filesService } from '../../common/files/files-service.ts';
import type { ByteStream } from '../../common/messages/stream.ts';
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
    const stream = mainProcess.openStream();
    const [path] = await Promise.all([mainProcess.client(filesService).keepCopy(file.name, stream.id), send(file, stream)]);
    return path;
}

/** Writes a file on the computer that the application runs on. */
export async function saveFile(content: Blob, path: string): Promise<void> {
    const stream = mainProcess.openStream();
    await Promise.all([mainProcess.client(filesService).save(path, stream.id), send(content, stream)]);
}

async function send(file: Blob, stream: ByteStream): Promise<void> {
    try {
        const reader = file.stream().getReader();
        for (let chunk = await reader.read(); !chunk.done; chunk = await reader.read()) await stream.write(chunk.value);
        stream.end();
    } catch (error) {
        // The other side would wait for the rest.
        stream.end((error as Error).message);
        throw error;
    }
}
