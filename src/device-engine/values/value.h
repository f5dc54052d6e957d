#pragma once
#include "memory.h"

/**
 * The bytes of a text; whoever has it must keep the value that it came from. Small processors keep only those structures in registers that
 * are aligned like numbers of the same size.
 */
struct alignas(8) Text {
    const char *start;
    uint32_t length;
};

/* How functions return a text: small processors would do it through memory, but have numbers in registers. */
#if UINTPTR_MAX > UINT32_MAX
typedef Text ReturnedText;
inline Text pack(Text text) { return text; }
inline Text unpack(Text text) { return text; }
#else
typedef uint64_t ReturnedText;
inline uint64_t pack(Text text) { return (uint64_t)text.length << 32 | (uintptr_t)text.start; }
inline Text unpack(uint64_t text) { return {(const char *)(uintptr_t)text, (uint32_t)(text >> 32)}; }
#endif

struct TextBlock {
    uint32_t references;
    uint32_t length;
    char characters[1];
};

inline bool isMissing(const Value &value) { return value.type <= VALUE_NULL; }
inline bool isInteger(const Value &value) { return value.type == VALUE_INTEGER; }
inline bool isNumber(const Value &value) { return value.type == VALUE_INTEGER || value.type == VALUE_DOUBLE; }
inline bool isText(const Value &value) { return value.type == VALUE_TEXT || value.type == VALUE_LASTING_TEXT; }
inline bool isError(const Value &value) { return value.type == VALUE_ERROR; }

/** Whether the block of such a value has nothing but characters. */
inline bool holdsText(uint8_t type) { return type < VALUE_ARRAY || type == VALUE_BLOB || type == VALUE_ERROR; }

/** The number of a value that is a whole one. */
inline int32_t integerOf(const Value &value) { return (int32_t)value.words[0]; }

inline Value makeInteger(int32_t number) { return Value(VALUE_INTEGER, (uint32_t)number); }
inline Value makeBoolean(bool isTrue) { return Value(VALUE_BOOLEAN, isTrue); }
inline Value makeNull() { return Value(VALUE_NULL); }

template <typename T> inline Value makeValue(uint8_t type, T payload) {
    Value value(type);
    value.set(payload);
    return value;
}

inline uint32_t bitsOf(float number) {
    uint32_t bits;
    memcpy(&bits, &number, sizeof(bits));
    return bits;
}

inline uint64_t bitsOf(double number) {
    uint64_t bits;
    memcpy(&bits, &number, sizeof(bits));
    return bits;
}

/**
 * The whole number in 32 bits, wrapped around like everywhere in flows: 2147483648 becomes -2147483648. Mostly a device has no instructions
 * for doubles, so this works on the bits.
 */
inline int32_t toInt32(double number) {
    const uint64_t bits = bitsOf(number);
    const int shift = (int)(bits >> 52 & 0x7ff) - 1075;
    if (shift > 31 || shift < -52) return 0;
    const uint64_t mantissa = (bits & 0xfffffffffffff) | 0x10000000000000;
    const uint32_t magnitude = (uint32_t)(shift < 0 ? mantissa >> -shift : mantissa << shift);
    return (int32_t)(bits >> 63 ? 0 - magnitude : magnitude);
}

/** A whole number where it fits. */
Value makeNumber(double number) {
    const int32_t whole = toInt32(number);
    return bitsOf((double)whole) == bitsOf(number) ? makeInteger(whole) : makeValue(VALUE_DOUBLE, number);
}

/** A text that stays where it is: a constant of the program or of the image. */
inline Value makeLastingText(const char *text) { return makeValue(VALUE_LASTING_TEXT, text); }

__attribute__((noinline)) inline Value makeEmptyText() { return makeLastingText(""); }

/** What went wrong. Errors are values: whoever needs the value has the error in its place. */
inline Value makeError(const char *message) { return makeValue(VALUE_ERROR, message); }
const char *const NO_MEMORY = "There is no memory left";
__attribute__((noinline)) inline Value outOfMemory() { return makeError(NO_MEMORY); }

template <typename Block> inline Value holdBlock(uint8_t type, Block *block) {
    Value value = makeValue(type, block);
    value.isCounted = true;
    return value;
}

template <typename Block> inline Block *blockOf(const Value &value) { return value.get<Block *>(); }

inline ReturnedText findBytes(const Value &value) {
    if (value.isCounted) {
        const TextBlock *block = blockOf<TextBlock>(value);
        return pack({block->characters, block->length});
    }
    const char *start = value.get<const char *>();
    return pack({start, (uint32_t)strlen(start)});
}

/** The bytes of a text, an error or a blob. */
__attribute__((always_inline)) inline Text textOf(const Value &value) { return unpack(findBytes(value)); }

/** A text of so many bytes, to be filled at `characters`. Without memory for it that is 0, and the value an error. */
inline Value makeText(uint32_t length, char **characters, uint8_t type = VALUE_TEXT) {
    TextBlock *block = length < UINT32_MAX - 64 ? (TextBlock *)allocate(offsetof(TextBlock, characters) + length + 1) : nullptr;
    *characters = block ? block->characters : nullptr;
    if (!block) return outOfMemory();
    block->references = 1;
    block->length = length;
    block->characters[length] = 0;
    return holdBlock(type, block);
}

inline Value copyText(Text text, uint8_t type = VALUE_TEXT) {
    char *characters;
    Value copy = makeText(text.length, &characters, type);
    if (characters) memcpy(characters, text.start, text.length);
    return copy;
}

__attribute__((noinline)) inline Text toTextView(const char *text) { return {text, (uint32_t)strlen(text)}; }

/** One text of several: each "%" of the pattern stands for the next of them. */
Value joinTexts(const char *pattern, const Text *texts, uint8_t type = VALUE_TEXT);

/** An error that names something. */
__attribute__((noinline)) inline Value makeError(const char *pattern, Text name) { return joinTexts(pattern, &name, VALUE_ERROR); }
