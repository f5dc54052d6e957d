import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createObject, rewireBegin, rewireEnd } from '../../src/project/common/file/create-object.ts';
import { objectToJS } from '../../src/project/common/file/object-writer.ts';
import type { JsonObject } from '../../src/project/common/model/class-info.ts';
import { getJSON, loadProject } from '../../src/project/common/project/project-text.ts';
import type { Project } from '../../src/project/common/project/project.ts';
import { backgroundCheck } from '../../src/project/common/checks/background-check.ts';
import { ProjectStore } from '../../src/project/common/store/project-store.ts';
import { provideProjectFiles } from '../../src/project/common/store/project-files.ts';
import { nodeProjectFiles } from '../../src/project/node/project-files.ts';
import { generateConnectedProject, Line, Node, type NodePage } from './connected-project.ts';
import { type GeneratedWidget, generateProject } from './generated-project.ts';
import { measureByTurns, median, timeOf } from './times.ts';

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
        ...(await connectedEdits()).flatMap(({ label, value, factor }) => [
            { label, value, limit: 100, unit: 'ms' },
            { label: '… against a project of a tenth', value: factor, limit: 2, unit: 'x' }
        ]),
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

/** The times of edits of many objects, in a project of 100 pages and against those in one of 10. They take turns. */
async function connectedEdits(): Promise<{ label: string; value: number; factor: number }[]> {
    const [edits, sameInSmallOne] = [100, 10].map(editsOf);
    const measurements = edits!.flatMap(([, work], i) => [work, sameInSmallOne![i]![1]]).map(work => () => timeOf(work));
    const times = await measureByTurns(measurements, { warmUp: 5, rounds: 25 });
    return edits!.map(([label], i) => ({ label, value: times[2 * i]!, factor: times[2 * i]! / times[2 * i + 1]! }));
}

function editsOf(pages: number): [label: string, work: () => void][] {
    const store = ProjectStore.create({ type: 'project-editor' });
    store.setProject(loadProject(store, generateConnectedProject(pages)), undefined);
    const [first, second] = (store.project as unknown as { userPages: NodePage[] }).userPages;
    const undo = () => store.undoManager.undo();
    const copied = JSON.stringify([objectToJS(first!.components).slice(0, 50), objectToJS(first!.lines).slice(0, 49)]);
    const paste = () =>
        store.undoManager.inGroup(() => {
            rewireBegin();
            const [components, lines] = JSON.parse(copied) as [JsonObject[], JsonObject[]];
            const nodes = createObject(store, components, Node);
            const copies = createObject(store, lines, Line);
            rewireEnd(copies);
            store.addObjects(second!.components, nodes);
            store.addObjects(second!.lines, copies);
        });
    return [
        ['Deleting 100 connected components', () => store.deleteObjects(first!.components.slice(0, 100))],
        ['Undo of deleting them', undo],
        ['Pasting 50 connected components', paste],
        ['Undo of pasting them', undo]
    ];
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
