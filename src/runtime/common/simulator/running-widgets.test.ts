/*
 * Runs small projects in a WasmRuntime and checks what their widgets record, show and assign while
 * the flow goes on. The helper run builds a project with one page, starts it without holding at
 * steps and waits until that page is selected; the test then reads properties through evalProperty
 * or takes the execution state of a component. The run goes on by itself, so results that come
 * later are awaited with when or waitFor, while values that must be right at once are read without
 * a wait. The runtime is shared by the whole module and is stopped after each test.
 */
import { autorun, when } from 'mobx';
import { afterEach, expect, test, vi } from 'vitest';
import '../../../actions/common/register-actions.ts';
import '../../../pages/common/register-pages.ts';
import '../../../widgets/common/register-widgets.ts';
import { describeFlow, setVariable } from '../../../actions/common/testing/describe-flow.ts';
import { registerObjectVariableType } from '../../../flow/common/types/object-variable-types.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { FlowStream, PushedBytes } from '../../../pages/common/running/flow-stream.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { provideProjectFiles } from '../../../project/common/store/project-files.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { ListWidget } from '../../../widgets/common/containers/list.ts';
import type { UserWidgetWidget } from '../../../widgets/common/containers/user-widget.ts';
import { parameterValueName } from '../../../widgets/common/dashboard/embedded-dashboard.ts';
import type { PlotlyLineChartExecutionState } from '../../../widgets/common/figures/line-chart-samples.ts';
import { TerminalExecutionState } from '../../../widgets/common/terminal/terminal.ts';
import { RunningFlowContext } from '../running-flow-context.ts';
import { WasmRuntime } from './wasm-runtime.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

let runtime: WasmRuntime;
afterEach(() => runtime.stopRuntime(false));

/**
 * Goes into a project whose test passes no globalVariables of its own. A test that passes them
 * replaces the whole list and has to name count again if its flow needs it.
 */
const count = { name: 'count', type: 'integer', defaultValue: '0' };

/**
 * The order of the spread matters: variables may replace the global variables or add user widgets
 * and structures, but the page Main comes last and cannot be replaced. The flow in lines uses the
 * keys of components as object IDs, and find looks them up by the same names.
 */
async function run(components: Parameters<typeof describeFlow>[0], lines: string[], variables: Partial<Parameters<typeof openProject>[0]> = {}) {
    const project = openProject({ globalVariables: [count], ...variables, userPages: [{ name: 'Main', ...describeFlow(components, lines) }] });
    runtime = new WasmRuntime(getProjectStore(project));
    const page = project.userPages[0] as Page;
    void runtime.startRuntime(false);
    await when(() => runtime.selectedPage === page && runtime.isRunning);
    // The cast hides a missing component: a misspelt ID gives undefined here and fails only where
    // the result is used.
    const find = (objID: string) => page.components.find(component => component.objID === objID) as Component;
    const flowState = runtime.getFlowState(page)!;
    // Holds just these three fields. A test that has to override the data context or the flow
    // state needs a real RunningFlowContext instead.
    const context = { flow: page, flowState, dataContext: flowState.dataContext } as unknown as FlowContext;
    // A component has no execution state until something has made one, so this waits for it first.
    // For a component that never gets one, the wait ends with the time limit of the test. The type
    // T is taken on trust from the caller.
    const stateOf = async <T>(id: string) => {
        await when(() => flowState.getComponentState(find(id)).executionState !== undefined);
        return flowState.getComponentState(find(id)).executionState as T;
    };
    return { find, context, stateOf };
}

/**
 * Label, value and visible are expressions, not plain text. A fixed label therefore carries its
 * own quotes, as in '"Twice"', while '"Count " + count' is calculated during the run.
 */
const line = (label: string, value: string, visible = 'true') => ({ label, value, visible, color: '#333333' });

