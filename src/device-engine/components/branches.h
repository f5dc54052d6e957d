#pragma once
#include "../run/flows.h"

const unsigned TRUE_OUTPUT = 1;
const unsigned FALSE_OUTPUT = 2;

bool branch(const Step &step) {
    const bool test = isTrue(step.value);
    return step.send(test ? TRUE_OUTPUT : FALSE_OUTPUT, makeBoolean(test));
}

bool run_IS_TRUE_ACTION(Step &step) { return step.readProperty(0) && branch(step); }

/** The build has made one expression of the operands and the operator. */
bool run_COMPARE_ACTION(Step &step) { return step.read(step.specific().words()) && branch(step); }

/** The first case whose condition is true sends its value. */
bool run_SWITCH_ACTION(Step &step) {
    const Record cases = step.specific();
    for (uint32_t i = 0; i < cases.count(0); i++) {
        const Record each = cases.item(0, i);
        if (!step.read(each.reference(4).words())) return false;
        if (!isTrue(step.value)) continue;
        const unsigned output = each.uint32(0);
        return output >= step.record.count(COMPONENT_OUTPUTS) || (step.read(each.reference(8).words()) && step.send(output, step.value));
    }
    return true;
}
