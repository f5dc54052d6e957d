import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { Application } from '../journeys/application.ts';
import { CROWDED_PAGES } from './crowded-page.ts';
import { measureWork, type PageWork } from './longest-task.ts';

const FEW = 1000;
const MANY = 4000;

export const name = `What is done with all of ${FEW.toLocaleString('en')} components at once: the longest time without an answer, and how it grows`;

/** What is undone, or done twice, costs the most the first time. */
const GESTURES: [string, string][] = [
    ['arrow key', 'ArrowRight'],
    ['undo of that', 'Control+z'],
    ['duplicate', 'Control+d'],
    ['undo of that', 'Control+z'],
    ['cut', 'Control+x'],
    ['paste', 'Control+v'],
    ['delete', 'Delete'],
    ['undo of that', 'Control+z']
];

export async function run() {
    const results = [];
    for (const [kind, makeProject] of Object.entries(CROWDED_PAGES)) {
        const [few, many] = [await measureGestures(makeProject(FEW)), await measureGestures(makeProject(MANY))];
        const slowest = few.toSorted((a, b) => b.longest - a.longest)[0]!;
        const total = (gestures: readonly PageWork[]) => gestures.reduce((sum, gesture) => sum + gesture.total, 0);
        results.push(
            { label: `${kind}, the slowest (${slowest.gesture})`, value: slowest.longest, limit: 100, unit: 'ms' },
            { label: `${kind}, all that the page does for ${MANY / FEW} times as many, against that`, value: total(many) / total(few), limit: 1.5 * (MANY / FEW), unit: 'x' }
        );
    }
    return results;
}

async function measureGestures(project: string): Promise<(PageWork & { gesture: string })[]> {
    const application = new Application();
    try {
        const file = join(application.userData, 'crowded.qel-project');
        writeFileSync(file, project);
        const page = await application.start(file);
        const canvas = page.locator('.flow-editor');
        await canvas.waitFor();
        await measureWork(page, async () => {});
        await canvas.focus();
        await page.keyboard.press('Control+a');
        const works = [];
        for (const [gesture, key] of GESTURES) works.push({ gesture, ...(await measureWork(page, () => page.keyboard.press(key))) });
        return works;
    } finally {
        await application.dispose();
    }
}
