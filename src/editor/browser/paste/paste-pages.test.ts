/*
 * Runs pasting over the example and test projects on disk instead of made-up ones. All are opened
 * once and shared by the tests, so every paste is undone before the next begins. A paste counts as
 * faulty if checking the project then gives messages that weren't there before. Faults are
 * gathered in a list and compared with an empty one at the end, so one run names all the flows
 * that fail.
 */
import { readdirSync } from 'node:fs';
import { basename, join } from 'node:path';
import { beforeAll, expect, test } from 'vitest';
import { checkProject } from '../../../flow/common/testing/open-project.ts';
import { clipboardDataToObject, objectToClipboardData } from '../../../project/common/clipboard/clipboard-data.ts';
import { pasteText } from '../../../project/common/clipboard/project-clipboard.ts';
import { objectToJson } from '../../../project/common/file/object-writer.ts';
import { initProjectEditor } from '../../../project/common/project-editor.ts';
import { provideProjectFiles } from '../../../project/common/store/project-files.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import { nodeProjectFiles } from '../../../project/node/project-files.ts';
import { ProjectPaste } from './project-paste.ts';
import { findTakenAlong, putBackInOrigin } from './taken-along.ts';

/**
 * Three folders up from src/editor/browser/paste is src; the projects are looked up one further,
 * beside it.
 */
const SOURCES = join(import.meta.dirname, '../../..');
const PROJECTS = ['resources/projects/examples', 'tests/data/projects'].map(folder => join(SOURCES, '..', folder));

/**
 * The pattern is tested against the path relative to the folder, before the two are joined.
 */
const findFiles = (folder: string, wanted: RegExp) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
        .filter(file => wanted.test(file))
        .map(file => join(folder, file));

const files = PROJECTS.flatMap(folder => findFiles(folder, /\.qel-project$/));
const stores: ProjectStore[] = [];

beforeAll(async () => {
    provideProjectFiles(nodeProjectFiles);
    // The dot after "common" stands for a path separator of either kind. The name after it can't
    // contain one, so just files directly in a "common" folder match. They are imported before the
    // editor is initialised.
    for (const part of findFiles(SOURCES, /common.[\w-]+-part\.ts$/)) await import(part);
    await initProjectEditor();
    // Opened one after the other, so that a store has the same index as its file. The cases of the
    // second test rely on that.
    for (const file of files) {
        const store = ProjectStore.create({ type: 'project-editor' });
        await store.openFile(file);
        stores.push(store);
    }
});

test('a duplicate of a page or action works as the original does', async () => {
    const faults: string[] = [];
    for (const store of stores) {
        const project = store.project!;
        // The faults a project has by itself; only what a paste adds to them counts.
        const own = await checkProject(project);
        // The spread makes a copy of the lists, which pasting and undoing change during the loop.
        for (const flow of [...project.pages, ...project.actions]) {
            pasteText(store, flow, objectToClipboardData(store, flow));
            const added = (await checkProject(project)).filter(message => !own.includes(message));
            store.undoManager.undo();
            if (added.length) faults.push(`${flow.name} of ${basename(store.filePath!)}: ${added.join(', ')}`);
        }
    }
    expect(faults).toEqual([]);
});

/** Pages are as large as the display that they were made for. */
const isExpected = (message: string) => /display/.test(message);

// The cases are built while the module loads, before beforeAll has opened a project. They
// therefore carry an index, and the store is looked up inside the test.
test.each(files.map((file, index) => [basename(file), index] as const))('each page and action of the other projects comes into %s with all that it needs, in one undo step', async (_, index) => {
    const target = stores[index]!;
    const typeOf = ({ project }: ProjectStore) => project!.settings.general.projectType;
    const faults: string[] = [];
    const project = target.project!;
    // The project as text before any paste, to compare with after each undo.
    const text = objectToJson(project);
    const known = await checkProject(project);
    for (const origin of stores.filter(other => other !== target && typeOf(other) === typeOf(target))) {
        // Messages known from either project are not blamed on the paste.
        const own = new Set([...known, ...(await checkProject(origin.project!))]);
        for (const flow of [...origin.project!.pages, ...origin.project!.actions]) {
            // Built anew on each call, because after the paste it is used again to see what would
            // clash now. No flow and no fragments are involved: pages and actions go into the
            // project itself.
            const prepare = async () => {
                const copied = putBackInOrigin(origin, clipboardDataToObject(origin, objectToClipboardData(origin, flow)));
                return new ProjectPaste(origin, await findTakenAlong(origin, copied), target, undefined, () => []);
            };
            const paste = await prepare();
            // Sets just the name and leaves the resolution at its initial value.
            for (const conflict of paste.conflicts) conflict.newName = `${conflict.staged.name}Pasted`;
            paste.run();
            const added = (await checkProject(project)).filter(message => !own.has(message) && !isExpected(message));
            // What is there already, and the same, is in nobody's way.
            if (!paste.conflicts.length) added.push(...(await prepare()).conflicts.map(({ staged }) => `${staged.name} is in the way`));
            // A paste of things that are all there already may change nothing, and then there is
            // nothing to undo.
            if (target.undoManager.canUndo) target.undoManager.undo();
            // One undo has to be enough. A second step left over, or any difference in the text,
            // means that it wasn't.
            if (target.undoManager.canUndo || objectToJson(project) !== text) added.push('is not undone');
            if (added.length) faults.push(`${flow.name} of ${basename(origin.filePath!)}: ${added.join(', ')}`);
        }
    }
    expect(faults).toEqual([]);
});
