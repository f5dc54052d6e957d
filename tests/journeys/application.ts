import { type ChildProcess, spawn } from 'node:child_process';
import { cpSync, existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { delimiter, join, resolve } from 'node:path';
import { type Browser, type BrowserContext, chromium, type Locator, type Page } from 'playwright-core';
import { isAlive } from '../../src/base/node/testing/is-alive.ts';
import { openScreen } from '../../scripts/screen.mjs';
import { running, tellFailure } from '../running.ts';

// Journeys run beside each other: every file has a keyboard, a pointer and a clipboard of its own.
Object.assign(process.env, await openScreen());

const program = resolve('out/main.cjs');
/** Stand in for programs of the system, and say what they are asked. */
const programs = resolve('tests/programs');

/** The built application with user data and windows of its own, as one user has it on the screen. */
export class Application {
    readonly userData = mkdtempSync(join(tmpdir(), 'brivon-journey-'));
    output = '';
    #process: ChildProcess | undefined;
    #browser: Browser | undefined;
    #ended: Promise<number | null> = Promise.resolve(null);
    #hasRestarted = false;
    #known = new WeakSet<Page>();
    #environment: Record<string, string>;

    constructor(environment: Record<string, string> = {}) {
        this.#environment = environment;
        running.add(this);
    }

    /** Starts it, or starts it again, and answers the page of its home window. */
    async start(...commandLine: string[]): Promise<Page> {
        rmSync(this.#portFile, { force: true });
        this.#launch(commandLine);
        return this.#connect();
    }

    /** Starts it without a window, and answers the address that it prints. */
    async serve(): Promise<string> {
        this.#launch(['--serve']);
        await until(() => this.output.includes('Open http'), () => this.output);
        return /^Open (.*)$/m.exec(this.output)![1]!;
    }

    #launch(commandLine: string[]) {
        this.#process = this.#run(commandLine);
        this.#ended = new Promise(resolve => this.#process!.once('exit', resolve));
    }

    /** Lets it start itself again, and answers the new page of its home window. */
    async restart(ask: () => Promise<unknown>): Promise<Page> {
        rmSync(this.#portFile, { force: true });
        await ask();
        await this.#ended;
        this.#hasRestarted = true;
        return this.#connect();
    }

    async #connect(): Promise<Page> {
        await until(() => existsSync(this.#portFile) && readFileSync(this.#portFile, 'utf8').includes('\n'), () => this.output);
        this.#browser = await chromium.connectOverCDP(`http://127.0.0.1:${readFileSync(this.#portFile, 'utf8').split('\n')[0]}`);
        const page = await this.window(0);
        await page.getByRole('menubar').waitFor();
        await isDrawn(page);
        return page;
    }

    /** A further start while the application runs; answers its exit status. */
    startAgain(...commandLine: string[]): Promise<number | null> {
        const second = this.#run(commandLine);
        return new Promise(resolve => second.once('exit', resolve));
    }

    /** Opens a copy of a project while the application runs; answers its tab in the home window. */
    async openCopy(project: string, name: string): Promise<Locator> {
        const file = join(this.userData, `${name}.qel-project`);
        cpSync(project, file);
        await this.startAgain(file);
        return (await this.window(0)).getByRole('main', { name });
    }

    /** Whoever started it reads no longer what it says. */
    closeOutput(): void {
        this.#process!.stdout!.destroy();
        this.#process!.stderr!.destroy();
    }

    get windows(): Page[] {
        return this.#context.pages();
    }

    /** The windows in the order in which they were opened. */
    async window(index: number): Promise<Page> {
        await until(() => this.windows.length > index);
        const page = this.windows[index]!;
        if (this.#known.has(page)) return page;
        this.#known.add(page);
        // The application answers the question whether a page may be left; without this line it would be agreed to here.
        page.on('dialog', () => {});
        await isDrawn(page);
        return page;
    }

    /** The browser starts another one by itself, but all connections of its pages have ended. */
    crashNetwork(): void {
        const isNetwork = (id: string) => {
            const file = `/proc/${id}/cmdline`;
            const command = /^\d+$/.test(id) && existsSync(file) ? readFileSync(file, 'utf8') : '';
            return command.includes('network.mojom.NetworkService') && command.includes(this.userData);
        };
        process.kill(Number(readdirSync('/proc').find(isNetwork)), 'SIGKILL');
    }

    /** The exit status, once the application has ended. */
    get ended(): Promise<number | null> {
        return this.#ended;
    }

    /** Waits until no copy of unsaved changes is left: it goes right after saving, and the next start would offer it. */
    async copiesGone(): Promise<void> {
        const folder = join(this.userData, 'unsaved-projects');
        await until(() => !existsSync(folder) || readdirSync(folder).length === 0);
    }

    /** As on a busy computer: its main process does nothing for a while, and windows get no answers. */
    async standStill(milliseconds: number): Promise<void> {
        this.#process!.kill('SIGSTOP');
        await new Promise(resolve => setTimeout(resolve, milliseconds));
        this.#process!.kill('SIGCONT');
    }

    /** Ends it without a warning; its browser ends by itself. */
    async kill(): Promise<void> {
        this.#process?.kill('SIGKILL');
        await this.#ended;
        // One that has started itself again is no child of this process, but ends with its browser.
        if (this.#hasRestarted && this.#isBrowserRunning) process.kill(this.#browserId);
        await until(() => !this.#isBrowserRunning, () => 'the browser ended with the application');
    }

    /** As a terminal does at Ctrl+C, or when it is closed. */
    signal(signal: 'SIGINT' | 'SIGHUP'): void {
        this.#process!.kill(signal);
    }

    crashBrowser(): void {
        process.kill(this.#browserId, 'SIGKILL');
    }

    /** Ends it and its browser at once, and removes what they have left. */
    async dispose(): Promise<void> {
        await tellFailure(this);
        running.delete(this);
        if (this.#isBrowserRunning) process.kill(this.#browserId, 'SIGKILL');
        // While its parent lives, the browser's number is free as soon as it has ended.
        await until(() => !this.#isBrowserRunning);
        await this.kill();
        // What the browser started ends a little later, and writes until then.
        await rm(this.userData, { recursive: true, force: true, maxRetries: 20 });
    }

    get #isBrowserRunning(): boolean {
        return existsSync(this.#browserIdFile) && isAlive(this.#browserId);
    }

    get #browserId(): number {
        return Number(readFileSync(this.#browserIdFile, 'utf8'));
    }

    get #browserIdFile(): string {
        return join(this.userData, 'observed-browser.pid');
    }

    /** What its windows show, and what it said last. */
    async describe(): Promise<string> {
        const soon = <Answer>(answer: Promise<Answer>) => Promise.race([answer, new Promise<string>(resolve => setTimeout(resolve, 3000, 'no answer'))]);
        const pages = this.#browser?.isConnected() ? this.#context.pages() : [];
        const texts = pages.map(page => soon(page.evaluate(describePage).catch(String)));
        return [...(await Promise.all(texts)), this.output.slice(-3000)].join('\n--\n');
    }

    /** What would have opened in the user's own browser, an address a line. */
    get openedLinks(): string {
        return existsSync(this.#openedLinksFile) ? readFileSync(this.#openedLinksFile, 'utf8') : '';
    }

    get #openedLinksFile(): string {
        return join(this.userData, 'opened-links');
    }

    get #context(): BrowserContext {
        return this.#browser!.contexts()[0]!;
    }

    get #portFile(): string {
        return join(this.userData, 'browser', 'DevToolsActivePort');
    }

    #run(commandLine: string[]): ChildProcess {
        const child = spawn(process.execPath, [program, ...commandLine], {
            env: {
                ...process.env,
                PATH: programs + delimiter + process.env.PATH,
                BRIVON_USER_DATA: this.userData,
                BRIVON_BROWSER: join(programs, 'observed-browser'),
                OBSERVED_BROWSER: process.env.BRIVON_BROWSER ?? '/usr/bin/chromium',
                OBSERVED_BROWSER_PID: this.#browserIdFile,
                OPENED_LINKS: this.#openedLinksFile,
                SLEEP_LOG: join(this.userData, 'sleep-log'),
                ...this.#environment
            },
            stdio: ['ignore', 'pipe', 'pipe']
        });
        for (const stream of [child.stdout!, child.stderr!]) stream.setEncoding('utf8').on('data', (text: string) => (this.output += text));
        return child;
    }
}

/** Runs in the page. What stands over all the rest, such as dialogs and toasts, comes last. */
function describePage(): string {
    const text = document.body.innerText;
    return `${location.pathname}: ${text.length > 3000 ? `${text.slice(0, 1500)}\n…\n${text.slice(-1500)}` : text}`;
}

/** Until a window has drawn its first picture, the browser may drop the keys that are pressed there. */
const isDrawn = (page: Page) => page.waitForFunction(() => performance.getEntriesByType('paint').length > 0);

/** Waits until something holds. */
export async function until(condition: () => unknown, describe: () => string = () => String(condition)): Promise<void> {
    const end = Date.now() + 30_000;
    while (!(await condition())) {
        if (Date.now() > end) throw new Error(`This did not happen: ${describe()}`);
        await new Promise(resolve => setTimeout(resolve, 20));
    }
}
