/*
 * Tests pasting between two small projects built in memory, from the clipboard text to the changed
 * target, without any dialog. Most tests follow one path: open an origin and a target, turn
 * objects of the origin into clipboard text, prepare the paste, look at or settle its conflicts,
 * run it and read the target. They cover what is brought along, what counts as a conflict, what
 * each resolution does to names and references, and how file paths are adapted. The two
 * registering imports are there for their effects on loading.
 */
import { describe, expect, test } from 'vitest';
import '../../../actions/common/register-actions.ts';
import '../../../lvgl-widgets/common/register-lvgl-widgets.ts';
import { clipboardDataToObject, objectsToClipboardData, objectToClipboardData } from '../../../project/common/clipboard/clipboard-data.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { SCRAPBOOK_ITEM_FILE_PREFIX } from '../../../project/common/store/file-paths.ts';
import { loadProject } from '../../../project/common/store/project-text.ts';
import type { Theme } from '../../../assets/common/colors/theme.ts';
import { FlowFragment } from '../../../pages/common/flows/flow-fragment.ts';
import { openPage } from '../../../pages/common/testing/open-page.ts';
import type { Resolution } from './pasted-object.ts';
import { ProjectPaste } from './project-paste.ts';
import { findTakenAlong, putBackInOrigin } from './taken-along.ts';

/**
 * A default value is an expression written as text, so that of a string needs quotes of its own,
 * as in '"fast"'.
 */
const variable = (name: string, type = 'integer', defaultValue = '0') => ({ name, type, defaultValue });
/**
 * The type of its second field names the enum, so whoever needs the structure needs the enum too.
 */
const structure = { name: 'Point', fields: [{ name: 'x', type: 'integer' }, { name: 'kind', type: 'enum:Kind' }] };
const kind = { name: 'Kind', members: [{ name: 'Round', value: 1 }] };

/**
 * The first component names three variables: "place" and "speed" are global, "step" is local. From
 * "place" the trail goes on to Point and from there to Kind. Nothing names "unused", which
 * therefore has to stay behind.
 */
const openOrigin = () =>
    openPage(
        {
            localVariables: [variable('step')],
            components: [
                { objID: 'a', type: 'SetVariableActionComponent', left: 0, top: 0, entries: [{ variable: 'place.x', value: 'speed + step' }] },
                { objID: 'b', type: 'LogActionComponent', left: 200, top: 0, value: '"x"' }
            ],
            lines: ['a -> b']
        },
        { globalVariables: [variable('speed'), variable('unused'), variable('place', 'struct:Point', 'null')], structures: [structure], enums: [kind] }
    );

/**
 * A flow fragment has no name and shows up as undefined.
 */
const namesOf = (objects: readonly QelObject[]) => objects.map(object => (object as QelObject & { name: string }).name);

/**
 * Takes the steps of a real paste up to the point where conflicts would be shown. The text is read
 * with the origin's store, since its references are followed there; fragments go to the target's
 * page.
 */
async function preparePaste(origin: ReturnType<typeof openPage>, text: string, target: ReturnType<typeof openPage>) {
    const taken = await findTakenAlong(origin.store, putBackInOrigin(origin.store, clipboardDataToObject(origin.store, text)));
    const { store, page } = target;
    return new ProjectPaste(origin.store, taken, store, page, fragment => FlowFragment.paste(store, page, fragment, page));
}

test('a piece of a flow brings the variables that it names, and their types, in one undo step', async () => {
    const origin = openOrigin();
    // Has the same "speed" as the origin, so that this one is neither a conflict nor added twice.
    const target = openPage({ components: [], localVariables: [] }, { globalVariables: [variable('speed')] });
    const text = origin.page.objectsToClipboardData([...origin.page.components]);
    const paste = await preparePaste(origin, text, target);
    expect(paste.conflicts).toEqual([]);
    // The undefined at the front is the fragment. "speed" is staged as well although the target
    // has it; the lists below show that it isn't added again.
    expect(namesOf(paste.objects.map(({ staged }) => staged)), 'by kind and name').toEqual([undefined, 'step', 'place', 'speed', 'Point', 'Kind']);
    paste.run();
    const { variables } = target.project;
    expect(namesOf(variables.globalVariables)).toEqual(['speed', 'place']);
    expect([namesOf(variables.structures), namesOf(variables.enums), namesOf(target.page.localVariables)]).toEqual([['Point'], ['Kind'], ['step']]);
    // The line has to join the two pasted components by the ids they have in the target, in the
    // order a, b.
    expect(target.page.connectionLines.map(({ source, target }) => [source, target])).toEqual([target.page.components.map(({ objID }) => objID)]);
    // A single undo takes back components, variables and types together; the one global variable
    // left is the target's own "speed".
    target.store.undoManager.undo();
    expect([target.page.components.length, variables.globalVariables.length, variables.structures.length]).toEqual([0, 1, 0]);
});

