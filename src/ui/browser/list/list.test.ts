/*
 * Drives the lists of a gallery page in a real browser and judges them by what is drawn: rows
 * under a point, selected text, pixel positions. The page is opened once and shared, so scroll
 * positions, selection and added rows carry over from test to test. The order therefore matters:
 * the first test on unequal rows expects a view that still stands at its end.
 */
import type { Page } from 'playwright-core';
import { beforeAll, describe, expect, test } from 'vitest';
import { typeQuickly, useGallery } from '../testing/gallery-page.ts';

const openSection = useGallery();
let page: Page;
beforeAll(async () => {
    page = await openSection('lists');
});

test('100,000 rows scroll without a gap', async () => {
    const { gaps, drawn } = await page.evaluate(async () => {
        const list = document.querySelector('#many-list')!;
        list.scrollIntoView();
        const nextFrame = () => new Promise(requestAnimationFrame);
        let gaps = 0;
        for (let frame = 0; frame < 180; frame++) {
            // Ninety small steps cover 63,000 pixels, where neighbouring rows come in one after
            // another. The jumps of 40,000 that follow leave no drawn row in view, so all must be
            // drawn anew within a frame.
            list.scrollTop += frame < 90 ? 700 : 40_000;
            await nextFrame();
            const box = list.getBoundingClientRect();
            // Gaps show first at the edges, so the points lie 10 pixels inside the top and the
            // bottom.
            for (const y of [box.top + 10, box.bottom - 10])
                if (!document.elementFromPoint(box.left + 20, y)?.closest('[data-row]')) gaps++;
        }
        return { gaps, drawn: list.querySelectorAll('[data-row]').length };
    });
    expect(gaps).toBe(0);
    expect(drawn).toBeLessThan(100);
});

test('keys move the selection, beyond what is drawn too', async () => {
    const list = page.locator('#many-list [role=listbox]');
    const selected = () => list.locator('[aria-selected=true]').textContent();
    // The scrolling test left the list far down.
    await page.locator('#many-list').evaluate(element => (element.scrollTop = 0));
    await list.focus();
    // Each key starts from the row the one before it reached: Row 4 after one ArrowDown means that
    // Row 3 was selected, and PageDown from 4 to 14 is a page of ten. End and Home lead to rows
    // that were not in the document before.
    for (const [key, row] of [['ArrowDown', 4], ['PageDown', 14], ['End', 100_000], ['ArrowUp', 99_999], ['Home', 1]] as const) {
        await page.keyboard.press(key);
        expect(await selected()).toBe(`Row ${row}`);
        expect(await list.locator('[aria-selected=true]').isVisible()).toBe(true);
    }
    await typeQuickly(page, 'row 777');
    expect(await selected()).toBe('Row 777');
});

describe('rows of unequal height', () => {
    /** The first row in view and where it stands, and how far the end is. */
    const place = () =>
        page.locator('#unequal-rows').evaluate(box => {
            const top = box.getBoundingClientRect().top;
            // A row of which two pixels or fewer still show counts as scrolled out, so rounding
            // can't change which row is first.
            const row = [...box.querySelectorAll('[data-row]')].find(each => each.getBoundingClientRect().bottom > top + 2)!;
            const at = Math.round(row.getBoundingClientRect().top - top);
            return { text: row.textContent!.split('.')[0], at, toEnd: Math.round(box.scrollHeight - box.clientHeight - box.scrollTop) };
        });
    const press = (name: string) => page.getByRole('button', { name }).click();
    /** Scrolls, and waits until the rows that came into view are drawn and measured. */
    const scroll = (to: number, from: 'start' | 'here' = 'start') =>
        page.locator('#unequal-rows').evaluate(
            async (box, [to, from]) => {
                box.scrollTop = from === 'here' ? box.scrollTop + to : to;
                for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
            },
            [to, from] as const
        );

    test('a view at the end follows new rows and changed heights', async () => {
        expect((await place()).toEnd).toBe(0);
        await press('Add a newer one');
        await press('Change heights');
        expect((await place()).toEnd).toBe(0);
        expect(await page.getByText('Entry 300.').isVisible()).toBe(true);
    });

    test('it does so too when it becomes lower before an earlier scroll event comes', async () => {
        // The browser limits this to the largest possible offset, which is the end.
        await scroll(1e9);
        const changeHeight = (by: number) =>
            page.locator('#unequal-rows').evaluate((box, by) => {
                // Lowering the box by 60 leaves scrollTop as it is, so the end is suddenly 60
                // pixels away. The scroll event follows in the same task, before layout observers
                // can run, and must not pass for the reader leaving the end.
                (box as HTMLElement).style.height = `${(box as HTMLElement).offsetHeight + by}px`;
                box.dispatchEvent(new Event('scroll'));
            }, by);
        await changeHeight(-60);
        await expect.poll(async () => (await place()).toEnd).toBe(0);
        // Later tests get the box at its former height.
        await changeHeight(60);
    });

    test('everywhere else the first row in view stays where it is', async () => {
        for (const top of [3000, 0]) {
            await scroll(top);
            // Taken once for all three changes, so small shifts can't add up unnoticed: together
            // they may come to one pixel.
            const { text, at } = await place();
            for (const change of ['Add older ones', 'Replace newer by older ones', 'Add a newer one']) {
                await press(change);
                const now = await place();
                expect(now.text, change).toBe(text);
                expect(Math.abs(now.at - at), change).toBeLessThanOrEqual(1);
            }
        }
    });

    // Rows above the view count with an estimated height until they are drawn. When the real one
    // differs, the scroll offset has to make up for it, or the content jumps.
    test('scrolling up through rows not measured yet moves by what the reader asked for', async () => {
        await scroll(8000);
        for (let step = 0; step < 30; step++) {
            const before = await place();
            // The full stop keeps "Entry 30" from matching "Entry 300" too.
            const row = page.locator('#unequal-rows [data-row]').filter({ hasText: `${before.text}.` });
            const top = (await row.boundingBox())!.y;
            await scroll(-90, 'here');
            // Scrolling up by 90 moves a row down by 90: one at 200 has to end between 288 and
            // 292.
            expect(Math.abs((await row.boundingBox())!.y - top - 90)).toBeLessThanOrEqual(2);
        }
    });
});
