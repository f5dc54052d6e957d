/*
 * Checks how containers place, select, validate and draw what they hold. The first tests call
 * plain placement functions; the others open a small project with `openPage`, fetch widgets by
 * their `objID`, and look at rectangles, messages or labels. Tests that change something go
 * through the undo manager or the class info, as an editor would, and some then undo the change to
 * see that one step brings everything back.
 */
import { expect, test } from 'vitest';
import { openPage } from '../../../pages/common/testing/open-page.ts';
import { getDrawnRect } from '../../../pages/common/drawing/drawn-rect.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { objectToString } from '../../../project/common/model/labels.ts';
import '../register-widgets.ts';
import type { ContainerWidget } from './container.ts';
import { countGridItems, countListItems, getGridPlace, getListPlace } from './repeated-places.ts';
import type { SelectWidget } from './select.ts';
import { checkDrawable } from '../../../pages/common/pages/check-drawable.ts';
import type { UserWidgetWidget } from './user-widget.ts';

/**
 * Spread before other properties, so that a test can replace single sides after it.
 */
const place = { left: 0, top: 0, width: 64, height: 32 };
/**
 * `data` is an expression, hence the quotes within the quotes: its value is the text x.
 */
const text = (objID: string, data = '"x"') => ({ objID, type: 'TextDashboardWidget', ...place, data });

const places = (count: number, at: (index: number) => { x: number; y: number }) => Array.from({ length: count }, (_, i) => at(i)).map(({ x, y }) => `${x},${y}`).join(' ');

test.each([
    ['a column', 'vertical', '0,0 0,24 0,48'],
    ['a row', 'horizontal', '0,0 34,0 68,0']
])('a list stands in %s', (_, type, expected) => {
    // Each step is the item's size plus the gap: 20 + 4 = 24 down, or 30 + 4 = 34 across.
    expect(places(3, index => getListPlace(index, { width: 30, height: 20 }, type, 4))).toBe(expected);
});

test.each([
    ['row', 64, '0,0 32,0 0,32 32,32 0,64'],
    ['column', 64, '0,0 0,32 32,0 32,32 64,0'],
    ['row', 10, '0,0 0,32 0,64 0,96 0,128']
])('a grid is filled by each %s, and one of %i pixels has room for one at least', (flow, size, expected) => {
    // Two items of 32 fit into 64, so the third begins a new row or column. Into 10 none would
    // fit; one is placed all the same, and the items run down at 0, 32, 64 and so on.
    expect(places(5, index => getGridPlace(index, { width: 32, height: 32 }, { width: size, height: size }, flow))).toBe(expected);
});

test.each([
    [[5, 6], 2, 2],
    ['text', 1, 1],
    [null, 1, 0]
])('for %j a list has %i items, a grid %i', (value, ...expected) => {
    // List and grid differ for null: the list still has one item, the grid none.
    expect([countListItems(value), countGridItems(value)]).toEqual(expected);
});

/**
 * Only as much of a flow context as these tests need: no data has a value, and exactly the given
 * ids are selected.
 */
const editing = (...selected: string[]) => ({ dataContext: { get: () => undefined }, viewState: { isObjectIdSelected: (id: string) => selected.includes(id) } }) as unknown as FlowContext;

test('a select shows what is selected in it, and remembers that', () => {
    const select = { objID: 'select', type: 'SelectWidget', ...place, data: 'false', widgets: [text('a'), { objID: 'b', type: 'Container', ...place, widgets: [text('c')] }] };
    const { find } = openPage({ components: [select] });
    const widget = find<SelectWidget>('select');
    expect(widget.getSelectedIndex(editing())).toBe(0);
    // The selected text lies inside `b`, the second child, so the search has to go through all
    // that a child holds.
    expect(widget.getSelectedIndex(editing(find('c')._qel_id!))).toBe(1);
    // Nothing is selected any more; the 1 comes from the call before, so the order of these calls
    // matters.
    expect(widget.getSelectedIndex(editing())).toBe(1);
});

