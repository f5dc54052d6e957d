#pragma once
#include "step.h"

Value run_ERROR_ACTION(const Step &step) {
    Value message = toText(step.evaluate(0));
    if (!isError(message)) message.type = VALUE_ERROR;
    return message;
}

/** The engine hands it the message of an error. */
Value run_CATCH_ERROR_ACTION(const Step &step) { return step.sendAndGoOn(1, step.value); }
