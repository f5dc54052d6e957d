/*
 * Measures what a large generated project costs to load, hold, save, edit, undo, restyle, check
 * and write. Loading, memory and saving are set against plain JSON work on the same text, so those
 * figures are ratios. The measurements of edits, undo and styles change one shared store and
 * therefore have to run in their written order. Edits of many connected objects use two stores of
 * their own, one with a tenth of the pages, to show whether their time grows with the project.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { autorun } from 'mobx';
import type { Page } from '../../src/pages/common/pages/page.ts';
import type { Widget } from '../../src/pages/common/widgets/widget.ts';
import { backgroundCheck } from '../../src/project/common/checks/background-check.ts';
import { clipboardDataToObject } from '../../src/project/common/clipboard/clipboard-data.ts';
import { getJSON, loadProject } from '../../src/project/common/store/project-text.ts';
import type { Project } from '../../src/project/common/project/project.ts';
import { provideProjectFiles } from '../../src/project/common/store/project-files.ts';
import { ProjectStore } from '../../src/project/common/store/project-store.ts';
import { nodeProjectFiles } from '../../src/project/node/project-files.ts';
import { generateProject, OBJECTS_OF_A_PAGE, RARE_STYLE } from './generated-project.ts';
import { collect, longestHold } from './longest-hold.ts';
import { measureByTurns, processorTimeOf, timeOf } from './times.ts';

const PAGES = 80;

export const name = `Project documents (${(PAGES * OBJECTS_OF_A_PAGE).toLocaleString('en')} objects: widgets and the lines between them)`;

/**
 * The bytes of heap that the result of `make` keeps. Collecting before and after leaves out
 * garbage that was there already and what `make` used on the way.
 */
function memory(make: () => unknown): number {
    collect();
    const before = process.memoryUsage().heapUsed;
    const made = make();
    collect();
    // Asking for `made` after the second collection keeps it reachable until then; otherwise the
    // collector could free what is to be measured.
    return made ? process.memoryUsage().heapUsed - before : 0;
}

export async function run() {
    provideProjectFiles(nodeProjectFiles);
    const store = ProjectStore.create({ type: 'project-editor' });
    store.setProject(loadProject(store, generateProject(PAGES)), undefined);
    // The text comes from saving the loaded project, so that loading, parsing and saving all deal
    // with the form that `getJSON` writes.
    const text = getJSON(store);
    const load = () => loadProject(store, text);
    console.log(`  ${(text.length / 1e6).toFixed(0)} MB of text`);

    const plainMemory = memory(() => JSON.parse(text));
    const loadedMemory = memory(load);

    // The parsed and the loaded form of the same text stay in memory from here on, as the input of
    // the two saving measurements. The memory figures are taken before that.
    const plain: unknown = JSON.parse(text);
    const project = load();
    // `getJSON(store)` below saves this project, and the edits further down change its widgets.
    store.setProject(project, undefined);
    const works = [() => JSON.parse(text), load, () => JSON.stringify(plain, undefined, 2), () => getJSON(store)];
    // Each work gets a fresh collection before its clock starts, so that it doesn't pay for the
    // garbage of the one before. Processor time leaves out waiting for other processes.
    const measurements = works.map(work => async () => {
        collect();
        return processorTimeOf(work);
    });
    const [parseTime, loadTime, stringifyTime, saveTime] = (await measureByTurns(measurements, { warmUp: 2, rounds: 9 })) as [
        number,
        number,
        number,
        number
    ];

    // The entries are worked out from top to bottom, and that order counts: `undoTime` needs the
    // steps that `editTime` has just put on the undo stack.
    return [
        { label: 'Loading, against JSON.parse', value: loadTime / parseTime, limit: 5.5, unit: 'x' },
        { label: 'Memory, against the parsed JSON', value: loadedMemory / plainMemory, limit: 4, unit: 'x' },
        { label: 'Saving, against JSON.stringify', value: saveTime / stringifyTime, limit: 2.2, unit: 'x' },
        { label: 'An edit with its undo step', value: editTime(store, project), limit: 0.1, unit: 'ms' },
        { label: 'Its undo', value: undoTime(store), limit: 0.1, unit: 'ms' },
        ...(await connectedEdits()).flatMap(({ label, value, factor }) => [
            { label, value, limit: 100, unit: 'ms' },
            { label: '… against a project of a tenth', value: factor, limit: 2, unit: 'x' }
        ]),
        ...styleChange(store),
        { label: 'Longest hold of the page by a full check', value: await longestHold(() => backgroundCheck(store)), limit: 8, unit: 'ms' },
        { label: 'Longest hold of the process while the file is written', value: await longestHold(() => writeAndRead(text)), unit: 'ms' }
    ];
}

