/*
 * Exercises the user interface kit in its gallery: sections and themes, dialogs, floating panels,
 * field lists, menus, popups, file dialogs, toasts and the drawing of long texts. Tests open a
 * gallery section and act on it by keyboard or mouse, then look at focus, counts and positions.
 * Many checks after a key press read the state once without waiting, so they also demand that the
 * kit reacts at once. Where an action or a toast runs on timers, the page's clock is stopped first
 * and then moved on by the test.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { useGallery } from '../../src/ui/browser/testing/gallery-page.ts';

/** Every test has a page of its own: what one that ran out of time still does is not seen by the others. */
const open = useGallery();

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * An input has no text content, so its value is given instead. For a button with neither, such as
 * one with just an icon, the result is empty.
 */
const focused = (page: Page) => page.evaluate(() => document.activeElement?.textContent || (document.activeElement as HTMLInputElement).value);

/** Presses a button as someone does who has no mouse, and waits until what it opens has the focus. */
async function openByKey(page: Page, name: string): Promise<void> {
    await button(page, name).focus();
    await page.keyboard.press('Enter');
    await page.waitForFunction(() => document.activeElement?.closest('[role=dialog], [role=menu]'));
}

/** What takes a while goes on only when `page.clock` says so, however long the test takes to look. */
async function holdTime({ clock }: Page): Promise<void> {
    // The clock has to be replaced before it can be stopped. The stop lies 3,600,000 ms, one hour,
    // ahead, so that it cannot be in the past by the time the page handles it. Timers set from
    // then on wait for resume or runFor.
    await clock.install();
    await clock.pauseAt(Date.now() + 3_600_000);
}

test('every section of the gallery is drawn in both themes without an error', async () => {
    const page = await open('icons');
    const { origin } = new URL(page.url());
    await page.goto(origin);
    const sections = await page.$$eval('[data-section]', links => links.map(link => (link as HTMLElement).dataset.section!));
    // An empty list would let the loops below pass without looking at anything.
    expect(sections.length).toBeGreaterThan(10);
    for (const theme of ['light', 'dark']) {
        await page.goto(`${origin}/?theme=${theme}`);
        for (const section of sections) {
            await page.locator(`[data-section="${section}"]`).click();
            // Waiting for the mark keeps the count below from being made on the section that was
            // open before.
            await page.locator(`[data-section="${section}"][aria-current]`).waitFor();
            expect(await page.locator('.gallery-content section').count(), section).toBeGreaterThan(0);
        }
    }
}, 60_000);

test('a dialog keeps the focus, answers to keys and gives the focus back', async () => {
    const page = await open('dialogs');
    await openByKey(page, 'Dialog');
    const dialog = page.getByRole('dialog', { name: 'Rename instrument' });
    await expect.poll(() => focused(page)).toBe('Bench supply');
    // Five presses go once round the dialog and end at the field they began from. The empty entry
    // stands for a stop that has no text to compare, so only the key is pressed there.
    for (const next of ['Open another', 'Cancel', 'OK', '', 'Bench supply']) {
        await page.keyboard.press('Tab');
        if (next) expect(await focused(page)).toBe(next);
    }
    // A click beside all fields takes the keys from nobody.
    await dialog.locator('.dialog-footer').click({ position: { x: 5, y: 5 } });
    expect(await focused(page)).toBe('Bench supply');
    await page.keyboard.press('Escape');
    // The count is taken once, without waiting, so the dialog must be gone as soon as Escape is
    // handled.
    expect(await dialog.count()).toBe(0);
    expect(await focused(page)).toBe('Dialog');

    // No button is focused by the test here: Enter opens the dialog again only because the focus
    // really went back.
    await page.keyboard.press('Enter');
    await expect.poll(() => focused(page)).toBe('Bench supply');
    // Time is stopped only after the dialog is open, so that the action started by Enter cannot
    // end before the checks are made.
    await holdTime(page);
    await page.keyboard.press('Enter');
    // Nothing can close the dialog until its action ends.
    expect(await dialog.getByRole('button', { name: 'OK' }).isDisabled()).toBe(true);
    await page.keyboard.press('Escape');
    expect(await dialog.count()).toBe(1);
    await page.clock.resume();
    await expect.poll(() => dialog.count()).toBe(0);
    expect(await focused(page)).toBe('Dialog');
});

