#pragma once
#include "formats.h"

/* Positions count as in the editor: see values/characters.h. */

/** The character that begins at a byte; `length` is that of its bytes. */
inline uint32_t readCharacter(const char *start, uint32_t &length) {
    const uint8_t first = (uint8_t)*start;
    length = first < 0xc0 ? 1 : first < 0xe0 ? 2 : first < 0xf0 ? 3 : 4;
    uint32_t code = length == 1 ? first : first & (0x7f >> length);
    for (uint32_t i = 1; i < length; i++) {
        if ((start[i] & 0xc0) != 0x80) return length = i, 0xfffd;
        code = code << 6 | (start[i] & 0x3f);
    }
    return code;
}

/** From a byte on; -1 when the part is missing. */
int32_t findText(Text text, Text part, uint32_t from, bool isLast = false) {
    int32_t found = -1;
    for (uint32_t i = from; i + part.length <= text.length; i++) {
        if (memcmp(text.start + i, part.start, part.length) != 0) continue;
        found = (int32_t)i;
        if (!isLast) break;
    }
    return found;
}

/** A position that an argument names, inside the text. */
inline uint32_t findPosition(Text text, const Value &position) { return findByte(text, (uint32_t)limit(toNumber(position), 0, INT32_MAX)); }

__attribute__((noinline)) inline int32_t toPosition(Text text, int32_t byte) { return byte < 0 ? -1 : (int32_t)countPositions({text.start, (uint32_t)byte}); }

int32_t op_String_length(Value *operands, unsigned) { return (int32_t)countPositions(textOf(operands[0])); }

Value op_String_substring(Value *operands, unsigned count) {
    const Text text = textOf(operands[0]);
    uint32_t start = findPosition(text, operands[1]);
    uint32_t end = count > 2 && operands[2].type != VALUE_UNDEFINED ? findPosition(text, operands[2]) : text.length;
    if (start > end) {
        const uint32_t other = start;
        start = end;
        end = other;
    }
    return copyText({text.start + start, end - start});
}

int32_t op_String_indexOf(Value *operands, unsigned count) {
    const Text text = textOf(operands[0]);
    return toPosition(text, findText(text, textOf(operands[1]), count > 2 ? findPosition(text, operands[2]) : 0));
}
int32_t op_String_lastIndexOf(Value *operands, unsigned) {
    const Text text = textOf(operands[0]);
    return toPosition(text, findText(text, textOf(operands[1]), 0, true));
}

inline bool hasPartAt(const Value *operands, bool isAtEnd) {
    const Text text = textOf(operands[0]);
    const Text part = textOf(operands[1]);
    return part.length <= text.length && memcmp(text.start + (isAtEnd ? text.length - part.length : 0), part.start, part.length) == 0;
}
bool op_String_startsWith(Value *operands, unsigned) { return hasPartAt(operands, false); }
bool op_String_endsWith(Value *operands, unsigned) { return hasPartAt(operands, true); }

/** The parts between separators, one after the other. Without a separator, each character is a part. */
struct TextParts {
    Text rest;
    const Text separator;
    Text part;
    bool isLast;

    TextParts(const Value &text, const Value &separator) : rest(textOf(text)), separator(textOf(separator)), part{nullptr, 0}, isLast(false) {}

    bool next() {
        if (isLast || (separator.length == 0 && rest.length == 0)) return false;
        part = rest;
        if (separator.length == 0) readCharacter(rest.start, part.length);
        else {
            const int32_t end = findText(rest, separator, 0);
            isLast = end < 0;
            if (!isLast) part.length = (uint32_t)end;
        }
        const uint32_t taken = part.length + (isLast ? 0 : separator.length);
        rest = {rest.start + taken, rest.length - taken};
        return true;
    }
};

Value op_String_replaceAll(Value *operands, unsigned) {
    Value text;
    for (TextWriter writer(text); writer.next();) {
        bool isFirst = true;
        for (TextParts parts(operands[0], operands[1]); parts.next(); isFirst = false) {
            if (!isFirst) writer.add(textOf(operands[2]));
            writer.add(parts.part);
        }
    }
    return text;
}

Value op_String_split(Value *operands, unsigned) {
    uint32_t count = 0;
    for (TextParts parts(operands[0], operands[1]); parts.next();) count++;
    Value list = makeArray(count);
    if (isError(list)) return list;
    Value *target = elementsOf(list);
    for (TextParts parts(operands[0], operands[1]); parts.next(); target++) {
        *target = copyText(parts.part);
        if (isError(*target)) return *target;
    }
    return list;
}

inline bool isSpaceCharacter(uint32_t code) {
    return code < 0x80 ? isSpace((char)code) : code == 0xa0 || code == 0xfeff || code == 0x1680 || (code >= 0x2000 && code <= 0x200a) || code == 0x2028 || code == 0x2029 || code == 0x202f || code == 0x205f || code == 0x3000;
}

Value op_String_trim(Value *operands, unsigned) {
    const Text text = textOf(operands[0]);
    uint32_t start = text.length;
    uint32_t end = 0;
    for (uint32_t i = 0, length; i < text.length; i += length) {
        if (isSpaceCharacter(readCharacter(text.start + i, length))) continue;
        if (start > i) start = i;
        end = i + length;
    }
    return copyText({text.start + start, start < end ? end - start : 0});
}

/**
 * The alphabets of Europe: where their small letters stand, and how far these are from the great ones. Without a distance great and small ones
 * stand there by turns.
 */
