/*
 * Finds work whose time grows faster than its size. Each entry of `WORKS` has a function that sets
 * up a project, a chart or a run and answers a closure, and only that closure is timed. `run` does
 * this at one size and at four times that size, and divides the best times. Flows are set up
 * through `load`, LVGL screens through `buildScreen`, and the checks and pasting work on opened
 * projects without running them.
 */
import { describeFlow, setVariable } from '../../src/actions/common/testing/describe-flow.ts';
import { copyColors } from '../../src/assets/common/colors/theme-clipboard.ts';
import { checkBuild } from '../../src/build/common/project-build.ts';
import { TestRun } from '../../src/engine/common/testing/run-flow.ts';
import { openProject } from '../../src/flow/common/testing/open-project.ts';
import '../../src/lvgl-widgets/common/register-lvgl-widgets.ts';
import { backgroundCheck } from '../../src/project/common/checks/background-check.ts';
import { clipboardDataToObject } from '../../src/project/common/clipboard/clipboard-data.ts';
import { getProjectStore } from '../../src/project/common/store/get-project-store.ts';
import { PlotlyLineChartExecutionState } from '../../src/widgets/common/figures/line-chart-samples.ts';
import { timeOf } from './times.ts';

/**
 * The limit of 8 lies between both figures: it leaves room for noise and for a logarithm, while
 * work with the square of its size goes well beyond it.
 */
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
    { label: 'A list that grows inside a structure of a list', size: 10_000, prepare: growInside },
    { label: 'A list that grows and goes over a line, into another variable and into a function in each round', size: 10_000, prepare: passOnGrowing },
    { label: 'Lists that grow at their end by "Array.insert" and "Array.concat"', size: 10_000, prepare: growByOthers },
    { label: 'Points that come to a line chart which is full', size: 50_000, prepare: fillChart },
    { label: 'Calls of an action beside as many watches', size: 4000, prepare: callBesideWatches },
    { label: 'Stopping a run in which calls wait', size: 20_000, prepare: stopWaitingCalls },
    { label: 'Checking a Switch with as many outputs and lines', size: 1000, prepare: checkSwitch },
    { label: 'Checking a flow with as many local variables and steps', size: 1000, prepare: checkLocalVariables },
    { label: 'Pasting colours into a project with two themes', size: 1000, prepare: pasteColors },
    { label: 'Building LVGL screens on which each theme colour is used', size: 500, prepare: buildColors },
    { label: 'Building an LVGL screen of meters, whose parts have no names', size: 100, prepare: buildMeters }
];

export async function run() {
    const results = [];
    for (const { label, size, prepare } of WORKS) {
        // The cast gives two separate empty lists their type; without it they would be taken for
        // lists of nothing.
        const [small, large] = [[], []] as [number[], number[]];
        // Both sizes take turns within a round, so a slow spell of the computer does not fall on
        // one of them alone. `prepare` is called anew for each time taken, because a closure
        // changes what it works on: a second run would find lists already grown or a chart already
        // full.
        for (let round = 0; round < ROUNDS; round++) {
            small.push(await timeOf(prepare(size)));
            large.push(await timeOf(prepare(4 * size)));
        }
        // Whatever else the computer does only makes a round longer.
        results.push({ label: `${label} (${(4 * size).toLocaleString('en')}: ${Math.round(Math.min(...large))} ms)`, value: Math.min(...large) / Math.min(...small), limit: 8, unit: 'x' });
    }
    return results;
}

/**
 * Also the pattern for other integer variables, which spread it and replace the name.
 */
const INDEX = { name: 'i', type: 'integer', defaultValue: '0' };
/**
 * The loop counts in the variable `i`, so a project with such a loop has to declare `INDEX`. The
 * bounds are given as text, like other expressions of a flow.
 */
const times = (count: number) => ({ type: 'Loop', variable: 'i', from: '1', to: String(count), step: '1', version: 1 });

/**
 * The loop counts from 1 and the list from 0, so `points[i - 1]` is the structure just appended:
 * in round 3 the list has three, and `points[2]` is changed. If either step copied the whole list,
 * the time would grow with the square.
 */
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

/**
 * Only the second room grows; the first stays empty. The list is reached through an item of a list
 * and a field of a structure, so a copy made at any of these levels would show.
 */
function growInside(size: number) {
    const append = setVariable('rooms[1].values = Array.append(rooms[1].values, i)');
    const flow = describeFlow({ start: 'Start', loop: times(size), append }, ['start -> loop.start', 'loop -> append', 'append -> loop.next']);
    const structures = [{ name: 'Room', fields: [{ name: 'values', type: 'array:integer' }] }];
    const rooms = { name: 'rooms', type: 'array:struct:Room', defaultValue: '[{values: []}, {values: []}]' };
    const run = load({ structures, globalVariables: [INDEX, rooms], userPages: [{ name: 'Main', ...flow }] });
    return () => run.start();
}