test('a line chart records the latest of what comes', async () => {
    const chart = {
        type: 'LineChartWidget',
        xValue: 'value',
        lines: [line('"Twice"', 'value * 2'), line('"Count " + count', 'count', 'count > 2')],
        maxPoints: '3',
        customInputs: [{ name: 'value', type: 'integer' }]
    };
    // This is a step of the flow and hides the variable definition of the same name above; the
    // project still gets that definition from run.
    const count = setVariable('count = count + 1');
    // The loop raises count, sends it to the chart and then asks whether to go on. It sends 1 to 6
    // and ends there, as 6 < 6 is false.
    const { stateOf } = await run(
        { start: 'Start', count, next: { type: 'EvalExpr', expression: 'count' }, more: { type: 'IsTrue', value: 'count < 6' }, chart },
        ['start -> count', 'count -> next', 'next.result -> chart.value', 'next -> more', 'more.True -> count']
    );
    const state = await stateOf<PlotlyLineChartExecutionState>('chart');
    // The samples are read once after this wait, so the first counted update has to cover all six
    // values already.
    await when(() => state.updated > 0);
    // Six values came and maxPoints is 3, so 1 to 3 have dropped out. The sample for 6 is xValue 6
    // with the line values 12 and 6.
    expect(state.values).toEqual([4, 5, 6].map(x => ({ xValue: x, lineValues: [2 * x, x] })));
    // Labels and visibility follow the latest value too: count > 2 was false for 1 and 2, but the
    // second line counts as visible at the end.
    expect([state.labels, state.visible]).toEqual([['Twice', 'Count 6'], [true, true]]);
});

test('a line chart records the first value of a run, but not that there is none yet', async () => {
    const chart = { type: 'LineChartWidget', xValue: '1', lines: [line('"Level"', 'level')], customInputs: [{ name: 'level', type: 'any' }] };
    // The null goes to the chart late and the 5 to the chart early. A null is no sample, so late
    // stays empty instead of starting with a gap.
    const { stateOf } = await run(
        { start: 'Start', none: { type: 'EvalExpr', expression: 'null' }, level: { type: 'EvalExpr', expression: '5' }, early: chart, late: chart },
        ['start -> none', 'none.result -> late.level', 'none -> level', 'level.result -> early.level']
    );
    // The chart that records nothing must still get an execution state, or stateOf would not come
    // back for it.
    const values = async (id: string) => (await stateOf<PlotlyLineChartExecutionState>(id)).values.map(({ lineValues }) => lineValues);
    expect([await values('early'), await values('late')]).toEqual([[[5]], []]);
});

test('a line chart that is emptied before its first value loses none of those after it', async () => {
    const chart = { type: 'LineChartWidget', xValue: 'value', lines: [], customInputs: [{ name: 'value', type: 'integer' }] };
    // The same output of start leads to the reset and into the loop, so the chart is emptied right
    // at the beginning of the count from 1 to 4.
    const { stateOf } = await run(
        { start: 'Start', count: setVariable('count = count + 1'), next: { type: 'EvalExpr', expression: 'count' }, more: { type: 'IsTrue', value: 'count < 4' }, chart },
        ['start -> chart.reset', 'start -> count', 'count -> next', 'next.result -> chart.value', 'next -> more', 'more.True -> count']
    );
    const state = await stateOf<PlotlyLineChartExecutionState>('chart');
    await when(() => state.updated > 0);
    // What is checked is that 2, 3 and 4 arrive complete and in order; the 1 is not among the
    // samples.
    expect(state.values.map(sample => sample.xValue)).toEqual([2, 3, 4]);
});

