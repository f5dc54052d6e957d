/*
 * Moves file content between disk and page streams, and converts text on the way: the page's side
 * is UTF-8, the file's side has the chosen encoding, and "binary" passes bytes untouched. Reading
 * goes out chunk by chunk, while writing and appending first gather the whole content and then
 * hand it to their own way of storing. Where the tools exist, pipes and devices go through
 * useDevice instead, which gives up when a stream of the page closes.
 */
import { createReadStream } from 'node:fs';
import { appendFile, writeFile } from 'node:fs/promises';
import { buffer } from 'node:stream/consumers';
import { StringDecoder } from 'node:string_decoder';
import { whenFree } from '../../base/node/held-files.ts';
import { writeFileSafely } from '../../base/node/safe-write.ts';
import type { ByteStream } from '../../platform/common/messages/stream.ts';
import type { PageConnection, Pages } from '../../platform/node/messages/pages.ts';
import { type Encoding, flowFilesService } from '../common/files/flow-files-service.ts';
import { isDevice, useDevice } from './device-files.ts';

/** Programs that read and write devices are there. */
const HAS_TOOLS = process.platform !== 'win32';

/** Lets flows read and write the files of the user. */
export function serveFlowFiles(pages: Pages): void {
    pages.serve(flowFilesService, {
        read: async (page, path, encoding, streamId) => {
            const stream = page.stream(streamId);
            try {
                if (HAS_TOOLS && (await isDevice(path))) await useDevice('cat', path, stream.closed, ({ stdout }) => send(stdout!, encoding, stream));
                else await send(createReadStream(path), encoding, stream);
            } finally {
                stream.end();
            }
        },
        write: save(writeFileSafely),
        append: save((path, content) => whenFree(() => appendFile(path, content)))
    });
}

const save =
    (store: (path: string, content: Buffer) => Promise<void>) =>
    async (page: PageConnection, path: string, encoding: Encoding, streamId: number, lifeId: number): Promise<void> => {
        // Content arrives on the other stream; the closing of this one gives up a device that
        // takes nothing.
        const life = page.stream(lifeId);
        const content = await receive(page.stream(streamId), encoding);
        // A path that doesn't exist yet counts as no device, so new files are stored too.
        if (!(await isDevice(path))) await store(path, content);
        else if (HAS_TOOLS) await useDevice('tee', path, life.closed, async ({ stdin }) => void stdin!.on('error', () => {}).end(content));
        else await writeFile(path, content);
    };

async function send(source: AsyncIterable<Buffer>, encoding: Encoding, stream: ByteStream): Promise<void> {
    // Chunks can cut a character in two: of "é" in UTF-8 (C3 A9), a C3 at the end of one chunk is
    // held back until A9 comes with the next.
    const decoder = encoding === 'binary' ? undefined : new StringDecoder(encoding);
    for await (const chunk of source) await stream.write(decoder ? Buffer.from(decoder.write(chunk)) : chunk);
    if (decoder) await stream.write(Buffer.from(decoder.end()));
}

async function receive(stream: ByteStream, encoding: Encoding): Promise<Buffer> {
    const content = await buffer(stream);
    return encoding === 'binary' ? content : Buffer.from(content.toString(), encoding);
}
