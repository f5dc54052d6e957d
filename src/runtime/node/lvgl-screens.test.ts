/*
 * Describes small LVGL projects, runs them and checks what a user would see or cause. A test lays
 * out widgets, flow steps and the lines between them, sends touches, keys or wheel turns to the
 * display, and reads the outcome from label texts, the selected page, the log or LVGL's own
 * getters. Flows and frames go on in the background, so results are usually polled for, and an
 * input often has to wait until the state before it has been reached. Many tests count in a
 * variable that starts at 3, so that its value tells which steps have run.
 */
import { expect, test, vi } from 'vitest';
import { setVariable } from '../../actions/common/testing/describe-flow.ts';
import { Key } from '../../lvgl/common/constants/keys.ts';
import type { RunningDisplay } from '../common/display/running-display.ts';
import { findClass } from '../../project/common/model/class-registry.ts';
import { LVGL_VERSIONS } from '../../project/common/project/settings/lvgl-version.ts';
import { describeScreen, runLvgl } from './testing/run-lvgl.ts';

const globalVariables = [{ name: 'count', type: 'integer', defaultValue: '3' }];
const onClick = { eventHandlers: [{ eventName: 'CLICKED', handlerType: 'flow' }] };
/**
 * Repeats the check every 20 milliseconds until it no longer throws, and fails with its last error
 * when waitFor runs out of time. A check can run many times, so anything it does besides reading
 * is repeated too.
 */
const soon = (check: () => void) => vi.waitFor(check, { interval: 20 });

/**
 * Touches and lets go at one point, with no frame asked for in between. The coordinates are pixels
 * of the display and have to be kept in step with the position and size of the widget that is
 * meant.
 */
function press(display: RunningDisplay, x: number, y: number): void {
    display.point({ x, y, pressed: true });
    display.point({ x, y, pressed: false });
}

/**
 * Marks each value as a literal: screen 'Second' also yields screenType 'literal'. The values are
 * spread last, so a Type key among them would win over the generated one.
 */
const lvglAction = (action: string, values: object) => {
    const types = Object.keys(values).map(name => [`${name}Type`, 'literal']);
    return { type: 'LVGL', actions: [{ action, ...Object.fromEntries(types), ...values }] };
};

test('labels follow expressions, and events of widgets start flows', async () => {
    const widgets = { label: { type: 'Label', text: '"Count " + count', textType: 'expression' }, button: { type: 'Button', left: 100, ...onClick } };
    const main = describeScreen('Main', widgets, { add: setVariable('count = count + 1') }, ['button.CLICKED -> add']);
    const { display, textOf, runtime } = await runLvgl([main], { globalVariables });
    await soon(() => expect(textOf('label')).toBe('Count 3'));
    press(display, 150, 20);
    await soon(() => expect(textOf('label')).toBe('Count 4'));
    expect(runtime.logs.logs).toEqual([]);
});

test('what the user sets goes back into the variable, and what flows set is shown', async () => {
    const slider = { type: 'Slider', width: 200, height: 20, max: 100, value: 'count', valueType: 'expression' };
    const half = { type: 'Button', top: 50, ...onClick };
    const label = { type: 'Label', left: 100, top: 50, text: 'count', textType: 'expression' };
    const main = describeScreen('Main', { slider, half, label }, { set: setVariable('count = 50') }, ['half.CLICKED -> set']);
    const { display, textOf, module, find } = await runLvgl([main], { globalVariables });
    await soon(() => expect(module._lv_slider_get_value!(find('slider'))).toBe(3));
    // 160 of 200 pixels stands for 80 of 100, which the slider writes into count. The button then
    // sets 50, which has to travel the other way, from the variable to the slider.
    press(display, 160, 10);
    await soon(() => expect(textOf('label')).toBe('80'));
    press(display, 50, 70);
    await soon(() => expect(module._lv_slider_get_value!(find('slider'))).toBe(50));
});

