#pragma once
#include "../run/flows.h"

const unsigned TRUE_OUTPUT = 1;
const unsigned FALSE_OUTPUT = 2;

bool branch(const Step &step, const Value &test) {
    return isGood(test) && step.sendAndGoOn(isTrue(test) ? TRUE_OUTPUT : FALSE_OUTPUT, makeBoolean(isTrue(test)));
}

bool run_IS_TRUE_ACTION(const Step &step) { return branch(step, step.evaluate(0)); }

/** The build has made one expression of the operands and the operator. */
bool run_COMPARE_ACTION(const Step &step) { return branch(step, evaluate(step.state, step.specific().words())); }

/** The first case whose condition is true sends its value. */
bool run_SWITCH_ACTION(const Step &step) {
    const Record cases = step.specific();
    for (uint32_t i = 0; i < cases.count(0); i++) {
        const Record each = cases.item(0, i);
        const Value test = evaluate(step.state, each.reference(4).words());
        if (!isGood(test)) return false;
        if (!isTrue(test)) continue;
        if (each.uint32(0) >= step.record.count(COMPONENT_OUTPUTS)) break;
        const Value value = evaluate(step.state, each.reference(8).words());
        return isGood(value) && step.sendAndGoOn(each.uint32(0), value);
    }
    return step.goOn();
}
