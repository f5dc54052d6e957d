/*
 * Acts for pages on their windows: a request is led to the record of the asking page, to one that
 * matches given parameters, or to the home window, which is brought to focus first. Menu entries
 * arrive as the names of commands and are looked up in a table that is built once. The sleep
 * blocker and the project file of the command line are shared by all pages that are served here.
 */
import { existsSync } from 'node:fs';
import { runInAction } from 'mobx';
import { askProgram } from '../../../base/node/programs/ask-program.ts';
import type { ApplicationCommand } from '../../common/windows/menu.ts';
import { shownThingEvent } from '../../common/windows/shown-things.ts';
import { simpleMessageEvent } from '../../common/windows/simple-message.ts';
import type { WindowCommand } from '../../common/windows/window-commands.ts';
import { windowsService } from '../../common/windows/windows-service.ts';
import type { Desktop } from '../desktop/desktop.ts';
import { openLink } from '../desktop/open-outside.ts';
import type { PageConnection, Pages } from '../messages/pages.ts';
import type { TransactionSteps } from './application-menu.ts';
import { openFile } from './project-files.ts';
import { SleepBlocker } from './sleep-blocker.ts';
import type { WindowRecord } from './window-record.ts';
import type { WindowRegistry } from './window-registry.ts';

export interface WindowServices {
    /** Absent when pages open in the user's own browser. */
    desktop: Desktop | undefined;
    transactions: TransactionSteps;
    /** Drops a file that is gone from the recent ones. */
    removeFromMru: (filePath: string) => void;
    /** The project file that this start names, or "". */
    commandLineFile: string;
    /** The user wants to end the application. */
    quit: () => void;
}

/** Answers what pages ask about their windows, the menu's entries among it. */
export function serveWindows(pages: Pages, registry: WindowRegistry, services: WindowServices): void {
    const commands = applicationCommands(registry, services);
    const blocker = new SleepBlocker();
    // A copy that can be used up: it is emptied as soon as one page has asked for it, so that a
    // further window doesn't open the same project again.
    let { commandLineFile } = services;
    /** Does nothing for a page whose window is closing. */
    const inWindow = async (page: PageConnection, act: (record: WindowRecord) => unknown) => {
        // The record is looked up at each request and not kept, as a window can go in between.
        // Awaiting the action lets the page's request end, or fail, together with it.
        const record = registry.findWindowOf(page);
        if (record) await act(record);
    };
    /** Opens a home window where there is none. */
    const inHomeWindow = async (command: WindowCommand) => (await registry.bringHomeWindowToFocus()).send(command);
    pages.on(simpleMessageEvent, (_, message) => pages.emit(simpleMessageEvent, message));
    pages.on(shownThingEvent, (page, thing) => registry.findWindowOf(page)?.thingChanged(thing));
    pages.serve(windowsService, {
        // The page learns when this is done, but the record itself is not sent to it.
        openWindow: async (_, params) => void (await registry.openWindow(params)),
        focusWindow: async (_, params) => {
            const found = registry.findWindowByParams(params);
            // A record can be without a window object. There is nothing to focus then, yet the
            // answer is still true, because the record was found.
            await found?.window?.focus();
            return found !== undefined;
        },
        comeToFront: page => inWindow(page, record => record.window?.focus()),
        closeWindow: (_, params) => {
            const found = registry.findWindowByParams(params);
            // A window that isn't found counts as closed.
            return found ? registry.closeWindow(found) : true;
        },
        showSection: (_, place) => inHomeWindow({ window: 'home/show-section', args: [place] }),
        // The menus are computed from this state, so it is changed in a MobX action: the autorun
        // that follows them runs once the action is over.
        windowSetState: (page, state) => inWindow(page, record => runInAction(() => (record.state = state))),
        tabsChange: (page, tabs) => inWindow(page, record => record.tabsChanged(tabs)),
        focused: page => inWindow(page, record => registry.setFocused(record)),
        moved: page => inWindow(page, record => registry.moved(record)),
        // The command gets the record of the page that sent it, so "close-window" closes the
        // window in which the entry was chosen.
        runCommand: (page, command) => inWindow(page, record => commands[command](record)),
        getFilePath: (page, key) => {
            const window = registry.findWindowOf(page)?.window;
            // The page waits for a path here, so a missing record or window is an error and isn't
            // passed over as in inWindow.
            if (!window) throw new Error('Only a window of the application can tell where a file is');
            return window.getFilePath(key);
        },
        paste: page => inWindow(page, record => record.window?.paste()),
        openRecent: async (page, path) => {
            // Recent files can be deleted or moved at any time. False tells the page that this one
            // is gone, and by then it has been dropped from the list.
            if (!existsSync(path)) {
                services.removeFromMru(path);
                return false;
            }
            await inWindow(page, record => openFile(path, record));
            return true;
        },
        importInstrumentDefinition: (_, path) => inHomeWindow({ window: 'importInstrumentDefinitionFile', args: [path] }),
        openCommandLineProject: page =>
            inWindow(page, record => {
                // The callback reads the variable when it runs, not when it is made: it gets the
                // file only if it runs before the next statement empties it.
                record.pageStarted(() => openFile(commandLineFile, record));
                commandLineFile = '';
            }),
        openLink: (_, url) => openLink(url),
        preventAppSuspension: (page, isPrevented) => blocker.set(page, isPrevented)
    });
}

function applicationCommands(registry: WindowRegistry, { desktop, transactions, quit }: WindowServices): Record<ApplicationCommand, (record: WindowRecord) => unknown> {
    // Records without a window object are left out, as flatMap adds nothing for an empty list.
    const openWindows = () => registry.windows.flatMap(({ window }) => window ?? []);
    // Each function gets the record of the asking page, though some need none. Zooming goes to the
    // desktop and does nothing where that is absent. The "void" at "close-window" lets the request
    // end without waiting for the window to close.
    return {
        'new-window': () => registry.openHomeWindow(),
        'close-window': record => void registry.closeWindow(record),
        quit,
        'undo-transaction': () => transactions.undo(),
        'redo-transaction': () => transactions.redo(),
        'toggle-full-screen': record => record.window?.toggleFullScreen(),
        'toggle-developer-tools': record => record.window?.toggleDeveloperTools(),
        'zoom-in': () => desktop?.zoom(1),
        'zoom-out': () => desktop?.zoom(-1),
        'reset-zoom': () => desktop?.zoom(0),
        minimize: record => record.window?.setMode('minimized'),
        // Minimizes each window of this application by itself; "show-all" focuses them all again.
        hide: () => Promise.all(openWindows().map(window => window.setMode('minimized'))),
        'hide-others': hideOtherApplications,
        'show-all': () => Promise.all(openWindows().map(window => window.focus()))
    };
}

/** Offered on macOS alone. */
function hideOtherApplications(): Promise<unknown> {
    // The frontmost application is spared, whichever it is when the script runs.
    const script = 'tell application "System Events" to set visible of (every process whose visible is true and frontmost is false) to false';
    // A failure is only logged, for instance when macOS denies control of System Events, and the
    // command then ends as if it had worked.
    return askProgram('osascript', ['-e', script]).catch(error => console.error('Other applications could not be hidden:', error.message));
}
