#pragma once
#include "operations.h"

/* The words of expressions: what they do stands in the upper three bits, a number in the others. A PlaceKind there names an operand. */
enum Instruction { ARRAY_ELEMENT = PLACE_OUTPUT + 1, OPERATION, END };
const uint16_t INDEX_MASK = 0x1fff;
/** Two words with the number of a type follow. */
const uint16_t END_HAS_TYPE = 0x1000;

const unsigned STACK_SIZE = QEL_FLOW_EVAL_STACK_SIZE;

inline void clearStack() { engine.stackTop = engine.stackBottom = (Value *)(void *)engine.stackMemory; }

/** How many keys the operand has that ends here. */
inline unsigned keyCountOf(const Value *last) { return last->place; }
inline bool isPlace(const Value *last) { return last->type == VALUE_PLACE || last->place > 0; }

/** Copies or moves a value to where none is. */
template <typename Source> inline void push(Value *top, Source &&value) { new (FlowMemory{top}) Value(static_cast<Source &&>(value)); }

/** Ends the values down to this one. */
inline Value *drop(Value *top, Value *last) {
    while (top != last) (--top)->~Value();
    return top;
}

/** Puts the values of places in their stead, for so many operands on top. */
Value *readPlaces(FlowState &state, Value *top, unsigned operandCount) {
    Value *place = top;
    while (operandCount--) place -= keyCountOf(place - 1) + 1;
    Value *target = place;
    while (place < top) {
        Value *end = place + 1;
        while (end < top && keyCountOf(end)) end++;
        Value value = place->type == VALUE_PLACE ? readPlace(state, place, keyCountOf(end - 1)) : static_cast<Value &&>(*place);
        drop(end, place);
        push(target++, static_cast<Value &&>(value));
        place = end;
    }
    return target;
}

/** Of three operands, of which the last two may be places, only the one remains that the first chooses. */
Value *choosePlace(FlowState &state, Value *top) {
    Value *const alternate = top - keyCountOf(top - 1) - 1;
    Value *const consequent = alternate - keyCountOf(alternate - 1) - 1;
    Value *const test = readPlaces(state, consequent, 1) - 1;
    if (isError(*test)) {
        drop(top, consequent);
        return test + 1;
    }
    const bool isFirst = isTrue(*test);
    test->~Value();
    const Value *const chosen = isFirst ? consequent : alternate;
    if (isFirst) top = drop(top, alternate);
    else drop(alternate, consequent);
    memmove((void *)test, (const void *)chosen, (size_t)(top - chosen) * sizeof(Value));
    return test + (top - chosen);
}

/** The names stand behind the kinds: first that of the function, then those of its parameters. */
Value failToConvertArgument(const char *parameters, unsigned position, const char *wanted) {
    const char *name = strchr(parameters, ' ') + 1;
    const Text function = {name, (uint32_t)strcspn(name, " ")};
    for (unsigned i = 0; i <= position; i++) name = strchr(name, ' ') + 1;
    const Text parts[] = {function, {name, (uint32_t)strcspn(name, " ")}, toTextView(wanted)};
    return joinTexts("%: \"%\" must be %", parts, VALUE_ERROR);
}

/** Brings an argument into the form that its parameter declares, or makes it an error. */
__attribute__((noinline)) inline void convertArgument(const char *parameters, char kind, Value &argument, unsigned position) {
    if (kind == 'i' || kind == 'n') {
        if (!isInteger(argument)) argument = makeNumber(kind == 'i' ? toWholeNumber(argument) : toNumber(argument));
    } else if (kind == 's') {
        if (!isText(argument)) argument = toShownText(argument);
    } else if (kind == 'd') argument = readDate(argument);
    else if (kind == 'B' && isText(argument)) argument.type = VALUE_BLOB;
    else if (kind == 'B' ? argument.type != VALUE_BLOB : !isList(argument))
        argument = failToConvertArgument(parameters, position, kind == 'B' ? "a blob or a text" : "an array");
}

/** What a function makes of its operands. */
inline Value callFunction(unsigned function, const char *parameters, Value *operands, unsigned count) {
    const char *kind = parameters + 1;
    for (unsigned i = 0; i < count; i++) {
        const bool isOptional = *kind == '?';
        kind += isOptional;
        if (*kind != '.' && !(isOptional && operands[i].type == VALUE_UNDEFINED)) convertArgument(parameters, *kind, operands[i], i);
        if (isError(operands[i])) return operands[i];
        if (kind[1] > ' ') kind++;
    }
    const Operation operation = OPERATIONS[function];
    if (!operation.makeValue) return makeError("The expression has an unknown operation");
    switch (OPERATION_PARAMETERS[function] & KIND_MASK) {
        case MAKES_INTEGER:
            return makeInteger(operation.makeInteger(operands, count));
        case MAKES_BOOLEAN:
            return makeBoolean(operation.makeBoolean(operands, count));
        case MAKES_NUMBER:
            return makeNumber(operation.makeNumber(operands, count));
        case CHANGES_NUMBER:
            return makeNumber(operation.changeNumber(toNumber(operands[0])));
        case JOINS_NUMBERS:
            return makeNumber(operation.joinNumbers(toNumber(operands[0]), toNumber(operands[1])));
        default:
            return operation.makeValue(operands, count);
    }
}

