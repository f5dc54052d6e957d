#pragma once
#include "failure.h"

bool send(FlowState &state, Record component, unsigned output, const Value &value);
bool sendSequence(FlowState &state, Record component, const Value &value = nothing());

/* What has let a component run, where no line has brought it a value. */
const uint16_t NO_INPUT = 0xfffd;
/** It has asked for this with `runLater`. */
const uint16_t IS_LATER = 0xfffe;
/** It wants to run in every turn. */
const uint16_t IS_WATCH = 0xffff;

/** The place of "@seqout" among the outputs of a component. */
inline unsigned findSequenceOutput(Record component) { return component.uint16(COMPONENT_FACTS) >> COMPONENT_SEQUENCE_OUTPUT_SHIFT; }

/** No component has so many outputs. */
const uint16_t NO_OUTPUT = 0x7ff;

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
    /** By which output the flow goes on afterwards: "@seqout", unless the component chooses another one. */
    uint16_t output;
    /** What has arrived, then what the component makes of it. */
    Value value;

    bool isLater() const { return input >= IS_LATER; }

    /** What the component's kind has written for itself. */
    Record specific() const { return record.at(COMPONENT_SPECIFIC); }

    const uint16_t *words(unsigned property) const { return record.item(COMPONENT_PROPERTIES, property).words(); }
    /** The value of a property, or its error. */
    Value evaluate(unsigned property) const { return evaluateProperty(state, record, property); }

    /** Takes the value of an expression. Answers false when it has an error. */
    bool read(const uint16_t *words) { return isGood(value = ::evaluate(state, words)); }
    bool readProperty(unsigned property) { return read(words(property)); }
    bool readText(unsigned property) { return readProperty(property) && isGood(value = toText(value)); }

    bool send(unsigned output, const Value &sent) const { return ::send(state, record, output, sent); }

    /** What the component keeps in this instance of the flow; 0 when there is nothing. */
    Value *findKept() const;
    bool keep(const Value &kept) const;
    /** Beside what it keeps already. */
    bool keepAnother(const Value &kept) const;
};

/**
 * Does what the component does, when its turn comes. Then the flow goes on by `output`. Answers false when that fails, with the error in
 * `failure()`.
 */
typedef bool (*Component)(Step &step);