// The enum has three members, so two children are too few and four too many, while a boolean takes
// two. The number expression gets no message even with five. Labels show the member's name for an
// enum, otherwise the number.
test.each([
    ['state', 2, ['Some select children are missing'], 'Off ➔ Text: "x"'],
    ['state', 4, ['Too many select children defined'], 'Off ➔ Text: "x"'],
    ['on', 2, [], '0 ➔ Text: "x"'],
    ['on ? 1 : 0', 5, [], '0 ➔ Text: "x"']
])('a select of "%s" with %i children', async (data, count, expected, label) => {
    const widgets = Array.from({ length: count }, (_, index) => text(`child${index}`));
    const members = ['Off', 'Slow', 'Fast'].map(name => ({ name, automaticValue: true }));
    const { check, find } = openPage(
        { components: [{ objID: 'select', type: 'Select', ...place, data, widgets }] },
        { enums: [{ name: 'State', members }], globalVariables: [{ name: 'state', type: 'enum:State', defaultValue: '0' }, { name: 'on', type: 'boolean', defaultValue: 'true' }] }
    );
    expect(await check()).toEqual(expected);
    expect(objectToString(find('child0'))).toBe(label);
});

test('a widget that comes into a select fills it, in the same undo step', () => {
    const { store, find } = openPage({ components: [{ objID: 'select', type: 'Select', ...place, widgets: [] }, { ...text('a'), left: 7, width: 9 }] });
    const [select, moved] = [find<SelectWidget>('select'), find('a')];
    // Deleting, adding and the new size fall into one group, which is why a single undo below
    // restores `left` 7 and `width` 9.
    store.undoManager.inGroup(() => {
        store.deleteObject(moved);
        store.addObject(select.widgets, moved as never);
    });
    expect(moved.rect).toEqual(place);
    store.undoManager.undo();
    expect(moved.rect).toMatchObject({ left: 7, width: 9 });
});

const userWidget = (objID: string, userWidgetPageName: string) => ({ objID, type: 'UserWidgetWidget', ...place, userWidgetPageName });
/**
 * The name serves as `objID` too; user widgets refer to a page by its name.
 */
const page = (name: string, components: object[]) => ({ objID: name, name, ...place, width: 200, height: 100, components, isUsedAsUserWidget: true });

test('a user widget that holds itself is found, directly or through another', async () => {
    // A and B hold each other and C holds itself. D leads to E, which is empty, so `d` and `e` are
    // no cycles.
    const project = { userWidgets: [page('A', [userWidget('b', 'B')]), page('B', [userWidget('a', 'A')]), page('C', [userWidget('c', 'C')]), page('D', [userWidget('e', 'E')]), page('E', [])] };
    const { find, check } = openPage({ components: [userWidget('d', 'D')] }, project);
    expect(['a', 'b', 'c', 'd', 'e'].filter(id => find<UserWidgetWidget>(id).isCycleDetected)).toEqual(['a', 'b', 'c']);
    expect(await check()).toEqual(Array(3).fill('Cycle detected in user widget page'));
});

test('a page that nobody lives to see drawn is refused: too many widgets come from others, or are inside each other', () => {
    const nest = (levels: number): object => ({ objID: `nest${levels}`, type: 'ContainerWidget', ...place, widgets: levels > 1 ? [nest(levels - 1)] : [] });
    // Every level multiplies by ten: L3 comes to 10 + 100 + 1000 + 10000 = 11110 widgets below it,
    // within the limit, whereas L9 would have ten billion texts.
    const ten = (level: number) => page(`L${level}`, Array.from({ length: 10 }, (_, index) => (level ? userWidget(`${level}-${index}`, `L${level - 1}`) : text(`text${index}`))));
    // Returns a function, since `toThrow` has to make the call itself to catch the error.
    const check = (component: object) => () => checkDrawable(openPage({ components: [component] }, { userWidgets: [...Array.from({ length: 10 }, (_, level) => ten(level)), page('Deep', [nest(150)])] }).page);
    expect(check(userWidget('some', 'L3'))).not.toThrow();
    expect(check(userWidget('billions', 'L9'))).toThrow('more than 20000 widgets');
    expect(check({ objID: 'list', type: 'ListWidget', ...place, itemWidget: userWidget('billions', 'L9') })).toThrow('more than 20000 widgets');
    expect(check({ ...nest(1), widgets: [nest(100)] })).not.toThrow();
    // Levels add up across a user widget: two containers, the user widget and the 150 of `Deep`
    // make 153, which still passes.
    expect(check({ ...nest(1), widgets: [{ ...nest(2), objID: 'x', widgets: [userWidget('deep', 'Deep')] }] })).not.toThrow();
    expect(check(nest(300))).toThrow('inside each other');
});

