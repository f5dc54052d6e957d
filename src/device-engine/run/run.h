#pragma once
#include "../components/table.h"
#include "errors.h"

/* Takes the waiting steps, one after the other. */

/** Ends everything at once. */
void stop() {
    isStopped = true;
    while (queue.length) {
        QueuedStep *const step = queue.first();
        FlowState *const state = step->state;
        step->value.~Value();
        queue.removeFirst();
        state->activity--;
        releaseState(state);
    }
    for (FlowState *state = flowStates; state;) {
        if (state->isFinished) {
            state = state->next;
            continue;
        }
        finishFlow(*state);
        state = flowStates;
    }
    if constexpr (QEL_FLOW_USES_COMPONENT(COMPONENT_MQTT_INIT)) dropConnections(true);
}

/** Tells the program what went wrong, and ends everything. */
void stopWithFailure(uint16_t flow, uint16_t component) {
    reportError(failure().getString(), flow, component);
    stop();
}

/** Gives what went wrong to whoever takes it. An error that nobody takes ends the run. */
void handleFailure(FlowState &state, uint16_t component) {
    Value message = failure();
    message.type = message.isCounted ? VALUE_TEXT : VALUE_LASTING_TEXT;
    const bool wasFatal = isFatal;
    isFatal = false;
    if (!wasFatal && handOverError(state, component, message)) return;
    // Handing it over may have failed as well.
    stopWithFailure(state.flow, component);
}

/** Runs a component; its error is that of the flow. */
void execute(FlowState &state, uint16_t number, uint16_t input, const Value &value, bool isLater) {
    const Record component = state.component(number);
    const Step step = {state, number, input, value, isLater, component};
    const Component run = findComponent(component.uint16(0));
    if (!(run ? run(step) : fail("The component can not run here"))) handleFailure(state, number);
}

/** What has waited at sequence inputs for others is gone after the execution. */
void clearSequenceInputs(FlowState &state, uint16_t number) {
    const ComponentInputs inputs(state, state.component(number));
    for (uint32_t i = 0; i < inputs.count(); i++)
        if (inputs.flags[inputs.at(i)] & INPUT_IS_SEQUENCE) state.inputs()[inputs.at(i)] = Value();
}

void runStep() {
    QueuedStep *const first = queue.first();
    FlowState &state = *first->state;
    const uint16_t component = first->component;
    const uint16_t input = first->input;
    const Value value = static_cast<Value &&>(first->value);
    queue.removeFirst();
    // A flow that was ended meanwhile may have begun anew, without its old steps.
    if (component != NO_COMPONENT) {
        if (!state.isFinished) execute(state, component, input, value, false);
        if (!isSequenceInput(state, input)) clearSequenceInputs(state, component);
    }
    releaseActivity(state);
    releaseState(&state);
}

/** Looks at every watched expression once. What that starts may end any of them. */
void runWatches() {
    static uint32_t turn;
    turn++;
    for (Timer *timer = timers; timer && !isStopped;) {
        if (!timer->isWatch || timer->time == turn) {
            timer = timer->next;
            continue;
        }
        timer->time = turn;
        FlowState &state = *timer->state;
        state.holders++;
        execute(state, timer->component, NO_INPUT, Value(), true);
        releaseState(&state);
        timer = timers;
    }
}

/** Runs what is due by now. What that adds waits for the next turn, so that no timer can hold up the rest. */
void runDue() {
    const uint32_t moment = now();
    Timer **last = &dueTimers;
    while (timers && !timers->isWatch && !isLater(timers->time, moment)) {
        *last = timers;
        last = &timers->next;
        timers = timers->next;
    }
    *last = nullptr;
    while (Timer *const timer = dueTimers) {
        dueTimers = timer->next;
        FlowState &state = *timer->state;
        execute(state, timer->component, NO_INPUT, timer->value, true);
        timer->value.~Value();
        deallocate(timer);
        releaseActivity(state);
        releaseState(&state);
    }
    runWatches();
}
