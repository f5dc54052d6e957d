// Compiles the library for the smallest devices to the WebAssembly module with which pages and flows are shown (resources/qel-gui-lite). The module is
// kept in the repository, so that nobody needs the compiler who doesn't change the library: Debian's packages clang, lld and wasi-libc.
import { spawnSync } from 'node:child_process';
import { dirname, join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';

const folder = join(dirname(fileURLToPath(import.meta.url)), '../resources/qel-gui-lite');
export const moduleFile = join(folder, 'qel-gui-lite.wasm');

/**
 * The module says itself which compiler has made it. Only the compiler itself hears how far to optimize: where clang's driver knows it too, the driver
 * has the module made over by any "wasm-opt" that it finds on the path, and nothing in the module tells.
 */
const OPTIONS = ['--target=wasm32-wasi', '-Xclang', '-O2', '-mbulk-memory', '-nostdlib', '-std=c99', '-Wall', '-Wextra', '-Werror', '-Wl,--no-entry,--strip-debug'];

export default function compileModule(outfile = moduleFile) {
    const sources = ['qel-gui-lite.c', 'qel-gui-lite-module.c'].map(name => join(folder, name));
    const { error, status, stderr } = spawnSync('clang', [...OPTIONS, ...sources, '-o', outfile], { encoding: 'utf8' });
    if (error || status !== 0) throw new Error(error ? 'There is no compiler: install clang, lld and wasi-libc' : stderr);
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
    compileModule();
    console.log(`Compiled ${relative(process.cwd(), moduleFile)}`);
}
