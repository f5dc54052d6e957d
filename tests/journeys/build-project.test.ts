/*
 * Checks that a project builds to the same files whichever way the build is started, and that a
 * build asks before it touches what isn't its own. The projects are written into the application's
 * folder of user data, which is removed with it after each test. Output is compared by reading the
 * files back from the disk.
 */
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { buildCommands } from '../../src/build/node/cli.ts';
import { FIRMWARE_WITH_ODD_NAMES } from '../../src/build/node/testing/odd-names.ts';
import '../../src/main/node/project-parts.ts';
import { Application, until } from './application.ts';

const read = (path: string) => JSON.parse(readFileSync(path, 'utf8'));

/**
 * The project brings its screens, and the template for LVGL 9.0 the list of files to build from
 * them.
 */
function readLvglProject() {
    const project = read('tests/data/projects/watch-lvgl.qel-project');
    project.settings.build.files = read('resources/projects/templates/v0.23.0/LVGL-9.0.qel-project').settings.build.files;
    return project;
}

let application: Application;
beforeEach(() => {
    application = new Application();
});
afterEach(() => application.dispose());

// Projects are given as functions, so that each is read when its own test runs.
test.each([
    ['a firmware', () => FIRMWARE_WITH_ODD_NAMES],
    ['screens of LVGL, with images and fonts', readLvglProject],
    ['data of a device that is many years old', () => read('tests/data/old-versions/power-supply-version-1.qel-project')]
])('the Build button writes the same files as the commands: %s', async (_, makeProject) => {
    // The destination is relative to the project file, so each way of building gets a folder with
    // its own copy, and none can overwrite or borrow the output of another.
    const folders = ['button', 'option', 'command'].map(name => join(application.userData, name)) as [string, string, string];
    const [byButton, byOption, byCommand] = folders;
    const project = makeProject();
    const { destinationFolder } = project.settings.build;
    // Gives the content by file name, so a missing or additional file shows up as a difference
    // too. Base64 keeps bytes that aren't text comparable.
    const readOutput = (folder: string) =>
        Object.fromEntries(readdirSync(join(folder, destinationFolder)).map(name => [name, readFileSync(join(folder, destinationFolder, name), 'base64')]));
    for (const folder of folders) {
        mkdirSync(folder);
        writeFileSync(join(folder, 'a.qel-project'), JSON.stringify(project));
    }
    const page = await application.start(join(byButton, 'a.qel-project'));
    const toolbar = page.getByRole('toolbar', { name: 'Project' });
    await toolbar.getByRole('button', { name: 'Build', exact: true }).click();
    // A second start with this option builds and ends while the window stays open, and its exit
    // status tells the result.
    expect(await application.startAgain('--build-project', join(byOption, 'a.qel-project'))).toBe(0);
    // The command runs inside the test's own process, so what it logs would end up among the
    // results.
    vi.spyOn(console, 'log').mockReturnValue();
    expect(await buildCommands[0]!.run(join(byCommand, 'a.qel-project'))).toBe(0);
    const files = readOutput(byCommand);
    expect(readOutput(byOption)).toEqual(files);
    // The click doesn't wait for the build, unlike the other two ways, so its output is polled.
    await expect.poll(() => readOutput(byButton)).toEqual(files);
});

test('a build asks once before it writes beside its folder, and before it replaces what no build has written', async () => {
    const file = join(application.userData, 'project/a.qel-project');
    for (const folder of ['project', 'gui']) mkdirSync(join(application.userData, folder));
    // Seen from the folder project, this leads to gui next to it, outside the project's own
    // folder. The template has no placeholders, so the built file is exactly "built".
    const build = { destinationFolder: '../gui', files: [{ fileName: 'main.c', template: 'built' }] };
    writeFileSync(file, JSON.stringify({ settings: { general: { projectType: 'firmware', projectVersion: 'v3' }, build }, userPages: [] }));
    const target = join(application.userData, 'gui/main.c');
    writeFileSync(target, 'written by hand');
    const page = await application.start(file);
    const startBuild = () => page.getByRole('toolbar', { name: 'Project' }).getByRole('button', { name: 'Build', exact: true }).click();
    // Waits for the question before it clicks, so that a Yes can't go to another dialog that is
    // still open.
    const answer = async (question: string, name: string) => {
        await page.getByRole('alertdialog').getByText(question).waitFor();
        await page.getByRole('alertdialog').getByRole('button', { name, exact: true }).click();
    };
    await startBuild();
    await answer(`Build into "${join(application.userData, 'gui')}"?`, 'Yes');
    // The first build asks twice, for the folder and then for the file. A No to the second stops
    // it, and the file stays as it was.
    await answer('Replace a file?', 'No');
    await page.getByText('Nothing is written').waitFor();
    expect(readFileSync(target, 'utf8')).toBe('written by hand');
    await startBuild();
    // The folder was agreed to before, though nothing was written then. If that question came
    // again, this would wait in vain for the other one.
    await answer('Replace a file?', 'Yes');
    // The dialog closes before the file is sure to be written, so the content is polled.
    await until(() => readFileSync(target, 'utf8') === 'built');
});
