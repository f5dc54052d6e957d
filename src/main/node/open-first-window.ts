import { accessSync, constants, mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { describeWriteError } from '../../base/common/file-errors.ts';
import { Desktop } from '../../platform/node/desktop/desktop.ts';
import { findBrowser, missingBrowserMessage, missingDisplayMessage } from '../../platform/node/desktop/find-browser.ts';
import type { ReservedPort } from '../../platform/node/server/reserved-port.ts';
import type { Settings } from '../../platform/node/settings/settings.ts';
import { firstWindow } from '../../platform/node/windows/first-window.ts';

/** Opens the home window on a port that answers later. Throws what the user should read when that can't be done here. */
export function openFirstWindow(reserved: ReservedPort, settings: Settings, userDataFolder: string) {
    const browserPath = findBrowser()?.path;
    const problem = missingDisplayMessage() ?? (browserPath ? undefined : missingBrowserMessage());
    if (problem !== undefined) throw new Error(problem);
    const profileFolder = join(userDataFolder, 'browser');
    makeProfileFolder(profileFolder);
    const first = firstWindow(settings);
    const options = {
        browserPath: browserPath!,
        profileFolder,
        server: reserved,
        isDarkTheme: settings.isDarkTheme
    };
    return { first, desktop: new Desktop(options, first) };
}

/** The browser itself asks the user, in front of no window of ours, what to do about a folder that it can't use. */
function makeProfileFolder(path: string): void {
    try {
        mkdirSync(path, { recursive: true, mode: 0o700 });
        accessSync(path, constants.W_OK);
    } catch (error) {
        throw new Error(`The folder "${path}", which the windows need, can't be used. ${describeWriteError(error)}`);
    }
}
