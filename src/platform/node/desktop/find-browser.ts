/*
 * Looks for a Chromium-like browser and words the messages for when there is none, or no display.
 * The search and both messages take the same description of the computer, by default the real one,
 * so they judge by the same environment. The search returns undefined instead of throwing; showing
 * the matching message is left to the caller.
 */
import { homedir } from 'node:os';
import { isAbsolute, join } from 'node:path';
import { findProgram, isExecutable, type ProgramSurroundings } from '../../../base/node/programs/find-program.ts';
import browsers from './browsers.json' with { type: 'json' };

interface Surroundings extends ProgramSurroundings {
    home: string;
}

/**
 * Called anew for each default argument, so a change to the environment counts from the next call
 * on.
 */
const here = (): Surroundings => ({ platform: process.platform, environment: process.env, home: homedir(), isProgram: isExecutable });

/** The browser that draws the windows: the one named by BRIVON_BROWSER, else one on the PATH, else one in a usual place. */
export function findBrowser(surroundings = here()): { path: string } | undefined {
    const { environment, isProgram } = surroundings;
    const onPath = (name: string) => findProgram(name, surroundings);
    const chosen = environment.BRIVON_BROWSER;
    if (chosen) {
        // A separator makes it a path, which is taken as it stands; a bare name such as
        // google-chrome is looked up on the PATH.
        const path = isAbsolute(chosen) || /[\\/]/.test(chosen) ? (isProgram(chosen) ? chosen : undefined) : onPath(chosen);
        // A wrong setting ends the search here, even if other browsers are installed;
        // `missingBrowserMessage` then names the value.
        return path ? { path } : undefined;
    }
    // In the order in which they are preferred.
    for (const name of browsers.names) {
        const path = onPath(name);
        if (path) return { path };
    }
    const path = usualPlaces(surroundings).find(isProgram);
    return path ? { path } : undefined;
}

function usualPlaces({ platform, environment, home }: Surroundings): string[] {
    if (platform === 'darwin') {
        const programs = ['Chromium', 'Google Chrome', 'Microsoft Edge'].map(name => `${name}.app/Contents/MacOS/${name}`);
        // The folder counts before the browser: Microsoft Edge in /Applications wins over Chromium
        // in the home folder.
        return ['/Applications', join(home, 'Applications')].flatMap(folder => programs.map(program => join(folder, program)));
    }
    if (platform === 'win32') {
        // Variables that aren't set are dropped, since `join` throws on undefined.
        const folders = [environment.LOCALAPPDATA, environment.ProgramFiles, environment['ProgramFiles(x86)']].filter(folder => folder !== undefined);
        const programs = ['Chromium/Application/chrome.exe', 'Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe'];
        // Here the browser counts before the folder: Chromium in the last folder wins over Chrome
        // in the first.
        return programs.flatMap(program => folders.map(folder => join(folder, program)));
    }
    return browsers.linuxPlaces;
}

/** What the user reads when `findBrowser` finds none. */
export function missingBrowserMessage({ platform, environment } = here()): string {
    if (environment.BRIVON_BROWSER)
        return `BRIVON_BROWSER names "${environment.BRIVON_BROWSER}", but there is no such program. Set it to the path of Chromium, Chrome or Edge, or unset it.`;
    const how: Partial<Record<NodeJS.Platform, string>> = {
        linux: 'Install one from your distribution, for instance with "sudo apt install chromium".',
        darwin: 'Install one, for instance with "brew install --cask chromium" or from google.com/chrome.',
        win32: 'Install one, for instance with "winget install Google.Chrome" or from google.com/chrome.'
    };
    return [
        'Brivon draws its windows with Chromium, Chrome or Edge, and none of them was found.',
        how[platform] ?? 'Install one of them.',
        'If it is installed in an unusual place, set BRIVON_BROWSER to its path.'
    ].join('\n');
}

/** What the user reads when no window can be opened because there is no display; undefined when there is one. */
export function missingDisplayMessage({ platform, environment } = here()): string | undefined {
    // What counts is whether a variable is set, not whether a display answers there.
    if (platform === 'darwin' || platform === 'win32' || environment.DISPLAY || environment.WAYLAND_DISPLAY) return undefined;
    return [
        'There is no display here to open a window on (neither DISPLAY nor WAYLAND_DISPLAY is set).',
        'Start Brivon with --serve ("npm start -- --serve") to use it in a browser instead: it prints the address to open.'
    ].join('\n');
}
