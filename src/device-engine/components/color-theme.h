#pragma once
#include "../lvgl/themes.h"
#include "../run/flows.h"

bool run_SET_COLOR_THEME_ACTION(Step &step) {
    if (!step.readText(0)) return false;
    selectTheme(step.value.getString());
    return true;
}