/** What an operator or function makes of the values on top. */
Value *operate(FlowState &state, Value *top, unsigned index, bool wantsPlace) {
    if (index == OPERATION_conditional && wantsPlace) return choosePlace(state, top);
    // Operators have the first numbers: those with two operands, those with one, then the conditional. Functions follow.
    unsigned count = index < OPERATION_unary_plus ? 2 : index < OPERATION_conditional ? 1 : 3;
    unsigned function = 0;
    const char *parameters = nullptr;
    if (index > OPERATION_conditional) {
        function = findOperation(index);
        parameters = PARAMETERS + (OPERATION_PARAMETERS[function] & ~KIND_MASK);
        count = *parameters == '*' ? (--top)->words[0] : (unsigned)(*parameters - '0');
    }
    if (index == OPERATION_Flow_typedPlace) {
        if (!wantsPlace) return top - 1;
        top[-1].type = VALUE_PLACE_TYPE;
        top[-1].place = (uint16_t)(keyCountOf(top - 2) + 1);
        return top;
    }
    if (wantsPlace) top = readPlaces(state, top, count);
    Value *const operands = top - count;
    if (index == OPERATION_conditional || index == OPERATION_logical_and || index == OPERATION_logical_or) {
        if (!isError(*operands)) {
            const bool isFirst = isTrue(*operands) != (index == OPERATION_logical_or);
            const unsigned chosen = isFirst ? 1 : index == OPERATION_conditional ? 2 : 0;
            if (chosen) *operands = static_cast<Value &&>(operands[chosen]);
        }
        return drop(top, operands + 1);
    }
    // Of several errors the first counts, before any that the operation itself would find.
    Value *first = operands;
    while (first != top && !isError(*first)) first++;
    if (first != top) {
        if (first != operands) *operands = static_cast<Value &&>(*first);
    } else if (index < OPERATION_conditional) applyOperator(index, operands);
    else {
        // What is left out at the end is missing.
        new (FlowMemory{top}) Value();
        Value result = callFunction(function, parameters, operands, count);
        top = drop(top, operands) + 1;
        push(operands, static_cast<Value &&>(result));
    }
    return drop(top, operands + 1);
}

/** Finds an element, or with places the longer way to it. */
Value *takeElementOnStack(FlowState &state, Value *top, bool wantsPlace) {
    if (wantsPlace) top = readPlaces(state, top, 1);
    if (wantsPlace && isPlace(top - 2)) {
        if (isMissing(top[-1])) top[-1] = makeError(NO_INDEX);
        top[-1].place = (uint16_t)(keyCountOf(top - 2) + 1);
        return top;
    }
    takeElement(top[-2], top[-1]);
    return drop(top, top - 1);
}

const char *const TOO_DEEP = "The expression is too deep";
inline bool isTooDeep(const Value &value) { return isError(value) && !value.isCounted && value.get<const char *>() == TOO_DEEP; }

/** The type that the end of an expression names, for what is assigned. */
inline uint32_t readType(const uint16_t *end) { return *end & END_HAS_TYPE ? end[1] | (uint32_t)end[2] << 16 : 0; }

/**
 * Evaluates an expression, and leaves the result on the stack: a value, or the row of a place if its type is asked for. It can stop before a
 * word; then the operands of that one are there.
 */
void evaluateOnStack(FlowState &state, const uint16_t *words, uint32_t *placeType, const uint16_t *stop = nullptr) {
    Value *const bottom = engine.stackTop;
    Value *const end = engine.stackBottom + STACK_SIZE;
    Value *top = bottom;
    FlowState *const outer = engine.currentState;
    engine.currentState = &state;
    for (; *words >> 13 != END && words != stop; words++) {
        const unsigned index = *words & INDEX_MASK;
        const unsigned instruction = *words >> 13;
        if (instruction >= ARRAY_ELEMENT) {
            engine.stackTop = top;
            top = instruction == OPERATION ? operate(state, top, index, placeType) : takeElementOnStack(state, top, placeType);
        } else if (top < end) {
            // What is evaluated to read the operand stands behind its place.
            engine.stackTop = top + 1;
            if (placeType && instruction != PLACE_CONSTANT) new (FlowMemory{top}) Value(makePlace(instruction, index));
            else new (FlowMemory{top}) Value(readOperand(state, instruction, index));
            top++;
        } else {
            top = drop(top, bottom);
            new (FlowMemory{top++}) Value(makeError(TOO_DEEP));
            break;
        }
    }
    if (top == bottom) new (FlowMemory{top++}) Value();
    if (placeType) *placeType = readType(words);
    engine.stackTop = top;
    engine.currentState = outer;
}

