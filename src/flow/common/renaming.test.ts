/*
 * Checks renaming on a project that is built anew for each test, with a second project imported as
 * `lib`. Most tests write an expression into a property of the first component, rename a
 * declaration, and compare the text that results. Others cover names that are refused, names given
 * to pasted variables, type names, import prefixes, and references across projects. Changes go
 * through the project store, so its undo history also shows what a rename did.
 */
import { beforeEach, expect, test } from 'vitest';
import { objectToClipboardData } from '../../project/common/clipboard/clipboard-data.ts';
import { pasteText } from '../../project/common/clipboard/project-clipboard.ts';
import { newObject } from '../../project/common/file/create-object.ts';
import type { QelObject } from '../../project/common/model/qel-object.ts';
import type { Project } from '../../project/common/project/project.ts';
import { searchForReference } from '../../project/common/search/reference-search.ts';
import { renameObject, tryToRename } from '../../project/common/search/rename.ts';
import { getProjectStore } from '../../project/common/store/get-project-store.ts';
import { loadProject } from '../../project/common/store/project-text.ts';
import { openProject } from './testing/open-project.ts';
import { newVariableOrUserPropertyName } from './variables/unique-names.ts';
import { Variable } from './variables/variable.ts';
import { firstComponent, type TestComponent, type TestPage } from './testing/test-page.ts';

/* Renaming a part of the language rewrites what means this part, and nothing that only looks like it. */

const variable = (name: string, type: string) => ({ name, type });

let project: Project;
let component: TestComponent;

// The tests change names and texts in place, so each one needs its own project.
beforeEach(() => {
    // Names repeat in different roles: `speed` is a global variable, a field of `Point` and a
    // variable of the library, `x` is a field of two structures, and `On` a member of two
    // enumerations. A rewrite that went by spelling alone would change too much and fail.
    project = openProject({
        globalVariables: [
            variable('speed', 'double'),
            variable('point', 'struct:Point'),
            variable('points', 'array:struct:Point'),
            variable('path', 'struct:Path'),
            variable('data', 'any'),
            variable('mode', 'enum:Mode')
        ],
        structures: [
            { name: 'Point', fields: [variable('x', 'double'), variable('speed', 'double')] },
            { name: 'Path', fields: [variable('start', 'struct:Point'), variable('x', 'integer')] }
        ],
        enums: [
            { name: 'Mode', members: [{ name: 'On', automaticValue: true }] },
            { name: 'Other', members: [{ name: 'On', automaticValue: true }] }
        ],
        general: { imports: [{ projectFilePath: 'lib.qel-project', importAs: 'lib' }] },
        userPages: [{ name: 'Main', components: [{}], localVariables: [variable('count', 'integer')] }, { name: 'Second', components: [{}] }]
    });
    const library = loadProject(getProjectStore(project), {
        settings: { general: { projectType: 'dashboard' }, build: {} },
        variables: { globalVariables: [variable('speed', 'double')], structures: [], enums: [] },
        userWidgets: [{ name: 'Dial', components: [], localVariables: [variable('count', 'integer')] }]
    });
    const [directive] = project.settings.general.imports;
    // Enters the library by hand as an open project and ties it to the directive that imports it;
    // the last test reaches it through the `project` of that directive.
    getProjectStore(project).openProjectsManager.openProjects = [{ filePath: 'lib', project: library, masterOf: [], importedBy: [directive] }];
    component = firstComponent(project);
});

/**
 * Searches by the present name, so after a rename the new name must be asked for.
 */
const structure = (name: string) => project.variables.structures.find(structure => structure.name === name)!;

/**
 * Objects are found through functions because this table is built when the module loads, before
 * `beforeEach` has made a project. The texts mix the renamed thing with others that are spelled
 * alike: renaming the global `speed` changes the first term of `speed + lib.speed + data.speed +
 * point.speed` and leaves the other three.
 */
