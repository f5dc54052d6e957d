/*
 * Runs the code of a project as a device would. Each line of the input is a tick: the time, the place of the pointer, and whether it is pressed. Writes the
 * logs, and a sum of each new picture.
 */
#include "ui.h"

#include <stdio.h>
#include <stdlib.h>

#ifndef WIDTH
#define WIDTH 128
#define HEIGHT 64
#endif

static uint16_t screen[WIDTH * HEIGHT];
static uint16_t strip[WIDTH * 10];
static uint32_t now;
static bool is_new;

uint32_t System_getTick(void)
{
    return now;
}

void qelgui_log(int level, const char *text)
{
    (void)level;
    printf("%u: %s\n", (unsigned)now, text);
}

static uint16_t *flush(int x, int y, int w, int h, uint16_t *pixels)
{
    for (int row = 0; row < h; row++)
        for (int column = 0; column < w; column++) screen[(y + row) * WIDTH + x + column] = pixels[row * w + column];
    is_new = true;
    return pixels;
}

int main(void)
{
    static const qelgui_display_t display = { WIDTH, HEIGHT, strip, sizeof strip / sizeof *strip, flush };
    int x, y, is_pressed;
    uint32_t last = 0;
    qelgui_set_display(&display);
    ui_init();
    while (scanf("%u %d %d %d", &now, &x, &y, &is_pressed) == 4) {
        ui_tick(x, y, is_pressed);
        if (!is_new) continue;
        is_new = false;
        uint32_t sum = 0;
        for (int i = 0; i < WIDTH * HEIGHT; i++) sum = (sum ^ screen[i]) * 16777619;
        if (sum != last) printf("%u: picture %08x\n", (unsigned)now, (unsigned)sum);
        last = sum;
    }
    return 0;
}
