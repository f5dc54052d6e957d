/*
 * Runs small flows in a WasmRuntime and checks the run itself: stepping and breakpoints, calls of
 * actions, errors, what is kept for later runs and what is still done at the end. The helper open
 * builds a project and its runtime but starts nothing; a test starts it with false to let it run
 * freely or with true to have it held at steps. As the run goes on by itself, tests wait for an
 * observable state, such as the component at the head of the queue, before they act or check. The
 * runtime is shared by the module and is stopped after each test.
 */
import { autorun, when } from 'mobx';
import { afterEach, expect, test, vi } from 'vitest';
import '../../../actions/common/register-actions.ts';
import '../../../pages/common/register-pages.ts';
import '../../../widgets/common/register-widgets.ts';
import { describeFlow, setVariable } from '../../../actions/common/testing/describe-flow.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { provideProjectFiles } from '../../../project/common/store/project-files.ts';
import { getQueueTaskLabel } from '../logs/log-items.ts';
import { packDebugInfo, recordDebugInfo, unpackDebugInfo } from '../recorded/debug-info.ts';
import { prepareEndOfRuns, RunModes } from '../run-modes.ts';
import { getLastingKey } from '../../../project/common/project/lasting-keys.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { RuntimeSettings } from '../settings/runtime-settings.ts';
import { WasmRuntime } from './wasm-runtime.ts';

/**
 * Each call of open replaces it, and afterEach ends just the latest one. A test that opens several
 * projects has to stop the earlier runs itself. Stopping again after a test has done so must be
 * harmless.
 */
let runtime: WasmRuntime;
afterEach(() => runtime.stopRuntime(false));

/**
 * What is in more comes last and replaces whole entries: with its own globalVariables, the default
 * count is gone unless it is listed again.
 */
function open(components: Parameters<typeof describeFlow>[0], lines: string[], more: object = {}) {
    const project = openProject({
        globalVariables: [{ name: 'count', type: 'integer', defaultValue: '0' }],
        userPages: [{ name: 'Main', ...describeFlow(components, lines) }],
        ...more
    });
    runtime = new WasmRuntime(getProjectStore(project));
    const page = project.userPages[0] as Page;
    const find = (objID: string) => page.components.find(component => component.objID === objID) as Component;
    return { project, page, find };
}

/** What a view works with that shows the running page. */
const contextOf = (page: Page) => {
    // Can be used only once the run has a flow state for the page, so tests wait for the selected
    // page first.
    const flowState = runtime.getFlowState(page)!;
    return { flow: page, flowState, dataContext: flowState.dataContext } as unknown as FlowContext;
};

/** Waits until the run is held at this component. */
const goTo = (id: string) => when(() => runtime.isPaused && runtime.queue[0]?.component.objID === id);

/** Starts a run that is held at each step, and goes on until the call in it is over. */
async function stepOverCall(): Promise<void> {
    // Relies on the flow having components named start, call and after in this order. The wait for
    // after shows that no step within the call held the run on the way.
    void runtime.startRuntime(true);
    await goTo('start');
    runtime.runSingleStep('step-into');
    await goTo('call');
    runtime.runSingleStep('step-over');
    await goTo('after');
}

/**
 * The handler of type flow gives the widget an output, so that tests can wire text.CLICKED to a
 * step. Tests that do not need it leave it unconnected.
 */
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
    // Keeps the property observed for the whole test, as a view would. How many values come before
    // the last is left open, so just the last one is checked.
    const stop = autorun(() => shown.push(runtime.evalProperty(context, find('text'), 'data')));
    await when(() => runtime.evalProperty(context, find('text'), 'data') === 'Count: 5');
    runtime.executeWidgetAction(context, find('text'), 'CLICKED', undefined, 'any');
    await when(() => runtime.evalProperty(context, find('text'), 'data') === 'Count: 6');
    stop();
    expect(shown.at(-1)).toBe('Count: 6');
    // A run that is not debugged writes no entries for its steps; compare the list in the test
    // about stepping over a call.
    expect(runtime.logs.logs).toEqual([]);
});

