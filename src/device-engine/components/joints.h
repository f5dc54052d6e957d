#pragma once
#include "step.h"

Value run_NOOP_ACTION(const Step &step) { return step.goOn(); }

/** The flow goes on at the "Label IN" of the same name. */
Value run_LABEL_OUT_ACTION(const Step &step) {
    const int16_t label = step.specific().int16(0);
    return label < 0 ? makeError("There is no \"Label IN\" of this name") : sendSequence(step.state, (uint16_t)label);
}

/** How often a flag is looked at that is taken, in milliseconds. */
const double RETRY_INTERVAL = 5;

Value run_TEST_AND_SET_ACTION(const Step &step) {
    const Target flag(step.state, step.words(0));
    Value error = flag.findError();
    if (isError(error)) return error;
    if (isTrue(flag.read())) return runLater(step.state, step.number, RETRY_INTERVAL, Value());
    error = writePlace(step.state, flag.place, flag.keyCount, makeBoolean(true));
    return isError(error) ? error : step.goOn();
}
