/*
 * Plays a fixed series of editing gestures on crowded pages and measures how long the page is kept
 * busy. For each kind of page, `run` makes a project of either size, and `measureGestures` opens
 * it in an application of its own and goes through the gestures in order. The longest stall is
 * divided by the time that plain elements take on the same page, so that the speed of the computer
 * largely cancels out. The summed work of both sizes is then compared to show how it grows.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { Application } from '../journeys/application.ts';
import { CROWDED_PAGES } from './crowded-page.ts';
import { measureWork, type PageWork } from './longest-task.ts';
import { measurePlainElements } from './plain-elements.ts';

const FEW = 1000;
const MANY = 5000;
/** How long the page may answer nothing, against the time in which as many plain elements as MANY come and go: 100 ms and 300 ms on a computer that takes 40 ms for that. */
const LIMITS: readonly [number, number][] = [[FEW, 2.5], [MANY, 7.5]];

export const name = `What is done with all of ${FEW.toLocaleString('en')} or ${MANY.toLocaleString('en')} components at once: the longest time without an answer, and how all of it grows`;

type Act = (page: Page) => Promise<unknown>;

/**
 * Pressing through the locator focuses the editor first, so a shortcut reaches it even after a
 * click on a button has taken the focus.
 */
const key = (name: string): Act => page => page.locator('.flow-editor').press(name);
const button = (name: string): Act => page => page.getByRole('button', { name, exact: true }).click();

/** What is undone, or done twice, costs the most the first time. */
const GESTURES: [string, Act][] = [
    ['select all', key('Control+a')],
    ['arrow key', key('ArrowRight')],
    ['undo of that', key('Control+z')],
    ['align', button('Align left edges')],
    ['undo of that', key('Control+z')],
    ['duplicate', key('Control+d')],
    ['undo of that', key('Control+z')],
    ['cut', key('Control+x')],
    ['paste', key('Control+v')],
    ['delete', key('Delete')],
    ['undo of that', key('Control+z')],
    ['run', button('Run')],
    ['back', button('Edit')]
];

export async function run() {
    const results = [];
    for (const [kind, makeProject] of Object.entries(CROWDED_PAGES)) {
        const totals = [];
        for (const [count, limit] of LIMITS) {
            const { works, plain } = await measureGestures(makeProject(count));
            // `toSorted` leaves `works` in the order of the gestures. With a longest stall of 60
            // ms and 40 ms for plain elements, the value is 1.5.
            const slowest = works.toSorted((a, b) => b.longest - a.longest)[0]!;
            const label = `${count.toLocaleString('en')} ${kind}, the slowest (${slowest.gesture}, ${Math.round(slowest.longest)} ms), against plain elements`;
            results.push({ label, value: slowest.longest / plain, limit, unit: 'x' });
            totals.push(works.reduce((sum, { total }) => sum + total, 0));
        }
        // `totals` follows the order of `LIMITS`, so the smaller size must stay first there.
        // Growth in step with the size gives 5, and the limit of 7.5 leaves half as much again.
        results.push({ label: `${kind}, all that the page does for ${MANY / FEW} times as many, against that`, value: totals[1]! / totals[0]!, limit: 1.5 * (MANY / FEW), unit: 'x' });
    }
    return results;
}

interface Gestures {
    works: (PageWork & { gesture: string })[];
    /** In milliseconds. */
    plain: number;
}

async function measureGestures(project: string): Promise<Gestures> {
    const application = new Application();
    try {
        const file = join(application.userData, 'crowded.qel-project');
        writeFileSync(file, project);
        const page = await application.start(file);
        await page.locator('.flow-editor').waitFor();
        // Measured with `MANY` for either size, so both limits count in the same unit.
        const plain = await measurePlainElements(page, MANY);
        const works = [];
        // One at a time and in order: a gesture works on the selection and the page that the one
        // before has left.
        for (const [gesture, act] of GESTURES) works.push({ gesture, ...(await measureWork(page, () => act(page))) });
        return { works, plain };
    } finally {
        await application.dispose();
    }
}
