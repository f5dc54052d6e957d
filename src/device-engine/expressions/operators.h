#pragma once
#include "operation.h"

/* The operators, in the order of their numbers. Whole numbers take a short way: they are what flows calculate with most. */

inline bool areIntegers(const Value *operands) { return isInteger(operands[0]) && isInteger(operands[1]); }
inline int32_t integerOf(const Value &value) { return (int32_t)value.words[0]; }

Value op_add(Value *operands, unsigned) {
    int32_t sum;
    if (areIntegers(operands) && !__builtin_add_overflow(integerOf(operands[0]), integerOf(operands[1]), &sum)) return makeInteger(sum);
    if (isText(operands[0]) || isText(operands[1])) {
        const TextOfValue left(operands[0]);
        const TextOfValue right(operands[1]);
        if (left.hasFailed() || right.hasFailed()) return outOfMemory();
        const Text parts[] = {left.text, right.text};
        return joinTexts(parts, 2);
    }
    return makeNumber(toNumber(operands[0]) + toNumber(operands[1]));
}

Value op_sub(Value *operands, unsigned) {
    int32_t difference;
    if (areIntegers(operands) && !__builtin_sub_overflow(integerOf(operands[0]), integerOf(operands[1]), &difference)) return makeInteger(difference);
    return makeNumber(toNumber(operands[0]) - toNumber(operands[1]));
}

Value op_mul(Value *operands, unsigned) {
    int32_t product;
    if (areIntegers(operands) && !__builtin_mul_overflow(integerOf(operands[0]), integerOf(operands[1]), &product) && product) return makeInteger(product);
    return makeNumber(toNumber(operands[0]) * toNumber(operands[1]));
}

Value op_div(Value *operands, unsigned) {
    if (areIntegers(operands) && integerOf(operands[0]) && integerOf(operands[1]) > 0 && integerOf(operands[0]) % integerOf(operands[1]) == 0)
        return makeInteger(integerOf(operands[0]) / integerOf(operands[1]));
    return makeNumber(toNumber(operands[0]) / toNumber(operands[1]));
}

/** What a division leaves, exactly: as on paper, with some bits at a time in place of digits. */
double findRemainder(double left, double right) {
    if (!isFinite(left) || right != right || right == 0) return notANumber();
    BinaryParts rest(left);
    const BinaryParts divisor(right);
    int bits = rest.exponent - divisor.exponent;
    if (bits < 0 || !isFinite(right)) return left;
    for (rest.mantissa %= divisor.mantissa; bits > 0; bits -= 11) rest.mantissa = (rest.mantissa << (bits < 11 ? bits : 11)) % divisor.mantissa;
    const double remainder = scale(rest.mantissa, divisor.exponent);
    return signbit(left) ? -remainder : remainder;
}

Value op_mod(Value *operands, unsigned) {
    if (areIntegers(operands) && integerOf(operands[0]) >= 0 && integerOf(operands[1]) > 0) return makeInteger(integerOf(operands[0]) % integerOf(operands[1]));
    return makeNumber(findRemainder(toNumber(operands[0]), toNumber(operands[1])));
}

Value op_left_shift(Value *operands, unsigned) { return makeInteger((int32_t)((uint32_t)operands[0].getInt() << (operands[1].getInt() & 31))); }
Value op_right_shift(Value *operands, unsigned) { return makeInteger(operands[0].getInt() >> (operands[1].getInt() & 31)); }
Value op_binary_and(Value *operands, unsigned) { return makeInteger(operands[0].getInt() & operands[1].getInt()); }
Value op_binary_or(Value *operands, unsigned) { return makeInteger(operands[0].getInt() | operands[1].getInt()); }
Value op_binary_xor(Value *operands, unsigned) { return makeInteger(operands[0].getInt() ^ operands[1].getInt()); }

Value op_equal(Value *operands, unsigned) { return makeBoolean(areLooselyEqual(operands[0], operands[1])); }
Value op_not_equal(Value *operands, unsigned) { return makeBoolean(!areLooselyEqual(operands[0], operands[1])); }

inline int compareOperands(const Value *operands) {
    if (!areIntegers(operands)) return compareValues(operands[0], operands[1]);
    return integerOf(operands[0]) < integerOf(operands[1]) ? -1 : integerOf(operands[0]) > integerOf(operands[1]);
}

Value op_less(Value *operands, unsigned) { return makeBoolean(compareOperands(operands) == -1); }
Value op_greater(Value *operands, unsigned) { return makeBoolean(compareOperands(operands) == 1); }
Value op_less_or_equal(Value *operands, unsigned) { return makeBoolean(compareOperands(operands) <= 0); }
Value op_greater_or_equal(Value *operands, unsigned) {
    const int order = compareOperands(operands);
    return makeBoolean(order == 0 || order == 1);
}

Value op_unary_plus(Value *operands, unsigned) { return makeNumber(toNumber(operands[0])); }
Value op_unary_minus(Value *operands, unsigned) { return makeNumber(-toNumber(operands[0])); }
Value op_binary_one_complement(Value *operands, unsigned) { return makeInteger(~operands[0].getInt()); }
Value op_not(Value *operands, unsigned) { return makeBoolean(!isTrue(operands[0])); }
