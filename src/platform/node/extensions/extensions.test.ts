/*
 * Tests the way of an extension from a zip file or a project folder into the registry and on to
 * the pages, with real files in a temporary folder and no server. A test packs a zip, lets the
 * installer read, prepare and accept it, and then looks at the registry, at the folders on disk
 * and at what the routes answer. The registry, the installer and the routes are shared variables
 * that `start` replaces, so calling it again within a test plays a restart of the application on
 * the same folders.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { mkdtemp } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { text } from 'node:stream/consumers';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { encodePng } from '../../../base/node/png.ts';
import { readZipNames } from '../../../base/node/testing/zip-names.ts';
import { writeZip } from '../../../base/node/zip-writer.ts';
import { compareInstalledVersions } from '../../common/extensions/extension-descriptor.ts';
import { Pages } from '../messages/pages.ts';
import { HttpRoutes } from '../server/routes.ts';
import { ExtensionFolders } from './extension-folders.ts';
import { ExtensionsRegistry } from './extensions-registry.ts';
import { registerExtensionKind } from './load-extension.ts';
import { PackageInstaller } from './package-installer.ts';
import { readPackageFile } from './package-file.ts';

/**
 * Holds all that a test writes: the user's folder, the shipped extensions, the zip files and
 * whatever has to lie outside of an extension.
 */
let root: string;
let own: string;
let registry: ExtensionsRegistry;
let installer: PackageInstaller;
let routes: HttpRoutes;
let unregisterKind: () => void;

/**
 * Keeps nothing in memory from an earlier call, so what the registry knows afterwards was read
 * from disk.
 */
async function start() {
    routes = new HttpRoutes();
    registry = new ExtensionsRegistry(new Pages(), routes, new ExtensionFolders(own, join(root, 'shipped')));
    installer = new PackageInstaller(registry);
    await registry.load();
}

beforeEach(async () => {
    root = await mkdtemp(join(tmpdir(), 'extensions-'));
    own = join(root, 'extensions');
    unregisterKind = registerExtensionKind({
        async load(folder) {
            // The image is named even where no such file exists; the registry then publishes none.
            const { id = '', name = '', version = '', image = 'image.png', brivon } = await readPackageFile(folder);
            // The text of the file `broken` becomes the error message, and an empty file gives "It
            // is broken". This is looked at before `brivon`, so it also hits a folder that holds
            // no extension.
            if (existsSync(join(folder, 'broken'))) throw new Error(readFileSync(join(folder, 'broken'), 'utf8') || 'It is broken');
            return brivon && { id, name, version, extensionType: 'meter', image };
        }
    });
    // Has to be there before `start`, which loads the shipped folder just once.
    addShipped('shipped-meter', '1.0');
    await start();
});
afterEach(() => {
    // Otherwise the kinds of earlier tests would stay registered and pile up.
    unregisterKind();
    rmSync(root, { recursive: true });
    vi.restoreAllMocks();
});

function addShipped(id: string, version: string) {
    mkdirSync(join(root, 'shipped', id), { recursive: true });
    writeFileSync(join(root, 'shipped', id, 'package.json'), JSON.stringify({ id, version, brivon: {} }));
}

/**
 * A string goes into package.json as it is, which allows content that is no JSON. The random file
 * name lets one test hold several packages side by side.
 */
async function pack(packageFile: object | string, files: Record<string, string> = {}): Promise<string> {
    const path = join(root, `${crypto.randomUUID()}.zip`);
    const content = typeof packageFile === 'string' ? packageFile : JSON.stringify(packageFile);
    const inputs = { 'package.json': content, ...files };
    await writeZip(path, Object.entries(inputs).map(([name, data]) => ({ name, data })));
    return path;
}

/**
 * Goes the whole way without a user: what `read` has answered counts as agreed and is handed to
 * `prepare` unchanged.
 */
async function install(path: string) {
    const preparation = await installer.prepare(path, (await installer.read(path))!);
    return preparation.accept();
}

/**
 * Asks the routes directly. Addresses of extensions begin with a slash, so the host is there just
 * to make a complete URL. No answer gives undefined, which the tests take as refused.
 */
async function getText(address: string): Promise<string | undefined> {
    const answer = await routes.answer('GET', new URL(address, 'http://a'), undefined as never);
    return answer?.body instanceof Readable ? text(answer.body) : answer && String(answer.body);
}

