/*
 * Measures the flow engine for devices, compiled for this computer, next to the engine of the
 * editor. `load` builds one flow whose image both engines are given, so their times per step can
 * be compared. `measureGrowth` checks how time rises with the length of a list, and `measureSize`
 * compiles the engine for a small processor and reads the size of its code. Times per step are in
 * nanoseconds, while the growth figures are ratios without a unit.
 */
import { spawnSync } from 'node:child_process';
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { describeFlow, setVariable } from '../../src/actions/common/testing/describe-flow.ts';
import { makeProgramFolder } from '../../src/base/node/testing/program-folder.ts';
import { systemClock } from '../../src/engine/common/run/clock.ts';
import { TestRun } from '../../src/engine/common/testing/run-flow.ts';
import { DeviceEngine } from '../../src/engine/node/testing/device-engine.ts';
import { openProject } from '../../src/flow/common/testing/open-project.ts';
import { getHeaderOptions } from '../../src/lvgl/node/testing/lvgl-header.ts';
import '../../src/lvgl-widgets/common/register-lvgl-widgets.ts';
import { joinedFolder } from '../../scripts/device-engine.mjs';

export const name = 'Flow engine for devices, on this computer';

const LAPS = 1_000_000;
/**
 * The loop, the evaluation and the assignment. The log component is joined by no line and does not
 * count.
 */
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
    // With all variables at 1, the first lap evaluates 1 * 2 + 1 = 3 and sets `sum` to 1. Later
    // laps give fractions, hence the double.
    const globalVariables = ['i', 'offset', 'sum'].map(name => ({ name, type: name === 'sum' ? 'double' : 'integer', defaultValue: '1' }));
    const run = new TestRun(openProject({ projectType: 'lvgl', flowSupport: true, globalVariables, userPages: [{ name: 'Main', ...flow }] }));
    // No observer is called while the steps are timed.
    run.engine.observer = undefined;
    run.clock.now = () => systemClock.now();
    return run;
}

/** How many times as long four times as many rounds take in which a list grows, and is passed on by an assignment and a line, or changed. */
function measureGrowth(device: DeviceEngine, value: string, use = 'copy = list'): number {
    // Four times the rounds should take about 4 times as long. If each round copied the whole
    // list, the work would grow with the square, to about 16 times. The limit of 8 lies between
    // the two.
    const [small, large] = [4000, 16_000].map(count => {
        const loop = { type: 'Loop', variable: 'i', from: '1', to: `${count}`, step: '1', version: 1 };
        // Adds zero times the length, so the passed list is really read but the loop variable
        // keeps its value.
        const take = { ...setVariable('i = i + 0 * Array.length(x)'), customInputs: [{ name: 'x', type: 'array:integer' }] };
        // `grow` lengthens the list and then applies `use`. By default the list is copied to
        // another variable and also sent along a line. If `use` changes the list itself, an empty
        // one is sent instead, so that no second holder comes from there.
        const flow = describeFlow(
            { start: 'Start', loop, grow: setVariable(`list = ${value}`, use), pass: { type: 'EvalExpr', expression: use.startsWith('list') ? '[]' : 'list' }, take },
            ['start -> loop.start', 'loop -> grow', 'grow -> pass', 'pass.result -> take.x', 'pass -> take', 'take -> loop.next']
        );
        const lists = ['list', 'copy'].map(name => ({ name, type: 'array:integer', defaultValue: '[]' }));
        const { built } = new TestRun(openProject({ projectType: 'lvgl', flowSupport: true, globalVariables: [{ name: 'i', type: 'integer', defaultValue: '0' }, ...lists], userPages: [{ name: 'Main', ...flow }] }));
        const times = Array.from({ length: 5 }, () => {
            const start = performance.now();
            // A round passes through four components, so 4000 rounds make about 16,000 steps, and
            // the 20,000 given here leave room for them.
            device.run(built.image, ['show=0', `turn=${5 * count}`]);
            return performance.now() - start;
        });
        // The fastest of five runs, as disturbances by other programs only add time.
        return Math.min(...times);
    }) as [number, number];
    return large / small;
}

/** What the whole engine takes on a small processor, where its compiler is installed. */
function measureSize() {
    const folder = makeProgramFolder('device-engine-size');
    const object = join(folder, 'qel-flow.o');
    const options = ['-std=c++17', '-Os', '-mcpu=cortex-m4', '-mthumb', '-fno-exceptions', '-fno-rtti', '-DLV_USE_PRIVATE_API', ...getHeaderOptions('9.2.2')];
    // If the compiler cannot be started, `error` is set and the figure is left out, without
    // failing the whole run.
    const { error } = spawnSync('arm-none-eabi-g++', [...options, '-c', join(joinedFolder, 'qel-flow.cpp'), '-o', object], { stdio: 'inherit' });
    const sizes = spawnSync('arm-none-eabi-size', [object], { encoding: 'utf8' }).stdout;
    rmSync(folder, { recursive: true });
    // The pattern skips the heading, which has no leading number, and takes the first column of
    // the next line, the size of the code.
    return error ? [] : [{ label: 'Code for a Cortex-M4', value: Number(/^ *\d+/m.exec(sizes)![0]), limit: 36_000, unit: 'bytes' }];
}

export async function run() {
    const device = await DeviceEngine.compile('9.2.2', ['-O2']);
    const editor = load();
    const start = performance.now();
    editor.start();
    // Milliseconds to nanoseconds, per lap and per step: 300 ms make 3e8 / 1,000,000 / 3 = 100 ns.
    const here = ((performance.now() - start) * 1e6) / LAPS / STEPS_IN_LAP;
    const { step = 0, changed = 0, unchanged = 0 } = device.run(editor.built.image, ['show=0', 'step', 'look=0,4,0']);
    // The limit of a step follows the editor's time but is at least 1000 / 15, about 67 ns. At 100
    // ns in the editor it is 200, at 20 ns it stays 67.
    return [
        { label: 'A step', value: step, limit: Math.max(1000 / 15, here * 2), unit: 'ns' },
        { label: 'The same in the editor', value: here, unit: 'ns' },
        { label: 'A look at what has not changed, to one at what has', value: unchanged / changed, limit: 0.1, unit: 'x the time' },
        { label: 'A list that grows to four times as many elements and is passed on', value: measureGrowth(device, 'Array.append(list, i)'), limit: 8, unit: 'x the time' },
        { label: 'The same by "Array.concat"', value: measureGrowth(device, 'Array.concat(list, [i])'), limit: 8, unit: 'x the time' },
        { label: 'The same where one of them is changed each time', value: measureGrowth(device, 'Array.append(list, i)', 'list[0] = i'), limit: 8, unit: 'x the time' },
        ...measureSize()
    ];
}