test('a dialog over another one is moved and leaves the lower one out of reach', async () => {
    const page = await open('dialogs');
    await openByKey(page, 'Dialog');
    await button(page, 'Open another').click();
    const dialogs = page.locator('form.dialog');
    await expect.poll(() => dialogs.count()).toBe(2);
    // Elements come in document order, the lower dialog first. The rectangles are turned into
    // plain objects because a DOM object cannot be handed from the page to the test as it is.
    const [lower, upper] = await dialogs.evaluateAll(elements => elements.map(element => element.getBoundingClientRect().toJSON()));
    expect([upper.left - lower.left, upper.top - lower.top]).toEqual([70, 70]);
    // Two dialogs share a single backdrop, so the page is not darkened twice.
    expect(await page.locator('.dialog-backdrop').count()).toBe(1);
    expect(await dialogs.evaluateAll(elements => elements.map(element => element.closest('[inert]') !== null))).toEqual([true, false]);
    // Held a little longer, the key still closes one dialog only.
    for (const _ of [1, 2]) await page.keyboard.down('Escape');
    // Up to this release the key counted as held, which made the second press a repeat of the
    // first.
    await page.keyboard.up('Escape');
    await expect.poll(() => dialogs.count()).toBe(1);
    expect(await focused(page)).toBe('Open another');
});

test('keys stay in the dialog when what had the focus loses it', async () => {
    const page = await open('dialogs');
    // The listener sits on the document and notes the keys that get past an open dialog. What
    // comes back is a handle to the live array, so the last line of the test reads everything
    // noted in between.
    const keysBelow = await page.evaluateHandle(() => {
        const keys: string[] = [];
        document.addEventListener('keydown', event => keys.push(event.key));
        return keys;
    });
    await button(page, 'Dialog').click();
    const ok = page.getByRole('dialog').getByRole('button', { name: 'OK' });
    await holdTime(page);
    // The button pressed here is disabled while the action runs and thereby loses the focus. The
    // letter typed next must still not reach the page below.
    await ok.click();
    expect(await ok.isDisabled()).toBe(true);
    await page.keyboard.press('a');
    await page.clock.resume();
    await expect.poll(() => page.getByRole('dialog').count()).toBe(0);

    await button(page, 'Information').click();
    const notice = page.getByRole('alertdialog');
    await notice.waitFor();
    // Unlike the press beside an ordinary dialog, this one must not close the notice. Otherwise
    // the letter would reach the page and turn up in the noted keys.
    await page.mouse.click(5, 600);
    await page.keyboard.press('a');
    // Right after a letter, Enter belongs to a text. A click ends that.
    await page.mouse.click(5, 600);
    await page.keyboard.press('Enter');
    expect(await notice.count()).toBe(0);
    expect(await keysBelow.jsonValue()).toEqual([]);
});

test('the key that opened a question does not answer it while it is held', async () => {
    const page = await open('dialogs');
    await button(page, 'Question').focus();
    await page.keyboard.down('Enter');
    const question = page.getByRole('alertdialog');
    await question.waitFor();
    // A second press without a release arrives as a repeat of the held key. Neither it nor the
    // release may answer the question; that takes the fresh press further down.
    await page.keyboard.down('Enter');
    await page.keyboard.up('Enter');
    expect(await question.count()).toBe(1);
    await page.keyboard.press('Enter');
    expect(await question.count()).toBe(0);
});

