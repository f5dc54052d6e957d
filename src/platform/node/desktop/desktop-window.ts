import { delay } from '../../../base/common/delay.ts';
import type { BrowserPipe } from './browser-pipe.ts';

/** In the screen's coordinates, in whole pixels. */
export interface Rectangle {
    x: number;
    y: number;
    width: number;
    height: number;
}

export type WindowMode = 'normal' | 'minimized' | 'maximized' | 'fullscreen';

export interface WindowPlacement {
    bounds: Rectangle;
    mode: WindowMode;
}

/** A window without a position is placed by the system. */
export interface WishedPlacement {
    bounds: Partial<Pick<Rectangle, 'x' | 'y'>> & Pick<Rectangle, 'width' | 'height'>;
    mode: WindowMode;
}

/** A key is on its way to the page by then, in milliseconds. */
const KEY_TIME = 500;

type Listener = () => void;

/** One window on the screen, with one page in it. */
export class DesktopWindow {
    /** Stands in the address of the page, and stays when the page is loaded again. */
    readonly id: string;
    isCrashed = false;
    /** Let go of, and so out of reach for all that concerns its page. */
    isHanging = false;
    isClosed = false;
    /** Called for every way to close the window but `close`. Until then the window stays open. */
    onCloseRequested: Listener = () => {};
    /** Called when the developer tools are to load the page again, which first stays. */
    onReloadRequested: Listener = () => {};
    onClosed: Listener = () => {};
    onCrashed: Listener = () => {};
    /** The debugging session of the page. */
    session: string;
    #pipe: BrowserPipe;
    #target: string;

    constructor(id: string, pipe: BrowserPipe, target: string, session: string) {
        this.id = id;
        this.#pipe = pipe;
        this.#target = target;
        this.session = session;
    }

    async getPlacement(): Promise<WindowPlacement> {
        const { bounds } = await this.#pipe.send('Browser.getWindowForTarget', { targetId: this.#target });
        const { left, top, width, height, windowState } = bounds;
        return { bounds: { x: left, y: top, width, height }, mode: windowState };
    }

    async setBounds({ x, y, width, height }: WishedPlacement['bounds']): Promise<void> {
        await this.#setWindow({ left: x, top: y, width, height });
    }

    /** A window changes between two modes by way of the normal one. */
    async setMode(mode: WindowMode): Promise<void> {
        if (mode !== 'normal' && (await this.getPlacement()).mode !== 'normal') await this.#setWindow({ windowState: 'normal' });
        await this.#setWindow({ windowState: mode });
    }

    async toggleFullScreen(): Promise<void> {
        const { mode } = await this.getPlacement();
        await this.setMode(mode === 'fullscreen' ? 'normal' : 'fullscreen');
    }

    /** The displays that windows can be on; none where the browser can't tell. */
    async getDisplays(): Promise<Rectangle[]> {
        const { screenInfos = [] } = await this.#send('Emulation.getScreenInfos').catch(() => ({ screenInfos: [] }));
        return (screenInfos as { left: number; top: number; width: number; height: number }[]).map(({ left: x, top: y, width, height }) => ({ x, y, width, height }));
    }

    async focus(): Promise<void> {
        if ((await this.getPlacement()).mode === 'minimized') await this.setMode('normal');
        if (this.isHanging) await this.#pipe.send('Target.activateTarget', { targetId: this.#target });
        else await this.#send('Page.bringToFront');
    }

    /** Loads the page anew, as when it has crashed. */
    async reload(): Promise<void> {
        await this.#send('Page.reload');
    }

    /** Leads the page to another address. */
    async show(address: string): Promise<void> {
        await this.#send('Page.navigate', { url: address });
    }

    /** A mouse may have a key that leads back to what was shown before. */
    async forgetWayBack(): Promise<void> {
        await this.#send('Page.resetNavigationHistory');
    }

    /** Closes the window without asking its page. */
    async close(): Promise<void> {
        if (!this.isClosed) await this.#pipe.send('Target.closeTarget', { targetId: this.#target });
    }

    /** Stops steering the window. Only then the browser closes it, or offers to, while its page hangs. */
    async letGo(): Promise<void> {
        this.isHanging = true;
        // The browser offers it when a key gets no answer. A window that was to be closed before this can't be closed otherwise.
        this.#send('Input.dispatchKeyEvent', { type: 'keyUp', key: 'Shift' }).catch(() => {});
        await delay(KEY_TIME);
        await this.#pipe.send('Target.detachFromTarget', { sessionId: this.session });
    }

    async takeBack(): Promise<void> {
        if (this.isClosed) return;
        await this.#pipe.send('Target.attachToTarget', { targetId: this.#target, flatten: true });
        this.isHanging = false;
    }

    /** Pastes from the clipboard where the page has its focus, which a page can't do by itself. */
    async paste(): Promise<void> {
        await this.#send('Input.dispatchKeyEvent', { type: 'rawKeyDown', commands: ['Paste'] });
    }

    /** Where a file is that the page holds under this key. Pages themselves never learn it. */
    async getFilePath(key: string): Promise<string> {
        const { result } = await this.#send('Runtime.evaluate', { expression: `brivonFiles.get(${JSON.stringify(key)})` });
        if (!result.objectId) throw new Error('The page holds no such file');
        const { path } = await this.#send('DOM.getFileInfo', { objectId: result.objectId });
        return path;
    }

    async toggleDeveloperTools(): Promise<void> {
        const { targetInfos } = await this.#pipe.send('Target.getTargets', { filter: [{}] });
        const isInspector = ({ url, title }: { url: string; title: string }) => url.startsWith('devtools://') && title.includes(`window=${this.id}`);
        const inspector = targetInfos.find(isInspector);
        if (inspector) await this.#pipe.send('Target.closeTarget', { targetId: inspector.targetId });
        else await this.#pipe.send('Target.openDevTools', { targetId: this.#target });
    }

    /** Lets the page know which theme the user has chosen, and keeps an unloaded page from flashing white. */
    async setDarkTheme(isDark: boolean): Promise<void> {
        const color = isDark ? { r: 33, g: 37, b: 41, a: 1 } : undefined;
        await Promise.all([
            this.#send('Emulation.setEmulatedMedia', { features: [{ name: 'prefers-color-scheme', value: isDark ? 'dark' : 'light' }] }),
            this.#send('Emulation.setDefaultBackgroundColorOverride', { color })
        ]);
    }

    async openPopup(url: string, features: string): Promise<void> {
        await this.evaluate(`void open(${JSON.stringify(url)}, '', ${JSON.stringify(features)})`);
    }

    /** A page that nobody has touched would be closed without a question; this counts as a touch. */
    async askBeforeClosing(): Promise<void> {
        await this.evaluate('0');
    }

    /** As when the user had done it. */
    async evaluate(expression: string): Promise<void> {
        await this.#send('Runtime.evaluate', { expression, userGesture: true });
    }

    #send(method: string, params = {}) {
        return this.#pipe.send(method, params, this.session);
    }

    async #setWindow(bounds: Record<string, unknown>) {
        const { windowId } = await this.#pipe.send('Browser.getWindowForTarget', { targetId: this.#target });
        await this.#pipe.send('Browser.setWindowBounds', { windowId, bounds });
    }
}
