/*
 * Builds small projects in code, plays a list of touches and waits on them and looks at the state
 * after each. Projects without native code go to compareWithDevice, which also returns the states
 * for further checks. Those with C or C++ of their own go to DeviceProgram alone, and the test
 * removes that program when it finishes. The states begin with the one before the first event, so
 * states[1] belongs to the first event. Variables arrive as text in the order of their
 * declaration, without the native ones.
 */
import { expect, onTestFinished, test } from 'vitest';
import { describeFlow, setVariable } from '../../actions/common/testing/describe-flow.ts';
import { compareWithDevice, describeProject } from './testing/compare-with-device.ts';
import { DeviceProgram } from './testing/device-program.ts';
import { describeScreen } from './testing/run-lvgl.ts';

/* Each project does the same in the editor and as a program for a device. */

const globalVariables = [{ name: 'count', type: 'integer', defaultValue: '3' }];
/**
 * A handler of the type flow gives the widget an output with the name of the event, from which a
 * line can start, as in "up.CLICKED -> add".
 */
const onClick = { eventHandlers: [{ eventName: 'CLICKED', handlerType: 'flow' }] };
const onChange = { eventHandlers: [{ eventName: 'VALUE_CHANGED', handlerType: 'flow' }] };
const button = { type: 'Button', ...onClick };
/**
 * The text is evaluated, so a fixed text needs quotes of its own inside the string, as in '"far"'.
 */
const label = (text: string) => ({ type: 'Label', text, textType: 'expression' });

/**
 * Each value gets a companion that says how to read it: { hidden: true } becomes hiddenType
 * "literal" and hidden true. This fits fixed values only.
 */
const lvglAction = (...actions: [string, object][]) => ({
    type: 'LVGL',
    actions: actions.map(([action, values]) => ({ action, ...Object.fromEntries(Object.keys(values).map(name => [`${name}Type`, 'literal'])), ...values }))
});

/** A user widget of the page's widgets. */
function makeUserWidget(page: ReturnType<typeof describeScreen>, userProperties: object[]): object {
    // describeScreen puts the widgets under one screen object, and the steps follow it. Here the
    // children move up beside the steps and the screen object itself is dropped.
    const [screen, ...steps] = page.components as unknown as [{ children: object[] }, ...object[]];
    // The id is the name, so that an instance can give its values by name. The property is spread
    // after the default, so its own assignable: true wins over false.
    return { ...page, components: [...screen.children, ...steps], isUsedAsUserWidget: true, userProperties: userProperties.map(property => ({ assignable: false, ...property, id: (property as { name: string }).name })) };
}
/**
 * Values are expressions of the place where the instance stands: 'name + " left"' reads the name
 * of the Pair around it.
 */
const instance = (userWidgetPageName: string, values: object, more: object = {}) => ({ type: 'UserWidget', userWidgetPageName, userPropertyValues: { values }, ...more });

test('user widgets in user widgets keep to their own objects and values', async () => {
    // The step writes to value, so that property is assignable, and the write goes on to whatever
    // the instance was given for it. The title is only read.
    const counter = makeUserWidget(
        describeScreen('Counter', { up: button, shown: label('title + ": " + value + " of " + count') }, { add: setVariable('value = value + 1') }, ['up.CLICKED -> add']),
        [{ name: 'title', type: 'string' }, { name: 'value', type: 'integer', assignable: true }]
    );
    // left hands on first, which is itself a property of the Pair, so a click in it passes two
    // levels before it reaches a global variable. right is bound to count, which both Pairs share.
    const pair = makeUserWidget(
        describeScreen('Pair', { left: instance('Counter', { title: 'name + " left"', value: 'first' }), right: instance('Counter', { title: '"right"', value: 'count' }), sum: label('first + count') }),
        [{ name: 'name', type: 'string' }, { name: 'first', type: 'integer', assignable: true }]
    );
    const main = describeScreen('Main', { one: instance('Pair', { name: '"A"', first: 'one' }), two: instance('Pair', { name: '"B"', first: 'two' }) });
    const variables = [...globalVariables, { name: 'one', type: 'integer', defaultValue: '10' }, { name: 'two', type: 'integer', defaultValue: '20' }];
    // The names of inner objects are joined with two underscores from the outside in:
    // one__left__up is the button up of left in one.
    const states = await compareWithDevice(describeProject({ userPages: [main], userWidgets: [counter, pair], globalVariables: variables }), ['click one__left__up', 'click two__left__up', 'click two__left__up', 'click one__right__up']);
    // One click takes one from 10 to 11, two clicks take two from 20 to 22, and the click on the
    // right takes count from 3 to 4.
    expect(states.at(-1)!.variables).toEqual(['4', '11', '22']);
    // The title is "B" + " left". count was changed by a click in the other Pair and is up to date
    // here as well.
    expect(states.at(-1)!.objects['two__left__shown']!.text).toBe('B left: 22 of 4');
});

