/*
 * Draws the pages of a QEL-GUI Lite project, and tells what the user does with them. Plain C99, without allocations.
 *
 * The generated code calls most of this. A program has to do four things:
 *
 *     static uint16_t strip[320 * 10];
 *     static uint16_t *flush(int x, int y, int w, int h, uint16_t *pixels) { ...send them to the display...; return strip; }
 *     static const qelgui_display_t display = { 320, 240, strip, sizeof strip / sizeof *strip, flush };
 *
 *     qelgui_set_display(&display);                    before anything else
 *     ui_init();
 *     for (;;) ui_tick(touch_x, touch_y, is_touched);  some 30 times a second or more
 *
 * and to define System_getTick and qelgui_log.
 */
#pragma once

#include <stdarg.h>
#include <stdbool.h>
#include <stddef.h>
#include <stdint.h>

#ifdef __cplusplus
extern "C" {
#endif

/* What the program defines */

/** Milliseconds since any moment. They may begin again at 0 after 2^32. */
uint32_t System_getTick(void);

#define QELGUI_LOG_INFO 0
void qelgui_log(int level, const char *text);

/* The display */

typedef struct {
    uint16_t width, height;
    /** Room for a part of the picture. Ten rows are best; any number will do. */
    uint16_t *pixels;
    uint32_t num_pixels;
    /**
     * Sends a part of the picture: w times h pixels, row by row, each with 5 bits of red (the highest), 6 of green and 5 of blue. Answers where the
     * next part can be drawn: with a second strip, the first one can be on its way meanwhile.
     */
    uint16_t *(*flush)(int x, int y, int w, int h, uint16_t *pixels);
} qelgui_display_t;

void qelgui_set_display(const qelgui_display_t *display);

/* Colours, fonts and styles */

/** 5 bits of red, 6 of green and 5 of blue, with so much room between them that all three can be mixed at once. */
typedef uint32_t qelgui_color_t;
#define QELGUI_MAKE_COLOR(r, g, b) ((uint32_t)(g) >> 2 << 21 | (uint32_t)(r) >> 3 << 11 | (uint32_t)(b) >> 3)

/** In a style, in place of a colour. */
#define QELGUI_TRANSPARENT 65535
/** In a style, in place of a font. */
#define QELGUI_NO_FONT 255

typedef struct {
    int8_t dx;
    uint8_t w, h;
    int8_t x, y;
    uint32_t pixels_index;
} qelgui_glyph_data_t;

/** Glyphs of consecutive characters. A group of the length 0 ends the list. */
typedef struct {
    uint32_t encoding, glyphIndex, length;
} qelgui_glyphs_group_t;

typedef struct {
    uint8_t ascent, descent, bpp;
    uint32_t encodingStart, encodingEnd;
    const qelgui_glyphs_group_t *groups;
    const qelgui_glyph_data_t *glyphs;
    const uint8_t *pixels;
} qelgui_font_data_t;

enum {
    QELGUI_STYLE_FLAG_HORZ_ALIGN_LEFT = 0,
    QELGUI_STYLE_FLAG_HORZ_ALIGN_RIGHT = 1,
    QELGUI_STYLE_FLAG_HORZ_ALIGN_CENTER = 2,
    QELGUI_STYLE_FLAG_VERT_ALIGN_TOP = 0,
    QELGUI_STYLE_FLAG_VERT_ALIGN_BOTTOM = 4,
    QELGUI_STYLE_FLAG_VERT_ALIGN_CENTER = 8,
    QELGUI_STYLE_FLAG_BLINK = 16
};

/** Colours and the font are positions in the tables that are installed. */
typedef struct {
    uint16_t flags;
    uint16_t background_color, color, active_background_color, active_color;
    uint8_t border_size_top, border_size_right, border_size_bottom, border_size_left;
    uint16_t border_color;
    uint8_t font;
    uint8_t padding_top, padding_right, padding_bottom, padding_left;
} qelgui_style_t;

/* Widgets. What can change is not in them: they hold the number of a property, and 0 means visible, enabled, off or empty. */

#define QELGUI_WIDGET_FLAG_CLICKABLE 1

typedef struct {
    uint16_t flags;
    int16_t x, y, w, h;
    uint16_t style;
    uint16_t is_visible;
} qelgui_widget_t;

typedef struct {
    qelgui_widget_t base;
} qelgui_rectangle_t, qelgui_container_t, qelgui_select_t;

typedef struct {
    qelgui_widget_t base;
    uint16_t text;
} qelgui_text_t;

typedef struct {
    qelgui_widget_t base;
    uint16_t text;
    uint16_t is_enabled;
    uint16_t disabled_style;
} qelgui_button_t;

typedef struct {
    qelgui_widget_t base;
    uint16_t is_checked;
} qelgui_switch_t;

/* Events */

typedef enum {
    QELGUI_EVENT_PRESSED,
    QELGUI_EVENT_PRESSING,
    QELGUI_EVENT_PRESS_LOST,
    QELGUI_EVENT_SHORT_CLICKED,
    QELGUI_EVENT_SINGLE_CLICKED,
    QELGUI_EVENT_DOUBLE_CLICKED,
    QELGUI_EVENT_TRIPLE_CLICKED,
    QELGUI_EVENT_LONG_PRESSED,
    QELGUI_EVENT_LONG_PRESSED_REPEAT,
    QELGUI_EVENT_CLICKED,
    QELGUI_EVENT_RELEASED,
    QELGUI_EVENT_HOVER_OVER,
    QELGUI_EVENT_HOVER_LEAVE
} qelgui_event_type_t;

typedef struct {
    const qelgui_widget_t *widget;
    qelgui_event_type_t type;
} qelgui_event_info_t;

typedef void (*qelgui_event_handler_t)(qelgui_event_info_t *event);

/* The context */

/** Of containers inside of each other. */
#define QELGUI_MAX_DEPTH 15

typedef struct {
    /** They answer the same throughout a tick. */
    const char *(*get_str_prop)(uint16_t prop);
    bool (*get_bool_prop)(uint16_t prop);
    int (*get_int_prop)(uint16_t prop);
    /** In milliseconds. */
    uint32_t long_press_time;
    uint32_t long_press_repeat_time;

    /* The rest is the library's own. */
    struct qelgui_state *state;
    const qelgui_color_t *colors;
    const qelgui_font_data_t *const *fonts;
    const qelgui_style_t *styles;
    const char *page;
    uint16_t page_style;
    uint8_t num_fonts;
    uint8_t max_widgets;
    struct {
        int16_t x, y;
    } origins[QELGUI_MAX_DEPTH + 2];
} qelgui_ctx_t;

/** In 1024 bytes there is room for the 87 widgets that a page can show at once. */
void qelgui_set_state_buffer(qelgui_ctx_t *ctx, void *buffer, size_t size);
void qelgui_set_colors(qelgui_ctx_t *ctx, const qelgui_color_t *colors, size_t count);
void qelgui_set_fonts(qelgui_ctx_t *ctx, const qelgui_font_data_t *const *fonts, size_t count);
void qelgui_set_styles(qelgui_ctx_t *ctx, const qelgui_style_t *styles, size_t count);

/** All is drawn anew, as after a change of colours. */
void qelgui_refresh(qelgui_ctx_t *ctx);

/* One tick: the pointer, then a page with its widgets */

/** Only notes where it is. */
void qelgui_pointer_input(qelgui_ctx_t *ctx, int x, int y, bool pressed);
/** Tells the handler what the pointer does with the widgets of the last tick, which are those that the user sees. */
void qelgui_start_page(qelgui_ctx_t *ctx, const void *widgets, int style, qelgui_event_handler_t on_event);
/** Draws what has changed. */
void qelgui_end_page(qelgui_ctx_t *ctx);

void qelgui_text(qelgui_ctx_t *ctx, const qelgui_text_t *widget);
void qelgui_button(qelgui_ctx_t *ctx, const qelgui_button_t *widget);
void qelgui_rectangle(qelgui_ctx_t *ctx, const qelgui_rectangle_t *widget);
void qelgui_switch(qelgui_ctx_t *ctx, const qelgui_switch_t *widget);
void qelgui_container_begin(qelgui_ctx_t *ctx, const qelgui_container_t *widget);
void qelgui_container_end(qelgui_ctx_t *ctx, const qelgui_container_t *widget);
void qelgui_select_begin(qelgui_ctx_t *ctx, const qelgui_select_t *widget);
void qelgui_select_end(qelgui_ctx_t *ctx, const qelgui_select_t *widget);

/* Calculations. Nothing is left of a division by 0. */

static inline int qelgui_divide(int a, int b) { return !b ? 0 : b == -1 ? (int)-(unsigned)a : a / b; }
static inline int qelgui_remainder(int a, int b) { return !b || b == -1 ? 0 : a % b; }
/* Of what is too large for a whole number the last 32 bits are left, and 0 of what is none. */
static inline int qelgui_double_to_int(double a) {
    if (a > -2147483649.0 && a < 2147483648.0) return (int)a;
    /* Beyond that all numbers end with 32 zeros. */
    if (!(a > -2e25 && a < 2e25)) return 0;
    return (int)(uint32_t)(int64_t)(a - (double)(int64_t)(a / 4294967296.0) * 4294967296.0);
}
static inline int qelgui_float_to_int(float a) { return a >= -2147483648.0f && a < 2147483648.0f ? (int)a : qelgui_double_to_int((double)a); }

/* Texts */

/**
 * Like printf, without its lengths such as "l": %d takes an int and %f a double. The text is cut after 127 bytes, and stays until others with
 * 128 bytes were made.
 */
const char *String_format(qelgui_ctx_t *ctx, const char *format, ...);
const char *String_vformat(qelgui_ctx_t *ctx, const char *format, va_list args);

#define QELGUI_LOG(level, text) qelgui_log(level, text)

#ifdef __cplusplus
}
#endif
