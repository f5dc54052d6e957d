#pragma once
#include "../run/reports.h"
#include "../run/flows.h"

bool run_LOG_ACTION(const Step &step) {
    const Value text = toText(step.evaluate(0));
    if (!isGood(text)) return false;
    reportLog(text.getString());
    return step.goOn();
}
