import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { getHeaderOptions, runCompiler } from './lvgl-header.ts';

/** The program brings memory and the clock, the stand-in's own code the events. */
const OWN = /^lv_(malloc|free|mem_alloc|mem_free|tick_get|event_get_\w+)$/;
const DECLARATION = /^((?:const |struct )?\w+ \*?)(lv_\w+)\((.*?)\)(?: __attribute__.*)?;$/gm;

const PARTS = ['objects', 'screens', 'deletion', 'input', 'functions'];

/**
 * C++ that stands in for the functions of LVGL which a text uses, so that it can be linked and run without LVGL: each notes its call,
 * whatever was set can be read again, and what LVGL deletes is deleted. The files in `stand-in` say what a program can ask of it.
 */
export function makeLvglStandIn(version: LvglVersion, code: string): string {
    const { stdout, stderr } = runCompiler('cc', ['-E', '-P', ...getHeaderOptions(version), '-DLV_USE_PRIVATE_API', 'lvgl.h']);
    if (stderr) throw new Error(stderr);
    const used = new Set([...code.matchAll(/\blv_\w+/g)].map(([name]) => name));
    const definitions: string[] = [];
    for (const [, type = '', name = '', parameters = ''] of stdout.matchAll(DECLARATION)) {
        if (!used.has(name) || OWN.test(name)) continue;
        const types = parameters === 'void' ? [] : parameters.split(', ').filter(each => each !== '...');
        const head = `${type}${name}(${[...types.map((each, index) => declare(each, `a${index}`)), ...(parameters.endsWith('...') ? ['...'] : [])].join(', ')})`;
        definitions.push(`${head} { return answer<${type.trim()}>("${name}"${types.map((_, index) => `, a${index}`).join('')}); }`);
    }
    const constants = [...stdout.matchAll(/^extern const \w+ (lv_\w+);$/gm)].map(([, name]) => name!).filter(name => used.has(name));
    for (const name of constants) definitions.push(`const decltype(${name}) ${name} = {};`);
    const classes = constants.flatMap(name => (name.endsWith('_class') ? `{&${name}, "${name.slice('lv_'.length, -'_class'.length)}"},` : []));
    const parts = PARTS.map(name => readFileSync(join(import.meta.dirname, `stand-in/${name}.h`), 'utf8'));
    return `${parts.join('\n')}\nextern "C" {\n${definitions.join('\n')}\n}\nconst ClassName classNames[] = { ${classes.join(' ')} {nullptr, nullptr} };\n`;
}

/** Arrays have their length behind the name. */
function declare(type: string, name: string): string {
    const [, start = type, end = ''] = /^([^[]*)(\[.*)$/.exec(type) ?? [];
    return `${start.trim()} ${name}${end}`;
}
