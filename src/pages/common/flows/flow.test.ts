/*
 * Tests flows through small pages that `openPage` builds from plain JSON: copying and pasting,
 * deleting, moving, undo, the check of lines, the frames of groups, and the conversion of older
 * files. Copies get new ids, so most comparisons of whole flows go through `describeFlow`, which
 * turns a flow into short strings of letters. A typical test takes such a description, changes the
 * page through the store or the paste hook, and compares again, often once more after an undo.
 */
import { expect, test, vi } from 'vitest';
import { clipboardDataToObject } from '../../../project/common/clipboard/clipboard-data.ts';
import { createObject } from '../../../project/common/file/create-object.ts';
import { getClass } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { Component } from '../components/component.ts';
import { openPage } from '../testing/open-page.ts';
import type { Page } from '../pages/page.ts';
import type { Flow } from './flow.ts';

/**
 * `rest` comes last, so a test can override any field, even the type.
 */
const probe = (objID: string, rest = {}) => ({ objID, type: 'Probe', left: 0, top: 0, width: 0, height: 0, ...rest });
const widget = (objID: string, rest = {}) => ({ ...probe(objID), type: 'Plain', ...rest });
const container = (objID: string, ...widgets: object[]) => ({ ...widget(objID), type: 'Container', widgets });

/** What a flow holds, each component by a letter of its own: copies have other ids, and yet look the same. */
function describeFlow(flow: Flow) {
    // Filled while the components are described, and read afterwards for lines and groups. An id
    // that belongs to no described component becomes "?".
    const letters = new Map<string, string>();
    const letterOf = (id: string) => letters.get(id) ?? '?';
    const describe = (component: Component): string => {
        // The letter is given before the children are visited, so a container comes before its
        // contents: `k` holding `w` gives "a(b)".
        letters.set(component.objID, String.fromCharCode('a'.charCodeAt(0) + letters.size));
        const { widgets = [] } = component as { widgets?: Component[] };
        return letterOf(component.objID) + (widgets.length ? `(${widgets.map(describe).join('')})` : '');
    };
    // The components have to come first, since describing them hands out the letters that the
    // lines and groups use.
    return {
        components: flow.components.map(describe).join(' '),
        lines: flow.connectionLines.map(({ source, target }) => letterOf(source) + letterOf(target)).join(' '),
        groups: flow.componentGroups.map(group => group.components.map(letterOf).join('')).join(' ')
    };
}

/** Copies the objects as a user does, and pastes them onto the target. */
function copyAndPaste(flow: Flow, objects: QelObject[], target: QelObject = flow): void {
    // Goes through the text of the clipboard, as `objectsToClipboardData` makes it, instead of
    // handing over the objects, so writing and reading are tested too.
    const serializedData = clipboardDataToObject(getProjectStore(flow), flow.objectsToClipboardData(objects));
    serializedData.classInfo!.pasteItemHook!(target, { serializedData, pastePlace: flow });
}

/**
 * The members are ids, and may name components that don't exist.
 */
const group = (objID: string, ...components: string[]) => ({ objID, description: '', components });

// Each row has the ids selected and the flow expected after the paste. The copies get the letters
// after "c": in the second row the group brings `a` and `c` as "d" and "e", and no line, as none
// joins these two.
test.each([
    ['the line between two, not the one to a third', ['a', 'b'], { components: 'a b c d e', lines: 'ab bc de', groups: 'ac' }],
    ['a group, its members, and one of these again', ['g', 'a'], { components: 'a b c d e', lines: 'ab bc', groups: 'ac de' }],
    ['nothing but a line', ['line-0-a -> b'], { components: 'a b c', lines: 'ab bc', groups: 'ac' }]
])('a copy takes %s', (_, ids, expected) => {
    const { store, page, find } = openPage({
        components: [probe('a'), probe('b'), probe('c')],
        componentGroups: [group('g', 'a', 'c', 'gone')],
        lines: ['a -> b', 'b -> c']
    });
    const before = describeFlow(page);
    copyAndPaste(page, ids.map(id => find<Component>(id)));
    // The original group still lists `gone` and reads "ac?", which the rows leave out. The copied
    // one has lost that id, so "de" has no "?".
    expect(describeFlow(page)).toEqual({ ...expected, groups: expected.groups.replace(/^ac/, before.groups) });
    // A line alone adds nothing, so that row may leave nothing to undo.
    if (store.undoManager.canUndo) store.undoManager.undo();
    expect(describeFlow(page)).toEqual(before);
});

