#pragma once
#include "../run/flows.h"

/** Gives out what the caller gave to the input of the action. */
bool run_INPUT_ACTION(const Step &step) {
    const unsigned position = step.specific().uint8(0);
    return sendSequence(step.state, step.record, position < step.state.argumentCount ? step.state.arguments()[position] : Value());
}

/** Gives a result of the action out of the component that has called it. */
bool run_OUTPUT_ACTION(const Step &step) {
    FlowState &state = step.state;
    if (!state.parent || state.caller == NO_CALLER) return true;
    const Record caller = state.parent->component(state.caller);
    const unsigned firstOutput = caller.at(COMPONENT_SPECIFIC).uint8(CALL_FIRST_OUTPUT);
    return send(*state.parent, caller, firstOutput + step.specific().uint8(0), step.value);
}
