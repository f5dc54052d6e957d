#pragma once
#include "../run/flows.h"

/** The flow goes on. */
bool run_START_ACTION(Step &) { return true; }
