import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, expect, test, vi } from 'vitest';
import '../../src/actions/common/actions-part.ts';
import { buildCommands } from '../../src/build/node/cli.ts';
import { FIRMWARE_WITH_ODD_NAMES } from '../../src/build/node/testing/odd-names.ts';
import '../../src/lvgl-widgets/common/lvgl-widgets-part.ts';
import '../../src/widgets/common/widgets-part.ts';
import { Application, until } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

const readOutput = (folder: string) => Object.fromEntries(readdirSync(join(folder, 'out')).map(name => [name, readFileSync(join(folder, 'out', name), 'base64')]));

test('the Build button writes the same files as the command', async () => {
    const [one, other] = ['one', 'other'].map(name => join(application.userData, name)) as [string, string];
    for (const folder of [one, other]) {
        mkdirSync(folder);
        writeFileSync(join(folder, 'a.qel-project'), JSON.stringify(FIRMWARE_WITH_ODD_NAMES));
    }
    const page = await application.start(join(one, 'a.qel-project'));
    const toolbar = page.getByRole('toolbar', { name: 'Project' });
    await toolbar.getByRole('button', { name: 'Build', exact: true }).click();
    // It is written last.
    await until(() => existsSync(join(one, 'out/.qel-project-build')));
    if (process.env.SHOT) {
        await page.getByRole('tab', { name: 'Output' }).click();
        await page.screenshot({ path: process.env.SHOT });
    }
    vi.spyOn(console, 'log').mockReturnValue();
    expect(await buildCommands[0]!.run(join(other, 'a.qel-project'))).toBe(0);
    expect(readOutput(one)).toEqual(readOutput(other));
});
