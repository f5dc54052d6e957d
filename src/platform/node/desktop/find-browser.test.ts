/*
 * Checks the order in which a browser is chosen and the messages for when there is none. Platform,
 * environment and programs are made up for each case, so what is installed on the computer that
 * runs the tests plays no part.
 */
import { expect, test } from 'vitest';
import { findBrowser, missingBrowserMessage, missingDisplayMessage } from './find-browser.ts';

/**
 * The paths given last are the only programs that exist in a case; PATH merely names the folders
 * to search.
 */
const on = (platform: NodeJS.Platform, environment: NodeJS.ProcessEnv, ...programs: string[]) => ({
    platform,
    environment,
    home: '/home/me',
    isProgram: (path: string) => programs.includes(path)
});

test.each([
    ['the named one before any other', on('linux', { BRIVON_BROWSER: '/my/browser', PATH: '/bin' }, '/bin/chromium', '/my/browser'), '/my/browser'],
    ['the named one on the PATH', on('linux', { BRIVON_BROWSER: 'google-chrome', PATH: '/a:/b' }, '/a/chromium', '/b/google-chrome'), '/b/google-chrome'],
    ['none in place of a named one that is missing', on('linux', { BRIVON_BROWSER: '/my/browser', PATH: '/bin' }, '/bin/chromium'), undefined],
    ['Chromium before the others, wherever it stands on the PATH', on('linux', { PATH: '/a:/b' }, '/a/google-chrome', '/b/chromium'), '/b/chromium'],
    ['a usual place', on('darwin', {}, '/home/me/Applications/Google Chrome.app/Contents/MacOS/Google Chrome'), '/home/me/Applications/Google Chrome.app/Contents/MacOS/Google Chrome'],
    ['nothing', on('linux', { PATH: '/bin' }), undefined]
])('finds %s', (_, surroundings, path) => {
    // Rows that expect no browser compare undefined with undefined here.
    expect(findBrowser(surroundings)?.path).toBe(path);
});

test('says what is missing and how to go on', () => {
    expect(missingBrowserMessage(on('linux', {}))).toContain('sudo apt install chromium');
    expect(missingBrowserMessage(on('linux', { BRIVON_BROWSER: '/my/browser' }))).toContain('"/my/browser"');
    expect(missingDisplayMessage(on('linux', {}))).toContain('--serve');
    // A Wayland display is enough by itself, without DISPLAY.
    expect(missingDisplayMessage(on('linux', { WAYLAND_DISPLAY: 'wayland-0' }))).toBeUndefined();
});