test('what flows into a widget is there for its expressions, and a flow can be told which widget it is', async () => {
    const source = { type: 'TextWidget', customInputs: [{ name: 'unit', type: 'any' }], data: 'unit', outputWidgetHandle: true };
    const receiver = { type: 'TextWidget', customInputs: [{ name: 'who', type: 'widget' }], data: '"Widget " + who' };
    // The flow has no Start: the constant sends its value by itself, and the widget sends its
    // handle.
    const { page, find } = open({ unit: { type: 'Constant', value: '"V"' }, source, receiver }, ['unit.value -> source.unit', 'source.@widget -> receiver.who']);
    void runtime.startRuntime(false);
    await when(() => runtime.selectedPage === page && runtime.isRunning);
    const isShown = (id: string, text: string) => when(() => runtime.evalProperty(contextOf(page), find(id), 'data') === text);
    await Promise.all([isShown('source', 'V'), isShown('receiver', 'Widget 1')]);
    expect(runtime.logs.logs).toEqual([]);
});

test('a run stops at breakpoints and goes on step by step, over and out of actions', async () => {
    const callee = { name: 'Twice', ...describeFlow({ begin: 'Start', first: setVariable('count = 1'), second: setVariable('count = 2'), end: 'End' }, ['begin -> first', 'first -> second', 'second -> end']) };
    const { find } = open({ start: 'Start', call: { type: 'CallAction', action: 'Twice' }, after: setVariable('count = 9') }, ['start -> call', 'call -> after'], {
        actions: [callee]
    });
    void runtime.startRuntime(true);
    await goTo('start');
    // The run is held at start when the breakpoint is set, so resume carries out start and is held
    // again before call.
    runtime.onBreakpointAdded(find('call'));
    runtime.resume();
    await goTo('call');
    runtime.runSingleStep('step-into');
    await goTo('begin');
    runtime.runSingleStep('step-into');
    await goTo('first');
    // Flow states form a tree: the first one belongs to the page, and the one below it to the
    // action, tied to the component that called it.
    expect(runtime.flowStates[0]!.flowStates[0]!.component).toBe(find('call'));
    // The rest of the action, with count = 1, count = 2 and its end, is carried out without a
    // hold. The run then waits before after, so count is 2 and not yet 9.
    runtime.runSingleStep('step-out');
    await goTo('after');
    expect(runtime.dataContext.get('count')).toBe(2);
    // The state of a call stays in the tree when the call is over and is only marked as finished,
    // so its values can still be looked at.
    expect(runtime.flowStates[0]!.flowStates[0]!.isFinished).toBe(true);
});

test('breakpoints hold nobody who has left the debugger', async () => {
    const { find } = open({ start: 'Start', set: setVariable('count = 1'), after: setVariable('count = 2') }, ['start -> set', 'set -> after']);
    void runtime.startRuntime(true);
    await goTo('start');
    runtime.onBreakpointAdded(find('after'));
    // Leaving the debugger also releases the run that is held at start; there is no resume. That
    // count reaches 2 shows that the breakpoint at after was passed.
    runtime.toggleDebugger();
    await when(() => runtime.dataContext.get('count') === 2);
});

test('an action that is called by its name gets its parameters in their types', async () => {
    // The input and the variable taken have the type any, so neither would change the number. The
    // Input component of the action is the one place that says integer.
    const take = { ...setVariable('taken = n'), customInputs: [{ name: 'n', type: 'any' }] };
    const action = { name: 'Take', implementationType: 'flow', ...describeFlow({ begin: 'Start', in: { type: 'Input', name: 'n', inputType: 'integer' }, take }, ['in -> take.n', 'begin -> take']) };
    const call = { type: 'DynamicCallAction', action: '"Take"', customInputs: [{ name: 'n', type: 'any' }] };
    open({ start: 'Start', half: { type: 'EvalExpr', expression: '7 / 2' }, call }, ['start -> half', 'half.result -> call.n', 'half -> call'], {
        actions: [action],
        globalVariables: [{ name: 'taken', type: 'any', defaultValue: 'null', persistent: true }]
    });
    void runtime.startRuntime(false);
    // The variable starts as null, so any other value means that the action has run. The 3.5 from
    // 7 / 2 must arrive as 3.
    await when(() => runtime.dataContext.get('taken') !== null);
    expect(runtime.dataContext.get('taken')).toBe(3);
});

