#pragma once
#include "program.h"

/** What a flow gets of an event. */
Value readEvent(lv_event_t *event) {
    static const char *const NAMES[] = {"code", "key", "userData"};
    Value record = makeRecord(NAMES, 3);
    if (isError(record)) return record;
    const lv_event_code_t code = lv_event_get_code(event);
    new (FlowMemory{&fieldOf(record, 0)}) Value(makeInteger((int32_t)code));
    new (FlowMemory{&fieldOf(record, 1)}) Value(makeInteger(code == LV_EVENT_KEY ? (int32_t)lv_event_get_key(event) : 0));
    new (FlowMemory{&fieldOf(record, 2)}) Value(makeInteger((int32_t)(intptr_t)lv_event_get_user_data(event)));
    return record;
}

/** Starts the action that handles an event. */
bool callHandler(FlowState &state, int flow, const Value &event) {
    if ((unsigned)flow >= engine.image.flowCount) return true;
    FlowState *const action = makeFlowState((unsigned)flow, &state, {nullptr}, true);
    if (!action) return failForMemory();
    action->arguments()[0] = event;
    return startFlow(*action);
}

/** The same as `findRunning`, unless the flow is over. */
FlowState *findActive(void *flow, int component) {
    FlowState *const state = findRunning(flow, component);
    return state && !state->isFinished ? state : nullptr;
}

/** Gives an event out of a component's output, or to the action that handles it where there is no output. Answers false when that fails. */
bool handOut(FlowState &state, unsigned component, int output, int action, const Value &event) {
    const bool isGoingWell = isGood(event) && (output < 0 ? callHandler(state, action, event) : send(state, state.component(component), (unsigned)output, event));
    if (!isGoingWell) handleFailure(state, component);
    return isGoingWell;
}

void passEvent(void *flow, int component, int output, lv_event_t *event) {
    FlowState *const state = findActive(flow, component);
    if (!state) return;
    const bool hasOutput = component >= 0;
    handOut(*state, hasOutput ? (unsigned)component : 0, hasOutput ? output : -1, output, event ? readEvent(event) : makeNull());
}

/** What the user has set goes where the property comes from. */
void assignProperty(void *flow, int component, int property, const Value &value) {
    const Use use;
    FlowState *const state = findActive(flow, component);
    if (!state) return;
    const Record record = state->component((unsigned)component);
    const uint16_t *const words = record.item(COMPONENT_PROPERTIES, (unsigned)property).words();
    if (!isGood(value) || !assign(*state, words, record, value)) handleFailure(*state, (unsigned)component);
}

/** The screen of a page is deleted. Its flow still hears of that. */
void leavePage(int flow) {
    for (FlowState *state = engine.flowStates; state; state = state->next)
        if (!state->parent && state->flow == flow) state->isLeft = state->isStarted;
}
