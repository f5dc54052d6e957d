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
__attribute__((noinline)) int32_t findText(Text text, Text part, uint32_t from) {
    for (uint32_t i = from; i + part.length <= text.length; i++)
        if (memcmp(text.start + i, part.start, part.length) == 0) return (int32_t)i;
    return -1;
}

/** A position that an argument names, inside the text. */
inline uint32_t findPosition(Text text, const Value &position) { return findByte(text, (uint32_t)limit(toNumber(position), 0, INT32_MAX)); }

__attribute__((noinline)) inline int32_t toPosition(Text text, int32_t byte) { return byte < 0 ? -1 : (int32_t)countPositions({text.start, (uint32_t)byte}); }

int32_t op_String_length(Value *operands, unsigned) { return (int32_t)countPositions(textOf(operands[0])); }

Value op_String_substring(Value *operands, unsigned) {
    const Text text = textOf(operands[0]);
    uint32_t start = findPosition(text, operands[1]);
    uint32_t end = operands[2].type != VALUE_UNDEFINED ? findPosition(text, operands[2]) : text.length;
    if (start > end) {
        const uint32_t other = start;
        start = end;
        end = other;
    }
    return copyText({text.start + start, end - start});
}

int32_t op_String_indexOf(Value *operands, unsigned) {
    const Text text = textOf(operands[0]);
    return toPosition(text, findText(text, textOf(operands[1]), findPosition(text, operands[2])));
}
int32_t op_String_lastIndexOf(Value *operands, unsigned) {
    const Text text = textOf(operands[0]);
    int32_t found = -1;
    for (int32_t next; (next = findText(text, textOf(operands[1]), (uint32_t)found + 1)) >= 0;) found = next;
    return toPosition(text, found);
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
    for (TextParts parts(operands[0], operands[1]); parts.next();) {
        new (FlowMemory{target}) Value(copyText(parts.part));
        if (isError(*target++)) return outOfMemory();
    }
    return list;
}

/** Spaces beyond ASCII; 0x2000 to 0x200a are some too. */
const uint16_t WIDE_SPACES[] = {0xa0, 0x1680, 0x2028, 0x2029, 0x202f, 0x205f, 0x3000, 0xfeff};

inline bool isSpaceCharacter(uint32_t code) {
    for (const uint16_t space : WIDE_SPACES)
        if (code == space) return true;
    return code < 0x80 ? isSpace((char)code) : code >= 0x2000 && code <= 0x200a;
}

Value op_String_trim(Value *operands, unsigned) {
    const Text text = textOf(operands[0]);
    uint32_t start = 0;
    uint32_t end = 0;
    for (uint32_t i = 0, length; i < text.length; i += length) {
        if (isSpaceCharacter(readCharacter(text.start + i, length))) continue;
        if (end == 0) start = i;
        end = i + length;
    }
    return copyText({text.start + start, end - start});
}

/**
 * The alphabets of Europe: where their small letters stand, and how far these are from the great ones. Without a distance great and small ones
 * stand there by turns.
 */
const struct { uint16_t first, last; int16_t distance; } LETTERS[] = {
    {'a', 'z', 32}, {0xe0, 0xf6, 32}, {0xf8, 0xfe, 32}, {0xff, 0xff, -121}, {0x100, 0x12f, 0}, {0x132, 0x137, 0}, {0x139, 0x148, 0}, {0x14a, 0x177, 0},
    {0x179, 0x17e, 0}, {0x3ac, 0x3ac, 38}, {0x3ad, 0x3af, 37}, {0x3b1, 0x3c1, 32}, {0x3c3, 0x3cb, 32}, {0x3c2, 0x3c2, 31}, {0x3cc, 0x3cc, 64}, {0x3cd, 0x3ce, 63},
    {0x430, 0x44f, 32}, {0x450, 0x45f, 80}, {0x460, 0x481, 0}, {0x48a, 0x4bf, 0}, {0x131, 0x131, 232}, {0x218, 0x21b, 0}, {0xb5, 0xb5, -743}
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

inline Value padText(const Value *operands, bool isAtEnd) {
    const Text text = textOf(operands[0]);
    const Text filling = operands[2].type != VALUE_UNDEFINED ? textOf(operands[2]) : Text{" ", 1};
    const int32_t wanted = limit(toNumber(operands[1]), 0, LONGEST_TEXT + 1) - (int32_t)countPositions(text);
    Value padded(operands[0]);
    if (wanted <= 0 || filling.length == 0) return padded;
    // Filling up would come to the same, after a million characters.
    if (text.length + (uint32_t)wanted > LONGEST_TEXT) return outOfMemory();
    for (TextWriter writer(padded); writer.next();) {
        if (isAtEnd) writer.add(text);
        for (int32_t left = wanted; left > 0;) {
            const Text part = {filling.start, findByte(filling, (uint32_t)left)};
            writer.add(part);
            left -= (int32_t)countPositions(part);
        }
        if (!isAtEnd) writer.add(text);
    }
    return padded;
}
Value op_String_padStart(Value *operands, unsigned) { return padText(operands, false); }
Value op_String_padEnd(Value *operands, unsigned) { return padText(operands, true); }

Value op_String_codePointAt(Value *operands, unsigned) {
    const Text text = textOf(operands[0]);
    const uint32_t byte = findPosition(text, operands[1]);
    uint32_t length;
    return byte < text.length && toNumber(operands[1]) >= 0 ? makeInteger((int32_t)readCharacter(text.start + byte, length)) : Value();
}
Value op_String_fromCodePoint(Value *operands, unsigned) {
    const uint32_t code = (uint32_t)limit(toNumber(operands[0]), -1, 0x110000);
    char character[4];
    return copyText({character, (uint32_t)writeCharacter(code <= 0x10ffff ? code : 0xfffd, character)});
}

double op_Number_parseInt(Value *operands, unsigned) {
    const char *position = skipSpaces(operands[0].getString());
    const bool isNegative = *position == '-';
    if (*position == '-' || *position == '+') position++;
    int base = operands[1].getInt();
    const bool isHex = position[0] == '0' && (position[1] | 0x20) == 'x';
    if (base == 0) base = isHex ? 16 : 10;
    if (isHex && base == 16) position += 2;
    if (base < 2 || base > 36) return notANumber();
    double number;
    const bool isEmpty = readDigits(position, base, number) == position;
    return isEmpty ? notANumber() : isNegative ? -number : number;
}
double op_Number_parseFloat(Value *operands, unsigned) {
    const char *end;
    return readNumber(skipSpaces(operands[0].getString()), &end);
}

int32_t op_Blob_length(Value *operands, unsigned) { return (int32_t)textOf(operands[0]).length; }
Value op_Blob_fromString(Value *operands, unsigned) { return copyText(textOf(operands[0]), VALUE_BLOB); }
Value op_Blob_toString(Value *operands, unsigned) {
    operands[0].type = VALUE_TEXT;
    return operands[0];
}
Value op_Blob_toHex(Value *operands, unsigned) {
    const Text bytes = textOf(operands[0]);
    Value text;
    for (TextWriter writer(text); writer.next();) {
        for (uint32_t i = 0; i < bytes.length; i++)
            for (int shift = 4; shift >= 0; shift -= 4) writer.add("0123456789abcdef"[bytes.start[i] >> shift & 15]);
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
