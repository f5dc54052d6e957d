#pragma once
#include "../run/pages.h"
#include "step.h"

/** What reaches the widget goes on inside: values from its Inputs, and a sequence from its Start. */
bool run_LVGL_USER_WIDGET(const Step &step) {
    FlowState *const instance = findWidgetInstance(step.state, step.number);
    if (!instance || !instance->isStarted) return true;
    passArguments(step.state, step.record, *instance);
    const bool isSequence = step.input != NO_INPUT && isSequenceInput(step.state, step.input);
    for (uint16_t i = 0; i < instance->componentCount(); i++) {
        const uint16_t type = instance->component(i).uint16(0);
        const bool runs = type == COMPONENT_INPUT_ACTION || (isSequence && type == COMPONENT_START_ACTION);
        if (runs && !pushStep(*instance, i, NO_INPUT, Value())) return false;
    }
    return true;
}
