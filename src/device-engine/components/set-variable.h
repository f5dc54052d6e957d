#pragma once
#include "../run/flows.h"

bool run_SET_VARIABLE_ACTION(const Step &step) {
    const Record entries = step.specific();
    for (uint32_t i = 0; i < entries.count(0); i++) {
        const Record entry = entries.item(0, i);
        const Value value = evaluate(step.state, entry.reference(4).words());
        if (!isGood(value) || !assign(Target(step.state, entry.reference(0).words()), step.record, value)) return false;
    }
    return step.goOn();
}
