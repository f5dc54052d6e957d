/*
 * Random pages and a random user. Writes a sum of all pictures so far, now and then:
 *
 *     random-pages SEED TICKS PIXELS WIDGETS ANEW
 *
 * The picture is drawn in parts of so many pixels. The state buffer has room for so many widgets. With ANEW = 1 everything is drawn in every tick.
 */
#include "qel-gui-lite.h"

#include <stdio.h>
#include <stdlib.h>

#define WIDTH 150
#define HEIGHT 110
#define NUM_PAGES 4
#define NUM_NODES 40
#define NUM_STYLES 24
#define NUM_FONTS 4
#define NUM_GLYPHS 40
#define STATE_WITHOUT_WIDGETS 328

enum { TEXT, BUTTON, RECTANGLE, SWITCH, CONTAINER, SELECT, NUM_KINDS };

typedef union {
    qelgui_widget_t base;
    qelgui_text_t text;
    qelgui_button_t button;
    qelgui_rectangle_t rectangle;
    qelgui_switch_t on_off;
} node_t;

static node_t pages[NUM_PAGES][NUM_NODES];
static uint8_t kinds[NUM_PAGES][NUM_NODES];
/** How many of the following widgets are inside of it. */
static uint8_t sizes[NUM_PAGES][NUM_NODES];

static qelgui_ctx_t ctx;
static int page, next_page;
static uint32_t now;
/** What the user has done so far, which texts and the like depend on. */
static uint32_t state;
static uint32_t num_events;

static uint16_t screen[WIDTH * HEIGHT];
static uint16_t strips[2][WIDTH * HEIGHT];

static uint32_t seed;
static uint32_t below(uint32_t limit)
{
    seed = seed * 1664525 + 1013904223;
    return (seed >> 8) % limit;
}

uint32_t System_getTick(void)
{
    return now;
}

static uint16_t *flush(int x, int y, int w, int h, uint16_t *pixels)
{
    if (x < 0 || y < 0 || w < 1 || h < 1 || x + w > WIDTH || y + h > HEIGHT) abort();
    for (int row = 0; row < h; row++)
        for (int column = 0; column < w; column++) screen[(y + row) * WIDTH + x + column] = pixels[row * w + column];
    return pixels == strips[0] ? strips[1] : strips[0];
}

static void make_widgets(int on, int from, int to, int depth)
{
    for (int i = from; i < to; i += sizes[on][i] + 1) {
        node_t *node = &pages[on][i];
        int kind = depth < 5 ? below(NUM_KINDS) : below(CONTAINER), flags = below(2) ? QELGUI_WIDGET_FLAG_CLICKABLE : 0;
        node->base = (qelgui_widget_t){ flags, (int)below(WIDTH) - 20, (int)below(HEIGHT) - 20, below(90), below(60), below(NUM_STYLES), below(4) ? 0 : 1 + below(30) };
        kinds[on][i] = kind;
        if (kind == TEXT || kind == BUTTON) node->text.text = below(30);
        if (kind == BUTTON) node->button.is_enabled = below(30), node->button.disabled_style = below(NUM_STYLES);
        if (kind == SWITCH) node->on_off.is_checked = below(30);
        if (kind >= CONTAINER) sizes[on][i] = below(to - i);
        make_widgets(on, i + 1, i + 1 + sizes[on][i], depth + 1);
    }
}

static void show_widget(int i)
{
    node_t *node = &pages[page][i];
    int end = i + 1 + sizes[page][i], position = 0;
    switch (kinds[page][i]) {
    case TEXT: qelgui_text(&ctx, &node->text); break;
    case BUTTON: qelgui_button(&ctx, &node->button); break;
    case RECTANGLE: qelgui_rectangle(&ctx, &node->rectangle); break;
    case SWITCH: qelgui_switch(&ctx, &node->on_off); break;
    case CONTAINER:
        qelgui_container_begin(&ctx, &node->rectangle);
        for (int child = i + 1; child < end; child += sizes[page][child] + 1) show_widget(child);
        qelgui_container_end(&ctx, &node->rectangle);
        break;
    default:
        qelgui_select_begin(&ctx, &node->rectangle);
        for (int child = i + 1; child < end; child += sizes[page][child] + 1)
            if (position++ == (int)(state >> 3) % 3) show_widget(child);
        qelgui_select_end(&ctx, &node->rectangle);
    }
}