/**
 * What is in `more` comes last and wins: `meter('1', { id: 'other' })` has the id "other".
 */
const meter = (version: string, more = {}) => ({ id: 'meter', name: 'Meter', version, brivon: {}, ...more });

test('a package is read, installed, updated, exported and uninstalled', async () => {
    const told: string[] = [];
    registry.onExtensionInstalled(({ id, version }, replaced) => void told.push(`+${id} ${version} for ${replaced?.version}`));
    registry.onExtensionUninstalled(id => void told.push(`-${id}`));
    expect(await install(await pack(meter('1.0'), { 'image.png': 'picture' }))).toMatchObject({ id: 'meter', installationFolderPath: join(own, 'meter') });
    expect(await getText(registry.get('meter')!.image!)).toBeDefined();
    // Has no image.png, and the listing below doesn't show one either: the new version takes the
    // place of the old folder and is not merged into it.
    await install(await pack(meter('2.0'), { 'docs/new.html': '', '.editable': '' }));
    expect(registry.get('meter')?.version).toBe('2.0');
    expect(readdirSync(join(own, 'meter')).sort()).toEqual(['.editable', 'docs', 'package.json']);
    const exported = join(root, 'out.zip');
    await installer.export('meter', exported);
    // The mark `.editable` was installed but is not exported.
    expect((await readZipNames(exported)).sort()).toEqual(['docs/new.html', 'package.json']);
    await installer.uninstall('meter');
    expect(told).toEqual(['+meter 1.0 for undefined', '+meter 2.0 for 1.0', '-meter']);
    expect(registry.get('meter')).toBeUndefined();
    // Not even `.uninstalled.json` is there: that list is for extensions that come with the
    // application.
    expect(readdirSync(own)).toEqual([]);
});

describe('a hostile package is refused before anything is unpacked:', () => {
    const code = { brivon: { main: 'main.js' } };
    // A row holds its title, the package.json, further files and a part of the expected message.
    // The letter "ſ" becomes "S" in upper case, so "Node_moduleſ" can name the same folder as
    // "node_modules" where case doesn't count. The long description has 25 << 20, that is
    // 26,214,400 spaces, which is above the 20 MB.
    test.each<[string, object | string, Record<string, string>, string]>([
        ['an id that leads elsewhere', meter('1', { id: '../../home' }), {}, 'no usable id'],
        ['an id that names the folder above', meter('1', { id: '..' }), {}, 'no usable id'],
        ["the package manager's folder as id", meter('1', { id: 'node_modules' }), {}, 'no usable id'],
        ['a hidden character in the id', meter('1', { id: 'node_\u200cmodules' }), {}, 'no usable id'],
        ['that folder in other letters as id', meter('1', { id: 'Node_moduleſ' }), {}, 'no usable id'],
        ['an id that every object has', meter('1', { id: '__proto__' }), {}, 'no usable id'],
        ['no id and no name', { version: '1', ...code }, {}, 'no usable id'],
        ['an entry that leaves the folder', meter('1'), { '../evil.txt': 'x' }, 'outside'],
        ['an id that Windows gives to a device', meter('1', { id: 'Con.fig' }), {}, 'no usable id'],
        ['an id too long for a folder', meter('1', { id: 'm'.repeat(300) }), {}, 'no usable id'],
        ['a second description', meter('1'), { './package.json': JSON.stringify(meter('2')) }, 'no plain name'],
        ['a description as long as a film', ' '.repeat(25 << 20), {}, '20 MB are allowed'],
        ['an unreadable description', '{', {}, "can't be read"]
    ])('%s', async (_, packageFile, files, error) => {
        await expect(installer.read(await pack(packageFile, files))).rejects.toThrow(error);
        // Reading alone must leave nothing in the user's folder, not even a temporary one.
        expect(readdirSync(own)).toEqual([]);
    });

    test('code that lies outside of it', async () => {
        const path = await pack({ id: 'a', version: '1', brivon: { main: '../../secret.js' } });
        // Two folders up from an extension in the user's folder is `root`, so the path leads to a
        // file that exists. The refusal is therefore due to its place and not to a missing file.
        writeFileSync(join(root, 'secret.js'), 'export default {}');
        await expect(install(path)).rejects.toThrow('not in its package');
        expect(readdirSync(own)).toEqual([]);
    });

    test('one that was exchanged after the user agreed', async () => {
        // The two packages differ in their id alone, and that is enough to make the earlier
        // agreement void.
        const agreed = (await installer.read(await pack(meter('1'))))!;
        await expect(installer.prepare(await pack(meter('1', { id: 'other' })), agreed)).rejects.toThrow('has changed');
    });
});

