#pragma once
#include "../run/flows.h"

bool run_ERROR_ACTION(Step &step) {
    if (!step.readText(0)) return false;
    step.value.type = VALUE_ERROR;
    return fail(step.value);
}

/** The engine hands it the message of an error. */
bool run_CATCH_ERROR_ACTION(Step &step) { return step.send(1, step.value); }
