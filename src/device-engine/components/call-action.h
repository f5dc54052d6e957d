#pragma once
#include "../lvgl/native-actions.h"
#include "../run/pages.h"

bool run_CALL_ACTION_ACTION(Step &step) {
    const int flow = findCalledFlow(step.record);
    if (flow < 0) return true;
    if (flow >= engine.image.flowCount) return callNativeAction(step, (unsigned)flow - engine.image.flowCount);
    int depth = 0;
    for (const FlowState *outer = &step.state; outer; outer = outer->parent) depth++;
    if (depth > GREATEST_CALL_DEPTH) return failFatally("The action has called itself " DIGITS_OF(GREATEST_CALL_DEPTH) " times without an end");
    FlowState *const action = makeFlowState((unsigned)flow, &step.state, step.record, true);
    if (!action) return failForMemory();
    passArguments(*action);
    if (action->componentCount()) step.output = NO_OUTPUT;
    if (passProperties(*action)) return startFlow(*action);
    abandonCall(*action);
    return false;
}
