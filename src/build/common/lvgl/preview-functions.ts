/*
 * Turns a call, known by its function's name, into C text that mostly reads or writes LVGL's
 * structs directly. One base table serves both major versions; the tables for versions 8 and 9
 * spread it first and then add entries whose C differs, so a name given twice would take the
 * version's own form.
 */
import type { Value } from '../../../lvgl-widgets/common/code/lvgl-code.ts';

/* What only the engine of previews has a function for, and how C says it. */

const setField = (field: string) => (part: Value, color: Value) => `if (${part}) ${part}->${field} = ${color}`;

/**
 * Arguments are pasted in as text, so the part given to a setField entry stands twice in the
 * result, and C evaluates it twice.
 */
const PREVIEW_FUNCTIONS: Record<string, (...args: Value[]) => string> = {
    lvglArcGetRotation: object => `((lv_arc_t *)${object})->rotation`,
    compareRollerOptions: (object, ...args) => `compareRollerOptions((lv_roller_t *)${object}, ${args.join(', ')}) != 0`,
    lvglSpanGetStyle: span => `&(${span}->style)`,
    lvglGetIndicator_start_value: indicator => `${indicator}->start_value`,
    lvglGetIndicator_end_value: indicator => `${indicator}->end_value`,
    lvglMeterScaleSetMinorTickColor: setField('tick_color'),
    lvglMeterScaleSetMajorTickColor: setField('tick_major_color'),
    lvglMeterIndicatorNeedleLineSetColor: setField('type_data.needle_line.color'),
    lvglMeterIndicatorArcSetColor: setField('type_data.arc.color'),
    lvglMeterIndicatorScaleLinesSetColorStart: setField('type_data.scale_lines.color_start'),
    lvglMeterIndicatorScaleLinesSetColorEnd: setField('type_data.scale_lines.color_end')
};

export const PREVIEW_FUNCTIONS_8: typeof PREVIEW_FUNCTIONS = {
    ...PREVIEW_FUNCTIONS,
    to_lvgl_color: color => `lv_color_to32(lv_color_hex(${color}))`,
    lvglLedGetColor: object => `lv_color_to32(((lv_led_t *)${object})->color)`,
    // With tabs at the left or right, version 8 puts a line break after each name in the map, so
    // names lie two apart: index 3 gives map[3 * 2].
    lvglGetTabName: (object, index, direction) => `((lv_tabview_t *)${object})->map[${index}${/LEFT|RIGHT/.test(String(direction)) ? ' * 2' : ''}]`
};

export const PREVIEW_FUNCTIONS_9: typeof PREVIEW_FUNCTIONS = {
    ...PREVIEW_FUNCTIONS,
    to_lvgl_color: color => `lv_color_to_u32(lv_color_hex(${color}))`,
    lvglLedGetColor: object => `lv_color_to_u32(((lv_led_t *)${object})->color)`,
    lvglGetTabName: (object, index) =>
        `lv_label_get_text(lv_obj_get_child_by_type(lv_obj_get_child_by_type(lv_tabview_get_tab_bar(${object}), ${index}, &lv_button_class), 0, &lv_label_class))`
};
