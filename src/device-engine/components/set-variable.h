#pragma once
#include "../run/flows.h"

/** The list of a variable when nobody else has it, there is room for one more element, and the others are as its type wants them; else 0. */
Value *findGrowing(FlowState &state, const uint16_t *target) {
    const unsigned kind = *target >> 13;
    const unsigned index = *target & INDEX_MASK;
    Value *list = nullptr;
    if (kind == PLACE_GLOBAL && index < engine.image.globalCount) list = engine.globals + index;
    if (kind == PLACE_LOCAL && index < state.localCount) list = state.locals() + index;
    if (!list || list->type != VALUE_ARRAY) return nullptr;
    const ArrayBlock *const block = blockOf<ArrayBlock>(*list);
    const bool isAlone = block->references == 1 && block->count == list->arrayLength();
    return isAlone && block->count < roomFor(block->count) && block->typeNumber == (readType(target + 1) | IS_RIGHT) ? list : nullptr;
}

/** Carries out `list = Array.insert(list, position, element)` where the list is. Answers false when that must be done as anything else. */
bool insertInPlace(FlowState &state, const uint16_t *target, const uint16_t *words) {
    if (*words != *target || target[1] >> 13 != END) return false;
    const uint16_t *last = words;
    while (last[1] >> 13 != END) last++;
    Value *const list = *last == (OPERATION << 13 | OPERATION_Array_insert) ? findGrowing(state, target) : nullptr;
    if (!list) return false;
    Value *const operands = engine.stackTop;
    evaluateOnStack(state, words, nullptr, last);
    bool isDone = engine.stackTop == operands + 3 && !isError(operands[1]) && areSame(*list, *operands);
    if (isDone) convert(operands[2], elementTypeOf(readType(target + 1)));
    // The new element may hold the list, too.
    isDone = isDone && !isError(operands[2]) && blockOf<ArrayBlock>(*list)->references == 2;
    if (isDone) {
        const uint32_t count = list->arrayLength();
        const uint32_t position = (uint32_t)limit(toWholeNumber(operands[1]), 0, (int32_t)count);
        Value *const place = elementsOf(*list) + position;
        memmove((void *)(place + 1), (const void *)place, (count - position) * sizeof(Value));
        push(place, static_cast<Value &&>(operands[2]));
        setLength(*list, count + 1);
        engine.changeCount++;
    }
    engine.stackTop = drop(engine.stackTop, operands);
    return isDone;
}

bool run_SET_VARIABLE_ACTION(Step &step) {
    const Record entries = step.specific();
    for (uint32_t i = 0; i < entries.count(0); i++) {
        const Record entry = entries.item(0, i);
        const uint16_t *const target = entry.reference(0).words();
        const uint16_t *const words = entry.reference(4).words();
        if (QEL_FLOW_USES_OPERATION(OPERATION_Array_insert) && insertInPlace(step.state, target, words)) continue;
        if (!step.read(words) || !assign(step.state, target, step.record, step.value)) return false;
    }
    return true;
}
