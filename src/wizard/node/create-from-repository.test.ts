/*
 * Runs `createFromRepository` with the real git against small repositories that `publish` makes in
 * a temporary folder. `create` fills in the request and the tools: reports are gathered in
 * `texts`, and template scripts run through `runTemplateScript` without a worker thread. Tests
 * then look at the files, the reports and git's own answers. Those that fail on purpose also look
 * for leftovers or changes on the disk.
 */
import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { RepositoryCreation } from '../common/new-projects-service.ts';
import { createFromRepository } from './create-from-repository.ts';
import { pathInside } from '../../base/node/paths-inside.ts';
import type { ScriptTask } from './template-script-program.ts';
import { runTemplateScript } from './template-script.ts';

let root: string;
let folder: string;
let texts: string[];

/**
 * The address of the submodule is only known once a test has published it, so tests fill it in.
 */
const MANIFEST = { 'qel-project-path': 'Lamp.qel-project', submodules: [{ name: 'parts', path: 'lib/parts', repository: '' }] };
/**
 * Since the script names the file after the project, `Lamp.qel-project` exists only if the script
 * ran and was given the name.
 */
const POST = `module.exports = ({ projectName, renameFile }) => renameFile('template.qel-project', projectName + '.qel-project')`;

/**
 * The identity is passed along so that commits work on a machine where git has none. Git restricts
 * submodules from local files by default, hence the third setting.
 */
const git = (place: string, ...args: string[]) =>
    execFileSync('git', ['-c', 'user.name=A', '-c', 'user.email=a@a', '-c', 'protocol.file.allow=always', ...args], { cwd: join(root, place), stdio: 'pipe' }).toString();

/** Makes a repository of these files, and gives its address. */
function publish(name: string, files: Record<string, unknown>): string {
    for (const [path, content] of Object.entries(files)) {
        mkdirSync(dirname(join(root, name, path)), { recursive: true });
        writeFileSync(join(root, name, path), typeof content === 'string' ? content : JSON.stringify(content));
    }
    git(name, 'init', '-q');
    git(name, 'add', '.');
    git(name, 'commit', '-qm', 'Begin');
    return `file://${join(root, name)}`;
}

beforeEach(() => {
    root = mkdtempSync(join(tmpdir(), 'wizard-'));
    folder = join(root, 'projects/Lamp');
    texts = [];
    // Each failed attempt at a submodule is logged, which would clutter the output of the tests.
    vi.spyOn(console, 'error').mockReturnValue();
});
afterEach(() => rmSync(root, { recursive: true }));

/**
 * The script gets no folder but a function that resolves its paths, and `pathInside` refuses those
 * that lead out.
 */
const runScript = ({ folder, ...task }: ScriptTask) => runTemplateScript({ ...task, resolve: path => pathInside(folder, path) });
/**
 * The repositories lie on the disk, so `file` is the default here. A test of the usual limit
 * passes `https`.
 */
const create = (request: Partial<RepositoryCreation>, protocols: string | undefined = 'file') =>
    createFromRepository({ creation: '', folder, name: 'Lamp', url: '', gitInit: false, replace: [], ...request }, { report: text => texts.push(text), runScript, protocols });

test('an example is cloned, and takes the place of a folder only when the user has agreed', async () => {
    const url = publish('example', { 'src/a.qel-project': '{}' });
    const request = { url, qelProjectPath: 'src/a.qel-project' };
    const filePath = join(folder, 'src/a.qel-project');
    expect(await create(request)).toEqual({ filePath });
    expect(texts[0]).toBe('Cloning repository ...');
    // Git's progress is reported under the name of the command, found among its arguments.
    expect(texts.at(-1)).toMatch(/^git\.clone \w+ stage \d+% complete$/);

    writeFileSync(filePath, 'edited');
    // The question is about the whole folder, not about single files as with templates and
    // examples made from files.
    expect(await create(request)).toEqual({ exists: [folder] });
    // Consent is given in both cases, but one has nothing to clone and the other no project file
    // in the clone. The edited file must outlive both.
    await expect(create({ ...request, url: `${url}-gone`, replace: [folder] })).rejects.toThrow();
    await expect(create({ ...request, qelProjectPath: 'other.qel-project', replace: [folder] })).rejects.toThrow('no project file');
    expect(readFileSync(filePath, 'utf8')).toBe('edited');
    expect(await create({ ...request, replace: [folder] })).toEqual({ filePath });
    expect(readFileSync(filePath, 'utf8')).toBe('{}');
    // No working folder is left beside the project, neither by the failures nor by the success.
    expect(readdirSync(join(root, 'projects'))).toEqual(['Lamp']);
});

