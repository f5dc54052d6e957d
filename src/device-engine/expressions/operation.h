#pragma once
#include "places.h"

/**
 * One function of expressions. It gets its operands in the order in which they are written, already converted to the kinds that its
 * signature names, and never an error. It may change them: they are thrown away behind it. One more stands behind the last, which is missing:
 * so an optional one at the end is always there. It answers a value, or what becomes one: a whole number, a truth value, or a number, which it
 * can also make of its operands as numbers.
 */
union Operation {
    Value (*makeValue)(Value *operands, unsigned count);
    int32_t (*makeInteger)(Value *operands, unsigned count);
    bool (*makeBoolean)(Value *operands, unsigned count);
    double (*makeNumber)(Value *operands, unsigned count);
    double (*changeNumber)(double number);
    double (*joinNumbers)(double first, double second);

    constexpr Operation(decltype(nullptr)) : makeValue(nullptr) {}
    constexpr Operation(decltype(makeValue) run) : makeValue(run) {}
    constexpr Operation(decltype(makeInteger) run) : makeInteger(run) {}
    constexpr Operation(decltype(makeBoolean) run) : makeBoolean(run) {}
    constexpr Operation(decltype(makeNumber) run) : makeNumber(run) {}
    constexpr Operation(decltype(changeNumber) run) : changeNumber(run) {}
    constexpr Operation(decltype(joinNumbers) run) : joinNumbers(run) {}
};

/** Which of them an operation is. */
enum OperationKind { KIND_MASK = 0xf000, MAKES_VALUE = 0, MAKES_INTEGER = 0x1000, MAKES_BOOLEAN = 0x2000, MAKES_NUMBER = 0x3000, CHANGES_NUMBER = 0x4000, JOINS_NUMBERS = 0x5000 };
constexpr uint16_t kindOf(Value (*)(Value *, unsigned)) { return MAKES_VALUE; }
constexpr uint16_t kindOf(int32_t (*)(Value *, unsigned)) { return MAKES_INTEGER; }
constexpr uint16_t kindOf(bool (*)(Value *, unsigned)) { return MAKES_BOOLEAN; }
constexpr uint16_t kindOf(double (*)(Value *, unsigned)) { return MAKES_NUMBER; }
constexpr uint16_t kindOf(double (*)(double)) { return CHANGES_NUMBER; }
constexpr uint16_t kindOf(double (*)(double, double)) { return JOINS_NUMBERS; }
