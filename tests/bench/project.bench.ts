import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { getJSON, loadProject } from '../../src/project/common/project/project-text.ts';
import type { Project } from '../../src/project/common/project/project.ts';
import { backgroundCheck } from '../../src/project/common/checks/background-check.ts';
import { ProjectStore } from '../../src/project/common/store/project-store.ts';
import { provideProjectFiles } from '../../src/project/common/store/project-files.ts';
import { nodeProjectFiles } from '../../src/project/node/project-files.ts';
import { type GeneratedWidget, generateProject } from './generated-project.ts';
import { median } from './times.ts';

export const name = 'Project documents (50,000 objects with 15 properties)';

const collect = () => (globalThis as unknown as { gc(): void }).gc();

function time(count: number, work: () => unknown): number {
    return median(
        Array.from({ length: count }, () => {
            collect();
            const start = performance.now();
            work();
            return performance.now() - start;
        })
    );
}

function memory(make: () => unknown): number {
    collect();
    const before = process.memoryUsage().heapUsed;
    const made = make();
    collect();
    return made ? process.memoryUsage().heapUsed - before : 0;
}

export async function run() {
    provideProjectFiles(nodeProjectFiles);
    const text = generateProject(50_000);
    const store = ProjectStore.create({ type: 'project-editor' });
    const load = () => loadProject(store, text);
    console.log(`  ${(text.length / 1e6).toFixed(0)} MB of text`);

    const parseTime = time(7, () => JSON.parse(text));
    const loadTime = time(7, load);
    const plainMemory = memory(() => JSON.parse(text));
    const loadedMemory = memory(load);

    const plain: unknown = JSON.parse(text);
    const project = load();
    store.setProject(project, undefined);
    const stringifyTime = time(7, () => JSON.stringify(plain, undefined, 2));
    const saveTime = time(7, () => getJSON(store));

    return [
        { label: 'Loading, against JSON.parse', value: loadTime / parseTime, limit: 6, unit: 'x' },
        { label: 'Memory, against the parsed JSON', value: loadedMemory / plainMemory, limit: 4, unit: 'x' },
        { label: 'Saving, against JSON.stringify', value: saveTime / stringifyTime, limit: 4, unit: 'x' },
        { label: 'An edit with its undo step', value: editTime(store, project), limit: 0.1, unit: 'ms' },
        { label: 'Its undo', value: undoTime(store), limit: 0.1, unit: 'ms' },
        { label: 'Longest hold of the page by a full check', value: await longestHold(() => backgroundCheck(store)), limit: 8, unit: 'ms' },
        { label: 'Longest hold of the process while the file is written', value: await longestHold(() => writeAndRead(text)), unit: 'ms' }
    ];
}

const EDITS = 1000;

function editTime(store: ProjectStore, project: Project): number {
    const widgets = (project as unknown as { userPages: { components: GeneratedWidget[] }[] }).userPages.flatMap(page => page.components);
    const start = performance.now();
    for (let i = 0; i < EDITS; i++) store.updateObject(widgets[i * 7], { data: `edited ${i}` });
    return (performance.now() - start) / EDITS;
}

function undoTime(store: ProjectStore): number {
    const start = performance.now();
    for (let i = 0; i < EDITS; i++) store.undoManager.undo();
    return (performance.now() - start) / EDITS;
}

/** The longest time for which nothing else got its turn: the median of several runs, for other programs hold a process too. */
async function longestHold(work: () => Promise<unknown>): Promise<number> {
    const holds: number[] = [];
    for (let i = 0; i < 5; i++) holds.push(await longestHoldOnce(work));
    return median(holds);
}

async function longestHoldOnce(work: () => Promise<unknown>): Promise<number> {
    collect();
    let isDone = false;
    let longest = 0;
    void work().finally(() => (isDone = true));
    for (let last = performance.now(); !isDone; ) {
        await new Promise(resolve => setImmediate(resolve));
        longest = Math.max(longest, performance.now() - last);
        last = performance.now();
    }
    return longest;
}

async function writeAndRead(text: string): Promise<void> {
    const folder = await mkdtemp(join(tmpdir(), 'project-'));
    const path = join(folder, 'generated.qel-project');
    await nodeProjectFiles.write(path, text);
    await nodeProjectFiles.read(path);
    await rm(folder, { recursive: true });
}
