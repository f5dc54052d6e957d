#pragma once
#include "../lvgl/native-actions.h"
#include "../run/start.h"
#include "step.h"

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
    const int flow = step.specific().int16(CALL_FLOW);
    if (flow < 0) return step.goOn();
    if (flow >= image.flowCount) return callNativeAction(step, (unsigned)flow - image.flowCount);
    int depth = 0;
    for (const FlowState *outer = &step.state; outer; outer = outer->parent) depth++;
    if (depth > GREATEST_CALL_DEPTH) {
        char count[12];
        return failFatally(makeError("The action has called itself ", {count, (uint32_t)writeInteger(GREATEST_CALL_DEPTH, count)}, " times without an end"));
    }
    FlowState *const action = makeFlowState((uint16_t)flow, &step.state, step.number, true, countArguments(step.record));
    if (!action) return failFatally(outOfMemory());
    passArguments(step.state, step.record, *action);
    Value error = setProperties(step, *action);
    if (!isError(error) && action->componentCount() == 0) error = step.goOn();
    if (!isError(error)) return startFlow(*action);
    abandonCall(*action);
    return error;
}
