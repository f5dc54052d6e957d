#pragma once
#include "../run/flows.h"

/** One execution of a component: what it gets, and what it can do. */
struct Step {
    FlowState &state;
    const uint16_t number;
    /** Where the value has arrived, by the number of the input in the flow. */
    const uint16_t input;
    const Value &value;
    /** The component has asked for this with `runLater`. */
    const bool isLater;
    const Record record;

    /** What the component's kind has written for itself. */
    Record specific() const { return record.at(COMPONENT_SPECIFIC); }

    const uint16_t *words(unsigned property) const { return record.item(COMPONENT_PROPERTIES, property).words(); }
    /** The value of a property, or its error. */
    Value evaluate(unsigned property) const { return property < record.count(COMPONENT_PROPERTIES) ? ::evaluate(state, words(property)) : Value(); }

    /** Both answer an error, or nothing. */
    Value send(unsigned output, const Value &sent) const { return ::send(state, number, output, sent); }
    Value goOn() const { return sendSequence(state, number); }
    Value sendAndGoOn(unsigned output, const Value &sent) const {
        Value error = send(output, sent);
        return isError(error) ? error : goOn();
    }

    /** What the component keeps in this instance of the flow; 0 when there is nothing. */
    Value *findKept() const {
        for (KeptState *kept = state.kept; kept; kept = kept->next)
            if (kept->component == number) return &kept->value;
        return nullptr;
    }

    /** Answers an error, or nothing. */
    Value keep(const Value &kept) const {
        if (Value *const place = findKept()) {
            *place = kept;
            return Value();
        }
        KeptState *const added = (KeptState *)allocate(sizeof(KeptState));
        if (!added) return outOfMemory();
        added->component = number;
        push(&added->value, Value(kept));
        added->next = state.kept;
        state.kept = added;
        return Value();
    }

    void forget() const {
        for (KeptState **place = &state.kept; KeptState *const kept = *place; place = &kept->next)
            if (kept->component == number) {
                *place = kept->next;
                kept->value.~Value();
                return deallocate(kept);
            }
    }
};

/** Does what the component does, when its turn comes. Answers an error, or nothing. */
typedef Value (*Component)(const Step &step);
