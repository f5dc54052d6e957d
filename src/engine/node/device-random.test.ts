import { beforeAll, expect, test } from 'vitest';
import '../../lvgl-widgets/common/register-lvgl-widgets.ts';
import { toText } from '../../flow/common/expression/dynamic-values.ts';
import { openProject } from '../../flow/common/testing/open-project.ts';
import { TestRun } from '../common/testing/run-flow.ts';
import { DeviceEngine } from './testing/device-engine.ts';
import { RandomFlows } from './testing/random-flows.ts';

let device: DeviceEngine;
beforeAll(async () => {
    device = await DeviceEngine.compile();
});

const STEPS = 40;
const TURNS = 8;
const PAUSE = 9;

/** Takes so many steps at a time, because flows may have no end. */
function runHere(run: TestRun): string {
    const { engine, clock, recorder } = run;
    engine.flows.runStarters(engine.flows.start(0, { isCall: false }));
    for (let turn = 0; turn < TURNS && !engine.isStopped; turn++) {
        engine.background.runDue();
        for (let i = 0; i < STEPS; i++) engine.runSteps(1);
        clock.advance(PAUSE);
    }
    return describe(recorder.logs, recorder.error?.message, engine.globals.values.map(value => toText(value)));
}

const describe = (logs: readonly string[], error: string | undefined, variables: readonly string[]) => [...logs, `error: ${error}`, ...variables].join('\n');

let compared = 0;

function findDifference(seed: number): string | undefined {
    let run: TestRun;
    try {
        run = new TestRun(openProject({ projectType: 'lvgl', flowSupport: true, ...new RandomFlows(seed).project() }));
    } catch {
        // What can't be built can't run.
        return undefined;
    }
    const here = runHere(run);
    const { logs, error, variables, blocks } = device.run(run.built.image, ['show', ...Array.from({ length: TURNS }, () => [`turn=${STEPS}`, `pass=${PAUSE}`]).flat()]);
    // A device has less memory.
    if (error?.includes('no memory')) return undefined;
    const there = describe(logs, error, variables);
    expect(blocks, `seed ${seed}`).toBe(0);
    compared++;
    return here === there ? undefined : `seed ${seed}\n--- editor\n${here}\n--- device\n${there}`;
}

test('random flows do the same in both engines', () => {
    const first = Number(process.env.SEED ?? 1);
    const count = Number(process.env.COUNT ?? 60);
    const differences = Array.from({ length: count }, (_, index) => findDifference(first + index)).filter(Boolean);
    expect(compared).toBeGreaterThan(count / 2);
    expect(differences.slice(0, 3).join('\n\n'), `${differences.length} of ${count}`).toBe('');
});
