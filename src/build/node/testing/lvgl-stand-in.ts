/**
 * Turns C text that calls LVGL into a header with just enough declarations to compile that text
 * without the library. makeLvglHeader blanks strings, comments and preprocessor lines, collects
 * the remaining LVGL names by pattern and writes one declaration for each. TYPES gives the structs
 * whose fields matter; other types become an int or a struct with one member, and the result type
 * of a function is worked out from its name or from the variable it is assigned to. FLOW_FUNCTIONS
 * is a fixed text that uses bool and lv_event_t, so it has to stand after declarations of both.
 */
const TYPES: Record<string, string> = {
    lv_event_t: 'typedef struct { void *user_data; } lv_event_t;',
    lv_img_dsc_t:
        'typedef struct { struct { int magic, cf, flags, w, h, stride, always_zero, reserved; } header; uint32_t data_size; const uint8_t *data; } lv_img_dsc_t;',
    lv_font_t: 'typedef struct lv_font { const struct lv_font *fallback; } lv_font_t;',
    lv_ft_info_t: 'typedef struct { const char *name; lv_font_t *font; int weight, style; } lv_ft_info_t;',
    lv_image_dsc_t:
        'typedef struct { struct { int magic, cf, flags, w, h, stride, reserved_2; } header; uint32_t data_size; const uint8_t *data; const void *reserved; } lv_image_dsc_t;',
    lv_style_value_t: 'typedef struct { int32_t num; } lv_style_value_t;',
    lv_point_t: 'typedef struct { int x, y; } lv_point_t;',
    lv_point_precise_t: 'typedef struct { int x, y; } lv_point_precise_t;'
};
/** A display of 16 bits. */
const SETTINGS: Record<string, string> = { LV_COLOR_DEPTH: '16', LV_COLOR_16_SWAP: '0', LV_COLOR_SIZE: '16', LV_IMG_PX_SIZE_ALPHA_BYTE: '3', LV_ATTRIBUTE_LARGE_CONST: '' };
/**
 * These become a plain int, so that constants and sums can be assigned to them: lv_coord_t gives
 * "typedef int lv_coord_t;", while lv_group_t gets a struct that no number fits.
 */
const NUMBERS = /^lv_(event_code|coord|btnmatrix_ctrl|buttonmatrix_ctrl)_t$/;
const OBJECT = 'lv_obj_t *';

/**
 * The pattern needs the g flag, or matchAll throws, and its first group is the name. Each name is
 * kept once, since C refuses an enum constant that is declared twice.
 */
const findAll = (text: string, pattern: RegExp): string[] => [...new Set([...text.matchAll(pattern)].map(([, name = '']) => name))].sort();

/**
 * A header that declares what a text of C uses of LVGL, as far as the text itself tells. So a compiler finds everything in it that is
 * wrong, but for the arguments of LVGL's functions.
 */
