/*
 * Sends clicks and keys faster than dialogs come and go, and checks that each lands where the user
 * meant it. The tests run on Linux alone and share one application, one page and one pair of
 * hands, so what one opens it closes again before the next begins. Preparations go through
 * Playwright, while the input that matters goes through `hands`. Where the application has to be
 * slow, `standStill` is started without waiting, the input is sent meanwhile, and its promise is
 * awaited afterwards.
 */
import { mkdirSync, readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { Application } from './application.ts';
import { middleOf, QuickHands } from './quick-hands.ts';

/** What quick hands still do for something else, while a dialog comes or goes. */
describe.runIf(process.platform === 'linux')('quick hands', () => {
    const application = new Application();
    let page: Page;
    let hands: QuickHands;
    const button = (name: string) => page.getByRole('button', { name, exact: true });

    beforeAll(async () => {
        page = await application.start();
        hands = await QuickHands.on(page);
    });
    afterAll(async () => {
        // If the start failed there are no hands, and the application still has to be disposed of.
        hands?.rest();
        await application.dispose();
    });

    test('a double click opens a dialog, and presses nothing in it', async () => {
        await button('Open').click();
        const opener = button('Open Project');
        const dialog = page.getByRole('dialog');
        const close = dialog.getByRole('button', { name: 'Close' });
        await opener.click();
        // Both are measured while the dialog is open, as its button has no place otherwise.
        const [place, at] = [await middleOf(opener), await middleOf(close)];
        await close.click();
        // In many windows it opens so that its "Close" lies under the pointer.
        await page.addStyleTag({ content: `.file-dialog { translate: ${place[0] - at[0]}px ${place[1] - at[1]}px }` });
        // Listens in the capture phase, so a handler further down that stops the event can't hide
        // it.
        const presses = await page.evaluateHandle(() => {
            const heard: Event[] = [];
            addEventListener('pointerup', event => heard.push(event), true);
            return heard;
        });
        await hands.click(place, 2);
        // Both presses have to have arrived first. An open dialog after just one of them would
        // prove nothing.
        await expect.poll(() => presses.evaluate(heard => heard.length)).toBe(2);
        expect(await dialog.count()).toBe(1);
        await close.click();
        await dialog.waitFor({ state: 'detached' });
    });

    test('a note takes the keys that follow the button, also while its editor is on its way', async () => {
        await button('Instruments').click();
        await button('History').click();
        // Measured beforehand, since asking the page for it during the standstill would have to
        // wait.
        const place = await middleOf(button('Add Note'));
        const stands = application.standStill(300);
        await hands.click(place);
        await hands.type('What I saw');
        await stands;
        await page.locator('.ql-editor').getByText('What I saw', { exact: true }).waitFor();
        await button('OK').click();
        await page.locator('[data-history-item]').getByText('What I saw', { exact: true }).waitFor();
    });

    test('a new project takes its name at once', async () => {
        const name = page.getByRole('dialog', { name: 'New Project' }).getByLabel('Name');
        // Its code comes with the first one.
        await hands.press('Control+n');
        await name.waitFor();
        await hands.press('Escape');
        await name.waitFor({ state: 'detached' });
        // Not awaited, so that the typing follows while the dialog is still opening. The full name
        // in the field shows that no first letters were lost.
        void hands.press('Control+n');
        await hands.type('supply');
        await expect.poll(() => name.inputValue()).toBe('supply');
        await hands.press('Escape');
        await name.waitFor({ state: 'detached' });
    });

    test('who types on answers no question, and types into the dialog that he has asked for', async () => {
        // The project gets a folder of its own, so that its destination '../gui' would appear
        // directly in the user data folder, where it is looked for below.
        mkdirSync(join(application.userData, 'project'));
        const file = join(application.userData, 'project/a.qel-project');
        const build = { destinationFolder: '../gui', files: [{ fileName: 'main.c', template: 'built' }] };
        writeFileSync(file, JSON.stringify({ settings: { general: { projectType: 'firmware', projectVersion: 'v3' }, build }, userPages: [{ name: 'Main', width: 200, height: 100 }] }));
        await application.startAgain(file);
        const tab = page.getByRole('main', { name: 'a', exact: true });
        const description = tab.getByLabel('Description').first();
        const question = page.getByRole('alertdialog');
        const isAsked = () => question.waitFor();
        // The first text is typed before the question is there, and its line breaks would press a
        // focused button. The second begins when the question has appeared.
        for (const [text, begin] of [['go on\n and on\n', async () => {}], ['I go on', isAsked]] as const) {
            await hands.click(await middleOf(description));
            await hands.press('Control+b');
            await begin();
            await hands.type(text);
            await question.getByText('Build into').waitFor();
            expect(await page.evaluate(() => document.activeElement!.textContent)).toBe('No');
            await hands.click(await middleOf(question.getByRole('button', { name: 'No' })));
            await question.waitFor({ state: 'detached' });
        }
        expect(readdirSync(application.userData)).not.toContain('gui');

        // Who knows the question answers it at once.
        for (const answer of [['Enter'], ['Escape'], ['Tab', ' ']]) {
            await hands.press('Control+b');
            await isAsked();
            for (const key of answer) await hands.press(key);
            await question.waitFor({ state: 'detached' });
        }

        await hands.click(await middleOf(description));
        // Kept to show that nothing of the new name has gone into the field that had the focus.
        const before = await description.inputValue();
        const stands = application.standStill(500);
        await hands.press('Control+Shift+S');
        await hands.type('wanted\n');
        await stands;
        await expect.poll(() => readdirSync(join(application.userData, 'project'))).toContain('wanted.qel-project');
        // Looked up from the page, because `tab` is bound to the exact name 'a', and the project
        // is now called 'wanted'.
        expect(await page.getByLabel('Description').first().inputValue()).toBe(before);
    });
});
