import { createSocket } from 'node:dgram';
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Frame, Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Application, until } from './application.ts';
import { connectTo, findSuccessful } from './attempts.ts';
import { ScreenInput } from './screen-input.ts';

let application: Application;
let page: Page;
let frame: Frame;

beforeEach(async () => {
    application = new Application();
    installHelpPage();
    page = await application.start();
    frame = await showHelpPage();
});
afterEach(() => application.dispose());

function installHelpPage() {
    const folder = join(application.userData, 'extensions/foreign');
    mkdirSync(join(folder, 'docs'), { recursive: true });
    const brivon = { instrumentCommands: [{ command: 'HELP', helpLink: 'help.html' }] };
    writeFileSync(join(folder, 'package.json'), JSON.stringify({ id: 'foreign', name: 'foreign', version: '1.0', brivon }));
    const links = [
        '<a href="http://elsewhere.example/">Elsewhere</a>',
        '<a href="evilproto://x">A program</a>',
        '<a href="evilproto://x" target="_blank">A window</a>',
        '<button onclick="window.open(\'http://elsewhere.example/opened\')">By script</button>'
    ];
    writeFileSync(join(folder, 'docs/help.html'), `${links.join(' ')}<p>Help</p><input>`);
}

/** As the commands of an instrument show it. */
async function showHelpPage(): Promise<Frame> {
    await page.getByRole('tab', { name: 'Home' }).waitFor();
    await page.evaluate(async () => {
        const socket = new WebSocket('/messages?window=first&revision=1e9');
        await new Promise(resolve => (socket.onopen = resolve));
        socket.send(JSON.stringify([0, 1, 'instrument-extensions', 'loadCommands', ['foreign']]));
        const helpLink = await new Promise<string>(resolve => {
            socket.onmessage = async ({ data }) => {
                const found = /"helpLink":"([^"]*)"/.exec(await new Response(data).text());
                if (found) resolve(found[1]);
            };
        });
        const frame = document.createElement('iframe');
        frame.setAttribute('sandbox', 'allow-scripts allow-popups');
        frame.src = helpLink;
        frame.style.cssText = 'position: fixed; inset: 200px; z-index: 1000; background: white';
        await new Promise(resolve => {
            frame.onload = resolve;
            document.body.append(frame);
        });
    });
    return page.frames()[1]!;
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
    expect(await findSuccessful(frame, { ...attempts, 'nothing forbidden': 'location.href' })).toEqual(['nothing forbidden']);
});

test('content of others opens no window, and its links open in the user\'s browser', async () => {
    await frame.evaluate(() => {
        open('http://brivon.localhost/?window=window-1');
        open('about:blank');
        open(URL.createObjectURL(new Blob(['Enter your password'], { type: 'text/html' })), '', 'noopener');
    });
    for (const name of ['A program', 'A window', 'By script', 'Elsewhere']) await frame.getByText(name).click();
    const opened = ['http://elsewhere.example/', 'http://elsewhere.example/opened'];
    await expect.poll(() => application.openedLinks.trim().split('\n').sort()).toEqual(opened);
    await until(() => application.windows.length === 1);
    expect(await frame.getByText('Help').count()).toBe(1);
});

test('content of others sends no packets either', async () => {
    const socket = createSocket('udp4');
    const received: Buffer[] = [];
    socket.on('message', packet => received.push(packet));
    await new Promise<void>(resolve => socket.bind(0, '127.0.0.1', resolve));
    await frame.evaluate(async port => {
        const connection = new RTCPeerConnection({ iceServers: [{ urls: `stun:127.0.0.1:${port}` }] });
        connection.createDataChannel('');
        await connection.setLocalDescription();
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
    await frame.getByText('Help').dblclick({ position });
    await frame.getByText('Help').click({ position, button: 'right' });
    await page.getByRole('menuitem', { name: 'Copy', exact: true }).press('Enter');
    await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('Help');
});

test('a window that is led elsewhere stays', async () => {
    await page.evaluate(() => void (location.href = 'http://elsewhere.example/'));
    await until(() => application.openedLinks);
    await page.getByRole('menubar').waitFor();
    expect(application.openedLinks).toBe('http://elsewhere.example/\n');
});

test.runIf(process.platform === 'linux')('keys that are pressed there belong to the window', async () => {
    const input = await ScreenInput.open();
    const [x, y] = await page.evaluate(() => [screenX, screenY]);
    input.movePointer(x! + 400, y! + 400);
    await frame.locator('input').click();
    await frame.evaluate(() => Object.assign(globalThis, { isSamePage: true }));
    for (const key of ['F5', 'Control+p', 'Control+f', 'Control+Plus', 'a', 'b', 'Control+a', 'Control+c', 'Control+v', 'Control+v']) await input.press(key);
    await until(async () => (await frame.locator('input').inputValue()) === 'abab');
    expect(await frame.evaluate(() => (globalThis as { isSamePage?: boolean }).isSamePage)).toBe(true);
    await input.press('Control+Shift+N');
    await until(() => application.windows.length === 2);
    input.close();
});
