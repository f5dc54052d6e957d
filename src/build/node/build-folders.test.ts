/*
 * Runs real builds in a temporary folder and checks what they write, replace, delete and leave
 * alone. Most tests go through build, which takes the steps of a BuildFolder in the order they
 * need: open, findOthersFiles, write, finish, release. Others open the folder themselves to stop
 * halfway, to let two builds meet or to see what findOthersFiles reports. The state between builds
 * lies on disk in .qel-project-build, so tests prepare a situation by writing that list or by
 * building several times in a row. The folders a user must be asked about, and the command line's
 * use of git, are covered too.
 */
import { spawn } from 'node:child_process';
import { link, mkdir, mkdtemp, readdir, readFile, realpath, rename, rm, stat, symlink, utimes, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getDigest } from '../../base/common/digest.ts';
import { findSocketPath } from '../../base/node/local-socket.ts';
import { followAgreements } from '../../platform/node/agreements.ts';
import { runGit } from '../../platform/node/git.ts';
import { openBuildFolder } from './build-folders.ts';
import { keepFormerProjects } from '../../project/node/project-agreements.ts';
import { buildFolders, commandLineFolders } from './expected-folders.ts';

let root: string;
let folder: string;
beforeEach(async () => {
    // The temporary folder can itself be reached through a link. Builds work with real paths, so
    // expected paths have to start from the real one as well.
    root = await realpath(await mkdtemp(join(tmpdir(), 'build-')));
    // Not created here: openBuildFolder makes it, and tests that put something into it first do so
    // themselves.
    folder = join(root, 'out');
});
afterEach(() => rm(root, { recursive: true }));

/**
 * The digests must be those of the content written later, because finish records the planned
 * digest for a written file and the next build recognizes the file by it.
 */
const plan = (files: Record<string, string>) => Promise.all(Object.entries(files).map(async ([path, content]) => ({ path, digest: await getDigest(content) })));

/** Answers what was deleted. */
async function build(files: Record<string, string>, project = 'a'): Promise<string[]> {
    const open = await openBuildFolder(folder, join(root, `${project}.qel-project`));
    try {
        // Has to come before the first write: it sets the planned files that go into the list
        // then. Its answer is ignored here, so build also replaces files that a user would be
        // asked about.
        await open.findOthersFiles(await plan(files));
        for (const [path, content] of Object.entries(files)) await open.write(path, content);
        return (await open.finish()).deleted;
    } finally {
        // Without this, a build that throws would keep the folder taken, and the next one for it
        // would wait.
        await open.release();
    }
}

test('a build deletes only what an earlier one has written, and it no longer does', async () => {
    await build({ 'a.c': 'a', 'src/b.c': 'b' });
    await writeFile(join(folder, 'own.c'), 'of the user');
    expect(await build({ 'a.c': 'a' })).toEqual(['src/b.c']);
    // The file src/b.c has gone, but its empty folder stays. The file own.c was in no list, so
    // finish didn't consider it.
    expect((await readdir(folder)).sort()).toEqual(['.qel-project-build', 'a.c', 'own.c', 'src']);
    // The deleted file has lost its digest as well, and the project is named by its path from the
    // build folder.
    expect(JSON.parse(await readFile(join(folder, '.qel-project-build'), 'utf8'))).toEqual({
        files: ['a.c'],
        project: '../a.qel-project',
        digests: { 'a.c': [await getDigest('a')] }
    });
});

test('a file may be called as something that every object has', async () => {
    // In a plain object, looking up "toString" would find the inherited function even if nothing
    // was stored under that name.
    await build({ toString: 'a' });
    expect(await build({})).toEqual(['toString']);
});

