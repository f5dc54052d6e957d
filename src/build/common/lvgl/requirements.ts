import { CF_RGB565A8, CF_TRUE_COLOR, CF_TRUE_COLOR_ALPHA, CF_TRUE_COLOR_CHROMA } from '../../../lvgl/common/constants/enumerations.ts';
import type { LVGLBuild } from './lvgl-build.ts';
import { getFonts } from './resources.ts';

/** LVGL's usual place, and its header with the fields of objects, which belongs to version 9. */
export const LVGL_HEADER = 'lvgl/lvgl.h';
export const PRIVATE_HEADER = '#include <lvgl/src/lvgl_private.h>';

/** The same header, wherever LVGL lies. */
export const FIND_PRIVATE_HEADER = `#ifdef __has_include
        #if __has_include("lvgl_private.h")
            #include "lvgl_private.h"
        #elif __has_include("src/lvgl_private.h")
            #include "src/lvgl_private.h"
        #elif __has_include("lvgl/src/lvgl_private.h")
            #include "lvgl/src/lvgl_private.h"
        #endif
    #endif`;

const INCLUDES: [use: RegExp, include: string][] = [
    [/\bstr(n?cmp|len|ncpy)\(/, '#include <string.h>'],
    [/\broundf\(/, '#include <math.h>'],
    [/\b_\("/, '#ifndef _\n#define _(text) (text)\n#endif']
];

const READS_FIELDS = /\)->|\b(?:e|display)->/;

/** What LVGL has only when its settings say so, by what names it in the code. */
const SETTINGS: [use: RegExp, setting: (name: string) => string][] = [
    [/&lv_font_(\w+)/g, name => `LV_FONT_${name.toUpperCase()}`],
    [/\blv_(qrcode|lottie)_create\b/g, name => `LV_USE_${name.toUpperCase()}`],
    [/\blv_calendar_set_chinese_mode\b/g, () => 'LV_USE_CALENDAR_CHINESE'],
    [/\blv_(freetype_font_create|ft_font_init)\b/g, () => 'LV_USE_FREETYPE'],
    // Version 8, which knows these names, draws no turned or enlarged object without it.
    [/transform_(zoom|angle)\b/gi, () => 'LV_COLOR_SCREEN_TRANSP']
];

/** What turns, enlarges or stretches images in the code. */
const TURNS_IMAGES = /\blv_image_set_(scale|rotation)\b|\bLV_IMAGE_ALIGN_STRETCH\b|\blv_scale_set_image_needle_value\b/;

const TRUE_COLORS = [CF_TRUE_COLOR, CF_TRUE_COLOR_ALPHA, CF_TRUE_COLOR_CHROMA];
/** The colours of the display for which version 8 has images, by the formats of binary files. */
const DEPTHS = [8, 16, 16, 32];

/** Settings on which images depend, with the values that these need. */
function* findImageSettings(build: LVGLBuild, turnsImages: boolean): Generator<[setting: string, value: number]> {
    const { code, isImageBinary, shownImages } = build;
    if (code.isV9) {
        if (isImageBinary && turnsImages && shownImages.size > 0) yield ['LV_BIN_DECODER_RAM_LOAD', 1];
        return;
    }
    for (const { bpp, lvglBinaryOutputFormat: format } of shownImages) {
        if (bpp === CF_RGB565A8) yield ['LV_COLOR_DEPTH', 16];
        else if (isImageBinary && TRUE_COLORS.includes(bpp)) {
            yield ['LV_COLOR_DEPTH', DEPTHS[format] ?? 32];
            if (DEPTHS[format] === 16) yield ['LV_COLOR_16_SWAP', format - 1];
        }
    }
}

const LARGE_FONT = 'LV_FONT_FMT_TXT_LARGE';

/** Whether one of the font files that the device reads is too large for LVGL's small form. As source in C a font says it by itself. */
function readsLargeFonts({ assets, project }: LVGLBuild): boolean {
    return project.settings.build.fontExportMode === 'binary' && getFonts(assets.lists.projects).some(font => !font.lvglUseFreeType && font._lvglFontDefinition?.sourceFile.includes(LARGE_FONT));
}

/**
 * A piece of code behind what it needs: includes, which files of users may lack, and settings of LVGL, whose absence it explains. Flows may
 * turn images where the code doesn't.
 */
export function addRequirements(build: LVGLBuild, text: string, turnsImages = TURNS_IMAGES.test(text)): string {
    const { code, project } = build;
    const lines = INCLUDES.flatMap(([use, include]) => (use.test(text) ? include : []));
    if (code.isV9 && READS_FIELDS.test(text))
        lines.push(project.settings.build.lvglInclude === LVGL_HEADER ? PRIVATE_HEADER : FIND_PRIVATE_HEADER.replace(/^ {4}/gm, ''));
    const settings = SETTINGS.flatMap(([use, toSetting]) => [...text.matchAll(use)].map(([, name = '']): [string, number] => [toSetting(name), 1]));
    if (/\blv_(binfont_create|font_load)\b/.test(text) && readsLargeFonts(build)) settings.push([LARGE_FONT, 1]);
    const conditions = [...settings, ...findImageSettings(build, turnsImages)].map(([setting, value]) => [
        `#if ${value === 1 ? `!${setting}` : `${setting} != ${value}`}`,
        `#error "The screens need ${setting}: set it to ${value} in lv_conf.h"`,
        '#endif'
    ]);
    lines.push(...new Set(conditions.map(each => each.join('\n')).sort()));
    return lines.length > 0 ? `${lines.join('\n')}\n\n${text}` : text;
}
