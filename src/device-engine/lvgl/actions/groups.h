#pragma once
#include "action.h"

void lvgl_groupFocusObj(lv_obj_t *object, intptr_t, LvglAction &) { lv_group_focus_obj(object); }

/* The others have the group in the place of the object. */

inline lv_group_t *toGroup(lv_obj_t *group) { return (lv_group_t *)(void *)group; }

void lvgl_groupFocusNext(lv_obj_t *group, intptr_t, LvglAction &) { lv_group_focus_next(toGroup(group)); }
void lvgl_groupFocusPrev(lv_obj_t *group, intptr_t, LvglAction &) { lv_group_focus_prev(toGroup(group)); }
void lvgl_groupFocusFreeze(lv_obj_t *group, intptr_t isOn, LvglAction &) { lv_group_focus_freeze(toGroup(group), isOn); }
void lvgl_groupSetWrap(lv_obj_t *group, intptr_t isOn, LvglAction &) { lv_group_set_wrap(toGroup(group), isOn); }
void lvgl_groupSetEditing(lv_obj_t *group, intptr_t isOn, LvglAction &) { lv_group_set_editing(toGroup(group), isOn); }

void lvgl_groupGetFocused(lv_obj_t *group, intptr_t, LvglAction &action) {
    const lv_obj_t *const focused = lv_group_get_focused(toGroup(group));
    // The object may be deleted while a variable still holds it, so that gets its number.
    int place = focused ? engine.project->object_count : 0;
    while (place-- > 0 && engine.project->objects[place] != focused) {}
    action.store(1, place < 0 ? makeNull() : Value(VALUE_WIDGET, (uint32_t)place));
}
