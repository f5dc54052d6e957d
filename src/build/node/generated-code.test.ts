/*
 * Builds a firmware project full of odd names once, then checks the generated C and C++ with the
 * real compiler. The first test wants silence from the compiler; the second links the assets with
 * a small reader and compares what it prints with the project. Both work in the `out` folder that
 * `beforeAll` fills.
 */
import { spawnSync } from 'node:child_process';
import { copyFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { makeProgramFolder } from '../../base/node/testing/program-folder.ts';
import '../../actions/common/actions-part.ts';
import '../../widgets/common/widgets-part.ts';
import { buildCommands } from './cli.ts';
import { FIRMWARE_WITH_ODD_NAMES, NAMES } from './testing/odd-names.ts';

let folder: string;
/**
 * Returns what the compiler printed instead of checking its exit status, so a failed expectation
 * shows the message itself.
 */
const compile = (...args: string[]) => {
    const { error, stderr } = spawnSync('cc', ['-Wall', '-Werror', ...args], { cwd: join(folder, 'out'), encoding: 'utf8' });
    // Nothing is installed for a test: a computer that is to run it needs a compiler for C and C++.
    if (error) throw new Error('There is no compiler: install one that answers to "cc", such as gcc with g++', { cause: error });
    return stderr;
};

beforeAll(async () => {
    folder = makeProgramFolder('code');
    await writeFile(join(folder, 'a.qel-project'), JSON.stringify(FIRMWARE_WITH_ODD_NAMES));
    vi.spyOn(console, 'log').mockReturnValue();
    await buildCommands[0]!.run(join(folder, 'a.qel-project'));
    // These go beside the generated files because `compile` runs in that folder.
    for (const name of ['device.h', 'read-image.c']) await copyFile(join(import.meta.dirname, 'testing', name), join(folder, 'out', name));
});
afterAll(() => rm(folder, { recursive: true }));

test('code for any names compiles without a warning', () => {
    for (const file of ['enums.c', 'assets.c', 'compressed.c']) expect(compile('-std=c99', '-c', file), file).toBe('');
    expect(compile('-std=c++11', '-c', 'code.cpp')).toBe('');
});

test('firmware finds in the image what the project holds', () => {
    expect(compile('-std=c99', 'assets.c', 'read-image.c', '-o', 'read-image')).toBe('');
    const { stdout } = spawnSync(join(folder, 'out/read-image'), { encoding: 'utf8' });
    // The order counts as well. Pages differ in height, 100 for the first name and 101 for the
    // second, so a mix-up would show.
    expect(stdout.trim().split('\n')).toEqual([
        '~QEL 3, 320 x 240',
        ...NAMES.map((_, index) => `page 320 x ${100 + index}`),
        ...NAMES.map(name => `bitmap ${name}: 1 x 1`),
        ...NAMES.map(name => `theme ${name}`),
        ...NAMES.map(() => 'flow of 1 components'),
        'flow of 2 components'
    ]);
});
