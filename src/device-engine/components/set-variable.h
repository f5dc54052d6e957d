#pragma once
#include "../run/flows.h"

bool run_SET_VARIABLE_ACTION(Step &step) {
    const Record entries = step.specific();
    for (uint32_t i = 0; i < entries.count(0); i++) {
        const Record entry = entries.item(0, i);
        if (!step.read(entry.reference(4).words()) || !assign(step.state, entry.reference(0).words(), step.record, step.value)) return false;
    }
    return true;
}
