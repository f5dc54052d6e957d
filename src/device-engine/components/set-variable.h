#pragma once
#include "step.h"

Value run_SET_VARIABLE_ACTION(const Step &step) {
    const Record entries = step.specific();
    for (uint32_t i = 0; i < entries.count(0); i++) {
        const Record entry = entries.item(0, i);
        const Value value = evaluate(step.state, entry.reference(4).words());
        if (isError(value)) return value;
        const Target target(step.state, entry.reference(0).words());
        Value error = assign(target, step.number, value);
        if (isError(error)) return error;
    }
    return step.goOn();
}
