#pragma once
#include "../run/flows.h"

bool run_NOOP_ACTION(Step &) { return true; }

/** The flow goes on at the "Label IN" of the same name. */
bool run_LABEL_OUT_ACTION(Step &step) {
    const int16_t label = step.specific().int16(0);
    return label < 0 ? fail("There is no \"Label IN\" of this name") : sendSequence(step.state, step.state.component((unsigned)label));
}

/** How often a flag is looked at that is taken, in milliseconds. */
const uint32_t RETRY_INTERVAL = 5;

bool run_TEST_AND_SET_ACTION(Step &step) {
    const Target flag(step.state, step.words(0));
    if (!namesPlace(flag)) return false;
    const Value isTaken = flag.read();
    if (!isGood(isTaken)) return false;
    if (isTrue(isTaken)) return runLater(step, RETRY_INTERVAL);
    return assign(flag, step.record, makeBoolean(true));
}
