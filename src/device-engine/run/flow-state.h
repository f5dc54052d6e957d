#pragma once
#include "../values/typed-values.h"

/** What moves the timeline of a page now. */
struct Animation {
    float from;
    float to;
    uint32_t start;
    /** In milliseconds. */
    float duration;
    int32_t number;
};

/**
 * One running instance of a flow: a page, one call of an action, or a user widget. Its values follow it in memory: the variables (user
 * properties first), then what has arrived at the inputs of its components, then what was given to the inputs of the action.
 */
struct FlowState {
    /** All instances are in one list, each behind the one that has started it. */
    FlowState *next;
    FlowState *parent;
    /** A call ends with the last of its activities; a page lives on without any. Small processors reach such bytes best near the beginning. */
    bool isCall;
    /** Screens know the instance, so it stays until all ends, and can be started again. */
    bool isLasting;
    bool isStarted;
    bool isFinished;
    /** The screen of the page is deleted: its flow ends with the turn. */
    bool isLeft;
    /** The component of the parent that has started the flow; none where an event has. */
    Record caller;
    /** The flow in the image, the references to its components, and what is known of their inputs. */
    Record record;
    Record components;
    const uint8_t *inputFlags;
    /** Steps, timers and calls that are still to come to an end. A call ends with the last of them. */
    uint32_t activity;
    uint16_t flow;
    uint16_t localCount;
    uint16_t inputCount;
    uint16_t argumentCount;
    /** Seconds since the start of the page's timeline. */
    float timelinePosition;
    Animation animation;
    Value values[1];

    /** The page or user widget around an action: what it shows has a timeline, an action has none. */
    FlowState &page() { return isCall && parent ? parent->page() : *this; }
    Value *locals() { return values; }
    Value *inputs() { return values + localCount; }
    Value *arguments() { return values + localCount + inputCount; }
    unsigned componentCount() const { return record.count(FLOW_COMPONENTS); }
    Record component(unsigned index) const { return components.reference(index * 4); }
};
