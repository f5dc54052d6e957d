#pragma once
#include "../run/flows.h"

bool run_ERROR_ACTION(const Step &step) {
    Value message = toText(step.evaluate(0));
    message.type = VALUE_ERROR;
    return fail(message);
}

/** The engine hands it the message of an error. */
bool run_CATCH_ERROR_ACTION(const Step &step) { return step.sendAndGoOn(1, step.value); }
