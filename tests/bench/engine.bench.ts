/*
 * Compares the flow engine with the bare work that it has to do. One part runs a loop of a million
 * rounds as a flow, as plain calls of its decoded expressions, and with a reporter attached, all
 * on the same engine. The other part builds the assets of a generated project, sets that time
 * against writing the project as text, and creates an engine from what was built. The first three
 * rounds are dropped before a median or a minimum is taken, so 22 of 25 count.
 */
import { describeFlow, setVariable } from '../../src/actions/common/testing/describe-flow.ts';
import { Reporter } from '../../src/engine/common/debugger/reporter.ts';
import { systemClock } from '../../src/engine/common/run/clock.ts';
import { TestRun } from '../../src/engine/common/testing/run-flow.ts';
import { buildAssets } from '../../src/build/common/build-assets.ts';
import { createEngine } from '../../src/engine/common/host/create-engine.ts';
import { openProject } from '../../src/flow/common/testing/open-project.ts';
import { getJSON } from '../../src/project/common/store/project-text.ts';
import type { Project } from '../../src/project/common/project/project.ts';
import { getProjectStore } from '../../src/project/common/store/get-project-store.ts';
import { median } from './times.ts';

export const name = 'Flow engine';

function time(work: () => unknown): number {
    const start = performance.now();
    work();
    return performance.now() - start;
}

const LAPS = 1_000_000;
const ROUNDS = 25;

export async function run() {
    // In this function time is the nanoseconds for one component, and hides the function of that
    // name.
    const { ratio, time, debugged } = compareLoop();
    const { build, open } = compareBuild();
    return [
        { label: '1,000,000 rounds of a loop, to their expressions alone', value: ratio, limit: 2.5, unit: 'x the time' },
        { label: 'One component', value: time, limit: 590, unit: 'ns' },
        { label: 'With a debugger that listens, to without', value: debugged, limit: 4, unit: 'x the time' },
        { label: 'The image of 5,000 components, to the text of their project', value: build, limit: 5, unit: 'x the time' },
        { label: 'The engine for it', value: open, unit: 'ms' }
    ];
}

/** Start, and a loop through one Evaluate and one SetVariable. */
function loadLoop(): TestRun {
    // With i and offset at 1 the first lap gives x = 1 * 2 + 1 = 3 and sum = 1. In the last lap i
    // is 1,000,000, x is 2,000,001 and sum is 666,667.
    const page = {
        name: 'Main',
        ...describeFlow(
            {
                start: 'Start',
                loop: { type: 'Loop', variable: 'i', from: '1', to: `${LAPS}`, step: '1', version: 1 },
                evaluate: { type: 'EvalExpr', expression: 'i * 2 + offset' },
                set: { ...setVariable('sum = x / 3'), customInputs: [{ name: 'x', type: 'any' }] }
            },
            ['start -> loop.start', 'loop -> evaluate', 'evaluate.result -> set.x', 'evaluate -> set', 'set -> loop.next']
        )
    };
    const variables = ['i', 'offset', 'sum'].map(name => ({ name, type: name === 'sum' ? 'double' : 'integer', defaultValue: '1' }));
    const flow = new TestRun({ globalVariables: variables, userPages: [page] });
    // Without an observer the run is not reported to the test helper, whose work would otherwise
    // count as the engine's. The clock is replaced as well, so that the engine reads the system's
    // time.
    flow.engine.observer = undefined;
    flow.clock.now = () => systemClock.now();
    return flow;
}

/** The same expressions, evaluated one after the other without any flow. */
function timeExpressions({ engine }: TestRun): number {
    // Components stand in the order in which loadLoop names them. Start is skipped, so a component
    // added before these three would shift what is picked here.
    const [, loop, evaluate, set] = engine.getFlow(0)!.components;
    // The properties of the loop are numbered as variable, from, to and step. The second, from, is
    // not decoded, as the loop below begins with a plain 1.
    const [to, step] = [2, 3].map(property => engine.decodeProperty(loop!, property));
    const variable = engine.decodeTarget(loop!, loop!.data.properties[0]!);
    const expression = engine.decodeProperty(evaluate!, 0);
    // The first entry of the list holds the one assignment of this component: at 0 the reference
    // to its target, sum, and at 4 the one to its value, x / 3.
    const entry = set!.data.specific.list(0)[0]!;
    const sum = engine.decodeTarget(set!, entry.reference(0)!);
    const third = engine.decode(entry.reference(4)!);
    const state = engine.flows.start(0, { isCall: false });
    // The custom input x is the last input of the component. The result of Evaluate is put there
    // by hand, as the connection between the two would do in the flow.
    const input = set!.data.inputs.at(-1)!;
    // Decoding and the start of the flow state are done by now, so the time holds evaluation and
    // assignment alone.
    const start = performance.now();
    variable.assign(state, 1);
    // The bound and the step are evaluated anew in each lap, as expressions of the flow, so that
    // the bare side is not spared work by constants.
    while ((variable.evaluate(state) as number) <= (to!(state) as number)) {
        state.inputs[input] = expression(state);
        sum.assign(state, third(state));
        variable.assign(state, (variable.evaluate(state) as number) + (step!(state) as number));
    }
    return performance.now() - start;
}