test('a user widget shows and changes the element that is chosen outside at the moment', async () => {
    const counter = makeUserWidget(describeScreen('Counter', { up: button, shown: label('value') }, { add: setVariable('value = value + 1') }, ['up.CLICKED -> add']), [{ name: 'value', type: 'integer', assignable: true }]);
    // The element is not fixed when the widget is made: while chosen is 0 the button turns 10 into
    // 11, and after next has made chosen 1 the same button turns 20 into 21.
    const main = describeScreen('Main', { next: button, one: instance('Counter', { value: 'numbers[chosen]' }) }, { choose: setVariable('chosen = chosen + 1') }, ['next.CLICKED -> choose']);
    const variables = [...globalVariables, { name: 'chosen', type: 'integer', defaultValue: '0' }, { name: 'numbers', type: 'array:integer', defaultValue: '[10, 20]' }];
    const states = await compareWithDevice(describeProject({ userPages: [main], userWidgets: [counter], globalVariables: variables }), ['click one__up', 'click next', 'click one__up']);
    expect(states.at(-1)!.variables.slice(-2)).toEqual(['1', '[11,21]']);
    expect(states.at(-1)!.objects['one__shown']!.text).toBe('21');
});

/** Each click on "go" runs the steps. */
const onGo = (steps: object, lines: string[], widgets: object = {}) => describeScreen('Main', { go: button, shown: label('text'), ...widgets }, steps as Parameters<typeof describeScreen>[2], ['go.CLICKED -> begin', ...lines]);
/**
 * The label that onGo adds reads this variable, so a project with onGo has to declare it or bring
 * its own widget called shown.
 */
const text = { name: 'text', type: 'string', defaultValue: '""' };

test('actions with parameters and results, loops, and errors that are caught', async () => {
    const inputs = [{ name: 'number', type: 'integer' }];
    // work gets its number at once but also waits for isOdd.False. So 4 gives the answer 2, while
    // 3 ends in fail and gives no answer.
    const half = {
        name: 'Half',
        implementationType: 'flow',
        ...describeFlow(
            {
                number: { type: 'Input', name: 'number', inputType: 'integer' },
                isOdd: { type: 'IsTrue', value: 'number % 2 == 1', customInputs: inputs },
                fail: { type: 'Error', message: '"No half of an odd number"' },
                work: { type: 'EvalExpr', expression: 'number / 2', customInputs: inputs },
                answer: { type: 'Output', name: 'result', outputType: 'double' },
                end: 'End'
            },
            ['number -> isOdd.number', 'number -> work.number', 'isOdd.True -> fail', 'isOdd.False -> work', 'work.result -> answer', 'work -> end']
        )
    };
    const steps = {
        begin: setVariable('text = ""'),
        loop: { type: 'Loop', variable: 'count', from: '1', to: '5', step: '1' },
        value: { type: 'EvalExpr', expression: 'count' },
        call: { type: 'CallAction', action: 'Half' },
        keep: { ...setVariable('text = text + x + " "'), customInputs: [{ name: 'x', type: 'double' }] },
        wait: { type: 'Delay', milliseconds: '30' },
        caught: 'CatchError',
        note: { ...setVariable('text = text + why + " "'), customInputs: [{ name: 'why', type: 'string' }] }
    };
    // When Half fails, the lines that leave call are not taken. caught receives the message
    // instead, and "note -> wait" leads back into the loop; without that line the loop would stop
    // at 1, the first odd number.
    const lines = ['begin -> loop.start', 'loop -> value', 'value.result -> call.number', 'call.answer -> keep.x', 'call -> wait', 'wait -> loop.next', 'caught.Message -> note.why', 'note -> wait'];
    // begin empties the text before the second run. The last wait of 100 ms is shorter than four
    // delays of 30 ms, so a loop that is still under way is compared too.
    const states = await compareWithDevice(describeProject({ userPages: [onGo(steps, lines)], actions: [half], globalVariables: [...globalVariables, text] }), ['click go', 'wait 400', 'click go', 'wait 100']);
    // 1 and 3 leave the message, 2 and 4 leave their halves 1 and 2, and there is no entry for 5,
    // the value of `to`. text is the second variable, after count.
    expect(states[2]!.variables[1]).toBe('No half of an odd number 1 No half of an odd number 2 ');
});

