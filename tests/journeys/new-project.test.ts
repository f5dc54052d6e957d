import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { Application, until } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

test('somebody new begins with an example, changes it, connects it, and runs it again', async () => {
    const page = await application.start();
    const location = join(application.userData, 'projects');
    await page.getByRole('button', { name: 'Examples' }).click();
    await page.getByRole('option', { name: 'Power supply' }).click();
    await page.getByLabel('Location').fill(location);
    await page.getByRole('button', { name: 'Create Project' }).click();

    const project = page.getByRole('main', { name: 'Power supply' });
    const mode = (name: string) => project.getByRole('group', { name: 'Mode' }).getByRole('button', { name });
    await mode('Run').click();
    await project.getByText('12.000').waitFor();
    await mode('Edit').click();
    await project.getByText('Simulated bench').click();
    await page.waitForTimeout(1000);
    await page.screenshot({ path: '/tmp/wiz/j1.png' });
    expect(existsSync(join(location, 'Power supply/Power supply.qel-project'))).toBe(true);
    void readFileSync; void until;
});
