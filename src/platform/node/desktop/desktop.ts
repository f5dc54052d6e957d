import { APPLICATION_ORIGIN } from '../../common/origins.ts';
import type { ReservedPort } from '../server/reserved-port.ts';
import type { BrowserPipe } from './browser-pipe.ts';
import { removeDamagedSettings } from './damaged-settings.ts';
import { DesktopWindow, type WishedPlacement } from './desktop-window.ts';
import { ForeignFrames } from './foreign-frames.ts';
import { launchBrowser, type RunningBrowser, windowArguments } from './launch-browser.ts';
import { isLink, openLink } from './open-outside.ts';
import { isProfileInUse, removeLockOfOtherName } from './profile-lock.ts';
import { Zoom } from './zoom.ts';

export interface DesktopOptions {
    browserPath: string;
    /** Where the browser keeps its own data, the pages' local storage among them. */
    profileFolder: string;
    /** Where the pages come from, for those who know the secret. */
    server: Pick<ReservedPort, 'port' | 'identity'>;
    isDarkTheme: boolean;
}

export interface NewWindow {
    id: string;
    /** From the "/" on. It must hold `window=ID`. */
    address: string;
    placement?: WishedPlacement | undefined;
}

/** A browser that was ended with its application may hold the profile for another moment. */
const ATTEMPTS = 20;
const PAUSE = 150;

/** By then the application is told, too, that it has to end, in milliseconds. */
const FAREWELL = 500;

/** What pages may use without a question of the browser. */
const PERMISSIONS = ['clipboardReadWrite', 'clipboardSanitizedWrite', 'audioCapture', 'videoCapture'];

const BROWSER_PAGE = /^(chrome|file|view-source):/;

interface Target {
    targetId: string;
    type: string;
    url: string;
    /** The page from which this one was opened, and the frame in it. */
    openerId?: string;
    openerFrameId?: string;
}

/** The application's windows: a browser of its own, without browser controls, steered over a pipe. */
export class Desktop {
    /** The windows hold the secret: from here on pages may be answered. Rejects when the browser can't be started. */
    readonly ready: Promise<void>;
    /** Settled when the browser has ended, and with it every window; with its last words when it has crashed. */
    readonly ended: Promise<string | undefined>;
    #options: DesktopOptions;
    #isDarkTheme: boolean;
    #browser!: RunningBrowser;
    #sessions = new Map<string, string>();
    #windows = new Map<string, DesktopWindow>();
    #awaited = new Map<string, (window: DesktopWindow) => void>();
    #isQuitting = false;
    #zoom: Zoom | undefined;
    #frames!: ForeignFrames;
    #isSecretNew = false;
    /** Frames that something else than their page loads again. */
    #reloading = new Set<string>();
    /** The address elsewhere that each target was last led to: the browser tells of it several times. */
    #sentAway = new Map<string, string>();

    /** Starts the browser at once, with its first window. */
    constructor(options: DesktopOptions, first: NewWindow) {
        this.#options = options;
        this.#isDarkTheme = options.isDarkTheme;
        const started = this.#start(first);
        this.ready = started.then(() => {});
        // Whoever waits for it may come later.
        this.ready.catch(ignore);
        this.ended = started.then(
            browser => this.#followEnd(browser),
            () => undefined
        );
    }