test('structures and arrays', async () => {
    const structures = [{ name: 'Room', fields: [{ name: 'name', type: 'string' }, { name: 'values', type: 'array:double' }] }];
    const rooms = { name: 'rooms', type: 'array:struct:Room', defaultValue: '[{name: "Kitchen", values: [1, 2.5]}, {name: "Bath", values: []}]' };
    // The append stands before the change of count, so three clicks add 1.5, 2 and 2.5 to the
    // empty list of Bath, and the name of Kitchen gets three exclamation marks.
    const steps = {
        begin: setVariable('rooms[1].values = Array.append(rooms[1].values, count / 2)', 'rooms[0].name = rooms[0].name + "!"', 'count = count + 1'),
        sort: { type: 'SortArray', array: 'rooms', structureName: 'Room', structureFieldName: 'name', ascending: true, ignoreCase: true, arrayType: 'struct:Room' },
        tell: setVariable('text = JSON.stringify(rooms) + Array.length(rooms[0].values)')
    };
    // tell writes out the whole array, so a change that ended up in the wrong room would show. The
    // label second reads single elements on its own, apart from the flow.
    await compareWithDevice(describeProject({ userPages: [onGo(steps, ['begin -> tell'], { second: label('rooms[1].name + " " + rooms[1].values') })], structures, globalVariables: [...globalVariables, text, rooms] }), ['click go', 'click go', 'click go']);
});

test('C++ code of the firmware reads and changes structures', async () => {
    // One field for each type, numbered to keep the names apart, so that structs.h has to cope
    // with all of them. The default value of rooms fills in only name and values.
    const fields = [
        ...['integer', 'float', 'double', 'boolean', 'string', 'date', 'any', 'array:integer', 'array:float', 'array:double', 'array:boolean', 'array:string', 'array:struct:Sensor', 'struct:Sensor', 'enum:Mode'].map((type, index) => ({ name: `field${index}`, type })),
        { name: 'values', type: 'array:double' }
    ];
    // The last ones are called as something in the engine's header is.
    const structures = [{ name: 'Room', fields: [{ name: 'name', type: 'string' }, ...fields] }, ...['Sensor', 'Integer', 'Array', 'Text'].map(name => ({ name, fields: [{ name: 'id', type: 'integer' }] }))];
    const enums = ['Mode', 'ValueType', 'TextBlock', 'ArrayBlock', 'IntegerValue'].map(name => ({ name, members: [{ name: 'On', value: 1 }] }));
    const rooms = { name: 'rooms', type: 'array:struct:Room', defaultValue: '[{name: "Kitchen", values: [1, 2.5]}, {name: "Bath", values: []}]' };
    // tell comes after the native action has written rooms back, so text shows what the flow
    // itself then finds in them.
    const steps = { begin: { type: 'CallAction', action: 'Change' }, tell: setVariable('text = rooms[1].name + " " + rooms[0].name + " " + rooms[0].values') };
    // The last two arguments are an empty list of compiler flags and the name of the source, whose
    // ending makes it C++. That is why action_change needs extern "C": C code could not link to
    // its C++ name.
    const program = await DeviceProgram.make(
        describeProject({
            userPages: [onGo(steps, ['begin -> tell'])],
            actions: [{ name: 'Change', implementationType: 'native' }],
            enums,
            structures,
            globalVariables: [text, rooms]
        }),
        `#include "structs.h"
        extern "C" void action_change(lv_event_t *) {
            ArrayOfRoomValue rooms = qel_flow_get_variable(FLOW_GLOBAL_VARIABLE_ROOMS);
            RoomValue last = rooms[rooms.size() - 1];
            RoomValue first = rooms[0];
            ArrayOfDouble values(first.values().size() + 1);
            values[0] = first.values()[1];
            values[2] = DoubleValue(0.5);
            first.values(values);
            last.name("Hall");
            rooms[0] = first;
            rooms[1] = last;
            qel_flow_set_variable(FLOW_GLOBAL_VARIABLE_ROOMS, rooms.value);
        }`,
        [],
        'firmware.cpp'
    );
    onTestFinished(() => program.remove());
    // The new list has one place more than the two of Kitchen: place 0 takes 2.5 from the old
    // place 1, place 1 is never set and reads as null, and place 2 takes 0.5. text is declared
    // first here, so it is variables[0].
    expect(program.run(['click go'])[1]!.variables[0]).toBe('Hall Kitchen [2.5,null,0.5]');
});

test.each(['8.4.0', '9.2.2'])('a screen that is deleted begins anew: LVGL %s', async lvglVersion => {
    const change = (screen: string) => lvglAction(['changeScreen', { screen, fadeMode: 'NONE', speed: 0, delay: 0, useStack: false }]);
    const first = describeScreen('First', { next: button, here: label('count') }, { go: change('Second') }, ['next.CLICKED -> go']);
    const steps = { start: 'Start', add: setVariable('count = count + 1'), log: { type: 'Log', value: '"Again " + count' }, wait: { type: 'Delay', milliseconds: '100' }, later: setVariable('count = count + 10'), go: change('First') };
    // Second is not made at the start and is deleted when it is left, so each visit makes it anew
    // and runs its Start step again.
    const second = { ...describeScreen('Second', { back: button, there: label('count') }, steps, ['start -> add', 'add -> log', 'log -> wait', 'wait -> later', 'back.CLICKED -> go']), createAtStart: false, deleteOnScreenUnload: true };
    const project = describeProject({ userPages: [first, second], globalVariables, build: { screensLifetimeSupport: true }, general: { lvglVersion } });
    // The first visit ends before the delay of 100 ms is over, and the 200 ms on First give a
    // delay that was left over the time to show itself.
    const states = await compareWithDevice(project, ['click next', 'click back', 'wait 200', 'click next', 'wait 200', 'click back']);
    // The first visit makes 3 into 4, and its later step goes with the screen. The second visit
    // adds 1 and then 10. A delay that outlived its screen would make this 25.
    expect(states.at(-1)!.variables).toEqual(['15']);
});

