/*
 * Moves the zoom of the open tabs one level up or down, or back to 1. A step writes a small
 * extension into the profile folder, loads it through the pipe, runs the zoom script in its
 * service worker and uninstalls it again. Steps run one after another, since they share the folder
 * and start from the zoom that the one before has set.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { BrowserPipe } from './browser-pipe.ts';

/** The browser offers its zoom to extensions alone, so a tiny one of our own stands in for each step. */
const EXTENSION = {
    'manifest.json': JSON.stringify({ manifest_version: 3, name: 'Brivon zoom', version: '1.0', background: { service_worker: 'zoom.js' } }),
    'zoom.js': ''
};

/**
 * Must ascend: the script takes the first level above the current zoom or the last one below it.
 * From 1 a step up gives 1.1; from 3 it finds none and stays.
 */
const LEVELS = [0.5, 0.67, 0.75, 0.8, 0.9, 1, 1.1, 1.25, 1.5, 1.75, 2, 2.5, 3];

/** Runs in the extension. */
const stepZoom = (levels: number[], direction: number) => `chrome.tabs.query({}).then(async tabs => {
    const now = await chrome.tabs.getZoom(tabs[0].id);
    const levels = ${JSON.stringify(levels)}, direction = ${direction};
    const next = direction > 0 ? levels.find(level => level > now + 0.01) : levels.findLast(level => level < now - 0.01);
    for (const tab of tabs) await chrome.tabs.setZoom(tab.id, direction ? next ?? now : 1);
})`;

export class Zoom {
    #pipe: BrowserPipe;
    #folder: string;
    #last: Promise<void> = Promise.resolve();

    constructor(pipe: BrowserPipe, profileFolder: string) {
        this.#pipe = pipe;
        this.#folder = join(profileFolder, 'brivon-zoom');
    }

    step(direction: -1 | 0 | 1): Promise<void> {
        // The catch keeps a failed step from blocking the next one; the caller of the failed step
        // still gets its rejection.
        this.#last = this.#last.catch(() => {}).then(() => this.#step(direction));
        return this.#last;
    }

    async #step(direction: number) {
        mkdirSync(this.#folder, { recursive: true, mode: 0o700 });
        for (const [name, text] of Object.entries(EXTENSION)) writeFileSync(join(this.#folder, name), text, { mode: 0o600 });
        const { id } = await this.#pipe.send('Extensions.loadUnpacked', { path: this.#folder });
        try {
            const { sessionId } = await this.#pipe.send('Target.attachToTarget', { targetId: await this.#findWorker(id), flatten: true });
            // Without `awaitPromise` the uninstall below could come before the tabs are set.
            await this.#pipe.send('Runtime.evaluate', { expression: stepZoom(LEVELS, direction), awaitPromise: true }, sessionId);
        } finally {
            await this.#pipe.send('Extensions.uninstall', { id });
        }
    }

    async #findWorker(id: string): Promise<string> {
        // The worker may not be listed at once: 100 attempts with pauses of 20 ms wait about two
        // seconds.
        for (let attempt = 0; attempt < 100; attempt++) {
            const { targetInfos } = await this.#pipe.send('Target.getTargets', { filter: [{ type: 'service_worker' }] });
            const worker = targetInfos.find((target: { url: string }) => target.url.startsWith(`chrome-extension://${id}/`));
            if (worker) return worker.targetId;
            await new Promise(resolve => setTimeout(resolve, 20));
        }
        throw new Error('The browser did not start the zoom extension');
    }
}
