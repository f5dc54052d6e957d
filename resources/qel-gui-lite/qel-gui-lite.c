#include "qel-gui-lite.h"

#include <string.h>

/*
 * In each tick the widgets of the page are noted, with a sum of all that their look depends on. What differs from the last tick leaves an area to be
 * drawn, and these areas are drawn at the end, part by part, each with all widgets that touch it.
 */

#define NONE 0xFFFF
#define MAX_AREAS 4
#define TEXT_SIZE 128

typedef struct {
    int16_t x, y, w, h;
} area_t;

/** How a widget is drawn, in the bits above its depth. */
enum {
    DEPTH = 15,
    HAS_TEXT = 1 << 4,
    IS_SWITCH = 1 << 5,
    IS_ON = 1 << 6,
    IS_PRESSED = 1 << 7,
    IS_DISABLED = 1 << 8,
    IS_CLICKABLE = 1 << 9,
    IS_TEXT_AWAY = 1 << 10
};

typedef struct {
    /** Where the widget is in the structure of the page: the next ones are always further on. */
    uint16_t place;
    uint16_t look;
    uint32_t text_sum;
} shown_t;

/** No pointers: so it has the same size on every machine. */
struct qelgui_state {
    /** Places of widgets, or NONE. */
    uint16_t pressed, hovered, last_clicked;
    /** The pointer as it is, and whether the last tick saw it pressed. */
    int16_t x, y;
    bool is_down, was_down;
    bool is_long;
    uint8_t clicks;
    /** When the widget was pressed, or its last repeated event. */
    uint32_t press_time;
    uint32_t click_time;

    area_t areas[MAX_AREAS];
    uint8_t num_areas;

    /** While the widgets are noted: how deep in containers, and in how many that are hidden. */
    uint8_t depth;
    uint16_t hidden;
    /** The widgets up to `num_noted` belong to this tick, those from `next_old` to `num_widgets` are left of the last one. */
    uint16_t num_noted, next_old, num_widgets;

    /** The next text begins here. */
    uint16_t text_end;
    char texts[2 * TEXT_SIZE];
    shown_t widgets[];
};

static const qelgui_display_t *display;
/** Where the next part of the picture is drawn. */
static uint16_t *strip;

static bool clip(area_t *area, const area_t *within)
{
    int right = area->x + area->w, bottom = area->y + area->h;
    if (area->x < within->x) area->x = within->x;
    if (area->y < within->y) area->y = within->y;
    if (right > within->x + within->w) right = within->x + within->w;
    if (bottom > within->y + within->h) bottom = within->y + within->h;
    area->w = right - area->x;
    area->h = bottom - area->y;
    return area->w > 0 && area->h > 0;
}

/* Drawing */

/** A part of the picture, and what can be seen there of the widget that is drawn. */
typedef struct {
    area_t area, visible;
    uint16_t *pixels;
} canvas_t;

static void fill(const qelgui_ctx_t *ctx, const canvas_t *canvas, int x, int y, int w, int h, unsigned color)
{
    area_t area = { x, y, w, h };
    if (color == QELGUI_TRANSPARENT || !clip(&area, &canvas->visible)) return;
    qelgui_color_t mixed = ctx->colors[color];
    uint16_t pixel = mixed | mixed >> 16;
    uint16_t *row = canvas->pixels + (area.y - canvas->area.y) * canvas->area.w + area.x - canvas->area.x;
    do {
        uint16_t *at = row, *end = row + area.w;
        do *at++ = pixel;
        while (at < end);
        row += canvas->area.w;
    } while (--area.h);
}

static uint32_t next_character(const char **text)
{
    uint32_t character = (uint8_t)*(*text)++;
    if (character < 0xC0) return character;
    character &= character < 0xE0 ? 0x1F : character < 0xF0 ? 0x0F : 0x07;
    while ((**text & 0xC0) == 0x80) character = character << 6 | (*(*text)++ & 0x3F);
    return character;
}

static const qelgui_glyph_data_t *find_glyph(const qelgui_font_data_t *font, uint32_t encoding)
{
    for (const qelgui_glyphs_group_t *group = font->groups; group->length; group++)
        if (encoding - group->encoding < group->length) return font->glyphs + group->glyphIndex + (encoding - group->encoding);
    return NULL;
}

