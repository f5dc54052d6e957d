#pragma once
#include "value.h"

/** Takes a text piece by piece: first it only counts, then it writes into what was reserved. */
struct TextSink {
    char *target;
    uint32_t length;

    void add(const char *start, uint32_t count) {
        if (target) memcpy(target + length, start, count);
        length += count;
    }
    void add(const char *text) { add(text, (uint32_t)strlen(text)); }
    void add(Text text) { add(text.start, text.length); }
    void add(char character) { add(&character, 1); }

    /** Puts a character so many times before what stands at a place. */
    void insert(uint32_t place, char character, int count) {
        if (count <= 0) return;
        if (target) {
            memmove(target + place + count, target + place, length - place);
            memset(target + place, character, (size_t)count);
        }
        length += (uint32_t)count;
    }
};
