/*
 * Small projects are put together from widgets and flow lines, run on a display of 60 × 30 pixels
 * and judged by their picture. `open` turns the widgets into the page Main and hands it, with
 * variables and other parts of a project, to a `TestDisplay`. The tests then click, drag, type or
 * set globals, and run frames so that the widgets catch up. `look` reads the result as three rows
 * of six letters, one for the middle of each field of 10 × 10 pixels. Global variables are set by
 * number, which follows their order in `variables`.
 */
import { expect, test } from 'vitest';
import { describeFlow, setVariable } from '../../../actions/common/testing/describe-flow.ts';
import { TestDisplay } from '../testing/run-display.ts';
import { DisplayKey } from './display-input.ts';

const DARK = '#000000';
const COLORS: Record<string, string> = { red: '#ff0000', green: '#00ff00', blue: '#0000ff' };
/**
 * The coloured styles turn white while active, so a field that stays pressed would be read as `W`
 * instead of its own letter.
 */
const styles = [
    { name: 'default', backgroundColor: DARK, opacity: 255 },
    ...Object.entries(COLORS).map(([name, backgroundColor]) => ({ name, backgroundColor, activeBackgroundColor: '#ffffff' }))
];
/**
 * The key with four parts is only made for a pixel whose alpha is 0. It tells a place where
 * nothing was drawn (a space) from the opaque black of a page (a dot).
 */
const LETTERS: Record<string, string> = { '0,0,0': '.', '255,0,0': 'r', '0,255,0': 'g', '0,0,255': 'b', '255,255,255': 'W', '0,0,0,0': ' ' };

type Widgets = Parameters<typeof describeFlow>[0];

/** A coloured field of 10 × 10 pixels. */
const field = (color: string, left = 0, top = 0, more: object = {}) => ({
    ...{ type: 'RectangleWidget', left, top, width: 10, height: 10, style: { useStyle: color } },
    ...{ customInputs: [], customOutputs: [], ...more }
});
/**
 * With the handler type `flow` the click leaves through an output of the widget, so a line can
 * start at `press.CLICKED`.
 */
const clicked = { eventHandlers: [{ eventName: 'CLICKED', handlerType: 'flow' }] };

/**
 * The default values are expressions in text form, which is why a text needs quotes of its own, as
 * in `'"Inner"'`. What else is given becomes a part of the project.
 */
function open(widgets: Widgets, lines: string[] = [], { variables = {}, ...more }: { variables?: Record<string, string>; [part: string]: unknown } = {}) {
    const page = { name: 'Main', left: 0, top: 0, width: 60, height: 30, ...describeFlow(widgets, lines) };
    const globalVariables = Object.entries(variables).map(([name, defaultValue]) => ({ name, type: 'any', defaultValue }));
    // The further pages are taken out first, because the parts are spread last and `userPages`
    // among them would replace Main. Other parts do replace what is there: a test that passes
    // `styles` has to repeat the common ones.
    const { userPages = [], ...parts } = more as { userPages?: object[] };
    const general = { projectVersion: 'v3', displayWidth: 60, displayHeight: 30, colorBpp: '32' };
    return new TestDisplay({ projectType: 'firmware', flowSupport: true, general, styles, globalVariables, userPages: [page, ...userPages], ...parts });
}

/** The colour in the middle of each field of the display. */
function look(display: TestDisplay): string[] {
    return [5, 15, 25].map(y =>
        [5, 15, 25, 35, 45, 55]
            .map(x => {
                // Red is in the lowest byte and alpha in the highest: 0xff0000ff gives the
                // channels 255, 0, 0 and so `r`. A colour that is mixed, such as by a shadow or a
                // half-transparent edge, has no letter and gives `?`.
                const color = display.getPixel(x, y);
                const channels = [color & 255, (color >> 8) & 255, (color >> 16) & 255];
                return LETTERS[(color >>> 24 ? channels : [...channels, 0]).join()] ?? '?';
            })
            .join('')
    );
}

const container = (widgets: object[], more: object = {}) => ({ type: 'ContainerWidget', width: 60, height: 30, layout: 'static', style: { useStyle: 'default' }, widgets, ...more });
/**
 * The places only count in a static layout, where blue lies at 30, 10 and is the fourth letter of
 * the second row. A horizontal layout puts the three side by side and gives `rgb...`.
 */
const rows = [field('red'), field('green', 10), field('blue', 30, 10)];

