#pragma once
#include "objects.h"

typedef void (*SetAnimated)(lv_obj_t *object, int32_t number, lv_anim_enable_t animated);

void setAnimated(LvglAction &action, SetAnimated set) {
    lv_obj_t *const object = action.object(0);
    const int32_t number = action.integer(1);
    const bool isAnimated = action.isOn(2);
    if (action.canRun()) set(object, number, isAnimated ? LV_ANIM_ON : LV_ANIM_OFF);
}

void lvgl_barSetValue(LvglAction &action) { setAnimated(action, lv_bar_set_value); }
void lvgl_sliderSetValue(LvglAction &action) { setAnimated(action, lv_slider_set_value); }
void lvgl_rollerSetSelected(LvglAction &action) {
    setAnimated(action, [](lv_obj_t *roller, int32_t option, lv_anim_enable_t animated) { lv_roller_set_selected(roller, (uint16_t)option, animated); });
}
void lvgl_tabviewSetActiveTab(LvglAction &action) {
    setAnimated(action, [](lv_obj_t *tabview, int32_t tab, lv_anim_enable_t animated) {
#if LVGL_VERSION_MAJOR >= 9
        lv_tabview_set_active(tabview, (uint32_t)tab, animated);
#else
        lv_tabview_set_act(tabview, (uint32_t)tab, animated);
#endif
    });
}

void lvgl_tabviewGetActiveTab(LvglAction &action) {
    lv_obj_t *const tabview = action.object(0);
    if (!action.canRun()) return;
#if LVGL_VERSION_MAJOR >= 9
    action.store(1, makeInteger((int32_t)lv_tabview_get_tab_active(tabview)));
#else
    action.store(1, makeInteger(lv_tabview_get_tab_act(tabview)));
#endif
}

void lvgl_arcSetValue(LvglAction &action) {
    setNumber(action, [](void *arc, int32_t value) { lv_arc_set_value(toObject(arc), (int16_t)value); });
}
void lvgl_dropdownSetSelected(LvglAction &action) {
    setNumber(action, [](void *dropdown, int32_t option) { lv_dropdown_set_selected(toObject(dropdown), (uint16_t)option); });
}
void lvgl_imageSetAngle(LvglAction &action) { setNumber(action, setAngle); }
void lvgl_imageSetZoom(LvglAction &action) { setNumber(action, setZoom); }

void lvgl_imageSetSrc(LvglAction &action) {
    lv_obj_t *const image = action.object(0);
    const void *const source = action.image(1);
    if (!action.canRun()) return;
#if LVGL_VERSION_MAJOR >= 9
    lv_image_set_src(image, source);
#else
    lv_img_set_src(image, source);
#endif
}

void lvgl_labelSetText(LvglAction &action) {
    lv_obj_t *const label = action.object(0);
    const Value text = action.text(1);
    if (action.canRun()) lv_label_set_text(label, text.getString());
}

void lvgl_keyboardSetTextarea(LvglAction &action) {
    lv_obj_t *const keyboard = action.object(0);
    lv_obj_t *const textarea = action.object(1);
    if (action.canRun()) lv_keyboard_set_textarea(keyboard, textarea);
}
