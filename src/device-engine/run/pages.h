#pragma once
#include "errors.h"

/*
 * Pages and user widgets. Screens ask for their flows when they are created, which is before they are shown, and go on to use them whatever
 * happens: so an instance stays in memory once it was asked for.
 */

/** The instance of a page, or of a user widget in a page; made when it is first asked for. 0 when there is no such flow, or no memory. */
FlowState *findInstance(int flow, FlowState *parent = nullptr, Record widget = {nullptr}) {
    if ((unsigned)flow >= engine.image.flowCount) return nullptr;
    for (FlowState *state = engine.flowStates; state; state = state->next)
        if (!state->isCall && state->parent == parent && state->caller.start == widget.start && state->flow == flow) return state;
    return makeFlowState((unsigned)flow, parent, widget, false);
}

/** The number of the flow that a component calls, or that a user widget has; -1 when there is none. */
inline int findCalledFlow(Record component) { return component.at(COMPONENT_SPECIFIC).int16(CALL_FLOW); }

FlowState *findWidgetInstance(FlowState &state, unsigned number) {
    if (number >= state.componentCount()) return nullptr;
    const Record component = state.component(number);
    return component.uint16(0) == COMPONENT_LVGL_USER_WIDGET ? findInstance(findCalledFlow(component), &state, component) : nullptr;
}

/** Makes a flow that is over as if it had never run. */
void renew(FlowState &state) {
    if (!state.isFinished) return;
    Value *const end = state.arguments();
    drop(end, state.values);
    memset((void *)state.values, 0, (size_t)(end - state.values) * sizeof(Value));
    fillLocals(state);
    state.isFinished = state.isStarted = state.isLeft = false;
    state.timelinePosition = 0;
    engine.changeCount++;
}

/** Ends the flow of a page whose screen is deleted. When it is shown again it begins anew. */
void endIfLeft(FlowState &state) {
    if (!state.isLeft) return;
    finishFlow(&state);
    renew(state);
}

/** Starts the flows of the user widgets in a flow that has just been started. */
bool startUserWidgets(FlowState &state) {
    for (unsigned i = 0; i < state.componentCount(); i++) {
        const Record component = state.component(i);
        if (component.uint16(0) != COMPONENT_LVGL_USER_WIDGET || findCalledFlow(component) < 0) continue;
        FlowState *const instance = findWidgetInstance(state, i);
        if (!instance) return failForMemory();
        renew(*instance);
        const bool hasSequence = component.uint16(COMPONENT_FACTS) & COMPONENT_WAITS_FOR_SEQUENCE;
        if (!passProperties(*instance) && (engine.isFatal || !handOverError(&state, component))) return false;
        if (!startFlow(*instance, COMPONENT_IS_INPUT | (hasSequence ? COMPONENT_IS_START : 0))) return false;
    }
    return true;
}

/** Starts the flow of a page, unless it runs. */
bool showPage(int flow) {
    if (engine.isStopped) return true;
    FlowState *const state = findInstance(flow);
    if (!state) return failForMemory();
    endIfLeft(*state);
    renew(*state);
    return state->isStarted || startFlow(*state);
}
