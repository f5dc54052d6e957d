/*
 * Runs the real git in a fresh temporary repository for each test and compares what
 * `readProjectHistory` and `openRevision` tell with what was done there. The helpers write files
 * below `root` and commit them, and the tests then read through the absolute path, as a caller
 * would.
 */
import { execFileSync } from 'node:child_process';
import { appendFileSync, copyFileSync, existsSync, mkdirSync, mkdtempSync, renameSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { once } from 'node:events';
import { type AddressInfo, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { text } from 'node:stream/consumers';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { openRevision, readProjectHistory } from './project-history.ts';

let root: string;
/**
 * Counts on through all tests. Each call of git comes a minute after the one before, so no two
 * commits share a time and their order in the log is certain.
 */
let clock = 0;

beforeEach(() => {
    root = mkdtempSync(join(tmpdir(), 'history-'));
    git('init', '-q', '-b', 'main');
});
afterEach(() => rmSync(root, { recursive: true }));

/**
 * Throws where git ends with an error. The first call is dated 1,700,000,060, which is 22:14:20 on
 * 2023-11-14 in UTC; the date expected below relies on this start.
 */
function git(...args: string[]): string {
    const date = `${1_700_000_000 + 60 * ++clock} +0000`;
    const user = ['-c', 'user.name=Jörg', '-c', 'user.email=j@example.org'];
    const env = { ...process.env, GIT_AUTHOR_DATE: date, GIT_COMMITTER_DATE: date };
    return execFileSync('git', [...user, ...args], { cwd: root, env, stdio: 'pipe', encoding: 'utf8' });
}

const at = (path: string) => join(root, path);
const put = (path: string, content: string) => {
    mkdirSync(dirname(at(path)), { recursive: true });
    writeFileSync(at(path), content);
};
const commit = (message: string) => {
    git('add', '-A');
    git('commit', '-q', '-m', message);
};
const edit = (path: string, message: string) => {
    appendFileSync(at(path), `${message}\n`);
    commit(message);
};
const messagesOf = async (path: string) => (await readProjectHistory(at(path))).commits.map(({ message }) => message);

/**
 * Long enough that a line added to it leaves files alike, which git needs to recognise a rename or
 * a copy.
 */
const LONG = 'The same line\n'.repeat(50);

test('a project is followed through its names, on all branches, and by a link', async () => {
    // The umlauts, brackets and the star would go wrong if git quoted names in its answers or took
    // them for patterns.
    const [first, second, third] = ['Käfer/[1] *.qel-project', 'Grün/a.qel-project', 'Grün/b.qel-project'];
    put(first, LONG);
    commit('First');
    // The branch starts before the rename, so what is done there later still goes by the old name.
    git('checkout', '-q', '-b', 'branch');
    git('checkout', '-q', 'main');
    mkdirSync(at('Grün'));
    renameSync(at(first), at(second));
    commit('Rename');
    // This file has the old name but is another one. Its two commits come after the rename on the
    // same line of history, and must be missing from the lists below.
    put(first, LONG);
    commit('Another file of the old name');
    rmSync(at(first));
    commit('Which has gone');
    git('checkout', '-q', 'branch');
    edit(first, 'On a branch');
    git('checkout', '-q', 'main');
    git('merge', '-q', '-m', 'Merge', 'branch');
    copyFileSync(at(second), at(third));
    commit('Copy');
    edit(second, 'Only here');
    edit(third, 'Only in the copy');

    // "On a branch" was done under the old name but doesn't descend from the rename, so it belongs
    // to the project.
    expect(await messagesOf(second)).toEqual(['Only here', 'Merge', 'On a branch', 'Rename', 'First']);
    // The copy shares all that came before it, but not "Only here", which changed the other file
    // later.
    expect(await messagesOf(third)).toEqual(['Only in the copy', 'Copy', 'Merge', 'On a branch', 'Rename', 'First']);

    symlinkSync(at('Grün'), at('link'));
    const { commits } = await readProjectHistory(at('link/a.qel-project'));
    expect(commits.at(-1)).toEqual({ hash: expect.stringMatching(/^[0-9a-f]{40}$/), message: 'First', author_name: 'Jörg', date: expect.stringMatching(/^2023-11-14T/), path: first });
    // Each commit brings the path of its own time, so today's path opens the older names too.
    // Cutting off the common text leaves just the added lines.
    const texts = commits.map(async commit => (await text(await openRevision(at('link/a.qel-project'), commit))).slice(LONG.length));
    expect(await Promise.all(texts)).toEqual(['On a branch\nOnly here\n', 'On a branch\n', 'On a branch\n', '', '']);
});

test('tells whether the file holds something else than the index, and this than the last commit', async () => {
    const state = async () => {
        const { isModified, isStaged } = await readProjectHistory(at('a'));
        return [isModified, isStaged];
    };
    // The index is compared with HEAD, which needs a commit to exist.
    put('b', '');
    commit('Another file');
    put('a', 'one\ntwo\n');
    // Git doesn't track the file yet: without an entry in the index it counts as modified, while
    // nothing is staged.
    expect(await state()).toEqual([true, false]);
    git('add', 'a');
    expect(await state()).toEqual([false, true]);
    git('commit', '-q', '-m', 'First');
    expect(await state()).toEqual([false, false]);
    // As git writes it for programs of Windows.
    put('a', 'one\r\ntwo\r\n');
    // The bytes differ from the index, but their hash agrees once each "\r\n" is read as "\n".
    expect(await state()).toEqual([false, false]);
    put('a', 'one\n');
    git('add', 'a');
    put('a', 'two\n');
    // Three states at once: "one, two" in the commit, "one" in the index and "two" on the disk.
    expect(await state()).toEqual([true, true]);
    expect(await text(await openRevision(at('a')))).toBe('one\n');
});

test('nothing is staged while a merge waits to be settled', async () => {
    edit('a.qel-project', 'First');
    git('checkout', '-q', '-b', 'branch');
    edit('a.qel-project', 'Theirs');
    git('checkout', '-q', 'main');
    edit('a.qel-project', 'Mine');
    // Both branches add a line at the same place, so git stops with an error and the index keeps
    // several entries for the file. These are filtered out of what counts as staged.
    expect(() => git('merge', 'branch')).toThrow('merge');
    expect(await readProjectHistory(at('a.qel-project'))).toMatchObject({ isModified: true, isStaged: false });
});

test('nothing runs that the repository names', async () => {
    const mark = at('has-run');
    // Leaves a mark when it runs, and hands its input on so that it can serve as a filter.
    put('program', `#!/bin/sh\ntouch '${mark}'\ncat\n`);
    execFileSync('chmod', ['+x', at('program')]);
    put('a', LONG);
    commit('First');
    // The first empty line ends the header of a commit, so the signature is put in just before it.
    // Only a signed commit makes the log call `gpg.program`.
    const signed = git('cat-file', 'commit', 'HEAD').replace('\n\n', '\ngpgsig -----BEGIN PGP SIGNATURE-----\n \n -----END PGP SIGNATURE-----\n\n');
    put('signed', signed);
    // Puts the signed commit in place of the first one, without touching index or files.
    git('reset', '-q', '--soft', git('hash-object', '-t', 'commit', '-w', 'signed').trim());
    put('.gitattributes', '* filter=evil diff=evil');
    for (const key of ['filter.evil.clean', 'filter.evil.smudge', 'diff.evil.textconv', 'diff.external', 'core.fsmonitor', 'gpg.program', 'core.pager'])
        git('config', key, at('program'));
    git('config', 'log.showSignature', 'true');
    // Git now has to look into the file to know whether it was changed.
    put('a', LONG);
    // First the counterproof: plain git does run the program, for each of the two commands.
    // Without this the last expectation could hold merely because the setup had no effect.
    for (const command of [['status'], ['log']]) {
        git(...command);
        expect(existsSync(mark)).toBe(true);
        rmSync(mark);
    }
    const { commits, isModified } = await readProjectHistory(at('a'));
    expect([commits.length, isModified, await text(await openRevision(at('a'), commits[0]))]).toEqual([1, false, LONG]);
    expect(existsSync(mark)).toBe(false);
});

test('what the repository lacks is not fetched from where it says', async () => {
    put('a.qel-project', LONG);
    commit('First');
    edit('a.qel-project', 'Second');
    // The content of the older version. Its file is named by the hash, with the first two digits
    // as the folder.
    const missing = git('rev-parse', 'HEAD~:a.qel-project').trim();
    rmSync(at(`.git/objects/${missing.slice(0, 2)}/${missing.slice(2)}`));
    let calls = 0;
    const server = createServer(socket => (calls++, socket.destroy())).listen(0, '127.0.0.1');
    await once(server, 'listening');
    const address = `https://127.0.0.1:${(server.address() as AddressInfo).port}/a`;
    // With these settings git takes the repository for a partial clone and would fetch missing
    // objects from the server, which counts each connection.
    for (const [name, value] of Object.entries({ 'remote.origin.url': address, 'remote.origin.promisor': 'true', 'extensions.partialClone': 'origin', 'core.repositoryFormatVersion': '1' })) git('config', name, value);
    const { commits } = await readProjectHistory(at('a.qel-project'));
    await expect(openRevision(at('a.qel-project'), commits[1])).rejects.toThrow();
    server.close();
    expect(calls).toBe(0);
});

test('what git can not tell is an error', async () => {
    put('a', 'one\n');
    commit('First');
    const [first] = (await readProjectHistory(at('a'))).commits;
    // Refused by the form of the hash, before git is asked.
    await expect(openRevision(at('a'), { hash: '--help', path: 'a' })).rejects.toThrow('"--help" is no commit');
    await expect(openRevision(at('a'), { ...first!, path: 'b' })).rejects.toThrow("path 'b' does not exist");
    // There is no such file on the disk, so finding its real path already fails.
    await expect(readProjectHistory(at('b'))).rejects.toThrow();
});
