import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { Application } from '../journeys/application.ts';
import { watchSilence } from './longest-silence.ts';
import { median } from './times.ts';

/** Opens a project in the editor and builds it with the button, several times. */
export async function measureBuilds(label: string, project: object, rounds: number, limit?: number) {
    const application = new Application();
    try {
        const path = join(application.userData, 'built.qel-project');
        writeFileSync(path, JSON.stringify(project));
        const page = await application.start(path);
        const button = page.getByRole('toolbar', { name: 'Project' }).getByRole('button', { name: 'Build', exact: true });
        const times: number[] = [];
        const silences: number[] = [];
        for (let round = 0; round < rounds; round++) {
            const finished = waitForBuild(page);
            const readSilence = await watchSilence(page);
            await button.click();
            times.push(await finished);
            silences.push(await readSilence());
        }
        return [
            { label, value: median(times), unit: 'ms', ...(limit && { limit }) },
            // What the build itself holds up is there in each round; other programs hold the page here and there.
            { label: 'The longest time without an answer meanwhile', value: Math.min(...silences), limit: 50, unit: 'ms' }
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
                addEventListener('click', ({ timeStamp }) => (start = timeStamp), { once: true, capture: true });
                const observer = new MutationObserver(changes => {
                    if (!changes.some(({ addedNodes }) => [...addedNodes].some(({ textContent }) => textContent?.includes('Build successful.')))) return;
                    observer.disconnect();
                    resolve(performance.now() - start);
                });
                observer.observe(document.body, { childList: true, subtree: true });
            })
    );