test('a text area leaves out what it does not accept, and gives a computed text back', async () => {
    const digits = { type: 'Textarea', text: 'code', textType: 'expression', acceptedCharacters: '0123' };
    const computed = { type: 'Textarea', left: 100, text: 'code + "!"', textType: 'expression' };
    const code = { name: 'code', type: 'string', defaultValue: '"1a2"' };
    const { display, module, find, textAt, runtime } = await runLvgl([describeScreen('Main', { digits, computed })], { globalVariables: [code] });
    const texts = () => ['digits', 'computed'].map(name => textAt(module._lv_textarea_get_text!(find(name))));
    await soon(() => expect(texts()).toEqual(['12', '1a2!']));
    // The first area shows 12 while its variable holds 1a2. This lasting difference must not count
    // as a change, or the text would be set anew with each frame. The character deleted from the
    // second area has to come back, since a computed text has no variable that could take the
    // edit.
    module._lv_textarea_set_cursor_pos!(find('digits'), 0);
    module._lv_textarea_delete_char!(find('computed'));
    display.showFrame(false);
    // Setting the text again would move the cursor to its end.
    expect([texts(), module._lv_textarea_get_cursor_pos!(find('digits')), runtime.error]).toEqual([['12', '1a2!'], 0, undefined]);
});

test.each(LVGL_VERSIONS)('a pressed tab and one that a flow chooses are the variable of a tab view: LVGL %s', async lvglVersion => {
    const children = ['a', 'b', 'c'].map(tabName => ({ ...findClass('LVGLTabWidget')!.classInfo.defaultValue, type: 'LVGLTabWidget', objID: tabName, tabName }));
    const tabs = { type: 'Tabview', width: 150, height: 60, tabviewSize: 30, selectedTab: 'count', selectedTabType: 'expression', children };
    const widgets = { tabs, first: { type: 'Button', top: 60, ...onClick }, label: { type: 'Label', left: 150, text: 'count', textType: 'expression' } };
    const { display, textOf, module, find } = await runLvgl([describeScreen('Main', widgets, { reset: setVariable('count = 0') }, ['first.CLICKED -> reset'])], { globalVariables: [{ ...globalVariables[0]!, defaultValue: '1' }], general: { lvglVersion } });
    // The getter has another name in LVGL 8 than in the later versions.
    const state = () => [textOf('label'), module[lvglVersion === '8.4.0' ? '_lv_tabview_get_tab_act' : '_lv_tabview_get_tab_active']!(find('tabs'))];
    await soon(() => expect(state()).toEqual(['1', 1]));
    // Three tabs share 150 pixels, so x 125 falls on the third, index 2, and y 15 lies within the
    // bar of 30. The button below the view then sets the variable to 0, which has to bring back
    // the first tab.
    press(display, 125, 15);
    await soon(() => expect(state()).toEqual(['2', 2]));
    press(display, 50, 80);
    await soon(() => expect(state()).toEqual(['0', 0]));
});

test('a finger chooses the digit of a spin box that buttons or keys change', async () => {
    const lvglGroups = { groups: [{ name: 'keys' }], defaultGroupForKeyboardInSimulator: 'keys' };
    const box = { type: 'Spinbox', group: 'keys', width: 150, separatorPosition: 3, value: 'count', valueType: 'expression', step: 'step', stepType: 'expression' };
    const more = { type: 'Button', top: 50, ...onClick };
    const label = { type: 'Label', left: 100, top: 50, text: 'step + " " + count', textType: 'expression' };
    const main = describeScreen('Main', { box, more, label }, { add: setVariable('count = count + step') }, ['more.CLICKED -> add']);
    const { display, textOf } = await runLvgl([main], { globalVariables: [...globalVariables, { name: 'step', type: 'integer', defaultValue: '1' }], lvglGroups });
    await soon(() => expect(textOf('label')).toBe('1 3'));
    // The third digit of "+000.03".
    press(display, 45, 20);
    // The five digits are worth 10000 down to 1, so touching the third makes the step 100. The
    // button then adds that step: 3 + 100 = 103.
    await soon(() => expect(textOf('label')).toBe('100 3'));
    press(display, 50, 70);
    await soon(() => expect(textOf('label')).toBe('100 103'));
    // Right goes to the next smaller digit, so the step falls from 100 to 10. Up adds it, 103 + 10
    // = 113, and left returns to 100.
    for (const [key, text] of [[Key.right, '10 103'], [Key.up, '10 113'], [Key.left, '100 113']] as const) {
        display.pressKey(key);
        await soon(() => expect(textOf('label')).toBe(text));
    }
});

