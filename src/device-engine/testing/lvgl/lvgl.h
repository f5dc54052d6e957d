#pragma once
/* What the engine needs of LVGL where its flows are tested alone. */
#include <stdbool.h>
#include <stddef.h>
#include <stdint.h>

#define LVGL_VERSION_MAJOR 9
#define LV_LOG_USER(...)
#define LV_LOG_ERROR(...)

#ifdef __cplusplus
extern "C" {
#endif

typedef struct lv_obj_t lv_obj_t;
typedef struct lv_group_t lv_group_t;
typedef struct lv_event_t lv_event_t;
typedef struct lv_font_t lv_font_t;

void *lv_malloc(size_t size);
void lv_free(void *memory);
uint32_t lv_tick_get(void);

#ifdef __cplusplus
}
#endif