static void draw_glyph(const canvas_t *canvas, const area_t *visible, const qelgui_font_data_t *font, const qelgui_glyph_data_t *glyph, int x, int y, qelgui_color_t color)
{
    area_t area = { x, y, glyph->w, glyph->h };
    if (!clip(&area, visible)) return;
    unsigned bpp = font->bpp, greatest = (1 << bpp) - 1;
    unsigned row_length = (glyph->w * bpp + 7) >> 3;
    const uint8_t *source = font->pixels + glyph->pixels_index + (area.y - y) * row_length;
    uint16_t *row = canvas->pixels + (area.y - canvas->area.y) * canvas->area.w + area.x - canvas->area.x;
    do {
        unsigned bit = (area.x - x) * bpp;
        for (int column = 0; column < area.w; column++, bit += bpp) {
            unsigned value = source[bit >> 3] >> (8 - bpp - (bit & 7)) & greatest;
            if (!value) continue;
            qelgui_color_t mixed = color;
            if (value < greatest) {
                /* From 0 to 32: the product of a channel then fits between it and the next one. */
                unsigned weight = bpp == 2 ? value * 11 : (value << 5) >> bpp;
                uint32_t under = (row[column] | (uint32_t)row[column] << 16) & 0x07E0F81F;
                mixed = (under + ((color - under) * weight >> 5)) & 0x07E0F81F;
            }
            row[column] = mixed | mixed >> 16;
        }
        source += row_length;
        row += canvas->area.w;
    } while (--area.h);
}

/** Draws one line, and nothing outside of the area. */
static void draw_text(const qelgui_ctx_t *ctx, const canvas_t *canvas, area_t area, const qelgui_style_t *style, const char *text, unsigned color)
{
    area_t visible = area;
    if (style->font >= ctx->num_fonts || color == QELGUI_TRANSPARENT || !clip(&visible, &canvas->visible)) return;
    const qelgui_font_data_t *font = ctx->fonts[style->font];
    const qelgui_glyph_data_t *glyph;

    int left = style->padding_left, top = style->padding_top;
    int free_width = area.w - left - style->padding_right;
    int free_height = area.h - top - style->padding_bottom - font->ascent - font->descent;
    for (const char *at = text; *at;)
        if ((glyph = find_glyph(font, next_character(&at)))) free_width -= glyph->dx;
    if (style->flags & QELGUI_STYLE_FLAG_HORZ_ALIGN_RIGHT) left += free_width;
    /* Who reads begins at the left. */
    else if (style->flags & QELGUI_STYLE_FLAG_HORZ_ALIGN_CENTER && free_width > 0) left += free_width >> 1;
    if (style->flags & QELGUI_STYLE_FLAG_VERT_ALIGN_BOTTOM) top += free_height;
    else if (style->flags & QELGUI_STYLE_FLAG_VERT_ALIGN_CENTER) top += free_height >> 1;

    left += area.x;
    top += area.y + font->ascent;
    while (*text)
        if ((glyph = find_glyph(font, next_character(&text)))) {
            draw_glyph(canvas, &visible, font, glyph, left + glyph->x, top - glyph->y - glyph->h, ctx->colors[color]);
            left += glyph->dx;
        }
}

static const char *get_text(const qelgui_ctx_t *ctx, const qelgui_widget_t *widget)
{
    uint16_t prop = ((const qelgui_text_t *)widget)->text;
    const char *text = prop ? ctx->get_str_prop(prop) : NULL;
    return text ? text : "";
}

/** Draws the ground of a style with all that is on it. Pages have one too, but no widget. */
static void draw_ground(const qelgui_ctx_t *ctx, const canvas_t *canvas, area_t area, const qelgui_style_t *style, unsigned look, const qelgui_widget_t *widget)
{
    bool is_active = look & (IS_PRESSED | IS_ON);
    int top = style->border_size_top, bottom = style->border_size_bottom;
    fill(ctx, canvas, area.x, area.y, area.w, top, style->border_color);
    fill(ctx, canvas, area.x, area.y + area.h - bottom, area.w, bottom, style->border_color);
    area.y += top;
    area.h -= top + bottom;
    int left = style->border_size_left, right = style->border_size_right;
    fill(ctx, canvas, area.x, area.y, left, area.h, style->border_color);
    fill(ctx, canvas, area.x + area.w - right, area.y, right, area.h, style->border_color);
    area.x += left;
    area.w -= left + right;
    fill(ctx, canvas, area.x, area.y, area.w, area.h, is_active ? style->active_background_color : style->background_color);

    if (look & IS_SWITCH) {
        /* The knob takes one half, with a gap around it. */
        int half = area.w >> 1;
        fill(ctx, canvas, area.x + (look & IS_ON ? area.w - half : 0) + 2, area.y + 2, half - 4, area.h - 4, is_active ? style->active_color : style->color);
    }
    if ((look & (HAS_TEXT | IS_TEXT_AWAY)) == HAS_TEXT)
        draw_text(ctx, canvas, area, style, get_text(ctx, widget), is_active ? style->active_color : style->color);
}