test.each(['8.4.0', '9.5.0'])('flows hear when their screens come and go, also of one that is asked for again while it leaves, and begins anew: LVGL %s', async lvglVersion => {
    const change = (screen: string, speed: number) => lvglAction(['changeScreen', { screen, fadeMode: speed ? 'FADE_IN' : 'NONE', speed, delay: 0, useStack: false }]);
    const describe = (name: string, steps: object, lines: string[], widgets = {}) => {
        const events = ['SCREEN_LOADED', 'SCREEN_UNLOAD_START', 'SCREEN_UNLOADED'];
        // Each event has a step of its own that adds its name to text, so one variable holds the
        // order of all events on both screens.
        const notes = Object.fromEntries(['start', ...events].map(event => [`${name} ${event}`, setVariable(`text = text + "${name} ${event}, "`)]));
        const screen = describeScreen(name, widgets, { [`${name} begin`]: 'Start', ...notes, ...steps }, [`${name} begin -> ${name} start`, ...events.map(event => `${name}-screen.${event} -> ${name} ${event}`), ...lines]);
        // The screen object is the first component. It needs these handlers for the lines above
        // that start at its events.
        Object.assign(screen.components[0]!, { eventHandlers: events.map(eventName => ({ eventName, handlerType: 'flow' })) });
        return { ...screen, deleteOnScreenUnload: true };
    };
    const one = describe('One', { go: change('Two', 200) }, ['next.CLICKED -> go'], { next: button });
    // The fade to Two takes 200 ms, but Two asks for One 60 ms after its start, so One is wanted
    // again while it is still leaving.
    const two = describe('Two', { wait: { type: 'Delay', milliseconds: '60' }, back: change('One', 0) }, ['Two start -> wait', 'wait -> back']);
    const project = describeProject({ userPages: [one, two], globalVariables: [text], build: { screensLifetimeSupport: true }, general: { lvglVersion } });
    const states = await compareWithDevice(project, ['click next', 'wait 300', 'click next', 'wait 300']);
    // A visit has no "One SCREEN_UNLOADED", since One is called back before it has gone.
    const visit = 'One SCREEN_LOADED, One start, One SCREEN_UNLOAD_START, Two start, Two SCREEN_LOADED, Two SCREEN_UNLOAD_START, ';
    // The lookbehind matches a position and no characters, so replaceAll inserts there. "Two
    // SCREEN_UNLOADED" comes in after each "One SCREEN_LOADED" that follows an UNLOAD_START: once
    // in the second visit and once at the end. The very first "One SCREEN_LOADED" has no such
    // event before it and stays as it is.
    expect(states.at(-1)!.variables).toEqual([`${visit}${visit}One SCREEN_LOADED, One start, `.replaceAll(/(?<=UNLOAD_START, One SCREEN_LOADED, )/g, 'Two SCREEN_UNLOADED, ')]);
});

test.each(['8.4.0', '9.5.0'])('keys go to the widgets of a screen, and flows hear of it, when it begins to come: LVGL %s', async lvglVersion => {
    const page = (name: string, other: string, speed: number, delay: number) => {
        const go = lvglAction(['changeScreen', { screen: other, fadeMode: 'FADE_IN', speed, delay, useStack: false }]);
        const note = (event: string) => setVariable(`text = text + "${name} ${event}, "`);
        // The button is named after the first letter of its screen and is the only one there in
        // the group, so the focus moves when the screens change.
        const key = { type: 'Button', group: 'keys', eventHandlers: ['CLICKED', 'FOCUSED', 'DEFOCUSED'].map(eventName => ({ eventName, handlerType: 'flow' })) };
        return describeScreen(name, { [name[0]!]: key }, { go, got: note('got'), lost: note('lost') }, [`${name[0]}.CLICKED -> go`, `${name[0]}.FOCUSED -> got`, `${name[0]}.DEFOCUSED -> lost`]);
    };
    const lvglGroups = { groups: [{ name: 'keys' }], defaultGroupForKeyboardInSimulator: 'keys' };
    // Late comes after a delay of 100 ms with a fade of 200 ms, while the way back to Early has
    // neither.
    const project = describeProject({ userPages: [page('Early', 'Late', 200, 100), page('Late', 'Early', 0, 0)], globalVariables: [text], lvglGroups, general: { lvglVersion } });
    // The later events go back to Early and click e twice, 150 ms apart, so the second click falls
    // into the fade that the first one began.
    const states = await compareWithDevice(project, ['click e', 'wait 60', 'wait 100', 'wait 400', 'click l', 'click e', 'wait 150', 'click e', 'wait 500']);
    // 60 ms after the click the delay is still running and Early keeps the focus. At 160 ms the
    // fade has begun but not ended, and both notes are there, so the focus moves at the beginning
    // of the fade. The first entry is there before any event.
    expect(states.slice(0, 4).map(({ variables }) => variables[0])).toEqual(['Early got, ', 'Early got, ', 'Early got, ', 'Early got, Early lost, Late got, ']);
});

