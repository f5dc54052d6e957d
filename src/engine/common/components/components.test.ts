/*
 * Builds small flows from plain descriptions, runs them in a TestRun and compares what they log,
 * the globals they leave or the error they end with. describeFlow takes the components by name and
 * the lines between them: "a -> b" passes control, while "a.result -> b.x" carries a value to an
 * input. Time moves on by wait, so delays and animations can be checked at chosen moments.
 */
import { expect, test } from 'vitest';
import { describeFlow, setVariable } from '../../../actions/common/testing/describe-flow.ts';
import { FLOW_EVENT_KEYDOWN } from '../../../flow/common/flow-events.ts';
import { TestRun } from '../testing/run-flow.ts';

/**
 * The value is an expression, so a fixed text needs quotes of its own: log('"late"') logs late,
 * while log('x') logs the input x.
 */
const log = (value: string) => ({ type: 'Log', value });
const onEvent = (event: string) => ({ type: 'OnEvent', event });
const globalVariables = [{ name: 'isTaken', type: 'boolean', defaultValue: 'false' }];

/**
 * Pages are named by position, so the second one is the "Page 1" that ShowPage asks for.
 */
function load(...pages: ReturnType<typeof describeFlow>[]): TestRun {
    return new TestRun({ globalVariables, userPages: pages.map((page, index) => ({ name: `Page ${index}`, ...page })) }).show();
}

test('pages hear when they come, go, and of keys; they keep running behind others', () => {
    const first = describeFlow(
        {
            open: onEvent('page_open'),
            opened: log('"open 0"'),
            close: onEvent('page_close'),
            closed: log('"close 0"'),
            key: onEvent('keydown'),
            show: { type: 'ShowPage', page: 'Page 1' },
            name: { ...log('x'), customInputs: [{ name: 'x', type: 'string' }] },
            start: 'Start',
            wait: { type: 'Delay', milliseconds: '50' },
            late: log('"late"')
        },
        ['open -> opened', 'close -> closed', 'key.event -> name.x', 'key -> name', 'name -> show', 'start -> wait', 'wait -> late']
    );
    const second = describeFlow({ open1: onEvent('page_open'), opened1: log('"open 1"') }, ['open1 -> opened1']);
    const run = load(first, second);
    run.engine.pages.sendEvent(run.engine.pages.shown!, FLOW_EVENT_KEYDOWN, 'F5');
    run.go().wait(50);
    // The text late comes from the first page, 50 ms after its start and after "open 1", so the
    // delay of a hidden page still runs out.
    expect(run.logs).toEqual(['open 0', 'F5', 'close 0', 'open 1', 'late']);
});

test('a timeline moves at its pace, and the newest animation wins', () => {
    const animate = (to: string, speed: string) => ({ type: 'Animate', from: 'Flow.pageTimelinePosition()', to, speed });
    const run = load(describeFlow({ start: 'Start', slow: animate('2', '1'), end: log('"end"'), key: onEvent('keydown'), back: animate('0', '10') }, ['start -> slow', 'slow -> end', 'key -> back']));
    // At a speed of 1, half a second moves the timeline from 0 to 0.5. The way back is then 0.5 at
    // a speed of 10, which takes 50 ms.
    run.wait(500);
    expect(run.engine.pages.shown!.timelinePosition).toBe(0.5);
    run.engine.pages.sendEvent(run.engine.pages.shown!, FLOW_EVENT_KEYDOWN, 'a');
    run.go().wait(50);
    expect(run.engine.pages.shown!.timelinePosition).toBe(0);
    // The slow animation would need 2000 ms, but it goes on as soon as it finds that a newer one
    // has replaced it, so its end is logged by now.
    expect(run.logs).toEqual(['end']);
});

test('a timeline ends where it should, not a rounding before', () => {
    // A speed of 0 makes the duration 0, so the first move has already arrived. It must set the
    // end itself, as the interpolation would divide 0 by 0 there.
    const run = load(describeFlow({ start: 'Start', move: { type: 'Animate', from: '0.2', to: '0.9', speed: '0' } }, ['start -> move']));
    expect(run.engine.pages.shown!.timelinePosition).toBe(0.9);
});