test('projects that are built into one folder leave each other their files', async () => {
    await mkdir(folder);
    // The project files must exist, because a listed project whose file is gone counts as lost,
    // and another one may take over its files.
    for (const name of ['clock', 'timer']) await writeFile(join(root, `${name}.qel-project`), '');
    for (const name of ['clock.app', 'clock.map']) await writeFile(join(folder, name), '');
    // A list that doesn't say whose files these are.
    const names = ['clock.app', 'clock.map'];
    await writeFile(join(folder, '.qel-project-build'), JSON.stringify({ files: names, digests: Object.fromEntries(await Promise.all(names.map(async name => [name, [await getDigest('')]]))) }));
    // None of the listed names is written by timer, so the unnamed list isn't taken for its own
    // and is kept among those of others.
    expect(await build({ 'timer.app': '', 'timer.map': '', 'shared.h': '' }, 'timer')).toEqual([]);
    // Now clock.app matches, so clock adopts the unnamed list and deletes clock.map, which it no
    // longer writes.
    expect(await build({ 'clock.app': '', 'shared.h': '' }, 'clock')).toEqual(['clock.map']);
    // The file shared.h is dropped by timer too, but clock still lists it, so it is reported as
    // shared and not as deleted.
    expect(await build({ 'timer.app': '' }, 'timer')).toEqual(['timer.map']);
    // With timer down to timer.app, nobody else lists shared.h any more, and clock deletes it
    // along with clock.app.
    expect(await build({}, 'clock')).toEqual(['clock.app', 'shared.h']);
    expect((await readdir(folder)).sort()).toEqual(['.qel-project-build', 'timer.app']);
    await build({ 'timer.app': '', 'timer.map': '' }, 'timer');
    // Writing a file of timer's isn't enough to inherit its list while timer.qel-project still
    // exists.
    expect(await build({ 'timer.app': '' }, 'clock')).toEqual([]);
    await build({ 'timer.app': '', 'timer.map': '' }, 'timer');
    await rename(join(root, 'timer.qel-project'), join(root, 'watch.qel-project'));
    // After the renaming the old project path leads nowhere, and watch writes timer.app from its
    // list: that makes watch the successor, which may delete timer.map.
    expect(await build({ 'timer.app': '' }, 'watch')).toEqual(['timer.map']);
});

test('a file that two projects build stays while one of them still does', async () => {
    for (const name of ['clock', 'timer']) await writeFile(join(root, `${name}.qel-project`), '');
    await build({ 'clock.c': '', 'shared.h': '' }, 'clock');
    await build({ 'shared.h': '' }, 'timer');
    expect(await build({ 'timer.c': '' }, 'timer')).toEqual([]);
    expect(await build({ 'clock.c': '' }, 'clock')).toEqual(['shared.h']);
});

test('a build tells which files of other projects it has replaced', async () => {
    for (const name of ['clock', 'timer']) await writeFile(join(root, `${name}.qel-project`), '');
    const replacedBy = async (project: string, content: string) => {
        const open = await openBuildFolder(folder, join(root, `${project}.qel-project`));
        const files = { 'screens.c': content, 'engine.c': 'the same', [`${project}.c`]: content };
        await open.findOthersFiles(await plan(files));
        // Filled by the answers of write: the path of the project that last built the file, or
        // undefined when that was this project, nobody, or the content is the same.
        const replaced = [];
        for (const [path, text] of Object.entries(files)) replaced.push(await open.write(path, text));
        await open.finish();
        await open.release();
        return replaced;
    };
    expect(await replacedBy('clock', 'a')).toEqual([undefined, undefined, undefined]);
    // Only screens.c counts: engine.c has the same content in both projects, and timer.c belongs
    // to no other one.
    expect(await replacedBy('timer', 'b')).toEqual([join(root, 'clock.qel-project'), undefined, undefined]);
    // The content changes again, but timer itself was the last to build screens.c.
    expect(await replacedBy('timer', 'c')).toEqual([undefined, undefined, undefined]);
    expect(await replacedBy('clock', 'a')).toEqual([join(root, 'timer.qel-project'), undefined, undefined]);
});

test('what a build leaves that came to no end is the work of builds, and cleared away by the next', async () => {
    const breakOff = async (files: string[]) => {
        const open = await openBuildFolder(folder, join(root, 'a.qel-project'));
        await open.findOthersFiles(await plan(Object.fromEntries(files.map(path => [path, '']))));
        // The first write lists all planned files before it touches the disk, so b.c is listed
        // although it is never written. Leaving out finish keeps that list.
        await open.write(files[0]!, '');
        await open.release();
    };
    await breakOff(['a.c', 'b.c']);
    const open = await openBuildFolder(folder, root);
    // The content of a.c matches the digest that the broken build had planned, so replacing it
    // needs no question.
    expect(await open.findOthersFiles(await plan({ 'a.c': 'new' }))).toEqual([]);
    await open.release();
    expect(await build({ 'b.c': '' })).toEqual(['a.c']);
    await writeFile(join(folder, 'b.c'), 'by hand');
    const past = Date.now() / 1000 - 60;
    await utimes(join(folder, '.qel-project-build'), past, past);
    await breakOff(['c.c']);
    // The file b.c is still listed after the second broken build, but its content matches no
    // recorded digest. It counts as changed and is left in place.
    expect(await build({ 'c.c': '' })).toEqual([]);
    expect(await readFile(join(folder, 'b.c'), 'utf8')).toBe('by hand');
});

