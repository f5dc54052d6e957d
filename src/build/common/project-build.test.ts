/*
 * Runs whole builds and checks against a project in memory and compares the files and the messages
 * of the Output section. A fake of the build folders collects what is written in one map, and the
 * open function makes a firmware project whose templates are given by the test. The map is module
 * state, so it is emptied before each test. Tests that need another type of project call
 * openProject themselves and use checkBuild, which takes no folders.
 */
import { when } from 'mobx';
import { beforeEach, expect, test } from 'vitest';
import '../../actions/common/register-actions.ts';
import { getOutput, openProject } from '../../flow/common/testing/open-project.ts';
import '../../lvgl-widgets/common/register-lvgl-widgets.ts';
import '../../pages/common/register-pages.ts';
import { MessageType } from '../../project/common/model/message.ts';
import type { Project } from '../../project/common/project/project.ts';
import { getProjectStore } from '../../project/common/store/get-project-store.ts';
import { provideProjectFiles } from '../../project/common/store/project-files.ts';
import { buildProject, checkBuild } from './project-build.ts';

/**
 * Keys are full paths such as "/work/gui/a.txt". The key "released" is no file: it records that
 * the folder was let go.
 */
const files = new Map<string, unknown>();
const folders = {
    findUnexpected: async () => undefined,
    expect: async () => {},
    // Answers no name of another project from write, so that no replacement is told, and finish
    // names one orphan for the last message of a build.
    open: async (folder: string) => ({
        findOthersFiles: async () => [],
        write: async (path: string, content: unknown) => void files.set(`${folder}/${path}`, content),
        finish: async () => ({ deleted: ['old.h'], changed: [], shared: [] }),
        release: async () => void files.set('released', true)
    }),
    readFlowEngine: async (name: string) => `// ${name}`
};

beforeEach(() => {
    files.clear();
    provideProjectFiles({ exists: async () => false } as never);
});

/**
 * The first argument maps file names to templates. Of the second, configurations goes into the
 * build settings and the rest into the general ones, where it can override the project type.
 */
function open(templates: Record<string, string>, { configurations = [], ...general }: { configurations?: string[]; [setting: string]: unknown } = {}) {
    const build = {
        destinationFolder: '../gui',
        configurations: configurations.map(name => ({ name })),
        files: Object.entries(templates).map(([fileName, template]) => ({ fileName, template }))
    };
    // "Small" is used in the configuration of that name alone, so the enum differs between
    // configurations: Main has 1 in both, and Small has 2 where it is present.
    const pages = ['Main', 'Small'].map(name => ({ name, components: [], connectionLines: [], usedIn: name === 'Small' ? ['Small'] : undefined }));
    const project = openProject({ settings: { general: { projectType: 'firmware', ...general }, build }, userPages: pages });
    // The path decides where files go: "../gui" seen from /work/project is /work/gui.
    getProjectStore(project).setProject(project, '/work/project/a.qel-project');
    return project;
}

const errorsOf = (project: Project) => getOutput(project).flatMap(({ type, text }) => (type === MessageType.ERROR ? text : []));
const PAGES = '//${brivon GUI_PAGES_ENUM}';

test('each configuration has its file, and any file can take from each', async () => {
    // Without a name in the section, all.h takes the first configuration, as none is selected;
    // both.txt asks for Small by name. The line ends and the three empty lines in all.h show that
    // the output has plain "\n" and one empty line at most in a row here.
    const project = open(
        { 'pages-<configuration>.txt': PAGES, 'all.h': `#pragma once\r\n\r\n\r\n\r\n${PAGES}\r\n`, 'both.txt': '//${brivon GUI_PAGES_ENUM Small}' },
        { configurations: ['Default', 'Small'] }
    );
    await buildProject(getProjectStore(project), folders);
    const [all, small] = ['', ',\n    PAGE_ID_SMALL = 2'].map(more => `enum PagesEnum {\n    PAGE_ID_NONE = 0,\n    PAGE_ID_MAIN = 1${more}\n};`);
    expect(Object.fromEntries(files)).toEqual({
        '/work/gui/pages-Default.txt': all,
        '/work/gui/pages-Small.txt': small,
        '/work/gui/all.h': `#pragma once\n\n${all}\n`,
        '/work/gui/both.txt': small,
        released: true
    });
    const texts = getOutput(project).map(({ text }) => text);
    // The counts stand directly before the first built file, which shows that the files were
    // computed before any was written.
    expect(texts.slice(4, 6)).toEqual(['No error and no warning detected', 'File "/work/gui/pages-Default.txt" built']);
    expect(texts.at(-1)).toBe('Deleted orphaned file: old.h');
});

