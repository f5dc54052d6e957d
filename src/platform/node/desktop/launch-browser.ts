import type { ChildProcess } from 'node:child_process';
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { startProgram } from '../../../base/node/programs/start-program.ts';
import { APPLICATION_HOST, CONTENT_HOST } from '../../common/origins.ts';
import { BrowserPipe } from './browser-pipe.ts';

export interface RunningBrowser {
    pipe: BrowserPipe;
    /** Settled when the process has ended, with the last of what it wrote to its error output. */
    exited: Promise<{ code: number | null; lastWords: string }>;
    kill: () => void;
}

/** What every browser that serves the application has in common: nothing of its own comes between, or goes out. */
const COMMON_ARGUMENTS = [
    '--remote-debugging-pipe',
    // Started by an administrator, the browser would start itself anew without those rights, and without the pipe.
    ...(process.platform === 'win32' ? ['--do-not-de-elevate'] : []),
    '--no-first-run',
    '--no-default-browser-check',
    '--no-pings',
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-default-apps',
    '--disable-domain-reliability',
    '--disable-breakpad',
    '--disable-quic',
    '--disable-sync',
    '--password-store=basic',
    '--use-mock-keychain',
    ...(process.getuid?.() === 0 ? ['--no-sandbox'] : [])
];

const UNWANTED_FEATURES = [
    'Translate',
    'MediaRouter',
    'OptimizationHints',
    'AutofillServerCommunication',
    'OverscrollHistoryNavigation',
    'GlobalMediaControls',
    // Asks a server of the browser's maker for the time at every start.
    'NetworkTimeServiceQuerying',
    // Compiles every script anew, although the compiled code of the last start is at hand.
    'BackgroundResourceFetch'
];

/** Application windows without browser controls, whose pages run at full speed in the background too. */
export const windowArguments = (port: number): string[] => [
    // Whatever the port in an address, nobody else on this computer can answer for these names. The windows need no others,
    // and what the browser would ask its maker fails at once.
    `--host-resolver-rules=${[APPLICATION_HOST, CONTENT_HOST].map(host => `MAP ${host} 127.0.0.1:${port}`)},MAP * ~NOTFOUND`,
    '--no-proxy-server',
    // Else the sandboxed frames could send packets past the rules above.
    '--webrtc-ip-handling-policy=disable_non_proxied_udp',
    // Keeps the browser from warning about the rules above.
    '--test-type',
    '--class=Brivon',
    // Pages of others get the focus by the user's click alone: see `FOCUS_RULE`.
    '--enable-blink-features=BlockingFocusWithoutUserActivation',
    '--disable-background-timer-throttling',
    '--disable-renderer-backgrounding',
    '--disable-backgrounding-occluded-windows',
    '--disable-background-mode',
    '--disable-pinch',
    '--overscroll-history-navigation=0',
    '--hide-crash-restore-bubble',
    '--enable-unsafe-extension-debugging',
    `--disable-features=${UNWANTED_FEATURES.join(',')}`
];

/** In milliseconds. */
const WORDS_PATIENCE = 500;

/** Starts a browser that only this process can steer. It ends when this process does, whatever the reason. */
export function launchBrowser(path: string, profileFolder: string, args: string[]): RunningBrowser {
    const browser = spawnPrivately(path, [...COMMON_ARGUMENTS, `--user-data-dir=${profileFolder}`, ...args], prepareCrashFiles(profileFolder));
    const lastWords = keepLastWords(browser);
    const [, , , toBrowser, fromBrowser] = browser.stdio;
    return {
        pipe: new BrowserPipe(toBrowser as Writable, fromBrowser as Readable),
        exited: new Promise(resolve => {
            browser.once('error', error => resolve({ code: null, lastWords: error.message }));
            browser.once('exit', code => {
                const tell = () => resolve({ code, lastWords: lastWords() });
                if (code === 0) return tell();
                // What it wrote last may still be on its way. Something that it has started may keep the stream open.
                browser.stderr!.once('end', tell);
                setTimeout(tell, WORDS_PATIENCE);
            });
        }),
        kill: () => browser.kill('SIGKILL')
    };
}

/**
 * When a page crashes, the browser writes down what was in its memory: on Linux among the files of the user's own browser, which may send
 * them to its maker. Here they stay with the application, until its next start. Answers what the browser needs in its environment.
 */
function prepareCrashFiles(profileFolder: string): NodeJS.ProcessEnv {
    const folder = join(profileFolder, 'Crash Reports');
    try {
        rmSync(folder, { recursive: true, force: true });
    } catch {
        // A browser that is just ending still writes there.
    }
    return { BREAKPAD_DUMP_LOCATION: folder };
}

/** What the browser keeps is for this user alone. */
function spawnPrivately(path: string, args: string[], environment: NodeJS.ProcessEnv): ChildProcess {
    const umask = process.umask(0o077);
    try {
        return startProgram(path, args, { ends: 'by-itself', env: { ...process.env, ...environment }, stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'] });
    } finally {
        process.umask(umask);
    }
}

function keepLastWords({ stderr }: ChildProcess): () => string {
    let text = '';
    stderr!.setEncoding('utf8').on('data', (chunk: string) => (text = (text + chunk).slice(-2000)));
    return () => text.trim();
}
