/*
 * Starts the application with a project written into its user data folder and presses Build again
 * and again, each time after the success message of the build before. It answers the median time
 * of these builds and the longest task of the page during one more.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { Application } from '../journeys/application.ts';
import { measureWork } from './longest-task.ts';
import { median } from './times.ts';

/** Opens a project in the editor and builds it with the button, several times. */
export async function measureBuilds(label: string, project: object, rounds: number, limit?: number) {
    const application = new Application();
    try {
        const path = join(application.userData, 'built.qel-project');
        writeFileSync(path, JSON.stringify(project));
        const page = await application.start(path);
        const button = page.getByRole('toolbar', { name: 'Project' }).getByRole('button', { name: 'Build', exact: true });
        const build = async () => {
            // Not awaited yet: the page has to listen before the click comes, but the promise
            // settles only after the build.
            const finished = waitForBuild(page);
            await button.click();
            return finished;
        };
        const times: number[] = [];
        for (let round = 0; round < rounds; round++) times.push(await build());
        // This build is a separate one, so that tracing doesn't lengthen those that are timed.
        const { longest } = await measureWork(page, build);
        return [
            { label, value: median(times), unit: 'ms', ...(limit && { limit }) },
            { label: 'The longest time without an answer meanwhile', value: longest, limit: 50, unit: 'ms' }
        ];
    } finally {
        await application.dispose();
    }
}

/** The time from the next click to the message that the build was successful, which soon goes. */
const waitForBuild = (page: Page): Promise<number> =>
    page.evaluate(
        () =>
            new Promise(resolve => {
                let start = 0;
                // The time stamp of the event and performance.now count from the same origin.
                // Capturing on the window sees the click before the button handles it.
                addEventListener('click', ({ timeStamp }) => (start = timeStamp), { once: true, capture: true });
                const observer = new MutationObserver(changes => {
                    // Only added nodes are looked at, so a message that still stands from the last
                    // build doesn't end this one.
                    if (!changes.some(({ addedNodes }) => [...addedNodes].some(({ textContent }) => textContent?.includes('Build successful.')))) return;
                    observer.disconnect();
                    resolve(performance.now() - start);
                });
                observer.observe(document.body, { childList: true, subtree: true });
            })
    );
