/*
 * Changes how many bits each pixel of a font takes. Outside LVGL projects the glyphs are grouped
 * by the file and size they came from, each group is extracted once at the new depth, and the
 * results are collected in a map from glyph to new properties. Only when all groups are done does
 * one undo step write to the font, so a failed extraction leaves it as it was. Glyphs without a
 * result have their present bitmap converted instead.
 */
import { messageOf } from '../../../base/common/error-message.ts';
import { type GenericDialogField, notify, reportError, showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { isLVGLProject } from '../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { getEncodingRangesFromEncodingsSet } from './encodings.ts';
import { extractFont, type FontProperties, type GlyphProperties } from './extraction/font-extract.ts';
import type { Font } from './font.ts';
import { convertGlyphBitmap } from './glyph-bitmap.ts';
import type { Glyph } from './glyph.ts';

/** Characters that came from one file in one size. */
interface Origin {
    filePath: string;
    size: number;
    /** By their codes in the file: a character may have another code in the font. */
    glyphs: Map<number, Glyph[]>;
}

/** In dialogs, whose values are texts. */
export const depthField: GenericDialogField = {
    name: 'bpp',
    displayName: 'Bits per pixel',
    type: 'enum',
    enumItems: ['1', '2', '4', '8'].map(id => ({ id, label: id }))
};

const REDRAWN = 'Characters are drawn anew from their font file, also those that you have drawn or changed by hand.';

/** Asks for the new depth. Characters are drawn anew from their files; what was drawn by hand is converted. */
export async function askForBitsPerPixel(font: Font): Promise<void> {
    const { values } = await showGenericDialog(getProjectStore(font), {
        dialogDefinition: { title: 'Change bits per pixel', fields: [{ ...depthField, formText: isLVGLProject(font) ? undefined : REDRAWN }] },
        values: { bpp: String(font.bpp) }
    });
    const bpp = Number(values.bpp);
    if (bpp === font.bpp) return;
    try {
        await changeBitsPerPixel(font, bpp);
        notify(`The font has ${bpp} bits per pixel.`);
    } catch (reason) {
        reportError(`Failed to change bits per pixel: ${messageOf(reason)}`);
    }
}

export async function changeBitsPerPixel(font: Font, bpp: number): Promise<void> {
    const store = getProjectStore(font);
    // A font for LVGL is converted anew when its depth changes.
    if (isLVGLProject(font)) return store.updateObject(font, { bpp });
    // Ascent, descent and height come from the first group alone; a font in which no glyph has a
    // file keeps its own.
    let first: FontProperties | undefined;
    const drawn = new Map<Glyph, GlyphProperties>();
    for (const { filePath, size, glyphs } of findOrigins(font)) {
        const { name, renderingEngine, threshold = 128 } = font;
        const file = { absoluteFilePath: store.getAbsoluteFilePath(filePath), relativeFilePath: filePath };
        const encodings = getEncodingRangesFromEncodingsSet(glyphs.keys());
        // A code that the file lacks is left out of the result, so its character falls to the
        // conversion below and keeps its shape.
        const made = await extractFont({ ...file, name, renderingEngine, bpp, size, threshold, createGlyphs: true, encodings, doNotAddGlyphIfNotFound: true });
        first ??= made;
        // One code of the file may serve several characters of the font; each of them gets the new
        // drawing.
        for (const anew of made.glyphs) for (const glyph of glyphs.get(anew.encoding)!) drawn.set(glyph, anew);
    }
    store.undoManager.inGroup(() => {
        for (const glyph of font.glyphs) {
            const anew = drawn.get(glyph);
            if (anew) {
                const { x, y, width, height, dx, glyphBitmap } = anew;
                store.updateObject(glyph, { x, y, width, height, dx, glyphBitmap });
            } else if (glyph.glyphBitmap) store.updateObject(glyph, { glyphBitmap: convertGlyphBitmap(glyph.glyphBitmap, font.bpp, bpp) });
        }
        // Comes after the loop because the conversion there reads font.bpp as the old depth.
        store.updateObject(font, { bpp, ...(first && { ascent: first.ascent, descent: first.descent, height: first.height }) });
    });
}

function findOrigins(font: Font): Iterable<Origin> {
    const origins = new Map<string, Origin>();
    for (const glyph of font.glyphs) {
        const { source } = glyph;
        const filePath = source?.filePath || font.source?.filePath;
        if (!filePath) continue;
        const size = source?.size || font.source?.size || font.height;
        // The number comes first and holds no space, so size and path can't run together. In a
        // font of size 14 from a.ttf, a glyph with its own size 20 gets the key "20 a.ttf" and the
        // others "14 a.ttf", which makes two extractions.
        const key = `${size} ${filePath}`;
        if (!origins.has(key)) origins.set(key, { filePath, size, glyphs: new Map() });
        const { glyphs } = origins.get(key)!;
        // Code 0 counts as given here, whereas an empty path or a size of 0 falls back to the
        // font's above.
        const code = source?.encoding ?? glyph.encoding;
        glyphs.set(code, [...(glyphs.get(code) ?? []), glyph]);
    }
    return origins.values();
}