test('a template becomes a project with a history of its own', async () => {
    const repository = publish('parts', { 'part.txt': 'Part' });
    const manifest = { ...MANIFEST, submodules: [{ ...MANIFEST.submodules[0], repository }] };
    // `old.txt` lies where the submodule belongs and has to make way for it.
    const url = publish('template', { 'template.qel-project': '{}', 'lib/parts/old.txt': '', 'template/post.js': POST, 'template/manifest.json': manifest });
    expect(await create({ url, gitInit: true })).toEqual({ filePath: join(folder, 'Lamp.qel-project') });
    // The two spaces after `parts` are where a retry would be counted.
    expect(texts.filter(text => !text.startsWith('git.'))).toEqual(['Cloning repository ...', 'Git init ...', 'Adding submodule parts  ...']);
    // A single entry shows that the template's own commit, `Begin`, is gone.
    expect(git('projects/Lamp', 'log', '--format=%s').trim()).toBe('Inital commit');
    // Empty output means that everything, the submodule included, is in the commit.
    expect(git('projects/Lamp', 'status', '--porcelain')).toBe('');
    expect(readdirSync(join(folder, 'lib/parts')).sort()).toEqual(['.git', 'part.txt']);

    // The same template without `gitInit` must end as a plain folder, yet still be adapted by its
    // script.
    rmSync(folder, { recursive: true });
    await create({ url });
    expect([existsSync(join(folder, '.git')), existsSync(join(folder, 'Lamp.qel-project'))]).toEqual([false, true]);
});

test('a submodule that cannot be had is tried four times', async () => {
    const manifest = { ...MANIFEST, submodules: [{ ...MANIFEST.submodules[0], repository: `file://${root}/gone` }] };
    const url = publish('template', { 'template.qel-project': '{}', 'template/post.js': POST, 'template/manifest.json': manifest });
    await expect(create({ url, gitInit: true })).rejects.toThrow();
    // The first attempt bears no number, so four attempts end with retry 3 of 3.
    expect(texts.at(-1)).toBe('Adding submodule parts retry 3 of 3 ...');
    expect(readdirSync(join(root, 'projects'))).toEqual([]);
});

// Each row gives changes to the manifest and, if needed, another script. A `submodules` of
// undefined vanishes in JSON, which makes the framework the one submodule.
test.each<[string, Record<string, unknown>, string?]>([
    ['a project file outside', { 'qel-project-path': '../a.qel-project' }],
    ['a submodule outside', { submodules: [{ name: 'a', path: '../a', repository: 'file:///a' }] }],
    ['a submodule in place of the project', { submodules: [{ name: 'a', path: '.', repository: 'file:///a' }] }],
    ['a submodule that is a command', { submodules: [{ name: 'a', path: 'a', repository: 'ext::sh -c "touch /tmp/a"' }] }],
    ['a framework outside', { submodules: undefined, 'qel-framework-location': '/a' }],
    ['a script that leads outside', {}, `module.exports = ({ renameFile }) => renameFile('template.qel-project', '../a')`],
    ["a script that writes git's files", {}, `module.exports = ({ renameFile }) => renameFile('template.qel-project', '.git/config')`]
])('%s ends the creation with nothing changed', async (_, changes, post = POST) => {
    writeFileSync(join(root, 'a'), 'mine');
    // The changes come last, so they win over the sound manifest.
    const url = publish('template', { 'template.qel-project': '{}', 'template/post.js': post, 'template/manifest.json': { ...MANIFEST, ...changes } });
    await expect(create({ url, gitInit: true })).rejects.toThrow();
    expect(readFileSync(join(root, 'a'), 'utf8')).toBe('mine');
    expect(readdirSync(join(root, 'projects'))).toEqual([]);
});

// With only `https` allowed, other schemes fail, as do an option in place of an address and
// `https:a`, which lacks the slashes. The message shows that the check refused them, not git or
// the network.
test.each(['file:///a', 'http://a.example/b', 'ssh://a.example/b', 'ext::sh -c a', '--upload-pack=a', 'https:a'])('nothing is cloned from "%s"', async url => {
    await expect(create({ url, qelProjectPath: 'a' }, 'https')).rejects.toThrow('no https address');
});
