#pragma once
#include "../run/flows.h"

/** Lets the caller go on. What the action still does is brought to its end, except that it waits for no more changes. */
bool run_END_ACTION(Step &step) {
    FlowState &state = step.state;
    removeSteps(engine.steps[WATCHING], &state);
    return !state.caller.start || sendSequence(*state.parent, state.caller);
}
