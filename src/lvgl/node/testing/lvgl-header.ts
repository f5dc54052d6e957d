import { spawnSync } from 'node:child_process';
import { join } from 'node:path';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';

/** The folder of `lvgl.h`, which declares what LVGL's own headers do. */
const FOLDER = join(import.meta.dirname, '../../../../tests/data/lvgl');

/** 90202 for 9.2.2. */
const toNumber = (version: LvglVersion): number => version.split('.').reduce((number, part) => number * 100 + Number(part), 0);

/** What makes a C compiler take the header for one version. */
export const getHeaderOptions = (version: LvglVersion): string[] => [`-I${FOLDER}`, `-I${join(FOLDER, '..')}`, `-DLVGL=${toNumber(version)}`];

export function runCompiler(compiler: string, args: readonly string[], cwd: string = FOLDER): { stdout: string; stderr: string } {
    const { error, stdout, stderr } = spawnSync(compiler, args, { cwd, encoding: 'utf8', maxBuffer: 2 ** 26 });
    if (error) throw new Error(`There is no compiler "${compiler}": install it`, { cause: error });
    return { stdout, stderr };
}

/** GCC and Clang complain of different things: those of them that are installed. */
export function findCompilers(): string[] {
    const found = ['gcc', 'clang'].filter(compiler => !spawnSync(compiler, ['--version']).error);
    return found.length > 0 ? found : ['cc'];
}

interface Declared {
    text: string;
    /** Those of all enumerations. */
    numbers: { [name: string]: number };
    functions: ReadonlySet<string>;
}

/** Numbers and functions as LVGL itself has them. */
export function readLvglHeader(version: LvglVersion): Declared {
    const { stdout: text, stderr } = runCompiler('cc', ['-E', '-P', ...getHeaderOptions(version), '-DLV_USE_LOTTIE', 'lvgl.h']);
    if (stderr) throw new Error(stderr);
    const numbers: Declared['numbers'] = {};
    for (const [, members = ''] of text.matchAll(/\benum(?: \w+)? \{([^}]*)\}/g)) {
        let next = 0;
        for (const member of members.split(',')) {
            const [name = '', value] = member.split('=').map(part => part.trim());
            numbers[name] = value === undefined ? next : Number(value);
            next = numbers[name]! + 1;
        }
    }
    return { text, numbers, functions: new Set([...text.matchAll(/\b(_?lv_\w+)\(/g)].map(([, name]) => name!)) };
}