Value evaluate(FlowState &state, const uint16_t *words);

/** Evaluates an expression inside another one for which the stack has no room left. */
Value evaluateApart(FlowState &state, const uint16_t *words) {
    Value *const outerBottom = engine.stackBottom;
    Value *const outerTop = engine.stackTop;
    Value *const apart = (Value *)allocate((STACK_SIZE + 1) * sizeof(Value));
    if (!apart) return outOfMemory();
    engine.stackBottom = engine.stackTop = apart;
    const Value result = evaluate(state, words);
    engine.stackBottom = outerBottom;
    engine.stackTop = outerTop;
    deallocate(apart);
    return result;
}

/** The value of an expression, or its error; missing when there are no words. */
Value evaluate(FlowState &state, const uint16_t *words) {
    // Most expressions are a single name or number.
    if (*words >> 13 <= PLACE_OUTPUT && words[1] >> 13 == END) return readOperand(state, *words >> 13, *words & INDEX_MASK);
    Value *const bottom = engine.stackTop;
    evaluateOnStack(state, words, nullptr);
    engine.stackTop = bottom;
    if (isTooDeep(*bottom) && bottom > engine.stackBottom) return evaluateApart(state, words);
    return static_cast<Value &&>(*bottom);
}

/** The type that stands behind an expression. */
uint32_t findEndType(const uint16_t *words) {
    while (*words >> 13 != END) words++;
    return readType(words);
}

Value evaluateParameter(FlowState &state, const uint16_t *words) {
    Value value = evaluate(state, words);
    convertParameter(value, findEndType(words));
    return value;
}

Value evaluateProperty(FlowState &state, Record component, unsigned property) {
    return property < component.count(COMPONENT_PROPERTIES) ? evaluate(state, component.item(COMPONENT_PROPERTIES, property).words()) : Value();
}

/** A place that an expression names at this moment. It stands on the stack as long as this does. */
struct Target {
    FlowState &state;
    Value *place;
    unsigned keyCount;
    uint32_t typeNumber;

    Target(FlowState &state, const uint16_t *words) : state(state), place(engine.stackTop), keyCount(0) {
        // Most targets are a single name.
        if (words[1] >> 13 == END && *words >> 13 <= PLACE_OUTPUT && *words >> 13 != PLACE_CONSTANT && engine.stackTop < engine.stackBottom + STACK_SIZE) {
            new (FlowMemory{engine.stackTop++}) Value(makePlace(*words >> 13, *words & INDEX_MASK));
            typeNumber = readType(words + 1);
            return;
        }
        evaluateOnStack(state, words, &typeNumber);
        const Value *const last = engine.stackTop - 1;
        keyCount = keyCountOf(last);
        if (last->type == VALUE_PLACE_TYPE) typeNumber = last->words[0];
    }
    Target(const Target &) = delete;
    Target &operator=(const Target &) = delete;
    ~Target() { engine.stackTop = drop(engine.stackTop, place); }

    bool isOutput() const { return place->type == VALUE_PLACE && place->words[1] == PLACE_OUTPUT; }
    unsigned output() const { return place->words[0]; }

    Value read() const { return readPlace(state, place, keyCount); }

    /** The place as a value that can stand in a variable of a flow which this one calls. */
    Value keep() const {
        Value kept = keyCount ? makeArray(keyCount + 1) : *place;
        if (keyCount == 0 || isError(kept)) return kept;
        Value *target = elementsOf(kept);
        for (const Value *each = place; each <= place + keyCount; each++) *target++ = *each;
        kept.type = VALUE_KEPT_PLACE;
        return kept;
    }
};

Value *findNamedSlot(FlowState &state, const uint16_t *words, Assignment &assignment) {
    const Target target(state, words);
    for (unsigned i = 0; i <= target.keyCount; i++)
        if (isError(target.place[i])) {
            assignment.value = target.place[i];
            return nullptr;
        }
    return findSlot(state, target.place, target.keyCount, assignment);
}
