import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '../../src/actions/common/actions-part.ts';
import { buildCommands } from '../../src/build/node/cli.ts';
import { FIRMWARE_WITH_ODD_NAMES } from '../../src/build/node/testing/odd-names.ts';
import '../../src/lvgl-widgets/common/lvgl-widgets-part.ts';
import { provideLvglConverter } from '../../src/pages/common/fonts/lvgl/convert.ts';
import { convertHere } from '../../src/pages/node/fonts/convert-lvgl-font.ts';
import '../../src/widgets/common/widgets-part.ts';
import { Application, until } from './application.ts';

provideLvglConverter(convertHere);

const read = (path: string) => JSON.parse(readFileSync(path, 'utf8'));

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

test.each([
    ['a firmware', () => FIRMWARE_WITH_ODD_NAMES],
    ['screens of LVGL, with images and fonts', readLvglProject]
])('the Build button writes the same files as the command: %s', async (_, makeProject) => {
    const [one, other] = ['one', 'other'].map(name => join(application.userData, name)) as [string, string];
    const project = makeProject();
    const { destinationFolder } = project.settings.build;
    const readOutput = (folder: string) =>
        Object.fromEntries(readdirSync(join(folder, destinationFolder)).map(name => [name, readFileSync(join(folder, destinationFolder, name), 'base64')]));
    for (const folder of [one, other]) {
        mkdirSync(folder);
        writeFileSync(join(folder, 'a.qel-project'), JSON.stringify(project));
    }
    const page = await application.start(join(one, 'a.qel-project'));
    const toolbar = page.getByRole('toolbar', { name: 'Project' });
    await toolbar.getByRole('button', { name: 'Build', exact: true }).click();
    // It is written last.
    await until(() => existsSync(join(one, destinationFolder, '.qel-project-build')));
    if (process.env.SHOT) {
        await page.getByRole('tab', { name: 'Output' }).click();
        await page.screenshot({ path: process.env.SHOT });
    }
    vi.spyOn(console, 'log').mockReturnValue();
    expect(await buildCommands[0]!.run(join(other, 'a.qel-project'))).toBe(0);
    expect(readOutput(one)).toEqual(readOutput(other));
});