const rows: [what: string, find: () => QelObject, property: keyof TestComponent, before: string, after: string][] = [
    [
        'a variable',
        () => project.variables.globalVariables[0]!,
        'value',
        'speed + lib.speed + data.speed + point.speed',
        'n + lib.speed + data.speed + point.speed'
    ],
    [
        'a variable in a text',
        () => project.variables.globalVariables[0]!,
        'label',
        'speed {speed} {1 + speed}',
        'speed {n} {1 + n}'
    ],
    [
        'a variable in SCPI text',
        () => project.variables.globalVariables[0]!,
        'scpi',
        'SPEED {speed}; speed = MEAS? {speed}',
        'SPEED {n}; n = MEAS? {n}'
    ],
    ['a structure that is made', () => structure('Point'), 'value', 'Flow.makeValue("Point", {x: 1})', 'Flow.makeValue("n", {x: 1})'],
    ['a variable that is assigned', () => project.variables.globalVariables[0]!, 'target', 'speed', 'n'],
    [
        'a structure field',
        () => structure('Point').fields[0]!,
        'value',
        'point.x + points[0].x + path.start.x + path.x',
        'point.n + points[0].n + path.start.n + path.x'
    ],
    [
        'a structure field in a value that is made',
        () => structure('Point').fields[0]!,
        'value',
        'Flow.makeValue("Point", {x: speed})',
        'Flow.makeValue("Point", {n: speed})'
    ],
    [
        'a structure field in a new element',
        () => structure('Point').fields[0]!,
        'value',
        'Array.append(points, {x: 1, speed: speed}) == Array.insert(points, 0, {x: 2})',
        'Array.append(points, {n: 1, speed: speed}) == Array.insert(points, 0, {n: 2})'
    ],
    [
        'an enumeration',
        () => project.variables.enums[0]!,
        'value',
        'mode == Mode.On || Other.On == 1',
        'mode == n.On || Other.On == 1'
    ],
    [
        'an enumeration member',
        () => project.variables.enums[0]!.members[0]!,
        'value',
        'mode == Mode.On || Other.On == 1',
        'mode == Mode.n || Other.On == 1'
    ]
];

test.each(rows)('%s', (_, find, property, before, after) => {
    getProjectStore(project).updateObject(component, { [property]: before });
    renameObject(find(), 'n');
    expect(component[property]).toBe(after);
    // One step back must restore the expression, which shows that its rewrite is not spread over
    // several steps. The text set before the rename is a step of its own and therefore stays.
    getProjectStore(project).undoManager.undo();
    expect(component[property]).toBe(before);
});

// Here the type of the variable, not a name in the text, says what a key means. In the value of
// `path` the inner `x` belongs to `Point` and changes, while the outer one is a field of `Path`
// and stays; `data` has type `any`, so its `x` stays too.
test('a structure field, in default values', () => {
    const values = [
        ['point', '{x: 1, speed: 2}', '{n: 1, speed: 2}'],
        ['points', '[{x: 1}, {x: 2}]', '[{n: 1}, {n: 2}]'],
        ['path', '{start: {x: 1}, x: 2}', '{start: {n: 1}, x: 2}'],
        ['data', '{x: 1}', '{x: 1}']
    ];
    const variables = values.map(([name]) => project.variables.globalVariables.find(variable => variable.name === name)!);
    // All four texts are in place before the single rename below, which has to reach every one
    // that it concerns.
    values.forEach(([, before], i) => getProjectStore(project).updateObject(variables[i]!, { defaultValue: before }));
    renameObject(structure('Point').fields[0]!, 'n');
    expect(variables.map(({ defaultValue }) => defaultValue)).toEqual(values.map(([, , after]) => after));
});