// A hidden widget gives up its place in a column, so blue moves up to the second row. A hidden
// list item keeps its place: `[true, false, true]` gives `r.r...`. The select widget takes `true`
// as 1 and shows the second of its widgets, green at 10. With a gap of 10 the list items start at
// 0, 20 and 40.
test.each<[what: string, widget: object, picture: string[], variables?: Record<string, string>]>([
    ['a container', container(rows), ['rg....', '...b..', '......']],
    ['a row', container(rows, { layout: 'horizontal' }), ['rgb...', '......', '......']],
    ['a column without one that is hidden', container([field('red'), field('green', 0, 0, { visible: 'false' }), field('blue')], { layout: 'vertical' }), ['r.....', 'b.....', '......']],
    ['the chosen widget', { type: 'SelectWidget', width: 60, height: 30, data: 'value', widgets: rows }, ['.g....', '......', '......'], { value: 'true' }],
    ['a list', { type: 'ListWidget', width: 60, height: 30, data: 'value', listType: 'horizontal', gap: 10, itemWidget: field('red') }, ['r.r.r.', '......', '......'], { value: '[1, 2, 3]' }],
    ['a list of nothing', { type: 'ListWidget', width: 60, height: 30, data: 'value', itemWidget: field('red') }, ['......', '......', '......'], { value: '[]' }],
    ['a grid', { type: 'GridWidget', width: 20, height: 20, data: 'value', gridFlow: 'column', itemWidget: field('blue') }, ['bb....', 'b.....', '......'], { value: '[1, 2, 3]' }],
    ['each item as its expression says', { type: 'ListWidget', width: 60, height: 30, data: 'value', listType: 'horizontal', itemWidget: field('red', 0, 0, { visible: 'value[$index]' }) }, ['r.r...', '......', '......'], { value: '[true, false, true]' }]
])('the display shows %s', (_what, widget, picture, variables = {}) => {
    const display = open({ widget: { ...(widget as { type: string }) } }, [], { variables });
    expect(look(display)).toEqual(picture);
    expect(display.errors).toEqual([]);
});

test('a long list is drawn along, thrown and turned, and its items know who they are', () => {
    // Every item is 10 pixels high and only those with an even index can be seen, so the picture
    // tells by how many rows the list has moved.
    const itemWidget = field('red', 0, 0, { width: 60, visible: 'items[$index]', eventHandlers: [{ eventName: 'CLICKED', handlerType: 'action', action: 'choose' }] });
    // The action gets the click event through its input and stores the index in it. This way the
    // test learns which item was really hit, not only what was drawn there.
    const choose = describeFlow(
        { begin: 'Start', in: { type: 'Input', name: 'event', inputType: 'struct:$ClickEvent' }, set: { ...setVariable('chosen = event.index'), customInputs: [{ name: 'event', type: 'struct:$ClickEvent' }] } },
        ['in -> set.event', 'begin -> set']
    );
    const display = open({ list: { type: 'ListWidget', width: 60, height: 30, data: 'items', itemWidget } }, [], {
        variables: { items: `[${Array.from({ length: 1000 }, (_, index) => index % 2 === 0)}]`, chosen: '-1' },
        actions: [{ name: 'choose', implementationType: 'flow', ...choose }]
    });
    expect(look(display)).toEqual(['rrrrrr', '......', 'rrrrrr']);
    // The first pixels tell that it is no click.
    display.drag([30, 25], [30, 15]);
    // Ten pixels up is one item: the hidden item 1 is now at the top, and item 2 lies in the
    // middle, where the next click finds it.
    expect(look(display)).toEqual(['......', 'rrrrrr', '......']);
    display.click(30, 15);
    expect(display.getGlobal('chosen')).toBe(2);
    // Far more than the list is long. It has to stop at its end, where items 997, 998 and 999 fill
    // the display and only 998 can be seen. The many frames let the movement come to rest before
    // the picture is read.
    display.frame({ wheel: { deltaY: 1e6, pressed: false } });
    display.frames(200);
    expect(look(display)).toEqual(['......', 'rrrrrr', '......']);
    display.click(30, 15);
    expect(display.getGlobal('chosen')).toBe(998);
});

test('the keys lead on to items that can not be seen yet', () => {
    const itemWidget = field('red', 0, 0, { width: 60, ...clicked });
    const choose = { ...setVariable('chosen = event.index'), customInputs: [{ name: 'event', type: 'struct:$ClickEvent' }] };
    // The name `item` lets a flow line start at the widget that is repeated, although it stands
    // inside the list and not directly on the page.
    const list = { type: 'ListWidget', width: 60, height: 30, data: 'items', itemWidget: { objID: 'item', ...itemWidget } };
    const display = open({ list, choose }, ['item.CLICKED -> choose.event'], { variables: { items: '[1, 2, 3, 4, 5, 6, 7, 8]', chosen: '-1' } });
    // The first key goes to item 0, so six of them reach item 5. It begins at 50, below the 30
    // pixels that are seen at first.
    for (let left = 6; left > 0; left--) display.type(DisplayKey.next);
    display.type(DisplayKey.enter);
    expect(display.getGlobal('chosen')).toBe(5);
});