/* The widgets of the page */

static const qelgui_widget_t *widget_at(const qelgui_ctx_t *ctx, unsigned place)
{
    return (const qelgui_widget_t *)(ctx->page + place);
}

/** Answers where the widget is, and remembers it for those inside of it. To be called for one widget after the other. */
static area_t locate(qelgui_ctx_t *ctx, const shown_t *shown)
{
    const qelgui_widget_t *widget = widget_at(ctx, shown->place);
    unsigned depth = shown->look & DEPTH;
    area_t area = { ctx->origins[depth].x + widget->x, ctx->origins[depth].y + widget->y, widget->w, widget->h };
    ctx->origins[depth + 1].x = area.x;
    ctx->origins[depth + 1].y = area.y;
    return area;
}

static void draw_widgets(qelgui_ctx_t *ctx, canvas_t *canvas)
{
    const struct qelgui_state *state = ctx->state;
    area_t page = { 0, 0, display->width, display->height };
    const qelgui_style_t *style = ctx->styles + ctx->page_style;
    /* Nothing is behind a page but black. */
    if (style->background_color == QELGUI_TRANSPARENT || style->border_color == QELGUI_TRANSPARENT)
        memset(canvas->pixels, 0, (size_t)canvas->area.w * canvas->area.h * sizeof *canvas->pixels);
    canvas->visible = canvas->area;
    draw_ground(ctx, canvas, page, style, 0, NULL);
    for (const shown_t *shown = state->widgets, *end = shown + state->num_widgets; shown < end; shown++) {
        area_t area = locate(ctx, shown);
        canvas->visible = area;
        if (!clip(&canvas->visible, &canvas->area)) continue;
        const qelgui_widget_t *widget = widget_at(ctx, shown->place);
        style = ctx->styles + (shown->look & IS_DISABLED ? ((const qelgui_button_t *)widget)->disabled_style : widget->style);
        draw_ground(ctx, canvas, area, style, shown->look, widget);
    }
}

/** As many rows at once as there is room for, or a part of one. */
static void draw_area(qelgui_ctx_t *ctx, const area_t *area)
{
    uint32_t room = display->num_pixels;
    int w = (uint32_t)area->w < room ? area->w : (int)room, h = (int)(room / w);
    canvas_t canvas = { .pixels = strip };
    for (int y = 0; y < area->h; y += h)
        for (int x = 0; x < area->w; x += w) {
            area_t part = { area->x + x, area->y + y, w, h };
            clip(&part, area);
            canvas.area = part;
            draw_widgets(ctx, &canvas);
            canvas.pixels = strip = display->flush(part.x, part.y, part.w, part.h, strip);
        }
}

static uint32_t size_of(const area_t *area)
{
    return (uint32_t)area->w * area->h;
}

static area_t join(const area_t *a, const area_t *b)
{
    area_t both = { a->x < b->x ? a->x : b->x, a->y < b->y ? a->y : b->y, 0, 0 };
    int right = a->x + a->w > b->x + b->w ? a->x + a->w : b->x + b->w;
    int bottom = a->y + a->h > b->y + b->h ? a->y + a->h : b->y + b->h;
    both.w = right - both.x;
    both.h = bottom - both.y;
    return both;
}

