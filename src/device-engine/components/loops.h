#pragma once
#include "step.h"

const unsigned DONE_OUTPUT = 1;

/** Goes on so many times, then says that it is done, and begins again. */
Value run_COUNTER_ACTION(const Step &step) {
    const Value *const kept = step.findKept();
    const Value count = kept ? *kept : step.evaluate(0);
    if (isError(count)) return count;
    const double left = toNumber(count);
    if (!(left > 0)) {
        step.forget();
        return step.send(DONE_OUTPUT, makeNull());
    }
    const Value error = step.keep(makeNumber(left - 1));
    return isError(error) ? error : step.goOn();
}

/** "start" gives the variable its first value, "next" the one after. An output can take the place of the variable. */
Value run_LOOP_ACTION(const Step &step) {
    const uint16_t startInput = ComponentInputs(step.state, step.record).at(0);
    const bool isStart = step.input == startInput || step.state.inputs()[startInput].type != VALUE_UNDEFINED;
    const Value increment = step.evaluate(3);
    if (isError(increment)) return increment;
    const Target variable(step.state, step.words(0));
    Value error = variable.findError();
    if (isError(error)) return error;
    Value next;
    if (isStart) next = step.evaluate(1);
    else if (variable.isOutput()) next = step.findKept() ? *step.findKept() : Value();
    else next = variable.read();
    if (isError(next)) return next;
    next = makeNumber(toNumber(next) + (isStart ? 0 : toNumber(increment)));
    const Value last = step.evaluate(2);
    if (isError(last)) return last;
    const bool goesOn = toNumber(increment) > 0 ? toNumber(next) <= toNumber(last) : toNumber(next) >= toNumber(last);
    if (variable.isOutput()) error = step.keep(next);
    if (!isError(error) && (goesOn || !variable.isOutput())) error = assign(variable, step.number, next);
    if (isError(error)) return error;
    return goesOn ? step.goOn() : step.send(DONE_OUTPUT, makeNull());
}
