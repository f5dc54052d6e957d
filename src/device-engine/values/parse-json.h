#pragma once
#include "characters.h"
#include "typed-values.h"

/** Reads a JSON text, behind which stands a 0. What it holds is shared by everybody who gets it. */
struct JsonReader {
    const char *position;
    const char *end;

    /** The next character that is no space. */
    char look() {
        while (*position == ' ' || *position == '\n' || *position == '\r' || *position == '\t') position++;
        return *position;
    }

    bool take(char character) {
        if (look() != character) return false;
        position++;
        return true;
    }

    Value fail() const {
        if (position >= end) return makeError("Unexpected end of JSON input");
        const Text rest = {position, (uint32_t)(end - position)};
        return makeError("Unexpected token '%' in JSON", {position, findByte(rest, 1)});
    }

    Value read(int depth = 0) {
        const char first = look();
        if (depth > GREATEST_DEPTH) return fail();
        if (first == '"') return readText();
        if (first == '[' || first == '{') return readContainer(depth);
        if (takeWord("null")) return makeNull();
        const bool isTrue = takeWord("true");
        if (isTrue || takeWord("false")) return makeBoolean(isTrue);
        const char *digits = position + (*position == '-');
        if (!isDigit(*digits) || (*digits == '0' && isDigit(digits[1]))) return fail();
        while (isDigit(*digits)) digits++;
        if (*digits == '.' && !isDigit(digits[1])) return fail();
        return makeNumber(readNumber(position, &position));
    }

private:
    /** Inline, so that the compiler knows the word's length. */
    __attribute__((always_inline)) bool takeWord(const char *word) {
        const size_t length = strlen(word);
        if (strncmp(position, word, length) != 0) return false;
        position += length;
        return true;
    }

    /** Elements, or names and values by turns, from a row that grows. */
    Value readContainer(int depth) {
        const bool isRecord = *position++ == '{';
        const char last = isRecord ? '}' : ']';
        Value row = makeArray(4);
        if (isError(row)) return row;
        uint32_t count = 0;
        while (!take(last)) {
            if (count && !take(',')) return fail();
            for (int i = 0; i <= isRecord; i++) {
                if (isRecord && i == 0 && look() != '"') return fail();
                if (i == 1 && !take(':')) return fail();
                Value value = read(depth + 1);
                if (isError(value)) return value;
                if (count == blockOf<ArrayBlock>(row)->count && !makeOwn(row, count)) return outOfMemory();
                elementsOf(row)[count++] = static_cast<Value &&>(value);
            }
        }
        setLength(row, count);
        if (isRecord) row = joinFields(elementsOf(row), count);
        return isError(row) ? row : makeJson(row);
    }

    int readHex() {
        int code = 0;
        for (int i = 0; i < 4; i++, position++) {
            if (digitOf(*position) > 15) return -1;
            code = code * 16 + digitOf(*position);
        }
        return code;
    }

    /** Nothing in a text is longer there than here. */
    Value readText() {
        const char *const start = ++position;
        const char *quote = start;
        while (quote < end && *quote != '"') quote += *quote == '\\' ? 2 : 1;
        if (quote >= end) return makeError("Unterminated string in JSON");
        char *first;
        Value text = makeText((uint32_t)(quote - start), &first);
        if (isError(text)) return text;
        char *target = first;
        const char *behindHalf = nullptr;
        int half = 0;
        while (position < quote) {
            if ((uint8_t)*position < 0x20) return fail();
            if (*position != '\\') {
                *target++ = *position++;
                continue;
            }
            const char letter = position[1];
            const char *const found = letter ? strchr(ESCAPES, letter) : nullptr;
            position += 2;
            if (found) *target++ = ESCAPED[found - ESCAPES];
            else {
                int code = letter == 'u' ? readHex() : -1;
                if (code < 0) return fail();
                // The second half of a character takes the place of the first.
                if (code >> 10 == 0xdc00 >> 10 && target == behindHalf) {
                    target -= 3;
                    code += 0x10000 - 0xdc00 + (half << 10);
                }
                half = code - 0xd800;
                target += writeCharacter((uint32_t)code, target);
                if (half >> 10 == 0) behindHalf = target;
            }
        }
        position = quote + 1;
        *target = 0;
        blockOf<TextBlock>(text)->length = (uint32_t)(target - first);
        return text;
    }
};

Value parseJson(Text text) {
    JsonReader reader = {text.start, text.start + text.length};
    Value value = reader.read();
    reader.look();
    if (!isError(value) && reader.position != reader.end) value = reader.fail();
    return value;
}
