#pragma once
#include "reports.h"
#include "start.h"

/* Who takes an error. */

const uint8_t IS_REACHED = 1;
const uint8_t IS_WORK = 2;
const uint8_t IS_HANDLING = 4;

/** Marks the components that one lets run. Answers whether any of them is new. */
bool markNext(FlowState &state, uint16_t source, uint8_t *marks, uint8_t mark) {
    const Record component = state.component(source);
    bool hasNew = false;
    const auto reach = [&](uint16_t target) {
        hasNew |= !(marks[target] & mark);
        marks[target] |= mark;
    };
    if (component.uint16(0) == COMPONENT_LABEL_OUT_ACTION && component.at(COMPONENT_SPECIFIC).int16(0) >= 0) reach(component.at(COMPONENT_SPECIFIC).uint16(0));
    for (uint32_t output = 0; output < component.count(COMPONENT_OUTPUTS); output++) {
        const Record lines = component.item(COMPONENT_OUTPUTS, output);
        for (uint32_t i = 0; i < lines.count(0); i++) {
            const Record line = lines.item(0, i);
            if (isSequenceInput(state, line.uint16(2)) || !hasSequenceInput(state, state.component(line.uint16(0)))) reach(line.uint16(0));
        }
    }
    return hasNew;
}

void markAllBehind(FlowState &state, uint8_t *marks, uint8_t mark) {
    for (bool goesOn = true; goesOn;) {
        goesOn = false;
        for (uint16_t i = 0; i < state.componentCount(); i++)
            if (marks[i] & mark) goesOn |= markNext(state, i, marks, mark);
    }
}

/**
 * Whether nothing but the flow's CatchError leads to a component. It doesn't take the errors of such steps too, or it would be busy with
 * itself for ever. Steps that the rest of the flow leads to as well are its work, which a CatchError may try again.
 */
bool isHandlingStep(FlowState &state, uint16_t catcher, uint16_t component) {
    const uint16_t count = state.componentCount();
    uint8_t *const marks = (uint8_t *)allocateEmpty(count);
    if (!marks) return true;
    for (uint16_t i = 0; i < count; i++) markNext(state, i, marks, IS_REACHED);
    for (uint16_t i = 0; i < count; i++) {
        const uint16_t type = state.component(i).uint16(0);
        // Users work with widgets whatever else happens.
        const bool isWidget = type < COMPONENT_START_ACTION || type >= FIRST_DASHBOARD_WIDGET_COMPONENT_TYPE;
        if (i != catcher && (isWidget || !(marks[i] & IS_REACHED))) marks[i] |= IS_WORK;
    }
    marks[catcher] |= IS_HANDLING;
    markAllBehind(state, marks, IS_WORK);
    markAllBehind(state, marks, IS_HANDLING);
    const bool isHandling = (marks[component] & (IS_HANDLING | IS_WORK)) == IS_HANDLING;
    deallocate(marks);
    return isHandling;
}

/** The component that takes the errors of another one in the same flow; -1 when there is none. */
int32_t findErrorCatcher(FlowState &state, uint16_t failed) {
    for (uint16_t i = 0; i < state.componentCount(); i++)
        if (state.component(i).uint16(0) == COMPONENT_CATCH_ERROR_ACTION) return failed != NO_CALLER && isHandlingStep(state, i, failed) ? -1 : i;
    return -1;
}

/**
 * An error goes out of the component's own output for errors. Without one the flow's CatchError receives it, or else it is an error of the
 * component that has called the flow, whose call then ends. Answers false when nobody takes it.
 */
bool handOverError(FlowState &state, uint16_t component, const Value &message) {
    uint16_t failed = component;
    for (FlowState *flow = &state; flow; failed = flow->caller, flow = flow->parent) {
        const int16_t output = failed == NO_CALLER ? -1 : flow->component(failed).int16(COMPONENT_ERROR_OUTPUT);
        const int32_t catcher = output < 0 ? findErrorCatcher(*flow, failed) : -1;
        if (output < 0 && catcher < 0) continue;
        if (!(output >= 0 ? send(*flow, flow->component(failed), (unsigned)output, message) : pushStep(*flow, (uint16_t)catcher, NO_INPUT, message))) return false;
        // The calls on the way are over.
        FlowState *outermost = nullptr;
        for (FlowState *call = &state; call != flow; call = call->parent)
            if (call->isCall) outermost = call;
        if (outermost) abandonCall(*outermost);
        return true;
    }
    return false;
}
