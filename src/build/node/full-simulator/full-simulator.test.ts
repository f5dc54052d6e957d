/*
 * Drives the simulator's service from end to end against real folders and git repositories in a
 * temporary folder, with tests/programs first on PATH and a small shell script in the place of the
 * simulator's build script. A build goes through begin, checkDocker, build and end; the tests then
 * read what the script has left in the volume and in the output folder next to the project. The
 * tests share the project's folder, the volume, the service and the current repository, so they
 * depend on their order: each finds what those before it have built.
 */
import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, readFileSync, realpathSync, renameSync, rmSync, symlinkSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, dirname, join, resolve } from 'node:path';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { ServiceImplementation } from '../../../platform/common/messages/contract.ts';
import { ContentHost } from '../../../platform/node/server/content-host.ts';
import type { HttpAnswer } from '../../../platform/node/server/routes.ts';
import type { fullSimulatorService, SimulatorNews, SimulatorProject } from '../../common/full-simulator/full-simulator-service.ts';
import { serveFullSimulator } from './serve-full-simulator.ts';

/**
 * The path is resolved because the system's temporary folder can itself be a link, and a path
 * through a link would not equal a resolved one.
 */
const root = realpathSync(mkdtempSync(join(tmpdir(), 'simulator-')));
/**
 * The folder's name has both kinds of quotes and a command substitution in it, so that a shell
 * command which does not quote it correctly breaks or creates a file called "stolen".
 */
const projectPath = join(root, 'it\'s "one" $(touch stolen)', 'thermostat.qel-project');
const uiDir = join(dirname(projectPath), 'ui');
const output = join(dirname(projectPath), '.docker-build-output');
const volume = join(root, 'docker/volume');

/** Writes what it was told and what it found into its page. It waits, or fails, if the sources say so. */
const BUILD = `#!/bin/sh
echo "$@" > options
if [ -e src/wait ]; then touch waiting; while [ -e src/wait ]; do sleep 0.01; done; fi
if [ -e src/broken.c ]; then echo "emcc: error: 'clang -c broken.c' failed (returned 1)
/project/src/broken.c:1:2: error: what is this?" >&2; exit 1; fi
if grep -q crash src/ui.c; then : > "$DOCKER_FOLDER/containers"; exit 1; fi
if grep -q unset src/ui.c; then printf 'CMake Error at CMakeLists.txt:5 (message):\n\n  LVGL is missing.\n  Add it.\n\nCall Stack (most recent call first):\n  CMakeLists.txt:9\n' >&2; exit 1; fi
if grep -q mistake src/ui.c; then echo '/project/src/ui.c:1:1: error: mistake' >&2; exit 1; fi
mkdir -p build
(cd src && find . -type f | sort) > build/index.js
echo '<html><HEAD></head><body>é</body></html>' > build/index.html
: > build/index.wasm
`;

/**
 * Name and address are given with each call, so commits work without any git settings of the user.
 * A command that fails throws.
 */
const git = (folder: string, ...args: string[]) =>
    execFileSync('git', ['-c', 'user.name=Test', '-c', 'user.email=test@example.com', ...args], { cwd: folder, encoding: 'utf8' }).trim();

/**
 * The text is both the file's content and the commit's message. It has to differ from what the
 * file holds, or git finds nothing to commit and fails. Other changes in the folder are committed
 * with it, such as a submodule that has moved on.
 */
function commit(folder: string, name: string, text: string): void {
    writeFileSync(join(folder, name), text);
    git(folder, 'add', '.');
    git(folder, 'commit', '-qm', text);
}

/** The library lies in a repository of its own, as LVGL does. */
function makeRepository(name: string): string {
    const [folder, library] = [join(root, name), join(root, `${name} library`)];
    for (const path of [folder, library]) {
        mkdirSync(path);
        git(path, 'init', '-q');
    }
    // The library needs a commit before it can be added as a submodule, which checks one out.
    commit(library, 'library.h', 'first');
    writeFileSync(join(folder, 'build.sh'), BUILD, { mode: 0o755 });
    git(folder, 'submodule', '--quiet', 'add', library, 'library');
    commit(folder, 'name', name);
    return folder;
}