test('text for a terminal waits until somebody shows it, and each stream is read once', async () => {
    const terminal = { type: 'TerminalWidget', data: 'text', customInputs: [{ name: 'text', type: 'string' }] };
    // The step that sends the text also triggers the clear input of the terminal. The text must
    // nevertheless be there when a view attaches later.
    const { stateOf } = await run({ start: 'Start', text: { type: 'EvalExpr', expression: '"Ready\n"' }, terminal }, ['start -> text', 'text.result -> terminal.text', 'text -> terminal.clear']);
    const state = await stateOf<TerminalExecutionState>('terminal');
    let shown = '';
    // The check follows without a wait, so attach has to hand over the waiting text before it
    // returns.
    const detach = state.attach({ write: text => (shown += text), clear: () => (shown = '') });
    expect(shown).toBe('Ready\n');
    const bytes = new PushedBytes();
    // As a serial port gives it: some devices speak UTF-8, others Latin-1.
    const stream = new FlowStream(bytes, 'characters');
    // Following the same stream twice must not start a second reader, which could show the text
    // doubled or torn apart.
    state.follow(stream);
    state.follow(stream);
    // In UTF-8 the Ω takes two bytes, so the text has four and the cut after three goes through
    // the middle of that character. The decoder has to keep the first half until the second push.
    const [first, second] = [new TextEncoder().encode('5 Ω').slice(0, 3), new TextEncoder().encode('5 Ω').slice(3)];
    bytes.push(first);
    bytes.push(second);
    // This byte alone is not valid UTF-8, but is the degree sign in Latin-1. The stream has to
    // change over without spoiling what it has already read.
    bytes.push(Uint8Array.of(0xb0));
    bytes.end();
    await stream.closed;
    expect(shown).toBe('Ready\n5 Ω°');
    // From here on nobody shows the terminal, so what is written must wait again and must not
    // reach the old view.
    detach();
    state.write('later');
    expect(shown).toBe('Ready\n5 Ω°');
    // This view replaces the text instead of adding to it, so the check sees the last write alone:
    // 'later', not joined to what the first view has already shown.
    state.attach({ write: text => (shown = text), clear() {} });
    expect(shown).toBe('later');
});

test('a dashboard knows the values for the one inside it, and takes values for its own variables', async () => {
    const inner = { type: 'EmbeddedDashboardWidget', dashboard: '"x"', dashboardParameters: [{ name: 'a', value: 'count * 2' }] };
    const { find, context } = await run({ start: 'Start', inner }, []);
    // The value of a parameter is read like any other property, under the name that belongs to its
    // index. With count 0 it is 0 * 2 = 0, and with count 4 it becomes 8.
    const value = () => runtime.evalProperty(context, find('inner'), parameterValueName(0));
    expect(value()).toBe(0);
    expect(runtime.setGlobalVariable('count', 4)).toBe(true);
    await when(() => value() === 8);
    // An unknown name is answered with false and not with an exception.
    expect(runtime.setGlobalVariable('missing', 4)).toBe(false);
});

test('who asks for a value that a view follows gets what holds now, not what the view has last shown', async () => {
    const { find, context } = await run({ start: 'Start', text: { type: 'TextDashboardWidget', data: 'count' } }, []);
    const value = () => runtime.evalProperty(context, find('text'), 'data');
    // The autorun observes the property as a view does. The read after the change has no wait
    // before it, so a value kept for the observer, here 0, would be noticed.
    const stop = autorun(value);
    runtime.setGlobalVariable('count', 4);
    expect(value()).toBe(4);
    stop();
});

test('a user widget of an imported project runs too', async () => {
    const general = { projectVersion: 'v3', projectType: 'dashboard' };
    // The name limit exists in the variables of the library alone, so the text can be calculated
    // only if the widget is evaluated in the project it comes from.
    const reading = { name: 'Reading', isUsedAsUserWidget: true, ...describeFlow({ shown: { type: 'TextDashboardWidget', data: '"Now " + limit' } }) };
    const variables = { globalVariables: [{ name: 'limit', type: 'integer', defaultValue: '7' }], structures: [], enums: [] };
    const files: Record<string, object> = {
        '/lib.qel-project': { settings: { general, build: {} }, variables, userWidgets: [reading] },
        '/main.qel-project': {
            settings: { general: { ...general, imports: [{ projectFilePath: 'lib.qel-project', importAs: 'lib' }] }, build: {} },
            userPages: [{ name: 'Main', ...describeFlow({ user: { type: 'UserWidgetWidget', userWidgetPageName: 'lib.Reading' } }) }],
            userWidgets: [{ name: 'Another', ...describeFlow({}) }]
        }
    };
    // Serves both projects from memory. A path that is not in files gives empty bytes rather than
    // an error, since encoding undefined yields nothing.
    provideProjectFiles({ read: async (path: string) => new TextEncoder().encode(JSON.stringify(files[path])), watch: () => () => {} } as never);
    const store = ProjectStore.create({ type: 'run-tab' });
    await store.openFile('/main.qel-project');
    const [page] = store.project!.userPages as Page[];
    const user = page!.components[0] as UserWidgetWidget;
    runtime = new WasmRuntime(store);
    void runtime.startRuntime(false);
    await when(() => runtime.selectedPage === page && runtime.isRunning);
    // The content of a user widget has a flow state of its own, found below that of the page by
    // the component that shows it. Its expressions need this state and the page of the user widget
    // as their flow.
    const inside = runtime.getFlowState(page!)!.getFlowStateByComponent(user)!;
    const context = { flow: user.userWidgetPage, flowState: inside, dataContext: inside.dataContext } as unknown as FlowContext;
    expect(runtime.evalProperty(context, user.userWidgetPage!.components[0]!, 'data')).toBe('Now 7');
});

