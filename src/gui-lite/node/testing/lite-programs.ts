/*
 * Gives tests two ways to run one project on the same ticks: as a native program made from its C
 * code and the library, and in the simulator with the WebAssembly module. Both answer with lines
 * of the time and either a log or the sum of a changed picture, so that the lists can be compared
 * directly. The imports without names register actions, widgets, pages and the flow language,
 * which has to happen before a project is loaded.
 */
import { spawnSync } from 'node:child_process';
import { copyFileSync, readFileSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import '../../../actions/common/register-actions.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import { loadProject } from '../../../project/common/store/project-text.ts';
import '../../../flow/common/register-flow-language.ts';
import '../../../pages/common/register-pages.ts';
import type { Project } from '../../../project/common/project/project.ts';
import '../../../widgets/common/register-widgets.ts';
import { SectionPrinter } from '../../common/c-code/sections.ts';
import { compileLiteModule, provideLiteModule } from '../../common/module/lite-module.ts';
import { compileProgram } from '../../common/program/program.ts';
import { Simulator, type Work } from '../../common/run/simulator.ts';

const LIBRARY = resolve('resources/qel-gui-lite');

// Done on import, so simulate finds the module without a step of the caller. The file is read only
// when the module is asked for.
provideLiteModule(async () => readFileSync(join(LIBRARY, 'qel-gui-lite.wasm')));

/** The time, the place of the pointer, and whether it is pressed. */
export type Tick = readonly [time: number, x: number, y: number, isPressed: boolean];

export function openLiteProject(json: object): Project {
    const store = ProjectStore.create({ type: 'project-editor' });
    const project = loadProject(store, json);
    store.setProject(project, undefined);
    return project;
}

/** Compiles the code of a project into a program, which tells its logs and a sum of each picture. */
export class DeviceProgram {
    private constructor(private readonly path: string) {}

    /** With the code that the project's firmware has. */
    static compile(project: Project, folder: string, ownCode = '', ...flags: string[]): DeviceProgram {
        const printer = new SectionPrinter(compileProgram(project));
        writeFileSync(join(folder, 'ui.h'), `${printer.buildDecl()}\n`);
        // The own code comes last, where it can use all that the generated code declares.
        writeFileSync(join(folder, 'ui.c'), `#include "ui.h"\n\n${printer.buildDef()}\n${ownCode}`);
        for (const name of ['qel-gui-lite.c', 'qel-gui-lite.h']) copyFileSync(join(LIBRARY, name), join(folder, name));
        const { displayWidth, displayHeight } = project.settings.general;
        // Other flags give another program, but the same flags in the same folder replace it. A
        // program has to run before the next project is compiled that way.
        const path = join(folder, `run${flags.join('')}`);
        const size = [`-DWIDTH=${displayWidth}`, `-DHEIGHT=${displayHeight}`];
        const sources = ['ui.c', 'qel-gui-lite.c'].map(name => join(folder, name));
        // Because of -Werror a single warning in the generated code fails the build, unless the
        // caller passes -w.
        const options = ['-std=c99', '-Wall', '-Wextra', '-pedantic', '-Werror', ...flags, ...size, `-I${folder}`, join(import.meta.dirname, 'run-program.c'), ...sources, '-o', path];
        const { error, status, stderr } = spawnSync('cc', options, { encoding: 'utf8' });
        if (error || status !== 0) throw new Error(error ? 'There is no compiler: install gcc' : stderr);
        return new DeviceProgram(path);
    }

    run(ticks: readonly Tick[]): string[] {
        // One line for each tick, such as "17 10 5 1" for a press at 10, 5.
        const input = ticks.map(([time, x, y, isPressed]) => `${time} ${x} ${y} ${Number(isPressed)}\n`).join('');
        const { stdout, stderr } = spawnSync(this.path, { input, encoding: 'utf8' });
        // Messages on stderr follow the output as further lines, so a comparison can't miss them.
        return (stdout + stderr).trimEnd().split('\n');
    }
}

const MOST_STEPS = 10_000;

/** Does the same in the simulator. */
export async function simulate(project: Project, ticks: readonly Tick[], module?: object): Promise<string[]> {
    const { displayWidth: width = 1, displayHeight: height = 1 } = project.settings.general;
    const lines: string[] = [];
    let now = 0;
    const finish = (work: Work) => {
        // Each next() is one step of the work. The limit turns a flow that runs forever into an
        // error instead of a test that hangs.
        for (let count = 0; !work.next().done; count++) if (count > MOST_STEPS) throw new Error('The flow does not end');
    };
    // The clock stands still during a tick: logs and the flow see the time that the loop below has
    // set, or 0 during init.
    const host = { getTick: () => now, onLog: (text: string) => void lines.push(`${now}: ${text}`), onCall: () => {}, onReturn: () => {} };
    const simulator = new Simulator(compileProgram(project), module ?? (await compileLiteModule()), { width, height }, host);
    finish(simulator.init());
    let last = 0;
    for (const [time, x, y, isPressed] of ticks) {
        now = time;
        finish(simulator.tick(x, y, isPressed));
        const picture = simulator.module.takePicture();
        // Without a new picture the last sum stays. One drawn again with the same pixels has the
        // same sum, so it makes no line either.
        const sum = picture ? sumOf(picture) : last;
        if (sum !== last) lines.push(`${now}: picture ${sum.toString(16).padStart(8, '0')}`);
        last = sum;
    }
    return lines;
}

/** Of the pixels as the device has them. */
function sumOf(picture: Uint8ClampedArray): number {
    let sum = 0;
    for (let at = 0; at < picture.length; at += 4) {
        // Packs red, green and blue into 5, 6 and 5 bits and leaves out the fourth byte: 255, 128,
        // 0 gives 63488 + 1024 + 0 = 64512. Colors that differ only in the lower bits count as
        // equal.
        const pixel = ((picture[at]! >> 3) << 11) | ((picture[at + 1]! >> 2) << 5) | (picture[at + 2]! >> 3);
        // Math.imul keeps the low 32 bits and ">>> 0" makes them unsigned, as a uint32_t in C
        // does. Each step builds on the one before, so the order of the pixels matters.
        sum = Math.imul(sum ^ pixel, 16777619) >>> 0;
    }
    return sum;
}