test('a widget of an LVGL screen comes without the screen, with the colours that it names', async () => {
    // Shared by both projects, so the themes are the same and the colour is the one thing missing
    // in the target.
    const lvgl = { projectType: 'lvgl', themesVersion: 1, themes: [{ name: 'Default', colors: ['#123456'] }] };
    // The style holds the name of a colour, not its value, which makes the colour a dependency.
    const button = { objID: 'a', type: 'LVGLButtonWidget', localStyles: { definition: { MAIN: { DEFAULT: { bg_color: 'accent' } } } } };
    const origin = openPage({ components: [button] }, { ...lvgl, colors: [{ name: 'accent' }] });
    const target = openPage({ components: [] }, lvgl);
    const paste = await preparePaste(origin, origin.page.objectsToClipboardData([...origin.page.topComponents]), target);
    paste.run();
    expect(target.page.topComponents.map(({ type }) => type)).toEqual(['LVGLButtonWidget']);
    expect(namesOf(target.project.colors as QelObject[])).toEqual(['accent']);
    // One colour and one value: the theme must not get a second value for what was pasted.
    expect(target.project.themes!.map(theme => (theme as QelObject as Theme).colors)).toEqual([['#123456']]);
});

test('a colour comes without its values to a project that has its themes from another one', async () => {
    // A function, so that the origin and the library get objects of their own and a change to one
    // can't show in the other.
    const themed = () => ({ themesVersion: 1, themes: [{ name: 'Default', colors: ['#123456'] }], colors: [{ name: 'accent' }] });
    const origin = openPage({ components: [] }, themed());
    const target = openPage({ components: [] }, { colors: [], general: { imports: [{ projectFilePath: 'lib.qel-project' }] } });
    const library = loadProject(target.store, { settings: { general: { projectType: 'dashboard' }, build: {} }, ...themed() });
    library._isReadOnly = true;
    // Puts the library in place as an opened import without reading a file. It is tied to the
    // target by the target's own import directive.
    target.store.openProjectsManager.openProjects = [{ filePath: 'lib', project: library, masterOf: [], importedBy: [...target.project.settings.general.imports] }];
    const paste = await preparePaste(origin, objectToClipboardData(origin.store, origin.project.colors![0] as QelObject), target);
    expect(namesOf(paste.run())).toEqual(['accent']);
    // The themes belong to the read-only library, so the paste has to leave their values alone.
    expect((library.themes![0] as QelObject as Theme).colors).toEqual(['#123456']);
});

// After the resolution and the new name come the global names expected in the target, the
// expression in the pasted component and that in the target's own one. Renaming the source turns
// "speed + step" into "pace + step" and leaves the target's "speed"; renaming the destination
// keeps the pasted text and turns the target's own "speed" into "old". With "replace" and "keep"
// both texts stay, and one variable of that name remains.
test.each([
    ['rename-source', 'pace', ['speed', 'pace'], 'pace + step', 'speed'],
    ['rename-destination', 'old', ['old', 'speed'], 'speed + step', 'old'],
    ['replace', undefined, ['speed'], 'speed + step', 'speed'],
    ['keep', undefined, ['speed'], 'speed + step', 'speed']
] as const)('another variable of the same name: %s', async (resolution, newName, names, pasted, own) => {
    const origin = openOrigin();
    // A string here and an integer in the origin: the same name with different contents is what
    // makes the conflict.
    const target = openPage({ components: [{ objID: 'own', type: 'LogActionComponent', left: 0, top: 0, value: 'speed' }] }, { globalVariables: [variable('speed', 'string', '"fast"')] });
    const paste = await preparePaste(origin, origin.page.objectsToClipboardData([origin.find('a')]), target);
    const [conflict, ...others] = paste.conflicts;
    expect(others).toEqual([]);
    expect(paste.isResolved).toBe(false);
    Object.assign(conflict!, { resolution, newName: 'speed' });
    // A taken name is an error just for the two renaming cases. For the others the expected value
    // is undefined, since the name plays no part there.
    expect(conflict!.error).toBe(newName && 'This name already exists.');
    Object.assign(conflict!, { newName });
    expect(paste.isResolved).toBe(true);
    paste.run();
    // "place" comes along in all four cases and is left out to keep the table short.
    expect(namesOf(target.project.variables.globalVariables).filter(name => name !== 'place')).toEqual(names);
    // The target's own component comes first, the pasted one after it.
    const [log, set] = target.page.components as unknown as [{ value: string }, { entries: { value: string }[] }];
    expect([set.entries[0]!.value, log.value]).toEqual([pasted, own]);
    // What was copied stays as it was.
    expect(namesOf(origin.project.variables.globalVariables)).toEqual(['speed', 'unused', 'place']);
});