test('stepping over a call takes all of its steps', async () => {
    const callee = { name: 'Once', implementationType: 'flow', ...describeFlow({ begin: 'Start', set: setVariable('count = 1'), end: 'End' }, ['begin -> set', 'set -> end']) };
    const shown = { type: 'Log', value: 'value', customInputs: [{ name: 'value', type: 'any' }] };
    open({ start: 'Start', call: { type: 'CallAction', action: 'Once' }, after: { type: 'Constant', value: '5' }, shown }, ['start -> call', 'call -> after', 'after.value -> shown.value'], { actions: [callee] });
    await stepOverCall();
    expect(runtime.dataContext.get('count')).toBe(1);
    runtime.runSingleStep('step-into');
    // The run is held before the Log component is carried out, so its own message is not yet in
    // the list below.
    await goTo('shown');
    // Steps within the call are logged although the run was not held at them. Each entry names the
    // path of flows and the way from one component to the next, and the last one shows the value
    // sent to the input of the Log component.
    expect(runtime.logs.logs.map(({ label }) => label)).toEqual([
        'Execute component: Main (0) / Start',
        'Execute component: Main (0) / Start ➝ Once',
        'Action start: Once',
        'Execute component: Main (0) / Once (1) / Start',
        'Execute component: Main (0) / Once (1) / Start ➝ SetVariable',
        'Execute component: Main (0) / Once (1) / SetVariable ➝ End',
        'Action end: Once',
        'Execute component: Main (0) / Once ➝ Constant',
        'Output value from [5] to [Log/value]: 5'
    ]);
});

test('stepping over a call goes on when that has waited', async () => {
    // The delay lets the action outlast the moment in which it was called. Stepping over has to
    // remember its goal during that time and still be held at after.
    const callee = { name: 'Wait', implementationType: 'flow', ...describeFlow({ begin: 'Start', wait: { type: 'Delay', milliseconds: '5' }, set: setVariable('count = 1'), end: 'End' }, ['begin -> wait', 'wait -> set', 'set -> end']) };
    open({ start: 'Start', call: { type: 'CallAction', action: 'Wait' }, after: setVariable('count = 9') }, ['start -> call', 'call -> after'], { actions: [callee] });
    await stepOverCall();
    expect(runtime.dataContext.get('count')).toBe(1);
});

test.each(['at once', 'from within'])('a call that has ended shows its last values, run %s', async how => {
    const localVariables = [{ name: 'loc', type: 'integer', defaultValue: '7' }];
    // The action has no End, so it counts as finished when it has nothing left to do.
    const callee = { name: 'Add', implementationType: 'flow', ...describeFlow({ begin: 'Start', add: setVariable('loc = loc + 1') }, ['begin -> add'], localVariables) };
    open({ start: 'Start', call: { type: 'CallAction', action: 'Add' } }, ['start -> call'], { actions: [callee] });
    void runtime.startRuntime(true);
    await goTo('start');
    // For the first row the list is empty and resume starts from the page. For the second the run
    // is led into the action first and resumes at its last step.
    for (const step of how === 'at once' ? [] : ['call', 'begin', 'add']) {
        runtime.runSingleStep('step-into');
        await goTo(step);
    }
    runtime.resume();
    // The state of the call may not exist yet in the first row, hence the optional access.
    await when(() => runtime.flowStates[0]!.flowStates[0]?.isFinished === true);
    // The local variable went from 7 to 8 and must still be readable after the call has ended.
    expect(runtime.flowStates[0]!.flowStates[0]!.dataContext.get('loc')).toBe(8);
});

