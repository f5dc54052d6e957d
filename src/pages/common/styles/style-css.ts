/*
 * Writes the values that a style sets itself as the CSS text of a dashboard. `toCss` joins plain
 * declarations, nested blocks for the active and focus states, the blink animation and the style's
 * own CSS, in that order. Unset values travel as `undefined` or empty text and are dropped when
 * the lines are written. The last two helpers serve rules made elsewhere: equal text gives an
 * equal class name, and a class repeated in the selector raises its specificity.
 */
import { md5 } from '../../../project/common/file/md5.ts';
import { findBitmap } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { ColorFormat, ColorFormatType } from '../../../assets/common/colors/color-format.ts';
import { getThemedColor } from '../../../assets/common/colors/themed-color.ts';
import type { Style } from './style.ts';

/* What a style is in the style sheets of dashboards. The text nests: "&" stands for the selector around it. */

type Declarations = Record<string, string | undefined>;

/** Plain whole numbers are pixels; "1.5em" and the like stay. */
function withUnit(value: string | number | undefined): string {
    // The number 0 and empty text give '', which `write` leaves out; the text '0' is kept and
    // becomes '0px'.
    if (!value) return '';
    const text = String(value);
    // Text gets a unit only if it survives the trip through `parseInt` unchanged: '12' becomes
    // '12px', while '1.5em' parses to 1, differs, and stays as it is.
    return String(parseInt(text, 10)) === text ? `${text}px` : text;
}

/**
 * For lists of widths: '2 4' becomes '2px 4px'.
 */
const eachWithUnit = (value: unknown): string => String(value).trim().split(/\s+/).map(withUnit).join(' ');

/** The colour as browsers know it: they have no project colours, and no function that darkens. */
export function colorForPage(style: Style, color: string | undefined): string | undefined {
    if (!color) return undefined;
    const { colorValue } = getThemedColor(style.store, color);
    const format = ColorFormat.parse(colorValue, getProject(style));
    // Darkened and lightened colours have to be worked out here: `darken(#ff0000, 50%)` is written
    // as `#800000`. Others go out as the theme resolved them.
    const isWrapper = format.formatType === ColorFormatType.DARKEN || format.formatType === ColorFormatType.LIGHTEN;
    return isWrapper ? format.getHexString() : colorValue;
}

/**
 * 'center' and unset are left out on purpose of the lookup: both fall back to 'center'. One
 * alignment is enough to switch on flex, so `alignVertical: 'bottom'` alone gives `align-items:
 * flex-end` with `justify-content: center`.
 */
const FLEX: Record<string, string> = { left: 'flex-start', top: 'flex-start', right: 'flex-end', bottom: 'flex-end' };

/**
 * The order of the keys is the order of the lines in the style sheet. Radii are split at the slash
 * before units are added, so '10 20 / 5' becomes '10px 20px / 5px'. Opacity is tested by type,
 * which lets 0 through.
 */
function baseDeclarations(style: Style): Declarations {
    const { alignHorizontal, alignVertical, borderRadius, padding, opacity, blink } = style;
    const image = findBitmap(getProject(style), style.backgroundImageProperty) as { imageSrc?: string } | undefined;
    return {
        direction: style.direction,
        'font-family': style.fontFamily,
        'font-weight': style.fontWeight,
        'font-style': style.fontStyle,
        color: colorForPage(style, style.color),
        'background-color': colorForPage(style, style.backgroundColor),
        'border-color': colorForPage(style, style.borderColor),
        'border-style': style.borderStyle,
        'box-shadow': style.boxShadow,
        'font-size': withUnit(style.fontSize),
        'border-width': style.borderSize ? eachWithUnit(style.borderSize) : undefined,
        'border-radius': borderRadius ? String(borderRadius).split('/').map(eachWithUnit).join(' / ') : undefined,
        padding: padding ? eachWithUnit(padding) : undefined,
        ...((alignHorizontal || alignVertical) && {
            display: 'flex',
            'justify-content': FLEX[alignHorizontal ?? ''] ?? 'center',
            'align-items': FLEX[alignVertical ?? ''] ?? 'center'
        }),
        opacity: typeof opacity === 'number' ? String(opacity) : undefined,
        animation: blink ? 'blinker 1s linear infinite' : undefined,
        ...(image?.imageSrc && { 'background-image': `url(${JSON.stringify(image.imageSrc)})`, 'background-repeat': 'no-repeat' })
    };
}

/**
 * Drops whatever is empty. Numbers must already be text here: '0' is kept, the number 0 would be
 * lost.
 */
const write = (declarations: Declarations): string[] =>
    Object.entries(declarations).flatMap(([name, value]) => (value ? [`${name}: ${value};`] : []));

/**
 * A state without any value gives no block at all, rather than an empty one.
 */
function writeState(state: string, declarations: Declarations): string[] {
    const lines = write(declarations);
    return lines.length ? [`&${state} {\n${lines.map(line => `\t${line}`).join('\n')}\n}`] : [];
}

/**
 * The name has to match the one in the `animation` declaration above.
 */
const BLINKER = '@keyframes blinker {\n\t50% {\n\t\topacity: 0;\n\t}\n}';

/** The style's own values; those that it inherits come with the classes of its parents. */
export function toCss(style: Style): string {
    // The hand-written CSS comes last, so that it wins over the generated declarations of equal
    // specificity.
    const blocks = [
        ...write(baseDeclarations(style)),
        ...writeState(':active', { color: colorForPage(style, style.activeColor), 'background-color': colorForPage(style, style.activeBackgroundColor) }),
        ...writeState(':focus', { color: colorForPage(style, style.focusColor), 'background-color': colorForPage(style, style.focusBackgroundColor) }),
        ...(style.blink ? [BLINKER] : []),
        ...(style.css ? [style.css] : [])
    ];
    return blocks.join('\n');
}

/** One name for each text. */
export const getDynamicClassName = (css: string): string => `qel-dynamic-${md5(css)}`;

/** A rule that wins over rules with fewer classes. */
export const strongRule = (className: string, times: number, css: string): string => `${`.${className}`.repeat(times)} {\n${css}\n}`;
