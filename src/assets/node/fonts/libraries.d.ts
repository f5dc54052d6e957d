interface ConverterSettings {
    font: { source_path: string; source_bin: Uint8Array; ranges: { range: number[]; symbols: string }[] }[];
    size: number;
    bpp: number;
    no_compress: boolean;
    no_kerning: boolean;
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
    glyphs: { code: number; advanceWidth: number; bbox: { x: number; y: number; width: number; height: number }; pixels: number[][] }[];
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
