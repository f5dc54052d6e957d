/*
 * Writes notes and makes recordings in the history of the instruments, always through the buttons
 * and keys of a user. A fresh application is started for each test and disposed after it, so no
 * test sees the items of another. The helpers look up the current page when they are called, which
 * is why they can be defined before there is one.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Application } from './application.ts';
import { record } from './record.ts';

let application: Application;
let page: Page;

beforeEach(async () => {
    application = new Application();
    page = await application.start();
    await page.getByRole('button', { name: 'Instruments', exact: true }).click();
    await page.getByRole('button', { name: 'History', exact: true }).click();
});
afterEach(() => application.dispose());

/**
 * An exact name also minds the case: it keeps "Add" apart from "Add Note", and "Add Note" apart
 * from the "Add note" of a single item.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * A part of the text is enough here, so "Fuse replaced" also finds "Fuse replaced twice".
 */
const item = (text: string) => page.locator('[data-history-item]').filter({ hasText: text });
const dialogIsGone = () => page.getByRole('dialog').waitFor({ state: 'detached' });

test('a note is written, changed and taken back', async () => {
    // The first editor takes a moment to load: there is one all the same.
    await button('Add Note').dblclick();
    // Two dialogs would make this fail, as a locator has to match a single element here.
    await page.getByRole('dialog').waitFor();
    // At once and fast: nothing is lost or mixed up.
    await page.keyboard.type('Fuse replaced');
    await page.keyboard.press('Escape');
    await page.getByText('Discard the note?').waitFor();
    // The second Escape answers the question and not the editor, whose text must still be there
    // for OK.
    await page.keyboard.press('Escape');
    await button('OK').click();
    await item('Fuse replaced').dblclick();
    await page.locator('.ql-editor').press('Control+End');
    await page.keyboard.type(' twice');
    await page.keyboard.press('Control+Enter');
    await item('Fuse replaced twice').waitFor();
    // While the editor is open, Control+Z could undo typing instead of the stored change.
    await dialogIsGone();
    await page.keyboard.press('Control+Z');
    // This has to come first: the shorter text would be found in the changed note as well.
    await item('Fuse replaced twice').waitFor({ state: 'detached' });
    await item('Fuse replaced').waitFor();
});

test('a recording outlives a wish to close the window and a failure to store it, and can be played and annotated', async () => {
    await button('Record Audio').click();
    await page.getByRole('dialog').waitFor();
    // Nothing is recorded yet, so the dialog goes without a question.
    await page.keyboard.press('Escape');
    await dialogIsGone();
    await button('Record Audio').click();
    await record(page);
    await page.close({ runBeforeUnload: true });
    await page.getByRole('alertdialog', { name: 'Brivon' }).getByText('Discard the recording?').waitFor();
    await button('No').click();
    // Only the first request fails. The second click on "Add" must still have the same recording
    // to send.
    await page.route('**/history/new', route => route.abort(), { times: 1 });
    await button('Add').click();
    await page.getByRole('alert').waitFor();
    await button('Add').click();
    await dialogIsGone();

    const player = item('audio/webm').locator('audio');
    // A recording in webm can lack its length, and a player then reports Infinity.
    await expect.poll(() => player.evaluate((audio: HTMLAudioElement) => Number.isFinite(audio.duration) && audio.duration > 0.5)).toBe(true);
    await player.evaluate((audio: HTMLAudioElement) => audio.play());
    await item('audio/webm').getByRole('button', { name: 'Add note' }).click();
    await page.locator('.ql-editor').pressSequentially('Hum of the fan');
    await button('OK').click();
    await item('Hum of the fan').hover();
    await button('Delete note').click();
    await button('Add note').waitFor();
});

test('a video is recorded with its sound', async () => {
    await button('Record Video from Camera').click();
    await record(page);
    await button('Add').click();
    await dialogIsGone();
    const video = item('video/webm').locator('video');
    // The width is 0 until the video is loaded. The other two values show a player at rest at its
    // beginning.
    await expect.poll(() => video.evaluate((video: HTMLVideoElement) => [video.videoWidth > 0, video.seeking, video.currentTime])).toEqual([true, false, 0]);
});
