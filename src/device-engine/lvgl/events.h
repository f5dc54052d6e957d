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

void passEvent(void *flow, int component, int output, lv_event_t *event) {
    FlowState *const state = findRunning(flow, component);
    if (!state || state->isFinished) return;
    const Value value = event ? readEvent(event) : makeNull();
    const uint16_t source = component < 0 ? 0 : (uint16_t)component;
    if (!isGood(value) || !(component < 0 ? callHandler(*state, output, value) : send(*state, state->component(source), (unsigned)output, value))) handleFailure(*state, source);
}

/** What the user has set goes where the property comes from. */
void assignProperty(void *flow, int component, int property, const Value &value) {
    const Use use;
    FlowState *const state = findRunning(flow, component);
    if (!state || state->isFinished) return;
    const Record record = state->component((uint16_t)component);
    const Target target(*state, record.item(COMPONENT_PROPERTIES, (unsigned)property).words());
    if (!isGood(value) || !assign(target, record, value)) handleFailure(*state, (uint16_t)component);
}

/** The screen of a page is deleted. Its flow still hears of that. */
void leavePage(int flow) {
    for (FlowState *state = engine.flowStates; state; state = state->next)
        if (!state->parent && state->flow == flow) state->isLeft = state->isStarted;
}