test('a failing flow ends the run and names the component; its page stays as it was', async () => {
    const { page, find } = open({ text, start: 'Start', set: setVariable('count = 5'), fail: { type: 'Error', message: '"No voltage"' } }, [
        'start -> set',
        'set -> fail'
    ]);
    void runtime.startRuntime(false);
    // Waits for the page alone: the flow fails soon after it starts, so the moment in which
    // isRunning is true could be missed.
    await when(() => runtime.selectedPage === page);
    const shown = () => runtime.evalProperty(contextOf(page), find('text'), 'data');
    const stop = autorun(shown);
    await when(() => runtime.isStopped);
    stop();
    // Read after the run has stopped and without an observer, so the flow state of the page has to
    // outlive the run with count at 5.
    expect(shown()).toBe('Count: 5');
    expect(runtime.error).toBe('No voltage');
    expect(runtime.logs.logs.map(({ label }) => label)).toEqual(['Execution error in Error: No voltage']);
});

test('a project with build errors goes back to the editor', async () => {
    // No variable is called nothing, so the project does not build.
    open({ start: 'Start', set: setVariable('count = nothing') }, ['start -> set']);
    let hasLeft = false;
    // Has to be replaced before the start, because a failed build leaves during startRuntime. The
    // promise can be awaited here, as no run follows.
    runtime.leave = () => (hasLeft = true);
    await runtime.startRuntime(false);
    expect([hasLeft, runtime.error]).toEqual([true, 'Build error']);
});

test('persistent variables go on from where the last run has left them', async () => {
    // Lives longer than the projects opened below, so it is the one thing that carries values from
    // one run to the next.
    const files = new Map<string, string>();
    provideProjectFiles({
        read: async path => new TextEncoder().encode(files.get(path)),
        write: async (path, data) => void files.set(path, data as string),
        exists: async path => files.has(path),
        fetch: async () => new Uint8Array()
    });
    const globalVariables = [
        { name: 'count', type: 'integer', defaultValue: '0', persistent: true },
        { name: 'time', type: 'date', defaultValue: 'Date.fromString("2024-05-05")', persistent: true }
    ];
    // Opens a new project and a new runtime for each run, so count can reach the expected number
    // only through the settings file: the flow always adds 1 to what it finds.
    const count = async (expected: number) => {
        const { project } = open({ start: 'Start', set: setVariable('count = count + 1') }, ['start -> set'], { globalVariables });
        // The settings file is named after the path of the project, which is why the project needs
        // one here.
        getProjectStore(project).filePath = '/counter.qel-project';
        getProjectStore(project).runtimeSettings = new RuntimeSettings(getProjectStore(project));
        void runtime.startRuntime(false);
        await when(() => runtime.dataContext.get('count') === expected);
        // The date is kept as text in the file and has to come back as a Date in the second run.
        expect(runtime.dataContext.get('time')).toBeInstanceOf(Date);
        // It is kept before the run ends too.
        await vi.waitFor(() => expect(files.get('/counter.qel-project-runtime-settings')).toContain(`"${getLastingKey(project.allGlobalVariables[0]!)}": ${expected}`));
        // Waits for the end, so that the next run finds the finished file. The next open would
        // also replace the runtime and lose hold of this one.
        await runtime.stopRuntime(false);
    };
    await count(1);
    await count(2);
    // Cuts the JSON short, as a write that broke off would. The next run must start from the
    // default again, so it is expected to reach 1 and not 3.
    files.set('/counter.qel-project-runtime-settings', '{"__persist');
    vi.spyOn(console, 'warn').mockImplementationOnce(() => {});
    await count(1);
    // The unreadable content is not thrown away but put beside the settings under a second name.
    expect([...files.keys()]).toEqual(['/counter.qel-project-runtime-settings', '/counter.qel-project-runtime-settings-damaged']);
});