// The second parameter is the option that two presses of the down arrow reach: 1 in a drop-down,
// which spends the first press on opening, and 2 in a roller.
test.each([['Dropdown', 1], ['Roller', 2]])('keys choose in a %s that follows a variable, which changes with Enter', async (type, second) => {
    const lvglGroups = { groups: [{ name: 'keys' }], defaultGroupForKeyboardInSimulator: 'keys' };
    const list = { type, group: 'keys', selected: 'choice', selectedType: 'expression' };
    const label = { type: 'Label', left: 100, text: 'choice', textType: 'expression' };
    const main = describeScreen('Main', { list, label });
    const { display, textOf, module, find } = await runLvgl([main], { globalVariables: [{ name: 'choice', type: 'integer', defaultValue: '0' }], lvglGroups });
    const state = () => [module[`_lv_${type.toLowerCase()}_get_selected`]!(find('list')), textOf('label')];
    await soon(() => expect(state()).toEqual([0, '0']));
    // The first arrow only opens a drop-down.
    for (const [key, shown, chosen] of [[Key.down, second - 1, 0], [Key.down, second, 0], [Key.enter, second, second], [Key.up, second, second], [Key.escape, second, second]] as const) {
        display.pressKey(key);
        // After two downs the roller shows 2, but the variable stays 0 until Enter. The next up
        // moves the roller to 1 and leaves the variable at 2, and Escape takes the roller back to
        // 2. In the drop-down neither of these two keys changes the selected option.
        await soon(() => expect(state()).toEqual([type === 'Roller' && key === Key.up ? shown - 1 : shown, String(chosen)]));
    }
});

test('a key that is held is one long press, however often the keyboard repeats it', async () => {
    const lvglGroups = { groups: [{ name: 'keys' }], defaultGroupForKeyboardInSimulator: 'keys' };
    const button = { type: 'Button', group: 'keys', eventHandlers: ['LONG_PRESSED', 'CLICKED'].map(eventName => ({ eventName, handlerType: 'flow' })) };
    const label = { type: 'Label', left: 100, text: 'count', textType: 'expression' };
    const steps = { long: setVariable('count = count + 10'), click: setVariable('count = count + 1') };
    const { display, textOf } = await runLvgl([describeScreen('Main', { button, label }, steps, ['button.LONG_PRESSED -> long', 'button.CLICKED -> click'])], { globalVariables, lvglGroups });
    await soon(() => expect(textOf('label')).toBe('3'));
    display.holdKey(Key.enter);
    // Each try sends one more repeat, as a keyboard does, until the long press has been counted: 3
    // + 10 = 13. The repeats must not count as presses of their own.
    await soon(() => {
        display.holdKey(Key.enter, true);
        expect(textOf('label')).toBe('13');
    });
    display.releaseKey();
    // Letting go is still a click, even after a long press, and adds 1. A second long press would
    // have led to 24 instead.
    await soon(() => expect(textOf('label')).toBe('14'));
});

// Browsers report up to 120 pixels for a notch, and touch pads a few at a time.
test.each([[[100], 1], [[120], 1], [[53], 1], [[240], 2], [[-120, -120], 3], [[30, 30, 30, 30], 1]])('a wheel that reports %s gives the focus to button %i', async (turns, focused) => {
    const lvglGroups = { groups: [{ name: 'knob' }], defaultGroupForEncoderInSimulator: 'knob' };
    // The focus starts at the first of the five buttons, so two notches back wrap round to index
    // 3. Four reports of 30 make one step together, while a single one of 53 is already enough for
    // a step.
    const buttons = Object.fromEntries(['a', 'b', 'c', 'd', 'e'].map(name => [name, { type: 'Button', group: 'knob' }]));
    const { display, module, find, pages } = await runLvgl([describeScreen('Main', buttons)], { lvglGroups });
    await soon(() => expect(display.lastScreen).toBeDefined());
    // A frame follows each report, so what small turns have added up to must be kept from one
    // frame to the next.
    for (const turn of turns) {
        display.turnWheel(turn);
        display.showFrame(false);
    }
    await soon(() => expect(module._lv_group_get_focused!(pages.findGroup('knob'))).toBe(find(Object.keys(buttons)[focused]!)));
});

