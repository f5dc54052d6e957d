/*
 * Checks the writing and reading of zip archives on real files, in a temporary folder that is made
 * before each test and removed after it. Archives come from writeZip where the round trip matters,
 * and from zipSync where they must hold something odd: names that lead outside, repeated names,
 * links, changed bytes. Where an archive is refused whole, both the message and the absence of the
 * target folder are checked.
 */
import { execFileSync } from 'node:child_process';
import { chmodSync, existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { strToU8, zipSync } from 'fflate';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { readZipNames } from './testing/zip-names.ts';
import { readZipEntry, zipExtract } from './zip-reader.ts';
import { filesOfFolder, writeZip } from './zip-writer.ts';

let folder: string;
let archive: string;
beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'zip-'));
    archive = join(folder, 'package.zip');
});
afterEach(() => rmSync(folder, { recursive: true }));

test('a folder packed and unpacked again is the same, with its permissions and without what was left out', async () => {
    const source = join(folder, 'source');
    mkdirSync(join(source, 'docs/häder'), { recursive: true });
    writeFileSync(join(source, 'package.json'), '{}');
    writeFileSync(join(source, 'docs/häder/ž.bin'), new Uint8Array(300_000).map((_, index) => index * index));
    writeFileSync(join(source, 'run.sh'), '');
    chmodSync(join(source, 'run.sh'), 0o755);
    writeFileSync(join(source, '.editable'), '');
    await writeZip(archive, filesOfFolder(source, name => name !== '.editable'));

    const target = join(folder, 'new/target');
    mkdirSync(target, { recursive: true });
    // These are 24 characters against the 2 of the new text: written over without being cut first,
    // the old file would keep its rest after "{}".
    writeFileSync(join(target, 'package.json'), 'an older and longer text');
    await zipExtract(archive, target);
    expect(readdirSync(target).sort()).toEqual(['docs', 'package.json', 'run.sh']);
    expect(readFileSync(join(target, 'package.json'), 'utf8')).toBe('{}');
    expect(readFileSync(join(target, 'docs/häder/ž.bin')).equals(readFileSync(join(source, 'docs/häder/ž.bin')))).toBe(true);
    expect(statSync(join(target, 'run.sh')).mode & 0o777).toBe(0o755);
});

test('one entry is read without unpacking', async () => {
    await writeZip(archive, [
        { name: 'My.qel-project', data: '{"settings": 1}' },
        { name: 'docs/help.html', data: '<p>' }
    ]);
    expect(await readZipNames(archive)).toEqual(['My.qel-project', 'docs/help.html']);
    expect(Buffer.from((await readZipEntry(archive))!).toString()).toBe('{"settings": 1}');
    expect(Buffer.from((await readZipEntry(archive, 'docs/help.html'))!).toString()).toBe('<p>');
    expect(await readZipEntry(archive, 'missing')).toBeUndefined();
});

test.each(['../outside', 'docs/../../outside', '/tmp/outside', 'C:\\outside', 'docs\\..\\..\\outside'])(
    'an archive with the entry %s is refused whole',
    async name => {
        // The harmless entry stands first, so an extraction that checked names only while writing
        // would have left it behind before it met the second.
        writeFileSync(archive, zipSync({ 'harmless.txt': strToU8('x'), [name]: strToU8('evil') }));
        await expect(zipExtract(archive, join(folder, 'target'))).rejects.toThrow('outside the chosen folder');
        expect(existsSync(join(folder, 'target'))).toBe(false);
    }
);

