import { runInAction } from 'mobx';
import { beforeEach, expect, test, vi } from 'vitest';
import type { ExampleEntry } from '../common/examples.ts';
import type { CreationResult } from '../common/new-projects-service.ts';

/**
 * Vitest lifts `vi.mock` calls above the imports, so what their factories close over is made in
 * `vi.hoisted`. Tests and mocks hold the same objects; empty or fill them in place, since a
 * replaced one would no longer be seen by both.
 */
const { files, edited, service, answers } = vi.hoisted(() => ({
    files: new Set<string>(),
    edited: new Set<string>(),
    answers: [] as (CreationResult | Error)[],
    service: { asked: [] as any[] }
}));
/**
 * Takes the next queued answer, first come first served, and records the request even when the
 * answer is an error. Thrown inside the async methods below, an error reaches the model as a
 * rejected promise. An empty queue answers undefined.
 */
const answer = (request: unknown) => {
    service.asked.push(request);
    const next = answers.shift();
    if (next instanceof Error) throw next;
    return next;
};
vi.mock('../../platform/browser/messages/main-process.ts', () => ({
    mainProcess: {
        // The service asked for is ignored: one object answers for both files and new projects.
        // Template repositories come back empty, so the model's loop that describes them has
        // nothing to run for.
        client: () => ({
            exists: async (path: string) => files.has(path),
            isEdited: async (path: string) => edited.has(path),
            findVersion: async () => undefined,
            findTemplateRepositories: async () => [],
            createFromFiles: async (request: unknown) => answer(request),
            createFromRepository: async (request: unknown) => answer(request)
        }),
        on: () => () => {}
    },
    // The initial values stay, among them the path separator with which the model joins paths; the
    // fixed home folder makes the expected paths below predictable.
    mirror: ({ initial }: { initial: object }) => ({ ...initial, homeFolder: '/home/ada', examplesRepository: 'https://common' })
}));
const showMessageBox = vi.hoisted(() => vi.fn());
vi.mock('../../ui/browser/dialog/message-box.tsx', () => ({ showMessageBox }));
vi.mock('../../ui/browser/toast/toast.tsx', () => ({}));
vi.mock('../../ui/browser/settings/settings-controller.ts', () => ({ settingsController: {} }));

const storage = new Map<string, string>();
// Has to stand before the dynamic imports below: loading wizard-model.ts creates two models at
// once, and their constructors already read the saved options.
vi.stubGlobal('localStorage', { getItem: (key: string) => storage.get(key), setItem: (key: string, text: string) => storage.set(key, text) });

const { examplesCatalog } = await import('./examples-catalog.ts');
const { onWindowCommand } = await import('../../platform/browser/windows/window-commands.ts');
const { makeExamplesWizardModel, makeTemplatesWizardModel } = await import('./wizard-model.ts');

const example = (projectName: string, folder: string, more: Partial<ExampleEntry> = {}): ExampleEntry => ({ qelProjectPath: `${projectName}.qel-project`, folder, projectType: 'dashboard', projectName, ...more });
/**
 * "Later" asks for version 99.0 and is left out by the model, so counts below are 2 and not 3. The
 * lower-case "clock" shows that sorting ignores case: by character codes "Meter" would come first.
 */
const EXAMPLES = [
    example('Meter', 'Demo/Widgets', { description: 'With a needle' }),
    example('clock', 'Demo', { repository: 'https://github.com/a/clock' }),
    example('Later', 'Demo', { minBrivonVersion: '99.0' })
];

beforeEach(() => {
    files.clear();
    edited.clear();
    storage.clear();
    // Setting the length empties both arrays in place, which keeps the references held by the
    // mocks valid.
    answers.length = service.asked.length = 0;
    examplesCatalog.catalog = EXAMPLES;
    // With the same entries at the start as now, no example counts as new until a test changes one
    // of the two.
    examplesCatalog.catalogAtStart = EXAMPLES;
});

const names = (entries: readonly { projectName: string }[]) => entries.map(({ projectName }) => projectName);

// Columns are the text, the section shown afterwards and the names found. "needle" is in Meter's
// description and "git" in clock's repository address; as no template matches, the model moves to
// the examples. With no match in either section it stays where it was.
test.each([
    ['', 'templates', ['Dashboard', 'QEL-GUI', 'LVGL', 'LVGL with QEL Flow', 'ZIDI', 'QEL-GUI Lite', 'Zarbo Applet', 'Zarbo MicroPython Script']],
    ['lvgl+flow', 'templates', ['LVGL with QEL Flow']],
    [' DASH ', 'templates', ['Dashboard']],
    ['dash + board', 'templates', []],
    ['needle', 'examples', ['Meter']],
    ['git', 'examples', ['clock']],
    ['nothing has this', 'templates', []]
])('the search "%s" among the templates shows %s', (text, section, found) => {
    const model = makeTemplatesWizardModel();
    model.onSearchChange(text);
    expect([model.section, names(model.projectTypes)]).toEqual([section, found]);
    if (section === 'examples') expect(model.selectedProjectType?.projectName).toBe(found[0]);
    model.onSearchChange('');
    // An empty text goes through `showOwnSection`, which brings the model back from the examples.
    expect(model.section).toBe('templates');
});

