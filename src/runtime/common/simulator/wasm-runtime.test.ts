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
