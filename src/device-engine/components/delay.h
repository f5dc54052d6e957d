#pragma once
#include "step.h"

/** Each arrival has a delay of its own. */
bool run_DELAY_ACTION(const Step &step) {
    if (step.isLater) return step.goOn();
    double milliseconds;
    if (!step.readNumber(0, milliseconds)) return false;
    return milliseconds == milliseconds ? runLater(step.state, step.number, milliseconds, Value()) : fail("The number of milliseconds is not a number");
}
