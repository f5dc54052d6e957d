#pragma once
#include "../run/flows.h"
#include "../run/reports.h"

bool run_LOG_ACTION(Step &step) {
    if (!step.readText(0)) return false;
    reportLog(step.value.getString());
    return true;
}