test('what a page does when it closes is done when its run ends too', async () => {
    const close = { type: 'OnEvent', event: 'page_close' };
    const wait = { type: 'Delay', milliseconds: '20' };
    // The step again triggers itself every 5 ms, so this flow never comes to rest by itself.
    // Ending the run must stop that loop and still carry out close, the delay and off.
    const { page } = open(
        { start: 'Start', again: { ...wait, milliseconds: '5' }, close, wait, off: setVariable('count = 7') },
        ['start -> again', 'again -> again', 'close -> wait', 'wait -> off'],
        { globalVariables: [{ name: 'count', type: 'integer', defaultValue: '0', persistent: true }] }
    );
    void runtime.startRuntime(false);
    await when(() => runtime.selectedPage === page && runtime.isRunning);
    // The promise must settle only after the steps for the closing page are done, including the 20
    // ms of the delay; count is read right after it.
    await runtime.stopRuntime(false);
    expect(runtime.dataContext.get('count')).toBe(7);
});

test('a window that closes waits for a run that was ended just before', async () => {
    const close = { type: 'OnEvent', event: 'page_close' };
    const { project } = open({ start: 'Start', set: setVariable('count = 1'), close, wait: { type: 'Delay', milliseconds: '100' }, off: setVariable('count = 7') }, ['start -> set', 'close -> wait', 'wait -> off'], {
        globalVariables: [{ name: 'count', type: 'integer', defaultValue: '0', persistent: true }]
    });
    const modes = new RunModes(getProjectStore(project));
    modes.onSetRuntimeMode();
    // RunModes makes its own runtime. The one from open was never started, so the variable is
    // changed over for the checks and for afterEach.
    runtime = modes.runtime as WasmRuntime;
    await when(() => runtime.dataContext.get('count') === 1);
    // Not awaited, so the end is still under way when the next line asks for it. With 100 ms of
    // delay in the closing steps, count is 7 only if prepareEndOfRuns waits for them.
    void modes.unmount();
    await prepareEndOfRuns();
    expect(runtime.dataContext.get('count')).toBe(7);
});

test('a run that is held leaves everything safe too, without the steps that were held', async () => {
    const { find } = open(
        { start: 'Start', on: setVariable('count = 1'), held: setVariable('other = 1'), close: { type: 'OnEvent', event: 'page_close' }, off: setVariable('count = count + 6') },
        ['start -> on', 'on -> held', 'close -> off'],
        { globalVariables: ['count', 'other'].map(name => ({ name, type: 'integer', defaultValue: '0', persistent: true })) }
    );
    void runtime.startRuntime(true);
    await when(() => runtime.isPaused && runtime.queue.length > 0);
    // The second breakpoint lies on a step of page_close. The ending run must not be held there,
    // or stopRuntime would wait for somebody to resume.
    for (const id of ['held', 'off']) runtime.onBreakpointAdded(find(id));
    runtime.resume();
    await goTo('held');
    await runtime.stopRuntime(false);
    // The 7 is 1 from on and 6 from off, so both ran once. The variable other stays 0, because the
    // step held at the breakpoint is dropped.
    expect(['count', 'other'].map(name => runtime.dataContext.get(name))).toEqual([7, 0]);
});

test('a run that an error ends leaves everything safe, and tells the first error', async () => {
    // The message is an expression, so JSON.stringify puts quotes around it and makes it a text
    // literal.
    const fail = (message: string) => ({ type: 'Error', message: JSON.stringify(message) });
    // The long delay shows whether the run waits for its closing steps before it reports that it
    // has stopped.
    const atEnd = { close: { type: 'OnEvent', event: 'page_close' }, wait: { type: 'Delay', milliseconds: '300' }, off: setVariable('count = 7') };
    open(
        { start: 'Start', fail: fail('silent'), ...atEnd, another: fail('also silent') },
        ['start -> fail', 'close -> wait', 'wait -> off', 'off -> another'],
        { globalVariables: [{ name: 'count', type: 'integer', defaultValue: '0', persistent: true }] }
    );
    void runtime.startRuntime(false);
    // Becomes true only after the closing steps: count is read directly afterwards and must be 7.
    // The second failure, which follows off, must not replace the first message.
    await when(() => runtime.isStopped);
    expect([runtime.dataContext.get('count'), runtime.error]).toEqual([7, 'silent']);
});

