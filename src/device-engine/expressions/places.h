#pragma once
#include "../run/native-variables.h"

/*
 * A place to assign to, as the words of an expression name it: a variable, an input or an output, then the keys that lead to an element.
 * It is a row of values: first a VALUE_PLACE, then the keys. Each key has in `place` how many values stand before it.
 */

const uint8_t VALUE_PLACE = 64;
/** A kept place with keys, in a block. */
const uint8_t VALUE_KEPT_PLACE = 65;
/** Ends a place whose type isn't that of the whole expression. */
const uint8_t VALUE_PLACE_TYPE = 66;
/** Has the value of an expression of the flow around a user widget: where its words stand. */
const uint8_t VALUE_OUTER_EXPRESSION = 67;
/** The same for a place: which element it is can change at any time. */
const uint8_t VALUE_OUTER_PLACE = 68;

/** As the words of expressions have them. A constant is no place to assign to. */
enum PlaceKind { PLACE_CONSTANT, PLACE_INPUT, PLACE_LOCAL, PLACE_GLOBAL, PLACE_OUTPUT };

inline Value makePlace(unsigned kind, unsigned index) {
    Value place(VALUE_PLACE, index);
    place.words[1] = kind;
    return place;
}

Value evaluate(FlowState &state, const uint16_t *words);

/** The value that an expression gives to a flow which its own one starts. */
Value evaluateParameter(FlowState &state, const uint16_t *words);

Value readPlace(FlowState &state, const Value *place, unsigned keyCount);

/** The value of a variable, which may stand for a place of the caller. */
Value readSlot(FlowState &state, const Value &slot) {
    switch (slot.type) {
        case VALUE_PLACE:
            return readPlace(*state.parent, &slot, 0);
        case VALUE_KEPT_PLACE: {
            const Value held(slot);
            return readPlace(*state.parent, elementsOf(held), blockOf<ArrayBlock>(held)->count - 1);
        }
        case VALUE_OUTER_EXPRESSION:
            return evaluateParameter(*state.parent, slot.get<const uint16_t *>());
        case VALUE_OUTER_PLACE:
            return evaluate(*state.parent, slot.get<const uint16_t *>());
        default:
            return slot;
    }
}

inline Value readLocal(FlowState &state, unsigned index) {
    if (index >= state.localCount) return Value();
    const Value &slot = state.locals()[index];
    return slot.type < VALUE_PLACE ? slot : readSlot(state, slot);
}

inline Value readGlobal(unsigned index) { return index < engine.image.globalCount ? engine.globals[index] : readNative(index); }

inline Value readInput(FlowState &state, unsigned index) { return index < state.inputCount ? state.inputs()[index] : Value(); }

/** What a word of an expression names. */
inline Value readOperand(FlowState &state, unsigned kind, unsigned index) {
    switch (kind) {
        case PLACE_CONSTANT:
            return readConstant(index);
        case PLACE_INPUT:
            return readInput(state, index);
        case PLACE_LOCAL:
            return readLocal(state, index);
        case PLACE_GLOBAL:
            return readGlobal(index);
        default:
            return Value();
    }
}

/** The place of a key among the elements; -1 when there is none. */
int32_t findElement(const Elements &elements, const Value &key) {
    if (elements.isArray() || (isNumber(key) && elements.typeNumber != RECORD_TYPE)) {
        const int32_t index = key.getInt();
        return (uint32_t)index < elements.count && (isInteger(key) || index == toNumber(key)) ? index : -1;
    }
    return findField(elements, TextOfValue(key).text);
}

const char *const NO_INDEX = "The index of an element is undefined";

/** Takes the element of an array, or the field of a structure under its name or number, in the place of the whole; missing when there is none. */
void takeElement(Value &container, const Value &key) {
    if (isError(container)) return;
    if (!isMissing(container) && isError(key)) container = key;
    else if (!isMissing(container) && isMissing(key)) container = makeError(NO_INDEX);
    else {
        const Elements elements(container);
        container = elementAt(elements, findElement(elements, key));
    }
}

/**
 * Follows variables that are other names for places of the caller to where the value is, and answers the flow that has it. An action that
 * calls itself may have handed on the name a hundred times.
 */
FlowState &findOrigin(FlowState &state, const Value *&place) {
    FlowState *origin = &state;
    while (place->words[1] == PLACE_LOCAL && place->words[0] < origin->localCount && origin->locals()[place->words[0]].type == VALUE_PLACE) {
        place = origin->locals() + place->words[0];
        origin = origin->parent;
    }
    return *origin;
}

Value readPlace(FlowState &state, const Value *place, unsigned keyCount) {
    const Value *named = place;
    FlowState &origin = findOrigin(state, named);
    Value value = readOperand(origin, named->words[1], named->words[0]);
    while (keyCount--)
        if ((++place)->type != VALUE_PLACE_TYPE) takeElement(value, *place);
    return value;
}

/** Whether the value holds this block somewhere inside. */
bool holdsBlock(const Value &value, const ArrayBlock *block, int depth = 0) {
    if (!value.isCounted || !isContainer(value) || depth > GREATEST_DEPTH) return depth > GREATEST_DEPTH;
    const ArrayBlock *own = blockOf<ArrayBlock>(value);
    if (own == block) return true;
    // A JSON value and the container in it are one.
    const int inner = depth + (value.type != VALUE_JSON);
    const Value *element = own->values;
    for (uint32_t i = own->count; i > 0; i--)
        if (holdsBlock(*element++, block, inner)) return true;
    return false;
}

