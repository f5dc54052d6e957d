import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { escapeMarkup } from '../../../base/common/text.ts';
import { findBrowser, missingDisplayMessage } from './find-browser.ts';
import { launchBrowser, windowArguments } from './launch-browser.ts';
import { plainPage } from './plain-page.ts';

/** Nobody has to answer: the page is in its own address. */
const NO_PORT = 1;

/**
 * Shows why the application can't start, in a window that needs nothing of what may be damaged. Whoever starts it from an icon sees no
 * terminal. Done when the window has closed; where none can be opened, at once.
 */
export async function showFailure(message: string, userDataFolder: string): Promise<void> {
    const browser = findBrowser();
    if (!browser || missingDisplayMessage() !== undefined) return;
    const profile = await mkdtemp(join(tmpdir(), 'brivon-failure-'));
    const { pipe, exited, kill } = launchBrowser(browser.path, profile, [`--app=${plainPage(makeContent(message, userDataFolder))}`, ...windowArguments(NO_PORT), '--window-size=720,420']);
    pipe.on('Target.targetDestroyed', kill);
    pipe.send('Target.setDiscoverTargets', { discover: true, filter: [{ type: 'page' }, { exclude: true }] }).catch(() => {});
    await exited;
    // What the browser started ends a little later, and writes until then.
    await rm(profile, { recursive: true, force: true, maxRetries: 20 }).catch(() => {});
}

const makeContent = (message: string, userDataFolder: string): string => `<h1>Brivon can't start</h1>
<p role="alert">${escapeMarkup(message)}</p>
<p>Nothing is lost: all that you have is in "${escapeMarkup(userDataFolder)}". If nothing else helps, give that folder another name. The next start then begins with a new one, and the old one stays as it is.</p>`;
