/*
 * Runs the installed git on throwaway repositories whose settings, links or commits would make it
 * start programs, wait for ever or fill the memory. Plain `execFileSync` calls set up each
 * repository, then `runGit` has to cope with it. The expected errors come from `runGit` itself or
 * from what git wrote to its error output.
 */
import { execFileSync } from 'node:child_process';
import { existsSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { makeProgramFolder } from '../../base/node/testing/program-folder.ts';
import { runGit } from './git.ts';

let folder: string;
beforeEach(() => (folder = makeProgramFolder('git')));
afterEach(() => rmSync(folder, { recursive: true }));

test('programs that a repository names do not run', async () => {
    const git = (...args: string[]) => execFileSync('git', args, { cwd: folder, stdio: 'pipe' });
    const mark = join(folder, 'has-run');
    const program = join(folder, 'program');
    writeFileSync(program, `#!/bin/sh\ntouch '${mark}'\n`, { mode: 0o755 });
    git('init', '-q');
    git('config', 'core.fsmonitor', `'${program}'`);
    writeFileSync(join(folder, '.git/hooks/pre-commit'), `#!/bin/sh\ntouch '${mark}'\n`, { mode: 0o755 });
    // Git without the settings of `runGit` has to fall for it first. Otherwise a program that
    // can't run at all would let the last expectation pass, too.
    git('status');
    expect(existsSync(mark)).toBe(true);
    rmSync(mark);
    await runGit(['status'], { folder });
    // A commit is what would start the `pre-commit` hook. Nothing is staged, hence
    // `--allow-empty`.
    await runGit(['-c', 'user.name=A', '-c', 'user.email=a@a', 'commit', '--allow-empty', '-m', 'A'], { folder });
    expect(existsSync(mark)).toBe(false);
});

test.runIf(process.platform !== 'win32')('files that a repository names elsewhere are not read', async () => {
    const git = (...args: string[]) => execFileSync('git', args, { cwd: folder, stdio: 'pipe' });
    git('init', '-q');
    git('-c', 'user.name=A', '-c', 'user.email=a@a', 'commit', '--allow-empty', '-m', 'A');
    // Whoever opens it waits for ever; a device such as /dev/zero would fill the memory meanwhile.
    const endless = join(folder, 'endless');
    execFileSync('mkfifo', [endless]);
    // `runGit` names the null device for these four with `-c`, which outranks the repository's own
    // settings, so the pipe is never opened.
    for (const name of ['core.attributesFile', 'core.excludesFile', 'diff.orderFile', 'mailmap.file']) git('config', name, endless);
    expect(await runGit(['log', '--name-status', '--format=%s'], { folder })).toBe('A\n');
    expect(await runGit(['diff-index', '--cached', 'HEAD'], { folder })).toBe('');
    // No `-c` helps here, since git follows the include while it reads its settings. Only
    // `patience` ends it, after 100 ms.
    git('config', 'include.path', endless);
    await expect(runGit(['rev-parse', '--show-toplevel'], { folder, patience: 100 })).rejects.toThrow('gives no answer');
});

test.runIf(process.platform === 'linux')('a repository that never ends does not fill the memory', async () => {
    execFileSync('git', ['init', '-q'], { cwd: folder });
    // Git reads `commondir` to learn where the shared part of a repository lies. Without
    // `protocols`, `runGit` starts it through a shell that limits its memory, and there the
    // reading ends.
    symlinkSync('/dev/zero', join(folder, '.git/commondir'));
    await expect(runGit(['rev-parse', '--show-toplevel'], { folder })).rejects.toThrow(/memory/i);
});

test('a failure says what git says', async () => {
    // Outside the project, which is a repository itself.
    const outside = mkdtempSync(join(tmpdir(), 'git-'));
    try {
        await expect(runGit(['log'], { folder: outside })).rejects.toThrow('not a git repository');
        // `protocols` is left out, so git refuses before it connects, and nothing has to listen at
        // that port.
        await expect(runGit(['clone', '--', 'http://127.0.0.1:1/a'], { folder: outside })).rejects.toThrow("transport 'http' not allowed");
    } finally {
        rmSync(outside, { recursive: true });
    }
});

test('an answer without end is not kept', async () => {
    const git = (args: string[], input = '') => execFileSync('git', ['-c', 'user.name=A', '-c', 'user.email=a@a', ...args], { cwd: folder, input, encoding: 'utf8' }).trim();
    git(['init', '-q']);
    // 8 characters times 9 << 20 are 75,497,472, more than the 64 << 20, or 67,108,864, that
    // `runGit` keeps. Without a line break all of it is the subject that `%s` prints.
    const message = 'endless '.repeat(9 << 20);
    // The message goes in as input, being too long for an argument. No branch points to this
    // commit, so `log` gets its hash.
    const commit = git(['commit-tree', git(['write-tree'])], message);
    await expect(runGit(['log', '--format=%s', commit], { folder })).rejects.toThrow('more than can be shown');
});
