#pragma once
#include "decimals.h"

inline double notANumber() { return (double)NAN; }

inline double truncate(double number) {
    const uint64_t bits = bitsOf(number);
    const int fractionBits = 1075 - (int)(bits >> 52 & 0x7ff);
    // Less than 1 leaves its sign.
    const int dropped = fractionBits > 52 ? 63 : fractionBits;
    return dropped > 0 ? doubleOf(bits & UINT64_MAX << dropped) : number;
}

/** Without its fraction, from the least to the most; what is no number counts as the least. */
__attribute__((noinline)) inline int32_t limit(double number, int32_t least, int32_t most) {
    if (!(number > least)) return least;
    return number < most ? (int32_t)number : most;
}

inline bool isSpace(char character) { return character == ' ' || (character >= '\t' && character <= '\r'); }
inline const char *skipSpaces(const char *position) {
    while (isSpace(*position)) position++;
    return position;
}
inline bool isDigit(char character) { return character >= '0' && character <= '9'; }
inline bool isLetter(char character) { return (character | 0x20) >= 'a' && (character | 0x20) <= 'z'; }

/** What a digit counts; letters go on behind 9. */
__attribute__((noinline)) inline int digitOf(char character) {
    return isDigit(character) ? character - '0' : isLetter(character) ? (character | 0x20) - 'a' + 10 : 99;
}

/** Reads a whole number to another base, and answers where it ends. */
__attribute__((noinline)) inline const char *readDigits(const char *position, int base, double &number) {
    uint8_t room[GUARD_DIGITS + 12];
    Digits digits(room, 0, 0, GUARD_DIGITS);
    for (; digitOf(*position) < base; position++) digits.multiply((uint32_t)base, (uint32_t)digitOf(*position));
    number = digits.toNumber();
    return position;
}

/** Reads a number in decimal notation; `end` stands behind its last character, or at the start when there is none. */
__attribute__((noinline)) inline double readNumber(const char *start, const char **end) {
    const char *position = start;
    *end = start;
    const bool isNegative = *position == '-';
    if (*position == '-' || *position == '+') position++;
    double number = HUGE_VAL;
    if (strncmp(position, "Infinity", 8) == 0) *end = position + 8;
    else {
        const char *const first = position;
        const char *point = nullptr;
        uint64_t whole = 0;
        for (; isDigit(*position) || (*position == '.' && !point); position++) {
            if (*position == '.') point = position;
            else whole = whole * 10 + (uint64_t)(*position - '0');
        }
        const char *const last = position;
        const long count = last - first - (point != nullptr);
        if (count == 0) return notANumber();
        *end = position;
        int exponent = 0;
        if ((*position | 0x20) == 'e') {
            const bool isPowerNegative = *++position == '-';
            if (*position == '-' || *position == '+') position++;
            for (; isDigit(*position); *end = ++position) exponent = exponent < 10000 ? exponent * 10 + (*position - '0') : exponent;
            if (isPowerNegative) exponent = -exponent;
        }
        if (point) exponent -= (int)(last - point) - 1;
        if (count > 18) {
            uint8_t room[GUARD_DIGITS + 12];
            Digits digits(room, 0, exponent, GUARD_DIGITS);
            for (const char *each = first; each < last; each++)
                if (*each != '.') digits.multiply(10, (uint32_t)(*each - '0'));
            number = digits.toNumber();
        } else number = readDecimal(whole, exponent);
    }
    return isNegative ? -number : number;
}

/** The number that a whole text names; an empty one counts as 0. */
inline double readWholeText(Text text) {
    const char *const start = skipSpaces(text.start);
    const char *end = text.start + text.length;
    if (start == end) return 0;
    while (isSpace(end[-1])) end--;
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

__attribute__((noinline)) inline int writeInteger(int32_t number, char *target) {
    char *position = target;
    if (number < 0) *position++ = '-';
    return (int)(writeWhole(position, number < 0 ? 0 - (uint32_t)number : (uint32_t)number, 1) - target);
}

/** Writes a number as flows show it, such as 0.1, 1e+21 or NaN, and answers how many characters it takes. */
inline int writeNumber(double number, char *target) {
    TextSink sink = {target, 0};
    if (number < 0) sink.add('-');
    number = fabs(number);
    if (!isFinite(number)) sink.add(number == number ? "Infinity" : "NaN");
    else {
        const Decimal decimal = findShortestDecimal(number);
        uint8_t room[20];
        const Digits digits(room, decimal.digits, decimal.exponent, 20);
        int last = digits.exponent;
        while (last < digits.top() && digits.digitAt(last) == 0) last++;
        const bool hasPower = digits.top() > 20 || digits.top() < -6;
        digits.write(sink, 0, hasPower || last < 0 ? last : 0, hasPower);
    }
    return (int)sink.length;
}
