/*
 * Loads small projects from JSON, runs the migration of the project type on them and compares the
 * objects afterwards. The same page and parts serve for taking flows away, while one variable per
 * kind of type shows the conversion when flows arrive. The last test pins down that a new type,
 * with nothing said about flows, leaves nothing to undo.
 */
import { expect, test } from 'vitest';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import { openPage } from '../testing/open-page.ts';
import { migrateProjectType } from './project-migration.ts';

/**
 * Components with different fates: the Probe must go, while the Plain widget and the one whose
 * class isn't known stay.
 */
const flow = {
    components: [
        { objID: 'w', type: 'Plain', eventHandlers: [{ eventName: 'CLICKED', handlerType: 'flow' }], timeline: [{ start: 0, end: 1 }] },
        { objID: 'a', type: 'Probe' },
        { objID: 'u', type: 'WidgetOfAnExtension' }
    ],
    localVariables: [{ name: 'n', type: 'integer' }],
    componentGroups: [{ description: '', components: ['a'] }],
    lines: ['w.CLICKED -> a']
};
const parts = {
    actions: [{ name: 'Run', implementationType: 'flow', components: [{ type: 'Probe' }], localVariables: [{ name: 'n', type: 'integer' }] }],
    structures: [{ name: 'Point', fields: [] }],
    enums: [{ name: 'Mode', members: [] }]
};

// The last two columns are what is expected afterwards: the type of the handler and how many enums
// are left. An LVGL project loses its enums along with the structures.
test.each([
    ['firmware', 'flow', 1],
    ['lvgl', 'action', 0]
])('without flows a %s project keeps its widgets and calls native actions', (projectType, handlerType, enums) => {
    const { project, store, page, find } = openPage(flow, {
        ...parts,
        projectType,
        flowSupport: true,
        globalVariables: [{ name: 'g', type: 'integer' }]
    });
    // Taken before the change so that the state after one single undo can be compared with it; a
    // migration split into two undo steps would fail there.
    const before = JSON.stringify(objectToJS(project));
    migrateProjectType(project, undefined, false);
    // Also widgets whose classes aren't known here.
    const screen = projectType === 'lvgl' ? ['LVGLScreenWidget'] : [];
    expect(page.components.map(({ type }) => type)).toEqual(['Plain', 'WidgetOfAnExtension', ...screen]);
    expect([page.connectionLines.length, page.localVariables.length, page.componentGroups.length]).toEqual([0, 0, 0]);
    expect(objectToJS(find('w'))).toMatchObject({ timeline: [], eventHandlers: [{ handlerType }] });
    expect(objectToJS(project.actions[0]!)).toMatchObject({ implementationType: 'native', components: [], localVariables: [] });
    const { globalVariables, structures, enums: left } = project.variables;
    expect([globalVariables[0]!.native, structures.length, left.length]).toEqual([true, 0, enums]);
    store.undoManager.undo();
    expect(JSON.stringify(objectToJS(project))).toBe(before);
});

const variable = (type: string, defaultValue?: string, description?: string) => ({ name: type, type, defaultValue, description });

test('with flows the default values of a device become expressions', () => {
    const { project } = openPage(
        {},
        {
            ...parts,
            projectType: 'firmware',
            globalVariables: [variable('string', 'a "b"\\n'), variable('integer', '5'), variable('enum:Mode', 'ON', 'The mode'), variable('array:integer', '{1}')]
        }
    );
    migrateProjectType(project, 'firmware', true);
    // Quotes in the string get a backslash, while the backslash already before the n isn't
    // doubled. For the other types the old default turns up in the description.
    expect(project.variables.globalVariables.map(({ type, defaultValue, description, native }) => [type, defaultValue, description, native])).toEqual([
        ['string', '"a \\"b\\"\\n"', undefined, true],
        ['integer', '0', '5', true],
        ['enum:Mode', '0', 'The mode\nON', true],
        ['array:any', 'null', '{1}', true]
    ]);
});

test('a change of the type alone changes no content', () => {
    const { project, store } = openPage(flow, { ...parts, projectType: 'firmware', flowSupport: true });
    migrateProjectType(project, 'lvgl', undefined);
    expect(store.undoManager.canUndo).toBe(false);
});
