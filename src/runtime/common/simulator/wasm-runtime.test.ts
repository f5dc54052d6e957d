import { autorun, when } from 'mobx';
import { afterEach, expect, test } from 'vitest';
import '../../../actions/common/register-actions.ts';
import '../../../pages/common/register-pages.ts';
import '../../../widgets/common/register-widgets.ts';
import { describeFlow, setVariable } from '../../../actions/common/testing/describe-flow.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import type { FlowContext } from '../../../pages/common/drawing/flow-context.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { WasmRuntime } from './wasm-runtime.ts';

let runtime: WasmRuntime;
afterEach(() => runtime.stopRuntime(false));

function open(components: Parameters<typeof describeFlow>[0], lines: string[], more: object = {}) {
    const project = openProject({
        globalVariables: [{ name: 'count', type: 'integer', defaultValue: '0' }],
        userPages: [{ name: 'Main', ...describeFlow(components, lines) }],
        ...more
    });
    runtime = new WasmRuntime(project._store!);
    const page = project.userPages[0] as Page;
    const find = (objID: string) => page.components.find(component => component.objID === objID) as Component;
    return { project, page, find };
}

/** What a view works with that shows the running page. */
const contextOf = (page: Page) => {
    const flowState = runtime.getFlowState(page)!;
    return { flow: page, flowState, dataContext: flowState.dataContext } as unknown as FlowContext;
};

const text = { type: 'TextDashboardWidget', data: '"Count: " + count', eventHandlers: [{ eventName: 'CLICKED', handlerType: 'flow' }] };

test('a project runs, and its widgets show and change what the flow computes', async () => {
    const { page, find } = open({ start: 'Start', set: setVariable('count = 5'), text, add: setVariable('count = count + 1') }, [
        'start -> set',
        'text.CLICKED -> add'
    ]);
    void runtime.startRuntime(false);
    await when(() => runtime.selectedPage === page && runtime.isRunning);
    const context = contextOf(page);
    const shown: unknown[] = [];
    const stop = autorun(() => shown.push(runtime.evalProperty(context, find('text'), 'data')));
    await when(() => runtime.evalProperty(context, find('text'), 'data') === 'Count: 5');
    runtime.executeWidgetAction(context, find('text'), 'CLICKED', undefined, 'any');
    await when(() => runtime.evalProperty(context, find('text'), 'data') === 'Count: 6');
    stop();
    expect(shown.at(-1)).toBe('Count: 6');
    expect(runtime.logs.logs).toEqual([]);
});

test('a run stops at breakpoints and goes on step by step, over and out of actions', async () => {
    const callee = { name: 'Twice', ...describeFlow({ begin: 'Start', first: setVariable('count = 1'), second: setVariable('count = 2'), end: 'End' }, ['begin -> first', 'first -> second', 'second -> end']) };
    const { find } = open({ start: 'Start', call: { type: 'CallAction', action: 'Twice' }, after: setVariable('count = 9') }, ['start -> call', 'call -> after'], {
        actions: [callee]
    });
    void runtime.startRuntime(true);
    const next = () => runtime.queue[0]?.component.objID;
    const goTo = (id: string) => when(() => runtime.isPaused && next() === id);
    await goTo('start');
    runtime.onBreakpointAdded(find('call'));
    runtime.resume();
    await goTo('call');
    runtime.runSingleStep('step-into');
    await goTo('begin');
    runtime.runSingleStep('step-into');
    await goTo('first');
    expect(runtime.flowStates[0]!.flowStates[0]!.component).toBe(find('call'));
    runtime.runSingleStep('step-out');
    await goTo('after');
    expect(runtime.dataContext.get('count')).toBe(2);
    expect(runtime.flowStates[0]!.flowStates[0]!.isFinished).toBe(true);
});

test('stepping over a call takes all of its steps', async () => {
    const callee = { name: 'Once', ...describeFlow({ begin: 'Start', set: setVariable('count = 1'), end: 'End' }, ['begin -> set', 'set -> end']) };
    open({ start: 'Start', call: { type: 'CallAction', action: 'Once' }, after: setVariable('count = 9') }, ['start -> call', 'call -> after'], { actions: [callee] });
    void runtime.startRuntime(true);
    const goTo = (id: string) => when(() => runtime.isPaused && runtime.queue[0]?.component.objID === id);
    await goTo('start');
    runtime.runSingleStep('step-into');
    await goTo('call');
    runtime.runSingleStep('step-over');
    await goTo('after');
    expect(runtime.dataContext.get('count')).toBe(1);
});

test('a failing flow ends the run and names the component', async () => {
    open({ start: 'Start', fail: { type: 'Error', message: '"No voltage"' } }, ['start -> fail']);
    void runtime.startRuntime(false);
    await when(() => runtime.isStopped);
    expect(runtime.error).toBe('No voltage');
    expect(runtime.logs.logs.map(({ label }) => label)).toEqual(['Execution error in Error: No voltage']);
});

test('a project with build errors goes back to the editor', async () => {
    open({ start: 'Start', set: setVariable('count = nothing') }, ['start -> set']);
    let hasLeft = false;
    runtime.leave = () => (hasLeft = true);
    await runtime.startRuntime(false);
    expect([hasLeft, runtime.error]).toEqual([true, 'Build error']);
});

test('persistent variables go on from where the last run has left them', async () => {
    const variable = { name: 'count', type: 'integer', defaultValue: '0', persistent: true };
    const { project } = open({ start: 'Start', set: setVariable('count = count + 1') }, ['start -> set'], { globalVariables: [variable] });
    const values = new Map<string, unknown>([['count', 41]]);
    project._store!.runtimeSettings = {
        getVariableValue: ({ fullName }) => values.get(fullName),
        setVariableValue: ({ fullName }, value) => void values.set(fullName, value),
        save: async () => {}
    };
    void runtime.startRuntime(false);
    await when(() => runtime.dataContext.get('count') === 42);
    await runtime.stopRuntime(false);
    expect(values.get('count')).toBe(42);
});
