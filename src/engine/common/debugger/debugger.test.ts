/*
 * Tests how an engine is controlled and watched through text messages. `EngineDebugger` takes in
 * messages that resume, pause, step and set breakpoints, while `Reporter` gathers what the engine
 * does until it is flushed. Most tests run a small flow, send messages and compare the decoded
 * report or the variables. A flush empties the report, so where it stands in a test decides which
 * events are seen.
 */
import { describe, expect, test, vi } from 'vitest';
import { describeFlow, setVariable } from '../../../actions/common/testing/describe-flow.ts';
import { LogType } from '../run/engine-observer.ts';
import { TestRun } from '../testing/run-flow.ts';
import { EngineDebugger } from './debugger.ts';
import { MessageReader, MessagesToDebugger } from './protocol.ts';
import { Reporter } from './reporter.ts';

/**
 * The filter has a bit for each kind of message; here all 32 are set.
 */
const ALL = 0xffffffff;
/**
 * A message is a line: a code, then fields divided by tabs. The newline ends it, so several can be
 * joined into one string.
 */
const RESUME = '0\n';
const PAUSE = '1\n';
const STEP = '2\n';
const DEBUGGING = '7\t1\n';

/** Start, then a loop that sets an element and writes a log. */
function load(filter = ALL) {
    const variables = [
        { name: 'i', type: 'integer', defaultValue: '0' },
        { name: 'values', type: 'array:double', defaultValue: '[0.5, 2]' },
        { name: 'text', type: 'string', defaultValue: '"ž\\t"' }
    ];
    const flow = describeFlow(
        {
            start: 'Start',
            loop: { type: 'Loop', variable: 'i', from: '0', to: '1', step: '1', version: 1 },
            set: setVariable('values[i] = i + 10'),
            log: { type: 'Log', value: 'text + i' }
        },
        ['start -> loop.start', 'loop -> set', 'set -> log', 'log -> loop.next']
    );
    const run = new TestRun({ globalVariables: variables, userPages: [{ name: 'Main', ...flow }] });
    // Made before the start, so that the report also has the creation of the first flow state.
    const reporter = new Reporter(run.engine);
    reporter.setFilter(filter);
    const control = new EngineDebugger(run.engine, reporter);
    run.start();
    const read = () =>
        new MessageReader().read(reporter.flush()).map(([code, ...fields]) => {
            // Turns the code back into the name from the enum, so that the expected lists can be
            // read.
            const name = MessagesToDebugger[Number(code)]!.replace('MESSAGE_TO_DEBUGGER_', '');
            return [name, ...fields].join(' ');
        });
    return { run, control, read };
}

test('an engine waits, tells how things stand, and goes on step by step', () => {
    const { run, control, read } = load();
    // The engine waits at once after the start, with the first component queued. Of the list, the
    // last two entries, 4 and 5, are the addresses of its elements. 0.5 is told as the eight bytes
    // of its double, lowest byte first, and 2 as a plain number.
    expect(read()).toEqual([
        'FLOW_STATE_CREATED 0 0 -1 -1',
        'ADD_TO_QUEUE 0 -1 -1 0 -1',
        'GLOBAL_VARIABLE_INIT 0 1 0',
        'GLOBAL_VARIABLE_INIT 1 2 {6,2,f,4,5}',
        'VALUE_CHANGED 4 H000000000000e03f',
        'VALUE_CHANGED 5 2',
        'GLOBAL_VARIABLE_INIT 2 3 "\\u017e\\t"',
        'COMPONENT_INPUT_INIT 0 0 7 undefined',
        'COMPONENT_INPUT_INIT 0 1 8 undefined',
        'COMPONENT_INPUT_INIT 0 2 9 undefined',
        'COMPONENT_INPUT_INIT 0 3 a undefined',
        'STATE_CHANGED 1'
    ]);
    control.receive(STEP);
    expect(read()).toEqual(['REMOVE_FROM_QUEUE', 'ADD_TO_QUEUE 0 0 0 1 0', 'STATE_CHANGED 2', 'STATE_CHANGED 1']);
    control.receive(STEP);
    control.receive(STEP);
    read();
    // Three steps have run Start, the loop and the assignment, so with `i` at 0 the first element
    // is 10 and the second is still 2.
    expect(run.engine.globals.peek(1)).toEqual([10, 2]);
    control.receive(RESUME);
    run.go();
    // The rest ran without a flush in between, so `i` went from 0 over 1 to 2 but only the 2 is
    // told. The 11 is the second element, 1 + 10.
    expect(read()).toEqual([
        'REMOVE_FROM_QUEUE',
        // What has passed meanwhile shows once on each line.
        'ADD_TO_QUEUE 0 3 0 1 1',
        'ADD_TO_QUEUE 0 1 0 2 2',
        'ADD_TO_QUEUE 0 2 0 3 3',
        'REMOVE_FROM_QUEUE',
        'REMOVE_FROM_QUEUE',
        'REMOVE_FROM_QUEUE',
        'VALUE_CHANGED 1 2',
        'VALUE_CHANGED c 11',
        'LOG 4 0 3 "\\u017e\\t0"',
        'LOG 4 0 3 "\\u017e\\t1"',
        'STATE_CHANGED 0'
    ]);
});