const struct { uint16_t first, last; int16_t distance; } LETTERS[] = {
    {'a', 'z', 32}, {0xe0, 0xf6, 32}, {0xf8, 0xfe, 32}, {0xff, 0xff, -121}, {0x100, 0x12f, 0}, {0x132, 0x137, 0}, {0x139, 0x148, 0}, {0x14a, 0x177, 0},
    {0x179, 0x17e, 0}, {0x3ac, 0x3ac, 38}, {0x3ad, 0x3af, 37}, {0x3b1, 0x3c1, 32}, {0x3c3, 0x3cb, 32}, {0x3cc, 0x3cc, 64}, {0x3cd, 0x3ce, 63},
    {0x430, 0x44f, 32}, {0x450, 0x45f, 80}, {0x460, 0x481, 0}
};

inline uint32_t changeCase(uint32_t code, bool isUpper) {
    for (const auto &letters : LETTERS) {
        const uint32_t distance = (uint32_t)(int32_t)letters.distance;
        const uint32_t place = code + (isUpper ? 0 : distance) - letters.first;
        if (place > (uint32_t)(letters.last - letters.first)) continue;
        if (!distance) return letters.first + (isUpper ? place & ~1u : place | 1);
        return isUpper ? code - distance : code + distance;
    }
    return code;
}

inline Value writeInCase(const Value &value, bool isUpper) {
    const Text text = textOf(value);
    Value changed;
    for (TextWriter writer(changed); writer.next();) {
        for (uint32_t i = 0, length; i < text.length; i += length) {
            const uint32_t code = readCharacter(text.start + i, length);
            char character[4];
            if (isUpper && code == 0xdf) writer.add("SS");
            else writer.add(character, (uint32_t)writeCharacter(changeCase(code, isUpper), character));
        }
    }
    return changed;
}
Value op_String_toUpperCase(Value *operands, unsigned) { return writeInCase(operands[0], true); }
Value op_String_toLowerCase(Value *operands, unsigned) { return writeInCase(operands[0], false); }

inline Value padText(const Value *operands, unsigned count, bool isAtEnd) {
    const Text text = textOf(operands[0]);
    const Text filling = count > 2 && operands[2].type != VALUE_UNDEFINED ? textOf(operands[2]) : Text{" ", 1};
    const int32_t wanted = limit(toNumber(operands[1]), 0, LONGEST_TEXT + 1) - (int32_t)countPositions(text);
    Value padded(operands[0]);
    if (wanted <= 0 || filling.length == 0) return padded;
    // Filling up would come to the same, after a million characters.
    if (text.length + (uint32_t)wanted > LONGEST_TEXT) return outOfMemory();
    for (TextWriter writer(padded); writer.next();) {
        if (isAtEnd) writer.add(text);
        const uint32_t round = countPositions(filling);
        uint32_t left = (uint32_t)wanted;
        for (; left >= round; left -= round) writer.add(filling);
        writer.add(filling.start, findByte(filling, left));
        if (!isAtEnd) writer.add(text);
    }
    return padded;
}
Value op_String_padStart(Value *operands, unsigned count) { return padText(operands, count, false); }
Value op_String_padEnd(Value *operands, unsigned count) { return padText(operands, count, true); }

Value op_String_codePointAt(Value *operands, unsigned) {
    const Text text = textOf(operands[0]);
    const uint32_t byte = findPosition(text, operands[1]);
    uint32_t length;
    return byte < text.length && toNumber(operands[1]) >= 0 ? makeInteger((int32_t)readCharacter(text.start + byte, length)) : Value();
}
Value op_String_fromCodePoint(Value *operands, unsigned) {
    const double code = toNumber(operands[0]);
    char character[4];
    return copyText({character, (uint32_t)writeCharacter(code >= 0 && code <= 0x10ffff ? (uint32_t)code : 0xfffd, character)});
}

double op_Number_parseInt(Value *operands, unsigned count) {
    const char *position = operands[0].getString();
    while (isSpace(*position)) position++;
    const bool isNegative = *position == '-';
    if (*position == '-' || *position == '+') position++;
    int base = count > 1 ? operands[1].getInt() : 0;
    if ((base == 0 || base == 16) && position[0] == '0' && (position[1] | 0x20) == 'x') {
        position += 2;
        base = 16;
    }
    if (base == 0) base = 10;
    if (base < 2 || base > 36) return notANumber();
    double number;
    const bool isEmpty = readDigits(position, base, number) == position;
    return isEmpty ? notANumber() : isNegative ? -number : number;
}
double op_Number_parseFloat(Value *operands, unsigned) {
    const char *position = operands[0].getString();
    while (isSpace(*position)) position++;
    const char *end;
    return readNumber(position, &end);
}

int32_t op_Blob_length(Value *operands, unsigned) { return (int32_t)textOf(operands[0]).length; }
Value op_Blob_fromString(Value *operands, unsigned) { return copyText(textOf(operands[0]), VALUE_BLOB); }
Value op_Blob_toString(Value *operands, unsigned) { return copyText(textOf(operands[0])); }
Value op_Blob_toHex(Value *operands, unsigned) {
    const Text bytes = textOf(operands[0]);
    Value text;
    for (TextWriter writer(text); writer.next();) {
        for (uint32_t i = 0; i < 2 * bytes.length; i++) writer.add("0123456789abcdef"[bytes.start[i / 2] >> (i & 1 ? 0 : 4) & 15]);
    }
    return text;
}

Value op_Crypto_sha256(Value *operands, unsigned) {
    char *digest;
    const Value blob = makeText(32, &digest, VALUE_BLOB);
#if QEL_FOR_LVGL_SHA256_OPTION
    const Text data = textOf(operands[0]);
    if (digest) qel_flow_sha256((const uint8_t *)data.start, data.length, (uint8_t *)digest);
#else
    (void)operands;
#endif
    return blob;
}
