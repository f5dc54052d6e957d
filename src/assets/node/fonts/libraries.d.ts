interface ConverterSettings {
    font: { source_path: string; source_bin: Uint8Array; ranges: { range: number[]; symbols: string }[] }[];
    size: number;
    bpp: number;
    no_compress: boolean;
    no_kerning?: boolean;
    output: string;
    lv_include: string;
    lv_fallback?: string;
    opts_string: string;
}

interface ConvertedFont {
    ascent: number;
    descent: number;
    underlinePosition: number;
    underlineThickness: number;
    glyphs: {
        code: number;
        advanceWidth: number;
        bbox: { x: number; y: number; width: number; height: number };
        /** How much closer the next character stands, by its code. */
        kerning: Record<number, number>;
        pixels: number[][];
    }[];
}

declare module 'lv_font_conv/lib/collect_font_data.js' {
    export default function collect(settings: ConverterSettings): Promise<ConvertedFont>;
}

declare module 'lv_font_conv/lib/writers/bin.js' {
    export default function write(settings: ConverterSettings, font: ConvertedFont): { [output: string]: Buffer };
}

declare module 'lv_font_conv/lib/writers/lvgl/index.js' {
    export default function write(settings: ConverterSettings, font: ConvertedFont): { [output: string]: string };
}

declare module 'lv_font_conv/lib/ranger.js' {
    /** Knows which character of which font each one of the new font comes from. */
    export default class Ranger {
        add_range(font: string, first: number, last: number, newFirst: number): void;
        add_symbols(font: string, symbols: string): void;
        get(): Record<number, { font: string; code: number }>;
    }
}

declare module 'lv_font_conv/node_modules/opentype.js/dist/opentype.js' {
    interface Coverage {
        format: number;
    }

    interface Adjustment {
        value1?: { xAdvance?: number };
    }

    type PairTable = { coverage: Coverage } & (
        | { posFormat: 1; pairSets: ({ secondGlyph: number } & Adjustment)[][] }
        | { posFormat: 2; classDef1: Coverage; classDef2: Coverage; classRecords: Adjustment[][] }
    );

    export interface Font {
        unitsPerEm: number;
        position: {
            /** Absent in fonts that have only the older table of pairs. */
            defaultKerningTables?: { subtables: PairTable[] }[];
            /** Below 0 for a glyph that isn't covered. */
            getCoverageIndex(coverage: Coverage, glyph: number): number;
            getGlyphClass(classes: Coverage, glyph: number): number;
        };
        /** By two glyphs with a comma between. */
        kerningPairs: Record<string, number>;
        charToGlyphIndex(character: string): number;
    }

    export function parse(buffer: ArrayBuffer): Font;
}