test('LVGL actions, flags and colours of a theme', async () => {
    const colors = [{ objID: 'c', name: 'ground' }, { objID: 'd', name: 'ink' }];
    const themes = [{ objID: 'l', name: 'Light', colors: ['#ffffff', '#000000'] }, { objID: 'n', name: 'Night', colors: ['#102030', '#eeeeee'] }];
    // CHECKED is set by an action although the state of tick is bound to isTicked, and the slider
    // that is hidden here is still moved by the last event. Such overlaps have to end alike in the
    // editor and on the device.
    const steps = {
        begin: lvglAction(['labelSetText', { object: 'note', text: 'Hello' }], ['objSetFlagHidden', { object: 'level', hidden: true }], ['objAddState', { object: 'tick', state: 'CHECKED' }], ['objSetX', { object: 'note', x: 12 }]),
        theme: { type: 'SetColorTheme', theme: 'count % 2 == 1 ? "Night" : "Light"' },
        add: setVariable('count = count + 1')
    };
    const widgets = {
        note: { type: 'Label', text: '-' },
        level: { type: 'Slider', value: 'count', valueType: 'expression', ...onChange },
        tick: { type: 'Checkbox', text: 'Tick', widgetFlags: 'CHECKABLE', ...onChange, checkedState: 'isTicked', checkedStateType: 'expression' },
        color: label('Flow.getThemeColor("ground")'),
        hint: { ...label('"far"'), hiddenFlag: 'count < 5', hiddenFlagType: 'expression' }
    };
    // The theme is chosen before count rises, so the three clicks on go see 3, 4 and 5 and choose
    // Night, Light and Night.
    const main = onGo(steps, ['begin -> theme', 'theme -> add'], widgets);
    // count goes from 3 to 6 by clicks and then to 2 by the slider. So hint, which is hidden below
    // 5, appears with the second click on go and disappears with the last event.
    await compareWithDevice(describeProject({ userPages: [main], colors, themes, themesVersion: 1, globalVariables: [...globalVariables, text, { name: 'isTicked', type: 'boolean', defaultValue: 'false' }] }), ['click go', 'click tick', 'click go', 'click go', 'set level 2']);
});

test('what users choose and type', async () => {
    // count begins at 3, which is past the last index of the two names and of the three options of
    // the wheel, so an index that is too large is covered from the start. One option of the wheel
    // contains count, so a choice in the wheel changes its own options.
    const widgets = {
        list: { type: 'Dropdown', options: 'names', optionsType: 'expression', selected: 'count', selectedType: 'expression', ...onChange },
        wheel: { type: 'Roller', options: '["a", "b", "c" + count]', optionsType: 'expression', selected: 'count', selectedType: 'expression', ...onChange },
        bar: { type: 'Bar', value: 'count * 2', valueType: 'expression' },
        area: { type: 'Textarea', text: 'text', textType: 'expression', ...onChange },
        led: { type: 'Led', brightness: 'count * 10', brightnessType: 'expression', color: '"#ff8000"', colorType: 'expression' }
    };
    // é takes two bytes in UTF-8 but one unit in a JavaScript string, so code that mixes up the
    // two lengths would show here.
    const steps = { begin: setVariable('names = Array.append(names, "more")', 'count = 1', 'text = text + "é"') };
    const names = { name: 'names', type: 'array:string', defaultValue: '["one", "two"]' };
    // The first click makes names three long, so 2 then chooses the entry that was just added.
    await compareWithDevice(describeProject({ userPages: [onGo(steps, [], widgets)], globalVariables: [...globalVariables, text, names] }), ['click go', 'set list 2', 'set wheel 0', 'click go']);
});

