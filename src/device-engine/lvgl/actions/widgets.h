#pragma once
#include "action.h"

/* Some functions have other names in version 8. */

inline lv_anim_enable_t isAnimated(LvglAction &action) { return (lv_anim_enable_t)action.numbers[2]; }

void lvgl_barSetValue(lv_obj_t *bar, intptr_t value, LvglAction &action) { lv_bar_set_value(bar, (int32_t)value, isAnimated(action)); }
void lvgl_sliderSetValue(lv_obj_t *slider, intptr_t value, LvglAction &action) { lv_slider_set_value(slider, (int32_t)value, isAnimated(action)); }
void lvgl_rollerSetSelected(lv_obj_t *roller, intptr_t option, LvglAction &action) { lv_roller_set_selected(roller, (uint16_t)option, isAnimated(action)); }

void lvgl_arcSetValue(lv_obj_t *arc, intptr_t value, LvglAction &) { lv_arc_set_value(arc, (int16_t)value); }
void lvgl_dropdownSetSelected(lv_obj_t *dropdown, intptr_t option, LvglAction &) { lv_dropdown_set_selected(dropdown, (uint16_t)option); }
void lvgl_labelSetText(lv_obj_t *label, intptr_t, LvglAction &action) { lv_label_set_text(label, action.value.getString()); }
void lvgl_keyboardSetTextarea(lv_obj_t *keyboard, intptr_t textarea, LvglAction &) { lv_keyboard_set_textarea(keyboard, (lv_obj_t *)textarea); }

#if LVGL_VERSION_MAJOR >= 9
void lvgl_tabviewSetActiveTab(lv_obj_t *tabview, intptr_t tab, LvglAction &action) { lv_tabview_set_active(tabview, (uint32_t)tab, isAnimated(action)); }
void lvgl_tabviewGetActiveTab(lv_obj_t *tabview, intptr_t, LvglAction &action) { action.store(1, makeInteger((int32_t)lv_tabview_get_tab_active(tabview))); }
void lvgl_imageSetSrc(lv_obj_t *image, intptr_t, LvglAction &action) { lv_image_set_src(image, findImage(action.value.getString())); }
void lvgl_imageSetAngle(lv_obj_t *image, intptr_t angle, LvglAction &) { lv_image_set_rotation(image, (int32_t)angle); }
void lvgl_imageSetZoom(lv_obj_t *image, intptr_t zoom, LvglAction &) { lv_image_set_scale(image, (uint32_t)zoom); }
#else
void lvgl_tabviewSetActiveTab(lv_obj_t *tabview, intptr_t tab, LvglAction &action) { lv_tabview_set_act(tabview, (uint32_t)tab, isAnimated(action)); }
void lvgl_tabviewGetActiveTab(lv_obj_t *tabview, intptr_t, LvglAction &action) { action.store(1, makeInteger(lv_tabview_get_tab_act(tabview))); }
void lvgl_imageSetSrc(lv_obj_t *image, intptr_t, LvglAction &action) { lv_img_set_src(image, findImage(action.value.getString())); }
void lvgl_imageSetAngle(lv_obj_t *image, intptr_t angle, LvglAction &) { lv_img_set_angle(image, (int16_t)angle); }
void lvgl_imageSetZoom(lv_obj_t *image, intptr_t zoom, LvglAction &) { lv_img_set_zoom(image, (uint16_t)zoom); }
#endif
