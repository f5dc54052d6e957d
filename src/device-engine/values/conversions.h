#pragma once
#include "text-of-value.h"

/* What values count as where another kind is needed: the rules of the expression language. */

inline double toNumber(const Value &value) {
    switch (value.type) {
        case VALUE_INTEGER:
        case VALUE_BOOLEAN:
            return integerOf(value);
        case VALUE_DOUBLE:
        case VALUE_DATE:
            return value.get<double>();
        case VALUE_NULL:
            return 0;
        case VALUE_TEXT:
        case VALUE_LASTING_TEXT:
            return readWholeText(textOf(value));
        default:
            return notANumber();
    }
}

/** Without its fraction; 0 for what is no number. */
inline double toWholeNumber(const Value &value) {
    const double number = toNumber(value);
    return number == number ? truncate(number) + 0.0 : 0;
}

inline bool isTrue(const Value &value) {
    switch (value.type) {
        case VALUE_UNDEFINED:
        case VALUE_NULL:
            return false;
        case VALUE_BOOLEAN:
        case VALUE_INTEGER:
            return value.words[0] != 0;
        case VALUE_DOUBLE:
            return fabs(value.get<double>()) > 0;
        case VALUE_TEXT:
        case VALUE_LASTING_TEXT:
            return textOf(value).length > 0;
        default:
            return true;
    }
}

inline bool areSameTexts(Text left, Text right) { return left.length == right.length && memcmp(left.start, right.start, left.length) == 0; }

/** What counts as a number where it is compared with one. */
inline bool isPlain(const Value &value) { return isNumber(value) || isText(value) || value.type == VALUE_BOOLEAN || value.type == VALUE_DATE; }

/** Where a byte stands among others. As in the editor, characters beyond 0xffff come before the last ones up to there. */
inline int placeOf(char byte) { return (byte & 0xfe) == 0xee ? 0x100 | (byte & 1) : (uint8_t)byte; }

/** -1, 0 or 1. */
__attribute__((noinline)) inline int compareTexts(Text first, Text second) {
    for (uint32_t i = 0; i < first.length && i < second.length; i++)
        if (first.start[i] != second.start[i]) return placeOf(first.start[i]) < placeOf(second.start[i]) ? -1 : 1;
    return first.length == second.length ? 0 : first.length < second.length ? -1 : 1;
}

__attribute__((noinline)) inline bool isNaN(const Value &value) {
    const double number = toNumber(value);
    return number != number;
}

/** Texts by their characters, everything else as numbers; 2 when one isn't a number. */
inline int compareValues(const Value &left, const Value &right) {
    if (isInteger(left) && isInteger(right)) return integerOf(left) < integerOf(right) ? -1 : integerOf(left) != integerOf(right);
    if (isText(left) && isText(right)) return compareTexts(textOf(left), textOf(right));
    const double first = toNumber(left);
    const double second = toNumber(right);
    return first < second ? -1 : first > second ? 1 : first == second ? 0 : 2;
}

/** What can be told apart from outside: equal numbers and texts, and the same container. */
inline bool areSame(const Value &left, const Value &right) {
    if (left.type != right.type && !(isText(left) && isText(right))) return false;
    if (left.type == VALUE_ARRAY && left.arrayLength() != right.arrayLength()) return false;
    if (!isPlain(left)) return isMissing(left) || left.get<void *>() == right.get<void *>();
    const int order = compareValues(left, right);
    return order == 0 || (order == 2 && isNaN(left) && isNaN(right));
}

inline bool areLooselyEqual(const Value &left, const Value &right) {
    if (isMissing(left) || isMissing(right)) return isMissing(left) && isMissing(right);
    return isPlain(left) && isPlain(right) ? compareValues(left, right) == 0 : areSame(left, right);
}
