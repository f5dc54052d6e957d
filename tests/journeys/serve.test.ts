import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { type Browser, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Application } from './application.ts';

const application = new Application();
const cookies: (string | undefined)[] = [];
const foreignServer = createServer((request, response) => {
    cookies.push(request.headers.cookie);
    response.setHeader('content-type', 'text/html').end('<title>Foreign</title>');
});
let browser: Browser;
let page: Page;
let address: URL;

beforeAll(async () => {
    await new Promise<void>(resolve => foreignServer.listen(0, '127.0.0.1', resolve));
    browser = await chromium.launch({ executablePath: process.env.BRIVON_BROWSER ?? '/usr/bin/chromium', args: ['--disable-background-networking'] });
    page = await (await browser.newContext()).newPage();
    address = new URL(await application.serve());
    await page.goto(address.href);
}, 60_000);
afterAll(async () => {
    foreignServer.close();
    await browser?.close();
    await application.dispose();
});

test('the application opens in the user\'s own browser, by an address that works once', async () => {
    await page.getByRole('menubar').waitFor();
    expect(page.url()).toBe(`${address.origin}/`);
    await page.getByRole('tab', { name: 'Home' }).waitFor();
    const second = await page.context().newPage();
    expect((await second.goto(address.href))!.status()).toBe(403);
    await second.close();
});

test.each(['127.0.0.1', 'brivon.localhost'])('a page of another program in the same browser, on %s, reaches nothing', async host => {
    const foreign = await page.context().newPage();
    await foreign.goto(`http://${host}:${(foreignServer.address() as AddressInfo).port}/`);
    const succeeded = await foreign.evaluate(async origin => {
        const attempts: Record<string, () => unknown> = {
            read: () => fetch(`${origin}/start.js`, { credentials: 'include' }),
            'run code': () => import(`${origin}/pages/home.js`),
            connect: () => new Promise((resolve, reject) => Object.assign(new WebSocket(`${origin.replace('http', 'ws')}/messages`), { onopen: resolve, onerror: reject })),
            'load a script': () => new Promise((resolve, reject) => document.head.append(Object.assign(document.createElement('script'), { src: `${origin}/start.js`, onload: resolve, onerror: reject }))),
            'look into a frame': async () => {
                const frame = Object.assign(document.createElement('iframe'), { src: origin });
                await new Promise(resolve => document.body.append(Object.assign(frame, { onload: resolve })));
                return frame.contentWindow!.document.title;
            },
            'look into a window': async () => {
                const opened = open(origin)!;
                await new Promise(resolve => setTimeout(resolve, 300));
                return opened.document.title;
            }
        };
        const succeeded = [];
        for (const [name, attempt] of Object.entries(attempts)) {
            try {
                await attempt();
                succeeded.push(name);
            } catch {
                continue;
            }
        }
        return succeeded;
    }, address.origin);
    expect(succeeded).toEqual([]);
    expect(cookies.filter(Boolean)).toEqual([]);
});

test('a further start leaves it running', async () => {
    expect(await application.startAgain('--serve')).toBe(1);
    expect(application.output).toContain('Brivon is running already.');
    expect(await application.startAgain()).toBe(0);
    await page.reload();
    await page.getByRole('menubar').waitFor();
});
