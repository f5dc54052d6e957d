#pragma once
#include "send.h"

/* The flows that run: how they start, and how they end with all that they have started. */

/** Deeper calls of actions are taken for endless ones. */
#define GREATEST_CALL_DEPTH 100

inline void fillLocals(FlowState &state) { readValues(state.record, FLOW_LOCAL_VARIABLES, state.locals()); }

/*
 * What every component that calls an action has written for itself, and a user widget too: i16 the flow, u8 the place of its first argument
 * among the inputs, u8 that of the first result among the outputs.
 */
const unsigned CALL_FLOW = 0;
const unsigned CALL_FIRST_INPUT = 2;
const unsigned CALL_FIRST_OUTPUT = 3;
/** Of a user widget: where its objects begin among those of the page around it. */
const unsigned WIDGET_FIRST_OBJECT = 4;

/** Hands over what has arrived at the inputs of the component that has started the flow. */
void passArguments(FlowState &called) {
    const uint16_t *const inputs = called.caller.reference(COMPONENT_INPUTS + 4).words() + called.caller.at(COMPONENT_SPECIFIC).uint8(CALL_FIRST_INPUT);
    for (unsigned i = 0; i < called.argumentCount; i++) called.arguments()[i] = called.parent->inputs()[inputs[i]];
}

/** An instance of a flow, in which nothing runs yet. Answers 0 when there is no memory for it. */
FlowState *makeFlowState(unsigned flow, FlowState *parent, Record caller, bool isCall) {
    const Record record = engine.image.flows.reference(flow * 4);
    const uint32_t localCount = record.count(FLOW_LOCAL_VARIABLES);
    const uint32_t inputCount = record.count(FLOW_INPUTS);
    // An event is the only argument of its action.
    uint32_t argumentCount = isCall;
    if (caller.start) {
        const uint32_t first = caller.at(COMPONENT_SPECIFIC).uint8(CALL_FIRST_INPUT);
        const uint32_t count = caller.count(COMPONENT_INPUTS);
        argumentCount = count > first ? count - first : 0;
    }
    const size_t valueCount = localCount + inputCount + argumentCount;
    FlowState *const state = (FlowState *)allocateEmpty(offsetof(FlowState, values) + valueCount * sizeof(Value));
    if (!state) return nullptr;
    state->flow = (uint16_t)flow;
    state->record = record;
    state->components = record.reference(FLOW_COMPONENTS + 4);
    state->inputFlags = record.reference(FLOW_INPUTS + 4).start;
    state->parent = parent;
    state->caller = caller;
    state->isCall = isCall;
    state->isLasting = !isCall && (!parent || parent->isLasting);
    state->localCount = (uint16_t)localCount;
    state->inputCount = (uint16_t)inputCount;
    state->argumentCount = (uint16_t)argumentCount;
    state->next = engine.flowStates;
    engine.flowStates = state;
    if (isCall) parent->activity++;
    fillLocals(*state);
    return state;
}

/** Takes away all steps of flows that are over. */
void forgetEnded() {
    for (StepList &list : engine.steps) removeSteps(list);
}

/** Forgets a flow with all that it has started; without one, everything. Whoever still runs in it finds that it is over. */
void finishFlow(FlowState *outer) {
    for (FlowState *state = engine.flowStates; state; state = state->next) {
        const FlowState *around = state;
        while (around && around != outer) around = around->parent;
        state->isFinished |= around == outer;
    }
    forgetEnded();
    engine.hasEnded = true;
}

/** Gives back the memory of calls that are over, or of all flows. Nothing may run. */
void releaseStates(bool all) {
    engine.hasEnded = false;
    // A component may have gone on after its flow was over.
    forgetEnded();
    for (FlowState **place = &engine.flowStates; FlowState *const state = *place;) {
        if (!all && (state->isLasting || !state->isFinished)) {
            place = &state->next;
            continue;
        }
        *place = state->next;
        drop(state->arguments() + state->argumentCount, state->values);
        deallocate(state);
    }
}

/** Notes that something in the flow has come to an end. A call ends with the last, and is itself something in the flow that has called it. */
void releaseActivity(FlowState *state) {
    while (--state->activity == 0 && state->isCall && !state->isFinished) {
        finishFlow(state);
        state = state->parent;
    }
}

/** Ends a call before its time. */
void abandonCall(FlowState &state) {
    finishFlow(&state);
    releaseActivity(state.parent);
}

/**
 * The first variables of an action or a user widget are its properties. What can be assigned is another name for a place outside. The rest are
 * values for an action. In a user widget all follow their expressions.
 */
bool passProperties(FlowState &inner) {
    const uint32_t count = inner.record.count(FLOW_ASSIGNABLE_PROPERTIES);
    for (uint32_t i = 0; i < count; i++) {
        const uint16_t *const words = findPropertyWords(inner, i);
        Value &property = inner.locals()[i];
        const bool isAssignable = inner.record.reference(FLOW_ASSIGNABLE_PROPERTIES + 4).uint8(i);
        // A single name always means the same place.
        if (isAssignable && (inner.isCall || *words >> 13 == END || words[1] >> 13 == END)) {
            const Target target(*inner.parent, words);
            if (!namesPlace(target)) return false;
            property = target.keep();
        } else property = inner.isCall ? evaluateParameter(*inner.parent, words) : makeValue(isAssignable ? VALUE_OUTER_PLACE : VALUE_OUTER_EXPRESSION, words);
        if (!isGood(property)) return false;
    }
    return true;
}
