#pragma once
#include "reports.h"
#include "start.h"

/* Who takes an error. */

/**
 * An error, which stands in `failure()`, goes out of the component's own output for errors. Without one the flow's CatchError receives it,
 * unless it has come from there, or else it is an error of the component that has called the flow, whose call then ends. Answers false when
 * nobody takes it.
 */
bool handOverError(FlowState *flow, Record failed) {
    failure().type = failure().isCounted ? VALUE_TEXT : VALUE_LASTING_TEXT;
    FlowState *ended = nullptr;
    for (; flow; failed = flow->caller, flow = flow->parent) {
        const int output = failed.start ? failed.int16(COMPONENT_ERROR_OUTPUT) : -1;
        const int catcher = failed.start && (failed.uint16(COMPONENT_FACTS) & COMPONENT_HANDLES_ERRORS) ? -1 : flow->record.int32(FLOW_ERROR_CATCHER);
        bool isTaken;
        if (output >= 0) isTaken = send(*flow, failed, (unsigned)output, failure());
        else if (catcher >= 0) isTaken = pushStep(*flow, (unsigned)catcher, NO_INPUT, failure());
        else {
            if (flow->isCall) ended = flow;
            continue;
        }
        if (isTaken && ended) abandonCall(*ended);
        return isTaken;
    }
    return false;
}
