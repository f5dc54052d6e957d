#pragma once
#include "../run/pages.h"
#include "../run/flows.h"

/** What reaches the widget goes on inside: values from its Inputs, and a sequence from its Start. */
bool run_LVGL_USER_WIDGET(Step &step) {
    step.output = NO_OUTPUT;
    FlowState *const instance = findInstance(findCalledFlow(step.record), &step.state, step.record);
    if (!instance || !instance->isStarted) return true;
    passArguments(*instance);
    return runMarked(*instance, COMPONENT_IS_INPUT | (isSequenceInput(step.state, step.input) ? COMPONENT_IS_START : 0));
}
