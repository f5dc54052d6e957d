#pragma once
#include "reports.h"
#include "start.h"

/* Who takes an error. */

/** The component that takes the errors of another one in the same flow; -1 when there is none. It doesn't take those of its own steps. */
int findErrorCatcher(FlowState &state, uint16_t failed) {
    const bool isHandling = failed != NO_CALLER && (state.component(failed).uint16(COMPONENT_FACTS) & COMPONENT_HANDLES_ERRORS);
    return isHandling ? -1 : state.record.int32(FLOW_ERROR_CATCHER);
}

/**
 * An error goes out of the component's own output for errors. Without one the flow's CatchError receives it, or else it is an error of the
 * component that has called the flow, whose call then ends. Answers false when nobody takes it.
 */
bool handOverError(FlowState &state, uint16_t component, const Value &message) {
    uint16_t failed = component;
    for (FlowState *flow = &state; flow; failed = flow->caller, flow = flow->parent) {
        const int16_t output = failed == NO_CALLER ? -1 : flow->component(failed).int16(COMPONENT_ERROR_OUTPUT);
        const int catcher = output < 0 ? findErrorCatcher(*flow, failed) : -1;
        if (output < 0 && catcher < 0) continue;
        if (!(output >= 0 ? send(*flow, flow->component(failed), (unsigned)output, message) : pushStep(*flow, (uint16_t)catcher, NO_INPUT, message))) return false;
        // The calls on the way are over.
        FlowState *outermost = nullptr;
        for (FlowState *call = &state; call != flow; call = call->parent)
            if (call->isCall) outermost = call;
        if (outermost) abandonCall(*outermost);
        return true;
    }
    return false;
}
