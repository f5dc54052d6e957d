/*
 * Checks that renaming an object changes its uses in expressions, assignment targets, labels and
 * SCPI texts, and leaves equal words with another meaning alone. Each case opens a new example
 * project, renames one object to "NEW" and compares the four properties of the first component. A
 * second page with a local variable of the same name guards against renaming by spelling alone.
 */
import { expect, test } from 'vitest';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { renameObject } from '../../../project/common/search/rename.ts';
import { openProject } from '../testing/open-project.ts';
import { firstComponent } from '../testing/test-page.ts';

/**
 * The traps are the words that must stay: `data` has the type any, so `data.speed` and `data.x`
 * name no known field, and "speed: " in the label stands outside the braces.
 */
const BEFORE = {
    value: 'Flow.makeValue("Point", {x: speed}).x + Color.Red + data.speed + data.x',
    target: 'corners[speed].x',
    label: 'speed: {speed + 1}, {Math.fly(speed)}',
    scpi: 'VOLT {speed}; speed = MEAS?'
};

function openExample() {
    const variable = (name: string, type: string) => ({ name, type, defaultValue: 'null' });
    const project = openProject({
        globalVariables: [variable('speed', 'integer'), variable('corners', 'array:struct:Point'), variable('data', 'any')],
        structures: [{ name: 'Point', fields: [{ name: 'x', type: 'integer' }] }],
        enums: [{ name: 'Color', members: [{ name: 'Red', value: 0 }] }],
        userPages: [
            { name: 'A', components: [{ ...BEFORE }], localVariables: [] },
            { name: 'B', components: [{ value: 'speed' }], localVariables: [variable('speed', 'integer')] }
        ]
    });
    return { project, component: firstComponent(project), variables: project.variables };
}

type Example = ReturnType<typeof openExample>;

test.each<[string, (example: Example) => QelObject, Partial<typeof BEFORE>]>([
    [
        'a variable',
        ({ variables }) => variables.globalVariables[0]!,
        {
            value: 'Flow.makeValue("Point", {x: NEW}).x + Color.Red + data.speed + data.x',
            target: 'corners[NEW].x',
            label: 'speed: {NEW + 1}, {Math.fly(NEW)}',
            scpi: 'VOLT {NEW}; NEW = MEAS?'
        }
    ],
    [
        'a structure field',
        ({ variables }) => variables.structures[0]!.fields[0]!,
        { value: 'Flow.makeValue("Point", {NEW: speed}).NEW + Color.Red + data.speed + data.x', target: 'corners[speed].NEW' }
    ],
    ['a structure', ({ variables }) => variables.structures[0]!, { value: BEFORE.value.replace('Point', 'NEW') }],
    ['an enumeration', ({ variables }) => variables.enums[0]!, { value: BEFORE.value.replace('Color', 'NEW') }],
    ['a member', ({ variables }) => variables.enums[0]!.members[0]!, { value: BEFORE.value.replace('Red', 'NEW') }]
])('renaming %s reaches what means it, and nothing else', (_kind, find, changed) => {
    // Opened anew for each case, because renaming changes the project in place.
    const example = openExample();
    renameObject(find(example), 'NEW');
    const { value, target, label, scpi } = example.component;
    // Properties that a case doesn't list must equal `BEFORE`, so an unwanted change to them fails
    // too.
    expect({ value, target, label, scpi }).toEqual({ ...BEFORE, ...changed });
    // On page B the local `speed` hides the global one, so this text must stay even when the
    // global variable is renamed.
    expect((example.project as unknown as { userPages: { components: { value: string }[] }[] }).userPages[1]!.components[0]!.value).toBe('speed');
});

test('renaming a structure changes the types that name it', () => {
    const { variables } = openExample();
    renameObject(variables.structures[0]!, 'Corner');
    // The type holds the structure's name after "array:struct:", and only that last part may
    // change.
    expect(variables.globalVariables[1]!.type).toBe('array:struct:Corner');
});
