/*
 * Drives the output sections through a real project store, once by writing messages straight into
 * a section and otherwise by running the background check over a changed project. Each test starts
 * with a new store and project, so sections begin without messages from the test before. Results
 * are mostly compared as nested texts from `outline`, in which an array is a group headed by its
 * own text and a plain string is a single message. The tests of the background check depend on the
 * shared file stub, whose answers decide which named files count as missing.
 */
import { runInAction } from 'mobx';
import { beforeEach, expect, test, vi } from 'vitest';
import { backgroundCheck, startBackgroundCheck } from '../checks/background-check.ts';
import { getChildOfObject } from '../model/value-object.ts';
import type { Project } from '../project/project.ts';
import { provideProjectFiles } from '../store/project-files.ts';
import { ProjectStore } from '../store/project-store.ts';
import { type Message, MessageType } from '../model/message.ts';
import { type OutputSections, Section } from './output-sections.ts';
import { propertyNotFoundMessage } from './property-messages.ts';

let store: ProjectStore;
let project: Project;
let sections: OutputSections;
/**
 * Only paths that end in "there" exist, so an import of 'there' passes the check while 'gone' is
 * reported.
 */
const files = { read: vi.fn(), fetch: vi.fn(), write: vi.fn(), exists: vi.fn(async (path: string) => path.endsWith('there')) };

beforeEach(() => {
    // Provided anew each time because one test puts its own `exists` in place, which would
    // otherwise stay for the tests after it.
    provideProjectFiles(files);
    store = ProjectStore.create({ type: 'project-editor' });
    store.newProject();
    project = store.project!;
    sections = store.outputSectionsStore;
});

/** Groups as texts with what they hold. */
const outline = (messages: readonly Message[]): unknown[] =>
    messages.map(({ text, messages }) => (messages ? [text, ...outline(messages)] : text));

test('groups nest, count and disappear when they stay empty', () => {
    const { OUTPUT } = Section;
    sections.openGroup(OUTPUT, 'outer');
    sections.openGroup(OUTPUT, 'empty');
    sections.closeGroup(OUTPUT);
    sections.openGroup(OUTPUT, 'kept');
    sections.closeGroup(OUTPUT, true);
    sections.openGroup(OUTPUT, 'inner');
    sections.write(OUTPUT, MessageType.ERROR, 'error');
    sections.closeGroup(OUTPUT);
    sections.write(OUTPUT, MessageType.WARNING, 'warning');
    sections.write(OUTPUT, MessageType.INFO, 'info');
    // The collection counts a grouped message only when its outermost group closes and is
    // registered with all it holds. The counts are therefore read after this call: 1 error, 1
    // warning, and the info in neither.
    sections.closeGroup(OUTPUT);
    const { messages, numErrors, numWarnings, title } = sections.getSection(OUTPUT);
    expect(outline(messages.messages)).toEqual([['outer', ['kept'], ['inner', 'error'], 'warning', 'info']]);
    expect([numErrors, numWarnings, title.text]).toEqual([1, 1, 'Output']);
});

test('search results stand under the objects that hold them', () => {
    const { general, build } = project.settings;
    store.updateObject(general, { title: 'a', author: 'b' });
    // Two results share General and all three share Settings, so this shows that a group is found
    // again instead of being made twice. The values themselves get no group, as the tree is built
    // from the object that owns them.
    for (const [object, name] of [[general, 'title'], [general, 'author'], [build, 'lvglInclude']] as const)
        sections.writeAsTree(Section.SEARCH, MessageType.SEARCH_RESULT, name, getChildOfObject(object, name)!);
    const section = sections.getSection(Section.SEARCH);
    expect(outline(section.messages.messages)).toEqual([['Settings', ['General', 'title', 'author'], ['Build', 'lvglInclude']]]);
    expect(section.title.text).toBe('Search (3)');

    const shown = vi.fn();
    store.navigation = { showObjects: shown, navigateTo: () => {} };
    const [first, second] = section.messages.searchResults;
    // Selecting the second result twice must show it twice, hence three calls, while only the
    // latest selection stays marked.
    for (const message of [first, second, second]) section.selectMessage(message);
    expect([first.selected, second.selected, section.selectedObject]).toEqual([false, true, second.object]);
    expect(shown).toHaveBeenCalledTimes(3);
    expect(second.id).toBe('settings/general/author');
});

