#pragma once
#include "operation.h"

/** Calculates with two whole numbers, which is what flows do most. Answers false where the result is none. */
inline bool calculateWhole(unsigned operation, int32_t left, int32_t right, int32_t &result) {
    switch (operation) {
        case OPERATION_add:
            return !__builtin_add_overflow(left, right, &result);
        case OPERATION_sub:
            return !__builtin_sub_overflow(left, right, &result);
        case OPERATION_mul:
            return !__builtin_mul_overflow(left, right, &result) && result;
        case OPERATION_div:
            if (left == 0 || right <= 0) return false;
            result = left / right;
            return result * right == left;
        case OPERATION_mod:
            if (left < 0 || right <= 0) return false;
            result = left % right;
            return true;
        case OPERATION_left_shift:
            result = (int32_t)((uint32_t)left << (right & 31));
            return true;
        case OPERATION_right_shift:
            result = left >> (right & 31);
            return true;
        case OPERATION_binary_and:
            result = left & right;
            return true;
        case OPERATION_binary_or:
            result = left | right;
            return true;
        case OPERATION_binary_xor:
            result = left ^ right;
            return true;
        default:
            return false;
    }
}

/** What a division leaves, exactly: as on paper, with bits in place of digits. */
double findRemainder(double left, double right) {
    if (!isFinite(left) || !(fabs(right) > 0)) return notANumber();
    BinaryParts rest(left);
    BinaryParts divisor(right);
    // The smallest numbers begin with zeros.
    for (; divisor.mantissa >> 52 == 0; divisor.exponent--) divisor.mantissa *= 2;
    int bits = rest.exponent - divisor.exponent;
    // What is infinite is greater than everything else.
    if (bits < 0) return left;
    for (;; rest.mantissa *= 2) {
        if (rest.mantissa >= divisor.mantissa) rest.mantissa -= divisor.mantissa;
        if (bits-- == 0) break;
    }
    const double remainder = scale(rest.mantissa, divisor.exponent);
    return signbit(left) ? -remainder : remainder;
}

inline Value joinOperands(const Value *operands) {
    const TextOfValue left(operands[0]);
    const TextOfValue right(operands[1]);
    if (left.hasFailed() || right.hasFailed()) return outOfMemory();
    char *target;
    Value joined = makeText(left.text.length + right.text.length, &target);
    if (target) {
        memcpy(target, left.text.start, left.text.length);
        memcpy(target + left.text.length, right.text.start, right.text.length);
    }
    return joined;
}

inline double calculate(unsigned operation, double left, double right) {
    switch (operation) {
        case OPERATION_add:
            return left + right;
        case OPERATION_sub:
            return left - right;
        case OPERATION_mul:
            return left * right;
        case OPERATION_div:
            return left / right;
        default:
            return QEL_FLOW_USES_OPERATION(OPERATION_mod) ? findRemainder(left, right) : notANumber();
    }
}

/** For each comparison the orders that it allows: a bit for less, equal, greater and for what has no order. */
const uint8_t ALLOWED_ORDERS[] = {2, 13, 1, 4, 3, 6};

/** What an operator makes of values that aren't two whole numbers. */
inline Value combine(unsigned operation, Value *operands) {
    if (operation == OPERATION_not) return makeBoolean(!isTrue(operands[0]));
    if (operation == OPERATION_binary_one_complement) return makeInteger(~operands[0].getInt());
    if (operation >= OPERATION_equal && operation <= OPERATION_greater_or_equal) {
        const int order = operation > OPERATION_not_equal ? compareValues(operands[0], operands[1]) : !areLooselyEqual(operands[0], operands[1]);
        return makeBoolean(ALLOWED_ORDERS[operation - OPERATION_equal] >> (order + 1) & 1);
    }
    if (operation == OPERATION_add && (isText(operands[0]) || isText(operands[1]))) return joinOperands(operands);
    const double left = toNumber(operands[0]);
    if (operation == OPERATION_unary_plus) return makeNumber(left);
    if (operation == OPERATION_unary_minus) return makeNumber(-left);
    return makeNumber(calculate(operation, left, toNumber(operands[1])));
}

/** Puts the result of an operator in the place of its first operand. */
void applyOperator(unsigned operation, Value *operands) {
    const bool areWhole = operation <= OPERATION_binary_xor && isInteger(operands[0]) && isInteger(operands[1]);
    int32_t result;
    if (areWhole && calculateWhole(operation, integerOf(operands[0]), integerOf(operands[1]), result)) operands[0].words[0] = (uint32_t)result;
    else if (operation >= OPERATION_left_shift && operation <= OPERATION_binary_xor) {
        // These know nothing but whole numbers.
        for (unsigned i = 0; i < 2; i++) operands[i] = makeInteger(operands[i].getInt());
        applyOperator(operation, operands);
    } else operands[0] = combine(operation, operands);
}