test('several conflicts get new names at once, each a name of its own', async () => {
    // Both variables differ from the origin's in type, one among the local variables and one among
    // the global ones.
    const target = openPage({ components: [], localVariables: [variable('step', 'string', '""')] }, { globalVariables: [variable('speed', 'string', '""')] });
    const origin = openOrigin();
    const paste = await preparePaste(origin, origin.page.objectsToClipboardData([origin.find('a')]), target);
    // All names are set in a first pass and the errors read in a second, because whether one name
    // is free depends on the others.
    const rename = (...names: string[]) => paste.conflicts.map((conflict, index) => Object.assign(conflict, { newName: names[index] })).map(({ error }) => error);
    expect(paste.conflicts.map(({ staged }) => staged.name)).toEqual(['step', 'speed']);
    // The new name for the first conflict, "step", is the one already taken in the target.
    expect(rename('step', 'pace')[0]).toBe('This name already exists.');
    // "place" isn't in the target yet, but it comes along in the same paste, so "speed" can't take
    // its name.
    expect(rename('pace', 'place')).toContain('This name already exists.');
    expect(rename(...paste.conflicts.map(({ staged }) => `${staged.name}2`))).toEqual([undefined, undefined]);
    paste.run();
    const [set] = target.page.components as unknown as [{ entries: { value: string }[] }];
    // Both new names have to arrive in the one expression that used the old ones.
    expect(set.entries[0]!.value).toBe('speed2 + step2');
});

test('a structure that is there already is no conflict; an object without a list gets one', async () => {
    const origin = openOrigin();
    // Has equal types but no list of global variables, so pasting one has to create the list.
    const target = openPage({ components: [] }, { structures: [structure], enums: [kind] });
    // The third global variable of the origin, "place".
    const [place] = origin.project.variables.globalVariables.slice(2);
    const paste = await preparePaste(origin, objectToClipboardData(origin.store, place!), target);
    expect(paste.conflicts).toEqual([]);
    expect(namesOf(paste.run())).toEqual(['place']);
});

test('a font of the scrapbook has its file in the new project too', async () => {
    const projectType = 'firmware';
    const origin = openPage({ components: [] }, { projectType, fonts: [{ name: 'large', source: { filePath: '/home/me/fonts/large.ttf' }, glyphs: [] }] });
    const target = openPage({ components: [] }, { projectType });
    // The origin poses as an item of the scrapbook, whose path is no real folder to reckon from;
    // the font's own path is absolute.
    origin.store.setProject(origin.project, `${SCRAPBOOK_ITEM_FILE_PREFIX}file/item`);
    target.store.setProject(target.project, '/home/me/projects/new.qel-project');
    const paste = await preparePaste(origin, objectToClipboardData(origin.store, origin.project.fonts![0]!), target);
    paste.run();
    // Seen from /home/me/projects, the file /home/me/fonts/large.ttf is one folder up and then
    // down into "fonts".
    expect(target.project.fonts![0]!.source!.filePath).toBe('../fonts/large.ttf');
});