test('of a structure in a list that changes, every field is told', () => {
    const set = (place: string, value: number) => setVariable(`${place} = ${value}`);
    const flow = describeFlow({ start: 'Start', first: set('points[0].x', 5), second: set('points[1].x', 6) }, ['start -> first', 'first -> second']);
    const structures = [{ name: 'Point', fields: ['x', 'y'].map(name => ({ name, type: 'integer' })) }];
    const points = { name: 'points', type: 'array:struct:Point', defaultValue: '[{"x": 1, "y": 2}, {"x": 3, "y": 4}]' };
    const run = new TestRun({ structures, globalVariables: [points], userPages: [{ name: 'Main', ...flow }] });
    const reporter = new Reporter(run.engine);
    reporter.setFilter(ALL);
    const control = new EngineDebugger(run.engine, reporter);
    run.start();
    // Two steps run Start and the first assignment. What they report is flushed away, so that only
    // the second assignment is looked at.
    for (let step = 0; step < 2; step++) control.receive(STEP);
    reporter.flush();
    control.receive(STEP);
    const values = new MessageReader().read(reporter.flush()).filter(([code]) => Number(code) === MessagesToDebugger.MESSAGE_TO_DEBUGGER_VALUE_CHANGED);
    const [, , structure] = values[0]!;
    // The first three entries describe the structure, the rest are the addresses of its fields.
    // `y` is expected with its old value 4, though only `x` was set.
    const [, , , ...fields] = structure!.slice(1, -1).split(',');
    expect(Object.fromEntries(values.slice(1).map(([, address, value]) => [address, value]))).toEqual({ [fields[0]!]: '6', [fields[1]!]: '4' });
});

