/*
 * Runs small projects in a real engine and checks what a text widget then has as its data. One
 * test takes a constant that a flow passes on, the other default values of global variables. The
 * latter first evaluates its expression without a run, so editor and engine must agree on one
 * expected result. Both end in expectShown, which starts a runtime, waits for the page and then
 * reads the property again and again. The imports without names are there for their side effects.
 */
import { when } from 'mobx';
import { expect, test, vi } from 'vitest';
import '../../../actions/common/register-actions.ts';
import '../../../pages/common/register-pages.ts';
import '../../../widgets/common/register-widgets.ts';
import { describeFlow } from '../../../actions/common/testing/describe-flow.ts';
import { DataContext } from '../../../flow/common/data-context.ts';
import { evalExpression } from '../../../flow/common/expression/expression.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { WasmRuntime } from './wasm-runtime.ts';

/** Runs the project until the widget has the value as its data. */
async function expectShown(project: Project, widgetId: string, expected: unknown): Promise<void> {
    const runtime = new WasmRuntime(getProjectStore(project));
    const page = project.userPages[0] as Page;
    void runtime.startRuntime(false);
    // The start isn't awaited, so the flow state is asked for only once the page is selected and
    // running.
    await when(() => runtime.selectedPage === page && runtime.isRunning);
    const flowState = runtime.getFlowState(page)!;
    const context = { flow: page, flowState, dataContext: flowState.dataContext } as unknown as FlowContext;
    const widget = page.components.find(({ objID }) => objID === widgetId)!;
    const read = () => runtime.evalProperty(context, widget, 'data');
    // The first value may come before the flow has passed on the constant, so reading goes on
    // until it matches or waitFor gives up.
    await vi.waitFor(() => expect(read()).toBe(expected));
    runtime.stopRuntime(false);
}

test('a constant step gives the number that stands in JSON', async () => {
    const text = { type: 'TextWidget', data: 'JSON.stringify(value)', customInputs: [{ name: 'value', type: 'json' }] };
    // Nothing is connected to this one. Were its value taken for that of "one", the text would be
    // {"secret":42} instead of 1.
    const other = { type: 'Constant', value: 'JSON({"secret": 42})' };
    const project = openProject({
        userPages: [{ name: 'Main', ...describeFlow({ other, one: { type: 'Constant', value: 'JSON(1)' }, text }, ['one.value -> text.value']) }]
    });
    await expectShown(project, 'text', '1');
});

// The results tell the types apart: a date written as text must count as a number, since adding
// 1000 and taking the value away leaves 1000, and the integer 3 halved gives 1.5, not 1.
test.each([
    ['json', 'JSON(1)', 'JSON.stringify(value)', '1'],
    ['json', 'JSON({"a": 5})', 'JSON.stringify(value)', '{"a":5}'],
    ['date', '"2027-01-31"', 'value > Date.make(2020, 1, 1)', true],
    ['date', '"2027-01-31"', 'value + 1000 - value', 1000],
    ['boolean', '1', '"" + value', 'true'],
    ['integer', '3', '"" + value / 2', '1.5']
])('the editor shows what a run has: %s %s', async (type, defaultValue, expression, expected) => {
    // The variable "first" stands before the tested one, so a mix-up of the two would show.
    const project = openProject({
        globalVariables: [
            { name: 'first', type: 'json', defaultValue: 'JSON({"secret": 42})' },
            { name: 'value', type, defaultValue }
        ],
        userPages: [{ name: 'Main', ...describeFlow({ text: { type: 'TextWidget', data: expression } }) }]
    });
    const store = getProjectStore(project);
    const [page] = project.userPages as Page[];
    const [text] = page!.components;
    expect(evalExpression({ dataContext: new DataContext(project), projectStore: store }, text, expression)).toBe(expected);

    await expectShown(project, text!.objID, expected);
});
