/*
 * Builds LVGL programs in which objects disappear while flows, handlers and animations still refer
 * to them, and checks that nothing uses them afterwards. The first two tests play out single cases
 * for both versions of LVGL. The rest builds three busy screens and firmware that loads and
 * deletes at awkward moments, and sends it long lists of events that look random but can be
 * repeated. The programs of that part are compiled with sanitizers, and its tests pass only if no
 * state reports an error.
 */
import { afterAll, beforeAll, describe, expect, onTestFinished, test } from 'vitest';
import { setVariable } from '../../actions/common/testing/describe-flow.ts';
import { compareWithDevice, describeProject } from './testing/compare-with-device.ts';
import { DeviceProgram } from './testing/device-program.ts';
import { describeScreen } from './testing/run-lvgl.ts';

/* LVGL deletes objects and texts by itself. No program that a build writes uses them afterwards. */

const flow = (...names: string[]) => ({ eventHandlers: names.map(eventName => ({ eventName, handlerType: 'flow' })) });
const button = { type: 'Button', ...flow('CLICKED') };
/**
 * Makes a property that follows an expression: follow('value', 'level') gives { value: 'level',
 * valueType: 'expression' }.
 */
const follow = (property: string, expression: string) => ({ [property]: expression, [`${property}Type`]: 'expression' });
/**
 * Makes a step with one LVGL action. Names in values are marked as literals, names in expressions
 * as expressions. The expressions are spread last, so they win if a name is in both.
 */
const act = (action: string, values: object, expressions: object = {}) => ({
    type: 'LVGL',
    actions: [{ action, ...Object.fromEntries(Object.keys(values).map(name => [`${name}Type`, 'literal'])), ...values, ...Object.assign({}, ...Object.entries(expressions).map(([name, text]) => follow(name, String(text)))) }]
});
/**
 * Without a speed the screen changes at once; with one it fades in.
 */
const show = (screen: string, speed = 0, delay = 0) => act('changeScreen', { screen, fadeMode: speed ? 'FADE_IN' : 'NONE', speed, delay, useStack: false });
/**
 * Describes the widgets on a screen that is thrown away and keeps only its children, so nested
 * widgets get the same form as those placed directly on a screen.
 */
const inside = (widgets: Parameters<typeof describeScreen>[1]) => (describeScreen('', widgets).components[0] as unknown as { children: object[] }).children;
const catching = { catchError: true };
/**
 * Adds to why instead of replacing it, so the errors of a whole run stay there in their order.
 */
const note = { ...setVariable('why = why + text + "; "'), customInputs: [{ name: 'text', type: 'string' }] };

const globalVariables = [
    { name: 'tab', type: 'integer', defaultValue: '0' },
    { name: 'level', type: 'integer', defaultValue: '30' },
    { name: 'why', type: 'string', defaultValue: '""' },
    { name: 'held', type: 'widget', defaultValue: 'null' },
    { name: 'names', type: 'array:string', defaultValue: '["one", "two"]' }
];

test.each(['8.4.0', '9.5.0'])('values come from the object that hears the event, and objects that are gone are left alone: LVGL %s', async lvglVersion => {
    // inner sits in the slider and lets its events bubble, so the slider hears events that are
    // about the button. The value of the slider must not be taken from them.
    const widgets = {
        tabs: { type: 'Tabview', ...follow('selectedTab', 'tab'), children: inside({ first: { type: 'Tab' }, second: { type: 'Tab' } }) },
        slider: { type: 'Slider', ...follow('value', 'level'), children: inside({ inner: { type: 'Button', widgetFlags: 'CHECKABLE|CLICKABLE|EVENT_BUBBLE' } }) },
        hide: button,
        focus: button,
        box: { type: 'MessageBox', ...follow('hiddenFlag', 'level < 10') },
        show_box: button,
        go: button
    };
    const steps = {
        hideHeld: { ...act('objSetFlagHidden', { hidden: true }, { object: 'held' }), ...catching },
        getFocused: act('groupGetFocused', { group: 'keys', result: 'held' }),
        showIt: { ...act('objSetFlagHidden', { object: 'box', hidden: false }), ...catching },
        note,
        leave: show('Two')
    };
    const lines = ['hide.CLICKED -> hideHeld', 'hideHeld.@error -> note.text', 'focus.CLICKED -> getFocused', 'show_box.CLICKED -> showIt', 'showIt.@error -> note.text', 'go.CLICKED -> leave'];
    const one = describeScreen('One', widgets, steps, lines);
    // Two is made when it is loaded and deleted when it is left. Its button member is what held
    // points to after a click on keep.
    const two = { ...describeScreen('Two', { member: { ...button, group: 'keys' }, keep: button, back: button }, { keepIt: act('groupGetFocused', { group: 'keys', result: 'held' }), leave: show('One') }, ['keep.CLICKED -> keepIt', 'back.CLICKED -> leave']), createAtStart: false, deleteOnScreenUnload: true };
    const project = describeProject({ userPages: [one, two], globalVariables, lvglGroups: { groups: [{ name: 'keys' }] }, build: { screensLifetimeSupport: true }, general: { lvglVersion } });
    // The first click on hide finds held still null. The second comes after the way back from Two,
    // when the object that held pointed to is gone. In between, box is closed and then asked to
    // show itself again. These steps catch their errors, so the flow goes on.
    const states = await compareWithDevice(project, [
        ...['tab tabs 1', 'click inner', 'click hide', 'close box', 'click show_box'],
        ...['click go', 'click keep', 'click back', 'wait 100', 'click hide']
    ]);
    // tab became 1 by the touch on the tabs. level is still 30, so the click on inner did not
    // change it.
    expect(states.at(-1)!.variables.slice(0, 2)).toEqual(['1', '30']);
    expect(states.flatMap(({ errors }) => errors)).toEqual([]);
});