test('a user widget in a list shows the item in which it lies, writes into it, and its steps know it', async () => {
    // The property title can be assigned and note cannot. A click goes through a delay before mark
    // writes the title, so the step has to remember its item while it waits. The inner list adds a
    // second level of indexes.
    const row = {
        name: 'Row',
        isUsedAsUserWidget: true,
        ...describeFlow(
            {
                input: { type: 'TextInputWidget', data: 'title', eventHandlers: [{ eventName: 'CLICKED', handlerType: 'flow' }] },
                parts: { type: 'ListWidget', data: '[1, 2]', itemWidget: { type: 'TextDashboardWidget', data: 'title + $indexes[0] + $indexes[1] + note' } },
                wait: { type: 'Delay', milliseconds: '1' },
                mark: setVariable('title = title + "!" + $index')
            },
            ['input.CLICKED -> wait', 'wait -> mark']
        ),
        userProperties: [
            { objID: 'title', id: 'title', name: 'title', type: 'string', assignable: true },
            { objID: 'note', id: 'note', name: 'note', type: 'string' }
        ]
    };
    // Both expressions are evaluated for the item outside the widget. Writing to title therefore
    // writes to names[$index], while note is a calculated text.
    const instance = { type: 'UserWidgetWidget', userWidgetPageName: 'Row', userPropertyValues: { values: { title: 'names[$index]', note: '" of " + names[$index]' } } };
    const { find } = await run({ start: 'Start', list: { type: 'ListWidget', data: 'names', itemWidget: instance } }, [], {
        globalVariables: [{ name: 'names', type: 'array:string', defaultValue: '["a", "b", "c"]' }],
        userWidgets: [row]
    });
    const page = runtime.selectedPage as Page;
    // The list has one item widget for all its rows; what tells the rows apart is the context in
    // which it is evaluated.
    const user = (find('list') as ListWidget).itemWidget as UserWidgetWidget;
    const [input, parts] = user.userWidgetPage!.components as [Component, ListWidget];
    const outside = new RunningFlowContext(runtime, { containerId: '', flow: page, frontFace: true });
    // The index has to be set before the flow state of the user widget is entered, because its
    // properties refer to $index of the surrounding list.
    const itemOf = (index: number) => outside.overrideDataContext({ $index: index, $indexes: [index] }).overrideFlowState(user);
    const show = () => [0, 1, 2].map(index => runtime.evalProperty(itemOf(index), input, 'data'));
    const stop = autorun(show);
    expect(show()).toEqual(['a', 'b', 'c']);
    // The innermost index comes first: this is part 1 within row 2. The text is the title c, then
    // 1, then 2, then the note " of c".
    const partOfLast = itemOf(2).overrideDataContext({ $index: 1, $indexes: [1, 2] });
    expect(runtime.evalProperty(partOfLast, parts.itemWidget!, 'data')).toBe('c12 of c');
    runtime.assignProperty(itemOf(1), input, 'data', 'B');
    // The step adds "!" and the index to the title of row 2, so c becomes c!2. The other rows must
    // stay as they are.
    runtime.executeWidgetAction(itemOf(2), input, 'CLICKED', undefined, 'any');
    await when(() => show()[2] !== 'c');
    expect(show()).toEqual(['a', 'B', 'c!2']);
    // A debugger that comes later looks at all variables, outside of every item.
    runtime.toggleDebugger();
    await when(() => runtime.isDebuggerActive && runtime.isPaused);
    stop();
    // Outside of an item there is no $index for names[$index]. Looking at such a property must not
    // become an error of the run.
    expect(runtime.error).toBeUndefined();
});

