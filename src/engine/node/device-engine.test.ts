/*
 * Replays on the device engine what the imported editor tests ran. Each test starts with an empty
 * list in recordedRuns; when it ends, the runs found there are rebuilt as LVGL projects, carried
 * out with the same calls and compared in errors, logs and variables. Since the comparison sits in
 * a hook, a difference fails the very test that recorded the run.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { describeFlow } from '../../actions/common/testing/describe-flow.ts';
import { openProject } from '../../flow/common/testing/open-project.ts';
import '../../lvgl-widgets/common/register-lvgl-widgets.ts';
import { toText } from '../../flow/common/expression/dynamic-values.ts';
import { getJSON, loadProject } from '../../project/common/store/project-text.ts';
import { ProjectStore } from '../../project/common/store/project-store.ts';
import { build, type RecordedRun, recordedRuns } from '../common/testing/run-flow.ts';
import { DeviceEngine } from './testing/device-engine.ts';

/* Every flow of the tests below runs a second time: in the engine for devices, which must do the same. */

const device = await DeviceEngine.compile();
// Any text from the compiler stops the file here, before a test is registered.
expect(device.warnings).toBe('');

beforeEach(() => {
    recordedRuns.list = [];
});

/** They drive the engine by hand. */
const BY_HAND = ['leaves time for everything else'];

afterEach(({ task }) => {
    if (!BY_HAND.includes(task.name)) for (const recorded of recordedRuns.list ?? []) compare(recorded);
});

/** Devices with LVGL have other pages and events, and no host. */
const NOT_ON_DEVICES = /"type": "(OnEvent|ShowPage|DynamicCallAction)/;
/** Each engine has limits of its own. */
const LIMIT = /\d[\d,]* (times|steps)/;

/** The same project for a device with LVGL. */
function buildForDevice(json: string): Uint8Array {
    // Parsing the text gives a project of its own, so the new settings don't reach the store of
    // the recorded run.
    const project = JSON.parse(json);
    Object.assign(project.settings.general, { projectType: 'lvgl', flowSupport: true });
    const store = ProjectStore.create({ type: 'project-editor' });
    const loaded = loadProject(store, project);
    store.setProject(loaded, undefined);
    return build(loaded).image;
}

function compare({ calls, run }: RecordedRun): void {
    const project = getJSON(run.built.store);
    // The pattern has no closing quote, so it also matches types that merely begin with these
    // names.
    if (calls.length === 0 || NOT_ON_DEVICES.test(project)) return;
    const image = buildForDevice(project);
    const { logs, error, variables, blocks, failures } = device.run(image, calls);
    const expected = run.recorder.error?.message;
    expect(blocks).toBe(0);
    // Something needs memory in every flow.
    expect(failures).toBeGreaterThan(0);
    // Only the number goes: "100 steps" and "5,000 steps" both become "steps".
    expect(error?.replace(LIMIT, '$1')).toBe(expected?.replace(LIMIT, '$1'));
    // At a limit each engine has come a different way, so logs and variables are compared only
    // without one.
    if (!LIMIT.test(expected ?? '')) expect({ logs, variables }).toEqual({ logs: run.logs, variables: run.globals.map(toText) });
}

test('an image without what this engine reads is not run', () => {
    const { image } = build(openProject({ projectType: 'lvgl', flowSupport: true, userPages: [{ name: 'Main', ...describeFlow({ start: 'Start', log: { type: 'Log', value: '"ran"' } }, ['start -> log']) }] }));
    expect(device.run(image, ['start']).logs).toEqual(['ran']);
    // The same image has just run, so this one byte alone decides.
    image[7] = 0;
    expect(device.run(image, ['start'])).toMatchObject({ logs: [], error: 'This is no built project of a version that can be run' });
});

test('a user widget inside itself has no flow', () => {
    const widget = { type: 'LVGLUserWidgetWidget', userWidgetPageName: 'Part' };
    const part = { name: 'Part', isUsedAsUserWidget: true, ...describeFlow({ start: 'Start', log: { type: 'Log', value: '"part"' }, widget }, ['start -> log']) };
    const { image } = build(openProject({ projectType: 'lvgl', flowSupport: true, userPages: [{ name: 'Main', ...describeFlow({ widget }, []) }], userWidgets: [part] }));
    // The log has "part" once: the inner copy adds no second line.
    expect(device.run(image, ['start'])).toMatchObject({ logs: ['part'], blocks: 0 });
});

// Importing registers these tests here, within reach of the hooks above.
await import('../common/run/engine.test.ts');
await import('../common/components/components.test.ts');
await import('../common/run/growing-lists.test.ts');
