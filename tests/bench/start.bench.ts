/*
 * Times how long the application takes from its start command until its window has answered a
 * click, and divides this by the same time for a browser window with just a button. Both are
 * described as a Start and go through the same measure function, which finds the browser's
 * debugging port in the profile folder, connects to it and clicks until the page reports its first
 * input. Each start must have ended before the next begins, since the rounds use the same profiles
 * again.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { WebSocket } from 'ws';
import { delay } from '../../src/base/common/delay.ts';
import { findBrowser } from '../../src/platform/node/desktop/find-browser.ts';
import { measureByTurns } from './times.ts';

const ROUNDS = 9;

export const name = 'Start';

/** From the start command until a click is answered, against a browser window with nothing in it but a button. */
export async function run(): Promise<{ label: string; value: number; limit: number; unit: string }[]> {
    const folder = mkdtempSync(join(tmpdir(), 'bench-'));
    // Nothing is started yet; these only hold what measure needs to do so.
    const starts = [startApplication(join(folder, 'user-data')), startBareWindow(join(folder, 'bare'))];
    try {
        // The first start of all makes the browser's profile.
        const times = await measureByTurns(starts.map(start => () => measure(start)), { warmUp: 1, rounds: ROUNDS });
        const [application, bare] = times as [number, number];
        return [{ label: `home window that answers a click (${Math.round(application)} ms), to a bare window (${Math.round(bare)} ms)`, value: application / bare, limit: 1.5, unit: 'times' }];
    } finally {
        // A browser that has just ended may still hold files in the folder, hence the retries.
        await rm(folder, { recursive: true, force: true, maxRetries: 20 });
    }
}

interface Start {
    profile: string;
    /** What is clicked. */
    selector: string;
    /**
     * Called once per round, and gives the process whose exit measure waits for.
     */
    run: () => ChildProcess;
}

/** Both run the browser by way of a script that lets this measurement look on. */
const browser = resolve('tests/programs/observed-browser');
const environment = { ...process.env, OBSERVED_BROWSER: findBrowser()!.path, OBSERVED_BROWSER_PID: '/dev/null' };

function startApplication(userData: string): Start {
    // The application is told to use the same observed browser as the bare window, so the browser
    // itself weighs on both sides.
    const env = { ...environment, BRIVON_USER_DATA: userData, BRIVON_BROWSER: browser };
    return {
        profile: join(userData, 'browser'),
        selector: '[role=menubar] button',
        run: () => spawn(process.execPath, [resolve('out/main.cjs')], { env, stdio: 'ignore' })
    };
}

function startBareWindow(profile: string): Start {
    const args = [`--user-data-dir=${profile}`, '--app=data:text/html,<button>Click</button>', '--no-first-run', '--test-type'];
    // Chromium refuses to start as root with its sandbox. Where getuid does not exist, as on
    // Windows, nothing is added.
    if (process.getuid?.() === 0) args.push('--no-sandbox');
    return { profile, selector: 'button', run: () => spawn(browser, args, { env: environment, stdio: 'ignore' }) };
}

async function measure({ profile, selector, run }: Start): Promise<number> {
    const portFile = join(profile, 'DevToolsActivePort');
    // A port file left by the round before would lead to a browser that is no longer there.
    rmSync(portFile, { force: true });
    // Wall-clock time in milliseconds, the same form in which the page reports its answer, so that
    // times from two processes can be subtracted.
    const start = performance.timeOrigin + performance.now();
    const program = run();
    const ended = new Promise(resolve => program.once('exit', resolve));
    // The file can exist before its content does, so the line break after the port is awaited too.
    while (!existsSync(portFile) || !readFileSync(portFile, 'utf8').includes('\n')) await delay(2);
    const [port, path] = readFileSync(portFile, 'utf8').split('\n');
    const browser = await observe(`ws://127.0.0.1:${port}${path}`);
    const time = (await click(browser, selector)) - start;
    // The browser may go away before it answers, so a failure here means nothing.
    browser.send('Browser.close').catch(() => {});
    await ended;
    // The application's browser may still be writing.
    await delay(300);
    return time;
}

type Observed = Awaited<ReturnType<typeof observe>>;

/**
 * A small client of the DevTools protocol. Every command gets a number, and the reply with the
 * same number settles its promise.
 */
async function observe(address: string) {
    const socket = new WebSocket(address);
    await new Promise(resolve => socket.once('open', resolve));
    const answers = new Map<number, (message: any) => void>();
    let lastId = 0;
    socket.on('message', data => {
        const message = JSON.parse(String(data));
        // Events carry no id and find no entry, so they are passed over.
        answers.get(message.id)?.(message);
    });
    const send = (method: string, params = {}, sessionId?: string) =>
        new Promise<any>((resolve, reject) => {
            // The entry is made before sending, and nothing can run between the two lines, so
            // lastId is still the number of this command.
            answers.set(++lastId, ({ result, error }) => (error ? reject(new Error(error.message)) : resolve(result)));
            socket.send(JSON.stringify({ id: lastId, method, params, sessionId }));
        });
    return { send };
}

/** Clicks the element as soon as it is there; answers when the first picture after the click stood on the screen. */
async function click({ send }: Observed, selector: string): Promise<number> {
    for (;;) {
        const { targetInfos } = await send('Target.getTargets');
        const page = targetInfos.find(({ type }: { type: string }) => type === 'page');
        if (!page) {
            await delay(2);
            continue;
        }
        // With flatten, commands to the page go over the same socket and are told apart by the
        // sessionId.
        const { sessionId } = await send('Target.attachToTarget', { targetId: page.targetId, flatten: true });
        const evaluate = (expression: string) => send('Runtime.evaluate', { expression, returnByValue: true, awaitPromise: true }, sessionId).then(({ result }) => result.value);
        let place: [number, number] | null = null;
        while (!place) {
            // Run again until the element exists; a failure, as while the page is still loading,
            // counts as absent. The observer is made once per document, and its time is the start
            // of the input plus its duration. An origin of 1000000, a start of 350 and a duration
            // of 24 give 1000374.
            place = await evaluate(`(() => {
                const element = document.querySelector(${JSON.stringify(selector)});
                if (!element) return null;
                globalThis.answered ??= new Promise(resolve =>
                    new PerformanceObserver(list => {
                        const [{ startTime, duration }] = list.getEntries();
                        resolve(performance.timeOrigin + startTime + duration);
                    }).observe({ type: 'first-input', buffered: true })
                );
                const { x, y } = element.getBoundingClientRect();
                return [x + 5, y + 5];
            })()`).catch(() => null);
            if (!place) await delay(2);
        }
        const [x, y] = place;
        const answered: Promise<number> = evaluate('answered');
        let isAnswered = false;
        void answered.then(() => (isAnswered = true));
        // A window takes no input before its first picture stands on the screen.
        while (!isAnswered) {
            // Repeating does no harm to the result, because first-input reports only the first
            // input that the page received.
            for (const type of ['mousePressed', 'mouseReleased']) await send('Input.dispatchMouseEvent', { type, x, y, button: 'left', clickCount: 1 }, sessionId);
            await delay(5);
        }
        return answered;
    }
}
