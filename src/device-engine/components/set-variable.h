#pragma once
#include "../run/flows.h"

/**
 * The list of a variable when nobody else has it, and there is room for one more element; else 0. What an action was given may have elements
 * of other types: an assignment converts them.
 */
Value *findGrowing(FlowState &state, unsigned kind, unsigned index) {
    Value *list = nullptr;
    if (kind == PLACE_GLOBAL && index < engine.image.globalCount) list = engine.globals + index;
    if (kind == PLACE_LOCAL && index < state.localCount && index >= state.record.count(FLOW_ASSIGNABLE_PROPERTIES)) list = state.locals() + index;
    if (!list || list->type != VALUE_ARRAY || !isList(*list)) return nullptr;
    const ArrayBlock *const block = blockOf<ArrayBlock>(*list);
    return block->references == 1 && block->count == list->arrayLength() && block->count < roomFor(block->count) ? list : nullptr;
}

/**
 * Carries out `list = Array.append(list, element)` or `list = Array.insert(list, position, element)` where the list is, without a look at its
 * other elements. Answers false when that must be done as anything else.
 */
bool addInPlace(FlowState &state, const uint16_t *target, const uint16_t *words) {
    if (*words != *target || target[1] >> 13 != END) return false;
    const uint16_t *last = words;
    while (last[1] >> 13 != END) last++;
    const bool isInsertion = *last == (OPERATION << 13 | OPERATION_Array_insert);
    const bool isAddition = isInsertion || *last == (OPERATION << 13 | OPERATION_Array_append);
    Value *const list = isAddition ? findGrowing(state, *target >> 13, *target & INDEX_MASK) : nullptr;
    if (!list) return false;
    Value *const operands = engine.stackTop;
    Value &element = operands[1 + isInsertion];
    const uint32_t typeNumber = readType(target + 1);
    evaluateOnStack(state, words, nullptr, last);
    bool isDone = engine.stackTop == &element + 1 && !isError(operands[1]) && areSame(*list, *operands);
    if (isDone && typeNumber >> 16) convert(element, elementTypeOf(typeNumber));
    ArrayBlock *const block = blockOf<ArrayBlock>(*list);
    // The new element may hold the list, too.
    isDone = isDone && !isError(element) && block->references == 2;
    if (isDone) {
        const uint32_t count = block->count;
        const uint32_t position = isInsertion ? (uint32_t)limit(toWholeNumber(operands[1]), 0, (int32_t)count) : count;
        Value *const place = block->values + position;
        memmove((void *)(place + 1), (const void *)place, (count - position) * sizeof(Value));
        push(place, static_cast<Value &&>(element));
        setLength(*list, count + 1);
        if (block->typeNumber != (typeNumber | IS_RIGHT)) block->typeNumber &= ~IS_RIGHT;
        engine.changeCount++;
    }
    engine.stackTop = drop(engine.stackTop, operands);
    return isDone;
}

bool run_SET_VARIABLE_ACTION(Step &step) {
    const Record entries = step.specific();
    const bool canAdd = QEL_FLOW_USES_OPERATION(OPERATION_Array_append) || QEL_FLOW_USES_OPERATION(OPERATION_Array_insert);
    for (uint32_t i = 0; i < entries.count(0); i++) {
        const Record entry = entries.item(0, i);
        const uint16_t *const target = entry.reference(0).words();
        const uint16_t *const words = entry.reference(4).words();
        if (canAdd && addInPlace(step.state, target, words)) continue;
        if (!step.read(words) || !assign(step.state, target, step.record, step.value)) return false;
    }
    return true;
}