test('what the user has changed after it was built is his', async () => {
    await build({ 'a.c': 'a', 'b.c': 'b' });
    const now = Date.now() / 1000;
    // The last build that wrote anything counts, also when it wrote the same files.
    await utimes(join(folder, '.qel-project-build'), now - 60, now - 60);
    await build({ 'a.c': 'a', 'b.c': 'c' });
    await writeFile(join(folder, 'a.c'), 'own work');
    await utimes(join(folder, 'a.c'), now + 60, now + 60);
    expect(await build({})).toEqual(['b.c']);
    // The build before has written a list without a.c, so builds have forgotten it from then on.
    expect(await build({})).toEqual([]);
    expect(await readFile(join(folder, 'a.c'), 'utf8')).toBe('own work');
});

test('a list of files that somebody has changed leads nowhere else', async () => {
    await mkdir(join(root, 'other'));
    for (const path of ['x.c', 'other/y.c']) await writeFile(join(root, path), '');
    await build({ 'a.c': 'a' });
    await symlink(join(root, 'other'), join(folder, 'link'));
    // Where letter case doesn't count, both names lead to one file.
    await link(join(folder, 'a.c'), join(folder, 'A.C'));
    // The number isn't a string and is dropped from the list, without making the rest of it
    // unreadable.
    const files = ['../x.c', join(root, 'x.c'), 'link/y.c', 'A.C', 'gone.c', '', 7];
    // Without a project the list is unnamed, and since none of its names is exactly a.c, the next
    // build doesn't take it for its own.
    await writeFile(join(folder, '.qel-project-build'), JSON.stringify({ files }));
    expect(await build({ 'a.c': 'a' })).toEqual([]);
    expect([await readdir(join(root, 'other')), (await readdir(root)).includes('x.c'), (await readdir(folder)).includes('A.C')]).toEqual([['y.c'], true, true]);
});

// Some of these are other spellings of a forbidden place: git~1 can be the short name of .git on
// Windows, the one with a stream name means the same folder on NTFS, and src/.. leads back to the
// list of builds.
test.each(['../x.c', '/x.c', 'link/x.c', 'dangling', 'history/commondir', '.git/hooks/post-commit', 'git~1/config', '.git::$INDEX_ALLOCATION/config', '.qel-project-build', '.QEL-Project-Build', 'src/../.qel-project-build', ''])('no file of a project is called "%s"', async name => {
    await mkdir(folder);
    await symlink(root, join(folder, 'link'));
    await symlink(join(root, 'not there yet'), join(folder, 'dangling'));
    await mkdir(join(folder, '.git'));
    // Through this link, history/commondir would be a file in .git although its path doesn't say
    // so.
    await symlink('.git', join(folder, 'history'));
    const before = await readdir(root, { recursive: true });
    await expect(build({ 'a.c': 'a', [name]: 'b' })).rejects.toThrow(`"${name}"`);
    // Not even a.c has been written, since findOthersFiles checks every path before the first
    // write.
    expect(await readdir(root, { recursive: true })).toEqual(before);
});

test('a build knows which files are none of builds', async () => {
    await build({ 'a.c': 'a' });
    await writeFile(join(folder, 'thesis.txt'), 'years of work');
    const open = await openBuildFolder(folder, root);
    // Replacing a.c is fine as its content is the recorded one, and new.c doesn't exist yet. The
    // path comes back as it was passed in, with its "./".
    expect(await open.findOthersFiles(await plan({ 'a.c': 'new', 'new.c': 'new', './thesis.txt': 'new' }))).toEqual(['./thesis.txt']);
    await open.release();
});

test('what a list names without knowing its content is neither deleted nor replaced unasked, and nothing of git is', async () => {
    const branch = '.git/refs/heads/master';
    await mkdir(join(folder, dirname(branch)), { recursive: true });
    for (const name of ['thesis.txt', 'notes.h', 'same.h', branch]) await writeFile(join(folder, name), 'own work');
    // The digest of the branch is right, so the content alone would allow its deletion. It stays
    // because it lies in .git.
    const digests = { 'thesis.txt': [await getDigest('a guess')], [branch]: [await getDigest('own work')] };
    await writeFile(join(folder, '.qel-project-build'), JSON.stringify({ files: ['thesis.txt', 'notes.h', 'same.h', branch], digests }));
    const files = { 'notes.h': 'built', 'same.h': 'own work' };
    const open = await openBuildFolder(folder, join(root, 'a.qel-project'));
    // The list names notes.h without a digest, so nothing shows that its content came from a
    // build. The file same.h already holds what is planned.
    expect(await open.findOthersFiles(await plan(files))).toEqual(['notes.h']);
    await open.release();
    expect(await build(files)).toEqual([]);
    expect(await readFile(join(folder, 'thesis.txt'), 'utf8')).toBe('own work');
    expect(await readFile(join(folder, branch), 'utf8')).toBe('own work');
});