// The two cases are the two directions of a clash. `speed + 1` would read the local `count` after
// the first rename; in `speed + count` the second would make the global `speed` mean the local
// variable.
test.each([
    ['a global variable, to what the page has', () => project.variables.globalVariables[0]!, 'count', 'speed + 1'],
    ['a local variable, to a global one that the page uses', () => (project.userPages[0] as unknown as TestPage).localVariables[0]!, 'speed', 'speed + count']
])('%s: refused where it would mean something else', (_, find, name, value) => {
    const store = getProjectStore(project);
    store.updateObject(component, { value });
    // Clears the step that set the expression, so that `canUndo` below tells only whether the
    // refused rename recorded anything.
    store.undoManager.clear();
    const object = find() as QelObject & { name: string };
    const before = object.name;
    expect(tryToRename(object, name)).toBe(`"${name}" means something else already in Main / Test component / Value: ${value}`);
    expect([component.value, object.name, store.undoManager.canUndo]).toEqual([value, before, false]);
    // Undefined means that the rename was done. The same object then takes a free name, so the
    // refusal was about the name and left nothing behind.
    expect(tryToRename(object, 'free')).toBe(undefined);
    expect([component.value, object.name]).toEqual([value.replace(before, 'free'), 'free']);
});

test('a new local variable is refused where its page shows the global one of that name, and one that is pasted gets another name', () => {
    const { localVariables } = project.userPages[0] as unknown as TestPage;
    getProjectStore(project).updateObject(component, { value: 'speed + 1' });
    // The check belongs to the list that the variable would join, and so knows which page could be
    // affected.
    const check = newVariableOrUserPropertyName(localVariables as QelObject[]);
    const explain = (name: string) => check({ name }, 'name');
    expect(explain('speed')).toBe('"speed" means something else already in Main / Test component / Value: speed + 1');
    // `spe` is only the beginning of the name in use: whole names are compared, not parts of the
    // text.
    expect(['spe', 'free'].map(explain)).toEqual([null, null]);
    const store = getProjectStore(project);
    // Pasting answers a list, which is why the names go through `flatMap` below.
    const paste = (name: string) => pasteText(store, localVariables, objectToClipboardData(store, newObject(store, Variable, { name, type: 'integer' })));
    // `speed` would capture the global variable that the page shows, and `count` exists on the
    // page already, so both get a number. `mode` is also a global name, but no expression on this
    // page uses it, and it is kept.
    expect(['speed', 'count', 'mode'].flatMap(paste).map(pasted => (pasted as Variable).name)).toEqual(['speed_1', 'count_1', 'mode']);
});

test('a structure, in the types of variables and fields', () => {
    renameObject(structure('Point'), 'Place');
    // The slice holds `point`, `points` and `path`: the name is replaced inside an array type as
    // well, and the type of another structure is left alone.
    expect(project.variables.globalVariables.map(({ type }) => type).slice(1, 4)).toEqual(['struct:Place', 'array:struct:Place', 'struct:Path']);
    expect(structure('Path').fields[0]!.type).toBe('struct:Place');
    // Names in older files are not always identifiers.
    renameObject(structure('Place'), 'Top left');
    // The type to be found is now `struct:Top left`, so the name has to be matched as a whole,
    // with its space.
    renameObject(structure('Top left'), 'Corner');
    expect(structure('Path').fields[0]!.type).toBe('struct:Corner');
});

test('the prefix of an import', () => {
    getProjectStore(project).updateObject(component, { value: 'lib.speed + speed' });
    // The third argument names the property to rename, because the name of an import is kept in
    // `importAs`.
    renameObject(project.settings.general.imports[0]!, 'base', 'importAs');
    expect(component.value).toBe('base.speed + speed');
});

test('what another project calls by the same name is another thing', () => {
    const library = project.settings.general.imports[0]!.project!;
    const [dial] = (library as unknown as { userWidgets: TestPage[] }).userWidgets;
    // The full name of a library variable carries the import prefix, while a local variable of its
    // widget has its bare name.
    expect([library.variables.globalVariables[0]!.fullName, dial!.localVariables[0]!.fullName]).toEqual(['lib.speed', 'count']);
    getProjectStore(project).updateObject(component, { value: 'lib.speed' });
    // `lib.speed` must not count as a use of the project's own `speed`. The search may yield empty
    // steps along the way, so only truthy results count as finds.
    expect([...searchForReference(project, project.variables.globalVariables[0]!)].some(Boolean)).toBe(false);
});
