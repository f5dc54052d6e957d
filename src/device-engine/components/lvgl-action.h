#pragma once
#include "../lvgl/actions/table.h"
#include "step.h"

bool run_LVGL_ACTION_API(const Step &step) {
    const Record actions = step.specific();
    for (uint32_t i = 0; i < actions.count(0); i++) {
        const Record record = actions.item(0, i);
        const RunLvglAction run = findLvglAction(record.uint32(0));
        if (!run) return fail("Unknown LVGL action");
        LvglAction action = {step, record.at(4), false};
        run(action);
        if (!action.canRun()) return false;
    }
    return step.goOn();
}
