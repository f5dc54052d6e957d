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
    Value evaluate(unsigned property) const { return evaluateProperty(state, record, property); }
    /** Answers false when there is an error instead. */
    bool read(unsigned property, Value &value) const { return isGood(value = evaluate(property)); }
    bool readNumber(unsigned property, double &value) const {
        const Value given = evaluate(property);
        value = toNumber(given);
        return isGood(given);
    }

    bool send(unsigned output, const Value &sent) const { return ::send(state, record, output, sent); }
    bool goOn() const { return sendSequence(state, record); }
    bool sendAndGoOn(unsigned output, const Value &sent) const { return send(output, sent) && goOn(); }

    /** What the component keeps in this instance of the flow; 0 when there is nothing. */
    Value *findKept() const {
        for (KeptState *kept = state.kept; kept; kept = kept->next)
            if (kept->component == number) return &kept->value;
        return nullptr;
    }

    bool keep(const Value &kept) const {
        Value *const place = findKept();
        if (place) *place = kept;
        return place || keepAnother(kept);
    }

    /** Behind what the flow keeps already. */
    bool keepAnother(const Value &kept) const {
        KeptState *const added = (KeptState *)allocate(sizeof(KeptState));
        if (!added) return failForMemory();
        added->next = nullptr;
        added->component = number;
        push(&added->value, kept);
        KeptState **place = &state.kept;
        while (*place) place = &(*place)->next;
        *place = added;
        return true;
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

/** Does what the component does, when its turn comes. Answers false when that fails, with the error in `failure()`. */
typedef bool (*Component)(const Step &step);
