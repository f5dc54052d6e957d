/*
 * Draws the page of sample widgets twice, once straight from the project document and once through
 * the engine that runs the built image, and compares the pixels under each widget. A second test
 * follows one native variable from its default to the value that a touch gives it. Both tests
 * change the parsed JSON before it goes into a store, start a runtime on that store and reach the
 * engine through the runtime's display. Both call showFrame before they read what a new frame
 * holds.
 */
import { readFileSync } from 'node:fs';
import { when } from 'mobx';
import { expect, onTestFinished, test } from 'vitest';
import '../../actions/common/register-actions.ts';
import { WIDGET_TYPE_LINE_CHART } from '../../flow/common/component-type-ids.ts';
import { DataContext } from '../../flow/common/data-context.ts';
import '../../flow/common/register-flow-language.ts';
import '../../pages/common/register-pages.ts';
import '../../widgets/common/register-widgets.ts';
import type { DeviceDisplay } from '../../engine/common/display/device-display.ts';
import { getChartPoints } from '../../engine/common/display/widgets/line-chart.ts';
import { getDrawnStyle } from '../../pages/common/device-drawing/from-project.ts';
import { drawBackground, setProject } from '../../pages/common/device-drawing/qel-gui-draw.ts';
import { Surface } from '../../pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../pages/common/components/flow-context.ts';
import { loadProject } from '../../project/common/store/project-text.ts';
import { ProjectStore } from '../../project/common/store/project-store.ts';
import { DeviceWidget } from '../../widgets/common/device/device-widget.ts';
import { getSampleValues } from '../../widgets/common/device/line-chart.ts';
import { RunningFlowContext } from '../common/running-flow-context.ts';
import { WasmRuntime } from '../common/simulator/wasm-runtime.ts';

/** All widgets of devices, with the values that the editor has for samples. */
function openExample(): ProjectStore {
    const json = JSON.parse(readFileSync('tests/data/projects/widgets-firmware.qel-project', 'utf8'));
    // Some lines are drawn in colours that only the device rounds.
    json.settings.general.colorBpp = '32';
    // Pages inside others are no pictures of widgets.
    json.variables.globalVariables.find(({ name }: { name: string }) => name === 'shownPage').defaultValue = '""';
    const samples: Record<string, object> = {
        BarGraphWidget: { max: '99', line1Data: '33', line2Data: '33' },
        RollerWidget: { text: '""' }
    };
    // The samples are keyed by widget type. For a type without an entry Object.assign gets
    // undefined and changes nothing, so that widget keeps what the file says.
    for (const widget of json.userPages[0].components) Object.assign(widget, samples[widget.type]);
    const store = ProjectStore.create({ type: 'project-editor' });
    store.setProject(loadProject(store, json), undefined);
    return store;
}

test('each widget looks the same from the document and from the image', async () => {
    const store = openExample();
    const runtime = new WasmRuntime(store);
    // Registered before the start, so the runtime is stopped even if the start or an expectation
    // throws.
    onTestFinished(() => runtime.stopRuntime(false));
    await runtime.startRuntime(false);
    // Without an effect, when returns a promise, which resolves once the page and its flow state
    // are both there. The `!` after selectedPage below rests on this.
    await when(() => Boolean(runtime.selectedPage && runtime.getFlowState(runtime.selectedPage)));
    const [page, display] = [runtime.selectedPage!, runtime.display!];
    const { width, height, widgets } = page;

    const fromDocument = new Surface(width, height);
    // drawBackground takes no project as an argument, so the project is set before the first
    // drawing.
    setProject(store.project);
    drawBackground(fromDocument, 0, 0, width, height, getDrawnStyle(page.styleObject!), true);
    const context = new RunningFlowContext(runtime, { containerId: '', flow: page, frontFace: true });
    // Only dataContext is filled in behind the cast; anything else read from this context would be
    // undefined.
    const inEditor = { dataContext: new DataContext(store.project!) } as FlowContext;
    for (const widget of widgets as DeviceWidget[]) {
        // Inside the loop these width and height hide those of the page.
        const { left, top, width, height, type } = widget;
        widget.draw(fromDocument.part(left, top, width, height), type === 'LineChartEmbeddedWidget' ? inEditor : context);
    }

    // The editor shows samples of what a chart will collect.
    const { engine } = display.engine as DeviceDisplay;
    const chart = engine.getFlow(0)!.components.find(({ data }) => data.type === WIDGET_TYPE_LINE_CHART)!;
    const values = [getSampleValues(0), getSampleValues(1)];
    // Both pictures must plot the same numbers, so the samples go into the object that
    // getChartPoints returns before the compared frame is drawn. The places are the indexes 0, 1,
    // 2 and so on.
    Object.assign(getChartPoints(engine.pages.shown!, chart), { places: values[0]!.map((_, index) => index), values, version: 1 });
    display.showFrame(false);
    const fromImage = new Surface(width, height, display.lastScreen);
    const different = widgets.filter(({ left, top, width, height }) => {
        // Goes row by row: in a widget that is 10 wide, 23 is x 3 and y 2, moved by left and top.
        const pixelsOf = (surface: Surface) => Array.from({ length: width * height }, (_, at) => surface.getPixel(left + (at % width), top + Math.floor(at / width)));
        return String(pixelsOf(fromDocument)) !== String(pixelsOf(fromImage));
    });
    // A list of types instead of a count, so that a failure names the widgets that differ.
    expect(different.map(({ type }) => type)).toEqual([]);
    expect(runtime.logs.logs.map(({ label }) => label)).toEqual([]);
});

test('variables that the program of a device keeps begin as the project says, and widgets change them', async () => {
    const json = JSON.parse(readFileSync('tests/data/projects/widgets-firmware.qel-project', 'utf8'));
    Object.assign(json.variables.globalVariables.find(({ name }: { name: string }) => name === 'level'), { native: true, id: 2 });
    const store = ProjectStore.create({ type: 'project-editor' });
    store.setProject(loadProject(store, json), undefined);
    const runtime = new WasmRuntime(store);
    onTestFinished(() => runtime.stopRuntime(false));
    await runtime.startRuntime(false);
    const { engine } = runtime.display!.engine as DeviceDisplay;
    // The engine's globals are looked up by the index from the built asset map, not by the id
    // given above.
    const level = runtime.runMap.assetMap.globalVariables.find(({ name }) => name === 'level')!.index;
    expect(engine.globals.get(level)).toBe(33);
    runtime.display!.showFrame(false);
    // The slider.
    for (const pressed of [true, false]) runtime.display!.point({ x: 553, y: 438, pressed });
    runtime.display!.showFrame(false);
    // Press and release at one point of the slider take the value from 33 to 50.
    expect(engine.globals.get(level)).toBe(50);
});
