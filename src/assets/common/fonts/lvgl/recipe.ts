import { getProject, getWholeFilePath } from '../../../../project/common/project/project-helpers.ts';
import type { FontExtractParams, FontSourceParams } from '../extraction/font-extract.ts';
import type { Font } from '../font.ts';
import { getLvglEncodingsAndSymbols } from './ranges-text.ts';

const withoutSpaces = (text = ''): string => text.replace(/\s/g, '');

/** The further files of a font. Those that nobody has chosen yet are left out. */
export function getAdditionalSourcesParams(font: Font): (FontSourceParams & { size: number })[] {
    return font.lvglAdditionalSources
        .filter(({ filePath }) => filePath)
        .map(({ filePath, lvglRanges, lvglSymbols }) => ({
            absoluteFilePath: getWholeFilePath(font, filePath),
            relativeFilePath: filePath,
            size: font.source!.size,
            ...getLvglEncodingsAndSymbols(lvglRanges, lvglSymbols)
        }));
}

/**
 * What a font for LVGL is made of; nothing when LVGL draws its characters itself, or when it has none. The order of the keys stays: results
 * are kept beside projects, and found by this record's text.
 */
export function getLvglExtractFontParams(font: Font): FontExtractParams | undefined {
    const { name, source, lvglRanges, lvglSymbols, embeddedFontFile, lvglFallbackFont } = font;
    if (font.lvglUseFreeType || !source || !(lvglRanges || lvglSymbols)) return undefined;
    const { general, build } = getProject(font).settings;
    return {
        name,
        absoluteFilePath: getWholeFilePath(font, source.filePath),
        ...(embeddedFontFile && { embeddedFontFile }),
        relativeFilePath: source.filePath,
        // Whatever made it before: other engines give LVGL nothing.
        renderingEngine: 'LVGL',
        bpp: font.bpp,
        size: source.size,
        threshold: font.threshold,
        createGlyphs: false,
        ...getLvglEncodingsAndSymbols(lvglRanges, lvglSymbols),
        createBlankGlyphs: false,
        doNotAddGlyphIfNotFound: false,
        getAllGlyphs: true,
        lvglVersion: general.lvglVersion,
        lvglInclude: build.lvglInclude,
        additionalSources: getAdditionalSourcesParams(font),
        opts_string: describeRecipe(font),
        ...(lvglFallbackFont && { lv_fallback: lvglFallbackFont })
    };
}

/** The recipe as a command line of the converter, which the C source keeps. */
function describeRecipe({ bpp, source, lvglRanges, lvglSymbols, lvglFallbackFont, lvglAdditionalSources }: Font): string {
    const characters = (ranges: string | undefined, symbols: string | undefined) => [
        ...(withoutSpaces(symbols) ? ['--symbols', withoutSpaces(symbols)] : []),
        ...(withoutSpaces(ranges) ? ['--range', withoutSpaces(ranges)] : [])
    ];
    const added = lvglAdditionalSources.filter(({ filePath }) => filePath);
    return [
        ...['--bpp', bpp, '--size', source!.size, '--no-compress', '--font', source!.filePath],
        ...characters(lvglRanges, lvglSymbols),
        ...(lvglFallbackFont ? ['--lv-fallback', lvglFallbackFont] : []),
        ...['--format', 'lvgl'],
        ...added.flatMap(({ filePath, lvglRanges, lvglSymbols }) => ['--font', filePath, ...characters(lvglRanges, lvglSymbols)])
    ].join(' ');
}
