/*
 * Drives whole flows through the module from the host's side, with values crossing its memory in
 * both directions. The tests share one set of global variables and a helper that builds a page
 * from components and lines, runs it and stops the host afterwards. Since the engine works in
 * slices over time, they wait for logs, messages or a variable before they check what depends on
 * them.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import '../../widgets/common/dashboard/text-input.ts';
import { describeFlow, setVariable } from '../../actions/common/testing/describe-flow.ts';
import { FLOW_EVENT_KEYDOWN } from '../../flow/common/flow-events.ts';
import { openProject } from '../../flow/common/testing/open-project.ts';
import type { ExecuteComponent } from '../../pages/common/running/component-execution.ts';
import { MessagesToDebugger } from '../../engine/common/debugger/protocol.ts';
import { build } from '../../engine/common/testing/run-flow.ts';
import { getValue } from './read-value.ts';
import { ModuleHost } from './testing/module-host.ts';

const variable = (name: string, type: string, defaultValue: string) => ({ name, type, defaultValue });
const variables = [
    variable('count', 'integer', '0'),
    variable('ratio', 'float', '0.1'),
    variable('point', 'struct:Point', '{x: 1}'),
    variable('names', 'array:string', '["a", "b"]'),
    variable('data', 'json', '{list: [1, 2]}')
];
const structures = [{ name: 'Point', fields: [{ name: 'x', type: 'integer' }, { name: 'y', type: 'integer' }] }];
const log = (value: string) => ({ type: 'Log', value });
const logInput = { ...log('x'), customInputs: [{ name: 'x', type: 'string' }] };

type Flow = Parameters<typeof describeFlow>;

interface Surroundings {
    executions?: Record<string, ExecuteComponent>;
    globals?: Record<string, unknown>;
    actions?: object[];
}

function open(components: Flow[0], lines: Flow[1], { executions, globals, actions = [] }: Surroundings = {}) {
    const userPages = [{ name: 'Main', ...describeFlow(components, lines) }];
    const project = openProject({ globalVariables: variables, structures, userPages, actions });
    const host = new ModuleHost(build(project), executions, globals);
    // Two of the tests have already stopped the host themselves by then, so stopping has to work a
    // second time.
    onTestFinished(() => host.stop());
    return host.run();
}

test('a flow begins with the values of its host, and the host reads what became of them', async () => {
    const data = { list: ['same'] };
    const host = open(
        {
            start: 'Start',
            set: setVariable('count = count + point.y', 'names[1] = names[0] + ratio'),
            out: log('names[1] + count + JSON.get(data, "list")[0]')
        },
        ['start -> set', 'set -> out'],
        { globals: { count: 40, point: { x: 0, y: '2' }, names: ['ž', ''], data } }
    );
    // The values of the host replace the defaults, and the text '2' becomes the integer 2: count
    // is 40 + 2 = 42. No global is given for ratio, so it keeps 0.1 and names[1] becomes 'ž0.1'.
    // Joined with 42 and 'same' that gives the line.
    await vi.waitFor(() => expect(host.logs).toEqual(['ž0.142same']));
    const read = () => variables.map(({ name }) => host.getGlobal(name));
    const values = [42, 0.1, { x: 0, y: 2 }, ['ž', 'ž0.1'], data];
    expect(read()).toEqual(values);
    // In the memory a JSON value is only a number that refers to the object, so the very same
    // object must come back, not an equal one.
    expect(host.getGlobal('data')).toBe(data);
    host.stop();
    expect(host.messages.at(-1)).toBe('STATE_CHANGED 3');
    expect(read()).toEqual(values);
});

test('a component of the host finds what it has kept, fails once, and is told when its flow ends', async () => {
    const state = { onDestroy: vi.fn() };
    const host = open(
        { start: 'Start', host: { type: 'DynamicCallAction', action: '"half"', catchError: true }, out: logInput },
        ['start -> host', 'host -> host', 'host.@error -> out.x'],
        {
            executions: {
                // The line from the component to itself runs it twice: the first time it stores
                // its state and goes on, the second time it finds the state and fails.
                DynamicCallActionActionComponent: context => {
                    if (!context.getComponentExecutionState()) {
                        context.setComponentExecutionState(state);
                        return context.propagateValueThroughSeqout();
                    }
                    context.logInfo(String(context.getComponentExecutionState() === state));
                    context.getInputValue('missing');
                    // The missing input has failed this execution already. `HostedEngine.fail`
                    // keeps the first error of an execution, so this text must not reach the log.
                    context.throwError('That is why it goes wrong');
                }
            }
        }
    );
    await vi.waitFor(() => expect(host.logs).toEqual(['true', 'Input "missing" not found']));
    expect(state.onDestroy).not.toHaveBeenCalled();
    host.stop();
    expect(state.onDestroy).toHaveBeenCalledOnce();
});

test('widgets show values, write them and start actions; keys reach the page', async () => {
    const action = {
        objID: 'say',
        name: 'say',
        implementationType: 'flow',
        ...describeFlow({ input: { type: 'Input', name: 'text', inputType: 'string' }, out: logInput }, ['input -> out.x'])
    };
    const widget = { type: 'TextInputWidget', data: 'names[Flow.index()]' };
    const host = open({ widget, event: { type: 'OnEvent', event: 'keydown' }, key: logInput }, ['event.event -> key.x'], { actions: [action] });
    const { module } = host;
    await vi.waitFor(() => expect(host.messages).toContain('PAGE_CHANGED 1'));
    const property = module.assetsMap.flows[0]!.components[0]!.propertyIndexes['data']!;
    const indexes = module._malloc(16);
    const evaluate = (index: number) => {
        // `Flow.index()` reads the first of these four integers. HEAP32 counts in steps of four
        // bytes, hence the shift of the address.
        module.HEAP32.set([index, 0, 0, 0], indexes >> 2);
        const address = module._evalProperty(0, 0, property, indexes, true);
        return address && getValue(module, address).value;
    };
    expect([evaluate(0), evaluate(1)]).toEqual(['a', 'b']);
    // The last evaluation left index 1 in the memory, so this writes names[1] and leaves names[0]
    // alone.
    host.lend('B', 'string', value => module._assignProperty(0, 0, property, indexes, value));
    expect(host.getGlobal('names')).toEqual(['a', 'B']);
    // With -1 in place of a component, the third argument is the flow index of an action, and the
    // value arrives at that action's input.
    host.lend('pressed', 'string', value => module._propagateValue(0, -1, module.assetsMap.actionFlowIndexes['say']!, value));
    host.lend('F5', 'string', value => module._onEvent(0, FLOW_EVENT_KEYDOWN, value));
    await vi.waitFor(() => expect(host.logs).toEqual(['pressed', 'F5']));
});

test('the debugger holds the engine, and hears what it has asked for', async () => {
    // The flow leads back into itself and never ends, so count would keep growing in each main
    // loop unless the debugger holds the engine.
    const host = open({ start: 'Start', set: setVariable('count = count + 1') }, ['start -> set', 'set -> set']);
    await vi.waitFor(() => expect(host.getGlobal('count')).toBeGreaterThan(0));
    host.tellDebugger('1\n');
    const count = host.getGlobal('count') as number;
    host.module._mainLoop();
    expect(host.getGlobal('count')).toBe(count);
    // The filter has one bit for each type of message, at the position of the type's number; here
    // only changes of state pass.
    host.module._setDebuggerMessageSubsciptionFilter(1 << MessagesToDebugger.MESSAGE_TO_DEBUGGER_STATE_CHANGED);
    host.messages.length = 0;
    host.tellDebugger('2\n');
    host.module._mainLoop();
    // A single step adds exactly 1 although the flow is a loop, and the state changes to 2 and
    // then back to 1.
    expect([host.getGlobal('count'), host.messages]).toEqual([count + 1, ['STATE_CHANGED 2', 'STATE_CHANGED 1']]);
});
