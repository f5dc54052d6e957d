#pragma once
#include "../screens.h"
#include "action.h"

inline Transition readTransition(LvglAction &action, unsigned first) {
    return {action.integer(first), action.integer(first + 1), action.integer(first + 2)};
}

void lvgl_changeScreen(LvglAction &action) {
    const int screen = action.screen(0);
    const Transition transition = readTransition(action, 1);
    const bool isKept = action.isOn(4);
    if (action.canRun()) action.hasFailed = !changeScreen(screen, transition, isKept);
}

void lvgl_changeToPreviousScreen(LvglAction &action) {
    const Transition transition = readTransition(action, 0);
    if (action.canRun()) action.hasFailed = !changeToPreviousScreen(transition);
}
