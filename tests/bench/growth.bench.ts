import { describeFlow, setVariable } from '../../src/actions/common/testing/describe-flow.ts';
import { TestRun } from '../../src/engine/common/testing/run-flow.ts';
import { timeOf } from './times.ts';

export const name = 'Growth: how many times as long four times as much takes (4 where it grows with the work, 16 with its square)';

const ROUNDS = 5;

interface Work {
    label: string;
    /** The smaller of both sizes. */
    size: number;
    /** Prepares work of a size, and answers what is measured. */
    prepare(size: number): () => unknown;
}

const WORKS: Work[] = [
    { label: 'A list of structures that grows, each of which is changed', size: 1000, prepare: growList },
    { label: 'Calls of an action beside as many watches', size: 4000, prepare: callBesideWatches },
    { label: 'Stopping a run in which calls wait', size: 10_000, prepare: stopWaitingCalls }
];

export async function run() {
    const results = [];
    for (const { label, size, prepare } of WORKS) {
        const [small, large] = [[], []] as [number[], number[]];
        for (let round = 0; round < ROUNDS; round++) {
            small.push(await timeOf(prepare(size)));
            large.push(await timeOf(prepare(4 * size)));
        }
        // Whatever else the computer does only makes a round longer.
        results.push({ label: `${label} (${(4 * size).toLocaleString('en')}: ${Math.round(Math.min(...large))} ms)`, value: Math.min(...large) / Math.min(...small), limit: 8, unit: 'x' });
    }
    return results;
}

const INDEX = { name: 'i', type: 'integer', defaultValue: '0' };
const times = (count: number) => ({ type: 'Loop', variable: 'i', from: '1', to: String(count), step: '1', version: 1 });

function growList(size: number) {
    const flow = describeFlow(
        { start: 'Start', loop: times(size), append: setVariable('points = Array.append(points, {x: i, y: 2})'), change: setVariable('points[i - 1].x = 5') },
        ['start -> loop.start', 'loop -> append', 'append -> change', 'change -> loop.next']
    );
    const structures = [{ name: 'Point', fields: ['x', 'y'].map(name => ({ name, type: 'integer' })) }];
    const points = { name: 'points', type: 'array:struct:Point', defaultValue: '[]' };
    const run = load({ structures, globalVariables: [INDEX, points], userPages: [{ name: 'Main', ...flow }] });
    return () => run.start();
}

function callBesideWatches(size: number) {
    const watches = Array.from({ length: size }, (_, i) => `watch${i}`);
    const flow = describeFlow(
        { start: 'Start', ...Object.fromEntries(watches.map(name => [name, { type: 'WatchVariable', variable: 'other' }])), loop: times(size), call: { type: 'CallAction', action: 'short' } },
        [...watches.map(name => `start -> ${name}`), 'start -> loop.start', 'loop -> call', 'call -> loop.next']
    );
    const run = load({ globalVariables: [INDEX, { ...INDEX, name: 'other' }], userPages: [{ name: 'Main', ...flow }], actions: [{ name: 'short', implementationType: 'flow', ...describeFlow({ start: 'Start' }) }] });
    return () => run.start();
}

function stopWaitingCalls(size: number) {
    const waiting = describeFlow({ start: 'Start', delay: { type: 'Delay', milliseconds: '1000000' } }, ['start -> delay']);
    const flow = describeFlow({ start: 'Start', loop: times(size), call: { type: 'CallAction', action: 'waiting' } }, ['start -> loop.start', 'loop -> call', 'loop -> loop.next']);
    const run = load({ globalVariables: [INDEX], userPages: [{ name: 'Main', ...flow }], actions: [{ name: 'waiting', implementationType: 'flow', ...waiting }] });
    run.start();
    return () => run.engine.flows.finishAll();
}

function load(project: ConstructorParameters<typeof TestRun>[0]): TestRun {
    const run = new TestRun(project);
    run.engine.observer = undefined;
    return run;
}
