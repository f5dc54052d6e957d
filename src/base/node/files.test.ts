/*
 * Exercises the file, CSV and fetch helpers against a real temporary folder and a local HTTP
 * server, then checks what the application knows of its own place and version. The folder is made
 * anew before each test and removed after it, so the tests share no files.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { brivonVersion } from '../common/brivon-version.ts';
import { isDev, sourceRootDir } from './application-folder.ts';
import { readCsvFile, writeCsvFile } from './csv-file.ts';
import { fetchUrlOrReadFromCache } from './fetch-url.ts';
import { closeFile, copyDir, fileExists, getTempDirPath, makeFolder, openFile, readFile, readFolder, readJsObjectFromFile, readTextFile, writeBinaryData, writeJsObjectToFile, writeTextFile } from './files.ts';

let folder: string;
let remove: () => Promise<void>;
beforeEach(async () => void ({ path: folder, remove } = await getTempDirPath()));
afterEach(async () => {
    await remove();
    expect(await fileExists(folder)).toBe(false);
});

test('files are written with the folders that they need, and read whole or in part', async () => {
    await writeJsObjectToFile(join(folder, 'a/b/object.json'), { name: 'ž' });
    expect(await readTextFile(join(folder, 'a/b/object.json'))).toBe('{\n    "name": "ž"\n}');
    await copyDir(join(folder, 'a'), join(folder, 'copy'));
    expect(await readJsObjectFromFile(join(folder, 'copy/b/object.json'))).toEqual({ name: 'ž' });
    // Sorted because `readdir` promises no order.
    expect((await readFolder(folder)).sort()).toEqual([`${folder}/a`, `${folder}/copy`]);

    await writeBinaryData(join(folder, 'bytes'), '\x01\x02\xff');
    const file = await openFile(join(folder, 'bytes'));
    // Asks for 3 bytes from position 1 of the file, to be put at offset 1. Only 2 are left there,
    // so `bytesRead` is 2 and the first and last bytes of the buffer stay 0.
    const { bytesRead, buffer } = await readFile(file, new Uint8Array(4), 1, 3, 1);
    await closeFile(file);
    expect([bytesRead, ...buffer]).toEqual([2, 0, 2, 255, 0]);
});

test.skipIf(process.platform !== 'linux')('where no folder can be made, that fails', async () => {
    // `makeFolder` tries the missing parent `/proc/brivon` first; `mkdir` fails there, no folder
    // is found in its place, and the error is passed up.
    await expect(makeFolder('/proc/brivon/project')).rejects.toThrow('ENOENT');
});

test('text that is not JSON is reported with its file', async () => {
    await writeTextFile(join(folder, 'broken.json'), '{');
    await expect(readJsObjectFromFile(join(folder, 'broken.json'))).rejects.toThrow(/broken\.json" can't be read/);
});

test('numbers are kept in CSV files', async () => {
    const columns = [{ id: 'dwell', digits: 4 }];
    await writeCsvFile(join(folder, 'list'), { dwell: [0.01, 2] }, columns);
    expect(await readCsvFile(join(folder, 'list'), columns)).toEqual({ dwell: [0.01, 2] });
    // A missing file rejects; undefined is kept for content that does not fit the columns.
    await expect(readCsvFile(join(folder, 'missing'), columns)).rejects.toThrow('ENOENT');
});

test('what the network answers is passed on, an error is not taken for content', async () => {
    let tellClosed = () => {};
    const closed = new Promise<void>(resolve => (tellClosed = resolve));
    const server = createServer((request, response) => {
        // Even the 404 carries `[1]`, so a fetch that ignored the status would return it as
        // content.
        if (request.url !== '/endless') return response.writeHead(request.url === '/list' ? 200 : 404).end('[1]');
        Readable.from((function* () {
            for (;;) yield Buffer.alloc(1 << 20);
        })()).on('error', () => {}).pipe(response.on('close', tellClosed));
    });
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
    try {
        expect(await fetchUrlOrReadFromCache(`${address}/list`, 'json')).toEqual([1]);
        expect(await fetchUrlOrReadFromCache(`${address}/list`, 'bytes')).toEqual(new Uint8Array([91, 49, 93]));
        await expect(fetchUrlOrReadFromCache(`${address}/missing`, 'bytes')).rejects.toThrow('answered 404');
        await expect(fetchUrlOrReadFromCache(`${address}/endless`, 'bytes')).rejects.toThrow('/endless gives more than 256 MB');
        // Settles once the endless response closes, which shows that the refused download was
        // abandoned; if it went on, the test would wait here until its timeout.
        await closed;
    } finally {
        server.close();
    }
});

test('the application knows itself', async () => {
    expect(isDev).toBe(true);
    // `join` resolves `..` in the text alone, so the `out` folder need not exist.
    expect(await readJsObjectFromFile(join(sourceRootDir(), '../package.json'))).toMatchObject({ name: 'brivon', version: brivonVersion });
});