test('timelines and steps that wait', async () => {
    // The Back and Elastic curves leave the range from 0 to 1 on their way, so panels also pass
    // beyond the ends of their movement.
    const curves = ['easeOutBounce', 'easeInQuint', 'easeInOutSine', 'easeOutExpo', 'easeInCirc', 'easeInOutBack', 'easeInElastic', 'easeInOutElastic'];
    // One panel for each curve, all with the same keyframe, so a single animation tests all curves
    // at each stop.
    const panels = Object.fromEntries(curves.map(curve => [curve, { type: 'Panel', timeline: [{ start: 0, end: 1, enabledProperties: 1, left: 80, leftEasingFunction: curve }] }]));
    // The second click gives text the value that it already has, so count also tells whether watch
    // takes this for a change.
    const steps = { begin: { type: 'Animate', from: '0', to: '1', speed: '2' }, after: setVariable('text = "there"'), watch: { type: 'WatchVariable', variable: 'text' }, changed: setVariable('count = count + 1') };
    // Rounded to one decimal, so that differences in the last digits of the position do not reach
    // the label.
    const main = onGo(steps, ['begin -> after', 'watch -> changed'], { ...panels, position: label('Math.round(Flow.pageTimelinePosition(), 1)') });
    // From 0 to 1 at speed 2 takes half a second: the first wait stops on the way, and the next
    // 400 ms lead past the end.
    await compareWithDevice(describeProject({ userPages: [main], globalVariables: [...globalVariables, text] }), ['click go', 'wait 200', 'wait 400', 'click go', 'wait 1000']);
});

test('an action moves the timeline of its page, and a user widget has its own', async () => {
    // The same expression stands on the page and in the user widget, and each has to answer with
    // its own timeline.
    const position = label('Math.round(Flow.pageTimelinePosition(), 1)');
    // Starts without a click, so this timeline moves while that of the page still rests.
    const part = makeUserWidget(describeScreen('Part', { position }, { start: 'Start', move: { type: 'Animate', from: '0', to: '0.3', speed: '1' } }, ['start -> move']), []);
    const open = { name: 'Open', implementationType: 'flow', ...describeFlow({ start1: 'Start', move1: { type: 'Animate', from: '0', to: '0.7', speed: '2' } }, ['start1 -> move1']) };
    const main = onGo({ begin: { type: 'CallAction', action: 'Open' } }, [], { position, one: instance('Part', {}) });
    const states = await compareWithDevice(describeProject({ userPages: [main], userWidgets: [part], actions: [open], globalVariables: [...globalVariables, text] }), ['wait 500', 'click go', 'wait 600']);
    // In the first 500 ms the user widget goes to 0.3 by itself and the page stays at 0. After the
    // click, the action moves the timeline of the page that called it to 0.7 and leaves the user
    // widget at 0.3.
    expect(states.map(({ objects }) => `${objects['position']!.text} ${objects['one__position']!.text}`)).toEqual(['0 0', '0 0.3', '0 0.3', '0.7 0.3']);
});

test('an animation goes on in the frame in which it arrives, whatever its length is rounded to', async () => {
    // count rises in the step after the animation, so it tells in which frame the animation ended.
    const steps = { begin: { type: 'Animate', from: '0.2', to: '0.5', speed: '5' }, count: setVariable('count = count + 1') };
    // Each "wait 0" adds a state to compare shortly after the one before. A single long wait would
    // hide an animation that ends one frame early or late.
    await compareWithDevice(describeProject({ userPages: [onGo(steps, ['begin -> count'])], globalVariables: [...globalVariables, text] }), ['click go', ...Array<string>(5).fill('wait 0')]);
});

test('whoever has arrived at the end of a keyframe is behind it', async () => {
    // missed is declared as -1 and becomes 0 here, so a 0 at the end proves that the flow ran and
    // that action_look found no position short of its mark.
    const steps = {
        begin: setVariable('missed = 0'),
        loop: { type: 'Loop', variable: 'count', from: '1', to: '600', step: '1' },
        move: { type: 'Animate', from: 'count / 300', to: 'count / 100', speed: '0' },
        look: { type: 'CallAction', action: 'Look' }
    };
    // Look is C code, so it can ask for the exact position, without the rounding of a label. Speed
    // 0 puts the timeline at its end before look runs. For count 7 that end is 7 / 100, which has
    // no exact binary form, and a position kept a little below it would set missed to 1.
    const program = await DeviceProgram.make(
        describeProject({
            userPages: [onGo(steps, ['begin -> loop.start', 'loop -> move', 'move -> look', 'look -> loop.next'])],
            actions: [{ name: 'Look', implementationType: 'native' }],
            globalVariables: [{ ...globalVariables[0], name: 'count' }, { name: 'missed', type: 'integer', defaultValue: '-1' }, text]
        }),
        `#include "vars.h"
        void action_look(lv_event_t *event) {
            (void)event;
            if (getTimelinePosition(getFlowState(0, 0)) < qel_flow_get_integer(FLOW_GLOBAL_VARIABLE_COUNT) / 100.0) qel_flow_set_integer(FLOW_GLOBAL_VARIABLE_MISSED, 1);
        }`
    );
    onTestFinished(() => program.remove());
    // count shows that the loop got as far as 600; a loop that stopped early could leave missed at
    // 0 for want of tests.
    expect(program.run(['click go', 'wait 1000']).at(-1)!.variables.slice(0, 2)).toEqual(['600', '0']);
});

