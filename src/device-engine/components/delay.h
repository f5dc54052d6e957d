#pragma once
#include "../run/flows.h"

/** Each arrival has a delay of its own. */
bool run_DELAY_ACTION(const Step &step) {
    if (step.isLater()) return step.goOn();
    Value delay;
    if (!step.read(0, delay)) return false;
    int32_t milliseconds = delay.getInt();
    if (!isInteger(delay)) {
        const double exact = toNumber(delay);
        if (exact != exact) return fail("The number of milliseconds is not a number");
        // A part of a millisecond is a whole one, and what is too long for the clock is as long as it can count.
        milliseconds = exact < 2147483647 ? (int32_t)exact + (exact > 0) : 2147483647;
    }
    return runLater(step, milliseconds, Value());
}
