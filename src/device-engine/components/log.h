#pragma once
#include "../run/reports.h"
#include "step.h"

Value run_LOG_ACTION(const Step &step) {
    const Value text = toText(step.evaluate(0));
    if (isError(text)) return text;
    reportLog(text.getString());
    return step.goOn();
}