/** The area is to be drawn. It is joined with another one where that costs nothing, or where there are too many. */
static void add_area(struct qelgui_state *state, area_t area)
{
    if (!display) return;
    area_t all = { 0, 0, display->width, display->height };
    if (!clip(&area, &all)) return;
    for (;;) {
        unsigned best = 0;
        int32_t least = INT32_MAX;
        for (unsigned i = 0; i < state->num_areas; i++) {
            area_t both = join(&area, &state->areas[i]);
            int32_t cost = size_of(&both) - size_of(&area) - size_of(&state->areas[i]);
            if (cost < least) {
                least = cost;
                best = i;
            }
        }
        if (least > 0 && state->num_areas < MAX_AREAS) break;
        /* Larger now, it may touch others. */
        area = join(&area, &state->areas[best]);
        state->areas[best] = state->areas[--state->num_areas];
    }
    state->areas[state->num_areas++] = area;
}

static void add_whole_display(struct qelgui_state *state)
{
    area_t all = { 0, 0, INT16_MAX, INT16_MAX };
    add_area(state, all);
}

/** Widgets of the last tick before this place are gone. */
static void drop_before(qelgui_ctx_t *ctx, unsigned place)
{
    struct qelgui_state *state = ctx->state;
    while (state->next_old < state->num_widgets && state->widgets[state->next_old].place < place) add_area(state, locate(ctx, &state->widgets[state->next_old++]));
}

/** A widget is shown in this tick. */
static void note(qelgui_ctx_t *ctx, const qelgui_widget_t *widget, unsigned look, uint32_t text_sum)
{
    struct qelgui_state *state = ctx->state;
    if (state->num_noted == ctx->max_widgets) return;
    unsigned place = (const char *)widget - ctx->page;
    if (widget->flags & QELGUI_WIDGET_FLAG_CLICKABLE) look |= IS_CLICKABLE;
    if (place == state->pressed) look |= IS_PRESSED;
    shown_t shown = { place, look | state->depth, text_sum };

    drop_before(ctx, place);
    shown_t *old = &state->widgets[state->next_old];
    bool is_known = state->next_old < state->num_widgets && old->place == place;
    area_t area = locate(ctx, &shown);
    if (!is_known || old->look != shown.look || old->text_sum != text_sum) add_area(state, area);
    if (is_known) state->next_old++;
    else if (state->num_noted == state->next_old) {
        /* Those of the last tick have to make room. */
        if (state->num_widgets == ctx->max_widgets) {
            state->num_widgets = state->next_old;
            add_whole_display(state);
        }
        memmove(old + 1, old, (state->num_widgets - state->next_old) * sizeof *old);
        state->next_old++;
        state->num_widgets++;
    }
    state->widgets[state->num_noted++] = shown;
}

static bool is_shown(const qelgui_ctx_t *ctx, const qelgui_widget_t *widget)
{
    return !ctx->state->hidden && (!widget->is_visible || ctx->get_bool_prop(widget->is_visible));
}

static void note_text(qelgui_ctx_t *ctx, const qelgui_widget_t *widget, unsigned style, unsigned look)
{
    uint32_t sum = 0;
    for (const char *text = get_text(ctx, widget); *text; text++) sum = (sum ^ (uint8_t)*text) * 16777619;
    /* Away for half a second, there for half a second. */
    if (ctx->styles[style].flags & QELGUI_STYLE_FLAG_BLINK && System_getTick() & 512) look |= IS_TEXT_AWAY;
    note(ctx, widget, look | HAS_TEXT, sum);
}

void qelgui_text(qelgui_ctx_t *ctx, const qelgui_text_t *widget)
{
    if (is_shown(ctx, &widget->base)) note_text(ctx, &widget->base, widget->base.style, 0);
}

void qelgui_button(qelgui_ctx_t *ctx, const qelgui_button_t *widget)
{
    if (!is_shown(ctx, &widget->base)) return;
    bool is_enabled = !widget->is_enabled || ctx->get_bool_prop(widget->is_enabled);
    note_text(ctx, &widget->base, is_enabled ? widget->base.style : widget->disabled_style, is_enabled ? 0 : IS_DISABLED);
}

void qelgui_rectangle(qelgui_ctx_t *ctx, const qelgui_rectangle_t *widget)
{
    if (is_shown(ctx, &widget->base)) note(ctx, &widget->base, 0, 0);
}

void qelgui_switch(qelgui_ctx_t *ctx, const qelgui_switch_t *widget)
{
    if (!is_shown(ctx, &widget->base)) return;
    bool is_on = widget->is_checked && ctx->get_bool_prop(widget->is_checked);
    note(ctx, &widget->base, IS_SWITCH | (is_on ? IS_ON : 0), 0);
}