test.each(['8.4.0', '9.5.0'])('an action of the program may delete what was touched: nothing else asks that for its state: LVGL %s', async lvglVersion => {
    const dismiss = (eventName: string) => ({ eventName, handlerType: 'action', action: 'Dismiss' });
    // Checking the switch calls Dismiss first, which deletes the panel with the switch in it. Two
    // more handlers come after that, and they must not ask the switch whether it is checked.
    const on = { type: 'Switch', widgetFlags: 'CHECKABLE|CLICKABLE', eventHandlers: [dismiss('CHECKED'), dismiss('UNCHECKED'), { eventName: 'CHECKED', handlerType: 'flow' }] };
    const main = describeScreen('Main', { panel: { type: 'Panel', children: inside({ on }) } }, { add: setVariable('level = level + 1') }, ['on.CHECKED -> add']);
    const project = describeProject({ userPages: [main], actions: [{ name: 'Dismiss', implementationType: 'native' }], globalVariables, general: { lvglVersion } });
    // The function has a different name in the two versions of LVGL. It deletes the panel at once,
    // while the event of its child is still being handled.
    const program = await DeviceProgram.make(project, `void action_dismiss(lv_event_t *e) { (void)e; lv_obj_${lvglVersion === '8.4.0' ? 'del' : 'delete'}(objects.panel); }`);
    onTestFinished(() => program.remove());
    // level went from 30 to 31, so the flow heard CHECKED although the switch was deleted before
    // its turn. held is null and shows as an empty text.
    expect(program.run(['click on', 'wait 100']).at(-1)).toMatchObject({ objects: { main: {} }, variables: ['0', '31', '', '', '["one","two"]'] });
});

/** Numbers that look like chance, and are the same in each run. */
function* makeNumbers(seed: number): Generator<number, never> {
    // The modulus is the prime 2^31 - 1, so a seed between 1 and the modulus never leads to 0,
    // where the sequence would get stuck. The products stay below 2^53, so they are exact as
    // numbers.
    for (let state = seed; ; state = (state * 48271) % 0x7fffffff) yield state;
}

/**
 * The firmware counts the same screens from 1: its 5th call loads screen 5 / 5 % 3 + 1 = 2, its
 * 10th screen 3 and its 15th screen 1. The names in lower case also begin the names of the
 * objects, so a change here has to be made there too.
 */
const SCREENS = ['One', 'Two', 'Three'];
/** What firmware does while LVGL tells of screens that come and go, or of a press. */
const writeFirmware = (isOld: boolean) => `
static int calls;
// What stands in for LVGL's objects stays until the end.
const char *__asan_default_options(void) { return "detect_leaks=0"; }
void action_interfere(lv_event_t *e) {
    if (++calls % 5 == 0) load_screen((enum ScreensEnum)(calls / 5 % 3 + 1));
    if (calls % 7 == 0 && objects.two_area) lv_obj_${isOld ? 'del' : 'delete'}(objects.two_area);
    // When a screen has come with a transition, nobody needs the one before.
    static lv_obj_t *left;
    static bool isMoving;
    lv_event_code_t code = lv_event_get_code(e);
    if (code == LV_EVENT_SCREEN_UNLOAD_START) left = lv_event_get_current_target(e);
    if (code == LV_EVENT_SCREEN_LOAD_START) isMoving = ${isOld ? 'lv_disp_get_scr_prev' : 'lv_display_get_screen_prev'}(0) != 0;
    bool isThere = left && (left == objects.one || left == objects.two || left == objects.three) && left != lv_event_get_current_target(e);
    if (code == LV_EVENT_SCREEN_LOADED && isMoving && isThere && calls % 3 == 0) lv_obj_${isOld ? 'del' : 'delete'}(left);
    // LVGL needs the one that it shows, or is about to.
    bool isAboutScreens = lv_event_get_code(e) != LV_EVENT_PRESSED && lv_event_get_code(e) != LV_EVENT_ALL;
    bool isNeeded = isAboutScreens || qel_flow_get_screen() == SCREEN_ID_THREE - 1 || ${isOld ? 'lv_disp_get_scr_act' : 'lv_display_get_screen_active'}(0) == objects.three;
    if (calls % 11 == 0 && !isNeeded) delete_screen_by_id(SCREEN_ID_THREE);
}`;