// Columns are the place that is bound to the input, what is entered, and what the place reads
// afterwards. Text that is not entirely a number is refused for volts, 2.7 becomes the integer 2,
// and text for a boolean is read without regard to case and outer spaces.
test.each([
    ['volts', '5', 5],
    ['volts', '5x', 1.5],
    ['volts', '5,2', 1.5],
    ['count', 2.7, 2],
    ['isOn', 1, true],
    ['isReady', ' False ', false],
    ['isReady', '0', false],
    ['name', 12, '12'],
    ['limit.high', '7', 7],
    ['levels[1]', '7', 7],
    ['anything', '5', '5'],
    ['isOn ? volts : count + 1', '5', 1]
])('what is entered takes the type of its variable, or nothing changes: %s takes %j', async (place, entered, value) => {
    const field = (name: string, type: string) => ({ name, type });
    const { find, context } = await run({ start: 'Start', input: { type: 'TextInputWidget', data: place } }, [], {
        structures: [{ name: 'Limit', fields: [field('low', 'double'), field('high', 'double')] }],
        globalVariables: [
            count,
            { name: 'volts', type: 'double', defaultValue: '1.5' },
            { name: 'isOn', type: 'boolean', defaultValue: 'false' },
            { name: 'isReady', type: 'boolean', defaultValue: 'true' },
            { name: 'name', type: 'string', defaultValue: '""' },
            { name: 'limit', type: 'struct:Limit', defaultValue: '{low: 1, high: 2}' },
            { name: 'levels', type: 'array:double', defaultValue: '[1, 2]' },
            { name: 'anything', type: 'any', defaultValue: 'null' }
        ]
    });
    const isTaken = runtime.assignProperty(context, find('input'), 'data', entered);
    // The expected 1.5 is the initial value of volts and marks a refused entry. A new row must not
    // expect 1.5 for an entry that is accepted.
    expect([isTaken, runtime.evalProperty(context, find('input'), 'data')]).toEqual([value !== 1.5, value]);
    expect(runtime.isRunning).toBe(true);
});

test.each([
    ['broker = null', 0],
    ['count = 1', 1]
])('the user is asked for an object that no step of the flow makes: %s', async (assignment, times) => {
    // Stands for a user who gives no parameters. It is made anew and registered again for each
    // row, so the calls are counted from zero.
    const editConstructorParams = vi.fn(async () => undefined);
    registerObjectVariableType('Broker', { editConstructorParams, createValue: params => params, destroyValue() {}, valueFieldDescriptions: [] });
    const broker = { name: 'broker', type: 'object:Broker', defaultValue: 'null', persistent: true };
    await run({ start: 'Start', set: setVariable(assignment) }, [], { globalVariables: [count, broker] });
    // A step that assigns broker is enough to keep the question away, even though it assigns null.
    // The count is taken as soon as the page runs.
    expect(editConstructorParams).toHaveBeenCalledTimes(times);
});

test('each key of a barcode scanner runs the flow with its own value, also while the page has much to do', async () => {
    const text = { name: 'text', type: 'string', defaultValue: '""' };
    const onKey = { type: 'OnEvent', event: 'keydown' };
    const append = { ...setVariable('text = text + key'), customInputs: [{ name: 'key', type: 'string' }] };
    const { find, context } = await run({ onKey, append, shown: { type: 'TextInputWidget', data: 'text' } }, ['onKey.event -> append.key', 'onKey -> append'], { globalVariables: [count, text] });
    for (const key of '4012345678901') {
        // Changing another variable before each key gives the run something else to handle between
        // the key events.
        runtime.setGlobalVariable('count', Number(key));
        runtime.onKeyDown(key);
        // The browser hands over what waits one after the other, before anything else.
        await Promise.resolve();
    }
    // All 13 digits must arrive once and in order. If runs shared the value of the latest key,
    // some digits would be missing and others repeated.
    await vi.waitFor(() => expect(runtime.evalProperty(context, find('shown'), 'data')).toBe('4012345678901'));
});
