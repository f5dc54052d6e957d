import { describeFlow, setVariable } from '../../src/actions/common/testing/describe-flow.ts';
import { systemClock } from '../../src/engine/common/run/clock.ts';
import { TestRun } from '../../src/engine/common/testing/run-flow.ts';
import { DeviceEngine } from '../../src/engine/node/testing/device-engine.ts';
import { openProject } from '../../src/flow/common/testing/open-project.ts';
import '../../src/lvgl-widgets/common/register-lvgl-widgets.ts';

export const name = 'Flow engine for devices, on this computer';

const LAPS = 1_000_000;
const STEPS_IN_LAP = 3;

/** A loop through one Evaluate and one SetVariable, and a text that a screen shows. */
function load(): TestRun {
    const flow = describeFlow(
        {
            start: 'Start',
            loop: { type: 'Loop', variable: 'i', from: '1', to: `${LAPS}`, step: '1', version: 1 },
            evaluate: { type: 'EvalExpr', expression: 'i * 2 + offset' },
            set: { ...setVariable('sum = x / 3'), customInputs: [{ name: 'x', type: 'any' }] },
            shown: { type: 'Log', value: '"Sum " + sum + " of " + i' }
        },
        ['start -> loop.start', 'loop -> evaluate', 'evaluate.result -> set.x', 'evaluate -> set', 'set -> loop.next']
    );
    const globalVariables = ['i', 'offset', 'sum'].map(name => ({ name, type: name === 'sum' ? 'double' : 'integer', defaultValue: '1' }));
    const run = new TestRun(openProject({ projectType: 'lvgl', flowSupport: true, globalVariables, userPages: [{ name: 'Main', ...flow }] }));
    run.engine.observer = undefined;
    run.clock.now = () => systemClock.now();
    return run;
}

export async function run() {
    const device = await DeviceEngine.compile('9.2.2', ['-O2']);
    const editor = load();
    const start = performance.now();
    editor.start();
    const here = ((performance.now() - start) * 1e6) / LAPS / STEPS_IN_LAP;
    const { step = 0, changed = 0, unchanged = 0 } = device.run(editor.built.image, ['show=0', 'step', 'look=0,4,0']);
    return [
        { label: 'A step', value: step, limit: Math.max(1000 / 15, here * 2), unit: 'ns' },
        { label: 'The same in the editor', value: here, unit: 'ns' },
        { label: 'A look at what has not changed, to one at what has', value: unchanged / changed, limit: 0.1, unit: 'x the time' }
    ];
}
