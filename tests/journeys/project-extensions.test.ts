import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { Application } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

const inFolder = (name: string) => join(application.userData, name);

test('an extension that a project names adds actions to it; without one that is missing the project is still edited', async () => {
    mkdirSync(inFolder('extensions/lamps'), { recursive: true });
    writeFileSync(inFolder('extensions/lamps/package.json'), JSON.stringify({ name: 'lamps', version: '1.0.0', main: 'main.js', brivon: { 'node-module': true } }));
    writeFileSync(
        inFolder('extensions/lamps/main.js'),
        `module.exports = { qelFlowExtensionInit({ registerActionComponent }) { registerActionComponent({ name: 'Blink', inputs: [], outputs: [], properties: [] }); } };`
    );
    const blink = { type: 'lamps/Blink', left: 100, top: 100, width: 0, height: 0 };
    const project = {
        settings: { general: { projectVersion: 'v3', projectType: 'dashboard', extensions: [{ extensionName: 'lamps' }, { extensionName: 'horns' }] }, build: {} },
        userPages: [{ name: 'Main', left: 0, top: 0, width: 800, height: 480, components: [blink] }]
    };
    writeFileSync(inFolder('lights.qel-project'), JSON.stringify(project));

    const page = await application.start(inFolder('lights.qel-project'));
    await page.getByText('Install missing extension:').waitFor();
    await page.getByRole('listitem').filter({ hasText: 'horns' }).getByText('Unknown extension').waitFor();
    await page.getByRole('button', { name: 'Edit Project' }).click();
    await page.locator('.action-node', { hasText: 'Blink' }).waitFor();
    expect(await page.getByText('NOT FOUND').count()).toBe(0);

    await page.getByRole('button', { name: 'Settings' }).click();
    await page.getByRole('button', { name: 'Install', disabled: true }).and(page.getByTitle('Unknown extension', { exact: true })).waitFor();
});