test('a message about a property of an inner object points at it', () => {
    const message = propertyNotFoundMessage(project, 'settings.general.title');
    expect([message.text, message.id]).toEqual(['"Title": "undefined" not found.', 'settings/general/title']);
});

test('a check looks at every object and at the files that they name', async () => {
    store.updateObject(project.settings.build, { configurations: [{ name: 'Default', properties: '{' }] });
    // Of the three imports, the empty one lacks a path, 'gone' names a missing file and 'there'
    // gives no message.
    store.updateObject(project.settings.general, {
        projectVersion: 'v9',
        imports: [{}, { projectFilePath: 'gone' }, { projectFilePath: 'there' }],
        extensions: [{ extensionName: 'Maps' }]
    });
    await backgroundCheck(store);
    const section = sections.getSection(Section.CHECKS);
    expect(outline(section.messages.messages)).toEqual([
        [
            'Settings',
            [
                'General',
                '"Project version": invalid value.',
                ['Extensions', ['Maps', 'Extension Maps is not installed']],
                ['Imports', ['Import directive', '"Project file path": not set.'], ['gone', "File doesn't exist"]]
            ],
            ['Build', ['Configurations', ['Default', '"Properties": invalid value.']]]
        ]
    ]);
    // The five are the project version, the extension, the two imports and the configuration's
    // properties; groups don't count.
    expect(section.title.marks).toEqual([{ icon: 'material:error', count: 5 }]);
    const [, , imported] = project.settings.general.imports;
    expect(section.messages.isPropertyInError(imported, { name: 'projectFilePath', type: 0 })).toBe(false);
});

test('a file is found missing although another check has asked for it', async () => {
    // Answers are held back here so that both checks are waiting for the same file at once.
    const answers: ((exists: boolean) => void)[] = [];
    provideProjectFiles({ ...files, exists: () => new Promise(resolve => answers.push(resolve)) });
    store.updateObject(project.settings.general, { resourceFiles: [{ filePath: 'gone' }] });
    const first = new AbortController();
    void backgroundCheck(store, first.signal);
    await vi.waitFor(() => expect(answers).toHaveLength(1));
    first.abort();
    const second = backgroundCheck(store);
    // A second question proves that the new check asks for itself and doesn't lean on the one that
    // was aborted.
    await vi.waitFor(() => expect(answers).toHaveLength(2));
    for (const answer of answers) answer(false);
    await second;
    // One error, although both questions were answered with false: the aborted check adds none.
    expect(sections.getSection(Section.CHECKS).numErrors).toBe(1);
});

test('checks follow the changes of the project', async () => {
    const stop = startBackgroundCheck(store);
    const section = sections.getSection(Section.CHECKS);
    await vi.waitFor(() => expect(section.loading).toBe(false));
    store.updateObject(project.settings.general, { resourceFiles: [{}] });
    // Read without waiting: the section must be loading as soon as the change is made, before any
    // check has finished.
    expect(section.loading).toBe(true);
    await vi.waitFor(() => expect(section.numErrors).toBe(1));
    store.undoManager.undo();
    await vi.waitFor(() => expect(section.numErrors).toBe(0));
    // This change sets off another check, so that switching checks off has a loading state to end.
    store.updateObject(project.settings.general, { title: 'a' });
    runInAction(() => (store.backgroundCheckEnabled = false));
    expect(section.loading).toBe(false);
    stop();
});
