#pragma once
#include "action.h"

void lvgl_changeScreen(lv_obj_t *, intptr_t, LvglAction &action) {
    if (action.numbers[4]) keepScreen();
    action.hasFailed = !showScreen((int)action.numbers[0], action.numbers + 1);
}

void lvgl_changeToPreviousScreen(lv_obj_t *, intptr_t, LvglAction &action) {
    if (engine.previousScreenCount) action.hasFailed = !showScreen(engine.previousScreens[--engine.previousScreenCount], action.numbers);
}
