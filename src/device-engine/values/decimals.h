#pragma once
#include "text-sink.h"

/* Numbers as decimal digits and back, exactly. The C library would need 16 kB for it. */

/** Up to this one, 64 bits hold the powers of ten, and a double holds them exactly. */
const int GREATEST_EXACT_POWER = 19;

__attribute__((noinline)) inline bool isFinite(double number) { return (bitsOf(number) >> 52 & 0x7ff) != 0x7ff; }

inline double doubleOf(uint64_t bits) {
    double number;
    memcpy(&number, &bits, sizeof(number));
    return number;
}

/** A positive finite number is `mantissa` times two to the power of `exponent`. */
struct BinaryParts {
    uint64_t mantissa;
    int exponent;

    __attribute__((always_inline)) explicit BinaryParts(double number) {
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

/** Answers where the number ends, which gets zeros in front when it has fewer digits. */
inline char *writeWhole(char *target, uint32_t number, int leastDigits) {
    if (number > 9 || leastDigits > 1) target = writeWhole(target, number / 10, leastDigits - 1);
    *target = (char)('0' + number % 10);
    return target + 1;
}

/** So many digits tell every double apart from what lies exactly between two others, or between two decimals that can stand for it. */
const int GUARD_DIGITS = 50;

/** The digits of a positive number. */
struct Digits {
    /** The last digit comes first, since each carries over to the one before it. */
    uint8_t *digits;
    int count;
    /** The last digit counts ten to the power of this. */
    int exponent;
    /** Beyond so many the last ones are dropped. There is room for 12 more. */
    int most;
    uint32_t base;

    Digits(uint8_t *room, uint64_t whole, int exponent, int most, uint32_t base = 10) : digits(room), count(0), exponent(exponent), most(most), base(base) {
        multiply(1, (uint32_t)(whole >> 28));
        multiply(1 << 28, (uint32_t)whole & ((1 << 28) - 1));
    }

    /** The power of ten that the first digit counts. */
    int top() const { return count ? count + exponent - 1 : 0; }

    unsigned digitAt(int power) const { return (unsigned)(power - exponent) < (unsigned)count ? digits[power - exponent] : 0; }

    /** Times a number of up to 28 bits, and one more that is less. */
    void multiply(uint32_t factor, uint32_t carry) {
        // What lies exactly between two numbers has fewer.
        const int dropped = count > most ? count - most : 0;
        const uint32_t radix = base;
        const int before = count;
        uint8_t *const target = digits;
        int i = 0;
        for (; i < before || carry; i++) {
            if (i < before) carry += target[i] * factor;
            const uint32_t rest = carry / radix;
            if (i >= dropped) target[i - dropped] = (uint8_t)(carry - rest * radix);
            carry = rest;
        }
        count = i - dropped;
        exponent += dropped;
    }

    /** Times two to the power of another number. Half of a number is a tenth of its fivefold. */
    void shift(int power) {
        const bool isLess = power < 0;
        while (power && count) {
            uint32_t factor = 1;
            for (; power && factor < 1 << 25; power += isLess ? 1 : -1) {
                factor *= isLess ? base / 2 : 2;
                exponent -= isLess;
            }
            multiply(factor, 0);
        }
    }

    /** Drops the digits behind the one that counts ten to the power of `last`. What is exactly half goes to the even digit. */
    void round(int last) {
        // Twice the last one that was dropped, and 1 when there was anything behind it.
        unsigned rest = 0;
        for (; exponent < last; exponent++) {
            rest = digitAt(exponent) * 2 + (rest > 0);
            if (count == 0) continue;
            digits++;
            count--;
        }
        multiply(1, rest + (digitAt(last) & 1) > 10);
    }

    /** What stands before the point. It is odd when anything stands behind it. */
    uint64_t toWhole() const {
        uint64_t whole = 0;
        for (int power = top(); power >= 0 || power >= exponent; power--) {
            if (power >= 0) whole = whole * 10 + digitAt(power);
            else whole |= digitAt(power) > 0;
        }
        return whole;
    }

    /** The nearest number. */
    double toNumber() {
        if (top() > 310) return HUGE_VAL;
        // The whole part gets more bits than a double has, or all that the smallest numbers have.
        int power = 59 - (top() * 1701 >> 9);
        if (power > 1076) power = 1076;
        shift(power);
        return scale(toWhole(), -power);
    }

    /**
     * Writes the digits from the one that counts ten to the power of `first`, or from an earlier one, to that which counts `last`. With
     * a power of ten, which gets so many digits at least, one digit stands before the point.
     */
    void write(TextSink &sink, int first, int last, int digitsOfPower) const {
        const int point = digitsOfPower ? top() : 0;
        if (digitsOfPower || first < top()) first = top();
        for (int power = first; power >= last; power--) {
            sink.add("0123456789abcdef"[digitAt(power)]);
            if (power == point && power > last) sink.add('.');
        }
        if (!digitsOfPower) return;
        sink.add('e');
        sink.add(point < 0 ? '-' : '+');
        char text[4];
        sink.add(text, (uint32_t)(writeWhole(text, (uint32_t)(point < 0 ? -point : point), digitsOfPower) - text));
    }
};

/** The nearest number to `whole` times ten to the power of `exponent`. */
__attribute__((noinline)) inline double readDecimal(uint64_t whole, int exponent) {
    const int places = exponent < 0 ? -exponent : exponent;
    if (places <= GREATEST_EXACT_POWER && whole >> 53 == 0) {
        uint64_t power = 1;
        for (int i = 0; i < places; i++) power *= 10;
        return exponent < 0 ? (double)whole / (double)power : (double)whole * (double)power;
    }
    uint8_t room[GUARD_DIGITS + 12];
    return Digits(room, whole, exponent, GUARD_DIGITS).toNumber();
}

struct Decimal {
    uint64_t digits;
    /** The last digit counts ten to the power of this. */
    int exponent;
};

/**
 * Finds the digits of a number with so many behind the point, or with as many as tell it from all others when `places` is -1. What is
 * exactly half goes to the even digit, and of floats to the greater one. Answers 0, or the power of two that is missing when 64 bits have no
 * room for it.
 */
__attribute__((noinline)) int findDecimal(double number, int places, bool isFloat, Decimal &found) {
    BinaryParts parts(number);
    if (isFloat) {
        parts.mantissa >>= 29;
        parts.exponent += 29;
    }
    found = {parts.mantissa, 0};
    // What is left behind the digits, and half the distance to the next number: both count parts of 1.
    int bits = 1 - parts.exponent;
    if (bits <= 0 || bits > 64 || (places >= 0 && (bits < 4 * places || bits > 60 + places))) return parts.exponent;
    const uint64_t one = 1ull << 60;
    uint64_t rest = parts.mantissa * 2;
    uint64_t margin = places < 0;
    uint64_t digits = 0;
    int exponent = 0;
    while (bits != 60 || (rest > margin && one - rest > margin && exponent + places != 0)) {
        uint32_t factor = 2;
        if (bits < 60) bits++;
        else {
            exponent--;
            factor = 10;
            if (bits > 60) {
                factor = 5;
                bits--;
            }
        }
        rest *= factor;
        margin *= factor;
        digits = digits * factor + (rest >> 60);
        rest &= one - 1;
    }
    found = {digits + (rest + (isFloat || (digits & 1)) > one / 2), exponent};
    return 0;
}

/** The shortest decimal that means this positive finite number and no other, or no other float. */
Decimal findShortestDecimal(double number, bool isFloat = false) {
    Decimal found;
    const int shift = findDecimal(number, -1, isFloat, found);
    const uint64_t mantissa = found.digits;
    // A thousand bits make at least 301 digits: so many can't be too many. 17 are enough, also where processors take the smallest numbers for 0.
    for (int count = (63 - __builtin_clzll(mantissa | 1)) * 1233 >> 12; shift && count <= 17; count++) {
        uint8_t room[GUARD_DIGITS + 12];
        Digits digits(room, mantissa, 0, GUARD_DIGITS);
        digits.shift(shift);
        found.exponent = digits.top() - count + 1;
        digits.round(found.exponent);
        digits.exponent -= found.exponent;
        found.digits = digits.toWhole();
        // Beside powers of two the nearest decimal may be too far below, while the next one is near enough.
        for (int i = 0; i < 2 - isFloat; i++, found.digits++) {
            const double candidate = readDecimal(found.digits, found.exponent);
            // Only their bits tell: some processors calculate with more digits than a number has.
            if (isFloat ? bitsOf((float)candidate) == bitsOf((float)number) : bitsOf(candidate) == bitsOf(number)) return found;
        }
    }
    return found;
}

/** The number that a float holds, as the shortest decimal that means the same float: 0.1 stays 0.1. */
inline Value makeFloat(float number) {
    double wide = number;
    if (isFinite(wide)) {
        const Decimal decimal = findShortestDecimal(fabs(wide), true);
        wide = copysign(readDecimal(decimal.digits, decimal.exponent), wide);
    }
    return makeNumber(wide);
}