// The columns are the templates, the general settings, the one expected error and the number of
// files written. Errors told in the output still let files be written; those that end the build
// leave 0.
test.each([
    [{ 'a.h': '//${brivon NOTHING}' }, {}, 'There is no section "NOTHING": //${brivon NOTHING}', 1],
    [{ 'a.h': '//${brivon GUI_PAGES_ENUM Gone}' }, {}, 'There is no configuration "Gone": //${brivon GUI_PAGES_ENUM Gone}', 1],
    [{ 'a.h': '', '': '' }, {}, '"File name": not set.', 1],
    [{ 'a.h': '1', './a.h': '2' }, {}, 'Two files are called "./a.h": one replaces the other', 2],
    [{ 'a.h': '', '../project/a.qel-project': '' }, {}, `"../project/a.qel-project" can't be built: that is the project itself`, 0],
    [{ 'a.h': '', 'b/../../c.h': '' }, {}, `"b/../../c.h" can't be built: that is no file in the destination folder`, 0],
    [{ 'a.h': '' }, { projectVersion: 'v1', flowSupport: true }, 'Version 1 is for QEL-GUI projects without flows. This one needs version 3', 0]
])('what is missing is an error: %o', async (templates, general, error, written) => {
    const project = open(templates as unknown as Record<string, string>, general);
    await buildProject(getProjectStore(project), folders);
    expect(errorsOf(project)).toEqual([error]);
    // The folder must be released even when the build is broken off. Its entry is in the map too,
    // hence the subtraction. "a.h" and "./a.h" count as 2, because the fake keeps paths as they
    // come.
    expect([files.has('released'), files.size - 1]).toEqual([true, written]);
});

test('what the user changes while it is built is in the files', async () => {
    const project = open({ 'a.txt': PAGES });
    const store = getProjectStore(project);
    // The work tells something before it has ended.
    when(
        () => getOutput(project).length > 0,
        () => store.updateObject(project.userPages[0]!, { name: 'Later' })
    );
    await buildProject(store, folders);
    expect(files.get('/work/gui/a.txt')).toContain('PAGE_ID_LATER = 1');
});

test('a check writes nothing', async () => {
    const project = open({ 'a.txt': PAGES });
    await checkBuild(getProjectStore(project));
    // A size of 0 also shows that no folder was released, since that would have left an entry.
    expect([files.size, getOutput(project).at(-1)!.text]).toEqual([0, 'No error and no warning detected']);
});

test.each([
    [undefined, 'Variable type not set'],
    ['struct:Gone', 'There is no type "struct:Gone"'],
    ['array:struct:Gone', 'There is no type "array:struct:Gone"']
])('a variable of the type %s is an error at its place', async (type, text) => {
    // No build files are needed here: a dashboard counts as something to build without them.
    const project = openProject({ projectType: 'dashboard', globalVariables: [{ name: 'v', type, defaultValue: '{}' }], userPages: [{ name: 'Main', components: [], connectionLines: [] }] });
    await checkBuild(getProjectStore(project));
    const errors = getOutput(project).filter(({ type }) => type === MessageType.ERROR);
    // Comparing the whole list proves that there is one error and no more, and that it points to
    // the variable itself.
    expect(errors.map(({ text, object }) => [text, object])).toEqual([[text, project.allGlobalVariables[0]]]);
});

test('an expression that a device has no room for is told where it stands', async () => {
    const log = (value: string) => ({ type: 'LogActionComponent', value, customInputs: [], customOutputs: [] });
    // Thirty elements, 0 to 29, go past the limit of 20 values, while "1 + 2" in the other
    // component stays below it and must cause no error.
    const list = `[${Array.from({ length: 30 }, (_, index) => index).join()}]`;
    const project = openProject({
        settings: { general: { projectType: 'lvgl', flowSupport: true }, build: { generateSourceCodeForQelFramework: true, files: [{ fileName: 'a.c', template: '' }] } },
        userPages: [{ name: 'Main', components: [log('1 + 2'), log(list)], connectionLines: [] }]
    });
    await checkBuild(getProjectStore(project));
    const [error, ...others] = getOutput(project).filter(({ type }) => type === MessageType.ERROR);
    expect([error?.text, others]).toEqual([expect.stringMatching(/too deep for the device: it holds 31 values at once.* allows 20/), []]);
    expect(error!.object).toMatchObject({ value: list });
});
