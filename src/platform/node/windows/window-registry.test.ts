/*
 * Runs the real registry, records and `Pages` against fake windows and sockets. `open` makes one
 * fake window and one socket for each window, so `fakes[i]` and `sockets[i]` belong together in
 * the order of opening, with the home window of `beforeEach` at 0. A test sets `answer` or
 * `isResponding` to play the page, then closes or opens windows and looks at the fakes and the
 * recorded frames. Frames are arrays that begin with their kind: 0 asks, 1 answers, 2 reports an
 * error and 3 carries an event.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { windowPageService } from '../../common/windows/windows-service.ts';
import type { Desktop } from '../desktop/desktop.ts';
import type { DesktopWindow } from '../desktop/desktop-window.ts';
import { Pages, type PageSocket } from '../messages/pages.ts';
import { handleSecondStart, openFile } from './project-files.ts';
import { firstWindow } from './first-window.ts';
import type { SavedWindowStates } from './window-placement.ts';
import { PATIENCE } from './window-record.ts';
import { WindowRegistry } from './window-registry.ts';

const display = { x: 0, y: 0, width: 1920, height: 1080 };
const bounds = { x: 10, y: 20, width: 1000, height: 800 };

/**
 * The registry replaces both handlers when the window is there. Calling `onCloseRequested` then
 * plays the user who closes the window.
 */
class FakeWindow {
    isCrashed = false;
    isClosed = false;
    onCloseRequested = () => {};
    onClosed = () => {};
    focus = vi.fn(async () => {});
    setMode = vi.fn(async () => {});
    setBounds = vi.fn(async () => {});
    letGo = vi.fn(async () => {});
    takeBack = vi.fn(async () => {});
    getPlacement = async () => ({ bounds, mode: 'normal' });
    getDisplays = async () => [display];
    /**
     * Reports the closing before it resolves, so the registry removes the record through
     * `onClosed` first. Its own removal afterwards finds nothing, and `onAllClosed` is called just
     * once.
     */
    close = async () => {
        this.isClosed = true;
        this.onClosed();
    };
}

let pages: Pages;
let registry: WindowRegistry;
let saved: SavedWindowStates;
let fakes: FakeWindow[];
let sockets: { sent: unknown[][]; answer: () => unknown; isResponding: boolean; answerLate: () => void; close: () => void }[];

/** A window opens and its page connects; what the page answers when it is asked to close is `answer`'s matter. */
function open(id: string): DesktopWindow {
    const fake = new FakeWindow();
    fakes.push(fake);
    // Both are replaced once listeners are set. The functions below look them up when they run, so
    // they reach the listener of that time.
    let hear = (_: string) => {};
    let closed = () => {};
    // `answerLate` takes the call number from the last frame sent, so the open question has to be
    // the latest one.
    const page = { sent: [] as unknown[][], answer: (): unknown => true, isResponding: true, answerLate: () => hear(JSON.stringify([1, page.sent.at(-1)![1], true])), close: () => closed() };
    const socket: PageSocket = {
        waiting: () => 0,
        onEmpty() {},
        send: frame => {
            const message = JSON.parse(frame as string);
            page.sent.push(message);
            const [kind, call, service, method] = message;
            // Undefined stands for silence, which is why a false `isResponding` becomes undefined.
            // `closing` gets the same answer as `beforeClose`.
            const answer = () => (method === 'isResponding' ? page.isResponding || undefined : page.answer());
            // Events are recorded above but get no reply.
            if (kind !== 0 || service !== windowPageService.name) return;
            void Promise.resolve(answer()).then(
                result => result !== undefined && hear(JSON.stringify([1, call, result])),
                error => hear(JSON.stringify([2, call, error.message]))
            );
        },
        close: () => closed(),
        onFrame: listener => (hear = listener),
        onClose: listener => (closed = listener)
    };
    sockets.push(page);
    // The record must be in the registry by now, or the page would count as a tab of the user's
    // own browser.
    pages.connect(id, 0, socket);
    return fake as unknown as DesktopWindow;
}

beforeEach(async () => {
    vi.spyOn(console, 'log').mockReturnValue();
    [pages, fakes, sockets] = [new Pages(), [], []];
    saved = { getWindowState: () => undefined, setWindowState: vi.fn() };
    registry = new WindowRegistry(pages, saved);
    const desktop = { windowOpened: async (id: string) => open(id), openWindow: async ({ id }: { id: string }) => open(id) } as unknown as Desktop;
    registry.followDesktop(desktop, firstWindow(saved));
    // `followDesktop` returns no promise, so the test has to wait for the window itself.
    await vi.waitFor(() => expect(registry.windows[0]!.window).toBeDefined());
});

