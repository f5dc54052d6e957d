import type { DecodedImage } from '../../../assets/common/bitmaps/bitmap-pixels.ts';
import type { CornerRadii, SideWidths } from '../styles/style-values.ts';

/*
 * What painters draw with. The project's styles, fonts and bitmaps give these (`from-project.ts`), and so does what reads the image of a
 * built project: whoever draws doesn't know the difference.
 */

/** The values that apply, after all that a style inherits. Colours are texts such as "#ff8800"; names of project colours are resolved. */
export interface DrawnStyle {
    readonly color?: string | undefined;
    readonly backgroundColor?: string | undefined;
    readonly activeColor?: string | undefined;
    readonly activeBackgroundColor?: string | undefined;
    readonly borderColor?: string | undefined;
    readonly borderSize: SideWidths;
    readonly borderRadius: CornerRadii;
    readonly padding: SideWidths;
    /** From 0 to 255. */
    readonly opacity: number;
    /** "left", "center" or "right". */
    readonly alignHorizontal?: string | undefined;
    /** "top", "center" or "bottom". */
    readonly alignVertical?: string | undefined;
    readonly font?: DrawnFont | undefined;
    /** Absent also while the image is being loaded. */
    readonly backgroundImage?: DrawnBitmap | undefined;
}

export interface DrawnFont {
    getGlyph(encoding: number): DrawnGlyph | undefined;
    /** From the top of a line to the base line. */
    readonly ascent: number;
    /** Of a line. */
    readonly height: number;
    /** Bits per pixel of the glyphs: 1, 2, 4 or 8. */
    readonly bpp: number;
}

export interface DrawnGlyph {
    /** From the pen to the left column of pixels. */
    readonly x: number;
    /** From the base line up to the lowest row. */
    readonly y: number;
    readonly width: number;
    readonly height: number;
    /** How far the pen moves. */
    readonly dx: number;
    /** Rows of pixels, each from a byte of its own, the leftmost pixel in the highest bits. */
    readonly pixels?: ArrayLike<number> | undefined;
}

/** A decoded picture: red, green, blue and opacity of each pixel. */
export type DrawnBitmap = DecodedImage;