test('a press beside a dialog closes it, but not the second one of a double click that opened it', async () => {
    const page = await open('dialogs');
    const dialog = page.getByRole('dialog');
    // The first click opens the dialog, and the second then falls on the area beside it, where a
    // single press would close it.
    await button(page, 'Dialog').dblclick();
    await expect.poll(() => dialog.count()).toBe(1);
    await page.mouse.click(5, 600);
    expect(await dialog.count()).toBe(0);
});

test('a floating panel reopens where it was left', async () => {
    const page = await open('dialogs');
    // Opens the panel and tells where it appears. It is called before the drag and after a reload,
    // so the place has to outlive the page.
    const place = async () => {
        await button(page, 'Modeless panel').click();
        const { x, y } = (await page.getByRole('dialog', { name: 'Notes' }).boundingBox())!;
        return { x, y };
    };
    const first = await place();
    // The panel is taken 60 to the right and 15 below its corner and let go at 20 and 75. That
    // moves it by 20 - 60 = -40 and 75 - 15 = 60, the shift expected at the end.
    await page.mouse.move(first.x + 60, first.y + 15);
    await page.mouse.down();
    await page.mouse.move(first.x + 20, first.y + 75, { steps: 3 });
    await page.mouse.up();
    await page.getByRole('dialog', { name: 'Notes' }).getByRole('button', { name: 'Close' }).click();
    await page.reload();
    expect(await place()).toEqual({ x: first.x - 40, y: first.y + 60 });
});

test('the header of a floating panel stays within reach', async () => {
    const page = await open('dialogs');
    const panel = page.getByRole('dialog', { name: 'Notes' });
    await button(page, 'Modeless panel').click();
    const { x, y } = (await panel.boundingBox())!;
    // The grip is one pixel below the upper edge, so a panel that simply followed the pointer to
    // -200 would leave the window with its whole header. The Close button can be pressed only if
    // it did not.
    await page.mouse.move(x + 60, y + 1);
    await page.mouse.down();
    await page.mouse.move(x + 60, -200, { steps: 3 });
    await page.mouse.up();
    await panel.getByRole('button', { name: 'Close' }).click();

    // The window is now much smaller than when the panel was last placed, so the remembered place
    // has to be fitted in again.
    await page.setViewportSize({ width: 300, height: 200 });
    await button(page, 'Modeless panel').click();
    await panel.getByRole('button', { name: 'Close' }).click();
    expect(await panel.count()).toBe(0);
});

test('an untouched field with a unit keeps its exact value, a wrong one is refused', async () => {
    const page = await open('field-list-dialog');
    await openByKey(page, 'Fields');
    const frequency = page.getByRole('dialog').getByLabel('Frequency');
    // The field shows a rounded text for 1234567. Reading that text back would give 1234570, so
    // the result checked at the end tells whether an untouched field keeps its number.
    expect(await frequency.inputValue()).toBe('1.23457MHz');
    await frequency.fill('abc');
    await page.keyboard.press('Enter');
    expect(await page.getByRole('dialog').getByRole('alert').textContent()).toBe('Invalid value.');
    await button(page, 'OK').click();
    // A refused OK leads the user back to the field at fault, with the wrong text still in it.
    expect(await focused(page)).toBe('abc');
    await page.keyboard.press('Escape');

    await openByKey(page, 'Fields');
    // Without the stop, the first of the five parts could be over before the test looks for it.
    await holdTime(page);
    await page.keyboard.press('Enter');
    await page.getByText('Sending part 1 of 5…').waitFor();
    await page.clock.resume();
    await expect.poll(() => page.locator('.toast').textContent()).toContain('"frequency":1234567,');
});

test('Abort stops a long OK and leaves the dialog open', async () => {
    const page = await open('field-list-dialog');
    await openByKey(page, 'Fields');
    await holdTime(page);
    await button(page, 'OK').click();
    await button(page, 'Abort').click();
    await page.clock.resume();
    // Time runs again, so an action that had not really stopped would go on to show its next part.
    await expect.poll(() => page.getByText('Sending part').count()).toBe(0);
    expect(await page.getByRole('dialog').count()).toBe(1);
    expect(await button(page, 'OK').isEnabled()).toBe(true);
});

