/*
 * Opens small pages from stored JSON and checks how their components load, save, report problems
 * and react to edits. The first tests compare what was stored with what is written back. The later
 * ones change objects through the store and read the connection lines again, often followed by an
 * undo. Lines are written as text such as "a.x -> b.y"; an end without a connector name means the
 * sequence output or input, so "a -> b" reads back as "a.@seqout -> b.@seqin".
 */
import { expect, test } from 'vitest';
import { findUncheckedParts } from '../../../project/common/checks/unchecked-parts.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import { watchLoadHooks } from '../../../project/common/testing/watch-load-hooks.ts';
import type { MenuEntry } from '../../../ui/common/menu-entry.ts';
import { openPage } from '../testing/open-page.ts';
import type { Component } from './component.ts';
import { convertToInputMenu } from './convert-to-input.ts';
import type { CustomInput } from './custom-connectors.ts';
import { componentInputUnique } from './custom-connectors.ts';

/**
 * Set up once, before any test loads a component, because the test of older forms reads it after
 * loading and expects it to be empty.
 */
const keysLeft = watchLoadHooks();

/** What a stored component is saved as. */
function loadAndSave(json: object, projectType = 'dashboard') {
    // The ID comes before the spread, so a row only has to give the keys it is about.
    const { page } = openPage({ components: [{ objID: 'a', ...json }] }, { projectType });
    const component = page.components[0]!;
    // The class name is taken from the loaded object because it can differ from the stored type:
    // "Plain" loads as PlainWidget and is still saved as "Plain".
    return { className: component.constructor.name, saved: objectToJS(component) };
}

// Each row holds the stored type, the class it loads as and the type it is saved as. A type
// without a component class falls back to NotFoundComponent, yet an outdated name is still
// replaced: "HTTPGet" is saved as "HTTP". A missing type stays missing.
test.each([
    ['Plain', 'PlainWidget', 'Plain'],
    ['PlainWidget', 'PlainWidget', 'PlainWidget'],
    ['ProbeActionComponent', 'Probe', 'ProbeActionComponent'],
    ['HTTPGet', 'NotFoundComponent', 'HTTP'],
    ['ScpiActionComponent', 'NotFoundComponent', 'SCPIActionComponent'],
    ['Page', 'NotFoundComponent', 'Page'],
    [undefined, 'NotFoundComponent', undefined]
])('a component stored as %s is a %s and is saved as %s', (type, className, savedType) => {
    const loaded = loadAndSave({ type });
    expect([loaded.className, loaded.saved.type]).toEqual([className, savedType]);
});

// The left side is the older form, the right side the part of the saved form that must appear.
// Text becomes numbers, so "20" gives 20 and "30px" gives 30. Properties listed as inputs become
// custom inputs that take the type of their property and are also read by name in the property
// itself.
test.each([
    [{ x: 10, y: '20', width: '30px' }, { left: 10, top: 20, width: 30 }],
    [{ asInputProperties: ['value', 'other'] }, { value: 'value', other: 'other', customInputs: [{ type: 'integer' }, { type: 'string' }] }],
    [{ action: 'Open' }, { eventHandlers: [{ eventName: 'CLICKED', handlerType: 'action', action: 'Open' }] }],
    [{ className: 'big', activeStyle: {} }, { style: { useStyle: 'big' } }],
    [{ style: 'big' }, { style: { useStyle: 'big' } }]
])('the older form %j becomes %j', (old, current) => {
    const { saved } = loadAndSave({ type: 'Plain', ...old });
    expect(saved).toMatchObject(current);
    // toMatchObject tolerates extra keys, so old keys that survive are looked for separately. In
    // the first row x and y must be gone, while width is skipped because the current form has it
    // too.
    expect(Object.keys(old).filter(key => !(key in current) && key in saved)).toEqual([]);
    expect(keysLeft).toEqual([]);
});

test('lines follow an output whose event had another name', () => {
    const { lines } = openPage({
        components: [
            { objID: 'a', type: 'Plain', asOutputProperties: ['action'] },
            { objID: 'b', type: 'Probe' }
        ],
        lines: ['a.action -> b']
    });
    // The line was stored with "action" and must leave from CLICKED after loading, or it would
    // hang on an output that no longer exists.
    expect(lines()).toEqual(['a.CLICKED -> b.@seqin']);
});

test('a component of an unknown class keeps what it holds, has the connectors of its lines and needs none', async () => {
    // Neither the made-up property "glow" nor the nested child may be lost, so that saving a
    // project doesn't destroy what it can't interpret.
    const stored = { objID: 'a', type: 'FancyWidget', left: 5, width: 70, glow: { strength: 3 }, children: [{ objID: 'inside', type: 'Plain' }] };
    const { project, find, check } = openPage({
        components: [stored, { objID: 'b', type: 'Probe' }],
        lines: ['b -> a.poke', 'a.done -> b', 'a.done -> b.in']
    });
    const component = find('a');
    expect(objectToJS(component)).toMatchObject(stored);
    const names = (connectors: readonly { name: string }[]) => connectors.map(({ name }) => name);
    // The connectors come from the lines alone. Two lines leave "done", but it is listed once.
    expect([names(component.inputs), names(component.outputs), component.componentWidth]).toEqual([['poke'], ['done'], 70]);
    // Only messages about connections matter here; others are filtered out.
    expect((await check()).filter(text => text.includes('connect'))).toEqual([]);
    expect(findUncheckedParts(project)).toEqual(['userPages/0/components/0 (FancyWidget [NOT FOUND])']);
});