/**
 * One step holds both assignments, so both lists gain an item in each round, and a full copy in
 * either function is enough to raise the figure.
 */
function growByOthers(size: number) {
    const grow = setVariable('last = Array.insert(last, i, i)', 'joined = Array.concat(joined, [i])');
    const flow = describeFlow({ start: 'Start', loop: times(size), grow }, ['start -> loop.start', 'loop -> grow', 'grow -> loop.next']);
    const lists = ['last', 'joined'].map(name => ({ name, type: 'array:integer', defaultValue: '[]' }));
    const run = load({ globalVariables: [INDEX, ...lists], userPages: [{ name: 'Main', ...flow }] });
    return () => run.start();
}

/**
 * The growing list is handed on in four ways in each round: over a line into the input `x`, into
 * `copy`, into `Array.length` and into `Array.slice`. Copying it just once a round would move
 * about 50 million items for 10,000 rounds and 800 million for 40,000, which is 16 times as many.
 * The loop goes on by way of `copy` and `slice`, while `take` is a branch that ends there.
 */
function passOnGrowing(size: number) {
    const steps = { append: setVariable('values = Array.append(values, i)'), pass: { type: 'EvalExpr', expression: 'values' }, take: { ...setVariable('last = Array.length(x)'), customInputs: [{ name: 'x', type: 'array:integer' }] } };
    const more = { copy: setVariable('copy = values'), slice: setVariable('newest = Array.slice(values, -3)') };
    const flow = describeFlow(
        { start: 'Start', loop: times(size), ...steps, ...more },
        ['start -> loop.start', 'loop -> append', 'append -> pass', 'pass.result -> take.x', 'pass -> copy', 'copy -> slice', 'slice -> loop.next']
    );
    const lists = ['values', 'copy', 'newest'].map(name => ({ name, type: 'array:integer', defaultValue: '[]' }));
    // Here `last` is an integer, as it takes a length, unlike the list of that name in
    // `growByOthers`.
    const run = load({ globalVariables: [INDEX, { ...INDEX, name: 'last' }, ...lists], userPages: [{ name: 'Main', ...flow }] });
    return () => run.start();
}

function fillChart(size: number) {
    const samples = new PlotlyLineChartExecutionState();
    return () => {
        // The first third fills the chart and the rest come when it is full: of 150,000 samples
        // for a size of 50,000, 100,000 push out an older one. Moving all remaining samples for
        // each of those would cost the square.
        for (let i = 0; i < 3 * size; i++) samples.add({ xValue: i, lineValues: [i % 7] }, size);
    };
}

/**
 * The watches are on `other`, which no step sets, so they have nothing to do while the loop calls.
 * Calls and watches grow together: looking through all watches at each call would take 16 million
 * looks for 4000 and 256 million for 16,000.
 */
function callBesideWatches(size: number) {
    const watches = Array.from({ length: size }, (_, i) => `watch${i}`);
    const flow = describeFlow(
        { start: 'Start', ...Object.fromEntries(watches.map(name => [name, { type: 'WatchVariable', variable: 'other' }])), loop: times(size), call: { type: 'CallAction', action: 'short' } },
        [...watches.map(name => `start -> ${name}`), 'start -> loop.start', 'loop -> call', 'call -> loop.next']
    );
    // The action consists of its start alone, so the time goes to calling and not to what is
    // called.
    const run = load({ globalVariables: [INDEX, { ...INDEX, name: 'other' }], userPages: [{ name: 'Main', ...flow }], actions: [{ name: 'short', implementationType: 'flow', ...describeFlow({ start: 'Start' }) }] });
    return () => run.start();
}

function stopWaitingCalls(size: number) {
    const waiting = describeFlow({ start: 'Start', delay: { type: 'Delay', milliseconds: '1000000' } }, ['start -> delay']);
    // The loop goes on by its own line to `loop.next` and not through the call, so the calls pile
    // up instead of following one another. The delay of 1,000,000 ms, nearly 17 minutes, keeps
    // them waiting far longer than the measurement takes.
    const flow = describeFlow({ start: 'Start', loop: times(size), call: { type: 'CallAction', action: 'waiting' } }, ['start -> loop.start', 'loop -> call', 'loop -> loop.next']);
    const run = load({ globalVariables: [INDEX], userPages: [{ name: 'Main', ...flow }], actions: [{ name: 'waiting', implementationType: 'flow', ...waiting }] });
    // Starting belongs to the preparation; what is timed is only the end of the flows that wait.
    run.start();
    return () => run.engine.flows.finishAll();
}

