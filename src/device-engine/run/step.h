#pragma once
#include "failure.h"

bool send(FlowState &state, Record component, unsigned output, const Value &value);
bool sendSequence(FlowState &state, Record component, const Value &value = makeNull());

/* What has let a component run, where no line has brought it a value. */
const uint16_t NO_INPUT = 0xfffd;
/** It has asked for this with `runLater`. */
const uint16_t IS_LATER = 0xfffe;
/** It wants to run in every turn. */
const uint16_t IS_WATCH = 0xffff;

/** One execution of a component: what it gets, and what it can do. Until its turn comes, it stands in a list. */
struct Step {
    Step *next;
    FlowState &state;
    const Record record;
    /** When it is due, if it is later. */
    uint32_t time;
    const uint16_t number;
    /** Where the value has arrived, by the number of the input in the flow; or else what has let it run. */
    const uint16_t input;
    Value value;

    bool isLater() const { return input >= IS_LATER; }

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
    Value *findKept() const;
    bool keep(const Value &kept) const;
    /** Beside what it keeps already. */
    bool keepAnother(const Value &kept) const;
};

/** Does what the component does, when its turn comes. Answers false when that fails, with the error in `failure()`. */
typedef bool (*Component)(const Step &step);
