/* Compares String_format with the C library's printf for random formats and numbers. Writes what differs. */
#include "qel-gui-lite.h"

#include <stdio.h>
#include <stdlib.h>
#include <string.h>

static uint64_t seed = 88172645463325252;
static uint32_t below(uint32_t limit)
{
    seed = seed * 6364136223846793005 + 1442695040888963407;
    return (uint32_t)(seed >> 33) % limit;
}

uint32_t System_getTick(void)
{
    return 0;
}

/** Many are short decimal numbers or halves, where rounding matters. */
static double any_number(void)
{
    union {
        uint64_t bits;
        double value;
    } any = { (uint64_t)below(0x7FFFFFFF) << 33 | below(0x7FFFFFFF) };
    int whole = (int)below(2000000) - 1000000;
    switch (below(5)) {
    case 0: return any.value;
    case 1: return whole / 1000.0;
    case 2: return (float)(whole / 1000.0);
    case 3: return (float)any.value;
    default: return whole % 1000 / 8.0;
    }
}

int main(void)
{
    static qelgui_ctx_t ctx;
    static uint8_t buffer[1024];
    qelgui_set_state_buffer(&ctx, buffer, sizeof buffer);
    int count = 0;
    for (int i = 0; i < 200000 && count < 20; i++) {
        char format[40] = "%", expected[500];
        for (const char *flag = "-+ 0"; *flag; flag++)
            if (!below(5)) strncat(format, flag, 1);
        if (!below(3)) sprintf(format + strlen(format), "%d", (int)below(40));
        if (below(3)) sprintf(format + strlen(format), ".%d", (int)below(below(4) ? 7 : 20));
        const char *text;
        if (below(8) < 5) {
            double value = any_number();
            strncat(format, "feEgG" + below(5), 1);
            snprintf(expected, sizeof expected, format, value);
            /* Of numbers with more than 39 digits the others are zeros. */
            if (strchr(format, 'f') && (value > 1e38 || value < -1e38)) continue;
            text = String_format(&ctx, format, value);
        } else {
            unsigned value = (unsigned)below(0x7FFFFFFF) * 2 >> below(32);
            strncat(format, "diuxXo" + below(6), 1);
            snprintf(expected, sizeof expected, format, value);
            text = String_format(&ctx, format, value);
        }
        expected[127] = 0;
        if (strcmp(text, expected) && ++count) printf("%s: \"%s\" instead of \"%s\"\n", format, text, expected);
    }

    /* The texts of one expression are there until the last of them is made. */
    for (int i = 0; i < 1000; i++) {
        const char *text = String_format(&ctx, "%s%s", String_format(&ctx, "%030d", i), String_format(&ctx, "%.20s", String_format(&ctx, "%021d", i)));
        char expected[60];
        sprintf(expected, "%030d%020d", i, i / 10);
        if (strcmp(text, expected) && count++ < 20) printf("\"%s\" instead of \"%s\"\n", text, expected);
    }
    return 0;
}
