import { cpSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { Application } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

const example = (name: string) => {
    const file = join(application.userData, `${name}.qel-project`);
    cpSync(join(import.meta.dirname, `../data/projects/${name}-dashboard.qel-project`), file);
    return file;
};

test('flows run programs and scripts, with comments beside them', async () => {
    const page = await application.start(example('programs'));
    await page.locator('.run-modes button', { hasText: 'Edit' }).waitFor();
    const run = () => page.locator('.run-modes button:visible', { hasText: 'Run' }).click();
    await run();
    await page.getByText('From a program').waitFor();
    await page.getByText('Python: 42').waitFor();
    await application.startAgain(example('data'));
    await page.getByText('CSVParse').first().waitFor();
    // A comment is written where it stands, and folds to its title.
    await page.getByText('The columns go').click();
    await page.locator('.ql-editor').press('Control+End');
    await page.keyboard.type(' Numbers too.');
    await page.locator('.action-node', { hasText: 'From a table to values' }).getByText('From').dblclick();
    await page.getByText('in their order').waitFor({ state: 'detached' });
    await page.keyboard.press('Control+z');
    await page.getByText('in their order. Numbers too.').waitFor();
    await run();
    await page.getByText('Sum: 4.5').waitFor();
    expect(application.output).not.toContain('Error');
});
