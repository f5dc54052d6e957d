/*
 * Takes a project through the full simulator, from its code to a running page. A build script
 * stands in a git repository that the test makes in a temporary folder, and git is led there by
 * variables in the environment. The script writes its own arguments and a count from a source file
 * into its output, so the frame and the console show what the application handed to it.
 */
import { execFileSync } from 'node:child_process';
import { cpSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { Application, until } from './application.ts';

const folder = mkdtempSync(join(tmpdir(), 'simulator-sources-'));
/**
 * Git replaces the start of a matching address with the temporary folder, so the one typed in
 * below, ending in "sources", becomes the subfolder of that name. Both names must agree.
 */
const application = new Application({
    DOCKER_FOLDER: join(folder, 'docker'),
    // The address in the settings leads to a repository of this test.
    GIT_CONFIG_COUNT: '1',
    GIT_CONFIG_KEY_0: `url.${folder}/.insteadOf`,
    GIT_CONFIG_VALUE_0: 'https://simulator.example/'
});
// The folder goes last, since the repository and the Docker folder of the application lie in it.
afterAll(async () => {
    await application.dispose();
    rmSync(folder, { recursive: true });
});

/** Its page must be able to fetch its module. */
const BUILD = `#!/bin/sh
mkdir -p build
echo "<html><head></head><body>$*<script src=index.js></script></body></html>" > build/index.html
echo "fetch('index.wasm').then(({ headers }) => console.warn('Module', headers.get('content-type'), { main: $(grep -c ui_init src/ui.h) }))" > build/index.js
: > build/index.wasm
`;

/**
 * Git hands on only what is committed, with the mode that lets the script run. The name and mail
 * are given here so that the commit needs no settings of the machine.
 */
function makeRepository(): void {
    const repository = join(folder, 'sources');
    mkdirSync(repository);
    writeFileSync(join(repository, 'build.sh'), BUILD, { mode: 0o755 });
    for (const args of [['init', '-q'], ['add', '.'], ['-c', 'user.name=Test', '-c', 'user.email=test@example.com', 'commit', '-qm', 'First']])
        execFileSync('git', args, { cwd: repository });
}

test('the code of a project becomes a page, once the address of the sources is set', async () => {
    makeRepository();
    const file = join(application.userData, 'thermostat.qel-project');
    cpSync('resources/projects/examples/LVGL/Thermostat/Thermostat.qel-project', file);
    const page = await application.start(file);
    await page.locator('canvas.lvgl-page-preview').waitFor();
    await page.keyboard.press('F7');
    await page.getByRole('button', { name: 'Open Settings' }).click();
    expect(await page.getByRole('button', { name: 'Clean All' }).count()).toBe(0);
    const address = page.getByLabel('Simulator repository');
    await address.fill('https://simulator.example/sources');
    await address.blur();

    await page.getByRole('tab', { name: 'thermostat' }).click();
    await page.getByRole('button', { name: 'Run in Full Simulator', exact: true }).click();
    const preview = page.frameLocator('iframe[title="LVGL Full Simulator"]').frameLocator('iframe');
    await preview.getByText('--lvgl=9.2.2 --display-width=480 --display-height=320').waitFor();
    const consoleLog = page.getByRole('log', { name: 'Console' });
    // The 1 is the number of lines in src/ui.h with "ui_init", counted during the build.
    await consoleLog.getByText('[WARN] Module application/wasm {"main":1}').waitFor();
    expect(await page.getByText('Preview may be out of date').count()).toBe(0);

    // The keys are those of the window, also while the page has the focus.
    await preview.getByText('--lvgl').click();
    // The frame goes meanwhile, and with it sometimes the browser's answer that the key was let go.
    page.keyboard.press('F7').catch(() => {});
    await page.locator('canvas.lvgl-page-preview').waitFor();
    await page.keyboard.press('F7');
    await preview.getByText('--lvgl').waitFor();
    // One line after two runs: those of the first must not pile up.
    await until(async () => (await consoleLog.innerText()).match(/Module/g)?.length === 1);
});