test('a drawing, with which a window can stand still, is no picture of an extension', async () => {
    const { image } = await install(await pack(meter('1.0', { image: 'image.svg' }), { 'image.svg': '<svg/>' }));
    // The extension still gets an address for the image, because registering asks only whether the
    // file exists. It is the request for it that stays without an answer.
    expect(await getText(image!)).toBeUndefined();
});

test('a name that no window could draw is cut short', async () => {
    // Six million characters stay below the limit for a description, so the package is accepted
    // and only its name is shortened.
    const { name } = await install(await pack(meter('1.0', { name: 'Meter '.repeat(1e6) })));
    expect(name.length).toBeLessThan(10_000);
});

test('without an id the name counts, in any language', async () => {
    // The name serves as id and as folder name, with its umlauts, spaces and "&" kept.
    const { installationFolderPath } = await install(await pack({ name: 'Größen & Maße', version: '1', brivon: { main: 'main.js' } }, { 'main.js': '' }));
    expect(installationFolderPath).toBe(join(own, 'Größen & Maße'));
});

test('a description may begin with a byte order mark', async () => {
    // `JSON.parse` throws on a leading U+FEFF, so the mark has to be gone before the text is
    // parsed.
    expect(await installer.read(await pack(`\uFEFF${JSON.stringify(meter('1'))}`))).toMatchObject({ id: 'meter' });
});

test('a package of something else holds no extension', async () => {
    // Without `brivon` the answer is undefined and no error, so a caller can tell a foreign
    // package from a bad one.
    expect(await installer.read(await pack({ id: 'x' }))).toBeUndefined();
});

test('an update that can not be loaded leaves the old version installed', async () => {
    await install(await pack(meter('1.0'), { 'data.txt': 'old' }));
    const update = await pack(meter('2.0'), { 'data.txt': 'new' });
    const preparation = await installer.prepare(update, (await installer.read(update))!);
    // It breaks between the preparation and the exchange.
    const staged = readdirSync(own).find(name => name.startsWith('.gone-'))!;
    // The prepared files wait in a folder named `.gone-` and a random id. The empty file makes the
    // test's kind throw when they are loaded again.
    writeFileSync(join(own, staged, 'broken'), '');
    await expect(preparation.accept()).rejects.toThrow('It is broken');
    expect(registry.get('meter')?.version).toBe('1.0');
    expect(readFileSync(join(own, 'meter', 'data.txt'), 'utf8')).toBe('old');
    // Neither the old version put aside nor the failed new one may remain under a hidden name.
    expect(readdirSync(own)).toEqual(['meter']);
});

test('after a crash in the middle of an update the old version is back, and nothing is left over', async () => {
    await install(await pack(meter('1.0')));
    // Leaves the state of a process killed between the two renames: `.old-meter` is there and
    // `meter` is not. At the start the prefix is cut off, and as `meter` is missing, the folder
    // gets that name back, while `.gone-half` is removed.
    await registry.folders.putAside(join(own, 'meter'));
    mkdirSync(join(own, '.gone-half'));
    await start();
    expect(registry.get('meter')?.version).toBe('1.0');
    expect(readdirSync(own)).toEqual(['meter']);
});