void qelgui_container_begin(qelgui_ctx_t *ctx, const qelgui_container_t *widget)
{
    struct qelgui_state *state = ctx->state;
    if (state->depth < QELGUI_MAX_DEPTH && is_shown(ctx, &widget->base)) {
        note(ctx, &widget->base, 0, 0);
        state->depth++;
    } else state->hidden++;
}

void qelgui_container_end(qelgui_ctx_t *ctx, const qelgui_container_t *widget)
{
    (void)widget;
    struct qelgui_state *state = ctx->state;
    if (state->hidden) state->hidden--;
    else state->depth--;
}

void qelgui_select_begin(qelgui_ctx_t *ctx, const qelgui_select_t *widget)
{
    qelgui_container_begin(ctx, widget);
}

void qelgui_select_end(qelgui_ctx_t *ctx, const qelgui_select_t *widget)
{
    qelgui_container_end(ctx, widget);
}

/* The pointer */

void qelgui_pointer_input(qelgui_ctx_t *ctx, int x, int y, bool pressed)
{
    ctx->state->x = x;
    ctx->state->y = y;
    ctx->state->is_down = pressed;
}

/** The uppermost of the widgets that can be clicked. A disabled one covers those below it. */
static unsigned find_target(qelgui_ctx_t *ctx)
{
    const struct qelgui_state *state = ctx->state;
    unsigned target = NONE;
    for (const shown_t *shown = state->widgets, *end = shown + state->num_widgets; shown < end; shown++) {
        area_t area = locate(ctx, shown), point = { state->x, state->y, 1, 1 };
        if (shown->look & IS_CLICKABLE && clip(&point, &area)) target = shown->look & IS_DISABLED ? NONE : shown->place;
    }
    return target;
}

static void send_event(const qelgui_ctx_t *ctx, qelgui_event_handler_t handler, unsigned place, qelgui_event_type_t type)
{
    if (place == NONE || !handler) return;
    qelgui_event_info_t event = { widget_at(ctx, place), type };
    handler(&event);
}

static void send_click(qelgui_ctx_t *ctx, qelgui_event_handler_t handler, unsigned place)
{
    struct qelgui_state *state = ctx->state;
    if (!state->is_long) {
        uint32_t now = System_getTick();
        bool goes_on = place == state->last_clicked && state->clicks < 3 && now - state->click_time <= ctx->long_press_time;
        state->clicks = goes_on ? state->clicks + 1 : 1;
        state->last_clicked = place;
        state->click_time = now;
        send_event(ctx, handler, place, QELGUI_EVENT_SHORT_CLICKED);
        send_event(ctx, handler, place, (qelgui_event_type_t)(QELGUI_EVENT_SHORT_CLICKED + state->clicks));
    }
    send_event(ctx, handler, place, QELGUI_EVENT_CLICKED);
    send_event(ctx, handler, place, QELGUI_EVENT_RELEASED);
}

static void send_press(qelgui_ctx_t *ctx, qelgui_event_handler_t handler, unsigned place)
{
    struct qelgui_state *state = ctx->state;
    uint32_t now = System_getTick();
    send_event(ctx, handler, place, QELGUI_EVENT_PRESSING);
    if (now - state->press_time < (state->is_long ? ctx->long_press_repeat_time : ctx->long_press_time)) return;
    qelgui_event_type_t type = state->is_long ? QELGUI_EVENT_LONG_PRESSED_REPEAT : QELGUI_EVENT_LONG_PRESSED;
    state->is_long = true;
    state->press_time = now;
    send_event(ctx, handler, place, type);
}

static void send_events(qelgui_ctx_t *ctx, qelgui_event_handler_t handler)
{
    struct qelgui_state *state = ctx->state;
    unsigned target = find_target(ctx), left = state->hovered, pressed = state->pressed;
    bool was_down = state->was_down;
    state->was_down = state->is_down;
    if (target != left) {
        state->hovered = target;
        send_event(ctx, handler, left, QELGUI_EVENT_HOVER_LEAVE);
        send_event(ctx, handler, target, QELGUI_EVENT_HOVER_OVER);
    }
    if (state->is_down && !was_down) {
        state->pressed = target;
        state->press_time = System_getTick();
        state->is_long = false;
        send_event(ctx, handler, target, QELGUI_EVENT_PRESSED);
    } else if (pressed == NONE) {
        /* The pointer is up, or was pressed elsewhere. */
    } else if (!state->is_down) {
        /* Touch screens don't tell where a finger was lifted: it was where it was last seen. */
        state->pressed = NONE;
        send_click(ctx, handler, pressed);
    } else if (target == pressed) {
        send_press(ctx, handler, pressed);
    } else {
        state->pressed = NONE;
        send_event(ctx, handler, pressed, QELGUI_EVENT_PRESS_LOST);
    }
}

