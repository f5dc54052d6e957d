#pragma once
#include "action.h"

/* Some functions have other names in version 8. */

void lvgl_objSetX(lv_obj_t *object, intptr_t x, LvglAction &) { lv_obj_set_x(object, (lv_coord_t)x); }
void lvgl_objSetY(lv_obj_t *object, intptr_t y, LvglAction &) { lv_obj_set_y(object, (lv_coord_t)y); }
void lvgl_objSetWidth(lv_obj_t *object, intptr_t width, LvglAction &) { lv_obj_set_width(object, (lv_coord_t)width); }
void lvgl_objSetHeight(lv_obj_t *object, intptr_t height, LvglAction &) { lv_obj_set_height(object, (lv_coord_t)height); }
void lvgl_objSetStyleOpa(lv_obj_t *object, intptr_t opacity, LvglAction &) { lv_obj_set_style_opa(object, (lv_opa_t)opacity, LV_PART_MAIN); }

void lvgl_objAddFlag(lv_obj_t *object, intptr_t flag, LvglAction &) { lv_obj_add_flag(object, (lv_obj_flag_t)flag); }
void lvgl_objAddState(lv_obj_t *object, intptr_t state, LvglAction &) { lv_obj_add_state(object, (lv_state_t)state); }
#if LVGL_VERSION_MAJOR >= 9
void lvgl_objClearFlag(lv_obj_t *object, intptr_t flag, LvglAction &) { lv_obj_remove_flag(object, (lv_obj_flag_t)flag); }
void lvgl_objClearState(lv_obj_t *object, intptr_t state, LvglAction &) { lv_obj_remove_state(object, (lv_state_t)state); }
#else
void lvgl_objClearFlag(lv_obj_t *object, intptr_t flag, LvglAction &) { lv_obj_clear_flag(object, (lv_obj_flag_t)flag); }
void lvgl_objClearState(lv_obj_t *object, intptr_t state, LvglAction &) { lv_obj_clear_state(object, (lv_state_t)state); }
#endif

void lvgl_objSetFlagHidden(lv_obj_t *object, intptr_t isOn, LvglAction &action) { isOn ? lvgl_objAddFlag(object, LV_OBJ_FLAG_HIDDEN, action) : lvgl_objClearFlag(object, LV_OBJ_FLAG_HIDDEN, action); }
void lvgl_objSetStateChecked(lv_obj_t *object, intptr_t isOn, LvglAction &action) { isOn ? lvgl_objAddState(object, LV_STATE_CHECKED, action) : lvgl_objClearState(object, LV_STATE_CHECKED, action); }
void lvgl_objSetStateDisabled(lv_obj_t *object, intptr_t isOn, LvglAction &action) { isOn ? lvgl_objAddState(object, LV_STATE_DISABLED, action) : lvgl_objClearState(object, LV_STATE_DISABLED, action); }

void lvgl_objAddStyle(lv_obj_t *object, intptr_t style, LvglAction &) { engine.project->add_style(object, (int32_t)style); }
void lvgl_objRemoveStyle(lv_obj_t *object, intptr_t style, LvglAction &) { engine.project->remove_style(object, (int32_t)style); }

/** In version 8 a colour has the form of the display; since then it is the number itself. */
inline bool isConvertedColor(lv_style_prop_t property) {
#if LVGL_VERSION_MAJOR < 9
    static const uint16_t COLORS[] = {LV_STYLE_BG_COLOR, LV_STYLE_BG_GRAD_COLOR, LV_STYLE_BG_IMG_RECOLOR, LV_STYLE_BORDER_COLOR, LV_STYLE_OUTLINE_COLOR, LV_STYLE_SHADOW_COLOR, LV_STYLE_IMG_RECOLOR, LV_STYLE_LINE_COLOR, LV_STYLE_ARC_COLOR, LV_STYLE_TEXT_COLOR};
    for (const uint16_t color : COLORS)
        if (color == property) return true;
#endif
    (void)property;
    return false;
}

/** A text names a font or an image. */
void lvgl_objStyleSetProperty(lv_obj_t *object, intptr_t number, LvglAction &action) {
    const lv_style_prop_t property = (lv_style_prop_t)number;
    lv_style_value_t set;
    memset(&set, 0, sizeof(set));
    set.num = (int32_t)action.numbers[2];
    if (isConvertedColor(property)) set.color = lv_color_hex((uint32_t)set.num);
    if (isText(action.value)) {
        const char *const name = action.value.getString();
        const bool isFont = property == LV_STYLE_TEXT_FONT;
        if (isFont) set.ptr = engine.project->find_font ? engine.project->find_font(name) : nullptr;
        else set.ptr = findImage(name);
        // LVGL would read what isn't there.
        if (!set.ptr) return action.fail(isFont ? "font" : "image");
    }
    lv_obj_set_local_style_prop(object, property, set, LV_PART_MAIN);
}