test.each(['Dropdown', 'Roller'])('a %s follows its variable again when an encoder has taken an option', async type => {
    const lvglGroups = { groups: [{ name: 'knob' }], defaultGroupForEncoderInSimulator: 'knob' };
    const list = { type, group: 'knob', selected: 'choice', selectedType: 'expression' };
    const main = describeScreen('Main', { list, reset: { type: 'Button', left: 100, ...onClick } }, { set: setVariable('choice = 1') }, ['reset.CLICKED -> set']);
    const { display, module, find } = await runLvgl([main], { globalVariables: [{ name: 'choice', type: 'integer', defaultValue: '0' }], lvglGroups });
    const selected = () => module[`_lv_${type.toLowerCase()}_get_selected`]!(find('list'));
    const isEdited = () => module._lv_obj_has_state!(find('list'), 8) !== 0;
    // Pressing and letting go get a frame each. Without one in between, the push could be over
    // before a frame has seen it.
    const push = () => {
        for (const pressed of [true, false]) {
            display.pressWheel(pressed);
            display.showFrame(false);
        }
    };
    push();
    await soon(() => expect(isEdited()).toBe(true));
    // Two notches lead from option 0 to 2. They would move the focus if the list were not being
    // edited, so that state has to be reached first.
    display.turnWheel(240);
    await soon(() => expect(selected()).toBe(2));
    push();
    await soon(() => expect(isEdited()).toBe(false));
    // The flow sets 1, which is neither the start value nor the option just taken, so the list can
    // only get there by following the variable.
    press(display, 150, 20);
    await soon(() => expect(selected()).toBe(1));
});

test('a finger chooses a color on the ring of a color wheel, and by resting in its middle what the ring changes', async () => {
    const wheel = { type: 'Colorwheel', width: 100, height: 100, eventHandlers: ['VALUE_CHANGED', 'PRESSED'].map(eventName => ({ eventName, handlerType: 'flow' })) };
    const label = { type: 'Label', left: 100, text: 'count + " " + rests', textType: 'expression' };
    // Two presses that follow each other sooner are something else.
    const steps = { start: 'Start', add: setVariable('count = count + 1'), rest: { type: 'Delay', milliseconds: '500' }, addRest: setVariable('rests = rests + 1') };
    // The start and each press lead into the same delay of half a second, and rests counts the
    // delays that are over. The label reads 3 1 when no color has been chosen yet and the first
    // delay has passed.
    const lines = ['start -> rest', 'wheel.PRESSED -> rest', 'rest -> addRest', 'wheel.VALUE_CHANGED -> add'];
    const rests = { name: 'rests', type: 'integer', defaultValue: '0' };
    // The color wheel is a widget of LVGL 8 that LVGL 9 no longer has, so this runs with 8.4.0
    // alone.
    const { display, textOf } = await runLvgl([describeScreen('Main', { wheel, label }, steps, lines)], { globalVariables: [...globalVariables, rests], general: { lvglVersion: '8.4.0' } });
    await soon(() => expect(textOf('label')).toBe('3 1'));
    press(display, 97, 50);
    await soon(() => expect(textOf('label')).toBe('4 2'));
    // The finger stays down until the third delay is over, which makes this a long press. The
    // count remains 4, because touching the middle chooses no color.
    display.point({ x: 50, y: 50, pressed: true });
    await soon(() => expect(textOf('label')).toBe('4 3'));
    display.point({ x: 50, y: 50, pressed: false });
    // The same place stands for the same hue, but now for another saturation.
    press(display, 97, 50);
    // This press has begun a fourth delay, so the check has to succeed before that ends and the
    // text turns into 5 4. Had the ring still meant the hue, the count would have stayed 4.
    await soon(() => expect(textOf('label')).toBe('5 3'));
});

