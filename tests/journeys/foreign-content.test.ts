/*
 * Puts a page of an extension into the application and checks what that page can and can't do to
 * the window around it. Before each test a new application gets the extension in its folder, is
 * started, adds an instrument and connects it to the page. The tests then run code inside the
 * page's frame, or click and type there, and look at the effect from outside: opened links,
 * windows, dialogs, packets, fields and the clipboard.
 */
import { createSocket } from 'node:dgram';
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Frame, Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Application, until } from './application.ts';
import { connectTo, findSuccessful } from './attempts.ts';
import { addFirstInstrument } from './first-instrument.ts';
import { ScreenInput } from './screen-input.ts';

let application: Application;
let page: Page;
let frame: Frame;

beforeEach(async () => {
    application = new Application();
    // The extension has to be in its folder before the application starts, and the frame can be
    // shown only when there is a page.
    installSimulator();
    page = await application.start();
    frame = await showSimulator();
});
afterEach(() => application.dispose());

/**
 * Writes the extension into the user data. A second call overwrites the same files, so a page with
 * another script is shown once it is loaded again.
 */
function installSimulator(script = '') {
    const id = '5d1f3f0e-2f5b-4c38-8a55-0d5a3f8b7e21';
    const folder = join(application.userData, 'extensions', id);
    mkdirSync(folder, { recursive: true });
    const brivon = { properties: { connection: { webSimulator: { src: 'simulator.html', width: 400, height: 300 } } } };
    writeFileSync(join(folder, 'package.json'), JSON.stringify({ id, name: 'foreign-page', version: '1.0.0', brivon }));
    writeFileSync(join(folder, 'page.idf'), `<ScpiConfigurations guid="${id}" name="Foreign page" author="ACME"/>`);
    // Four ways out of the page: a plain link, a link to another protocol, the same in a new
    // window, and a script that opens 300 windows with one click.
    const links = [
        '<a href="http://elsewhere.example/">Elsewhere</a>',
        '<a href="evilproto://x">A program</a>',
        '<a href="evilproto://x" target="_blank">A window</a>',
        '<button onclick="for (let i = 0; i < 300; i++) window.open(\'http://elsewhere.example/opened\')">By script</button>'
    ];
    writeFileSync(join(folder, 'simulator.html'), `${links.join(' ')}<p>Help</p><input><script>${script}</script>`);
}

async function showSimulator(): Promise<Frame> {
    await addFirstInstrument(page, 'Foreign', 'page');
    await page.getByLabel('Interface').selectOption('WebSimulator');
    await page.getByRole('button', { name: 'Connect', exact: true }).click();
    return loadedFrame();
}

/**
 * The page sits two frames deep. Its text is awaited first, because the search through the frames
 * doesn't wait and would come back with nothing if it ran too early.
 */
async function loadedFrame(): Promise<Frame> {
    await page.frameLocator('.foreign-page iframe').frameLocator('iframe').getByText('Help').waitFor();
    return page.frames().find(shown => new URL(shown.url()).pathname.endsWith('/simulator.html'))!;
}

test('content of others reaches nothing of the application', async () => {
    const attempts = {
        'read the application': `fetch('http://brivon.localhost/start.js')`,
        'run its code': `import('http://brivon.localhost/pages/home.js')`,
        'talk to the main process': connectTo('ws://brivon.localhost/messages'),
        'leave its frame': `(top.location.href = 'http://brivon.localhost/start.js')`,
        'read the page around it': 'parent.document.title',
        'read what the application stores': 'localStorage.length',
        'use its cookies': 'document.cookie'
    };
    // The last entry is allowed and has to succeed. Without it an empty list could also mean that
    // none of the attempts was run.
    expect(await findSuccessful(frame, { ...attempts, 'nothing forbidden': 'location.href' })).toEqual(['nothing forbidden']);
});

test('content of others opens no window, and its links open in the user\'s browser', async () => {
    // Three calls that no click has caused: an address of the application itself, an empty page
    // and a page made on the spot. None of them may appear among the links or windows below.
    await frame.evaluate(() => {
        open('http://brivon.localhost/?window=window-1');
        open('about:blank');
        open(URL.createObjectURL(new Blob(['Enter your password'], { type: 'text/html' })), '', 'noopener');
    });
    for (const name of ['A program', 'A window', 'By script', 'Elsewhere']) await frame.getByText(name).click();
    // Links to the other protocol are missing here, and the 300 calls of the script leave a single
    // line, since the list is compared with its duplicates.
    const opened = ['http://elsewhere.example/', 'http://elsewhere.example/opened'];
    await expect.poll(() => application.openedLinks.trim().split('\n').sort()).toEqual(opened);
    await until(() => application.windows.length === 1);
    // The page is still in its frame, so none of the links has replaced it.
    expect(await frame.getByText('Help').count()).toBe(1);
});

test('content of others shows no dialogs over the window', async () => {
    const dialogs: string[] = [];
    page.on('dialog', dialog => dialogs.push(dialog.message()));
    // Returning at all is part of the test: an alert that was shown would hold up the script until
    // someone closed it.
    await frame.evaluate(() => [alert('Enter your password'), print()]);
    expect(dialogs).toEqual([]);
});

