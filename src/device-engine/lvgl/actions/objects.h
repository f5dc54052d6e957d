#pragma once
#include "action.h"

void lvgl_objSetX(LvglAction &action) {
    lv_obj_t *const object = action.object(0);
    const int32_t x = action.integer(1);
    if (action.canRun()) lv_obj_set_x(object, (lv_coord_t)x);
}
