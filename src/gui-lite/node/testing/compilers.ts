import { spawnSync } from 'node:child_process';
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { makeProgramFolder } from '../../../base/node/testing/program-folder.ts';

const PROGRAM = '#include <stdio.h>\nint main(void) { return puts("") < 0; }';

const compile = (compiler: string, flags: string[], program: string): boolean =>
    spawnSync(compiler, [...flags, '-x', 'c', '-', '-o', program], { input: PROGRAM }).status === 0;

/** Not every computer has what it takes for other processors. */
export const canCompile = (compiler: string, ...flags: string[]): boolean => compile(compiler, flags, '/dev/null');

/** Many virtual machines can't run programs for 32 bits, though the compiler makes them. */
export function canRun(compiler: string, ...flags: string[]): boolean {
    const folder = makeProgramFolder('compilers');
    try {
        const program = join(folder, 'program');
        return compile(compiler, flags, program) && spawnSync(program).status === 0;
    } finally {
        rmSync(folder, { recursive: true });
    }
}
