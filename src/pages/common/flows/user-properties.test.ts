/*
 * Checks how the values that a caller passes to a user widget stay tied to the user properties the
 * widget declares. The tests open a small project with a page that uses the widget, change one
 * side through the store or a rename, and look at the values or messages on the other. The link
 * under test is the id of a user property: names may change freely, while copies need ids of their
 * own.
 */
import { expect, test } from 'vitest';
import { createObject } from '../../../project/common/file/create-object.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import { renameObject } from '../../../project/common/search/rename.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { openPage } from '../testing/open-page.ts';
import type { UserWidgetWidget } from '../testing/test-components.ts';
import { UserProperty } from './user-property.ts';

/**
 * The first property has no id, so loading gives it its objID, p1. The second has an id that
 * differs from both its objID and its name, which shows which of the three the values go by.
 */
const userWidget = () => ({
    name: 'Gauge',
    isUsedAsUserWidget: true,
    userProperties: [
        { objID: 'p1', name: 'level', type: 'integer', displayName: 'Level' },
        { objID: 'p2', id: 'target', name: 'result', type: 'integer', assignable: true },
        { objID: 'p3', id: 'rest', name: 'rest', type: 'integer' }
    ]
});

/**
 * The page has one component, whose values are keyed by the ids above; the global variable speed
 * is there for expressions to name.
 */
const openCaller = (values: object) =>
    openPage(
        { components: [{ objID: 'a', type: 'UserWidget', userWidgetPageName: 'Gauge', left: 0, top: 0, width: 1, height: 1, userPropertyValues: { values } }] },
        { userWidgets: [userWidget()], globalVariables: [{ name: 'speed', type: 'integer', defaultValue: '0' }] }
    );

test('values are checked as the callee declares them, and told under its names', async () => {
    // One expression is incomplete, one is valid but no place to assign to, and rest has no value.
    // The key unknown belongs to no user property and yields no message.
    const { check } = openCaller({ p1: 'speed +', target: 'speed + 1', unknown: 'x' });
    expect(await check()).toEqual([
        expect.stringMatching(/^Level: invalid expression \(.+\)$/),
        expect.stringMatching(/^result: invalid assignable expression \(.+\)$/),
        'rest: not set'
    ]);
});

test('values stay when a user property gets another name, and follow when a variable in them does', () => {
    const { project, store, find } = openCaller({ p1: 'speed * 2', target: 'speed' });
    const { userPropertyValues } = find<UserWidgetWidget>('a');
    // The property at index 0 has the id p1, which the rename leaves alone.
    store.updateObject(project.userWidgets[0]!.userProperties[0]!, { name: 'height' });
    expect(userPropertyValues.values.p1).toBe('speed * 2');

    const { globalVariables } = project.variables;
    renameObject(globalVariables[0]!, 'velocity');
    expect(userPropertyValues.values).toEqual({ p1: 'velocity * 2', target: 'velocity' });

    // Both values still have their user property, so this first call drops nothing; the one after
    // the deletion drops target.
    userPropertyValues.removeUnusedPropertyValues();
    store.deleteObject(project.userWidgets[0]!.userProperties[1]!);
    userPropertyValues.removeUnusedPropertyValues();
    expect(userPropertyValues.values).toEqual({ p1: 'velocity * 2' });
});

test('a copy beside its original has no value that a former copy had; pasted elsewhere it keeps its own', () => {
    const { project, page, store } = openCaller({});
    const { userProperties } = project.userWidgets[0]!;
    const copyTo = (list: typeof userProperties) => store.addObject(list, createObject(store, objectToJS(userProperties[1]!), UserProperty));
    const first = copyTo(userProperties);
    // With the first copy gone its id is no longer in the list, yet the next copy must not get it
    // again, or it would take over values meant for the former one.
    store.deleteObject(first);
    const ids = ['target', first.id, copyTo(userProperties).id];
    expect(new Set(ids).size).toBe(3);
    expect(copyTo(page.userProperties).id).toBe('target');
});

test('a record that is given to a user property has the fields of its structure', async () => {
    const { project, find, check } = openPage(
        { components: [{ objID: 'a', type: 'UserWidget', userWidgetPageName: 'Plot', left: 0, top: 0, width: 1, height: 1, userPropertyValues: { values: { p1: '{x: 1, z: 2}' } } }] },
        { userWidgets: [{ name: 'Plot', userProperties: [{ objID: 'p1', name: 'at', type: 'struct:Point' }] }], structures: [{ name: 'Point', fields: [{ name: 'x', type: 'integer' }] }] }
    );
    expect(await check()).toEqual(['at: The structure has no field "z"']);
    // The field name inside the record follows the rename from x to left; z is no field of the
    // structure and stays.
    renameObject(project.variables.structures[0]!.fields[0]!, 'left');
    expect(find<UserWidgetWidget>('a').userPropertyValues.values.p1).toBe('{left: 1, z: 2}');
});

test('the engine gets each value as a property of the component', () => {
    // No values are set, yet three properties are expected: they come from the declarations, not
    // from what the caller filled in.
    const { find } = openCaller({});
    const widget = find('a');
    const properties = getClassInfo(widget).getAdditionalFlowProperties!(widget);
    expect(properties.map(({ name, flowProperty }) => [name, flowProperty])).toEqual([
        ['userPropertyValues.values.p1', 'input'],
        ['userPropertyValues.values.target', 'assignable'],
        ['userPropertyValues.values.rest', 'input']
    ]);
});