test('variables and actions that live in the C code of the firmware', async () => {
    // The action is called before cool changes the temperature, so its name parameter still holds
    // the old one.
    const steps = {
        begin: { type: 'CallAction', action: 'Open valve', userPropertyValues: { values: { turns: 'count * 2', name: '"north " + temperature', isFast: 'count > 2' } } },
        cool: setVariable('temperature = temperature - 0.25', 'note = note + "!"')
    };
    // The call gives its values by these ids. In the C code each name becomes part of a constant,
    // as isFast does in ACTION_OPEN_VALVE_PROPERTY_IS_FAST.
    const userProperties = [
        { id: 'turns', name: 'turns', type: 'double' },
        { id: 'name', name: 'name', type: 'string' },
        { id: 'isFast', name: 'isFast', type: 'boolean' }
    ];
    // beep calls its C function straight from the event of the widget, with no step of a flow
    // between, and the function checks that the event it gets is the click.
    const widgets = { temperature: label('temperature'), note: label('note'), beep: { type: 'Button', eventHandlers: [{ eventName: 'CLICKED', handlerType: 'action', action: 'Beep' }] }, level: { type: 'Slider', value: 'temperature', valueType: 'expression' } };
    const project = describeProject({
        userPages: [onGo(steps, ['begin -> cool'], widgets)],
        actions: [
            { name: 'Open valve', implementationType: 'native', userProperties },
            { name: 'Beep', implementationType: 'native' }
        ],
        globalVariables: [...globalVariables, text, { name: 'temperature', type: 'float', native: true }, { name: 'note', type: 'string', native: true }]
    });
    // The firmware keeps the native variables itself and has to define a get_var_ and a set_var_
    // function for each. Labels, steps and the slider all reach them through these.
    const program = await DeviceProgram.make(
        project,
        `#include <stdio.h>
        static float temperature = 20.1f;
        static char note[100] = "-";
        float get_var_temperature(void) { return temperature; }
        void set_var_temperature(float value) { temperature = value; }
        const char *get_var_note(void) { return note; }
        void set_var_note(const char *value) { snprintf(note, sizeof(note), "%s", value); }
        void action_open_valve(lv_event_t *e) {
            double turns = qel_flow_get_action_double(e, ACTION_OPEN_VALVE_PROPERTY_TURNS);
            const char *name = qel_flow_get_action_string(e, ACTION_OPEN_VALVE_PROPERTY_NAME);
            snprintf(note, sizeof(note), "%s %g %d", name, turns, qel_flow_get_action_boolean(e, ACTION_OPEN_VALVE_PROPERTY_IS_FAST));
        }
        void action_beep(lv_event_t *e) {
            qel_flow_set_integer(FLOW_GLOBAL_VARIABLE_COUNT, qel_flow_get_integer(FLOW_GLOBAL_VARIABLE_COUNT) - 1);
            qel_flow_set_string(FLOW_GLOBAL_VARIABLE_TEXT, lv_event_get_code(e) == LV_EVENT_CLICKED ? "beep" : "?");
        }`
    );
    onTestFinished(() => program.remove());
    const states = program.run(['click go', 'click beep', 'click go', 'set level 30']);
    // variables holds only count and text here, so the native ones are read from their labels.
    const shown = states.map(({ variables, objects }) => [...variables, objects.temperature!.text, objects.note!.text]);
    // With count 3 the first call gets 6 turns and isFast 1, and its name has 20.1; then cool
    // takes off 0.25 and adds the "!". beep lowers count to 2, so the next call gets 4 turns, and
    // 2 > 2 gives 0. The slider writes 30 through the setter and leaves the note alone.
    expect(shown).toEqual([
        ['3', '', '20.1', '-'],
        ['3', '', '19.85', 'north 20.1 6 1!'],
        ['2', 'beep', '19.85', 'north 20.1 6 1!'],
        ['2', 'beep', '19.6', 'north 19.85 4 0!'],
        ['2', 'beep', '30', 'north 19.85 4 0!']
    ]);
    expect(states.flatMap(({ errors }) => errors)).toEqual([]);
});

test('C code of the firmware that uses the flows while they use it', async () => {
    // Reading busy runs get_var_busy, which changes count and ticks the flows, so they run again
    // inside a step that is still working out its expression.
    const steps = { begin: setVariable('count = busy + 1'), call: { type: 'CallAction', action: 'Disturb' }, after: setVariable('count = count + 100') };
    // The label shown replaces the one of onGo, so this project needs no text. It reads busy too,
    // which brings the same nested tick into the update of the screen.
    const project = describeProject({
        userPages: [onGo(steps, ['begin -> call', 'call -> after'], { shown: label('busy + count') })],
        actions: [{ name: 'Disturb', implementationType: 'native' }],
        globalVariables: [...globalVariables, { name: 'busy', type: 'integer', native: true }]
    });
    // action_disturb loads a screen and ticks the interface from within a step, and then ends the
    // flows. When it returns, the engine is back in a step whose flow has ended.
    const program = await DeviceProgram.make(
        project,
        `static int asked;
        int32_t get_var_busy(void) {
            asked++;
            qel_flow_set_integer(FLOW_GLOBAL_VARIABLE_COUNT, qel_flow_get_integer(FLOW_GLOBAL_VARIABLE_COUNT) + 1);
            qel_flow_tick();
            return 10;
        }
        void set_var_busy(int32_t value) { asked = value; }
        void action_disturb(lv_event_t *e) {
            (void)e;
            load_screen(_SCREEN_ID_FIRST);
            ui_tick();
            qel_flow_end();
        }`
    );
    onTestFinished(() => program.remove());
    const states = program.run(['click go', 'wait 20', 'click go']);
    // The action ends all flows: from then on there are no variables, and screens stay as they are.
    expect(states.map(({ errors }) => errors)).toEqual(states.map(() => []));
    // count is the only variable here that is not native, and it reads as empty after the end.
    expect(states.at(-1)!.variables).toEqual(['']);
});

