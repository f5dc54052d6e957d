/*
 * Checks that `PackageManager` keeps a whole set of packages when a change is cut short at
 * different moments. Small scripts stand in for the package manager; they run as real child
 * processes in temporary folders, so files, signals and exits are real. A power cut is played
 * either by copying the folder in the middle of a change or by a `removeFolder` that breaks off
 * halfway.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'esbuild';
import { expect, onTestFinished, test, vi } from 'vitest';
import * as files from '../../../base/node/files.ts';
import { PackageManager } from './package-manager.ts';

/** Takes the old version away, and fails before the new one has come. Beside the folder it leaves all as a power cut would. */
const PROGRAM = `
const fs = require('node:fs');
fs.rmSync('node_modules/flow', { recursive: true });
fs.writeFileSync('package.json', '{');
fs.cpSync('.', '../cut', { recursive: true });
console.error('npm error network has gone');
process.exit(1);
`;

test('an installed package stays until the new version is there, also when the computer goes off meanwhile', async () => {
    vi.spyOn(console, 'log').mockReturnValue();
    const root = mkdtempSync(join(tmpdir(), 'packages-'));
    const [folder, program] = [join(root, 'extensions'), join(root, 'program.cjs')];
    writeFileSync(program, PROGRAM);
    mkdirSync(join(folder, 'node_modules/flow'), { recursive: true });
    writeFileSync(join(folder, 'package.json'), '{"dependencies":{"flow":"1.0.0"}}');
    writeFileSync(join(folder, 'node_modules/flow/main.js'), 'old');

    // The script's "npm error network has gone" loses its "npm error " and then its "network ",
    // which leaves "has gone".
    await expect(new PackageManager(folder, program).install({ name: 'flow', version: '2.0.0' })).rejects.toThrow('has gone');
    const cut = join(root, 'cut');
    // Makes sure that the copy was taken in the damaged state; otherwise the recovery below would
    // prove nothing.
    expect(existsSync(join(cut, 'node_modules/flow'))).toBe(false);
    // The copy includes ".before-change", from which a fresh start restores. In `folder` the
    // failed `install` has already done the same.
    await new PackageManager(cut, program).recover();
    for (const place of [folder, cut]) {
        expect(await new PackageManager(place, program).getPackages()).toEqual({ flow: '1.0.0' });
        expect(readFileSync(join(place, 'node_modules/flow/main.js'), 'utf8')).toBe('old');
        expect(existsSync(join(place, '.before-change'))).toBe(false);
    }
    rmSync(root, { recursive: true });
});

/** While this is on, the computer goes off as soon as a folder begins to be removed. */
let isCut = false;
// Vitest moves this call above the imports, so `PackageManager` gets the replaced function. The
// switch is read at each call, which lets a test turn it on later.
vi.mock('../../../base/node/files.ts', async getOriginal => {
    const original = await getOriginal<typeof files>();
    const removeFolder = async (path: string) => {
        // A path that does not exist goes to the original, so clearing away an absent partial copy
        // before the change does not end the test early.
        if (!isCut || !existsSync(path)) return original.removeFolder(path);
        // Leaves a copy that is no longer whole, which must not be taken for one to restore from.
        rmSync(join(path, 'package.json'), { force: true });
        throw new Error('No power');
    };
    return { ...original, removeFolder };
});

test('a new version stays when the computer goes off while what was kept of the old one is removed', async () => {
    vi.spyOn(console, 'log').mockReturnValue();
    const folder = mkdtempSync(join(tmpdir(), 'packages-'));
    const program = join(folder, 'program.cjs');
    writeFileSync(program, `require('node:fs').writeFileSync('package.json', '{"dependencies":{"flow":"2.0.0"}}')`);
    writeFileSync(join(folder, 'package.json'), '{"dependencies":{"flow":"1.0.0"}}');
    isCut = true;
    // The kept copy is renamed to ".before-change.new" before it is removed, so the cut hits it
    // under that name.
    await expect(new PackageManager(folder, program).install({ name: 'flow', version: '2.0.0' })).rejects.toThrow('No power');
    isCut = false;
    const next = new PackageManager(folder, program);
    // Finds no ".before-change" and leaves all as it is. Had the damaged copy kept that name, the
    // new "package.json" would be removed with nothing to replace it.
    await next.recover();
    expect(await next.getPackages()).toEqual({ flow: '2.0.0' });
    rmSync(folder, { recursive: true });
});

test('a package manager that was ended by the system, as when memory is short, is not told as one that took too long', async () => {
    vi.spyOn(console, 'log').mockReturnValue();
    const folder = mkdtempSync(join(tmpdir(), 'packages-'));
    const program = join(folder, 'program.cjs');
    // `writeSync` has the warning written before the process kills itself. The signal must win
    // over that text in the error.
    writeFileSync(program, `require('fs').writeSync(2, 'npm warn deprecated it'); process.kill(process.pid, 'SIGKILL')`);
    await expect(new PackageManager(folder, program).install({ name: 'flow' })).rejects.toThrow('has ended with SIGKILL');
    rmSync(folder, { recursive: true });
});

test('an application that ends waits for no installation that hangs', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'packages-'));
    const program = join(folder, 'program.cjs');
    // Would run forever, so the test can pass only if the application does not wait for it.
    writeFileSync(program, 'setInterval(() => {}, 1000)');
    // With `-e` there is no script path in `argv`, so the folder and the program begin at index 1.
    const contents = `import { PackageManager } from './package-manager.ts'; void new PackageManager(...process.argv.slice(1)).install({ name: 'flow', version: '2.0.0' });`;
    // Bundled into one text, because `-e` code could not find the relative TypeScript import.
    const { outputFiles } = await build({ stdin: { contents, resolveDir: import.meta.dirname }, bundle: true, platform: 'node', write: false });
    const application = spawn(process.execPath, ['-e', outputFiles[0]!.text, folder, program], { stdio: 'ignore' });
    // Ends the application if it does hang and the test runs out of time.
    onTestFinished(() => void application.kill());
    await once(application, 'exit');
    // The copy shows that the change had begun and was not finished when the application ended.
    expect(existsSync(join(folder, '.before-change'))).toBe(true);
    rmSync(folder, { recursive: true });
});