export function makeLvglHeader(code: string): string {
    // Strings are tried first, so that // within one doesn't start a comment. The raw code is
    // still needed below for the #if lines, which are blanked here.
    const text = code.replace(/"(\\.|[^"\\])*"|\/\/.*|^\s*#.*/gm, '""');
    // Maps a function to the type of the variable it fills: "const char *s = lv_x(" gives lv_x the
    // type "const char *". If several lines assign from one function, the last one counts.
    const assigned = new Map([...text.matchAll(/^\s*((?:const )?\w+ \*?)\w+ = (lv_\w+)\(/gm)].map(([, type = '', name = '']) => [name, type.trim()]));
    // The first rule that fits wins. The rules by name come before the assigned type, so a
    // variable of a wrong type still clashes with them.
    const typeOf = (name: string): string => {
        if (/^lv_(color_|palette)/.test(name)) return 'lv_color_t';
        if (name === 'lv_obj_get_style_prop') return 'lv_style_value_t';
        // The lookbehind leaves names that end in font_create to the next rule. lv_group_create is
        // kept out as well and ends as void * unless an assignment tells its type.
        if (/(?<!font)_create$|_get_target(_obj)?$|_get_parent$|_get_child$/.test(name) && !name.startsWith('lv_group')) return OBJECT;
        if (/font(_create|_load)$/.test(name)) return 'lv_font_t *';
        // void * suits any object pointer in C without a cast, and int does for calls whose result
        // isn't used.
        return assigned.get(name) ?? (/_(get_text|get_selected_str)$/.test(name) ? 'const char *' : /_add_|malloc|alloc|new_span|group_create/.test(name) ? 'void *' : 'int');
    };
    const functions = findAll(text, /\b(lv_\w+)\(/g);
    // The last four are named by the header's own function and font declarations, so they must
    // exist even if the text never mentions them.
    const types = [...new Set([...findAll(text, /\b(lv_\w+_t)\b/g), 'lv_obj_t', 'lv_color_t', 'lv_font_t', 'lv_style_value_t'])];
    const macros = findAll(text, /\b(LV_\w+)\(/g);
    // Settings are left out because they are macros already: LV_COLOR_DEPTH within the enum would
    // be replaced by 16 and break it.
    const constants = findAll(text, /\b((?:LV|FT)_(?!ATTRIBUTE_)\w+)\b(?!\()/g).filter(name => !Object.hasOwn(SETTINGS, name));
    // Order matters: types come before the fonts and functions that use them. LV_NOTHING keeps the
    // enum from being empty, which C forbids. Empty parentheses leave the parameters open in C
    // before C23, so calls with any number of arguments pass.
    return [
        ...Object.entries(SETTINGS).map(([name, value]) => `#define ${name} ${value}`),
        ...findAll(code, /^#if !(LV_\w+)/gm).map(name => `#define ${name} 1`),
        '#include <math.h>',
        '#include <stdbool.h>',
        '#include <stddef.h>',
        '#include <stdint.h>',
        '#include <string.h>',
        ...types.map(type => TYPES[type] ?? (NUMBERS.test(type) ? `typedef int ${type};` : `typedef struct { int unused; } ${type};`)),
        ...macros.map(name => `#define ${name}(value) (value)`),
        `enum { ${[...constants, 'LV_NOTHING'].join(', ')} };`,
        ...findAll(text, /&(lv_font_\w+)/g).map(name => `extern const lv_font_t ${name};`),
        ...functions.map(name => `${typeOf(name)} ${name}();`)
    ].join('\n');
}

/** What the flow engine offers to the code of screens. */
export const FLOW_FUNCTIONS = [
    'const char *evalTextProperty(void *flowState, int component, int property, const char *message);',
    'int32_t evalIntegerProperty(void *flowState, int component, int property, const char *message);',
    'uint32_t evalUnsignedIntegerProperty(void *flowState, int component, int property, const char *message);',
    'bool evalBooleanProperty(void *flowState, int component, int property, const char *message);',
    'const char *evalStringArrayPropertyAndJoin(void *flowState, int component, int property, const char *message, const char *separator);',
    'void assignIntegerProperty(void *flowState, int component, int property, int32_t value, const char *message);',
    'void assignBooleanProperty(void *flowState, int component, int property, bool value, const char *message);',
    'void assignStringProperty(void *flowState, int component, int property, const char *value, const char *message);',
    'void flowPropagateValueLVGLEvent(void *flowState, int component, int output, lv_event_t *event);',
    'void deletePageFlowState(int flow);',
    'void *getFlowState(void *flowState, int index);',
    'float getTimelinePosition(void *flowState);',
    'uint32_t qel_flow_get_selected_theme_index(void);',
    'const char *_(const char *text);',
    'typedef void (*ActionExecFunc)(lv_event_t *e);',
    'typedef struct { int type; void *get; void *set; } native_var_t;',
    'enum { NATIVE_VAR_TYPE_NONE, NATIVE_VAR_TYPE_INTEGER, NATIVE_VAR_TYPE_FLOAT, NATIVE_VAR_TYPE_DOUBLE, NATIVE_VAR_TYPE_BOOLEAN, NATIVE_VAR_TYPE_STRING };'
].join('\n');
