/*
 * Runs small projects through the engine and compares what their Log components write, which error
 * ended the run and how many flows still run. `load` puts the described components and lines on a
 * single page, and `run` also starts it. Waiting moves the clock of the test, so the delays cost
 * no real time. The page's flow has index 0 and that of a called action 1, which is how expected
 * errors tell the caller from the called. Component indexes follow the order in which a flow names
 * its components, so reordering them changes the expected numbers.
 */
import { describe, expect, test } from 'vitest';
import { describeFlow, setVariable } from '../../../actions/common/testing/describe-flow.ts';
import { TestRun } from '../testing/run-flow.ts';

const variable = (name: string, type: string, defaultValue: string) => ({ name, type, defaultValue });
/**
 * Several cases depend on these defaults. `names` mixes upper and lower case so that sorting shows
 * whether case counts: descending without regard to it gives C, b, a, while by character codes C
 * would come last.
 */
const variables = [
    variable('count', 'integer', '0'),
    variable('sum', 'double', '0.5'),
    variable('anything', 'any', '5'),
    variable('point', 'struct:Point', '{x: 1}'),
    variable('names', 'array:string', '["b", "C", "a"]')
];
const structures = [{ name: 'Point', fields: [{ name: 'x', type: 'integer' }, { name: 'y', type: 'integer' }] }];
const log = (value: string) => ({ type: 'Log', value });

/**
 * `Flow[0]` is the type of the components and `Flow[1]` that of the lines between them.
 */
type Flow = Parameters<typeof describeFlow>;

type Executions = ConstructorParameters<typeof TestRun>[1];

/**
 * Prepares a run without starting it. `parts` is spread last, so a case that passes
 * `globalVariables` replaces the shared variables and doesn't add to them.
 */
function load(components: Flow[0], lines: Flow[1], parts: object = {}, executions?: Executions): TestRun {
    const page = { objID: 'main', name: 'Main', left: 0, top: 0, width: 100, height: 100, ...describeFlow(components, lines) };
    return new TestRun({ globalVariables: variables, structures, userPages: [page], ...parts }, executions);
}

const run = (...project: Parameters<typeof load>) => load(...project).start();

