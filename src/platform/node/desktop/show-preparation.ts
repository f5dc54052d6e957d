import { escapeMarkup } from '../../../base/common/text.ts';
import { APPLICATION_ORIGIN } from '../../common/origins.ts';
import type { Desktop, NewWindow } from './desktop.ts';
import { plainPage } from './plain-page.ts';

/** Work that the first view waits for. It tells what part of it is done. */
export type Preparation = (onProgress?: (done: number) => void) => Promise<void>;

interface OpeningWindow {
    desktop: Desktop;
    first: NewWindow;
}

/**
 * Tells in the first window why the application lets it wait: `prepare` works on a database, and says what part of that is done. Whoever
 * closes the window meanwhile ends all that at once.
 */
export async function showPreparation({ desktop, first }: OpeningWindow, databasePath: string, prepare: Preparation): Promise<void> {
    let isDone = false;
    void desktop.ready.then(() => desktop.ended).then(() => isDone || process.kill(process.pid, 'SIGTERM'), ignore);
    const window = desktop.windowOpened(first.id);
    const show = (address: string) => void window.then(opened => opened.show(address)).catch(ignore);
    show(plainPage(makeContent(databasePath)));
    await prepare(done => void window.then(opened => opened.evaluate(`document.querySelector('progress').value = ${done}`)).catch(ignore));
    isDone = true;
    show(APPLICATION_ORIGIN + first.address);
}

/** The window may be gone. */
const ignore = () => {};

const makeContent = (path: string): string => `<h1>Preparing your history</h1>
<p>This version of Brivon prepares the database "${escapeMarkup(path)}" once, so that it can find everything in it quickly. With many records that takes a while.</p>
<progress value="0"></progress>
<p>Nothing is lost when you close this window: the next start goes on with it.</p>`;