describe('styles are found by their names, wherever in the tree they stand', () => {
    const style = (name: string, color: string, ...childStyles: object[]) => ({ name, color, conditionalStyles: [], childStyles });
    const styled = (...useStyles: string[]) => ({
        components: useStyles.map(useStyle => ({ type: 'Plain', left: 0, top: 0, width: 1, height: 1, style: { useStyle } }))
    });
    // Writes a tree of styles as one line, with children in brackets: "base red (warn blue)".
    const shown = (styles: readonly QelObject[]): string =>
        (styles as (QelObject & { name: string; color: string; childStyles: QelObject[] })[])
            .map(({ name, color, childStyles }) => `${name} ${color}${childStyles.length ? ` (${shown(childStyles)})` : ''}`)
            .join(' ');

    // Each case gives the styles of the origin, those of the target, the resolution by name, and
    // the tree expected afterwards. In the third, "base" takes the red of the origin, keeps the
    // child "calm" that it had, and gets "warn" added after it.
    test.each([
        ['a child that the parent there lacks is added to it', [style('base', 'red', style('warn', 'blue'))], [style('base', 'red')], {}, 'base red (warn blue)'],
        ['so it is when the parent there is kept', [style('base', 'red', style('warn', 'blue'))], [style('base', 'green')], { base: 'keep' }, 'base green (warn blue)'],
        [
            'a style that is replaced keeps its own children',
            [style('base', 'red', style('warn', 'blue'))],
            [style('base', 'green', style('calm', 'grey'))],
            { base: 'replace' },
            'base red (calm grey warn blue)'
        ],
        ['one of the same name is in the way, also inside another', [style('warn', 'blue')], [style('base', 'green', style('warn', 'red'))], { warn: 'keep' }, 'base green (warn red)']
    ] as const)('%s', async (_, own, others, resolutions, expected) => {
        // The component uses just "warn"; a parent such as "base" comes along because "warn"
        // stands inside it.
        const origin = openPage(styled('warn'), { styles: [...own] });
        const target = openPage({ components: [] }, { styles: [...others] });
        const paste = await preparePaste(origin, origin.page.objectsToClipboardData([...origin.page.components]), target);
        // The keys of the resolutions double as the full list of expected conflicts, so an empty
        // object means that none may turn up.
        expect(paste.conflicts.map(({ staged }) => staged.name)).toEqual(Object.keys(resolutions));
        for (const conflict of paste.conflicts) conflict.resolution = (resolutions as Record<string, Resolution>)[conflict.staged.name]!;
        paste.run();
        expect(shown(target.project.styles!)).toBe(expected);
        // After one undo nothing may be left to undo, so the whole paste was a single step.
        target.store.undoManager.undo();
        expect(target.store.undoManager.canUndo).toBe(false);
    });
});

/**
 * The parameter is the id of the input, while its name is "level" in all actions made here. Two
 * actions can thus have inputs that agree by name and differ by id.
 */
const action = (name: string, parameter: string, ...components: object[]) => ({
    name,
    implementationType: 'flow',
    components: [{ objID: parameter, type: 'InputActionComponent', name: 'level', inputType: 'string', left: 0, top: 0 }, ...components],
    connectionLines: [],
    localVariables: []
});

// In the origin the line ends at the input with the id "mine". Where the target's own action
// stays, its input has the id "theirs", so the line must be led over by the name "level".
test.each([
    ['comes along', [], undefined],
    ['is there already', [action('act', 'theirs')], undefined],
    ['is another there, which is kept', [action('act', 'theirs', { type: 'LogActionComponent', left: 0, top: 0, value: '1' })], 'keep']
] as const)('lines lead to the inputs of a user action that %s', async (_, actions, resolution) => {
    const call = { objID: 'call', type: 'CallActionActionComponent', action: 'act', left: 0, top: 0 };
    const origin = openPage({ components: [{ objID: 'p', type: 'Probe', left: 0, top: 0 }, call], lines: ['p.out -> call.mine'] }, { actions: [action('act', 'mine')] });
    const target = openPage({ components: [] }, { actions: [...actions] });
    const paste = await preparePaste(origin, origin.page.objectsToClipboardData([...origin.page.components]), target);
    // Matters in the last case alone; the first two expect no conflict and so pass no resolution.
    for (const conflict of paste.conflicts) conflict.resolution = resolution!;
    paste.run();
    expect(target.page.connectionLines.map(({ isValidTarget }) => isValidTarget?.displayName)).toEqual(['level']);
});

// The other direction: the line is in the target and ends at "theirs", and the action that
// replaces the old one has "mine".
test('whoever called an action that is replaced calls the new one, by the same inputs', async () => {
    const call = { objID: 'call', type: 'CallActionActionComponent', action: 'act', left: 0, top: 0 };
    const caller = { components: [{ objID: 'p', type: 'Probe', left: 0, top: 0 }, call], lines: ['p.out -> call.theirs'] };
    const origin = openPage({ components: [] }, { actions: [action('act', 'mine', { type: 'LogActionComponent', left: 0, top: 0, value: '1' })] });
    const target = openPage(caller, { actions: [action('act', 'theirs')] });
    const paste = await preparePaste(origin, objectToClipboardData(origin.store, origin.project.actions[0]!), target);
    for (const conflict of paste.conflicts) conflict.resolution = 'replace';
    paste.run();
    expect(target.page.connectionLines.map(({ isValidTarget }) => isValidTarget?.displayName)).toEqual(['level']);
    // The input and the log component: the old action had just the input, so this shows that the
    // new one is in place.
    expect(target.project.actions[0]!.components).toHaveLength(2);
});

