/*
 * Makes projects from seeds and looks for differences between the two engines. For each seed a
 * list of calls is drawn up first; carryOut then performs it on the editor's engine, and the
 * device program gets the same list as texts. Logs, properties read, the error and the variables
 * of both sides are joined into one text each and compared. A difference is reported with its
 * seed, so that it can be run again.
 */
import { expect, test, vi } from 'vitest';
import { toText } from '../../flow/common/expression/dynamic-values.ts';
import { openProject } from '../../flow/common/testing/open-project.ts';
import '../../lvgl-widgets/common/register-lvgl-widgets.ts';
import { passOnEvent } from '../common/host/pass-on-event.ts';
import { TestRun } from '../common/testing/run-flow.ts';
import { DeviceEngine } from './testing/device-engine.ts';
import { RandomFlows } from './testing/random-flows.ts';

/* COUNT=2000 SEED=1000 npm test -- src/engine/node/device-random.test.ts looks further. */
const FIRST_SEED = Number(process.env.SEED ?? 1);
const COUNT = Number(process.env.COUNT ?? 40);
const COUNT_OF_TEST = 10;
/**
 * With the defaults these are 1, 11, 21 and 31, each standing for ten seeds. A COUNT of 45 is
 * rounded up to five tests and so to 50 seeds.
 */
const SEEDS = Array.from({ length: Math.ceil(COUNT / COUNT_OF_TEST) }, (_, index) => FIRST_SEED + index * COUNT_OF_TEST);

// Devices know no other time zone.
vi.stubEnv('TZ', 'UTC');
const device = await DeviceEngine.compile();

/**
 * What the numbers mean depends on the name: a flow for show and delete; flow, component and
 * output for event; flow, component and property for read; a time for pass; a number of steps for
 * turn.
 */
type Call = [name: 'show' | 'delete' | 'event' | 'read' | 'pass' | 'turn', ...numbers: number[]];

/** Does the same as `device-engine/testing/run-flow.cpp`. Flows of deleted pages end with the turn, or when the page is shown again. */
function carryOut(run: TestRun, texts: string[], left: Set<number>, [name, ...numbers]: Call): void {
    const { engine, clock } = run;
    const [first, index = 0, third = 0] = numbers as [number, number?, number?];
    // Time passes even when the engine has stopped.
    if (name === 'pass') return clock.advance(first);
    const state = engine.pages.getState(first);
    const component = state && engine.getFlow(first)!.components[index]!;
    // A read adds exactly one text in every case, also for a page without state or after a stop,
    // so the lists of both engines stay in step. The guard gets an object whose fail does nothing,
    // so a property that can't be read leaves the text empty and doesn't end the flows.
    if (name === 'read') {
        let text: unknown;
        if (component) engine.guard.call({ fail: () => {} } as unknown as typeof engine, state, component, () => (text = engine.decodeProperty(component, third)(state)));
        texts.push(text === undefined || text === null ? '' : toText(text));
    }
    if (engine.isStopped) return;
    // Removing the flow from the set comes first, so only a page that was deleted is ended, and
    // only once.
    const end = (flow: number) => left.delete(flow) && engine.pages.end(flow);
    if (name === 'show') {
        end(first);
        engine.pages.show(first);
    }
    // The page is only marked here; until the turn is over its flows can still take steps.
    if (name === 'delete' && state) left.add(first);
    if (name === 'event' && component) passOnEvent(engine, state, component, { output: third }, { value: null, valueType: 'any', indexes: [] });
    if (name !== 'turn') return;
    // Work that is due comes before the steps. The loop looks at the head of the queue before
    // running it and counts only unfinished flows, so those that are over use up none of the turn.
    engine.background.runDue();
    // Flows may have no end. A step that fails ends a longer series early, and devices have forgotten those of flows that are over.
    for (let count = first; count > 0 && engine.queue.length > 0; engine.runSteps(1)) if (!engine.queue.firstState.isFinished) count--;
    left.forEach(end);
}