test('flows keep settings for later runs, but not under names that the project uses itself', async () => {
    // Key and value are both expressions, so a text key carries its own quotes.
    const write = (key: string, value: string) => ({ type: 'WriteSettings', key, value });
    const { project } = open(
        {
            start: 'Start',
            write: write('" level "', '{low: 1}'),
            read: { type: 'ReadSetting', key: '"level"' },
            use: { ...setVariable('count = level.low'), customInputs: [{ name: 'level', type: 'any' }] },
            steal: write('"__persistentVariables"', '0')
        },
        ['start -> write', 'write -> read', 'read.value -> use.level', 'read -> use', 'use -> steal']
    );
    // Has to be in place before the start, as the flow reads and writes its settings through the
    // store.
    getProjectStore(project).runtimeSettings = new RuntimeSettings(getProjectStore(project));
    void runtime.startRuntime(false);
    await when(() => runtime.isStopped);
    expect(runtime.error).toBe('Invalid key property');
    // The spaces around the key are gone, and for that reason ReadSetting finds the value under
    // "level". The refused name has left no trace.
    expect(getProjectStore(project).runtimeSettings?.settings).toEqual({ level: { low: 1 } });
});

test('an action that calls itself without an end is named, and leaves a run that can still be looked at', async () => {
    // The same call serves on the page and within the action, so the page starts a chain in which
    // Again calls itself.
    const call = { type: 'CallAction', action: 'Again' };
    const again = { name: 'Again', implementationType: 'flow', ...describeFlow({ start: 'Start', call }, ['start -> call']) };
    const { page } = open({ start: 'Start', call }, ['start -> call'], { actions: [again] });
    void runtime.startRuntime(true);
    await when(() => runtime.isPaused);
    runtime.resume();
    await when(() => runtime.error !== undefined);
    expect(runtime.error).toContain('The action has called itself 10,000 times without an end');
    expect(runtime.getFlowState(page)!.flow).toBe(page);
    // The states are walked from the page inwards, so the last one is the innermost call.
    const deepest = [...runtime.eachFlowState()].at(-1)!;
    expect(deepest.flow).not.toBe(page);
    // The path would name thousands of calls; the label leaves out its beginning and keeps the
    // end.
    expect(getQueueTaskLabel({ id: 1, flowState: deepest, component: deepest.component! })).toMatch(/^… \/ Again/);
    // Recording, packing and unpacking have to cope with this depth of nested flow states.
    expect(unpackDebugInfo(packDebugInfo(recordDebugInfo(runtime))).error).toBe(runtime.error);
});

test('a run is shown in the first theme or in the one that a flow has chosen, and leaves the editor that of its user', async () => {
    const steps = { start: 'Start', dark: { type: 'SetColorTheme', theme: '"Dark"' }, unknown: { type: 'SetColorTheme', theme: '"Sepia"' } };
    const { project } = open(steps, ['start -> dark', 'dark -> unknown'], { themes: ['Default', 'Light', 'Dark'].map(name => ({ name, colors: [] })) });
    const store = getProjectStore(project);
    // Light is the choice of the user in the editor. It is not the first theme, so the list below
    // can tell the two apart.
    store.selectedTheme = project.themes[1];
    const shown: unknown[] = [];
    // A theme that is not set is recorded as the first one.
    const stop = autorun(() => shown.push(store.currentTheme?.name ?? 'the first one'));
    const modes = new RunModes(store);
    modes.onSetRuntimeMode();
    // The four are Light from the editor, the first one when the run begins, Dark from the first
    // step and the first one again for the unknown name Sepia. Leaving the run earlier could miss
    // the last of these.
    await expect.poll(() => shown.length).toBe(4);
    await modes.unmount();
    stop();
    expect(shown).toEqual(['Light', 'the first one', 'Dark', 'the first one', 'Light']);
});
