#pragma once
#include "action.h"

void lvgl_groupFocusObj(LvglAction &action) {
    lv_obj_t *const object = action.object(0);
    if (action.canRun()) lv_group_focus_obj(object);
}

void changeGroup(LvglAction &action, void (*change)(lv_group_t *group)) {
    lv_group_t *const group = action.group(0);
    if (action.canRun()) change(group);
}
void lvgl_groupFocusNext(LvglAction &action) { changeGroup(action, lv_group_focus_next); }
void lvgl_groupFocusPrev(LvglAction &action) { changeGroup(action, lv_group_focus_prev); }

void turnGroup(LvglAction &action, void (*turn)(lv_group_t *group, bool isOn)) {
    lv_group_t *const group = action.group(0);
    const bool isOn = action.isOn(1);
    if (action.canRun()) turn(group, isOn);
}
void lvgl_groupFocusFreeze(LvglAction &action) { turnGroup(action, lv_group_focus_freeze); }
void lvgl_groupSetWrap(LvglAction &action) { turnGroup(action, lv_group_set_wrap); }
void lvgl_groupSetEditing(LvglAction &action) { turnGroup(action, lv_group_set_editing); }

void lvgl_groupGetFocused(LvglAction &action) {
    lv_group_t *const group = action.group(0);
    if (!action.canRun()) return;
    lv_obj_t *const focused = lv_group_get_focused(group);
    action.store(1, focused ? makeValue(VALUE_WIDGET, focused) : makeNull());
}
