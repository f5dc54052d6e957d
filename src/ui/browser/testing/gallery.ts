/*
 * Runs the gallery's server as a child process and a headless browser beside it, for tests that
 * need real pages. The server's output tells the address, which each opened page then visits;
 * `close` ends both.
 */
import { spawn } from 'node:child_process';
import { chromium, type Page } from 'playwright-core';

export interface Gallery {
    /** Opens a section, by its id, in a page of its own. */
    open(section: string): Promise<Page>;
    close(): Promise<void>;
}

/** Builds and serves the gallery, and starts a browser for it. */
export async function startGallery(): Promise<Gallery> {
    const server = spawn(process.execPath, ['scripts/gallery.mjs'], { stdio: ['ignore', 'pipe', 'inherit'] });
    const address = await new Promise<string>((resolve, reject) => {
        let text = '';
        server.stdout.on('data', chunk => {
            text += chunk;
            const found = /http:\S+/.exec(text);
            if (found) resolve(found[0]);
        });
        // Rejects only if the server ends before it has told its address. Later the promise is
        // settled, so the exit that `close` causes has no effect.
        server.once('exit', code => reject(new Error(`The gallery ended with status ${code}.`)));
    });
    const browser = await chromium.launch({
        executablePath: process.env.BRIVON_BROWSER ?? '/usr/bin/chromium',
        args: ['--disable-quic', '--disable-background-networking', '--disable-component-update']
    });
    return {
        async open(section) {
            const page = await browser.newPage({ viewport: { width: 1100, height: 900 } });
            // An error that the page doesn't catch is thrown again in this process, rather than
            // staying unnoticed in the browser.
            page.on('pageerror', error => {
                throw error;
            });
            await page.goto(`${address}?only#${section}`);
            return page;
        },
        async close() {
            await browser.close();
            server.kill();
        }
    };
}
