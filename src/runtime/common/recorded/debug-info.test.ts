/*
 * Steps a simulated run into a called action and records it there. The recording is packed,
 * unpacked and replayed, and recording the replay again has to give the same data.
 */
import { when } from 'mobx';
import { expect, test } from 'vitest';
import '../../../actions/common/register-actions.ts';
import '../../../pages/common/register-pages.ts';
import { describeFlow, setVariable } from '../../../actions/common/testing/describe-flow.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import { WasmRuntime } from '../simulator/wasm-runtime.ts';
import { packDebugInfo, recordDebugInfo, unpackDebugInfo } from './debug-info.ts';
import { DebugInfoRuntime } from './debug-info-runtime.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

test('a recorded run looks as it did, with its calls, values, queue and logs', async () => {
    const action = describeFlow({ begin: 'Start', set: setVariable('half = 2.5'), end: 'End' }, ['begin -> set', 'set -> end'], [{ name: 'half', type: 'double', defaultValue: '0' }]);
    const log = { type: 'Log', value: 'x', customInputs: [{ name: 'x', type: 'integer' }] };
    const page = describeFlow({ start: 'Start', five: { type: 'EvalExpr', expression: '5' }, call: { type: 'CallAction', action: 'Halve' }, log }, [
        'start -> five',
        'five.result -> log.x',
        'five -> call',
        'call -> log'
    ]);
    const globalVariables = [{ name: 'since', type: 'date', defaultValue: 'Date.fromString("2027-01-02")' }];
    const project = openProject({ globalVariables, userPages: [{ name: 'Main', ...page }], actions: [{ name: 'Halve', ...action }] });
    const runtime = new WasmRuntime(getProjectStore(project));
    void runtime.startRuntime(true);
    // Waits until the run is paused with the given component at the head of the queue, which is
    // when the next step may be taken.
    const goTo = (id: string) => when(() => runtime.isPaused && runtime.queue[0]?.component.objID === id);
    await goTo('start');
    // Stepping into 'call' leads to 'begin' inside the action. The run ends up waiting at 'set',
    // which has not run yet, so half is still 0 below.
    for (const id of ['five', 'call', 'begin', 'set']) {
        runtime.runSingleStep('step-into');
        await goTo(id);
    }
    const recorded = recordDebugInfo(runtime);
    await runtime.stopRuntime(false);
    const [main] = recorded.flowStates;
    // The log is the fourth component of the page, hence index 3. It has received 5 from 'five'
    // but still waits for the call, so its input is kept.
    expect(main!.inputs).toEqual([{ component: 'userPages/0/components/3', values: { x: 5 } }]);
    expect(main!.flowStates[0]).toMatchObject({ variables: { runtimeValues: { half: 0 } }, isFinished: false });

    const replay = new DebugInfoRuntime(getProjectStore(project), unpackDebugInfo(packDebugInfo(recorded)));
    void replay.startRuntime(true);
    expect(recordDebugInfo(replay)).toEqual(recorded);
    // The date is recorded as text, and the replay has to turn it back into a Date.
    expect(recorded.variables.runtimeValues.since).toContain('2027');
    expect(replay.dataContext.get('since')).toBeInstanceOf(Date);
    // Has no effect on a replay: it stays paused at the same component.
    replay.resume();
    expect([replay.isPaused, replay.queue[0]!.component.objID]).toEqual([true, 'set']);
});
