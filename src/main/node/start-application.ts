import { spawn } from 'node:child_process';
import { join, sep } from 'node:path';
import { isDev, sourceRootDir } from '../../base/node/application-folder.ts';
import { brivonVersion } from '../../base/common/brivon-version.ts';
import { applicationInfo } from '../../platform/common/application-info.ts';
import { startDatabase } from '../../platform/node/database/start-database.ts';
import { Desktop } from '../../platform/node/desktop/desktop.ts';
import { findBrowser, missingBrowserMessage, missingDisplayMessage } from '../../platform/node/desktop/find-browser.ts';
import { printToPdf } from '../../platform/node/desktop/print-to-pdf.ts';
import type { SecondStart, SingleInstance } from '../../platform/node/desktop/single-instance.ts';
import { serveFiles } from '../../platform/node/files/files.ts';
import { Pages } from '../../platform/node/messages/pages.ts';
import { serveScripts } from '../../platform/node/scripts/serve-scripts.ts';
import { ApplicationServer } from '../../platform/node/server/application-server.ts';
import { Settings } from '../../platform/node/settings/settings.ts';
import { serveSystem } from '../../platform/node/system/serve-system.ts';
import { followMenus } from '../../platform/node/windows/application-menu.ts';
import { fileOf, handleSecondStart } from '../../platform/node/windows/project-files.ts';
import { serveWindows } from '../../platform/node/windows/serve-windows.ts';
import { WindowRegistry } from '../../platform/node/windows/window-registry.ts';
import { keepShortcuts } from '../../shortcuts/node/keep-shortcuts.ts';
import { serveAbout } from '../../ui/node/serve-about.ts';
import { startExtensions } from './start-extensions.ts';
import { startInstruments } from './start-instruments.ts';

export interface ApplicationStart {
    instance: SingleInstance;
    start: SecondStart;
    userDataFolder: string;
    serve: boolean;
}

/** Starts everything that a window needs, the browser first, since it takes longest. */
export async function startApplication({ instance, start, userDataFolder, serve }: ApplicationStart): Promise<void> {
    const browserPath = findBrowser()?.path;
    const problem = serve ? undefined : (missingDisplayMessage() ?? (browserPath ? undefined : missingBrowserMessage()));
    if (problem !== undefined) {
        console.error(problem);
        process.exitCode = 1;
        return;
    }

    const pages = new Pages();
    const settings = new Settings(userDataFolder);
    const registry = new WindowRegistry(pages, settings);
    let shellReady: Promise<unknown> = Promise.resolve();
    const server = await ApplicationServer.listen({
        pages,
        pagesFolder: join(sourceRootDir(), 'pages'),
        withPort: serve,
        shellReady: () => shellReady
    });
    const desktop = serve ? undefined : openDesktop(registry, server, settings, { browserPath: browserPath!, userDataFolder });
    shellReady = desktop?.ready ?? shellReady;

    const settingsMirror = settings.serve(pages);
    serveFiles(pages);
    serveScripts(server.routes);
    const database = startDatabase({ settings, userDataFolder, pages, workerProgram: new URL('./worker.js', import.meta.url) });
    const transactions = database.database.undoManager;
    followMenus(pages, registry, { settings: settingsMirror, transactions, isDev });
    publishInfo(pages, userDataFolder, settings.problem);
    const extensions = startExtensions({ pages, server, settings: settingsMirror, userDataFolder });
    keepShortcuts(pages, database.database, extensions);
    const instruments = startInstruments({ pages, server, database: database.database });

    const quit = async ({ restart = false } = {}) => {
        if (!(await registry.closeAll())) return;
        await end();
        if (restart) spawn(process.execPath, process.argv.slice(1), { stdio: 'inherit', detached: true }).unref();
    };
    let ending: Promise<void> | undefined;
    const end = () =>
        (ending ??= (async () => {
            await desktop?.quit();
            await server.close();
            instruments.close();
            await database.close();
            await instance.release();
        })());
    registry.onAllClosed = () => void end();
    void desktop?.ended.then(end);
    for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void end().then(() => process.exit()));

    serveSystem(pages, () => void quit({ restart: true }));
    serveAbout(pages);
    serveWindows(pages, registry, {
        desktop,
        transactions,
        removeFromMru: path => settings.removeFromMru(path),
        commandLineFile: fileOf(start),
        print: job => {
            if (!browserPath) throw new Error(missingBrowserMessage());
            return printToPdf(browserPath, { ...job, styleSheet: '' });
        },
        quit: () => void quit()
    });
    instance.onSecondStart(second => void handleSecondStart(registry, second));
    if (serve) console.log(`Open ${server.createEntrance()}`);
    await desktop?.ready.catch(async error => {
        console.error(`The window can't be opened: ${error.message}`);
        process.exitCode = 1;
        await end();
    });
}

function openDesktop(registry: WindowRegistry, server: ApplicationServer, settings: Settings, paths: { browserPath: string; userDataFolder: string }): Desktop {
    const { port, identity } = server;
    const options = {
        browserPath: paths.browserPath,
        profileFolder: join(paths.userDataFolder, 'browser'),
        port,
        secretCookie: { name: identity.cookieName, value: identity.secret },
        isDarkTheme: settings.isDarkTheme
    };
    return registry.startDesktop(first => new Desktop(options, first));
}

function publishInfo(pages: Pages, userDataFolder: string, problem: string | undefined): void {
    pages.mirror(applicationInfo).change({
        version: brivonVersion,
        userDataFolder,
        pathSeparator: sep,
        platform: process.platform === 'darwin' || process.platform === 'win32' ? process.platform : 'linux',
        isDev,
        startNotices: problem ? [{ kind: 'warning', text: problem }] : []
    });
}
