#pragma once
#include "../run/flows.h"

/** The list that a variable has of its own; 0 for anything else. What an action was given may have elements of other types. */
Value *findList(FlowState &state, unsigned kind, unsigned index) {
    Value *slot = nullptr;
    if (kind == PLACE_GLOBAL && index < engine.image.globalCount) slot = engine.globals + index;
    if (kind == PLACE_LOCAL && index < state.localCount && index >= state.record.count(FLOW_ASSIGNABLE_PROPERTIES)) slot = state.locals() + index;
    return slot && slot->type == VALUE_ARRAY && isList(*slot) ? slot : nullptr;
}

/**
 * Finds the list of `list = Array.append(list, element)`, and leaves the element in the step. It grows where it is: if a copy were made for
 * each element, a list that a flow collects would take time with the square of its length.
 */
Value *findGrowing(Step &step, const uint16_t *target, const uint16_t *words) {
    if (*words != *target || target[1] >> 13 != END) return nullptr;
    const uint16_t *last = words;
    while (last[1] >> 13 != END) last++;
    Value *const list = *last == (OPERATION << 13 | OPERATION_Array_append) ? findList(step.state, *target >> 13, *target & INDEX_MASK) : nullptr;
    if (!list) return nullptr;
    Value *const operands = engine.stackTop;
    evaluateOnStack(step.state, words, nullptr, last);
    const bool isGrowing = engine.stackTop == operands + 2 && operands->type == VALUE_ARRAY && blockOf<ArrayBlock>(*operands) == blockOf<ArrayBlock>(*list);
    if (isGrowing) step.value = static_cast<Value &&>(operands[1]);
    engine.stackTop = drop(engine.stackTop, operands);
    return isGrowing ? list : nullptr;
}

/** Adds what is in the step. */
bool grow(Step &step, Value &list, uint32_t typeNumber) {
    if (typeNumber >> 16) convert(step.value, elementTypeOf(typeNumber));
    if (!isGood(step.value)) return false;
    ArrayBlock *const block = blockOf<ArrayBlock>(list);
    if (block->references == 1 && block->count < roomFor(block->count)) block->count++;
    else if (!makeOwn(list, 1)) return isGood(step.value = outOfMemory());
    elementsOf(list)[blockOf<ArrayBlock>(list)->count - 1] = static_cast<Value &&>(step.value);
    engine.changeCount++;
    return true;
}

bool run_SET_VARIABLE_ACTION(Step &step) {
    const Record entries = step.specific();
    for (uint32_t i = 0; i < entries.count(0); i++) {
        const Record entry = entries.item(0, i);
        const uint16_t *const target = entry.reference(0).words();
        const uint16_t *const words = entry.reference(4).words();
        Value *const list = QEL_FLOW_USES_OPERATION(OPERATION_Array_append) ? findGrowing(step, target, words) : nullptr;
        if (list ? !grow(step, *list, readType(target + 1)) : !step.read(words) || !assign(step.state, target, step.record, step.value)) return false;
    }
    return true;
}
