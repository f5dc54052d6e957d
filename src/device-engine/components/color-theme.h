#pragma once
#include "../lvgl/themes.h"
#include "step.h"

Value run_SET_COLOR_THEME_ACTION(const Step &step) {
    const Value name = toText(step.evaluate(0));
    if (isError(name)) return name;
    selectTheme(textOf(name));
    return step.goOn();
}