// Each row has a title, components, lines and the expected logs. In the first, 7.9 becomes 7 in
// the integer `count`, `point.y` is then 7 + 1 = 8, and `sum` is 0.5 * 2 = 1. The counting loop
// ends with "done 4" because the variable has already gone a step past the last value when the
// loop finds that it is over. The counter with 2 lets the sequence through twice and takes `done`
// on the third arrival.
test.each<[string, Flow[0], Flow[1], string[]]>([
    [
        'variables begin with their defaults and keep their types',
        { start: 'Start', set: setVariable('count = 7.9', 'point.y = count + 1', 'sum = sum * 2'), out: log('count + " " + point.x + " " + point.y + " " + sum + " " + anything') },
        ['start -> set', 'set -> out'],
        ['7 1 8 1 5']
    ],
    [
        'an element of what a condition chooses is a place to assign to',
        { start: 'Start', set: setVariable('(count == 0 ? names : [1])[1] = "d"', '(sum > 1 ? anything : point).x = 5'), out: log('names[1] + point.x') },
        ['start -> set', 'set -> out'],
        ['d5']
    ],
    [
        'a loop counts a variable to the last value',
        { start: 'Start', loop: { type: 'Loop', variable: 'count', from: '1', to: '3', step: '1', version: 1 }, out: log('count'), end: log('"done " + count') },
        ['start -> loop.start', 'loop -> out', 'out -> loop.next', 'loop.done -> end'],
        ['1', '2', '3', 'done 4']
    ],
    [
        'a loop counts down through an output',
        {
            start: 'Start',
            loop: { type: 'Loop', variable: 'i', from: '2', to: '0', step: '-1', version: 1, customOutputs: [{ name: 'i', type: 'integer' }] },
            out: { ...log('i'), customInputs: [{ name: 'i', type: 'integer' }] }
        },
        ['start -> loop.start', 'loop.i -> out.i', 'loop -> out', 'out -> loop.next'],
        ['2', '1', '0']
    ],
    [
        'a result arrives before the component that needs it runs',
        { start: 'Start', sum: { type: 'EvalExpr', expression: 'count + 40 + 2' }, out: { ...log('x'), customInputs: [{ name: 'x', type: 'any' }] } },
        ['start -> sum', 'sum -> out', 'sum.result -> out.x'],
        ['42']
    ],
    [
        'a component without a sequence runs when its values are there',
        { a: { type: 'Constant', value: '"one"' }, out: { ...log('x'), customInputs: [{ name: 'x', type: 'any' }] } },
        ['a.value -> out.x'],
        ['one']
    ],
    [
        'conditions choose the way',
        {
            start: 'Start',
            test: { type: 'IsTrue', value: 'count == 0' },
            compare: { type: 'Compare', A: 'sum', B: '0', C: '1', operator: 'BETWEEN' },
            cases: { type: 'Switch', tests: [{ condition: 'count > 5', outputName: 'big' }, { condition: 'true', outputName: 'small', outputValue: '"s"' }] },
            yes: log('"yes"'),
            between: log('"between"'),
            small: { ...log('x'), customInputs: [{ name: 'x', type: 'string' }] },
            no: log('"no"')
        },
        ['start -> test', 'start -> compare', 'start -> cases', 'test.True -> yes', 'test.False -> no', 'compare.True -> between', 'cases.small -> small.x', 'cases.big -> no'],
        ['yes', 'between', 's']
    ],
    [
        'an array is sorted',
        { start: 'Start', sort: { type: 'SortArray', array: 'names', ascending: false, ignoreCase: true }, out: { ...log('x'), customInputs: [{ name: 'x', type: 'any' }] } },
        ['start -> sort', 'sort.result -> out.x'],
        ['["C","b","a"]']
    ],
    [
        'an array of all kinds is sorted: numbers, what is none, texts',
        { start: 'Start', sort: { type: 'SortArray', array: '["äb", 3, anything.x, 9, "Äa", "10", 2, "b"]', ascending: true, ignoreCase: true }, out: { ...log('x'), customInputs: [{ name: 'x', type: 'any' }] } },
        ['start -> sort', 'sort.result -> out.x'],
        ['[2,3,9,null,"10","b","Äa","äb"]']
    ],
    [
        'a counter says when it is done',
        { start: 'Start', counter: { type: 'Counter', countValue: '2' }, out: log('"again"'), end: log('"done"') },
        ['start -> counter', 'counter -> out', 'out -> counter', 'counter.done -> end'],
        ['again', 'again', 'done']
    ]
])('%s', (_, components, lines, logs) => {
    // The error's message is compared together with the logs, so that a run that broke off shows
    // why and not only that logs are missing.
    const { recorder } = run(components, lines);
    expect([recorder.error?.message, recorder.logs]).toEqual([undefined, logs]);
});

test('delays end when their time has come, each by itself', () => {
    const flow = run(
        { start: 'Start', short: { type: 'Delay', milliseconds: '10' }, long: { type: 'Delay', milliseconds: '30' }, out: log('"out"') },
        ['start -> short', 'start -> long', 'short -> out', 'long -> out']
    );
    // The waits add up from left to right to 9, 10, 29 and 30 ms, so each delay is looked at just
    // before and just when it ends.
    expect([flow.wait(9).logs.length, flow.wait(1).logs.length, flow.wait(19).logs.length, flow.wait(1).logs.length]).toEqual([0, 1, 1, 2]);
});

test('a watch sees the first value and every change', () => {
    const flow = run(
        { watch: { type: 'WatchVariable', variable: '[names[0]]' }, out: { ...log('x'), customInputs: [{ name: 'x', type: 'any' }] }, start: 'Start', delay: { type: 'Delay', milliseconds: '5' }, set: setVariable('names[0] = "new"') },
        ['watch.variable -> out.x', 'start -> delay', 'delay -> set']
    );
    expect(flow.wait(4).logs).toEqual(['["b"]']);
    // The delay ends at 5 ms and only then is the variable set. The second wait gives the watch
    // another turn in which to see the change.
    expect(flow.wait(1).wait(1).logs).toEqual(['["b"]', '["new"]']);
});

