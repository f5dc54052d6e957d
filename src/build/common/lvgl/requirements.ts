import type { LVGLBuild } from './lvgl-build.ts';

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

/** A piece of code behind what it needs: includes, which files of users may lack, and settings of LVGL, whose absence it explains. */
export function addRequirements({ code, project }: LVGLBuild, text: string): string {
    const lines = INCLUDES.flatMap(([use, include]) => (use.test(text) ? include : []));
    if (code.isV9 && READS_FIELDS.test(text))
        lines.push(project.settings.build.lvglInclude === LVGL_HEADER ? PRIVATE_HEADER : FIND_PRIVATE_HEADER.replace(/^ {4}/gm, ''));
    const settings = SETTINGS.flatMap(([use, toSetting]) => [...text.matchAll(use)].map(([, name = '']) => toSetting(name)));
    for (const setting of [...new Set(settings)].sort()) lines.push(`#if !${setting}`, `#error "The screens need ${setting}: set it to 1 in lv_conf.h"`, '#endif');
    return lines.length > 0 ? `${lines.join('\n')}\n\n${text}` : text;
}