test.each([[['begin', 'x']], [['x', 'begin']]])('what an action was given is there before it starts, whichever was inserted first: %s', order => {
    const entries = { begin: 'Start', x: { type: 'Input', name: 'x', inputType: 'integer' } };
    // The step keep stores the argument when it comes in, and work squares the stored value at the
    // start. If work ran first, given would still be 0 and the log would show 0 instead of 49.
    const steps = {
        keep: { ...setVariable('given = y'), customInputs: [{ name: 'y', type: 'integer' }] },
        work: { type: 'EvalExpr', expression: 'given * given' },
        result: { type: 'Output', name: 'result', outputType: 'integer' }
    };
    // Object.fromEntries keeps the order of the names, so the two runs differ only in which of
    // Start and Input is inserted first.
    const flow = describeFlow({ ...Object.fromEntries(order.map(name => [name, entries[name as 'x']])), ...steps }, ['x -> keep.y', 'begin -> work', 'work.result -> result']);
    const square = { name: 'square', implementationType: 'flow', ...flow };
    const shown = { ...log('z'), customInputs: [{ name: 'z', type: 'integer' }] };
    const main = describeFlow({ start: 'Start', seven: { type: 'EvalExpr', expression: '7' }, call: { type: 'CallAction', action: 'square' }, shown }, ['start -> seven', 'seven.result -> call.x', 'seven -> call', 'call.result -> shown.z']);
    const run = new TestRun({ globalVariables: [{ name: 'given', type: 'integer', defaultValue: '0' }], userPages: [{ name: 'Main', ...main }], actions: [square] }).start();
    expect(run.logs).toEqual(['49']);
});

test('a flag lets one part of a flow run once at a time, and labels stand for lines', () => {
    const part = (name: string) => ({
        [`take${name}`]: { type: 'TestAndSet', variable: 'isTaken' },
        [`in${name}`]: log(`"${name} in"`),
        [`wait${name}`]: { type: 'Delay', milliseconds: '100' },
        [`out${name}`]: log(`"${name} out"`),
        [`free${name}`]: setVariable('isTaken = false')
    });
    const lines = (name: string) => [`take${name} -> in${name}`, `in${name} -> wait${name}`, `wait${name} -> out${name}`, `out${name} -> free${name}`];
    // The label pair joins go to come with no line between them, so B reaches its TestAndSet while
    // A holds the flag.
    const run = load(
        describeFlow(
            { start: 'Start', ...part('A'), ...part('B'), go: { type: 'LabelOut', label: 'second' }, come: { type: 'LabelIn', label: 'second' } },
            ['start -> takeA', 'start -> go', 'come -> takeB', ...lines('A'), ...lines('B')]
        )
    );
    // A's delay ends after the first 100 ms and the flag is freed, the 5 ms give B time to take
    // it, and the last 100 ms are B's own delay.
    run.wait(100).wait(5).wait(100);
    expect(run.logs).toEqual(['A in', 'A out', 'B in', 'B out']);
});

// A row gives the declared type, the expression sent, the expression logged and the text expected.
// For integer, seven / 2 is 3.5 and arrives as 3; for string, 7 becomes text, so y + 1 is 71;
// "many" can't become an integer and stays as it is.
test.each([
    ['integer', 'seven / 4', '"" + items[y]', 'b'],
    ['integer', 'seven / 2', '"" + y', '3'],
    ['integer', '"many"', 'y', 'many'],
    ['string', 'seven', 'y + 1', '71'],
    ['string', '[seven]', 'JSON.stringify(y)', '[7]'],
    ['double', '"7"', 'y + 1', '8'],
    ['float', '0.1 + 0.2', 'y', '0.3'],
    ['boolean', 'seven', 'y == true', 'true'],
    ['array:integer', '[seven / 2]', 'y[0]', '3'],
    ['struct:Limit', '{high: seven / 2}', 'y.high + 1', '4']
])('the declared type %s means the same everywhere: %s', (type, sent, shown, text) => {
    const show = { type: 'Log', value: shown };
    const userProperties = [{ objID: 'y', id: 'y', name: 'y', type }];
    const given = { userPropertyValues: { values: { y: sent } } };
    const logOwn = describeFlow({ begin: 'Start', own: show }, ['begin -> own']);
    // The log inside takes its input as any, so a conversion that shows there has to come from the
    // type of the Input component.
    const parameter = describeFlow({ begin1: 'Start', in: { type: 'Input', name: 'in', inputType: type }, passed: { ...show, customInputs: [{ name: 'y', type: 'any' }] } }, ['in -> passed.y', 'begin1 -> passed']);
    // The same value travels three ways: into a typed custom input, as an argument of an action,
    // and as a property that an action declares.
    const main = describeFlow(
        {
            start: 'Start',
            value: { type: 'EvalExpr', expression: sent },
            input: { ...show, customInputs: [{ name: 'y', type }] },
            call: { type: 'CallAction', action: 'passed' },
            callOwn: { type: 'CallAction', action: 'own', ...given }
        },
        ['start -> value', 'value.result -> input.y', 'value -> input', 'value.result -> call.in', 'input -> call', 'input -> callOwn']
    );
    const run = new TestRun({
        globalVariables: [
            { name: 'seven', type: 'integer', defaultValue: '7' },
            { name: 'items', type: 'array:string', defaultValue: '["a", "b", "c"]' }
        ],
        structures: [{ name: 'Limit', fields: [{ name: 'low', type: 'integer' }, { name: 'high', type: 'integer' }] }],
        userPages: [{ name: 'Main', ...main }],
        actions: [
            { name: 'passed', implementationType: 'flow', ...parameter },
            { name: 'own', implementationType: 'flow', ...logOwn, userProperties }
        ]
    }).start();
    expect(run.recorder.error).toBeUndefined();
    expect(run.logs).toEqual([text, text, text]);
});

