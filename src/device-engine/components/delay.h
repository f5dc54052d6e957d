#pragma once
#include "step.h"

/** Each arrival has a delay of its own. */
Value run_DELAY_ACTION(const Step &step) {
    if (step.isLater) return step.goOn();
    const Value delay = step.evaluate(0);
    if (isError(delay)) return delay;
    const double milliseconds = toNumber(delay);
    return milliseconds == milliseconds ? runLater(step.state, step.number, milliseconds, Value()) : makeError("The number of milliseconds is not a number");
}