/**
 * Has a timeline and a color that belongs to the theme, so both swing and a change of theme have
 * to reach it, on the screens and inside the gauge.
 */
const MOVING = { type: 'Panel', timeline: [{ start: 0, end: 1, enabledProperties: 1, left: 80 }], localStyles: { definition: { MAIN: { DEFAULT: { bg_color: 'ground' } } } } };
const colors = [{ objID: 'c', name: 'ground' }];
const themes = [{ objID: 'd', name: 'Day', colors: ['#ffffff'] }, { objID: 'n', name: 'Night', colors: ['#102030'] }];
/**
 * A user widget whose label follows the property title. The screens pass "level " + level to it,
 * so its inner objects are updated from outside for as long as they exist.
 */
const gauge = {
    ...describeScreen('Gauge', {}),
    components: inside({ shown: { type: 'Label', ...follow('text', 'title') }, moving: MOVING }),
    isUsedAsUserWidget: true,
    userProperties: [{ id: 'title', name: 'title', type: 'string', assignable: false }]
};

/** A screen on which everything follows values, and anything can be deleted. */
function describeBusyScreen(name: string, index: number) {
    // Objects of all screens share one set of names in the program, so each name starts with its
    // screen: area on Two is two_area, which the firmware deletes by that name.
    const id = (widget: string) => `${name.toLowerCase()}_${widget}`;
    const handlers = ['SCREEN_LOAD_START', 'SCREEN_LOADED', 'SCREEN_UNLOAD_START', 'SCREEN_UNLOADED'].map(eventName => ({ eventName, handlerType: 'action', action: 'Interfere' }));
    // Counts on from this screen and around: from Three, at index 2, a step of 1 gives (2 + 1) % 3
    // = 0, which is One. The three changes differ in timing: a fade, a fade that starts after 80
    // ms, and a jump without transition.
    const change = (to: number, speed: number, delay: number) => ({ ...show(SCREENS[(index + to) % 3]!, speed, delay), ...catching });
    // held may belong to a screen that is gone, so hide and move catch their errors and the flow
    // continues. The list names stops growing at four entries: the first three are kept and one is
    // added, so at level 30 ["one", "two"] becomes ["one", "two", "n30"].
    const steps = {
        fade: change(1, 100, 0),
        wait: change(2, 60, 80),
        jump: change(1, 0, 0),
        start: 'Start',
        pause: { type: 'Delay', milliseconds: '50' },
        chance: { type: 'IsTrue', value: 'level % 3 == 0' },
        more: setVariable('names = Array.append(Array.slice(names, 0, 3), "n" + level)', 'level = level + 1', 'why = "w" + level'),
        getFocused: { ...act('groupGetFocused', { group: 'keys', result: 'held' }), ...catching },
        interfere: { type: 'CallAction', action: 'Interfere' },
        theme: { type: 'SetColorTheme', theme: 'level % 2 ? "Night" : "Day"' },
        swing: { type: 'Animate', from: '0', to: '1', speed: '8' },
        hide: { ...act('objSetFlagHidden', { hidden: false }, { object: 'held' }), ...catching },
        move: { ...act('animX', { start: 0, end: 50, delay: 0, time: 100, relative: false, instant: false, path: 'LINEAR' }, { object: 'held' }), ...catching }
    };
    // A click on more stores the focused object and then calls the firmware, which may delete or
    // load things before theme and swing run. The Start branch acts by itself after 50 ms: with
    // level at 30 it jumps to the next screen, as 30 % 3 is 0.
    const lines = [
        ...[`${id('fade')}.CLICKED -> fade`, `${id('wait')}.CLICKED -> wait`, `${id('jump')}.CLICKED -> jump`, `${id('more')}.CLICKED -> more`, 'more -> getFocused', 'getFocused -> interfere', 'interfere -> theme', 'theme -> swing'],
        ...[`${id('hold')}.CLICKED -> hide`, 'hide -> move', 'start -> pause', 'pause -> chance', 'chance.True -> jump', 'chance.False -> more']
    ];
    const member = { ...button, group: 'keys' };
    // Many of these follow the same few variables, so one change touches several objects, some
    // perhaps on a screen that is away. The keyboard refers to a textarea that can be deleted
    // before it. hold calls the firmware while it is pressed, so its screen can go between press
    // and click.
    const widgets = {
        [id('fade')]: member,
        [id('wait')]: member,
        [id('jump')]: button,
        [id('more')]: member,
        [id('hold')]: { ...button, eventHandlers: [...button.eventHandlers, { eventName: 'PRESSED', handlerType: 'action', action: 'Interfere' }] },
        [id('list')]: { type: 'Dropdown', ...follow('options', 'names'), ...follow('selected', 'tab'), group: 'keys' },
        [id('area')]: { type: 'Textarea', ...follow('text', 'why') },
        [id('keys')]: { type: 'Keyboard', textarea: id('area') },
        [id('tabs')]: { type: 'Tabview', ...follow('selectedTab', 'tab'), children: inside({ [id('first')]: { type: 'Tab' }, [id('second')]: { type: 'Tab' } }) },
        [id('box')]: { type: 'MessageBox', ...follow('hiddenFlag', 'level % 2 == 0') },
        [id('moving')]: MOVING,
        [id('gauge')]: { type: 'UserWidget', userWidgetPageName: 'Gauge', userPropertyValues: { values: { title: '"level " + level' } } }
    };
    const screen = describeScreen(name, widgets, steps, lines);
    // The first component is the screen itself. Its handlers let the firmware act in the middle of
    // a change of screens, at all four of its stages.
    Object.assign(screen.components[0]!, { eventHandlers: handlers });
    // One is there from the start and is not deleted when it is left; Two and Three are made when
    // they are loaded and deleted after.
    return { ...screen, createAtStart: index === 0, deleteOnScreenUnload: index > 0 };
}

