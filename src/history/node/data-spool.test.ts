import { mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DataSpool, type SpooledData } from './data-spool.ts';

let folder: string;
let path: string;

beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'spool-'));
    path = join(folder, 'storage.db');
});

afterEach(() => rmSync(folder, { recursive: true }));

const content = (id: string, length = 10_000): SpooledData => ({ id, date: 5, message: `{"note":"µ${id}"}`, data: Buffer.alloc(length, id) });

/** What the next start finds. */
function findLeft(): SpooledData[] {
    const left: SpooledData[] = [];
    const spool = new DataSpool(path);
    spool.recover(found => {
        left.push(found);
        throw new Error('Not yet');
    });
    spool.close();
    return left;
}

test('keeps several blocks until each is released, and says when it has no room', async () => {
    const spool = new DataSpool(path);
    expect(await spool.keep(content('0', 17 << 20))).toBeUndefined();
    const kept = await Promise.all(['1', '2', '3', '4', '5'].map(id => spool.keep(content(id))));
    expect(kept.map(spooled => spooled !== undefined)).toEqual([true, true, true, true, false]);
    expect(statSync(`${path}-incoming`).mode & 0o777).toBe(process.platform === 'win32' ? 0o666 : 0o600);
    kept[1]!.release();
    vi.spyOn(console, 'error').mockImplementation(() => {});
    expect(findLeft()).toEqual([content('1'), content('3'), content('4')]);
    await spool.keep(content('6', 7));
    expect(findLeft()).toEqual([content('1'), content('6', 7), content('3'), content('4')]);
    spool.close();

    const next = new DataSpool(path);
    const stored: string[] = [];
    next.recover(({ id }) => stored.push(id));
    next.close();
    expect(stored).toEqual(['1', '6', '3', '4']);
    expect(findLeft()).toEqual([]);
});

test.each([
    ['a byte', 4096 + 9_999],
    ['the description', 25],
    ['the length of the description', 17]
])('takes no block for whole in which %s is wrong', async (_, position) => {
    const spool = new DataSpool(path);
    await spool.keep(content('1'));
    spool.close();
    const bytes = readFileSync(`${path}-incoming`);
    bytes[position]! ^= 1;
    writeFileSync(`${path}-incoming`, bytes);
    expect(findLeft()).toEqual([]);
});
