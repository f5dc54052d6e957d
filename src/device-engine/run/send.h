#pragma once
#include "callers.h"
#include "steps.h"

/* Brings values along the lines of flows, and lets a component run when all has arrived that it waits for. */

/** The inputs of a component, by their numbers in the flow, and what is known of those. */
struct ComponentInputs {
    const uint8_t *flags;
    const uint16_t *numbers;
    uint32_t length;

    ComponentInputs(FlowState &state, Record component)
        : flags(state.inputFlags), numbers(component.reference(COMPONENT_INPUTS + 4).words()), length(component.count(COMPONENT_INPUTS)) {}

    uint32_t count() const { return length; }
    unsigned at(uint32_t index) const { return numbers[index]; }
};

inline bool isSequenceInput(FlowState &state, unsigned input) { return input < NO_INPUT && (state.inputFlags[input] & INPUT_IS_SEQUENCE); }

/** Whether everything is there without which the component can't run. */
bool isReady(FlowState &state, Record component, bool hasSequence) {
    const ComponentInputs inputs(state, component);
    for (uint32_t i = 0; i < inputs.count(); i++) {
        const unsigned input = inputs.at(i);
        const uint8_t flags = inputs.flags[input];
        const bool isThere = state.inputs()[input].type != VALUE_UNDEFINED;
        if (flags & INPUT_IS_SEQUENCE) hasSequence |= isThere;
        else if (!isThere && !(flags & INPUT_IS_OPTIONAL)) return false;
    }
    return hasSequence;
}

/** The type that an input declares, one of those that are in the list. */
uint32_t findInputType(FlowState &state, unsigned input) {
    const Record types = state.record.reference(FLOW_INPUT_TYPES + 4);
    uint32_t first = 0;
    for (uint32_t end = state.record.count(FLOW_INPUT_TYPES); end - first > 1;) {
        const uint32_t middle = (first + end) / 2;
        (types.uint16(middle * 8) > input ? end : first) = middle;
    }
    return types.uint32(first * 8 + 4);
}

/** Keeps at an input what has arrived there. */
bool keepAtInput(FlowState &state, unsigned input, const Value &value) {
    Value kept(value);
    // Nothing is a value too: what waits for it must go on.
    if (kept.type == VALUE_UNDEFINED) kept.type = VALUE_NULL;
    if (state.inputFlags[input] & INPUT_HAS_TYPE) convertParameter(kept, findInputType(state, input));
    if (!isGood(kept)) return false;
    state.inputs()[input] = static_cast<Value &&>(kept);
    engine.changeCount++;
    return true;
}

/** Lets a component run when all has arrived that it waits for. */
bool receive(FlowState &state, Record line, const Value &value) {
    const unsigned target = line.uint16(0);
    const unsigned input = line.uint16(2);
    const uint8_t flags = state.inputFlags[input];
    const bool isSequence = flags & INPUT_IS_SEQUENCE;
    if (!isSequence && !keepAtInput(state, input, value)) return false;
    if ((flags & INPUT_NEEDS_NOTHING_ELSE) || isReady(state, state.component(target), flags & INPUT_NEEDS_NO_SEQUENCE))
        return pushStep(state, target, input, isSequence ? value : state.inputs()[input]);
    return !isSequence || keepAtInput(state, input, value);
}

/** Sends a value out of an output, along all of its lines. */
bool send(FlowState &state, Record component, unsigned output, const Value &value) {
    if (output >= component.count(COMPONENT_OUTPUTS)) return true;
    const Record lines = component.item(COMPONENT_OUTPUTS, output);
    for (uint32_t i = 0; i < lines.count(0); i++)
        if (!receive(state, lines.item(0, i), value)) return false;
    return true;
}

/** Sends a value out of the output by which the flow goes on, if there is one. */
bool sendSequence(FlowState &state, Record component, const Value &value) {
    return send(state, component, findSequenceOutput(component), value);
}

/** Assigns a value to what a target names, which may be an output of the component. */
bool assign(const Target &target, Record component, const Value &value) {
    if (!namesPlace(target)) return false;
    Value converted(value);
    convert(converted, target.typeNumber);
    if (target.keyCount == 0) convertForCallers(&target.state, target.place, converted);
    if (!isGood(converted)) return false;
    if (target.isOutput()) return send(target.state, component, target.output(), converted);
    writePlace(target.state, target.place, target.keyCount, converted);
    return isGood(converted);
}

/** The same for what an expression of the component names. */
bool assign(FlowState &state, const uint16_t *words, Record component, const Value &value) { return assign(Target(state, words), component, value); }