const EDITS = 1000;

function editTime(store: ProjectStore, project: Project): number {
    const widgets = project.userPages.flatMap(page => page.components);
    const start = performance.now();
    // Steps of 7 spread the edits over the pages. The last one takes index 6,993, so the project
    // needs at least 6,994 widgets. No widget is edited twice.
    for (let i = 0; i < EDITS; i++) store.updateObject(widgets[i * 7]!, { left: -i });
    return (performance.now() - start) / EDITS;
}

function undoTime(store: ProjectStore): number {
    const start = performance.now();
    // As many undos as `editTime` made edits, so it has to run after that and before anything else
    // adds undo steps.
    for (let i = 0; i < EDITS; i++) store.undoManager.undo();
    return (performance.now() - start) / EDITS;
}

/** While every widget is shown, one named style changes. */
function styleChange(store: ProjectStore) {
    const { userPages, styles } = store.project!;
    const widgets = userPages.flatMap(page => page.components as Widget[]);
    let count = 0;
    // An autorun keeps what it reads observed, as a shown widget would, so MobX holds the
    // worked-out styles and runs again just those whose value changed.
    const stops = widgets.map(({ style }) =>
        autorun(() => {
            style.getStyleProperty('borderColor');
            count++;
        })
    );
    // The widgets that name the style directly. This number is the limit for the count: one run
    // for each of them, and none for the others.
    const expected = widgets.filter(({ style }) => style.useStyle === RARE_STYLE).length;
    // Each autorun has already run once when it was made, which would add the number of all
    // widgets to the count.
    count = 0;
    const start = performance.now();
    // Outside a batch MobX runs the affected autoruns before this call returns, so the time below
    // includes them.
    store.updateObject(styles!.find(({ name }) => name === RARE_STYLE)!, { borderColor: '#ff0000' });
    const time = performance.now() - start;
    // Without this the autoruns would go on observing the store and slow down the measurements
    // that follow.
    for (const stop of stops) stop();
    return [
        { label: `Styles worked out anew of ${widgets.length.toLocaleString('en')}, when one changes that ${expected} use`, value: count, limit: expected, unit: '' },
        { label: 'The time it takes', value: time, limit: 16, unit: 'ms' }
    ];
}

/** The times of edits of many objects, in the whole project and against those in one of a tenth. They take turns. */
async function connectedEdits(): Promise<{ label: string; value: number; factor: number }[]> {
    // The same four edits for 80 pages and for 8.
    const [edits, sameInSmallOne] = [PAGES, PAGES / 10].map(editsOf);
    // Puts each edit next to its counterpart in the small project: large 0, small 0, large 1,
    // small 1 and so on. Hence edit 1 finds its times at 2 and 3 below, and its factor is the
    // first divided by the second.
    const measurements = edits!.flatMap(([, work], i) => [work, sameInSmallOne![i]![1]]).map(work => () => timeOf(work));
    const times = await measureByTurns(measurements, { warmUp: 5, rounds: 25 });
    return edits!.map(([label], i) => ({ label, value: times[2 * i]!, factor: times[2 * i]! / times[2 * i + 1]! }));
}

/**
 * The works share one store and lean on each other: each undo takes back the edit listed before
 * it. Run in this order, they leave the project as it was, so that each round meets the same
 * state.
 */
function editsOf(pages: number): [label: string, work: () => void][] {
    const store = ProjectStore.create({ type: 'project-editor' });
    store.setProject(loadProject(store, generateProject(pages)), undefined);
    const [first, second] = store.project!.userPages as [Page, Page];
    const undo = () => store.undoManager.undo();
    // Copied once, before any deletion, so the copying isn't part of the time for pasting.
    const copied = first.objectsToClipboardData(first.components.slice(0, 50));
    const paste = () => {
        // Made anew for each paste, so that no round gets objects which an earlier one has already
        // put into the project.
        const serializedData = clipboardDataToObject(store, copied);
        serializedData.classInfo!.pasteItemHook!(second, { serializedData, pastePlace: second });
    };
    return [
        ['Deleting 100 connected components', () => store.deleteObjects(first.components.slice(0, 100))],
        ['Undo of deleting them', undo],
        ['Pasting 50 connected components', paste],
        ['Undo of pasting them', undo]
    ];
}

/**
 * Goes through the real disk in a folder of its own. The reading counts towards the hold as well
 * as the writing.
 */
async function writeAndRead(text: string): Promise<void> {
    const folder = await mkdtemp(join(tmpdir(), 'project-'));
    const path = join(folder, 'generated.qel-project');
    await nodeProjectFiles.write(path, text);
    await nodeProjectFiles.read(path);
    await rm(folder, { recursive: true });
}