/** Publishes another version of the library, and a simulator that uses it. */
function updateRepository(version: string): void {
    // The order matters: the library's commit must exist before the submodule can pull it, and the
    // last commit records both the new name and the submodule's new position.
    commit(`${repository} library`, 'library.h', version);
    git(join(repository, 'library'), 'pull', '-q');
    commit(repository, 'name', version);
}

let service: ServiceImplementation<typeof fullSimulatorService, any>;
let repository: string;
let log: string[] = [];
const dockerOptions = { dockerBuildPath: resolve('resources/docker-build'), dockerVolumeName: 'volume', composeProject: 'simulator' };
/**
 * Keeps only the text of log lines; news of other kinds is dropped.
 */
const page = { own: () => () => {}, emit: (_: unknown, news: SimulatorNews) => 'lines' in news && log.push(...news.lines.map(({ message }) => message)) };
const contentHost = new ContentHost('content.localhost', 'application.localhost');

// The environment comes first: makeRepository already adds a submodule from a folder, which git
// refuses without the setting below.
beforeAll(() => {
    vi.stubEnv('PATH', resolve('tests/programs') + delimiter + process.env.PATH);
    vi.stubEnv('DOCKER_FOLDER', join(root, 'docker'));
    // Git takes no submodule from a folder otherwise.
    for (const [name, value] of Object.entries({ COUNT: '1', KEY_0: 'protocol.file.allow', VALUE_0: 'always' })) vi.stubEnv(`GIT_CONFIG_${name}`, value);
    mkdirSync(uiDir, { recursive: true });
    writeFileSync(join(uiDir, 'ui.c'), 'one');
    repository = makeRepository('simulator');
    const pages = { serve: (_: unknown, implementation: typeof service) => (service = implementation) };
    serveFullSimulator(pages as never, contentHost, { ...dockerOptions, getRepository: () => repository });
});
beforeEach(() => void (log = []));
afterAll(async () => {
    // A job begins its work when the last container has left.
    await service.checkDocker(page, await begin());
    rmSync(root, { recursive: true });
});

/**
 * Version and height are chosen to be replaced: "9.0" becomes 9.2.2 and a height of 0 becomes 480,
 * as the first test sees in the script's options.
 */
const project: SimulatorProject = { lvglVersion: '9.0', flowSupport: true, displayWidth: 320, displayHeight: 0, uiDir, fonts: [], keyboardGroup: 'my_keys' };

async function begin(path = projectPath): Promise<number> {
    const answer = await service.begin(page, path);
    if ('busyWith' in answer) throw new Error(`Busy with ${answer.busyWith}`);
    return answer.job;
}

/**
 * The job is ended even if the build fails, so that a test which expects an error leaves no open
 * job to the next one.
 */
async function build(changes: Partial<SimulatorProject> = {}, path?: string): Promise<void> {
    const job = await begin(path);
    try {
        await service.checkDocker(page, job);
        await service.build(page, job, { ...project, ...changes });
    } finally {
        await service.end(page, job);
    }
}

/** How many containers the last build has made, and how often it has copied something into one. */
function countCalls(): number[] {
    // Reading also empties the record, so each call counts only what has happened since the one
    // before. Fonts are not counted, as their copies do not end in the folder for sources.
    const calls = readFileSync(join(root, 'docker/calls'), 'utf8');
    writeFileSync(join(root, 'docker/calls'), '');
    return [/^compose run/gm, /^cp .*:\/project\/src\/$/gm].map(call => calls.match(call)?.length ?? 0);
}

const options = () => readFileSync(join(volume, 'options'), 'utf8').trim();
const builtFiles = () => readFileSync(join(output, 'index.js'), 'utf8').trim().split('\n');