    /** Opens a window; it is there before its page has loaded. */
    async openWindow({ id, address, placement }: NewWindow): Promise<DesktopWindow> {
        const opened = this.windowOpened(id);
        const opener = [...this.#windows.values()].find(window => !window.isCrashed && !window.isHanging);
        if (!opener) throw new Error('There is no window that could open another one');
        const { x, y, width, height } = placement?.bounds ?? {};
        const places = Object.entries({ left: x, top: y, width, height }).filter(([, value]) => value !== undefined);
        await opener.openPopup(address, ['popup', 'noopener', ...places.map(([name, value]) => `${name}=${value}`)].join());
        const window = await opened;
        // The browser counts only the content's size, and keeps new windows away from the edges of the screen.
        if (placement?.bounds) await window.setBounds(placement.bounds);
        if (placement?.mode && placement.mode !== 'normal') await window.setMode(placement.mode);
        return window;
    }

    /** The window with this id, as soon as it is there. */
    windowOpened(id: string): Promise<DesktopWindow> {
        const window = [...this.#windows.values()].find(window => window.id === id);
        return window ? Promise.resolve(window) : new Promise(resolve => this.#awaited.set(id, resolve));
    }

    /** Done when a page may be answered. The browser loses the secret when its process for the network crashes, so each page gets it anew. */
    async preparePage(): Promise<void> {
        await this.ready;
        if (!this.#isSecretNew) await this.#giveSecret(this.#pipe);
        this.#isSecretNew = false;
    }

    async setDarkTheme(isDark: boolean): Promise<void> {
        this.#isDarkTheme = isDark;
        await Promise.all([...this.#windows.values()].map(window => window.setDarkTheme(isDark)));
    }

    /** Makes the content of all windows larger (1), smaller (-1) or as large as usual (0). */
    async zoom(direction: -1 | 0 | 1): Promise<void> {
        this.#zoom ??= new Zoom(this.#pipe, this.#options.profileFolder);
        await this.#zoom.step(direction);
    }

    /** Loads an unpacked browser extension from a folder, such as one for the page inspector. */
    async loadExtension(folder: string): Promise<void> {
        await this.ready;
        await this.#pipe.send('Extensions.loadUnpacked', { path: folder });
    }

    /** Ends the browser without asking any window. */
    async quit(): Promise<void> {
        this.#isQuitting = true;
        const timer = setTimeout(() => this.#browser.kill(), 3000);
        await this.ready.catch(ignore);
        this.#pipe.send('Browser.close').catch(ignore);
        await this.#browser.exited;
        clearTimeout(timer);
    }

    get #pipe(): BrowserPipe {
        return this.#browser.pipe;
    }

    async #start(first: NewWindow): Promise<RunningBrowser> {
        const { browserPath, server, profileFolder } = this.#options;
        const args = [`--app=${APPLICATION_ORIGIN}${first.address}`, ...windowArguments(server.port), ...this.#startArguments(first)];
        removeLockOfOtherName(profileFolder);
        removeDamagedSettings(profileFolder);
        for (let attempt = 1; ; attempt++) {
            const wasInUse = isProfileInUse(profileFolder);
            const browser = (this.#browser = launchBrowser(browserPath, profileFolder, args));
            try {
                await this.#handOver(browser.pipe);
                return browser;
            } catch {
                const { code, lastWords } = await browser.exited;
                // It may have handed its window over to a browser that is just ending.
                const isWorthAnother = code === 0 && wasInUse && attempt < ATTEMPTS;
                if (!isWorthAnother) throw new Error(`The browser "${browserPath}" can't be started. ${describeEnd(code, lastWords, wasInUse)}`);
                await new Promise(resolve => setTimeout(resolve, PAUSE));
            }
        }
    }

    #startArguments({ placement }: NewWindow): string[] {
        const { bounds, mode } = placement ?? {};
        return [
            ...(bounds ? [`--window-size=${bounds.width},${bounds.height}`] : []),
            ...(bounds?.x !== undefined ? [`--window-position=${bounds.x},${bounds.y}`] : []),
            ...(mode === 'fullscreen' ? ['--start-fullscreen'] : []),
            ...(this.#isDarkTheme ? ['--force-dark-mode'] : [])
        ];
    }

    /** Gives the secret to the windows and follows them from now on. */
    async #handOver(pipe: BrowserPipe) {
        this.#frames = new ForeignFrames(pipe);
        pipe.on('Target.attachedToTarget', ({ sessionId, targetInfo }, parent) => {
            if (targetInfo.type === 'iframe') void this.#frames.attached(sessionId, parent);
            else this.#attached(sessionId, targetInfo);
        });
        pipe.on('Target.targetInfoChanged', ({ targetInfo }) => this.#changed(targetInfo));
        pipe.on('Target.targetDestroyed', ({ targetId }) => this.#destroyed(targetId));
        pipe.on('Inspector.targetCrashed', (_, session) => this.#ofSession(session, window => this.#crashed(window)));
        pipe.on('Page.frameStartedNavigating', ({ frameId, navigationType }) => navigationType.startsWith('reload') && this.#reloading.add(frameId));
        // A page that loads itself again is asked before the browser begins.
        pipe.on('Page.frameRequestedNavigation', ({ frameId, reason, url }) => {
            if (['reload', 'scriptInitiated'].includes(reason) && url.startsWith(`${APPLICATION_ORIGIN}/`)) this.#reloading.add(frameId);
        });
        pipe.on('Page.frameStoppedLoading', ({ frameId }) => this.#reloading.delete(frameId));
        pipe.on('Page.javascriptDialogOpening', ({ type, frameId }, session) => this.#dialogOpened(type, frameId, session));
        pipe.on('Page.domContentEventFired', (_, session) => this.#ofSession(session, window => this.#loaded(window)));
        const filter = [{ type: 'page' }, { exclude: true }];
        await Promise.all([
            this.#giveSecret(pipe),
            pipe.send('Browser.grantPermissions', { origin: APPLICATION_ORIGIN, permissions: PERMISSIONS }),
            pipe.send('Target.setDiscoverTargets', { discover: true, filter }),
            pipe.send('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: false, flatten: true, filter })
        ]);
    }

    /** When the user logs out or the computer is shut down, all processes are ended in no order: that is no crash. */
    #crashed(window: DesktopWindow): void {
        window.isCrashed = true;
        setTimeout(() => window.isCrashed && !this.#isQuitting && window.onCrashed(), FAREWELL).unref();
    }

    async #giveSecret(pipe: BrowserPipe) {
        const { cookieName: name, secret: value } = this.#options.server.identity;
        const url = `${APPLICATION_ORIGIN.replace('http:', 'https:')}/`;
        await pipe.send('Storage.setCookies', { cookies: [{ name, value, url, path: '/', secure: true, httpOnly: true, sameSite: 'Strict' }] });
        this.#isSecretNew = true;
    }

    #attached(session: string, target: Target) {
        this.#sessions.set(target.targetId, session);
        this.#pipe.send('Page.enable', {}, session).catch(ignore);
        this.#frames.watch(session).catch(ignore);
        const known = this.#windows.get(target.targetId);
        if (known) {
            known.session = session;
            known.setDarkTheme(this.#isDarkTheme).catch(ignore);
            known.askBeforeClosing().catch(ignore);
        }
        this.#changed(target);
    }

    #changed(target: Target) {
        const { targetId, url, openerId, openerFrameId } = target;
        const session = this.#sessions.get(targetId);
        const window = this.#windows.get(targetId);
        // Only when it's new: later its opener may have gone, and the browser then names the frame alone.
        const isOpenedByFrame = !window && openerFrameId !== openerId;
        // A crashed page, one that is still loading and the inspector leave the browser its keys, such as that for a new tab.
        if (isOpenedByFrame || (!window && BROWSER_PAGE.test(url))) return void this.#pipe.send('Target.closeTarget', { targetId }).catch(ignore);
        if (session === undefined || !isLink(url)) return;
        const { origin, searchParams } = new URL(url);
        if (origin !== APPLICATION_ORIGIN) return this.#sendAway(target, window);
        this.#sentAway.delete(targetId);
        if (window) return;
        const id = searchParams.get('window') ?? '';
        const opened = new DesktopWindow(id, this.#pipe, target.targetId, session);
        this.#windows.set(target.targetId, opened);
        opened.setDarkTheme(this.#isDarkTheme).catch(ignore);
        this.#awaited.get(id)?.(opened);
        this.#awaited.delete(id);
    }

    /** Windows show the application alone: whatever leads elsewhere opens in the user's own browser. */
    #sendAway({ targetId, url }: Target, window: DesktopWindow | undefined) {
        if (this.#sentAway.get(targetId) === url) return;
        this.#sentAway.set(targetId, url);
        openLink(url);
        if (!window) this.#pipe.send('Target.closeTarget', { targetId }).catch(ignore);
        else this.#pipe.send('Page.navigate', { url: `${APPLICATION_ORIGIN}/?window=${window.id}` }, this.#sessions.get(targetId)).catch(ignore);
    }

    #loaded(window: DesktopWindow) {
        // A page that takes the place of a crashed one gets no keys by itself.
        if (window.isCrashed) window.focus().catch(ignore);
        window.isCrashed = false;
        window.askBeforeClosing().catch(ignore);
        window.forgetWayBack().catch(ignore);
    }

    /** Pages only raise the question whether they may be left: the answer is always no, and then they are asked properly. */
    #dialogOpened(type: string, frameId: string, session: string) {
        const isLeaving = type === 'beforeunload';
        const isReloading = this.#reloading.delete(frameId);
        this.#pipe.send('Page.handleJavaScriptDialog', { accept: !isLeaving }, session).catch(ignore);
        if (isLeaving) this.#ofSession(session, window => (isReloading ? window.onReloadRequested() : window.onCloseRequested()));
    }

    #destroyed(targetId: string) {
        const window = this.#windows.get(targetId);
        this.#sessions.delete(targetId);
        this.#windows.delete(targetId);
        this.#sentAway.delete(targetId);
        if (!window) return;
        window.isClosed = true;
        window.onClosed();
    }

    async #followEnd({ exited }: RunningBrowser): Promise<string | undefined> {
        const { code, lastWords } = await exited;
        const hasCrashed = code !== 0 && !this.#isQuitting;
        for (const targetId of [...this.#windows.keys()]) this.#destroyed(targetId);
        return hasCrashed ? lastWords : undefined;
    }

    #ofSession(session: string, act: (window: DesktopWindow) => void) {
        for (const [targetId, window] of this.#windows) if (this.#sessions.get(targetId) === session) act(window);
    }
}

function describeEnd(code: number | null, lastWords: string, wasInUse: boolean): string {
    if (code !== 0) return `It said:\n${lastWords || `(nothing, exit status ${code})`}`;
    if (wasInUse) return 'Another one that Brivon has started before is still running: end that first.';
    const advice = process.platform === 'win32' ? ' It may do so when an administrator starts it: start Brivon without those rights.' : '';
    return `It ended at once, without a window that Brivon could use.${advice}${lastWords && ` It said:\n${lastWords}`}`;
}

/** A window may go while it is being told something. */
const ignore = () => {};
