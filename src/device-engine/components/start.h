#pragma once
#include "step.h"

bool run_START_ACTION(const Step &step) { return step.goOn(); }
