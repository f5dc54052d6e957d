// Joins the flow engine for devices (src/device-engine) into the few files that builds copy beside the code of a project.
import { build } from 'esbuild';
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { basename, dirname, join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const sources = join(root, 'src/device-engine');
export const joinedFolder = join(root, 'resources/qel-framework-amalgamation');

/** What a build replaces in the header: each must be there exactly once. */
const REPLACED_LINES = [
    '#define QEL_FLOW_QUEUE_SIZE 1000',
    '#define QEL_FLOW_EVAL_STACK_SIZE 20',
    '#define QEL_FOR_LVGL_LZ4_OPTION 1',
    '#define QEL_FOR_LVGL_SHA256_OPTION 1',
    '#define QEL_FOR_LVGL_MATH_OPTION 1',
    '#define QEL_FLOW_USES_OPERATION(number) 1',
    '#define QEL_FLOW_USES_COMPONENT(number) 1',
    '#define QEL_FLOW_USES_LVGL_ACTION(number) 1',
    '#include <lvgl/lvgl.h>',
    '#include <lvgl/src/lvgl_private.h>'
];

const TABLES = `
export * as components from './src/flow/common/component-type-ids.ts';
export { builtInFunctions, operationIndexes } from './src/flow/common/expression/built-in-functions.ts';
export { actionDefinitions } from './src/lvgl-widgets/common/actions/lvgl-action-type.ts';
import './src/lvgl-widgets/common/actions/catalog.ts';`;

async function readTables() {
    const { outputFiles } = await build({ stdin: { contents: TABLES, resolveDir: root, loader: 'ts' }, bundle: true, format: 'esm', write: false, logLevel: 'warning', loader: { '.wasm': 'binary' } });
    return import(`data:text/javascript;base64,${Buffer.from(outputFiles[0].contents).toString('base64')}`);
}

const listHeaders = folder => (existsSync(join(sources, folder)) ? readdirSync(join(sources, folder)).filter(name => name.endsWith('.h')).sort().map(name => `${folder}/${name}`) : []);
const include = files => files.map(file => `#include "${file}"`).join('\n');

/** The compiler drops the functions that the build says nothing uses. */
const ifUsed = (kind, number, name) => `QEL_FLOW_USES_${kind}(${number}) ? ${name} : nullptr`;

/** The functions with this prefix that the files define. */
const findFunctions = (files, pattern) => new Set(files.flatMap(file => [...readFileSync(join(sources, file), 'utf8').matchAll(pattern)].map(([, name]) => name)));

const KINDS = { integer: 'i', float: 'n', double: 'n', string: 's', date: 'd', blob: 'B' };

/**
 * What the evaluation must know of a function's operands: their number, or '*' when it stands on top of them, then the kind of each: i whole
 * number, n number, s text, d date, B blob, a array, . anything; '?' stands before those that may be missing. The last kind is also that of
 * all which follow. Names for errors stand behind a blank.
 */
function describeParameters(name, { parameters, arity }) {
    const kinds = parameters.map(({ type, isOptional, isRest }) => (isOptional && !isRest ? '?' : '') + (type.startsWith('array:') ? 'a' : (KINDS[type] ?? '.')));
    // Only arrays and blobs can be refused, so no error names what comes behind them.
    const named = kinds.findLastIndex(kind => /[aB]/.test(kind)) + 1;
    const names = named ? ` ${[name, ...parameters.slice(0, named).map(parameter => parameter.name)].join(' ')}` : '';
    return (typeof arity === 'number' ? arity : '*') + kinds.join('') + names;
}

/** What `expressions/operators.h` calculates. It works with ranges of these numbers, so their order counts. */
const OPERATORS =
    'add sub mul div mod left_shift right_shift binary_and binary_or binary_xor equal not_equal less greater less_or_equal greater_or_equal logical_and logical_or unary_plus unary_minus binary_one_complement not conditional'.split(' ');
/** What does the same as another function on a device. */
const SAME_FUNCTIONS = { 'Date.toLocaleString': 'Date.toString', 'Flow.makeArrayValue': 'Flow.makeValue' };
/** These the evaluation does itself. */
const BUILT_IN = ['Flow.typedPlace'];
/** Those that it knows beside them. */
const NAMED = [...BUILT_IN, 'Array.append', 'Array.insert'];
const GROUP_SIZE = 16;

function makeOperations({ builtInFunctions, operationIndexes }) {
    const files = listHeaders('expressions/functions');
    const defined = findFunctions(files, /^(?:Value|int32_t|bool|double) op_(\w+)\(/gm);
    const operators = Object.entries(operationIndexes).filter(([name]) => !builtInFunctions[name]);
    const missing = operators.filter(([name, index]) => OPERATORS[index] !== name).map(([name]) => name);
    const rows = [];
    const groups = [];
    // Many have the same parameters, so these stand in one text, and each function has the place where its own begin.
    const places = new Map();
    let length = 0;
    for (const [name, index] of Object.entries(operationIndexes).sort(([, a], [, b]) => a - b)) {
        if (!builtInFunctions[name]) continue;
        const parameters = describeParameters(name, builtInFunctions[name]);
        if (!places.has(parameters)) {
            places.set(parameters, length);
            length += parameters.length + 1;
        }
        const written = (SAME_FUNCTIONS[name] ?? name).replace('.', '_');
        const identifier = `op_${written}`;
        const isKnown = defined.has(written);
        if (!isKnown && !BUILT_IN.includes(name)) missing.push(name);
        const group = Math.floor(index / GROUP_SIZE);
        groups[group] ??= rows.length - (index % GROUP_SIZE);
        rows[groups[group] + (index % GROUP_SIZE)] = { run: isKnown ? ifUsed('OPERATION', index, identifier) : 'nullptr', place: places.get(parameters) + (isKnown ? ` | kindOf(${identifier})` : '') };
    }
    const all = Array.from(rows, row => row ?? { run: 'nullptr', place: 0 });
    const text = `/* The operators and functions that the evaluation knows itself. */
enum OperationNumber { ${[...operators, ...NAMED.map(name => [name, operationIndexes[name]])].map(([name, index]) => `OPERATION_${name.replace('.', '_')} = ${index}`).join(', ')} };

${include(['expressions/operators.h', ...files])}

/* The functions by their numbers, in groups of up to ${GROUP_SIZE}. */
const Operation OPERATIONS[] = {
    ${all.map(({ run }) => run).join(',\n    ')}
};
const char PARAMETERS[] =
    ${[...places.keys()].map(parameters => `"${parameters}" "\\0"`).join('\n    ')};
const uint16_t OPERATION_PARAMETERS[] = {${all.map(({ place }) => place).join(', ')}};
const uint8_t OPERATION_GROUPS[] = {${Array.from(groups, start => start ?? 0).join(', ')}};

/** The image comes from the same build, so it names only what is there. */
inline unsigned findOperation(unsigned index) { return OPERATION_GROUPS[index / ${GROUP_SIZE}] + index % ${GROUP_SIZE}; }`;
    return { text, missing };
}

function makeComponentTypes({ components }) {
    const numbers = Object.entries(components).filter(([name, number]) => typeof number === 'number' && /^(COMPONENT_TYPE|FIRST)_/.test(name));
    return `/* The kinds of components, by their numbers. */\nenum ComponentType {\n${numbers.map(([name, number]) => `    ${name.replace('COMPONENT_TYPE_', /^COMPONENT/.test(name) ? 'COMPONENT_' : '$&')} = ${number}`).join(',\n')}\n};`;
}

/** What the palette of LVGL projects doesn't offer, or what does nothing by itself. */
const OTHER_COMPONENTS = /^(SHOW_|SCPI_|COMMENT_|SELECT_LANGUAGE|SET_PAGE_DIRECTION|ON_EVENT|LVGL_ACTION_ACTION|OVERRIDE_STYLE|LABEL_IN_|LVGL_ACTION$)/;

function makeComponents({ components }) {
    const files = listHeaders('components');
    const defined = findFunctions(files, /^(?:inline )?bool run_(\w+)\(/gm);
    const first = components.COMPONENT_TYPE_START_ACTION;
    const rows = [];
    const missing = [];
    for (const [name, number] of Object.entries(components)) {
        const short = /^COMPONENT_TYPE_(.*)/.exec(name)?.[1];
        if (!short) continue;
        rows[number - first] = defined.has(short) ? ifUsed('COMPONENT', number, `run_${short}`) : 'nullptr';
        if (!defined.has(short) && !OTHER_COMPONENTS.test(short)) missing.push(short);
    }
    const text = `${include(files)}

/* The components by their numbers, from the first one on. */
const Component COMPONENTS[] = {
    ${Array.from(rows, row => row ?? 'nullptr').join(',\n    ')}
};

inline Component findComponent(unsigned type) {
    const unsigned row = type - COMPONENT_START_ACTION;
    return row < sizeof(COMPONENTS) / sizeof(Component) ? COMPONENTS[row] : nullptr;
}`;
    return { text, missing };
}

/** What the engine must know of the properties of LVGL actions; see LvglPropertyKind. */
const PROPERTY_KINDS = { boolean: 'b', string: 'c', image: 'c', group: 'g', widget: 'o', screen: 's', style: 'y' };

function makeActions({ actionDefinitions }) {
    const files = listHeaders('lvgl/actions');
    const defined = findFunctions(files, /^void lvgl_(\w+)\(/gm);
    const describe = ({ properties }) => properties.map(({ type, isAssignable }) => (isAssignable ? '' : (PROPERTY_KINDS[type.split(':')[0]] ?? 'd'))).join('');
    const known = actionDefinitions.filter(({ name }) => defined.has(name));
    const alike = Array.from(new Set(known.map(describe)), kinds => [kinds, known.filter(action => describe(action) === kinds)]);
    const toCharacters = actions => actions.map(({ id }) => `\\${id.toString(8).padStart(3, '0')}`).join('');
    const text = `${include(files)}

/* The numbers of the actions, those together whose properties are of the same kinds, and behind them these kinds. */
const char LVGL_ACTION_PROPERTIES[] =
    ${alike.map(([kinds, actions]) => `"${toCharacters(actions)}" "${kinds}"`).join('\n    ')};
/* In the same order. */
const RunLvglAction LVGL_ACTIONS[] = {
    ${alike.flatMap(([, actions]) => actions.map(({ id, name }) => ifUsed('LVGL_ACTION', id, `lvgl_${name}`))).join(',\n    ')}
};`;
    return { text, missing: actionDefinitions.map(({ name }) => name).filter(name => !defined.has(name)) };
}

/** Joins the sources. Answers the texts of the files, and what the language has that the engine doesn't know yet. */
export async function joinDeviceEngine() {
    const tables = await readTables();
    const operations = makeOperations(tables);
    const components = makeComponents(tables);
    const actions = makeActions(tables);
    const generated = {
        'lvgl/actions/table.h': actions.text,
        'expressions/operations.h': operations.text,
        'image/component-types.h': makeComponentTypes(tables),
        'components/table.h': components.text
    };
    const done = new Set(['qel-flow.h']);
    const inline = file => {
        if (done.has(file)) return '';
        done.add(file);
        const text = generated[file] ?? readFileSync(join(sources, file), 'utf8').replace(/^#pragma once\n/m, '');
        const folder = generated[file] ? sources : dirname(join(sources, file));
        const whole = text.replace(/^#include "(.*)"\n?/gm, (_, path) => inline(relative(sources, join(folder, path)).replaceAll('\\', '/')));
        return `${whole.trim()}\n\n`;
    };
    const header = readFileSync(join(sources, 'qel-flow.h'), 'utf8');
    for (const line of REPLACED_LINES)
        if (header.split(line).length !== 2) throw new Error(`src/device-engine/qel-flow.h must have this once: ${line}`);
    const main = readFileSync(join(sources, 'qel-flow.cpp'), 'utf8').replace(/^#include "(.*)"\n?/gm, (line, path) => (path.startsWith('qel-flow') ? line : inline(path)));
    // These stay files of their own, which a build leaves out where nothing needs them.
    const others = ['unpack/qel-flow-lz4', 'sha-256/qel-flow-sha256'].flatMap(path => [`${path}.h`, `${path}.c`]);
    const copies = Object.fromEntries(others.map(path => [basename(path), readFileSync(join(sources, path), 'utf8')]));
    return { files: { 'qel-flow.h': header, 'qel-flow.cpp': `${main.trim()}\n`, ...copies }, missing: [...operations.missing, ...components.missing, ...actions.missing] };
}

/** Brings the joined files up to date. Those that stay the same are not touched. */
export default async function writeDeviceEngine() {
    const { files, missing } = await joinDeviceEngine();
    mkdirSync(joinedFolder, { recursive: true });
    for (const [name, text] of Object.entries(files)) {
        const path = join(joinedFolder, name);
        if (existsSync(path) && readFileSync(path, 'utf8') === text) continue;
        // Several programs may do this at the same time.
        const draft = `${path}.${process.pid}`;
        writeFileSync(draft, text);
        renameSync(draft, path);
    }
    return missing;
}

if (process.argv[1] === fileURLToPath(import.meta.url) && process.argv[2] === '--check') {
    const { missing } = await joinDeviceEngine();
    if (missing.length) console.log(`Devices can't do this yet: ${missing.join(', ')}. See "The engine in C++" in docs/device-flows.md.`);
    process.exitCode = missing.length ? 1 : 0;
} else if (process.argv[1] === fileURLToPath(import.meta.url)) {
    const missing = await writeDeviceEngine();
    console.log(`Joined in ${relative(process.cwd(), joinedFolder)}${missing.length ? `. Still missing: ${missing.join(', ')}` : ''}`);
}
