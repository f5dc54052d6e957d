#pragma once
#include "value.h"

/* Texts are UTF-8. Positions in them count as in the editor: a character beyond 0xffff counts twice. */

/** Writes a character and answers how many bytes it takes. */
inline int writeCharacter(uint32_t code, char *target) {
    if (code < 0x80) return *target = (char)code, 1;
    const int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
    for (int i = more; i > 0; i--, code >>= 6) target[i] = (char)(0x80 | (code & 0x3f));
    target[0] = (char)((0xff00 >> (more + 1) & 0xff) | code);
    return more + 1;
}

/** How many positions the byte adds that begins here. */
inline uint32_t positionsOf(char byte) { return (byte & 0xc0) == 0x80 ? 0 : (byte & 0xf8) == 0xf0 ? 2 : 1; }

inline uint32_t countPositions(Text text) {
    uint32_t count = 0;
    for (uint32_t i = 0; i < text.length; i++) count += positionsOf(text.start[i]);
    return count;
}

/** The byte at which a position begins; the end for one behind the text. */
inline uint32_t findByte(Text text, uint32_t position) {
    uint32_t byte = 0;
    for (; byte < text.length; byte++) {
        const uint32_t more = positionsOf(text.start[byte]);
        if (more && position == 0) break;
        position -= more < position ? more : position;
    }
    return byte;
}
