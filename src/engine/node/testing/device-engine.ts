import { spawnSync } from 'node:child_process';
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { makeProgramFolder } from '../../../base/node/testing/program-folder.ts';
import { getHeaderOptions } from '../../../lvgl/node/testing/lvgl-header.ts';
import { makeLvglStandIn } from '../../../lvgl/node/testing/lvgl-stand-in.ts';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import writeDeviceEngine, { joinedFolder } from '../../../../scripts/device-engine.mjs';

const FLAGS = ['-std=c++17', '-Wall', '-Wextra', '-fno-exceptions', '-fno-rtti', '-DLV_USE_PRIVATE_API'];

export interface DeviceOutcome {
    logs: string[];
    variables: string[];
    /** What screens got for the properties of their widgets. */
    texts: string[];
    /** The functions of LVGL that were called. */
    calls: string[];
    error?: string;
    /** How many blocks of memory were not given back. */
    blocks: number;
    /** The most bytes that were in use at a time. */
    most: number;
    /** In how many further runs a reservation of memory failed, without harm. */
    failures: number;
}

/** The engine for devices as a program of this computer. */
export class DeviceEngine {
    private constructor(
        private readonly folder: string,
        /** What the compiler had to say. */
        readonly warnings: string
    ) {}

    static async compile(version: LvglVersion, ...flags: string[]): Promise<DeviceEngine> {
        await writeDeviceEngine();
        const folder = makeProgramFolder('device-engine');
        // The header that tests have for LVGL declares all in one file.
        await mkdir(join(folder, 'lvgl/src'), { recursive: true });
        await writeFile(join(folder, 'lvgl/src/lvgl_private.h'), '');
        await writeFile(join(folder, 'lvgl-stand-in.cpp'), makeLvglStandIn(version, await readFile(join(joinedFolder, 'qel-flow.cpp'), 'utf8')));
        const program = resolve('src/device-engine/testing/run-flow.cpp');
        const parts = ['qel-flow-lz4.c', 'qel-flow-sha256.c'].map(name => join(joinedFolder, name));
        const options = [...FLAGS, ...flags, ...getHeaderOptions(version), `-I${folder}`, `-I${joinedFolder}`, program, ...parts, '-o', join(folder, 'run-flow')];
        const { error, stderr } = spawnSync('g++', options, { encoding: 'utf8' });
        if (error) throw new Error('There is no compiler: install g++', { cause: error });
        return new DeviceEngine(folder, stderr);
    }

    /** `testing/run-flow.cpp` says what the calls can be. */
    run(image: Uint8Array, calls: readonly string[]): DeviceOutcome {
        const { stdout, stderr, status, signal } = spawnSync(join(this.folder, 'run-flow'), calls, { input: image, encoding: 'utf8', timeout: 20_000, maxBuffer: 1 << 28 });
        if (status !== 0) throw new Error(`The engine ended with ${signal ?? status}\n${stderr}\n${stdout.slice(-1000)}`);
        const outcome: DeviceOutcome = { logs: [], variables: [], texts: [], calls: [], blocks: 0, most: 0, failures: 0 };
        for (const line of stdout.trim().split('\n')) {
            const { log, error, variable, text, call, ...memory } = JSON.parse(line) as { [kind: string]: string | undefined };
            if (log !== undefined) outcome.logs.push(log);
            if (variable !== undefined) outcome.variables.push(variable);
            if (text !== undefined) outcome.texts.push(text);
            if (call !== undefined) outcome.calls.push(call);
            if (error !== undefined) outcome.error = error;
            Object.assign(outcome, memory);
        }
        return outcome;
    }

    remove(): Promise<void> {
        return rm(this.folder, { recursive: true });
    }
}
