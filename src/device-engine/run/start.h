#pragma once
#include "../image/component-types.h"
#include "flows.h"

/** Components that wait for nothing run when their flow starts, except those that answer to something else. */
bool isStarter(FlowState &state, Record component) {
    const uint16_t type = component.uint16(0);
    if (type < COMPONENT_START_ACTION || type >= FIRST_DASHBOARD_ACTION_COMPONENT_TYPE) return false;
    if (type == COMPONENT_CATCH_ERROR_ACTION || type == COMPONENT_ON_EVENT_ACTION || type == COMPONENT_LABEL_IN_ACTION) return false;
    // What a user widget gets from outside waits for it.
    if (state.isLent && state.parent && (type == COMPONENT_INPUT_ACTION || (type == COMPONENT_START_ACTION && hasSequenceInput(*state.parent, state.parent->component(state.caller)))))
        return false;
    const ComponentInputs inputs(state, component);
    for (uint32_t i = 0; i < inputs.count(); i++)
        if (isUsed(inputs.flags[inputs.at(i)])) return false;
    return true;
}

bool startUserWidgets(FlowState &state);

/** Lets the components run that wait for nothing. */
bool startFlow(FlowState &state) {
    state.isStarted = true;
    state.activity++;
    bool isGoingWell = true;
    const uint16_t count = state.componentCount();
    for (uint16_t i = 0; i < count && isGoingWell; i++)
        if (isStarter(state, state.component(i))) isGoingWell = pushStep(state, i, NO_INPUT, Value());
    isGoingWell = isGoingWell && startUserWidgets(state);
    releaseActivity(state);
    return isGoingWell;
}
