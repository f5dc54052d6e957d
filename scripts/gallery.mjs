// Shows every piece of the kit in each of its states: serves the gallery page of the build on this machine alone.
//   npm run gallery                       prints the address and serves until it is stopped
//   npm run gallery -- --shot FOLDER      saves a picture of every section, light and dark, and ends
//   npm run gallery -- --shot FOLDER icons dialogs      only of these sections
import { mkdirSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import { extname, join, resolve } from 'node:path';
import { buildIfChanged, loadSource, root } from './setup.mjs';

const TYPES = { '.js': 'text/javascript', '.css': 'text/css', '.svg': 'image/svg+xml', '.png': 'image/png', '.woff2': 'font/woff2', '.bin': 'application/octet-stream', '.wasm': 'application/wasm' };
const PAGE =
    '<!doctype html><html lang="en"><meta charset="utf-8"><title>Gallery</title>' +
    '<link rel="stylesheet" href="/gallery.css"><body spellcheck="false"><div id="Brivon_Content"></div>' +
    '<script type="module" src="/gallery.js"></script>';

const SMALL = { width: 1100, height: 300 };

const folder = join(root, 'out/pages');
await buildIfChanged();

const server = createServer(async (request, response) => {
    const { pathname } = new URL(request.url, 'http://localhost');
    if (pathname === '/') return response.writeHead(200, { 'Content-Type': 'text/html' }).end(PAGE);
    const type = TYPES[extname(pathname)];
    const body = type && (await readFile(join(folder, pathname)).catch(() => undefined));
    if (body) response.writeHead(200, { 'Content-Type': type }).end(body);
    else response.writeHead(404).end();
});
await new Promise(ready => server.listen(0, '127.0.0.1', ready));
const address = `http://127.0.0.1:${server.address().port}/`;

const [option, target, ...wanted] = process.argv.slice(2);
if (option === '--shot' && target) {
    await shoot(resolve(target), wanted);
    process.exit();
}
console.log(`The gallery is at ${address}`);

async function shoot(target, wanted) {
    const { chromium } = await import('playwright-core');
    const { findBrowser } = await loadSource('src/platform/node/desktop/find-browser.ts');
    const browser = await chromium.launch({
        executablePath: findBrowser()?.path,
        args: ['--disable-quic', '--disable-background-networking', '--disable-component-update']
    });
    const page = await browser.newPage({ viewport: SMALL });
    page.on('pageerror', error => console.error(error));
    await page.goto(address);
    const ids = await page.$$eval('[data-section]', links => links.map(link => link.dataset.section));
    mkdirSync(target, { recursive: true });
    for (const id of wanted.length > 0 ? wanted : ids) {
        for (const theme of ['light', 'dark']) {
            const show = async () => {
                await page.goto('about:blank');
                await page.goto(`${address}?theme=${theme}&only#${id}`);
                await page.evaluate(() => document.fonts.ready);
                await page.waitForTimeout(250);
            };
            const save = name => page.screenshot({ path: join(target, `${name}-${theme}.png`) });
            await show();
            // The page grows with its content, so that one picture holds the whole section.
            const height = await page.$eval('.gallery-content', content => content.scrollHeight);
            await page.setViewportSize({ ...SMALL, height });
            await save(id);
            await page.setViewportSize({ width: 900, height: 560 });
            const openers = await page.$$eval('[data-opens]', elements => elements.map(element => element.dataset.opens));
            for (const opener of openers) {
                await show();
                await page.click(`[data-opens="${opener}"] button`);
                await page.waitForTimeout(350);
                await save(`${id}-${opener.toLowerCase().replaceAll(' ', '-')}`);
            }
            await page.setViewportSize(SMALL);
        }
    }
    await browser.close();
    console.log(`The pictures are in ${target}`);
}
