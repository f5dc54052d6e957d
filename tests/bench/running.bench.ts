/*
 * Writes a generated project into the application's user data folder, starts the application on it
 * and takes three measurements in the same window. Their order matters: measureFirstFrames leaves
 * run mode after each round, measureFrames then starts the debugger and resumes the flow, and
 * measureMemory counts on that flow still running. The limits stand beside the values that run
 * returns, and the application is disposed of even if a measurement throws.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { describeFlow, setVariable } from '../../src/actions/common/testing/describe-flow.ts';
import { Application } from '../journeys/application.ts';
import { median } from './times.ts';

export const name = 'Running projects in a window';

const PAGES = 100;
const COMPONENTS = 50;
const ROUNDS = 7;
const KEYS = 60;
const WARM_UP = 20_000;
const MINUTE = 60_000;

export async function run() {
    const application = new Application();
    try {
        const file = join(application.userData, 'large.qel-project');
        writeFileSync(file, JSON.stringify(makeProject()));
        const page = await application.start(file);
        const first = await measureFirstFrames(page);
        const frames = await measureFrames(page);
        const memory = await measureMemory(page);
        return [
            { label: `From Run to the first frame of a project of ${PAGES} pages`, value: first, limit: 500, unit: 'ms' },
            { label: 'Typing while a flow runs flat out: the latest frame', value: frames, limit: 50, unit: 'ms' },
            { label: 'Memory after one more minute of running flat out', value: memory, limit: 1.1, unit: 'x as much' }
        ];
    } finally {
        await application.dispose();
    }
}

/** The first page counts without an end; the others are only there. */
function makeProject() {
    // measureFirstFrames waits for the text widget that this entry puts on the first page.
    const text = { type: 'TextDashboardWidget', data: '"Round " + count', left: 40, top: 40, width: 160, height: 32 };
    // The line from set back to loop.next closes the circle. The upper bound of 2000000000 still
    // fits a signed 32-bit integer, whose greatest value is 2147483647.
    const counting = describeFlow(
        { start: 'Start', loop: { type: 'Loop', variable: 'i', from: '1', to: '2000000000', step: '1', version: 1 }, set: setVariable('count = i', 'list = [i, i + 1]'), text },
        ['start -> loop.start', 'loop -> set', 'set -> loop.next']
    );
    // Gives set0 to set49; set3, for example, holds "count = count * 3 + 1".
    const steps = Object.fromEntries(Array.from({ length: COMPONENTS }, (_, index) => [`set${index}`, setVariable(`count = count * ${index} + 1`)]));
    const others = Array.from({ length: PAGES - 1 }, (_, index) => {
        // Each page is described from the same steps, so the page index is added to the ids to
        // keep those of different pages apart. No connections are passed here, so no line has to
        // follow the changed ids.
        const { components, ...flow } = describeFlow(steps);
        return { name: `Page ${index}`, ...flow, components: components.map(component => ({ ...component, objID: `${component.objID}-${index}` })) };
    });
    // The defaults come first, so that a page's own values would win over them.
    const pages = [{ name: 'Counting', ...counting }, ...others].map(page => ({ left: 0, top: 0, width: 400, height: 300, ...page }));
    const globalVariables = [
        { name: 'i', type: 'integer', defaultValue: '0' },
        { name: 'count', type: 'integer', defaultValue: '0' },
        { name: 'list', type: 'array:integer', defaultValue: '[]' }
    ];
    const general = { projectVersion: 'v3', projectType: 'dashboard' };
    return { settings: { general, build: {} }, variables: { globalVariables, structures: [], enums: [] }, userPages: pages, actions: [], userWidgets: [] };
}

const mode = (page: Page, name: string) => page.getByRole('group', { name: 'Mode' }).getByRole('button', { name });

async function measureFirstFrames(page: Page): Promise<number> {
    const times: number[] = [];
    await mode(page, 'Run').waitFor();
    for (let round = 0; round < ROUNDS; round++) {
        // The clock runs inside the page, so the way between this process and the browser is not
        // counted. The widget is looked for once per animation frame, which makes a frame the
        // finest step of the result.
        const time = await mode(page, 'Run').evaluate(async button => {
            const start = performance.now();
            (button as HTMLElement).click();
            while (!document.querySelector('.running-page .text-widget')) await new Promise(requestAnimationFrame);
            return performance.now() - start;
        });
        times.push(time);
        // The widget must be gone before the next round, or the loop above would find the old one
        // at once and measure nothing.
        await page.keyboard.press('Shift+F5');
        await page.getByRole('tab', { name: 'Pages' }).waitFor();
        // Mode changes settle for a moment.
        await page.waitForTimeout(400);
    }
    return median(times);
}

/** In the debugger, which follows all values besides. */
async function measureFrames(page: Page): Promise<number> {
    await mode(page, 'Debug').click();
    await page.getByTitle('Resume (F5)').click();
    const field = page.getByRole('textbox', { name: 'Search' }).last();
    await field.click();
    await page.evaluate(() => {
        const frames: number[] = [];
        let last = performance.now();
        const next = () => {
            const now = performance.now();
            frames.push(now - last);
            last = now;
            requestAnimationFrame(next);
        };
        requestAnimationFrame(next);
        // The callback keeps adding to this same array, which a later evaluate reads by its global
        // name.
        Object.assign(globalThis, { frames });
    });
    // Five letters, then five deletions: keys 0 to 4 type and 5 to 9 delete, so 60 keys make six
    // such turns and the text does not grow.
    for (let key = 0; key < KEYS; key++) {
        await page.keyboard.press(key % 10 < 5 ? 'o' : 'Backspace');
        await page.waitForTimeout(30);
    }
    const frames = await page.evaluate(() => (globalThis as unknown as { frames: number[] }).frames);
    // The greatest gap counts, so a single long frame decides the result.
    return Math.max(...frames);
}

/** What is in use once everything free was collected. The flow keeps running. */
async function measureMemory(page: Page): Promise<number> {
    const session = await page.context().newCDPSession(page);
    const read = async () => {
        // Without a collection first, the size would include garbage and depend on when the engine
        // last cleaned up.
        await session.send('HeapProfiler.collectGarbage');
        return (await session.send('Runtime.getHeapUsage')).usedSize;
    };
    // What the flow builds up in its first 20 seconds belongs to the base, not to the growth. From
    // 50 MB to 55 MB would give 1.1.
    await page.waitForTimeout(WARM_UP);
    const before = await read();
    await page.waitForTimeout(MINUTE);
    return (await read()) / before;
}