test('without its error output a component has no lines that leave it', () => {
    const { store, find, lines } = openPage({
        components: [{ objID: 'a', type: 'Probe', catchError: true }, { objID: 'b', type: 'Probe' }],
        lines: ['a.@error -> b', 'a -> b']
    });
    // Switching the error output off removes its line within the same undo step, so a single undo
    // brings back both the flag and the line.
    store.updateObject(find('a'), { catchError: false });
    expect(lines()).toEqual(['a.@seqout -> b.@seqin']);
    store.undoManager.undo();
    expect([find('a').catchError, lines().length]).toEqual([true, 2]);
});

test('user-made connectors and their lines stay together', () => {
    const { store, find, lines } = openPage({
        components: [
            { objID: 'a', type: 'Probe', customOutputs: [{ name: 'x', type: 'any' }] },
            { objID: 'b', type: 'Probe', customInputs: [{ name: 'y', type: 'any' }] }
        ],
        lines: ['a.x -> b.y', 'a -> b']
    });
    // Each rename must carry its line along: "a.x -> b.y" becomes "a.x2 -> b.y2" after both. The
    // line between the sequence connectors stays as it is throughout.
    store.updateObject(find('a').customOutputs[0]!, { name: 'x2' });
    store.updateObject(find('b').customInputs[0]!, { name: 'y2' });
    expect(lines()).toEqual(['a.x2 -> b.y2', 'a.@seqout -> b.@seqin']);
    store.deleteObject(find('b').customInputs[0]!);
    expect(lines()).toEqual(['a.@seqout -> b.@seqin']);
    // One undo takes back the deletion only, so the line returns with the new names.
    store.undoManager.undo();
    expect(lines()).toEqual(['a.x2 -> b.y2', 'a.@seqout -> b.@seqin']);
});

// Keeping the name "a" is allowed although the list contains it. "b" belongs to the other input,
// "2x" starts with a digit and "c" is free.
test.each([
    ['a', null],
    ['b', 'Input name is not unique'],
    ['2x', expect.stringContaining('not a valid identifier')],
    ['c', null]
])('an input "a" can be renamed to %s: %s', (name, message) => {
    const { find } = openPage({ components: [{ objID: 'a', type: 'Probe', customInputs: [{ name: 'a' }, { name: 'b' }] }] });
    const { customInputs } = find('a');
    const [input] = customInputs as [CustomInput];
    // The name is the first property in the class record. Passing it lets the validator recognise
    // the input's own present name.
    const nameProperty = (input.constructor as typeof CustomInput).classInfo.properties[0];
    expect(componentInputUnique(input, customInputs, nameProperty)({ name }, 'name')).toEqual(message);
});

test('an empty expression property can become an input, in one step', () => {
    const { store, find } = openPage({ components: [{ objID: 'a', type: 'Plain' }] });
    const component = find<Component & { value?: string }>('a');
    const property = (component.constructor as unknown as typeof CustomInput).classInfo.properties.find(({ name }) => name === 'value')!;
    const [entry] = convertToInputMenu([component], property) as Exclude<MenuEntry, 'separator'>[];
    // The click both adds the input and fills the property with its name. The input gets the type
    // "integer" from the property.
    entry!.onClick!();
    expect([component.value, component.inputs.map(({ name, type }) => [name, type])]).toEqual(['value', [['value', 'integer']]]);
    // The property is no longer empty, so the entry isn't offered again.
    expect(convertToInputMenu([component], property)).toEqual([]);
    // A single undo must revert the input and the property together.
    store.undoManager.undo();
    expect([component.value, component.inputs.length]).toEqual([undefined, 0]);
});

test('the check warns of an expression that never has a value', async () => {
    const { check } = openPage({ components: [{ objID: 'a', type: 'Plain', width: 10, height: 10, value: '[1, 2].length' }] });
    expect(await check()).toEqual(['An array has no ".length": write Array.length([1, 2])']);
});

test('the check tells what is not connected and what is no expression', async () => {
    const { check } = openPage({
        components: [
            {
                objID: 'a',
                type: 'Plain',
                left: -5,
                top: 0,
                width: 500,
                height: 10,
                value: '1 +',
                visible: 'nothing',
                customInputs: [{ name: 'x', type: 'struct:Gone' }],
                customOutputs: [{ name: 'y', type: 'any' }],
                outputWidgetHandle: true
            }
        ]
    });
    // The comparison is exact, so order and repeats count: connectors come first, then
    // expressions, then the position. The first expression message must mention "nothing", which
    // is the text of "visible". The widget reaches from -5 to 495 horizontally.
    expect(await check()).toEqual([
        'Invalid type',
        'No connection to input "x"',
        'Output "y" is not connected',
        'Output "@Widget" is not connected',
        expect.stringMatching(/^Invalid expression: .*nothing/),
        expect.stringMatching(/^Invalid expression: /),
        'Widget is outside of its parent',
        'Widget is outside of its parent'
    ]);
});
