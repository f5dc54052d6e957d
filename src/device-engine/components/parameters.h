#pragma once
#include "../run/flows.h"

/** Gives out what the caller gave to the input of the action. */
bool run_INPUT_ACTION(Step &step) {
    const unsigned position = step.specific().uint8(0);
    const unsigned output = step.output;
    step.output = NO_OUTPUT;
    return step.send(output, position < step.state.argumentCount ? step.state.arguments()[position] : nothing());
}

/** Gives a result of the action out of the component that has called it. */
bool run_OUTPUT_ACTION(Step &step) {
    FlowState &state = step.state;
    if (!state.caller.start) return true;
    const unsigned firstOutput = state.caller.at(COMPONENT_SPECIFIC).uint8(CALL_FIRST_OUTPUT);
    return send(*state.parent, state.caller, firstOutput + step.specific().uint8(0), step.value);
}