test('what an action assigns to a place of its caller takes the type of that place', () => {
    // Declared as any, the property asks for no type of its own, so the conversion has to come
    // from the place that the caller names.
    const userProperties = [{ objID: 'place', id: 'place', name: 'place', type: 'any', assignable: true }];
    const set = { name: 'set', implementationType: 'flow', ...describeFlow({ begin: 'Start', assign: setVariable('place = 3.5') }, ['begin -> assign']), userProperties };
    const fill = (place: string) => ({ type: 'CallAction', action: 'set', userPropertyValues: { values: { place } } });
    // The integer keeps 3 of 3.5. The two texts hold "3.5", and adding 1 appends it, which gives
    // 3.51 twice.
    const shown = log('"" + number + " " + (text + 1) + " " + (items[1] + 1)');
    const main = describeFlow({ start: 'Start', a: fill('number'), b: fill('text'), c: fill('items[1]'), wait: { type: 'Delay', milliseconds: '1' }, shown }, ['start -> a', 'start -> b', 'start -> c', 'start -> wait', 'wait -> shown']);
    const declare = (name: string, type: string, defaultValue: string) => ({ name, type, defaultValue });
    const variables = [declare('number', 'integer', '0'), declare('text', 'string', '""'), declare('items', 'array:string', '["a", "b"]')];
    const run = new TestRun({ globalVariables: variables, userPages: [{ name: 'Main', ...main }], actions: [set] }).start().wait(1);
    expect(run.logs).toEqual(['3 3.51 3.51']);
});

test('a structure that was never declared may have its fields in another order', () => {
    const userProperties = [{ objID: 'place', id: 'place', name: 'place', type: 'struct:Point', assignable: true }];
    const set = { name: 'set', implementationType: 'flow', ...describeFlow({ begin: 'Start', assign: setVariable('place.y = place.x * 2') }, ['begin -> assign']), userProperties };
    const fill = (place: string) => ({ type: 'CallAction', action: 'set', userPropertyValues: { values: { place } } });
    const sort = { type: 'SortArray', array: 'list', structureName: 'Point', structureFieldName: 'x', ascending: true };
    const sorted = { ...log('list'), customInputs: [{ name: 'list', type: 'any' }] };
    const main = describeFlow({ start: 'Start', a: fill('list[0]'), b: fill('point'), wait: { type: 'Delay', milliseconds: '1' }, sort, sorted, shown: log('point') }, ['start -> a', 'start -> b', 'start -> wait', 'wait -> sort', 'sort.result -> sorted.list', 'sort -> shown']);
    const structures = [{ name: 'Point', fields: ['x', 'y'].map(name => ({ name, type: 'integer' })) }];
    // The list is declared as any, so its structures keep y before x, and code that found fields
    // by position would mix them up. The point starts with no value given for y.
    const globalVariables = [{ name: 'list', type: 'any', defaultValue: '[{y: 5, x: 3}, {y: 1, x: 2}]' }, { name: 'point', type: 'struct:Point', defaultValue: '{x: 1}' }];
    const run = new TestRun({ structures, globalVariables, userPages: [{ name: 'Main', ...main }], actions: [set] }).start().wait(1);
    // In list[0] x is 3, so y becomes 6, and sorting by x puts the element with 2 first. Sorting
    // the logs as well makes the order in which they arrived irrelevant.
    expect(run.logs.sort()).toEqual(['[{"y":1,"x":2},{"y":6,"x":3}]', '{"x":1,"y":2}']);
});