test('builds go on from the last one, whatever files are called; after one that failed, nothing is skipped', async () => {
    const plain = '--lvgl=9.2.2 --display-width=320 --display-height=480';
    await build();
    expect(options()).toBe(`${plain} --keyboard-group=groups.my_keys`);
    expect(builtFiles()).toEqual(['./ui.c']);

    // Only the modified file is copied, with a new date.
    writeFileSync(join(uiDir, 'ui.c'), 'two');
    // A date of one second after 1970 would make the copy look older than what was built from it,
    // and a build tool that goes by dates would skip it. The copy must therefore be dated no
    // earlier than the start of this build, rounded down because stat gives whole seconds.
    utimesSync(join(uiDir, 'ui.c'), 1, 1);
    const start = Date.now();
    await build();
    expect(options()).toBe(`${plain} --skip-emcmake-cmake --keyboard-group=groups.my_keys`);
    expect(readFileSync(join(volume, 'src/ui.c'), 'utf8')).toBe('two');
    expect(Number(execFileSync('stat', ['-c', '%Y', join(volume, 'src/ui.c')]))).toBeGreaterThanOrEqual(Math.floor(start / 1000));

    // The first name reads like an option of rm, the others run a command if a shell evaluates
    // them. As files have been added, CMake may not be skipped either.
    const oddNames = ['-rf', 'a b/$(touch stolen).c', "it's; touch stolen.c"];
    mkdirSync(join(uiDir, 'a b'));
    for (const name of oddNames) writeFileSync(join(uiDir, name), '');
    await build();
    expect(options()).not.toContain('skip');
    expect(builtFiles()).toEqual(expect.arrayContaining([...oddNames, 'ui.c'].map(name => `./${name}`)));
    for (const name of oddNames) rmSync(join(uiDir, name));
    await build();
    expect(builtFiles()).toEqual(['./ui.c']);
    // Looks in both folders where a command hidden in a name could have left its file.
    expect(existsSync(join(volume, 'stolen')) || existsSync(join(volume, 'src/stolen'))).toBe(false);

    // The script prints a general line of emcc first and the place of the mistake second. The
    // message has to pick the second, without the container's "/project/src/" before it.
    writeFileSync(join(uiDir, 'broken.c'), '');
    await expect(build()).rejects.toThrow('Build failed: broken.c:1:2: error: what is this?');
    expect(builtFiles(), 'the last page stays').toEqual(['./ui.c']);
    rmSync(join(uiDir, 'broken.c'));
    await build();
    expect(options()).not.toContain('skip');
});

// In contrast to a build that fails after files were added, one that fails with the same set of
// files leaves a setup that the next can use. CMake's message spans several lines and has to
// arrive as one, without the call stack.
test('after a mistake in a file and its correction, only that file is compiled', async () => {
    const write = (text: string) => writeFileSync(join(uiDir, 'ui.c'), text);
    write('mistake');
    await expect(build()).rejects.toThrow('ui.c:1:1: error: mistake');
    write('unset');
    await expect(build()).rejects.toThrow(/: CMake Error at CMakeLists.txt:5 \(message\): LVGL is missing. Add it.$/);
    log = [];
    write('corrected');
    await build();
    expect(options()).toContain('skip');
    expect(log).toContain('Modified files: ui.c');

    // Without a change, only other sources of the simulator can help.
    write('mistake');
    // The first attempt differs from the last build by one file, "corrected" to "mistake". The
    // second differs by nothing, so it falls back to the full setup.
    await expect(build()).rejects.toThrow('mistake');
    log = [];
    await expect(build()).rejects.toThrow('mistake');
    expect(log).toContain('Performing full setup...');
    write('corrected');
    await build();
});

// For "crash" the script empties the list of containers before it fails, as if Docker itself had
// ended. Only one file changes afterwards, which would otherwise be enough to skip CMake.
test('a build goes on from none that ended with Docker', async () => {
    await build();
    writeFileSync(join(uiDir, 'ui.c'), 'crash');
    await expect(build()).rejects.toThrow('Build failed');
    writeFileSync(join(uiDir, 'ui.c'), 'calm');
    await build();
    expect(options()).not.toContain('skip');
});

test('a build works in one container, also when its settings have changed, and copies all files at once', async () => {
    const names = ['ui.c', 'images/one.c', 'images/two.c'];
    mkdirSync(join(uiDir, 'images'));
    await build();
    // Empties the record, so that the first build's calls are not counted below.
    countCalls();
    await build({ displayWidth: 400 });
    expect(countCalls()).toEqual([1, 1]);
    // Three files, two of them new and in a new folder, must still arrive with a single copy.
    for (const name of names) writeFileSync(join(uiDir, name), 'wider');
    await build({ displayWidth: 400 });
    expect(countCalls()).toEqual([1, 1]);
    expect(names.map(name => readFileSync(join(volume, 'src', name), 'utf8'))).toEqual(['wider', 'wider', 'wider']);
    rmSync(join(uiDir, 'images'), { recursive: true });
});