/* A page */

void qelgui_start_page(qelgui_ctx_t *ctx, const void *widgets, int style, qelgui_event_handler_t on_event)
{
    struct qelgui_state *state = ctx->state;
    if (ctx->page == widgets) send_events(ctx, on_event);
    else {
        ctx->page = widgets;
        state->pressed = state->hovered = state->last_clicked = NONE;
        /* A press that began on another page means nothing here. */
        state->was_down = state->is_down;
        state->num_widgets = 0;
        add_whole_display(state);
    }
    ctx->page_style = style;
    state->depth = 0;
    state->hidden = state->num_noted = state->next_old = 0;
}

void qelgui_end_page(qelgui_ctx_t *ctx)
{
    struct qelgui_state *state = ctx->state;
    drop_before(ctx, NONE);
    state->num_widgets = state->num_noted;
    for (unsigned i = 0; i < state->num_areas; i++) draw_area(ctx, &state->areas[i]);
    state->num_areas = 0;
}

/* Texts */

/** A text that is being made. */
typedef struct {
    struct qelgui_state *state;
    unsigned start, length;
} output_t;

static void put(output_t *output, char character)
{
    char *texts = output->state->texts;
    if (output->length == TEXT_SIZE - 1) return;
    if (output->start + output->length == sizeof output->state->texts - 1) {
        /* Older texts are at the beginning. */
        memmove(texts, texts + output->start, output->length);
        output->start = 0;
    }
    texts[output->start + output->length++] = character;
}

static void put_text(output_t *output, const char *text, unsigned most)
{
    while (text && *text && most--) put(output, *text++);
}

/** Brings the end of the text to its width. The first characters, such as a sign, stay before the zeros. */
static void pad(output_t *output, unsigned from, unsigned width, bool is_left, char filling, unsigned first)
{
    unsigned length = output->length - from;
    if (length >= width) return;
    while (output->length - from < width && output->length < TEXT_SIZE - 1) put(output, ' ');
    if (is_left) return;
    char *text = output->state->texts + output->start + from + first;
    unsigned room = output->length - from - length;
    memmove(text + room, text, length - first);
    memset(text, filling, room);
}

static void put_integer(output_t *output, uint32_t value, unsigned base, unsigned least, const char *names)
{
    uint8_t digits[11];
    unsigned count = 0;
    for (; value; value /= base) digits[count++] = value % base;
    for (; least > count; least--) put(output, '0');
    while (count) put(output, names[digits[--count]]);
}

#define MAX_DIGITS 40

/** 0.123 times 10 to the power of the exponent, for the digits 1, 2 and 3. */
typedef struct {
    int count, exponent;
    uint8_t digits[MAX_DIGITS];
} decimal_t;

/**
 * The exact digits of a positive number, calculated with integers alone: on small processors that is much less code. The last digit only tells
 * whether anything follows.
 */
static void get_digits(decimal_t *number, uint64_t bits)
{
    uint16_t parts[70] = { 0 };
    int power = (int)(bits >> 52);
    uint64_t mantissa = bits & (((uint64_t)1 << 52) - 1);
    if (power) mantissa |= (uint64_t)1 << 52;
    else power = 1;
    power -= 1075;
    /* The parts below this one are the fraction. */
    int point = power < 0 ? (15 - power) >> 4 : 0;
    int shift = power + (point << 4), low = shift >> 4, top = low + 5;
    shift &= 15;
    for (int i = 0; i < 4; i++) parts[low + i] = (uint16_t)(mantissa << shift >> (i << 4));
    parts[low + 4] = (uint16_t)(mantissa >> 32 >> (32 - shift));

    uint8_t *digits = number->digits;
    int start = MAX_DIGITS;
    number->exponent = 0;
    for (;;) {
        while (top > point && !parts[top - 1]) top--;
        if (top <= point) break;
        uint32_t rest = 0;
        for (int i = top; i-- > point;) {
            rest = rest << 16 | parts[i];
            parts[i] = (uint16_t)(rest / 10);
            rest %= 10;
        }
        if (!start) {
            bool is_more = digits[MAX_DIGITS - 1];
            memmove(digits + 1, digits, MAX_DIGITS - 1);
            if (is_more) digits[MAX_DIGITS - 1] |= 1;
            start = 1;
        }
        digits[--start] = rest;
        number->exponent++;
    }
    int count = MAX_DIGITS - start;
    memmove(digits, digits + start, count);

    for (low = 0;;) {
        while (low < point && !parts[low]) low++;
        if (low >= point) break;
        if (count == MAX_DIGITS) {
            digits[MAX_DIGITS - 1] |= 1;
            break;
        }
        uint32_t carry = 0;
        for (int i = low; i < point; i++) {
            carry += parts[i] * 10u;
            parts[i] = (uint16_t)carry;
            carry >>= 16;
        }
        if (carry || count) digits[count++] = carry;
        else number->exponent--;
    }
    if (!count) number->exponent = 1;
    number->count = count;
}

