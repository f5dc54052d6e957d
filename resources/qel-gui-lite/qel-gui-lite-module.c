/*
 * The library as a WebAssembly module, with which the editor shows pages and runs projects. The host writes the same records into the module's
 * memory that generated code has as constants, and calls the same functions.
 */
#include "qel-gui-lite.h"

#include <string.h>

#define EXPORT(name) __attribute__((export_name("_" #name))) name
#define IMPORT(name) __attribute__((import_module("host"), import_name(#name))) name

const char *IMPORT(getStrProp)(uint32_t prop);
bool IMPORT(getBoolProp)(uint32_t prop);
void IMPORT(onEvent)(const void *widget, uint32_t type);
uint32_t IMPORT(getTick)(void);

static qelgui_ctx_t ctx;
static uint8_t state[1024];

/* Memory: blocks follow each other, as the widgets of a page have to, and go all at once */

extern char __heap_base;
static char *heap_start, *heap_end;

void *EXPORT(allocate)(uint32_t size)
{
    char *block = heap_end;
    heap_end += (size + 7) & ~7u;
    int32_t missing = (int32_t)((uintptr_t)heap_end - (__builtin_wasm_memory_size(0) << 16));
    if (missing > 0) __builtin_wasm_memory_grow(0, (missing + 0xFFFF) >> 16);
    memset(block, 0, size);
    return block;
}

void EXPORT(freeAll)(void)
{
    heap_end = heap_start;
}

/* The display */

#define ROWS 10

static qelgui_display_t display;
static uint32_t *frame;
static bool is_new;

/** A pixel of the display as red, green, blue and opacity. */
static uint32_t spread(uint32_t pixel)
{
    uint32_t r = pixel >> 11, g = pixel >> 5 & 63, b = pixel & 31;
    return (r << 3 | r >> 2) | (g << 2 | g >> 4) << 8 | (b << 3 | b >> 2) << 16 | 0xFF000000;
}

static uint16_t *flush(int x, int y, int w, int h, uint16_t *pixels)
{
    const uint16_t *from = pixels;
    for (uint32_t *row = frame + y * display.width + x; h--; row += display.width)
        for (int column = 0; column < w; column++) row[column] = spread(*from++);
    is_new = true;
    return pixels;
}

uint32_t System_getTick(void) { return getTick(); }
static const char *get_text(uint16_t prop) { return getStrProp(prop); }
static bool get_flag(uint16_t prop) { return getBoolProp(prop); }
static void send_event(qelgui_event_info_t *event) { onEvent(event->widget, event->type); }

/** All memory is free then. */
void EXPORT(initQelGuiLite)(uint32_t width, uint32_t height)
{
    heap_end = &__heap_base;
    frame = allocate(width * height * sizeof *frame);
    display = (qelgui_display_t){ width, height, allocate(width * ROWS * sizeof *display.pixels), width * ROWS, flush };
    heap_start = heap_end;
    qelgui_set_display(&display);
    qelgui_set_state_buffer(&ctx, state, sizeof state);
    ctx.get_str_prop = get_text;
    ctx.get_bool_prop = get_flag;
    ctx.long_press_time = 400;
    ctx.long_press_repeat_time = 100;
}

/** Forgets all of the last page. To be called after its records were written anew. */
void EXPORT(requestRefresh)(void) { qelgui_set_state_buffer(&ctx, state, sizeof state); }
/** Draws everything once more. */
void EXPORT(refresh)(void) { qelgui_refresh(&ctx); }

void *EXPORT(getSyncedBuffer)(void)
{
    bool was_new = is_new;
    is_new = false;
    return was_new ? frame : NULL;
}

void EXPORT(pointerInput)(int x, int y, bool pressed) { qelgui_pointer_input(&ctx, x, y, pressed); }
void EXPORT(startPage)(const void *page, int style) { qelgui_start_page(&ctx, page, style, send_event); }
void EXPORT(endPage)(void) { qelgui_end_page(&ctx); }
void EXPORT(setColors)(const void *colors, uint32_t count) { qelgui_set_colors(&ctx, colors, count); }
void EXPORT(setFonts)(const void *fonts, uint32_t count) { qelgui_set_fonts(&ctx, fonts, count); }
void EXPORT(setStyles)(const void *styles, uint32_t count) { qelgui_set_styles(&ctx, styles, count); }
uint32_t EXPORT(makeColor)(uint32_t r, uint32_t g, uint32_t b) { return QELGUI_MAKE_COLOR(r, g, b); }

void EXPORT(renderTextWidget)(const void *widget) { qelgui_text(&ctx, widget); }
void EXPORT(renderButtonWidget)(const void *widget) { qelgui_button(&ctx, widget); }
void EXPORT(renderRectangleWidget)(const void *widget) { qelgui_rectangle(&ctx, widget); }
void EXPORT(renderSwitchWidget)(const void *widget) { qelgui_switch(&ctx, widget); }
void EXPORT(renderSelectBegin)(const void *widget) { qelgui_select_begin(&ctx, widget); }
void EXPORT(renderSelectEnd)(const void *widget) { qelgui_select_end(&ctx, widget); }
void EXPORT(renderContainerBegin)(const void *widget) { qelgui_container_begin(&ctx, widget); }
void EXPORT(renderContainerEnd)(const void *widget) { qelgui_container_end(&ctx, widget); }

/** The values follow each other, as the compiler passes them to String_format: 4 bytes for an int or a text, 8 for a double, each at a multiple of its size. */
const char *EXPORT(formatText)(const char *format, void *values) { return String_vformat(&ctx, format, values); }