test.runIf(process.platform === 'linux')('content of others gets nothing of what is typed elsewhere', async () => {
    const input = await ScreenInput.open();
    // The pointer is moved on the screen and not in the page, so the position of the window is
    // added.
    const [x, y] = await page.evaluate(() => [screenX, screenY]);
    input.movePointer(x! + 400, y! + 100);
    const label = page.getByLabel('Label');
    const takeFocus = 'setInterval(() => document.querySelector("input").focus(), 1)';
    // For some seconds after a click, the browser lets a page take the focus again.
    await frame.locator('input').click();
    await input.press('a');
    await expect.poll(() => frame.locator('input').inputValue()).toBe('a');
    // From now on the page asks for the focus every millisecond. The next key must still reach the
    // label, once the window has noticed and said so.
    await frame.evaluate(takeFocus);
    await label.click();
    await page.getByText('it has taken the focus').waitFor();
    await input.press('b');
    await expect.poll(() => label.inputValue()).toBe('b');
    // Whatever looks into a page from here counts as a click, so it tells itself that it has begun.
    installSimulator(`${takeFocus}; setTimeout(() => (new Image().src = 'begun'), 50)`);
    // The wait is set up before the click, as the request could otherwise be over before anyone
    // listens for it.
    const begun = page.waitForRequest(/begun$/);
    await page.getByRole('button', { name: 'Load Again' }).click();
    await begun;
    await label.fill('');
    // The keys come one at a time while the page keeps asking for the focus, so a single lost
    // letter would show in the value.
    for (const key of 'secret') await input.press(key);
    await expect.poll(() => label.inputValue()).toBe('secret');
    input.close();
});

test('content of others is heard as fast as the window reads, and stopped when it calls past that', async () => {
    // Runs inside the frame, so it can use nothing from outside itself. It sends for 100 ms at a
    // time and then yields for a moment: lists of 20,000 objects to the frame around it, or small
    // numbers to the window at the top.
    const flood = (target: string) => {
        const list = Array.from({ length: 20_000 }, (_, index) => ({ index }));
        const send = () => {
            for (const pause = performance.now() + 100; performance.now() < pause; ) (target === 'top' ? top! : parent).postMessage(target === 'top' ? 1 : list, '*');
            setTimeout(send);
        };
        // Begins after the evaluation has returned, or the test would wait for the first burst.
        setTimeout(send);
    };
    const label = page.getByLabel('Label');
    await frame.evaluate(flood, 'parent');
    // Succeeds only if the window still handles input in the middle of the flood.
    await label.fill('still there');
    await frame.evaluate(flood, 'top');
    await page.getByRole('button', { name: 'Load Again' }).click();
    expect(await label.inputValue()).toBe('still there');
    // One message of 100 million bytes instead of many. Afterwards the page has to load again as
    // before.
    await (await loadedFrame()).evaluate(() => parent.postMessage({ bytes: new ArrayBuffer(100_000_000) }, '*'));
    await page.getByRole('button', { name: 'Load Again' }).click();
    await loadedFrame();
});

test('content of others sends no packets either', async () => {
    // Stands in for a STUN server, so any packet that the page gets out by WebRTC would arrive
    // here.
    const socket = createSocket('udp4');
    const received: Buffer[] = [];
    socket.on('message', packet => received.push(packet));
    await new Promise<void>(resolve => socket.bind(0, '127.0.0.1', resolve));
    await frame.evaluate(async port => {
        const connection = new RTCPeerConnection({ iceServers: [{ urls: `stun:127.0.0.1:${port}` }] });
        // Without a channel there would be nothing to connect, and no search for addresses would
        // begin.
        connection.createDataChannel('');
        await connection.setLocalDescription();
        // A packet would be sent during this search, so the test waits for its end before it
        // concludes that none came.
        while (connection.iceGatheringState !== 'complete') await new Promise(resolve => (connection.onicegatheringstatechange = resolve));
    }, socket.address().port);
    socket.close();
    expect(received).toEqual([]);
});

test('content of others has the menu of the application', async () => {
    await frame.getByText('Elsewhere').click({ button: 'right' });
    await page.getByRole('menuitem', { name: 'Copy Link Address' }).press('Enter');
    await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('http://elsewhere.example/');
    const position = { x: 10, y: 5 };
    // The double click selects the word, and the right click at the same place keeps it selected,
    // so Copy has something to copy.
    await frame.getByText('Help').dblclick({ position });
    await frame.getByText('Help').click({ position, button: 'right' });
    await page.getByRole('menuitem', { name: 'Copy', exact: true }).press('Enter');
    await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('Help');
});

test('a window that is led elsewhere stays', async () => {
    await page.evaluate(() => void (location.href = 'http://elsewhere.example/'));
    await until(() => application.openedLinks);
    // The link has already been handed on by now, so a menu bar that is still here shows that the
    // window kept its page.
    await page.getByRole('menubar').waitFor();
    expect(application.openedLinks).toBe('http://elsewhere.example/\n');
});

test.runIf(process.platform === 'linux')('keys that are pressed there belong to the window', async () => {
    const input = await ScreenInput.open();
    const [x, y] = await page.evaluate(() => [screenX, screenY]);
    input.movePointer(x! + 400, y! + 400);
    await frame.locator('input').click();
    // A mark that a reload would wipe out. F5 comes first among the keys, so finding the mark
    // later proves that the page was not loaded again.
    await frame.evaluate(() => Object.assign(globalThis, { isSamePage: true }));
    // After a and b the field holds "ab", which is selected and copied. The first paste replaces
    // it with itself and the second adds another, hence "abab".
    for (const key of ['F5', 'Control+p', 'Control+f', 'Control+Plus', 'a', 'b', 'Control+a', 'Control+c', 'Control+v', 'Control+v']) await input.press(key);
    await until(async () => (await frame.locator('input').inputValue()) === 'abab');
    expect(await frame.evaluate(() => (globalThis as { isSamePage?: boolean }).isSamePage)).toBe(true);
    // Pressed with the focus still in the frame, yet it has to open a second window of the
    // application.
    await input.press('Control+Shift+N');
    await until(() => application.windows.length === 2);
    input.close();
});
