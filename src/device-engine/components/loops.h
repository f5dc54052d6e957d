#pragma once
#include "step.h"

const unsigned DONE_OUTPUT = 1;

/** Goes on so many times, then says that it is done, and begins again. */
bool run_COUNTER_ACTION(const Step &step) {
    const Value *const kept = step.findKept();
    const Value count = kept ? *kept : step.evaluate(0);
    if (!isGood(count)) return false;
    const double left = toNumber(count);
    if (left > 0) return step.keep(makeNumber(left - 1)) && step.goOn();
    step.forget();
    return step.send(DONE_OUTPUT, makeNull());
}

/** "start" gives the variable its first value, "next" the one after. An output can take the place of the variable. */
bool run_LOOP_ACTION(const Step &step) {
    const uint16_t startInput = ComponentInputs(step.state, step.record).at(0);
    const bool isStart = step.input == startInput || step.state.inputs()[startInput].type != VALUE_UNDEFINED;
    const Target variable(step.state, step.words(0));
    const bool isOutput = variable.isOutput();
    double increment, next, last;
    if (!isGood(variable.findError()) || !step.readNumber(3, increment)) return false;
    if (isStart) {
        if (!step.readNumber(1, next)) return false;
    } else {
        const Value *const kept = isOutput ? step.findKept() : nullptr;
        next = toNumber(kept ? *kept : variable.read()) + increment;
    }
    if (!step.readNumber(2, last)) return false;
    const bool goesOn = increment > 0 ? next <= last : next >= last;
    const Value value = makeNumber(next);
    if (isOutput && !step.keep(value)) return false;
    if ((goesOn || !isOutput) && !assign(variable, step.record, value)) return false;
    return goesOn ? step.goOn() : step.send(DONE_OUTPUT, makeNull());
}