test('a damaged group has a frame, so that it can be mended or deleted', () => {
    const damaged = [{}, { components: null }, { components: { a: 1 }, description: {} }, { components: ['a', null, 5] }];
    const { page } = openPage({ components: [probe('a')], componentGroups: damaged.map((group, index) => ({ objID: `g${index}`, description: 'Inputs', ...group })) });
    const frames = page.componentGroups.map(({ description, boundingRect: { width }, componentObjects }) => [description, width, componentObjects.length]);
    // The one real member has no size, so its frame is just the margin of 20 on both sides: 40
    // wide. A group without members gets 100.
    expect(frames).toEqual([['Inputs', 100, 0], ['Inputs', 100, 0], ['', 100, 0], ['Inputs', 40, 1]]);
});

test('a copied container brings what is inside it once, with its lines', () => {
    const { page, find } = openPage({ components: [container('k', widget('w')), probe('p')], lines: ['p -> w', 'w -> p'] });
    // `w` is selected by itself and also within `k`; it must not be copied a second time beside
    // the container.
    copyAndPaste(page, [find('w'), find('k'), find('p')]);
    expect(describeFlow(page)).toEqual({ components: 'a(b) c d(e) f', lines: 'cb bc fe ef', groups: '' });
});

test('lines to what is inside an unknown widget are copied and deleted with it', () => {
    const unknown = { ...widget('u'), type: 'FancyWidget', children: [{ objID: 'inside', type: 'Plain' }] };
    const { store, page, find } = openPage({ components: [unknown, probe('p')], lines: ['p -> inside'] });
    copyAndPaste(page, [find('u'), find('p')]);
    // The originals are the first two components, and the copies follow in the same order, so the
    // first one here is that of `u`.
    const [copy] = page.components.slice(2) as (Component & { _qel_values: { children: { objID: string }[] } })[];
    const [{ objID }] = copy!._qel_values.children as [{ objID: string }];
    expect(objID).not.toBe('inside');
    expect(page.connectionLines[1]!.target).toBe(objID);
    // Takes the line to the original's inner widget along; the copied line stays, as it leads to
    // the new id.
    store.deleteObject(find('u'));
    expect(page.connectionLines.map(({ target }) => target)).toEqual([objID]);
});

// The letters follow the order of the flow, so the strings tell which list a copy went into, not
// where in that list it stands. In the first row "a(bc)" shows the copy of `x` beside `w` in the
// container.
test.each([
    ['widgets without lines go into the container around the target', ['x'], 'w', 'a(bc) d e'],
    ['what has lines goes into the flow', ['x', 'p'], 'w', 'a(b) c d e f'],
    ['actions go into the flow', ['p'], 'w', 'a(b) c d e'],
    ['onto a widget that stands in no container, into the flow', ['x'], 'x', 'a(b) c d e']
])('%s', (_, ids, target, components) => {
    const { page, find } = openPage({ components: [container('k', widget('w')), widget('x'), probe('p')], lines: ['x -> p'] });
    copyAndPaste(page, ids.map(id => find(id)), find(target));
    expect(describeFlow(page).components).toBe(components);
});

test('with a component go the lines to it and into it, and its place in groups; undo brings all back', () => {
    const { store, page, find } = openPage({
        components: [container('k', widget('w')), probe('p'), probe('q')],
        lines: ['p -> w', 'k -> p', 'p -> q', 'k -> k'],
        componentGroups: [group('g', 'k'), group('h', 'k', 'p')]
    });
    const before = describeFlow(page);
    store.deleteObject(find('k'));
    // Only `p -> q` touches neither `k` nor `w`. Group `g` is left empty and goes, while `h` keeps
    // `p`, which is now "a".
    expect(describeFlow(page)).toEqual({ components: 'a b', lines: 'ab', groups: 'a' });
    store.undoManager.undo();
    expect(describeFlow(page)).toEqual(before);

    // A line and a group that went with their component, though they are selected too.
    store.deleteObjects([find('k'), page.connectionLines[0]!, page.componentGroups[0]!]);
    expect(describeFlow(page)).toEqual({ components: 'a b', lines: 'ab', groups: 'a' });
    store.undoManager.undo();
    expect(describeFlow(page)).toEqual(before);
});

test('what refers to a component stays while it moves within its flow, and is let go when it leaves that', () => {
    const { store, page, project, find } = openPage({ components: [container('box'), probe('a'), probe('b')], componentGroups: [group('g', 'a', 'b')], lines: ['a -> b'] });
    const other = store.addObject(project.userPages, createObject(store, { name: 'Other', components: [] }, getClass(page)) as Page);
    const moveTo = (list: Component[]) => {
        const a = find('a');
        store.undoManager.inGroup(() => {
            // `dropPlace` tells the deletion where the component will stand next, so that lines
            // and groups can be kept if that is in the same flow.
            store.deleteObject(a, { dropPlace: list });
            store.addObject(list, a);
        });
        return [page.connectionLines.length, page.componentGroups[0]!.components];
    };
    expect(moveTo((find('box') as Component & { widgets: Component[] }).widgets)).toEqual([1, ['a', 'b']]);
    expect(moveTo(other.components)).toEqual([0, ['b']]);
    // Takes back only the second move, because deletion and addition are one undo step. `a` is
    // then in the box again, with its line and its place in the group.
    store.undoManager.undo();
    expect([page.connectionLines.length, page.componentGroups[0]!.components]).toEqual([1, ['a', 'b']]);
});

