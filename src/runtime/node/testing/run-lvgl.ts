/*
 * Describes LVGL pages in a short form and runs them in the simulator's runtime for the length of
 * a test. `describeScreen` turns widgets and flow lines into the JSON of a page, and `runLvgl`
 * takes such pages, opens a project with them and waits until the runtime has settled. What it
 * answers reaches into the module's memory, so tests can look up widgets by name and read their
 * texts.
 */
import { when } from 'mobx';
import { onTestFinished } from 'vitest';
import '../../../actions/common/register-actions.ts';
import '../../../pages/common/register-pages.ts';
import '../../../lvgl-widgets/common/register-lvgl-widgets.ts';
import { describeFlow } from '../../../actions/common/testing/describe-flow.ts';
import { getOutput, openProject } from '../../../flow/common/testing/open-project.ts';
import type { LvglDisplay } from '../../common/lvgl/lvgl-display.ts';
import { findClass } from '../../../project/common/model/class-registry.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { WasmRuntime } from '../../common/simulator/wasm-runtime.ts';
import './provide-lvgl.ts';

type Widgets = Record<string, { type: string; [property: string]: unknown }>;

/** The JSON of a page whose widgets are called by their keys, which also name their objects. */
export function describeScreen(name: string, widgets: Widgets, ...[steps = {}, lines = []]: Partial<Parameters<typeof describeFlow>>) {
    // The type is the middle part of a class name: `Label` becomes `LVGLLabelWidget`, which must
    // be registered. Later spreads win, so a widget starts from its class defaults, gets a place
    // of 100 × 40 at the corner, and may replace any of it with its own properties.
    const children = Object.entries(widgets).map(([identifier, { type, ...rest }]) => {
        const className = `LVGL${type}Widget`;
        const place = { left: 0, top: 0, width: 100, height: 40, leftUnit: 'px', topUnit: 'px', widthUnit: 'px', heightUnit: 'px' };
        return { ...findClass(className)!.classInfo.defaultValue, objID: identifier, identifier, type: className, ...place, customInputs: [], customOutputs: [], ...rest };
    });
    const screen = { type: 'LVGLScreenWidget', width: 200, height: 100, children };
    // The screen joins the steps of the flow under a key made of the page's name, such as
    // `Main-screen`, so the lines can refer to it like the other steps.
    return { name, left: 0, top: 0, width: 200, height: 100, ...describeFlow({ [`${name}-screen`]: screen, ...steps }, lines) };
}

/** Runs an LVGL project of 200 × 100 pixels, and answers how to look at it and how to use it. */
export async function runLvgl(userPages: object[], { general = {}, ...parts }: Partial<Parameters<typeof openProject>[0]> = {}) {
    const settings = { displayWidth: 200, displayHeight: 100, lvglVersion: '9.2.2', ...general };
    const project = openProject({ projectType: 'lvgl', flowSupport: true, general: settings, userPages, ...parts });
    const runtime = new WasmRuntime(getProjectStore(project));
    // The store has to know its runtime as well; making one with the store isn't relied on for
    // that.
    getProjectStore(project).runtime = runtime;
    onTestFinished(() => runtime.stopRuntime(false));
    await runtime.startRuntime(false);
    // Goes on when the runtime runs or has stopped. Stopping counts too, as a failed start would
    // otherwise leave the test waiting until it times out.
    await when(() => !runtime.isPaused && !runtime.isSingleStep && (runtime.isRunning || runtime.isStopped));
    // Without a display there is nothing to look at, so the test fails here with the runtime's
    // error and all that the output says.
    if (!runtime.display) throw new Error([runtime.error, ...getOutput(project).map(({ text }) => text)].join('\n'));
    const { display } = runtime;
    const { module, pages } = display.engine as LvglDisplay;
    const find = (name: string) => pages.findObjectByName(name);
    const textAt = (address: number) => new TextDecoder().decode(module.HEAPU8.slice(address, module.HEAPU8.indexOf(0, address)));
    // `textOf` asks LVGL for the text of a label, so the name must be that of a label that exists.
    return { project, runtime, display, module, pages, find, textAt, textOf: (name: string) => textAt(module._lv_label_get_text!(find(name))) };
}
