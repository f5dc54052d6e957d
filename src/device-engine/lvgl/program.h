#pragma once
#include "../image/json-constants.h"
#include "../image/open-image.h"
#include "../run/run.h"
#include "../values/parse-json.h"
#include "screens.h"

/* The run of a project, from its beginning to its end. */

/** How long a turn may take, in milliseconds, and how many steps at most: a clock may stand still. */
const uint32_t TURN_TIME = 5;
const unsigned TURN_STEPS = 20000;
const unsigned STEPS_BETWEEN_LOOKS = 16;

bool initialize(const qel_flow_project_t *opened) {
    end();
    if (engine.isInUse) {
        reportError("Flows can't begin anew while they are in use", -1, -1);
        return false;
    }
    engine.project = opened;
    engine.shownScreen = -1;
    engine.changeCount = 1;
    clearStack();
    Value *const held = heldValues();
    Value &variables = held[HELD_GLOBALS];
    variables = openImage(opened->assets, opened->assets_size) ? makeArray(engine.image.globalCount) : makeError("This is no built project of a version that can be run");
    if (!isError(variables) && isError(held[HELD_JSON] = makeJsonConstants())) variables = held[HELD_JSON];
    engine.isStopped = isError(variables);
    if (engine.isStopped) {
        // Screens ask for their flows all the same.
        engine.image.flowCount = 0;
        reportError(variables.getString(), -1, -1);
        return false;
    }
    engine.globals = elementsOf(variables);
    readValues(engine.image.root.reference(ROOT_FLOWS), FLOWS_GLOBAL_VARIABLES, engine.globals);
    return true;
}

/** Takes so many of the waiting steps, or those that can be begun in this turn: some, even if what was due has taken all the time. */
void runSteps(unsigned count, uint32_t start) {
    for (unsigned i = 0; i < count && engine.steps[WAITING].first && !engine.isStopped; i++) {
        runStep();
        if (i % STEPS_BETWEEN_LOOKS == 0 && now() - start >= TURN_TIME) return;
    }
}

/**
 * Takes a screen that the program asks for. Only the first is shown at once: as the program may ask while LVGL tells of another change, all
 * others are made ready, and the next turn shows them.
 */
void takeScreen(int screen, bool isShownNow) {
    const Use use;
    engine.isScreenWaiting = !isShownNow;
    if (!(isShownNow ? showScreen(screen, NO_TRANSITION) : prepareScreen(screen))) stopWithFailure(engine.project->screen_flows[screen], 0);
}

bool runTurn(unsigned steps = TURN_STEPS) {
    if (!engine.isInUse) {
        const Use use;
        if (engine.isScreenWaiting) takeScreen(engine.shownScreen, true);
        if (!engine.isStopped) {
            const uint32_t start = now();
            runDue();
            runSteps(steps, start);
            for (FlowState *state = engine.flowStates; state; state = state->next) endIfLeft(*state);
        }
    }
    return !engine.isStopped;
}

/** Gives all memory back; later if it is in use. */
void end() {
    stop();
    engine.endsLater = engine.isInUse;
    if (engine.isInUse) return;
    forgetAnswers();
    releaseStates(true);
    while (Step *const step = engine.freeSteps) {
        engine.freeSteps = step->next;
        deallocate(step);
    }
    drop(heldValues() + HELD_VALUES, heldValues());
    deallocate(engine.image.unpacked);
    memset(&engine, 0, sizeof(engine));
    engine.isStopped = true;
}
