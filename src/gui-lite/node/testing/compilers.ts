import { spawnSync } from 'node:child_process';

const PROGRAM = '#include <stdio.h>\nint main(void) { return puts(""); }';

/** Not every computer has what it takes for other processors. */
export const canCompile = (compiler: string, ...flags: string[]): boolean =>
    spawnSync(compiler, [...flags, '-x', 'c', '-', '-o', '/dev/null'], { input: PROGRAM }).status === 0;
