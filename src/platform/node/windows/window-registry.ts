import { isDeepStrictEqual } from 'node:util';
import { observable, runInAction } from 'mobx';
import { HOME_WINDOW_URL, type WindowParams } from '../../common/windows/windows-service.ts';
import type { Desktop, NewWindow } from '../desktop/desktop.ts';
import type { Rectangle } from '../desktop/desktop-window.ts';
import type { PageConnection, Pages } from '../messages/pages.ts';
import { addressOf } from './first-window.ts';
import { centre, moveAside, restorePlacement, type SavedWindowStates, stateToSave } from './window-placement.ts';
import { type Standstill, WindowRecord } from './window-record.ts';

/** Moving and resizing come as a stream of changes; the last one counts. */
const PLACE_DELAY = 10;

/** Pages without a question have answered by then. */
const QUESTION_DELAY = 300;

/** The open windows in the order in which they were opened, and the ways to open, find and close them. */
export class WindowRegistry {
    readonly windows = observable.array<WindowRecord>([], { deep: false });
    /** The last window has closed. */
    onAllClosed = () => {};
    /** As in `WindowRecord`. */
    onStandstill = (_standstill: Standstill | undefined): void => {};
    onCrash = (_standstill: Standstill): void => {};
    #savedStates: SavedWindowStates;
    #desktop: Desktop | undefined;
    #closing = new Map<WindowRecord, Promise<boolean>>();
    #normalBounds = new Map<WindowRecord, Rectangle>();
    #placeTimers = new Map<WindowRecord, NodeJS.Timeout>();
    #lastId = 0;

