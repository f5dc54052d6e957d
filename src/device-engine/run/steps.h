#pragma once
#include "step.h"

void StepList::add(Step *step, Step **place) {
    step->next = *place;
    *place = step;
    if (!step->next) end = &step->next;
    length++;
}

Step *StepList::takeFirst() {
    Step *const step = first;
    first = step->next;
    length--;
    return step;
}

/** Answers 0 when there is no memory left. */
Step *makeStep(FlowState &state, unsigned number, unsigned input, const Value &value) {
    Step *const memory = engine.freeSteps ? engine.freeSteps : (Step *)allocate(sizeof(Step));
    if (!memory) {
        failForMemory();
        return nullptr;
    }
    if (engine.freeSteps) engine.freeSteps = engine.freeSteps->next;
    state.activity++;
    return new (FlowMemory{memory}) Step{nullptr, state, state.component(number), 0, (uint16_t)number, (uint16_t)input, 0, value};
}

__attribute__((noinline)) void freeStep(Step *step) {
    step->value.~Value();
    step->next = engine.freeSteps;
    engine.freeSteps = step;
}

/** Takes away the steps of flows that are over, and of this one. */
void removeSteps(StepList &list, const FlowState *ended = nullptr) {
    Step **place = &list.first;
    while (Step *const step = *place) {
        if (!step->state.isFinished && &step->state != ended) {
            place = &step->next;
            continue;
        }
        *place = step->next;
        list.length--;
        step->state.activity--;
        freeStep(step);
    }
    list.end = place;
}

/** Lets a component run when its turn comes. */
bool pushStep(FlowState &state, unsigned number, unsigned input, const Value &value) {
    if (engine.steps[WAITING].length >= QEL_FLOW_QUEUE_SIZE) return failFatally(DIGITS_OF(QEL_FLOW_QUEUE_SIZE) " steps are waiting: the flow starts more than it can end");
    Step *const step = makeStep(state, number, input, value);
    if (step) engine.steps[WAITING].add(step);
    return step;
}

inline uint32_t now() { return lv_tick_get(); }

/** Whether the first moment comes later; the clock may begin anew after 49 days. */
inline bool isLater(uint32_t first, uint32_t second) { return (int32_t)(first - second) > 0; }

/** Runs a component again after so many milliseconds, with the value that it has; it counts as busy until then. */
bool runLater(Step &step, uint32_t delay) {
    step.output = NO_OUTPUT;
    Step *const later = makeStep(step.state, step.number, IS_LATER, step.value);
    if (!later) return false;
    later->time = now() + delay;
    Step **place = &engine.steps[DELAYED].first;
    while (*place && !isLater((*place)->time, later->time)) place = &(*place)->next;
    engine.steps[DELAYED].add(later, place);
    return true;
}

/** Runs a component in every turn from now on. */
bool watch(const Step &step) {
    Step *const watching = makeStep(step.state, step.number, IS_WATCH, Value());
    if (watching) engine.steps[WATCHING].add(watching);
    return watching;
}

Value *Step::findKept() const {
    for (Step *kept = engine.steps[KEPT].first; kept; kept = kept->next)
        if (&kept->state == &state && kept->number == number) return &kept->value;
    return nullptr;
}

bool Step::keep(const Value &kept) const {
    Value *const place = findKept();
    if (place) *place = kept;
    return place || keepAnother(kept);
}

bool Step::keepAnother(const Value &kept) const {
    Step *const added = makeStep(state, number, NO_INPUT, kept);
    if (!added) return false;
    engine.steps[KEPT].add(added);
    // Nobody waits for it.
    state.activity--;
    return true;
}