test('a window that refuses stays, is asked again at the next close, and its place is kept each time', async () => {
    // The page refuses only after the focus has come, which the registry gives when a question
    // stays open for 300 ms. An answer at once would cancel that.
    const home = registry.windows[0]!;
    // The user, who may be in another window, has to see the question first.
    sockets[0]!.answer = () => vi.waitFor(() => expect(fakes[0]!.focus).toHaveBeenCalledOnce()).then(() => false);
    expect(await registry.closeWindow(home)).toBe(false);
    expect(fakes[0]!.isClosed).toBe(false);
    expect(saved.setWindowState).toHaveBeenCalledWith('home/index', { bounds, isMaximized: false, isFullScreen: false, displayBounds: display });

    const allClosed = vi.fn();
    registry.onAllClosed = allClosed;
    sockets[0]!.answer = () => true;
    // The first closing has left the registry's map, so this asks the page again instead of
    // sharing the old refusal.
    fakes[0]!.onCloseRequested();
    await vi.waitFor(() => expect(allClosed).toHaveBeenCalled());
    expect(registry.windows).toHaveLength(0);
});

test('a page that can not be asked yet keeps no window; one that fails later does', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const other = await registry.openWindow({ url: 'home/index?7' });
    // Both pages fail alike. Only `pageStarted` makes the difference: before it the window closes,
    // after it the failure is logged and the window stays.
    sockets[0]!.answer = sockets[1]!.answer = () => Promise.reject(new Error('There is no operation "beforeClose"'));
    expect(await registry.closeWindow(other)).toBe(true);
    registry.windows[0]!.pageStarted();
    expect(await registry.closeWindow(registry.windows[0]!)).toBe(false);
});

test('the first window comes back maximized', async () => {
    // To be set before `followDesktop`, which reads the saved state at once.
    saved.getWindowState = () => ({ bounds, isMaximized: true, isFullScreen: false, displayBounds: display });
    registry = new WindowRegistry(pages, saved);
    registry.followDesktop({ windowOpened: async (id: string) => open(id) } as unknown as Desktop, firstWindow(saved));
    await vi.waitFor(() => expect(fakes.at(-1)!.setMode).toHaveBeenCalledWith('maximized'));
});

test('the first window of all stays where the system puts it, unless the display is too small for it', async () => {
    const small = { ...display, width: 1024, height: 600 };
    registry.followDesktop({ windowOpened: async (id: string) => Object.assign(open(id), { getDisplays: async () => [small] }) } as unknown as Desktop, firstWindow(saved));
    // The window takes the whole width and all the height below the top 30: 30 + 570 = 600.
    await vi.waitFor(() => expect(fakes.at(-1)!.setBounds).toHaveBeenCalledWith({ x: 0, y: 30, width: 1024, height: 570 }));
    expect(fakes[0]!.setBounds).not.toHaveBeenCalled();
});

test('a crashed page is loaded anew when the application is started once more', async () => {
    const reload = vi.fn(async () => {});
    // `FakeWindow` has no `reload` of its own, so it is added here.
    Object.assign(fakes[0]!, { isCrashed: true, reload });
    await registry.bringHomeWindowToFocus();
    expect(reload).toHaveBeenCalledOnce();
});

test('ending the application asks the windows in turn, and all stay when one refuses', async () => {
    await registry.openWindow({ url: 'home/index?7' });
    await registry.openWindow({ url: 'home/index?8' });
    // The newest window is asked first, so `?8` agrees, `?7` refuses and the home window isn't
    // asked at all.
    sockets[1]!.answer = () => false;
    // What a window leaves to the next start, it leaves when it closes.
    const told = () => sockets.map(({ sent }) => sent.some(([, , , method]) => method === 'closing'));
    // The elements are evaluated in order, so `told` looks only when `closeAll` is done. `closing`
    // is sent after all have agreed, hence to nobody here.
    expect([await registry.closeAll(), told()]).toEqual([false, [false, false, false]]);
    expect(registry.windows.map(({ url }) => url)).toEqual(['home/index', 'home/index?7', 'home/index?8']);
    sockets[1]!.answer = () => true;
    expect([await registry.closeAll(), told()]).toEqual([true, [true, true, true]]);
});

test('a window that opens while the others are asked is asked too, and one that was to be closed before it was there closes', async () => {
    // The new window has not agreed yet, so the search for the next one finds it after the home
    // window's answer.
    sockets[0]!.answer = async () => {
        await registry.openWindow({ url: 'home/index?7' });
        sockets[1]!.answer = () => false;
        return true;
    };
    expect(await registry.closeAll()).toBe(false);
    expect(registry.windows.map(({ url }) => url)).toEqual(['home/index', 'home/index?7']);

    // The record is added only after the displays have been asked for, so it isn't in the list at
    // once.
    const opening = registry.openWindow({ url: 'home/index?8' });
    await vi.waitFor(() => expect(registry.windows).toHaveLength(3));
    await registry.closeWindow(registry.windows[2]!);
    await opening;
    expect(fakes.map(fake => fake.isClosed)).toEqual([false, false, true]);
});

