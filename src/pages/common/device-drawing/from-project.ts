/*
 * Turns the styles, fonts, glyphs and bitmaps of a project into the plain shapes that painters
 * draw with. Each conversion goes through `cached`, which keeps one MobX computed for each source
 * object, so repeated calls give the same result until something observable that the conversion
 * read has changed. The conversions nest: a style takes in its font and its background image, and
 * so depends on them, while a font converts a glyph only when that glyph is looked up.
 */
import { computed, type IComputedValue } from 'mobx';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { findBitmap } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { isLVGLProject } from '../../../project/common/project/project-types.ts';
import { unpackPixels } from '../../../assets/common/bitmaps/bitmap-pixels.ts';
import type { Bitmap } from '../../../assets/common/bitmaps/bitmap.ts';
import { Font } from '../../../assets/common/fonts/font.ts';
import type { Glyph } from '../../../assets/common/fonts/glyph.ts';
import type { Style } from '../styles/style.ts';
import type { DrawnBitmap, DrawnFont, DrawnGlyph, DrawnStyle } from './drawn.ts';

/* The styles, fonts and bitmaps of an open project as painters take them: made once, and again after a change. */

function cached<From extends QelObject, To>(convert: (from: From) => To): (from: From) => To {
    const values = new WeakMap<From, IComputedValue<To>>();
    return from => {
        let value = values.get(from);
        // Without `keepAlive`, a computed that is read outside of a reaction stores nothing and
        // would convert again at each call.
        if (!value) values.set(from, (value = computed(() => convert(from), { keepAlive: true })));
        return value.get();
    };
}

const getDrawnGlyph = cached(({ x = 0, y = 0, width = 0, height = 0, dx = 0, pixelArray: pixels }: Glyph): DrawnGlyph => {
    return { x, y, width, height, dx, pixels };
});

const getDrawnFont = cached((font: Font): DrawnFont => {
    const { glyphsMap, ascent = 0, height = 0, bpp } = font;
    // Runs only after the conversion of the font is over. What it reads is therefore tracked by
    // whoever looks up the glyph, and a change inside a glyph doesn't make the font anew.
    const getGlyph = (encoding: number) => {
        const glyph = glyphsMap.get(encoding);
        return glyph && getDrawnGlyph(glyph);
    };
    // The glyphs of LVGL projects have a byte for each pixel, whatever the font says.
    return { getGlyph, ascent, height, bpp: isLVGLProject(font) ? 8 : bpp };
});

/** As the device shows it, which has less room for colours and opacity than the file of the image. */
export const getDrawnBitmap = cached((bitmap: Bitmap): DrawnBitmap | undefined => {
    const { imagePixels, bpp } = bitmap;
    // Images of 32 bits, and those of projects that aren't firmware, pass through unchanged. An
    // image without pixels gives undefined, never null.
    if (!imagePixels || bpp === 32 || !getProject(bitmap).projectTypeTraits.isFirmware) return imagePixels ?? undefined;
    return unpackPixels(bitmap.toBitmapData(imagePixels, bpp, 'RGB'));
});

export const getDrawnStyle = cached((style: Style): DrawnStyle => {
    const { fontObject } = style;
    const backgroundImage = findBitmap(getProject(style), style.backgroundImageProperty);
    return {
        color: style.getColor('color'),
        backgroundColor: style.getColor('backgroundColor'),
        activeColor: style.getColor('activeColor'),
        activeBackgroundColor: style.getColor('activeBackgroundColor'),
        borderColor: style.getColor('borderColor'),
        borderSize: style.borderSizeRect,
        borderRadius: style.borderRadiusSpec,
        padding: style.paddingRect,
        opacity: style.opacityProperty,
        alignHorizontal: style.getStyleProperty('alignHorizontal'),
        alignVertical: style.getStyleProperty('alignVertical'),
        font: fontObject instanceof Font ? getDrawnFont(fontObject) : undefined,
        backgroundImage: backgroundImage && getDrawnBitmap(backgroundImage)
    };
});
