#pragma once
#include "../run/pages.h"
#include "../run/reports.h"

/*
 * What screens ask for in each frame. Nearly always nothing has changed: then the answer is there already. Screens ask in the same order
 * every time, so the next answer stands behind the last one.
 */
struct Answer {
    Answer *next;
    FlowState *state;
    uint32_t property;
    /** The count of changes for which it holds; 0 when the value may change by itself. */
    uint32_t changes;
    Value value;
};

/** The answer to this question; a new one, with the count 0, when it was never asked. 0 when there is no memory for it. */
Answer *findAnswer(FlowState &state, uint32_t property) {
    Answer *const last = answers;
    for (Answer *answer = last; answer; answer = answer->next == last ? nullptr : answer->next)
        if (answer->property == property && answer->state == &state) return answers = answer;
    Answer *const added = (Answer *)allocateEmpty(sizeof(Answer));
    if (!added) return nullptr;
    added->state = &state;
    added->property = property;
    added->next = last ? last->next : added;
    if (last) last->next = added;
    return answers = added;
}

/** Another screen asks for other things. */
void forgetAnswers() {
    while (answers) {
        Answer *const next = answers->next;
        if (next == answers) answers = nullptr;
        else answers->next = next->next;
        next->value.~Value();
        deallocate(next);
    }
}

/** Turns a value into the form in which a screen wants it. */
typedef Value (*Shape)(const Value &value, const char *separator);

/** An expression that fails is told once, as long as it fails in the same way. */
void tellFailure(FlowState &state, uint16_t component, const char *message, const Value &error, const Value &before) {
    if (isError(before) && areSameTexts(textOf(before), textOf(error))) return;
    const Text parts[] = {toTextView(message ? message : ""), toTextView(": "), textOf(error)};
    reportError(joinTexts(parts, 3).getString(), state.flow, component);
}

/** The flow that a screen names with a component; 0 when it doesn't run yet, or all has been ended. */
FlowState *findRunning(void *flow, int component) {
    FlowState *const state = project ? (FlowState *)flow : nullptr;
    return state && state->isStarted && component < state->componentCount() ? state : nullptr;
}

/** The value of a widget's property. It has none while its page was never shown. */
Value answer(void *flow, int component, int property, const char *message, Shape shape, const char *separator = nullptr) {
    FlowState *const state = findRunning(flow, component);
    if (!state) return Value();
    Answer *const known = findAnswer(*state, (uint32_t)component << 16 | (uint16_t)property);
    if (known && known->changes == changeCount) return known->value;
    const uint32_t changes = changeCount;
    const bool outerDependsOnMore = dependsOnMore;
    dependsOnMore = false;
    Value value = evaluateProperty(*state, state->component((uint16_t)component), (unsigned)property);
    if (!isError(value) && shape) value = shape(value, separator);
    if (isError(value)) tellFailure(*state, (uint16_t)component, message, value, known ? known->value : Value());
    // What was asked meanwhile may have moved the list.
    Answer *const place = findAnswer(*state, (uint32_t)component << 16 | (uint16_t)property);
    if (place) {
        place->value = value;
        place->changes = dependsOnMore ? 0 : changes;
    }
    dependsOnMore = dependsOnMore || outerDependsOnMore;
    return value;
}

/* Texts that were given out last. */

inline Value *lentTexts() { return (Value *)(void *)engine.lentMemory; }

const char *lendText(const Value &text) {
    if (!isText(text)) return "";
    Value &place = lentTexts()[engine.nextLent++ % LENT_TEXTS];
    place = text;
    return place.getString();
}

Value shapeText(const Value &value, const char *) { return toShownText(value); }

Value shapeJoinedTexts(const Value &value, const char *separator) {
    if (!isList(value)) return makeLastingText("");
    return joinElementTexts(value, toTextView(separator));
}

void endAnswers() {
    forgetAnswers();
    for (unsigned i = 0; i < LENT_TEXTS; i++) lentTexts()[i] = Value();
}
