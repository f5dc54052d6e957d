#pragma once
#include "../values/value.h"

struct FlowState;

/** One step that waits: a component of a running flow, and what has arrived. */
struct QueuedStep {
    FlowState *state;
    uint16_t component;
    /** Where it has arrived, by the number of the input in the flow; NO_INPUT when no line has brought it. */
    uint16_t input;
    Value value;
};

const uint16_t NO_INPUT = 0xffff;
const uint16_t NO_COMPONENT = 0xffff;

/** The steps in the order in which they came, in a ring that grows while it must. */
struct StepQueue {
    QueuedStep *ring;
    uint16_t capacity;
    uint16_t head;
    uint16_t length;

    QueuedStep *first() { return ring + head; }

    /** The place of a new last step, not yet filled; 0 when there is no memory for it. */
    QueuedStep *add() {
        if (length == capacity && !grow()) return nullptr;
        unsigned position = head + length++;
        if (position >= capacity) position -= capacity;
        return ring + position;
    }

    void removeFirst() {
        if (++head == capacity) head = 0;
        length--;
    }

private:
    bool grow() {
        const unsigned greater = capacity ? capacity * 2u : 4;
        if (greater > 0x8000) return false;
        QueuedStep *const next = (QueuedStep *)allocate(greater * sizeof(QueuedStep));
        if (!next) return false;
        const unsigned atEnd = capacity - head;
        if (capacity) {
            memcpy((void *)next, (const void *)(ring + head), atEnd * sizeof(QueuedStep));
            memcpy((void *)(next + atEnd), (const void *)ring, head * sizeof(QueuedStep));
        }
        deallocate(ring);
        ring = next;
        head = 0;
        capacity = (uint16_t)greater;
        return true;
    }
};