static const char *get_text(uint16_t prop)
{
    if (prop == 29) return NULL;
    if (prop > 20) return "A constant text, longer than most";
    return String_format(&ctx, "%s%c%.2f", prop & 1 ? String_format(&ctx, "%d ", (int)(state >> prop)) : "", 33 + prop, state / (1.0 + prop));
}

static bool get_bool(uint16_t prop)
{
    return state >> prop & 1;
}

static void on_event(qelgui_event_info_t *event)
{
    num_events++;
    state = state * 33 + event->type + ((const char *)event->widget - (const char *)pages[page]);
    if (event->type == QELGUI_EVENT_CLICKED) next_page = state % NUM_PAGES;
}

static uint8_t pixels[2000];
static qelgui_glyph_data_t glyphs[NUM_GLYPHS];
static const qelgui_glyphs_group_t groups[] = { { 32, 0, 30 }, { 70, 30, 10 }, { 0, 0, 0 } };
static qelgui_font_data_t fonts[NUM_FONTS];
static qelgui_style_t styles[NUM_STYLES];
static qelgui_color_t colors[30];

static uint16_t any_color(void)
{
    return below(6) ? below(30) : QELGUI_TRANSPARENT;
}

static void make_looks(void)
{
    static const qelgui_font_data_t *all_fonts[NUM_FONTS];
    for (size_t i = 0; i < sizeof pixels; i++) pixels[i] = below(256);
    for (int i = 0; i < NUM_GLYPHS; i++) glyphs[i] = (qelgui_glyph_data_t){ 3 + below(7), below(9), below(12), (int)below(4) - 1, (int)below(5) - 3, below(1800) };
    for (int i = 0; i < NUM_FONTS; i++) {
        fonts[i] = (qelgui_font_data_t){ 9, 3, 1 << i, 32, 61, groups, glyphs, pixels };
        all_fonts[i] = &fonts[i];
    }
    for (int i = 0; i < 30; i++) colors[i] = QELGUI_MAKE_COLOR(below(256), below(256), below(256));
    for (int i = 0; i < NUM_STYLES; i++)
        styles[i] = (qelgui_style_t){ below(32), any_color(), any_color(), any_color(), any_color(), below(3), below(3), below(3), below(3),
            any_color(), below(NUM_FONTS + 1), below(3), below(3), below(3), below(3) };
    qelgui_set_colors(&ctx, colors, 30);
    qelgui_set_fonts(&ctx, all_fonts, NUM_FONTS);
    qelgui_set_styles(&ctx, styles, NUM_STYLES);
}

int main(int argc, char **argv)
{
    static uint8_t buffer[1024];
    if (argc != 6) return 1;
    int numbers[5];
    for (int i = 0; i < 5; i++) numbers[i] = atoi(argv[i + 1]);
    seed = numbers[0];
    const qelgui_display_t display = { WIDTH, HEIGHT, strips[0], numbers[2], flush };
    qelgui_set_display(&display);
    /* An odd address has to do. */
    qelgui_set_state_buffer(&ctx, buffer + 1, STATE_WITHOUT_WIDGETS - 1 + 8 * numbers[3]);
    ctx.get_str_prop = get_text;
    ctx.get_bool_prop = get_bool;
    ctx.long_press_time = 400;
    ctx.long_press_repeat_time = 100;
    make_looks();
    for (int i = 0; i < NUM_PAGES; i++) make_widgets(i, 0, NUM_NODES, 0);

    uint32_t sum = 0;
    int x = 0, y = 0;
    bool is_down = false;
    for (int tick = 0; tick < numbers[1]; tick++) {
        now += below(60);
        if (!below(3)) x = below(WIDTH), y = below(HEIGHT);
        if (!below(4)) is_down = !is_down;
        if (numbers[4]) qelgui_refresh(&ctx);
        bool is_touch = !is_down && tick & 64;
        qelgui_pointer_input(&ctx, is_touch ? -1 : x, is_touch ? -1 : y, is_down);
        qelgui_start_page(&ctx, pages[page], page, on_event);
        for (int i = 0; i < NUM_NODES; i += sizes[page][i] + 1) show_widget(i);
        qelgui_end_page(&ctx);
        page = next_page;
        for (int i = 0; i < WIDTH * HEIGHT; i++) sum = (sum ^ screen[i]) * 16777619;
        if (tick % 20 == 19) printf("%d: %08x after %u events\n", tick, (unsigned)sum, (unsigned)num_events);
    }
    return 0;
}
