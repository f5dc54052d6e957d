/*
 * Builds small C programs with the library and compares what they print: for several ways of
 * drawing, for 32 bits, for WebAssembly and for texts. The programs land in one folder that the
 * tests share, and run turns a failed exit into an exception, so a crash can't pass as output. The
 * last test builds the WebAssembly module again and holds it against the kept one.
 */
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { makeProgramFolder } from '../../base/node/testing/program-folder.ts';
import { canCompile, canRun } from './testing/compilers.ts';
import { openLiteProject, simulate, type Tick } from './testing/lite-programs.ts';
import { SAMPLE_PROJECT } from './testing/sample-project.ts';
import compileModule, { moduleFile } from '../../../scripts/lite-module.mjs';

const LIBRARY = resolve('resources/qel-gui-lite');
const STRICT = ['-std=c99', '-Wall', '-Wextra', '-pedantic', '-Werror', `-I${LIBRARY}`];
/**
 * Without the last flag a program would report undefined behaviour to stderr, go on and exit with
 * 0, and run would drop the message.
 */
const CHECKED = ['-O1', '-fsanitize=address,undefined', '-fno-sanitize-recover=all'];

let folder: string;
beforeAll(() => void (folder = makeProgramFolder('gui-lite')));
afterAll(() => rmSync(folder, { recursive: true }));

function run(command: string, ...args: string[]): string {
    const { error, status, stdout, stderr } = spawnSync(command, args, { encoding: 'utf8' });
    if (error) throw new Error(`${command} is not installed`, { cause: error });
    if (status !== 0) throw new Error(stderr);
    return stdout;
}

/** Each program once. */
function compile(compiler: string, source: string, ...flags: string[]): string {
    // The name is the source and the flags without their signs, as in "random-pagesm32Os". The
    // compiler is not part of it, so two compilers need different flags, or the second gets the
    // program of the first.
    const program = join(folder, `${source}${flags.join('').replace(/\W/g, '')}`);
    if (existsSync(program)) return program;
    run(compiler, ...STRICT, ...flags, join(import.meta.dirname, 'testing', `${source}.c`), join(LIBRARY, 'qel-gui-lite.c'), '-o', program);
    return program;
}

const hasClang = canCompile('clang', '--target=wasm32-wasi');

const TICKS = '200';
/** Pixels of a part, room for widgets, whether all is drawn in each tick. */
const WHOLE = ['16500', '87', '0'];

test.each([1, 2, 3, 4, 5, 6])('what has changed is drawn, and looks as if everything was: random pages %i', seed => {
    const program = compile('cc', 'random-pages', ...CHECKED);
    const draw = (...options: string[]) => run(program, String(seed), TICKS, ...options);
    const pictures = draw(...WHOLE);
    expect(draw('16500', '87', '1')).toBe(pictures);
    expect(draw('31', '87', '0')).toBe(pictures);
    // With room for only 6 widgets the pictures are not held against those above, just the two
    // ways of drawing against each other.
    expect(draw('1500', '6', '0')).toBe(draw('1500', '6', '1'));
});

test.skipIf(!canRun('cc', '-m32'))('a processor of 32 bits draws the same', () => {
    const [program, other] = [compile('cc', 'random-pages', '-O2'), compile('cc', 'random-pages', '-m32', '-Os')];
    for (let seed = 1; seed <= 20; seed++) expect(run(other, String(seed), TICKS, ...WHOLE)).toBe(run(program, String(seed), TICKS, ...WHOLE));
});

/**
 * After "-e" the first argument of node's own is the module's path. Passing the arguments on from
 * there puts the seed at the same place in argv as in a native program.
 */
const RUN_MODULE = `
    const { WASI } = require('node:wasi');
    const wasi = new WASI({ version: 'preview1', args: process.argv.slice(1) });
    WebAssembly.instantiate(require('node:fs').readFileSync(process.argv[1]), wasi.getImportObject()).then(({ instance }) => wasi.start(instance));`;

test.skipIf(!hasClang)('so does WebAssembly', () => {
    const [program, other] = [compile('cc', 'random-pages', '-O2'), compile('clang', 'random-pages', '--target=wasm32-wasi', '-O2')];
    for (let seed = 1; seed <= 3; seed++) expect(run(process.execPath, '--no-warnings', '-e', RUN_MODULE, other, String(seed), TICKS, ...WHOLE)).toBe(run(program, String(seed), TICKS, ...WHOLE));
});

test('texts are those of printf', () => {
    // The test passes only if the program prints nothing.
    expect(run(compile('cc', 'random-texts', ...CHECKED))).toBe('');
});

test.skipIf(!hasClang)('the WebAssembly module belongs to the sources', async () => {
    const file = join(folder, 'module.wasm');
    compileModule(file);
    const [made, kept] = [file, moduleFile].map(path => readFileSync(path)) as [Buffer, Buffer];
    // The "producers" section names the tools that made a module. As latin1 each byte becomes one
    // character, so different bytes can't look equal.
    const compilerOf = (bytes: Buffer) => WebAssembly.Module.customSections(new WebAssembly.Module(new Uint8Array(bytes)), 'producers').map(section => Buffer.from(section).toString('latin1'));
    const isSameCompiler = compilerOf(made).join() === compilerOf(kept).join();
    // Equal bytes can be asked for only when both modules name the same tools; the drawing below
    // is compared in either case.
    if (isSameCompiler) expect(made.equals(kept), 'npm run lite-module makes it anew').toBe(true);
    // Other compilers make other modules, which draw the same.
    const project = openLiteProject(SAMPLE_PROJECT);
    // Two ticks pressed, two released, at the times 0 to 1980.
    const ticks = Array.from({ length: 100 }, (_, index): Tick => [index * 20, 110, 56, index % 4 < 2]);
    expect(await simulate(project, ticks, new WebAssembly.Module(new Uint8Array(made)))).toEqual(await simulate(project, ticks));
});
