#pragma once
#include "../run/flows.h"

const unsigned RESULT_OUTPUT = 1;

bool run_EVAL_EXPR_ACTION(Step &step) { return step.readProperty(0) && step.send(RESULT_OUTPUT, step.value); }

bool run_CONSTANT_ACTION(Step &step) { return step.send(RESULT_OUTPUT, readConstant(step.specific().uint16(0))); }
