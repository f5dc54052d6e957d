/*
 * Turns the style, font and bitmap records of an opened image into the objects that painters use.
 * The constructor finds the lists and reads the colours; a style is put together in `getStyle`,
 * once for each theme, and pulls in its font and background image through `getFont` and
 * `getBitmap`. Those two keep their results apart from themes, so styles of all themes share the
 * same font and bitmap objects.
 */
import { fromColor16, toHexString } from '../../../base/common/device-colors.ts';
import { RADII, STYLE_FLAGS_BLINK, TRANSPARENT_COLOR_INDEX } from '../../../build/common/image/format.ts';
import type { DrawnBitmap, DrawnFont, DrawnStyle } from '../../../pages/common/device-drawing/drawn.ts';
import type { CornerRadii, SideWidths } from '../../../pages/common/styles/style-values.ts';
import { readColors } from './flow-image.ts';
import type { OpenImage } from './open-image.ts';
import { readBitmap, readFont } from './pictures.ts';
import type { RecordReader } from './record-reader.ts';

/**
 * Indexed by two bits of a style's flags, bits 0 and 1 here and bits 3 and 4 for the vertical one:
 * flags of 10 give `center` and `bottom`. A 3 has no entry and gives undefined.
 */
const HORIZONTAL = ['left', 'right', 'center'];
const VERTICAL = ['top', 'bottom', 'center'];

/** What a device knows of a style beyond what painters ask for. */
export interface DeviceStyle extends DrawnStyle {
    readonly focusColor: string;
    readonly focusBackgroundColor: string;
    readonly blink: boolean;
}

/**
 * The styles, fonts and bitmaps of a built project, by the numbers that its pages hold: they count from 1, and 0 stands for none. Each is
 * read when it is first asked for.
 */
export class DeviceResources {
    readonly getFont: (index: number) => DrawnFont | undefined;
    readonly getBitmap: (index: number) => DrawnBitmap | undefined;
    /** Counts from 1; 0: there is none of that name. */
    readonly findBitmap: (name: string) => number;
    private readonly themes: readonly { name: string; colors: readonly number[] }[];
    private readonly customColors: readonly number[];
    private readonly styles: readonly RecordReader[];
    /** For each theme. */
    private readonly readStyles: ((index: number) => DeviceStyle | undefined)[] = [];

    /** The image of a project whose screens are drawn by our own primitives, not by LVGL. */
    constructor(private readonly image: OpenImage) {
        // The lists at 12, 20 and 28 lie in front of `rest` and exist only in images that aren't
        // for LVGL, so the offsets are wrong for any other.
        const { root, rest, has16Bits } = image;
        const { themes, customColors } = readColors(rest.reference(0)!, has16Bits);
        this.themes = themes;
        this.customColors = customColors;
        this.styles = root.list(12);
        this.getFont = readOnce(root.list(20), readFont);
        const bitmaps = root.list(28);
        this.getBitmap = readOnce(bitmaps, readBitmap);
        // A name that isn't found gives -1 + 1 = 0. Of two bitmaps with the same name, the first
        // is found.
        this.findBitmap = name => bitmaps.findIndex(bitmap => bitmap.textAt(8) === name) + 1;
    }

    /** A style as it looks in a theme; themes count from 0. */
    getStyle(index: number, theme = 0): DeviceStyle | undefined {
        this.readStyles[theme] ??= readOnce(this.styles, style => this.readStyle(style, theme));
        return this.readStyles[theme](index);
    }

    getColor(index: number, theme = 0): string {
        if (index === TRANSPARENT_COLOR_INDEX) return 'transparent';
        const { colors } = this.themes[theme] ?? { colors: [] };
        // Custom colours are numbered on from those of the theme: with 2 theme colours, number 3
        // is `customColors[1]`. A number beyond both lists gives 0.
        const value = colors[index] ?? this.customColors[index - colors.length] ?? 0;
        return toHexString(this.image.has16Bits ? fromColor16(value) : value);
    }

    private readStyle(style: RecordReader, theme: number): DeviceStyle {
        const flags = style.uint16(0);
        const color = (offset: number) => this.getColor(style.uint16(offset), theme);
        // The numbers are byte offsets in the style's record and have to agree with what the build
        // writes. A font or image number of 0 finds no record and gives undefined.
        return {
            alignHorizontal: HORIZONTAL[flags & 3],
            alignVertical: VERTICAL[(flags >> 3) & 3],
            blink: (flags & STYLE_FLAGS_BLINK) !== 0,
            backgroundColor: color(2),
            color: color(4),
            activeBackgroundColor: color(6),
            activeColor: color(8),
            focusBackgroundColor: color(10),
            focusColor: color(12),
            borderSize: readSides(style, 14),
            borderColor: color(18),
            borderRadius: readRadii(style, 20),
            font: this.getFont(style.uint8(28)),
            opacity: style.uint8(29),
            padding: readSides(style, 30),
            backgroundImage: this.getBitmap(style.int16(34))
        };
    }
}

/**
 * `known` is filled only where there is a record, and later calls get the same object, so callers
 * share it. When `read` throws, nothing is kept and the next call tries again.
 */
function readOnce<T>(records: readonly RecordReader[], read: (record: RecordReader) => T): (index: number) => T | undefined {
    const known: T[] = [];
    return index => {
        const record = records[index - 1];
        return record && (known[index] ??= read(record));
    };
}

/**
 * One byte for each side, clockwise from the top: the border sizes at 14 end at 17, just before
 * the border colour at 18.
 */
const readSides = (style: RecordReader, offset: number): SideWidths => {
    const [top, right, bottom, left] = [0, 1, 2, 3].map(side => style.uint8(offset + side)) as [number, number, number, number];
    return { top, right, bottom, left };
};

/**
 * The order of `RADII` decides which byte belongs to which corner, so changing it changes how
 * images are read.
 */
const readRadii = (style: RecordReader, offset: number) => Object.fromEntries(RADII.map((corner, at) => [corner, style.uint8(offset + at)])) as unknown as CornerRadii;
