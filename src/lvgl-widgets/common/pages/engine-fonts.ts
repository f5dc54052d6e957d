import { fromBase64 } from '../../../base/common/base64.ts';
import { BUILT_IN_FONTS } from '../../../lvgl/common/constants/built-in-font-names.ts';
import type { LvglModule } from '../../../lvgl/common/module/lvgl-module.ts';
import type { Font } from '../../../assets/common/fonts/font.ts';
import { findFontByVarName } from '../../../project/common/project/asset-names.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getFontFile } from './font-files.ts';

const RENDER_OUTLINE = 1;
const STYLES: Record<string, number> = { NORMAL: 0, ITALIC: 1, BOLD: 2, BOLD_ITALIC: 3 };

const toBuiltInIndex = (variableName = ''): number => BUILT_IN_FONTS.indexOf(variableName.replace(/^lv_font_/, '').toUpperCase());

/** What LVGL takes when a font says nothing, in pixels. */
const FREETYPE_SIZE = 16;

const findFallback = (font: Font): Font | undefined =>
    font.lvglFallbackFont ? (findFontByVarName(getProject(font), font.lvglFallbackFont) as Font | undefined) : undefined;

/** The file first; nothing while it isn't there. */
function getContent(font: Font): [file: Uint8Array | string | undefined, ...settings: unknown[]] {
    if (!font.lvglUseFreeType) return [font.getLvglBinFile()];
    return [getFontFile(font), font.source?.size, font.lvglFreeTypeRenderMode, font.lvglFreeTypeStyle];
}

/** The fonts of a project in an LVGL engine, each made when it is first asked for, and again when it has changed. */
export class EngineFonts {
    private readonly fonts = new Map<Font, { madeOf: readonly unknown[]; address: number }>();
    private readonly beingMade = new Set<Font>();
    /** What fonts were before they changed: objects that are still to be made anew have them. */
    private readonly replaced: number[] = [];

    constructor(private readonly wasm: LvglModule) {}

    /** 0 while its file is being read or converted, and when that fails. */
    getAddress(font: Font): number {
        const fallback = findFallback(font);
        const [file, ...settings] = getContent(font);
        const madeOf = [file, ...settings, font.lvglFallbackFont, ...(fallback ? getContent(fallback) : [])];
        const known = this.fonts.get(font);
        if (known?.madeOf.length === madeOf.length && madeOf.every((part, index) => part === known.madeOf[index])) return known.address;
        // Fonts that fall back on each other do so once.
        if (!file || this.beingMade.has(font)) return 0;
        this.beingMade.add(font);
        let address = 0;
        try {
            address = typeof file === 'string' ? this.load(font, fromBase64(file), fallback) : this.open(font, file);
        } catch (error) {
            console.error(`The font "${font.name}" can not be shown:`, error);
        }
        this.beingMade.delete(font);
        if (known) this.replaced.push(known.address);
        this.fonts.set(font, { madeOf, address });
        return address;
    }

    /** Called when no object has a font that has changed since. */
    freeReplaced(): void {
        for (const address of this.replaced.splice(0)) this.wasm._lvglFreeFont!(address);
    }

    /** The font that the engine has at an address; nothing for its own ones. */
    findFont(address: number): Font | undefined {
        return [...this.fonts].find(([, known]) => known.address === address)?.[0];
    }

    private load(font: Font, bytes: Uint8Array, fallback: Font | undefined): number {
        const { wasm } = this;
        const file = wasm._malloc!(bytes.length);
        wasm.HEAPU8.set(bytes, file);
        const path = wasm.stringToNewUTF8(`M:${file}`);
        try {
            return wasm._lvglLoadFont!(path, fallback ? this.getAddress(fallback) : 0, toBuiltInIndex(font.lvglFallbackFont));
        } finally {
            wasm._free!(path);
            wasm._free!(file);
        }
    }

    /** LVGL draws its characters from the typeface while it runs. */
    private open(font: Font, file: Uint8Array): number {
        const { wasm } = this;
        const size = font.source?.size || FREETYPE_SIZE;
        const path = `/runtime_font_${font.name}_${size}.ttf`;
        wasm.FS.writeFile(path, file);
        const mode = font.lvglFreeTypeRenderMode === 'OUTLINE' ? RENDER_OUTLINE : 0;
        const address = wasm.stringToNewUTF8(path);
        try {
            return wasm._lvglCreateFreeTypeFont!(address, size, mode, STYLES[font.lvglFreeTypeStyle ?? ''] ?? 0);
        } finally {
            wasm._free!(address);
        }
    }
}
