import { spawn } from 'node:child_process';
import { type Browser, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll } from 'vitest';

/** For tests of views: starts the gallery once for a test file and opens its sections in a real browser. */
export function useGallery(): (section: string) => Promise<Page> {
    let address: string;
    let browser: Browser;
    let server: ReturnType<typeof spawn>;

    beforeAll(async () => {
        server = spawn(process.execPath, ['scripts/gallery.mjs'], { stdio: ['ignore', 'pipe', 'inherit'] });
        address = await new Promise((resolve, reject) => {
            let text = '';
            server.stdout!.on('data', chunk => {
                text += chunk;
                const found = /http:\S+/.exec(text);
                if (found) resolve(found[0]);
            });
            server.once('exit', code => reject(new Error(`The gallery ended with status ${code}.`)));
        });
        browser = await chromium.launch({
            executablePath: process.env.BRIVON_BROWSER ?? '/usr/bin/chromium',
            args: ['--disable-quic', '--disable-background-networking', '--disable-component-update']
        });
    }, 60_000);

    afterAll(async () => {
        await browser?.close();
        server?.kill();
    });

    return async section => {
        const page = await browser.newPage({ viewport: { width: 1100, height: 900 } });
        page.on('pageerror', error => {
            throw error;
        });
        await page.goto(`${address}?only#${section}`);
        return page;
    };
}