// The first value is 5, which the input of type `struct:Point` can't take. The handler of that
// error changes `names[0]`, so the expression now yields `point`, and the logged 1 is its `x`.
// Without the watch surviving the error there would be no log at all.
test('a watch goes on when nobody could take its first value', () => {
    const flow = run(
        {
            watch: { type: 'WatchVariable', variable: 'names[0] == "b" ? 5 : point' },
            out: { ...log('x.x'), customInputs: [{ name: 'x', type: 'struct:Point' }] },
            caught: 'CatchError',
            set: setVariable('names[0] = "new"')
        },
        ['watch.variable -> out.x', 'caught -> set']
    );
    expect(flow.wait(1).wait(1).logs).toEqual(['1']);
});

describe('a user action', () => {
    // The two ends of this action are apart on purpose of the checks below: the result goes out as
    // soon as the input is there, while `End` is reached 5 ms later. `by` is passed as a value,
    // but `calls` is assignable and so needs a place.
    const half = {
        objID: 'half',
        name: 'half',
        implementationType: 'flow',
        ...describeFlow(
            { start: 'Start', input: { type: 'Input', name: 'value', inputType: 'double' }, divide: { type: 'EvalExpr', expression: 'x / by', customInputs: [{ name: 'x', type: 'double' }] }, output: { type: 'Output', name: 'half', outputType: 'double' }, wait: { type: 'Delay', milliseconds: '5' }, end: 'End' },
            ['start -> wait', 'input -> divide.x', 'divide.result -> output', 'wait -> end']
        ),
        userProperties: [
            { id: 'by', name: 'by', type: 'integer', assignable: false },
            { id: 'calls', name: 'calls', type: 'integer', assignable: true }
        ]
    };
    const call = { type: 'CallAction', action: 'half', userPropertyValues: { values: { by: '2', calls: 'count' } } };

    test('takes arguments, gives results, and lets its caller go on when it ends', () => {
        const flow = run(
            { start: 'Start', five: { type: 'Constant', value: '5' }, call, result: { ...log('x'), customInputs: [{ name: 'x', type: 'any' }] }, after: log('"after"') },
            ['start -> five', 'five.value -> call.input', 'five -> call', 'call.output -> result.x', 'call -> after'],
            { actions: [half] }
        );
        // 5 / 2 has already arrived, but the action still waits for its delay: two flows run, and
        // the caller's sequence hasn't gone on.
        expect(flow.logs).toEqual(['2.5']);
        expect(flow.recorder.runningFlows).toBe(2);
        expect(flow.wait(5).logs).toEqual(['2.5', 'after']);
        expect(flow.recorder.runningFlows).toBe(1);
    });

    test('can assign to a place of its caller', () => {
        // Keeps the properties of `half` but replaces its flow with one that adds 1 to `calls`.
        // Two calls with `count` as that place take the global variable from 0 to 2.
        const increment = { ...half, ...describeFlow({ start: 'Start', set: setVariable('calls = calls + 1'), end: 'End' }, ['start -> set', 'set -> end']), userProperties: half.userProperties };
        const flow = run({ start: 'Start', call, again: call }, ['start -> call', 'call -> again'], { actions: [increment] });
        expect(flow.getGlobal('count')).toBe(2);
    });

    test.each([['', '"calls": not set'], ['3', 'Expression is not assignable']])('needs a place where it can assign: "%s"', (calls, message) => {
        const values = { by: '2', calls };
        // Such an error is thrown out of loading or starting and isn't left in the recorder, so
        // the whole run has to stand inside the function given to `expect`. A literal like 3 has a
        // value but no place to write to.
        expect(() => run({ start: 'Start', call: { ...call, userPropertyValues: { values } } }, ['start -> call'], { actions: [half] })).toThrow(message);
    });
});