test('a structure that has no declaration is told as one object, also in a list', () => {
    const flow = describeFlow({ start: 'Start', set: setVariable('value = [{x: 1}, 7]') }, ['start -> set']);
    const run = new TestRun({ globalVariables: [{ name: 'value', type: 'any', defaultValue: '5' }], userPages: [{ name: 'Main', ...flow }] });
    const reporter = new Reporter(run.engine);
    reporter.setFilter(ALL);
    reporter.flush();
    run.start();
    const values = new MessageReader().read(reporter.flush()).filter(([code]) => Number(code) === MessagesToDebugger.MESSAGE_TO_DEBUGGER_VALUE_CHANGED);
    // One value for the list, one for the object and one for the 7; the field `x` gets no message
    // of its own.
    expect(values.map(([, , value]) => value)).toEqual([expect.stringMatching(/^\{/), expect.stringMatching(/^#/), '7']);
});

test('a list that grows, also while nobody listens, is told with an address for each element, and isn\'t copied', () => {
    const flow = describeFlow({ start: 'Start', wait: { type: 'Delay', milliseconds: '10' }, add: setVariable('values = Array.append(values, 7)') }, ['start -> wait', 'wait -> add', 'add -> wait']);
    const variables = ['values', 'other'].map(name => ({ name, type: 'array:integer', defaultValue: '[1]' }));
    const run = new TestRun({ globalVariables: variables, userPages: [{ name: 'Main', ...flow }] });
    run.start().wait(10);
    const reporter = new Reporter(run.engine);
    const addresses = () => {
        reporter.setFilter(ALL);
        const values = new MessageReader().read(reporter.flush()).filter(([code]) => Number(code) === MessagesToDebugger.MESSAGE_TO_DEBUGGER_VALUE_CHANGED);
        // Filter 0 means that nobody listens until the next call, while the flow goes on adding.
        reporter.setFilter(0);
        return values.map(([, address]) => address);
    };
    // One 7 has been added by now: two elements in `values` and one in `other`.
    expect(addresses()).toHaveLength(3);
    run.wait(10).wait(10);
    const later = addresses();
    // Two more rounds make it four and one. The set has the same size only if no address is used
    // twice.
    expect([later.length, new Set(later).size]).toEqual([5, 5]);
    reporter.setFilter(ALL);
    reporter.flush();
    run.wait(10);
    const own = run.engine.globals.peek(0);
    run.wait(10);
    const grown = new MessageReader().read(reporter.flush()).filter(([code]) => Number(code) === MessagesToDebugger.MESSAGE_TO_DEBUGGER_VALUE_CHANGED);
    // The same array object before and after shows that adding didn't copy it. The first value is
    // the list itself; then come the 1 and the five sevens that were added in 50 milliseconds.
    expect([run.engine.globals.peek(0) === own, grown.map(([, , value]) => value).slice(1)]).toEqual([true, ['1', '7', '7', '7', '7', '7']]);
});

describe('a breakpoint', () => {
    test('holds the engine before its component each time, while somebody debugs', () => {
        const { run, control } = load();
        const positions: unknown[] = [];
        // The breakpoint is on component 2 of flow 0, the assignment, which is reached once per
        // round of the loop.
        control.receive(`${DEBUGGING}3\t0\t2\n${RESUME}`);
        for (let round = 0; round < 3; round++) {
            run.go();
            positions.push([control.isPaused, run.engine.queue.length, run.engine.globals.peek(0)]);
            control.receive(RESUME);
        }
        // Held with `i` at 0 and at 1, each time with the assignment still queued. The third time
        // the loop ends with 2, and nothing is left to hold.
        expect(positions).toEqual([[true, 1, 0], [true, 1, 1], [false, 0, 2]]);
    });

    test('lets those go on who have come to it step by step', () => {
        const { run, control } = load();
        control.receive(`${DEBUGGING}3\t0\t2\n${STEP}${STEP}${RESUME}`);
        run.go();
        // Two steps have led up to the assignment with `i` at 0. Resuming runs it in spite of the
        // breakpoint, which holds again in the next round, at 1.
        expect([control.isPaused, run.engine.globals.peek(0)]).toEqual([true, 1]);
    });

    test.each([
        ['that is disabled', `${DEBUGGING}3\t0\t2\n6\t0\t2\n${RESUME}`],
        ['without a debugger', `3\t0\t2\n${RESUME}`]
    ])('%s holds nothing', (_, messages) => {
        const { run, control } = load();
        control.receive(messages);
        run.go();
        // 2 is the value that ends the loop, so the flow has run through.
        expect(run.engine.globals.peek(0)).toBe(2);
    });
});

test('messages may come in pieces, and a pause holds what is still to do', () => {
    const { run, control } = load();
    // The messages arrive one character at a time. The pause comes before `go`, so resuming has
    // not yet moved anything and `i` stays 0.
    for (const piece of [...`${RESUME}${PAUSE}`]) control.receive(piece);
    run.go();
    expect([control.isPaused, run.engine.globals.peek(0)]).toEqual([true, 0]);
});

test('a run without a debugger tells only what pages need', () => {
    const { run, control, read } = load(0x3781);
    control.receive(RESUME);
    run.go();
    run.engine.stop();
    // This filter leaves out the queue, the values and the logs, although the loop ran to its end.
    // Without a need for them, the engine has no tracer either.
    expect(read()).toEqual(['FLOW_STATE_CREATED 0 0 -1 -1', 'STATE_CHANGED 1', 'STATE_CHANGED 0', 'FLOW_STATE_DESTROYED 0', 'STATE_CHANGED 3']);
    expect(run.engine.tracer).toBeUndefined();
});

test('the text of a log is made only for a debugger that takes logs', () => {
    const { engine } = new TestRun({ userPages: [{ name: 'Main', ...describeFlow({ start: 'Start' }, []) }] });
    const reporter = new Reporter(engine);
    const state = engine.pages.show(0);
    const makeText = vi.fn(() => 'text');
    // 0 has to come first, since the calls of the mock add up over both rounds.
    for (const filter of [0, ALL]) {
        reporter.setFilter(filter);
        engine.log(LogType.INFO, state, engine.getFlow(0)!.components[0]!, makeText);
        expect(makeText).toHaveBeenCalledTimes(filter ? 1 : 0);
    }
});

test('of a queue that grows without an end the debugger knows those that come next', () => {
    const step = setVariable('n = n + 1');
    // `a` and `b` each lead to two components and `c` to one, so more is queued than is taken out.
    const flow = describeFlow({ start: 'Start', a: step, b: step, c: step }, ['start -> a', 'a -> b', 'a -> c', 'b -> c', 'b -> a', 'c -> a']);
    const { engine } = new TestRun({ globalVariables: [{ name: 'n', type: 'integer', defaultValue: '0' }], userPages: [{ name: 'Main', ...flow }] });
    const reporter = new Reporter(engine);
    reporter.setFilter(ALL);
    engine.pages.show(0);
    // Rebuilds the queue as a debugger would, from the messages alone: an added entry goes to the
    // end, a removed one leaves from the front.
    const known: number[] = [];
    // Small and large numbers of steps between flushes; 5000 at once goes far beyond the 200
    // entries that are compared.
    for (const steps of [0, 1, 5, 30, 300, 7, 150, 5000, 1]) {
        engine.runSteps(steps);
        for (const [code, , , , target] of new MessageReader().read(reporter.flush())) {
            if (Number(code) === MessagesToDebugger.MESSAGE_TO_DEBUGGER_ADD_TO_QUEUE) known.push(Number(target));
            if (Number(code) === MessagesToDebugger.MESSAGE_TO_DEBUGGER_REMOVE_FROM_QUEUE) known.shift();
        }
        // The debugger has to know exactly the next 200 entries, or all of them while there are
        // fewer, and in the same order.
        expect(known).toEqual(Array.from(engine.queue.from(0, 200), ({ line }) => line.target.index));
    }
    // Makes sure that the queue really outgrew those 200, so that the limit was put to the test.
    expect(engine.queue.length).toBeGreaterThan(1000);
});