    constructor(pages: Pages, savedStates: SavedWindowStates) {
        this.#savedStates = savedStates;
        pages.onConnect(page => this.#connected(page));
    }

    /** Takes over the desktop with the home window that it started with. Without this call, pages open in the user's own browser. */
    followDesktop(desktop: Desktop, first: NewWindow): void {
        this.#desktop = desktop;
        const record = this.#add(HOME_WINDOW_URL, first.id);
        const saved = this.#savedStates.getWindowState(record.url);
        desktop
            .windowOpened(record.id)
            .then(async window => {
                this.#opened(record, window);
                // Only now the displays are known.
                const displays = await window.getDisplays();
                const { bounds, mode } = restorePlacement(saved, displays);
                if (displays[0] && !isDeepStrictEqual(bounds, first.placement?.bounds)) await window.setBounds(centre(bounds, displays[0]));
                // The browser starts full screen when it is told to, but never maximized.
                if (mode === 'maximized') await window.setMode(mode);
            })
            .catch(ignore);
    }

    /** Opens a new window, even when one with the same address is open. */
    async openWindow({ url }: WindowParams): Promise<WindowRecord> {
        if (!this.#desktop) throw new Error('Open a further window with a new tab of your browser');
        const displays = await this.windows.find(({ window }) => window)?.window!.getDisplays();
        const placement = restorePlacement(this.#savedStates.getWindowState(url), displays);
        const isFurther = this.findWindowByParams({ url }) !== undefined;
        if (isFurther) placement.bounds = moveAside(placement.bounds, displays);
        const record = this.#add(url);
        try {
            this.#opened(record, await this.#desktop.openWindow({ id: record.id, address: addressOf(record.id, url, isFurther), placement }));
        } catch (error) {
            this.#remove(record);
            throw error;
        }
        return record;
    }

    openHomeWindow(): Promise<WindowRecord> {
        return this.openWindow({ url: HOME_WINDOW_URL });
    }

    findWindowByParams({ url }: WindowParams): WindowRecord | undefined {
        return this.windows.find(record => record.url === url);
    }

    findWindowOf(page: PageConnection): WindowRecord | undefined {
        return this.windows.find(record => record.id === page.windowId);
    }

    /** Whether one window can be closed without ending the application. */
    get hasSeveralWindows(): boolean {
        return this.#desktop !== undefined && this.windows.length > 1;
    }

    async bringHomeWindowToFocus(): Promise<WindowRecord> {
        const home = this.findWindowByParams({ url: HOME_WINDOW_URL });
        if (!home) return this.openHomeWindow();
        // Whoever starts the application once more has found it useless.
        if (home.window?.isCrashed) await home.window.reload();
        await home.window?.focus();
        return home;
    }

    setFocused(focused: WindowRecord): void {
        runInAction(() => {
            for (const record of this.windows) record.focused = record === focused;
        });
    }

    /** Asks the window's page, each time anew, and closes the window when it agrees. */
    closeWindow(record: WindowRecord): Promise<boolean> {
        let closing = this.#closing.get(record);
        if (!closing) {
            closing = this.#close(record).finally(() => this.#closing.delete(record));
            this.#closing.set(record, closing);
        }
        return closing;
    }

    /** Closes all windows, the oldest last, with those that open meanwhile. When one refuses, all stay as they are. */
    async closeAll(): Promise<boolean> {
        const agreed = new Set<WindowRecord>();
        const findNext = () => this.windows.findLast(record => !agreed.has(record));
        for (let next = findNext(); next; next = findNext()) {
            if (!(await this.#ask(next))) return false;
            agreed.add(next);
        }
        for (const record of agreed) if (this.windows.includes(record)) await this.#shut(record);
        return true;
    }

    /** The window may have another place on the screen now. */
    moved(record: WindowRecord): void {
        clearTimeout(this.#placeTimers.get(record));
        this.#placeTimers.set(record, setTimeout(() => void this.#savePlace(record), PLACE_DELAY));
    }

    #add(url: string, id = `window-${++this.#lastId}`): WindowRecord {
        const record = new WindowRecord(id, url);
        record.onStandstill = standstill => this.onStandstill(standstill);
        record.onCrash = standstill => this.onCrash(standstill);
        runInAction(() => this.windows.push(record));
        return record;
    }

    #opened(record: WindowRecord, window: NonNullable<WindowRecord['window']>) {
        record.window = window;
        window.onCloseRequested = () => void this.closeWindow(record);
        window.onReloadRequested = () => record.send({ window: 'reload' });
        window.onClosed = () => this.#remove(record);
        window.onCrashed = () => record.crashed();
        if (window.isClosed) this.#remove(record);
        // It was to be closed before it was there.
        else if (!this.windows.includes(record)) window.close().catch(ignore);
    }

    async #close(record: WindowRecord): Promise<boolean> {
        const mayClose = await this.#ask(record);
        if (mayClose) await this.#shut(record);
        return mayClose;
    }

    async #ask(record: WindowRecord): Promise<boolean> {
        await this.#savePlace(record);
        // A page that doesn't answer at once asks the user, who may be in another window.
        const question = setTimeout(() => void record.window?.focus().catch(ignore), QUESTION_DELAY);
        const mayClose = await record.mayClose();
        clearTimeout(question);
        return mayClose;
    }

    async #shut(record: WindowRecord): Promise<void> {
        await record.closes();
        // A tab of the user's own browser stays until the user closes it.
        if (!this.#desktop) return;
        if (record.window) await record.window.close().catch(ignore);
        this.#remove(record);
    }

    #remove(record: WindowRecord) {
        clearTimeout(this.#placeTimers.get(record));
        this.#placeTimers.delete(record);
        this.#normalBounds.delete(record);
        if (runInAction(() => this.windows.remove(record)) && this.windows.length === 0 && this.#desktop) this.onAllClosed();
    }

    /** A page of an unknown window is a tab of the user's own browser. */
    #connected(page: PageConnection) {
        const known = this.findWindowOf(page);
        const record = known ?? this.#add(HOME_WINDOW_URL, page.windowId);
        record.connected(page);
        if (!this.windows.some(({ focused }) => focused)) this.setFocused(record);
        if (!known) page.own(() => this.#remove(record));
    }

    async #savePlace(record: WindowRecord) {
        clearTimeout(this.#placeTimers.get(record));
        const { window, url } = record;
        if (!window || window.isCrashed) return;
        try {
            const [placement, displays] = await Promise.all([window.getPlacement(), window.getDisplays()]);
            if (placement.mode === 'minimized') return;
            const known = this.#normalBounds.get(record) ?? this.#savedStates.getWindowState(url)?.bounds ?? placement.bounds;
            const normalBounds = placement.mode === 'normal' ? placement.bounds : known;
            this.#normalBounds.set(record, normalBounds);
            this.#savedStates.setWindowState(url, stateToSave(placement, normalBounds, displays));
        } catch {
            // The window has closed meanwhile.
        }
    }
}

const ignore = () => {};
