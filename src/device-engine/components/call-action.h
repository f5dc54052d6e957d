#pragma once
#include "../lvgl/native-actions.h"
#include "../run/start.h"
#include "../run/flows.h"

/** The first variables of an action are its properties: values, or places of the caller where they can be assigned. */
bool setProperties(const Step &step, FlowState &action) {
    const Record flow = action.record;
    for (uint32_t i = 0; i < flow.count(FLOW_ASSIGNABLE_PROPERTIES); i++) {
        Value &property = action.locals()[i];
        if (flow.reference(FLOW_ASSIGNABLE_PROPERTIES + 4).uint8(i)) property = Target(step.state, step.words(i)).keep();
        else property = step.evaluate(i);
        if (!isGood(property)) return false;
    }
    return true;
}

bool run_CALL_ACTION_ACTION(const Step &step) {
    const int flow = step.specific().int16(CALL_FLOW);
    if (flow < 0) return step.goOn();
    if (flow >= image.flowCount) return callNativeAction(step, (unsigned)flow - image.flowCount);
    int depth = 0;
    for (const FlowState *outer = &step.state; outer; outer = outer->parent) depth++;
    if (depth > GREATEST_CALL_DEPTH) return failAtLimit("The action has called itself % times without an end", GREATEST_CALL_DEPTH);
    FlowState *const action = makeFlowState((uint16_t)flow, &step.state, step.number, true, countArguments(step.record));
    if (!action) return failForMemory();
    passArguments(step.state, step.record, *action);
    if (setProperties(step, *action) && (action->componentCount() || step.goOn())) return startFlow(*action);
    abandonCall(*action);
    return false;
}
