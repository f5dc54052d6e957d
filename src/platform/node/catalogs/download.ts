/*
 * Streams the body of an answer into a temporary file and takes digest and byte count from the
 * same chunks on their way, so the file needn't be read again. On success the caller owns the
 * file; on failure it is removed here.
 */
import { createHash } from 'node:crypto';
import { createWriteStream } from 'node:fs';
import { Readable, Transform } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { getTempFilePath, removeFile } from '../../../base/node/files.ts';

export interface Download {
    /** A temporary file; whoever asked for it removes it. */
    path: string;
    /** The SHA-256 digest in lower-case hexadecimal digits. */
    sha256: string;
}

export type OnProgress = (received: number, total: number | undefined) => void;

/** Views need no more than this. */
const PROGRESS_INTERVAL = 100;

/** Fetches an address into a file. */
export async function download(url: string, onProgress: OnProgress): Promise<Download> {
    const response = await fetch(url, { headers: { 'cache-control': 'no-cache' } });
    if (!response.ok) {
        // An unread body would hold on to its connection.
        await response.body?.cancel();
        throw new Error(`${url} can't be had: the server answered ${response.status} ${response.statusText}`);
    }
    // `fetch` decodes the body, so an encoded length wouldn't match the bytes counted below. 0,
    // also the result for a missing header, is told as undefined.
    const total = response.headers.has('content-encoding') ? 0 : Number(response.headers.get('content-length'));
    const hash = createHash('sha256');
    let received = 0;
    let told = -Infinity;
    const measure = new Transform({
        transform(chunk: Buffer, _, done) {
            hash.update(chunk);
            received += chunk.length;
            if (performance.now() - told > PROGRESS_INTERVAL) {
                told = performance.now();
                onProgress(received, total || undefined);
            }
            done(null, chunk);
        }
    });
    const path = await getTempFilePath();
    try {
        await pipeline(Readable.fromWeb(response.body as never), measure, createWriteStream(path, { flags: 'wx', mode: 0o600 }));
    } catch (error) {
        // A failing removal must not hide the error that stopped the download.
        await removeFile(path).catch(() => {});
        throw error;
    }
    return { path, sha256: hash.digest('hex') };
}
