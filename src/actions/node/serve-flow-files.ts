import { appendFile, readFile, stat, writeFile } from 'node:fs/promises';
import { buffer } from 'node:stream/consumers';
import { writeFileSafely } from '../../base/node/safe-write.ts';
import type { ByteStream } from '../../platform/common/messages/stream.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { type Encoding, flowFilesService } from '../common/files/flow-files-service.ts';

/** Lets flows read and write the files of the user. */
export function serveFlowFiles(pages: Pages): void {
    pages.serve(flowFilesService, {
        read: (page, path, encoding, streamId) => sendContent(path, encoding, page.stream(streamId)),
        write: async (page, path, encoding, streamId) => {
            const content = await receiveContent(page.stream(streamId), encoding);
            const isSpecial = await stat(path).then(
                info => !info.isFile(),
                () => false
            );
            // A device or a pipe can't be replaced.
            await (isSpecial ? writeFile(path, content) : writeFileSafely(path, content));
        },
        append: async (page, path, encoding, streamId) => appendFile(path, await receiveContent(page.stream(streamId), encoding))
    });
}

async function sendContent(path: string, encoding: Encoding, stream: ByteStream): Promise<void> {
    try {
        const bytes = await readFile(path);
        await stream.write(encoding === 'binary' ? bytes : Buffer.from(bytes.toString(encoding)));
    } finally {
        stream.end();
    }
}

async function receiveContent(stream: ByteStream, encoding: Encoding): Promise<Buffer> {
    const content = await buffer(stream);
    return encoding === 'binary' ? content : Buffer.from(content.toString(), encoding);
}