test('a project without flows shows its screens', async () => {
    const handler = { eventName: 'CLICKED', handlerType: 'action', action: 'Beep' };
    const typing = { area: { type: 'Textarea', top: 50 }, keys: { type: 'Keyboard', top: 50, textarea: 'area' } };
    const widgets = { label: { type: 'Label', text: 'Ready' }, level: { type: 'Slider', top: 50, value: 'count', valueType: 'expression' }, beep: { type: 'Button', left: 100, eventHandlers: [handler] }, ...typing };
    const actions = [{ name: 'Beep', implementationType: 'native', components: [], connectionLines: [] }];
    const { runtime, display, project, textOf, module, find } = await runLvgl([describeScreen('Main', widgets)], { flowSupport: false, globalVariables, actions });
    expect(module._lv_keyboard_get_textarea!(find('keys'))).toBe(find('area'));
    // The action behind this button is native and has no steps. Pressing it must leave neither an
    // error nor a log entry.
    press(display, 150, 20);
    await soon(() => expect(display.lastScreen).toBeDefined());
    expect([runtime.selectedPage, textOf('label'), runtime.error, runtime.logs.logs]).toEqual([project.userPages[0], 'Ready', undefined, []]);
});

test('an expression without a value is told once, and the others go on', async () => {
    const broken = { type: 'Label', text: 'list[place]', textType: 'expression' };
    const whole = { type: 'Label', top: 50, text: 'count', textType: 'expression' };
    const list = { name: 'list', type: 'array:integer', defaultValue: '[1]' };
    // A null index makes the expression of the broken label fail, while the other label does not
    // depend on it.
    const place = { name: 'place', type: 'any', defaultValue: 'null' };
    const { runtime, textOf } = await runLvgl([describeScreen('Main', { broken, whole })], { globalVariables: [...globalVariables, list, place] });
    await soon(() => expect(textOf('whole')).toBe('3'));
    await soon(() => expect(runtime.logs.logs.length).toBe(1));
    expect(runtime.logs.logs[0]!.label).toContain('Failed to evaluate Text in Label widget');
    expect(runtime.isRunning).toBe(true);
});

test('flows show other screens and come back, and only the shown one follows', async () => {
    // With useStack the first screen is remembered. The step that goes back names no screen and
    // relies on this.
    const change = { screen: 'Second', fadeMode: 'NONE', speed: 0, delay: 0, useStack: true };
    const first = describeScreen('First', { next: { type: 'Button', ...onClick } }, { go: lvglAction('changeScreen', change) }, ['next.CLICKED -> go']);
    const back = { fadeMode: 'NONE', speed: 0, delay: 0 };
    const second = describeScreen('Second', { previous: { type: 'Button', ...onClick } }, { go: lvglAction('changeToPreviousScreen', back) }, ['previous.CLICKED -> go']);
    const { runtime, display, project } = await runLvgl([first, second]);
    const isShown = (index: number) => soon(() => expect(runtime.selectedPage).toBe(project.userPages[index]));
    await isShown(0);
    // Both buttons sit at the same place, so the same touch leads on from First and back from
    // Second. The page has to be awaited in between, or the touch could still reach the old one.
    press(display, 50, 20);
    await isShown(1);
    press(display, 50, 20);
    await isShown(0);
    expect(runtime.logs.logs).toEqual([]);
});

test.each(['8.4.0', '9.2.2'])('a page whose screen goes when another one comes begins anew: LVGL %s', async lvglVersion => {
    const change = (screen: string) => lvglAction('changeScreen', { screen, fadeMode: 'NONE', speed: 0, delay: 0, useStack: false });
    const button = { type: 'Button', ...onClick };
    const label = { type: 'Label', left: 100, text: 'count', textType: 'expression' };
    const first = describeScreen('First', { next: button, label }, { go: change('Second') }, ['next.CLICKED -> go']);
    const steps = { start: 'Start', add: setVariable('count = count + 1'), go: change('First') };
    // The flow of Second adds 1 whenever it starts, so the count on First tells how often Second
    // has begun anew.
    const second = describeScreen('Second', { back: button }, steps, ['start -> add', 'back.CLICKED -> go']);
    const build = { screensLifetimeSupport: true };
    const { runtime, display, project, textOf, find } = await runLvgl([first, { ...second, createAtStart: false, deleteOnScreenUnload: true }], { globalVariables, build, general: { lvglVersion } });
    // The first round finds 3 and no back button, since Second has not been made yet. Each visit
    // makes its screen and runs its start step, so the next rounds find 4 and 5, with the button
    // gone again. A flow that merely went on would leave the count at 4.
    for (const count of ['3', '4', '5']) {
        await soon(() => expect([runtime.selectedPage, textOf('label'), find('back')]).toEqual([project.userPages[0], count, 0]));
        press(display, 50, 20);
        await soon(() => expect([runtime.selectedPage, find('back') > 0]).toEqual([project.userPages[1], true]));
        press(display, 50, 20);
    }
    expect(runtime.logs.logs).toEqual([]);
});

