#pragma once
#include "start.h"

/*
 * Pages and user widgets. Screens ask for their flows when they are created, which is before they are shown, and go on to use them whatever
 * happens: so an instance stays in memory once it was asked for.
 */

/** The instance of a page, or of a user widget in a page; made when it is first asked for. 0 when there is no memory for it. */
FlowState *findInstance(FlowState *parent, uint16_t caller, uint16_t flow, unsigned argumentCount = 0) {
    for (FlowState *state = flowStates; state; state = state->next)
        if (!state->isCall && state->parent == parent && state->caller == caller && state->flow == flow) return state;
    return makeFlowState(flow, parent, caller, false, argumentCount);
}

/** The flow of the page that a user widget shows; -1 for one that is shown inside itself. */
int findWidgetFlow(FlowState &state, Record component) {
    const int flow = component.at(COMPONENT_SPECIFIC).int16(CALL_FLOW);
    if (flow < 0 || flow >= image.flowCount) return -1;
    for (const FlowState *outer = &state; outer; outer = outer->parent)
        if (outer->flow == flow) return -1;
    return flow;
}

FlowState *findWidgetInstance(FlowState &state, uint16_t number) {
    if (number >= state.componentCount() || state.component(number).uint16(0) != COMPONENT_LVGL_USER_WIDGET) return nullptr;
    const int flow = findWidgetFlow(state, state.component(number));
    return flow < 0 ? nullptr : findInstance(&state, number, (uint16_t)flow, countArguments(state.component(number)));
}

/** Makes a flow that is over as if it had never run. */
void renew(FlowState &state) {
    if (!state.isFinished) return;
    const unsigned count = state.localCount + state.inputCount;
    drop(state.values + count, count);
    memset((void *)state.values, 0, count * sizeof(Value));
    fillLocals(state);
    state.isFinished = state.isStarted = false;
    state.timelinePosition = 0;
}

/** Starts the flows of the user widgets in a flow that has just been started. */
bool startUserWidgets(FlowState &state) {
    for (uint16_t i = 0; i < state.componentCount(); i++) {
        if (state.component(i).uint16(0) != COMPONENT_LVGL_USER_WIDGET || findWidgetFlow(state, state.component(i)) < 0) continue;
        FlowState *const instance = findWidgetInstance(state, i);
        if (!instance) return failForMemory();
        renew(*instance);
        const bool hasSequence = state.component(i).uint16(COMPONENT_FACTS) & COMPONENT_WAITS_FOR_SEQUENCE;
        if (!passProperties(state, i, *instance) || !startFlow(*instance, COMPONENT_IS_INPUT | (hasSequence ? COMPONENT_IS_START : 0))) return false;
    }
    return true;
}

/** Starts the flow of a page, unless it runs. */
bool showPage(uint16_t flow) {
    if (isStopped) return true;
    FlowState *const state = findInstance(nullptr, NO_CALLER, flow);
    if (!state) return failForMemory();
    renew(*state);
    return state->isStarted || startFlow(*state);
}