test('what stands above the page covers it, also for the pointer', () => {
    const count = { ...field('red', 0, 0, { width: 60, height: 30 }), ...clicked };
    // The overlay comes before the field in the page, so being on top can't result from the order
    // of the widgets. It has no shadow, since that would reach the points 5 pixels beside it: at x
    // = 15 the distance is 6, which gives an alpha of 14 and a red that has no letter.
    const overlay = container([], { left: 20, top: 10, width: 20, height: 10, overlay: 'isOpen', shadow: false, style: { useStyle: 'blue' } });
    const display = open({ overlay, count, add: setVariable('clicks = clicks + 1') }, ['count.CLICKED -> add'], { variables: { isOpen: 'true', clicks: '0' } });
    expect(look(display)).toEqual(['rrrrrr', 'rrbbrr', 'rrrrrr']);
    // The first click meets the overlay and must not reach the field below. Only the second,
    // beside it, counts.
    display.click(30, 15);
    display.click(50, 15);
    expect(display.getGlobal('clicks')).toBe(1);
    display.engine.globals.set(0, false);
    display.frame();
    display.click(30, 15);
    expect([look(display)[1], display.getGlobal('clicks')]).toEqual(['rrrrrr', 2]);
});

test('pages inside others have flows of their own, follow their size and the direction of the page', () => {
    const inner = { name: 'Inner', isUsedAsUserWidget: true, left: 0, top: 0, width: 20, height: 10, ...describeFlow({}), userProperties: [{ objID: 'on', id: 'on', name: 'on', type: 'boolean' }] };
    // Red has no rule for resizing and grows with the page, while blue keeps its width and its
    // distance from the right edge. In an instance 40 wide, twice the page's own width, red covers
    // 0 to 20 and blue 30 to 40: `rr.b`.
    inner.components = [field('red', 0, 0, { visible: 'on' }), field('blue', 10, 0, { resizing: { pinToEdge: 2, fixSize: 1 } })] as never;
    const instance = (top: number, on: string, width = 20) => ({ type: 'UserWidgetWidget', left: 0, top, width, height: 10, userWidgetPageName: 'Inner', userPropertyValues: { values: { on } }, style: { useStyle: 'default' } });
    // The page comes from the value of `name` here and gets no property values, so `on` isn't set
    // and red stays hidden.
    const view = { type: 'AppViewWidget', left: 0, top: 20, width: 20, height: 10, data: 'name', style: { useStyle: 'default' } };
    const widgets = { a: instance(0, 'isOn'), b: instance(10, 'true', 40), view, turn: { type: 'SetPageDirection', direction: 'RTL', customInputs: [{ name: 'go', type: 'any' }] }, press: { ...field('green', 50, 20), ...clicked } };
    const display = open(widgets, ['press.CLICKED -> turn.go'], { variables: { isOn: 'false', name: '"Inner"' }, userWidgets: [inner] });
    expect(look(display)).toEqual(['.b....', 'rr.b..', '.b...g']);
    display.engine.globals.set(0, true);
    display.frame();
    expect(look(display)[0]).toBe('rb....');
    display.click(55, 25);
    // The direction turns the places on the page and also those within the inner pages: `rr.b..`
    // becomes `..b.rr`, and the green field goes from the right end to the left.
    expect(look(display)).toEqual(['....br', '..b.rr', 'g...b.']);
});

test('a user widget in a list knows the item in which it lies, and so do the steps that it starts', () => {
    const turn = setVariable('on = !on');
    const row = { name: 'Row', isUsedAsUserWidget: true, left: 0, top: 0, width: 60, height: 10, ...describeFlow({ press: { ...field('blue', 10), ...clicked }, turn }, ['press.CLICKED -> turn']) };
    row.components.push(field('red', 0, 0, { visible: 'on' }) as never);
    // Being assignable lets `on = !on` inside the user widget reach the expression it was given,
    // here `items[$index]`. The step must therefore know the index of the item whose button
    // started it.
    const userProperties = [{ objID: 'on', id: 'on', name: 'on', type: 'boolean', assignable: true }];
    const itemWidget = { type: 'UserWidgetWidget', left: 0, top: 0, width: 60, height: 10, userWidgetPageName: 'Row', userPropertyValues: { values: { on: 'items[$index]' } }, style: { useStyle: 'default' } };
    const display = open({ list: { type: 'ListWidget', width: 60, height: 30, data: 'items', itemWidget } }, [], {
        userWidgets: [{ ...row, userProperties }],
        variables: { items: '[true, false, true]' }
    });
    expect(look(display)).toEqual(['rb....', '.b....', 'rb....']);
    display.click(15, 15);
    display.click(15, 25);
    // The second item went from false to true and the third from true to false. The first is
    // untouched, so each click changed its own item alone.
    expect(look(display)).toEqual(['rb....', 'rb....', '.b....']);
    expect(display.errors).toEqual([]);
});