describe('an error', () => {
    const error = { type: 'Error', message: '"broken"' };
    const failing = { objID: 'fail', name: 'fail', implementationType: 'flow', ...describeFlow({ start: 'Start', error }, ['start -> error']) };
    const call = { type: 'CallAction', action: 'fail' };
    const out = { ...log('x'), customInputs: [{ name: 'x', type: 'any' }] };

    test.each<[string, Flow[0], Flow[1]]>([
        ['goes out of the component that gives out its errors', { start: 'Start', error: { ...error, catchError: true }, out }, ['start -> error', 'error.@error -> out.x']],
        ['is caught in its flow', { start: 'Start', error, caught: 'CatchError', out }, ['start -> error', 'caught.Message -> out.x']],
        ['of an action reaches the component that has called it', { start: 'Start', call: { ...call, catchError: true }, out }, ['start -> call', 'call.@error -> out.x']],
        ['of an action is caught in the flow of the caller', { start: 'Start', call, caught: 'CatchError', out }, ['start -> call', 'caught.Message -> out.x']]
    ])('%s', (_, components, lines) => {
        const { recorder } = run(components, lines, { actions: [failing] });
        // The one flow left is that of the page: a caught error doesn't end it, while the flow of
        // the failed action must be gone.
        expect([recorder.error, recorder.logs, recorder.runningFlows]).toEqual([undefined, ['broken'], 1]);
    });

    test('that nobody takes ends the run and names its component', () => {
        const { recorder, engine } = run({ start: 'Start', call, after: log('"after"') }, ['start -> call', 'start -> after'], { actions: [failing] });
        // The calling component also has index 1, but in flow 0. Flow 1 shows that the error names
        // the place where it arose, not the call it passed through.
        expect(recorder.error).toMatchObject({ message: 'broken', component: { flowIndex: 1, index: 1 } });
        expect([engine.isStopped, recorder.runningFlows]).toEqual([true, 0]);
    });

    // A handler doesn't catch what goes wrong in its own handling: the first two rows end the run,
    // with the new message or with that of the called action. In the last row the handler starts a
    // delay that leads back to the failing component. By then the handling is over, so the second
    // error is caught like the first and logged again.
    test.each<[string, Flow[0], string[], string[], string | undefined]>([
        ['of its handling ends the run', { again: { ...error, message: '"failed: " + m', customInputs: [{ name: 'm', type: 'string' }] } }, ['caught.Message -> again.m', 'caught -> again'], [], 'failed: broken'],
        ['of an action that handles it too', { again: call }, ['caught -> again'], [], 'broken'],
        ['of work that is tried again is caught again', { out, wait: { type: 'Delay', milliseconds: '10' } }, ['caught.Message -> out.x', 'caught -> wait', 'wait -> error'], ['broken', 'broken'], undefined]
    ])('%s', (_, components, lines, logs, message) => {
        const flow = run({ start: 'Start', error, caught: 'CatchError', ...components }, ['start -> error', ...lines], { actions: [failing] });
        // Needed by the last row, whose second attempt comes after 10 ms.
        flow.wait(10);
        expect([flow.logs, flow.recorder.error?.message]).toEqual([logs, message]);
    });

    // Assignments before the last one in a row only prepare the variable, such as putting a date
    // or null into `anything`. The last row shows that a long text is cut in the message: of 50
    // characters 40 remain, followed by an ellipsis.
    test.each([
        ['names[7] = "x"', 'There is no element 7 to assign to: the array has 3'],
        ['anything = Date.make(count, 1, 1); anything["x"] = 1', 'There is no element x to assign to'],
        ['anything = null; anything.x = 1', 'There is no structure or array to assign to'],
        [`count = "${'ä'.repeat(50)}"`, `"${'ä'.repeat(40)}…" is not a number`]
    ])('of an expression is one of its component: %s', (assignments, message) => {
        const { recorder } = run({ start: 'Start', set: setVariable(...assignments.split('; ')) }, ['start -> set']);
        expect(recorder.error).toMatchObject({ message, component: { index: 1 } });
    });

    // What the caller passes is checked only when the action uses it, so the error belongs to
    // `assign` in flow 1 and not to the call. `points` has one element, so `points[3]` is a place
    // with nothing in it: it still demands a `struct:Point`, which 5 isn't, and it has no `x` to
    // assign to.
    test.each([
        ['given = Array.append(given, 1)', '"x" is not a number'],
        ['place = 5', '"5" is not a struct:Point'],
        ['place.x = 5', 'There is no structure or array to assign to']
    ])('of what an action was given is one of the action: %s', (assignment, message) => {
        const userProperties = [['given', 'array:integer'], ['place', 'any']].map(([name, type]) => ({ id: name, name, type, assignable: name === 'place' }));
        const action = { objID: 'set', name: 'set', implementationType: 'flow', ...describeFlow({ begin: 'Start', assign: setVariable(assignment) }, ['begin -> assign']), userProperties };
        const call = { type: 'CallAction', action: 'set', userPropertyValues: { values: { given: '["x"]', place: 'points[3]' } } };
        const globalVariables = [variable('points', 'array:struct:Point', '[{x: 1}]')];
        expect(run({ start: 'Start', call }, ['start -> call'], { actions: [action], globalVariables }).recorder.error).toMatchObject({ message, component: { flowIndex: 1, index: 1 } });
    });
});

