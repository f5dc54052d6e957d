/*
 * Runs `pdfToPng` in a real browser, since it needs a canvas and the reader's worker. The setup
 * bundles the function into a temporary folder and answers the page's requests from disk, so no
 * server is needed. Each check then writes a small PDF as text, has the page draw it, and compares
 * the picture's size and one pixel.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'esbuild';
import { type Browser, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { findBrowser } from '../../node/desktop/find-browser.ts';

/**
 * Without a browser the test is skipped and the setup returns early, so the teardown must cope
 * with unset variables.
 */
const found = findBrowser();
let folder: string;
let browser: Browser;
let page: Page;

beforeAll(async () => {
    if (!found) return;
    folder = mkdtempSync(join(tmpdir(), 'pdf-'));
    // The bundle's entry puts the function on `globalThis`, because code run by `page.evaluate`
    // can't see a module's exports.
    await build({
        stdin: { contents: `import { pdfToPng } from './pdf-to-png.ts'; globalThis.pdfToPng = pdfToPng;`, resolveDir: import.meta.dirname },
        outfile: join(folder, 'page.js'),
        bundle: true,
        format: 'esm'
    });
    browser = await chromium.launch({ executablePath: found.path });
    page = await browser.newPage();
    await page.route('http://brivon.localhost/**', route => {
        const { pathname } = new URL(route.request().url());
        if (pathname === '/') return route.fulfill({ contentType: 'text/html', body: '<!doctype html><script type="module" src="/page.js"></script>' });
        // Every other path gets the worker script. Its path is relative, so the tests must run
        // from the folder that holds `node_modules`.
        const file = pathname === '/page.js' ? join(folder, 'page.js') : 'node_modules/pdfjs-dist/build/pdf.worker.min.mjs';
        return route.fulfill({ contentType: 'text/javascript', body: readFileSync(file) });
    });
    await page.goto('http://brivon.localhost/');
});

afterAll(async () => {
    await browser?.close();
    if (folder) rmSync(folder, { recursive: true });
});

/** A page with a red square in its lower right corner. */
function pdfDocument(width: number, height: number): string {
    // PDF counts from the lower left corner: at a width of 595 the square reaches from 545 to 595,
    // and up from 0 to 50.
    const drawing = `1 0 0 rg ${width - 50} 0 50 50 re f`;
    return `%PDF-1.4
1 0 obj <</Type /Catalog /Pages 2 0 R>> endobj
2 0 obj <</Type /Pages /Kids [3 0 R] /Count 1>> endobj
3 0 obj <</Type /Page /Parent 2 0 R /MediaBox [0 0 ${width} ${height}] /Contents 4 0 R>> endobj
4 0 obj <</Length ${drawing.length}>> stream
${drawing}
endstream endobj
trailer <</Root 1 0 R>>`;
}

/** The picture's size and the colour of its last pixel. */
const draw = (pdf: string) =>
    page.evaluate(async text => {
        const { pdfToPng } = globalThis as unknown as { pdfToPng(pdf: Uint8Array): Promise<string> };
        const image = new Image();
        image.src = await pdfToPng(new TextEncoder().encode(text));
        await image.decode();
        const canvas = new OffscreenCanvas(image.width, image.height);
        const context = canvas.getContext('2d')!;
        context.drawImage(image, 0, 0);
        return [image.width, image.height, ...context.getImageData(image.width - 2, image.height - 2, 1, 1).data];
    }, pdf);

test.skipIf(!found)('the first page is drawn whole, 640 pixels wide', async () => {
    // 640 * 842 / 595 is 905.7, rounded down to 905. The pixel is red only if the page's lower
    // right corner is in the picture.
    expect(await draw(pdfDocument(595, 842))).toEqual([640, 905, 255, 0, 0, 255]);
    expect(await draw(pdfDocument(1280, 720))).toEqual([640, 360, 255, 0, 0, 255]);
    await expect(draw('no document')).rejects.toThrow('InvalidPDF');
});