/** Of two that are as near, the even one. */
static void round_digits(decimal_t *number, int count)
{
    uint8_t *digits = number->digits;
    if (count >= number->count) return;
    if (count < 0) {
        number->count = 0;
        return;
    }
    bool is_more = digits[count] > 5;
    if (digits[count] == 5) {
        is_more = count && digits[count - 1] & 1;
        for (int i = count + 1; i < number->count; i++) is_more |= digits[i] != 0;
    }
    if (is_more) {
        while (count && digits[count - 1] == 9) count--;
        if (count) digits[count - 1]++;
        else {
            digits[count++] = 1;
            number->exponent++;
        }
    }
    number->count = count;
}

/** Writes the digits with a point somewhere. */
static void put_digits(output_t *output, const decimal_t *number, int point, int precision)
{
    for (int i = point > 0 ? 0 : point - 1; i < point + precision; i++) {
        if (i == point) put(output, '.');
        put(output, i < 0 || i >= number->count ? '0' : '0' + number->digits[i]);
    }
}

static void put_number(output_t *output, uint64_t bits, char letter, int precision)
{
    decimal_t number;
    char kind = letter | 32;
    get_digits(&number, bits);
    if (precision < 0) precision = 6;
    if (kind == 'g') {
        if (!precision) precision = 1;
        round_digits(&number, precision);
        while (number.count && !number.digits[number.count - 1]) number.count--;
        bool is_plain = number.exponent > -4 && number.exponent <= precision;
        kind = is_plain ? 'f' : 'e';
        precision = number.count - (is_plain ? number.exponent : 1);
        if (precision < 0) precision = 0;
    } else round_digits(&number, precision + (kind == 'f' ? number.exponent : 1));
    if (kind == 'f') {
        put_digits(output, &number, number.exponent, precision);
        return;
    }
    put_digits(output, &number, 1, precision);
    int exponent = number.exponent - 1;
    put(output, letter & 32 ? 'e' : 'E');
    put(output, exponent < 0 ? '-' : '+');
    put_integer(output, exponent < 0 ? -exponent : exponent, 10, 2, "0123456789");
}

/** What stands between "%" and the letter. */
typedef struct {
    bool is_left, has_prefix;
    /** Before positive numbers; 0: none. */
    char sign;
    char filling;
    /** A precision of -1: none is given. */
    int width, precision;
} conversion_t;

static int read_count(const char **format)
{
    int count = 0;
    for (; **format >= '0' && **format <= '9'; ++*format) count = (count * 10 + **format - '0') & 0xFFF;
    return count;
}

static conversion_t read_conversion(const char **format)
{
    conversion_t conversion = { false, false, 0, ' ', 0, -1 };
    for (;; ++*format) {
        if (**format == '-') conversion.is_left = true;
        else if (**format == '0') conversion.filling = '0';
        else if (**format == '#') conversion.has_prefix = true;
        else if (**format == '+') conversion.sign = '+';
        else if (**format == ' ') conversion.sign = conversion.sign ? conversion.sign : ' ';
        else break;
    }
    conversion.width = read_count(format);
    if (**format == '.') {
        ++*format;
        conversion.precision = read_count(format);
    }
    return conversion;
}