/** The words of errors in JSON are those of the browser, and some errors say more in the editor. */
const describe = (logs: readonly string[], texts: readonly string[], error: string | undefined, variables: readonly string[]) =>
    [...logs, 'texts:', ...texts, `error: ${error}`, ...variables].join('\n').replace(/(JSON\.parse: ).*/g, '$1…').replaceAll(', and is null', '');

/** Texts may be longer in the editor, where this ends them. */
const NO_ROOM = /There is no memory left|are too many for a text/;

/** Flows that double a text each time they come round would keep both engines busy for minutes: from here on nobody looks. */
const LONGEST_TEXT = 10_000;

function findDifference(seed: number, flows: RandomFlows, pageCount: number, makeCalls: (run: TestRun) => Call[]): string | undefined {
    const run = new TestRun(openProject({ projectType: 'lvgl', flowSupport: true, ...flows.project(pageCount) }));
    const { recorder } = run;
    const texts: string[] = [];
    // All calls are chosen before the first is carried out, so they depend on the project and not
    // on how the run goes.
    const calls = makeCalls(run);
    const left = new Set<number>();
    const readVariables = () => run.globals.map(toText);
    for (const call of calls) {
        carryOut(run, texts, left, call);
        if (readVariables().some(({ length }) => length > LONGEST_TEXT)) return undefined;
    }
    const here = describe(recorder.logs, texts, recorder.error?.message, readVariables());
    // A call such as ["event", 0, 3, 1] is passed on as "event=0,3,1".
    const there = device.run(run.built.image, calls.map(([name, ...numbers]) => `${name}=${numbers.join()}`));
    expect(there.blocks, `seed ${seed}`).toBe(0);
    const text = describe(there.logs, there.texts, there.error, there.variables);
    // If either side ran out of room, a difference proves nothing and the seed counts as equal.
    return here === text || NO_ROOM.test(here + text) ? undefined : `seed ${seed}\n--- editor\n${here}\n--- device\n${text}`;
}

function compare(firstSeed: number, pageCount: number, makeCalls: (flows: RandomFlows, run: TestRun) => Call[]): void {
    const differences = Array.from({ length: COUNT_OF_TEST }, (_, index) => {
        const flows = new RandomFlows(firstSeed + index);
        return findDifference(firstSeed + index, flows, pageCount, run => makeCalls(flows, run));
    }).filter(Boolean);
    // At most three differences are printed, while the message gives their full number.
    expect(differences.slice(0, 3).join('\n\n'), `${differences.length} of ${COUNT_OF_TEST}`).toBe('');
}

test.each(SEEDS)('random flows do the same in both engines, from seed %i on', seed => {
    compare(seed, 1, () => [['show', 0], ...Array.from({ length: 8 }, (): Call[] => [['turn', 40], ['pass', 9]]).flat()]);
});

test.each(SEEDS)('so do screens that come and go, with events and texts, from seed %i on', seed => {
    compare(seed, 3, ({ random, pick }, run) => {
        const place = (): [number, number] => {
            const flow = random(3);
            return [flow, random(run.engine.getFlow(flow)!.components.length)];
        };
        // This follows which page will be shown while the calls are still being made up, so the
        // page on show is never chosen for deletion.
        let shown = 0;
        // It changes shown as it makes the call. That is why pick chooses among functions and only
        // the chosen one is called.
        const show = (flow: number): Call => ['show', (shown = flow)];
        const another = (): Call => {
            const [flow, component] = place();
            const { lines, data } = run.engine.getFlow(flow)!.components[component]!;
            if (lines.length > 0 && random(2)) return ['event', flow, component, random(lines.length)];
            return data.properties.length > 0 && random(3) ? ['read', flow, component, random(data.properties.length)] : pick<() => Call>([() => show(flow), () => (flow === shown ? ['pass', 9] : ['delete', flow]), () => ['pass', 9], () => ['turn', 20]])();
        };
        return [['show', 0], ['turn', 20], ...Array.from({ length: 30 }, another)];
    });
});
