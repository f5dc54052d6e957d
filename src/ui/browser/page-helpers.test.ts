/*
 * Checks the page helpers in a real Chromium, since they depend on layout, selectors and XML
 * parsing of a browser. The helpers are bundled in memory and added as a script to one page, whose
 * markup is set once. The tests share that page and call the helpers inside `page.evaluate`, so
 * only plain results such as ids, numbers and rectangles come back to be compared.
 */
import { build } from 'esbuild';
import { type Browser, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type * as PageHelpers from './page-helpers.ts';

/**
 * Exists only in the page, as the global that the bundle defines. Callbacks of `page.evaluate` run
 * there and can't use variables of this module.
 */
declare const helpers: typeof PageHelpers;

let browser: Browser;
let page: Page;

beforeAll(async () => {
    const entryPoints = ['src/ui/browser/page-helpers.ts'];
    const { outputFiles } = await build({ entryPoints, bundle: true, write: false, format: 'iife', globalName: 'helpers' });
    browser = await chromium.launch({
        executablePath: process.env.BRIVON_BROWSER ?? '/usr/bin/chromium',
        args: ['--disable-quic', '--disable-background-networking', '--disable-component-update']
    });
    page = await browser.newPage();
    // The drawing is placed relative to the panel: it spans 140 to 170 across and 80 to 90 down,
    // so it sticks out of the panel (100 to 150 both ways) by 20 at the top and at the right.
    await page.setContent(`
        <div id="panel" class="MyPanel wide" style="position: absolute; left: 100px; top: 100px; width: 50px; height: 50px">
            <span style="display: none">hidden</span>
            <svg id="drawing" class="icon" style="position: absolute; left: 40px; top: -20px; width: 30px; height: 10px"></svg>
        </div>`);
    await page.addScriptTag({ content: outputFiles[0]!.text });
});
// The browser is undefined if the setup failed before the launch.
afterAll(() => browser?.close());

test('elements are found from inside', async () => {
    const found = await page.evaluate(() => {
        const drawing = document.getElementById('drawing')!;
        // A text node, which has no `closest` of its own: the search has to start at its parent.
        const text = document.querySelector('span')!.firstChild;
        return [
            helpers.closestByClass(drawing, 'Panel'),
            helpers.closestByClass(drawing, 'icon'),
            helpers.closestByClass(drawing, 'missing'),
            helpers.closestBySelector(text, '.wide'),
            helpers.closestBySelector(document, '.wide')
        ].map(element => element?.id);
    });
    // "Panel" is found as a part of "MyPanel". The document is no element and has no parent, so it
    // finds nothing.
    expect(found).toEqual(['panel', 'drawing', undefined, 'panel', undefined]);
    expect(await page.evaluate(() => ['wide', 'Panel', 'MyPanel'].map(name => helpers.hasClass(document.getElementById('panel')!, name)))).toEqual([true, false, true]);
});

test('rectangles hold what sticks out, but not what is hidden', async () => {
    const rects = await page.evaluate(() => {
        const panel = document.getElementById('panel')!;
        return [helpers.getBoundingClientRectIncludingChildNodes(panel), helpers.getBoundingClientRectOfChildNodes(panel)];
    });
    // Together they reach from 100 to 170 and from 80 to 150, hence 70 by 70. The hidden span
    // would pull left and top to 0 if its empty rectangle counted.
    expect(rects).toEqual([
        { left: 100, top: 80, width: 70, height: 70 },
        { left: 140, top: 80, width: 30, height: 10 }
    ]);
});

test('style sheets are added once, and XML is read with a byte-order mark', async () => {
    const result = await page.evaluate(() => {
        // The second address is ignored because the id is already taken, which leaves one link.
        for (const address of ['data:text/css,a{}', 'data:text/css,b{}']) helpers.addCssStylesheet('terminal', address);
        return [document.querySelectorAll('link').length, helpers.parseXmlString('\ufeff<a><b/></a>').querySelectorAll('b').length, helpers.parseXmlString('<a>').querySelectorAll('parsererror').length];
    });
    expect(result).toEqual([1, 1, 1]);
});