test('the screen of a page can be deleted, and is made anew when the page comes', async () => {
    const change = lvglAction('changeScreen', { screen: 'Second', fadeMode: 'NONE', speed: 0, delay: 0, useStack: false });
    const first = describeScreen('First', { next: { type: 'Button', ...onClick } }, { go: change }, ['next.CLICKED -> go']);
    const { display, pages, find, textOf } = await runLvgl([first, describeScreen('Second', { label: { type: 'Label', text: 'count', textType: 'expression' } })], { globalVariables });
    expect(find('label')).toBeGreaterThan(0);
    // Pages are counted from 0, so this is Second. Its screen exists from the start, as the check
    // before makes sure; otherwise the 0 after it would prove nothing.
    pages.lvglDeleteScreen(1);
    expect(find('label')).toBe(0);
    press(display, 50, 20);
    // As long as the label does not exist, find gives 0 and no text is read. The comparison then
    // fails and is tried again.
    await soon(() => expect(find('label') && textOf('label')).toBe('3'));
});

test('the flow of a page whose screen goes runs until the next one has come', async () => {
    const change = lvglAction('changeScreen', { screen: 'Second', fadeMode: 'FADE_IN', speed: 300, delay: 0, useStack: false });
    // The fade takes 300 milliseconds. The first delay ends after 150, while the old screen is
    // still there, and makes the count 4. The second would end after 450, when that screen is
    // deleted and its flow has stopped, so a count of 14 would mean that the flow outlived its
    // page.
    const steps = { go: change, meanwhile: { type: 'Delay', milliseconds: '150' }, add: setVariable('count = count + 1'), later: { type: 'Delay', milliseconds: '300' }, addTen: setVariable('count = count + 10') };
    const first = describeScreen('First', { next: { type: 'Button', ...onClick } }, steps, ['next.CLICKED -> go', 'go -> meanwhile', 'meanwhile -> add', 'add -> later', 'later -> addTen']);
    // These 600 milliseconds outlast the 450 of the other flow, so once the label says true, a
    // late step would already have shown in the count.
    const second = describeScreen('Second', { label: { type: 'Label', text: 'count + " " + isOver', textType: 'expression' } }, { start: 'Start', wait: { type: 'Delay', milliseconds: '600' }, end: setVariable('isOver = true') }, ['start -> wait', 'wait -> end']);
    const isOver = { name: 'isOver', type: 'boolean', defaultValue: 'false' };
    const pages = [{ ...first, deleteOnScreenUnload: true }, { ...second, createAtStart: false }];
    const { display, textOf, find } = await runLvgl(pages, { globalVariables: [...globalVariables, isOver], build: { screensLifetimeSupport: true } });
    await soon(() => expect(find('next')).toBeGreaterThan(0));
    press(display, 50, 20);
    await soon(() => expect([find('label') && textOf('label'), find('next')]).toEqual(['4 true', 0]));
});