test('a user widget becomes a container with copies of its widgets, and back', () => {
    const { store, page: main, find } = openPage({ components: [{ ...userWidget('d', 'D'), left: 5 }] }, { userWidgets: [page('D', [text('inside')])] });
    const widget = find<UserWidgetWidget>('d');
    widget.fitSize();
    const menu: { text?: string; onClick?: () => void }[] = [];
    let made: ContainerWidget | undefined;
    // Selecting the new container is how the test gets hold of it.
    const context = { selectObject: (object: unknown) => (made = object as ContainerWidget) };
    // The class is imported as a type only, so its class info is reached through the widget's
    // constructor.
    (widget.constructor as typeof UserWidgetWidget).classInfo.extendContextMenu!(widget, context as never, [widget], menu as never, true);
    menu.find(({ text }) => text === 'Replace with Container')!.onClick!();
    expect(made).toMatchObject({ left: 5, width: 200, height: 100 });
    // The copy must have an id of its own, because the original stays on page D.
    expect(made!.widgets.map(({ type, objID }) => [type, objID === 'inside'])).toEqual([['TextDashboardWidget', false]]);
    store.undoManager.undo();
    expect(main.components[0]).toBe(widget);
});

test('what a list repeats stands in its corner, and only its size can be changed', () => {
    const item = { ...text('item'), left: 7, top: 9 };
    const { find } = openPage({ components: [{ objID: 'list', type: 'List', left: 10, top: 20, width: 64, height: 90, data: '[1, 2]', itemWidget: item }] });
    const widget = find('item');
    // The item's own 7 and 9 are not added: it stands at the list's 10, 20.
    expect(getDrawnRect(widget)).toEqual({ left: 10, top: 20, width: 64, height: 32 });
    expect(getClassInfo(widget).isMoveable!(widget)).toBe(false);
    getClassInfo(widget).setRect!(widget, { left: 3, top: 4, width: 50, height: 30 });
    // The new `left` and `top` are dropped, and the stored ones stay as they were.
    expect(widget).toMatchObject({ left: 7, top: 9, width: 50, height: 30 });
});

test('what a tab holds is seen in the size of the tab, and moved as it is seen', () => {
    const inside = { ...text('inside'), left: 100, top: 50, width: 80, height: 40 };
    const tab = { objID: 'tab', type: 'Container', ...place, widgets: [inside] };
    const { find } = openPage({ components: [{ objID: 'dock', type: 'Container', left: 10, top: 20, width: 400, height: 200, layout: 'docking-manager', widgets: [tab] }] });
    // Set by hand in place of a drawn tab. It is half as large as the container's 400 by 200, so
    // what it holds is seen at half size.
    find('tab').geometry = { ...place, inputs: {}, outputs: {}, tabRect: { left: 0, top: 25, width: 200, height: 100 } };
    const widget = find('inside');
    // Left is 10 + 0 + 100 / 2 = 60, and top is 20 + 25 + 50 / 2 = 70.
    expect(getDrawnRect(widget)).toEqual({ left: 60, top: 70, width: 40, height: 20 });
    // This 60 is measured within the tab, as seen; at half size it is stored as 120.
    getClassInfo(widget).setRect!(widget, { left: 60 });
    expect(widget).toMatchObject({ left: 120, top: 50, width: 80, height: 40 });
});
