/*
 * Runs writeFileSafely on real files and judges it by what the disk holds afterwards. Every test
 * gets a new folder, kept in the shared variable, and removes it at the end. That matters beyond
 * tidiness: leftovers are looked for only once per folder, so a reused one would hide that step.
 * Listing the folder after a write shows whether a temporary file stayed behind.
 */
import { chmodSync, chownSync, lstatSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, symlinkSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { writeFileSafely } from './safe-write.ts';

let folder: string;
beforeEach(() => void (folder = mkdtempSync(join(tmpdir(), 'safe-write-'))));
afterEach(() => rmSync(folder, { recursive: true }));

test('creates a file with the given permissions and replaces its content later', async () => {
    const path = join(folder, 'settings.json');
    await writeFileSafely(path, 'a long first content', { mode: 0o600 });
    expect(statSync(path).mode & 0o777).toBe(0o600);
    // Differs from the mode passed below, so the last check shows that an existing file keeps its
    // own.
    chmodSync(path, 0o640);
    // Two bytes over a longer text: a rest of the old content would show.
    await writeFileSafely(path, new Uint8Array([0x68, 0x69]), { mode: 0o600 });
    expect(readFileSync(path, 'utf8')).toBe('hi');
    expect(statSync(path).mode & 0o777).toBe(0o640);
    expect(readdirSync(folder)).toEqual(['settings.json']);
});

// Only root can give files away and take on other users; where getuid doesn't exist, the test is
// skipped.
test.runIf(process.getuid?.() === 0)('a file that others share stays theirs', async () => {
    const [owner, group, member] = [1234, 4321, 1235];
    const path = join(folder, 'shared');
    writeFileSync(path, 'the content of the owner');
    chownSync(path, owner, group);
    chmodSync(path, 0o664);
    chmodSync(folder, 0o777);
    const groups = process.getgroups!();
    // The user comes last, because without root's rights the groups could no longer be changed.
    process.setgroups!([group]);
    process.setegid!(member);
    process.seteuid!(member);
    try {
        await writeFileSafely(path, 'of a member');
        // The folder is open to all, so a new file took the place of the old one. It belongs to
        // the member but keeps the group and 0664; 0o100000 marks a regular file.
        expect(statSync(path)).toMatchObject({ gid: group, mode: 0o100664 });
        // Nothing can be added to the folder, and so nothing be put in place of the file.
        process.seteuid!(0);
        chmodSync(folder, 0o755);
        chownSync(path, owner, group);
        process.seteuid!(member);
        await writeFileSafely(path, 'in place');
        expect(readFileSync(path, 'utf8')).toBe('in place');
        // A replacement would belong to 1235, so the owner shows that the file itself was
        // rewritten.
        expect(statSync(path).uid).toBe(owner);
        await expect(writeFileSafely(join(folder, 'new'), 'text')).rejects.toThrow('permission denied');
        // Files can be added here, but only their owners may put others in their place.
        process.seteuid!(0);
        // With the sticky bit the temporary file can be made, but renaming it over another's file
        // is refused. The generator is used up by then, so the content has to come from the
        // temporary file.
        chmodSync(folder, 0o1777);
        process.seteuid!(member);
        const parts = async function* () {
            for (const part of ['that comes ', 'in parts']) yield Buffer.from(part);
        };
        await writeFileSafely(path, parts());
        expect(readFileSync(path, 'utf8')).toBe('that comes in parts');
        expect(readdirSync(folder)).toEqual(['shared']);
        // One of them puts a link there meanwhile, to something that the member may write.
        const other = join(folder, 'other');
        // The link appears after the path was resolved and before the renaming is refused, so only
        // opening without following links can notice it.
        const partsAndLink = async function* () {
            yield* parts();
            writeFileSync(other, 'other');
            process.seteuid!(0);
            rmSync(path);
            symlinkSync(other, path);
            process.seteuid!(member);
        };
        await expect(writeFileSafely(path, partsAndLink())).rejects.toThrow('ELOOP');
        expect(readFileSync(other, 'utf8')).toBe('other');
    } finally {
        // Root must be back first, since the member may not restore the groups.
        process.seteuid!(0);
        process.setegid!(0);
        process.setgroups!(groups);
    }
});

test('writes through links, also to a file that is not there yet', async () => {
    mkdirSync(join(folder, 'real'));
    // The link is relative and leads nowhere yet: the first write has to resolve it from the
    // link's own folder.
    symlinkSync('real/project', join(folder, 'link'));
    await writeFileSafely(join(folder, 'link'), 'one');
    await writeFileSafely(join(folder, 'link'), 'two');
    expect(lstatSync(join(folder, 'link')).isSymbolicLink()).toBe(true);
    expect(readFileSync(join(folder, 'real/project'), 'utf8')).toBe('two');
    expect(readdirSync(join(folder, 'real'))).toEqual(['project']);
});

test('a failure keeps the old content and leaves nothing behind', async () => {
    writeFileSync(join(folder, 'kept'), 'old');
    // A number fails only once the temporary file is open, so this also covers its removal.
    await expect(writeFileSafely(join(folder, 'kept'), 42 as never)).rejects.toThrow();
    await expect(writeFileSafely(folder, 'text')).rejects.toThrow('not a file');
    await expect(writeFileSafely(join(folder, 'missing/file'), 'text')).rejects.toThrow(`ENOENT: no such file or directory, open '${join(folder, 'missing/file')}'`);
    expect(readFileSync(join(folder, 'kept'), 'utf8')).toBe('old');
    expect(readdirSync(folder)).toEqual(['kept']);
});

test('a long text arrives whole, whatever character falls on a chunk border', async () => {
    // The x's end one short of 1 << 20, so the two halves of the first emoji lie on both sides of
    // that border.
    const text = 'x'.repeat((1 << 20) - 1) + '😀ž'.repeat(700_000);
    await writeFileSafely(join(folder, 'long'), text);
    expect(readFileSync(join(folder, 'long'), 'utf8') === text).toBe(true);
});

test('of writes that overlap, the last one asked for wins, and a failed one holds up nobody', async () => {
    const path = join(folder, 'file');
    // None is awaited before the next starts. Without turns, the short last one could finish
    // before the five million characters and be overwritten.
    const writes = [writeFileSafely(path, 'a'.repeat(5_000_000)), writeFileSafely(path, 42 as never), writeFileSafely(path, 'last')];
    const results = await Promise.allSettled(writes);
    expect(results.map(result => result.status)).toEqual(['fulfilled', 'rejected', 'fulfilled']);
    expect(readFileSync(path, 'utf8')).toBe('last');
});

test('what a killed process left behind is removed, but not the file of one that is still writing', async () => {
    const [old, young] = ['.brivon-0123456789abcdef.tmp', '.brivon-fedcba9876543210.tmp'];
    const journal = `${old}-journal`;
    for (const name of [old, journal, young, '.other.tmp']) writeFileSync(join(folder, name), 'half');
    // Dated 1970, these are far older than an hour. The young one keeps the present time, and
    // ".other.tmp" is spared by its name alone.
    for (const name of [old, journal, '.other.tmp']) utimesSync(join(folder, name), 0, 0);
    await writeFileSafely(join(folder, 'file'), 'text');
    expect(readdirSync(folder).sort()).toEqual([young, '.other.tmp', 'file']);
});
