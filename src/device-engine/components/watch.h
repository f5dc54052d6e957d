#pragma once
#include "step.h"

/** Goes on whenever the value of its expression is another than before, for the first time at once. */
Value run_WATCH_VARIABLE_ACTION(const Step &step) {
    if (!step.isLater && step.findKept()) return Value();
    const Value value = step.evaluate(0);
    if (isError(value)) return value;
    if (step.isLater) {
        if (areSame(value, *step.findKept())) return Value();
    } else {
        const Value error = addTimer(step.state, step.number, 0, Value(), true);
        if (isError(error)) return error;
    }
    const Value error = step.keep(value);
    return isError(error) ? error : step.sendAndGoOn(1, value);
}
