#pragma once
#include "objects.h"

/** `base` is the value that the object has now, from which relative animations count. */
void animate(LvglAction &action, SetNumber set, int32_t (*getBase)(lv_obj_t *object)) {
    static const lv_anim_path_cb_t PATHS[] = {lv_anim_path_linear, lv_anim_path_ease_in, lv_anim_path_ease_out, lv_anim_path_ease_in_out, lv_anim_path_overshoot, lv_anim_path_bounce};
    lv_obj_t *const object = action.object(0);
    int32_t numbers[4];
    for (unsigned i = 0; i < 4; i++) numbers[i] = action.integer(1 + i);
    const bool isRelative = action.isOn(5);
    const bool isInstant = action.isOn(6);
    const uint32_t path = (uint32_t)action.integer(7);
    if (!action.canRun()) return;
    const int32_t base = isRelative ? getBase(object) : 0;
    lv_anim_t animation;
    lv_anim_init(&animation);
    lv_anim_set_var(&animation, object);
    lv_anim_set_exec_cb(&animation, set);
    lv_anim_set_values(&animation, base + numbers[0], base + numbers[1]);
    lv_anim_set_delay(&animation, (uint32_t)numbers[2]);
#if LVGL_VERSION_MAJOR >= 9
    lv_anim_set_duration(&animation, (uint32_t)numbers[3]);
#else
    lv_anim_set_time(&animation, (uint32_t)numbers[3]);
#endif
    lv_anim_set_early_apply(&animation, isInstant);
    lv_anim_set_path_cb(&animation, PATHS[path < sizeof(PATHS) / sizeof(PATHS[0]) ? path : 0]);
    lv_anim_start(&animation);
}

void lvgl_animX(LvglAction &action) {
    animate(action, setX, [](lv_obj_t *object) { return (int32_t)lv_obj_get_style_x(object, LV_PART_MAIN); });
}
void lvgl_animY(LvglAction &action) {
    animate(action, setY, [](lv_obj_t *object) { return (int32_t)lv_obj_get_style_y(object, LV_PART_MAIN); });
}
void lvgl_animWidth(LvglAction &action) {
    animate(action, setWidth, [](lv_obj_t *object) { return (int32_t)lv_obj_get_style_width(object, LV_PART_MAIN); });
}
void lvgl_animHeight(LvglAction &action) {
    animate(action, setHeight, [](lv_obj_t *object) { return (int32_t)lv_obj_get_style_height(object, LV_PART_MAIN); });
}
void lvgl_animOpacity(LvglAction &action) {
    animate(action, setOpacity, [](lv_obj_t *object) { return (int32_t)lv_obj_get_style_opa(object, LV_PART_MAIN); });
}
#if LVGL_VERSION_MAJOR >= 9
void lvgl_animImageZoom(LvglAction &action) {
    animate(action, setZoom, [](lv_obj_t *image) { return (int32_t)lv_image_get_scale(image); });
}
void lvgl_animImageAngle(LvglAction &action) {
    animate(action, setAngle, [](lv_obj_t *image) { return (int32_t)lv_image_get_rotation(image); });
}
#else
void lvgl_animImageZoom(LvglAction &action) {
    animate(action, setZoom, [](lv_obj_t *image) { return (int32_t)lv_img_get_zoom(image); });
}
void lvgl_animImageAngle(LvglAction &action) {
    animate(action, setAngle, [](lv_obj_t *image) { return (int32_t)lv_img_get_angle(image); });
}
#endif
