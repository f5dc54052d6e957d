import { expect, test } from 'vitest';
import { provideProjectDialogs } from '../../../project/common/dialogs/project-dialogs.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import type { MenuEntry } from '../../../ui/common/menu-entry.ts';
import type { Component } from '../components/component.ts';
import { openPage } from '../testing/open-page.ts';
import { addWidgetMenuItems } from './widget-menu.ts';
import { createUserWidgetPage, putInContainer, putInList, putInSelect, resizeWidget } from './widget-operations.ts';
import type { Widget } from '../widgets/widget.ts';

const widget = (objID: string, left: number, top: number, width = 20, height = 20, rest = {}) => ({ objID, type: 'Plain', left, top, width, height, ...rest });

/**
 * Recurses through either kind of holder: a list of widgets, or the single itemWidget of a list,
 * which is wrapped in an array. A widget with neither has no third element.
 */
const rects = (component: Component): unknown => {
    const { type, left, top, width, height, widgets, itemWidget } = component as Component & { widgets?: Component[]; itemWidget?: Component };
    const inside = widgets?.map(rects) ?? (itemWidget && [rects(itemWidget)]);
    return [type, [left, top, width, height], ...(inside ? [inside] : [])];
};

/**
 * Places after wrapping, relative to the common rectangle. Widgets at (10, 10) and (40, 10), each
 * 20 wide, span 50 by 20 from (10, 10), so the second lands at 40 − 10 = 30.
 */
const A = ['Plain', [0, 0, 20, 20]];
const B = ['Plain', [30, 0, 20, 20]];

test.each([
    ['a container', putInContainer, ['Container', [10, 10, 50, 20], [A, B]]],
    ['a list', putInList, ['List', [10, 10, 50, 20], [['Container', [0, 0, 50, 20], [A, B]]]]],
    ['a select', ([first]: Widget[]) => putInSelect(first!), ['Select', [10, 10, 20, 20], [A]]]
])('widgets are put in %s, keep their lines and stay framed by their group; one undo brings them back', (_, put, expected) => {
    // The widget x stands between the other two and stays outside, so the moved widgets aren't
    // neighbours in the list. Only one of them belongs to the group.
    const { store, page, find, lines } = openPage({
        components: [widget('a', 10, 10), widget('x', 0, 0), widget('b', 40, 10)],
        lines: ['a -> b'],
        componentGroups: [{ objID: 'g', description: '', components: ['x', 'a'] }]
    });
    const before = JSON.stringify(objectToJS(page));
    // In whatever order they were selected.
    const made = put(expected[0] === 'Select' ? [find('a')] : [find('b'), find('a')]);
    expect(rects(made)).toEqual(expected);
    // The widgets themselves are moved, not copies, so they keep their IDs and the line between
    // them still finds both ends.
    expect([page.components.includes(made), find('a')?.objID, find('b')?.objID, lines()]).toEqual([true, 'a', 'b', ['a.@seqout -> b.@seqin']]);
    // The new widget takes the place of a in the group, after the members that stay.
    expect(page.componentGroups[0]!.componentObjects).toEqual([find('x'), made]);
    store.undoManager.undo();
    expect(JSON.stringify(objectToJS(page))).toBe(before);
    store.undoManager.redo();
    // Redo brings back the same object, so the reference from before the undo still shows the full
    // tree.
    expect(rects(made)).toEqual(expected);
    expect(find('b')?.objID).toBe('b');
});

test('a user widget is made of widgets and takes their place', () => {
    // The empty userWidgets gives the project the collection to which the new page is added.
    const { project, page, find } = openPage({ components: [widget('a', 10, 10), widget('b', 40, 10)], lines: ['a -> b'] }, { userWidgets: [] });
    createUserWidgetPage([find('a'), find('b')], 'Pair');
    const [pair] = project.userWidgets;
    expect([pair!.name, pair!.width, pair!.height, pair!.components.map(rects)]).toEqual(['Pair', 50, 20, [A, B]]);
    // Unlike wrapping, this removes the originals from the page, and the line between them goes
    // too.
    expect([page.components.length, page.components[0]!.left, page.connectionLines.length]).toEqual([1, 10, 0]);
});

test('a resized container scales what is inside, at any depth, but not the items of a list', () => {
    const inner = { ...widget('k2', 10, 10, 40, 40), type: 'Container', widgets: [widget('b', 5, 5, 11, 10)] };
    const list = { ...widget('l', 0, 0, 10, 10), type: 'List', itemWidget: widget('i', 0, 0, 10, 10) };
    const { find } = openPage({ components: [{ ...widget('k', 0, 0, 100, 50), type: 'Container', widgets: [inner, list] }] });
    resizeWidget(find('k'), 150, 50);
    // Width grows by 150 / 100 = 1.5 and height by 1. Results are rounded down at each level: 5 ×
    // 1.5 = 7.5 gives 7, and 11 × 1.5 = 16.5 gives 16. The list itself is scaled, its item isn't.
    expect(rects(find('k'))).toEqual([
        'Container',
        [0, 0, 150, 50],
        [
            ['Container', [15, 10, 60, 40], [['Plain', [7, 5, 16, 10]]]],
            ['List', [0, 0, 15, 10], [['Plain', [0, 0, 10, 10]]]]
        ]
    ]);
});

test('the menu offers what fits the selection, and selects what it makes', async () => {
    const { find } = openPage({ components: [widget('a', 0, 0), widget('b', 0, 0), { ...widget('k', 0, 0), type: 'Container', widgets: [widget('c', 0, 0)] }, { objID: 'step', type: 'Probe' }] });
    const selected: unknown[] = [];
    const open = (...ids: string[]) => {
        const entries: MenuEntry[] = [];
        addWidgetMenuItems(find(ids[0]!), { selectObject: object => selected.push(object) }, ids.map(id => find(id)), entries, true);
        return entries as Exclude<MenuEntry, 'separator'>[];
    };
    // A separator is a plain string despite the cast, so its text is undefined and shows as a
    // dash.
    const texts = (...ids: string[]) => open(...ids).map(entry => entry.text ?? '-');
    expect(texts('a')).toEqual(
        ['Put in Select', 'Put in Container', 'Put in List', 'Create User Widget', 'Replace with User Widget', 'Resize...', '-'].concat([
            'Copy position and size',
            'Paste position and size'
        ])
    );
    expect(texts('a', 'b')[0]).toBe('Put in Container');
    // The two have different parents, the page and the container.
    expect(texts('a', 'c')).toEqual([]);
    // These two are siblings, but the second isn't a widget.
    expect(texts('a', 'step')).toEqual([]);

    provideProjectDialogs({ showGenericDialog: async () => ({ values: { name: 'Gauge' } }) });
    open('a').find(({ text }) => text === 'Replace with User Widget')!.onClick!();
    // The click isn't awaited, and the selection follows only after the dialog's promise has
    // settled, hence the polling.
    await expect.poll(() => selected).toMatchObject([{ userWidgetPageName: 'Gauge' }]);
});
