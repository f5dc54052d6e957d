/*
 * Drives the notes section of the gallery in a real browser, with real keys and clicks, and
 * compares the outcome with the stored list of operations. Editors are judged by the JSON in their
 * hidden output element, the read-only note by its DOM. Before each test the section is opened and
 * the page has settled, since keys typed too early would go elsewhere.
 */
import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { useGallery } from '../testing/gallery-page.ts';

const openSection = useGallery();
let page: Page;
beforeEach(async () => {
    page = await openSection('notes');
    // The fields that take the first keys have gone.
    await expect.poll(() => page.locator('.rich-text-area > textarea').count()).toBe(0);
});

/**
 * Without exact, Playwright would also accept names that merely contain this one, in any case of
 * letters.
 */
const region = (name: string) => page.getByRole('region', { name, exact: true });
/**
 * textContent also reads hidden elements. While the output is still empty, JSON.parse throws, so
 * call this only once something has been written.
 */
const written = async (name: string) => JSON.parse((await region(name).locator('output').textContent())!);

test('what the user writes and formats is the stored list of operations', async () => {
    const area = region('New').getByRole('textbox', { name: 'Note' });
    await area.click();
    await page.keyboard.type('Output at ');
    await region('New').getByTitle('Bold').click();
    await page.keyboard.type('5 V');
    // The second click ends the bold text; otherwise the line break and what follows would carry
    // the attribute too.
    await region('New').getByTitle('Bold').click();
    await page.keyboard.press('Enter');
    await region('New').getByTitle('Link').click();
    await page.keyboard.type('example.com');
    await page.keyboard.press('Enter');
    expect(await written('New')).toEqual([
        { insert: 'Output at ' },
        { insert: '5 V', attributes: { bold: true } },
        { insert: '\n' },
        { insert: 'https://example.com', attributes: { link: 'https://example.com' } },
        { insert: '\n' }
    ]);
});

test('everything in a stored note survives an edit, and nothing in it acts', async () => {
    const before = await written('Being written');
    const area = region('Being written').getByRole('textbox', { name: 'Note' });
    // The note holds a video and a javascript: link, which could show up as these two kinds of
    // element.
    expect(await area.locator('iframe, [href^=javascript]').count()).toBe(0);
    await area.focus();
    // With the caret at the very start, the typed text joins the first operation instead of making
    // one of its own.
    await page.keyboard.press('Control+Home');
    await page.keyboard.type('New: ');
    const after = await written('Being written');
    expect(after[0]).toEqual({ insert: 'New: Ripple at full load' });
    const kept = JSON.stringify(after);
    // The first operation was changed by typing and is checked above. Cutting off the outer quotes
    // or braces lets a text be found even where it has merged with its neighbour: "12 mV" is
    // looked for as 12 mV, a picture as its key and value. Attributes are not compared here.
    for (const { insert } of before.slice(1)) expect(kept).toContain(JSON.stringify(insert).slice(1, -1));
});

test('a note to be read has no link that acts in the page and no foreign content', async () => {
    // The note has three addresses that could become links. Of these the data sheet keeps its
    // link, the video turns into one, and the javascript: address gives no anchor at all, as one
    // without href would add a null to the list.
    const view = region('Read-only');
    expect(await view.locator('a').evaluateAll(links => links.map(link => link.getAttribute('href')))).toEqual([
        'https://example.com/sheet',
        'https://example.com/video'
    ]);
    expect(await view.locator('img').count()).toBe(1);
    expect(await view.locator('iframe').count()).toBe(0);
});

test('Tab goes on to the next field', async () => {
    const area = region('New').getByRole('textbox', { name: 'Note' });
    await area.focus();
    // The key must leave the text for the last button of the toolbar rather than change the
    // indent.
    await page.keyboard.press('Shift+Tab');
    expect(await page.evaluate(() => document.activeElement?.getAttribute('title'))).toBe('Clear formatting');
});

test('what is pasted from a page or a spreadsheet keeps its cells, and can be read on a note', async () => {
    const area = region('New').getByRole('textbox', { name: 'Note' });
    await area.click();
    // This function runs inside the page, where DataTransfer and ClipboardEvent exist; it can't
    // see variables of the test, so the markup is built within it.
    await area.evaluate(element => {
        const clipboardData = new DataTransfer();
        // The first cell spans two rows, so the second row must start with an empty cell. The two
        // paragraphs of one cell must join to "1 A DC", as a cell is a single line. "Sum" spans
        // two columns and so needs an empty cell after it. Plain black on white is to be dropped,
        // while red and yellow stay. The web picture becomes a link with its alt text, and the one
        // from a local file leaves nothing.
        const html = `<table><tr><th rowspan="2">U</th><th>I</th></tr><tr><td><p>1 A</p><p>DC</p></td></tr><tr><td colspan="2">Sum</td></tr></table>
            <p style="color: #000; background-color: white">Seen <span style="color: red">late</span>, <span style="background: yellow">once</span></p>
            <p><img src="https://example.com/a.png" alt="Setup"><img src="file:///C:/a.png"></p>`;
        clipboardData.setData('text/html', html);
        // A made-up event must bubble to reach listeners further up, and be cancelable for
        // preventDefault to work.
        element.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }));
    });
    const [first, second] = [{ table: '1' }, { table: '2' }];
    // Equal neighbours merge: the end of the "Sum" cell and the empty cell after it are one
    // '\n\n'.
    expect(await written('New')).toEqual([
        { insert: 'U' },
        { insert: '\n', attributes: first },
        { insert: 'I' },
        { insert: '\n', attributes: first },
        { insert: '\n', attributes: second },
        { insert: '1 A DC' },
        { insert: '\n', attributes: second },
        { insert: 'Sum' },
        { insert: '\n\n', attributes: { table: '3' } },
        { insert: 'Seen ' },
        { insert: 'late', attributes: { color: 'red' } },
        { insert: ', ' },
        { insert: 'once', attributes: { background: 'yellow' } },
        { insert: '\n' },
        { insert: 'Setup', attributes: { link: 'https://example.com/a.png' } },
        { insert: '\n' }
    ]);
});

test('what is copied from a note is the same in another one', async () => {
    // Selects the contents of the note alone, without the property list around it.
    await region('Read-only').locator('.rich-text').evaluate(element => getSelection()!.selectAllChildren(element));
    await page.keyboard.press('Control+C');
    await region('New').getByRole('textbox', { name: 'Note' }).focus();
    await page.keyboard.press('Control+V');
    const pieces: { insert: unknown; attributes?: object }[] = await written('New');
    // Keeps the attributes of formatted line ends, in order, and drops everything else. The code
    // block was stored with true and arrives as "plain", which counts as the same format.
    expect(pieces.flatMap(({ insert, attributes }) => (insert === '\n' && attributes ? attributes : []))).toEqual([
        { header: 2 },
        { list: 'ordered' },
        { list: 'ordered' },
        { list: 'bullet', indent: 1 },
        { blockquote: true },
        { 'code-block': 'plain' },
        { table: '1' },
        { table: '1' },
        { table: '2' },
        { table: '2' }
    ]);
});
