#pragma once
#include "../image/component-types.h"
#include "flows.h"

/** Lets the components run that have one of these marks, and none of the others. What the flow was given comes first: its Inputs. */
bool runMarked(FlowState &state, unsigned marks, unsigned others = 0) {
    const unsigned count = state.componentCount();
    for (unsigned kind = COMPONENT_IS_INPUT;; kind = 0) {
        for (unsigned i = 0; i < count; i++) {
            const unsigned facts = state.component(i).uint16(COMPONENT_FACTS);
            if ((facts & COMPONENT_IS_INPUT) == kind && (facts & marks) && !(facts & others) && !pushStep(state, i, NO_INPUT, Value())) return false;
        }
        if (!kind) return true;
    }
}

bool startUserWidgets(FlowState &state);

/** Lets the components run that wait for nothing; in a user widget some wait for what comes from outside. */
bool startFlow(FlowState &state, unsigned waiting = 0) {
    state.isStarted = true;
    state.activity++;
    const bool isGoingWell = runMarked(state, COMPONENT_STARTS, waiting) && startUserWidgets(state);
    releaseActivity(&state);
    return isGoingWell;
}