test('widgets follow the timeline, styles stand for others, and a theme changes colours', () => {
    const setting = (value: number) => ({ enabled: true, value, easingFunction: 'linear' });
    // The steps run one after another: a second of waiting, a second of animation from 0 to 1, and
    // only then the new style and the theme. The moving field goes from 0 to 50 in that time.
    const widgets = {
        moving: field('red', 0, 0, { timeline: [{ start: 0, end: 1, left: setting(50) }] }),
        still: field('blue', 0, 10),
        themed: field('main', 0, 20),
        start: 'Start',
        wait: { type: 'Delay', milliseconds: '1000' },
        play: { type: 'Animate', from: '0', to: '1', speed: '1' },
        replace: { type: 'OverrideStyle', fromStyle: 'blue', toStyle: 'green' },
        night: { type: 'SetColorTheme', theme: '"Night"' }
    };
    const display = open(widgets, ['start -> wait', 'wait -> play', 'play -> replace', 'replace -> night'], {
        styles: [...styles, { name: 'main', backgroundColor: 'main' }],
        colors: [{ name: 'main' }],
        themes: [{ name: 'Day', colors: ['#0000ff'] }, { name: 'Night', colors: ['#ff0000'] }]
    });
    expect(look(display)).toEqual(['r.....', 'b.....', 'b.....']);
    // A second, and half of the next one.
    while (display.clock.now() < 1500) display.frame();
    // Halfway through the animation the field is at about 25. The two others still have their old
    // colours, as `play` passes control on only when it has finished.
    expect(look(display)).toEqual(['..r...', 'b.....', 'b.....']);
    while (display.clock.now() < 2100) display.frame();
    expect(look(display)).toEqual(['.....r', 'g.....', 'r.....']);
});

test('a small page closes when the user touches something else', () => {
    const small = { name: 'Small', left: 20, top: 10, width: 20, height: 10, style: 'blue', closePageIfTouchedOutside: true, ...describeFlow({}) };
    const display = open({ press: { ...field('red'), ...clicked }, show: { type: 'ShowPage', page: 'Small' } }, ['press.CLICKED -> show'], { userPages: [small] });
    display.click(5, 5);
    // Only the small page is drawn now. The spaces show that nothing of Main is left around it.
    expect(look(display)).toEqual(['      ', '  bb  ', '      ']);
    display.click(30, 15);
    expect(look(display)).toEqual(['      ', '  bb  ', '      ']);
    display.click(50, 5);
    expect(look(display)).toEqual(['r.....', '......', '......']);
});

test('graphs show lists of numbers as curves, and the steps of a list for as long as each takes', () => {
    const style = { useStyle: 'default', color: '#ffffff' };
    const size = { left: 0, width: 60, height: 10, style };
    const graphs = {
        measured: { type: 'YTGraphWidget', ...size, data: 'values' },
        steps: { type: 'ListGraphWidget', ...size, top: 10, height: 20, data: 'values', y1Data: 'values', y1Style: style, dwellData: 'times', cursorData: 'cursor', cursorStyle: style }
    };
    const display = open(graphs, [], { variables: { values: '[0, 10]', times: '[1, 3]', cursor: '1' } });
    // Another `look` than the common one, as a curve is too thin for the middles of the fields.
    // The rows 1 and 8 lie in the first graph, the rows 11, 20 and 28 in the second, and whatever
    // isn't opaque black counts as drawn.
    const look = () => [1, 8, 11, 20, 28].map(y => [2, 15, 40, 57].map(x => (display.getPixel(x, y) === 0xff000000 ? '.' : '#')).join(''));
    // The times 1 and 3 share the width of 60 as 15 and 45. The second graph is thus low up to x =
    // 15, jumps there, and stays high. With the times 3 and 1 below, the jump moves to 45, between
    // the points that are read.
    expect(look()).toEqual(['...#', '#...', '.###', '.#..', '##..']);
    display.engine.globals.set(1, [3, 1]);
    display.engine.globals.set(2, 0);
    display.frame();
    expect(look()).toEqual(['...#', '#...', '...#', '....', '###.']);
});

