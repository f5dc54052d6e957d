import { cpSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { Application } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

test('a dashboard runs: widgets show and change what its flow knows', async () => {
    const file = join(application.userData, 'widgets.qel-project');
    cpSync(join(import.meta.dirname, '../data/projects/widgets-dashboard.qel-project'), file);
    const page = await application.start(file);
    await page.locator('.run-modes button', { hasText: 'Run' }).click();
    const text = page.locator('.text-widget', { hasText: 'Level is' });
    await expect.poll(() => text.textContent()).toBe('Level is 40, burn in 042');

    await page.getByRole('slider').first().fill('70');
    await expect.poll(() => text.textContent()).toContain('Level is 70');
    await page.getByRole('button', { name: 'Reset' }).click();
    await expect.poll(() => page.getByRole('spinbutton').inputValue()).toBe('10');
    await page.getByRole('textbox').first().press('End');
    await page.keyboard.type(' again');
    await expect.poll(() => text.textContent()).toBe('Level is 10, burn in 042 again');
    await page.getByLabel('4 wires').check();
    await expect.poll(() => page.getByRole('combobox').inputValue()).toBe('2');
});
