import { existsSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { zipSync } from 'fflate';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Application, until } from './application.ts';

/* Files as a stranger may write them, opened and looked at. */

let application: Application;
beforeEach(() => {
    application = new Application();
});
afterEach(() => application.dispose());

const makeProject = (components: object[], more: object = {}) => ({
    settings: { general: { projectType: 'dashboard', projectVersion: 'v3' }, build: { files: [] } },
    userPages: [{ name: 'Main', left: 0, top: 0, width: 800, height: 600, components, connectionLines: [] }],
    ...more
});

test('a dashboard from elsewhere runs nothing until the user has agreed, and is known from then on', async () => {
    const trace = join(application.userData, 'trace');
    const project = makeProject([
        { objID: 'start', type: 'StartActionComponent', left: 0, top: 0 },
        { objID: 'run', type: 'ExecuteCommandActionComponent', left: 0, top: 90, command: '"touch"', arguments: JSON.stringify([trace]) }
    ]);
    project.userPages[0]!.connectionLines.push({ source: 'start', output: '@seqout', target: 'run', input: '@seqin' } as never);
    const write = (name: string, content: string | Uint8Array) => {
        writeFileSync(join(application.userData, name), content);
        return join(application.userData, name);
    };
    const foreign = write('foreign.qel-dashboard', zipSync({ 'foreign.qel-project': Buffer.from(JSON.stringify(project)) }));

    let page = await application.start(foreign);
    await page.getByRole('button', { name: 'Run Dashboard' }).waitFor();
    // A dashboard that was built here needs no question. When its command has run, the other one would have, too.
    expect(await application.startAgain('--build-project', write('own.qel-project', JSON.stringify(project)))).toBe(0);
    await application.startAgain(join(application.userData, 'own.qel-dashboard'));
    await until(() => existsSync(trace));
    rmSync(trace);
    await page.getByRole('tab', { name: 'foreign' }).click();
    await page.getByRole('button', { name: 'Run Dashboard' }).click();
    await until(() => existsSync(trace));
    rmSync(trace);
    await application.kill();
    page = await application.start();
    await until(() => existsSync(trace));
    expect(await page.getByRole('button', { name: 'Run Dashboard' }).count()).toBe(0);
});
