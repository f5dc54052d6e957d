#pragma once
#include "send.h"

/** What is to happen later for a component, or the expression that it watches. */
struct Timer {
    Timer *next;
    FlowState *state;
    /** When it is due; of a watch, the turn in which it was looked at. */
    uint32_t time;
    uint16_t component;
    /** It stays, and is looked at in every turn. */
    bool isWatch;
    Value value;
};

inline uint32_t now() { return lv_tick_get(); }

/** Whether the first moment comes later; the clock may begin anew after 49 days. */
inline bool isLater(uint32_t first, uint32_t second) { return (int32_t)(first - second) > 0; }

bool addTimer(FlowState &state, uint16_t component, uint32_t delay, const Value &value, bool isWatch = false) {
    Timer *const timer = (Timer *)allocate(sizeof(Timer));
    if (!timer) return failForMemory();
    timer->state = &state;
    timer->time = now() + delay;
    timer->component = component;
    timer->isWatch = isWatch;
    push(&timer->value, value);
    Timer **place = &timers;
    while (*place && (isWatch || (!(*place)->isWatch && !isLater((*place)->time, timer->time)))) place = &(*place)->next;
    timer->next = *place;
    *place = timer;
    state.activity++;
    state.holders++;
    return true;
}

/** Runs a component again after so many milliseconds, with this value; it counts as busy until then. */
inline bool runLater(FlowState &state, uint16_t component, int32_t delay, const Value &value) {
    return addTimer(state, component, delay > 0 ? (uint32_t)delay : 0, value);
}
