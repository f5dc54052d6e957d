import { spawnSync } from 'node:child_process';
import { getOutput } from '../../../flow/common/testing/open-project.ts';
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import '../../../actions/common/register-actions.ts';
import { makeProgramFolder } from '../../../base/node/testing/program-folder.ts';
import { buildWithoutWindow } from '../../../build/node/build-without-window.ts';
import '../../../flow/common/register-flow-language.ts';
import { findCompilers, getHeaderOptions, runCompiler } from '../../../lvgl/node/testing/lvgl-header.ts';
import { makeLvglStandIn } from '../../../lvgl/node/testing/lvgl-stand-in.ts';
import '../../../lvgl-widgets/common/register-lvgl-widgets.ts';
import '../../../pages/common/register-pages.ts';
import { MessageType } from '../../../project/common/model/message.ts';
import { loadProject } from '../../../project/common/store/project-text.ts';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { nodeProjectFiles } from '../../../project/node/project-files.ts';
import { provideProjectFiles } from '../../../project/common/store/project-files.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';

const RUN_SCREENS = join(import.meta.dirname, '../../../device-engine/testing/run-screens.cpp');
const TEMPLATES = join(import.meta.dirname, '../../../../resources/projects/templates/v0.23.0');
/**
 * `-Werror` turns a mere warning in generated code into a failed compile.
 */
const WARNINGS = ['-Wall', '-Wextra', '-Werror'];

export interface ShownObject {
    isHidden: boolean;
    isChecked: boolean;
    text?: string;
    value?: number;
}

/**
 * One line of the program's output. It is parsed with a cast and no check, so these fields have to
 * agree with what `run-screens.cpp` prints.
 */
export interface DeviceState {
    /** By the name of its object. */
    screen: string;
    variables: string[];
    objects: Record<string, ShownObject>;
    logs: string[];
    errors: string[];
    /** The functions of LVGL that were called. */
    calls: string[];
}

/** The generated program of a project with flows, compiled as firmware would be. */
export class DeviceProgram {
    private readonly folder = makeProgramFolder('device-program');
    private readonly sources = join(this.folder, 'src');

    /**
     * Creates the folder and nothing more, which is why it is private: `make` fills the folder
     * before anyone gets the object.
     */
    private constructor(
        private readonly version: LvglVersion,
        private readonly variableCount: number,
        /** What finds mistakes while the program runs. */
        private readonly checks: readonly string[]
    ) {}

    /** Builds a project as the wizard would have made it, and compiles what comes out, together with the code that firmware has, in C or C++. */
    static async make(projectText: string, ownCode = '', checks: readonly string[] = [], ownFile: 'firmware.c' | 'firmware.cpp' = 'firmware.c'): Promise<DeviceProgram> {
        provideProjectFiles(nodeProjectFiles);
        const json = JSON.parse(projectText);
        const { general, build } = json.settings;
        // Version 8.4.0 takes the template for 8.3 and any other version, such as 9.2.2, the one
        // for 9.0.
        const template = JSON.parse(readFileSync(join(TEMPLATES, `LVGL with QEL Flow-${general.lvglVersion === '8.4.0' ? '8.3' : '9.0'}.qel-project`), 'utf8'));
        // The order counts: build settings of the test override those of the template, but the
        // files and the destination come last and can't be overridden. `src` has to agree with
        // `sources`, where the compile looks for the result.
        const settings = { general, build: { ...template.settings.build, ...build, files: template.settings.build.files, destinationFolder: 'src' } };
        const store = ProjectStore.create({ type: 'project-editor' });
        const project = loadProject(store, { ...json, settings });
        // Native variables aren't counted. The number reaches the linked program as
        // `VARIABLE_COUNT`.
        const program = new DeviceProgram(general.lvglVersion, project.variables!.globalVariables.filter(({ native }) => !native).length, checks);
        store.setProject(project, join(program.folder, 'a.qel-project'));
        await buildWithoutWindow(store, true);
        // Warnings of the build are let through; errors stop here, before a compiler would
        // complain less clearly.
        const errors = getOutput(project).filter(({ type }) => type === MessageType.ERROR);
        if (errors.length > 0) throw new Error(errors.map(({ text }) => text).join('\n'));
        // Written after the build and before the compile, which takes whatever lies in the folder.
        // Even without code of its own, the file shows that `ui.h` can be included from C, or from
        // C++ if so chosen.
        writeFileSync(join(program.sources, ownFile), `#include "ui.h"\n${ownCode}`);
        program.compile();
        return program;
    }

