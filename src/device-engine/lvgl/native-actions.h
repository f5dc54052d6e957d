#pragma once
#include "../run/flows.h"

/* Actions that the program has. While one runs, it can ask for the properties that its caller gives it. */

/** Numbers of flows behind the last one are native actions, counted from 1. */
bool callNativeAction(const Step &step, unsigned number) {
    const ActionExecFunc action = number > 0 && number <= engine.project->action_count ? engine.project->actions[number - 1] : nullptr;
    if (!action) return fail("The program doesn't have this action");
    const Step *const outer = engine.callingStep;
    engine.callingStep = &step;
    lv_event_t event;
    memset(&event, 0, sizeof(event));
    action(&event);
    engine.callingStep = outer;
    return true;
}

const Value &readActionProperty(int property) { return engine.callingStep ? holdResult(engine.callingStep->evaluate((unsigned)property)) : nothing(); }
