#pragma once
#include "../lvgl/actions/table.h"
#include "step.h"

Value run_LVGL_ACTION_API(const Step &step) {
    const Record actions = step.specific();
    for (uint32_t i = 0; i < actions.count(0); i++) {
        const Record record = actions.item(0, i);
        const RunLvglAction run = findLvglAction(record.uint32(0));
        if (!run) return makeError("Unknown LVGL action");
        LvglAction action = {step, record.at(4), Value()};
        run(action);
        if (isError(action.error)) return action.error;
    }
    return step.goOn();
}
