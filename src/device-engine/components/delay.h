#pragma once
#include "../run/flows.h"

/** Each arrival has a delay of its own. A part of a millisecond is a whole one, and what is too long for the clock is as long as it can count. */
bool run_DELAY_ACTION(Step &step) {
    if (step.isLater()) return true;
    if (!step.readProperty(0)) return false;
    const double milliseconds = toNumber(step.value);
    if (milliseconds != milliseconds) return fail("The number of milliseconds is not a number");
    return runLater(step, limit(-floorOf(-milliseconds), 0, INT32_MAX));
}
