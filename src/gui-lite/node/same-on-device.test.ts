/*
 * Runs the same projects in the simulator and as compiled C programs, and expects the same lines
 * of logs and picture sums from both. The input is a sample project with a long row of presses,
 * then edge cases and random expressions, random flows, and the template for new projects. Random
 * parts come from fixed seeds, so a failure comes again in the next run. The compiled programs
 * share one folder, which is removed at the end.
 */
import { readFileSync, rmSync } from 'node:fs';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { makeProgramFolder } from '../../base/node/testing/program-folder.ts';
import { compileProgram } from '../common/program/program.ts';
import { canRun } from './testing/compilers.ts';
import { DeviceProgram, openLiteProject, simulate, type Tick } from './testing/lite-programs.ts';
import { RandomParts } from './testing/random-parts.ts';
import { makeLiteProject, SAMPLE_CODE, SAMPLE_PROJECT } from './testing/sample-project.ts';

let folder: string;
beforeAll(() => void (folder = makeProgramFolder('lite-program')));
afterAll(() => rmSync(folder, { recursive: true }));

/** A user who presses everything on each page, for different times, and goes to the next one. */
function makeTicks(): Tick[] {
    // A page takes 119 ticks: 3 to settle, 36 for each of three heights and 8 for the slide and
    // the corner. That makes 1666 ticks for 14 pages.
    const ticks: Tick[] = [];
    let time = 0;
    // Time goes on by 17 with each tick and never starts over, also between pages.
    const wait = (count: number, x: number, y: number, isPressed: boolean) => {
        for (; count > 0; count--) ticks.push([(time += 17), x, y, isPressed]);
    };
    for (let page = 0; page < 14; page++) {
        wait(3, 0, 0, false);
        for (const y of [5, 25, 40]) {
            for (let click = 0; click < 2; click++) {
                wait(2, 10, y, true);
                wait(2, 10, y, false);
            }
            // A long press, 26 ticks or 442 units of time. The release after it lies outside the
            // display, unlike that of the short clicks.
            wait(26, 12, y, true);
            wait(2, -1, -1, false);
        }
        // Pressed at one place, moved while pressed and released at another.
        wait(1, 10, 5, true);
        wait(2, 60, 60, true);
        wait(2, 60, 60, false);
        wait(2, 110, 56, true);
        wait(1, 110, 56, false);
    }
    return ticks;
}

test('a dozen pages with their flows are the same in the simulator and on the device', async () => {
    const project = openLiteProject(SAMPLE_PROJECT);
    const ticks = makeTicks();
    const simulated = await simulate(project, ticks);
    // Two empty lists would be equal too, so the comparison needs proof that something happened.
    expect(simulated.length).toBeGreaterThan(200);
    // Here the sanitizer lets the program go on. Its messages still fail the test, because run
    // adds stderr to the lines.
    expect(DeviceProgram.compile(project, folder, SAMPLE_CODE, '-O1', '-fsanitize=undefined').run(ticks)).toEqual(simulated);
    if (canRun('cc', '-m32')) expect(DeviceProgram.compile(project, folder, SAMPLE_CODE, '-m32', '-Os').run(ticks)).toEqual(simulated);
});

/**
 * RandomParts writes these names into its expressions, so a variable renamed here has to be
 * renamed there.
 */
const VARIABLES = [
    { name: 'n', type: 'integer', defaultValue: '12' },
    { name: 'm', type: 'integer', defaultValue: '-7' },
    { name: 'f', type: 'float', defaultValue: '0.3' },
    { name: 'd', type: 'double', defaultValue: '123456.789' },
    { name: 's', type: 'string', size: 12, defaultValue: '"text"' },
    { name: 'u', type: 'string', size: 6, defaultValue: '"ü?"' },
    { name: 'on', type: 'boolean', defaultValue: 'true' },
    { name: 'mode', type: 'enum:Mode', defaultValue: 'Mode.Fast' }
];
const variables = { globalVariables: VARIABLES, enums: [{ name: 'Mode', members: ['Slow', 'Fast'].map(name => ({ name, automaticValue: true })) }] };

/** What C leaves open for numbers with a sign, and what is no number. */
const AT_THE_EDGE = [
    ...['on + 2147483647', 'n - m * 2147483647', '-(m - 2147483647 - n)', 'n * n * (m * 99999999)', 'm >> m', 'n << 33', 'n << (m + 2147483647)', '(n + 2147483647) / 2'],
    ...['f * 100000000000', 'd * -100000000000', 'd * 1000', 'd * d * d * d * 100000', '-d * d * d * d * d * d', '(f - f) / (f - f)'].map(value => `String.format("%d", ${value})`),
    ...['(f - f) / (f - f) ? "yes" : "no"', '!((f - f) / (f - f))', '((f - f) / (f - f)) && on', '0.1 - 2147483647 >= -2147483647']
];

