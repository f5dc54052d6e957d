/*
 * Builds the services behind the pages, then lets the pages in and arranges how everything ends.
 * The parts are made in a loop, because a database can prove useless while they are being made;
 * each turn makes new ones and knows the databases that failed before. Only complete parts go on
 * to `openWindows`, which opens the server and connects signals, closed windows and a crashed
 * browser to one common end.
 */
import { homedir } from 'node:os';
import { join, resolve, sep } from 'node:path';
import { isDev, sourceRootDir } from '../../base/node/application-folder.ts';
import { brivonVersion } from '../../base/common/brivon-version.ts';
import { serveCharts } from '../../charts/node/serve-charts.ts';
import { WebSimulators } from '../../instrument/node/transports/web-simulator/web-simulators.ts';
import { applicationInfo } from '../../platform/common/application-info.ts';
import type { SettingsState } from '../../platform/common/settings/settings-service.ts';
import { serveDatabaseTransfer } from '../../home/node/transfer/serve-database-transfer.ts';
import type { UselessDatabases } from '../../platform/node/database/open-database.ts';
import { type StartWatch, takeStuckDatabase, watchStart } from '../../platform/node/database/stuck-start.ts';
import { startDatabase, UselessDatabase } from '../../platform/node/start-database.ts';
import type { Desktop, NewWindow } from '../../platform/node/desktop/desktop.ts';
import { servePrinting } from '../../platform/node/desktop/serve-printing.ts';
import { type Preparation, showPreparation } from '../../platform/node/desktop/show-preparation.ts';
import type { SecondStart, SingleInstance } from '../../platform/node/desktop/single-instance.ts';
import { serveFiles } from '../../platform/node/files/files.ts';
import { serveUnsavedCopies } from '../../platform/node/files/serve-unsaved-copies.ts';
import type { MirrorSource } from '../../platform/node/messages/mirrors.ts';
import { Notices } from '../../platform/node/messages/notices.ts';
import { Pages } from '../../platform/node/messages/pages.ts';
import { servePasswords } from '../../platform/node/passwords/serve-passwords.ts';
import { serveScripts } from '../../platform/node/scripts/serve-scripts.ts';
import { ApplicationServer } from '../../platform/node/server/application-server.ts';
import type { ReservedPort } from '../../platform/node/server/reserved-port.ts';
import { keepViewState } from '../../platform/node/settings/keep-view-state.ts';
import type { Settings } from '../../platform/node/settings/settings.ts';
import { serveSystem } from '../../platform/node/system/serve-system.ts';
import { followMenus } from '../../platform/node/windows/application-menu.ts';
import { fileOf, handleSecondStart } from '../../platform/node/windows/project-files.ts';
import { rememberStandstills } from '../../platform/node/windows/remember-standstills.ts';
import { serveWindows } from '../../platform/node/windows/serve-windows.ts';
import { WindowRegistry } from '../../platform/node/windows/window-registry.ts';
import { keepShortcuts } from '../../shortcuts/node/keep-shortcuts.ts';
import { serveAbout } from '../../ui/node/serve-about.ts';
import { prepareEnd } from './end-application.ts';
import { endOnSignals } from './end-on-signals.ts';
import { followRecords } from './follow-records.ts';
import { startExtensions } from './start-extensions.ts';
import { startInstruments } from './start-instruments.ts';
import { startProjects } from './start-projects.ts';

/**
 * What `main.ts` has at hand before this module is loaded. If the start fails, `main.ts` also
 * quits the desktop and releases the instance.
 */
export interface ApplicationStart {
    instance: SingleInstance;
    start: SecondStart;
    userDataFolder: string;
    settings: Settings;
    reserved: ReservedPort;
    /** The home window, which is opening meanwhile. Absent where the user's own browser shows the pages. */
    window: { desktop: Desktop; first: NewWindow } | undefined;
}

