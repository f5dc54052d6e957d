#pragma once
#include "delay.h"

const unsigned DONE_OUTPUT = 1;

/** Goes on so many times, then says that it is done, and begins again. */
bool run_COUNTER_ACTION(Step &step) {
    // It keeps how many times are left, the last one included.
    const Value *const kept = step.findKept();
    int32_t left = kept ? integerOf(*kept) : 0;
    if (!left) {
        if (!step.readProperty(0)) return false;
        left = roundUp(toNumber(step.value)) + 1;
    }
    if (--left == 0) step.output = DONE_OUTPUT;
    return step.keep(makeInteger(left));
}

/** Takes the value of a property as a number. */
bool readNumber(Step &step, unsigned property, Value &number) {
    if (!step.readProperty(property)) return false;
    number = step.value;
    if (!isNumber(number)) applyOperator(OPERATION_unary_plus, &number);
    return true;
}

/** "start" gives the variable its first value, "next" the one after. An output can take the place of the variable. */
bool run_LOOP_ACTION(Step &step) {
    const unsigned startInput = ComponentInputs(step.state, step.record).at(0);
    const bool isStart = step.input == startInput || step.state.inputs()[startInput].type != VALUE_UNDEFINED;
    const Target variable(step.state, step.words(0));
    const bool isOutput = variable.isOutput();
    // The value and what is added to it, then the value and the last one.
    Value operands[2];
    if (!namesPlace(variable) || !readNumber(step, 3, operands[1])) return false;
    const bool goesUp = toNumber(operands[1]) > 0;
    if (isStart) {
        if (!readNumber(step, 1, operands[0])) return false;
    } else {
        const Value *const kept = isOutput ? step.findKept() : nullptr;
        if (kept) operands[0] = *kept;
        else operands[0] = variable.read();
        if (isText(operands[0])) applyOperator(OPERATION_unary_plus, operands);
        applyOperator(OPERATION_add, operands);
    }
    if (!readNumber(step, 2, operands[1])) return false;
    const int order = compareValues(operands[0], operands[1]);
    const bool goesOn = order == 0 || order == (goesUp ? -1 : 1);
    if (!goesOn) step.output = DONE_OUTPUT;
    if (isOutput && !step.keep(operands[0])) return false;
    return (isOutput && !goesOn) || assign(variable, step.record, operands[0]);
}