// A folder counts the entries directly in it: "Demo" has 1 for clock, while Meter is counted in
// "Widgets". An empty catalog at the start turns both usable examples into new ones.
test('examples stand in the folders of their catalog, and new ones in one of their own', () => {
    const model = makeExamplesWizardModel();
    const tree = () => model.folders.children.map(({ label, count, children }) => [label, count, ...children.map(child => `${child.label} ${child.count}`)]);
    expect(tree()).toEqual([['All Examples', 2], ['Demo', 1, 'Widgets 1']]);
    examplesCatalog.catalogAtStart = [];
    examplesCatalog.catalog = [...EXAMPLES];
    expect(tree()[0]).toEqual(['New Examples', 2]);
    model.onSearchChange('nothing has this');
    expect(tree()).toEqual([]);
});

// Selecting a type saves the view together with `lastOptions`, which still holds the location from
// construction, so "/tried" is never written. The search moves to the other section, where
// `saveOptions` returns early for a view, and the record keeps LVGL.
test('the options of the last creation are there at the next start; a search and what was only tried are not', () => {
    const model = makeTemplatesWizardModel();
    model.mount();
    model.set({ location: '/tried' });
    model.changeType('LVGL');
    model.onSearchChange('needle');
    model.unmount();
    expect(makeTemplatesWizardModel()).toMatchObject({ type: 'LVGL', location: '/home/ada/qel-projects', lvglVersion: '8.4.0' });
    expect(storage.has('project-wizard-examples')).toBe(false);
    const saved = JSON.parse(storage.get('project-wizard-templates')!);
    // A record of version 11 is refused as a whole, so the type falls back to the dashboard.
    storage.set('project-wizard-templates', JSON.stringify({ ...saved, version: 11 }));
    expect(makeTemplatesWizardModel().type).toBe('dashboard');
    // This record has the right version but no options. The LVGL version and protocol are filled
    // in from the first options; the location is read as undefined and overrides the default
    // folder, because `Object.assign` copies undefined too.
    storage.set('project-wizard-templates', JSON.stringify({ version: 12, section: 'templates', folder: '_zarbo' }));
    expect(makeTemplatesWizardModel()).toMatchObject({ folder: '_zarbo', location: undefined, commandsProtocol: 'SCPI' });
});

test('new examples are shown when they arrive, unless the user has chosen one meanwhile', () => {
    const model = makeExamplesWizardModel();
    vi.spyOn(examplesCatalog, 'load').mockReturnValue();
    // Plays the arrival of a catalog in which everything is new. The callback belongs to the
    // examples model constructed last, here the one of this test.
    const arrive = () => {
        examplesCatalog.catalogAtStart = [];
        examplesCatalog.onNewCatalog!();
        return model.selectedProjectType?.projectName;
    };
    model.mount();
    model.changeType('Meter.qel-project');
    expect([arrive(), model.folder]).toEqual(['Meter', '_allExamples']);
    // Mounting again starts a new reaction whose first run has no previous value, so the earlier
    // choice of Meter no longer holds back the new examples.
    model.unmount();
    model.mount();
    expect([arrive(), model.folder]).toEqual(['clock', '_newExamples']);
    model.unmount();
});

test('an example without an image has the icon of its type', () => {
    examplesCatalog.catalog = [example('None', 'Demo'), example('Empty', 'Demo', { image: '' })];
    const [none, empty] = makeExamplesWizardModel().projectTypes;
    expect([none!.image, empty!.image]).toEqual([expect.anything(), none!.image]);
});

test('a type that nobody knows has no name', () => {
    // Every plain object inherits "constructor", so a careless lookup in a table of type names
    // would find a function instead of undefined.
    examplesCatalog.catalog = [example('Odd', 'Demo', { projectType: 'constructor' })];
    const model = makeExamplesWizardModel();
    expect(model.projectTypes).toMatchObject([{ projectName: 'Odd', projectType: undefined }]);
});

test('a folder that is gone gives way to all', () => {
    const model = makeExamplesWizardModel();
    model.changeFolder('_newExamples');
    vi.spyOn(examplesCatalog, 'load').mockReturnValueOnce();
    model.mount();
    // The copy is a new value for the reaction set up by `mount`, which then leaves the folder
    // that has no entries.
    runInAction(() => (examplesCatalog.catalog = [...EXAMPLES]));
    expect([model.folder, names(model.projectTypes)]).toEqual(['_allExamples', ['clock', 'Meter']]);
    model.unmount();
});

// A name needs at least one letter, underscore or hyphen, which "123" lacks, and may hold no slash
// or backslash, which rules out "../mine".
test.each([
    ['', 'This field is required.'],
    ['123', 'Invalid project name'],
    ['../mine', 'Invalid project name'],
    ['my project', undefined]
])('the name "%s" is answered with: %s', (name, error) => {
    const model = makeTemplatesWizardModel();
    model.set({ name });
    expect([model.validateName(), model.nameError]).toEqual([error === undefined, error]);
});

