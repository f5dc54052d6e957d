/*
 * Starts a project from the test data in the simulator's runtime and keeps an array of what its
 * text widgets show. The JSON is changed before it is loaded, so the run begins with the given
 * values. Once the runtime has selected the first page, a MobX reaction fills the array and goes
 * on updating it until the test ends.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { autorun, when } from 'mobx';
import { onTestFinished } from 'vitest';
import '../../../actions/common/register-actions.ts';
import '../../../pages/common/register-pages.ts';
import '../../../widgets/common/register-widgets.ts';
import '../../../flow/common/register-flow-language.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';
import { loadProject } from '../../../project/common/store/project-text.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import { TextDashboardWidget } from '../../../widgets/common/dashboard/text.ts';
import { WasmRuntime } from '../../common/simulator/wasm-runtime.ts';

const EXAMPLES = join(import.meta.dirname, '../../../../tests/data/projects');

/**
 * Runs an example with other values in some of its variables, and answers what its texts show, always as it is now. The name is that of
 * a project among the test data, or a path.
 */
export async function runExample(name: string, values: Record<string, unknown> = {}): Promise<{ texts: string[]; runtime: WasmRuntime }> {
    // A name such as `clock` stands for `clock-dashboard.qel-project` in the folder of examples;
    // one that already has the ending is used as a path.
    const json = JSON.parse(readFileSync(name.endsWith('.qel-project') ? name : join(EXAMPLES, `${name}-dashboard.qel-project`), 'utf8'));
    // Default values are kept as JSON text, so the string `on` is stored with its quotes. Names
    // that match no variable have no effect.
    for (const variable of json.variables.globalVariables) if (variable.name in values) variable.defaultValue = JSON.stringify(values[variable.name]);
    const store = ProjectStore.create({ type: 'project-editor' });
    const project = loadProject(store, json);
    store.setProject(project, undefined);
    const page = project.userPages[0] as Page;
    const runtime = new WasmRuntime(store);
    const texts: string[] = [];
    // Registered before the start, so the runtime is also stopped if the test fails while waiting
    // for the page.
    onTestFinished(() => runtime.stopRuntime(false));
    void runtime.startRuntime(false);
    // The start isn't awaited. What counts is that the page is selected, as its flow state is read
    // next.
    await when(() => runtime.selectedPage === page);
    const flowState = runtime.getFlowState(page)!;
    const context = { flow: page, flowState, dataContext: flowState.dataContext } as unknown as FlowContext;
    const widgets = [...visitObjects(page.components)].filter(object => object instanceof TextDashboardWidget);
    // Runs once at once, so the array is filled before it is returned. Later runs write into the
    // same array, each widget at its own index, so callers should hold on to it and not copy it.
    const stop = autorun(() => widgets.forEach((widget, index) => (texts[index] = String(runtime.evalProperty(context, widget, 'data')))));
    onTestFinished(stop);
    return { texts, runtime };
}