/** Both answer how many characters stand before the zeros that fill up the width. */
static unsigned put_int(output_t *output, conversion_t *conversion, char letter, uint32_t value)
{
    unsigned from = output->length, base = letter == 'o' ? 8 : (letter | 32) == 'x' ? 16 : 10;
    if (letter == 'd' || letter == 'i') {
        bool is_negative = value >> 31;
        if (is_negative) value = -value;
        if (is_negative || conversion->sign) put(output, is_negative ? '-' : conversion->sign);
    } else if (conversion->has_prefix && value && base == 16) {
        put(output, '0');
        put(output, letter);
    }
    unsigned first = output->length - from;
    if (conversion->precision >= 0) conversion->filling = ' ';
    put_integer(output, value, base, conversion->precision < 0 ? 1 : conversion->precision, letter == 'X' ? "0123456789ABCDEF" : "0123456789abcdef");
    return first;
}

static unsigned put_double(output_t *output, conversion_t *conversion, char letter, double value)
{
    uint64_t bits;
    memcpy(&bits, &value, sizeof bits);
    char sign = bits >> 63 ? '-' : conversion->sign;
    if (sign) put(output, sign);
    bits = bits << 1 >> 1;
    if (bits >> 52 == 0x7FF) {
        conversion->filling = ' ';
        /* In capitals if the letter is one. */
        for (const char *text = bits << 12 ? "nan" : "inf"; *text; text++) put(output, *text & (letter | 0xDF));
    } else put_number(output, bits, letter, conversion->precision);
    return sign != 0;
}

const char *String_vformat(qelgui_ctx_t *ctx, const char *format, va_list args)
{
    output_t output = { ctx->state, ctx->state->text_end % sizeof ctx->state->texts, 0 };
    while (*format) {
        if (*format != '%') {
            put(&output, *format++);
            continue;
        }
        format++;
        conversion_t conversion = read_conversion(&format);
        char letter = *format;
        unsigned from = output.length, first = 0;
        switch (letter) {
        case 0: continue;
        case 'd': case 'i': case 'u': case 'x': case 'X': case 'o':
            first = put_int(&output, &conversion, letter, va_arg(args, unsigned));
            break;
        case 'f': case 'F': case 'e': case 'E': case 'g': case 'G':
            first = put_double(&output, &conversion, letter, va_arg(args, double));
            break;
        case 's':
            put_text(&output, va_arg(args, const char *), conversion.precision);
            break;
        case 'c':
            letter = (char)va_arg(args, int);
            /* fallthrough */
        default: put(&output, letter);
        }
        format++;
        pad(&output, from, conversion.width, conversion.is_left, conversion.filling, conversion.filling == '0' ? first : 0);
    }
    output.state->texts[output.start + output.length] = 0;
    output.state->text_end = output.start + output.length + 1;
    return output.state->texts + output.start;
}

const char *String_format(qelgui_ctx_t *ctx, const char *format, ...)
{
    va_list args;
    va_start(args, format);
    const char *text = String_vformat(ctx, format, args);
    va_end(args);
    return text;
}

/* Installing */

void qelgui_set_display(const qelgui_display_t *new_display)
{
    display = new_display;
    strip = display->pixels;
}

void qelgui_set_state_buffer(qelgui_ctx_t *ctx, void *buffer, size_t size)
{
    /* An array of bytes may begin anywhere. */
    size_t gap = -(uintptr_t)buffer & 3;
    size_t room = (size - gap - offsetof(struct qelgui_state, widgets)) / sizeof(shown_t);
    memset(buffer, 0, size);
    ctx->state = (struct qelgui_state *)((char *)buffer + gap);
    ctx->max_widgets = room < UINT8_MAX ? room : UINT8_MAX;
    ctx->page = NULL;
}

void qelgui_set_colors(qelgui_ctx_t *ctx, const qelgui_color_t *colors, size_t count)
{
    (void)count;
    ctx->colors = colors;
}

void qelgui_set_fonts(qelgui_ctx_t *ctx, const qelgui_font_data_t *const *fonts, size_t count)
{
    ctx->fonts = fonts;
    ctx->num_fonts = count;
}

void qelgui_set_styles(qelgui_ctx_t *ctx, const qelgui_style_t *styles, size_t count)
{
    (void)count;
    ctx->styles = styles;
}

void qelgui_refresh(qelgui_ctx_t *ctx)
{
    add_whole_display(ctx->state);
}