test('on the command line, where nobody can be asked, a build goes on when git has what it replaces', async () => {
    await mkdir(folder);
    for (const name of ['formatted.h', 'edited.h', 'own.h']) await writeFile(join(folder, name), 'committed');
    await writeFile(join(folder, '.qel-project-build'), JSON.stringify({ files: ['formatted.h', 'edited.h'] }));
    // The name and address are given with the command, so that the commit doesn't depend on the
    // settings of the machine.
    for (const command of [['init'], ['add', '.'], ['-c', 'user.name=A', '-c', 'user.email=a@a', 'commit', '-m', 'A']]) await runGit(command, { folder });
    await writeFile(join(folder, 'edited.h'), 'own work');
    const open = await commandLineFolders.open(folder, join(folder, 'a.qel-project'));
    // It takes both to be replaced unasked: formatted.h is listed and committed as it is, edited.h
    // has changed since the commit, and own.h is committed but not listed.
    expect(await open.findOthersFiles(await plan({ 'formatted.h': '', 'edited.h': '', 'own.h': '' }))).toEqual(['edited.h', 'own.h']);
    await open.release();
});

test('the list of built files is never written through a link', async () => {
    await mkdir(folder);
    await writeFile(join(root, 'thesis.txt'), 'years of work');
    await symlink(join(root, 'thesis.txt'), join(folder, '.qel-project-build'));
    // Reading treats the link as an empty list, so findOthersFiles still passes. The error comes
    // with the first write, before a.c is touched.
    await expect(build({ 'a.c': 'a' })).rejects.toThrow('leads out');
    expect(await readFile(join(root, 'thesis.txt'), 'utf8')).toBe('years of work');
});

test('a project writes into its own folder; elsewhere the user is asked, once for each project', async () => {
    vi.stubEnv('HOME', join(root, 'home'));
    vi.stubEnv('BRIVON_USER_DATA', join(root, 'home/data'));
    for (const place of ['home/work/device/ui', 'home/work/device/.git', 'home/work/gui']) await mkdir(join(root, place), { recursive: true });
    await symlink(join(root, 'home'), join(root, 'home/work/device/ui/link'));
    const project = join(root, 'home/work/device/ui/a.qel-project');
    const find = (place: string, folders = buildFolders) => folders.findUnexpected(join(dirname(project), place), project, 'build folder');
    const findAll = async (folders = buildFolders) => {
        const places = ['.', 'src/new', '../gui', '../../gui', '../../..', 'link/.config'];
        const unexpected = await Promise.all(places.map(place => find(place, folders)));
        return places.filter((_, index) => unexpected[index] !== undefined);
    };
    // A folder that doesn't exist yet is fine inside the project's own, but link/.config only
    // looks as if it were there: the link leads to the home folder.
    expect(await findAll()).toEqual(['../gui', '../../gui', '../../..', 'link/.config']);
    // The repository holds the project and the firmware around it.
    expect(await findAll(commandLineFolders)).toEqual(['../../gui', '../../..', 'link/.config']);
    await expect(find('../.git/hooks')).rejects.toThrow("git's own folder");
    await writeFile(join(root, 'home/work/device/ui/file'), '');
    await expect(find('file')).rejects.toThrow('that is a file');
    await expect(find('file/new')).rejects.toThrow('file" is a file');
    const place = (await find('../../gui'))!;
    expect(place).toBe(join(root, 'home/work/gui'));
    await buildFolders.expect(place, project, 'build folder');
    // The consent holds for one place, one project and one purpose: another purpose, or below
    // another project, is asked about again.
    expect(await buildFolders.findUnexpected(place, project, 'package content')).toBe(place);
    expect(await find('../../gui')).toBeUndefined();
    expect(await buildFolders.findUnexpected(place, join(root, 'home/work/device/other.qel-project'), 'build folder')).toBe(place);
    // Another project takes its place, then the user changes the first one himself; what comes into his clone of a repository is his as well.
    const [first, other] = ['{"own":1}', '{"foreign":1}'];
    // Replaces the whole device folder, so the project has the same path each time but lies in a
    // new folder. With ".git" as the clone, that folder counts as a repository.
    const put = async (text: string, clone: string) => {
        await rm(join(root, 'home/work/device'), { recursive: true });
        for (const folder of ['ui', clone]) await mkdir(join(root, 'home/work/device', folder), { recursive: true });
        await writeFile(project, text);
        return (await find('../../gui')) === undefined;
    };
    expect([await put(first, 'x'), await put(other, 'x'), await put(first, 'x'), await put(other, 'x')]).toEqual([true, false, true, false]);
    // Carries the consent from the old content to the new one, as when the user edits his project.
    await followAgreements(await getDigest(first), await getDigest('{"own":2}'));
    expect(await put('{"own":2}', '.git')).toBe(true);
    await writeFile(project, '{"pulled":1}');
    // The content is unknown, but it has arrived in the same clone. In the next step the clone is
    // a new one, and the question returns.
    expect(await find('../../gui')).toBeUndefined();
    expect(await put(other, '.git')).toBe(false);
    // Help may stand beside the user's own project, but not beside one that lies among his downloads.
    const findHelp = () => buildFolders.findUnexpected(dirname(project), project, 'help folder');
    expect(await findHelp()).toBe(dirname(project));
    await keepFormerProjects([project, join(root, 'gone')]);
    expect(await findHelp()).toBeUndefined();
    await put('{"downloaded":1}', '.git');
    await keepFormerProjects([project]);
    expect(await findHelp()).toBe(dirname(project));
    // A file that was saved among everything else of the user.
    expect(await buildFolders.findUnexpected(join(root, 'home/bin'), join(root, 'home/a.qel-project'), 'build folder')).toBe(join(root, 'home/bin'));
    vi.unstubAllEnvs();
});