test('users of the same volume build one after the other, and what one has built is no part of what the other builds', async () => {
    await build();
    // Imported anew, the modules share no variables with those the service uses, so this job acts
    // like one of another process. Its container holds the volume until it is removed.
    vi.resetModules();
    const [{ DockerJob }, { cleanBuild }] = await Promise.all([import('./docker-job.ts'), import('./setup-volume.ts')]);
    const another = new DockerJob({ ...dockerOptions, log: () => {} });
    await cleanBuild(projectPath, another);
    await expect(build()).rejects.toThrow('another user of this computer');
    await another.removeContainer();
    writeFileSync(join(volume, 'src/foreign.c'), '');
    // A single modified file would normally let the build skip CMake; the other user's work in
    // between forbids it, and foreign.c must disappear.
    writeFileSync(join(uiDir, 'ui.c'), 'changed');
    await build();
    expect(options()).not.toContain('skip');
    expect(builtFiles()).toEqual(['./ui.c']);
    rmSync(volume, { recursive: true });
    await build();
    expect(builtFiles()).toEqual(['./ui.c']);
});

test.each(['build', 'all'] as const)('what the user has cleaned (%s) is built again without being cleaned once more', async what => {
    await build();
    const job = await begin();
    await service.clean(page, job, what);
    await service.end(page, job);
    // Forgets the lines of the cleaning itself, as only those of the build count.
    log = [];
    await build();
    expect(log).not.toContain('=== Clean Build Directory ===');
    expect(options()).not.toContain('skip');
});

test('whatever an interrupted build has left of the sources, the next one completes them', async () => {
    const library = () => readFileSync(join(volume, 'library/library.h'), 'utf8');
    // Cleaning first keeps the build from going on from the last one, so it has to look at the
    // sources in the volume again.
    const rebuild = async () => {
        const job = await begin();
        await service.clean(page, job, 'build');
        await service.end(page, job);
        await build();
    };
    updateRepository('second');
    await rebuild();
    expect(library()).toBe('second');

    // Stopped before the library was there.
    rmSync(volume, { recursive: true });
    mkdirSync(volume);
    // A plain clone leaves the submodule's folder empty.
    git(volume, 'clone', '-q', repository, '.');
    await rebuild();
    expect(library()).toBe('second');

    // Stopped while it took over another version; its network is gone.
    git(volume, 'config', '--unset', 'simulator.complete');
    writeFileSync(join(volume, 'name'), 'half');
    writeFileSync(join(volume, '.git/index.lock'), '');
    rmSync(join(volume, 'library/library.h'));
    renameSync(repository, `${repository} away`);
    await rebuild();
    expect([library(), readFileSync(join(volume, 'name'), 'utf8')]).toEqual(['second', 'second']);
    expect(log).toContain('Git pull failed, continuing with existing code...');
    renameSync(`${repository} away`, repository);

    // A history that was written anew.
    git(repository, 'reset', '-q', '--hard', 'HEAD~1');
    updateRepository('third');
    await rebuild();
    expect(library()).toBe('third');

    // Its branch is called differently now: what is there is no longer the latest.
    log = [];
    git(repository, 'branch', '-m', 'another');
    await rebuild();
    expect(log).toContain('Git pull failed, continuing with existing code...');
});

test('what "Clean All" has left when it was stopped is not taken for whole', async () => {
    await build();
    const programs = join(root, 'programs');
    mkdirSync(programs);
    // Found before the real find, this one removes the build script and fails, which stops the
    // cleaning halfway. PATH stays changed afterwards, but its folder is deleted before the next
    // build.
    writeFileSync(join(programs, 'find'), '#!/bin/sh\nrm build.sh; exit 1', { mode: 0o755 });
    vi.stubEnv('PATH', programs + delimiter + process.env.PATH);
    const job = await begin();
    await expect(service.clean(page, job, 'all')).rejects.toThrow('Clean all failed');
    await service.end(page, job);
    rmSync(programs, { recursive: true });
    await build();
    expect(builtFiles()).toEqual(['./ui.c']);
});