describe.each(['8.4.0', '9.5.0'])('whatever is touched, loaded and deleted in LVGL %s', lvglVersion => {
    const project = describeProject({
        userPages: SCREENS.map(describeBusyScreen),
        userWidgets: [gauge],
        colors,
        themes,
        themesVersion: 1,
        actions: [{ name: 'Interfere', implementationType: 'native' }],
        globalVariables,
        lvglGroups: { groups: [{ name: 'keys' }] },
        build: { screensLifetimeSupport: true },
        general: { lvglVersion }
    });
    let program: DeviceProgram;
    // Compiling takes long, so the runs for one version share a program. The sanitizers find uses
    // of freed memory and undefined behavior, and -fno-sanitize-recover=all ends the program at
    // the first of them instead of going on.
    beforeAll(async () => void (program = await DeviceProgram.make(project, writeFirmware(lvglVersion === '8.4.0'), ['-fsanitize=address,undefined', '-fno-sanitize-recover=all'])));
    afterAll(() => program.remove());

    test.each(Array.from({ length: 20 }, (_, index) => index + 1))('nothing that is gone is used: run %i', run => {
        // The seed depends only on the number of the run, so a run that fails brings the same
        // events when it is repeated.
        const numbers = makeNumbers(run * 7919);
        // Drops the lowest four bits before taking the remainder. In run 1 the first number is
        // 7919: 7919 >> 4 is 494, and 494 % 17 is 1, which picks 'click wait'.
        const pick = <T>(list: readonly T[]) => list[(numbers.next().value >> 4) % list.length]!;
        const events = Array.from({ length: 400 }, () => {
            const verb = pick(['click fade', 'click wait', 'click jump', 'click more', 'click hold', 'press area', 'scroll area', 'press fade', 'close gauge', 'open list', 'type keys', 'tab tabs 1', 'tab tabs 0', 'close box', 'release', 'wait 20', 'wait 120']);
            const [first, ...rest] = verb.split(' ');
            // Puts the name of a screen before the object, so 'tab tabs 1' becomes 'tab two_tabs
            // 1'; wait and release have no object and stay as they are. The screen is picked
            // without regard to which one is shown, so events also go to objects that are away.
            return /^(wait|release)/.test(verb) ? verb : [first, `${pick(SCREENS).toLowerCase()}_${rest.join(' ')}`].join(' ');
        });
        // The last event may have left a press or a transition behind. The release and the long
        // wait let these and the delayed steps finish before more is clicked once on each screen.
        const states = program.run([...events, 'release', 'wait 1000', ...SCREENS.map(name => `click ${name.toLowerCase()}_more`)]);
        expect(states.flatMap(({ errors }) => errors)).toEqual([]);
        // In the end one screen is there, and takes touches.
        const levelAt = (index: number) => Number(states.at(index)!.variables[1]);
        // Compares the last state with the one after the long wait. Of the three clicks exactly
        // one may raise level, the one on the screen that is shown: 0 would mean that no screen
        // takes touches, and 2 that a hidden one does.
        expect(levelAt(-1)).toBe(levelAt(-1 - SCREENS.length) + 1);
    });
});