/** Starts everything that a window needs. A database that turns out to be of no use is passed over: nothing of what it holds may keep the windows away. */
export async function startApplication(application: ApplicationStart): Promise<void> {
    const { userDataFolder } = application;
    // Paths of databases to pass over, each with its reason. If database A fails in the first
    // turn, the second gets a map that contains A and its cause.
    const useless = new Map<string, unknown>(takeStuckDatabase(userDataFolder));
    // Outlives the turns of the loop: each turn reports the path that it is opening, and the watch
    // ends with the application.
    const watch = watchStart(new URL('./watch-start.js', import.meta.url), userDataFolder);
    let parts: Parts | undefined;
    while (!parts) {
        try {
            parts = await startParts(application, useless, path => watch.opens(path));
        } catch (error) {
            // Only a useless database is worth another turn. Any other error would come back each
            // time, so it leaves the loop and ends the start.
            if (!(error instanceof UselessDatabase)) throw error;
            useless.set(error.path, error.cause);
        }
    }
    await openWindows(application, parts, watch);
}

type Parts = Awaited<ReturnType<typeof startParts>>;

/** All that pages can ask for. Nothing of it is seen before it is complete: it may have to begin anew with another database. */
async function startParts({ start, userDataFolder, settings, reserved, window }: ApplicationStart, useless: UselessDatabases, onOpening: (path: string) => void) {
    const desktop = window?.desktop;
    const pages = new Pages();
    const notices = new Notices(pages);
    const registry = new WindowRegistry(pages, settings);
    // Made on the reserved port but not opened yet; `openWindows` does that once all services are
    // there. Without a desktop there is no page to prepare, so the shell counts as ready at once.
    const server = new ApplicationServer(reserved, { pages, pagesFolder: join(sourceRootDir(), 'pages'), shellReady: () => desktop?.preparePage() ?? Promise.resolve() });
    const settingsMirror = settings.serve(pages, notices);
    const viewState = keepViewState(pages, userDataFolder, notices);
    rememberStandstills(registry, viewState);
    serveFiles(pages, server.routes);
    const removeUnsavedCopy = serveUnsavedCopies(pages, userDataFolder);
    const simulators = new WebSimulators(pages);
    startProjects({ pages, server, settings: settingsMirror, userDataFolder, simulators });
    servePasswords(pages);
    serveScripts(server.routes);
    // Both programs are separate files next to this module, so they have to keep these names and
    // places when the application is built.
    const database = startDatabase({
        settings,
        userDataFolder,
        pages,
        notices,
        useless,
        onOpening,
        workerProgram: new URL('./worker.js', import.meta.url),
        checkProgram: new URL('./check-database.js', import.meta.url)
    });
    if (desktop) followDesktopSettings(desktop, settingsMirror, start);
    followMenus(pages, registry, { settings: settingsMirror, transactions: database.database.undoManager, isDev });
    publishInfo(pages, userDataFolder);
    serveCharts(pages, server.routes);
    const extensions = startExtensions({ pages, notices, server, settings: settingsMirror, userDataFolder });
    // Has to be finished before the next step, which already works with the records.
    if (database.prepare) await prepareDatabase(database.database.path, database.prepare, window);
    // Everything that reads records at the start belongs in here. A `UselessDatabase` that leaves
    // this function sends `startApplication` into its next turn, so whatever stands above must
    // bear being run again in the same process.
    const instruments = database.tryOut(() => {
        followRecords(database.database, { userDataFolder, viewState, removeUnsavedCopy });
        keepShortcuts(pages, database.database, extensions);
        serveDatabaseTransfer(pages, database);
        return startInstruments({ pages, server, database: database.database, extensions, settings: settingsMirror, simulators });
    });
    return { pages, registry, server, viewState, database, instruments };
}

