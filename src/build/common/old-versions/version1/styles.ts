/*
 * Turns the styles of the project into records of equal layout for version 1. The list keeps the
 * order of project.allStyles, which is also the order that Version1Assets counts in, so the first
 * record belongs to number 1. Changing the order here alone would make widgets point to the wrong
 * records.
 */
import type { Style } from '../../../../pages/common/styles/style.ts';
import { Struct } from '../struct.ts';
import type { Version1Assets } from './version1-assets.ts';

const STYLE_FLAGS_BORDER = 1;
const STYLE_FLAGS_HORZ_ALIGN_RIGHT = 2;
const STYLE_FLAGS_HORZ_ALIGN_CENTER = 4;
const STYLE_FLAGS_VERT_ALIGN_BOTTOM = 8;
const STYLE_FLAGS_VERT_ALIGN_CENTER = 16;
const STYLE_FLAGS_BLINK = 32;

/** The list of all styles of the project. */
export function buildStyles(assets: Version1Assets): Struct {
    const { project, format } = assets;
    return new Struct(project, format).list(project.allStyles.map(style => buildStyle(assets, style)), 'styles');
}

function buildStyle(assets: Version1Assets, style: Style): Struct {
    const toColor = (name: string) => assets.toColor16(style.getStyleProperty(name, false), style);
    return new Struct(style, assets.format)
        .uint8(assets.getFontIndexOfStyle(style), 'number of the font')
        .uint16(getFlags(style))
        .uint16(toColor('backgroundColor'))
        .uint16(toColor('color'))
        .uint16(toColor('borderColor'))
        .uint8(style.paddingRect.left)
        .uint8(style.paddingRect.top);
}

function getFlags(style: Style): number {
    const horizontal: unknown = style.getStyleProperty('alignHorizontal');
    const vertical: unknown = style.getStyleProperty('alignVertical');
    // Left and top set no bit, and a value that is none of the named ones counts as centered. Only
    // the left side decides whether there is a border. A style with a left border of 2, aligned
    // right, centered vertically and blinking gives 1 | 2 | 16 | 32 = 51.
    return (
        (style.borderSizeRect.left > 0 ? STYLE_FLAGS_BORDER : 0) |
        (horizontal === 'left' ? 0 : horizontal === 'right' ? STYLE_FLAGS_HORZ_ALIGN_RIGHT : STYLE_FLAGS_HORZ_ALIGN_CENTER) |
        (vertical === 'top' ? 0 : vertical === 'bottom' ? STYLE_FLAGS_VERT_ALIGN_BOTTOM : STYLE_FLAGS_VERT_ALIGN_CENTER) |
        (style.getStyleProperty('blink') ? STYLE_FLAGS_BLINK : 0)
    );
}
