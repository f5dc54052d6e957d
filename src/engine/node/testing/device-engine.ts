import { spawnSync } from 'node:child_process';
import { rm } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { makeProgramFolder } from '../../../base/node/testing/program-folder.ts';
import writeDeviceEngine, { joinedFolder } from '../../../../scripts/device-engine.mjs';

const sources = resolve('src/device-engine');
const FLAGS = ['-std=c++17', '-Wall', '-Wextra', '-fno-exceptions', '-fno-rtti', `-I${join(sources, 'testing')}`, `-I${joinedFolder}`];

export interface DeviceOutcome {
    logs: string[];
    variables: string[];
    error?: string;
    /** How many blocks of memory were not given back. */
    blocks: number;
    /** The most bytes that were in use at a time. */
    most: number;
}

/** The engine for devices as a program of this computer. */
export class DeviceEngine {
    private constructor(
        private readonly folder: string,
        /** What the compiler had to say. */
        readonly warnings: string
    ) {}

    static async compile(...flags: string[]): Promise<DeviceEngine> {
        await writeDeviceEngine();
        const folder = makeProgramFolder('device-engine');
        const { error, stderr } = spawnSync('g++', [...FLAGS, ...flags, join(sources, 'testing/run-flow.cpp'), '-o', join(folder, 'run-flow')], { encoding: 'utf8' });
        if (error) throw new Error('There is no compiler: install g++', { cause: error });
        return new DeviceEngine(folder, stderr);
    }

    /** Runs the first page. Each call is "start", "run" or a number of milliseconds that pass. */
    run(image: Uint8Array, calls: readonly string[]): DeviceOutcome {
        const { stdout, stderr, status, signal } = spawnSync(join(this.folder, 'run-flow'), calls, { input: image, encoding: 'utf8', timeout: 20_000, maxBuffer: 1 << 28 });
        if (status !== 0) throw new Error(`The engine ended with ${signal ?? status}\n${stderr}\n${stdout.slice(-1000)}`);
        const outcome: DeviceOutcome = { logs: [], variables: [], blocks: 0, most: 0 };
        for (const line of stdout.trim().split('\n')) {
            const { log, error, variable, ...memory } = JSON.parse(line) as { log?: string; error?: string; variable?: string };
            if (log !== undefined) outcome.logs.push(log);
            if (variable !== undefined) outcome.variables.push(variable);
            if (error !== undefined) outcome.error = error;
            Object.assign(outcome, memory);
        }
        return outcome;
    }

    remove(): Promise<void> {
        return rm(this.folder, { recursive: true });
    }
}