test('a press ends with the page that it began on', () => {
    const small = { name: 'Small', left: 0, top: 0, width: 20, height: 10, closePageIfTouchedOutside: true, ...describeFlow({}) };
    const widgets = { press: { ...field('red', 50, 20), ...clicked }, add: setVariable('clicks = clicks + 1'), show: { type: 'ShowPage', page: 'Small' } };
    const display = open(widgets, ['press.CLICKED -> add', 'add -> show'], { userPages: [small], variables: { clicks: '0' } });
    // This click counts to 1 and opens the small page, which doesn't cover the field at 55, 25.
    display.click(55, 25);
    // The touch closes the small page, and still lasts when the other one is there.
    for (const pressed of [true, true, true, false]) display.point({ x: 55, y: 25, pressed });
    // Main is back with the field right under the pointer, but the touch began on the small page,
    // so the count stays at 1. Only a new press counts again.
    expect([look(display)[2], display.getGlobal('clicks')]).toEqual(['.....r', 1]);
    display.click(55, 25);
    expect(display.getGlobal('clicks')).toBe(2);
});

test.each([
    ['another page comes', { type: 'ShowPage', page: 'Other' }],
    ['it is hidden', setVariable('isShown = false')]
])('nothing stays held of a widget when %s', (_what, leave) => {
    const bar = { type: 'ScrollBarWidget', ...clicked, left: 0, top: 0, width: 60, height: 10, data: 'scrolled', visible: 'isShown' };
    const other = { name: 'Other', left: 0, top: 0, width: 60, height: 30, ...describeFlow({}) };
    const display = open({ bar, leave }, ['bar.CLICKED -> leave'], {
        userPages: [other],
        variables: { scrolled: '{ numItems: 100, position: 0, itemsPerPage: 1 }', isShown: 'true' }
    });
    // Read anew each time, because the variable may hold another object after the bar has changed
    // it.
    const getPosition = () => (display.getGlobal('scrolled') as { position: number }).position;
    display.point({ x: 58, y: 5, pressed: true });
    display.frame();
    display.point({ x: 58, y: 5, pressed: false });
    const position = getPosition();
    // Brings the bar back in both cases: the page for the first, and `isShown`, which is variable
    // 1, for the second. If the button were still held, the position would go on past 1 during the
    // 100 frames.
    display.display.showPage(0);
    display.engine.globals.set(1, true);
    display.frames(100);
    expect([position, getPosition()]).toEqual([1, 1]);
});

test('keys do not reach what is hidden', () => {
    const widgets = { press: { ...field('red', 0, 0, { visible: 'clicks == 0' }), ...clicked }, add: setVariable('clicks = clicks + 1') };
    const display = open(widgets, ['press.CLICKED -> add'], { variables: { clicks: '0' } });
    display.type(DisplayKey.next);
    // The first key counts to 1, which hides the field while it has the focus. The other two must
    // do nothing.
    for (let left = 3; left > 0; left--) display.type(DisplayKey.enter);
    expect(display.getGlobal('clicks')).toBe(1);
});

test('a chart that has no greatest number of points keeps all of them', () => {
    // With a fixed range from 0 to 2 and no margins the value 1 lies at half the height, y = 15,
    // which is the middle row that is read.
    const limits = { yAxisRangeOption: 'fixed', yAxisRangeFrom: '0', yAxisRangeTo: '2', margin: { top: 0, right: 0, bottom: 0, left: 0 } };
    const line = { value: 'value', color: '#ff0000', width: 10 };
    const chart = { type: 'LineChartEmbeddedWidget', left: 0, top: 0, width: 60, height: 30, xValue: 'clicks', lines: [line], customInputs: [{ name: 'value', type: 'any' }], ...limits };
    const step = { type: 'EvalExpr', expression: '1' };
    // The variable changes between the two values, so the points get x = 0 and x = 1. A line over
    // the whole width needs both: with the last point alone there would be nothing to connect.
    const lines = ['start -> first', 'first -> add', 'add -> second', 'first.result -> chart.value', 'second.result -> chart.value'];
    const display = open({ start: 'Start', first: step, add: setVariable('clicks = 1'), second: step, chart }, lines, { variables: { clicks: '0' } });
    display.frame();
    expect(look(display)[1]).toBe('rrrrrr');
});
