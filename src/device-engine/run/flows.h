#pragma once
#include "timers.h"

/* The flows that run: how they start, and how they end with all that they have started. */

/** Deeper calls of actions are taken for endless ones. */
const int GREATEST_CALL_DEPTH = 100;

const uint16_t NO_CALLER = 0xffff;

void fillLocals(FlowState &state) {
    const Record flow = state.record;
    for (unsigned i = 0; i < state.localCount; i++) new (FlowMemory{state.locals() + i}) Value(readValue(flow.item(FLOW_LOCAL_VARIABLES, i)));
}

/*
 * What every component that calls an action has written for itself, and a user widget too: i16 the flow, u8 the place of its first argument
 * among the inputs, u8 that of the first result among the outputs.
 */
const unsigned CALL_FLOW = 0;
const unsigned CALL_FIRST_INPUT = 2;
const unsigned CALL_FIRST_OUTPUT = 3;
/** Of a user widget: where its objects begin among those of the page around it. */
const unsigned WIDGET_FIRST_OBJECT = 4;

/** How many values the component hands over to what it calls. */
inline unsigned countArguments(Record component) {
    const unsigned first = component.at(COMPONENT_SPECIFIC).uint8(CALL_FIRST_INPUT);
    return component.count(COMPONENT_INPUTS) > first ? component.count(COMPONENT_INPUTS) - first : 0;
}

/** Hands over what has arrived at the component's inputs. */
inline void passArguments(FlowState &caller, Record component, FlowState &called) {
    const ComponentInputs inputs(caller, component);
    const unsigned first = component.at(COMPONENT_SPECIFIC).uint8(CALL_FIRST_INPUT);
    for (unsigned i = 0; i < called.argumentCount; i++) called.arguments()[i] = caller.inputs()[inputs.at(first + i)];
}

/** An instance of a flow, in which nothing runs yet. Answers 0 when there is no memory for it. */
FlowState *makeFlowState(uint16_t flow, FlowState *parent, uint16_t caller, bool isCall, unsigned argumentCount = 0) {
    const Record record = image.flows.reference(flow * 4);
    const uint32_t localCount = record.count(FLOW_LOCAL_VARIABLES);
    const uint32_t inputCount = record.count(FLOW_INPUTS);
    const size_t valueCount = localCount + inputCount + argumentCount;
    FlowState *const state = (FlowState *)allocateEmpty(offsetof(FlowState, values) + (valueCount ? valueCount : 1) * sizeof(Value));
    if (!state) return nullptr;
    state->flow = flow;
    state->record = record;
    state->components = record.reference(FLOW_COMPONENTS + 4);
    state->inputFlags = record.reference(FLOW_INPUTS + 4).start;
    state->parent = parent;
    state->caller = caller;
    state->isCall = isCall;
    state->localCount = (uint16_t)localCount;
    state->inputCount = (uint16_t)inputCount;
    state->argumentCount = (uint16_t)argumentCount;
    state->holders = 1;
    state->next = flowStates;
    flowStates = state;
    if (parent) {
        parent->holders++;
        if (isCall) parent->activity++;
    }
    fillLocals(*state);
    return state;
}

/** Gives up one claim to the instance; its memory goes with the last. */
void releaseState(FlowState *state) {
    while (state && --state->holders == 0) {
        FlowState *const parent = state->parent;
        for (FlowState **place = &flowStates; *place; place = &(*place)->next)
            if (*place == state) {
                *place = state->next;
                break;
            }
        drop(state->values + state->localCount + state->inputCount + state->argumentCount, (unsigned)(state->localCount + state->inputCount + state->argumentCount));
        deallocate(state);
        state = parent;
    }
}

void removeTimersFrom(Timer **place, FlowState &state, bool onlyWatches) {
    while (*place) {
        Timer *const timer = *place;
        if (timer->state != &state || (onlyWatches && !timer->isWatch)) {
            place = &timer->next;
            continue;
        }
        *place = timer->next;
        timer->value.~Value();
        deallocate(timer);
        state.activity--;
        state.holders--;
    }
}

/** Ends what waits for a time or for a change in the instance. */
void removeTimers(FlowState &state, bool onlyWatches) {
    removeTimersFrom(&timers, state, onlyWatches);
    removeTimersFrom(&dueTimers, state, onlyWatches);
}

void forgetKept(FlowState &state) {
    while (KeptState *const kept = state.kept) {
        state.kept = kept->next;
        kept->value.~Value();
        deallocate(kept);
    }
}

bool isInside(const FlowState *state, const FlowState *outer) {
    for (; state; state = state->parent)
        if (state == outer) return true;
    return false;
}

/** Forgets a flow with all that it has started. What still waits for it finds that it is over. */
void finishFlow(FlowState &state) {
    if (state.isFinished) return;
    state.holders++;
    for (FlowState *each = flowStates; each;) {
        if (each->isFinished || !isInside(each, &state)) {
            each = each->next;
            continue;
        }
        each->isFinished = true;
        removeTimers(*each, false);
        forgetKept(*each);
        releaseState(each);
        // Others may have gone with it.
        each = flowStates;
    }
    releaseState(&state);
}

/** Ends a call in which nothing is left to do, and its callers if they have waited for nothing else. */
void endCalls(FlowState *state) {
    while (state && !state->isFinished) {
        FlowState *const parent = state->parent;
        if (parent) parent->holders++;
        finishFlow(*state);
        const bool goesOn = parent && --parent->activity == 0 && parent->isCall;
        releaseState(parent);
        if (!goesOn) return;
        state = parent;
    }
}

/** Notes that something in the flow has come to an end; a call ends with the last. */
inline void releaseActivity(FlowState &state) {
    if (--state.activity == 0 && state.isCall) endCalls(&state);
}

/** Ends a call before its time. */
void abandonCall(FlowState &state) {
    FlowState *const parent = state.parent;
    if (parent) parent->holders++;
    finishFlow(state);
    if (parent) {
        releaseActivity(*parent);
        releaseState(parent);
    }
}
