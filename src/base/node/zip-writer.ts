import { readdir, readFile, stat } from 'node:fs/promises';
import { join, relative, sep } from 'node:path';
import { promisify } from 'node:util';
import { crc32, deflateRaw } from 'node:zlib';
import { Zip } from 'fflate';
import type { ZipInputFile } from 'fflate';
import { writeFileSafely } from './safe-write.ts';

const deflate = promisify(deflateRaw);

const DEFLATED = 8;
const MADE_BY_UNIX = 3;
const PLAIN_FILE = 0o100000;

export interface ZipInput {
    /** Path inside the archive, its parts joined by "/". */
    name: string;
    data: Uint8Array | string;
    /** Permissions; 0644 when left out. */
    mode?: number;
}

/** Packs files as tightly as possible into an archive. A failure leaves an existing archive as it was. */
export async function writeZip(zipPath: string, inputs: Iterable<ZipInput> | AsyncIterable<ZipInput>): Promise<void> {
    const chunks: Uint8Array[] = [];
    const zip = new Zip((error, chunk) => {
        if (error) throw error;
        chunks.push(chunk);
    });
    for await (const { name, data, mode = 0o644 } of inputs) {
        const content = typeof data === 'string' ? Buffer.from(data) : data;
        const packed = await deflate(content, { level: 9 });
        const file: ZipInputFile = {
            filename: name,
            size: content.length,
            crc: crc32(content),
            compression: DEFLATED,
            os: MADE_BY_UNIX,
            attrs: (PLAIN_FILE | mode) << 16
        };
        zip.add(file);
        file.ondata!(null, packed, true);
    }
    zip.end();
    await writeFileSafely(zipPath, Buffer.concat(chunks));
}

/** Every accepted file below a folder, for `writeZip`, named by its path relative to that folder. */
export async function* filesOfFolder(folder: string, accept: (name: string) => boolean = () => true): AsyncGenerator<ZipInput> {
    const entries = await readdir(folder, { recursive: true, withFileTypes: true });
    const paths = entries.filter(entry => entry.isFile()).map(entry => join(entry.parentPath, entry.name));
    for (const path of paths.sort()) {
        const name = relative(folder, path).replaceAll(sep, '/');
        if (accept(name)) yield { name, data: await readFile(path), mode: (await stat(path)).mode & 0o777 };
    }
}