// Passing a list on must act like copying it, whichever side changes later. In the first row
// `list` grows from 70 to 73 elements, while `other` and `third` stay at 71, and the 9 written
// into `other` doesn't show in `third`. In the second, `other[70]` is still the 1 appended first,
// so `list` ends with 1 + 4 = 5 and `third` with its own 3. In the third, 3.5 stays in the loose
// list and becomes 3 in the integer one.
test.each<[string, string[], string, string]>([
    [
        'one goes on to grow, and another one changes',
        ['list = Array.append(list, 1)', 'other = list', 'list = Array.append(list, 2)', 'third = other', 'other[0] = 9', 'list = Array.append(list, 3)', 'list[0] = 7'],
        'Array.length(list) + " " + list[0] + ", " + Array.length(other) + " " + other[0] + ", " + Array.length(third) + " " + third[0]',
        '73 7, 71 9, 71 0'
    ],
    [
        'one is passed on twice, and named by itself',
        ['list = Array.append(list, 1)', 'other = list', 'list = list', 'list = Array.append(list, 2)', 'third = list', 'third = Array.append(third, 3)', 'list = Array.append(list, other[70] + 4)'],
        '"" + Array.length(list) + list[72] + Array.length(other) + Array.length(third) + third[72]',
        '73571733'
    ],
    [
        'its elements are converted for the other place, also those that come later',
        ['loose = Array.append(list, 1)', 'loose = Array.append(loose, 2)', 'other = loose', 'loose = Array.append(loose, 3.5)', 'other = loose'],
        'loose[72] + " " + other[72]',
        '3.5 3'
    ],
    [
        'elements of one are in the other, and change in one',
        ['points = Array.append(points, {x: 1})', 'points[0].x = 2', 'some = Array.slice(points, 0)', 'points[0].x = 5'],
        '"" + points[0].x + some[0].x',
        '52'
    ]
])('a list stays what it was when it was passed on: %s', (_, assignments, expression, expected) => {
    // With 70 zeros to begin with, the first appended element has index 70 and the third one 72,
    // which the expressions above rely on.
    const many = JSON.stringify(new Array(70).fill(0));
    const types = { list: 'integer', other: 'integer', third: 'integer', loose: 'any', points: 'struct:Point', some: 'struct:Point' };
    const globalVariables = Object.entries(types).map(([name, type]) => variable(name, `array:${type}`, name === 'list' ? many : '[]'));
    expect(run({ start: 'Start', set: setVariable(...assignments), out: log(expression) }, ['start -> set', 'set -> out'], { globalVariables }).logs).toEqual([expected]);
});

test('a list that waits at an input stays what it was when it arrived', () => {
    const globalVariables = [variable('list', 'array:integer', JSON.stringify(new Array(70).fill(0)))];
    const append = () => setVariable('list = Array.append(list, 1)');
    const out = { ...log('Array.length(x) + " of " + Array.length(list)'), customInputs: [{ name: 'x', type: 'array:integer' }] };
    const components = { start: 'Start', append: append(), pass: { type: 'EvalExpr', expression: 'list' }, again: append(), out };
    // `out` gets its value from `pass` but its sequence only from `again`, so the list lies at the
    // input while the variable grows from 71 to 72 elements.
    expect(run(components, ['start -> append', 'append -> pass', 'pass.result -> out.x', 'pass -> again', 'again -> out'], { globalVariables }).logs).toEqual(['71 of 72']);
});

