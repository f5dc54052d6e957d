#pragma once
#include "../run/flows.h"

bool run_START_ACTION(const Step &step) { return step.goOn(); }
