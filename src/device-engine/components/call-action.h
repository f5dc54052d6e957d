#pragma once
#include "../run/start.h"

/*
 * What every component that calls an action has written for itself: i16 the action's flow, u8 the place of its first argument among the
 * inputs, u8 that of the first result among the outputs.
 */
const unsigned CALL_FIRST_INPUT = 2;

/** The first variables of an action are its properties: values, or places of the caller where they can be assigned. */
Value setProperties(const Step &step, FlowState &action) {
    const Record flow = action.record();
    for (uint32_t i = 0; i < flow.count(FLOW_ASSIGNABLE_PROPERTIES); i++) {
        Value value;
        if (flow.reference(FLOW_ASSIGNABLE_PROPERTIES + 4).uint8(i)) {
            const Target target(step.state, step.words(i));
            value = target.findError();
            if (!isError(value)) value = target.keep();
        } else value = step.evaluate(i);
        if (isError(value)) return value;
        action.locals()[i] = static_cast<Value &&>(value);
    }
    return Value();
}

Value run_CALL_ACTION_ACTION(const Step &step) {
    const int16_t flow = step.specific().int16(0);
    if (flow < 0 || flow >= image.flowCount) return step.goOn();
    const ComponentInputs inputs(step.state, step.record);
    const unsigned firstInput = step.specific().uint8(CALL_FIRST_INPUT);
    const unsigned argumentCount = inputs.count() > firstInput ? inputs.count() - firstInput : 0;
    int depth = 0;
    for (const FlowState *outer = &step.state; outer; outer = outer->parent) depth++;
    if (depth > GREATEST_CALL_DEPTH) {
        char count[12];
        return failFatally(makeError("The action has called itself ", {count, (uint32_t)writeInteger(GREATEST_CALL_DEPTH, count)}, " times without an end"));
    }
    FlowState *const action = makeFlowState((uint16_t)flow, &step.state, step.number, true, argumentCount);
    if (!action) return failFatally(outOfMemory());
    for (unsigned i = 0; i < argumentCount; i++) action->arguments()[i] = step.state.inputs()[inputs.at(firstInput + i)];
    Value error = setProperties(step, *action);
    if (isError(error)) {
        abandonCall(*action);
        return error;
    }
    if (action->componentCount() == 0) error = step.goOn();
    return isError(error) ? error : startFlow(*action);
}
