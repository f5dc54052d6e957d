/*
 * Runs `printToPdf` with a real browser, where one is found, and with a shell script that fails in
 * its place. The first test reads page count and paper size from the raw PDF bytes. The second
 * follows what a dying browser writes to its error output into the message of the rejection.
 */
import { chmodSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { findBrowser } from './find-browser.ts';
import { printToPdf } from './print-to-pdf.ts';

const browser = findBrowser();

test.skipIf(!browser)('two prints at the same time each get their own pages, and no script of the content runs', async () => {
    const page = '<p style="break-after: page">page</p>';
    // If the script ran, it would empty the body, and the page counts below would not fit.
    const job = (pages: number, pageSize: string) => ({
        content: `${page.repeat(pages)}<script>document.body.innerHTML = ''</script>`,
        styleSheet: 'p { color: red }',
        options: { pageSize }
    });
    const [two, three] = await Promise.all([printToPdf(browser!.path, job(2, 'A4')), printToPdf(browser!.path, job(3, 'Letter'))]);
    const describe = (pdf: Uint8Array) => {
        const text = Buffer.from(pdf).toString('latin1');
        // `/Type /Pages`, the node of the page tree, must not count as a page. A4 is 8.27 by 11.69
        // inches, at 72 points each 595.44 by 841.68, cut to 595 and 841.
        return [text.slice(0, 5), text.match(/\/Type \/Page\b(?!s)/g)?.length, text.match(/\/MediaBox \[([^\]]*)/)?.[1]?.split(' ').map(Number).map(Math.trunc)];
    };
    expect(describe(two)).toEqual(['%PDF-', 2, [0, 0, 595, 841]]);
    expect(describe(three)).toEqual(['%PDF-', 3, [0, 0, 612, 792]]);
});

test.skipIf(process.platform === 'win32')('what a browser says that does not start is told', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'brivon-browser-'));
    const program = join(folder, 'browser');
    writeFileSync(program, '#!/bin/sh\necho "No usable sandbox!" >&2\nexit 1\n');
    chmodSync(program, 0o700);
    await expect(printToPdf(program, { content: '', styleSheet: '' })).rejects.toThrow('No usable sandbox!');
    rmSync(folder, { recursive: true });
});
