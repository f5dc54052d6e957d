#pragma once
#include "decimals.h"

inline double notANumber() { return (double)NAN; }

inline double truncate(double number) {
    const uint64_t bits = bitsOf(number);
    const int fractionBits = 1075 - (int)(bits >> 52 & 0x7ff);
    // Less than 1 leaves its sign.
    const int dropped = fractionBits > 52 ? 63 : fractionBits;
    return dropped > 0 ? doubleOf(bits >> dropped << dropped) : number;
}

inline bool isSpace(char character) { return character == ' ' || (character >= '\t' && character <= '\r'); }
inline bool isDigit(char character) { return character >= '0' && character <= '9'; }

/** What a digit counts; letters go on behind 9. */
inline int digitOf(char character) {
    const char letter = character | 0x20;
    return isDigit(character) ? character - '0' : letter >= 'a' && letter <= 'z' ? letter - 'a' + 10 : 99;
}

/** Reads a whole number to another base, and answers where it ends. */
inline const char *readDigits(const char *position, int base, double &number) {
    for (number = 0; digitOf(*position) < base; position++) number = number * base + digitOf(*position);
    return position;
}

/** Reads a number in decimal notation; `end` stands behind its last character, or at the start when there is none. */
inline double readNumber(const char *start, const char **end) {
    const char *position = start;
    *end = start;
    const bool isNegative = *position == '-';
    if (*position == '-' || *position == '+') position++;
    double number;
    if (strncmp(position, "Infinity", 8) == 0) {
        number = HUGE_VAL;
        *end = position + 8;
    } else {
        uint64_t digits = 0;
        int exponent = 0;
        bool hasMore = false;
        bool isBehindPoint = false;
        bool hasDigits = false;
        for (;; position++) {
            if (*position == '.' && !isBehindPoint) isBehindPoint = true;
            else if (isDigit(*position)) {
                hasDigits = true;
                if (digits < UINT64_MAX / 10 - 1) {
                    digits = digits * 10 + (uint64_t)(*position - '0');
                    exponent -= isBehindPoint;
                } else {
                    hasMore |= *position != '0';
                    exponent += !isBehindPoint;
                }
            } else break;
        }
        if (!hasDigits) return notANumber();
        *end = position;
        if (*position == 'e' || *position == 'E') {
            const char *power = position + 1;
            const bool isPowerNegative = *power == '-';
            if (*power == '-' || *power == '+') power++;
            if (isDigit(*power)) {
                int value = 0;
                for (; isDigit(*power); power++) value = value < 10000 ? value * 10 + (*power - '0') : value;
                exponent += isPowerNegative ? -value : value;
                *end = power;
            }
        }
        number = readDecimal(digits, exponent, hasMore);
    }
    return isNegative ? -number : number;
}

/** The number that a whole text names; an empty one counts as 0. */
inline double readWholeText(Text text) {
    const char *start = text.start;
    const char *end = text.start + text.length;
    while (start < end && isSpace(*start)) start++;
    while (start < end && isSpace(end[-1])) end--;
    if (start == end) return 0;
    const char letter = (char)(end - start > 2 && *start == '0' ? start[1] | 0x20 : 0);
    const int base = letter == 'x' ? 16 : letter == 'o' ? 8 : letter == 'b' ? 2 : 0;
    const char *last;
    double number;
    if (base) last = readDigits(start + 2, base, number);
    else number = readNumber(start, &last);
    return last == end ? number : notANumber();
}

/** Room for every number as text. */
const int NUMBER_LENGTH = 28;

inline int writeInteger(int32_t number, char *target) {
    char digits[12];
    int count = 0;
    uint32_t magnitude = number < 0 ? 0 - (uint32_t)number : (uint32_t)number;
    do digits[count++] = (char)('0' + magnitude % 10);
    while (magnitude /= 10);
    if (number < 0) digits[count++] = '-';
    for (int i = 0; i < count; i++) target[i] = digits[count - 1 - i];
    return count;
}

/** Writes a number as flows show it, such as 0.1, 1e+21 or NaN, and answers how many characters it takes. */
inline int writeNumber(double number, char *target) {
    if (number != number) return memcpy(target, "NaN", 3), 3;
    if (number == 0) return *target = '0', 1;
    char *position = target;
    if (number < 0) {
        *position++ = '-';
        number = -number;
    }
    if (number == HUGE_VAL) return memcpy(position, "Infinity", 8), (int)(position - target) + 8;
    Decimal decimal = findShortestDecimal(number);
    char digits[20];
    int count = 0;
    for (; decimal.digits % 10 == 0; decimal.exponent++) decimal.digits /= 10;
    for (; decimal.digits; decimal.digits /= 10) digits[count++] = (char)('0' + decimal.digits % 10);
    // The number of digits before the point.
    int point = count + decimal.exponent;
    const bool hasPower = point > 21 || point < -5;
    const int power = point - 1;
    if (hasPower) point = 1;
    if (point <= 0) {
        *position++ = '0';
        *position++ = '.';
        for (int i = point; i < 0; i++) *position++ = '0';
    }
    for (int i = 0; i < count; i++) {
        if (i == point && i > 0) *position++ = '.';
        *position++ = digits[count - 1 - i];
    }
    for (int i = count; i < point; i++) *position++ = '0';
    if (hasPower) {
        *position++ = 'e';
        if (power > 0) *position++ = '+';
        position += writeInteger(power, position);
    }
    return (int)(position - target);
}
