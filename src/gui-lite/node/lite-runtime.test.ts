/*
 * Runs a small project in the WebAssembly runtime and steers it as a user would, with clicks, a
 * breakpoint, single steps and the debugger switch. Each test calls open, which sets the shared
 * runtime, then starts it and waits with "when" until the logs or the pause it expects are there.
 * A click counts only after see has found a full picture.
 */
import { when } from 'mobx';
import { getOutput } from '../../flow/common/testing/open-project.ts';
import { afterEach, expect, test, vi } from 'vitest';
import { getProjectStore } from '../../project/common/store/get-project-store.ts';
import { getQueueTaskLabel } from '../../runtime/common/logs/log-items.ts';
import { QelGuiLiteWasmRuntime } from '../common/run/lite-runtime.ts';
import { openLiteProject } from './testing/lite-programs.ts';
import { makeLiteProject } from './testing/sample-project.ts';

let runtime: QelGuiLiteWasmRuntime;
// This also follows the test whose build fails, so stopping has to work for a runtime that never
// got to run.
afterEach(() => runtime.stopRuntime(false));

/**
 * The data is an expression for the button, so a test can pass one that the device can't compute.
 * Start logs once; a click runs add and then log, so the first one takes count from 7 to 8 and
 * logs "8".
 */
function open(data = 'count') {
    const button = { type: 'Button', data, width: 128, height: 64, eventHandlers: [{ eventName: 'CLICKED', handlerType: 'flow' }] };
    const add = { type: 'SetVariable', entries: [{ variable: 'count', value: 'count + 1' }] };
    const project = openLiteProject(
        makeLiteProject({
            variables: { globalVariables: [{ name: 'count', type: 'integer', defaultValue: '7' }] },
            pages: [{ name: 'Main', widgets: { button }, actions: { start: { type: 'Start' }, first: { type: 'Log', value: '"started"' }, add, log: { type: 'Log', value: 'count' } }, lines: ['start -> first', 'button.CLICKED -> add', 'add -> log'] }]
        })
    );
    runtime = new QelGuiLiteWasmRuntime(getProjectStore(project));
    return project;
}

const logs = () => runtime.logs.logs.map(({ label }) => label);
const waiting = () => runtime.queue.map(task => getQueueTaskLabel(task));
/** Who doesn't see the page yet presses nothing there. */
const see = () => vi.waitFor(() => expect(runtime.display!.lastScreen).toHaveLength(128 * 64 * 4));
/**
 * There is no await between the two calls, so no timer can run a tick between press and release.
 */
const click = () => {
    for (const pressed of [true, false]) runtime.display!.point({ x: 20, y: 20, pressed });
};

test('a project runs as on its device, and stops where the user wants', async () => {
    const project = open();
    const find = (name: string) => project.userPages[0]!.components.find(({ objID }) => objID === `Main ${name}`)!;
    await runtime.startRuntime(false);
    await see();
    // A press and a release that come together are two.
    click();
    await when(() => logs().length === 2 && runtime.dataContext.get('count') === 8);
    expect(logs()).toEqual(['started', '8']);

    const isBreakpoint = (component: unknown) => component === find('log');
    // Set while the project runs, the breakpoint has to work for the next click without a new
    // start. The object has just the one method that the runtime asks here.
    getProjectStore(project).uiStateStore = { isBreakpointEnabledForComponent: isBreakpoint } as never;
    click();
    await when(() => runtime.isPaused);
    // The pause comes before the component with the breakpoint: add has already made count 9,
    // while log still waits in the queue.
    expect([waiting(), runtime.isDebuggerActive, runtime.dataContext.get('count')]).toEqual([['Main / SetVariable ➝ Log'], true, 9]);
    runtime.resume();
    await when(() => logs().length === 3);
    expect([runtime.isPaused, runtime.queue.length]).toEqual([false, 0]);
});

test('the debugger takes one component after the other', async () => {
    open();
    await runtime.startRuntime(true);
    await when(() => runtime.isPaused);
    // Started with the debugger, the runtime stops before the first component, so nothing is
    // logged yet.
    expect([waiting(), logs()]).toEqual([['Main / Start ➝ Log'], []]);
    // One step runs just the waiting Log. The click then adds a new task, at which the runtime
    // pauses again.
    runtime.runSingleStep();
    await when(() => logs().length === 1);
    await see();
    click();
    await when(() => runtime.isPaused);
    expect(waiting()).toEqual(['Main / Button@CLICKED ➝ SetVariable']);
    // Switching the debugger off lets the waiting SetVariable and the Log after it run without
    // further steps.
    runtime.toggleDebugger();
    await when(() => logs().length === 2);
    expect(runtime.isDebuggerActive).toBe(false);
});

test('a project that its device could not run does not run here', async () => {
    const project = open('Math.sin(count)');
    await runtime.startRuntime(false);
    // The reason is found in the output of the project, while the runtime itself tells only that
    // the build failed.
    expect([runtime.error, ...getOutput(project).map(({ text }) => text)]).toEqual(['Build error', 'The device has no function Math.sin']);
});
