/*
 * Keeps a font file that several fonts share only once in the saved project. Saving leaves the
 * file with the first font and gives the others its index; loading puts the file back into each of
 * them. Both work in place on the JSON.
 */
import { checkCount } from '../../../project/common/project/features/built-in-hooks.ts';
import { addFeatureHooks } from '../../../project/common/project/features/feature-hooks.ts';
import type { JsonObject } from '../../../project/common/model/class-info.ts';

addFeatureHooks('fonts', {
    check: checkCount(255, 'fonts'),
    fromJsHook: ({ fonts }) => giveEachFontItsFile(fonts ?? []),
    toJsHook: ({ fonts = [] }, { projectTypeTraits, settings }) => {
        // A conversion makes them anew.
        for (const font of fonts) if (font.lvglRanges || font.lvglSymbols) font.glyphs = [];
        writeFontFilesOnce(fonts, !projectTypeTraits.isLVGL || settings.general.embedFonts);
    }
});

/** Fonts that were made from one font file share it in the project file. */
export function giveEachFontItsFile(fonts: JsonObject[]): void {
    for (const font of fonts) {
        if (font.embeddedFontFileIndex === undefined) continue;
        font.embeddedFontFile = fonts[font.embeddedFontFileIndex]?.embeddedFontFile;
        delete font.embeddedFontFileIndex;
    }
}

/**
 * For the files a, a, b the second font gets index 0 and loses its copy, while a and b stay where
 * they first occur. If nothing is to be embedded, files and indexes both go.
 */
export function writeFontFilesOnce(fonts: JsonObject[], isEmbedded: boolean): void {
    const places = new Map<string, number>();
    fonts.forEach((font, index) => {
        const { embeddedFontFile: file } = font;
        if (!file) return;
        const first = places.get(file);
        if (first === undefined) places.set(file, index);
        else font.embeddedFontFileIndex = first;
        if (first !== undefined || !isEmbedded) delete font.embeddedFontFile;
        if (!isEmbedded) delete font.embeddedFontFileIndex;
    });
}
