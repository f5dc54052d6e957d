#pragma once
#include "action.h"

/* What LVGL calls with the numbers on the way. */

inline lv_obj_t *toObject(void *object) { return (lv_obj_t *)object; }

void setX(void *object, int32_t x) { lv_obj_set_x(toObject(object), (lv_coord_t)x); }
void setY(void *object, int32_t y) { lv_obj_set_y(toObject(object), (lv_coord_t)y); }
void setWidth(void *object, int32_t width) { lv_obj_set_width(toObject(object), (lv_coord_t)width); }
void setHeight(void *object, int32_t height) { lv_obj_set_height(toObject(object), (lv_coord_t)height); }
void setOpacity(void *object, int32_t opacity) { lv_obj_set_style_opa(toObject(object), (lv_opa_t)opacity, LV_PART_MAIN); }
#if LVGL_VERSION_MAJOR >= 9
void setZoom(void *image, int32_t zoom) { lv_image_set_scale(toObject(image), (uint32_t)zoom); }
void setAngle(void *image, int32_t angle) { lv_image_set_rotation(toObject(image), angle); }
#else
void setZoom(void *image, int32_t zoom) { lv_img_set_zoom(toObject(image), (uint16_t)zoom); }
void setAngle(void *image, int32_t angle) { lv_img_set_angle(toObject(image), (int16_t)angle); }
#endif

/** Relative animations count from the number that the object has now. */
void animate(lv_obj_t *object, lv_anim_exec_xcb_t set, const LvglAction &action, int32_t (*get)(lv_obj_t *object)) {
    static const lv_anim_path_cb_t PATHS[] = {lv_anim_path_linear, lv_anim_path_ease_in, lv_anim_path_ease_out, lv_anim_path_ease_in_out, lv_anim_path_overshoot, lv_anim_path_bounce};
    const intptr_t *const numbers = action.numbers;
    const uint32_t path = (uint32_t)numbers[7];
    const int32_t base = numbers[5] ? get(object) : 0;
    lv_anim_t animation;
    lv_anim_init(&animation);
    lv_anim_set_var(&animation, object);
    lv_anim_set_exec_cb(&animation, set);
    lv_anim_set_values(&animation, base + (int32_t)numbers[1], base + (int32_t)numbers[2]);
    lv_anim_set_delay(&animation, (uint32_t)numbers[3]);
#if LVGL_VERSION_MAJOR >= 9
    lv_anim_set_duration(&animation, (uint32_t)numbers[4]);
#else
    lv_anim_set_time(&animation, (uint32_t)numbers[4]);
#endif
    lv_anim_set_early_apply(&animation, numbers[6]);
    lv_anim_set_path_cb(&animation, PATHS[path < sizeof(PATHS) / sizeof(PATHS[0]) ? path : 0]);
    lv_anim_start(&animation);
}

void lvgl_animX(lv_obj_t *object, intptr_t, LvglAction &action) { animate(object, setX, action, [](lv_obj_t *object) { return (int32_t)lv_obj_get_style_x(object, LV_PART_MAIN); }); }
void lvgl_animY(lv_obj_t *object, intptr_t, LvglAction &action) { animate(object, setY, action, [](lv_obj_t *object) { return (int32_t)lv_obj_get_style_y(object, LV_PART_MAIN); }); }
void lvgl_animWidth(lv_obj_t *object, intptr_t, LvglAction &action) { animate(object, setWidth, action, [](lv_obj_t *object) { return (int32_t)lv_obj_get_style_width(object, LV_PART_MAIN); }); }
void lvgl_animHeight(lv_obj_t *object, intptr_t, LvglAction &action) { animate(object, setHeight, action, [](lv_obj_t *object) { return (int32_t)lv_obj_get_style_height(object, LV_PART_MAIN); }); }
void lvgl_animOpacity(lv_obj_t *object, intptr_t, LvglAction &action) { animate(object, setOpacity, action, [](lv_obj_t *object) { return (int32_t)lv_obj_get_style_opa(object, LV_PART_MAIN); }); }
#if LVGL_VERSION_MAJOR >= 9
void lvgl_animImageZoom(lv_obj_t *image, intptr_t, LvglAction &action) { animate(image, setZoom, action, [](lv_obj_t *image) { return (int32_t)lv_image_get_scale(image); }); }
void lvgl_animImageAngle(lv_obj_t *image, intptr_t, LvglAction &action) { animate(image, setAngle, action, [](lv_obj_t *image) { return (int32_t)lv_image_get_rotation(image); }); }
#else
void lvgl_animImageZoom(lv_obj_t *image, intptr_t, LvglAction &action) { animate(image, setZoom, action, [](lv_obj_t *image) { return (int32_t)lv_img_get_zoom(image); }); }
void lvgl_animImageAngle(lv_obj_t *image, intptr_t, LvglAction &action) { animate(image, setAngle, action, [](lv_obj_t *image) { return (int32_t)lv_img_get_angle(image); }); }
#endif
