#pragma once
#include "step.h"

const unsigned RESULT_OUTPUT = 1;

Value run_EVAL_EXPR_ACTION(const Step &step) {
    const Value result = step.evaluate(0);
    return isError(result) ? result : step.sendAndGoOn(RESULT_OUTPUT, result);
}

Value run_CONSTANT_ACTION(const Step &step) { return step.sendAndGoOn(RESULT_OUTPUT, readConstant(step.specific().uint16(0))); }
