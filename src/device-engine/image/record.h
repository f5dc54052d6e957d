#pragma once
#include "../values/value.h"

/**
 * A record of the image, read where it stands. References count from the field that holds them. The image begins at a multiple of four
 * and so does every record, but doubles may stand between two multiples of eight.
 */
struct Record {
    const uint8_t *start;

    uint8_t uint8(unsigned offset) const { return start[offset]; }
    uint16_t uint16(unsigned offset) const { return read<uint16_t>(offset); }
    int16_t int16(unsigned offset) const { return read<int16_t>(offset); }
    uint32_t uint32(unsigned offset) const { return read<uint32_t>(offset); }
    int32_t int32(unsigned offset) const { return read<int32_t>(offset); }

    Record at(unsigned offset) const { return {start + offset}; }
    /** What the field refers to. This takes less than a call. */
    __attribute__((always_inline)) Record reference(unsigned offset) const { return {start + offset + int32(offset)}; }
    /** Where a text stands that the field refers to. */
    const char *text(unsigned offset) const { return (const char *)reference(offset).start; }
    const uint16_t *words() const { return (const uint16_t *)(const void *)start; }

    /** Lists have their length, then the reference to a table of references. */
    uint32_t count(unsigned offset) const { return uint32(offset); }
    Record item(unsigned offset, unsigned index) const { return reference(offset + 4).reference(index * 4); }

private:
    template <typename T> T read(unsigned offset) const {
        T value;
        memcpy(&value, __builtin_assume_aligned(start + offset, alignof(T)), sizeof(T));
        return value;
    }
};