test('what stands at the place of a new project is told', async () => {
    const model = makeTemplatesWizardModel();
    model.set({ name: 'Lamp', location: '/p/' });
    const check = async () => ((await model.validateLocation()) ? undefined : model.locationError);
    files.add('/p/Lamp');
    expect(await check()).toBe('Folder "/p/Lamp" already exists.');
    // Without a directory of its own the project goes straight into "/p", so the existing
    // "/p/Lamp" no longer matters and the check turns to "/p/Lamp.qel-project".
    model.set({ createDirectory: false, location: '/p' });
    expect(await check()).toBeUndefined();
    files.add('/p/Lamp.qel-project');
    expect(await check()).toBe('Project with the same name already exists at this location.');
    model.set({ location: ' ' });
    expect(await check()).toBe('This field is required.');
});

// A tilde means the home folder only at the end or before a separator, so "~odd" is an ordinary
// folder name. A drive letter counts as a whole path, and one trailing separator is dropped before
// the name is joined.
test.each([
    ['/p/', '/p/Lamp'],
    [' /p ', '/p/Lamp'],
    ['~', '/home/ada/Lamp'],
    ['~/my projects', '/home/ada/my projects/Lamp'],
    ['my projects/', '/home/ada/my projects/Lamp'],
    ['~odd', '/home/ada/~odd/Lamp'],
    ['D:\\p', 'D:\\p/Lamp']
])('the location "%s" leads to %s', (location, path) => {
    const model = makeTemplatesWizardModel();
    model.set({ name: 'Lamp', location });
    expect(model.projectFolderPath).toBe(path);
});

test('an example replaces what is there only after a question, and a clone always has a folder of its own', async () => {
    const model = makeExamplesWizardModel();
    model.changeType('https://raw.githubusercontent.com/a/clock/master/clock.qel-project');
    model.set({ location: '/p', createDirectory: false });
    // Two answers for one creation: the first reports what is in the way, the second follows the
    // repeated request. The box resolves to a button's index, so 2 is "Yes", and the reported
    // paths then go into `replace`.
    answers.push({ exists: ['/p/clock'] }, { filePath: '/p/clock/clock.qel-project' });
    showMessageBox.mockResolvedValueOnce(2);
    expect(await model.createProject({ panel: undefined }, false, false)).toBe(true);
    expect(showMessageBox.mock.lastCall![0]).toMatchObject({ message: 'Overwrite?', detail: 'Folder already exists:\n/p/clock', buttons: ['No', 'Open Existing', 'Yes'], defaultId: 0 });
    const request = { folder: '/p/clock', url: 'https://github.com/a/clock', qelProjectPath: 'clock.qel-project' };
    expect(service.asked).toMatchObject([{ ...request, replace: [] }, { ...request, replace: ['/p/clock'] }]);

    answers.push({ exists: ['/p/clock'] });
    showMessageBox.mockResolvedValueOnce(0);
    expect(await model.createProject({ panel: undefined }, false, false)).toBe(false);
    // "No" ends the creation without a second request and without an error: three requests so far,
    // two of them from the first creation.
    expect([service.asked.length, model.projectCreationError]).toEqual([3, undefined]);

    // Who has it already may want to go on with it.
    answers.push({ exists: ['/p/clock'] });
    showMessageBox.mockResolvedValueOnce(1);
    const opened: unknown[] = [];
    onWindowCommand('open-project', (...args) => void opened.push(args));
    await model.createProject({ panel: undefined }, true, false);
    expect([service.asked.length, opened]).toEqual([4, [['/p/clock/clock.qel-project', true]]]);

    // While it is open there is nothing to ask.
    edited.add('/p/clock/clock.qel-project');
    answers.push({ exists: ['/p/clock'] });
    await model.createProject({ panel: undefined }, false, false);
    expect([opened.length, showMessageBox.mock.calls.length]).toEqual([2, 3]);
});

test('a failure says what was being done, and why', async () => {
    vi.spyOn(console, 'error').mockReturnValueOnce();
    const model = makeTemplatesWizardModel();
    model.set({ name: 'Lamp' });
    answers.push(new Error('The disk is full'));
    const creation = model.createProject({ panel: undefined });
    // The first creation is still running, so this one returns false at once and leaves the single
    // queued answer to the first.
    expect(await model.createProject({ panel: undefined })).toBe(false);
    expect(await creation).toBe(false);
    expect(model).toMatchObject({ projectCreationError: 'Failed to create a new project!', projectCreationReason: 'The disk is full', createProjectInProgress: false });
    // A problem that names a place becomes the error of that field, and the general error of the
    // failed attempt before is gone.
    answers.push({ problem: { place: 'location', text: 'No right' } });
    await model.createProject({ panel: undefined });
    expect([model.locationError, model.projectCreationError]).toEqual(['No right', undefined]);
});