test('tabs of the user\'s own browser are asked too, and keep their menu until they are closed', async () => {
    // Without `followDesktop` there is no desktop: an agreed close says farewell to the page but
    // leaves the record until the socket closes.
    registry = new WindowRegistry(pages, saved);
    open('tab');
    expect(await registry.closeAll()).toBe(true);
    expect(registry.windows).toHaveLength(1);
    expect(registry.hasSeveralWindows).toBe(false);
    sockets.at(-1)!.close();
    expect(registry.windows).toHaveLength(0);
});

test('a crashed page, and one that is lost while it thinks, do not keep their window', async () => {
    const other = await registry.openWindow({ url: 'home/index?7' });
    fakes[1]!.isCrashed = true;
    // Silence here shows that a crashed page isn't waited for.
    sockets[1]!.answer = () => undefined;
    expect(await registry.closeWindow(other)).toBe(true);
    expect(registry.windows).toHaveLength(1);

    // `void` makes the answer undefined, so the socket closes while the question is still open.
    sockets[0]!.answer = () => void setTimeout(sockets[0]!.close);
    expect(await registry.closeWindow(registry.windows[0]!)).toBe(true);
});

test('a page that hangs is given up after a while; one that only thinks about its answer is waited for', async () => {
    vi.useFakeTimers();
    try {
        // `isResponding` is still answered, so the close waits for `beforeClose` without limit.
        sockets[0]!.answer = () => undefined;
        const closing = vi.fn();
        void registry.closeWindow(registry.windows[0]!).then(closing);
        await vi.advanceTimersByTimeAsync(10 * PATIENCE);
        expect(closing).not.toHaveBeenCalled();

        await registry.openWindow({ url: 'home/index?7' });
        Object.assign(sockets[1]!, { answer: () => undefined, isResponding: false });
        void registry.closeWindow(registry.windows[1]!).then(closing);
        // By then the record's watch has noticed the standstill, after 2000 + 3000 ms, so `closes`
        // skips the farewell and its 500 ms.
        await vi.advanceTimersByTimeAsync(PATIENCE + 1);
        expect(closing).toHaveBeenCalledExactlyOnceWith(true);
    } finally {
        vi.useRealTimers();
    }
});

test('the browser may close the window of a page that hangs, until the page answers again', async () => {
    vi.useFakeTimers();
    try {
        // The home window's watch began on the real clock, so a window opened under the fake one
        // is needed.
        await registry.openWindow({ url: 'home/index?7' });
        const [fake, page] = [fakes[1]!, sockets[1]!];
        await vi.advanceTimersByTimeAsync(3 * PATIENCE);
        expect(fake.letGo).not.toHaveBeenCalled();
        page.isResponding = false;
        // The next question comes within 2000 ms, then 3000 and 10,000 ms pass without an answer.
        // So the window is let go after 15,000 ms at the latest, and only once, since the watch
        // asks nothing more until that answer comes.
        await vi.advanceTimersByTimeAsync(3 * PATIENCE);
        expect([fake.letGo.mock.calls.length, fake.takeBack.mock.calls.length]).toEqual([1, 0]);
        page.answerLate();
        await vi.advanceTimersByTimeAsync(1);
        expect(fake.takeBack).toHaveBeenCalledOnce();
    } finally {
        vi.useRealTimers();
    }
});

test('a second start can ask for the project of the home window to be loaded again; nothing is shown or opened then', async () => {
    const reload = () => handleSecondStart(registry, { commandLine: ['--reload-project', 'a.qel-project'], workingFolder: '/' });
    const [home] = registry.windows;
    // Until then the command would wait in the record and no frame would be sent.
    home!.pageStarted();
    await reload();
    expect(sockets[0]!.sent).toEqual([[3, 'window-command', { window: 'reload-project' }]]);
    expect(fakes[0]!.focus).not.toHaveBeenCalled();
    await registry.closeWindow(home!);
    await reload();
    expect(registry.windows).toHaveLength(0);
});

test('a second start shows the home window and opens its file there, once the page is ready', async () => {
    const home = registry.windows[0]!;
    await registry.closeWindow(home);
    await handleSecondStart(registry, { commandLine: ['Mine.QEL-PROJECT'], workingFolder: '/work' });
    const [reopened] = registry.windows;
    // The file's command is held back until the page has started.
    expect(sockets[1]!.sent).toEqual([]);
    // What `begin` sends goes out at once, ahead of the waiting command, so `first` comes before
    // `Mine`.
    reopened!.pageStarted(() => openFile('/work/first.qel-project', reopened!));
    expect(sockets[1]!.sent).toEqual(['/work/first.qel-project', '/work/Mine.QEL-PROJECT'].map(path => [3, 'window-command', { window: 'open-project', args: [path] }]));
    expect(fakes[1]!.focus).not.toHaveBeenCalled();
    await handleSecondStart(registry, { commandLine: ['notes.txt'], workingFolder: '/work' });
    expect(fakes[1]!.focus).toHaveBeenCalled();
    // A file that is no project only brings the window to the front.
    expect(sockets[1]!.sent).toHaveLength(2);
});