test('a build that writes the same again touches no file', async () => {
    const files = { 'a.c': 'a', 'b.c': 'b' };
    // The change time also moves when a file is replaced or its times are set, so it reveals more
    // than the modification time. The list of builds is included: it must come out byte for byte
    // the same.
    const identify = () => Promise.all(['a.c', 'b.c', '.qel-project-build'].map(async name => (await stat(join(folder, name), { bigint: true })).ctimeNs));
    await build(files);
    const first = await identify();
    await build(files);
    expect(await identify()).toEqual(first);
    await build({ ...files, 'b.c': 'c' });
    expect([(await identify())[0], await readFile(join(folder, 'b.c'), 'utf8')]).toEqual([first[0], 'c']);
});

test('a build waits until another one has ended', async () => {
    const first = await openBuildFolder(folder, root);
    const order: string[] = [];
    // Not awaited here, as it can't open before first is released below.
    const second = openBuildFolder(join(root, 'x/../out'), root).then(async open => {
        order.push('second');
        await open.release();
    });
    // Builds exclude each other by folder, so this one opens while the other folder is still
    // taken.
    const elsewhere = await openBuildFolder(join(root, 'elsewhere'), root);
    order.push('elsewhere');
    await elsewhere.release();
    order.push('first');
    await first.release();
    await second;
    expect(order).toEqual(['elsewhere', 'first', 'second']);
});

test('what a build had begun when it was given up ends before the next one', async () => {
    await build({ 'a.c': 'new' });
    const first = await openBuildFolder(folder, root);
    const writing = first.write('a.c', 'old');
    // Neither the writing nor the release is awaited. The release itself waits for the writing, so
    // the next build gets the folder after "old" is on disk and has the last word.
    void first.release();
    await build({ 'a.c': 'new' });
    await writing;
    expect(await readFile(join(folder, 'a.c'), 'utf8')).toBe('new');
});

test.skipIf(process.platform === 'win32')('a build that was killed keeps nobody waiting', async () => {
    await mkdir(folder);
    // Must be the name that openBuildFolder takes for this folder, or the test would pass without
    // meeting the socket.
    const path = await findSocketPath(`build ${folder}`);
    // With -e, the first argument after the script is process.argv[1]. The output tells that the
    // socket is open, so the process isn't killed too early.
    const other = spawn(process.execPath, ['-e', 'require("node:net").createServer().listen(process.argv[1], () => console.log("open"))', path]);
    await new Promise(resolve => other.stdout.once('data', resolve));
    other.kill('SIGKILL');
    await new Promise(resolve => other.once('exit', resolve));
    // A killed process can't remove its socket file, so the path is still there with nobody
    // listening. Opening has to succeed all the same.
    await (await openBuildFolder(folder, root)).release();
});
