/*
 * Measures how fast the project editor opens a large project, how long the page falls silent while
 * a name is typed, and how soon a big tree shows the effect of a key. The application is started
 * with the large project, timed over several rounds, and then started again with a second project
 * of long lists. Times of single events are taken inside the page: watchNext sets a listener and
 * leaves a promise on the page's global object, the test causes the event, and readTime collects
 * the result. That order is required, as a listener set after the event would miss it.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { loadProject } from '../../src/project/common/store/project-text.ts';
import { ProjectStore } from '../../src/project/common/store/project-store.ts';
import { Application } from '../journeys/application.ts';
import { generateProject } from './generated-project.ts';
import { watchSilence } from './longest-silence.ts';
import { median, timeOf } from './times.ts';

export const name = 'The project editor in a window';

const ROUNDS = 7;
const PAGES_TO_OPEN = 40;
const LISTED_PAGES = 1000;
const STYLES = 200;
/**
 * A style and its children are 100 nodes, so 200 such styles make the 20,000 nodes of the tree's
 * label.
 */
const CHILD_STYLES = 99;

export async function run() {
    const application = new Application();
    const write = (name: string, text: string) => {
        const path = join(application.userData, name);
        writeFileSync(path, text);
        return path;
    };
    const large = generateProject(PAGES_TO_OPEN);
    try {
        const lists = write('lists.qel-project', JSON.stringify(makeLists()));
        const page = await application.start(write('large.qel-project', large));
        await page.locator('.flow-editor').waitFor();
        const { opening, loading } = await measureOpening(page, large);
        // The last round of measureOpening leaves its tab open, so it is closed here before the
        // other project is started.
        await closeTab(page);
        await application.startAgain(lists);
        const typing = await measureTyping(page);
        const tree = await measureTree(page);
        return [
            { label: `From the double click on a project of 5,000 components to an editor that takes a key`, value: opening, limit: 1000, unit: 'ms' },
            { label: `The same, to loading its document alone (${Math.round(loading)} ms)`, value: opening / loading, limit: 3, unit: 'times' },
            { label: `Typing a name among ${LISTED_PAGES} pages while the check runs: the longest time without an answer`, value: typing, limit: 50, unit: 'ms' },
            { label: `Opening, selecting and revealing among ${STYLES * (CHILD_STYLES + 1)} nodes: the slowest`, value: tree, limit: 50, unit: 'ms' }
        ];
    } finally {
        await application.dispose();
    }
}

/** Measures from the next event of this type to the frame after it, or to the first one in which such an element has the focus. */
const watchNext = (page: Page, type: string, focused?: string): Promise<void> =>
    page.evaluate(
        ([type, focused]) => {
            // Event time stamps and performance.now() count from the same origin in a page, so
            // their difference is the time since the browser stamped the event, including any wait
            // before this listener ran.
            const time = new Promise<number>(resolve => {
                const onEvent = ({ timeStamp }: Event) => {
                    const look = () => {
                        // As soon as a key would be taken, which comes before the browser's work for whoever watches the page.
                        if (!focused || document.activeElement?.matches(focused))
                            void scheduler.postTask(() => resolve(performance.now() - timeStamp), { priority: 'user-blocking' });
                        else requestAnimationFrame(look);
                    };
                    // The first look waits for a frame even when no focus is asked for. With a
                    // selector, it looks again frame after frame until the focused element
                    // matches, so the result is never shorter than the way to the next frame.
                    requestAnimationFrame(look);
                };
                // In the capture phase at the window the listener comes before those of elements,
                // so a handler further down that stops the event cannot hide it. It is removed
                // after one event, so a later one does not disturb the time.
                addEventListener(type, onEvent, { once: true, capture: true });
            });
            // The promise is wrapped in an object and stored, not returned: evaluate waits for a
            // returned promise, and this one settles only after an event that the test has yet to
            // cause.
            Object.assign(globalThis, { time });
        },
        [type, focused] as const
    );