test('a dialog that cannot be drawn tells why and blocks nothing', async () => {
    const page = await open('field-list-dialog');
    await button(page, 'With a fault').click();
    // The second message comes from the code that asked for the dialog, which shows that it was
    // not left waiting.
    await expect.poll(() => page.locator('.toast-content').allTextContents()).toEqual(['There is no "limits".', 'The caller goes on.']);
    // A backdrop left over from the failed dialog would catch this click.
    await button(page, 'Fields').click();
    expect(await page.getByRole('dialog').count()).toBe(1);
});

test('a menu is used by keyboard alone', async () => {
    const page = await open('buttons-and-actions');
    await openByKey(page, 'Context menu');
    // Each of the two presses of ArrowRight opens a submenu, which makes three menus with the
    // first one. The letter picks an entry by its beginning, and End goes to the last one.
    for (const key of ['ArrowDown', 'a', 'ArrowRight', 'End', 'ArrowRight', 'ArrowDown']) await page.keyboard.press(key);
    expect(await focused(page)).toBe('Top');
    expect(await page.getByRole('menu').count()).toBe(3);
    await page.keyboard.press('ArrowLeft');
    // ArrowLeft closes just the innermost menu and returns to the entry that it belongs to.
    expect(await focused(page)).toContain('More');
    await page.keyboard.press('ArrowRight');
    await page.keyboard.press('ArrowDown');
    await page.keyboard.press('Enter');
    expect(await page.getByRole('menu').count()).toBe(0);
    expect(await focused(page)).toBe('Context menu');
});

test('the button that opened a menu closes it', async () => {
    const page = await open('buttons-and-actions');
    // The same button is pressed twice: the first press leaves one menu, the second none. A menu
    // that closed on the press and opened again on the click would still be there.
    for (const menus of [1, 0]) {
        await button(page, 'Add').click();
        expect(await page.getByRole('menu').count()).toBe(menus);
    }
});

test('a popup closes by Escape and by a press anywhere else', async () => {
    const page = await open('headers-and-labels');
    const popup = page.getByText('Closes at the next press outside.');
    for (const close of [() => page.keyboard.press('Escape'), () => page.mouse.click(5, 5)]) {
        await button(page, 'Popup').click();
        // A press inside must leave the popup open, so it is tried before each way of closing.
        await popup.click();
        await close();
        await expect.poll(() => popup.count()).toBe(0);
    }
});

test('a file is found, opened and saved by keyboard alone', async () => {
    const page = await open('file-dialogs');
    // The locator is evaluated anew at every use, so it means the newest toast at that moment.
    const toast = page.locator('.toast').last();
    await openByKey(page, 'Open files');
    // The letter selects the folder that begins with it, and Enter goes into it.
    for (const key of ['m', 'Enter']) await page.keyboard.press(key);
    await expect.poll(() => page.getByLabel('Folder', { exact: true }).inputValue()).toBe('/home/Measurements');
    await page.keyboard.press('Backspace');
    await expect.poll(() => page.getByLabel('Folder', { exact: true }).inputValue()).toBe('/home');
    // The full stop matters: the folder also holds "sweep 2.csv", which "sweep" alone would fit as
    // well.
    await page.keyboard.type('sweep.');
    await page.keyboard.press('Enter');
    await expect.poll(() => toast.textContent()).toContain('{"canceled":false,"filePaths":["/home/sweep.csv"]}');

    await openByKey(page, 'Save file');
    await page.getByRole('listbox').focus();
    for (const key of ['d', 'Enter']) await page.keyboard.press(key);
    await expect.poll(() => page.getByLabel('Folder', { exact: true }).inputValue()).toBe('/home/Documents');
    await page.keyboard.press('Backspace');
    await expect.poll(() => page.getByLabel('Folder', { exact: true }).inputValue()).toBe('/home');
    await page.getByLabel('Name').focus();
    await page.keyboard.press('Escape');

    await openByKey(page, 'Save file');
    await page.getByLabel('Name').waitFor();
    await expect.poll(() => focused(page)).toBe('sweep.csv');
    // No extension is typed, yet the question must name the complete file, "sweep 2.csv".
    await page.keyboard.type('sweep 2');
    await page.keyboard.press('Enter');
    const question = page.getByRole('alertdialog');
    expect(await question.textContent()).toContain('"sweep 2.csv" already exists.');
    await question.getByRole('button', { name: 'Replace' }).click();
    await expect.poll(() => toast.textContent()).toContain('"/home/sweep 2.csv"');
});

