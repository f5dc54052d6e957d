#pragma once
#include "../lvgl/actions/table.h"
#include "../run/flows.h"

bool run_LVGL_ACTION_API(Step &step) {
    const Record actions = step.specific();
    for (uint32_t i = 0; i < actions.count(0); i++) {
        const Record record = actions.item(0, i);
        const RunLvglAction *run = LVGL_ACTIONS;
        const char *kinds = LVGL_ACTION_PROPERTIES;
        for (; (uint8_t)*kinds != record.uint32(0); kinds++) {
            if (!*kinds) return fail("Unknown LVGL action");
            if (*kinds < FIRST_PROPERTY_KIND) run++;
        }
        while (*kinds < FIRST_PROPERTY_KIND) kinds++;
        LvglAction action(step, record.at(4));
        if (!action.read(kinds)) return false;
        (*run)((lv_obj_t *)action.numbers[0], action.numbers[1], action);
        if (action.hasFailed) return false;
    }
    return true;
}