test('an extension that comes with the application can be replaced, uninstalled and had again', async () => {
    expect(registry.get('shipped-meter')).toMatchObject({ version: '1.0' });
    await install(await pack(meter('2.0', { id: 'shipped-meter' })));
    // Both versions are on disk now. The user's folders are loaded after the shipped ones, so 2.0
    // takes the id.
    expect(registry.get('shipped-meter')?.version).toBe('2.0');
    await installer.uninstall('shipped-meter');
    // The shipped folder still exists, so after this restart only the stored list of uninstalled
    // ids keeps the extension away.
    await start();
    expect(registry.get('shipped-meter')).toBeUndefined();
    await installer.restoreShipped('shipped-meter');
    await start();
    expect(registry.get('shipped-meter')?.version).toBe('1.0');
    // Undefined here, as the shipped folder has no image.png; hence the fallback pattern further
    // down.
    const before = registry.get('shipped-meter')?.image;
    writeFileSync(join(root, 'picture'), 'a text');
    // The file has no ending, so its content has to decide whether it is a picture.
    await expect(installer.changeImage('shipped-meter', join(root, 'picture'))).rejects.toThrow('"picture" is no PNG or JPEG picture');
    expect(registry.get('shipped-meter')?.image).toBe(before);
    // One pixel of four bytes is the smallest real PNG for this.
    writeFileSync(join(root, 'picture'), encodePng(1, 1, Buffer.alloc(4)));
    await installer.changeImage('shipped-meter', join(root, 'picture'));
    expect(registry.get('shipped-meter')).toMatchObject({ isDirty: true, image: expect.not.stringMatching(before ?? '^$') });
    // The new picture must not be written into the application's own folder, which is only read.
    expect(readdirSync(join(root, 'shipped', 'shipped-meter'))).toEqual(['package.json']);
});

test('an extension that can not be read does not keep the others out', async () => {
    const log = vi.spyOn(console, 'error').mockReturnValue();
    mkdirSync(join(own, 'bad'));
    writeFileSync(join(own, 'bad', 'package.json'), '{');
    await start();
    expect(registry.getAll().map(({ id }) => id)).toEqual(['shipped-meter']);
    // One unreadable folder gives one message, so no other step of loading has failed along with
    // it.
    expect(log).toHaveBeenCalledOnce();
});

describe('code', () => {
    const functions = { id: 'functions', version: '1', brivon: { main: 'lib/main.js' } };

    // Imports the served text from a `data:` address. Such a module has no folder around it, so a
    // relative `require` works only if the required file was packed into the text.
    async function load(files: Record<string, string>): Promise<{ default: any }> {
        const { codeAddress } = await install(await pack(functions, files));
        return import(`data:text/javascript,${encodeURIComponent((await getText(codeAddress!))!)}`);
    }

    test('of a CommonJS package becomes one module with all that it requires', async () => {
        // Helpers are asked before the files of the package. The package has no mobx of its own,
        // so the value can come from here alone.
        vi.stubGlobal('brivonHelpers', { mobx: 'the helper' });
        // The two files require each other. `other.js` gets the exports of `main.js` while they
        // are unfinished, and since `default` is not set yet when `add(1, 2)` runs, the sum is 3
        // and not 0. The first line is no JavaScript inside a function and has to become a
        // comment.
        const { default: code } = await load({
            'lib/main.js': `#!/usr/bin/env node
                exports.__esModule = true;
                const other = require('./other'); // a comment
                exports.default = { sum: other.add(1, 2), data: require('../data.json'), mobx: require('mobx'), env: process.env.NODE_ENV };`,
            'lib/other.js': `const main = require('./main'); exports.add = (a, b) => (main.default ? 0 : a + b);`,
            'data.json': '{"a":1}'
        });
        expect(code).toEqual({ sum: 3, data: { a: 1 }, mobx: 'the helper', env: 'production' });
        // Restoring mocks after each test doesn't take back stubbed globals.
        vi.unstubAllGlobals();
    });

    test('of an ES module stays as it is', async () => {
        // `export` can't stand in a function body, which marks this as an ES module. The `require`
        // inside the string must not change that, and `import.meta` would not even parse in a
        // wrapped file.
        const source = "export default { a: import.meta.url.length > 0, then: 'require(\"fs\")' };";
        expect(await load({ 'lib/main.js': source })).toMatchObject({ default: { a: true } });
    });

    test('that asks for what only Node has is told so', async () => {
        // Installing succeeds: a built-in module is left out of the packed files, and the error
        // comes when the page runs the code.
        await expect(load({ 'lib/main.js': "module.exports = require('fs');" })).rejects.toThrow('Cannot find module "fs"');
    });

    test('is served from its own folder alone, and no documents', async () => {
        writeFileSync(join(root, 'secret.js'), 'secret');
        const { codeAddress = '' } = await install(await pack(functions, { 'lib/main.js': 'export default {}', 'page.html': '' }));
        // Made after the installation, so it is the serving that has to notice where the link
        // leads.
        symlinkSync(join(root, 'secret.js'), join(own, 'functions', 'lib', 'link.js'));
        const folder = codeAddress.replace('lib/main.js', '');
        // The first two paths aim at the existing secret.js in `root`, the third at a document
        // inside the package, and the last at nothing. All get the same silence.
        for (const path of ['lib/link.js', '..%2F..%2Fsecret.js', 'page.html', 'missing.js']) expect(await getText(folder + path)).toBeUndefined();
        // Shows that the address in front is right, so the refusals above are not just the result
        // of a wrong path.
        expect(await getText(`${folder}package.json`)).toBeDefined();
        await installer.uninstall('functions');
        // The random word in the address is forgotten with the extension.
        expect(await getText(codeAddress)).toBeUndefined();
    });
});