test.each(['First', 'Second'])('a page that comes back while its screen still goes begins anew, also when "%s" brings it back', async page => {
    const change = (screen: string, speed: number) => lvglAction('changeScreen', { screen, fadeMode: 'FADE_IN', speed, delay: 0, useStack: false });
    const widgets = { next: { type: 'Button', ...onClick }, label: { type: 'Label', left: 100, text: 'count', textType: 'expression' } };
    // Coming back after 100 milliseconds falls within the fade of 500 that leads to Second, so
    // First is asked for while its old screen is still going.
    const steps = { start: 'Start', wait: { type: 'Delay', milliseconds: '100' }, comeBack: change('First', 0) };
    // Either the flow of First, which goes on after the change, or the start of Second brings the
    // page back. Both pages hold the steps, and the lines decide which of them run.
    const isOwn = page === 'First';
    const first = describeScreen('First', widgets, { ...steps, add: setVariable('count = count + 1'), go: change('Second', 500) }, ['start -> add', 'next.CLICKED -> go', ...(isOwn ? ['go -> wait', 'wait -> comeBack'] : [])]);
    const second = describeScreen('Second', {}, steps, isOwn ? [] : ['start -> wait', 'wait -> comeBack']);
    const { display, textOf, runtime } = await runLvgl([{ ...first, deleteOnScreenUnload: true }, second], { globalVariables, build: { screensLifetimeSupport: true } });
    // First adds 1 whenever it starts: 4 at the beginning and 5 after the return. Staying at 4
    // would mean that the page had not begun anew.
    await soon(() => expect(textOf('label')).toBe('4'));
    press(display, 50, 20);
    await soon(() => expect(textOf('label')).toBe('5'));
    expect([runtime.error, runtime.logs.logs]).toEqual([undefined, []]);
});

test('keys go to the group of the shown screen', async () => {
    const groups = { groups: [{ name: 'all' }], defaultGroupForKeyboardInSimulator: 'all', defaultGroupForEncoderInSimulator: 'all' };
    const button = { type: 'Button', group: 'all', ...onClick };
    // The groupIndex decides who comes first in the group, not the order of the widgets. Key 10
    // clicks the focused button and 9 moves on to the next, which gives 3 + 1 = 4 and then 4 * 2 =
    // 8. The other order would give 6 first.
    const widgets = { later: { ...button, groupIndex: 2 }, first: { ...button, top: 50, groupIndex: 1 } };
    const steps = { add: setVariable('count = count + 1'), double: setVariable('count = count * 2') };
    const main = describeScreen('Main', { ...widgets, label: { type: 'Label', left: 100, text: 'count', textType: 'expression' } }, steps, [
        'first.CLICKED -> add',
        'later.CLICKED -> double'
    ]);
    const { display, textOf } = await runLvgl([main], { globalVariables, lvglGroups: groups });
    await soon(() => expect(textOf('label')).toBe('3'));
    display.pressKey(10);
    await soon(() => expect(textOf('label')).toBe('4'));
    display.pressKey(9);
    display.pressKey(10);
    await soon(() => expect(textOf('label')).toBe('8'));
});

test('colors follow the theme that a flow chooses', async () => {
    const colors = [{ objID: 'c', name: 'ground' }];
    const themes = [
        { objID: 'l', name: 'Light', colors: ['#ffffff'] },
        { objID: 'd', name: 'Dark', colors: ['#102030'] }
    ];
    // The background names a color instead of giving one. Each theme lists the values in the order
    // of the colors, so ground is #ffffff in Light and #102030 in Dark.
    const localStyles = { definition: { MAIN: { DEFAULT: { bg_color: 'ground', radius: 0 } } } };
    const button = { type: 'Button', width: 200, height: 100, localStyles, ...onClick };
    const main = describeScreen('Main', { button }, { dark: { type: 'SetColorTheme', theme: '"Dark"' } }, ['button.CLICKED -> dark']);
    const { display } = await runLvgl([main], { colors, themes, themesVersion: 1 });
    // Row 50 and column 100 of a frame that is 200 pixels wide, with 4 bytes each: the pixel
    // starts at byte 40400, and its first three bytes are red, green and blue. Before the first
    // frame the result is empty, so the check is tried again.
    const middle = () => [...(display.lastScreen ?? [])].slice((50 * 200 + 100) * 4, (50 * 200 + 100) * 4 + 3);
    await soon(() => expect(middle()).toEqual([255, 255, 255]));
    press(display, 100, 50);
    await soon(() => expect(middle()).toEqual([0x10, 0x20, 0x30]));
});