// A row holds the title, the files by name and a part of the message. The file of 2000 bytes
// breaks only the limit of 1536 for one file; the three of 1000 each keep that one, and only their
// sum of 3000 goes over 2048.
test.each<[string, Record<string, string>, string]>([
    ['names with a part "."', { 'docs/a.txt': '1', './docs/a.txt': '2' }, 'no plain name'],
    ['a name for the content of another', { 'package.json': '1', 'package.json.::$DATA': '2' }, '"package.json.::$DATA" twice'],
    ['two names that are one on most computers', { 'package.json': '1', 'Package.json': '2' }, '"Package.json" twice'],
    ['two names for one file', { 'docs/a.txt': '1', 'docs//a.txt': '2' }, '"docs//a.txt" twice'],
    ['a file that is too long', { 'a.txt': 'x'.repeat(2000) }, '"a.txt" would unpack to 2 KB, and 1.5 KB are allowed'],
    ['too much in all', { a: 'x'.repeat(1000), b: 'x'.repeat(1000), c: 'x'.repeat(1000) }, 'it would unpack to 2.9 KB, and 2 KB are allowed']
])('an archive with %s is refused whole', async (_, files, error) => {
    writeFileSync(archive, zipSync(Object.fromEntries(Object.entries(files).map(([name, text]) => [name, strToU8(text)]))));
    await expect(zipExtract(archive, join(folder, 'target'), { limits: { file: 1536, total: 2048 } })).rejects.toThrow(error);
    expect(existsSync(join(folder, 'target'))).toBe(false);
});

test('a file that holds more than the archive says is not written to its end', async () => {
    const bytes = Buffer.from(zipSync({ 'a.txt': new Uint8Array(1 << 20) }));
    // Offset 24 of a central directory record is the unpacked size, lowered here from 1048576 to
    // 100. The last match of the signature is taken, as the directory follows the packed data.
    bytes.writeUInt32LE(100, bytes.lastIndexOf(Buffer.from('PK\x01\x02')) + 24);
    writeFileSync(archive, bytes);
    await expect(zipExtract(archive, folder)).rejects.toThrow('"a.txt" of the archive is damaged');
    // This damage shows only while unpacking, so unlike after a refusal the file exists, with no
    // more than the announced 100 bytes.
    expect(statSync(join(folder, 'a.txt')).size).toBeLessThanOrEqual(100);
});

test('links in an archive are refused', async () => {
    // The upper 16 bits of the attributes are the Unix mode, which "os: 3" announces; 0o120000 in
    // it marks a symbolic link, whose content is the path that it points to.
    writeFileSync(archive, zipSync({ 'docs/link': [strToU8('/etc'), { os: 3, attrs: 0o120777 << 16 }] }));
    await expect(zipExtract(archive, folder)).rejects.toThrow('"docs/link" is a link');
});

test('damaged archives are reported, not unpacked into wrong files', async () => {
    const bytes = zipSync({ 'a.txt': [strToU8('some stored text'), { level: 0 }], 'b.txt': strToU8('text '.repeat(100)) });
    const text = Buffer.from(bytes).indexOf('stored');
    // Level 0 leaves the text readable in the archive, so one byte of it can be replaced. All
    // lengths stay right, and only the checksum gives the change away.
    writeFileSync(archive, bytes.with(text, 0));
    await expect(readZipEntry(archive, 'a.txt')).rejects.toThrow('"a.txt" of the archive is damaged');
    expect(await readZipEntry(archive, 'b.txt')).toHaveLength(500);
    // The end record takes 22 bytes when it has no comment, so cutting off 30 removes it entirely,
    // and with it the way to the directory.
    writeFileSync(archive, bytes.subarray(0, -30));
    await expect(readZipNames(archive)).rejects.toThrow('no zip archive');
    writeFileSync(archive, '');
    await expect(readZipNames(archive)).rejects.toThrow('no zip archive');
});

test.skipIf(!existsSync('/usr/bin/unzip'))('other programs read the archives', async () => {
    await writeZip(archive, [{ name: 'docs/a.txt', data: 'some text' }]);
    execFileSync('/usr/bin/unzip', ['-q', archive, '-d', join(folder, 'target')]);
    expect(readFileSync(join(folder, 'target/docs/a.txt'), 'utf8')).toBe('some text');
});
