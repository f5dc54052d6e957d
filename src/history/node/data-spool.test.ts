import { existsSync, mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import * as os from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { readBootId } from '../../base/node/boot-id.ts';
import { DataSpool, type SpooledData } from './data-spool.ts';

let folder: string;
let path: string;
let spool: DataSpool;

vi.mock('node:os', async importOriginal => {
    const os = await importOriginal<typeof import('node:os')>();
    return { ...os, uptime: vi.fn(os.uptime) };
});
vi.mock('../../base/node/boot-id.ts', { spy: true });

beforeEach(() => {
    folder = mkdtempSync(join(os.tmpdir(), 'spool-'));
    path = join(folder, 'storage.db');
    spool = new DataSpool(path);
});

afterEach(() => {
    vi.resetAllMocks();
    rmSync(folder, { recursive: true });
});

const content = (id: string, length = 10_000): SpooledData => ({ id, date: 5, message: `{"note":"µ${id}"}`, data: Buffer.alloc(length, id) });

/** What the next start finds. */
function findLeft(): SpooledData[] {
    const left: SpooledData[] = [];
    new DataSpool(path).recover(found => {
        left.push(found);
        throw new Error('Not yet');
    });
    return left;
}

test('keeps several blocks until each is released, and says when it has no room', async () => {
    expect(spool.open(999_999_999)).toBeUndefined();
    const blocks = ['1', '2', '3', '4'].map(() => spool.open(10_000)!);
    expect(spool.open(10_000)).toBeUndefined();
    await Promise.all(blocks.map((block, index) => block.keep(content(`${index + 1}`))));
    expect(statSync(`${path}-incoming`).mode & 0o777).toBe(process.platform === 'win32' ? 0o666 : 0o600);
    await blocks[1]!.release();
    vi.spyOn(console, 'error').mockImplementation(() => {});
    expect(findLeft()).toEqual([content('1'), content('3'), content('4')]);
    await spool.open(7)!.keep(content('6', 7));
    expect(findLeft()).toEqual([content('1'), content('6', 7), content('3'), content('4')]);

    const stored: string[] = [];
    new DataSpool(path).recover(({ id }) => stored.push(id));
    expect(stored).toEqual(['1', '6', '3', '4']);
    expect(findLeft()).toEqual([]);
});

test('a block that comes in pieces counts once it is complete', async () => {
    const data = Buffer.from(Array.from({ length: 5_000_000 }, (_, index) => index % 251));
    const block = spool.open(data.length)!;
    for (let length = 0; length < data.length; length += 123_456) block.advance(data.subarray(0, length));
    expect(findLeft()).toEqual([]);
    const { filePath, position, length } = (await block.keep({ ...content('1'), data }))!;
    expect(readFileSync(filePath).subarray(position, position + length).equals(data)).toBe(true);
});

test('keeps a very large block in a file of its own', async () => {
    const data = Buffer.alloc(17 << 20, 'large');
    const block = spool.open(data.length)!;
    const { filePath } = (await block.keep({ ...content('1'), data }))!;
    vi.spyOn(console, 'error').mockImplementation(() => {});
    expect(findLeft().map(left => data.equals(left.data))).toEqual([true]);
    await block.release();
    expect(existsSync(filePath)).toBe(false);
    await spool.open(data.length)!.keep({ ...content('2'), data });
    const stored: string[] = [];
    new DataSpool(path).recover(({ id }) => stored.push(id));
    expect([stored, existsSync(filePath)]).toEqual([['2'], false]);
});

test('belongs to one process at a time', async () => {
    const other = new Database(`${path}-incoming-lock`);
    other.exec('BEGIN EXCLUSIVE');
    expect(spool.open(10_000)).toBeUndefined();
    other.close();
    expect(spool.open(10_000)).toBeDefined();
    expect(() => new Database(`${path}-incoming-lock`, { timeout: 0 }).exec('BEGIN EXCLUSIVE')).toThrow('locked');
});

test.each([
    ['a description that is not whole', () => writeFileSync(`${path}-incoming`, readFileSync(`${path}-incoming`).fill(0, 20, 100))],
    ['a new start of the computer', () => vi.mocked(readBootId).mockReturnValue('another')],
    [
        'a new start of a computer that has no name for it',
        () => {
            vi.mocked(readBootId).mockReturnValue(undefined);
            vi.mocked(os.uptime).mockReturnValue(5);
        }
    ]
])('reads no block after %s', async (_, change) => {
    await spool.open(10_000)!.keep(content('1'));
    change();
    expect(findLeft()).toEqual([]);
    expect(new DataSpool(path).open(10_000)).toBeDefined();
});

test.runIf(process.platform === 'linux')('reads a block after the clock was set', async () => {
    await spool.open(10_000)!.keep(content('1'));
    vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 3_600_000);
    expect(findLeft()).toEqual([content('1')]);
});
