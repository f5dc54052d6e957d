#pragma once
#include "../lvgl/themes.h"
#include "../run/flows.h"

bool run_SET_COLOR_THEME_ACTION(const Step &step) {
    const Value name = toText(step.evaluate(0));
    if (!isGood(name)) return false;
    selectTheme(textOf(name));
    return step.goOn();
}