describe('a flow without an end', () => {
    test('leaves time for everything else', () => {
        const flow = run({ start: 'Start', wait: { type: 'Delay', milliseconds: '1' }, set: setVariable('count = count + 1') }, ['start -> wait', 'wait -> set', 'set -> set']);
        flow.clock.advance(1);
        flow.engine.runSteps(0);
        // From here each look at the clock makes it one millisecond later, going on from the 1 it
        // had reached. The limit of 5 thus passes after a few looks on a machine of any speed,
        // although `set` leads back to itself and never ends.
        let looks = 1;
        flow.clock.now = () => looks++;
        expect(flow.engine.run(5)).toBe(0);
        expect(flow.getGlobal('count')).toBeGreaterThan(0);
    });

    test('that calls itself ends with an error of the calling component', () => {
        const endless = { objID: 'again', name: 'again', implementationType: 'flow', ...describeFlow({ start: 'Start', call: { type: 'CallAction', action: 'again' } }, ['start -> call']) };
        const { recorder } = run({ start: 'Start', call: { type: 'CallAction', action: 'again' } }, ['start -> call'], { actions: [endless] });
        // Flow 1 is the action, so the error is at the call inside it and not at the page's first
        // call.
        expect(recorder.error).toMatchObject({ message: expect.stringContaining('has called itself 10,000 times'), component: { flowIndex: 1, index: 1 } });
    });

    test('that starts more than it ends is stopped at the component that does it', () => {
        // Each finished step leaves two new ones, one for `a` and one for `b`, so the number of
        // waiting steps grows by one every time. A single `set -> set` only replaces its step and
        // never reaches this limit.
        const { recorder } = run({ start: 'Start', a: setVariable('count = 1'), b: setVariable('count = 2') }, ['start -> a', 'a -> a', 'a -> b', 'b -> a', 'b -> b']);
        expect(recorder.error).toMatchObject({ message: expect.stringContaining('1,000,000 steps are waiting') });
    });
});

describe('a component of the host', () => {
    const host = { type: 'DynamicCallAction', action: '"half"', customOutputs: [{ name: 'port', type: 'any' }] };

    test('reads, answers later and keeps a state until its flow ends', () => {
        // Filled in when the component runs, so that the test can complete it from outside, later
        // than the call that started it.
        let finish = () => {};
        const flow = run({ start: 'Start', host, out: log('"after"') }, ['start -> host', 'host -> out'], {}, {
            DynamicCallActionActionComponent: context => {
                const state = { text: context.evalProperty('action') as string, onDestroy: () => {} };
                context.setComponentExecutionState(state);
                const later = context.startAsyncExecution();
                finish = () => {
                    later.propagateValueThroughSeqout();
                    later.endAsyncExecution();
                };
            }
        });
        expect(flow.logs).toEqual([]);
        finish();
        // `finish` is called outside a run, so the engine still has to be let go on before `out`
        // can write its log.
        expect(flow.go().logs).toEqual(['after']);
        flow.engine.stop();
        expect(flow.released).toMatchObject([{ text: 'half' }]);
    });

    test('hears once that an object is free, when the last place lets it go', () => {
        const ports = [{ id: 1 }, { id: 2 }];
        // Loaded without starting, because the component's function uses `flow`. With `run` it
        // would be called before that constant has its value, and would throw.
        const flow = load(
            { start: 'Start', host, keep: { ...setVariable('anything = [port]'), customInputs: [{ name: 'port', type: 'any' }] }, wait: { type: 'Delay', milliseconds: '500' } },
            ['start -> host', 'host.port -> keep.port', 'start -> wait', 'wait -> host'],
            {},
            {
                DynamicCallActionActionComponent: context => {
                    // The clock is at 0 in the first call and at 500 in the second, so each call
                    // gives out a port of its own.
                    const port = ports[flow.clock.now() ? 1 : 0]!;
                    flow.engine.hostObjects.take(port, 'object:Port');
                    context.propagateValue('port', port);
                }
            }
        );
        flow.start();
        expect([flow.wait(200).released, flow.getGlobal('anything')]).toEqual([[], [{ id: 1 }]]);
        // At 200 + 300 = 500 ms the second port replaces the array in `anything` that held the
        // first. Only now is the first one free; the second stays held until the engine stops.
        expect(flow.wait(300).released).toEqual([{ id: 1 }]);
        flow.engine.stop();
        expect(flow.released).toEqual([{ id: 1 }, { id: 2 }]);
    });
});