/**
 * Here the promise itself is returned, so evaluate waits until the time is known.
 */
const readTime = (page: Page): Promise<number> => page.evaluate(() => (globalThis as unknown as { time: Promise<number> }).time);

async function closeTab(page: Page): Promise<void> {
    await page.getByRole('tab', { name: 'large' }).getByRole('button').click();
    await page.getByRole('tab', { name: 'large' }).waitFor({ state: 'detached' });
}

/** In turns, as the speed of a machine changes with the minute. */
async function measureOpening(page: Page, text: string): Promise<{ opening: number; loading: number }> {
    const opening: number[] = [];
    const loading: number[] = [];
    for (let round = 0; round < ROUNDS; round++) {
        // Each round needs the editor gone, or the old one could have the focus that watchNext
        // looks for. In the first round this closes the tab with which the application started.
        await closeTab(page);
        await page.getByRole('tab', { name: 'Home' }).click();
        await watchNext(page, 'dblclick', '.flow-editor');
        await page.getByRole('option', { name: 'large' }).dblclick();
        opening.push(await readTime(page));
        // The same text is loaded into a new store without any window, as the measure to which the
        // opening is compared.
        loading.push(await timeOf(() => loadProject(ProjectStore.create({ type: 'project-editor' }), text)));
    }
    return { opening: median(opening), loading: median(loading) };
}

function makeLists() {
    const userPages = Array.from({ length: LISTED_PAGES }, (_, index) => ({ name: `Page ${index}`, left: 0, top: 0, width: 400, height: 300, components: [] }));
    const style = (name: string, childStyles: object[] = []) => ({ name, conditionalStyles: [], childStyles });
    // Names stay unique over both levels: style 3 has the children "style 3 0" to "style 3 98".
    const styles = Array.from({ length: STYLES }, (_, index) => style(`style ${index}`, Array.from({ length: CHILD_STYLES }, (_, child) => style(`style ${index} ${child}`))));
    return { settings: { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} }, userPages, styles: [style('default'), ...styles] };
}

/** The longest time for which the page answers nothing while letters come. */
async function measureTyping(page: Page): Promise<number> {
    // The match is exact because "Page 3" is also the beginning of "Page 30" and "Page 300".
    await page.getByRole('tree', { name: 'Pages' }).getByText('Page 3', { exact: true }).click();
    const name = page.getByRole('textbox', { name: 'Name' });
    await name.click();
    // The watch begins after the clicks, so that selecting the page and focusing the field do not
    // count as silence of the typing.
    const readSilence = await watchSilence(page);
    // 21 letters, 60 ms apart, keep the typing going for about 1.3 seconds.
    await name.pressSequentially(' with a long new name', { delay: 60 });
    return readSilence();
}

/** From the event to the frame that shows what it did. */
async function measureTree(page: Page): Promise<number> {
    await page.getByRole('tab', { name: 'Styles' }).click();
    const tree = page.getByRole('tree', { name: 'Styles' });
    await tree.getByText('style 0', { exact: true }).click();
    await page.keyboard.press('End');
    const press = async (key: string) => {
        await watchNext(page, 'keydown');
        await page.keyboard.press(key);
        return readTime(page);
    };
    // From the last branch up to the first, all are opened. Only then everything is a row.
    for (let branch = 0; branch < STYLES - 1; branch++) {
        // Going upwards, the opened children lie below the selection, so one ArrowUp reaches the
        // next closed branch. Downwards, the selection would have to pass through 99 children
        // first. After 199 turns from style 199 it stands on style 0, which is still closed.
        await page.keyboard.press('ArrowRight');
        await page.keyboard.press('ArrowUp');
    }
    const times = [];
    // The first key opens style 0, the last closed branch, and the others move through the full
    // tree. They are pressed one after another, since watchNext keeps a single time in the page.
    for (const key of ['ArrowRight', 'ArrowDown', 'End', 'Home']) times.push(await press(key));
    return Math.max(...times);
}