function timeFlow(flow: TestRun): number {
    const start = performance.now();
    // A new flow state is started each time, so one engine can serve all rounds. The Loop sets i
    // back to 1 by its from property.
    flow.engine.flows.runStarters(flow.engine.flows.start(0, { isCall: false }));
    flow.engine.runSteps(Infinity);
    return performance.now() - start;
}

/** The debugger is told how things stand about 60 times a second. */
function timeDebugged(flow: TestRun): number {
    const reporter = new Reporter(flow.engine);
    // All bits are set, so that no kind of message is filtered out and the reporter has the most
    // to do.
    reporter.setFilter(0xffffffff);
    const start = performance.now();
    flow.engine.flows.runStarters(flow.engine.flows.start(0, { isCall: false }));
    while (flow.engine.queue.length > 0) {
        // The engine works in turns of 16, which at milliseconds is about 62 turns a second, and
        // what was gathered goes out after each turn. An empty queue means that the flow has
        // ended.
        flow.engine.run(16);
        reporter.flush();
    }
    const time = performance.now() - start;
    // timeFlow runs next on the same engine, so the filter must be back at 0 or the run without a
    // debugger would pay for it too. The time has been taken already.
    reporter.setFilter(0);
    return time;
}

function compareLoop() {
    const flow = loadLoop();
    // Both ways are timed in each round, so that a slower spell of the machine meets both.
    const rounds = Array.from({ length: ROUNDS }, () => ({ bare: timeExpressions(flow), own: timeFlow(flow) })).slice(3);
    const debugged = Array.from({ length: ROUNDS }, () => timeDebugged(flow) / timeFlow(flow)).slice(3);
    // The time is in milliseconds: a median of 1500 ms gives 1500 * 1e6 / 3,000,000 = 500 ns for
    // one component, as each lap passes through three.
    return {
        debugged: median(debugged),
        // Whatever else the computer does only makes a round longer.
        ratio: Math.min(...rounds.map(({ own }) => own)) / Math.min(...rounds.map(({ bare }) => bare)),
        time: (median(rounds.map(({ own }) => own)) * 1e6) / (LAPS * 3)
    };
}

/** A hundred pages with fifty components each, of which most hold expressions. */
function generateProject(): Project {
    const names = Array.from({ length: 500 }, (_, i) => `variable_${i}`);
    // With Start and End, 48 steps make the fifty components. The highest indexes used are 47 * 9
    // = 423 and 46 * 10 = 460, which stay within the 500 names. On page 3, step 1 logs variable_9
    // and step 2 sets variable_20 to variable_3 * 2 + 2.
    const steps = Array.from({ length: 48 }, (_, i) => i);
    const userPages = Array.from({ length: 100 }, (_, page) => ({
        name: `Page ${page}`,
        ...describeFlow(
            {
                start: 'Start',
                ...Object.fromEntries(
                    steps.map(i => [`c${i}`, i % 2 ? { type: 'Log', value: `"U = " + ${names[i * 9]}` } : setVariable(`${names[i * 10]} = ${names[page]} * 2 + ${i}`)])
                ),
                end: 'End'
            },
            ['start -> c0', ...steps.slice(1).map(i => `c${i - 1} -> c${i}`), 'c47 -> end']
        )
    }));
    return openProject({ globalVariables: names.map(name => ({ name, type: 'integer', defaultValue: '0' })), userPages });
}

function compareBuild() {
    const project = generateProject();
    // The engine is created but no flow is run, so functions that do nothing are enough for a
    // host.
    const host = { executeComponent: () => {}, getObjectField: () => undefined, getSystemConstant: () => undefined, releaseComponentState: () => {}, releaseObject: () => {} };
    const rounds = Array.from({ length: ROUNDS }, () => {
        const text = time(() => getJSON(getProjectStore(project)));
        let built: ReturnType<typeof buildAssets>;
        const build = time(() => (built = buildAssets(project)));
        // The engine is opened from the assets built just before in the same round, so the build
        // has to come first.
        const open = time(() => createEngine({ image: built!.GUI_ASSETS_DATA, map: built!.GUI_ASSETS_DATA_MAP_JS }, host));
        return { build, text, open };
    }).slice(3);
    return { build: Math.min(...rounds.map(({ build }) => build)) / Math.min(...rounds.map(({ text }) => text)), open: median(rounds.map(({ open }) => open)) };
}