test('a list that grows is that of its variable alone, with elements of its type', () => {
    // Step by step: values becomes [1], as 1.5 is cut to an integer, and kept takes that. Then
    // values grows to [1, 3] and turns into [7, 3], while kept becomes [1, 9]. Appending any to
    // itself must nest the old list, [5, [5]], and not make a list that holds itself.
    const assignments = ['values = Array.append(values, 1.5)', 'kept = values', 'values = Array.append(values, values[0] + 2)', 'values[0] = 7', 'kept = Array.append(kept, 9)', 'any = Array.append(any, any)'];
    const steps = assignments.map((text, i) => [`step${i}`, setVariable(text)] as const);
    const lines = ['start -> step0', ...steps.slice(1).map((_, i) => `step${i} -> step${i + 1}`)];
    const run = new TestRun({
        globalVariables: [...['values', 'kept'].map(name => ({ name, type: 'array:integer', defaultValue: '[]' })), { name: 'any', type: 'any', defaultValue: '[5]' }],
        userPages: [{ name: 'Main', ...describeFlow({ start: 'Start', ...Object.fromEntries(steps) }, lines) }]
    });
    run.engine.observer = undefined;
    run.start();
    expect(['values', 'kept', 'any'].map(name => run.getGlobal(name))).toEqual([[7, 3], [1, 9], [5, [5]]]);
});

test('a list that grows inside a structure is that of this structure alone, with elements of its type', () => {
    const grow = (value: string) => setVariable(`rooms[place].values = Array.append(rooms[place].values, ${value})`);
    // With place at 1, the second room goes from [4] to [4, 1], then gets its length 2 and at last
    // 7. Both kept and copy are taken at [4, 1] and must not see what follows in rooms. The first
    // room gets 3, which 8 then replaces.
    const steps = { first: grow('1.5'), keep: setVariable('kept = rooms[place].values', 'copy = rooms'), second: grow('Array.length(rooms[place].values)'), third: grow('7'), own: setVariable('kept = Array.append(kept, 9)', 'rooms[place - 1].values = Array.append(rooms[place - 1].values, 3)', 'rooms[place - 1].values[0] = 8') };
    const run = new TestRun({
        structures: [{ name: 'Room', fields: [{ name: 'values', type: 'array:integer' }] }],
        globalVariables: [
            ...['rooms', 'copy'].map(name => ({ name, type: 'array:struct:Room', defaultValue: '[{values: []}, {values: [4]}]' })),
            { name: 'kept', type: 'array:integer', defaultValue: '[]' },
            { name: 'place', type: 'integer', defaultValue: '1' }
        ],
        userPages: [{ name: 'Main', ...describeFlow({ start: 'Start', ...steps }, ['start -> first', 'first -> keep', 'keep -> second', 'second -> third', 'third -> own']) }]
    });
    run.start();
    expect(['rooms', 'copy', 'kept'].map(name => run.getGlobal(name))).toEqual([[{ values: [8] }, { values: [4, 1, 2, 7] }], [{ values: [] }, { values: [4, 1] }], [4, 1, 9]]);
});

test('a structure in a JSON value is copied like others, and holds no JSON value in which it lies', () => {
    // The variable part is taken while x is 1, so the later 2 must not show in it. The second step
    // would put json inside itself; it has to fail and leave x at 2.
    const steps = { put: setVariable('json["part"] = {x: 1}', 'part = json["part"]', 'json["part"]["x"] = 2'), loop: setVariable('json["part"]["x"] = [json]') };
    const run = new TestRun({
        globalVariables: ['json', 'part'].map(name => ({ name, type: 'any', defaultValue: '{}' })),
        userPages: [{ name: 'Main', ...describeFlow({ start: 'Start', ...steps }, ['start -> put', 'put -> loop']) }]
    });
    run.start();
    expect([run.getGlobal('json'), run.getGlobal('part'), run.recorder.error?.message]).toEqual([{ part: { x: 2 } }, { x: 1 }, "A JSON value can't hold itself"]);
});
