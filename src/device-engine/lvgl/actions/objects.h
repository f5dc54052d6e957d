#pragma once
#include "action.h"

/* Functions of LVGL in one form, which animations take as well. Some have other names in version 8. */

typedef void (*SetNumber)(void *object, int32_t number);

inline lv_obj_t *toObject(void *object) { return (lv_obj_t *)object; }

void setX(void *object, int32_t x) { lv_obj_set_x(toObject(object), (lv_coord_t)x); }
void setY(void *object, int32_t y) { lv_obj_set_y(toObject(object), (lv_coord_t)y); }
void setWidth(void *object, int32_t width) { lv_obj_set_width(toObject(object), (lv_coord_t)width); }
void setHeight(void *object, int32_t height) { lv_obj_set_height(toObject(object), (lv_coord_t)height); }
void setOpacity(void *object, int32_t opacity) { lv_obj_set_style_opa(toObject(object), (lv_opa_t)opacity, LV_PART_MAIN); }
void addFlag(void *object, int32_t flag) { lv_obj_add_flag(toObject(object), (lv_obj_flag_t)flag); }
void addState(void *object, int32_t state) { lv_obj_add_state(toObject(object), (lv_state_t)state); }
#if LVGL_VERSION_MAJOR >= 9
void removeFlag(void *object, int32_t flag) { lv_obj_remove_flag(toObject(object), (lv_obj_flag_t)flag); }
void removeState(void *object, int32_t state) { lv_obj_remove_state(toObject(object), (lv_state_t)state); }
void setZoom(void *image, int32_t zoom) { lv_image_set_scale(toObject(image), (uint32_t)zoom); }
void setAngle(void *image, int32_t angle) { lv_image_set_rotation(toObject(image), angle); }
#else
void removeFlag(void *object, int32_t flag) { lv_obj_clear_flag(toObject(object), (lv_obj_flag_t)flag); }
void removeState(void *object, int32_t state) { lv_obj_clear_state(toObject(object), (lv_state_t)state); }
void setZoom(void *image, int32_t zoom) { lv_img_set_zoom(toObject(image), (uint16_t)zoom); }
void setAngle(void *image, int32_t angle) { lv_img_set_angle(toObject(image), (int16_t)angle); }
#endif

/** Sets one number of an object. */
void setNumber(LvglAction &action, SetNumber set) {
    lv_obj_t *const object = action.object(0);
    const int32_t number = action.integer(1);
    if (action.canRun()) set(object, number);
}

/** Gives an object a number where the property is on, or takes it away. */
void turn(LvglAction &action, SetNumber give, SetNumber take, int32_t number) {
    lv_obj_t *const object = action.object(0);
    const bool isOn = action.isOn(1);
    if (action.canRun()) (isOn ? give : take)(object, number);
}

void lvgl_objSetX(LvglAction &action) { setNumber(action, setX); }
void lvgl_objSetY(LvglAction &action) { setNumber(action, setY); }
void lvgl_objSetWidth(LvglAction &action) { setNumber(action, setWidth); }
void lvgl_objSetHeight(LvglAction &action) { setNumber(action, setHeight); }
void lvgl_objSetStyleOpa(LvglAction &action) { setNumber(action, setOpacity); }
void lvgl_objAddFlag(LvglAction &action) { setNumber(action, addFlag); }
void lvgl_objClearFlag(LvglAction &action) { setNumber(action, removeFlag); }
void lvgl_objAddState(LvglAction &action) { setNumber(action, addState); }
void lvgl_objClearState(LvglAction &action) { setNumber(action, removeState); }
void lvgl_objSetFlagHidden(LvglAction &action) { turn(action, addFlag, removeFlag, LV_OBJ_FLAG_HIDDEN); }
void lvgl_objSetStateChecked(LvglAction &action) { turn(action, addState, removeState, LV_STATE_CHECKED); }
void lvgl_objSetStateDisabled(LvglAction &action) { turn(action, addState, removeState, LV_STATE_DISABLED); }

void changeStyle(LvglAction &action, void (*change)(lv_obj_t *object, int32_t style)) {
    lv_obj_t *const object = action.object(0);
    const int32_t style = action.style(1);
    if (action.canRun()) change(object, style);
}
void lvgl_objAddStyle(LvglAction &action) { changeStyle(action, project->add_style); }
void lvgl_objRemoveStyle(LvglAction &action) { changeStyle(action, project->remove_style); }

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
void lvgl_objStyleSetProperty(LvglAction &action) {
    lv_obj_t *const object = action.object(0);
    const lv_style_prop_t property = (lv_style_prop_t)action.integer(1);
    const Value value = action.value(2);
    if (!action.canRun()) return;
    lv_style_value_t set;
    memset(&set, 0, sizeof(set));
    if (!isText(value)) set.num = value.getInt();
    else if (property == LV_STYLE_TEXT_FONT) set.ptr = project->find_font ? project->find_font(value.getString()) : nullptr;
    else set.ptr = project->find_image ? project->find_image(value.getString()) : nullptr;
    if (isConvertedColor(property)) set.color = lv_color_hex((uint32_t)set.num);
    // LVGL would read what isn't there.
    if (isText(value) && !set.ptr) return action.fail(property == LV_STYLE_TEXT_FONT ? "font" : "image", value);
    lv_obj_set_local_style_prop(object, property, set, LV_PART_MAIN);
}