    remove(): void {
        rmSync(this.folder, { recursive: true });
    }

    private get options(): string[] {
        return [...getHeaderOptions(this.version), '-DLV_USE_PRIVATE_API', '-I.'];
    }

    private check(compiler: string, args: string[]): void {
        const { stderr } = runCompiler(compiler, args, this.sources);
        // Any output on stderr counts as a failure, so a compiler's note is enough to throw.
        if (stderr) throw new Error(stderr);
    }

    private compile(): void {
        const names = readdirSync(this.sources);
        // With `-c` each source gives an object file beside it, and `link` collects these by their
        // ending.
        this.check('gcc', ['-std=gnu11', ...WARNINGS, ...this.options, ...this.checks, '-c', ...names.filter(name => name.endsWith('.c'))]);
        // Shared by both C++ compilers. `-c` and the runtime checks are added for g++ alone, since
        // clang++ just reads the code and produces nothing.
        const inCpp = ['-std=c++17', '-fno-exceptions', '-fno-rtti', ...WARNINGS, ...this.options, ...names.filter(name => name.endsWith('.cpp'))];
        this.check('g++', [...inCpp, ...this.checks, '-c']);
        // It complains of other things.
        if (findCompilers().includes('clang')) this.check('clang++', [...inCpp, '-fsyntax-only']);
    }

    /** What stands in for LVGL, and the program that lets things happen. */
    private link(): void {
        const names = readdirSync(this.sources);
        const screens = readFileSync(join(this.sources, 'screens.h'), 'utf8');
        // Takes the names of the pointers in the first `_objects_t` struct, in their order:
        // `lv_obj_t *main;` gives `main`. The `s` flag lets the match run over several lines.
        const members = /struct _objects_t \{(.*?)\}/s.exec(screens)![1]!.matchAll(/\*(\w+);/g);
        writeFileSync(join(this.sources, 'object-names.inc'), Array.from(members, ([, name]) => `"${name}",\n`).join(''));
        const code = names.filter(name => /\.(c|cpp|h)$/.test(name)).map(name => readFileSync(join(this.sources, name), 'utf8'));
        writeFileSync(join(this.sources, 'lvgl-stand-in.cpp'), makeLvglStandIn(this.version, code.join('\n')));
        const objects = names.filter(name => name.endsWith('.o'));
        // The checks are passed again because options such as GCC's sanitizers are needed both
        // when compiling and when linking.
        this.check('g++', ['-std=c++17', ...this.checks, ...this.options, `-DVARIABLE_COUNT=${this.variableCount}`, RUN_SCREENS, ...objects, '-o', 'program']);
    }

    /** Lets these things happen, and answers how things stood at the beginning and after each. */
    run(events: readonly string[]): DeviceState[] {
        // Linking waits until a program is first run, so a test that just wants the code compiled
        // doesn't pay for it.
        if (!readdirSync(this.sources).includes('program')) this.link();
        // Events go in one per line, so an event can't contain a line break. Output may reach 64
        // MiB; beyond that Node ends the program, and the status below is null.
        const { stdout, stderr, status } = spawnSync(join(this.sources, 'program'), { input: events.map(event => `${event}\n`).join(''), encoding: 'utf8', maxBuffer: 2 ** 26 });
        if (status !== 0) throw new Error(stderr || `The program ended with ${status}`);
        // Two events give three lines: index 0 is the beginning, and index `i` the state after
        // `events[i - 1]`, which is how `compareWithDevice` pairs them.
        return stdout.trim().split('\n').map(line => JSON.parse(line) as DeviceState);
    }
}
