/*
 * Runs the application against a small HTTP server that plays the online catalog. The server hands
 * out what lies in the folder "online" of the user data and looks there anew at each request, so
 * publishing means writing a file. The test loads the catalog, installs version 1.0 from it, fails
 * to replace that with a 2.0 from the disk, and uninstalls. Application, server and page are made
 * afresh before each test and shared with the helpers.
 */
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { writeZip } from '../../src/base/node/zip-writer.ts';
import { Application } from './application.ts';

let application: Application;
let catalog: Server;
let page: Page;

beforeEach(async () => {
    application = new Application();
    mkdirSync(join(application.userData, 'online'));
    catalog = createServer(({ url = '' }, response) => {
        const path = join(application.userData, 'online', url);
        response.writeHead(existsSync(path) ? 200 : 404).end(existsSync(path) ? readFileSync(path) : '');
    });
    // Port 0 lets the system pick a free one. The test asks catalog.address() for it, which is
    // known only once the server listens.
    await new Promise<void>(resolve => catalog.listen(0, '127.0.0.1', resolve));
    page = await application.start();
    await page.getByRole('button', { name: 'Extensions', exact: true }).click();
});
afterEach(async () => {
    catalog.close();
    await application.dispose();
});

/** Puts a package where the online catalog is, and answers the catalog's entry for it. */
async function publish(version: string, code: string) {
    const description = { id: 'curves', name: 'Curves', version, brivon: { main: 'main.js' } };
    const file = join(application.userData, 'online', `curves-${version}.zip`);
    await writeFiles(file, { 'package.json': description, 'main.js': code });
    // Taken from the finished archive, so it has to come after the writing. The entry repeats the
    // description of the package, and its download is a bare file name, relative to the catalog.
    const sha256 = createHash('sha256').update(readFileSync(file)).digest('hex');
    return { file, entry: { ...description, extensionType: 'measurement-functions', download: `curves-${version}.zip`, sha256 } };
}

async function writeFiles(zipPath: string, files: Record<string, unknown>) {
    // Text goes in as it is, all else as JSON: code stays code, and a description becomes a
    // package.json.
    await writeZip(zipPath, Object.entries(files).map(([name, data]) => ({ name, data: typeof data === 'string' ? data : JSON.stringify(data) })));
}

/** Known by its name alone, as those of projects are. */
const LAMPS = { name: 'lamps', version: '1.0.0', extensionType: 'pext', brivon: { 'node-module': true } };

const choose = async (entry: string) => {
    await page.getByTitle('Actions').click();
    await page.getByRole('menuitem', { name: entry }).click();
};
const button = (name: string) => page.getByRole('button', { name, exact: true });
const told = (text: string) => page.getByText(text, { exact: true }).waitFor();

test('an extension from an online catalog works until it is uninstalled, whatever comes in between', async () => {
    const { entry } = await publish('1.0', 'export default { measurementFunctions: [] };');
    await writeFiles(join(application.userData, 'online', 'catalog.zip'), { 'catalog.json': [entry, LAMPS] });
    writeFileSync(join(application.userData, 'online', 'catalog-version.json'), '{"lastModified":"2026-05-01T00:00:00Z"}');
    await choose('Choose Catalog...');
    await page.getByLabel('Address').fill(`http://127.0.0.1:${(catalog.address() as AddressInfo).port}`);
    await button('OK').click();
    await told('The latest extensions catalog successfully downloaded.');
    await button('Project Editor Extensions').click();
    await page.getByText('lamps').first().waitFor();
    await button('Measurement Extensions').click();
    await button('Install').click();
    await told('Extension "Curves" installed.');

    // The same id with a higher version, installed from the disk and not from the catalog. Its
    // code fails while it loads, because it requires "fs".
    const { file } = await publish('2.0', "module.exports = { read: require('fs').readFileSync };");
    await choose('Install Extension');
    await page.getByRole('textbox', { name: 'Name' }).fill(file);
    await page.getByRole('dialog').getByRole('button', { name: 'Open', exact: true }).click();
    await page.getByText('The older version 1.0 is already installed.').waitFor();
    await button('OK').click();
    await page.getByText('Cannot find module "fs"').waitFor();
    // After the failed update 1.0 must still be in place, both in what the page shows and in the
    // folder on the disk.
    expect(await page.getByRole('combobox').inputValue()).toBe('1.0');
    const folder = join(application.userData, 'extensions', 'curves');
    expect(readFileSync(join(folder, 'package.json'), 'utf8')).toContain('"1.0"');

    await button('Uninstall').click();
    await button('Yes').click();
    await told('Extension "Curves" uninstalled');
    expect(existsSync(folder)).toBe(false);
    await button('Install').waitFor();
});
