#pragma once
#include "../components/table.h"
#include "errors.h"

/* Takes the waiting steps, one after the other. */

/** Ends everything at once. */
void stop() {
    engine.isStopped = true;
    finishFlow(nullptr);
    if constexpr (QEL_FLOW_USES_COMPONENT(COMPONENT_MQTT_INIT)) dropConnections(true);
}

/** Tells the program what went wrong, and ends everything. */
void stopWithFailure(unsigned flow, unsigned component) {
    reportError(failure().getString(), (int)flow, (int)component);
    stop();
}

/** Gives what went wrong to whoever takes it. An error that nobody takes ends the run. */
void handleFailure(FlowState &state, unsigned component) {
    const bool wasFatal = engine.isFatal;
    engine.isFatal = false;
    if (!wasFatal && handOverError(&state, state.component(component))) return;
    // Handing it over may have failed as well.
    stopWithFailure(state.flow, component);
}

/** What has waited at sequence inputs for others is gone after the execution. */
void clearSequenceInputs(const Step &step) {
    const ComponentInputs inputs(step.state, step.record);
    for (uint32_t i = 0; i < inputs.count(); i++)
        if (inputs.flags[inputs.at(i)] & INPUT_IS_SEQUENCE) step.state.inputs()[inputs.at(i)] = Value();
}

/** Takes the next step of a list. What that starts or ends may change any list. */
void runStep(StepList &list = engine.steps[WAITING]) {
    Step *const step = list.takeFirst();
    FlowState &state = step->state;
    const Component run = findComponent(step->record.uint16(0));
    step->output = findSequenceOutput(step->record);
    const bool isGoingWell = run ? run(*step) : fail("The component can not run here");
    if (!isGoingWell || !step->send(step->output, nothing())) handleFailure(state, step->number);
    if (step->input == IS_WATCH && !state.isFinished) return engine.steps[WATCHING].add(step);
    if (!step->isLater() && !isSequenceInput(state, step->input)) clearSequenceInputs(*step);
    freeStep(step);
    releaseActivity(&state);
    if (engine.hasEnded) releaseStates(false);
}

/** Runs what is due by now, then looks at every watched expression once. What that adds waits for the next turn. */
void runDue() {
    const uint32_t moment = now();
    StepList &due = engine.steps[DUE];
    due.first = engine.steps[DELAYED].first;
    Step **last = &due.first;
    while (*last && !isLater((*last)->time, moment)) last = &(*last)->next;
    engine.steps[DELAYED].first = *last;
    *last = nullptr;
    while (due.first) runStep(due);
    due.first = engine.steps[WATCHING].first;
    engine.steps[WATCHING].first = nullptr;
    while (due.first) runStep(due);
}
