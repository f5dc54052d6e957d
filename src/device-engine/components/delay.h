#pragma once
#include "../run/flows.h"

/** The next whole number from 0 on; the greatest one for what is too much, and 0 for what is no number. */
int32_t roundUp(double number) { return limit(-floorOf(-number), 0, INT32_MAX - 1); }

/** Each arrival has a delay of its own. */
bool run_DELAY_ACTION(Step &step) {
    if (step.isLater()) return true;
    if (!step.readProperty(0)) return false;
    if (isNaN(step.value)) return fail("The number of milliseconds is not a number");
    return runLater(step, (uint32_t)roundUp(toNumber(step.value)));
}
