/*
 * Opens a copy of each example project, expects its checks to find nothing, then runs it in the
 * simulator on a clock that the test moves. While it runs, an `autorun` evaluates the properties
 * of the widgets, the dashboard buttons are clicked one after the other, and a display, if there
 * is one, is pressed at a hundred places. Faults are gathered from three sides: the runtime's
 * error, its logs, and the error dialogs that `open` collects in `reports`.
 */
import { cpSync, mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, dirname, join } from 'node:path';
import { autorun } from 'mobx';
import { expect, onTestFinished, test, vi } from 'vitest';
import { type FlowInstruments, provideFlowInstruments } from '../../actions/common/instruments/instrument-value.ts';
import { getComponentProperties } from '../../flow/common/flow-properties.ts';
import { ButtonDashboardWidget } from '../../widgets/common/dashboard/button.ts';
import { evalProperty } from '../../pages/common/drawing/property-values.ts';
import { Widget } from '../../pages/common/widgets/widget.ts';
import { backgroundCheck } from '../../project/common/checks/background-check.ts';
import { provideProjectDialogs } from '../../project/common/dialogs/project-dialogs.ts';
import { eachMessage } from '../../project/common/model/message.ts';
import { Section } from '../../project/common/messages/output-sections.ts';
import { visitObjects } from '../../project/common/model/visit-objects.ts';
import { initProjectEditor } from '../../project/common/project-editor.ts';
import { provideProjectFiles } from '../../project/common/store/project-files.ts';
import { ProjectStore } from '../../project/common/store/project-store.ts';
import { nodeProjectFiles } from '../../project/node/project-files.ts';
import { RunningFlowContext } from '../common/running-flow-context.ts';
import { WasmRuntime } from '../common/simulator/wasm-runtime.ts';
import './testing/provide-lvgl.ts';
import { openOutsidePage } from './testing/run-outside.ts';

const EXAMPLES = join(import.meta.dirname, '../../../resources/projects/examples');
/**
 * The paths are relative to `EXAMPLES` and keep their subfolders. They serve as names of the
 * tests, and `open` splits them into folder and file.
 */
const examples = readdirSync(EXAMPLES, { recursive: true, encoding: 'utf8' }).filter(path => path.endsWith('.qel-project'));

/** From here on time passes only as the test says: a minute of an example takes a moment. Files and messages take the time that they need. */
function holdTime(): void {
    // `setImmediate` is missing from this list on purpose: `pass` waits on it, and would never
    // return if it were held as well.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date', 'performance'] });
    onTestFinished(() => void vi.useRealTimers());
}

async function pass(seconds: number): Promise<void> {
    // Twenty steps of 50 ms make a second, so `pass(0.1)` takes two steps and `pass(15)` three
    // hundred.
    for (let i = 0; i < seconds * 20; i++) {
        vi.advanceTimersByTime(50);
        // Gives the real event loop a turn after each step, so that promises and finished file
        // operations can go on before the clock moves again.
        await new Promise(resolve => setImmediate(resolve));
    }
}

/** Opens a copy, as a user would have it, and answers it with what is reported about it. */
async function open(example: string): Promise<{ store: ProjectStore; reports: string[] }> {
    const folder = mkdtempSync(join(tmpdir(), 'example-'));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    // The whole folder is copied, so that files beside the project are found, and whatever a run
    // writes there leaves the example as it was.
    cpSync(join(EXAMPLES, dirname(example)), folder, { recursive: true });
    const reports: string[] = [];
    // Files and dialogs have to be provided before `openFile` below, so that errors on opening
    // land in `reports` as well.
    provideProjectFiles(nodeProjectFiles);
    provideProjectDialogs({ error: text => void reports.push(text) });
    await initProjectEditor();
    const store = ProjectStore.create({ type: 'project-editor' });
    await store.openFile(join(folder, basename(example)));
    return { store, reports };
}

test.each(examples)('%s has no faults and runs without an error, whatever is pressed', async example => {
    openOutsidePage();
    // The user looks at the list of instruments, and takes none.
    provideFlowInstruments({ find: () => undefined, choose: async () => undefined } as unknown as FlowInstruments);
    const { store, reports } = await open(example);
    await backgroundCheck(store);
    expect([...eachMessage(store.outputSectionsStore.getSection(Section.CHECKS).messages.messages)].map(({ text }) => text)).toEqual([]);

    // Opening and checking above still used real time. From here a timer fires just when `pass`
    // moves the clock, so the waits below go through it.
    holdTime();
    const runtime = new WasmRuntime(store);
    onTestFinished(() => runtime.stopRuntime(false));
    void runtime.startRuntime(false);
    while (!runtime.selectedPage) await pass(0.1);
    const page = runtime.selectedPage!;
    // No list stands around the page here, so widgets that read `$index` are evaluated as the
    // first item.
    const context = new RunningFlowContext(runtime, { containerId: '', flow: page, frontFace: true }).overrideDataContext({ $index: 0, $indexes: [0] });
    const widgets = [...visitObjects(page.components)].filter(object => object instanceof Widget);
    // As views do, which show all that widgets say.
    const follow = autorun(() => {
        for (const widget of widgets) for (const { name } of getComponentProperties(widget)) evalProperty(context, widget, name as keyof Widget);
    });
    // Ends the `autorun`, which would otherwise evaluate again whenever something it has read
    // changes.
    onTestFinished(follow);
    await pass(5);
    for (const button of widgets.filter(widget => widget instanceof ButtonDashboardWidget)) {
        // A button may have no handler to give. One that it gives gets an event with
        // `stopPropagation` alone.
        button.onClick(context)?.({ stopPropagation() {} });
        await pass(15);
    }
    const { display } = runtime;
    // Walks over a grid of ten by ten, row by row, and presses the middle of each cell. On a
    // display of 800 by 480, `at` 37 is column 7 and row 3, thus x 600 and y 168. Projects without
    // a display skip the loop.
    for (let at = 0; display && at < 100; at++) {
        const place = { x: ((at % 10) + 0.5) * (display.width / 10), y: (Math.floor(at / 10) + 0.5) * (display.height / 10) };
        display.point({ ...place, pressed: true });
        // The press has to last for some steps of the clock, and the longer pause after the
        // release lets the program react before the next one.
        await pass(0.1);
        display.point({ ...place, pressed: false });
        await pass(0.4);
    }
    expect(runtime.error).toBeUndefined();
    // Other types of log entries are allowed, since an example may log something of its own.
    expect(runtime.logs.logs.filter(({ type }) => type === 'error' || type === 'fatal').map(({ label }) => label)).toEqual([]);
    expect(reports).toEqual([]);
});
