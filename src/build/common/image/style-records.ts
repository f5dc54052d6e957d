/*
 * Turns each style of a project into one record: alignment and blink flags, colour numbers, sizes
 * in single bytes, a font and a background image. No field carries a name, so the order of the
 * calls is the format, and moving one shifts all that follow it. Colours, fonts and bitmaps go out
 * as numbers that the assets give, and a size or font number that doesn't fit is reported against
 * the style and written as 0.
 */
import type { Style } from '../../../pages/common/styles/style.ts';
import type { Assets } from '../assets/asset-collector.ts';
import type { RecordWriter } from './data-buffer.ts';
import {
    RADII,
    STYLE_FLAGS_BLINK,
    STYLE_FLAGS_HORZ_ALIGN_CENTER,
    STYLE_FLAGS_HORZ_ALIGN_LEFT,
    STYLE_FLAGS_HORZ_ALIGN_RIGHT,
    STYLE_FLAGS_VERT_ALIGN_BOTTOM,
    STYLE_FLAGS_VERT_ALIGN_CENTER,
    STYLE_FLAGS_VERT_ALIGN_TOP
} from './format.ts';
import { writeByte } from './write-byte.ts';

/** Writes the list of styles: for each what applies after all that it inherits. */
export function writeStyles(assets: Assets, writer: RecordWriter): void {
    // A dashboard still gets its array, with no elements, so this place in the output is never
    // skipped.
    writer.writeArray(assets.project.projectTypeTraits.isDashboard ? [] : assets.lists.styles, style => writeStyle(assets, writer, style));
}

function writeStyle(assets: Assets, writer: RecordWriter, style: Style): void {
    const writeColor = (name: string) => writer.writeUint16(assets.getColorIndex(style, name));
    const writeSides = (name: string, { top, right, bottom, left }: Style['borderSizeRect']) => {
        // The sides go clockwise from the top. A side that is undefined becomes 0 through the
        // default in writeByte.
        for (const width of [top, right, bottom, left]) writeByte(assets, writer, style, name, width);
    };

    writer.writeUint16(getStyleFlags(style));
    for (const name of ['backgroundColor', 'color', 'activeBackgroundColor', 'activeColor', 'focusBackgroundColor', 'focusColor']) writeColor(name);
    writeSides('border size', style.borderSizeRect);
    writeColor('borderColor');
    const radii = style.borderRadiusSpec;
    for (const corner of RADII) writeByte(assets, writer, style, 'border radius', radii[corner]);
    writeFont(assets, writer, style);
    writeByte(assets, writer, style, 'opacity', style.opacityProperty);
    writeSides('padding', style.paddingRect);
    writer.writeInt16(style.backgroundImageProperty ? assets.getBitmapIndex(style, 'backgroundImageProperty') : 0);
}

export function getStyleFlags(style: Style): number {
    const horizontal: unknown = style.getStyleProperty('alignHorizontal');
    const vertical: unknown = style.getStyleProperty('alignVertical');
    // Whatever is neither of the two named edges counts as centred, a missing property too. So
    // 'left' with no vertical alignment gives the left flag together with the vertical centre
    // flag.
    return (
        (horizontal === 'left' ? STYLE_FLAGS_HORZ_ALIGN_LEFT : horizontal === 'right' ? STYLE_FLAGS_HORZ_ALIGN_RIGHT : STYLE_FLAGS_HORZ_ALIGN_CENTER) |
        (vertical === 'top' ? STYLE_FLAGS_VERT_ALIGN_TOP : vertical === 'bottom' ? STYLE_FLAGS_VERT_ALIGN_BOTTOM : STYLE_FLAGS_VERT_ALIGN_CENTER) |
        (style.getStyleProperty('blink') ? STYLE_FLAGS_BLINK : 0)
    );
}

/**
 * The number of a font has one byte. A project with a master counts its own fonts down from -1; those are the upper half of the byte, as
 * a signed one has them, and the fonts of the master the lower half.
 */
function writeFont(assets: Assets, writer: RecordWriter, style: Style): void {
    const owner = style.fontOwner;
    const index = owner ? assets.getFontIndex(owner, 'font') : 0;
    const [min, max] = assets.project.masterProject ? [-128, 127] : [0, 255];
    // Without an owner the index is 0, which fits both ranges, so the message below can rely on
    // there being an owner. With a master, -1 is written as 255 and -128 as 128, while -129 is
    // reported.
    const fits = index >= min && index <= max;
    if (!fits) assets.reportError(style, `The font "${owner!.font}" has the number ${index}. Styles can name the fonts from ${min} to ${max}`);
    writer.writeUint8(fits ? index & 0xff : 0);
}