/**
 * Each test has an output of its own with one line to its own `Log`. A check that went through all
 * lines for each output would do a million steps for 1000 outputs and 16 million for 4000.
 */
function checkSwitch(size: number) {
    const cases = Array.from({ length: size }, (_, i) => ({ condition: `i > ${i}`, outputName: `out${i}` }));
    const logs = Object.fromEntries(cases.map(({ outputName }) => [`log-${outputName}`, { type: 'Log', value: 'i' }]));
    const flow = describeFlow({ start: 'Start', switch: { type: 'Switch', tests: cases }, ...logs }, ['start -> switch', ...cases.map(({ outputName }) => `switch.${outputName} -> log-${outputName}`)]);
    const project = openProject({ globalVariables: [INDEX], userPages: [{ name: 'Main', ...flow }] });
    return () => backgroundCheck(getProjectStore(project));
}

function checkLocalVariables(size: number) {
    const names = Array.from({ length: size }, (_, i) => `v${i}`);
    const steps = Object.fromEntries(names.map(name => [`set-${name}`, setVariable(`${name} = ${name} + 1`)]));
    // The steps are not joined by lines. Each reads and sets a variable of its own, so finding a
    // name by going through all variables would cost the square.
    const flow = describeFlow(steps, [], names.map(name => ({ ...INDEX, name })));
    const project = openProject({ userPages: [{ name: 'Main', ...flow }] });
    return () => backgroundCheck(getProjectStore(project));
}

/**
 * The value at a place in a theme belongs to the colour at the same place in `colors`, so both
 * lists must have the same length and order. A count of 0 gives both themes without colours.
 */
function generateColors(count: number) {
    const colors = Array.from({ length: count }, (_, i) => ({ objID: `color-${i}`, name: `color_${i}` }));
    // The number of a colour, written as six hexadecimal digits, is its value: 255 becomes
    // `#0000ff`. So no two colours of a project are alike.
    const values = colors.map((_, i) => `#${i.toString(16).padStart(6, '0')}`);
    return { colors, themes: ['Light', 'Dark'].map(name => ({ objID: name, name, colors: values })) };
}

/**
 * Both projects have the themes Light and Dark, but the target has no colours yet. Copying and
 * reading the clipboard are done beforehand, so only the hook that pastes is timed.
 */
function pasteColors(size: number) {
    const [source, target] = [openProject(generateColors(size)), openProject(generateColors(0))];
    const serializedData = clipboardDataToObject(getProjectStore(target), copyColors(source.colors as Parameters<typeof copyColors>[0]));
    return () => serializedData.classInfo!.pasteItemHook!(target, { serializedData, pastePlace: target });
}

function buildColors(size: number) {
    const parts = generateColors(size);
    const labels = parts.colors.map(({ name }, i) => {
        // The remainder keeps the labels within 200 pixels of the top, however many there are;
        // they may overlap, as only the build counts.
        const place = { left: 0, top: i % 200, width: 80, height: 20 };
        return { type: 'LVGLLabelWidget', ...place, text: 'a', localStyles: { definition: { MAIN: { DEFAULT: { bg_color: name } } } } };
    });
    return buildScreen(labels, parts);
}

function buildMeters(size: number) {
    const place = { left: 0, top: 0, width: 80, height: 80 };
    // Four needles for each meter: 400 parts for 100 meters and 1600 for 400, none of them with a
    // name.
    const indicators = Array.from({ length: 4 }, () => ({ type: 'NEEDLE_LINE', value: 5, valueType: 'literal' }));
    const meters = Array.from({ length: size }, () => ({ type: 'LVGLMeterWidget', ...place, scales: [{ indicators }] }));
    return buildScreen(meters, { general: { lvglVersion: '8.4.0' } });
}

/**
 * `parts` is spread before `userPages`, so it can add colours or settings, and even replace the
 * build, but never the page being measured. The template of the single file asks for the
 * definitions of the screens, which makes the check generate them.
 */
function buildScreen(components: object[], parts: object) {
    const build = { files: [{ fileName: 'screens.c', template: '//${brivon LVGL_SCREENS_DEF}' }] };
    const project = openProject({ projectType: 'lvgl', build, ...parts, userPages: [{ name: 'Main', components, connectionLines: [] }] });
    return () => checkBuild(getProjectStore(project));
}

function load(project: ConstructorParameters<typeof TestRun>[0]): TestRun {
    const run = new TestRun(project);
    // Taken off before the run starts, so that no time goes into reporting each step to an
    // observer.
    run.engine.observer = undefined;
    return run;
}