test('a flow names the ticks of a meter', async () => {
    // Each of the three ticks is a major one, so the expression runs with $index 0, 1 and 2.
    const scales = [{ label: '["A", "B", "C"][$index]', minorTickCount: 3, nthMajor: 1, minorTickLength: 5, majorTickLength: 8, indicators: [] }];
    const main = describeScreen('Main', { meter: { type: 'Meter', width: 200, height: 100, scales } });
    const { module } = await runLvgl([main], { general: { lvglVersion: '8.4.0' } });
    const set = vi.spyOn(module, '_lvglSetTickLabel');
    // Has the screen drawn once more, because ticks drawn before the spy was in place would not be
    // seen.
    module._lv_obj_invalidate!(module._lv_scr_act!());
    // Texts in the memory of the module end with a zero byte, so the slice runs from the address
    // to the first zero after it.
    const textAt = (address: number) => new TextDecoder().decode(module.HEAPU8.slice(address, module.HEAPU8.indexOf(0, address)));
    const seen = new Set<string>();
    // The names are collected here instead of being passed on to the module. Further drawings
    // repeat them, which the set ignores, and it keeps the order in which they first came.
    set.mockImplementation((_event, text) => seen.add(textAt(text!)).size);
    await soon(() => expect([...seen]).toEqual(['A', 'B', 'C']));
});

test('each meter tells once why its ticks have no names', async () => {
    const scales = [{ label: '[1][count]', minorTickCount: 3, nthMajor: 1, minorTickLength: 5, majorTickLength: 8, indicators: [] }];
    const meter = { type: 'Meter', width: 100, height: 100, scales };
    const main = describeScreen('Main', { one: meter, two: { ...meter, left: 100 } });
    const { module, runtime } = await runLvgl([main], { general: { lvglVersion: '8.4.0' }, globalVariables: [{ name: 'count', type: 'any', defaultValue: 'null' }] });
    const draw = vi.spyOn(module, '_lvglGetTickIndex');
    // Two meters with three ticks each ask 6 times per drawing, counted from where the round
    // began. After two drawings there must still be one log entry for each meter, not one for each
    // tick or round.
    for (let round = 1; round <= 2; round++) {
        const calls = draw.mock.calls.length;
        module._lv_obj_invalidate!(module._lv_scr_act!());
        await soon(() => expect(draw.mock.calls.length).toBeGreaterThanOrEqual(calls + 6));
    }
    expect(runtime.logs.logs.map(({ component }) => component?.objID).sort()).toEqual(['one', 'two']);
});

test('a timeline moves the objects of its page', async () => {
    const timeline = [{ start: 0, end: 1, enabledProperties: 1, left: 80, leftEasingFunction: 'linear' }];
    const steps = { start: 'Start', play: { type: 'Animate', from: '0', to: '1', speed: '20' } };
    const main = describeScreen('Main', { panel: { type: 'Panel', timeline } }, steps, ['start -> play']);
    const { module, find } = await runLvgl([main]);
    // The timeline reaches 80 at position 1, so this holds when the animation has arrived at its
    // end and the panel has stayed there.
    await soon(() => expect(module._lvglGetObjRelX!(find('panel'))).toBe(80));
});

test('each instance of a user widget has objects and a flow of its own', async () => {
    const userProperties = [{ id: 'title', name: 'title', type: 'string', assignable: false }];
    const inner = describeScreen('Card', { title: { type: 'Label', text: 'title', textType: 'expression' } });
    // The described screen wraps its widgets in one outer component. The user widget takes only
    // the children, without that wrapper.
    const [{ children }] = inner.components as unknown as [{ children: object[] }];
    const card = { ...inner, components: children, isUsedAsUserWidget: true, userProperties };
    // The title is an expression, which is why a plain text needs quotes of its own. "Two " +
    // count gives Two 3 for the second instance alone.
    const instance = (title: string, top: number) => ({ type: 'UserWidget', top, userWidgetPageName: 'Card', userPropertyValues: { values: { title } } });
    const main = describeScreen('Main', { one: instance('"One"', 0), two: instance('"Two " + count', 50) });
    const { textOf, runtime } = await runLvgl([main], { globalVariables, userWidgets: [card] });
    // An object inside an instance is found by the name of the instance, two underscores and its
    // own name.
    await soon(() => expect([textOf('one__title'), textOf('two__title')]).toEqual(['One', 'Two 3']));
    expect(runtime.logs.logs).toEqual([]);
});