/** Lets pages in, and ends the application when the last window has closed, or whoever may ends it. */
async function openWindows({ instance, start, settings, window }: ApplicationStart, { pages, registry, server, viewState, database, instruments }: Parts, watch: StartWatch): Promise<void> {
    const desktop = window?.desktop;
    // The home window has been opening on a port that didn't answer yet. By now every service is
    // registered, so its first requests find what they ask for.
    server.open();
    if (window) registry.followDesktop(window.desktop, window.first);

    // `quit` asks the windows first, `end` doesn't. In the list, whatever uses something stands
    // before it: instruments before the database that they record in, and the instance last, so
    // that no other start takes over the folder while settings and view state are still being
    // saved.
    const { quit, end } = prepareEnd(
        () => registry.closeAll(),
        [
            () => watch.end(),
            () => instance.holdStarts(),
            () => desktop?.quit(),
            () => server.close(),
            () => instruments.close(),
            () => database.close(),
            () => settings.saved(),
            () => viewState.saved(),
            () => instance.release()
        ]
    );
    // No window is left that could be asked, so this ends without a question.
    registry.onAllClosed = () => void end();
    // Last words mean a crash, `undefined` an ordinary end. The exit code is only set, because
    // settings and records still have to be saved by `end`. As quitting the desktop is itself a
    // step of the end, `end` may be called here while it is already running, and has to bear that.
    void desktop?.ended.then(lastWords => {
        if (lastWords !== undefined) {
            console.error(`The browser has crashed, and with it all windows. It said:\n${lastWords}`);
            process.exitCode = 1;
        }
        return end();
    });
    endOnSignals({ quit, end });

    serveSystem(pages, () => void quit({ restart: true }));
    serveAbout(pages);
    servePrinting(server.routes);
    serveWindows(pages, registry, {
        desktop,
        transactions: database.database.undoManager,
        removeFromMru: path => settings.removeFromMru(path),
        commandLineFile: fileOf(start),
        quit: () => void quit()
    });
    // Without a desktop and without an open page nothing could show what the second start wants,
    // so it gets a text that says why. Otherwise the answer is `undefined` right away; errors from
    // handling it come later and reach only the console of this process.
    instance.onSecondStart(second => {
        if (!desktop && registry.windows.length === 0) return 'Brivon is running already: it was started with "--serve", and no tab of your browser shows it. End it first, or open such a tab.';
        handleSecondStart(registry, second).catch(error => console.error(error.message));
        return undefined;
    });
    // Printed only now, since whoever opens the address at once must find the server open and its
    // services complete.
    if (!desktop) console.log(`Open ${server.createEntrance()}`);
    // A mistake in one feature must not take the windows and instruments of all others with it.
    process.on('uncaughtException', error => console.error('This went wrong, and nobody has taken care of it:', error));
    // In place of Node's own line, which doesn't tell where it comes from.
    process.removeAllListeners('warning').on('warning', ({ stack }) => console.warn(stack));
    // Closes everything in order before the start is reported as failed. The new error goes on to
    // `main.ts`, which quits the desktop and releases the instance once more, so both must bear a
    // second call.
    await desktop?.ready.catch(async error => {
        await end();
        throw new Error(`The window can't be opened: ${error.message}`);
    });
}

/** Whoever starts the application sees what it is doing. */
function prepareDatabase(path: string, prepare: Preparation, window: ApplicationStart['window']): Promise<void> {
    // Either way the returned promise settles with the preparation, and `startParts` waits for it.
    if (window) return showPreparation(window, path, prepare);
    console.log(`Preparing "${path}" for this version. With many records that takes a while.`);
    return prepare();
}

const INSPECTOR_EXTENSION = 'devToolsExtension=';

/** The browser's own parts follow the theme. An extension of the page inspector can be named on the command line. */
function followDesktopSettings(desktop: Desktop, settings: MirrorSource<SettingsState>, { commandLine, workingFolder }: SecondStart): void {
    // A change that doesn't concern the theme comes without `isDarkTheme`. It must not be taken
    // for `false`, which would turn the browser light.
    settings.subscribe(({ isDarkTheme }) => {
        if (isDarkTheme !== undefined) desktop.setDarkTheme(isDarkTheme).catch(error => console.error('The windows do not follow the theme:', error));
    });
    // Looks at the first argument only. "devToolsExtension=tools/inspector" started in "/home/me"
    // loads "/home/me/tools/inspector"; with nothing after the equals sign, the text is empty and
    // nothing is loaded.
    const extension = commandLine[0]?.startsWith(INSPECTOR_EXTENSION) && commandLine[0].slice(INSPECTOR_EXTENSION.length);
    if (extension) desktop.loadExtension(resolve(workingFolder, extension)).catch(error => console.error(`The extension "${extension}" can't be loaded:`, error.message));
}

function publishInfo(pages: Pages, userDataFolder: string): void {
    // Pages know three platforms. Any system other than macOS and Windows is given as "linux",
    // FreeBSD for instance.
    pages.mirror(applicationInfo).change({
        version: brivonVersion,
        userDataFolder,
        homeFolder: homedir(),
        pathSeparator: sep,
        platform: process.platform === 'darwin' || process.platform === 'win32' ? process.platform : 'linux',
        isDev
    });
}
