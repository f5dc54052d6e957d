/*
 * Checks that an imported project keeps using its own structures when the main project has a
 * structure of the same name. Both projects are built as objects, served from memory as JSON and
 * opened through a ProjectStore, once with an import name and once without. The page calls an
 * action of the library with a record, and a text widget then shows one number calculated in the
 * library and one in the main project. Each field has its own decimal place there, so a wrong
 * digit tells which one went astray.
 */
import { when } from 'mobx';
import { expect, test, vi } from 'vitest';
import '../../../actions/common/register-actions.ts';
import '../../../flow/common/register-flow-language.ts';
import '../../../pages/common/register-pages.ts';
import '../../../widgets/common/register-widgets.ts';
import { describeFlow, setVariable } from '../../../actions/common/testing/describe-flow.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { provideProjectFiles } from '../../../project/common/store/project-files.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import { WasmRuntime } from './wasm-runtime.ts';

/**
 * Serves for global variables and for fields of structures alike. The default is an expression, so
 * a structure needs one such as '{x: 3}'.
 */
const typed = (name: string, type: string, defaultValue = '0') => ({ name, type, defaultValue });

/** What each of the projects calls "P" is another structure. */
test.each([
    ['lib', 'lib.'],
    [undefined, '']
])('flows of an imported project calculate with its own structures, imported as %s', async (importAs, prefix) => {
    const general = { projectVersion: 'v3', projectType: 'dashboard' };
    // Gives 100 * 3 + 10 * 2 + 5 = 325, from the default of point, the value made here and the
    // record passed in. It reads given, so keep has to run before it. Setting point.y to 7 is seen
    // later by the sum of the page.
    const steps = setVariable('inside = 100 * point.x + 10 * Flow.makeValue("P", {x: 1, y: 2}).y + given.x', 'point.y = 7');
    const value = { type: 'Input', name: 'value', inputType: 'struct:P' };
    const keep = { ...setVariable('given = value'), customInputs: [{ name: 'value', type: 'struct:P' }] };
    const lines = ['value -> keep.value', 'start -> keep', 'keep -> steps', 'steps -> end'];
    const act = { name: 'act', implementationType: 'flow', ...describeFlow({ start: 'Start', value, keep, steps, end: 'End' }, lines) };
    // This P has y and x, while the P of the main project has just q. Mixing them up would lose
    // fields or read the wrong ones.
    const library = {
        globalVariables: [typed('point', 'struct:P', '{x: 3}'), typed('given', 'struct:P', '{}'), typed('inside', 'integer')],
        structures: [{ name: 'P', fields: [typed('y', 'integer'), typed('x', 'integer')] }],
        enums: []
    };
    // The prefix stands before all names taken from the library. Without an import name it is
    // empty, and JSON leaves the undefined importAs out.
    const call = { type: 'CallAction', action: `${prefix}act`, userPropertyValues: { values: {} } };
    // Has the fields of both structures. The library must take x = 5 from it, not the 9 that
    // stands first.
    const record = { type: 'EvalExpr', expression: '{q: 9, x: 5, y: 6}' };
    const text = { type: 'TextWidget', data: `${prefix}inside + ", " + sum` };
    const main = {
        globalVariables: [typed('own', 'struct:P', '{q: 1}'), typed('sum', 'integer')],
        structures: [{ name: 'P', fields: [typed('q', 'integer')] }],
        enums: []
    };
    const files: Record<string, object> = {
        '/lib.qel-project': { settings: { general, build: {} }, variables: library, actions: [act] },
        '/main.qel-project': {
            settings: { general: { ...general, imports: [{ projectFilePath: 'lib.qel-project', importAs }] }, build: {} },
            variables: main,
            userPages: [
                {
                    name: 'Main',
                    ...describeFlow({ start: 'Start', record, call, text, sum: setVariable(`sum = own.q + 10 * ${prefix}point.x + 100 * ${prefix}point.y`) }, [
                        'start -> record',
                        'record.result -> call.value',
                        'record -> call',
                        'call -> sum'
                    ])
                }
            ]
        }
    };
    provideProjectFiles({ read: async (path: string) => new TextEncoder().encode(JSON.stringify(files[path])), watch: () => () => {} } as never);
    const store = ProjectStore.create({ type: 'run-tab' });
    await store.openFile('/main.qel-project');
    const runtime = new WasmRuntime(store);
    void runtime.startRuntime(false);
    const [page] = store.project!.userPages as Page[];
    await when(() => runtime.selectedPage === page && runtime.isRunning);
    const flowState = runtime.getFlowState(page!)!;
    const context = { flow: page, flowState, dataContext: flowState.dataContext } as unknown as FlowContext;
    const shown = page!.components.find(({ objID }) => objID === 'text')!;
    // The second number is own.q + 10 * point.x + 100 * point.y = 1 + 30 + 700 = 731. It needs the
    // 7 that the action has written, so the sum comes after the call.
    await vi.waitFor(() => expect(runtime.evalProperty(context, shown, 'data')).toBe('325, 731'));
    runtime.stopRuntime(false);
});
