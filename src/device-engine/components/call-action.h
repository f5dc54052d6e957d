#pragma once
#include "../lvgl/native-actions.h"
#include "../run/start.h"
#include "../run/flows.h"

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
    if (passProperties(step.state, step.number, *action) && (action->componentCount() || step.goOn())) return startFlow(*action);
    abandonCall(*action);
    return false;
}
