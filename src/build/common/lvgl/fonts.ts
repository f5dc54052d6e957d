/*
 * Writes the C table of a project's fonts and, if some are loaded at run time, the function
 * load_fonts. Compiled fonts stand in the table by address from the start. Loaded ones have a
 * pointer variable and begin as 0, until load_fonts fills in both the variable and the table row.
 * How a font is loaded depends on whether it uses FreeType and on the version of LVGL.
 */
import { escapeCString } from '../../../lvgl-widgets/common/properties/c-strings.ts';
import { BUILT_IN_FONTS } from '../../../lvgl-widgets/common/styles/catalog.ts';
import type { Font } from '../../../assets/common/fonts/font.ts';
import { findFontByVarName } from '../../../project/common/project/asset-names.ts';
import type { LVGLBuild } from './lvgl-build.ts';
import { getFonts } from './resources.ts';

const fontsOf = ({ assets }: LVGLBuild) => getFonts(assets.lists.projects);

export const hasLoadedFonts = (build: LVGLBuild): boolean => fontsOf(build).some(font => build.isFontPointer(font));

/** The table of fonts, and a function that loads those that the device has in files. */
export function defineFonts(build: LVGLBuild): void {
    const fonts = fontsOf(build);
    const { getFontVariable } = build.names;
    for (const font of fonts) if (build.isFontPointer(font)) build.line(`lv_font_t *${getFontVariable(font)};`);
    build.block('ext_font_desc_t fonts[] = {', () => {
        for (const font of fonts) build.line(`{ ${escapeCString(font.name)}, ${build.isFontPointer(font) ? '0' : `&${getFontVariable(font)}`} },`);
        // A row of zeros keeps the array from being empty, which standard C before C23 doesn't
        // allow.
        if (fonts.length === 0) build.line('{ 0, 0 }');
    }, '};');
    build.line();
    if (!hasLoadedFonts(build)) return;
    build.block('static void load_fonts(void) {', () => {
        // The index counts compiled fonts as well, since it has to be the row in `fonts`: a loaded
        // font after two compiled ones is fonts[2].
        for (const [index, font] of fonts.entries()) {
            if (!build.isFontPointer(font)) continue;
            const variable = getFontVariable(font);
            // A font that is there already isn't loaded again when load_fonts runs once more,
            // while one that failed gets another try.
            build.block(`if (!${variable}) {`, () => {
                if (font.lvglUseFreeType) loadTypeface(build, font, variable);
                else build.line(`${variable} = ${build.code.isV9 ? 'lv_binfont_create' : 'lv_font_load'}(${escapeCString(build.getPathOnDevice(variable))});`);
                const fallback = findFallback(build, font);
                // After a failed load the variable is 0 and must not be dereferenced.
                if (fallback) build.line(`if (${variable}) ${variable}->fallback = ${fallback};`);
                build.line(`fonts[${index}].font_ptr = ${variable};`);
            });
        }
    });
    build.line();
}

function loadTypeface({ code }: LVGLBuild, { source, lvglFreeTypeFilePath = '', lvglFreeTypeRenderMode, lvglFreeTypeStyle = 'NORMAL' }: Font, variable: string): void {
    const path = escapeCString(lvglFreeTypeFilePath);
    const size = source?.size || 16;
    // BOLD_ITALIC becomes two flags joined by " | ", each with the prefix of the LVGL version.
    const style = (prefix: string) => lvglFreeTypeStyle.split('_').map(name => prefix + name).join(' | ');
    const { lvglBuild } = code;
    if (code.isV9) {
        const mode = lvglFreeTypeRenderMode === 'OUTLINE' ? 'OUTLINE' : 'BITMAP';
        lvglBuild.line(`${variable} = lv_freetype_font_create(${path}, LV_FREETYPE_FONT_RENDER_MODE_${mode}, ${size}, ${style('LV_FREETYPE_FONT_STYLE_')});`);
        return;
    }
    // Stands inside the `if` block of its font, so several fonts can each declare an `info`.
    lvglBuild.line(`lv_ft_info_t info = { .name = ${path}, .weight = ${size}, .style = ${style('FT_FONT_STYLE_')} };`);
    lvglBuild.line(`if (lv_ft_font_init(&info)) ${variable} = info.font;`);
}

/** The font that has the characters that this one lacks: one of LVGL or of the project, by its name in C. */
function findFallback(build: LVGLBuild, { lvglFallbackFont = '' }: Font): string | undefined {
    if (BUILT_IN_FONTS.some(name => lvglFallbackFont === `lv_font_${name.toLowerCase()}`)) return `&${lvglFallbackFont}`;
    const font = findFontByVarName(build.project, lvglFallbackFont) as Font | undefined;
    // A loaded font's variable is a pointer already; a compiled font needs its address taken.
    return font && `${build.isFontPointer(font) ? '' : '&'}${build.names.getFontVariable(font)}`;
}