test('a build that is stopped ends at once, and touches nothing of the next', async () => {
    writeFileSync(join(uiDir, 'wait'), '');
    const job = await begin();
    await service.checkDocker(page, job);
    // Not awaited yet, but the expectation is attached at once, so the rejection is handled
    // whenever it comes.
    const stopped = expect(service.build(page, job, project)).rejects.toThrow();
    await vi.waitUntil(() => existsSync(join(volume, 'waiting')), 20_000);
    expect(await service.begin(page, '/other.qel-project')).toEqual({ busyWith: projectPath });

    await service.end(page, job);
    // Removes the file from the project only. The script of the stopped build still finds its copy
    // in the volume, and would wait on if nothing ended it.
    rmSync(join(uiDir, 'wait'));
    writeFileSync(join(uiDir, 'new.c'), '');
    await Promise.all([stopped, build()]);
    expect(builtFiles()).toEqual(['./new.c', './ui.c']);
    // Ending a job that is long over must do nothing to the later build, from which the next one
    // still goes on.
    await service.end(page, job);
    await build();
    expect(options()).toContain('skip');
});

test('fonts go where the device has them; sources of another repository take the place of those before', async () => {
    const font = join(root, 'a font.ttf');
    const fonts = [{ localPath: font, targetPath: 'fonts/my font.ttf' }, { localPath: join(root, 'none.ttf'), targetPath: '/none.ttf' }];
    writeFileSync(font, 'old');
    await build({ fonts });
    // Path and size of the list stay the same; only the digest of the font's content tells the
    // builds apart.
    writeFileSync(font, 'font');
    await build({ fonts });
    expect(readFileSync(join(volume, 'fonts/my font.ttf'), 'utf8')).toBe('font');

    const before = readFileSync(join(volume, 'name'), 'utf8');
    // Nothing exists at this path. The clone must fail before the sources of the last repository
    // are touched.
    repository = join(root, 'mistyped');
    await expect(build({ fonts })).rejects.toThrow('Git clone failed');
    expect(readFileSync(join(volume, 'name'), 'utf8')).toBe(before);

    repository = makeRepository('other');
    await build({ fonts });
    expect(readFileSync(join(volume, 'name'), 'utf8')).toBe('other');
    expect(readFileSync(join(volume, 'fonts/my font.ttf'), 'utf8')).toBe('font');
    expect(readFileSync(join(volume, 'fonts.txt'), 'utf8')).toBe('/fonts/my font.ttf');
    expect(options()).toContain(`--fonts=${volume}/fonts.txt`);
    expect(log).toContain(`Warning: Font file not found: ${join(root, 'none.ttf')}`);

    const job = await begin();
    await service.clean(page, job, 'all');
    await service.end(page, job);
    expect(existsSync(join(volume, 'build.sh'))).toBe(false);
});

test('the page of a build runs as a stranger, and tells what it writes to its console', async () => {
    const address = (await service.openPreview(page, projectPath))!;
    const answer = (path: string) => contentHost.answer({ method: 'GET' }, new URL(path, address));
    const { body, headers } = (await answer('')) as HttpAnswer;
    // The script goes in right after the head tag, whose capitals stay as they are, and the
    // accented letter shows that the text survives as UTF-8.
    expect(body).toMatch(/^<html><HEAD><script>.*postMessage.*<\/script><\/head><body>é/s);
    expect(headers).toEqual({ 'access-control-allow-origin': '*' });
    expect(await answer('index.wasm')).toMatchObject({ type: 'application/wasm', headers: { 'access-control-allow-origin': '*' } });
    expect(await answer('%2e%2e%2fthermostat.html')).toBeUndefined();
    // Projects in one folder share the output folder, and project.txt names the one it was built
    // for. A page of the neighbour must not appear under this project's address.
    writeFileSync(join(output, 'project.txt'), 'neighbour.qel-project');
    expect(await answer('')).toBeUndefined();
    writeFileSync(join(output, 'project.txt'), 'thermostat.qel-project');
    expect(await answer('')).toBeDefined();
    // A stranger's project can bring a link to any folder in its place.
    renameSync(output, join(root, 'elsewhere'));
    symlinkSync(join(root, 'elsewhere'), output);
    expect(await answer('')).toBeUndefined();
    rmSync(output);
    renameSync(join(root, 'elsewhere'), output);
    await service.closePreview(page, address);
    expect(await answer('')).toBeUndefined();
    // The first folder has no output at all, the second has one that belongs to another project.
    for (const folder of [root, dirname(projectPath)])
        expect(await service.openPreview(page, join(folder, 'never-built.qel-project'))).toBeUndefined();
});
