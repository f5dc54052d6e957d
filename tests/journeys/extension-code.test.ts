/*
 * Puts three extensions into the user data folder before the application starts, then drops two
 * files on its window and watches the page. The two working extensions write each offer into the
 * document body, so the text there shows who was asked, about what and in which order. The same
 * two add tools to the history. The third throws in its init, which has to show up where
 * extensions are managed.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, expect, test } from 'vitest';
import { Application } from './application.ts';

const application = new Application();
afterEach(() => application.dispose());

/** Writes down, on the page, which files it is offered, and takes those with its own ending. */
const extension = (id: string) => `export default {
    handleDragAndDropFile: async (path, { activeTab }) => {
        document.body.append('[${id} ' + path + ' ' + activeTab.id + ']');
        if (path.endsWith('.second') && '${id}' === 'first') throw new Error('first knows no such file');
        return path.endsWith('.${id}');
    },
    activityLogTools: [
        ({ store }) => '${id} of ' + store.storeName,
        { id: 'count', icon: 'material:bolt', title: 'Tool of ${id}', isEnabled: ({ selection }) => !selection.length, handler: () => { throw new Error('Not now'); } }
    ]
};`;

test('extensions are offered dropped files by their real path, one after another, and add tools to histories', async () => {
    const inFolder = (name: string) => join(application.userData, name);
    for (const id of ['first', 'second']) {
        mkdirSync(inFolder(`extensions/${id}`), { recursive: true });
        writeFileSync(inFolder(`extensions/${id}/package.json`), JSON.stringify({ id, version: '1.0', brivon: { main: 'main.js' } }));
        writeFileSync(inFolder(`extensions/${id}/main.js`), extension(id));
    }
    // The parent folder exists since the loop above, so no recursive option is needed. This one
    // throws in init, which must not keep the other two from their work.
    mkdirSync(inFolder('extensions/broken'));
    writeFileSync(inFolder('extensions/broken/package.json'), JSON.stringify({ id: 'broken', name: 'Broken', version: '1.0', brivon: { main: 'main.js' } }));
    writeFileSync(inFolder('extensions/broken/main.js'), "export default { init() { throw new Error('No licence'); } };");
    // The space and the letter outside ASCII would come out changed if the path were passed on in
    // URL encoding.
    const files = ['a b.first', 'ü.second'].map(inFolder);
    for (const file of files) writeFileSync(file, 'content');

    const page = await application.start();
    await page.getByRole('tab', { name: 'Home' }).waitFor();
    const session = await page.context().newCDPSession(page);
    const data = { items: [], files, dragOperationsMask: 1 };
    for (const type of ['dragEnter', 'dragOver', 'drop'] as const) await session.send('Input.dispatchDragEvent', { type, x: 400, y: 400, data });
    // The first takes its own file, so the second is not asked about that one. For the other file
    // the first throws after it has written its entry, and the second is asked all the same: three
    // entries, not two or four.
    const offered = `[first ${files[0]} home][first ${files[1]} home][second ${files[1]} home]`;
    await expect.poll(() => page.evaluate(() => document.body.textContent)).toContain(offered);

    await page.getByText('first knows no such file').waitFor();

    await page.getByRole('button', { name: 'Instruments', exact: true }).click();
    await page.getByRole('button', { name: 'History', exact: true }).click();
    await page.getByText('first of activityLog').waitFor();
    await page.getByRole('button', { name: 'Tool of second' }).click();
    await page.getByText('Not now').waitFor();

    // One that fails when it starts says so where it is managed.
    await page.getByRole('tab', { name: 'Home' }).click();
    await page.getByRole('button', { name: 'Extensions', exact: true }).click();
    await page.getByRole('button', { name: 'Measurement Extensions' }).click();
    await page.getByText('Broken').first().click();
    await page.getByRole('alert').getByText("This extension can't be used: No licence").waitFor();
});
