#pragma once
#include "step.h"

Value run_START_ACTION(const Step &step) { return step.goOn(); }
