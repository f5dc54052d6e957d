#pragma once
#include "../run/flows.h"

const unsigned RESULT_OUTPUT = 1;

bool run_EVAL_EXPR_ACTION(const Step &step) {
    Value result;
    return step.read(0, result) && step.sendAndGoOn(RESULT_OUTPUT, result);
}

bool run_CONSTANT_ACTION(const Step &step) { return step.sendAndGoOn(RESULT_OUTPUT, readConstant(step.specific().uint16(0))); }
