#pragma once
#include "big-number.h"

/* Numbers as decimal digits and back, exactly. The C library would need 16 kB for it. */

/** Up to this one, a double holds the powers of ten exactly. */
const int GREATEST_EXACT_POWER = 22;
const double GREATEST_EXACT_WHOLE = 9007199254740992.0;

inline bool isFinite(double number) { return (bitsOf(number) >> 52 & 0x7ff) != 0x7ff; }

inline double doubleOf(uint64_t bits) {
    double number;
    memcpy(&number, &bits, sizeof(number));
    return number;
}

/** A positive finite number is `mantissa` times two to the power of `exponent`. */
struct BinaryParts {
    uint64_t mantissa;
    int exponent;

    explicit BinaryParts(double number) {
        const uint64_t bits = bitsOf(number);
        const int biased = (int)(bits >> 52 & 0x7ff);
        mantissa = (bits & 0xfffffffffffff) | (biased ? 0x10000000000000 : 0);
        exponent = (biased ? biased : 1) - 1075;
    }
};

/** A whole number times two to the power of another. One factor alone can be too great or too small for a double. */
__attribute__((noinline)) inline double scale(uint64_t number, int power) {
    const int half = power / 2;
    return (double)number * doubleOf((uint64_t)(1023 + half) << 52) * doubleOf((uint64_t)(1023 + power - half) << 52);
}

/** All the digits of a positive finite number, one after the other. */
struct DigitSource {
    /** The first digit counts ten to the power of this. */
    int exponent;

    explicit DigitSource(double number) : exponent(0), rest(0), divisor(1) {
        const BinaryParts parts(number);
        rest = BigNumber(parts.mantissa);
        if (parts.exponent > 0) rest.shiftLeft(parts.exponent);
        else divisor.shiftLeft(-parts.exponent);
        // Begins with an estimate that may be one too small.
        const int power = parts.exponent + 63 - __builtin_clzll(parts.mantissa);
        exponent = (int)((int64_t)power * 1233 >> 12) - 1;
        if (exponent > 0) divisor.multiplyByPowerOf10(exponent);
        else rest.multiplyByPowerOf10(-exponent);
        for (;; exponent++) {
            BigNumber next = divisor;
            next.multiply(10);
            if (rest.compare(next) < 0) return;
            divisor = next;
        }
    }

    int next() {
        int digit = 0;
        for (; rest.compare(divisor) >= 0; digit++) rest.subtract(divisor);
        rest.multiply(10);
        return digit;
    }

    /** Whether what is left is less than half of the last digit, exactly half, or more. */
    int compareRestWithHalf() {
        BigNumber half = divisor;
        half.multiply(5);
        return rest.compare(half);
    }

private:
    BigNumber rest;
    BigNumber divisor;
};

/** The nearest number to `digits` times ten to the power of `exponent`. */
inline double readDecimal(uint64_t digits, int exponent, bool hasMore = false) {
    if (digits == 0) return 0;
    const int places = exponent < 0 ? -exponent : exponent;
    if (!hasMore && digits <= (uint64_t)GREATEST_EXACT_WHOLE && places <= GREATEST_EXACT_POWER) {
        double power = 1;
        for (int i = 0; i < places; i++) power *= 10;
        return exponent < 0 ? (double)digits / power : (double)digits * power;
    }
    if (exponent > 310) return HUGE_VAL;
    if (exponent < -345) return 0;
    BigNumber rest(digits);
    if (hasMore) {
        // One digit more stands for all that follow.
        rest.multiply(10, 1);
        exponent--;
    }
    BigNumber divisor(1);
    if (exponent > 0) rest.multiplyByPowerOf10(exponent);
    else divisor.multiplyByPowerOf10(-exponent);
    // Scaled so that the whole part of the quotient has 53 or 54 bits, or fewer for the smallest numbers.
    int shift = 54 - (rest.countBits() - divisor.countBits());
    if (shift > 1074 + 1) shift = 1074 + 1;
    if (shift > 0) rest.shiftLeft(shift);
    else divisor.shiftLeft(-shift);
    uint64_t quotient = 0;
    int bits = rest.countBits() - divisor.countBits();
    if (bits < 0) bits = 0;
    divisor.shiftLeft(bits);
    for (;; bits--) {
        quotient <<= 1;
        if (rest.compare(divisor) >= 0) {
            rest.subtract(divisor);
            quotient |= 1;
        }
        if (bits == 0) break;
        rest.shiftLeft(1);
    }
    // One bit more tells whether anything is left, so that the conversion rounds as it must.
    return scale(quotient << 1 | (rest.length > 0), -shift - 1);
}

struct Decimal {
    uint64_t digits;
    /** The last digit counts ten to the power of this. */
    int exponent;
};

/** The shortest decimal that means this positive finite number and no other, or no other float. */
Decimal findShortestDecimal(double number, bool isFloat = false) {
    const auto means = [&](double candidate) { return isFloat ? (float)candidate == (float)number : candidate == number; };
    // Nearly all numbers that people meet have few digits, which a multiplication finds. Of a great float not all digits in front of the point count.
    double power = 1;
    for (int places = 0; number >= 1e-7 && places <= GREATEST_EXACT_POWER && !(isFloat && number >= 16777216.0); places++, power *= 10) {
        const double scaled = number * power;
        if (scaled >= 1e15) break;
        const uint64_t whole = (uint64_t)(scaled + 0.5);
        // A division takes long, so it only has the last word.
        const uint64_t tolerance = isFloat ? 1 << 29 : 2;
        const uint64_t distance = bitsOf((double)whole) - bitsOf(scaled) + tolerance;
        if (distance <= 2 * tolerance && means((double)whole / power)) return {whole, -places};
    }
    DigitSource source(number);
    Decimal found = {0, source.exponent + 1};
    for (int count = 1; count <= 17; count++) {
        found.digits = found.digits * 10 + (uint64_t)source.next();
        found.exponent--;
        // So many digits are always told apart, except where the numbers end.
        if (count < (isFloat ? 6 : 15) && number > 2.3e-308) continue;
        const int order = source.compareRestWithHalf();
        // Of two that are equally near it is the even one; of a float the greater one.
        const bool isNearerAbove = order > 0 || (order == 0 && (isFloat || (found.digits & 1)));
        for (int i = 0; i < 2 - isFloat; i++) {
            const uint64_t candidate = found.digits + (uint64_t)(isNearerAbove != (i == 1));
            if (means(readDecimal(candidate, found.exponent))) return {candidate, found.exponent};
        }
    }
    return found;
}

/** The number that a float holds, as the shortest decimal that means the same float: 0.1 stays 0.1. */
inline Value makeFloat(float number) {
    const double wide = number;
    const int32_t whole = toInt32(wide);
    if (!isFinite(wide) || (whole == wide && whole > -16777216 && whole < 16777216)) return makeNumber(wide);
    const Decimal decimal = findShortestDecimal(wide < 0 ? -wide : wide, true);
    const double magnitude = readDecimal(decimal.digits, decimal.exponent);
    return makeNumber(wide < 0 ? -magnitude : magnitude);
}
