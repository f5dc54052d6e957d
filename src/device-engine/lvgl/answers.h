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
    Answer *const last = engine.answers;
    for (Answer *answer = last; answer; answer = answer->next == last ? nullptr : answer->next)
        if (answer->property == property && answer->state == &state) return engine.answers = answer;
    Answer *const added = (Answer *)allocateEmpty(sizeof(Answer));
    if (!added) return nullptr;
    added->state = &state;
    added->property = property;
    added->next = last ? last->next : added;
    if (last) last->next = added;
    return engine.answers = added;
}

/** Another screen asks for other things. */
void forgetAnswers() {
    while (engine.answers) {
        Answer *const next = engine.answers->next;
        if (next == engine.answers) engine.answers = nullptr;
        else engine.answers->next = next->next;
        next->value.~Value();
        deallocate(next);
    }
}

/** An expression that fails is told once, as long as it fails in the same way. */
void tellFailure(FlowState &state, int component, const char *message, const Value &error, const Answer *before) {
    if (before && isError(before->value) && strcmp(before->value.getString(), error.getString()) == 0) return;
    const Text parts[] = {toTextView(message ? message : ""), textOf(error)};
    reportError(joinTexts("%: %", parts).getString(), state.flow, component);
}

/** The flow that a screen names with a component; 0 when it doesn't run yet, or all has been ended. */
FlowState *findRunning(void *flow, int component) {
    FlowState *const state = engine.project ? (FlowState *)flow : nullptr;
    return state && state->isStarted && component < (int)state->componentCount() ? state : nullptr;
}

/** In place of a separator: the value as a text. */
const char AS_TEXT[] = "";

/**
 * The value of a widget's property: as it is, or as a text, for which the elements of a list are joined where there is a separator. It has
 * none while its page was never shown.
 */
const Value &answer(void *flow, int component, int property, const char *message, const char *separator = nullptr) {
    FlowState *const state = findRunning(flow, component);
    if (!state) return nothing();
    const uint32_t question = (uint32_t)component << 16 | (uint16_t)property;
    const Answer *const known = findAnswer(*state, question);
    if (known && known->changes == engine.changeCount) return known->value;
    const bool outerDependsOnMore = engine.dependsOnMore;
    engine.dependsOnMore = false;
    uint32_t changes = engine.changeCount;
    Value value;
    {
        const Use use;
        value = evaluateProperty(*state, state->component((unsigned)component), (unsigned)property);
        if (separator && !isError(value)) value = separator == AS_TEXT ? toShownText(value) : isList(value) ? joinElementTexts(value, toTextView(separator)) : makeEmptyText();
        // Meanwhile other answers may have been given, or all forgotten.
        if (isError(value)) tellFailure(*state, component, message, value, findAnswer(*state, question));
        if (engine.dependsOnMore) changes = 0;
        engine.dependsOnMore = engine.dependsOnMore || outerDependsOnMore;
    }
    // Now all may be over.
    if (!engine.project) return nothing();
    Answer *const place = findAnswer(*state, question);
    if (place) place->changes = changes;
    return place ? place->value = static_cast<Value &&>(value) : holdResult(static_cast<Value &&>(value));
}

/** Gives out a value as a text, which stays for a while. */
const char *lendText(const Value &value) {
    Value &text = heldValues()[HELD_TEXTS + engine.nextLent++ % LENT_TEXTS];
    text = toShownText(value);
    return isText(text) ? text.getString() : "";
}