// "one" calls "two" and itself, and "two" calls "one". The search for dependencies has to end in
// spite of the circle and take each action once.
test('what names itself, or another that is copied with it, is pasted once', async () => {
    const call = (name: string) => ({ type: 'CallActionActionComponent', action: name, left: 0, top: 0 });
    const origin = openPage({ components: [] }, { actions: [action('one', 'a', call('two'), call('one')), action('two', 'b', call('one'))] });
    const target = openPage({ components: [] }, { actions: [] });
    (await preparePaste(origin, objectsToClipboardData(origin.store, origin.project.actions), target)).run();
    expect(namesOf(target.project.actions)).toEqual(['one', 'two']);
});

// The same name in different scopes would change what the expression "step" means after the paste,
// so it is a conflict even though both variables are otherwise equal. Replacing isn't among the
// choices.
test('a local variable is not hidden behind a global one, nor the other way round', async () => {
    const log = { type: 'LogActionComponent', left: 0, top: 0, value: 'step' };
    const local = { components: [log], localVariables: [variable('step')] };
    // A function, because the page is needed twice, once as target and once as origin, each with a
    // project of its own.
    const openGlobal = () => openPage({ components: [log] }, { globalVariables: [variable('step')] });
    for (const [origin, target] of [
        [openPage(local), openGlobal()],
        [openGlobal(), openPage(local)]
    ] as const) {
        const paste = await preparePaste(origin, origin.page.objectsToClipboardData([...origin.page.components]), target);
        expect(paste.conflicts.map(({ staged, resolutions }) => [staged.name, resolutions])).toEqual([['step', ['rename-source', 'rename-destination', 'keep']]]);
    }
});

// The image is given relative to /projects/one. From /projects/two the same file is
// ../one/img/logo.png.
test('files are found from the folder of the other project', async () => {
    const image = { name: 'logo', image: 'img/logo.png', bpp: 32 };
    const [origin, target] = [openPage({ components: [] }, { bitmaps: [image] }), openPage({ components: [] }, { bitmaps: [] })];
    origin.store.filePath = '/projects/one/a.qel-project';
    target.store.filePath = '/projects/two/b.qel-project';
    const text = objectToClipboardData(origin.store, origin.project.bitmaps![0]!);
    const [pasted] = (await preparePaste(origin, text, target)).run();
    // Reading the text straight into the target, without dependencies, has to give the same path
    // as the full paste.
    const asUsual = clipboardDataToObject(target.store, text).object;
    expect([pasted, asUsual].map(bitmap => (bitmap as QelObject & { image: string }).image)).toEqual(['../one/img/logo.png', '../one/img/logo.png']);
});

test('what is named in the project comes along, also where an import without a prefix has the name too', async () => {
    const log = { objID: 'log', type: 'LogActionComponent', left: 0, top: 0, value: 'speed' };
    const call = { objID: 'call', type: 'CallActionActionComponent', action: 'act', left: 0, top: 0 };
    // The origin's own variable and action; the library below has one of each under the same
    // names.
    const own = { globalVariables: [variable('speed')], actions: [action('act', 'mine')] };
    const origin = openPage({ components: [log, call] }, { ...own, general: { imports: [{ projectFilePath: 'lib.qel-project' }] } });
    const settings = { general: { projectType: 'dashboard' }, build: {} };
    const library = loadProject(origin.store, { settings, variables: { globalVariables: [variable('speed')] }, actions: [action('act', 'theirs')] });
    const [directive] = origin.project.settings.general.imports;
    // Ties the library to the origin by its import directive, which gives no prefix, so both
    // projects offer "speed" and "act" under the bare names.
    origin.store.openProjectsManager.openProjects = [{ filePath: 'lib', project: library, masterOf: [], importedBy: [directive!] }];
    const target = openPage({ components: [] }, { actions: [] });
    (await preparePaste(origin, origin.page.objectsToClipboardData([...origin.page.components]), target)).run();
    // Both have to arrive in the target. Taking them for things of the import would leave them
    // out.
    expect([...namesOf(target.project.variables.globalVariables), ...namesOf(target.project.actions)]).toEqual(['speed', 'act']);
});
