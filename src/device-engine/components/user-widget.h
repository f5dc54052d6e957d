#pragma once
#include "../run/pages.h"
#include "../run/flows.h"

/** What reaches the widget goes on inside: values from its Inputs, and a sequence from its Start. */
bool run_LVGL_USER_WIDGET(const Step &step) {
    FlowState *const instance = findWidgetInstance(step.state, step.number);
    if (!instance || !instance->isStarted) return true;
    passArguments(step.state, step.record, *instance);
    return runMarked(*instance, COMPONENT_IS_INPUT | (isSequenceInput(step.state, step.input) ? COMPONENT_IS_START : 0));
}