/** Arrays in a JSON value are JSON values too. */
void convertToJson(Value &value, int depth = 0) {
    if (!value.isArray() || !Elements(value).isArray()) return;
    if (depth > GREATEST_DEPTH) value = makeError("The value is too deep");
    else if (!makeOwn(value)) value = outOfMemory();
    else {
        Value *element = elementsOf(value);
        for (uint32_t i = blockOf<ArrayBlock>(value)->count; i > 0; i--, element++) {
            convertToJson(*element, depth + 1);
            if (isError(*element)) {
                value = *element;
                return;
            }
        }
        value = makeJson(value);
    }
}

/**
 * Finds the place of an element and makes sure that nobody else holds its container. A new field of a record gets a place too, unless
 * something inside it is wanted, under the last key.
 */
Value *ownElement(Value *slot, const Value &key, const Value &lastKey, Value &error) {
    if (slot->type == VALUE_JSON) slot = elementsOf(*slot);
    const Elements elements(*slot);
    int32_t index = findElement(elements, key);
    const bool isLast = &key == &lastKey;
    const bool isNew = index < 0 && elements.typeNumber == RECORD_TYPE && isLast;
    if (index < 0 && !isNew) {
        const TextOfValue name(lastKey);
        const bool isInArray = slot->isArray() && elements.isArray();
        char count[12];
        const Text parts[] = {name.text, toTextView(isInArray ? ": the array has " : ""), {count, isInArray ? (uint32_t)writeInteger((int32_t)elements.count, count) : 0}};
        const bool isOutside = !isLast || isMissing(*slot);
        error = joinTexts(isOutside ? "There is no structure or array to assign to" : "There is no element % to assign to%%", parts, VALUE_ERROR);
        return nullptr;
    }
    const Value name = isNew ? toText(key) : Value();
    if (isError(name) || !makeOwn(*slot, isNew ? 2 : 0)) {
        error = outOfMemory();
        return nullptr;
    }
    if (isNew) {
        index = (int32_t)blockOf<ArrayBlock>(*slot)->count - 1;
        elementsOf(*slot)[index - 1] = name;
    }
    return elementsOf(*slot) + index;
}

/** What an assignment is about. */
struct Assignment {
    /** The value; behind the assignment an error, or nothing. */
    Value &value;
    /** The key of the element that takes the value, whoever has named the places around it. */
    const Value *lastKey;
    /** The JSON value around the place. */
    Value *json;
    /** The place is in that itself, not in a structure that it holds. */
    bool isInJson;
};

/** The same as `findSlot` for the place that an expression names at this moment. */
Value *findNamedSlot(FlowState &state, const uint16_t *words, Assignment &assignment);

/** Where the value of a place stands in memory. 0 when there is an error, or the program has taken the value. */
Value *findSlot(FlowState &named, const Value *place, unsigned keyCount, Assignment &assignment) {
    const Value *const lastKey = place + keyCount - (place[keyCount].type == VALUE_PLACE_TYPE);
    if (!assignment.lastKey && lastKey > place) assignment.lastKey = lastKey;
    const Value *origin = place;
    FlowState &state = findOrigin(named, origin);
    const unsigned index = origin->words[0];
    const unsigned kind = origin->words[1];
    Value *slot = nullptr;
    if (kind == PLACE_INPUT && index < state.inputCount) slot = state.inputs() + index;
    else if (kind == PLACE_GLOBAL && index < engine.image.globalCount) slot = engine.globals + index;
    else if (kind == PLACE_GLOBAL) writeNative(index, assignment.value);
    else if (kind == PLACE_LOCAL && index < state.localCount) {
        slot = state.locals() + index;
        if (slot->type == VALUE_KEPT_PLACE) slot = findSlot(*state.parent, elementsOf(*slot), blockOf<ArrayBlock>(*slot)->count - 1, assignment);
        else if (slot->type == VALUE_OUTER_PLACE) slot = findNamedSlot(*state.parent, slot->get<const uint16_t *>(), assignment);
        else if (slot->type == VALUE_OUTER_EXPRESSION) {
            Value own = keyCount ? readSlot(state, *slot) : Value();
            if (isError(own)) slot = nullptr;
            (slot ? *slot : assignment.value) = static_cast<Value &&>(own);
        }
    }
    for (const Value *key = place + 1; key <= lastKey && slot; key++) {
        if (key->type == VALUE_PLACE_TYPE) continue;
        assignment.isInJson = slot->type == VALUE_JSON;
        if (assignment.isInJson) assignment.json = slot;
        slot = ownElement(slot, *key, *assignment.lastKey, assignment.value);
    }
    return slot;
}

/** Assigns to any place but an output. Leaves an error in the value, or nothing. */
void writePlace(FlowState &state, const Value *place, unsigned keyCount, Value &value) {
    engine.changeCount++;
    Assignment assignment = {value, nullptr, nullptr, false};
    Value *const slot = findSlot(state, place, keyCount, assignment);
    if (!slot) return;
    if (assignment.json && holdsBlock(value, blockOf<ArrayBlock>(*assignment.json))) value = makeError("A JSON value can't hold itself");
    else if (assignment.isInJson) convertToJson(value);
    if (isError(value)) return;
    // Where nothing is assigned the field stays.
    if (assignment.lastKey && value.type == VALUE_UNDEFINED) value.type = VALUE_NULL;
    *slot = static_cast<Value &&>(value);
}
