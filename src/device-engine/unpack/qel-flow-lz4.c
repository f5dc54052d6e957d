#include "qel-flow-lz4.h"

/* A length of 15 goes on in the bytes that follow, up to the first below 255. */
static bool read_length(const uint8_t **source, const uint8_t *end, uint32_t *length) {
    uint8_t more;
    if (*length != 15) return true;
    do {
        if (*source == end) return false;
        more = *(*source)++;
        *length += more;
    } while (more == 255 && *length < 0x40000000);
    return true;
}

bool qel_flow_unpack(const uint8_t *source, uint32_t source_size, uint8_t *target, uint32_t target_size) {
    const uint8_t *const source_end = source + source_size;
    uint8_t *const start = target;
    uint8_t *const target_end = target + target_size;
    while (source < source_end) {
        const uint8_t token = *source++;
        uint32_t literals = token >> 4;
        uint32_t length = token & 15;
        uint32_t distance;
        if (!read_length(&source, source_end, &literals)) return false;
        if (literals > (uint32_t)(source_end - source) || literals > (uint32_t)(target_end - target)) return false;
        while (literals--) *target++ = *source++;
        /* The last sequence has literals only. */
        if (source == source_end) break;
        if (source_end - source < 2) return false;
        distance = source[0] | (uint32_t)source[1] << 8;
        source += 2;
        if (!read_length(&source, source_end, &length)) return false;
        length += 4;
        if (distance == 0 || distance > (uint32_t)(target - start) || length > (uint32_t)(target_end - target)) return false;
        /* What is copied may overlap with where it goes. */
        for (; length; length--, target++) *target = *(target - distance);
    }
    return target == target_end;
}