test('toasts close by themselves, but not under the pointer', async () => {
    const page = await open('toasts-and-loaders');
    // The clock is stopped before the toasts appear, so that their time is counted by the steps
    // below and not by the speed of the test.
    await holdTime(page);
    await button(page, 'Info').click();
    await button(page, 'Error').click();
    const toasts = page.locator('.toast');
    expect(await toasts.evaluateAll(all => all.map(each => each.classList[1]))).toEqual(['toast-info', 'toast-error']);
    // Under the pointer both toasts outlast 5000 ms. With the pointer away, one is gone after 3000
    // ms more and the other after another 2500 ms, so they do not all leave together.
    await toasts.first().hover();
    await page.clock.runFor(5000);
    expect(await toasts.count()).toBe(2);
    await page.mouse.move(300, 500);
    await page.clock.runFor(3000);
    expect(await toasts.count()).toBe(1);
    await page.clock.runFor(2500);
    expect(await toasts.count()).toBe(0);
});

test.each([
    [1440, 900],
    [1024, 700],
    [720, 450]
])('messages cover nothing that can be pressed in a dialog, in a window of %i by %i pixels', async (width, height) => {
    const page = await open('dialogs');
    await page.setViewportSize({ width, height });
    // The page is loaded at its plain address first. From there the sections are changed by their
    // links, so that the messages made in one are still there in the next.
    await page.goto(new URL(page.url()).origin);
    await page.locator('[data-section="toasts-and-loaders"]').click();
    await button(page, 'Many').click();
    await page.locator('[data-section="dialogs"]').click();
    for (const name of ['Dialog', 'Large', 'Modal panel']) {
        await openByKey(page, name);
        const pressed = page.locator('[aria-modal]').locator('button, input');
        // Guards against a pattern that finds nothing, with which the loop below would check
        // nothing.
        expect(await pressed.count()).toBeGreaterThan(2);
        // A trial click makes all the checks of a real one, among them that the pointer would hit
        // the element itself, but does not press. A message lying over the button lets it run out
        // of time.
        for (const each of await pressed.all()) await each.click({ trial: true, timeout: 20_000 });
        await page.keyboard.press('Escape');
        await page.locator('[aria-modal]').waitFor({ state: 'detached' });
    }
    // They are still there, and can be closed.
    await button(page, 'Close all').click();
    await expect.poll(() => page.locator('.toast').count()).toBe(0);
});

test.each([
    ['Inter Variable', '](b)'],
    ['JetBrains Mono Variable', '-']
])('a long text of nothing but signs is drawn in time: %s', async (font, sign) => {
    const page = await open('icons');
    // The font is loaded first, because otherwise the text would be measured in a substitute.
    // Reading the height forces the layout, so the call ends only when the whole text has been
    // laid out, and a layout that is too slow runs into the time limit. The first sample is 4 x
    // 60,000 = 240,000 characters long.
    const height = page.evaluate(
        async ([font, text]) => {
            await document.fonts.load(`12px "${font}"`);
            const element = document.createElement('p');
            Object.assign(element.style, { fontFamily: font, width: '100px' });
            element.textContent = text!;
            document.body.append(element);
            return element.offsetHeight;
        },
        [font, sign.repeat(60_000)]
    );
    // In a column 100 pixels wide such a text must wrap into many lines. A small height would mean
    // that it was not laid out in full.
    expect(await height).toBeGreaterThan(1000);
});
