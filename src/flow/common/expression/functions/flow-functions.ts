/*
 * Supplies the operations that depend on the running page or project, and the color functions for
 * LVGL projects. What varies between editor and flow engine, such as translations, theme colors
 * and list indexes, is asked of the context, so the rows keep no state. Some rows exist only for
 * the compiler and evaluator: they have operation numbers like the others, but their enabled rule
 * hides them from users.
 */
import { setField, toText } from '../dynamic-values.ts';
import { defineFunctions } from './define-functions.ts';

/** The red, green and blue parts of 0xRRGGBB, each changed by the rule. */
function changeColor(color: number, change: (part: number) => number): number {
    // Handles red, green and blue in turn and puts each back at its own shift. The rule must stay
    // within 0 to 255, or a part would spill into its neighbour. Darkening 0x204060 by level 51
    // multiplies by 0.8: 32, 64 and 96 become 26, 51 and 77, which is 0x1a334d.
    return [16, 8, 0].reduce((result, shift) => result | (Math.round(change((color >> shift) & 255)) << shift), 0);
}

/**
 * Levels outside 0 to 255 count as the nearer end, which keeps the changed color parts in range.
 */
const fractionOf = (level: number) => Math.min(Math.max(level, 0), 255) / 255;
/**
 * Spread into the function's record, where enabled is asked with the traits of the project.
 */
const onlyLvgl = { enabled: ({ isLVGL }: { isLVGL: boolean }) => isLVGL };

/** The engine's operations for `[a, b]`, `{x: a}` and the like. Users write those; the functions exist under no name in any project. */
export const ARRAY_CONSTRUCTOR = 'Flow.array';
export const RECORD_CONSTRUCTOR = 'Flow.record';
export const SYSTEM_CONSTANT = 'Flow.systemConstant';
/**
 * Evaluating it just hands back the place; the type number plays no part in the implementation
 * here.
 */
export const TYPED_PLACE = 'Flow.typedPlace';
const inNoProject = { enabled: () => false };

/** Structures may be named without the word "struct:". */
export const toStructureType = (name: string) => (name.includes(':') ? name : `struct:${name}`);

/**
 * Takes names and values by turns: "x", 1, "y", 2 gives {x: 1, y: 2}. The rest parameter is
 * declared any, so nothing is converted beforehand and the names are made text here.
 */
function makeRecord(namesAndValues: unknown[]): Record<string, unknown> {
    const record = {};
    for (let i = 0; i < namesAndValues.length; i += 2) setField(record, toText(namesAndValues[i]), namesAndValues[i + 1]);
    return record;
}

/**
 * The order fixes the operation numbers from 32 on, so rows may only be added at the end, and
 * before 64, where the date functions begin. An omitted level in Flow.index stays undefined
 * through the conversion, which lets the default 0 pick the innermost item; a level beyond the
 * nesting gives undefined.
 */
export const flowFunctions = defineFunctions(32, [
    [`${ARRAY_CONSTRUCTOR}(...elements: any): array:any`, 'An array of its arguments.', (_, ...elements) => elements, inNoProject],
    [
        `${RECORD_CONSTRUCTOR}(...namesAndValues: any): any`,
        'Names and values by turns.',
        (_, ...parts) => makeRecord(parts),
        inNoProject
    ],
    [
        'Flow.makeValue(structure: string, fields: any): any',
        'A value of a structure. The first argument names the structure, the second gives its fields: Flow.makeValue("Point", {x: 1, y: 2}).',
        (context, structure, fields) => context.convertValue(fields, toStructureType(structure))
    ],
    [
        'Flow.makeArrayValue(type: string, elements: array:any): array:any',
        'An array of a given type: Flow.makeArrayValue("array:double", [1, 2]).',
        (context, type, elements) => context.convertValue(elements, type)
    ],
    [
        'Flow.translate(textResource: string): string',
        'A text resource in the selected language.',
        (context, id) => context.translate(id)
    ],
    [
        'Flow.index(level?: integer): integer',
        'The index of the list or grid item being drawn: of the innermost list, or of the one that many levels further out.',
        (context, level = 0) => context.indexes[level]
    ],
    [
        'Flow.indexes(): array:integer',
        'The indexes of all list and grid items being drawn, the innermost first.',
        context => context.indexes
    ],
    ['Flow.pageTimelinePosition(): float', "The position of the page's timeline, in seconds.", context => context.timelinePosition],
    [
        'Flow.getThemeColor(colorIndex: integer): integer',
        'A project color in the selected theme.',
        (context, index) => context.getThemeColor(index)
    ],
    [
        `${SYSTEM_CONSTANT}(name: string): any`,
        'What "System.Platform" and the like stand for where the project runs.',
        (context, name) => context.getSystemConstant(name),
        inNoProject
    ],
    [`${TYPED_PLACE}(place: any, typeIndex: integer): any`, 'A place to assign to, with the number of its type.', (_, place) => place, inNoProject]
]);

/**
 * Both mix each color part towards an end by the same fraction: lightening 0x204060 by level 51
 * moves every part a fifth of its way to 255, giving 0x4d6680.
 */
export const lvglFunctions = defineFunctions(224, [
    [
        'LVGL.colorDarken(color: integer, level: integer): integer',
        'The color mixed with black: level 0 changes nothing, level 255 gives black.',
        (_, color, level) => changeColor(color, part => part * (1 - fractionOf(level))),
        onlyLvgl
    ],
    [
        'LVGL.colorLighten(color: integer, level: integer): integer',
        'The color mixed with white: level 0 changes nothing, level 255 gives white.',
        (_, color, level) => changeColor(color, part => part + (255 - part) * fractionOf(level)),
        onlyLvgl
    ]
]);
