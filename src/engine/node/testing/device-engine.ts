import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { mkdir, readdir, readFile, rename, rm, stat, writeFile } from 'node:fs/promises';
import { dirname, join, resolve } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { makeProgramFolder } from '../../../base/node/testing/program-folder.ts';
import { getHeaderOptions } from '../../../lvgl/node/testing/lvgl-header.ts';
import { makeLvglStandIn } from '../../../lvgl/node/testing/lvgl-stand-in.ts';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { joinedFolder } from '../../../../scripts/device-engine.mjs';

const FLAGS = ['-std=c++17', '-Wall', '-Wextra', '-fno-exceptions', '-fno-rtti', '-DLV_USE_PRIVATE_API'];

export interface DeviceOutcome {
    logs: string[];
    variables: string[];
    /** What screens got for the properties of their widgets. */
    texts: string[];
    /** The functions of LVGL that were called. */
    calls: string[];
    /** What ended the flows; no text that a screen didn't get. */
    error?: string;
    /** How many blocks of memory were not given back. */
    blocks: number;
    /** The most bytes that were in use at a time. */
    most: number;
    /** In how many further runs a reservation of memory failed, without harm. */
    failures: number;
    /** What was measured, in nanoseconds. */
    step?: number;
    changed?: number;
    unchanged?: number;
}

/** With what finds most mistakes while it runs, and what programs may ask for, although flows can't do with it. */
const CHECKS = ['-O1', '-fsanitize=address,undefined', '-fno-sanitize-recover=all', '-ffinite-math-only'];

/** The engine for devices as a program of this computer. */
export class DeviceEngine {
    private constructor(
        private readonly program: string,
        /** What the compiler had to say. */
        readonly warnings: string
    ) {}

    /** Compiled once for all tests, until a source changes. */
    static async compile(version: LvglVersion = '9.2.2', flags: readonly string[] = CHECKS): Promise<DeviceEngine> {
        const main = resolve('src/device-engine/testing/run-flow.cpp');
        const code = await readFile(join(joinedFolder, 'qel-flow.cpp'), 'utf8');
        const standIn = makeLvglStandIn(version, code);
        const inputs = [code, standIn, flags.join(' '), ...(await Promise.all([main, resolve('src/device-engine/testing/mqtt-client.h'), join(joinedFolder, 'qel-flow.h')].map(path => readFile(path, 'utf8'))))];
        const kept = resolve('node_modules/.programs', `device-engine-${createHash('sha256').update(inputs.join()).digest('hex').slice(0, 16)}`);
        await inTurn(kept, () => build(version, [...flags, main], standIn, kept));
        return new DeviceEngine(join(kept, 'run-flow'), await readFile(join(kept, 'warnings'), 'utf8'));
    }

    /** `testing/run-flow.cpp` says what the calls can be. */
    run(image: Uint8Array, calls: readonly string[]): DeviceOutcome {
        const { stdout, stderr, status, signal } = spawnSync(this.program, calls, { input: image, encoding: 'utf8', timeout: 20_000, maxBuffer: 1 << 28 });
        if (status !== 0) throw new Error(`The engine ended with ${signal ?? status}\n${stderr}\n${stdout.slice(-1000)}`);
        const outcome: DeviceOutcome = { logs: [], variables: [], texts: [], calls: [], blocks: 0, most: 0, failures: 0 };
        for (const line of stdout.trim().split('\n')) {
            const { log, error, variable, text, call, ...memory } = JSON.parse(line) as { [kind: string]: string | undefined };
            if (log !== undefined) outcome.logs.push(log);
            if (variable !== undefined) outcome.variables.push(variable);
            if (text !== undefined) outcome.texts.push(text);
            if (call !== undefined) outcome.calls.push(call);
            if (error !== undefined && !error.startsWith('text: ')) outcome.error = error;
            Object.assign(outcome, memory);
        }
        return outcome;
    }
}

/** Nobody compiles for longer: whoever began has been ended. */
const LONGEST_BUILD = 120_000;

/** Several tests begin at the same time: one makes the folder, the others wait for it. */
async function inTurn(kept: string, make: () => Promise<void>): Promise<void> {
    const lock = `${kept}.lock`;
    await mkdir(dirname(kept), { recursive: true });
    while (!existsSync(kept)) {
        const isFirst = await writeFile(lock, '', { flag: 'wx' }).then(
            () => true,
            () => false
        );
        // Another one may have made it between the two questions.
        if (isFirst) await (existsSync(kept) ? Promise.resolve() : make()).finally(() => rm(lock));
        else if (Date.now() - ((await stat(lock).catch(() => undefined))?.mtimeMs ?? Infinity) > LONGEST_BUILD) await rm(lock, { force: true });
        else await setTimeout(100);
    }
}

async function build(version: LvglVersion, options: readonly string[], standIn: string, kept: string): Promise<void> {
    const folder = makeProgramFolder('device-engine');
    await writeFile(join(folder, 'lvgl-stand-in.cpp'), standIn);
    const parts = ['qel-flow-lz4.c', 'qel-flow-sha256.c'].map(name => join(joinedFolder, name));
    const all = [...FLAGS, ...options, ...getHeaderOptions(version), `-I${folder}`, `-I${joinedFolder}`, ...parts, '-o', join(folder, 'run-flow')];
    const { error, stderr } = spawnSync('g++', all, { encoding: 'utf8' });
    if (error) throw new Error('There is no compiler: install g++', { cause: error });
    await writeFile(join(folder, 'warnings'), stderr);
    await rename(folder, kept);
    for (const name of await readdir(dirname(kept))) {
        const path = join(dirname(kept), name);
        const isOld = name.startsWith('device-engine-') && (await stat(path)).mtimeMs < Date.now() - 24 * 60 * 60 * 1000;
        if (isOld) await rm(path, { recursive: true });
    }
}
