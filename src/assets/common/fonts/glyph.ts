import { newObject } from '../../../project/common/file/create-object.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getParent } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { isLVGLProject } from '../../../project/common/project/project-types.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { inSlices } from '../../../project/common/work-in-slices.ts';
import { formatEncoding } from './encodings.ts';
import type { GlyphProperties } from './extraction/font-extract.ts';
import type { Font } from './font.ts';
import { GlyphSource } from './font-source.ts';
import { deserializePixelArray, getPixel, type GlyphBitmap, resizeGlyphBitmap, serializePixelArray } from './glyph-bitmap.ts';

/** In the editor's picture a pixel has sides of so many pixels, and there are margins for the dimensions. */
export const GLYPH_EDITOR_PIXEL_SIZE = 16;
export const GLYPH_EDITOR_PADDING = { left: 100, top: 100, right: 200, bottom: 100 };

const MOST_PIXELS = 1 << 22;

const metric = <Name extends string>(name: Name) => ({ name, type: PropertyType.Number, readOnlyInPropertyGrid: isLVGLProject });

/** A character of a font. The pen stands on the base line; rows count upwards from it. */
export class Glyph extends QelObject {
    declare encoding: number;
    /** From the pen to the left column of pixels. */
    declare x: number;
    /** From the base line to the lowest row. */
    declare y: number;
    declare width: number;
    declare height: number;
    /** How far the pen moves. */
    declare dx: number;
    declare glyphBitmap?: GlyphBitmap;
    declare source?: GlyphSource;
    declare customUI?: undefined;

    get font(): Font {
        return getParent(getParent(this)!) as Font;
    }

    /** Fonts for LVGL hold a byte of coverage for every pixel, whatever depth they are made with. */
    get bpp(): number {
        return isLVGLProject(this) ? 8 : this.font.bpp;
    }

    /** The bytes of a bitmap of just the character's size. Nothing for one that no display could show, such as a mistyped width makes. */
    get pixelArray(): number[] | undefined {
        const { glyphBitmap: bitmap, width, height } = this;
        if (!bitmap || (bitmap.width === width && bitmap.height === height)) return bitmap?.pixelArray;
        return width * height > MOST_PIXELS ? undefined : resizeGlyphBitmap(bitmap, width, height, this.bpp).pixelArray;
    }

    getPixel(x: number, y: number): number {
        return getPixel(this.glyphBitmap, x, y, this.bpp);
    }

    /** Where the editor's picture has the first pixel. */
    get topLeftOffset(): { x: number; y: number } {
        const { left, top } = GLYPH_EDITOR_PADDING;
        const row = (this.font.ascent ?? 0) - ((this.y ?? 0) + (this.height ?? 0));
        return { x: left + GLYPH_EDITOR_PIXEL_SIZE * (this.x ?? 0), y: top + GLYPH_EDITOR_PIXEL_SIZE * row };
    }

    /** The pixel of the character at a place of the editor's picture. */
    editorImageHitTest(px: number, py: number) {
        const { x: left, y: top } = this.topLeftOffset;
        const [x, y] = [Math.floor((px - left) / GLYPH_EDITOR_PIXEL_SIZE), Math.floor((py - top) / GLYPH_EDITOR_PIXEL_SIZE)];
        return x < 0 || y < 0 || x >= this.width || y >= this.height ? undefined : { x, y, rect: this.getPixelRect(x, y) };
    }

    getPixelRect(column: number, row: number) {
        const { x, y } = this.topLeftOffset;
        const size = GLYPH_EDITOR_PIXEL_SIZE;
        return { left: x + size * column, top: y + size * row, width: size, height: size };
    }

    static override classInfo: ClassInfo<Glyph> = makeClassInfo({
        properties: [
            metric('encoding'),
            metric('x'),
            metric('y'),
            metric('width'),
            metric('height'),
            metric('dx'),
            {
                name: 'glyphBitmap',
                type: PropertyType.JSON,
                hideInPropertyGrid: true,
                skipSearch: true,
                toFile: (bitmap: GlyphBitmap | null) => bitmap?.pixelArray ? { ...bitmap, pixelArray: serializePixelArray(bitmap.pixelArray) } : bitmap
            },
            { name: 'source', type: PropertyType.Object, typeClass: GlyphSource, isOptional: true, readOnlyInPropertyGrid: isLVGLProject },
            { name: 'customUI', type: PropertyType.Any, computed: true, skipSearch: true, disabled: isLVGLProject, propertyGridRowComponent: 'select-character' }
        ],
        label: ({ encoding }) => (encoding === undefined ? '' : formatEncoding(encoding)),
        propertiesPanelLabel: ({ encoding }) => `Font character: ${encoding === undefined ? '' : formatEncoding(encoding)}`,
        beforeLoadHook: (_glyph, json) => {
            const { glyphBitmap: bitmap, width, height } = json;
            if (!bitmap) return;
            if (!width && !height && (bitmap.width || bitmap.height)) json.glyphBitmap = { width: 0, height: 0, pixelArray: [] };
            else if (bitmap.pixelArray !== undefined) json.glyphBitmap = { ...bitmap, pixelArray: deserializePixelArray(bitmap.pixelArray) };
        }
    });
}
registerClass('Glyph', Glyph);

/** Characters that stand nowhere yet. A typeface can have tens of thousands: the page goes on meanwhile. */
export function makeGlyphs(store: ProjectStore, properties: readonly GlyphProperties[]): Promise<Glyph[]> {
    return inSlices(
        (function* () {
            const glyphs: Glyph[] = [];
            for (const glyph of properties) {
                glyphs.push(newObject(store, Glyph, glyph));
                yield;
            }
            return glyphs;
        })()
    );
}
