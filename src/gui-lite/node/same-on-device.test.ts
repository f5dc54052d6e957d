import { readFileSync, rmSync } from 'node:fs';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { makeProgramFolder } from '../../base/node/testing/program-folder.ts';
import { DeviceProgram, openLiteProject, simulate, type Tick } from './testing/lite-programs.ts';
import { SAMPLE_CODE, SAMPLE_PROJECT } from './testing/sample-project.ts';

let folder: string;
beforeAll(() => void (folder = makeProgramFolder('lite-program')));
afterAll(() => rmSync(folder, { recursive: true }));

/** A user who presses everything on each page, for different times, and goes to the next one. */
function makeTicks(): Tick[] {
    const ticks: Tick[] = [];
    let time = 0;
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
            wait(26, 12, y, true);
            wait(2, -1, -1, false);
        }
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
    expect(simulated.length).toBeGreaterThan(200);
    expect(DeviceProgram.compile(project, folder, SAMPLE_CODE, '-O1', '-fsanitize=undefined').run(ticks)).toEqual(simulated);
});

test('a new project runs as it is', async () => {
    const project = openLiteProject(JSON.parse(readFileSync('resources/projects/templates/qel-gui-lite.qel-project', 'utf8')) as object);
    const ticks: Tick[] = [[0, 0, 0, false], [20, 50, 50, true], [40, 50, 50, false], [60, -1, -1, false]];
    const simulated = await simulate(project, ticks);
    expect(simulated.map(line => line.slice(0, -8))).toEqual(['0: picture ', '20: picture ', '40: picture ']);
    expect(DeviceProgram.compile(project, folder).run(ticks)).toEqual(simulated);
});