test('a project extension is linked from its folder; a package that is none changes nothing', async () => {
    vi.spyOn(console, 'log').mockReturnValue();
    const folder = join(root, 'flow');
    // `JSON.stringify` drops an undefined `brivon`, so the first call writes a plain package and
    // the second a project extension.
    const write = (version: string, brivon?: object) =>
        writeFileSync(join(folder, 'package.json'), JSON.stringify({ name: 'my-flow', version, main: 'flow.js', brivon }));
    mkdirSync(folder);
    writeFileSync(join(folder, 'flow.js'), 'export default {}');
    write('1.0.0');
    await expect(installer.prepareProjectExtension({ folder })).rejects.toThrow('no project extension');
    // The refused package must not stay behind among the installed ones.
    expect(await registry.packages.getPackages()).toEqual({});
    write('1.0.0', { 'node-module': true });
    const { codeAddress } = await (await installer.prepareProjectExtension({ folder })).accept();
    expect(await getText(codeAddress!)).toBe('export default {}');
    await start();
    expect(registry.get('my-flow')).toMatchObject({ extensionType: 'pext', version: '1.0.0' });
    await installer.uninstall('my-flow');
    // Uninstalling takes away the link and leaves the user's project folder alone.
    expect([registry.get('my-flow'), existsSync(folder)]).toEqual([undefined, true]);
    // Given to a package manager, this would be read as an option instead of a name.
    await expect(installer.prepareProjectExtension({ name: '--global' })).rejects.toThrow('not the name of a package');
});

test.each([
    ['1.10.0', '1.9.9', 1],
    ['1.0', '1.0.0', -1],
    ['1.2', '1.02', -1],
    ['1.0.a', '1.0.b', -1],
    ['2.0', '2.0', 0]
])('an installation sees %s beside %s', (a, b, order) => {
    // Only the sign is agreed on. Numbers count as numbers, so 1.10.0 is above 1.9.9, and
    // different spellings such as 1.0 and 1.0.0 are still not equal.
    expect(Math.sign(compareInstalledVersions(a, b))).toBe(order);
    // For an order of 0 the negation gives -0, which `toBe` tells apart from 0; `|| 0` turns it
    // back.
    expect(Math.sign(compareInstalledVersions(b, a))).toBe(-order || 0);
});

test('extensions that can\'t be read are left out, which is told, and keep back no other', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    addShipped('broken-meter', '1.0');
    writeFileSync(join(root, 'shipped/broken-meter/broken'), '');
    addShipped('locked-meter', '1.0');
    writeFileSync(join(root, 'shipped/locked-meter/broken'), 'EACCES: permission denied');
    rmSync(own, { recursive: true });
    // A file in the place of the user's folder makes creating it fail, while the shipped
    // extensions can still be listed.
    writeFileSync(own, '');
    // Built here and not by `start`, which drops the troubles that `load` answers.
    registry = new ExtensionsRegistry(new Pages(), new HttpRoutes(), new ExtensionFolders(own, join(root, 'shipped')));
    const [first, ...others] = await registry.load();
    expect(first).toContain('Your extensions are left out.');
    // Sorted, since the order in which a folder is listed is not fixed. Comparing the whole list
    // also shows that nothing else was reported.
    expect(others.sort()).toEqual([expect.stringMatching(/broken-meter" is left out. It is broken/), expect.stringMatching(/locked-meter" is left out. ".*locked-meter" may not be read by you/)]);
    expect(registry.get('shipped-meter')).toBeDefined();
});
