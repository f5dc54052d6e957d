// Reads an image as firmware does, by places alone, and prints what it finds.
#include <stdint.h>
#include <stdio.h>
#include <string.h>

extern const uint8_t assets[];

static const uint8_t *body;

static uint32_t u32(uint32_t at) {
    return body[at] | body[at + 1] << 8 | body[at + 2] << 16 | (uint32_t)body[at + 3] << 24;
}

static int i16(uint32_t at) {
    return (int16_t)(body[at] | body[at + 1] << 8);
}

static uint32_t follow(uint32_t at) {
    return at + u32(at);
}

static uint32_t element(uint32_t list, uint32_t index) {
    return follow(follow(list + 4) + 4 * index);
}

int main(void) {
    body = assets + 12;
    printf("%.4s %d, %d x %d\n", (const char *)assets, assets[4], i16(follow(0)), i16(follow(0) + 2));
    for (uint32_t i = 0; i < u32(4); i++) {
        uint32_t page = element(4, i);
        printf("page %d x %d\n", i16(page + 12), i16(page + 14));
    }
    for (uint32_t i = 0; i < u32(28); i++) {
        uint32_t bitmap = element(28, i);
        printf("bitmap %s: %d x %d\n", (const char *)body + follow(bitmap + 8), i16(bitmap), i16(bitmap + 2));
    }
    uint32_t colors = follow(36);
    for (uint32_t i = 0; i < u32(colors); i++) printf("theme %s\n", (const char *)body + follow(element(colors, i)));
    uint32_t flows = follow(56);
    for (uint32_t i = 0; i < u32(flows); i++) printf("flow of %d components\n", (int)u32(element(flows, i)));
    return 0;
}