test('lines tell what is wrong with them, and loose ends hang near the other end', async () => {
    const { find, page, check } = openPage({
        components: [probe('a', { left: 10, top: 20 }), probe('b')],
        lines: ['a.out -> b.in', 'a.gone -> b.gone', 'gone -> b', 'a -> gone', 'gone -> gone', 'a.out -> b.@seqin']
    });
    // The messages follow the order of the lines. The second line lacks both connectors and gives
    // two; the last one gives none, since an integer may lead to a sequence input.
    expect((await check()).filter(text => text.startsWith('Connection line'))).toEqual([
        'Connection line incompatible data types: integer -> string',
        'Connection line Probe@gone ➝ Probe@gone: no source component output',
        'Connection line Probe@gone ➝ Probe@gone: no target component input',
        'Connection line UNKNOWN ➝ Probe: no source component',
        'Connection line Probe ➝ UNKNOWN: no target component',
        'Connection line UNKNOWN ➝ UNKNOWN: no source and target component'
    ]);
    const rect = { left: 0, top: 0, width: 1, height: 1 };
    // Geometry is set by hand for the one output that `a -> gone` leaves from, the sequence
    // output: (10, 20) plus (5, 5) gives (15, 25), and the loose end hangs 50 further right.
    find('a').geometry = { ...rect, inputs: {}, outputs: { '@seqout': { rect, position: { x: 5, y: 5 } } } };
    const [, , , loose, lost] = page.connectionLines;
    expect([loose!.sourcePosition, loose!.targetPosition]).toEqual([{ x: 15, y: 25 }, { x: 65, y: 25 }]);
    expect([lost!.sourcePosition, lost!.targetPosition]).toEqual([{ x: 0, y: 0 }, { x: 100, y: 100 }]);
});

test('a damaged file is checked to its end: lines without connectors, components without a readable type', async () => {
    const { check } = openPage({
        components: [probe('a'), probe('b'), { ...probe('c'), type: [null] }],
        connectionLines: [{ objID: 'line', source: 'a', output: null, target: 'b' }]
    });
    // An output of null and an input that isn't there both show as an empty name after the "@".
    expect((await check()).filter(text => text.startsWith('Connection line'))).toEqual([
        'Connection line Probe@ ➝ Probe@: no source component output',
        'Connection line Probe@ ➝ Probe@: no target component input'
    ]);
});

test('a group lies around its members and moves them in one step', () => {
    const { store, page, find } = openPage({
        components: [widget('a', { left: 100, top: 100, width: 80, height: 40 }), widget('b', { left: 300, top: 200, width: 80, height: 40 })],
        componentGroups: [group('g', 'a', 'b', 'gone'), group('stale', 'gone')]
    });
    const [members, stale] = page.componentGroups;
    // The members reach from (100, 100) to (380, 240); 20 more on each side makes 320 by 180.
    expect(members!.boundingRect).toEqual({ left: 80, top: 80, width: 320, height: 180 });
    expect(stale!.boundingRect).toEqual({ left: 0, top: 0, width: 100, height: 100 });
    // The frame goes from (80, 80) to (90, 95), so each member moves by 10 and 15, and one undo
    // brings both back.
    members!.moveTo({ left: 90, top: 95 });
    expect([find('a').left, find('b').top]).toEqual([110, 215]);
    store.undoManager.undo();
    expect([find('a').left, find('b').top]).toEqual([100, 200]);
});

test('older flows: variables that a component declared, lines that lead twice to the same place', () => {
    const log = vi.spyOn(console, 'log').mockImplementation(() => {});
    const declare = (variable: string, value: string) => ({ type: 'DeclareVariableActionComponent', variable, value });
    const { page, lines } = openPage({
        components: [declare('n', '12'), declare('s', '"x"'), declare('u', 'x +'), declare('n', 'true')],
        lines: ['a -> b', 'a -> b'],
        localVariables: undefined
    });
    // The type comes from the value read as JSON: 12 gives float, while "x +" can't be read and
    // gives none. The second `n` adds no variable, and its true doesn't change the float.
    expect(page.localVariables.map(({ name, type }) => [name, type])).toEqual([['n', 'float'], ['s', 'string'], ['u', undefined]]);
    expect(page.components[0]!.type).toBe('SetVariableActionComponent');
    // The second line is reported but not removed, so both are still there.
    expect([lines().length, log.mock.calls]).toEqual([2, [['duplicate', expect.anything()]]]);
    log.mockRestore();
});