test('a variable for whole numbers keeps the last 32 bits of a larger fraction', async () => {
    // 12 * 300000000 is 3600000000, and less 2 ** 32 that is -694967296. The value for m is 0 / 0,
    // no number, which becomes 0.
    const set = { type: 'SetVariable', entries: [['n', 'n * 300000000.0'], ['m', '(f - f) / (f - f)']].map(([variable, value]) => ({ variable, value })) };
    const actions = { start: { type: 'Start' }, set, log: { type: 'Log', value: 'n + " " + m' } };
    const project = openLiteProject(makeLiteProject({ variables, pages: [{ name: 'Main', actions, lines: ['start -> set', 'set -> log'] }] }));
    // Without ticks all lines come from init, at the time 0.
    expect(await simulate(project, [])).toEqual(['0: -694967296 0']);
});

test('an action that calls itself without an end stops the simulator, which says so', async () => {
    const again = { type: 'CallAction', action: 'again' };
    // The variable "on" starts as true and nothing changes it, so each call leads to the next.
    const actions = [{ name: 'again', actions: { start: { type: 'Start' }, on: { type: 'IsTrue', value: 'on' }, again }, lines: ['start -> on', 'on.True -> again'] }];
    const project = openLiteProject(makeLiteProject({ variables, actions, pages: [{ name: 'Main', actions: { start: { type: 'Start' }, again }, lines: ['start -> again'] }] }));
    await expect(simulate(project, [])).rejects.toThrow('The action has called itself 500 times without an end');
});

test('both calculate alike', async () => {
    const random = new RandomParts(1);
    // 18 edge cases come before the random ones. Among them, "m >> m" shifts by -7, "n << 33" by
    // more than the 32 bits there are, and "on + 2147483647" goes past the largest whole number.
    const values = [...AT_THE_EDGE, ...Array.from({ length: 300 }, () => random.makeExpression())];
    const logs = values.map((value, index) => [`log${index}`, { type: 'Log', value }]);
    // One chain from start through all logs, so line number i belongs to value number i. No tick
    // runs, so no picture gets in between.
    const lines = values.map((_, index) => `${index > 0 ? `log${index - 1}` : 'start'} -> log${index}`);
    const project = openLiteProject(makeLiteProject({ variables, pages: [{ name: 'Main', actions: { start: { type: 'Start' }, ...Object.fromEntries(logs) }, lines }] }));
    const expected = await simulate(project, []);
    // The compiler finds many of them silly.
    const made = DeviceProgram.compile(project, folder, '', '-w', '-O2', '-fsanitize=undefined,float-cast-overflow', '-fno-sanitize-recover=all').run([]);
    // With its expression in front of each result, a difference shows at once which one it comes
    // from.
    expect(values.map((value, index) => `${value}: ${made[index]}`)).toEqual(values.map((value, index) => `${value}: ${expected[index]}`));
});

test('flows take the same ways in both', async () => {
    const random = new RandomParts(5);
    const ticks = Array.from({ length: 40 }, (_, index): Tick => [index * 17, 0, 0, false]);
    const pages: ReturnType<RandomParts['makeFlow']>[] = [];
    // Pages that are dropped don't count, so the loop goes on until 20 are good, and the next try
    // reuses the name.
    while (pages.length < 20) {
        const page = random.makeFlow(`P${pages.length}`);
        const project = openLiteProject(makeLiteProject({ variables, pages: [page] }));
        const canRun = compileProgram(project).problems.messages.length === 0;
        // A flow without an end makes simulate throw; it then counts as one without lines and is
        // dropped.
        const lines = canRun ? await simulate(project, ticks).catch(() => []) : [];
        if (lines.length > 5) pages.push(page);
    }
    // All pages together are simulated anew: n is global, so the lines of a page that ran alone
    // need not hold here.
    const project = openLiteProject(makeLiteProject({ variables, pages }));
    expect(DeviceProgram.compile(project, folder, '', '-w').run(ticks)).toEqual(await simulate(project, ticks));
});

test('a new project runs as it is', async () => {
    const project = openLiteProject(JSON.parse(readFileSync('resources/projects/templates/qel-gui-lite.qel-project', 'utf8')) as object);
    const ticks: Tick[] = [[0, 0, 0, false], [20, 50, 50, true], [40, 50, 50, false], [60, -1, -1, false]];
    const simulated = await simulate(project, ticks);
    // Cuts off the sum, eight hex digits, as it changes with each new look of the template. The
    // tick at 60 changes nothing and so has no line.
    expect(simulated.map(line => line.slice(0, -8))).toEqual(['0: picture ', '20: picture ', '40: picture ']);
    expect(DeviceProgram.compile(project, folder).run(ticks)).toEqual(simulated);
});
