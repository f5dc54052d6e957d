import { expect, test } from 'vitest';
import '../../../actions/common/register-actions.ts';
import { clipboardDataToObject, objectToClipboardData } from '../../../project/common/clipboard/clipboard-data.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { openPage } from '../../../pages/common/testing/open-page.ts';
import { ProjectPaste } from './project-paste.ts';
import { findTakenAlong, putBackInOrigin } from './taken-along.ts';

const variable = (name: string, type = 'integer', defaultValue = '0') => ({ name, type, defaultValue });
const structure = { name: 'Point', fields: [{ name: 'x', type: 'integer' }, { name: 'kind', type: 'enum:Kind' }] };
const kind = { name: 'Kind', members: [{ name: 'Round', value: 1 }] };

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

const namesOf = (objects: readonly QelObject[]) => objects.map(object => (object as QelObject & { name: string }).name);

async function preparePaste(origin: ReturnType<typeof openPage>, text: string, target: ReturnType<typeof openPage>) {
    const taken = await findTakenAlong(origin.store, putBackInOrigin(origin.store, clipboardDataToObject(origin.store, text)));
    return new ProjectPaste(origin.store, taken, target.store, target.page as never);
}

test('a piece of a flow brings the variables that it names, and their types, in one undo step', async () => {
    const origin = openOrigin();
    const target = openPage({ components: [], localVariables: [] }, { globalVariables: [variable('speed')] });
    const text = origin.page.objectsToClipboardData([...origin.page.components]);
    const paste = await preparePaste(origin, text, target);
    expect(paste.conflicts).toEqual([]);
    paste.run();
    const { variables } = target.project;
    expect(namesOf(variables.globalVariables)).toEqual(['speed', 'place']);
    expect([namesOf(variables.structures), namesOf(variables.enums), namesOf(target.page.localVariables)]).toEqual([['Point'], ['Kind'], ['step']]);
    expect(target.page.connectionLines.map(({ source, target }) => [source, target])).toEqual([target.page.components.map(({ objID }) => objID)]);
    target.store.undoManager.undo();
    expect([target.page.components.length, variables.globalVariables.length, variables.structures.length]).toEqual([0, 1, 0]);
});

test.each([
    ['rename-source', 'pace', ['speed', 'pace'], 'pace + step', 'speed'],
    ['rename-destination', 'old', ['old', 'speed'], 'speed + step', 'old'],
    ['replace', undefined, ['speed'], 'speed + step', 'speed'],
    ['keep', undefined, ['speed'], 'speed + step', 'speed']
] as const)('another variable of the same name: %s', async (resolution, newName, names, pasted, own) => {
    const origin = openOrigin();
    const target = openPage({ components: [{ objID: 'own', type: 'LogActionComponent', left: 0, top: 0, value: 'speed' }] }, { globalVariables: [variable('speed', 'string', '"fast"')] });
    const paste = await preparePaste(origin, origin.page.objectsToClipboardData([origin.find('a')]), target);
    const [conflict, ...others] = paste.conflicts;
    expect(others).toEqual([]);
    expect(paste.isResolved).toBe(false);
    Object.assign(conflict!, { resolution, newName: 'speed' });
    expect(conflict!.error).toBe(newName && 'This name already exists.');
    Object.assign(conflict!, { newName });
    expect(paste.isResolved).toBe(true);
    paste.run();
    expect(namesOf(target.project.variables.globalVariables).filter(name => name !== 'place')).toEqual(names);
    const [log, set] = target.page.components as unknown as [{ value: string }, { entries: { value: string }[] }];
    expect([set.entries[0]!.value, log.value]).toEqual([pasted, own]);
    // What was copied stays as it was.
    expect(namesOf(origin.project.variables.globalVariables)).toEqual(['speed', 'unused', 'place']);
});

test('a structure that is there already is no conflict; an object without a list gets one', async () => {
    const origin = openOrigin();
    const target = openPage({ components: [] }, { structures: [structure], enums: [kind] });
    const [place] = origin.project.variables.globalVariables.slice(2);
    const paste = await preparePaste(origin, objectToClipboardData(origin.store, place!), target);
    expect(paste.conflicts).toEqual([]);
    expect(namesOf(paste.run())).toEqual(['place']);
});