// last is the reading of busy at which the flows end: the first is made for a label of the screen,
// the third by the step that the click starts.
test.each([['screen', 1], ['flow', 3]])('C code of the firmware that ends all flows while a %s asks it for a value', async (_, last) => {
    // own is a local variable of the page and stands to the right of busy. When the getter has
    // ended the flows, the sum still has to ask for a value that belonged to them.
    const main = { ...onGo({ begin: setVariable('count = busy + own') }, [], { other: label('busy + own') }), localVariables: [{ name: 'own', type: 'integer', defaultValue: '1' }] };
    const project = describeProject({ userPages: [main], globalVariables: [...globalVariables, text, { name: 'busy', type: 'integer', native: true }] });
    // Reading freed memory can go unnoticed and even give the right value, so the address
    // sanitizer is there to stop the program at it. -fno-sanitize-recover=all does the same for
    // undefined behaviour, which would otherwise only be reported.
    const program = await DeviceProgram.make(
        project,
        `int32_t get_var_busy(void) {
            static int asked;
            if (++asked == ${last}) qel_flow_end();
            return 10;
        }
        void set_var_busy(int32_t value) { (void)value; }
        // What stands in for LVGL's objects stays until the end.
        const char *__asan_default_options(void) { return "detect_leaks=0"; }`,
        ['-fsanitize=address,undefined', '-fno-sanitize-recover=all']
    );
    onTestFinished(() => program.remove());
    expect(program.run(['click go', 'wait 20', 'click go']).at(-1)!.variables).toEqual(['', '']);
});

test('keys reach the members of a group in the order of their numbers, those of user widgets too, and pass what is hidden', async () => {
    // Each member logs its name when it gets the focus, so the logs hold the order in which the
    // focus went round.
    const logs = (names: string[]) => Object.fromEntries(names.map(name => [`on_${name}`, { type: 'Log', value: `"${name}"` }]));
    const lines = (names: string[]) => names.map(name => `${name}.FOCUSED -> on_${name}`);
    const member = (groupIndex: number) => ({ type: 'Button', group: 'keys', groupIndex, eventHandlers: [{ eventName: 'FOCUSED', handlerType: 'flow' }] });
    // p and q have the numbers 3 and 1, which b and c on the page have as well. So the order has
    // to be settled between page and user widget, and also among equal numbers.
    const pair = makeUserWidget(describeScreen('Pair', { p: member(3), q: member(1) }, logs(['p', 'q']), lines(['p', 'q'])), []);
    const held = { name: 'held', type: 'widget', defaultValue: 'null' };
    // hide is written out because its object is an expression: held contains the widget that find
    // has just found, and lvglAction would mark it as a literal.
    const steps = {
        ...logs(['a', 'b', 'c']),
        begin: lvglAction(['groupFocusNext', { group: 'keys' }]),
        find: lvglAction(['groupGetFocused', { group: 'keys', result: 'held' }]),
        hide: { type: 'LVGL', actions: [{ action: 'objSetFlagHidden', object: 'held', objectType: 'expression', hidden: true, hiddenType: 'literal' }] }
    };
    // go and away are not in the group, so the focus moves among five members only. A click on
    // away hides the one that has the focus at that moment.
    const main = onGo(steps, [...lines(['a', 'b', 'c']), 'away.CLICKED -> find', 'find -> hide'], { a: member(2), b: member(3), c: member(1), pair: instance('Pair', {}), away: button });
    const project = describeProject({ userPages: [main], userWidgets: [pair], lvglGroups: { groups: [{ name: 'keys' }] }, globalVariables: [text, held] });
    // Two of the five members get hidden. The five clicks after that lead round the other three
    // more than once, so both hidden ones have to be passed.
    const states = await compareWithDevice(project, ['click go', 'click go', 'click away', 'click go', 'click go', 'click away', ...Array<string>(5).fill('click go'), 'wait 20']);
    // There are nine clicks on go, and each asks for the next member. The number of logs shows
    // that the focus really moved.
    expect(states.at(-1)!.logs.length).toBeGreaterThan(8);
});
