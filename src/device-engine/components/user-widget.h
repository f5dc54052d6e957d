#pragma once
#include "../run/pages.h"
#include "step.h"

/** What reaches the widget goes on inside: values from its Inputs, and a sequence from its Start. */
Value run_LVGL_USER_WIDGET(const Step &step) {
    FlowState *const instance = findWidgetInstance(step.state, step.number);
    if (!instance || !instance->isStarted) return Value();
    passArguments(step.state, step.record, *instance);
    const bool isSequence = step.input != NO_INPUT && isSequenceInput(step.state, step.input);
    for (uint16_t i = 0; i < instance->componentCount(); i++) {
        const uint16_t type = instance->component(i).uint16(0);
        if (type != COMPONENT_INPUT_ACTION && !(isSequence && type == COMPONENT_START_ACTION)) continue;
        const Value error = pushStep(*instance, i, NO_INPUT, Value());
        if (isError(error)) return error;
    }
    return Value();
}
