#ifndef LVGL_H
#define LVGL_H
/*
 * What LVGL's own headers declare, as far as code of this project can need it, for the version that LVGL names: 90202 is 9.2.2. So a
 * compiler says the same as with LVGL itself. Settings: 64 bits, colours of 32 bits, all fonts and widgets on.
 */
#if LVGL > 90500
#error "What this version of LVGL declares isn't written down here yet"
#endif
#include <stdint.h>
#include <stddef.h>
#include <stdbool.h>
#include <inttypes.h>
#include <limits.h>
#include <stdarg.h>
#if LVGL < 90202
#include <string.h>
#endif
#ifdef __cplusplus
extern "C" {
#endif

#if LVGL < 90202
struct _lv_timer_t; struct _lv_anim_t; struct _lv_anim_timeline_t; struct _lv_font_t; struct _lv_color_filter_dsc_t; struct _lv_obj_t; struct
    _lv_draw_label_hint_t; struct _lv_draw_ctx_t; struct _lv_disp_draw_buf_t; struct _lv_disp_drv_t; struct _lv_disp_t; struct _lv_indev_drv_t; struct
    _lv_indev_t; struct _lv_obj_class_t; struct _lv_event_t; struct _lv_group_t; struct _lv_event_dsc_t; struct _lv_theme_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_timer_t; struct lv_anim_t; struct lv_anim_timeline_t; struct lv_font_t; struct lv_color_filter_dsc_t; struct lv_draw_label_hint_t; struct
    lv_indev_t; struct lv_obj_class_t; struct lv_event_t; struct lv_hit_test_info_t; struct lv_group_t; struct lv_obj_t; struct lv_theme_t; struct
    lv_arc_t; struct lv_label_t; struct lv_bar_t; struct lv_slider_t; struct lv_dropdown_t; struct lv_roller_t; struct lv_textarea_t; struct
    lv_chart_series_t; struct lv_chart_cursor_t; struct lv_tabview_t; struct lv_led_t; struct lv_span_t; struct lv_display_t; struct lv_layer_t; struct
    lv_draw_task_t; struct lv_event_dsc_t; struct lv_obj_style_t; struct lv_obj_spec_attr_t; struct lv_image_t; struct lv_bar_anim_t; struct
    lv_scale_section_t; struct lv_observer_t; struct lv_matrix_t; struct lv_draw_buf_handlers_t; struct lv_draw_buf_t; union lv_anim_path_para_t; struct
    lv_cache_entry_t;
#endif
#if LVGL >= 90300
struct _lv_timer_t; struct _lv_anim_t; union _lv_anim_path_para_t; struct _lv_anim_timeline_t; struct _lv_font_t; struct _lv_color_filter_dsc_t;
    struct _lv_obj_t; struct _lv_draw_label_hint_t; struct _lv_indev_t; struct _lv_obj_class_t; struct _lv_event_t; struct _lv_hit_test_info_t; struct
    _lv_group_t; struct _lv_event_dsc_t; struct _lv_theme_t; struct _lv_arc_t; struct _lv_label_t; struct _lv_bar_t; struct _lv_slider_t; struct
    _lv_dropdown_t; struct _lv_roller_t; struct _lv_textarea_t; struct _lv_chart_series_t; struct _lv_chart_cursor_t; struct _lv_tabview_t; struct
    _lv_led_t; struct _lv_span_t; struct _lv_display_t; struct _lv_layer_t; struct _lv_draw_task_t; struct _lv_obj_style_t; struct _lv_obj_spec_attr_t;
    struct _lv_image_t; struct _lv_bar_anim_t; struct _lv_scale_section_t; struct _lv_observer_t; struct _lv_matrix_t; struct _lv_draw_buf_handlers_t;
    struct _lv_draw_buf_t; struct _lv_array_t; struct _lv_cache_entry_t; struct _lv_font_class_t; struct _lv_font_info_t; struct _lv_span_coords_t;
#endif
#if LVGL >= 90400
struct _lv_subject_increment_dsc_t;
#endif
#if LVGL >= 90500
struct _lv_subject_t;
#endif

#if LVGL < 90202
typedef struct _lv_timer_t lv_timer_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_timer_t lv_timer_t;
#endif
#if LVGL >= 90300
typedef struct _lv_timer_t lv_timer_t;
#endif
#if LVGL < 90202
typedef struct _lv_anim_t lv_anim_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_anim_t lv_anim_t;
#endif
#if LVGL >= 90300
typedef struct _lv_anim_t lv_anim_t;
#endif
#if LVGL < 90202
typedef struct _lv_anim_timeline_t lv_anim_timeline_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_anim_timeline_t lv_anim_timeline_t;
#endif
#if LVGL >= 90300
typedef struct _lv_anim_timeline_t lv_anim_timeline_t;
#endif
#if LVGL < 90202
typedef struct _lv_font_t lv_font_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_font_t lv_font_t;
#endif
#if LVGL >= 90300
typedef struct _lv_font_t lv_font_t;
#endif
#if LVGL < 90202
typedef struct _lv_color_filter_dsc_t lv_color_filter_dsc_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_color_filter_dsc_t lv_color_filter_dsc_t;
#endif
#if LVGL >= 90300
typedef struct _lv_color_filter_dsc_t lv_color_filter_dsc_t;
#endif
#if LVGL < 90202
typedef struct _lv_draw_label_hint_t lv_draw_label_hint_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_draw_label_hint_t lv_draw_label_hint_t;
#endif
#if LVGL >= 90300
typedef struct _lv_draw_label_hint_t lv_draw_label_hint_t;
#endif
#if LVGL < 90202
typedef struct _lv_draw_ctx_t lv_draw_ctx_t;
typedef struct _lv_disp_draw_buf_t lv_disp_draw_buf_t;
typedef struct _lv_disp_drv_t lv_disp_drv_t;
typedef struct _lv_indev_drv_t lv_indev_drv_t;
typedef struct _lv_indev_t lv_indev_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_indev_t lv_indev_t;
#endif
#if LVGL >= 90300
typedef struct _lv_indev_t lv_indev_t;
#endif
#if LVGL < 90202
typedef struct _lv_obj_class_t lv_obj_class_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_obj_class_t lv_obj_class_t;
#endif
#if LVGL >= 90300
typedef struct _lv_obj_class_t lv_obj_class_t;
#endif
#if LVGL < 90202
typedef struct _lv_event_t lv_event_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_event_t lv_event_t;
#endif
#if LVGL >= 90300
typedef struct _lv_event_t lv_event_t;
#endif
#if LVGL < 90202
typedef struct _lv_group_t lv_group_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_group_t lv_group_t;
#endif
#if LVGL >= 90300
typedef struct _lv_group_t lv_group_t;
#endif
#if LVGL < 90202
typedef struct _lv_obj_t lv_obj_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_obj_t lv_obj_t;
#endif
#if LVGL >= 90300
typedef struct _lv_obj_t lv_obj_t;
#endif
#if LVGL < 90202
typedef struct _lv_theme_t lv_theme_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_theme_t lv_theme_t;
#endif
#if LVGL >= 90300
typedef struct _lv_theme_t lv_theme_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_display_t lv_display_t;
#endif
#if LVGL >= 90300
typedef struct _lv_display_t lv_display_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_layer_t lv_layer_t;
#endif
#if LVGL >= 90300
typedef struct _lv_layer_t lv_layer_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_draw_task_t lv_draw_task_t;
#endif
#if LVGL >= 90300
typedef struct _lv_draw_task_t lv_draw_task_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_event_dsc_t lv_event_dsc_t;
#endif
#if LVGL >= 90300
typedef struct _lv_event_dsc_t lv_event_dsc_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_obj_style_t lv_obj_style_t;
#endif
#if LVGL >= 90300
typedef struct _lv_obj_style_t lv_obj_style_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_obj_spec_attr_t lv_obj_spec_attr_t;
#endif
#if LVGL >= 90300
typedef struct _lv_obj_spec_attr_t lv_obj_spec_attr_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_image_t lv_image_t;
#endif
#if LVGL >= 90300
typedef struct _lv_image_t lv_image_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_bar_anim_t lv_bar_anim_t;
#endif
#if LVGL >= 90300
typedef struct _lv_bar_anim_t lv_bar_anim_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_scale_section_t lv_scale_section_t;
#endif
#if LVGL >= 90300
typedef struct _lv_scale_section_t lv_scale_section_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_observer_t lv_observer_t;
#endif
#if LVGL >= 90300
typedef struct _lv_observer_t lv_observer_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_matrix_t lv_matrix_t;
#endif
#if LVGL >= 90300
typedef struct _lv_matrix_t lv_matrix_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_draw_buf_handlers_t lv_draw_buf_handlers_t;
#endif
#if LVGL >= 90300
typedef struct _lv_draw_buf_handlers_t lv_draw_buf_handlers_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_draw_buf_t lv_draw_buf_t;
#endif
#if LVGL >= 90300
typedef struct _lv_draw_buf_t lv_draw_buf_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_cache_entry_t lv_cache_entry_t;
#endif
#if LVGL >= 90300
typedef struct _lv_cache_entry_t lv_cache_entry_t;
typedef struct _lv_font_class_t lv_font_class_t;
typedef struct _lv_font_info_t lv_font_info_t;
typedef struct _lv_span_coords_t lv_span_coords_t;
#endif
#if LVGL >= 90400
typedef struct _lv_subject_increment_dsc_t lv_subject_increment_dsc_t;
#endif
#if LVGL < 90202
enum { LV_RES_INV, LV_RES_OK };
#endif
#if LVGL >= 90202
typedef enum { LV_RESULT_INVALID, LV_RESULT_OK } lv_result_t;
#endif
#if LVGL < 90202
typedef uint8_t lv_res_t;
#endif
#if LVGL >= 90202
typedef lv_result_t lv_res_t;
#endif
#if LVGL < 90202
typedef void (*lv_timer_cb_t)(struct _lv_timer_t *);
#endif
#if LVGL >= 90202
typedef void (*lv_timer_cb_t)(lv_timer_t *);
#endif
#if LVGL < 90202
struct _lv_timer_t { uint32_t period; uint32_t last_run; lv_timer_cb_t timer_cb; void *user_data; int32_t repeat_count; uint32_t paused:1; };
typedef struct { uint32_t total_size; uint32_t free_cnt; uint32_t free_size; uint32_t free_biggest_size; uint32_t used_cnt; uint32_t max_used; uint8_t
    used_pct; uint8_t frag_pct; } lv_mem_monitor_t;
#endif
#if LVGL >= 90202
typedef struct { size_t total_size; size_t free_cnt; size_t free_size; size_t free_biggest_size; size_t used_cnt; size_t max_used; uint8_t used_pct;
    uint8_t frag_pct; } lv_mem_monitor_t;
#endif
typedef void (*lv_async_cb_t)(void *);
#if LVGL < 90300
typedef enum { LV_ANIM_OFF, LV_ANIM_ON } lv_anim_enable_t;
#endif
#if LVGL >= 90300
typedef bool lv_anim_enable_t;
#endif
#if LVGL < 90202
typedef int32_t (*lv_anim_path_cb_t)(const struct _lv_anim_t *);
#endif
#if LVGL >= 90202
typedef int32_t (*lv_anim_path_cb_t)(const lv_anim_t *);
#endif
typedef void (*lv_anim_exec_xcb_t)(void *, int32_t);
#if LVGL < 90202
typedef void (*lv_anim_custom_exec_cb_t)(struct _lv_anim_t *, int32_t);
#endif
#if LVGL >= 90202
typedef void (*lv_anim_custom_exec_cb_t)(lv_anim_t *, int32_t);
typedef void (*lv_anim_completed_cb_t)(lv_anim_t *);
#endif
#if LVGL < 90202
typedef void (*lv_anim_ready_cb_t)(struct _lv_anim_t *);
#endif
#if LVGL >= 90202
typedef lv_anim_completed_cb_t lv_anim_ready_cb_t;
#endif
#if LVGL < 90202
typedef void (*lv_anim_start_cb_t)(struct _lv_anim_t *);
#endif
#if LVGL >= 90202
typedef void (*lv_anim_start_cb_t)(lv_anim_t *);
#endif
#if LVGL < 90202
typedef int32_t (*lv_anim_get_value_cb_t)(struct _lv_anim_t *);
#endif
#if LVGL >= 90202
typedef int32_t (*lv_anim_get_value_cb_t)(lv_anim_t *);
#endif
#if LVGL < 90202
typedef void (*lv_anim_deleted_cb_t)(struct _lv_anim_t *);
#endif
#if LVGL >= 90202
typedef void (*lv_anim_deleted_cb_t)(lv_anim_t *);
typedef struct { int16_t x1; int16_t y1; int16_t x2; int16_t y2; } lv_anim_bezier3_para_t;
#endif
#if LVGL >= 90300
union _lv_anim_path_para_t { lv_anim_bezier3_para_t bezier3; };
#endif
#if LVGL < 90202
struct _lv_anim_t { void *var; lv_anim_exec_xcb_t exec_cb; lv_anim_start_cb_t start_cb; lv_anim_ready_cb_t ready_cb; lv_anim_deleted_cb_t deleted_cb;
    lv_anim_get_value_cb_t get_value_cb; void *user_data; lv_anim_path_cb_t path_cb; int32_t start_value; int32_t current_value; int32_t end_value;
    int32_t time; int32_t act_time; uint32_t playback_delay; uint32_t playback_time; uint32_t repeat_delay; uint16_t repeat_cnt; uint8_t early_apply:1;
    uint8_t playback_now:1; uint8_t run_round:1; uint8_t start_cb_called:1; };
#endif
#if LVGL >= 90300
struct _lv_anim_t { void *var; lv_anim_exec_xcb_t exec_cb; lv_anim_custom_exec_cb_t custom_exec_cb; lv_anim_start_cb_t start_cb;
    lv_anim_completed_cb_t completed_cb; lv_anim_deleted_cb_t deleted_cb; lv_anim_get_value_cb_t get_value_cb; void *user_data; lv_anim_path_cb_t path_cb;
    int32_t start_value; int32_t current_value; int32_t end_value; int32_t duration; int32_t act_time; uint32_t reverse_delay; uint32_t reverse_duration;
    uint32_t repeat_delay; uint32_t repeat_cnt; union _lv_anim_path_para_t parameter; uint32_t last_timer_run; uint32_t pause_time; uint32_t
    pause_duration; uint8_t is_paused:1; uint8_t reverse_play_in_progress:1; uint8_t run_round:1; uint8_t start_cb_called:1; uint8_t early_apply:1; };
#endif
#if LVGL < 90202
typedef int16_t lv_coord_t;
#endif
#if LVGL >= 90202
typedef int32_t lv_coord_t;
#endif
#if LVGL < 90202
typedef struct { lv_coord_t x; lv_coord_t y; } lv_point_t;
#endif
#if LVGL >= 90202
typedef struct { int32_t x; int32_t y; } lv_point_t;
#endif
#if LVGL < 90202
typedef struct { lv_coord_t x1; lv_coord_t y1; lv_coord_t x2; lv_coord_t y2; } lv_area_t;
#endif
#if LVGL >= 90202
typedef struct { int32_t x1; int32_t y1; int32_t x2; int32_t y2; } lv_area_t;
#endif
#if LVGL < 90202
enum { LV_ALIGN_DEFAULT, LV_ALIGN_TOP_LEFT, LV_ALIGN_TOP_MID, LV_ALIGN_TOP_RIGHT, LV_ALIGN_BOTTOM_LEFT, LV_ALIGN_BOTTOM_MID, LV_ALIGN_BOTTOM_RIGHT,
    LV_ALIGN_LEFT_MID, LV_ALIGN_RIGHT_MID, LV_ALIGN_CENTER, LV_ALIGN_OUT_TOP_LEFT, LV_ALIGN_OUT_TOP_MID, LV_ALIGN_OUT_TOP_RIGHT, LV_ALIGN_OUT_BOTTOM_LEFT,
    LV_ALIGN_OUT_BOTTOM_MID, LV_ALIGN_OUT_BOTTOM_RIGHT, LV_ALIGN_OUT_LEFT_TOP, LV_ALIGN_OUT_LEFT_MID, LV_ALIGN_OUT_LEFT_BOTTOM, LV_ALIGN_OUT_RIGHT_TOP,
    LV_ALIGN_OUT_RIGHT_MID, LV_ALIGN_OUT_RIGHT_BOTTOM };
typedef uint8_t lv_align_t;
#endif
#if LVGL >= 90202
typedef enum { LV_ALIGN_DEFAULT, LV_ALIGN_TOP_LEFT, LV_ALIGN_TOP_MID, LV_ALIGN_TOP_RIGHT, LV_ALIGN_BOTTOM_LEFT, LV_ALIGN_BOTTOM_MID,
    LV_ALIGN_BOTTOM_RIGHT, LV_ALIGN_LEFT_MID, LV_ALIGN_RIGHT_MID, LV_ALIGN_CENTER, LV_ALIGN_OUT_TOP_LEFT, LV_ALIGN_OUT_TOP_MID, LV_ALIGN_OUT_TOP_RIGHT,
    LV_ALIGN_OUT_BOTTOM_LEFT, LV_ALIGN_OUT_BOTTOM_MID, LV_ALIGN_OUT_BOTTOM_RIGHT, LV_ALIGN_OUT_LEFT_TOP, LV_ALIGN_OUT_LEFT_MID, LV_ALIGN_OUT_LEFT_BOTTOM,
    LV_ALIGN_OUT_RIGHT_TOP, LV_ALIGN_OUT_RIGHT_MID, LV_ALIGN_OUT_RIGHT_BOTTOM } lv_align_t;
#endif
#if LVGL < 90202
enum { LV_DIR_NONE, LV_DIR_LEFT, LV_DIR_RIGHT, LV_DIR_TOP = 4, LV_DIR_BOTTOM = 8, LV_DIR_HOR = 3, LV_DIR_VER = 12, LV_DIR_ALL = 15 };
typedef uint8_t lv_dir_t;
#endif
#if LVGL >= 90202
typedef enum { LV_DIR_NONE, LV_DIR_LEFT, LV_DIR_RIGHT, LV_DIR_TOP = 4, LV_DIR_BOTTOM = 8, LV_DIR_HOR = 3, LV_DIR_VER = 12, LV_DIR_ALL = 15 } lv_dir_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef enum { LV_FONT_GLYPH_FORMAT_NONE, LV_FONT_GLYPH_FORMAT_A1, LV_FONT_GLYPH_FORMAT_A2, LV_FONT_GLYPH_FORMAT_A4 = 4, LV_FONT_GLYPH_FORMAT_A8 = 8,
    LV_FONT_GLYPH_FORMAT_IMAGE, LV_FONT_GLYPH_FORMAT_VECTOR, LV_FONT_GLYPH_FORMAT_SVG, LV_FONT_GLYPH_FORMAT_CUSTOM = 255 } lv_font_glyph_format_t;
#endif
#if LVGL >= 90300
typedef enum { LV_FONT_GLYPH_FORMAT_NONE, LV_FONT_GLYPH_FORMAT_A1, LV_FONT_GLYPH_FORMAT_A2, LV_FONT_GLYPH_FORMAT_A4 = 4, LV_FONT_GLYPH_FORMAT_A8 = 8,
    LV_FONT_GLYPH_FORMAT_CUSTOM = 255, LV_FONT_GLYPH_FORMAT_A3 = 3, LV_FONT_GLYPH_FORMAT_IMAGE = 25, LV_FONT_GLYPH_FORMAT_VECTOR, LV_FONT_GLYPH_FORMAT_SVG
    } lv_font_glyph_format_t;
#endif
#if LVGL < 90202
typedef struct { const struct _lv_font_t *resolved_font; uint16_t adv_w; uint16_t box_w; uint16_t box_h; int16_t ofs_x; int16_t ofs_y; uint8_t bpp:4;
    uint8_t is_placeholder:1; } lv_font_glyph_dsc_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct { const lv_font_t *resolved_font; uint16_t adv_w; uint16_t box_w; uint16_t box_h; int16_t ofs_x; int16_t ofs_y; lv_font_glyph_format_t
    format; uint8_t is_placeholder:1; union { uint32_t index; const void *src; } gid; lv_cache_entry_t *entry; } lv_font_glyph_dsc_t;
#endif
#if LVGL >= 90300
typedef struct { const lv_font_t *resolved_font; uint16_t adv_w; uint16_t box_w; uint16_t box_h; int16_t ofs_x; int16_t ofs_y; uint16_t stride;
    lv_font_glyph_format_t format; uint8_t is_placeholder:1; uint8_t req_raw_bitmap:1; int32_t outline_stroke_width; union { uint32_t index; const void
    *src; } gid; lv_cache_entry_t *entry; } lv_font_glyph_dsc_t;
#endif
#if LVGL < 90202
enum { LV_FONT_SUBPX_NONE, LV_FONT_SUBPX_HOR, LV_FONT_SUBPX_VER, LV_FONT_SUBPX_BOTH };
typedef uint8_t lv_font_subpx_t;
#endif
#if LVGL >= 90202
typedef enum { LV_FONT_SUBPX_NONE, LV_FONT_SUBPX_HOR, LV_FONT_SUBPX_VER, LV_FONT_SUBPX_BOTH } lv_font_subpx_t;
#endif
#if LVGL < 90202
struct _lv_font_t { bool (*get_glyph_dsc)(const struct _lv_font_t *, lv_font_glyph_dsc_t *, uint32_t, uint32_t); const uint8_t
    *(*get_glyph_bitmap)(const struct _lv_font_t *, uint32_t); lv_coord_t line_height; lv_coord_t base_line; uint8_t subpx:2; int8_t underline_position;
    int8_t underline_thickness; const void *dsc; const struct _lv_font_t *fallback; void *user_data; };
#endif
#if LVGL >= 90300
struct _lv_font_t { bool (*get_glyph_dsc)(const lv_font_t *, lv_font_glyph_dsc_t *, uint32_t, uint32_t); const void
    *(*get_glyph_bitmap)(lv_font_glyph_dsc_t *, lv_draw_buf_t *); void (*release_glyph)(const lv_font_t *, lv_font_glyph_dsc_t *); int32_t line_height;
    int32_t base_line; uint8_t subpx:2; uint8_t kerning:1; uint8_t static_bitmap:1; int8_t underline_position; int8_t underline_thickness; const void
    *dsc; const lv_font_t *fallback; void *user_data; };
#endif
#if LVGL < 90400
enum { LV_OPA_TRANSP, LV_OPA_0 = 0, LV_OPA_10 = 25, LV_OPA_20 = 51, LV_OPA_30 = 76, LV_OPA_40 = 102, LV_OPA_50 = 127, LV_OPA_60 = 153, LV_OPA_70 =
    178, LV_OPA_80 = 204, LV_OPA_90 = 229, LV_OPA_100 = 255, LV_OPA_COVER = 255 };
#endif
#if LVGL < 90202
typedef union { struct { uint8_t blue; uint8_t green; uint8_t red; uint8_t alpha; } ch; uint32_t full; } lv_color32_t;
#endif
#if LVGL >= 90202
typedef struct { uint8_t blue; uint8_t green; uint8_t red; uint8_t alpha; } lv_color32_t;
#endif
#if LVGL < 90202
typedef lv_color32_t lv_color_t;
#endif
#if LVGL >= 90202
typedef struct { uint8_t blue; uint8_t green; uint8_t red; } lv_color_t;
#endif
typedef struct { uint16_t h; uint8_t s; uint8_t v; } lv_color_hsv_t;
typedef uint8_t lv_opa_t;
#if LVGL < 90202
typedef enum { LV_PALETTE_RED, LV_PALETTE_PINK, LV_PALETTE_PURPLE, LV_PALETTE_DEEP_PURPLE, LV_PALETTE_INDIGO, LV_PALETTE_BLUE, LV_PALETTE_LIGHT_BLUE,
    LV_PALETTE_CYAN, LV_PALETTE_TEAL, LV_PALETTE_GREEN, LV_PALETTE_LIGHT_GREEN, LV_PALETTE_LIME, LV_PALETTE_YELLOW, LV_PALETTE_AMBER, LV_PALETTE_ORANGE,
    LV_PALETTE_DEEP_ORANGE, LV_PALETTE_BROWN, LV_PALETTE_BLUE_GREY, LV_PALETTE_GREY, _LV_PALETTE_LAST, LV_PALETTE_NONE = 255 } lv_palette_t;
#endif
#if LVGL >= 90202
typedef enum { LV_PALETTE_RED, LV_PALETTE_PINK, LV_PALETTE_PURPLE, LV_PALETTE_DEEP_PURPLE, LV_PALETTE_INDIGO, LV_PALETTE_BLUE, LV_PALETTE_LIGHT_BLUE,
    LV_PALETTE_CYAN, LV_PALETTE_TEAL, LV_PALETTE_GREEN, LV_PALETTE_LIGHT_GREEN, LV_PALETTE_LIME, LV_PALETTE_YELLOW, LV_PALETTE_AMBER, LV_PALETTE_ORANGE,
    LV_PALETTE_DEEP_ORANGE, LV_PALETTE_BROWN, LV_PALETTE_BLUE_GREY, LV_PALETTE_GREY, LV_PALETTE_LAST, LV_PALETTE_NONE = 255 } lv_palette_t;
#endif
#if LVGL < 90202
enum { LV_TEXT_FLAG_NONE, LV_TEXT_FLAG_RECOLOR, LV_TEXT_FLAG_EXPAND, LV_TEXT_FLAG_FIT = 4 };
typedef uint8_t lv_text_flag_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef enum { LV_TEXT_FLAG_NONE, LV_TEXT_FLAG_EXPAND, LV_TEXT_FLAG_FIT, LV_TEXT_FLAG_BREAK_ALL = 4 } lv_text_flag_t;
#endif
#if LVGL >= 90300
typedef enum { LV_TEXT_FLAG_NONE, LV_TEXT_FLAG_EXPAND, LV_TEXT_FLAG_FIT, LV_TEXT_FLAG_BREAK_ALL = 4, LV_TEXT_FLAG_RECOLOR = 8 } lv_text_flag_t;
#endif
#if LVGL < 90202
enum { LV_TEXT_ALIGN_AUTO, LV_TEXT_ALIGN_LEFT, LV_TEXT_ALIGN_CENTER, LV_TEXT_ALIGN_RIGHT };
typedef uint8_t lv_text_align_t;
#endif
#if LVGL >= 90202
typedef enum { LV_TEXT_ALIGN_AUTO, LV_TEXT_ALIGN_LEFT, LV_TEXT_ALIGN_CENTER, LV_TEXT_ALIGN_RIGHT } lv_text_align_t;
#endif
#if LVGL < 90202
enum { LV_BASE_DIR_LTR, LV_BASE_DIR_RTL, LV_BASE_DIR_AUTO, LV_BASE_DIR_NEUTRAL = 32, LV_BASE_DIR_WEAK };
typedef uint8_t lv_base_dir_t;
#endif
#if LVGL >= 90202
typedef enum { LV_BASE_DIR_LTR, LV_BASE_DIR_RTL, LV_BASE_DIR_AUTO, LV_BASE_DIR_NEUTRAL = 32, LV_BASE_DIR_WEAK } lv_base_dir_t;
#endif
#if LVGL < 90202
enum { LV_BLEND_MODE_NORMAL, LV_BLEND_MODE_ADDITIVE, LV_BLEND_MODE_SUBTRACTIVE, LV_BLEND_MODE_MULTIPLY, LV_BLEND_MODE_REPLACE };
typedef uint8_t lv_blend_mode_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef enum { LV_BLEND_MODE_NORMAL, LV_BLEND_MODE_ADDITIVE, LV_BLEND_MODE_SUBTRACTIVE, LV_BLEND_MODE_MULTIPLY } lv_blend_mode_t;
#endif
#if LVGL >= 90300
typedef enum { LV_BLEND_MODE_NORMAL, LV_BLEND_MODE_ADDITIVE, LV_BLEND_MODE_SUBTRACTIVE, LV_BLEND_MODE_MULTIPLY, LV_BLEND_MODE_DIFFERENCE } lv_blend_mode_t;
#endif
#if LVGL < 90202
enum { LV_TEXT_DECOR_NONE, LV_TEXT_DECOR_UNDERLINE, LV_TEXT_DECOR_STRIKETHROUGH };
typedef uint8_t lv_text_decor_t;
#endif
#if LVGL >= 90202
typedef enum { LV_TEXT_DECOR_NONE, LV_TEXT_DECOR_UNDERLINE, LV_TEXT_DECOR_STRIKETHROUGH } lv_text_decor_t;
#endif
#if LVGL < 90202
enum { LV_BORDER_SIDE_NONE, LV_BORDER_SIDE_BOTTOM, LV_BORDER_SIDE_TOP, LV_BORDER_SIDE_LEFT = 4, LV_BORDER_SIDE_RIGHT = 8, LV_BORDER_SIDE_FULL = 15,
    LV_BORDER_SIDE_INTERNAL };
typedef uint8_t lv_border_side_t;
#endif
#if LVGL >= 90202
typedef enum { LV_BORDER_SIDE_NONE, LV_BORDER_SIDE_BOTTOM, LV_BORDER_SIDE_TOP, LV_BORDER_SIDE_LEFT = 4, LV_BORDER_SIDE_RIGHT = 8, LV_BORDER_SIDE_FULL
    = 15, LV_BORDER_SIDE_INTERNAL } lv_border_side_t;
#endif
#if LVGL < 90202
enum { LV_GRAD_DIR_NONE, LV_GRAD_DIR_VER, LV_GRAD_DIR_HOR };
typedef uint8_t lv_grad_dir_t;
#endif
#if LVGL >= 90202
typedef enum { LV_GRAD_DIR_NONE, LV_GRAD_DIR_VER, LV_GRAD_DIR_HOR, LV_GRAD_DIR_LINEAR, LV_GRAD_DIR_RADIAL, LV_GRAD_DIR_CONICAL } lv_grad_dir_t;
#endif
#if LVGL < 90202
enum { LV_DITHER_NONE, LV_DITHER_ORDERED, LV_DITHER_ERR_DIFF };
typedef uint8_t lv_dither_mode_t;
typedef struct { lv_color_t color; uint8_t frac; } lv_gradient_stop_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct { lv_color_t color; lv_opa_t opa; uint8_t frac; } lv_gradient_stop_t;
#endif
#if LVGL >= 90202
typedef enum { LV_GRAD_EXTEND_PAD, LV_GRAD_EXTEND_REPEAT, LV_GRAD_EXTEND_REFLECT } lv_grad_extend_t;
#endif
#if LVGL >= 90300
typedef struct { lv_color_t color; lv_opa_t opa; uint8_t frac; } lv_grad_stop_t;
#endif
#if LVGL < 90202
typedef struct { lv_gradient_stop_t stops[2]; uint8_t stops_count; lv_grad_dir_t dir:3; lv_dither_mode_t dither:3; } lv_grad_dsc_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct { lv_gradient_stop_t stops[2]; uint8_t stops_count; lv_grad_dir_t dir:3; lv_grad_extend_t extend:2; } lv_grad_dsc_t;
#endif
#if LVGL >= 90300 && LVGL < 90400
typedef struct { lv_grad_stop_t stops[2]; uint8_t stops_count; lv_grad_dir_t dir:4; lv_grad_extend_t extend:3; } lv_grad_dsc_t;
#endif
#if LVGL >= 90400
typedef struct { lv_grad_stop_t stops[2]; uint8_t stops_count; lv_grad_dir_t dir:4; lv_grad_extend_t extend:3; union { struct { lv_point_t start;
    lv_point_t end; } linear; struct { lv_point_t focal; lv_point_t focal_extent; lv_point_t end; lv_point_t end_extent; } radial; struct { lv_point_t
    center; int16_t start_angle; int16_t end_angle; } conical; } params; void *state; } lv_grad_dsc_t;
#endif
typedef union { int32_t num; const void *ptr; lv_color_t color; } lv_style_value_t;
#if LVGL < 90202
typedef enum { LV_STYLE_PROP_INV, LV_STYLE_WIDTH, LV_STYLE_MIN_WIDTH, LV_STYLE_MAX_WIDTH, LV_STYLE_HEIGHT, LV_STYLE_MIN_HEIGHT, LV_STYLE_MAX_HEIGHT,
    LV_STYLE_X, LV_STYLE_Y, LV_STYLE_ALIGN, LV_STYLE_LAYOUT, LV_STYLE_RADIUS, LV_STYLE_PAD_TOP = 16, LV_STYLE_PAD_BOTTOM, LV_STYLE_PAD_LEFT,
    LV_STYLE_PAD_RIGHT, LV_STYLE_PAD_ROW, LV_STYLE_PAD_COLUMN, LV_STYLE_BASE_DIR, LV_STYLE_CLIP_CORNER, LV_STYLE_BG_COLOR = 32, LV_STYLE_BG_OPA,
    LV_STYLE_BG_GRAD_COLOR, LV_STYLE_BG_GRAD_DIR, LV_STYLE_BG_MAIN_STOP, LV_STYLE_BG_GRAD_STOP, LV_STYLE_BG_GRAD, LV_STYLE_BG_DITHER_MODE,
    LV_STYLE_BG_IMG_SRC, LV_STYLE_BG_IMG_OPA, LV_STYLE_BG_IMG_RECOLOR, LV_STYLE_BG_IMG_RECOLOR_OPA, LV_STYLE_BG_IMG_TILED, LV_STYLE_BORDER_COLOR = 48,
    LV_STYLE_BORDER_OPA, LV_STYLE_BORDER_WIDTH, LV_STYLE_BORDER_SIDE, LV_STYLE_BORDER_POST, LV_STYLE_OUTLINE_WIDTH, LV_STYLE_OUTLINE_COLOR,
    LV_STYLE_OUTLINE_OPA, LV_STYLE_OUTLINE_PAD, LV_STYLE_SHADOW_WIDTH = 64, LV_STYLE_SHADOW_OFS_X, LV_STYLE_SHADOW_OFS_Y, LV_STYLE_SHADOW_SPREAD,
    LV_STYLE_SHADOW_COLOR, LV_STYLE_SHADOW_OPA, LV_STYLE_IMG_OPA, LV_STYLE_IMG_RECOLOR, LV_STYLE_IMG_RECOLOR_OPA, LV_STYLE_LINE_WIDTH,
    LV_STYLE_LINE_DASH_WIDTH, LV_STYLE_LINE_DASH_GAP, LV_STYLE_LINE_ROUNDED, LV_STYLE_LINE_COLOR, LV_STYLE_LINE_OPA, LV_STYLE_ARC_WIDTH = 80,
    LV_STYLE_ARC_ROUNDED, LV_STYLE_ARC_COLOR, LV_STYLE_ARC_OPA, LV_STYLE_ARC_IMG_SRC, LV_STYLE_TEXT_COLOR, LV_STYLE_TEXT_OPA, LV_STYLE_TEXT_FONT,
    LV_STYLE_TEXT_LETTER_SPACE, LV_STYLE_TEXT_LINE_SPACE, LV_STYLE_TEXT_DECOR, LV_STYLE_TEXT_ALIGN, LV_STYLE_OPA = 96, LV_STYLE_OPA_LAYERED,
    LV_STYLE_COLOR_FILTER_DSC, LV_STYLE_COLOR_FILTER_OPA, LV_STYLE_ANIM, LV_STYLE_ANIM_TIME, LV_STYLE_ANIM_SPEED, LV_STYLE_TRANSITION,
    LV_STYLE_BLEND_MODE, LV_STYLE_TRANSFORM_WIDTH, LV_STYLE_TRANSFORM_HEIGHT, LV_STYLE_TRANSLATE_X, LV_STYLE_TRANSLATE_Y, LV_STYLE_TRANSFORM_ZOOM,
    LV_STYLE_TRANSFORM_ANGLE, LV_STYLE_TRANSFORM_PIVOT_X, LV_STYLE_TRANSFORM_PIVOT_Y, _LV_STYLE_LAST_BUILT_IN_PROP = 112, _LV_STYLE_NUM_BUILT_IN_PROPS,
    LV_STYLE_PROP_ANY = 65535, _LV_STYLE_PROP_CONST = 65535 } lv_style_prop_t;
#endif
#if LVGL >= 90202
typedef uint8_t lv_style_prop_t;
#endif
#if LVGL < 90202
enum { LV_STYLE_RES_NOT_FOUND, LV_STYLE_RES_FOUND, LV_STYLE_RES_INHERIT };
typedef uint8_t lv_style_res_t;
#endif
#if LVGL >= 90202
typedef enum { LV_STYLE_RES_NOT_FOUND, LV_STYLE_RES_FOUND } lv_style_res_t;
#endif
typedef struct { const lv_style_prop_t *props; void *user_data; lv_anim_path_cb_t path_xcb; uint32_t time; uint32_t delay; } lv_style_transition_dsc_t;
typedef struct { lv_style_prop_t prop; lv_style_value_t value; } lv_style_const_prop_t;
#if LVGL < 90202
typedef struct { union { lv_style_value_t value1; uint8_t *values_and_props; const lv_style_const_prop_t *const_props; } v_p; uint16_t prop1; uint8_t
    has_group; uint8_t prop_cnt; } lv_style_t;
#endif
#if LVGL >= 90202
typedef struct { void *values_and_props; uint32_t has_group; uint8_t prop_cnt; } lv_style_t;
#endif
#if LVGL < 90202
enum { LV_IMG_CF_UNKNOWN, LV_IMG_CF_RAW, LV_IMG_CF_RAW_ALPHA, LV_IMG_CF_RAW_CHROMA_KEYED, LV_IMG_CF_TRUE_COLOR, LV_IMG_CF_TRUE_COLOR_ALPHA,
    LV_IMG_CF_TRUE_COLOR_CHROMA_KEYED, LV_IMG_CF_INDEXED_1BIT, LV_IMG_CF_INDEXED_2BIT, LV_IMG_CF_INDEXED_4BIT, LV_IMG_CF_INDEXED_8BIT,
    LV_IMG_CF_ALPHA_1BIT, LV_IMG_CF_ALPHA_2BIT, LV_IMG_CF_ALPHA_4BIT, LV_IMG_CF_ALPHA_8BIT, LV_IMG_CF_RGB888, LV_IMG_CF_RGBA8888, LV_IMG_CF_RGBX8888,
    LV_IMG_CF_RGB565, LV_IMG_CF_RGBA5658, LV_IMG_CF_RGB565A8, LV_IMG_CF_RESERVED_15, LV_IMG_CF_RESERVED_16, LV_IMG_CF_RESERVED_17, LV_IMG_CF_RESERVED_18,
    LV_IMG_CF_RESERVED_19, LV_IMG_CF_RESERVED_20, LV_IMG_CF_RESERVED_21, LV_IMG_CF_RESERVED_22, LV_IMG_CF_RESERVED_23, LV_IMG_CF_USER_ENCODED_0,
    LV_IMG_CF_USER_ENCODED_1, LV_IMG_CF_USER_ENCODED_2, LV_IMG_CF_USER_ENCODED_3, LV_IMG_CF_USER_ENCODED_4, LV_IMG_CF_USER_ENCODED_5,
    LV_IMG_CF_USER_ENCODED_6, LV_IMG_CF_USER_ENCODED_7 };
typedef uint8_t lv_img_cf_t;
typedef struct { uint32_t cf:5; uint32_t always_zero:3; uint32_t reserved:2; uint32_t w:11; uint32_t h:11; } lv_img_header_t;
#endif
#if LVGL >= 90202
typedef struct { uint32_t magic:8; uint32_t cf:8; uint32_t flags:16; uint32_t w:16; uint32_t h:16; uint32_t stride:16; uint32_t reserved_2:16; }
    lv_image_header_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct { lv_image_header_t header; uint32_t data_size; const uint8_t *data; const void *reserved; } lv_image_dsc_t;
#endif
#if LVGL >= 90300
typedef struct { lv_image_header_t header; uint32_t data_size; const uint8_t *data; const void *reserved; const void *reserved_2; } lv_image_dsc_t;
#endif
#if LVGL < 90202
typedef struct { lv_img_header_t header; uint32_t data_size; const uint8_t *data; } lv_img_dsc_t;
#endif
#if LVGL >= 90202
typedef lv_image_dsc_t lv_img_dsc_t;
#endif
#if LVGL < 90202
enum { LV_IMG_SRC_VARIABLE, LV_IMG_SRC_FILE, LV_IMG_SRC_SYMBOL, LV_IMG_SRC_UNKNOWN };
typedef uint8_t lv_img_src_t;
typedef void (*lv_layout_update_cb_t)(struct _lv_obj_t *, void *);
#endif
#if LVGL >= 90202
typedef void (*lv_layout_update_cb_t)(lv_obj_t *, void *);
#endif
#if LVGL < 90400
typedef uint32_t lv_part_t;
#endif
#if LVGL >= 90400
typedef enum { LV_PART_MAIN, LV_PART_SCROLLBAR = 65536, LV_PART_INDICATOR = 131072, LV_PART_KNOB = 196608, LV_PART_SELECTED = 262144, LV_PART_ITEMS =
    327680, LV_PART_CURSOR = 393216, LV_PART_CUSTOM_FIRST = 524288, LV_PART_ANY = 983040 } lv_part_t;
#endif
#if LVGL >= 90500
typedef enum { LV_BLUR_QUALITY_AUTO, LV_BLUR_QUALITY_SPEED, LV_BLUR_QUALITY_PRECISION } lv_blur_quality_t;
#endif
#if LVGL >= 90202 && LVGL < 90400
typedef struct { lv_obj_t *obj; lv_part_t part; uint32_t id1; uint32_t id2; lv_layer_t *layer; size_t dsc_size; void *user_data; } lv_draw_dsc_base_t;
#endif
#if LVGL >= 90400 && LVGL < 90500
typedef struct { lv_obj_t *obj; uint32_t part; uint32_t id1; uint32_t id2; lv_layer_t *layer; size_t dsc_size; void *user_data; } lv_draw_dsc_base_t;
#endif
#if LVGL >= 90500
typedef struct { lv_obj_t *obj; uint32_t part; uint32_t id1; uint32_t id2; lv_layer_t *layer; int16_t drop_shadow_ofs_x; int16_t drop_shadow_ofs_y;
    lv_color_t drop_shadow_color; lv_opa_t drop_shadow_opa; int32_t drop_shadow_blur_radius:20; lv_blur_quality_t drop_shadow_quality:3; size_t dsc_size;
    void *user_data; } lv_draw_dsc_base_t;
#endif
#if LVGL >= 90400
typedef struct { lv_color_t low; lv_color_t high; } lv_image_colorkey_t;
#endif
#if LVGL < 90202
typedef struct { lv_coord_t radius; lv_blend_mode_t blend_mode; lv_opa_t bg_opa; lv_color_t bg_color; lv_grad_dsc_t bg_grad; const void *bg_img_src;
    const void *bg_img_symbol_font; lv_color_t bg_img_recolor; lv_opa_t bg_img_opa; lv_opa_t bg_img_recolor_opa; uint8_t bg_img_tiled; lv_color_t
    border_color; lv_coord_t border_width; lv_opa_t border_opa; uint8_t border_post:1; lv_border_side_t border_side:5; lv_color_t outline_color;
    lv_coord_t outline_width; lv_coord_t outline_pad; lv_opa_t outline_opa; lv_color_t shadow_color; lv_coord_t shadow_width; lv_coord_t shadow_ofs_x;
    lv_coord_t shadow_ofs_y; lv_coord_t shadow_spread; lv_opa_t shadow_opa; } lv_draw_rect_dsc_t;
#endif
#if LVGL >= 90202 && LVGL < 90400
typedef struct { lv_draw_dsc_base_t base; int32_t radius; lv_opa_t bg_opa; lv_color_t bg_color; lv_grad_dsc_t bg_grad; const void *bg_image_src; const
    void *bg_image_symbol_font; lv_color_t bg_image_recolor; lv_opa_t bg_image_opa; lv_opa_t bg_image_recolor_opa; uint8_t bg_image_tiled; lv_color_t
    border_color; int32_t border_width; lv_opa_t border_opa; lv_border_side_t border_side:5; uint8_t border_post:1; lv_color_t outline_color; int32_t
    outline_width; int32_t outline_pad; lv_opa_t outline_opa; lv_color_t shadow_color; int32_t shadow_width; int32_t shadow_offset_x; int32_t
    shadow_offset_y; int32_t shadow_spread; lv_opa_t shadow_opa; } lv_draw_rect_dsc_t;
#endif
#if LVGL >= 90400
typedef struct { lv_draw_dsc_base_t base; int32_t radius; const void *bg_image_src; const void *bg_image_symbol_font; lv_color_t bg_image_recolor;
    lv_opa_t bg_image_opa; lv_opa_t bg_image_recolor_opa; uint8_t bg_image_tiled; lv_opa_t bg_opa; lv_opa_t border_opa; lv_opa_t outline_opa; lv_opa_t
    shadow_opa; lv_color_t bg_color; lv_grad_dsc_t bg_grad; const lv_image_colorkey_t *bg_image_colorkey; lv_color_t border_color; int32_t border_width;
    lv_border_side_t border_side:5; uint8_t border_post:1; lv_color_t outline_color; int32_t outline_width; int32_t outline_pad; lv_color_t shadow_color;
    int32_t shadow_width; int32_t shadow_offset_x; int32_t shadow_offset_y; int32_t shadow_spread; } lv_draw_rect_dsc_t;
#endif
#if LVGL < 90202
typedef struct { const lv_font_t *font; uint32_t sel_start; uint32_t sel_end; lv_color_t color; lv_color_t sel_color; lv_color_t sel_bg_color;
    lv_coord_t line_space; lv_coord_t letter_space; lv_coord_t ofs_x; lv_coord_t ofs_y; lv_opa_t opa; lv_base_dir_t bidi_dir; lv_text_align_t align;
    lv_text_flag_t flag; lv_text_decor_t decor:3; lv_blend_mode_t blend_mode:3; } lv_draw_label_dsc_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct { lv_draw_dsc_base_t base; const char *text; const lv_font_t *font; uint32_t sel_start; uint32_t sel_end; lv_color_t color; lv_color_t
    sel_color; lv_color_t sel_bg_color; int32_t line_space; int32_t letter_space; int32_t ofs_x; int32_t ofs_y; lv_opa_t opa; lv_base_dir_t bidi_dir;
    lv_text_align_t align; lv_text_flag_t flag; lv_text_decor_t decor:3; lv_blend_mode_t blend_mode:3; uint8_t text_local:1; lv_draw_label_hint_t *hint; }
    lv_draw_label_dsc_t;
#endif
#if LVGL >= 90300 && LVGL < 90400
typedef struct { lv_draw_dsc_base_t base; const char *text; lv_point_t text_size; const lv_font_t *font; lv_color_t color; int32_t line_space; int32_t
    letter_space; int32_t ofs_x; int32_t ofs_y; int32_t rotation; uint32_t sel_start; uint32_t sel_end; lv_color_t sel_color; lv_color_t sel_bg_color;
    uint32_t text_length; lv_opa_t opa; lv_text_align_t align; lv_base_dir_t bidi_dir; lv_text_decor_t decor:3; lv_text_flag_t flag:5; uint8_t
    text_local:1; uint8_t text_static:1; uint8_t has_bided:1; lv_draw_label_hint_t *hint; lv_opa_t outline_stroke_opa; lv_color_t outline_stroke_color;
    int32_t outline_stroke_width; } lv_draw_label_dsc_t;
#endif
#if LVGL >= 90400
typedef struct { lv_draw_dsc_base_t base; const char *text; lv_point_t text_size; const lv_font_t *font; lv_color_t color; int32_t line_space; int32_t
    letter_space; int32_t ofs_x; int32_t ofs_y; int32_t rotation; uint32_t sel_start; uint32_t sel_end; lv_color_t sel_color; lv_color_t sel_bg_color;
    uint32_t text_length; lv_text_align_t align; lv_base_dir_t bidi_dir; lv_opa_t opa; lv_opa_t outline_stroke_opa; lv_text_decor_t decor:3;
    lv_text_flag_t flag:5; uint8_t text_local:1; uint8_t text_static:1; uint8_t has_bided:1; lv_draw_label_hint_t *hint; lv_color_t outline_stroke_color;
    int32_t outline_stroke_width; } lv_draw_label_dsc_t;
#endif
#if LVGL < 90202
struct _lv_draw_label_hint_t { int32_t line_start; int32_t y; int32_t coord_y; };
typedef struct { int16_t angle; uint16_t zoom; lv_point_t pivot; lv_color_t recolor; lv_opa_t recolor_opa; lv_opa_t opa; lv_blend_mode_t blend_mode:4;
    int32_t frame_id; uint8_t antialias:1; } lv_draw_img_dsc_t;
#endif
#if LVGL >= 90202 && !LV_USE_LOTTIE
typedef int32_t lv_value_precise_t;
#endif
#if LVGL >= 90202 && LV_USE_LOTTIE
typedef float lv_value_precise_t;
#endif
#if LVGL >= 90202
typedef struct { lv_value_precise_t x; lv_value_precise_t y; } lv_point_precise_t;
#endif
#if LVGL < 90202
typedef struct { lv_color_t color; lv_coord_t width; lv_coord_t dash_width; lv_coord_t dash_gap; lv_opa_t opa; lv_blend_mode_t blend_mode:2; uint8_t
    round_start:1; uint8_t round_end:1; uint8_t raw_end:1; } lv_draw_line_dsc_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct { lv_draw_dsc_base_t base; lv_point_precise_t p1; lv_point_precise_t p2; lv_color_t color; int32_t width; int32_t dash_width; int32_t
    dash_gap; lv_opa_t opa; lv_blend_mode_t blend_mode:2; uint8_t round_start:1; uint8_t round_end:1; uint8_t raw_end:1; } lv_draw_line_dsc_t;
#endif
#if LVGL >= 90300 && LVGL < 90500
typedef struct { lv_draw_dsc_base_t base; lv_point_precise_t p1; lv_point_precise_t p2; lv_color_t color; int32_t width; int32_t dash_width; int32_t
    dash_gap; lv_opa_t opa; uint8_t round_start:1; uint8_t round_end:1; uint8_t raw_end:1; } lv_draw_line_dsc_t;
#endif
#if LVGL >= 90500
typedef struct { lv_draw_dsc_base_t base; lv_point_precise_t p1; lv_point_precise_t p2; lv_point_precise_t *points; int32_t point_cnt; lv_color_t
    color; int32_t width; int32_t dash_width; int32_t dash_gap; lv_opa_t opa; uint8_t round_start:1; uint8_t round_end:1; uint8_t raw_end:1; }
    lv_draw_line_dsc_t;
#endif
#if LVGL < 90202
typedef struct { lv_color_t color; lv_coord_t width; uint16_t start_angle; uint16_t end_angle; const void *img_src; lv_opa_t opa; lv_blend_mode_t
    blend_mode:2; uint8_t rounded:1; } lv_draw_arc_dsc_t;
#endif
#if LVGL >= 90202 && LVGL < 90400
typedef struct { lv_draw_dsc_base_t base; lv_color_t color; int32_t width; lv_value_precise_t start_angle; lv_value_precise_t end_angle; lv_point_t
    center; uint16_t radius; const void *img_src; lv_opa_t opa; uint8_t rounded:1; } lv_draw_arc_dsc_t;
#endif
#if LVGL >= 90400
typedef struct { lv_draw_dsc_base_t base; lv_color_t color; int32_t width; lv_value_precise_t start_angle; lv_value_precise_t end_angle; lv_point_t
    center; const void *img_src; uint16_t radius; lv_opa_t opa; uint8_t rounded:1; } lv_draw_arc_dsc_t;
#endif
typedef uint8_t lv_ll_node_t;
typedef struct { uint32_t n_size; lv_ll_node_t *head; lv_ll_node_t *tail; } lv_ll_t;
#if LVGL < 90202
struct _lv_disp_draw_buf_t { void *buf1; void *buf2; void *buf_act; uint32_t size; volatile int flushing; volatile int flushing_last; volatile
    uint32_t last_area:1; volatile uint32_t last_part:1; };
typedef enum { LV_DISP_ROT_NONE, LV_DISP_ROT_90, LV_DISP_ROT_180, LV_DISP_ROT_270 } lv_disp_rot_t;
struct _lv_disp_drv_t { lv_coord_t hor_res; lv_coord_t ver_res; lv_coord_t physical_hor_res; lv_coord_t physical_ver_res; lv_coord_t offset_x;
    lv_coord_t offset_y; lv_disp_draw_buf_t *draw_buf; uint32_t direct_mode:1; uint32_t full_refresh:1; uint32_t sw_rotate:1; uint32_t antialiasing:1;
    uint32_t rotated:2; uint32_t screen_transp:1; uint32_t dpi:10; void (*flush_cb)(struct _lv_disp_drv_t *, const lv_area_t *, lv_color_t *); void
    (*rounder_cb)(struct _lv_disp_drv_t *, lv_area_t *); void (*set_px_cb)(struct _lv_disp_drv_t *, uint8_t *, lv_coord_t, lv_coord_t, lv_coord_t,
    lv_color_t, lv_opa_t); void (*clear_cb)(struct _lv_disp_drv_t *, uint8_t *, uint32_t); void (*monitor_cb)(struct _lv_disp_drv_t *, uint32_t,
    uint32_t); void (*wait_cb)(struct _lv_disp_drv_t *); void (*clean_dcache_cb)(struct _lv_disp_drv_t *); void (*drv_update_cb)(struct _lv_disp_drv_t *);
    void (*render_start_cb)(struct _lv_disp_drv_t *); lv_color_t color_chroma_key; lv_draw_ctx_t *draw_ctx; void (*draw_ctx_init)(struct _lv_disp_drv_t *,
    lv_draw_ctx_t *); void (*draw_ctx_deinit)(struct _lv_disp_drv_t *, lv_draw_ctx_t *); size_t draw_ctx_size; void *user_data; };
#endif
#if LVGL >= 90202
typedef void (*lv_display_flush_cb_t)(lv_display_t *, const lv_area_t *, uint8_t *);
typedef void (*lv_display_flush_wait_cb_t)(lv_display_t *);
typedef enum { LV_DISPLAY_RENDER_MODE_PARTIAL, LV_DISPLAY_RENDER_MODE_DIRECT, LV_DISPLAY_RENDER_MODE_FULL } lv_display_render_mode_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef enum { LV_COLOR_FORMAT_UNKNOWN, LV_COLOR_FORMAT_RAW, LV_COLOR_FORMAT_RAW_ALPHA, LV_COLOR_FORMAT_L8 = 6, LV_COLOR_FORMAT_I1,
    LV_COLOR_FORMAT_I2, LV_COLOR_FORMAT_I4, LV_COLOR_FORMAT_I8, LV_COLOR_FORMAT_A8 = 14, LV_COLOR_FORMAT_RGB565 = 18, LV_COLOR_FORMAT_ARGB8565,
    LV_COLOR_FORMAT_RGB565A8, LV_COLOR_FORMAT_AL88, LV_COLOR_FORMAT_RGB888 = 15, LV_COLOR_FORMAT_ARGB8888, LV_COLOR_FORMAT_XRGB8888, LV_COLOR_FORMAT_A1 =
    11, LV_COLOR_FORMAT_A2, LV_COLOR_FORMAT_A4, LV_COLOR_FORMAT_YUV_START = 32, LV_COLOR_FORMAT_I420 = 32, LV_COLOR_FORMAT_I422, LV_COLOR_FORMAT_I444,
    LV_COLOR_FORMAT_I400, LV_COLOR_FORMAT_NV21, LV_COLOR_FORMAT_NV12, LV_COLOR_FORMAT_YUY2, LV_COLOR_FORMAT_UYVY, LV_COLOR_FORMAT_YUV_END = 39,
    LV_COLOR_FORMAT_NATIVE = 17, LV_COLOR_FORMAT_NATIVE_WITH_ALPHA = 16 } lv_color_format_t;
#endif
#if LVGL >= 90300
typedef enum { LV_COLOR_FORMAT_UNKNOWN, LV_COLOR_FORMAT_RAW, LV_COLOR_FORMAT_RAW_ALPHA, LV_COLOR_FORMAT_L8 = 6, LV_COLOR_FORMAT_I1,
    LV_COLOR_FORMAT_I2, LV_COLOR_FORMAT_I4, LV_COLOR_FORMAT_I8, LV_COLOR_FORMAT_A8 = 14, LV_COLOR_FORMAT_RGB565 = 18, LV_COLOR_FORMAT_ARGB8565,
    LV_COLOR_FORMAT_RGB565A8, LV_COLOR_FORMAT_AL88, LV_COLOR_FORMAT_RGB888 = 15, LV_COLOR_FORMAT_ARGB8888, LV_COLOR_FORMAT_XRGB8888, LV_COLOR_FORMAT_A1 =
    11, LV_COLOR_FORMAT_A2, LV_COLOR_FORMAT_A4, LV_COLOR_FORMAT_YUV_START = 32, LV_COLOR_FORMAT_I420 = 32, LV_COLOR_FORMAT_I422, LV_COLOR_FORMAT_I444,
    LV_COLOR_FORMAT_I400, LV_COLOR_FORMAT_NV21, LV_COLOR_FORMAT_NV12, LV_COLOR_FORMAT_YUY2, LV_COLOR_FORMAT_UYVY, LV_COLOR_FORMAT_YUV_END = 39,
    LV_COLOR_FORMAT_NATIVE = 17, LV_COLOR_FORMAT_NATIVE_WITH_ALPHA = 16, LV_COLOR_FORMAT_RGB565_SWAPPED = 27, LV_COLOR_FORMAT_ARGB8888_PREMULTIPLIED = 26,
    LV_COLOR_FORMAT_ARGB1555 = 22, LV_COLOR_FORMAT_ARGB4444, LV_COLOR_FORMAT_ARGB2222, LV_COLOR_FORMAT_PROPRIETARY_START = 48,
    LV_COLOR_FORMAT_NEMA_TSC_START = 48, LV_COLOR_FORMAT_NEMA_TSC4 = 48, LV_COLOR_FORMAT_NEMA_TSC6, LV_COLOR_FORMAT_NEMA_TSC6A,
    LV_COLOR_FORMAT_NEMA_TSC6AP, LV_COLOR_FORMAT_NEMA_TSC12, LV_COLOR_FORMAT_NEMA_TSC12A, LV_COLOR_FORMAT_NEMA_TSC_END = 53 } lv_color_format_t;
struct _lv_draw_buf_t { lv_image_header_t header; uint32_t data_size; uint8_t *data; void *unaligned_data; const lv_draw_buf_handlers_t *handlers; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_draw_buf_t { lv_image_header_t header; uint32_t data_size; uint8_t *data; void *unaligned_data; const lv_draw_buf_handlers_t *handlers; };
typedef struct { uint8_t *data; uint32_t size; uint32_t capacity; uint32_t element_size; } lv_array_t;
#endif
#if LVGL >= 90300
typedef struct _lv_array_t lv_array_t;
struct _lv_array_t { uint8_t *data; uint32_t size; uint32_t capacity; uint32_t element_size; bool inner_alloc; };
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef lv_array_t lv_event_list_t;
#endif
#if LVGL >= 90300
typedef struct { lv_array_t array; uint8_t is_traversing:1; uint8_t has_marked_deleting:1; } lv_event_list_t;
#endif
#if LVGL < 90202
typedef struct _lv_disp_t lv_disp_t;
struct _lv_disp_t { struct _lv_disp_drv_t *driver; lv_timer_t *refr_timer; struct _lv_theme_t *theme; struct _lv_obj_t **screens; struct _lv_obj_t
    *act_scr; struct _lv_obj_t *prev_scr; struct _lv_obj_t *scr_to_load; struct _lv_obj_t *top_layer; struct _lv_obj_t *sys_layer; uint32_t screen_cnt;
    uint8_t draw_prev_over_act:1; uint8_t del_prev:1; uint8_t rendering_in_progress:1; lv_opa_t bg_opa; lv_color_t bg_color; const void *bg_img; };
#endif
#if LVGL >= 90202
typedef lv_display_t lv_disp_t;
#endif
typedef enum { LV_INDEV_TYPE_NONE, LV_INDEV_TYPE_POINTER, LV_INDEV_TYPE_KEYPAD, LV_INDEV_TYPE_BUTTON, LV_INDEV_TYPE_ENCODER } lv_indev_type_t;
typedef enum { LV_INDEV_STATE_RELEASED, LV_INDEV_STATE_PRESSED } lv_indev_state_t;
#if LVGL >= 90300
typedef enum { LV_INDEV_GESTURE_NONE, LV_INDEV_GESTURE_PINCH, LV_INDEV_GESTURE_SWIPE, LV_INDEV_GESTURE_ROTATE, LV_INDEV_GESTURE_TWO_FINGERS_SWIPE,
    LV_INDEV_GESTURE_SCROLL, LV_INDEV_GESTURE_CNT } lv_indev_gesture_type_t;
#endif
#if LVGL < 90300
typedef struct { lv_point_t point; uint32_t key; uint32_t btn_id; int16_t enc_diff; lv_indev_state_t state; bool continue_reading; } lv_indev_data_t;
#endif
#if LVGL >= 90300 && LVGL < 90400
typedef struct { lv_point_t point; uint32_t key; uint32_t btn_id; int16_t enc_diff; lv_indev_state_t state; bool continue_reading;
    lv_indev_gesture_type_t gesture_type[6]; void *gesture_data[6]; } lv_indev_data_t;
#endif
#if LVGL >= 90400
typedef struct { lv_indev_gesture_type_t gesture_type[6]; void *gesture_data[6]; lv_indev_state_t state; lv_point_t point; uint32_t key; uint32_t
    btn_id; int16_t enc_diff; uint32_t timestamp; bool continue_reading; } lv_indev_data_t;
#endif
#if LVGL < 90202
struct _lv_indev_drv_t { lv_indev_type_t type; void (*read_cb)(struct _lv_indev_drv_t *, lv_indev_data_t *); void (*feedback_cb)(struct
    _lv_indev_drv_t *, uint8_t); void *user_data; struct _lv_disp_t *disp; lv_timer_t *read_timer; uint8_t scroll_limit; uint8_t scroll_throw; uint8_t
    gesture_min_velocity; uint8_t gesture_limit; uint16_t long_press_time; uint16_t long_press_repeat_time; };
#endif
#if LVGL < 90400
enum { LV_STATE_DEFAULT, LV_STATE_CHECKED, LV_STATE_FOCUSED, LV_STATE_FOCUS_KEY = 4, LV_STATE_EDITED = 8, LV_STATE_HOVERED = 16, LV_STATE_PRESSED =
    32, LV_STATE_SCROLLED = 64, LV_STATE_DISABLED = 128, LV_STATE_USER_1 = 4096, LV_STATE_USER_2 = 8192, LV_STATE_USER_3 = 16384, LV_STATE_USER_4 = 32768,
    LV_STATE_ANY = 65535 };
typedef uint16_t lv_state_t;
#endif
#if LVGL >= 90400 && LVGL < 90500
typedef enum { LV_STATE_DEFAULT, LV_STATE_CHECKED, LV_STATE_FOCUSED, LV_STATE_FOCUS_KEY = 4, LV_STATE_EDITED = 8, LV_STATE_HOVERED = 16,
    LV_STATE_PRESSED = 32, LV_STATE_SCROLLED = 64, LV_STATE_DISABLED = 128, LV_STATE_USER_1 = 4096, LV_STATE_USER_2 = 8192, LV_STATE_USER_3 = 16384,
    LV_STATE_USER_4 = 32768, LV_STATE_ANY = 65535 } lv_state_t;
#endif
#if LVGL >= 90500
typedef enum { LV_STATE_DEFAULT, LV_STATE_USER_1 = 4096, LV_STATE_USER_2 = 8192, LV_STATE_USER_3 = 16384, LV_STATE_USER_4 = 32768, LV_STATE_ANY =
    65535, LV_STATE_ALT = 1, LV_STATE_CHECKED = 4, LV_STATE_FOCUSED = 8, LV_STATE_FOCUS_KEY = 16, LV_STATE_EDITED = 32, LV_STATE_HOVERED = 64,
    LV_STATE_PRESSED = 128, LV_STATE_SCROLLED = 256, LV_STATE_DISABLED = 512 } lv_state_t;
#endif
#if LVGL < 90202
enum { LV_PART_MAIN, LV_PART_SCROLLBAR = 65536, LV_PART_INDICATOR = 131072, LV_PART_KNOB = 196608, LV_PART_SELECTED = 262144, LV_PART_ITEMS = 327680,
    LV_PART_TICKS = 393216, LV_PART_CURSOR = 458752, LV_PART_CUSTOM_FIRST = 524288, LV_PART_ANY = 983040 };
#endif
#if LVGL >= 90202 && LVGL < 90400
enum { LV_PART_MAIN, LV_PART_SCROLLBAR = 65536, LV_PART_INDICATOR = 131072, LV_PART_KNOB = 196608, LV_PART_SELECTED = 262144, LV_PART_ITEMS = 327680,
    LV_PART_CURSOR = 393216, LV_PART_CUSTOM_FIRST = 524288, LV_PART_ANY = 983040 };
#endif
#if LVGL < 90202
enum { LV_OBJ_FLAG_HIDDEN = 1, LV_OBJ_FLAG_CLICKABLE, LV_OBJ_FLAG_CLICK_FOCUSABLE = 4, LV_OBJ_FLAG_CHECKABLE = 8, LV_OBJ_FLAG_SCROLLABLE = 16,
    LV_OBJ_FLAG_SCROLL_ELASTIC = 32, LV_OBJ_FLAG_SCROLL_MOMENTUM = 64, LV_OBJ_FLAG_SCROLL_ONE = 128, LV_OBJ_FLAG_SCROLL_CHAIN_HOR = 256,
    LV_OBJ_FLAG_SCROLL_CHAIN_VER = 512, LV_OBJ_FLAG_SCROLL_CHAIN = 768, LV_OBJ_FLAG_SCROLL_ON_FOCUS = 1024, LV_OBJ_FLAG_SCROLL_WITH_ARROW = 2048,
    LV_OBJ_FLAG_SNAPPABLE = 4096, LV_OBJ_FLAG_PRESS_LOCK = 8192, LV_OBJ_FLAG_EVENT_BUBBLE = 16384, LV_OBJ_FLAG_GESTURE_BUBBLE = 32768,
    LV_OBJ_FLAG_ADV_HITTEST = 65536, LV_OBJ_FLAG_IGNORE_LAYOUT = 131072, LV_OBJ_FLAG_FLOATING = 262144, LV_OBJ_FLAG_OVERFLOW_VISIBLE = 524288,
    LV_OBJ_FLAG_LAYOUT_1 = 8388608, LV_OBJ_FLAG_LAYOUT_2 = 16777216, LV_OBJ_FLAG_WIDGET_1 = 33554432, LV_OBJ_FLAG_WIDGET_2 = 67108864, LV_OBJ_FLAG_USER_1
    = 134217728, LV_OBJ_FLAG_USER_2 = 268435456, LV_OBJ_FLAG_USER_3 = 536870912, LV_OBJ_FLAG_USER_4 = 1073741824 };
typedef uint32_t lv_obj_flag_t;
#endif
#if LVGL >= 90202 && LVGL < 90400
typedef enum { LV_OBJ_FLAG_HIDDEN = 1, LV_OBJ_FLAG_CLICKABLE, LV_OBJ_FLAG_CLICK_FOCUSABLE = 4, LV_OBJ_FLAG_CHECKABLE = 8, LV_OBJ_FLAG_SCROLLABLE = 16,
    LV_OBJ_FLAG_SCROLL_ELASTIC = 32, LV_OBJ_FLAG_SCROLL_MOMENTUM = 64, LV_OBJ_FLAG_SCROLL_ONE = 128, LV_OBJ_FLAG_SCROLL_CHAIN_HOR = 256,
    LV_OBJ_FLAG_SCROLL_CHAIN_VER = 512, LV_OBJ_FLAG_SCROLL_CHAIN = 768, LV_OBJ_FLAG_SCROLL_ON_FOCUS = 1024, LV_OBJ_FLAG_SCROLL_WITH_ARROW = 2048,
    LV_OBJ_FLAG_SNAPPABLE = 4096, LV_OBJ_FLAG_PRESS_LOCK = 8192, LV_OBJ_FLAG_EVENT_BUBBLE = 16384, LV_OBJ_FLAG_GESTURE_BUBBLE = 32768,
    LV_OBJ_FLAG_ADV_HITTEST = 65536, LV_OBJ_FLAG_IGNORE_LAYOUT = 131072, LV_OBJ_FLAG_FLOATING = 262144, LV_OBJ_FLAG_SEND_DRAW_TASK_EVENTS = 524288,
    LV_OBJ_FLAG_OVERFLOW_VISIBLE = 1048576, LV_OBJ_FLAG_FLEX_IN_NEW_TRACK = 2097152, LV_OBJ_FLAG_LAYOUT_1 = 8388608, LV_OBJ_FLAG_LAYOUT_2 = 16777216,
    LV_OBJ_FLAG_WIDGET_1 = 33554432, LV_OBJ_FLAG_WIDGET_2 = 67108864, LV_OBJ_FLAG_USER_1 = 134217728, LV_OBJ_FLAG_USER_2 = 268435456, LV_OBJ_FLAG_USER_3 =
    536870912, LV_OBJ_FLAG_USER_4 = 1073741824 } lv_obj_flag_t;
#endif
#if LVGL >= 90400
typedef enum { LV_OBJ_FLAG_HIDDEN = 1, LV_OBJ_FLAG_CLICKABLE, LV_OBJ_FLAG_CLICK_FOCUSABLE = 4, LV_OBJ_FLAG_CHECKABLE = 8, LV_OBJ_FLAG_SCROLLABLE = 16,
    LV_OBJ_FLAG_SCROLL_ELASTIC = 32, LV_OBJ_FLAG_SCROLL_MOMENTUM = 64, LV_OBJ_FLAG_SCROLL_ONE = 128, LV_OBJ_FLAG_SCROLL_CHAIN_HOR = 256,
    LV_OBJ_FLAG_SCROLL_CHAIN_VER = 512, LV_OBJ_FLAG_SCROLL_CHAIN = 768, LV_OBJ_FLAG_SCROLL_ON_FOCUS = 1024, LV_OBJ_FLAG_SCROLL_WITH_ARROW = 2048,
    LV_OBJ_FLAG_SNAPPABLE = 4096, LV_OBJ_FLAG_PRESS_LOCK = 8192, LV_OBJ_FLAG_EVENT_BUBBLE = 16384, LV_OBJ_FLAG_GESTURE_BUBBLE = 32768,
    LV_OBJ_FLAG_ADV_HITTEST = 65536, LV_OBJ_FLAG_IGNORE_LAYOUT = 131072, LV_OBJ_FLAG_FLOATING = 262144, LV_OBJ_FLAG_SEND_DRAW_TASK_EVENTS = 524288,
    LV_OBJ_FLAG_OVERFLOW_VISIBLE = 1048576, LV_OBJ_FLAG_LAYOUT_1 = 8388608, LV_OBJ_FLAG_LAYOUT_2 = 16777216, LV_OBJ_FLAG_WIDGET_1 = 33554432,
    LV_OBJ_FLAG_WIDGET_2 = 67108864, LV_OBJ_FLAG_USER_1 = 134217728, LV_OBJ_FLAG_USER_2 = 268435456, LV_OBJ_FLAG_USER_3 = 536870912, LV_OBJ_FLAG_USER_4 =
    1073741824, LV_OBJ_FLAG_EVENT_TRICKLE = 2097152, LV_OBJ_FLAG_STATE_TRICKLE = 4194304, LV_OBJ_FLAG_FLEX_IN_NEW_TRACK = 8388608 } lv_obj_flag_t;
#endif
#if LVGL < 90202
enum { LV_SCROLLBAR_MODE_OFF, LV_SCROLLBAR_MODE_ON, LV_SCROLLBAR_MODE_ACTIVE, LV_SCROLLBAR_MODE_AUTO };
typedef uint8_t lv_scrollbar_mode_t;
#endif
#if LVGL >= 90202
typedef enum { LV_SCROLLBAR_MODE_OFF, LV_SCROLLBAR_MODE_ON, LV_SCROLLBAR_MODE_ACTIVE, LV_SCROLLBAR_MODE_AUTO } lv_scrollbar_mode_t;
#endif
#if LVGL < 90202
enum { LV_SCROLL_SNAP_NONE, LV_SCROLL_SNAP_START, LV_SCROLL_SNAP_END, LV_SCROLL_SNAP_CENTER };
typedef uint8_t lv_scroll_snap_t;
#endif
#if LVGL >= 90202
typedef enum { LV_SCROLL_SNAP_NONE, LV_SCROLL_SNAP_START, LV_SCROLL_SNAP_END, LV_SCROLL_SNAP_CENTER } lv_scroll_snap_t;
#endif
typedef uint32_t lv_style_selector_t;
#if LVGL < 90202
typedef struct { lv_style_t *style; uint32_t selector:24; uint32_t is_local:1; uint32_t is_trans:1; } _lv_obj_style_t;
#endif
typedef enum { LV_COVER_RES_COVER, LV_COVER_RES_NOT_COVER, LV_COVER_RES_MASKED } lv_cover_res_t;
typedef enum { LV_LAYER_TYPE_NONE, LV_LAYER_TYPE_SIMPLE, LV_LAYER_TYPE_TRANSFORM } lv_layer_type_t;
#if LVGL < 90202
typedef struct { lv_draw_ctx_t *draw_ctx; const struct _lv_obj_class_t *class_p; uint32_t type; lv_area_t *draw_area; lv_draw_rect_dsc_t *rect_dsc;
    lv_draw_label_dsc_t *label_dsc; lv_draw_line_dsc_t *line_dsc; lv_draw_img_dsc_t *img_dsc; lv_draw_arc_dsc_t *arc_dsc; const lv_point_t *p1; const
    lv_point_t *p2; char *text; uint32_t text_length; uint32_t part; uint32_t id; lv_coord_t radius; int32_t value; const void *sub_part_ptr; }
    lv_obj_draw_part_dsc_t;
struct _lv_obj_class_t { const struct _lv_obj_class_t *base_class; void (*constructor_cb)(const struct _lv_obj_class_t *, struct _lv_obj_t *); void
    (*destructor_cb)(const struct _lv_obj_class_t *, struct _lv_obj_t *); void *user_data; void (*event_cb)(const struct _lv_obj_class_t *, struct
    _lv_event_t *); lv_coord_t width_def; lv_coord_t height_def; uint32_t editable:2; uint32_t group_def:2; uint32_t instance_size:16; };
typedef enum { LV_EVENT_ALL, LV_EVENT_PRESSED, LV_EVENT_PRESSING, LV_EVENT_PRESS_LOST, LV_EVENT_SHORT_CLICKED, LV_EVENT_LONG_PRESSED,
    LV_EVENT_LONG_PRESSED_REPEAT, LV_EVENT_CLICKED, LV_EVENT_RELEASED, LV_EVENT_SCROLL_BEGIN, LV_EVENT_SCROLL_END, LV_EVENT_SCROLL, LV_EVENT_GESTURE,
    LV_EVENT_KEY, LV_EVENT_FOCUSED, LV_EVENT_DEFOCUSED, LV_EVENT_LEAVE, LV_EVENT_HIT_TEST, LV_EVENT_COVER_CHECK, LV_EVENT_REFR_EXT_DRAW_SIZE,
    LV_EVENT_DRAW_MAIN_BEGIN, LV_EVENT_DRAW_MAIN, LV_EVENT_DRAW_MAIN_END, LV_EVENT_DRAW_POST_BEGIN, LV_EVENT_DRAW_POST, LV_EVENT_DRAW_POST_END,
    LV_EVENT_DRAW_PART_BEGIN, LV_EVENT_DRAW_PART_END, LV_EVENT_VALUE_CHANGED, LV_EVENT_INSERT, LV_EVENT_REFRESH, LV_EVENT_READY, LV_EVENT_CANCEL,
    LV_EVENT_DELETE, LV_EVENT_CHILD_CHANGED, LV_EVENT_CHILD_CREATED, LV_EVENT_CHILD_DELETED, LV_EVENT_SCREEN_UNLOAD_START, LV_EVENT_SCREEN_LOAD_START,
    LV_EVENT_SCREEN_LOADED, LV_EVENT_SCREEN_UNLOADED, LV_EVENT_SIZE_CHANGED, LV_EVENT_STYLE_CHANGED, LV_EVENT_LAYOUT_CHANGED, LV_EVENT_GET_SELF_SIZE,
    _LV_EVENT_LAST, LV_EVENT_PREPROCESS = 128 } lv_event_code_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef enum { LV_EVENT_ALL, LV_EVENT_PRESSED, LV_EVENT_PRESSING, LV_EVENT_PRESS_LOST, LV_EVENT_SHORT_CLICKED, LV_EVENT_LONG_PRESSED,
    LV_EVENT_LONG_PRESSED_REPEAT, LV_EVENT_CLICKED, LV_EVENT_RELEASED, LV_EVENT_SCROLL_BEGIN, LV_EVENT_SCROLL_THROW_BEGIN, LV_EVENT_SCROLL_END,
    LV_EVENT_SCROLL, LV_EVENT_GESTURE, LV_EVENT_KEY, LV_EVENT_ROTARY, LV_EVENT_FOCUSED, LV_EVENT_DEFOCUSED, LV_EVENT_LEAVE, LV_EVENT_HIT_TEST,
    LV_EVENT_INDEV_RESET, LV_EVENT_HOVER_OVER, LV_EVENT_HOVER_LEAVE, LV_EVENT_COVER_CHECK, LV_EVENT_REFR_EXT_DRAW_SIZE, LV_EVENT_DRAW_MAIN_BEGIN,
    LV_EVENT_DRAW_MAIN, LV_EVENT_DRAW_MAIN_END, LV_EVENT_DRAW_POST_BEGIN, LV_EVENT_DRAW_POST, LV_EVENT_DRAW_POST_END, LV_EVENT_DRAW_TASK_ADDED,
    LV_EVENT_VALUE_CHANGED, LV_EVENT_INSERT, LV_EVENT_REFRESH, LV_EVENT_READY, LV_EVENT_CANCEL, LV_EVENT_CREATE, LV_EVENT_DELETE, LV_EVENT_CHILD_CHANGED,
    LV_EVENT_CHILD_CREATED, LV_EVENT_CHILD_DELETED, LV_EVENT_SCREEN_UNLOAD_START, LV_EVENT_SCREEN_LOAD_START, LV_EVENT_SCREEN_LOADED,
    LV_EVENT_SCREEN_UNLOADED, LV_EVENT_SIZE_CHANGED, LV_EVENT_STYLE_CHANGED, LV_EVENT_LAYOUT_CHANGED, LV_EVENT_GET_SELF_SIZE, LV_EVENT_INVALIDATE_AREA,
    LV_EVENT_RESOLUTION_CHANGED, LV_EVENT_COLOR_FORMAT_CHANGED, LV_EVENT_REFR_REQUEST, LV_EVENT_REFR_START, LV_EVENT_REFR_READY, LV_EVENT_RENDER_START,
    LV_EVENT_RENDER_READY, LV_EVENT_FLUSH_START, LV_EVENT_FLUSH_FINISH, LV_EVENT_FLUSH_WAIT_START, LV_EVENT_FLUSH_WAIT_FINISH, LV_EVENT_VSYNC,
    LV_EVENT_LAST, LV_EVENT_PREPROCESS = 32768 } lv_event_code_t;
#endif
#if LVGL >= 90300 && LVGL < 90500
typedef enum { LV_EVENT_ALL, LV_EVENT_PRESSED, LV_EVENT_PRESSING, LV_EVENT_PRESS_LOST, LV_EVENT_SHORT_CLICKED, LV_EVENT_PREPROCESS = 32768,
    LV_EVENT_SINGLE_CLICKED = 5, LV_EVENT_DOUBLE_CLICKED, LV_EVENT_TRIPLE_CLICKED, LV_EVENT_LONG_PRESSED, LV_EVENT_LONG_PRESSED_REPEAT, LV_EVENT_CLICKED,
    LV_EVENT_RELEASED, LV_EVENT_SCROLL_BEGIN, LV_EVENT_SCROLL_THROW_BEGIN, LV_EVENT_SCROLL_END, LV_EVENT_SCROLL, LV_EVENT_GESTURE, LV_EVENT_KEY,
    LV_EVENT_ROTARY, LV_EVENT_FOCUSED, LV_EVENT_DEFOCUSED, LV_EVENT_LEAVE, LV_EVENT_HIT_TEST, LV_EVENT_INDEV_RESET, LV_EVENT_HOVER_OVER,
    LV_EVENT_HOVER_LEAVE, LV_EVENT_COVER_CHECK, LV_EVENT_REFR_EXT_DRAW_SIZE, LV_EVENT_DRAW_MAIN_BEGIN, LV_EVENT_DRAW_MAIN, LV_EVENT_DRAW_MAIN_END,
    LV_EVENT_DRAW_POST_BEGIN, LV_EVENT_DRAW_POST, LV_EVENT_DRAW_POST_END, LV_EVENT_DRAW_TASK_ADDED, LV_EVENT_VALUE_CHANGED, LV_EVENT_INSERT,
    LV_EVENT_REFRESH, LV_EVENT_READY, LV_EVENT_CANCEL, LV_EVENT_CREATE, LV_EVENT_DELETE, LV_EVENT_CHILD_CHANGED, LV_EVENT_CHILD_CREATED,
    LV_EVENT_CHILD_DELETED, LV_EVENT_SCREEN_UNLOAD_START, LV_EVENT_SCREEN_LOAD_START, LV_EVENT_SCREEN_LOADED, LV_EVENT_SCREEN_UNLOADED,
    LV_EVENT_SIZE_CHANGED, LV_EVENT_STYLE_CHANGED, LV_EVENT_LAYOUT_CHANGED, LV_EVENT_GET_SELF_SIZE, LV_EVENT_INVALIDATE_AREA, LV_EVENT_RESOLUTION_CHANGED,
    LV_EVENT_COLOR_FORMAT_CHANGED, LV_EVENT_REFR_REQUEST, LV_EVENT_REFR_START, LV_EVENT_REFR_READY, LV_EVENT_RENDER_START, LV_EVENT_RENDER_READY,
    LV_EVENT_FLUSH_START, LV_EVENT_FLUSH_FINISH, LV_EVENT_FLUSH_WAIT_START, LV_EVENT_FLUSH_WAIT_FINISH, LV_EVENT_VSYNC, LV_EVENT_VSYNC_REQUEST,
    LV_EVENT_LAST, LV_EVENT_MARKED_DELETING = 65536 } lv_event_code_t;
#endif
#if LVGL >= 90500
typedef enum { LV_EVENT_ALL, LV_EVENT_PRESSED, LV_EVENT_PRESSING, LV_EVENT_PRESS_LOST, LV_EVENT_SHORT_CLICKED, LV_EVENT_PREPROCESS = 32768,
    LV_EVENT_SINGLE_CLICKED = 5, LV_EVENT_DOUBLE_CLICKED, LV_EVENT_TRIPLE_CLICKED, LV_EVENT_LONG_PRESSED, LV_EVENT_LONG_PRESSED_REPEAT, LV_EVENT_CLICKED,
    LV_EVENT_RELEASED, LV_EVENT_SCROLL_BEGIN, LV_EVENT_SCROLL_THROW_BEGIN, LV_EVENT_SCROLL_END, LV_EVENT_SCROLL, LV_EVENT_GESTURE, LV_EVENT_KEY,
    LV_EVENT_ROTARY, LV_EVENT_FOCUSED, LV_EVENT_DEFOCUSED, LV_EVENT_LEAVE, LV_EVENT_HIT_TEST, LV_EVENT_INDEV_RESET, LV_EVENT_HOVER_OVER,
    LV_EVENT_HOVER_LEAVE, LV_EVENT_COVER_CHECK, LV_EVENT_REFR_EXT_DRAW_SIZE, LV_EVENT_DRAW_MAIN_BEGIN, LV_EVENT_DRAW_MAIN, LV_EVENT_DRAW_MAIN_END,
    LV_EVENT_DRAW_POST_BEGIN, LV_EVENT_DRAW_POST, LV_EVENT_DRAW_POST_END, LV_EVENT_DRAW_TASK_ADDED, LV_EVENT_VALUE_CHANGED, LV_EVENT_INSERT,
    LV_EVENT_REFRESH, LV_EVENT_READY, LV_EVENT_CANCEL, LV_EVENT_MARKED_DELETING = 65536, LV_EVENT_STATE_CHANGED = 40, LV_EVENT_CREATE, LV_EVENT_DELETE,
    LV_EVENT_CHILD_CHANGED, LV_EVENT_CHILD_CREATED, LV_EVENT_CHILD_DELETED, LV_EVENT_SCREEN_UNLOAD_START, LV_EVENT_SCREEN_LOAD_START,
    LV_EVENT_SCREEN_LOADED, LV_EVENT_SCREEN_UNLOADED, LV_EVENT_SIZE_CHANGED, LV_EVENT_STYLE_CHANGED, LV_EVENT_LAYOUT_CHANGED, LV_EVENT_GET_SELF_SIZE,
    LV_EVENT_INVALIDATE_AREA, LV_EVENT_RESOLUTION_CHANGED, LV_EVENT_COLOR_FORMAT_CHANGED, LV_EVENT_REFR_REQUEST, LV_EVENT_REFR_START, LV_EVENT_REFR_READY,
    LV_EVENT_RENDER_START, LV_EVENT_RENDER_READY, LV_EVENT_FLUSH_START, LV_EVENT_FLUSH_FINISH, LV_EVENT_FLUSH_WAIT_START, LV_EVENT_FLUSH_WAIT_FINISH,
    LV_EVENT_UPDATE_LAYOUT_COMPLETED, LV_EVENT_VSYNC, LV_EVENT_VSYNC_REQUEST, LV_EVENT_LAST } lv_event_code_t;
#endif
#if LVGL < 90202
struct _lv_event_t { struct _lv_obj_t *target; struct _lv_obj_t *current_target; lv_event_code_t code; void *user_data; void *param; struct
    _lv_event_t *prev; uint8_t deleted:1; uint8_t stop_processing:1; uint8_t stop_bubbling:1; };
#endif
typedef void (*lv_event_cb_t)(lv_event_t *);
#if LVGL < 90202
typedef struct { const lv_point_t *point; bool res; } lv_hit_test_info_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_hit_test_info_t lv_hit_test_info_t;
#endif
#if LVGL >= 90300
typedef struct _lv_hit_test_info_t lv_hit_test_info_t;
#endif
#if LVGL < 90202
enum { LV_KEY_UP = 17, LV_KEY_DOWN, LV_KEY_RIGHT, LV_KEY_LEFT, LV_KEY_ESC = 27, LV_KEY_DEL = 127, LV_KEY_BACKSPACE = 8, LV_KEY_ENTER = 10, LV_KEY_NEXT
    = 9, LV_KEY_PREV = 11, LV_KEY_HOME = 2, LV_KEY_END };
typedef uint8_t lv_key_t;
#endif
#if LVGL >= 90202
typedef enum { LV_KEY_UP = 17, LV_KEY_DOWN, LV_KEY_RIGHT, LV_KEY_LEFT, LV_KEY_ESC = 27, LV_KEY_DEL = 127, LV_KEY_BACKSPACE = 8, LV_KEY_ENTER = 10,
    LV_KEY_NEXT = 9, LV_KEY_PREV = 11, LV_KEY_HOME = 2, LV_KEY_END } lv_key_t;
#endif
#if LVGL < 90202
typedef void (*lv_group_focus_cb_t)(struct _lv_group_t *);
#endif
#if LVGL >= 90202
typedef void (*lv_group_focus_cb_t)(lv_group_t *);
#endif
#if LVGL < 90202
typedef void (*lv_group_edge_cb_t)(struct _lv_group_t *, bool);
#endif
#if LVGL >= 90202
typedef void (*lv_group_edge_cb_t)(lv_group_t *, bool);
#endif
#if LVGL < 90202
struct _lv_group_t { lv_ll_t obj_ll; struct _lv_obj_t **obj_focus; lv_group_focus_cb_t focus_cb; lv_group_edge_cb_t edge_cb; void *user_data; uint8_t
    frozen:1; uint8_t editing:1; uint8_t refocus_policy:1; uint8_t wrap:1; };
#endif
typedef enum { LV_GROUP_REFOCUS_POLICY_NEXT, LV_GROUP_REFOCUS_POLICY_PREV } lv_group_refocus_policy_t;
#if LVGL < 90202
typedef struct { struct _lv_obj_t **children; uint32_t child_cnt; lv_group_t *group_p; struct _lv_event_dsc_t *event_dsc; lv_point_t scroll;
    lv_coord_t ext_click_pad; lv_coord_t ext_draw_size; lv_scrollbar_mode_t scrollbar_mode:2; lv_scroll_snap_t scroll_snap_x:2; lv_scroll_snap_t
    scroll_snap_y:2; lv_dir_t scroll_dir:4; uint8_t event_dsc_cnt:6; uint8_t layer_type:2; } _lv_obj_spec_attr_t;
struct _lv_obj_t { const lv_obj_class_t *class_p; struct _lv_obj_t *parent; _lv_obj_spec_attr_t *spec_attr; _lv_obj_style_t *styles; void *user_data;
    lv_area_t coords; lv_obj_flag_t flags; lv_state_t state; uint16_t layout_inv:1; uint16_t readjust_scroll_after_layout:1; uint16_t scr_layout_inv:1;
    uint16_t skip_trans:1; uint16_t style_cnt:6; uint16_t h_layout:1; uint16_t w_layout:1; uint16_t being_deleted:1; };
#endif
#if LVGL >= 90202 && LVGL < 90400
typedef enum { LV_SCR_LOAD_ANIM_NONE, LV_SCR_LOAD_ANIM_OVER_LEFT, LV_SCR_LOAD_ANIM_OVER_RIGHT, LV_SCR_LOAD_ANIM_OVER_TOP,
    LV_SCR_LOAD_ANIM_OVER_BOTTOM, LV_SCR_LOAD_ANIM_MOVE_LEFT, LV_SCR_LOAD_ANIM_MOVE_RIGHT, LV_SCR_LOAD_ANIM_MOVE_TOP, LV_SCR_LOAD_ANIM_MOVE_BOTTOM,
    LV_SCR_LOAD_ANIM_FADE_IN, LV_SCR_LOAD_ANIM_FADE_ON = 9, LV_SCR_LOAD_ANIM_FADE_OUT, LV_SCR_LOAD_ANIM_OUT_LEFT, LV_SCR_LOAD_ANIM_OUT_RIGHT,
    LV_SCR_LOAD_ANIM_OUT_TOP, LV_SCR_LOAD_ANIM_OUT_BOTTOM } lv_screen_load_anim_t;
#endif
#if LVGL >= 90400
typedef enum { LV_SCREEN_LOAD_ANIM_NONE, LV_SCREEN_LOAD_ANIM_OVER_LEFT, LV_SCREEN_LOAD_ANIM_OVER_RIGHT, LV_SCREEN_LOAD_ANIM_OVER_TOP,
    LV_SCREEN_LOAD_ANIM_OVER_BOTTOM, LV_SCREEN_LOAD_ANIM_MOVE_LEFT, LV_SCREEN_LOAD_ANIM_MOVE_RIGHT, LV_SCREEN_LOAD_ANIM_MOVE_TOP,
    LV_SCREEN_LOAD_ANIM_MOVE_BOTTOM, LV_SCREEN_LOAD_ANIM_FADE_IN, LV_SCREEN_LOAD_ANIM_FADE_ON = 9, LV_SCREEN_LOAD_ANIM_FADE_OUT,
    LV_SCREEN_LOAD_ANIM_OUT_LEFT, LV_SCREEN_LOAD_ANIM_OUT_RIGHT, LV_SCREEN_LOAD_ANIM_OUT_TOP, LV_SCREEN_LOAD_ANIM_OUT_BOTTOM } lv_screen_load_anim_t;
#endif
#if LVGL < 90202
typedef enum { LV_SCR_LOAD_ANIM_NONE, LV_SCR_LOAD_ANIM_OVER_LEFT, LV_SCR_LOAD_ANIM_OVER_RIGHT, LV_SCR_LOAD_ANIM_OVER_TOP,
    LV_SCR_LOAD_ANIM_OVER_BOTTOM, LV_SCR_LOAD_ANIM_MOVE_LEFT, LV_SCR_LOAD_ANIM_MOVE_RIGHT, LV_SCR_LOAD_ANIM_MOVE_TOP, LV_SCR_LOAD_ANIM_MOVE_BOTTOM,
    LV_SCR_LOAD_ANIM_FADE_IN, LV_SCR_LOAD_ANIM_FADE_ON = 9, LV_SCR_LOAD_ANIM_FADE_OUT, LV_SCR_LOAD_ANIM_OUT_LEFT, LV_SCR_LOAD_ANIM_OUT_RIGHT,
    LV_SCR_LOAD_ANIM_OUT_TOP, LV_SCR_LOAD_ANIM_OUT_BOTTOM } lv_scr_load_anim_t;
#endif
#if LVGL >= 90202
typedef lv_screen_load_anim_t lv_scr_load_anim_t;
#endif
typedef struct { uint32_t bitmap_index:20; uint32_t adv_w:12; uint8_t box_w; uint8_t box_h; int8_t ofs_x; int8_t ofs_y; } lv_font_fmt_txt_glyph_dsc_t;
#if LVGL < 90202
enum { LV_FONT_FMT_TXT_CMAP_FORMAT0_FULL, LV_FONT_FMT_TXT_CMAP_SPARSE_FULL, LV_FONT_FMT_TXT_CMAP_FORMAT0_TINY, LV_FONT_FMT_TXT_CMAP_SPARSE_TINY };
typedef uint8_t lv_font_fmt_txt_cmap_type_t;
#endif
#if LVGL >= 90202
typedef enum { LV_FONT_FMT_TXT_CMAP_FORMAT0_FULL, LV_FONT_FMT_TXT_CMAP_SPARSE_FULL, LV_FONT_FMT_TXT_CMAP_FORMAT0_TINY,
    LV_FONT_FMT_TXT_CMAP_SPARSE_TINY } lv_font_fmt_txt_cmap_type_t;
#endif
typedef struct { uint32_t range_start; uint16_t range_length; uint16_t glyph_id_start; const uint16_t *unicode_list; const void *glyph_id_ofs_list;
    uint16_t list_length; lv_font_fmt_txt_cmap_type_t type; } lv_font_fmt_txt_cmap_t;
typedef struct { const void *glyph_ids; const int8_t *values; uint32_t pair_cnt:30; uint32_t glyph_ids_size:2; } lv_font_fmt_txt_kern_pair_t;
typedef struct { const int8_t *class_pair_values; const uint8_t *left_class_mapping; const uint8_t *right_class_mapping; uint8_t left_class_cnt;
    uint8_t right_class_cnt; } lv_font_fmt_txt_kern_classes_t;
#if LVGL < 90202
typedef struct { uint32_t last_letter; uint32_t last_glyph_id; } lv_font_fmt_txt_glyph_cache_t;
typedef struct { const uint8_t *glyph_bitmap; const lv_font_fmt_txt_glyph_dsc_t *glyph_dsc; const lv_font_fmt_txt_cmap_t *cmaps; const void *kern_dsc;
    uint16_t kern_scale; uint16_t cmap_num:9; uint16_t bpp:4; uint16_t kern_classes:1; uint16_t bitmap_format:2; lv_font_fmt_txt_glyph_cache_t *cache; }
    lv_font_fmt_txt_dsc_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct { const uint8_t *glyph_bitmap; const lv_font_fmt_txt_glyph_dsc_t *glyph_dsc; const lv_font_fmt_txt_cmap_t *cmaps; const void *kern_dsc;
    uint16_t kern_scale; uint16_t cmap_num:9; uint16_t bpp:4; uint16_t kern_classes:1; uint16_t bitmap_format:2; } lv_font_fmt_txt_dsc_t;
#endif
#if LVGL >= 90300
typedef struct { const uint8_t *glyph_bitmap; const lv_font_fmt_txt_glyph_dsc_t *glyph_dsc; const lv_font_fmt_txt_cmap_t *cmaps; const void *kern_dsc;
    uint16_t kern_scale; uint16_t cmap_num:9; uint16_t bpp:4; uint16_t kern_classes:1; uint16_t bitmap_format:2; uint8_t stride; } lv_font_fmt_txt_dsc_t;
#endif
#if LVGL < 90202
enum { LV_ARC_MODE_NORMAL, LV_ARC_MODE_SYMMETRICAL, LV_ARC_MODE_REVERSE };
typedef uint8_t lv_arc_mode_t;
#endif
#if LVGL >= 90202
typedef enum { LV_ARC_MODE_NORMAL, LV_ARC_MODE_SYMMETRICAL, LV_ARC_MODE_REVERSE } lv_arc_mode_t;
#endif
#if LVGL < 90202
typedef struct { lv_obj_t obj; uint16_t rotation; uint16_t indic_angle_start; uint16_t indic_angle_end; uint16_t bg_angle_start; uint16_t
    bg_angle_end; int16_t value; int16_t min_value; int16_t max_value; uint32_t dragging:1; uint32_t type:2; uint32_t min_close:1; uint32_t in_out:1;
    uint32_t chg_rate; uint32_t last_tick; int16_t last_angle; } lv_arc_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_arc_t lv_arc_t;
#endif
#if LVGL >= 90300
typedef struct _lv_arc_t lv_arc_t;
#endif
#if LVGL < 90202
typedef struct { lv_obj_t obj; const void *src; lv_point_t offset; lv_coord_t w; lv_coord_t h; uint16_t angle; lv_point_t pivot; uint16_t zoom;
    uint8_t src_type:2; uint8_t cf:5; uint8_t antialias:1; uint8_t obj_size_mode:2; } lv_img_t;
enum { LV_IMG_SIZE_MODE_VIRTUAL, LV_IMG_SIZE_MODE_REAL };
typedef uint8_t lv_img_size_mode_t;
enum { LV_LABEL_LONG_WRAP, LV_LABEL_LONG_DOT, LV_LABEL_LONG_SCROLL, LV_LABEL_LONG_SCROLL_CIRCULAR, LV_LABEL_LONG_CLIP };
typedef uint8_t lv_label_long_mode_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef enum { LV_LABEL_LONG_WRAP, LV_LABEL_LONG_DOT, LV_LABEL_LONG_SCROLL, LV_LABEL_LONG_SCROLL_CIRCULAR, LV_LABEL_LONG_CLIP } lv_label_long_mode_t;
#endif
#if LVGL >= 90300
typedef enum { LV_LABEL_LONG_MODE_WRAP, LV_LABEL_LONG_MODE_DOTS, LV_LABEL_LONG_MODE_SCROLL, LV_LABEL_LONG_MODE_SCROLL_CIRCULAR,
    LV_LABEL_LONG_MODE_CLIP } lv_label_long_mode_t;
#endif
#if LVGL < 90202
typedef struct { lv_obj_t obj; char *text; union { char *tmp_ptr; char tmp[4]; } dot; uint32_t dot_end; lv_draw_label_hint_t hint; uint32_t sel_start;
    uint32_t sel_end; lv_point_t offset; lv_label_long_mode_t long_mode:3; uint8_t static_txt:1; uint8_t recolor:1; uint8_t expand:1; uint8_t
    dot_tmp_alloc:1; } lv_label_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_label_t lv_label_t;
#endif
#if LVGL >= 90300
typedef struct _lv_label_t lv_label_t;
#endif
#if LVGL < 90202
enum { LV_TABLE_CELL_CTRL_MERGE_RIGHT = 1, LV_TABLE_CELL_CTRL_TEXT_CROP, LV_TABLE_CELL_CTRL_CUSTOM_1 = 16, LV_TABLE_CELL_CTRL_CUSTOM_2 = 32,
    LV_TABLE_CELL_CTRL_CUSTOM_3 = 64, LV_TABLE_CELL_CTRL_CUSTOM_4 = 128 };
typedef uint8_t lv_table_cell_ctrl_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef enum { LV_TABLE_CELL_CTRL_MERGE_RIGHT = 1, LV_TABLE_CELL_CTRL_TEXT_CROP, LV_TABLE_CELL_CTRL_CUSTOM_1 = 16, LV_TABLE_CELL_CTRL_CUSTOM_2 = 32,
    LV_TABLE_CELL_CTRL_CUSTOM_3 = 64, LV_TABLE_CELL_CTRL_CUSTOM_4 = 128 } lv_table_cell_ctrl_t;
#endif
#if LVGL >= 90300
typedef enum { LV_TABLE_CELL_CTRL_MERGE_RIGHT = 1, LV_TABLE_CELL_CTRL_TEXT_CROP, LV_TABLE_CELL_CTRL_CUSTOM_1 = 16, LV_TABLE_CELL_CTRL_CUSTOM_2 = 32,
    LV_TABLE_CELL_CTRL_CUSTOM_3 = 64, LV_TABLE_CELL_CTRL_CUSTOM_4 = 128, LV_TABLE_CELL_CTRL_NONE = 0 } lv_table_cell_ctrl_t;
#endif
#if LVGL < 90202
enum { LV_BAR_MODE_NORMAL, LV_BAR_MODE_SYMMETRICAL, LV_BAR_MODE_RANGE };
typedef uint8_t lv_bar_mode_t;
#endif
#if LVGL >= 90202
typedef enum { LV_BAR_MODE_NORMAL, LV_BAR_MODE_SYMMETRICAL, LV_BAR_MODE_RANGE } lv_bar_mode_t;
#endif
#if LVGL < 90202
typedef struct { lv_obj_t *bar; int32_t anim_start; int32_t anim_end; int32_t anim_state; } _lv_bar_anim_t;
typedef struct { lv_obj_t obj; int32_t cur_value; int32_t min_value; int32_t max_value; int32_t start_value; lv_area_t indic_area; _lv_bar_anim_t
    cur_value_anim; _lv_bar_anim_t start_value_anim; lv_bar_mode_t mode:2; } lv_bar_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_bar_t lv_bar_t;
#endif
#if LVGL >= 90300
typedef struct _lv_bar_t lv_bar_t;
#endif
#if LVGL < 90202
enum { LV_SLIDER_MODE_NORMAL, LV_SLIDER_MODE_SYMMETRICAL, LV_SLIDER_MODE_RANGE };
typedef uint8_t lv_slider_mode_t;
#endif
#if LVGL >= 90202
typedef enum { LV_SLIDER_MODE_NORMAL, LV_SLIDER_MODE_SYMMETRICAL, LV_SLIDER_MODE_RANGE } lv_slider_mode_t;
typedef enum { LV_BAR_ORIENTATION_AUTO, LV_BAR_ORIENTATION_HORIZONTAL, LV_BAR_ORIENTATION_VERTICAL } lv_bar_orientation_t;
#endif
#if LVGL < 90202
typedef struct { lv_bar_t bar; lv_area_t left_knob_area; lv_area_t right_knob_area; int32_t *value_to_set; uint8_t dragging:1; uint8_t
    left_knob_focus:1; } lv_slider_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_slider_t lv_slider_t;
#endif
#if LVGL >= 90300
typedef struct _lv_slider_t lv_slider_t;
#endif
#if LVGL < 90202
enum { _LV_BTNMATRIX_WIDTH = 15, LV_BTNMATRIX_CTRL_HIDDEN, LV_BTNMATRIX_CTRL_NO_REPEAT = 32, LV_BTNMATRIX_CTRL_DISABLED = 64,
    LV_BTNMATRIX_CTRL_CHECKABLE = 128, LV_BTNMATRIX_CTRL_CHECKED = 256, LV_BTNMATRIX_CTRL_CLICK_TRIG = 512, LV_BTNMATRIX_CTRL_POPOVER = 1024,
    LV_BTNMATRIX_CTRL_RECOLOR = 2048, _LV_BTNMATRIX_CTRL_RESERVED_1 = 4096, _LV_BTNMATRIX_CTRL_RESERVED_2 = 8192, LV_BTNMATRIX_CTRL_CUSTOM_1 = 16384,
    LV_BTNMATRIX_CTRL_CUSTOM_2 = 32768 };
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef enum { LV_BUTTONMATRIX_CTRL_HIDDEN = 16, LV_BUTTONMATRIX_CTRL_NO_REPEAT = 32, LV_BUTTONMATRIX_CTRL_DISABLED = 64,
    LV_BUTTONMATRIX_CTRL_CHECKABLE = 128, LV_BUTTONMATRIX_CTRL_CHECKED = 256, LV_BUTTONMATRIX_CTRL_CLICK_TRIG = 512, LV_BUTTONMATRIX_CTRL_POPOVER = 1024,
    LV_BUTTONMATRIX_CTRL_RESERVED_1 = 2048, LV_BUTTONMATRIX_CTRL_RESERVED_2 = 4096, LV_BUTTONMATRIX_CTRL_RESERVED_3 = 8192, LV_BUTTONMATRIX_CTRL_CUSTOM_1
    = 16384, LV_BUTTONMATRIX_CTRL_CUSTOM_2 = 32768 } lv_buttonmatrix_ctrl_t;
#endif
#if LVGL >= 90300
typedef enum { LV_BUTTONMATRIX_CTRL_HIDDEN = 16, LV_BUTTONMATRIX_CTRL_NO_REPEAT = 32, LV_BUTTONMATRIX_CTRL_DISABLED = 64,
    LV_BUTTONMATRIX_CTRL_CHECKABLE = 128, LV_BUTTONMATRIX_CTRL_CHECKED = 256, LV_BUTTONMATRIX_CTRL_CLICK_TRIG = 512, LV_BUTTONMATRIX_CTRL_POPOVER = 1024,
    LV_BUTTONMATRIX_CTRL_CUSTOM_1 = 16384, LV_BUTTONMATRIX_CTRL_CUSTOM_2 = 32768, LV_BUTTONMATRIX_CTRL_NONE = 0, LV_BUTTONMATRIX_CTRL_WIDTH_1,
    LV_BUTTONMATRIX_CTRL_WIDTH_2, LV_BUTTONMATRIX_CTRL_WIDTH_3, LV_BUTTONMATRIX_CTRL_WIDTH_4, LV_BUTTONMATRIX_CTRL_WIDTH_5, LV_BUTTONMATRIX_CTRL_WIDTH_6,
    LV_BUTTONMATRIX_CTRL_WIDTH_7, LV_BUTTONMATRIX_CTRL_WIDTH_8, LV_BUTTONMATRIX_CTRL_WIDTH_9, LV_BUTTONMATRIX_CTRL_WIDTH_10,
    LV_BUTTONMATRIX_CTRL_WIDTH_11, LV_BUTTONMATRIX_CTRL_WIDTH_12, LV_BUTTONMATRIX_CTRL_WIDTH_13, LV_BUTTONMATRIX_CTRL_WIDTH_14,
    LV_BUTTONMATRIX_CTRL_WIDTH_15, LV_BUTTONMATRIX_CTRL_RECOLOR = 2048, LV_BUTTONMATRIX_CTRL_RESERVED_1 = 4096, LV_BUTTONMATRIX_CTRL_RESERVED_2 = 8192 }
    lv_buttonmatrix_ctrl_t;
#endif
#if LVGL < 90202
typedef uint16_t lv_btnmatrix_ctrl_t;
#endif
#if LVGL >= 90202
typedef lv_buttonmatrix_ctrl_t lv_btnmatrix_ctrl_t;
#endif
#if LVGL < 90202
typedef struct { lv_obj_t obj; lv_obj_t *list; const char *text; const void *symbol; char *options; uint16_t option_cnt; uint16_t sel_opt_id; uint16_t
    sel_opt_id_orig; uint16_t pr_opt_id; lv_dir_t dir:4; uint8_t static_txt:1; uint8_t selected_highlight:1; } lv_dropdown_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_dropdown_t lv_dropdown_t;
#endif
#if LVGL >= 90300
typedef struct _lv_dropdown_t lv_dropdown_t;
#endif
#if LVGL < 90202
enum { LV_ROLLER_MODE_NORMAL, LV_ROLLER_MODE_INFINITE };
typedef uint8_t lv_roller_mode_t;
#endif
#if LVGL >= 90202
typedef enum { LV_ROLLER_MODE_NORMAL, LV_ROLLER_MODE_INFINITE } lv_roller_mode_t;
#endif
#if LVGL < 90202
typedef struct { lv_obj_t obj; uint16_t option_cnt; uint16_t sel_opt_id; uint16_t sel_opt_id_ori; lv_roller_mode_t mode:1; uint32_t moved:1; } lv_roller_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_roller_t lv_roller_t;
#endif
#if LVGL >= 90300
typedef struct _lv_roller_t lv_roller_t;
#endif
#if LVGL < 90202
typedef struct { lv_obj_t obj; lv_obj_t *label; char *placeholder_txt; char *pwd_tmp; char *pwd_bullet; const char *accepted_chars; uint32_t
    max_length; uint16_t pwd_show_time; struct { lv_coord_t valid_x; uint32_t pos; lv_area_t area; uint32_t txt_byte_pos; uint8_t show:1; uint8_t
    click_pos:1; } cursor; uint32_t sel_start; uint32_t sel_end; uint8_t text_sel_in_prog:1; uint8_t text_sel_en:1; uint8_t pwd_mode:1; uint8_t
    one_line:1; } lv_textarea_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_textarea_t lv_textarea_t;
#endif
#if LVGL >= 90300
typedef struct _lv_textarea_t lv_textarea_t;
#endif
#if LVGL < 90400
enum { LV_PART_TEXTAREA_PLACEHOLDER = 524288 };
#endif
typedef enum { LV_FLEX_ALIGN_START, LV_FLEX_ALIGN_END, LV_FLEX_ALIGN_CENTER, LV_FLEX_ALIGN_SPACE_EVENLY, LV_FLEX_ALIGN_SPACE_AROUND,
    LV_FLEX_ALIGN_SPACE_BETWEEN } lv_flex_align_t;
typedef enum { LV_FLEX_FLOW_ROW, LV_FLEX_FLOW_COLUMN, LV_FLEX_FLOW_ROW_WRAP = 4, LV_FLEX_FLOW_ROW_REVERSE = 8, LV_FLEX_FLOW_ROW_WRAP_REVERSE = 12,
    LV_FLEX_FLOW_COLUMN_WRAP = 5, LV_FLEX_FLOW_COLUMN_REVERSE = 9, LV_FLEX_FLOW_COLUMN_WRAP_REVERSE = 13 } lv_flex_flow_t;
typedef enum { LV_GRID_ALIGN_START, LV_GRID_ALIGN_CENTER, LV_GRID_ALIGN_END, LV_GRID_ALIGN_STRETCH, LV_GRID_ALIGN_SPACE_EVENLY,
    LV_GRID_ALIGN_SPACE_AROUND, LV_GRID_ALIGN_SPACE_BETWEEN } lv_grid_align_t;
#if LVGL < 90202
enum { LV_ANIM_IMG_PART_MAIN };
#endif
#if LVGL < 90400
typedef struct { uint16_t year; int8_t month; int8_t day; } lv_calendar_date_t;
#endif
#if LVGL >= 90400
typedef struct { uint16_t year; uint8_t month; uint8_t day; } lv_calendar_date_t;
#endif
#if LVGL < 90202
enum { LV_CHART_TYPE_NONE, LV_CHART_TYPE_LINE, LV_CHART_TYPE_BAR, LV_CHART_TYPE_SCATTER };
typedef uint8_t lv_chart_type_t;
#endif
#if LVGL >= 90202 && LVGL < 90400
typedef enum { LV_CHART_TYPE_NONE, LV_CHART_TYPE_LINE, LV_CHART_TYPE_BAR, LV_CHART_TYPE_SCATTER } lv_chart_type_t;
#endif
#if LVGL >= 90400 && LVGL < 90500
typedef enum { LV_CHART_TYPE_NONE, LV_CHART_TYPE_LINE, LV_CHART_TYPE_BAR, LV_CHART_TYPE_STACKED, LV_CHART_TYPE_SCATTER } lv_chart_type_t;
#endif
#if LVGL >= 90500
typedef enum { LV_CHART_TYPE_NONE, LV_CHART_TYPE_LINE, LV_CHART_TYPE_CURVE, LV_CHART_TYPE_BAR, LV_CHART_TYPE_STACKED, LV_CHART_TYPE_SCATTER } lv_chart_type_t;
#endif
#if LVGL < 90202
enum { LV_CHART_UPDATE_MODE_SHIFT, LV_CHART_UPDATE_MODE_CIRCULAR };
typedef uint8_t lv_chart_update_mode_t;
#endif
#if LVGL >= 90202
typedef enum { LV_CHART_UPDATE_MODE_SHIFT, LV_CHART_UPDATE_MODE_CIRCULAR } lv_chart_update_mode_t;
#endif
#if LVGL < 90202
enum { LV_CHART_AXIS_PRIMARY_Y, LV_CHART_AXIS_SECONDARY_Y, LV_CHART_AXIS_PRIMARY_X, LV_CHART_AXIS_SECONDARY_X = 4, _LV_CHART_AXIS_LAST };
typedef uint8_t lv_chart_axis_t;
#endif
#if LVGL >= 90202
typedef enum { LV_CHART_AXIS_PRIMARY_Y, LV_CHART_AXIS_SECONDARY_Y, LV_CHART_AXIS_PRIMARY_X, LV_CHART_AXIS_SECONDARY_X = 4, LV_CHART_AXIS_LAST } lv_chart_axis_t;
#endif
#if LVGL < 90202
typedef struct { lv_coord_t *x_points; lv_coord_t *y_points; lv_color_t color; uint16_t start_point; uint8_t hidden:1; uint8_t x_ext_buf_assigned:1;
    uint8_t y_ext_buf_assigned:1; uint8_t x_axis_sec:1; uint8_t y_axis_sec:1; } lv_chart_series_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_chart_series_t lv_chart_series_t;
#endif
#if LVGL >= 90300
typedef struct _lv_chart_series_t lv_chart_series_t;
#endif
#if LVGL < 90202
typedef struct { lv_point_t pos; lv_coord_t point_id; lv_color_t color; lv_chart_series_t *ser; lv_dir_t dir; uint8_t pos_set:1; } lv_chart_cursor_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_chart_cursor_t lv_chart_cursor_t;
#endif
#if LVGL >= 90300
typedef struct _lv_chart_cursor_t lv_chart_cursor_t;
#endif
#if LVGL < 90202
enum { LV_KEYBOARD_MODE_TEXT_LOWER, LV_KEYBOARD_MODE_TEXT_UPPER, LV_KEYBOARD_MODE_SPECIAL, LV_KEYBOARD_MODE_NUMBER, LV_KEYBOARD_MODE_USER_1,
    LV_KEYBOARD_MODE_USER_2, LV_KEYBOARD_MODE_USER_3, LV_KEYBOARD_MODE_USER_4 };
typedef uint8_t lv_keyboard_mode_t;
#endif
#if LVGL >= 90202
typedef enum { LV_KEYBOARD_MODE_TEXT_LOWER, LV_KEYBOARD_MODE_TEXT_UPPER, LV_KEYBOARD_MODE_SPECIAL, LV_KEYBOARD_MODE_NUMBER, LV_KEYBOARD_MODE_USER_1,
    LV_KEYBOARD_MODE_USER_2, LV_KEYBOARD_MODE_USER_3, LV_KEYBOARD_MODE_USER_4 } lv_keyboard_mode_t;
#endif
#if LVGL < 90202
enum { LV_MENU_HEADER_TOP_FIXED, LV_MENU_HEADER_TOP_UNFIXED, LV_MENU_HEADER_BOTTOM_FIXED };
typedef uint8_t lv_menu_mode_header_t;
#endif
#if LVGL >= 90202
typedef enum { LV_MENU_HEADER_TOP_FIXED, LV_MENU_HEADER_TOP_UNFIXED, LV_MENU_HEADER_BOTTOM_FIXED } lv_menu_mode_header_t;
#endif
#if LVGL < 90202
enum { LV_MENU_ROOT_BACK_BTN_DISABLED, LV_MENU_ROOT_BACK_BTN_ENABLED };
typedef uint8_t lv_menu_mode_root_back_btn_t;
typedef struct { lv_color_t tick_color; uint16_t tick_cnt; uint16_t tick_length; uint16_t tick_width; lv_color_t tick_major_color; uint16_t
    tick_major_nth; uint16_t tick_major_length; uint16_t tick_major_width; int16_t label_gap; int32_t min; int32_t max; int16_t r_mod; uint16_t
    angle_range; int16_t rotation; } lv_meter_scale_t;
enum { LV_METER_INDICATOR_TYPE_NEEDLE_IMG, LV_METER_INDICATOR_TYPE_NEEDLE_LINE, LV_METER_INDICATOR_TYPE_SCALE_LINES, LV_METER_INDICATOR_TYPE_ARC };
typedef uint8_t lv_meter_indicator_type_t;
typedef struct { lv_meter_scale_t *scale; lv_meter_indicator_type_t type; lv_opa_t opa; int32_t start_value; int32_t end_value; union { struct { const
    void *src; lv_point_t pivot; } needle_img; struct { uint16_t width; int16_t r_mod; lv_color_t color; } needle_line; struct { uint16_t width; const
    void *src; lv_color_t color; int16_t r_mod; } arc; struct { int16_t width_mod; lv_color_t color_start; lv_color_t color_end; uint8_t local_grad:1; }
    scale_lines; } type_data; } lv_meter_indicator_t;
typedef enum { LV_METER_DRAW_PART_ARC, LV_METER_DRAW_PART_NEEDLE_LINE, LV_METER_DRAW_PART_NEEDLE_IMG, LV_METER_DRAW_PART_TICK } lv_meter_draw_part_type_t;
typedef struct { lv_obj_t obj; const char **map; uint16_t tab_cnt; uint16_t tab_cur; lv_dir_t tab_pos; } lv_tabview_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_tabview_t lv_tabview_t;
#endif
#if LVGL >= 90300
typedef struct _lv_tabview_t lv_tabview_t;
#endif
#if LVGL < 90202
enum { LV_COLORWHEEL_MODE_HUE, LV_COLORWHEEL_MODE_SATURATION, LV_COLORWHEEL_MODE_VALUE };
typedef uint8_t lv_colorwheel_mode_t;
typedef struct { lv_obj_t obj; lv_color_t color; uint8_t bright; } lv_led_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_led_t lv_led_t;
#endif
#if LVGL >= 90300
typedef struct _lv_led_t lv_led_t;
#endif
#if LVGL < 90202
typedef enum { LV_IMGBTN_STATE_RELEASED, LV_IMGBTN_STATE_PRESSED, LV_IMGBTN_STATE_DISABLED, LV_IMGBTN_STATE_CHECKED_RELEASED,
    LV_IMGBTN_STATE_CHECKED_PRESSED, LV_IMGBTN_STATE_CHECKED_DISABLED, _LV_IMGBTN_STATE_NUM } lv_imgbtn_state_t;
enum { LV_SPAN_OVERFLOW_CLIP, LV_SPAN_OVERFLOW_ELLIPSIS };
typedef uint8_t lv_span_overflow_t;
#endif
#if LVGL >= 90202
typedef enum { LV_SPAN_OVERFLOW_CLIP, LV_SPAN_OVERFLOW_ELLIPSIS, LV_SPAN_OVERFLOW_LAST } lv_span_overflow_t;
#endif
#if LVGL < 90202
enum { LV_SPAN_MODE_FIXED, LV_SPAN_MODE_EXPAND, LV_SPAN_MODE_BREAK };
typedef uint8_t lv_span_mode_t;
#endif
#if LVGL >= 90202
typedef enum { LV_SPAN_MODE_FIXED, LV_SPAN_MODE_EXPAND, LV_SPAN_MODE_BREAK, LV_SPAN_MODE_LAST } lv_span_mode_t;
#endif
#if LVGL < 90202
typedef struct { char *txt; lv_obj_t *spangroup; lv_style_t style; uint8_t static_flag:1; } lv_span_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct lv_span_t lv_span_t;
#endif
#if LVGL >= 90300
typedef struct _lv_span_t lv_span_t;
#endif
#if LVGL >= 90202
typedef void *lv_mem_pool_t;
typedef uint32_t (*lv_tick_get_cb_t)(void);
typedef void (*lv_timer_handler_resume_cb_t)(void *);
#endif
#if LVGL >= 90202 && LVGL < 90300
union lv_anim_path_para_t { lv_anim_bezier3_para_t bezier3; };
struct lv_anim_t { void *var; lv_anim_exec_xcb_t exec_cb; lv_anim_custom_exec_cb_t custom_exec_cb; lv_anim_start_cb_t start_cb; lv_anim_completed_cb_t
    completed_cb; lv_anim_deleted_cb_t deleted_cb; lv_anim_get_value_cb_t get_value_cb; void *user_data; lv_anim_path_cb_t path_cb; int32_t start_value;
    int32_t current_value; int32_t end_value; int32_t duration; int32_t act_time; uint32_t playback_delay; uint32_t playback_duration; uint32_t
    repeat_delay; uint32_t repeat_cnt; union lv_anim_path_para_t parameter; uint32_t last_timer_run; uint8_t playback_now:1; uint8_t run_round:1; uint8_t
    start_cb_called:1; uint8_t early_apply:1; };
enum lv_image_flags_t { LV_IMAGE_FLAGS_PREMULTIPLIED = 1, LV_IMAGE_FLAGS_COMPRESSED = 8, LV_IMAGE_FLAGS_ALLOCATED = 16, LV_IMAGE_FLAGS_MODIFIABLE =
    32, LV_IMAGE_FLAGS_USER1 = 256, LV_IMAGE_FLAGS_USER2 = 512, LV_IMAGE_FLAGS_USER3 = 1024, LV_IMAGE_FLAGS_USER4 = 2048, LV_IMAGE_FLAGS_USER5 = 4096,
    LV_IMAGE_FLAGS_USER6 = 8192, LV_IMAGE_FLAGS_USER7 = 16384, LV_IMAGE_FLAGS_USER8 = 32768 };
#endif
#if LVGL >= 90202 && LVGL < 90400
enum { LV_STR_SYMBOL_BULLET, LV_STR_SYMBOL_AUDIO, LV_STR_SYMBOL_VIDEO, LV_STR_SYMBOL_LIST, LV_STR_SYMBOL_OK, LV_STR_SYMBOL_CLOSE, LV_STR_SYMBOL_POWER,
    LV_STR_SYMBOL_SETTINGS, LV_STR_SYMBOL_HOME, LV_STR_SYMBOL_DOWNLOAD, LV_STR_SYMBOL_DRIVE, LV_STR_SYMBOL_REFRESH, LV_STR_SYMBOL_MUTE,
    LV_STR_SYMBOL_VOLUME_MID, LV_STR_SYMBOL_VOLUME_MAX, LV_STR_SYMBOL_IMAGE, LV_STR_SYMBOL_TINT, LV_STR_SYMBOL_PREV, LV_STR_SYMBOL_PLAY,
    LV_STR_SYMBOL_PAUSE, LV_STR_SYMBOL_STOP, LV_STR_SYMBOL_NEXT, LV_STR_SYMBOL_EJECT, LV_STR_SYMBOL_LEFT, LV_STR_SYMBOL_RIGHT, LV_STR_SYMBOL_PLUS,
    LV_STR_SYMBOL_MINUS, LV_STR_SYMBOL_EYE_OPEN, LV_STR_SYMBOL_EYE_CLOSE, LV_STR_SYMBOL_WARNING, LV_STR_SYMBOL_SHUFFLE, LV_STR_SYMBOL_UP,
    LV_STR_SYMBOL_DOWN, LV_STR_SYMBOL_LOOP, LV_STR_SYMBOL_DIRECTORY, LV_STR_SYMBOL_UPLOAD, LV_STR_SYMBOL_CALL, LV_STR_SYMBOL_CUT, LV_STR_SYMBOL_COPY,
    LV_STR_SYMBOL_SAVE, LV_STR_SYMBOL_BARS, LV_STR_SYMBOL_ENVELOPE, LV_STR_SYMBOL_CHARGE, LV_STR_SYMBOL_PASTE, LV_STR_SYMBOL_BELL, LV_STR_SYMBOL_KEYBOARD,
    LV_STR_SYMBOL_GPS, LV_STR_SYMBOL_FILE, LV_STR_SYMBOL_WIFI, LV_STR_SYMBOL_BATTERY_FULL, LV_STR_SYMBOL_BATTERY_3, LV_STR_SYMBOL_BATTERY_2,
    LV_STR_SYMBOL_BATTERY_1, LV_STR_SYMBOL_BATTERY_EMPTY, LV_STR_SYMBOL_USB, LV_STR_SYMBOL_BLUETOOTH, LV_STR_SYMBOL_TRASH, LV_STR_SYMBOL_EDIT,
    LV_STR_SYMBOL_BACKSPACE, LV_STR_SYMBOL_SD_CARD, LV_STR_SYMBOL_NEW_LINE, LV_STR_SYMBOL_DUMMY };
#endif
#if LVGL >= 90202
typedef enum { LV_FONT_KERNING_NORMAL, LV_FONT_KERNING_NONE } lv_font_kerning_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_font_t { bool (*get_glyph_dsc)(const lv_font_t *, lv_font_glyph_dsc_t *, uint32_t, uint32_t); const void
    *(*get_glyph_bitmap)(lv_font_glyph_dsc_t *, lv_draw_buf_t *); void (*release_glyph)(const lv_font_t *, lv_font_glyph_dsc_t *); int32_t line_height;
    int32_t base_line; uint8_t subpx:2; uint8_t kerning:1; int8_t underline_position; int8_t underline_thickness; const void *dsc; const lv_font_t
    *fallback; void *user_data; };
#endif
#if LVGL >= 90202
typedef enum { LV_LAYOUT_NONE, LV_LAYOUT_FLEX, LV_LAYOUT_GRID, LV_LAYOUT_LAST } lv_layout_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
enum { LV_STYLE_PROP_INV, LV_STYLE_WIDTH, LV_STYLE_HEIGHT, LV_STYLE_LENGTH, LV_STYLE_MIN_WIDTH, LV_STYLE_MAX_WIDTH, LV_STYLE_MIN_HEIGHT,
    LV_STYLE_MAX_HEIGHT, LV_STYLE_X, LV_STYLE_Y, LV_STYLE_ALIGN, LV_STYLE_RADIUS = 12, LV_STYLE_PAD_TOP = 16, LV_STYLE_PAD_BOTTOM, LV_STYLE_PAD_LEFT,
    LV_STYLE_PAD_RIGHT, LV_STYLE_PAD_ROW, LV_STYLE_PAD_COLUMN, LV_STYLE_LAYOUT, LV_STYLE_MARGIN_TOP = 24, LV_STYLE_MARGIN_BOTTOM, LV_STYLE_MARGIN_LEFT,
    LV_STYLE_MARGIN_RIGHT, LV_STYLE_BG_COLOR, LV_STYLE_BG_OPA, LV_STYLE_BG_GRAD_DIR = 32, LV_STYLE_BG_MAIN_STOP, LV_STYLE_BG_GRAD_STOP,
    LV_STYLE_BG_GRAD_COLOR, LV_STYLE_BG_MAIN_OPA, LV_STYLE_BG_GRAD_OPA, LV_STYLE_BG_GRAD, LV_STYLE_BASE_DIR, LV_STYLE_BG_IMAGE_SRC, LV_STYLE_BG_IMAGE_OPA,
    LV_STYLE_BG_IMAGE_RECOLOR, LV_STYLE_BG_IMAGE_RECOLOR_OPA, LV_STYLE_BG_IMAGE_TILED, LV_STYLE_CLIP_CORNER, LV_STYLE_BORDER_WIDTH = 48,
    LV_STYLE_BORDER_COLOR, LV_STYLE_BORDER_OPA, LV_STYLE_BORDER_SIDE = 52, LV_STYLE_BORDER_POST, LV_STYLE_OUTLINE_WIDTH = 56, LV_STYLE_OUTLINE_COLOR,
    LV_STYLE_OUTLINE_OPA, LV_STYLE_OUTLINE_PAD, LV_STYLE_SHADOW_WIDTH, LV_STYLE_SHADOW_COLOR, LV_STYLE_SHADOW_OPA, LV_STYLE_SHADOW_OFFSET_X = 64,
    LV_STYLE_SHADOW_OFFSET_Y, LV_STYLE_SHADOW_SPREAD, LV_STYLE_IMAGE_OPA = 68, LV_STYLE_IMAGE_RECOLOR, LV_STYLE_IMAGE_RECOLOR_OPA, LV_STYLE_LINE_WIDTH =
    72, LV_STYLE_LINE_DASH_WIDTH, LV_STYLE_LINE_DASH_GAP, LV_STYLE_LINE_ROUNDED, LV_STYLE_LINE_COLOR, LV_STYLE_LINE_OPA, LV_STYLE_ARC_WIDTH = 80,
    LV_STYLE_ARC_ROUNDED, LV_STYLE_ARC_COLOR, LV_STYLE_ARC_OPA, LV_STYLE_ARC_IMAGE_SRC, LV_STYLE_TEXT_COLOR = 88, LV_STYLE_TEXT_OPA, LV_STYLE_TEXT_FONT,
    LV_STYLE_TEXT_LETTER_SPACE, LV_STYLE_TEXT_LINE_SPACE, LV_STYLE_TEXT_DECOR, LV_STYLE_TEXT_ALIGN, LV_STYLE_OPA, LV_STYLE_OPA_LAYERED,
    LV_STYLE_COLOR_FILTER_DSC, LV_STYLE_COLOR_FILTER_OPA, LV_STYLE_ANIM, LV_STYLE_ANIM_DURATION, LV_STYLE_TRANSITION = 102, LV_STYLE_BLEND_MODE,
    LV_STYLE_TRANSFORM_WIDTH, LV_STYLE_TRANSFORM_HEIGHT, LV_STYLE_TRANSLATE_X, LV_STYLE_TRANSLATE_Y, LV_STYLE_TRANSFORM_SCALE_X,
    LV_STYLE_TRANSFORM_SCALE_Y, LV_STYLE_TRANSFORM_ROTATION, LV_STYLE_TRANSFORM_PIVOT_X, LV_STYLE_TRANSFORM_PIVOT_Y, LV_STYLE_TRANSFORM_SKEW_X,
    LV_STYLE_TRANSFORM_SKEW_Y, LV_STYLE_BITMAP_MASK_SRC, LV_STYLE_ROTARY_SENSITIVITY, LV_STYLE_FLEX_FLOW = 125, LV_STYLE_FLEX_MAIN_PLACE,
    LV_STYLE_FLEX_CROSS_PLACE, LV_STYLE_FLEX_TRACK_PLACE, LV_STYLE_FLEX_GROW, LV_STYLE_GRID_COLUMN_ALIGN, LV_STYLE_GRID_ROW_ALIGN,
    LV_STYLE_GRID_ROW_DSC_ARRAY, LV_STYLE_GRID_COLUMN_DSC_ARRAY, LV_STYLE_GRID_CELL_COLUMN_POS, LV_STYLE_GRID_CELL_COLUMN_SPAN,
    LV_STYLE_GRID_CELL_X_ALIGN, LV_STYLE_GRID_CELL_ROW_POS, LV_STYLE_GRID_CELL_ROW_SPAN, LV_STYLE_GRID_CELL_Y_ALIGN, LV_STYLE_LAST_BUILT_IN_PROP,
    LV_STYLE_NUM_BUILT_IN_PROPS, LV_STYLE_PROP_ANY = 255, LV_STYLE_PROP_CONST = 255 };
#endif
#if LVGL >= 90300 && LVGL < 90400
enum { LV_STYLE_PROP_INV, LV_STYLE_WIDTH, LV_STYLE_HEIGHT, LV_STYLE_LENGTH, LV_STYLE_MIN_WIDTH, LV_STYLE_MAX_WIDTH, LV_STYLE_MIN_HEIGHT,
    LV_STYLE_MAX_HEIGHT, LV_STYLE_X, LV_STYLE_Y, LV_STYLE_ALIGN, LV_STYLE_RADIUS = 12, LV_STYLE_PAD_TOP = 16, LV_STYLE_PAD_BOTTOM, LV_STYLE_PAD_LEFT,
    LV_STYLE_PAD_RIGHT, LV_STYLE_PAD_ROW, LV_STYLE_PAD_COLUMN, LV_STYLE_LAYOUT, LV_STYLE_MARGIN_TOP = 24, LV_STYLE_MARGIN_BOTTOM, LV_STYLE_MARGIN_LEFT,
    LV_STYLE_MARGIN_RIGHT, LV_STYLE_BG_COLOR, LV_STYLE_BG_OPA, LV_STYLE_BG_GRAD_DIR = 32, LV_STYLE_BG_MAIN_STOP, LV_STYLE_BG_GRAD_STOP,
    LV_STYLE_BG_GRAD_COLOR, LV_STYLE_BG_MAIN_OPA, LV_STYLE_BG_GRAD_OPA, LV_STYLE_BG_GRAD, LV_STYLE_BASE_DIR, LV_STYLE_BG_IMAGE_SRC, LV_STYLE_BG_IMAGE_OPA,
    LV_STYLE_BG_IMAGE_RECOLOR, LV_STYLE_BG_IMAGE_RECOLOR_OPA, LV_STYLE_BG_IMAGE_TILED, LV_STYLE_CLIP_CORNER, LV_STYLE_BORDER_WIDTH = 48,
    LV_STYLE_BORDER_COLOR, LV_STYLE_BORDER_OPA, LV_STYLE_BORDER_SIDE = 52, LV_STYLE_BORDER_POST, LV_STYLE_OUTLINE_WIDTH = 56, LV_STYLE_OUTLINE_COLOR,
    LV_STYLE_OUTLINE_OPA, LV_STYLE_OUTLINE_PAD, LV_STYLE_SHADOW_WIDTH, LV_STYLE_SHADOW_COLOR, LV_STYLE_SHADOW_OPA, LV_STYLE_SHADOW_OFFSET_X = 64,
    LV_STYLE_SHADOW_OFFSET_Y, LV_STYLE_SHADOW_SPREAD, LV_STYLE_IMAGE_OPA = 68, LV_STYLE_IMAGE_RECOLOR, LV_STYLE_IMAGE_RECOLOR_OPA, LV_STYLE_LINE_WIDTH =
    72, LV_STYLE_LINE_DASH_WIDTH, LV_STYLE_LINE_DASH_GAP, LV_STYLE_LINE_ROUNDED, LV_STYLE_LINE_COLOR, LV_STYLE_LINE_OPA, LV_STYLE_ARC_WIDTH = 80,
    LV_STYLE_ARC_ROUNDED, LV_STYLE_ARC_COLOR, LV_STYLE_ARC_OPA, LV_STYLE_ARC_IMAGE_SRC, LV_STYLE_TEXT_COLOR = 88, LV_STYLE_TEXT_OPA, LV_STYLE_TEXT_FONT,
    LV_STYLE_TEXT_LETTER_SPACE, LV_STYLE_TEXT_LINE_SPACE, LV_STYLE_TEXT_DECOR, LV_STYLE_TEXT_ALIGN, LV_STYLE_PROP_ANY = 255, LV_STYLE_PROP_CONST = 255,
    LV_STYLE_RADIAL_OFFSET = 13, LV_STYLE_PAD_RADIAL, LV_STYLE_TEXT_OUTLINE_STROKE_WIDTH = 95, LV_STYLE_TEXT_OUTLINE_STROKE_OPA,
    LV_STYLE_TEXT_OUTLINE_STROKE_COLOR, LV_STYLE_OPA, LV_STYLE_OPA_LAYERED, LV_STYLE_COLOR_FILTER_DSC, LV_STYLE_COLOR_FILTER_OPA, LV_STYLE_ANIM,
    LV_STYLE_ANIM_DURATION, LV_STYLE_TRANSITION, LV_STYLE_BLEND_MODE, LV_STYLE_TRANSFORM_WIDTH, LV_STYLE_TRANSFORM_HEIGHT, LV_STYLE_TRANSLATE_X,
    LV_STYLE_TRANSLATE_Y, LV_STYLE_TRANSFORM_SCALE_X, LV_STYLE_TRANSFORM_SCALE_Y, LV_STYLE_TRANSFORM_ROTATION, LV_STYLE_TRANSFORM_PIVOT_X,
    LV_STYLE_TRANSFORM_PIVOT_Y, LV_STYLE_TRANSFORM_SKEW_X, LV_STYLE_TRANSFORM_SKEW_Y, LV_STYLE_BITMAP_MASK_SRC, LV_STYLE_ROTARY_SENSITIVITY,
    LV_STYLE_TRANSLATE_RADIAL, LV_STYLE_RECOLOR, LV_STYLE_RECOLOR_OPA, LV_STYLE_FLEX_FLOW, LV_STYLE_FLEX_MAIN_PLACE, LV_STYLE_FLEX_CROSS_PLACE,
    LV_STYLE_FLEX_TRACK_PLACE, LV_STYLE_FLEX_GROW, LV_STYLE_GRID_COLUMN_ALIGN, LV_STYLE_GRID_ROW_ALIGN, LV_STYLE_GRID_ROW_DSC_ARRAY,
    LV_STYLE_GRID_COLUMN_DSC_ARRAY, LV_STYLE_GRID_CELL_COLUMN_POS, LV_STYLE_GRID_CELL_COLUMN_SPAN, LV_STYLE_GRID_CELL_X_ALIGN, LV_STYLE_GRID_CELL_ROW_POS,
    LV_STYLE_GRID_CELL_ROW_SPAN, LV_STYLE_GRID_CELL_Y_ALIGN, LV_STYLE_LAST_BUILT_IN_PROP, LV_STYLE_NUM_BUILT_IN_PROPS };
#endif
#if LVGL >= 90202
typedef enum { LV_IMAGE_SRC_VARIABLE, LV_IMAGE_SRC_FILE, LV_IMAGE_SRC_SYMBOL, LV_IMAGE_SRC_UNKNOWN } lv_image_src_t;
typedef enum { LV_DISPLAY_ROTATION_0, LV_DISPLAY_ROTATION_90, LV_DISPLAY_ROTATION_180, LV_DISPLAY_ROTATION_270 } lv_display_rotation_t;
typedef enum { LV_OBJ_POINT_TRANSFORM_FLAG_NONE, LV_OBJ_POINT_TRANSFORM_FLAG_RECURSIVE, LV_OBJ_POINT_TRANSFORM_FLAG_INVERSE,
    LV_OBJ_POINT_TRANSFORM_FLAG_INVERSE_RECURSIVE } lv_obj_point_transform_flag_t;
typedef enum { LV_INDEV_MODE_NONE, LV_INDEV_MODE_TIMER, LV_INDEV_MODE_EVENT } lv_indev_mode_t;
typedef void (*lv_indev_read_cb_t)(lv_indev_t *, lv_indev_data_t *);
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef enum { LV_IMAGE_ALIGN_DEFAULT, LV_IMAGE_ALIGN_TOP_LEFT, LV_IMAGE_ALIGN_TOP_MID, LV_IMAGE_ALIGN_TOP_RIGHT, LV_IMAGE_ALIGN_BOTTOM_LEFT,
    LV_IMAGE_ALIGN_BOTTOM_MID, LV_IMAGE_ALIGN_BOTTOM_RIGHT, LV_IMAGE_ALIGN_LEFT_MID, LV_IMAGE_ALIGN_RIGHT_MID, LV_IMAGE_ALIGN_CENTER,
    LV_IMAGE_ALIGN_AUTO_TRANSFORM, LV_IMAGE_ALIGN_STRETCH, LV_IMAGE_ALIGN_TILE } lv_image_align_t;
#endif
#if LVGL >= 90300 && LVGL < 90400
typedef enum { LV_IMAGE_ALIGN_DEFAULT, LV_IMAGE_ALIGN_TOP_LEFT, LV_IMAGE_ALIGN_TOP_MID, LV_IMAGE_ALIGN_TOP_RIGHT, LV_IMAGE_ALIGN_BOTTOM_LEFT,
    LV_IMAGE_ALIGN_BOTTOM_MID, LV_IMAGE_ALIGN_BOTTOM_RIGHT, LV_IMAGE_ALIGN_LEFT_MID, LV_IMAGE_ALIGN_RIGHT_MID, LV_IMAGE_ALIGN_CENTER,
    LV_IMAGE_ALIGN_AUTO_TRANSFORM, LV_IMAGE_ALIGN_STRETCH, LV_IMAGE_ALIGN_TILE, LV_IMAGE_ALIGN_CONTAIN, LV_IMAGE_ALIGN_COVER } lv_image_align_t;
#endif
#if LVGL >= 90400
typedef enum { LV_IMAGE_ALIGN_DEFAULT, LV_IMAGE_ALIGN_TOP_LEFT, LV_IMAGE_ALIGN_TOP_MID, LV_IMAGE_ALIGN_TOP_RIGHT, LV_IMAGE_ALIGN_BOTTOM_LEFT,
    LV_IMAGE_ALIGN_BOTTOM_MID, LV_IMAGE_ALIGN_BOTTOM_RIGHT, LV_IMAGE_ALIGN_LEFT_MID, LV_IMAGE_ALIGN_RIGHT_MID, LV_IMAGE_ALIGN_CENTER,
    LV_IMAGE_ALIGN_STRETCH = 11, LV_IMAGE_ALIGN_TILE, LV_IMAGE_ALIGN_CONTAIN, LV_IMAGE_ALIGN_COVER, _LV_IMAGE_ALIGN_AUTO_TRANSFORM = 10 }
    lv_image_align_t;
#endif
#if LVGL >= 90202
typedef struct { lv_calendar_date_t today; bool leep_month; } lv_calendar_chinese_t;
typedef enum { LV_IMAGEBUTTON_STATE_RELEASED, LV_IMAGEBUTTON_STATE_PRESSED, LV_IMAGEBUTTON_STATE_DISABLED, LV_IMAGEBUTTON_STATE_CHECKED_RELEASED,
    LV_IMAGEBUTTON_STATE_CHECKED_PRESSED, LV_IMAGEBUTTON_STATE_CHECKED_DISABLED, LV_IMAGEBUTTON_STATE_NUM } lv_imagebutton_state_t;
typedef enum { LV_MENU_ROOT_BACK_BUTTON_DISABLED, LV_MENU_ROOT_BACK_BUTTON_ENABLED } lv_menu_mode_root_back_button_t;
typedef enum { LV_SCALE_MODE_HORIZONTAL_TOP, LV_SCALE_MODE_HORIZONTAL_BOTTOM, LV_SCALE_MODE_VERTICAL_LEFT, LV_SCALE_MODE_VERTICAL_RIGHT = 4,
    LV_SCALE_MODE_ROUND_INNER = 8, LV_SCALE_MODE_ROUND_OUTER = 16, LV_SCALE_MODE_LAST } lv_scale_mode_t;
#endif
#if LVGL >= 90202 && LVGL < 90400
typedef union { int32_t num; const void *pointer; lv_color_t color; } lv_subject_value_t;
#endif
#if LVGL >= 90400 && !LV_USE_LOTTIE
typedef union { int32_t num; const void *pointer; lv_color_t color; } lv_subject_value_t;
#endif
#if LVGL >= 90400 && LV_USE_LOTTIE
typedef union { int32_t num; const void *pointer; lv_color_t color; float float_v; } lv_subject_value_t;
#endif
#if LVGL >= 90202 && LVGL < 90300
typedef struct { lv_ll_t subs_ll; uint32_t type:4; uint32_t size:28; lv_subject_value_t value; lv_subject_value_t prev_value; uint32_t
    notify_restart_query:1; void *user_data; } lv_subject_t;
#endif
#if LVGL >= 90300 && LVGL < 90400
typedef struct { lv_ll_t subs_ll; lv_subject_value_t value; lv_subject_value_t prev_value; void *user_data; uint32_t type:4; uint32_t size:24;
    uint32_t notify_restart_query:1; } lv_subject_t;
#endif
#if LVGL >= 90400 && LVGL < 90500
typedef struct { lv_ll_t subs_ll; lv_subject_value_t value; lv_subject_value_t prev_value; lv_subject_value_t min_value; lv_subject_value_t max_value;
    void *user_data; uint32_t type:4; uint32_t size:24; uint32_t notify_restart_query:1; } lv_subject_t;
#endif
#if LVGL >= 90500
typedef struct _lv_subject_t lv_subject_t;
#endif
#if LVGL >= 90300
enum _lvimage_flags_t { LV_IMAGE_FLAGS_PREMULTIPLIED = 1, LV_IMAGE_FLAGS_COMPRESSED = 8, LV_IMAGE_FLAGS_ALLOCATED = 16, LV_IMAGE_FLAGS_MODIFIABLE =
    32, LV_IMAGE_FLAGS_CUSTOM_DRAW = 64, LV_IMAGE_FLAGS_USER1 = 256, LV_IMAGE_FLAGS_USER2 = 512, LV_IMAGE_FLAGS_USER3 = 1024, LV_IMAGE_FLAGS_USER4 = 2048,
    LV_IMAGE_FLAGS_USER5 = 4096, LV_IMAGE_FLAGS_USER6 = 8192, LV_IMAGE_FLAGS_USER7 = 16384, LV_IMAGE_FLAGS_USER8 = 32768 };
#endif
#if LVGL >= 90300 && LVGL < 90400
enum { LV_TREE_WALK_PRE_ORDER, LV_TREE_WALK_POST_ORDER };
#endif
#if LVGL >= 90300
struct _lv_font_class_t { lv_font_t *(*create_cb)(const lv_font_info_t *, const void *); void (*delete_cb)(lv_font_t *); void *(*dup_src_cb)(const
    void *); void (*free_src_cb)(void *); };
typedef enum { LV_SLIDER_ORIENTATION_AUTO, LV_SLIDER_ORIENTATION_HORIZONTAL, LV_SLIDER_ORIENTATION_VERTICAL } lv_slider_orientation_t;
struct _lv_span_coords_t { lv_area_t heading; lv_area_t middle; lv_area_t trailing; };
typedef enum { LV_SWITCH_ORIENTATION_AUTO, LV_SWITCH_ORIENTATION_HORIZONTAL, LV_SWITCH_ORIENTATION_VERTICAL } lv_switch_orientation_t;
#endif
#if LVGL >= 90400
typedef lv_obj_t *(*lv_screen_create_cb_t)(void);
enum _lv_opacity_level_t { LV_OPA_TRANSP, LV_OPA_0 = 0, LV_OPA_10 = 25, LV_OPA_20 = 51, LV_OPA_30 = 76, LV_OPA_40 = 102, LV_OPA_50 = 127, LV_OPA_60 =
    153, LV_OPA_70 = 178, LV_OPA_80 = 204, LV_OPA_90 = 229, LV_OPA_100 = 255, LV_OPA_COVER = 255 };
enum _lv_tree_walk_mode_t { LV_TREE_WALK_PRE_ORDER, LV_TREE_WALK_POST_ORDER };
enum _lv_str_symbol_id_t { LV_STR_SYMBOL_BULLET, LV_STR_SYMBOL_AUDIO, LV_STR_SYMBOL_VIDEO, LV_STR_SYMBOL_LIST, LV_STR_SYMBOL_OK, LV_STR_SYMBOL_CLOSE,
    LV_STR_SYMBOL_POWER, LV_STR_SYMBOL_SETTINGS, LV_STR_SYMBOL_HOME, LV_STR_SYMBOL_DOWNLOAD, LV_STR_SYMBOL_DRIVE, LV_STR_SYMBOL_REFRESH,
    LV_STR_SYMBOL_MUTE, LV_STR_SYMBOL_VOLUME_MID, LV_STR_SYMBOL_VOLUME_MAX, LV_STR_SYMBOL_IMAGE, LV_STR_SYMBOL_TINT, LV_STR_SYMBOL_PREV,
    LV_STR_SYMBOL_PLAY, LV_STR_SYMBOL_PAUSE, LV_STR_SYMBOL_STOP, LV_STR_SYMBOL_NEXT, LV_STR_SYMBOL_EJECT, LV_STR_SYMBOL_LEFT, LV_STR_SYMBOL_RIGHT,
    LV_STR_SYMBOL_PLUS, LV_STR_SYMBOL_MINUS, LV_STR_SYMBOL_EYE_OPEN, LV_STR_SYMBOL_EYE_CLOSE, LV_STR_SYMBOL_WARNING, LV_STR_SYMBOL_SHUFFLE,
    LV_STR_SYMBOL_UP, LV_STR_SYMBOL_DOWN, LV_STR_SYMBOL_LOOP, LV_STR_SYMBOL_DIRECTORY, LV_STR_SYMBOL_UPLOAD, LV_STR_SYMBOL_CALL, LV_STR_SYMBOL_CUT,
    LV_STR_SYMBOL_COPY, LV_STR_SYMBOL_SAVE, LV_STR_SYMBOL_BARS, LV_STR_SYMBOL_ENVELOPE, LV_STR_SYMBOL_CHARGE, LV_STR_SYMBOL_PASTE, LV_STR_SYMBOL_BELL,
    LV_STR_SYMBOL_KEYBOARD, LV_STR_SYMBOL_GPS, LV_STR_SYMBOL_FILE, LV_STR_SYMBOL_WIFI, LV_STR_SYMBOL_BATTERY_FULL, LV_STR_SYMBOL_BATTERY_3,
    LV_STR_SYMBOL_BATTERY_2, LV_STR_SYMBOL_BATTERY_1, LV_STR_SYMBOL_BATTERY_EMPTY, LV_STR_SYMBOL_USB, LV_STR_SYMBOL_BLUETOOTH, LV_STR_SYMBOL_TRASH,
    LV_STR_SYMBOL_EDIT, LV_STR_SYMBOL_BACKSPACE, LV_STR_SYMBOL_SD_CARD, LV_STR_SYMBOL_NEW_LINE, LV_STR_SYMBOL_DUMMY };
#endif
#if LVGL >= 90400 && LVGL < 90500
enum _lv_style_id_t { LV_STYLE_PROP_INV, LV_STYLE_WIDTH, LV_STYLE_HEIGHT, LV_STYLE_LENGTH, LV_STYLE_MIN_WIDTH, LV_STYLE_MAX_WIDTH,
    LV_STYLE_MIN_HEIGHT, LV_STYLE_MAX_HEIGHT, LV_STYLE_X, LV_STYLE_Y, LV_STYLE_ALIGN, LV_STYLE_RADIUS = 12, LV_STYLE_RADIAL_OFFSET, LV_STYLE_PAD_RADIAL,
    LV_STYLE_PAD_TOP = 16, LV_STYLE_PAD_BOTTOM, LV_STYLE_PAD_LEFT, LV_STYLE_PAD_RIGHT, LV_STYLE_PAD_ROW, LV_STYLE_PAD_COLUMN, LV_STYLE_LAYOUT,
    LV_STYLE_MARGIN_TOP = 24, LV_STYLE_MARGIN_BOTTOM, LV_STYLE_MARGIN_LEFT, LV_STYLE_MARGIN_RIGHT, LV_STYLE_BG_COLOR, LV_STYLE_BG_OPA,
    LV_STYLE_BG_GRAD_DIR = 32, LV_STYLE_BG_MAIN_STOP, LV_STYLE_BG_GRAD_STOP, LV_STYLE_BG_GRAD_COLOR, LV_STYLE_BG_MAIN_OPA, LV_STYLE_BG_GRAD_OPA,
    LV_STYLE_BG_GRAD, LV_STYLE_BASE_DIR, LV_STYLE_BG_IMAGE_SRC, LV_STYLE_BG_IMAGE_OPA, LV_STYLE_BG_IMAGE_RECOLOR, LV_STYLE_BG_IMAGE_RECOLOR_OPA,
    LV_STYLE_BG_IMAGE_TILED, LV_STYLE_CLIP_CORNER, LV_STYLE_BORDER_WIDTH = 48, LV_STYLE_BORDER_COLOR, LV_STYLE_BORDER_OPA, LV_STYLE_BORDER_SIDE = 52,
    LV_STYLE_BORDER_POST, LV_STYLE_OUTLINE_WIDTH = 56, LV_STYLE_OUTLINE_COLOR, LV_STYLE_OUTLINE_OPA, LV_STYLE_OUTLINE_PAD, LV_STYLE_SHADOW_WIDTH,
    LV_STYLE_SHADOW_COLOR, LV_STYLE_SHADOW_OPA, LV_STYLE_SHADOW_OFFSET_X = 64, LV_STYLE_SHADOW_OFFSET_Y, LV_STYLE_SHADOW_SPREAD, LV_STYLE_IMAGE_OPA = 68,
    LV_STYLE_IMAGE_RECOLOR, LV_STYLE_IMAGE_RECOLOR_OPA, LV_STYLE_LINE_WIDTH = 72, LV_STYLE_LINE_DASH_WIDTH, LV_STYLE_LINE_DASH_GAP, LV_STYLE_LINE_ROUNDED,
    LV_STYLE_LINE_COLOR, LV_STYLE_LINE_OPA, LV_STYLE_ARC_WIDTH = 80, LV_STYLE_ARC_ROUNDED, LV_STYLE_ARC_COLOR, LV_STYLE_ARC_OPA, LV_STYLE_ARC_IMAGE_SRC,
    LV_STYLE_TEXT_COLOR = 88, LV_STYLE_TEXT_OPA, LV_STYLE_TEXT_FONT, LV_STYLE_TEXT_LETTER_SPACE, LV_STYLE_TEXT_LINE_SPACE, LV_STYLE_TEXT_DECOR,
    LV_STYLE_TEXT_ALIGN, LV_STYLE_TEXT_OUTLINE_STROKE_WIDTH, LV_STYLE_TEXT_OUTLINE_STROKE_OPA, LV_STYLE_TEXT_OUTLINE_STROKE_COLOR, LV_STYLE_OPA,
    LV_STYLE_OPA_LAYERED, LV_STYLE_COLOR_FILTER_DSC, LV_STYLE_COLOR_FILTER_OPA, LV_STYLE_ANIM, LV_STYLE_ANIM_DURATION, LV_STYLE_TRANSITION,
    LV_STYLE_BLEND_MODE, LV_STYLE_TRANSFORM_WIDTH, LV_STYLE_TRANSFORM_HEIGHT, LV_STYLE_TRANSLATE_X, LV_STYLE_TRANSLATE_Y, LV_STYLE_TRANSFORM_SCALE_X,
    LV_STYLE_TRANSFORM_SCALE_Y, LV_STYLE_TRANSFORM_ROTATION, LV_STYLE_TRANSFORM_PIVOT_X, LV_STYLE_TRANSFORM_PIVOT_Y, LV_STYLE_TRANSFORM_SKEW_X,
    LV_STYLE_TRANSFORM_SKEW_Y, LV_STYLE_BITMAP_MASK_SRC, LV_STYLE_ROTARY_SENSITIVITY, LV_STYLE_TRANSLATE_RADIAL, LV_STYLE_RECOLOR, LV_STYLE_RECOLOR_OPA,
    LV_STYLE_FLEX_FLOW, LV_STYLE_FLEX_MAIN_PLACE, LV_STYLE_FLEX_CROSS_PLACE, LV_STYLE_FLEX_TRACK_PLACE, LV_STYLE_FLEX_GROW, LV_STYLE_GRID_COLUMN_ALIGN,
    LV_STYLE_GRID_ROW_ALIGN, LV_STYLE_GRID_ROW_DSC_ARRAY, LV_STYLE_GRID_COLUMN_DSC_ARRAY, LV_STYLE_GRID_CELL_COLUMN_POS, LV_STYLE_GRID_CELL_COLUMN_SPAN,
    LV_STYLE_GRID_CELL_X_ALIGN, LV_STYLE_GRID_CELL_ROW_POS, LV_STYLE_GRID_CELL_ROW_SPAN, LV_STYLE_GRID_CELL_Y_ALIGN, LV_STYLE_IMAGE_COLORKEY,
    LV_STYLE_LAST_BUILT_IN_PROP, LV_STYLE_NUM_BUILT_IN_PROPS, LV_STYLE_PROP_ANY = 255, LV_STYLE_PROP_CONST = 255 };
#endif
#if LVGL >= 90500
enum _lv_style_id_t { LV_STYLE_PROP_INV, LV_STYLE_WIDTH, LV_STYLE_HEIGHT, LV_STYLE_LENGTH, LV_STYLE_ARC_OPA = 83, LV_STYLE_PROP_ANY = 255,
    LV_STYLE_PROP_CONST = 255, LV_STYLE_TRANSFORM_WIDTH = 4, LV_STYLE_TRANSFORM_HEIGHT, LV_STYLE_MIN_WIDTH = 8, LV_STYLE_MAX_WIDTH, LV_STYLE_MIN_HEIGHT,
    LV_STYLE_MAX_HEIGHT, LV_STYLE_TRANSLATE_X, LV_STYLE_TRANSLATE_Y, LV_STYLE_RADIAL_OFFSET, LV_STYLE_X = 16, LV_STYLE_Y, LV_STYLE_ALIGN, LV_STYLE_PAD_TOP
    = 24, LV_STYLE_PAD_BOTTOM, LV_STYLE_PAD_LEFT, LV_STYLE_PAD_RIGHT, LV_STYLE_PAD_RADIAL, LV_STYLE_PAD_ROW, LV_STYLE_PAD_COLUMN, LV_STYLE_MARGIN_TOP =
    32, LV_STYLE_MARGIN_BOTTOM, LV_STYLE_MARGIN_LEFT, LV_STYLE_MARGIN_RIGHT, LV_STYLE_BG_GRAD = 40, LV_STYLE_BG_GRAD_DIR, LV_STYLE_BG_MAIN_OPA,
    LV_STYLE_BG_GRAD_OPA, LV_STYLE_BG_GRAD_COLOR, LV_STYLE_BG_MAIN_STOP, LV_STYLE_BG_GRAD_STOP, LV_STYLE_BG_IMAGE_SRC = 48, LV_STYLE_BG_IMAGE_OPA,
    LV_STYLE_BG_IMAGE_RECOLOR_OPA, LV_STYLE_BG_IMAGE_TILED, LV_STYLE_BG_IMAGE_RECOLOR, LV_STYLE_BORDER_WIDTH = 56, LV_STYLE_BORDER_COLOR,
    LV_STYLE_BORDER_OPA, LV_STYLE_BORDER_POST, LV_STYLE_BORDER_SIDE, LV_STYLE_OUTLINE_WIDTH = 64, LV_STYLE_OUTLINE_COLOR, LV_STYLE_OUTLINE_OPA,
    LV_STYLE_OUTLINE_PAD, LV_STYLE_BG_OPA = 72, LV_STYLE_BG_COLOR, LV_STYLE_SHADOW_WIDTH, LV_STYLE_LINE_WIDTH, LV_STYLE_ARC_WIDTH, LV_STYLE_TEXT_FONT,
    LV_STYLE_IMAGE_RECOLOR_OPA, LV_STYLE_IMAGE_OPA = 80, LV_STYLE_SHADOW_OPA, LV_STYLE_LINE_OPA, LV_STYLE_TEXT_OPA = 84, LV_STYLE_SHADOW_COLOR = 88,
    LV_STYLE_IMAGE_RECOLOR, LV_STYLE_LINE_COLOR, LV_STYLE_ARC_COLOR, LV_STYLE_TEXT_COLOR, LV_STYLE_ARC_IMAGE_SRC = 96, LV_STYLE_SHADOW_OFFSET_X,
    LV_STYLE_SHADOW_OFFSET_Y, LV_STYLE_SHADOW_SPREAD, LV_STYLE_LINE_DASH_WIDTH, LV_STYLE_TEXT_ALIGN, LV_STYLE_TEXT_LETTER_SPACE, LV_STYLE_TEXT_LINE_SPACE,
    LV_STYLE_LINE_DASH_GAP, LV_STYLE_LINE_ROUNDED, LV_STYLE_IMAGE_COLORKEY, LV_STYLE_TEXT_OUTLINE_STROKE_WIDTH, LV_STYLE_TEXT_OUTLINE_STROKE_OPA,
    LV_STYLE_TEXT_OUTLINE_STROKE_COLOR, LV_STYLE_TEXT_DECOR, LV_STYLE_ARC_ROUNDED, LV_STYLE_OPA, LV_STYLE_OPA_LAYERED, LV_STYLE_COLOR_FILTER_DSC,
    LV_STYLE_COLOR_FILTER_OPA, LV_STYLE_ANIM, LV_STYLE_ANIM_DURATION, LV_STYLE_TRANSITION, LV_STYLE_RADIUS = 120, LV_STYLE_BITMAP_MASK_SRC,
    LV_STYLE_BLEND_MODE, LV_STYLE_ROTARY_SENSITIVITY, LV_STYLE_TRANSLATE_RADIAL, LV_STYLE_CLIP_CORNER = 128, LV_STYLE_BASE_DIR, LV_STYLE_RECOLOR,
    LV_STYLE_RECOLOR_OPA, LV_STYLE_LAYOUT, LV_STYLE_BLUR_RADIUS = 136, LV_STYLE_BLUR_BACKDROP, LV_STYLE_BLUR_QUALITY, LV_STYLE_DROP_SHADOW_RADIUS = 144,
    LV_STYLE_DROP_SHADOW_OFFSET_X, LV_STYLE_DROP_SHADOW_OFFSET_Y, LV_STYLE_DROP_SHADOW_COLOR, LV_STYLE_DROP_SHADOW_OPA, LV_STYLE_DROP_SHADOW_QUALITY,
    LV_STYLE_TRANSFORM_SCALE_X = 152, LV_STYLE_TRANSFORM_SCALE_Y, LV_STYLE_TRANSFORM_PIVOT_X, LV_STYLE_TRANSFORM_PIVOT_Y, LV_STYLE_TRANSFORM_ROTATION,
    LV_STYLE_TRANSFORM_SKEW_X, LV_STYLE_TRANSFORM_SKEW_Y, LV_STYLE_FLEX_FLOW = 160, LV_STYLE_FLEX_MAIN_PLACE, LV_STYLE_FLEX_CROSS_PLACE,
    LV_STYLE_FLEX_TRACK_PLACE, LV_STYLE_FLEX_GROW, LV_STYLE_GRID_COLUMN_DSC_ARRAY, LV_STYLE_GRID_ROW_DSC_ARRAY, LV_STYLE_GRID_COLUMN_ALIGN = 168,
    LV_STYLE_GRID_ROW_ALIGN, LV_STYLE_GRID_CELL_COLUMN_POS, LV_STYLE_GRID_CELL_COLUMN_SPAN, LV_STYLE_GRID_CELL_X_ALIGN, LV_STYLE_GRID_CELL_ROW_POS,
    LV_STYLE_GRID_CELL_ROW_SPAN, LV_STYLE_GRID_CELL_Y_ALIGN, LV_STYLE_LAST_BUILT_IN_PROP, LV_STYLE_NUM_BUILT_IN_PROPS };
typedef bool (*lv_layout_get_min_size_cb_t)(lv_obj_t *, int32_t *, bool, void *);
typedef struct { lv_layout_update_cb_t layout_update_cb; lv_layout_get_min_size_cb_t get_min_size_cb; } lv_layout_callbacks_t;
typedef lv_key_t (*lv_indev_key_remap_cb_t)(lv_indev_t *, lv_key_t);
#endif

extern const lv_font_t lv_font_montserrat_8;
extern const lv_font_t lv_font_montserrat_10;
extern const lv_font_t lv_font_montserrat_12;
extern const lv_font_t lv_font_montserrat_14;
extern const lv_font_t lv_font_montserrat_16;
extern const lv_font_t lv_font_montserrat_18;
extern const lv_font_t lv_font_montserrat_20;
extern const lv_font_t lv_font_montserrat_22;
extern const lv_font_t lv_font_montserrat_24;
extern const lv_font_t lv_font_montserrat_26;
extern const lv_font_t lv_font_montserrat_28;
extern const lv_font_t lv_font_montserrat_30;
extern const lv_font_t lv_font_montserrat_32;
extern const lv_font_t lv_font_montserrat_34;
extern const lv_font_t lv_font_montserrat_36;
extern const lv_font_t lv_font_montserrat_38;
extern const lv_font_t lv_font_montserrat_40;
extern const lv_font_t lv_font_montserrat_42;
extern const lv_font_t lv_font_montserrat_44;
extern const lv_font_t lv_font_montserrat_46;
extern const lv_font_t lv_font_montserrat_48;
extern const lv_font_t lv_font_montserrat_28_compressed;
extern const lv_font_t lv_font_dejavu_16_persian_hebrew;
extern const lv_font_t lv_font_unscii_8;
extern const lv_font_t lv_font_unscii_16;
extern const lv_obj_class_t lv_obj_class;
extern const lv_obj_class_t lv_arc_class;
extern const lv_obj_class_t lv_label_class;
extern const lv_obj_class_t lv_line_class;
extern const lv_obj_class_t lv_table_class;
extern const lv_obj_class_t lv_checkbox_class;
extern const lv_obj_class_t lv_bar_class;
extern const lv_obj_class_t lv_slider_class;
extern const lv_obj_class_t lv_dropdown_class;
extern const lv_obj_class_t lv_dropdownlist_class;
extern const lv_obj_class_t lv_roller_class;
extern const lv_obj_class_t lv_textarea_class;
extern const lv_obj_class_t lv_canvas_class;
extern const lv_obj_class_t lv_switch_class;
extern const lv_obj_class_t lv_qrcode_class;
extern const lv_obj_class_t lv_animimg_class;
extern const lv_obj_class_t lv_calendar_class;
extern const lv_obj_class_t lv_calendar_header_arrow_class;
extern const lv_obj_class_t lv_calendar_header_dropdown_class;
extern const lv_obj_class_t lv_chart_class;
extern const lv_obj_class_t lv_keyboard_class;
extern const lv_obj_class_t lv_list_class;
extern const lv_obj_class_t lv_list_text_class;
extern const lv_obj_class_t lv_menu_class;
extern const lv_obj_class_t lv_menu_page_class;
extern const lv_obj_class_t lv_menu_cont_class;
extern const lv_obj_class_t lv_menu_section_class;
extern const lv_obj_class_t lv_menu_separator_class;
extern const lv_obj_class_t lv_menu_sidebar_cont_class;
extern const lv_obj_class_t lv_menu_main_cont_class;
extern const lv_obj_class_t lv_menu_sidebar_header_cont_class;
extern const lv_obj_class_t lv_menu_main_header_cont_class;
extern const lv_obj_class_t lv_msgbox_class;
extern const lv_obj_class_t lv_msgbox_content_class;
extern const lv_obj_class_t lv_msgbox_backdrop_class;
extern const lv_obj_class_t lv_spinbox_class;
extern const lv_obj_class_t lv_spinner_class;
extern const lv_obj_class_t lv_tabview_class;
extern const lv_obj_class_t lv_tileview_class;
extern const lv_obj_class_t lv_tileview_tile_class;
extern const lv_obj_class_t lv_win_class;
extern const lv_obj_class_t lv_led_class;
extern const lv_obj_class_t lv_spangroup_class;
#if LVGL < 90202
extern const lv_font_t lv_font_montserrat_12_subpx;
extern const lv_obj_class_t lv_btn_class;
extern const lv_obj_class_t lv_img_class;
extern const lv_obj_class_t lv_btnmatrix_class;
extern uint16_t LV_LAYOUT_FLEX;
extern lv_style_prop_t LV_STYLE_FLEX_FLOW;
extern lv_style_prop_t LV_STYLE_FLEX_MAIN_PLACE;
extern lv_style_prop_t LV_STYLE_FLEX_CROSS_PLACE;
extern lv_style_prop_t LV_STYLE_FLEX_TRACK_PLACE;
extern lv_style_prop_t LV_STYLE_FLEX_GROW;
extern uint16_t LV_LAYOUT_GRID;
extern lv_style_prop_t LV_STYLE_GRID_COLUMN_DSC_ARRAY;
extern lv_style_prop_t LV_STYLE_GRID_COLUMN_ALIGN;
extern lv_style_prop_t LV_STYLE_GRID_ROW_DSC_ARRAY;
extern lv_style_prop_t LV_STYLE_GRID_ROW_ALIGN;
extern lv_style_prop_t LV_STYLE_GRID_CELL_COLUMN_POS;
extern lv_style_prop_t LV_STYLE_GRID_CELL_COLUMN_SPAN;
extern lv_style_prop_t LV_STYLE_GRID_CELL_X_ALIGN;
extern lv_style_prop_t LV_STYLE_GRID_CELL_ROW_POS;
extern lv_style_prop_t LV_STYLE_GRID_CELL_ROW_SPAN;
extern lv_style_prop_t LV_STYLE_GRID_CELL_Y_ALIGN;
extern const lv_obj_class_t lv_list_btn_class;
extern const lv_obj_class_t lv_meter_class;
extern const lv_obj_class_t lv_colorwheel_class;
extern const lv_obj_class_t lv_imgbtn_class;
#endif
#if LVGL >= 90202
extern const lv_obj_class_t lv_image_class;
extern const lv_obj_class_t lv_button_class;
extern const lv_obj_class_t lv_buttonmatrix_class;
extern const lv_obj_class_t lv_imagebutton_class;
extern const lv_obj_class_t lv_list_button_class;
extern const lv_obj_class_t lv_msgbox_header_class;
extern const lv_obj_class_t lv_msgbox_footer_class;
extern const lv_obj_class_t lv_msgbox_header_button_class;
extern const lv_obj_class_t lv_msgbox_footer_button_class;
extern const lv_obj_class_t lv_scale_class;
#endif
#if LVGL >= 90300
extern const lv_font_class_t lv_binfont_font_class;
extern const lv_font_class_t lv_builtin_font_class;
#endif
#if LVGL >= 90400
extern const lv_obj_class_t lv_arclabel_class;
#endif

void lv_tick_inc(uint32_t);
uint32_t lv_tick_get(void);
uint32_t lv_tick_elaps(uint32_t);
uint32_t lv_timer_handler(void);
uint32_t lv_timer_handler_run_in_period(uint32_t);
lv_timer_t *lv_timer_create_basic(void);
lv_timer_t *lv_timer_create(lv_timer_cb_t, uint32_t, void *);
void lv_timer_pause(lv_timer_t *);
void lv_timer_resume(lv_timer_t *);
void lv_timer_set_cb(lv_timer_t *, lv_timer_cb_t);
void lv_timer_set_period(lv_timer_t *, uint32_t);
void lv_timer_ready(lv_timer_t *);
void lv_timer_set_repeat_count(lv_timer_t *, int32_t);
void lv_timer_reset(lv_timer_t *);
void lv_timer_enable(bool);
lv_timer_t *lv_timer_get_next(lv_timer_t *);
void lv_mem_init(void);
void lv_mem_deinit(void);
void lv_mem_monitor(lv_mem_monitor_t *);
void *lv_memcpy(void *, const void *, size_t);
void lv_memset(void *, uint8_t, size_t);
void lv_anim_init(lv_anim_t *);
void lv_anim_set_var(lv_anim_t *, void *);
void lv_anim_set_exec_cb(lv_anim_t *, lv_anim_exec_xcb_t);
void lv_anim_set_delay(lv_anim_t *, uint32_t);
void lv_anim_set_values(lv_anim_t *, int32_t, int32_t);
void lv_anim_set_custom_exec_cb(lv_anim_t *, lv_anim_custom_exec_cb_t);
void lv_anim_set_path_cb(lv_anim_t *, lv_anim_path_cb_t);
void lv_anim_set_start_cb(lv_anim_t *, lv_anim_start_cb_t);
void lv_anim_set_get_value_cb(lv_anim_t *, lv_anim_get_value_cb_t);
void lv_anim_set_deleted_cb(lv_anim_t *, lv_anim_deleted_cb_t);
void lv_anim_set_repeat_delay(lv_anim_t *, uint32_t);
void lv_anim_set_early_apply(lv_anim_t *, bool);
void lv_anim_set_user_data(lv_anim_t *, void *);
lv_anim_t *lv_anim_start(const lv_anim_t *);
lv_anim_t *lv_anim_get(void *, lv_anim_exec_xcb_t);
lv_anim_t *lv_anim_custom_get(lv_anim_t *, lv_anim_custom_exec_cb_t);
uint16_t lv_anim_count_running(void);
uint32_t lv_anim_speed_to_time(uint32_t, int32_t, int32_t);
void lv_anim_refr_now(void);
int32_t lv_anim_path_linear(const lv_anim_t *);
int32_t lv_anim_path_ease_in(const lv_anim_t *);
int32_t lv_anim_path_ease_out(const lv_anim_t *);
int32_t lv_anim_path_ease_in_out(const lv_anim_t *);
int32_t lv_anim_path_overshoot(const lv_anim_t *);
int32_t lv_anim_path_bounce(const lv_anim_t *);
int32_t lv_anim_path_step(const lv_anim_t *);
lv_anim_timeline_t *lv_anim_timeline_create(void);
uint32_t lv_anim_timeline_start(lv_anim_timeline_t *);
void lv_anim_timeline_set_reverse(lv_anim_timeline_t *, bool);
void lv_anim_timeline_set_progress(lv_anim_timeline_t *, uint16_t);
uint32_t lv_anim_timeline_get_playtime(lv_anim_timeline_t *);
bool lv_anim_timeline_get_reverse(lv_anim_timeline_t *);
void lv_area_copy(lv_area_t *, const lv_area_t *);
uint32_t lv_area_get_size(const lv_area_t *);
bool lv_font_get_glyph_dsc(const lv_font_t *, lv_font_glyph_dsc_t *, uint32_t, uint32_t);
uint16_t lv_font_get_glyph_width(const lv_font_t *, uint32_t, uint32_t);
lv_color_t lv_color_mix(lv_color_t, lv_color_t, uint8_t);
uint8_t lv_color_brightness(lv_color_t);
lv_color_t lv_color_make(uint8_t, uint8_t, uint8_t);
lv_color_t lv_color_hex(uint32_t);
lv_color_t lv_color_hex3(uint32_t);
lv_color_t lv_color_lighten(lv_color_t, lv_opa_t);
lv_color_t lv_color_darken(lv_color_t, lv_opa_t);
lv_color_hsv_t lv_color_to_hsv(lv_color_t);
lv_color_t lv_palette_main(lv_palette_t);
lv_color_t lv_color_white(void);
lv_color_t lv_color_black(void);
lv_color_t lv_palette_lighten(lv_palette_t, uint8_t);
lv_color_t lv_palette_darken(lv_palette_t, uint8_t);
void lv_style_init(lv_style_t *);
void lv_style_reset(lv_style_t *);
lv_style_prop_t lv_style_register_prop(uint8_t);
bool lv_style_remove_prop(lv_style_t *, lv_style_prop_t);
void lv_style_set_prop(lv_style_t *, lv_style_prop_t, lv_style_value_t);
lv_style_value_t lv_style_prop_get_default(lv_style_prop_t);
void lv_style_set_align(lv_style_t *, lv_align_t);
void lv_style_set_bg_color(lv_style_t *, lv_color_t);
void lv_style_set_bg_opa(lv_style_t *, lv_opa_t);
void lv_style_set_bg_grad_color(lv_style_t *, lv_color_t);
void lv_style_set_bg_grad_dir(lv_style_t *, lv_grad_dir_t);
void lv_style_set_bg_grad(lv_style_t *, const lv_grad_dsc_t *);
void lv_style_set_border_color(lv_style_t *, lv_color_t);
void lv_style_set_border_opa(lv_style_t *, lv_opa_t);
void lv_style_set_border_side(lv_style_t *, lv_border_side_t);
void lv_style_set_border_post(lv_style_t *, bool);
void lv_style_set_outline_color(lv_style_t *, lv_color_t);
void lv_style_set_outline_opa(lv_style_t *, lv_opa_t);
void lv_style_set_shadow_color(lv_style_t *, lv_color_t);
void lv_style_set_shadow_opa(lv_style_t *, lv_opa_t);
void lv_style_set_line_rounded(lv_style_t *, bool);
void lv_style_set_line_color(lv_style_t *, lv_color_t);
void lv_style_set_line_opa(lv_style_t *, lv_opa_t);
void lv_style_set_arc_rounded(lv_style_t *, bool);
void lv_style_set_arc_color(lv_style_t *, lv_color_t);
void lv_style_set_arc_opa(lv_style_t *, lv_opa_t);
void lv_style_set_text_color(lv_style_t *, lv_color_t);
void lv_style_set_text_opa(lv_style_t *, lv_opa_t);
void lv_style_set_text_font(lv_style_t *, const lv_font_t *);
void lv_style_set_text_decor(lv_style_t *, lv_text_decor_t);
void lv_style_set_text_align(lv_style_t *, lv_text_align_t);
void lv_style_set_clip_corner(lv_style_t *, bool);
void lv_style_set_opa(lv_style_t *, lv_opa_t);
void lv_style_set_opa_layered(lv_style_t *, lv_opa_t);
void lv_style_set_color_filter_dsc(lv_style_t *, const lv_color_filter_dsc_t *);
void lv_style_set_color_filter_opa(lv_style_t *, lv_opa_t);
void lv_style_set_anim(lv_style_t *, const lv_anim_t *);
void lv_style_set_transition(lv_style_t *, const lv_style_transition_dsc_t *);
void lv_style_set_blend_mode(lv_style_t *, lv_blend_mode_t);
void lv_style_set_layout(lv_style_t *, uint16_t);
void lv_style_set_base_dir(lv_style_t *, lv_base_dir_t);
bool lv_style_prop_has_flag(lv_style_prop_t, uint8_t);
uint32_t lv_layout_register(lv_layout_update_cb_t, void *);
void lv_indev_delete(lv_indev_t *);
lv_indev_t *lv_indev_get_next(lv_indev_t *);
void lv_obj_report_style_change(lv_style_t *);
lv_event_code_t lv_event_get_code(lv_event_t *);
void *lv_event_get_param(lv_event_t *);
void *lv_event_get_user_data(lv_event_t *);
void lv_event_stop_bubbling(lv_event_t *);
void lv_event_stop_processing(lv_event_t *);
uint32_t lv_event_register_id(void);
lv_indev_t *lv_event_get_indev(lv_event_t *);
const lv_area_t *lv_event_get_old_size(lv_event_t *);
uint32_t lv_event_get_key(lv_event_t *);
lv_anim_t *lv_event_get_scroll_anim(lv_event_t *);
lv_point_t *lv_event_get_self_size_info(lv_event_t *);
lv_hit_test_info_t *lv_event_get_hit_test_info(lv_event_t *);
const lv_area_t *lv_event_get_cover_area(lv_event_t *);
void lv_event_set_cover_res(lv_event_t *, lv_cover_res_t);
lv_group_t *lv_group_create(void);
void lv_group_set_default(lv_group_t *);
lv_group_t *lv_group_get_default(void);
void lv_group_remove_all_objs(lv_group_t *);
void lv_group_focus_next(lv_group_t *);
void lv_group_focus_prev(lv_group_t *);
void lv_group_focus_freeze(lv_group_t *, bool);
void lv_group_set_focus_cb(lv_group_t *, lv_group_focus_cb_t);
void lv_group_set_edge_cb(lv_group_t *, lv_group_edge_cb_t);
void lv_group_set_refocus_policy(lv_group_t *, lv_group_refocus_policy_t);
void lv_group_set_editing(lv_group_t *, bool);
void lv_group_set_wrap(lv_group_t *, bool);
lv_group_focus_cb_t lv_group_get_focus_cb(const lv_group_t *);
lv_group_edge_cb_t lv_group_get_edge_cb(const lv_group_t *);
bool lv_group_get_editing(const lv_group_t *);
bool lv_group_get_wrap(lv_group_t *);
uint32_t lv_group_get_obj_count(lv_group_t *);
void lv_init(void);
void lv_deinit(void);
bool lv_is_initialized(void);
lv_obj_t *lv_obj_create(lv_obj_t *);
void lv_obj_add_flag(lv_obj_t *, lv_obj_flag_t);
void lv_obj_add_state(lv_obj_t *, lv_state_t);
void lv_obj_set_user_data(lv_obj_t *, void *);
bool lv_obj_has_flag(const lv_obj_t *, lv_obj_flag_t);
bool lv_obj_has_flag_any(const lv_obj_t *, lv_obj_flag_t);
lv_state_t lv_obj_get_state(const lv_obj_t *);
bool lv_obj_has_state(const lv_obj_t *, lv_state_t);
void *lv_obj_get_user_data(lv_obj_t *);
bool lv_obj_check_type(const lv_obj_t *, const lv_obj_class_t *);
bool lv_obj_has_class(const lv_obj_t *, const lv_obj_class_t *);
const lv_obj_class_t *lv_obj_get_class(const lv_obj_t *);
bool lv_obj_is_valid(const lv_obj_t *);
void lv_indev_read_timer_cb(lv_timer_t *);
void lv_indev_enable(lv_indev_t *, bool);
lv_indev_type_t lv_indev_get_type(const lv_indev_t *);
void lv_indev_reset(lv_indev_t *, lv_obj_t *);
void lv_indev_reset_long_press(lv_indev_t *);
void lv_indev_set_cursor(lv_indev_t *, lv_obj_t *);
void lv_indev_set_group(lv_indev_t *, lv_group_t *);
void lv_indev_set_button_points(lv_indev_t *, const lv_point_t *);
void lv_indev_get_point(const lv_indev_t *, lv_point_t *);
lv_dir_t lv_indev_get_gesture_dir(const lv_indev_t *);
uint32_t lv_indev_get_key(const lv_indev_t *);
lv_dir_t lv_indev_get_scroll_dir(const lv_indev_t *);
lv_obj_t *lv_indev_get_scroll_obj(const lv_indev_t *);
void lv_indev_get_vect(const lv_indev_t *, lv_point_t *);
void lv_indev_wait_release(lv_indev_t *);
lv_obj_t *lv_indev_search_obj(lv_obj_t *, lv_point_t *);
void lv_theme_apply(lv_obj_t *);
const lv_font_t *lv_theme_get_font_small(lv_obj_t *);
const lv_font_t *lv_theme_get_font_normal(lv_obj_t *);
const lv_font_t *lv_theme_get_font_large(lv_obj_t *);
lv_color_t lv_theme_get_color_primary(lv_obj_t *);
lv_color_t lv_theme_get_color_secondary(lv_obj_t *);
lv_obj_t *lv_layer_top(void);
lv_obj_t *lv_layer_sys(void);
bool lv_font_get_glyph_dsc_fmt_txt(const lv_font_t *, lv_font_glyph_dsc_t *, uint32_t, uint32_t);
lv_obj_t *lv_arc_create(lv_obj_t *);
void lv_arc_set_mode(lv_obj_t *, lv_arc_mode_t);
lv_arc_mode_t lv_arc_get_mode(const lv_obj_t *);
lv_obj_t *lv_label_create(lv_obj_t *);
void lv_label_set_text(lv_obj_t *, const char *);
void lv_label_set_text_fmt(lv_obj_t *, const char *, ...) __attribute__((format(printf, 2, 3)));
void lv_label_set_text_static(lv_obj_t *, const char *);
void lv_label_set_long_mode(lv_obj_t *, lv_label_long_mode_t);
char *lv_label_get_text(const lv_obj_t *);
lv_label_long_mode_t lv_label_get_long_mode(const lv_obj_t *);
void lv_label_get_letter_pos(const lv_obj_t *, uint32_t, lv_point_t *);
bool lv_label_is_char_under_pos(const lv_obj_t *, lv_point_t *);
uint32_t lv_label_get_text_selection_start(const lv_obj_t *);
uint32_t lv_label_get_text_selection_end(const lv_obj_t *);
void lv_label_ins_text(lv_obj_t *, uint32_t, const char *);
void lv_label_cut_text(lv_obj_t *, uint32_t, uint32_t);
lv_obj_t *lv_line_create(lv_obj_t *);
void lv_line_set_y_invert(lv_obj_t *, bool);
bool lv_line_get_y_invert(const lv_obj_t *);
lv_obj_t *lv_table_create(lv_obj_t *);
void lv_table_set_cell_user_data(lv_obj_t *, uint16_t, uint16_t, void *);
void *lv_table_get_cell_user_data(lv_obj_t *, uint16_t, uint16_t);
lv_obj_t *lv_checkbox_create(lv_obj_t *);
void lv_checkbox_set_text(lv_obj_t *, const char *);
void lv_checkbox_set_text_static(lv_obj_t *, const char *);
const char *lv_checkbox_get_text(const lv_obj_t *);
lv_obj_t *lv_bar_create(lv_obj_t *);
void lv_bar_set_value(lv_obj_t *, int32_t, lv_anim_enable_t);
void lv_bar_set_start_value(lv_obj_t *, int32_t, lv_anim_enable_t);
void lv_bar_set_range(lv_obj_t *, int32_t, int32_t);
void lv_bar_set_mode(lv_obj_t *, lv_bar_mode_t);
int32_t lv_bar_get_value(const lv_obj_t *);
int32_t lv_bar_get_start_value(const lv_obj_t *);
int32_t lv_bar_get_min_value(const lv_obj_t *);
int32_t lv_bar_get_max_value(const lv_obj_t *);
lv_bar_mode_t lv_bar_get_mode(lv_obj_t *);
lv_obj_t *lv_slider_create(lv_obj_t *);
void lv_slider_set_value(lv_obj_t *, int32_t, lv_anim_enable_t);
void lv_slider_set_range(lv_obj_t *, int32_t, int32_t);
void lv_slider_set_mode(lv_obj_t *, lv_slider_mode_t);
int32_t lv_slider_get_value(const lv_obj_t *);
int32_t lv_slider_get_left_value(const lv_obj_t *);
int32_t lv_slider_get_min_value(const lv_obj_t *);
int32_t lv_slider_get_max_value(const lv_obj_t *);
bool lv_slider_is_dragged(const lv_obj_t *);
lv_slider_mode_t lv_slider_get_mode(lv_obj_t *);
lv_obj_t *lv_dropdown_create(lv_obj_t *);
void lv_dropdown_set_text(lv_obj_t *, const char *);
void lv_dropdown_set_options(lv_obj_t *, const char *);
void lv_dropdown_set_options_static(lv_obj_t *, const char *);
void lv_dropdown_add_option(lv_obj_t *, const char *, uint32_t);
void lv_dropdown_clear_options(lv_obj_t *);
void lv_dropdown_set_dir(lv_obj_t *, lv_dir_t);
void lv_dropdown_set_symbol(lv_obj_t *, const void *);
void lv_dropdown_set_selected_highlight(lv_obj_t *, bool);
lv_obj_t *lv_dropdown_get_list(lv_obj_t *);
const char *lv_dropdown_get_text(lv_obj_t *);
const char *lv_dropdown_get_options(const lv_obj_t *);
void lv_dropdown_get_selected_str(const lv_obj_t *, char *, uint32_t);
int32_t lv_dropdown_get_option_index(lv_obj_t *, const char *);
const char *lv_dropdown_get_symbol(lv_obj_t *);
bool lv_dropdown_get_selected_highlight(lv_obj_t *);
lv_dir_t lv_dropdown_get_dir(const lv_obj_t *);
void lv_dropdown_open(lv_obj_t *);
void lv_dropdown_close(lv_obj_t *);
bool lv_dropdown_is_open(lv_obj_t *);
lv_obj_t *lv_roller_create(lv_obj_t *);
void lv_roller_set_options(lv_obj_t *, const char *, lv_roller_mode_t);
void lv_roller_get_selected_str(const lv_obj_t *, char *, uint32_t);
const char *lv_roller_get_options(const lv_obj_t *);
lv_obj_t *lv_textarea_create(lv_obj_t *);
void lv_textarea_add_char(lv_obj_t *, uint32_t);
void lv_textarea_add_text(lv_obj_t *, const char *);
void lv_textarea_set_text(lv_obj_t *, const char *);
void lv_textarea_set_placeholder_text(lv_obj_t *, const char *);
void lv_textarea_set_cursor_pos(lv_obj_t *, int32_t);
void lv_textarea_set_cursor_click_pos(lv_obj_t *, bool);
void lv_textarea_set_password_mode(lv_obj_t *, bool);
void lv_textarea_set_password_bullet(lv_obj_t *, const char *);
void lv_textarea_set_one_line(lv_obj_t *, bool);
void lv_textarea_set_accepted_chars(lv_obj_t *, const char *);
void lv_textarea_set_max_length(lv_obj_t *, uint32_t);
void lv_textarea_set_insert_replace(lv_obj_t *, const char *);
void lv_textarea_set_text_selection(lv_obj_t *, bool);
void lv_textarea_set_align(lv_obj_t *, lv_text_align_t);
const char *lv_textarea_get_text(const lv_obj_t *);
const char *lv_textarea_get_placeholder_text(lv_obj_t *);
lv_obj_t *lv_textarea_get_label(const lv_obj_t *);
uint32_t lv_textarea_get_cursor_pos(const lv_obj_t *);
bool lv_textarea_get_cursor_click_pos(lv_obj_t *);
bool lv_textarea_get_password_mode(const lv_obj_t *);
const char *lv_textarea_get_password_bullet(lv_obj_t *);
bool lv_textarea_get_one_line(const lv_obj_t *);
const char *lv_textarea_get_accepted_chars(lv_obj_t *);
uint32_t lv_textarea_get_max_length(lv_obj_t *);
bool lv_textarea_text_is_selected(const lv_obj_t *);
bool lv_textarea_get_text_selection(lv_obj_t *);
void lv_textarea_clear_selection(lv_obj_t *);
void lv_textarea_cursor_right(lv_obj_t *);
void lv_textarea_cursor_left(lv_obj_t *);
void lv_textarea_cursor_down(lv_obj_t *);
void lv_textarea_cursor_up(lv_obj_t *);
lv_obj_t *lv_canvas_create(lv_obj_t *);
lv_obj_t *lv_switch_create(lv_obj_t *);
void lv_obj_move_foreground(lv_obj_t *);
void lv_obj_move_background(lv_obj_t *);
void lv_flex_init(void);
void lv_obj_set_flex_flow(lv_obj_t *, lv_flex_flow_t);
void lv_obj_set_flex_align(lv_obj_t *, lv_flex_align_t, lv_flex_align_t, lv_flex_align_t);
void lv_obj_set_flex_grow(lv_obj_t *, uint8_t);
void lv_style_set_flex_flow(lv_style_t *, lv_flex_flow_t);
void lv_style_set_flex_main_place(lv_style_t *, lv_flex_align_t);
void lv_style_set_flex_cross_place(lv_style_t *, lv_flex_align_t);
void lv_style_set_flex_track_place(lv_style_t *, lv_flex_align_t);
void lv_style_set_flex_grow(lv_style_t *, uint8_t);
void lv_obj_set_style_flex_flow(lv_obj_t *, lv_flex_flow_t, lv_style_selector_t);
void lv_obj_set_style_flex_main_place(lv_obj_t *, lv_flex_align_t, lv_style_selector_t);
void lv_obj_set_style_flex_cross_place(lv_obj_t *, lv_flex_align_t, lv_style_selector_t);
void lv_obj_set_style_flex_track_place(lv_obj_t *, lv_flex_align_t, lv_style_selector_t);
void lv_obj_set_style_flex_grow(lv_obj_t *, uint8_t, lv_style_selector_t);
void lv_grid_init(void);
void lv_obj_set_grid_align(lv_obj_t *, lv_grid_align_t, lv_grid_align_t);
void lv_style_set_grid_row_align(lv_style_t *, lv_grid_align_t);
void lv_style_set_grid_column_align(lv_style_t *, lv_grid_align_t);
void lv_obj_set_style_grid_row_align(lv_obj_t *, lv_grid_align_t, lv_style_selector_t);
void lv_obj_set_style_grid_column_align(lv_obj_t *, lv_grid_align_t, lv_style_selector_t);
lv_theme_t *lv_theme_default_get(void);
lv_obj_t *lv_animimg_create(lv_obj_t *);
void lv_animimg_start(lv_obj_t *);
void lv_animimg_set_duration(lv_obj_t *, uint32_t);
lv_obj_t *lv_calendar_create(lv_obj_t *);
void lv_calendar_set_today_date(lv_obj_t *, uint32_t, uint32_t, uint32_t);
void lv_calendar_set_day_names(lv_obj_t *, const char **);
lv_obj_t *lv_calendar_get_btnmatrix(const lv_obj_t *);
const lv_calendar_date_t *lv_calendar_get_today_date(const lv_obj_t *);
const lv_calendar_date_t *lv_calendar_get_showed_date(const lv_obj_t *);
lv_calendar_date_t *lv_calendar_get_highlighted_dates(const lv_obj_t *);
void lv_calendar_header_dropdown_set_year_list(lv_obj_t *, const char *);
lv_obj_t *lv_chart_create(lv_obj_t *);
void lv_chart_set_type(lv_obj_t *, lv_chart_type_t);
void lv_chart_set_update_mode(lv_obj_t *, lv_chart_update_mode_t);
lv_chart_type_t lv_chart_get_type(const lv_obj_t *);
void lv_chart_refresh(lv_obj_t *);
lv_chart_series_t *lv_chart_add_series(lv_obj_t *, lv_color_t, lv_chart_axis_t);
void lv_chart_remove_series(lv_obj_t *, lv_chart_series_t *);
void lv_chart_hide_series(lv_obj_t *, lv_chart_series_t *, bool);
void lv_chart_set_series_color(lv_obj_t *, lv_chart_series_t *, lv_color_t);
lv_chart_series_t *lv_chart_get_series_next(const lv_obj_t *, const lv_chart_series_t *);
lv_chart_cursor_t *lv_chart_add_cursor(lv_obj_t *, lv_color_t, lv_dir_t);
void lv_chart_set_cursor_pos(lv_obj_t *, lv_chart_cursor_t *, lv_point_t *);
lv_point_t lv_chart_get_cursor_point(lv_obj_t *, lv_chart_cursor_t *);
uint32_t lv_chart_get_pressed_point(const lv_obj_t *);
lv_obj_t *lv_keyboard_create(lv_obj_t *);
void lv_keyboard_set_textarea(lv_obj_t *, lv_obj_t *);
void lv_keyboard_set_mode(lv_obj_t *, lv_keyboard_mode_t);
void lv_keyboard_set_popovers(lv_obj_t *, bool);
lv_obj_t *lv_keyboard_get_textarea(const lv_obj_t *);
lv_keyboard_mode_t lv_keyboard_get_mode(const lv_obj_t *);
void lv_keyboard_def_event_cb(lv_event_t *);
lv_obj_t *lv_list_create(lv_obj_t *);
lv_obj_t *lv_list_add_text(lv_obj_t *, const char *);
lv_obj_t *lv_menu_create(lv_obj_t *);
lv_obj_t *lv_menu_cont_create(lv_obj_t *);
lv_obj_t *lv_menu_section_create(lv_obj_t *);
lv_obj_t *lv_menu_separator_create(lv_obj_t *);
void lv_menu_set_page(lv_obj_t *, lv_obj_t *);
void lv_menu_set_sidebar_page(lv_obj_t *, lv_obj_t *);
void lv_menu_set_mode_header(lv_obj_t *, lv_menu_mode_header_t);
void lv_menu_set_load_page_event(lv_obj_t *, lv_obj_t *, lv_obj_t *);
lv_obj_t *lv_menu_get_cur_main_page(lv_obj_t *);
lv_obj_t *lv_menu_get_cur_sidebar_page(lv_obj_t *);
lv_obj_t *lv_menu_get_main_header(lv_obj_t *);
lv_obj_t *lv_menu_get_sidebar_header(lv_obj_t *);
void lv_menu_clear_history(lv_obj_t *);
lv_obj_t *lv_msgbox_get_title(lv_obj_t *);
lv_obj_t *lv_msgbox_get_content(lv_obj_t *);
void lv_msgbox_close(lv_obj_t *);
void lv_msgbox_close_async(lv_obj_t *);
lv_obj_t *lv_spinbox_create(lv_obj_t *);
void lv_spinbox_set_value(lv_obj_t *, int32_t);
void lv_spinbox_set_rollover(lv_obj_t *, bool);
void lv_spinbox_set_step(lv_obj_t *, uint32_t);
void lv_spinbox_set_range(lv_obj_t *, int32_t, int32_t);
void lv_spinbox_set_digit_step_direction(lv_obj_t *, lv_dir_t);
bool lv_spinbox_get_rollover(lv_obj_t *);
int32_t lv_spinbox_get_value(lv_obj_t *);
int32_t lv_spinbox_get_step(lv_obj_t *);
void lv_spinbox_step_next(lv_obj_t *);
void lv_spinbox_step_prev(lv_obj_t *);
void lv_spinbox_increment(lv_obj_t *);
void lv_spinbox_decrement(lv_obj_t *);
lv_obj_t *lv_tabview_add_tab(lv_obj_t *, const char *);
lv_obj_t *lv_tabview_get_content(lv_obj_t *);
lv_obj_t *lv_tileview_create(lv_obj_t *);
lv_obj_t *lv_tileview_add_tile(lv_obj_t *, uint8_t, uint8_t, lv_dir_t);
lv_obj_t *lv_win_add_title(lv_obj_t *, const char *);
lv_obj_t *lv_win_get_header(lv_obj_t *);
lv_obj_t *lv_win_get_content(lv_obj_t *);
lv_obj_t *lv_led_create(lv_obj_t *);
void lv_led_set_color(lv_obj_t *, lv_color_t);
void lv_led_set_brightness(lv_obj_t *, uint8_t);
void lv_led_on(lv_obj_t *);
void lv_led_off(lv_obj_t *);
void lv_led_toggle(lv_obj_t *);
uint8_t lv_led_get_brightness(const lv_obj_t *);
lv_obj_t *lv_spangroup_create(lv_obj_t *);
void lv_span_set_text(lv_span_t *, const char *);
void lv_span_set_text_static(lv_span_t *, const char *);
void lv_spangroup_set_align(lv_obj_t *, lv_text_align_t);
void lv_spangroup_set_overflow(lv_obj_t *, lv_span_overflow_t);
void lv_spangroup_set_mode(lv_obj_t *, lv_span_mode_t);
lv_span_t *lv_spangroup_get_child(const lv_obj_t *, int32_t);
lv_text_align_t lv_spangroup_get_align(lv_obj_t *);
lv_span_overflow_t lv_spangroup_get_overflow(lv_obj_t *);
lv_span_mode_t lv_spangroup_get_mode(lv_obj_t *);
uint32_t lv_spangroup_get_expand_width(lv_obj_t *, uint32_t);
int lv_version_major(void);
int lv_version_minor(void);
int lv_version_patch(void);
const char *lv_version_info(void);
#if LVGL < 90202
void _lv_timer_core_init(void);
void lv_timer_del(lv_timer_t *);
uint8_t lv_timer_get_idle(void);
void *lv_mem_alloc(size_t);
void lv_mem_free(void *);
void *lv_mem_realloc(void *, size_t);
void *lv_mem_buf_get(uint32_t);
void lv_mem_buf_release(void *);
void lv_mem_buf_free_all(void);
void *lv_memcpy_small(void *, const void *, size_t);
void lv_memset_00(void *, size_t);
void lv_memset_ff(void *, size_t);
lv_res_t lv_async_call(lv_async_cb_t, void *);
lv_res_t lv_async_call_cancel(lv_async_cb_t, void *);
void _lv_anim_core_init(void);
void lv_anim_set_ready_cb(lv_anim_t *, lv_anim_ready_cb_t);
void lv_anim_set_repeat_count(lv_anim_t *, uint16_t);
uint32_t lv_anim_get_delay(lv_anim_t *);
uint32_t lv_anim_get_playtime(lv_anim_t *);
void *lv_anim_get_user_data(lv_anim_t *);
bool lv_anim_del(void *, lv_anim_exec_xcb_t);
void lv_anim_del_all(void);
struct _lv_timer_t *lv_anim_get_timer(void);
bool lv_anim_custom_del(lv_anim_t *, lv_anim_custom_exec_cb_t);
void lv_anim_timeline_del(lv_anim_timeline_t *);
void lv_anim_timeline_add(lv_anim_timeline_t *, uint32_t, lv_anim_t *);
void lv_anim_timeline_stop(lv_anim_timeline_t *);
int lv_snprintf(char *, size_t, const char *, ...) __attribute__((format(printf, 3, 4)));
int lv_vsnprintf(char *, size_t, const char *, va_list) __attribute__((format(printf, 3, 0)));
void lv_area_set(lv_area_t *, lv_coord_t, lv_coord_t, lv_coord_t, lv_coord_t);
lv_coord_t lv_area_get_width(const lv_area_t *);
lv_coord_t lv_area_get_height(const lv_area_t *);
void lv_area_set_width(lv_area_t *, lv_coord_t);
void lv_area_set_height(lv_area_t *, lv_coord_t);
void _lv_area_set_pos(lv_area_t *, lv_coord_t, lv_coord_t);
void lv_area_increase(lv_area_t *, lv_coord_t, lv_coord_t);
void lv_area_move(lv_area_t *, lv_coord_t, lv_coord_t);
bool _lv_area_intersect(lv_area_t *, const lv_area_t *, const lv_area_t *);
int8_t _lv_area_diff(lv_area_t *, const lv_area_t *, const lv_area_t *);
void _lv_area_join(lv_area_t *, const lv_area_t *, const lv_area_t *);
bool _lv_area_is_point_on(const lv_area_t *, const lv_point_t *, lv_coord_t);
bool _lv_area_is_on(const lv_area_t *, const lv_area_t *);
bool _lv_area_is_in(const lv_area_t *, const lv_area_t *, lv_coord_t);
bool _lv_area_is_out(const lv_area_t *, const lv_area_t *, lv_coord_t);
bool _lv_area_is_equal(const lv_area_t *, const lv_area_t *);
void lv_area_align(const lv_area_t *, lv_area_t *, lv_align_t, lv_coord_t, lv_coord_t);
void lv_point_transform(lv_point_t *, int32_t, int32_t, const lv_point_t *);
lv_coord_t lv_pct(lv_coord_t);
const uint8_t *lv_font_get_glyph_bitmap(const lv_font_t *, uint32_t);
lv_coord_t lv_font_get_line_height(const lv_font_t *);
uint8_t lv_color_to1(lv_color_t);
uint8_t lv_color_to8(lv_color_t);
uint16_t lv_color_to16(lv_color_t);
uint32_t lv_color_to32(lv_color_t);
void lv_color_premult(lv_color_t, uint8_t, uint16_t *);
lv_color_t lv_color_mix_premult(uint16_t *, lv_color_t, uint8_t);
void lv_color_mix_with_alpha(lv_color_t, lv_opa_t, lv_color_t, lv_opa_t, lv_color_t *, lv_opa_t *);
void lv_color_fill(lv_color_t *, lv_color_t, uint32_t);
lv_color_t lv_color_change_lightness(lv_color_t, lv_opa_t);
lv_color_t lv_color_chroma_key(void);
void lv_style_set_prop_meta(lv_style_t *, lv_style_prop_t, uint16_t);
uint8_t _lv_style_prop_lookup_flags(lv_style_prop_t);
void lv_style_set_width(lv_style_t *, lv_coord_t);
void lv_style_set_min_width(lv_style_t *, lv_coord_t);
void lv_style_set_max_width(lv_style_t *, lv_coord_t);
void lv_style_set_height(lv_style_t *, lv_coord_t);
void lv_style_set_min_height(lv_style_t *, lv_coord_t);
void lv_style_set_max_height(lv_style_t *, lv_coord_t);
void lv_style_set_x(lv_style_t *, lv_coord_t);
void lv_style_set_y(lv_style_t *, lv_coord_t);
void lv_style_set_transform_width(lv_style_t *, lv_coord_t);
void lv_style_set_transform_height(lv_style_t *, lv_coord_t);
void lv_style_set_translate_x(lv_style_t *, lv_coord_t);
void lv_style_set_translate_y(lv_style_t *, lv_coord_t);
void lv_style_set_transform_zoom(lv_style_t *, lv_coord_t);
void lv_style_set_transform_angle(lv_style_t *, lv_coord_t);
void lv_style_set_transform_pivot_x(lv_style_t *, lv_coord_t);
void lv_style_set_transform_pivot_y(lv_style_t *, lv_coord_t);
void lv_style_set_pad_top(lv_style_t *, lv_coord_t);
void lv_style_set_pad_bottom(lv_style_t *, lv_coord_t);
void lv_style_set_pad_left(lv_style_t *, lv_coord_t);
void lv_style_set_pad_right(lv_style_t *, lv_coord_t);
void lv_style_set_pad_row(lv_style_t *, lv_coord_t);
void lv_style_set_pad_column(lv_style_t *, lv_coord_t);
void lv_style_set_bg_main_stop(lv_style_t *, lv_coord_t);
void lv_style_set_bg_grad_stop(lv_style_t *, lv_coord_t);
void lv_style_set_bg_dither_mode(lv_style_t *, lv_dither_mode_t);
void lv_style_set_bg_img_src(lv_style_t *, const void *);
void lv_style_set_bg_img_opa(lv_style_t *, lv_opa_t);
void lv_style_set_bg_img_recolor(lv_style_t *, lv_color_t);
void lv_style_set_bg_img_recolor_opa(lv_style_t *, lv_opa_t);
void lv_style_set_bg_img_tiled(lv_style_t *, bool);
void lv_style_set_border_width(lv_style_t *, lv_coord_t);
void lv_style_set_outline_width(lv_style_t *, lv_coord_t);
void lv_style_set_outline_pad(lv_style_t *, lv_coord_t);
void lv_style_set_shadow_width(lv_style_t *, lv_coord_t);
void lv_style_set_shadow_ofs_x(lv_style_t *, lv_coord_t);
void lv_style_set_shadow_ofs_y(lv_style_t *, lv_coord_t);
void lv_style_set_shadow_spread(lv_style_t *, lv_coord_t);
void lv_style_set_img_opa(lv_style_t *, lv_opa_t);
void lv_style_set_img_recolor(lv_style_t *, lv_color_t);
void lv_style_set_img_recolor_opa(lv_style_t *, lv_opa_t);
void lv_style_set_line_width(lv_style_t *, lv_coord_t);
void lv_style_set_line_dash_width(lv_style_t *, lv_coord_t);
void lv_style_set_line_dash_gap(lv_style_t *, lv_coord_t);
void lv_style_set_arc_width(lv_style_t *, lv_coord_t);
void lv_style_set_arc_img_src(lv_style_t *, const void *);
void lv_style_set_text_letter_space(lv_style_t *, lv_coord_t);
void lv_style_set_text_line_space(lv_style_t *, lv_coord_t);
void lv_style_set_radius(lv_style_t *, lv_coord_t);
void lv_style_set_anim_time(lv_style_t *, uint32_t);
void lv_style_set_anim_speed(lv_style_t *, uint32_t);
void lv_style_set_size(lv_style_t *, lv_coord_t);
void lv_style_set_pad_all(lv_style_t *, lv_coord_t);
void lv_style_set_pad_hor(lv_style_t *, lv_coord_t);
void lv_style_set_pad_ver(lv_style_t *, lv_coord_t);
void lv_style_set_pad_gap(lv_style_t *, lv_coord_t);
void lv_obj_set_pos(struct _lv_obj_t *, lv_coord_t, lv_coord_t);
void lv_obj_set_x(struct _lv_obj_t *, lv_coord_t);
void lv_obj_set_y(struct _lv_obj_t *, lv_coord_t);
void lv_obj_set_size(struct _lv_obj_t *, lv_coord_t, lv_coord_t);
bool lv_obj_refr_size(struct _lv_obj_t *);
void lv_obj_set_width(struct _lv_obj_t *, lv_coord_t);
void lv_obj_set_height(struct _lv_obj_t *, lv_coord_t);
void lv_obj_set_content_width(struct _lv_obj_t *, lv_coord_t);
void lv_obj_set_content_height(struct _lv_obj_t *, lv_coord_t);
void lv_obj_set_layout(struct _lv_obj_t *, uint32_t);
bool lv_obj_is_layout_positioned(const struct _lv_obj_t *);
void lv_obj_mark_layout_as_dirty(struct _lv_obj_t *);
void lv_obj_update_layout(const struct _lv_obj_t *);
void lv_obj_set_align(struct _lv_obj_t *, lv_align_t);
void lv_obj_align(struct _lv_obj_t *, lv_align_t, lv_coord_t, lv_coord_t);
void lv_obj_align_to(struct _lv_obj_t *, const struct _lv_obj_t *, lv_align_t, lv_coord_t, lv_coord_t);
void lv_obj_center(struct _lv_obj_t *);
void lv_obj_get_coords(const struct _lv_obj_t *, lv_area_t *);
lv_coord_t lv_obj_get_x(const struct _lv_obj_t *);
lv_coord_t lv_obj_get_x2(const struct _lv_obj_t *);
lv_coord_t lv_obj_get_y(const struct _lv_obj_t *);
lv_coord_t lv_obj_get_y2(const struct _lv_obj_t *);
lv_coord_t lv_obj_get_x_aligned(const struct _lv_obj_t *);
lv_coord_t lv_obj_get_y_aligned(const struct _lv_obj_t *);
lv_coord_t lv_obj_get_width(const struct _lv_obj_t *);
lv_coord_t lv_obj_get_height(const struct _lv_obj_t *);
lv_coord_t lv_obj_get_content_width(const struct _lv_obj_t *);
lv_coord_t lv_obj_get_content_height(const struct _lv_obj_t *);
void lv_obj_get_content_coords(const struct _lv_obj_t *, lv_area_t *);
lv_coord_t lv_obj_get_self_width(const struct _lv_obj_t *);
lv_coord_t lv_obj_get_self_height(const struct _lv_obj_t *);
bool lv_obj_refresh_self_size(struct _lv_obj_t *);
void lv_obj_refr_pos(struct _lv_obj_t *);
void lv_obj_move_to(struct _lv_obj_t *, lv_coord_t, lv_coord_t);
void lv_obj_move_children_by(struct _lv_obj_t *, lv_coord_t, lv_coord_t, bool);
void lv_obj_transform_point(const struct _lv_obj_t *, lv_point_t *, bool, bool);
void lv_obj_get_transformed_area(const struct _lv_obj_t *, lv_area_t *, bool, bool);
void lv_obj_invalidate_area(const struct _lv_obj_t *, const lv_area_t *);
void lv_obj_invalidate(const struct _lv_obj_t *);
bool lv_obj_area_is_visible(const struct _lv_obj_t *, lv_area_t *);
bool lv_obj_is_visible(const struct _lv_obj_t *);
void lv_obj_set_ext_click_area(struct _lv_obj_t *, lv_coord_t);
void lv_obj_get_click_area(const struct _lv_obj_t *, lv_area_t *);
bool lv_obj_hit_test(struct _lv_obj_t *, const lv_point_t *);
lv_coord_t lv_clamp_width(lv_coord_t, lv_coord_t, lv_coord_t, lv_coord_t);
lv_coord_t lv_clamp_height(lv_coord_t, lv_coord_t, lv_coord_t, lv_coord_t);
lv_img_src_t lv_img_src_get_type(const void *);
uint8_t lv_img_cf_get_px_size(lv_img_cf_t);
bool lv_img_cf_is_chroma_keyed(lv_img_cf_t);
bool lv_img_cf_has_alpha(lv_img_cf_t);
void lv_disp_drv_init(lv_disp_drv_t *);
void lv_disp_draw_buf_init(lv_disp_draw_buf_t *, void *, void *, uint32_t);
lv_disp_t *lv_disp_drv_register(lv_disp_drv_t *);
void lv_disp_drv_update(lv_disp_t *, lv_disp_drv_t *);
void lv_disp_remove(lv_disp_t *);
void lv_disp_set_default(lv_disp_t *);
lv_disp_t *lv_disp_get_default(void);
lv_coord_t lv_disp_get_hor_res(lv_disp_t *);
lv_coord_t lv_disp_get_ver_res(lv_disp_t *);
lv_coord_t lv_disp_get_physical_hor_res(lv_disp_t *);
lv_coord_t lv_disp_get_physical_ver_res(lv_disp_t *);
lv_coord_t lv_disp_get_offset_x(lv_disp_t *);
lv_coord_t lv_disp_get_offset_y(lv_disp_t *);
bool lv_disp_get_antialiasing(lv_disp_t *);
lv_coord_t lv_disp_get_dpi(const lv_disp_t *);
void lv_disp_set_rotation(lv_disp_t *, lv_disp_rot_t);
lv_disp_rot_t lv_disp_get_rotation(lv_disp_t *);
void lv_disp_flush_ready(lv_disp_drv_t *);
bool lv_disp_flush_is_last(lv_disp_drv_t *);
lv_disp_t *lv_disp_get_next(lv_disp_t *);
lv_disp_draw_buf_t *lv_disp_get_draw_buf(lv_disp_t *);
void lv_disp_drv_use_generic_set_px_cb(lv_disp_drv_t *, lv_img_cf_t);
void lv_indev_drv_init(struct _lv_indev_drv_t *);
lv_indev_t *lv_indev_drv_register(struct _lv_indev_drv_t *);
void lv_indev_drv_update(lv_indev_t *, struct _lv_indev_drv_t *);
void _lv_indev_read(lv_indev_t *, lv_indev_data_t *);
void lv_obj_del(struct _lv_obj_t *);
void lv_obj_clean(struct _lv_obj_t *);
void lv_obj_del_delayed(struct _lv_obj_t *, uint32_t);
void lv_obj_del_anim_ready_cb(lv_anim_t *);
void lv_obj_del_async(struct _lv_obj_t *);
void lv_obj_set_parent(struct _lv_obj_t *, struct _lv_obj_t *);
void lv_obj_swap(struct _lv_obj_t *, struct _lv_obj_t *);
void lv_obj_move_to_index(struct _lv_obj_t *, int32_t);
struct _lv_obj_t *lv_obj_get_screen(const struct _lv_obj_t *);
lv_disp_t *lv_obj_get_disp(const struct _lv_obj_t *);
struct _lv_obj_t *lv_obj_get_parent(const struct _lv_obj_t *);
struct _lv_obj_t *lv_obj_get_child(const struct _lv_obj_t *, int32_t);
uint32_t lv_obj_get_child_cnt(const struct _lv_obj_t *);
uint32_t lv_obj_get_index(const struct _lv_obj_t *);
void lv_obj_set_scrollbar_mode(struct _lv_obj_t *, lv_scrollbar_mode_t);
void lv_obj_set_scroll_dir(struct _lv_obj_t *, lv_dir_t);
void lv_obj_set_scroll_snap_x(struct _lv_obj_t *, lv_scroll_snap_t);
void lv_obj_set_scroll_snap_y(struct _lv_obj_t *, lv_scroll_snap_t);
lv_scrollbar_mode_t lv_obj_get_scrollbar_mode(const struct _lv_obj_t *);
lv_dir_t lv_obj_get_scroll_dir(const struct _lv_obj_t *);
lv_scroll_snap_t lv_obj_get_scroll_snap_x(const struct _lv_obj_t *);
lv_scroll_snap_t lv_obj_get_scroll_snap_y(const struct _lv_obj_t *);
lv_coord_t lv_obj_get_scroll_x(const struct _lv_obj_t *);
lv_coord_t lv_obj_get_scroll_y(const struct _lv_obj_t *);
lv_coord_t lv_obj_get_scroll_top(struct _lv_obj_t *);
lv_coord_t lv_obj_get_scroll_bottom(struct _lv_obj_t *);
lv_coord_t lv_obj_get_scroll_left(struct _lv_obj_t *);
lv_coord_t lv_obj_get_scroll_right(struct _lv_obj_t *);
void lv_obj_get_scroll_end(struct _lv_obj_t *, lv_point_t *);
void lv_obj_scroll_by(struct _lv_obj_t *, lv_coord_t, lv_coord_t, lv_anim_enable_t);
void lv_obj_scroll_by_bounded(struct _lv_obj_t *, lv_coord_t, lv_coord_t, lv_anim_enable_t);
void lv_obj_scroll_to(struct _lv_obj_t *, lv_coord_t, lv_coord_t, lv_anim_enable_t);
void lv_obj_scroll_to_x(struct _lv_obj_t *, lv_coord_t, lv_anim_enable_t);
void lv_obj_scroll_to_y(struct _lv_obj_t *, lv_coord_t, lv_anim_enable_t);
void lv_obj_scroll_to_view(struct _lv_obj_t *, lv_anim_enable_t);
void lv_obj_scroll_to_view_recursive(struct _lv_obj_t *, lv_anim_enable_t);
lv_res_t _lv_obj_scroll_by_raw(struct _lv_obj_t *, lv_coord_t, lv_coord_t);
bool lv_obj_is_scrolling(const struct _lv_obj_t *);
void lv_obj_update_snap(struct _lv_obj_t *, lv_anim_enable_t);
void lv_obj_get_scrollbar_area(struct _lv_obj_t *, lv_area_t *, lv_area_t *);
void lv_obj_scrollbar_invalidate(struct _lv_obj_t *);
void lv_obj_readjust_scroll(struct _lv_obj_t *, lv_anim_enable_t);
void _lv_obj_style_init(void);
void lv_obj_add_style(struct _lv_obj_t *, lv_style_t *, lv_style_selector_t);
void lv_obj_remove_style(struct _lv_obj_t *, lv_style_t *, lv_style_selector_t);
void lv_obj_remove_style_all(struct _lv_obj_t *);
void lv_obj_refresh_style(struct _lv_obj_t *, lv_part_t, lv_style_prop_t);
lv_style_value_t lv_obj_get_style_prop(const struct _lv_obj_t *, lv_part_t, lv_style_prop_t);
void lv_obj_set_local_style_prop(struct _lv_obj_t *, lv_style_prop_t, lv_style_value_t, lv_style_selector_t);
void lv_obj_set_local_style_prop_meta(struct _lv_obj_t *, lv_style_prop_t, uint16_t, lv_style_selector_t);
lv_style_res_t lv_obj_get_local_style_prop(struct _lv_obj_t *, lv_style_prop_t, lv_style_value_t *, lv_style_selector_t);
bool lv_obj_remove_local_style_prop(struct _lv_obj_t *, lv_style_prop_t, lv_style_selector_t);
void lv_obj_fade_in(struct _lv_obj_t *, uint32_t, uint32_t);
void lv_obj_fade_out(struct _lv_obj_t *, uint32_t, uint32_t);
lv_coord_t lv_obj_get_style_width(const struct _lv_obj_t *, uint32_t);
lv_coord_t lv_obj_get_style_height(const struct _lv_obj_t *, uint32_t);
lv_coord_t lv_obj_get_style_x(const struct _lv_obj_t *, uint32_t);
lv_coord_t lv_obj_get_style_y(const struct _lv_obj_t *, uint32_t);
lv_coord_t lv_obj_get_style_transform_zoom(const struct _lv_obj_t *, uint32_t);
lv_coord_t lv_obj_get_style_transform_angle(const struct _lv_obj_t *, uint32_t);
lv_coord_t lv_obj_get_style_pad_top(const struct _lv_obj_t *, uint32_t);
lv_coord_t lv_obj_get_style_pad_bottom(const struct _lv_obj_t *, uint32_t);
lv_coord_t lv_obj_get_style_pad_left(const struct _lv_obj_t *, uint32_t);
lv_coord_t lv_obj_get_style_pad_right(const struct _lv_obj_t *, uint32_t);
lv_coord_t lv_obj_get_style_pad_row(const struct _lv_obj_t *, uint32_t);
lv_coord_t lv_obj_get_style_pad_column(const struct _lv_obj_t *, uint32_t);
const lv_font_t *lv_obj_get_style_text_font(const struct _lv_obj_t *, uint32_t);
lv_opa_t lv_obj_get_style_opa(const struct _lv_obj_t *, uint32_t);
lv_opa_t lv_obj_get_style_opa_layered(const struct _lv_obj_t *, uint32_t);
void lv_obj_set_style_width(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_min_width(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_max_width(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_height(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_min_height(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_max_height(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_x(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_y(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_align(struct _lv_obj_t *, lv_align_t, lv_style_selector_t);
void lv_obj_set_style_transform_width(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_transform_height(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_translate_x(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_translate_y(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_transform_zoom(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_transform_angle(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_transform_pivot_x(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_transform_pivot_y(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_pad_top(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_pad_bottom(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_pad_left(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_pad_right(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_pad_row(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_pad_column(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_bg_color(struct _lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_bg_opa(struct _lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_bg_grad_color(struct _lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_bg_grad_dir(struct _lv_obj_t *, lv_grad_dir_t, lv_style_selector_t);
void lv_obj_set_style_bg_main_stop(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_bg_grad_stop(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_bg_grad(struct _lv_obj_t *, const lv_grad_dsc_t *, lv_style_selector_t);
void lv_obj_set_style_bg_dither_mode(struct _lv_obj_t *, lv_dither_mode_t, lv_style_selector_t);
void lv_obj_set_style_bg_img_src(struct _lv_obj_t *, const void *, lv_style_selector_t);
void lv_obj_set_style_bg_img_opa(struct _lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_bg_img_recolor(struct _lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_bg_img_recolor_opa(struct _lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_bg_img_tiled(struct _lv_obj_t *, bool, lv_style_selector_t);
void lv_obj_set_style_border_color(struct _lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_border_opa(struct _lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_border_width(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_border_side(struct _lv_obj_t *, lv_border_side_t, lv_style_selector_t);
void lv_obj_set_style_border_post(struct _lv_obj_t *, bool, lv_style_selector_t);
void lv_obj_set_style_outline_width(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_outline_color(struct _lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_outline_opa(struct _lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_outline_pad(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_shadow_width(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_shadow_ofs_x(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_shadow_ofs_y(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_shadow_spread(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_shadow_color(struct _lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_shadow_opa(struct _lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_img_opa(struct _lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_img_recolor(struct _lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_img_recolor_opa(struct _lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_line_width(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_line_dash_width(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_line_dash_gap(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_line_rounded(struct _lv_obj_t *, bool, lv_style_selector_t);
void lv_obj_set_style_line_color(struct _lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_line_opa(struct _lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_arc_width(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_arc_rounded(struct _lv_obj_t *, bool, lv_style_selector_t);
void lv_obj_set_style_arc_color(struct _lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_arc_opa(struct _lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_arc_img_src(struct _lv_obj_t *, const void *, lv_style_selector_t);
void lv_obj_set_style_text_color(struct _lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_text_opa(struct _lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_text_font(struct _lv_obj_t *, const lv_font_t *, lv_style_selector_t);
void lv_obj_set_style_text_letter_space(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_text_line_space(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_text_decor(struct _lv_obj_t *, lv_text_decor_t, lv_style_selector_t);
void lv_obj_set_style_text_align(struct _lv_obj_t *, lv_text_align_t, lv_style_selector_t);
void lv_obj_set_style_radius(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_clip_corner(struct _lv_obj_t *, bool, lv_style_selector_t);
void lv_obj_set_style_opa(struct _lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_opa_layered(struct _lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_color_filter_dsc(struct _lv_obj_t *, const lv_color_filter_dsc_t *, lv_style_selector_t);
void lv_obj_set_style_color_filter_opa(struct _lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_anim(struct _lv_obj_t *, const lv_anim_t *, lv_style_selector_t);
void lv_obj_set_style_anim_time(struct _lv_obj_t *, uint32_t, lv_style_selector_t);
void lv_obj_set_style_anim_speed(struct _lv_obj_t *, uint32_t, lv_style_selector_t);
void lv_obj_set_style_transition(struct _lv_obj_t *, const lv_style_transition_dsc_t *, lv_style_selector_t);
void lv_obj_set_style_blend_mode(struct _lv_obj_t *, lv_blend_mode_t, lv_style_selector_t);
void lv_obj_set_style_layout(struct _lv_obj_t *, uint16_t, lv_style_selector_t);
void lv_obj_set_style_base_dir(struct _lv_obj_t *, lv_base_dir_t, lv_style_selector_t);
void lv_obj_set_style_pad_all(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_pad_hor(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_pad_ver(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_pad_gap(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_size(struct _lv_obj_t *, lv_coord_t, lv_style_selector_t);
lv_coord_t lv_obj_get_style_transform_zoom_safe(const struct _lv_obj_t *, uint32_t);
lv_opa_t lv_obj_get_style_opa_recursive(const struct _lv_obj_t *, lv_part_t);
void lv_obj_draw_dsc_init(lv_obj_draw_part_dsc_t *, lv_draw_ctx_t *);
bool lv_obj_draw_part_check_type(lv_obj_draw_part_dsc_t *, const struct _lv_obj_class_t *, uint32_t);
lv_layer_type_t _lv_obj_get_layer_type(const struct _lv_obj_t *);
bool lv_obj_is_editable(struct _lv_obj_t *);
bool lv_obj_is_group_def(struct _lv_obj_t *);
lv_res_t lv_event_send(struct _lv_obj_t *, lv_event_code_t, void *);
lv_res_t lv_obj_event_base(const lv_obj_class_t *, lv_event_t *);
struct _lv_obj_t *lv_event_get_target(lv_event_t *);
struct _lv_obj_t *lv_event_get_current_target(lv_event_t *);
struct _lv_event_dsc_t *lv_obj_add_event_cb(struct _lv_obj_t *, lv_event_cb_t, lv_event_code_t, void *);
bool lv_obj_remove_event_cb(struct _lv_obj_t *, lv_event_cb_t);
bool lv_obj_remove_event_cb_with_user_data(struct _lv_obj_t *, lv_event_cb_t, const void *);
bool lv_obj_remove_event_dsc(struct _lv_obj_t *, struct _lv_event_dsc_t *);
void *lv_obj_get_event_user_data(struct _lv_obj_t *, lv_event_cb_t);
lv_obj_draw_part_dsc_t *lv_event_get_draw_part_dsc(lv_event_t *);
lv_draw_ctx_t *lv_event_get_draw_ctx(lv_event_t *);
void lv_event_set_ext_draw_size(lv_event_t *, lv_coord_t);
void _lv_group_init(void);
void lv_group_del(lv_group_t *);
void lv_group_add_obj(lv_group_t *, struct _lv_obj_t *);
void lv_group_swap_obj(struct _lv_obj_t *, struct _lv_obj_t *);
void lv_group_remove_obj(struct _lv_obj_t *);
void lv_group_focus_obj(struct _lv_obj_t *);
lv_res_t lv_group_send_data(lv_group_t *, uint32_t);
struct _lv_obj_t *lv_group_get_focused(const lv_group_t *);
void lv_obj_clear_flag(lv_obj_t *, lv_obj_flag_t);
void lv_obj_clear_state(lv_obj_t *, lv_state_t);
void *lv_obj_get_group(const lv_obj_t *);
lv_coord_t lv_obj_dpx(const lv_obj_t *, lv_coord_t);
lv_indev_t *lv_indev_get_act(void);
lv_obj_t *lv_indev_get_obj_act(void);
lv_timer_t *lv_indev_get_read_timer(lv_disp_t *);
void _lv_inv_area(lv_disp_t *, const lv_area_t *);
void _lv_disp_refr_timer(lv_timer_t *);
lv_obj_t *lv_disp_get_scr_act(lv_disp_t *);
lv_obj_t *lv_disp_get_scr_prev(lv_disp_t *);
void lv_disp_load_scr(lv_obj_t *);
lv_obj_t *lv_disp_get_layer_top(lv_disp_t *);
lv_obj_t *lv_disp_get_layer_sys(lv_disp_t *);
void lv_disp_set_theme(lv_disp_t *, lv_theme_t *);
lv_theme_t *lv_disp_get_theme(lv_disp_t *);
void lv_disp_set_bg_color(lv_disp_t *, lv_color_t);
void lv_disp_set_bg_image(lv_disp_t *, const void *);
void lv_disp_set_bg_opa(lv_disp_t *, lv_opa_t);
void lv_scr_load_anim(lv_obj_t *, lv_scr_load_anim_t, uint32_t, uint32_t, bool);
uint32_t lv_disp_get_inactive_time(const lv_disp_t *);
void lv_disp_trig_activity(lv_disp_t *);
void lv_disp_clean_dcache(lv_disp_t *);
void lv_disp_enable_invalidation(lv_disp_t *, bool);
bool lv_disp_is_invalidation_enabled(lv_disp_t *);
lv_timer_t *_lv_disp_get_refr_timer(lv_disp_t *);
lv_obj_t *lv_scr_act(void);
void lv_scr_load(lv_obj_t *);
lv_coord_t lv_dpx(lv_coord_t);
lv_coord_t lv_disp_dpx(const lv_disp_t *, lv_coord_t);
lv_font_t *lv_font_load(const char *);
void lv_font_free(lv_font_t *);
const uint8_t *lv_font_get_bitmap_fmt_txt(const lv_font_t *, uint32_t);
void _lv_font_clean_up_fmt_txt(void);
void lv_arc_set_start_angle(lv_obj_t *, uint16_t);
void lv_arc_set_end_angle(lv_obj_t *, uint16_t);
void lv_arc_set_angles(lv_obj_t *, uint16_t, uint16_t);
void lv_arc_set_bg_start_angle(lv_obj_t *, uint16_t);
void lv_arc_set_bg_end_angle(lv_obj_t *, uint16_t);
void lv_arc_set_bg_angles(lv_obj_t *, uint16_t, uint16_t);
void lv_arc_set_rotation(lv_obj_t *, uint16_t);
void lv_arc_set_value(lv_obj_t *, int16_t);
void lv_arc_set_range(lv_obj_t *, int16_t, int16_t);
void lv_arc_set_change_rate(lv_obj_t *, uint16_t);
uint16_t lv_arc_get_angle_start(lv_obj_t *);
uint16_t lv_arc_get_angle_end(lv_obj_t *);
uint16_t lv_arc_get_bg_angle_start(lv_obj_t *);
uint16_t lv_arc_get_bg_angle_end(lv_obj_t *);
int16_t lv_arc_get_value(const lv_obj_t *);
int16_t lv_arc_get_min_value(const lv_obj_t *);
int16_t lv_arc_get_max_value(const lv_obj_t *);
void lv_arc_align_obj_to_angle(const lv_obj_t *, lv_obj_t *, lv_coord_t);
void lv_arc_rotate_obj_to_angle(const lv_obj_t *, lv_obj_t *, lv_coord_t);
lv_obj_t *lv_btn_create(lv_obj_t *);
lv_obj_t *lv_img_create(lv_obj_t *);
void lv_img_set_src(lv_obj_t *, const void *);
void lv_img_set_offset_x(lv_obj_t *, lv_coord_t);
void lv_img_set_offset_y(lv_obj_t *, lv_coord_t);
void lv_img_set_angle(lv_obj_t *, int16_t);
void lv_img_set_pivot(lv_obj_t *, lv_coord_t, lv_coord_t);
void lv_img_set_zoom(lv_obj_t *, uint16_t);
void lv_img_set_antialias(lv_obj_t *, bool);
void lv_img_set_size_mode(lv_obj_t *, lv_img_size_mode_t);
const void *lv_img_get_src(lv_obj_t *);
lv_coord_t lv_img_get_offset_x(lv_obj_t *);
lv_coord_t lv_img_get_offset_y(lv_obj_t *);
uint16_t lv_img_get_angle(lv_obj_t *);
void lv_img_get_pivot(lv_obj_t *, lv_point_t *);
uint16_t lv_img_get_zoom(lv_obj_t *);
bool lv_img_get_antialias(lv_obj_t *);
lv_img_size_mode_t lv_img_get_size_mode(lv_obj_t *);
void lv_label_set_recolor(lv_obj_t *, bool);
void lv_label_set_text_sel_start(lv_obj_t *, uint32_t);
void lv_label_set_text_sel_end(lv_obj_t *, uint32_t);
bool lv_label_get_recolor(const lv_obj_t *);
uint32_t lv_label_get_letter_on(const lv_obj_t *, lv_point_t *);
void lv_line_set_points(lv_obj_t *, const lv_point_t *, uint16_t);
void lv_table_set_cell_value(lv_obj_t *, uint16_t, uint16_t, const char *);
void lv_table_set_cell_value_fmt(lv_obj_t *, uint16_t, uint16_t, const char *, ...);
void lv_table_set_row_cnt(lv_obj_t *, uint16_t);
void lv_table_set_col_cnt(lv_obj_t *, uint16_t);
void lv_table_set_col_width(lv_obj_t *, uint16_t, lv_coord_t);
void lv_table_add_cell_ctrl(lv_obj_t *, uint16_t, uint16_t, lv_table_cell_ctrl_t);
void lv_table_clear_cell_ctrl(lv_obj_t *, uint16_t, uint16_t, lv_table_cell_ctrl_t);
const char *lv_table_get_cell_value(lv_obj_t *, uint16_t, uint16_t);
uint16_t lv_table_get_row_cnt(lv_obj_t *);
uint16_t lv_table_get_col_cnt(lv_obj_t *);
lv_coord_t lv_table_get_col_width(lv_obj_t *, uint16_t);
bool lv_table_has_cell_ctrl(lv_obj_t *, uint16_t, uint16_t, lv_table_cell_ctrl_t);
void lv_table_get_selected_cell(lv_obj_t *, uint16_t *, uint16_t *);
lv_obj_t *lv_btnmatrix_create(lv_obj_t *);
void lv_btnmatrix_set_map(lv_obj_t *, const char **);
void lv_btnmatrix_set_ctrl_map(lv_obj_t *, const lv_btnmatrix_ctrl_t *);
void lv_btnmatrix_set_selected_btn(lv_obj_t *, uint16_t);
void lv_btnmatrix_set_btn_ctrl(lv_obj_t *, uint16_t, lv_btnmatrix_ctrl_t);
void lv_btnmatrix_clear_btn_ctrl(lv_obj_t *, uint16_t, lv_btnmatrix_ctrl_t);
void lv_btnmatrix_set_btn_ctrl_all(lv_obj_t *, lv_btnmatrix_ctrl_t);
void lv_btnmatrix_clear_btn_ctrl_all(lv_obj_t *, lv_btnmatrix_ctrl_t);
void lv_btnmatrix_set_btn_width(lv_obj_t *, uint16_t, uint8_t);
void lv_btnmatrix_set_one_checked(lv_obj_t *, bool);
const char **lv_btnmatrix_get_map(const lv_obj_t *);
uint16_t lv_btnmatrix_get_selected_btn(const lv_obj_t *);
const char *lv_btnmatrix_get_btn_text(const lv_obj_t *, uint16_t);
bool lv_btnmatrix_has_btn_ctrl(lv_obj_t *, uint16_t, lv_btnmatrix_ctrl_t);
bool lv_btnmatrix_get_one_checked(const lv_obj_t *);
void lv_dropdown_set_selected(lv_obj_t *, uint16_t);
uint16_t lv_dropdown_get_selected(const lv_obj_t *);
uint16_t lv_dropdown_get_option_cnt(const lv_obj_t *);
void lv_roller_set_selected(lv_obj_t *, uint16_t, lv_anim_enable_t);
void lv_roller_set_visible_row_count(lv_obj_t *, uint8_t);
uint16_t lv_roller_get_selected(const lv_obj_t *);
uint16_t lv_roller_get_option_cnt(const lv_obj_t *);
void lv_textarea_del_char(lv_obj_t *);
void lv_textarea_del_char_forward(lv_obj_t *);
void lv_textarea_set_password_show_time(lv_obj_t *, uint16_t);
uint16_t lv_textarea_get_password_show_time(lv_obj_t *);
uint32_t lv_obj_get_child_id(const struct _lv_obj_t *);
void lv_obj_set_grid_dsc_array(lv_obj_t *, const lv_coord_t *, const lv_coord_t *);
void lv_obj_set_grid_cell(lv_obj_t *, lv_grid_align_t, uint8_t, uint8_t, lv_grid_align_t, uint8_t, uint8_t);
lv_coord_t lv_grid_fr(uint8_t);
void lv_style_set_grid_row_dsc_array(lv_style_t *, const lv_coord_t *);
void lv_style_set_grid_column_dsc_array(lv_style_t *, const lv_coord_t *);
void lv_style_set_grid_cell_column_pos(lv_style_t *, lv_coord_t);
void lv_style_set_grid_cell_column_span(lv_style_t *, lv_coord_t);
void lv_style_set_grid_cell_row_pos(lv_style_t *, lv_coord_t);
void lv_style_set_grid_cell_row_span(lv_style_t *, lv_coord_t);
void lv_style_set_grid_cell_x_align(lv_style_t *, lv_coord_t);
void lv_style_set_grid_cell_y_align(lv_style_t *, lv_coord_t);
void lv_obj_set_style_grid_row_dsc_array(lv_obj_t *, const lv_coord_t *, lv_style_selector_t);
void lv_obj_set_style_grid_column_dsc_array(lv_obj_t *, const lv_coord_t *, lv_style_selector_t);
void lv_obj_set_style_grid_cell_column_pos(lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_grid_cell_column_span(lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_grid_cell_row_pos(lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_grid_cell_row_span(lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_grid_cell_x_align(lv_obj_t *, lv_coord_t, lv_style_selector_t);
void lv_obj_set_style_grid_cell_y_align(lv_obj_t *, lv_coord_t, lv_style_selector_t);
lv_obj_t *lv_qrcode_create(lv_obj_t *, lv_coord_t, lv_color_t, lv_color_t);
lv_res_t lv_qrcode_update(lv_obj_t *, const void *, uint32_t);
void lv_qrcode_delete(lv_obj_t *);
lv_theme_t *lv_theme_default_init(lv_disp_t *, lv_color_t, lv_color_t, bool, const lv_font_t *);
void lv_animimg_set_src(lv_obj_t *, const void **, uint8_t);
void lv_animimg_set_repeat_count(lv_obj_t *, uint16_t);
void lv_calendar_set_highlighted_dates(lv_obj_t *, lv_calendar_date_t *, uint16_t);
uint16_t lv_calendar_get_highlighted_dates_num(const lv_obj_t *);
lv_res_t lv_calendar_get_pressed_date(const lv_obj_t *, lv_calendar_date_t *);
void lv_chart_set_point_count(lv_obj_t *, uint16_t);
void lv_chart_set_range(lv_obj_t *, lv_chart_axis_t, lv_coord_t, lv_coord_t);
void lv_chart_set_zoom_x(lv_obj_t *, uint16_t);
void lv_chart_set_zoom_y(lv_obj_t *, uint16_t);
uint16_t lv_chart_get_zoom_x(const lv_obj_t *);
uint16_t lv_chart_get_zoom_y(const lv_obj_t *);
void lv_chart_set_axis_tick(lv_obj_t *, lv_chart_axis_t, lv_coord_t, lv_coord_t, lv_coord_t, lv_coord_t, bool, lv_coord_t);
uint16_t lv_chart_get_point_count(const lv_obj_t *);
uint16_t lv_chart_get_x_start_point(const lv_obj_t *, lv_chart_series_t *);
void lv_chart_get_point_pos_by_id(lv_obj_t *, lv_chart_series_t *, uint16_t, lv_point_t *);
void lv_chart_set_x_start_point(lv_obj_t *, lv_chart_series_t *, uint16_t);
void lv_chart_set_cursor_point(lv_obj_t *, lv_chart_cursor_t *, lv_chart_series_t *, uint16_t);
void lv_chart_set_all_value(lv_obj_t *, lv_chart_series_t *, lv_coord_t);
void lv_chart_set_next_value(lv_obj_t *, lv_chart_series_t *, lv_coord_t);
void lv_chart_set_next_value2(lv_obj_t *, lv_chart_series_t *, lv_coord_t, lv_coord_t);
void lv_chart_set_value_by_id(lv_obj_t *, lv_chart_series_t *, uint16_t, lv_coord_t);
void lv_chart_set_value_by_id2(lv_obj_t *, lv_chart_series_t *, uint16_t, lv_coord_t, lv_coord_t);
void lv_chart_set_ext_y_array(lv_obj_t *, lv_chart_series_t *, lv_coord_t *);
void lv_chart_set_ext_x_array(lv_obj_t *, lv_chart_series_t *, lv_coord_t *);
lv_coord_t *lv_chart_get_y_array(const lv_obj_t *, lv_chart_series_t *);
lv_coord_t *lv_chart_get_x_array(const lv_obj_t *, lv_chart_series_t *);
void lv_keyboard_set_map(lv_obj_t *, lv_keyboard_mode_t, const char **, const lv_btnmatrix_ctrl_t *);
bool lv_btnmatrix_get_popovers(const lv_obj_t *);
const char **lv_keyboard_get_map_array(const lv_obj_t *);
uint16_t lv_keyboard_get_selected_btn(const lv_obj_t *);
const char *lv_keyboard_get_btn_text(const lv_obj_t *, uint16_t);
lv_obj_t *lv_list_add_btn(lv_obj_t *, const void *, const char *);
const char *lv_list_get_btn_text(lv_obj_t *, lv_obj_t *);
lv_obj_t *lv_menu_page_create(lv_obj_t *, char *);
void lv_menu_set_mode_root_back_btn(lv_obj_t *, lv_menu_mode_root_back_btn_t);
lv_obj_t *lv_menu_get_main_header_back_btn(lv_obj_t *);
lv_obj_t *lv_menu_get_sidebar_header_back_btn(lv_obj_t *);
bool lv_menu_back_btn_is_root(lv_obj_t *, lv_obj_t *);
lv_obj_t *lv_msgbox_create(lv_obj_t *, const char *, const char *, const char **, bool);
lv_obj_t *lv_msgbox_get_close_btn(lv_obj_t *);
lv_obj_t *lv_msgbox_get_text(lv_obj_t *);
lv_obj_t *lv_msgbox_get_btns(lv_obj_t *);
uint16_t lv_msgbox_get_active_btn(lv_obj_t *);
const char *lv_msgbox_get_active_btn_text(lv_obj_t *);
lv_obj_t *lv_meter_create(lv_obj_t *);
lv_meter_scale_t *lv_meter_add_scale(lv_obj_t *);
void lv_meter_set_scale_ticks(lv_obj_t *, lv_meter_scale_t *, uint16_t, uint16_t, uint16_t, lv_color_t);
void lv_meter_set_scale_major_ticks(lv_obj_t *, lv_meter_scale_t *, uint16_t, uint16_t, uint16_t, lv_color_t, int16_t);
void lv_meter_set_scale_range(lv_obj_t *, lv_meter_scale_t *, int32_t, int32_t, uint32_t, uint32_t);
lv_meter_indicator_t *lv_meter_add_needle_line(lv_obj_t *, lv_meter_scale_t *, uint16_t, lv_color_t, int16_t);
lv_meter_indicator_t *lv_meter_add_needle_img(lv_obj_t *, lv_meter_scale_t *, const void *, lv_coord_t, lv_coord_t);
lv_meter_indicator_t *lv_meter_add_arc(lv_obj_t *, lv_meter_scale_t *, uint16_t, lv_color_t, int16_t);
lv_meter_indicator_t *lv_meter_add_scale_lines(lv_obj_t *, lv_meter_scale_t *, lv_color_t, lv_color_t, bool, int16_t);
void lv_meter_set_indicator_value(lv_obj_t *, lv_meter_indicator_t *, int32_t);
void lv_meter_set_indicator_start_value(lv_obj_t *, lv_meter_indicator_t *, int32_t);
void lv_meter_set_indicator_end_value(lv_obj_t *, lv_meter_indicator_t *, int32_t);
void lv_spinbox_set_digit_format(lv_obj_t *, uint8_t, uint8_t);
void lv_spinbox_set_cursor_pos(lv_obj_t *, uint8_t);
lv_obj_t *lv_spinner_create(lv_obj_t *, uint32_t, uint32_t);
lv_obj_t *lv_tabview_create(lv_obj_t *, lv_dir_t, lv_coord_t);
lv_obj_t *lv_tabview_get_tab_btns(lv_obj_t *);
void lv_tabview_set_act(lv_obj_t *, uint32_t, lv_anim_enable_t);
uint16_t lv_tabview_get_tab_act(lv_obj_t *);
void lv_obj_set_tile(lv_obj_t *, lv_obj_t *, lv_anim_enable_t);
void lv_obj_set_tile_id(lv_obj_t *, uint32_t, uint32_t, lv_anim_enable_t);
lv_obj_t *lv_tileview_get_tile_act(lv_obj_t *);
lv_obj_t *lv_win_create(lv_obj_t *, lv_coord_t);
lv_obj_t *lv_win_add_btn(lv_obj_t *, const void *, lv_coord_t);
lv_obj_t *lv_colorwheel_create(lv_obj_t *, bool);
bool lv_colorwheel_set_hsv(lv_obj_t *, lv_color_hsv_t);
bool lv_colorwheel_set_rgb(lv_obj_t *, lv_color_t);
void lv_colorwheel_set_mode(lv_obj_t *, lv_colorwheel_mode_t);
void lv_colorwheel_set_mode_fixed(lv_obj_t *, bool);
lv_color_hsv_t lv_colorwheel_get_hsv(lv_obj_t *);
lv_color_t lv_colorwheel_get_rgb(lv_obj_t *);
lv_colorwheel_mode_t lv_colorwheel_get_color_mode(lv_obj_t *);
bool lv_colorwheel_get_color_mode_fixed(lv_obj_t *);
lv_obj_t *lv_imgbtn_create(lv_obj_t *);
void lv_imgbtn_set_src(lv_obj_t *, lv_imgbtn_state_t, const void *, const void *, const void *);
void lv_imgbtn_set_state(lv_obj_t *, lv_imgbtn_state_t);
const void *lv_imgbtn_get_src_left(lv_obj_t *, lv_imgbtn_state_t);
const void *lv_imgbtn_get_src_middle(lv_obj_t *, lv_imgbtn_state_t);
const void *lv_imgbtn_get_src_right(lv_obj_t *, lv_imgbtn_state_t);
void lv_spangroup_del_span(lv_obj_t *, lv_span_t *);
void lv_spangroup_set_indent(lv_obj_t *, lv_coord_t);
void lv_spangroup_set_lines(lv_obj_t *, int32_t);
uint32_t lv_spangroup_get_child_cnt(const lv_obj_t *);
lv_coord_t lv_spangroup_get_indent(lv_obj_t *);
int32_t lv_spangroup_get_lines(lv_obj_t *);
lv_coord_t lv_spangroup_get_max_line_h(lv_obj_t *);
lv_coord_t lv_spangroup_get_expand_height(lv_obj_t *, lv_coord_t);
void lv_extra_init(void);
#endif
#if LVGL < 90300
void lv_anim_set_time(lv_anim_t *, uint32_t);
void lv_anim_set_playback_time(lv_anim_t *, uint32_t);
void lv_anim_set_playback_delay(lv_anim_t *, uint32_t);
const lv_font_t *lv_font_default(void);
void lv_slider_set_left_value(lv_obj_t *, int32_t, lv_anim_enable_t);
void lv_calendar_set_showed_date(lv_obj_t *, uint32_t, uint32_t);
lv_obj_t *lv_calendar_header_arrow_create(lv_obj_t *);
lv_obj_t *lv_calendar_header_dropdown_create(lv_obj_t *);
lv_span_t *lv_spangroup_new_span(lv_obj_t *);
void lv_spangroup_refr_mode(lv_obj_t *);
#endif
#if LVGL < 90400
void lv_chart_set_div_line_count(lv_obj_t *, uint8_t, uint8_t);
#endif
#if LVGL < 90500
void lv_tabview_rename_tab(lv_obj_t *, uint32_t, const char *);
#endif
#if LVGL >= 90202
uint32_t lv_timer_get_idle(void);
lv_result_t lv_async_call(lv_async_cb_t, void *);
lv_result_t lv_async_call_cancel(lv_async_cb_t, void *);
void lv_anim_set_repeat_count(lv_anim_t *, uint32_t);
uint32_t lv_anim_get_delay(const lv_anim_t *);
uint32_t lv_anim_get_playtime(const lv_anim_t *);
void *lv_anim_get_user_data(const lv_anim_t *);
lv_timer_t *lv_anim_get_timer(void);
void lv_anim_timeline_add(lv_anim_timeline_t *, uint32_t, const lv_anim_t *);
int lv_snprintf(char *, size_t, const char *, ...);
int lv_vsnprintf(char *, size_t, const char *, va_list);
void lv_area_set(lv_area_t *, int32_t, int32_t, int32_t, int32_t);
int32_t lv_area_get_width(const lv_area_t *);
int32_t lv_area_get_height(const lv_area_t *);
void lv_area_set_width(lv_area_t *, int32_t);
void lv_area_set_height(lv_area_t *, int32_t);
void lv_area_increase(lv_area_t *, int32_t, int32_t);
void lv_area_move(lv_area_t *, int32_t, int32_t);
void lv_area_align(const lv_area_t *, lv_area_t *, lv_align_t, int32_t, int32_t);
void lv_point_transform(lv_point_t *, int32_t, int32_t, int32_t, const lv_point_t *, bool);
int32_t lv_pct(int32_t);
const void *lv_font_get_glyph_bitmap(lv_font_glyph_dsc_t *, lv_draw_buf_t *);
int32_t lv_font_get_line_height(const lv_font_t *);
void lv_style_set_width(lv_style_t *, int32_t);
void lv_style_set_min_width(lv_style_t *, int32_t);
void lv_style_set_max_width(lv_style_t *, int32_t);
void lv_style_set_height(lv_style_t *, int32_t);
void lv_style_set_min_height(lv_style_t *, int32_t);
void lv_style_set_max_height(lv_style_t *, int32_t);
void lv_style_set_x(lv_style_t *, int32_t);
void lv_style_set_y(lv_style_t *, int32_t);
void lv_style_set_transform_width(lv_style_t *, int32_t);
void lv_style_set_transform_height(lv_style_t *, int32_t);
void lv_style_set_translate_x(lv_style_t *, int32_t);
void lv_style_set_translate_y(lv_style_t *, int32_t);
void lv_style_set_transform_pivot_x(lv_style_t *, int32_t);
void lv_style_set_transform_pivot_y(lv_style_t *, int32_t);
void lv_style_set_pad_top(lv_style_t *, int32_t);
void lv_style_set_pad_bottom(lv_style_t *, int32_t);
void lv_style_set_pad_left(lv_style_t *, int32_t);
void lv_style_set_pad_right(lv_style_t *, int32_t);
void lv_style_set_pad_row(lv_style_t *, int32_t);
void lv_style_set_pad_column(lv_style_t *, int32_t);
void lv_style_set_bg_main_stop(lv_style_t *, int32_t);
void lv_style_set_bg_grad_stop(lv_style_t *, int32_t);
void lv_style_set_border_width(lv_style_t *, int32_t);
void lv_style_set_outline_width(lv_style_t *, int32_t);
void lv_style_set_outline_pad(lv_style_t *, int32_t);
void lv_style_set_shadow_width(lv_style_t *, int32_t);
void lv_style_set_shadow_spread(lv_style_t *, int32_t);
void lv_style_set_line_width(lv_style_t *, int32_t);
void lv_style_set_line_dash_width(lv_style_t *, int32_t);
void lv_style_set_line_dash_gap(lv_style_t *, int32_t);
void lv_style_set_arc_width(lv_style_t *, int32_t);
void lv_style_set_text_letter_space(lv_style_t *, int32_t);
void lv_style_set_text_line_space(lv_style_t *, int32_t);
void lv_style_set_radius(lv_style_t *, int32_t);
void lv_style_set_size(lv_style_t *, int32_t, int32_t);
void lv_style_set_pad_all(lv_style_t *, int32_t);
void lv_style_set_pad_hor(lv_style_t *, int32_t);
void lv_style_set_pad_ver(lv_style_t *, int32_t);
void lv_style_set_pad_gap(lv_style_t *, int32_t);
void lv_obj_set_pos(lv_obj_t *, int32_t, int32_t);
void lv_obj_set_x(lv_obj_t *, int32_t);
void lv_obj_set_y(lv_obj_t *, int32_t);
void lv_obj_set_size(lv_obj_t *, int32_t, int32_t);
bool lv_obj_refr_size(lv_obj_t *);
void lv_obj_set_width(lv_obj_t *, int32_t);
void lv_obj_set_height(lv_obj_t *, int32_t);
void lv_obj_set_content_width(lv_obj_t *, int32_t);
void lv_obj_set_content_height(lv_obj_t *, int32_t);
void lv_obj_set_layout(lv_obj_t *, uint32_t);
bool lv_obj_is_layout_positioned(const lv_obj_t *);
void lv_obj_mark_layout_as_dirty(lv_obj_t *);
void lv_obj_update_layout(const lv_obj_t *);
void lv_obj_set_align(lv_obj_t *, lv_align_t);
void lv_obj_align(lv_obj_t *, lv_align_t, int32_t, int32_t);
void lv_obj_align_to(lv_obj_t *, const lv_obj_t *, lv_align_t, int32_t, int32_t);
void lv_obj_center(lv_obj_t *);
void lv_obj_get_coords(const lv_obj_t *, lv_area_t *);
int32_t lv_obj_get_x(const lv_obj_t *);
int32_t lv_obj_get_x2(const lv_obj_t *);
int32_t lv_obj_get_y(const lv_obj_t *);
int32_t lv_obj_get_y2(const lv_obj_t *);
int32_t lv_obj_get_x_aligned(const lv_obj_t *);
int32_t lv_obj_get_y_aligned(const lv_obj_t *);
int32_t lv_obj_get_width(const lv_obj_t *);
int32_t lv_obj_get_height(const lv_obj_t *);
int32_t lv_obj_get_content_width(const lv_obj_t *);
int32_t lv_obj_get_content_height(const lv_obj_t *);
void lv_obj_get_content_coords(const lv_obj_t *, lv_area_t *);
int32_t lv_obj_get_self_width(const lv_obj_t *);
int32_t lv_obj_get_self_height(const lv_obj_t *);
bool lv_obj_refresh_self_size(lv_obj_t *);
void lv_obj_refr_pos(lv_obj_t *);
void lv_obj_move_to(lv_obj_t *, int32_t, int32_t);
void lv_obj_move_children_by(lv_obj_t *, int32_t, int32_t, bool);
void lv_obj_transform_point(const lv_obj_t *, lv_point_t *, lv_obj_point_transform_flag_t);
void lv_obj_get_transformed_area(const lv_obj_t *, lv_area_t *, lv_obj_point_transform_flag_t);
bool lv_obj_area_is_visible(const lv_obj_t *, lv_area_t *);
bool lv_obj_is_visible(const lv_obj_t *);
void lv_obj_set_ext_click_area(lv_obj_t *, int32_t);
void lv_obj_get_click_area(const lv_obj_t *, lv_area_t *);
bool lv_obj_hit_test(lv_obj_t *, const lv_point_t *);
int32_t lv_clamp_width(int32_t, int32_t, int32_t, int32_t);
int32_t lv_clamp_height(int32_t, int32_t, int32_t, int32_t);
void lv_obj_clean(lv_obj_t *);
void lv_obj_set_parent(lv_obj_t *, lv_obj_t *);
void lv_obj_swap(lv_obj_t *, lv_obj_t *);
void lv_obj_move_to_index(lv_obj_t *, int32_t);
lv_obj_t *lv_obj_get_screen(const lv_obj_t *);
lv_obj_t *lv_obj_get_parent(const lv_obj_t *);
lv_obj_t *lv_obj_get_child(const lv_obj_t *, int32_t);
int32_t lv_obj_get_index(const lv_obj_t *);
void lv_obj_set_scrollbar_mode(lv_obj_t *, lv_scrollbar_mode_t);
void lv_obj_set_scroll_dir(lv_obj_t *, lv_dir_t);
void lv_obj_set_scroll_snap_x(lv_obj_t *, lv_scroll_snap_t);
void lv_obj_set_scroll_snap_y(lv_obj_t *, lv_scroll_snap_t);
lv_scrollbar_mode_t lv_obj_get_scrollbar_mode(const lv_obj_t *);
lv_dir_t lv_obj_get_scroll_dir(const lv_obj_t *);
lv_scroll_snap_t lv_obj_get_scroll_snap_x(const lv_obj_t *);
lv_scroll_snap_t lv_obj_get_scroll_snap_y(const lv_obj_t *);
int32_t lv_obj_get_scroll_x(const lv_obj_t *);
int32_t lv_obj_get_scroll_y(const lv_obj_t *);
void lv_obj_get_scroll_end(lv_obj_t *, lv_point_t *);
void lv_obj_scroll_by(lv_obj_t *, int32_t, int32_t, lv_anim_enable_t);
void lv_obj_scroll_by_bounded(lv_obj_t *, int32_t, int32_t, lv_anim_enable_t);
void lv_obj_scroll_to(lv_obj_t *, int32_t, int32_t, lv_anim_enable_t);
void lv_obj_scroll_to_x(lv_obj_t *, int32_t, lv_anim_enable_t);
void lv_obj_scroll_to_y(lv_obj_t *, int32_t, lv_anim_enable_t);
void lv_obj_scroll_to_view(lv_obj_t *, lv_anim_enable_t);
void lv_obj_scroll_to_view_recursive(lv_obj_t *, lv_anim_enable_t);
bool lv_obj_is_scrolling(const lv_obj_t *);
void lv_obj_update_snap(lv_obj_t *, lv_anim_enable_t);
void lv_obj_get_scrollbar_area(lv_obj_t *, lv_area_t *, lv_area_t *);
void lv_obj_scrollbar_invalidate(lv_obj_t *);
void lv_obj_readjust_scroll(lv_obj_t *, lv_anim_enable_t);
void lv_obj_add_style(lv_obj_t *, const lv_style_t *, lv_style_selector_t);
void lv_obj_remove_style(lv_obj_t *, const lv_style_t *, lv_style_selector_t);
void lv_obj_remove_style_all(lv_obj_t *);
void lv_obj_refresh_style(lv_obj_t *, lv_part_t, lv_style_prop_t);
lv_style_value_t lv_obj_get_style_prop(const lv_obj_t *, lv_part_t, lv_style_prop_t);
void lv_obj_set_local_style_prop(lv_obj_t *, lv_style_prop_t, lv_style_value_t, lv_style_selector_t);
lv_style_res_t lv_obj_get_local_style_prop(lv_obj_t *, lv_style_prop_t, lv_style_value_t *, lv_style_selector_t);
bool lv_obj_remove_local_style_prop(lv_obj_t *, lv_style_prop_t, lv_style_selector_t);
void lv_obj_fade_in(lv_obj_t *, uint32_t, uint32_t);
void lv_obj_fade_out(lv_obj_t *, uint32_t, uint32_t);
int32_t lv_obj_get_style_width(const lv_obj_t *, lv_part_t);
int32_t lv_obj_get_style_height(const lv_obj_t *, lv_part_t);
int32_t lv_obj_get_style_x(const lv_obj_t *, lv_part_t);
int32_t lv_obj_get_style_y(const lv_obj_t *, lv_part_t);
int32_t lv_obj_get_style_pad_top(const lv_obj_t *, lv_part_t);
int32_t lv_obj_get_style_pad_bottom(const lv_obj_t *, lv_part_t);
int32_t lv_obj_get_style_pad_left(const lv_obj_t *, lv_part_t);
int32_t lv_obj_get_style_pad_right(const lv_obj_t *, lv_part_t);
int32_t lv_obj_get_style_pad_row(const lv_obj_t *, lv_part_t);
int32_t lv_obj_get_style_pad_column(const lv_obj_t *, lv_part_t);
const lv_font_t *lv_obj_get_style_text_font(const lv_obj_t *, lv_part_t);
lv_opa_t lv_obj_get_style_opa(const lv_obj_t *, lv_part_t);
lv_opa_t lv_obj_get_style_opa_layered(const lv_obj_t *, lv_part_t);
void lv_obj_set_style_width(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_min_width(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_max_width(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_height(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_min_height(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_max_height(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_x(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_y(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_align(lv_obj_t *, lv_align_t, lv_style_selector_t);
void lv_obj_set_style_transform_width(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_transform_height(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_translate_x(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_translate_y(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_transform_pivot_x(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_transform_pivot_y(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_pad_top(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_pad_bottom(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_pad_left(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_pad_right(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_pad_row(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_pad_column(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_bg_color(lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_bg_opa(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_bg_grad_color(lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_bg_grad_dir(lv_obj_t *, lv_grad_dir_t, lv_style_selector_t);
void lv_obj_set_style_bg_main_stop(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_bg_grad_stop(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_bg_grad(lv_obj_t *, const lv_grad_dsc_t *, lv_style_selector_t);
void lv_obj_set_style_border_color(lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_border_opa(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_border_width(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_border_side(lv_obj_t *, lv_border_side_t, lv_style_selector_t);
void lv_obj_set_style_border_post(lv_obj_t *, bool, lv_style_selector_t);
void lv_obj_set_style_outline_width(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_outline_color(lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_outline_opa(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_outline_pad(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_shadow_width(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_shadow_spread(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_shadow_color(lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_shadow_opa(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_line_width(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_line_dash_width(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_line_dash_gap(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_line_rounded(lv_obj_t *, bool, lv_style_selector_t);
void lv_obj_set_style_line_color(lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_line_opa(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_arc_width(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_arc_rounded(lv_obj_t *, bool, lv_style_selector_t);
void lv_obj_set_style_arc_color(lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_arc_opa(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_text_color(lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_text_opa(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_text_font(lv_obj_t *, const lv_font_t *, lv_style_selector_t);
void lv_obj_set_style_text_letter_space(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_text_line_space(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_text_decor(lv_obj_t *, lv_text_decor_t, lv_style_selector_t);
void lv_obj_set_style_text_align(lv_obj_t *, lv_text_align_t, lv_style_selector_t);
void lv_obj_set_style_radius(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_clip_corner(lv_obj_t *, bool, lv_style_selector_t);
void lv_obj_set_style_opa(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_opa_layered(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_color_filter_dsc(lv_obj_t *, const lv_color_filter_dsc_t *, lv_style_selector_t);
void lv_obj_set_style_color_filter_opa(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_anim(lv_obj_t *, const lv_anim_t *, lv_style_selector_t);
void lv_obj_set_style_transition(lv_obj_t *, const lv_style_transition_dsc_t *, lv_style_selector_t);
void lv_obj_set_style_blend_mode(lv_obj_t *, lv_blend_mode_t, lv_style_selector_t);
void lv_obj_set_style_layout(lv_obj_t *, uint16_t, lv_style_selector_t);
void lv_obj_set_style_base_dir(lv_obj_t *, lv_base_dir_t, lv_style_selector_t);
void lv_obj_set_style_pad_all(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_pad_hor(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_pad_ver(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_pad_gap(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_size(lv_obj_t *, int32_t, int32_t, lv_style_selector_t);
lv_opa_t lv_obj_get_style_opa_recursive(const lv_obj_t *, lv_part_t);
bool lv_obj_is_editable(lv_obj_t *);
bool lv_obj_is_group_def(lv_obj_t *);
lv_result_t lv_event_send(lv_event_list_t *, lv_event_t *, bool);
lv_result_t lv_obj_event_base(const lv_obj_class_t *, lv_event_t *);
void *lv_event_get_target(lv_event_t *);
void *lv_event_get_current_target(lv_event_t *);
lv_event_dsc_t *lv_obj_add_event_cb(lv_obj_t *, lv_event_cb_t, lv_event_code_t, void *);
uint32_t lv_obj_remove_event_cb_with_user_data(lv_obj_t *, lv_event_cb_t, void *);
bool lv_obj_remove_event_dsc(lv_obj_t *, lv_event_dsc_t *);
void lv_event_set_ext_draw_size(lv_event_t *, int32_t);
void lv_group_add_obj(lv_group_t *, lv_obj_t *);
void lv_group_swap_obj(lv_obj_t *, lv_obj_t *);
void lv_group_remove_obj(lv_obj_t *);
void lv_group_focus_obj(lv_obj_t *);
lv_result_t lv_group_send_data(lv_group_t *, uint32_t);
lv_obj_t *lv_group_get_focused(const lv_group_t *);
lv_group_t *lv_obj_get_group(const lv_obj_t *);
lv_timer_t *lv_indev_get_read_timer(lv_indev_t *);
int32_t lv_dpx(int32_t);
const void *lv_font_get_bitmap_fmt_txt(lv_font_glyph_dsc_t *, lv_draw_buf_t *);
void lv_arc_set_start_angle(lv_obj_t *, lv_value_precise_t);
void lv_arc_set_end_angle(lv_obj_t *, lv_value_precise_t);
void lv_arc_set_angles(lv_obj_t *, lv_value_precise_t, lv_value_precise_t);
void lv_arc_set_bg_start_angle(lv_obj_t *, lv_value_precise_t);
void lv_arc_set_bg_end_angle(lv_obj_t *, lv_value_precise_t);
void lv_arc_set_bg_angles(lv_obj_t *, lv_value_precise_t, lv_value_precise_t);
void lv_arc_set_rotation(lv_obj_t *, int32_t);
void lv_arc_set_value(lv_obj_t *, int32_t);
void lv_arc_set_range(lv_obj_t *, int32_t, int32_t);
void lv_arc_set_change_rate(lv_obj_t *, uint32_t);
lv_value_precise_t lv_arc_get_angle_start(lv_obj_t *);
lv_value_precise_t lv_arc_get_angle_end(lv_obj_t *);
lv_value_precise_t lv_arc_get_bg_angle_start(lv_obj_t *);
lv_value_precise_t lv_arc_get_bg_angle_end(lv_obj_t *);
int32_t lv_arc_get_value(const lv_obj_t *);
int32_t lv_arc_get_min_value(const lv_obj_t *);
int32_t lv_arc_get_max_value(const lv_obj_t *);
void lv_arc_align_obj_to_angle(const lv_obj_t *, lv_obj_t *, int32_t);
void lv_arc_rotate_obj_to_angle(const lv_obj_t *, lv_obj_t *, int32_t);
uint32_t lv_label_get_letter_on(const lv_obj_t *, lv_point_t *, bool);
void lv_line_set_points(lv_obj_t *, const lv_point_precise_t *, uint32_t);
void lv_table_set_cell_value(lv_obj_t *, uint32_t, uint32_t, const char *);
void lv_table_set_cell_value_fmt(lv_obj_t *, uint32_t, uint32_t, const char *, ...) __attribute__((format(printf, 4, 5)));
void lv_table_clear_cell_ctrl(lv_obj_t *, uint32_t, uint32_t, lv_table_cell_ctrl_t);
const char *lv_table_get_cell_value(lv_obj_t *, uint32_t, uint32_t);
bool lv_table_has_cell_ctrl(lv_obj_t *, uint32_t, uint32_t, lv_table_cell_ctrl_t);
void lv_table_get_selected_cell(lv_obj_t *, uint32_t *, uint32_t *);
void lv_dropdown_set_selected(lv_obj_t *, uint32_t);
uint32_t lv_dropdown_get_selected(const lv_obj_t *);
void lv_roller_set_selected(lv_obj_t *, uint32_t, lv_anim_enable_t);
void lv_roller_set_visible_row_count(lv_obj_t *, uint32_t);
uint32_t lv_roller_get_selected(const lv_obj_t *);
void lv_textarea_set_password_show_time(lv_obj_t *, uint32_t);
uint32_t lv_textarea_get_password_show_time(lv_obj_t *);
void lv_obj_set_grid_dsc_array(lv_obj_t *, const int32_t *, const int32_t *);
void lv_obj_set_grid_cell(lv_obj_t *, lv_grid_align_t, int32_t, int32_t, lv_grid_align_t, int32_t, int32_t);
int32_t lv_grid_fr(uint8_t);
void lv_style_set_grid_row_dsc_array(lv_style_t *, const int32_t *);
void lv_style_set_grid_column_dsc_array(lv_style_t *, const int32_t *);
void lv_style_set_grid_cell_column_pos(lv_style_t *, int32_t);
void lv_style_set_grid_cell_column_span(lv_style_t *, int32_t);
void lv_style_set_grid_cell_row_pos(lv_style_t *, int32_t);
void lv_style_set_grid_cell_row_span(lv_style_t *, int32_t);
void lv_style_set_grid_cell_x_align(lv_style_t *, lv_grid_align_t);
void lv_style_set_grid_cell_y_align(lv_style_t *, lv_grid_align_t);
void lv_obj_set_style_grid_row_dsc_array(lv_obj_t *, const int32_t *, lv_style_selector_t);
void lv_obj_set_style_grid_column_dsc_array(lv_obj_t *, const int32_t *, lv_style_selector_t);
void lv_obj_set_style_grid_cell_column_pos(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_grid_cell_column_span(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_grid_cell_row_pos(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_grid_cell_row_span(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_grid_cell_x_align(lv_obj_t *, lv_grid_align_t, lv_style_selector_t);
void lv_obj_set_style_grid_cell_y_align(lv_obj_t *, lv_grid_align_t, lv_style_selector_t);
lv_obj_t *lv_qrcode_create(lv_obj_t *);
lv_result_t lv_qrcode_update(lv_obj_t *, const void *, uint32_t);
lv_theme_t *lv_theme_default_init(lv_display_t *, lv_color_t, lv_color_t, bool, const lv_font_t *);
void lv_animimg_set_src(lv_obj_t *, const void **, size_t);
void lv_animimg_set_repeat_count(lv_obj_t *, uint32_t);
void lv_calendar_set_highlighted_dates(lv_obj_t *, lv_calendar_date_t *, size_t);
size_t lv_calendar_get_highlighted_dates_num(const lv_obj_t *);
lv_result_t lv_calendar_get_pressed_date(const lv_obj_t *, lv_calendar_date_t *);
void lv_chart_set_point_count(lv_obj_t *, uint32_t);
uint32_t lv_chart_get_point_count(const lv_obj_t *);
uint32_t lv_chart_get_x_start_point(const lv_obj_t *, lv_chart_series_t *);
void lv_chart_get_point_pos_by_id(lv_obj_t *, lv_chart_series_t *, uint32_t, lv_point_t *);
void lv_chart_set_x_start_point(lv_obj_t *, lv_chart_series_t *, uint32_t);
void lv_chart_set_cursor_point(lv_obj_t *, lv_chart_cursor_t *, lv_chart_series_t *, uint32_t);
void lv_chart_set_next_value(lv_obj_t *, lv_chart_series_t *, int32_t);
void lv_chart_set_next_value2(lv_obj_t *, lv_chart_series_t *, int32_t, int32_t);
void lv_keyboard_set_map(lv_obj_t *, lv_keyboard_mode_t, const char *const *, const lv_buttonmatrix_ctrl_t *);
const char *const *lv_keyboard_get_map_array(const lv_obj_t *);
lv_obj_t *lv_menu_page_create(lv_obj_t *, const char *const);
lv_obj_t *lv_msgbox_create(lv_obj_t *);
void lv_spinbox_set_digit_format(lv_obj_t *, uint32_t, uint32_t);
void lv_spinbox_set_cursor_pos(lv_obj_t *, uint32_t);
lv_obj_t *lv_spinner_create(lv_obj_t *);
lv_obj_t *lv_tabview_create(lv_obj_t *);
lv_obj_t *lv_win_create(lv_obj_t *);
void lv_spangroup_set_indent(lv_obj_t *, int32_t);
int32_t lv_spangroup_get_indent(lv_obj_t *);
int32_t lv_spangroup_get_expand_height(lv_obj_t *, int32_t);
void *lv_memmove(void *, const void *, size_t);
int lv_memcmp(const void *, const void *, size_t);
void lv_memzero(void *, size_t);
size_t lv_strlen(const char *);
size_t lv_strlcpy(char *, const char *, size_t);
char *lv_strncpy(char *, const char *, size_t);
char *lv_strcpy(char *, const char *);
int lv_strcmp(const char *, const char *);
char *lv_strdup(const char *);
char *lv_strcat(char *, const char *);
char *lv_strncat(char *, const char *, size_t);
lv_mem_pool_t lv_mem_add_pool(void *, size_t);
void lv_mem_remove_pool(lv_mem_pool_t);
void *lv_malloc(size_t);
void *lv_malloc_zeroed(size_t);
void lv_free(void *);
void *lv_realloc(void *, size_t);
void *lv_malloc_core(size_t);
void lv_free_core(void *);
void *lv_realloc_core(void *, size_t);
void lv_mem_monitor_core(lv_mem_monitor_t *);
void lv_tick_set_cb(lv_tick_get_cb_t);
void lv_timer_periodic_handler(void);
void lv_timer_handler_set_resume_cb(lv_timer_handler_resume_cb_t, void *);
void lv_timer_delete(lv_timer_t *);
void lv_timer_set_auto_delete(lv_timer_t *, bool);
void lv_timer_set_user_data(lv_timer_t *, void *);
uint32_t lv_timer_get_time_until_next(void);
void *lv_timer_get_user_data(lv_timer_t *);
bool lv_timer_get_paused(lv_timer_t *);
void lv_anim_set_duration(lv_anim_t *, uint32_t);
void lv_anim_set_completed_cb(lv_anim_t *, lv_anim_completed_cb_t);
void lv_anim_set_bezier3_param(lv_anim_t *, int16_t, int16_t, int16_t, int16_t);
uint32_t lv_anim_get_time(const lv_anim_t *);
uint32_t lv_anim_get_repeat_count(const lv_anim_t *);
bool lv_anim_delete(void *, lv_anim_exec_xcb_t);
void lv_anim_delete_all(void);
bool lv_anim_custom_delete(lv_anim_t *, lv_anim_custom_exec_cb_t);
uint32_t lv_anim_speed(uint32_t);
uint32_t lv_anim_speed_clamped(uint32_t, uint32_t, uint32_t);
int32_t lv_anim_path_custom_bezier3(const lv_anim_t *);
void lv_anim_timeline_delete(lv_anim_timeline_t *);
void lv_anim_timeline_pause(lv_anim_timeline_t *);
void lv_anim_timeline_set_repeat_count(lv_anim_timeline_t *, uint32_t);
void lv_anim_timeline_set_repeat_delay(lv_anim_timeline_t *, uint32_t);
uint16_t lv_anim_timeline_get_progress(lv_anim_timeline_t *);
uint32_t lv_anim_timeline_get_repeat_count(lv_anim_timeline_t *);
uint32_t lv_anim_timeline_get_repeat_delay(lv_anim_timeline_t *);
void lv_point_array_transform(lv_point_t *, size_t, int32_t, int32_t, int32_t, const lv_point_t *, bool);
lv_point_t lv_point_from_precise(const lv_point_precise_t *);
lv_point_precise_t lv_point_to_precise(const lv_point_t *);
void lv_point_set(lv_point_t *, int32_t, int32_t);
void lv_point_precise_set(lv_point_precise_t *, lv_value_precise_t, lv_value_precise_t);
void lv_point_swap(lv_point_t *, lv_point_t *);
void lv_point_precise_swap(lv_point_precise_t *, lv_point_precise_t *);
int32_t lv_pct_to_px(int32_t, int32_t);
uint8_t lv_color_format_get_bpp(lv_color_format_t);
uint8_t lv_color_format_get_size(lv_color_format_t);
bool lv_color_format_has_alpha(lv_color_format_t);
lv_color32_t lv_color_to_32(lv_color_t, lv_opa_t);
uint32_t lv_color_to_int(lv_color_t);
bool lv_color_eq(lv_color_t, lv_color_t);
bool lv_color32_eq(lv_color32_t, lv_color32_t);
lv_color32_t lv_color32_make(uint8_t, uint8_t, uint8_t, uint8_t);
uint16_t lv_color_to_u16(lv_color_t);
uint32_t lv_color_to_u32(lv_color_t);
void lv_color_premultiply(lv_color32_t *);
uint8_t lv_color32_luminance(lv_color32_t);
lv_color32_t lv_color_mix32(lv_color32_t, lv_color32_t);
void lv_font_glyph_release_draw_data(lv_font_glyph_dsc_t *);
void lv_font_set_kerning(lv_font_t *, lv_font_kerning_t);
uint8_t lv_style_prop_lookup_flags(lv_style_prop_t);
void lv_style_set_length(lv_style_t *, int32_t);
void lv_style_set_transform_scale_x(lv_style_t *, int32_t);
void lv_style_set_transform_scale_y(lv_style_t *, int32_t);
void lv_style_set_transform_rotation(lv_style_t *, int32_t);
void lv_style_set_transform_skew_x(lv_style_t *, int32_t);
void lv_style_set_transform_skew_y(lv_style_t *, int32_t);
void lv_style_set_margin_top(lv_style_t *, int32_t);
void lv_style_set_margin_bottom(lv_style_t *, int32_t);
void lv_style_set_margin_left(lv_style_t *, int32_t);
void lv_style_set_margin_right(lv_style_t *, int32_t);
void lv_style_set_bg_main_opa(lv_style_t *, lv_opa_t);
void lv_style_set_bg_grad_opa(lv_style_t *, lv_opa_t);
void lv_style_set_bg_image_src(lv_style_t *, const void *);
void lv_style_set_bg_image_opa(lv_style_t *, lv_opa_t);
void lv_style_set_bg_image_recolor(lv_style_t *, lv_color_t);
void lv_style_set_bg_image_recolor_opa(lv_style_t *, lv_opa_t);
void lv_style_set_bg_image_tiled(lv_style_t *, bool);
void lv_style_set_shadow_offset_x(lv_style_t *, int32_t);
void lv_style_set_shadow_offset_y(lv_style_t *, int32_t);
void lv_style_set_image_opa(lv_style_t *, lv_opa_t);
void lv_style_set_image_recolor(lv_style_t *, lv_color_t);
void lv_style_set_image_recolor_opa(lv_style_t *, lv_opa_t);
void lv_style_set_arc_image_src(lv_style_t *, const void *);
void lv_style_set_anim_duration(lv_style_t *, uint32_t);
void lv_style_set_bitmap_mask_src(lv_style_t *, const void *);
void lv_style_set_rotary_sensitivity(lv_style_t *, uint32_t);
void lv_style_set_transform_scale(lv_style_t *, int32_t);
lv_event_dsc_t *lv_event_add(lv_event_list_t *, lv_event_cb_t, lv_event_code_t, void *);
bool lv_event_remove_dsc(lv_event_list_t *, lv_event_dsc_t *);
uint32_t lv_event_get_count(lv_event_list_t *);
lv_event_dsc_t *lv_event_get_dsc(lv_event_list_t *, uint32_t);
lv_event_cb_t lv_event_dsc_get_cb(lv_event_dsc_t *);
void *lv_event_dsc_get_user_data(lv_event_dsc_t *);
bool lv_event_remove(lv_event_list_t *, uint32_t);
lv_display_t *lv_display_create(int32_t, int32_t);
void lv_display_delete(lv_display_t *);
void lv_display_set_default(lv_display_t *);
lv_display_t *lv_display_get_default(void);
lv_display_t *lv_display_get_next(lv_display_t *);
void lv_display_set_resolution(lv_display_t *, int32_t, int32_t);
void lv_display_set_physical_resolution(lv_display_t *, int32_t, int32_t);
void lv_display_set_offset(lv_display_t *, int32_t, int32_t);
void lv_display_set_rotation(lv_display_t *, lv_display_rotation_t);
void lv_display_set_dpi(lv_display_t *, int32_t);
int32_t lv_display_get_horizontal_resolution(const lv_display_t *);
int32_t lv_display_get_vertical_resolution(const lv_display_t *);
int32_t lv_display_get_physical_horizontal_resolution(const lv_display_t *);
int32_t lv_display_get_physical_vertical_resolution(const lv_display_t *);
int32_t lv_display_get_offset_x(const lv_display_t *);
int32_t lv_display_get_offset_y(const lv_display_t *);
lv_display_rotation_t lv_display_get_rotation(lv_display_t *);
int32_t lv_display_get_dpi(const lv_display_t *);
void lv_display_set_buffers(lv_display_t *, void *, void *, uint32_t, lv_display_render_mode_t);
void lv_display_set_draw_buffers(lv_display_t *, lv_draw_buf_t *, lv_draw_buf_t *);
void lv_display_set_render_mode(lv_display_t *, lv_display_render_mode_t);
void lv_display_set_flush_cb(lv_display_t *, lv_display_flush_cb_t);
void lv_display_set_flush_wait_cb(lv_display_t *, lv_display_flush_wait_cb_t);
void lv_display_set_color_format(lv_display_t *, lv_color_format_t);
lv_color_format_t lv_display_get_color_format(lv_display_t *);
void lv_display_set_antialiasing(lv_display_t *, bool);
bool lv_display_get_antialiasing(lv_display_t *);
void lv_display_flush_ready(lv_display_t *);
bool lv_display_flush_is_last(lv_display_t *);
bool lv_display_is_double_buffered(lv_display_t *);
lv_obj_t *lv_display_get_screen_active(lv_display_t *);
lv_obj_t *lv_display_get_screen_prev(lv_display_t *);
lv_obj_t *lv_display_get_layer_top(lv_display_t *);
lv_obj_t *lv_display_get_layer_sys(lv_display_t *);
lv_obj_t *lv_display_get_layer_bottom(lv_display_t *);
void lv_screen_load_anim(lv_obj_t *, lv_screen_load_anim_t, uint32_t, uint32_t, bool);
lv_obj_t *lv_screen_active(void);
lv_obj_t *lv_layer_bottom(void);
void lv_display_add_event_cb(lv_display_t *, lv_event_cb_t, lv_event_code_t, void *);
uint32_t lv_display_get_event_count(lv_display_t *);
lv_event_dsc_t *lv_display_get_event_dsc(lv_display_t *, uint32_t);
bool lv_display_delete_event(lv_display_t *, uint32_t);
uint32_t lv_display_remove_event_cb_with_user_data(lv_display_t *, lv_event_cb_t, void *);
lv_result_t lv_display_send_event(lv_display_t *, lv_event_code_t, void *);
void lv_display_set_theme(lv_display_t *, lv_theme_t *);
lv_theme_t *lv_display_get_theme(lv_display_t *);
uint32_t lv_display_get_inactive_time(const lv_display_t *);
void lv_display_trigger_activity(lv_display_t *);
void lv_display_enable_invalidation(lv_display_t *, bool);
bool lv_display_is_invalidation_enabled(lv_display_t *);
lv_timer_t *lv_display_get_refr_timer(lv_display_t *);
void lv_display_delete_refr_timer(lv_display_t *);
void lv_display_set_user_data(lv_display_t *, void *);
void lv_display_set_driver_data(lv_display_t *, void *);
void *lv_display_get_user_data(lv_display_t *);
void *lv_display_get_driver_data(lv_display_t *);
lv_draw_buf_t *lv_display_get_buf_active(lv_display_t *);
void lv_display_rotate_area(lv_display_t *, lv_area_t *);
int32_t lv_display_dpx(const lv_display_t *, int32_t);
void lv_obj_delete(lv_obj_t *);
void lv_obj_delete_delayed(lv_obj_t *, uint32_t);
void lv_obj_delete_anim_completed_cb(lv_anim_t *);
void lv_obj_delete_async(lv_obj_t *);
lv_display_t *lv_obj_get_display(const lv_obj_t *);
lv_obj_t *lv_obj_get_child_by_type(const lv_obj_t *, int32_t, const lv_obj_class_t *);
lv_obj_t *lv_obj_get_sibling(const lv_obj_t *, int32_t);
lv_obj_t *lv_obj_get_sibling_by_type(const lv_obj_t *, int32_t, const lv_obj_class_t *);
uint32_t lv_obj_get_child_count(const lv_obj_t *);
uint32_t lv_obj_get_child_count_by_type(const lv_obj_t *, const lv_obj_class_t *);
int32_t lv_obj_get_index_by_type(const lv_obj_t *, const lv_obj_class_t *);
void lv_obj_transform_point_array(const lv_obj_t *, lv_point_t *, size_t, lv_obj_point_transform_flag_t);
bool lv_obj_replace_style(lv_obj_t *, const lv_style_t *, const lv_style_t *, lv_style_selector_t);
bool lv_obj_has_style_prop(const lv_obj_t *, lv_style_selector_t, lv_style_prop_t);
int32_t lv_obj_get_style_transform_scale_x(const lv_obj_t *, lv_part_t);
int32_t lv_obj_get_style_transform_scale_y(const lv_obj_t *, lv_part_t);
int32_t lv_obj_get_style_transform_rotation(const lv_obj_t *, lv_part_t);
void lv_obj_set_style_length(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_transform_scale_x(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_transform_scale_y(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_transform_rotation(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_transform_skew_x(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_transform_skew_y(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_margin_top(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_margin_bottom(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_margin_left(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_margin_right(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_bg_main_opa(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_bg_grad_opa(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_bg_image_src(lv_obj_t *, const void *, lv_style_selector_t);
void lv_obj_set_style_bg_image_opa(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_bg_image_recolor(lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_bg_image_recolor_opa(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_bg_image_tiled(lv_obj_t *, bool, lv_style_selector_t);
void lv_obj_set_style_shadow_offset_x(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_shadow_offset_y(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_image_opa(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_image_recolor(lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_image_recolor_opa(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_arc_image_src(lv_obj_t *, const void *, lv_style_selector_t);
void lv_obj_set_style_anim_duration(lv_obj_t *, uint32_t, lv_style_selector_t);
void lv_obj_set_style_bitmap_mask_src(lv_obj_t *, const void *, lv_style_selector_t);
void lv_obj_set_style_rotary_sensitivity(lv_obj_t *, uint32_t, lv_style_selector_t);
void lv_obj_set_style_margin_all(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_margin_hor(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_margin_ver(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_transform_scale(lv_obj_t *, int32_t, lv_style_selector_t);
int32_t lv_obj_get_style_transform_scale_x_safe(const lv_obj_t *, lv_part_t);
int32_t lv_obj_get_style_transform_scale_y_safe(const lv_obj_t *, lv_part_t);
lv_image_src_t lv_image_src_get_type(const void *);
void lv_group_delete(lv_group_t *);
lv_obj_t *lv_group_get_obj_by_index(lv_group_t *, uint32_t);
uint32_t lv_group_get_count(void);
lv_group_t *lv_group_by_index(uint32_t);
lv_indev_t *lv_indev_create(void);
void lv_indev_read(lv_indev_t *);
lv_indev_t *lv_indev_active(void);
void lv_indev_set_type(lv_indev_t *, lv_indev_type_t);
void lv_indev_set_read_cb(lv_indev_t *, lv_indev_read_cb_t);
void lv_indev_set_user_data(lv_indev_t *, void *);
void lv_indev_set_driver_data(lv_indev_t *, void *);
void lv_indev_set_long_press_time(lv_indev_t *, uint16_t);
void lv_indev_set_scroll_limit(lv_indev_t *, uint8_t);
void lv_indev_set_scroll_throw(lv_indev_t *, uint8_t);
lv_indev_read_cb_t lv_indev_get_read_cb(lv_indev_t *);
lv_indev_state_t lv_indev_get_state(const lv_indev_t *);
lv_group_t *lv_indev_get_group(const lv_indev_t *);
lv_display_t *lv_indev_get_display(const lv_indev_t *);
void *lv_indev_get_user_data(const lv_indev_t *);
void *lv_indev_get_driver_data(const lv_indev_t *);
bool lv_indev_get_press_moved(const lv_indev_t *);
void lv_indev_stop_processing(lv_indev_t *);
lv_obj_t *lv_indev_get_active_obj(void);
void lv_indev_set_mode(lv_indev_t *, lv_indev_mode_t);
lv_indev_mode_t lv_indev_get_mode(lv_indev_t *);
void lv_indev_add_event_cb(lv_indev_t *, lv_event_cb_t, lv_event_code_t, void *);
uint32_t lv_indev_get_event_count(lv_indev_t *);
lv_event_dsc_t *lv_indev_get_event_dsc(lv_indev_t *, uint32_t);
bool lv_indev_remove_event(lv_indev_t *, uint32_t);
uint32_t lv_indev_remove_event_cb_with_user_data(lv_indev_t *, lv_event_cb_t, void *);
lv_result_t lv_indev_send_event(lv_indev_t *, lv_event_code_t, void *);
lv_result_t lv_obj_send_event(lv_obj_t *, lv_event_code_t, void *);
lv_obj_t *lv_event_get_current_target_obj(lv_event_t *);
lv_obj_t *lv_event_get_target_obj(lv_event_t *);
uint32_t lv_obj_get_event_count(lv_obj_t *);
lv_event_dsc_t *lv_obj_get_event_dsc(lv_obj_t *, uint32_t);
bool lv_obj_remove_event(lv_obj_t *, uint32_t);
lv_layer_t *lv_event_get_layer(lv_event_t *);
int32_t lv_event_get_rotary_diff(lv_event_t *);
lv_draw_task_t *lv_event_get_draw_task(lv_event_t *);
void lv_obj_remove_flag(lv_obj_t *, lv_obj_flag_t);
void lv_obj_remove_state(lv_obj_t *, lv_state_t);
void lv_obj_set_state(lv_obj_t *, lv_state_t, bool);
lv_font_t *lv_binfont_create(const char *);
void lv_binfont_destroy(lv_font_t *);
lv_obj_t *lv_image_create(lv_obj_t *);
void lv_image_set_src(lv_obj_t *, const void *);
void lv_image_set_offset_x(lv_obj_t *, int32_t);
void lv_image_set_offset_y(lv_obj_t *, int32_t);
void lv_image_set_rotation(lv_obj_t *, int32_t);
void lv_image_set_pivot(lv_obj_t *, int32_t, int32_t);
void lv_image_set_scale(lv_obj_t *, uint32_t);
void lv_image_set_scale_x(lv_obj_t *, uint32_t);
void lv_image_set_scale_y(lv_obj_t *, uint32_t);
void lv_image_set_blend_mode(lv_obj_t *, lv_blend_mode_t);
void lv_image_set_antialias(lv_obj_t *, bool);
void lv_image_set_inner_align(lv_obj_t *, lv_image_align_t);
void lv_image_set_bitmap_map_src(lv_obj_t *, const lv_image_dsc_t *);
const void *lv_image_get_src(lv_obj_t *);
int32_t lv_image_get_offset_x(lv_obj_t *);
int32_t lv_image_get_offset_y(lv_obj_t *);
int32_t lv_image_get_rotation(lv_obj_t *);
void lv_image_get_pivot(lv_obj_t *, lv_point_t *);
int32_t lv_image_get_scale(lv_obj_t *);
int32_t lv_image_get_scale_x(lv_obj_t *);
int32_t lv_image_get_scale_y(lv_obj_t *);
lv_blend_mode_t lv_image_get_blend_mode(lv_obj_t *);
bool lv_image_get_antialias(lv_obj_t *);
lv_image_align_t lv_image_get_inner_align(lv_obj_t *);
const lv_image_dsc_t *lv_image_get_bitmap_map_src(lv_obj_t *);
const void **lv_animimg_get_src(lv_obj_t *);
uint8_t lv_animimg_get_src_count(lv_obj_t *);
uint32_t lv_animimg_get_duration(lv_obj_t *);
uint32_t lv_animimg_get_repeat_count(lv_obj_t *);
lv_anim_t *lv_animimg_get_anim(lv_obj_t *);
void lv_arc_set_knob_offset(lv_obj_t *, int32_t);
int32_t lv_arc_get_rotation(const lv_obj_t *);
int32_t lv_arc_get_knob_offset(const lv_obj_t *);
void lv_label_set_text_selection_start(lv_obj_t *, uint32_t);
void lv_label_set_text_selection_end(lv_obj_t *, uint32_t);
void lv_bar_set_orientation(lv_obj_t *, lv_bar_orientation_t);
lv_bar_orientation_t lv_bar_get_orientation(lv_obj_t *);
bool lv_bar_is_symmetrical(lv_obj_t *);
lv_obj_t *lv_button_create(lv_obj_t *);
lv_obj_t *lv_buttonmatrix_create(lv_obj_t *);
void lv_buttonmatrix_set_map(lv_obj_t *, const char *const *);
void lv_buttonmatrix_set_ctrl_map(lv_obj_t *, const lv_buttonmatrix_ctrl_t *);
void lv_buttonmatrix_set_selected_button(lv_obj_t *, uint32_t);
void lv_buttonmatrix_set_button_ctrl(lv_obj_t *, uint32_t, lv_buttonmatrix_ctrl_t);
void lv_buttonmatrix_clear_button_ctrl(lv_obj_t *, uint32_t, lv_buttonmatrix_ctrl_t);
void lv_buttonmatrix_set_button_ctrl_all(lv_obj_t *, lv_buttonmatrix_ctrl_t);
void lv_buttonmatrix_clear_button_ctrl_all(lv_obj_t *, lv_buttonmatrix_ctrl_t);
void lv_buttonmatrix_set_button_width(lv_obj_t *, uint32_t, uint32_t);
void lv_buttonmatrix_set_one_checked(lv_obj_t *, bool);
const char *const *lv_buttonmatrix_get_map(const lv_obj_t *);
uint32_t lv_buttonmatrix_get_selected_button(const lv_obj_t *);
const char *lv_buttonmatrix_get_button_text(const lv_obj_t *, uint32_t);
bool lv_buttonmatrix_has_button_ctrl(lv_obj_t *, uint32_t, lv_buttonmatrix_ctrl_t);
bool lv_buttonmatrix_get_one_checked(const lv_obj_t *);
void lv_calendar_set_chinese_mode(lv_obj_t *, bool);
const char *lv_calendar_get_day_name(lv_calendar_date_t *);
void lv_calendar_gregorian_to_chinese(lv_calendar_date_t *, lv_calendar_chinese_t *);
lv_color_t lv_chart_get_series_color(lv_obj_t *, const lv_chart_series_t *);
int32_t lv_chart_get_first_point_center_offset(lv_obj_t *);
uint32_t lv_dropdown_get_option_count(const lv_obj_t *);
lv_obj_t *lv_imagebutton_create(lv_obj_t *);
void lv_imagebutton_set_src(lv_obj_t *, lv_imagebutton_state_t, const void *, const void *, const void *);
void lv_imagebutton_set_state(lv_obj_t *, lv_imagebutton_state_t);
const void *lv_imagebutton_get_src_left(lv_obj_t *, lv_imagebutton_state_t);
const void *lv_imagebutton_get_src_middle(lv_obj_t *, lv_imagebutton_state_t);
const void *lv_imagebutton_get_src_right(lv_obj_t *, lv_imagebutton_state_t);
bool lv_keyboard_get_popovers(const lv_obj_t *);
uint32_t lv_keyboard_get_selected_button(const lv_obj_t *);
const char *lv_keyboard_get_button_text(const lv_obj_t *, uint32_t);
void lv_line_set_points_mutable(lv_obj_t *, lv_point_precise_t *, uint32_t);
const lv_point_precise_t *lv_line_get_points(lv_obj_t *);
uint32_t lv_line_get_point_count(lv_obj_t *);
bool lv_line_is_point_array_mutable(lv_obj_t *);
lv_point_precise_t *lv_line_get_points_mutable(lv_obj_t *);
lv_obj_t *lv_list_add_button(lv_obj_t *, const void *, const char *);
const char *lv_list_get_button_text(lv_obj_t *, lv_obj_t *);
void lv_list_set_button_text(lv_obj_t *, lv_obj_t *, const char *);
void lv_menu_set_page_title(lv_obj_t *, const char *const);
void lv_menu_set_page_title_static(lv_obj_t *, const char *const);
void lv_menu_set_mode_root_back_button(lv_obj_t *, lv_menu_mode_root_back_button_t);
lv_obj_t *lv_menu_get_main_header_back_button(lv_obj_t *);
lv_obj_t *lv_menu_get_sidebar_header_back_button(lv_obj_t *);
bool lv_menu_back_button_is_root(lv_obj_t *, lv_obj_t *);
lv_obj_t *lv_msgbox_add_title(lv_obj_t *, const char *);
lv_obj_t *lv_msgbox_add_header_button(lv_obj_t *, const void *);
lv_obj_t *lv_msgbox_add_text(lv_obj_t *, const char *);
lv_obj_t *lv_msgbox_add_footer_button(lv_obj_t *, const char *);
lv_obj_t *lv_msgbox_add_close_button(lv_obj_t *);
lv_obj_t *lv_msgbox_get_header(lv_obj_t *);
lv_obj_t *lv_msgbox_get_footer(lv_obj_t *);
uint32_t lv_roller_get_option_count(const lv_obj_t *);
lv_obj_t *lv_scale_create(lv_obj_t *);
void lv_scale_set_mode(lv_obj_t *, lv_scale_mode_t);
void lv_scale_set_total_tick_count(lv_obj_t *, uint32_t);
void lv_scale_set_major_tick_every(lv_obj_t *, uint32_t);
void lv_scale_set_label_show(lv_obj_t *, bool);
void lv_scale_set_range(lv_obj_t *, int32_t, int32_t);
void lv_scale_set_angle_range(lv_obj_t *, uint32_t);
void lv_scale_set_rotation(lv_obj_t *, int32_t);
void lv_scale_set_line_needle_value(lv_obj_t *, lv_obj_t *, int32_t, int32_t);
void lv_scale_set_image_needle_value(lv_obj_t *, lv_obj_t *, int32_t);
void lv_scale_set_text_src(lv_obj_t *, const char **);
void lv_scale_set_post_draw(lv_obj_t *, bool);
void lv_scale_set_draw_ticks_on_top(lv_obj_t *, bool);
lv_scale_section_t *lv_scale_add_section(lv_obj_t *);
void lv_scale_section_set_range(lv_scale_section_t *, int32_t, int32_t);
void lv_scale_section_set_style(lv_scale_section_t *, lv_part_t, lv_style_t *);
lv_scale_mode_t lv_scale_get_mode(lv_obj_t *);
int32_t lv_scale_get_total_tick_count(lv_obj_t *);
int32_t lv_scale_get_major_tick_every(lv_obj_t *);
bool lv_scale_get_label_show(lv_obj_t *);
uint32_t lv_scale_get_angle_range(lv_obj_t *);
int32_t lv_scale_get_range_min_value(lv_obj_t *);
int32_t lv_scale_get_range_max_value(lv_obj_t *);
bool lv_slider_is_symmetrical(lv_obj_t *);
void lv_spangroup_delete_span(lv_obj_t *, lv_span_t *);
void lv_spangroup_set_max_lines(lv_obj_t *, int32_t);
lv_style_t *lv_span_get_style(lv_span_t *);
uint32_t lv_spangroup_get_span_count(const lv_obj_t *);
int32_t lv_spangroup_get_max_lines(lv_obj_t *);
int32_t lv_spangroup_get_max_line_height(lv_obj_t *);
void lv_textarea_delete_char(lv_obj_t *);
void lv_textarea_delete_char_forward(lv_obj_t *);
uint32_t lv_textarea_get_current_char(lv_obj_t *);
void lv_spinner_set_anim_params(lv_obj_t *, uint32_t, uint32_t);
void lv_table_set_row_count(lv_obj_t *, uint32_t);
void lv_table_set_column_count(lv_obj_t *, uint32_t);
void lv_table_set_column_width(lv_obj_t *, uint32_t, int32_t);
void lv_table_set_selected_cell(lv_obj_t *, uint16_t, uint16_t);
uint32_t lv_table_get_row_count(lv_obj_t *);
uint32_t lv_table_get_column_count(lv_obj_t *);
int32_t lv_table_get_column_width(lv_obj_t *, uint32_t);
void lv_tabview_set_active(lv_obj_t *, uint32_t, lv_anim_enable_t);
void lv_tabview_set_tab_bar_position(lv_obj_t *, lv_dir_t);
void lv_tabview_set_tab_bar_size(lv_obj_t *, int32_t);
uint32_t lv_tabview_get_tab_count(lv_obj_t *);
uint32_t lv_tabview_get_tab_active(lv_obj_t *);
lv_obj_t *lv_tabview_get_tab_bar(lv_obj_t *);
void lv_tileview_set_tile(lv_obj_t *, lv_obj_t *, lv_anim_enable_t);
void lv_tileview_set_tile_by_index(lv_obj_t *, uint32_t, uint32_t, lv_anim_enable_t);
lv_obj_t *lv_tileview_get_tile_active(lv_obj_t *);
lv_obj_t *lv_win_add_button(lv_obj_t *, const void *, int32_t);
void lv_obj_remove_from_subject(lv_obj_t *, lv_subject_t *);
lv_observer_t *lv_label_bind_text(lv_obj_t *, lv_subject_t *, const char *);
lv_observer_t *lv_arc_bind_value(lv_obj_t *, lv_subject_t *);
lv_observer_t *lv_slider_bind_value(lv_obj_t *, lv_subject_t *);
lv_observer_t *lv_roller_bind_value(lv_obj_t *, lv_subject_t *);
lv_observer_t *lv_dropdown_bind_value(lv_obj_t *, lv_subject_t *);
void lv_qrcode_set_size(lv_obj_t *, int32_t);
void lv_qrcode_set_dark_color(lv_obj_t *, lv_color_t);
void lv_qrcode_set_light_color(lv_obj_t *, lv_color_t);
#endif
#if LVGL >= 90202 && LVGL < 90300
int32_t lv_obj_get_scroll_top(lv_obj_t *);
int32_t lv_obj_get_scroll_bottom(lv_obj_t *);
int32_t lv_obj_get_scroll_left(lv_obj_t *);
int32_t lv_obj_get_scroll_right(lv_obj_t *);
bool lv_obj_remove_event_cb(lv_obj_t *, lv_event_cb_t);
void lv_table_add_cell_ctrl(lv_obj_t *, uint32_t, uint32_t, lv_table_cell_ctrl_t);
void lv_chart_set_range(lv_obj_t *, lv_chart_axis_t, int32_t, int32_t);
void lv_chart_set_all_value(lv_obj_t *, lv_chart_series_t *, int32_t);
void lv_chart_set_value_by_id(lv_obj_t *, lv_chart_series_t *, uint32_t, int32_t);
void lv_chart_set_value_by_id2(lv_obj_t *, lv_chart_series_t *, uint32_t, int32_t, int32_t);
void lv_chart_set_ext_y_array(lv_obj_t *, lv_chart_series_t *, int32_t *);
void lv_chart_set_ext_x_array(lv_obj_t *, lv_chart_series_t *, int32_t *);
int32_t *lv_chart_get_y_array(const lv_obj_t *, lv_chart_series_t *);
int32_t *lv_chart_get_x_array(const lv_obj_t *, lv_chart_series_t *);
void lv_anim_set_playback_duration(lv_anim_t *, uint32_t);
void lv_screen_load(struct lv_obj_t *);
void lv_indev_set_display(lv_indev_t *, struct lv_display_t *);
void lv_obj_update_flag(lv_obj_t *, lv_obj_flag_t, bool);
#endif
#if LVGL >= 90202 && LVGL < 90500
void lv_obj_invalidate_area(const lv_obj_t *, const lv_area_t *);
void lv_obj_invalidate(const lv_obj_t *);
#endif
#if LVGL >= 90202 && LV_USE_LOTTIE
lv_obj_t *lv_lottie_create(lv_obj_t *);
void lv_lottie_set_buffer(lv_obj_t *, int32_t, int32_t, void *);
void lv_lottie_set_draw_buf(lv_obj_t *, lv_draw_buf_t *);
void lv_lottie_set_src_data(lv_obj_t *, const void *, size_t);
void lv_lottie_set_src_file(lv_obj_t *, const char *);
lv_anim_t *lv_lottie_get_anim(lv_obj_t *);
#endif
#if LVGL >= 90300
int32_t lv_obj_get_scroll_top(const lv_obj_t *);
int32_t lv_obj_get_scroll_bottom(const lv_obj_t *);
int32_t lv_obj_get_scroll_left(const lv_obj_t *);
int32_t lv_obj_get_scroll_right(const lv_obj_t *);
uint32_t lv_obj_remove_event_cb(lv_obj_t *, lv_event_cb_t);
void lv_label_set_recolor(lv_obj_t *, bool);
bool lv_label_get_recolor(const lv_obj_t *);
void lv_screen_load(struct _lv_obj_t *);
void lv_indev_set_display(lv_indev_t *, struct _lv_display_t *);
size_t lv_strnlen(const char *, size_t);
int lv_strncmp(const char *, const char *, size_t);
bool lv_streq(const char *, const char *);
char *lv_strndup(const char *, size_t);
char *lv_strchr(const char *, int);
void *lv_calloc(size_t, size_t);
void *lv_zalloc(size_t);
void *lv_reallocf(void *, size_t);
void lv_anim_resume(lv_anim_t *);
void lv_anim_pause(lv_anim_t *);
void lv_anim_pause_for(lv_anim_t *, uint32_t);
bool lv_anim_is_paused(lv_anim_t *);
void lv_anim_set_reverse_duration(lv_anim_t *, uint32_t);
void lv_anim_set_reverse_time(lv_anim_t *, uint32_t);
void lv_anim_set_reverse_delay(lv_anim_t *, uint32_t);
uint32_t lv_anim_resolve_speed(uint32_t, int32_t, int32_t);
uint16_t lv_color_swap_16(uint16_t);
lv_color32_t lv_color_mix32_premultiplied(lv_color32_t, lv_color32_t);
const void *lv_font_get_glyph_static_bitmap(lv_font_glyph_dsc_t *);
const lv_font_t *lv_font_get_default(void);
bool lv_font_info_is_equal(const lv_font_info_t *, const lv_font_info_t *);
bool lv_font_has_static_bitmap(const lv_font_t *);
void lv_style_set_translate_radial(lv_style_t *, int32_t);
void lv_style_set_pad_radial(lv_style_t *, int32_t);
void lv_style_set_text_outline_stroke_color(lv_style_t *, lv_color_t);
void lv_style_set_text_outline_stroke_width(lv_style_t *, int32_t);
void lv_style_set_text_outline_stroke_opa(lv_style_t *, lv_opa_t);
void lv_style_set_radial_offset(lv_style_t *, int32_t);
void lv_style_set_recolor(lv_style_t *, lv_color_t);
void lv_style_set_recolor_opa(lv_style_t *, lv_opa_t);
void lv_style_set_margin_hor(lv_style_t *, int32_t);
void lv_style_set_margin_ver(lv_style_t *, int32_t);
void lv_style_set_margin_all(lv_style_t *, int32_t);
const char *lv_event_code_get_name(lv_event_code_t);
void lv_display_set_matrix_rotation(lv_display_t *, bool);
int32_t lv_display_get_original_horizontal_resolution(const lv_display_t *);
int32_t lv_display_get_original_vertical_resolution(const lv_display_t *);
bool lv_display_get_matrix_rotation(lv_display_t *);
void lv_display_set_buffers_with_stride(lv_display_t *, void *, void *, uint32_t, uint32_t, lv_display_render_mode_t);
void lv_display_set_3rd_draw_buffer(lv_display_t *, lv_draw_buf_t *);
void lv_display_set_tile_cnt(lv_display_t *, uint32_t);
uint32_t lv_display_get_tile_cnt(lv_display_t *);
lv_area_t *lv_event_get_invalidated_area(lv_event_t *);
bool lv_display_register_vsync_event(lv_display_t *, lv_event_cb_t, void *);
bool lv_display_unregister_vsync_event(lv_display_t *, lv_event_cb_t, void *);
lv_result_t lv_display_send_vsync_event(lv_display_t *, void *);
uint32_t lv_display_get_draw_buf_size(lv_display_t *);
uint32_t lv_display_get_invalidated_draw_buf_size(lv_display_t *, uint32_t, uint32_t);
void lv_obj_set_transform(lv_obj_t *, const lv_matrix_t *);
void lv_obj_reset_transform(lv_obj_t *);
const lv_matrix_t *lv_obj_get_transform(const lv_obj_t *);
void lv_obj_stop_scroll_anim(const lv_obj_t *);
int32_t lv_obj_get_style_pad_radial(const lv_obj_t *, lv_part_t);
void lv_obj_set_style_translate_radial(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_pad_radial(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_text_outline_stroke_color(lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_text_outline_stroke_width(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_text_outline_stroke_opa(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_radial_offset(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_recolor(lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_recolor_opa(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_indev_set_long_press_repeat_time(lv_indev_t *, uint16_t);
uint8_t lv_indev_get_short_click_streak(const lv_indev_t *);
lv_obj_t *lv_indev_get_cursor(lv_indev_t *);
void lv_obj_set_flag(lv_obj_t *, lv_obj_flag_t, bool);
void lv_display_refr_timer(lv_timer_t *);
int32_t lv_image_get_src_width(lv_obj_t *);
int32_t lv_image_get_src_height(lv_obj_t *);
int32_t lv_image_get_transformed_width(lv_obj_t *);
int32_t lv_image_get_transformed_height(lv_obj_t *);
void lv_animimg_set_src_reverse(lv_obj_t *, const void **, size_t);
bool lv_animimg_delete(lv_obj_t *);
void lv_animimg_set_reverse_duration(lv_obj_t *, uint32_t);
void lv_animimg_set_reverse_delay(lv_obj_t *, uint32_t);
void lv_animimg_set_start_cb(lv_obj_t *, lv_anim_start_cb_t);
void lv_animimg_set_completed_cb(lv_obj_t *, lv_anim_completed_cb_t);
void lv_calendar_set_month_shown(lv_obj_t *, uint32_t, uint32_t);
lv_obj_t *lv_calendar_add_header_arrow(lv_obj_t *);
lv_obj_t *lv_calendar_add_header_dropdown(lv_obj_t *);
void lv_chart_set_axis_range(lv_obj_t *, lv_chart_axis_t, int32_t, int32_t);
void lv_chart_set_cursor_pos_x(lv_obj_t *, lv_chart_cursor_t *, int32_t);
void lv_chart_set_cursor_pos_y(lv_obj_t *, lv_chart_cursor_t *, int32_t);
void lv_chart_set_all_values(lv_obj_t *, lv_chart_series_t *, int32_t);
void lv_chart_set_series_values(lv_obj_t *, lv_chart_series_t *, const int32_t *, size_t);
void lv_chart_set_series_values2(lv_obj_t *, lv_chart_series_t *, const int32_t *, const int32_t *, size_t);
void lv_chart_set_series_value_by_id(lv_obj_t *, lv_chart_series_t *, uint32_t, int32_t);
void lv_chart_set_series_value_by_id2(lv_obj_t *, lv_chart_series_t *, uint32_t, int32_t, int32_t);
void lv_chart_set_series_ext_y_array(lv_obj_t *, lv_chart_series_t *, int32_t *);
void lv_chart_set_series_ext_x_array(lv_obj_t *, lv_chart_series_t *, int32_t *);
int32_t *lv_chart_get_series_y_array(const lv_obj_t *, lv_chart_series_t *);
int32_t *lv_chart_get_series_x_array(const lv_obj_t *, lv_chart_series_t *);
bool lv_roller_set_selected_str(lv_obj_t *, const char *, lv_anim_enable_t);
void lv_scale_set_section_range(lv_obj_t *, lv_scale_section_t *, int32_t, int32_t);
void lv_scale_set_section_style_main(lv_obj_t *, lv_scale_section_t *, const lv_style_t *);
void lv_scale_set_section_style_indicator(lv_obj_t *, lv_scale_section_t *, const lv_style_t *);
void lv_scale_set_section_style_items(lv_obj_t *, lv_scale_section_t *, const lv_style_t *);
int32_t lv_scale_get_rotation(lv_obj_t *);
void lv_slider_set_start_value(lv_obj_t *, int32_t, lv_anim_enable_t);
void lv_slider_set_orientation(lv_obj_t *, lv_slider_orientation_t);
lv_slider_orientation_t lv_slider_get_orientation(lv_obj_t *);
lv_span_t *lv_spangroup_add_span(lv_obj_t *);
void lv_spangroup_set_span_text(lv_obj_t *, lv_span_t *, const char *);
void lv_spangroup_set_span_text_static(lv_obj_t *, lv_span_t *, const char *);
void lv_spangroup_set_span_style(lv_obj_t *, lv_span_t *, const lv_style_t *);
const char *lv_span_get_text(lv_span_t *);
lv_span_coords_t lv_spangroup_get_span_coords(lv_obj_t *, const lv_span_t *);
lv_span_t *lv_spangroup_get_span_by_point(lv_obj_t *, const lv_point_t *);
void lv_spangroup_refresh(lv_obj_t *);
void lv_switch_set_orientation(lv_obj_t *, lv_switch_orientation_t);
lv_switch_orientation_t lv_switch_get_orientation(lv_obj_t *);
void lv_table_set_cell_ctrl(lv_obj_t *, uint32_t, uint32_t, lv_table_cell_ctrl_t);
#endif
#if LVGL >= 90400
void lv_chart_set_div_line_count(lv_obj_t *, uint32_t, uint32_t);
uint32_t lv_tick_diff(uint32_t, uint32_t);
lv_tick_get_cb_t lv_tick_get_cb(void);
void lv_anim_timeline_set_delay(lv_anim_timeline_t *, uint32_t);
void lv_anim_timeline_set_user_data(lv_anim_timeline_t *, void *);
uint32_t lv_anim_timeline_get_delay(lv_anim_timeline_t *);
void *lv_anim_timeline_get_user_data(lv_anim_timeline_t *);
void lv_anim_timeline_merge(lv_anim_timeline_t *, const lv_anim_timeline_t *, int32_t);
bool lv_color_is_in_range(lv_color_t, lv_color_t, lv_color_t);
void lv_style_set_image_colorkey(lv_style_t *, const lv_image_colorkey_t *);
void lv_event_stop_trickling(lv_event_t *);
void lv_event_free_user_data_cb(lv_event_t *);
lv_obj_t *lv_display_get_screen_loading(lv_display_t *);
void lv_obj_style_set_disabled(lv_obj_t *, const lv_style_t *, lv_style_selector_t, bool);
void lv_obj_set_style_image_colorkey(lv_obj_t *, const lv_image_colorkey_t *, lv_style_selector_t);
void lv_obj_add_screen_load_event(lv_obj_t *, lv_event_code_t, lv_obj_t *, lv_screen_load_anim_t, uint32_t, uint32_t);
void lv_obj_add_screen_create_event(lv_obj_t *, lv_event_code_t, lv_screen_create_cb_t, lv_screen_load_anim_t, uint32_t, uint32_t);
void lv_obj_add_play_timeline_event(lv_obj_t *, lv_event_code_t, lv_anim_timeline_t *, uint32_t, bool);
lv_subject_increment_dsc_t *lv_obj_add_subject_increment_event(lv_obj_t *, lv_subject_t *, lv_event_code_t, int32_t);
void lv_obj_set_subject_increment_event_min_value(lv_obj_t *, lv_subject_increment_dsc_t *, int32_t);
void lv_obj_set_subject_increment_event_max_value(lv_obj_t *, lv_subject_increment_dsc_t *, int32_t);
void lv_obj_set_subject_increment_event_rollover(lv_obj_t *, lv_subject_increment_dsc_t *, bool);
void lv_obj_add_subject_toggle_event(lv_obj_t *, lv_subject_t *, lv_event_code_t);
void lv_obj_add_subject_set_int_event(lv_obj_t *, lv_subject_t *, lv_event_code_t, int32_t);
void lv_obj_add_subject_set_string_event(lv_obj_t *, lv_subject_t *, lv_event_code_t, const char *);
void lv_image_set_pivot_x(lv_obj_t *, int32_t);
void lv_image_set_pivot_y(lv_obj_t *, int32_t);
lv_observer_t *lv_image_bind_src(lv_obj_t *, lv_subject_t *);
void lv_arc_set_min_value(lv_obj_t *, int32_t);
void lv_arc_set_max_value(lv_obj_t *, int32_t);
void lv_label_set_text_vfmt(lv_obj_t *, const char *, va_list);
void lv_bar_set_min_value(lv_obj_t *, int32_t);
void lv_bar_set_max_value(lv_obj_t *, int32_t);
lv_observer_t *lv_bar_bind_value(lv_obj_t *, lv_subject_t *);
void lv_calendar_set_today_year(lv_obj_t *, uint32_t);
void lv_calendar_set_today_month(lv_obj_t *, uint32_t);
void lv_calendar_set_today_day(lv_obj_t *, uint32_t);
void lv_calendar_set_shown_year(lv_obj_t *, uint32_t);
void lv_calendar_set_shown_month(lv_obj_t *, uint32_t);
void lv_chart_set_axis_min_value(lv_obj_t *, lv_chart_axis_t, int32_t);
void lv_chart_set_axis_max_value(lv_obj_t *, lv_chart_axis_t, int32_t);
void lv_chart_set_hor_div_line_count(lv_obj_t *, uint32_t);
void lv_chart_set_ver_div_line_count(lv_obj_t *, uint32_t);
void lv_chart_remove_cursor(lv_obj_t *, lv_chart_cursor_t *);
lv_result_t lv_roller_get_option_str(const lv_obj_t *, uint32_t, char *, uint32_t);
void lv_scale_set_min_value(lv_obj_t *, int32_t);
void lv_scale_set_max_value(lv_obj_t *, int32_t);
void lv_scale_set_section_min_value(lv_obj_t *, lv_scale_section_t *, int32_t);
void lv_scale_set_section_max_value(lv_obj_t *, lv_scale_section_t *, int32_t);
lv_observer_t *lv_scale_bind_section_min_value(lv_obj_t *, lv_scale_section_t *, lv_subject_t *);
lv_observer_t *lv_scale_bind_section_max_value(lv_obj_t *, lv_scale_section_t *, lv_subject_t *);
void lv_slider_set_min_value(lv_obj_t *, int32_t);
void lv_slider_set_max_value(lv_obj_t *, int32_t);
void lv_span_set_text_fmt(lv_span_t *, const char *, ...) __attribute__((format(printf, 2, 3)));
void lv_spangroup_set_span_text_fmt(lv_obj_t *, lv_span_t *, const char *, ...) __attribute__((format(printf, 3, 4)));
lv_observer_t *lv_spangroup_bind_span_text(lv_obj_t *, lv_span_t *, lv_subject_t *, const char *);
void lv_spinbox_set_digit_count(lv_obj_t *, uint32_t);
void lv_spinbox_set_dec_point_pos(lv_obj_t *, uint32_t);
void lv_spinbox_set_min_value(lv_obj_t *, int32_t);
void lv_spinbox_set_max_value(lv_obj_t *, int32_t);
lv_observer_t *lv_spinbox_bind_value(lv_obj_t *, lv_subject_t *);
lv_obj_t *lv_tabview_get_tab_button(lv_obj_t *, int32_t);
void lv_qrcode_set_data(lv_obj_t *, const char *);
void lv_qrcode_set_quiet_zone(lv_obj_t *, bool);
#endif
#if LVGL >= 90500
lv_result_t lv_obj_invalidate_area(const lv_obj_t *, const lv_area_t *);
lv_result_t lv_obj_invalidate(const lv_obj_t *);
uint32_t lv_layout_create(lv_layout_callbacks_t, void *);
void lv_style_set_blur_radius(lv_style_t *, int32_t);
void lv_style_set_blur_backdrop(lv_style_t *, bool);
void lv_style_set_blur_quality(lv_style_t *, lv_blur_quality_t);
void lv_style_set_drop_shadow_radius(lv_style_t *, int32_t);
void lv_style_set_drop_shadow_offset_x(lv_style_t *, int32_t);
void lv_style_set_drop_shadow_offset_y(lv_style_t *, int32_t);
void lv_style_set_drop_shadow_color(lv_style_t *, lv_color_t);
void lv_style_set_drop_shadow_opa(lv_style_t *, lv_opa_t);
void lv_style_set_drop_shadow_quality(lv_style_t *, lv_blur_quality_t);
lv_display_render_mode_t lv_display_get_render_mode(lv_display_t *);
void lv_display_rotate_point(lv_display_t *, lv_point_t *);
bool lv_obj_is_width_min(lv_obj_t *);
bool lv_obj_is_height_min(lv_obj_t *);
bool lv_obj_is_width_max(lv_obj_t *);
bool lv_obj_is_height_max(lv_obj_t *);
int32_t lv_obj_calc_dynamic_width(lv_obj_t *, lv_style_prop_t);
int32_t lv_obj_calc_dynamic_height(lv_obj_t *, lv_style_prop_t);
void lv_obj_remove_theme(lv_obj_t *, lv_style_selector_t);
void lv_obj_set_style_blur_radius(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_blur_backdrop(lv_obj_t *, bool, lv_style_selector_t);
void lv_obj_set_style_blur_quality(lv_obj_t *, lv_blur_quality_t, lv_style_selector_t);
void lv_obj_set_style_drop_shadow_radius(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_drop_shadow_offset_x(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_drop_shadow_offset_y(lv_obj_t *, int32_t, lv_style_selector_t);
void lv_obj_set_style_drop_shadow_color(lv_obj_t *, lv_color_t, lv_style_selector_t);
void lv_obj_set_style_drop_shadow_opa(lv_obj_t *, lv_opa_t, lv_style_selector_t);
void lv_obj_set_style_drop_shadow_quality(lv_obj_t *, lv_blur_quality_t, lv_style_selector_t);
void lv_group_set_user_data(lv_group_t *, void *);
void *lv_group_get_user_data(const lv_group_t *);
void lv_indev_set_gesture_min_velocity(lv_indev_t *, uint8_t);
void lv_indev_set_gesture_min_distance(lv_indev_t *, uint8_t);
void lv_indev_set_key_remap_cb(lv_indev_t *, lv_indev_key_remap_cb_t);
lv_state_t lv_event_get_prev_state(lv_event_t *);
void lv_obj_set_radio_button(lv_obj_t *, bool);
bool lv_obj_is_radio_button(const lv_obj_t *);
uint32_t lv_arc_get_change_rate(lv_obj_t *);
lv_chart_update_mode_t lv_chart_get_update_mode(const lv_obj_t *);
uint32_t lv_chart_get_hor_div_line_count(const lv_obj_t *);
uint32_t lv_chart_get_ver_div_line_count(const lv_obj_t *);
void lv_dropdown_set_text_static(lv_obj_t *, const char *);
void lv_imagebutton_set_src_left(lv_obj_t *, lv_imagebutton_state_t, const void *);
void lv_imagebutton_set_src_right(lv_obj_t *, lv_imagebutton_state_t, const void *);
void lv_imagebutton_set_src_mid(lv_obj_t *, lv_imagebutton_state_t, const void *);
lv_color_t lv_led_get_color(const lv_obj_t *);
lv_menu_mode_header_t lv_menu_get_mode_header(lv_obj_t *);
lv_menu_mode_root_back_button_t lv_menu_get_mode_root_back_button(lv_obj_t *);
lv_obj_t *lv_msgbox_add_text_fmt(lv_obj_t *, const char *, ...) __attribute__((format(printf, 2, 3)));
void lv_textarea_set_accepted_chars_static(lv_obj_t *, const char *);
uint32_t lv_spinbox_get_digit_count(lv_obj_t *);
uint32_t lv_spinbox_get_dec_point_pos(lv_obj_t *);
int32_t lv_spinbox_get_min_value(lv_obj_t *);
int32_t lv_spinbox_get_max_value(lv_obj_t *);
lv_dir_t lv_spinbox_get_digit_step_direction(lv_obj_t *);
void lv_spinner_set_anim_duration(lv_obj_t *, uint32_t);
void lv_spinner_set_arc_sweep(lv_obj_t *, uint32_t);
uint32_t lv_spinner_get_anim_duration(lv_obj_t *);
uint32_t lv_spinner_get_arc_sweep(lv_obj_t *);
void lv_tabview_set_tab_text(lv_obj_t *, uint32_t, const char *);
lv_dir_t lv_tabview_get_tab_bar_position(lv_obj_t *);
#endif

#define LV_LABEL_TEXT_SELECTION_OFF LV_DRAW_LABEL_NO_TXT_SEL
#define LV_ANIM_PLAYTIME_INFINITE 4294967295U
#define LV_NO_TIMER_READY 4294967295U
#define LV_SPAN_SNIPPET_STACK_SIZE 64
#define LV_SYMBOL_LEFT "\xEF\x81\x93"
#define LV_SYMBOL_RIGHT "\xEF\x81\x94"
#define LV_SYMBOL_UP "\xEF\x81\xB7"
#define LV_FONT_MONTSERRAT_26 1
#define LV_FONT_MONTSERRAT_10 1
#define LV_FONT_MONTSERRAT_12 1
#define LV_FONT_MONTSERRAT_14 1
#define LV_FONT_MONTSERRAT_16 1
#define LV_FONT_MONTSERRAT_18 1
#define LV_FONT_MONTSERRAT_20 1
#define LV_FONT_MONTSERRAT_22 1
#define LV_FONT_MONTSERRAT_24 1
#define LV_FONT_MONTSERRAT_28 1
#define LV_FONT_MONTSERRAT_30 1
#define LV_FONT_MONTSERRAT_32 1
#define LV_FONT_MONTSERRAT_34 1
#define LV_FONT_MONTSERRAT_40 1
#define LV_FONT_MONTSERRAT_42 1
#define LV_FONT_MONTSERRAT_46 1
#define LV_FONT_MONTSERRAT_48 1
#define LV_DPI_DEF 130
#define LV_FONT_MONTSERRAT_36 1
#define LV_FONT_MONTSERRAT_38 1
#define LV_COLOR_DEPTH 32
#define LV_TABLE_CELL_NONE 65535
#define LV_TEXTAREA_DEF_PWD_SHOW_TIME 1500
#define LV_FONT_MONTSERRAT_44 1
#define LV_LABEL_POS_LAST 65535
#define LV_LABEL_LONG_TXT_HINT 1
#define LV_RADIUS_CIRCLE 32767
#define LV_FONT_UNSCII_8 1
#define LV_USE_QRCODE 1
#define LV_ATTRIBUTE_MEM_ALIGN_SIZE 1
#define LV_DROPDOWN_POS_LAST 65535
#define LV_FONT_UNSCII_16 1
#define LV_LED_BRIGHT_MAX 255
#define LV_TEXTAREA_CURSOR_LAST 32767
#define LV_OPA_MIN 2
#define LV_USE_FREETYPE 1
#define LV_USE_CALENDAR_CHINESE 1
#define LV_COLOR_SCREEN_TRANSP 1
#define LV_LABEL_WAIT_CHAR_COUNT 3
#define LV_LABEL_TEXT_SELECTION 1
#define LV_FONT_MONTSERRAT_8 1
#define LV_LABEL_DOT_NUM 3
#define LV_FONT_FMT_TXT_LARGE 0
#define LV_FONT_MONTSERRAT_28_COMPRESSED 1
#define LV_FONT_DEJAVU_16_PERSIAN_HEBREW 1
#define LV_LED_BRIGHT_MIN 80
#define LV_OPA_MAX 253
#define LVGL_VERSION_INFO ""
#define LV_ATTRIBUTE_TICK_INC 
#define LV_ATTRIBUTE_LARGE_CONST 
#define LV_ATTRIBUTE_FAST_MEM 
#define LV_FONT_CUSTOM_DECLARE 
#define LV_ATTRIBUTE_FLUSH_READY 
#define LV_ATTRIBUTE_LARGE_RAM_ARRAY 
#define LV_ATTRIBUTE_MEM_ALIGN 
#define LV_ATTRIBUTE_TIMER_HANDLER 
#define LV_FONT_DEFAULT &lv_font_montserrat_14
#define LV_PRIx32 PRIx32
#define LV_PRIu32 PRIu32
#define LV_PRId32 PRId32
#define LV_PRIX32 PRIX32
#define LV_COORD_IS_PCT(a) ((int)0)
#define LV_COORD_IS_PX(a) ((a) < LV_PCT(0))
#define LV_DPX(a) ((int)0)
#define LV_UNUSED(a) ((void)(a))
#define LV_CLAMP(a, b, c) ((int)0)
#define LV_ABS(a) ((a) < 0 ? -(a) : (a))
#define LV_FONT_DECLARE(a) extern const lv_font_t a;
#define LV_MAX(a, b) ((b) < (a) ? (a) : (b))
#define LV_COORD_GET_PCT(a) ((int)0)
#define LV_MIN(a, b) ((b) > (a) ? (a) : (b))
#if LVGL < 90202
#define LV_OBJ_FLAG_FLEX_IN_NEW_TRACK LV_OBJ_FLAG_LAYOUT_1
#define LV_ANIM_REPEAT_INFINITE 65535
#define LV_COORD_MAX 8191
#define LV_COLOR_16_SWAP 0
#define LVGL_VERSION_MINOR 4
#define LV_GRID_CONTENT 8090
#define LV_IMG_PX_SIZE_ALPHA_BYTE 4
#define LV_COORD_MIN -8191
#define LV_CHART_POINT_NONE 32767
#define LV_COLOR_SIZE 32
#define LV_INV_BUF_SIZE 32
#define LVGL_VERSION_PATCH 0
#define LV_FONT_MONTSERRAT_12_SUBPX 1
#define LV_GRID_TEMPLATE_LAST 8191
#define LV_IMG_ZOOM_NONE 256
#define LV_IMGFONT_BPP 9
#define LVGL_VERSION_MAJOR 8
#define LV_BTNMATRIX_BTN_NONE 65535
#define LV_SIZE_CONTENT 10193
#define LV_IMG_CACHE_DEF_SIZE 0
#define LV_ATTRIBUTE_DMA 
#define lv_spinbox_set_pos lv_spinbox_set_cursor_pos
#define LV_IMG_DECLARE(a) extern const lv_img_dsc_t a;
#define LV_GRID_FR(a) (8091 + (a))
#define LV_COLOR_MAKE(a, b, c) ((lv_color_t){{c, b, a, 255}})
#define LV_VERSION_CHECK(a, b, c) ((a) == 8 && (b) * 1000 + (c) <= 4000)
#define LV_PCT(a) ((a) < 0 ? 9192 - (a) : 8192 + (a))
#endif
#if LVGL < 90400
#define LV_FONT_SIMSUN_16_CJK 0
#endif
#if LVGL >= 90202
#define LV_ANIM_REPEAT_INFINITE 4294967295U
#define LV_COORD_MAX 536870911
#define LV_GRID_CONTENT 536870810
#define LV_COORD_MIN -536870911
#define LV_CHART_POINT_NONE 2147483647
#define LV_GRID_TEMPLATE_LAST 536870911
#define LVGL_VERSION_MAJOR 9
#define LV_BTNMATRIX_BTN_NONE LV_BUTTONMATRIX_BUTTON_NONE
#define LV_SIZE_CONTENT 1073741823
#define LV_IMG_DECLARE(a) extern const lv_image_dsc_t a;
#define LV_GRID_FR(a) (536870811 + (a))
#define LV_COLOR_MAKE(a, b, c) {c, b, a}
#define LV_PCT(a) ((a) < 0 ? 805306367 - (a) : 536870912 + (a))
#define LV_STYLE_SHADOW_OFS_X LV_STYLE_SHADOW_OFFSET_X
#define LV_RES_OK LV_RESULT_OK
#define LV_STYLE_IMG_OPA LV_STYLE_IMAGE_OPA
#define LV_BTNMATRIX_CTRL_POPOVER LV_BUTTONMATRIX_CTRL_POPOVER
#define LV_IMGBTN_STATE_CHECKED_DISABLED LV_IMAGEBUTTON_STATE_CHECKED_DISABLED
#define LV_BTNMATRIX_CTRL_NO_REPEAT LV_BUTTONMATRIX_CTRL_NO_REPEAT
#define LV_IMGBTN_STATE_PRESSED LV_IMAGEBUTTON_STATE_PRESSED
#define _LV_EVENT_LAST LV_EVENT_LAST
#define LV_RES_INV LV_RESULT_INVALID
#define LV_BTNMATRIX_CTRL_CLICK_TRIG LV_BUTTONMATRIX_CTRL_CLICK_TRIG
#define LV_STYLE_SHADOW_OFS_Y LV_STYLE_SHADOW_OFFSET_Y
#define LV_IMGBTN_STATE_CHECKED_RELEASED LV_IMAGEBUTTON_STATE_CHECKED_RELEASED
#define LV_BTNMATRIX_CTRL_CHECKED LV_BUTTONMATRIX_CTRL_CHECKED
#define LV_BTNMATRIX_CTRL_CHECKABLE LV_BUTTONMATRIX_CTRL_CHECKABLE
#define LV_BTNMATRIX_CTRL_HIDDEN LV_BUTTONMATRIX_CTRL_HIDDEN
#define LV_STYLE_IMG_RECOLOR LV_STYLE_IMAGE_RECOLOR
#define LV_IMGBTN_STATE_CHECKED_PRESSED LV_IMAGEBUTTON_STATE_CHECKED_PRESSED
#define LV_STYLE_ANIM_TIME LV_STYLE_ANIM_DURATION
#define LV_BTNMATRIX_CTRL_CUSTOM_2 LV_BUTTONMATRIX_CTRL_CUSTOM_2
#define LV_BTNMATRIX_CTRL_DISABLED LV_BUTTONMATRIX_CTRL_DISABLED
#define LV_IMGBTN_STATE_DISABLED LV_IMAGEBUTTON_STATE_DISABLED
#define LV_STYLE_TRANSFORM_ANGLE LV_STYLE_TRANSFORM_ROTATION
#define LV_IMGBTN_STATE_RELEASED LV_IMAGEBUTTON_STATE_RELEASED
#define _LV_STYLE_LAST_BUILT_IN_PROP LV_STYLE_LAST_BUILT_IN_PROP
#define LV_STYLE_IMG_RECOLOR_OPA LV_STYLE_IMAGE_RECOLOR_OPA
#define LV_BTNMATRIX_CTRL_CUSTOM_1 LV_BUTTONMATRIX_CTRL_CUSTOM_1
#define LV_SCALE_TOTAL_TICK_COUNT_DEFAULT 11U
#define LV_BUTTONMATRIX_BUTTON_NONE 65535
#define LV_PCT_STORED_MAX 536870910
#define LV_IMAGE_HEADER_CACHE_DEF_CNT 0
#define LV_FLEX_WRAP 4
#define LV_COORD_TYPE_PX_NEG 1610612736
#define LV_COORD_TYPE_MASK 1610612736
#define LV_SCALE_LABEL_ENABLED_DEFAULT 1U
#define LV_FLEX_REVERSE 8
#define LV_COORD_TYPE_PX 0
#define LV_IMAGE_HEADER_MAGIC 25
#define LV_ANIM_TIMELINE_PROGRESS_MAX 65535
#define LV_COORD_TYPE_SPEC 536870912
#define LV_FLEX_COLUMN 1
#define LV_COORD_TYPE_SHIFT 29U
#define LV_SCALE_MAJOR_TICK_EVERY_DEFAULT 5U
#define LV_PCT_POS_MAX 268435455
#define LV_SCALE_NONE 256
#define LV_LABEL_DEFAULT_TEXT "Text"
#define LV_ATTRIBUTE_EXTERN_DATA 
#define _lv_disp_refr_timer lv_disp_refr_timer
#define lv_btnmatrix_clear_btn_ctrl_all lv_buttonmatrix_clear_button_ctrl_all
#define lv_style_set_shadow_ofs_x lv_style_set_shadow_offset_x
#define lv_disp_enable_invalidation lv_display_enable_invalidation
#define lv_img_set_zoom lv_image_set_scale
#define lv_style_set_shadow_ofs_y lv_style_set_shadow_offset_y
#define lv_disp_remove lv_display_delete
#define lv_indev_set_disp lv_indev_set_display
#define lv_obj_set_style_shadow_ofs_y lv_obj_set_style_shadow_offset_y
#define lv_disp_get_refr_timer lv_display_get_refr_timer
#define lv_obj_set_style_img_recolor lv_obj_set_style_image_recolor
#define lv_disp_set_theme lv_display_set_theme
#define lv_disp_get_default lv_display_get_default
#define lv_btnmatrix_set_selected_btn lv_buttonmatrix_set_selected_button
#define lv_obj_set_style_bg_img_recolor lv_obj_set_style_bg_image_recolor
#define lv_scr_load lv_screen_load
#define lv_disp_get_hor_res lv_display_get_horizontal_resolution
#define lv_style_set_anim_time lv_style_set_anim_duration
#define lv_disp_get_physical_ver_res lv_display_get_physical_vertical_resolution
#define lv_disp_is_invalidation_enabled lv_display_is_invalidation_enabled
#define lv_disp_get_physical_hor_res lv_display_get_physical_horizontal_resolution
#define lv_style_set_bg_img_src lv_style_set_bg_image_src
#define lv_img_set_angle lv_image_set_rotation
#define lv_img_get_src lv_image_get_src
#define lv_imgbtn_create lv_imagebutton_create
#define lv_img_set_antialias lv_image_set_antialias
#define lv_table_set_col_cnt lv_table_set_column_count
#define lv_img_get_zoom lv_image_get_scale
#define lv_anim_del lv_anim_delete
#define lv_style_set_transform_zoom lv_style_set_transform_scale
#define lv_img_get_angle lv_image_get_rotation
#define lv_group_del lv_group_delete
#define lv_obj_get_disp lv_obj_get_display
#define LV_FS_CACHE_FROM_BUFFER UINT32_MAX
#define lv_imgbtn_set_state lv_imagebutton_set_state
#define lv_list_get_btn_text lv_list_get_button_text
#define lv_btnmatrix_set_ctrl_map lv_buttonmatrix_set_ctrl_map
#define lv_img_set_src lv_image_set_src
#define lv_disp_get_dpi lv_display_get_dpi
#define lv_table_get_row_cnt lv_table_get_row_count
#define lv_keyboard_get_selected_btn lv_keyboard_get_selected_button
#define lv_style_set_img_recolor lv_style_set_image_recolor
#define lv_tabview_get_tab_act lv_tabview_get_tab_active
#define lv_img_set_offset_y lv_image_set_offset_y
#define lv_btnmatrix_set_btn_ctrl_all lv_buttonmatrix_set_button_ctrl_all
#define lv_btnmatrix_has_button_ctrl lv_buttonmatrix_has_button_ctrl
#define lv_disp_get_scr_act lv_display_get_screen_active
#define lv_btnmatrix_get_btn_text lv_buttonmatrix_get_button_text
#define lv_disp_send_event lv_display_send_event
#define lv_obj_delete_anim_ready_cb lv_obj_delete_anim_completed_cb
#define lv_disp_get_antialiasing lv_display_get_antialiasing
#define lv_disp_get_offset_x lv_display_get_offset_x
#define lv_btnmatrix_set_btn_ctrl lv_buttonmatrix_set_button_ctrl
#define lv_img_create lv_image_create
#define lv_keyboard_get_btn_text lv_keyboard_get_button_text
#define lv_imgbtn_set_src lv_imagebutton_set_src
#define lv_roller_get_option_cnt lv_roller_get_option_count
#define lv_dropdown_get_option_cnt lv_dropdown_get_option_count
#define lv_disp_get_next lv_display_get_next
#define lv_obj_del lv_obj_delete
#define lv_btnmatrix_clear_btn_ctrl lv_buttonmatrix_clear_button_ctrl
#define lv_img_get_offset_x lv_image_get_offset_x
#define lv_scr_load_anim lv_screen_load_anim
#define lv_btn_create lv_button_create
#define lv_disp_get_layer_sys lv_display_get_layer_sys
#define lv_img_get_pivot lv_image_get_pivot
#define lv_imgbtn_get_src_middle lv_imagebutton_get_src_middle
#define lv_disp_flush_ready lv_display_flush_ready
#define lv_roller_set_visible_row_cnt lv_roller_set_visible_row_count
#define lv_disp_get_layer_top lv_display_get_layer_top
#define LV_LOG_FILE __FILE__
#define lv_btnmatrix_get_selected_btn lv_buttonmatrix_get_selected_button
#define lv_style_set_transform_angle lv_style_set_transform_rotation
#define lv_anim_set_ready_cb lv_anim_set_completed_cb
#define lv_obj_set_style_anim_time lv_obj_set_style_anim_duration
#define lv_btnmatrix_get_map lv_buttonmatrix_get_map
#define lv_obj_set_style_transform_angle lv_obj_set_style_transform_rotation
#define lv_anim_del_all lv_anim_delete_all
#define lv_disp_refr_timer lv_display_refr_timer
#define lv_img_get_offset_y lv_image_get_offset_y
#define lv_disp_get_inactive_time lv_display_get_inactive_time
#define lv_disp_get_ver_res lv_display_get_vertical_resolution
#define lv_table_get_col_width lv_table_get_column_width
#define lv_obj_set_style_bg_img_src lv_obj_set_style_bg_image_src
#define lv_indev_get_act lv_indev_active
#define lv_obj_del_async lv_obj_delete_async
#define lv_table_set_col_width lv_table_set_column_width
#define lv_image_get_align lv_image_get_inner_align
#define lv_style_set_bg_img_recolor_opa lv_style_set_bg_image_recolor_opa
#define lv_img_get_antialias lv_image_get_antialias
#define lv_list_add_btn lv_list_add_button
#define lv_obj_clear_flag lv_obj_remove_flag
#define LV_LOG_LINE __LINE__
#define lv_img_set_offset_x lv_image_set_offset_x
#define _lv_display_refr_timer lv_disp_refr_timer
#define lv_disp_get_offset_y lv_display_get_offset_y
#define lv_obj_set_tile_id lv_tileview_set_tile_by_index
#define lv_obj_set_style_transform_zoom lv_obj_set_style_transform_scale
#define lv_style_set_img_opa lv_style_set_image_opa
#define lv_obj_get_style_transform_angle lv_obj_get_style_transform_rotation
#define lv_style_set_bg_img_recolor lv_style_set_bg_image_recolor
#define _lv_event_code_t lv_event_code_t
#define lv_btnmatrix_set_one_checked lv_buttonmatrix_set_one_checked
#define lv_obj_get_child_cnt lv_obj_get_child_count
#define lv_tabview_get_tab_btns lv_tabview_get_tab_bar
#define lv_disp_flush_is_last lv_display_flush_is_last
#define lv_obj_set_style_img_opa lv_obj_set_style_image_opa
#define lv_table_set_row_cnt lv_table_set_row_count
#define lv_obj_set_tile lv_tileview_set_tile
#define lv_tileview_get_tile_act lv_tileview_get_tile_active
#define lv_btnmatrix_get_one_checked lv_buttonmatrix_get_one_checked
#define lv_disp_trig_activity lv_display_trigger_activity
#define lv_disp_get_scr_prev lv_display_get_screen_prev
#define lv_disp_get_theme lv_display_get_theme
#define lv_btnmatrix_set_btn_width lv_buttonmatrix_set_button_width
#define lv_disp_set_default lv_display_set_default
#define _lv_disp_get_refr_timer lv_disp_get_refr_timer
#define lv_imgbtn_get_src_left lv_imagebutton_get_src_left
#define lv_disp_set_rotation lv_display_set_rotation
#define lv_list_set_btn_text lv_list_set_button_text
#define lv_image_set_align lv_image_set_inner_align
#define lv_obj_clear_state lv_obj_remove_state
#define lv_table_get_col_cnt lv_table_get_column_count
#define lv_btnmatrix_set_map lv_buttonmatrix_set_map
#define lv_timer_del lv_timer_delete
#define lv_style_set_img_recolor_opa lv_style_set_image_recolor_opa
#define lv_imgbtn_get_src_right lv_imagebutton_get_src_right
#define lv_disp_load_scr lv_screen_load
#define lv_btnmatrix_create lv_buttonmatrix_create
#define lv_obj_set_style_bg_img_recolor_opa lv_obj_set_style_bg_image_recolor_opa
#define lv_disp_get_rotation lv_display_get_rotation
#define lv_scr_act lv_screen_active
#define lv_obj_set_style_shadow_ofs_x lv_obj_set_style_shadow_offset_x
#define lv_tabview_set_act lv_tabview_set_active
#define lv_obj_set_style_img_recolor_opa lv_obj_set_style_image_recolor_opa
#define lv_obj_add_event lv_obj_add_event_cb
#define lv_img_set_pivot lv_image_set_pivot
#define LV_ANIM_SET_EASE_OUT_QUART(a)
#define LV_ANIM_SET_EASE_IN_QUAD(a)
#define LV_ANIM_SET_EASE_IN_OUT_CIRC(a)
#define LV_ANIM_SET_EASE_OUT_SINE(a)
#define LV_ANIM_SET_EASE_IN_OUT_QUART(a)
#define LV_ANIM_SET_EASE_IN_BACK(a)
#define LV_ANIM_SET_EASE_OUT_EXPO(a)
#define LV_ANIM_SET_EASE_IN_OUT_QUINT(a)
#define lv_draw_buf_invalidate_cache_user(a, b, c)
#define LV_ANIM_SET_EASE_IN_QUART(a)
#define LV_ANIM_SET_EASE_OUT_CIRC(a)
#define LV_ANIM_SET_EASE_OUT_QUINT(a)
#define LV_ANIM_SET_EASE_IN_OUT_CUBIC(a)
#define lv_draw_buf_destroy_user(a, b)
#define LV_IMAGE_DECLARE(a) extern const lv_image_dsc_t a
#define LV_ANIM_SET_EASE_IN_OUT_BACK(a)
#define LV_ANIM_SET_EASE_OUT_CUBIC(a)
#define LV_ANIM_SET_EASE_IN_OUT_EXPO(a)
#define LV_ANIM_SET_EASE_IN_SINE(a)
#define lv_draw_buf_flush_cache_user(a, b, c)
#define LV_ANIM_SET_EASE_IN_QUINT(a)
#define LV_ANIM_SET_EASE_OUT_QUAD(a)
#define LV_ANIM_SET_EASE_IN_EXPO(a)
#define LV_ANIM_SET_EASE_IN_CUBIC(a)
#define LV_ANIM_SET_EASE_IN_OUT_QUAD(a)
#define LV_ANIM_SET_EASE_IN_OUT_SINE(a)
#define LV_ANIM_SET_EASE_OUT_BACK(a)
#define LV_ANIM_SET_EASE_IN_CIRC(a)
#endif
#if LVGL >= 90202 && !LV_USE_LOTTIE
#define LV_USE_FLOAT 0
#endif
#if LVGL >= 90202 && LVGL < 90300
#define LVGL_VERSION_MINOR 2
#define LVGL_VERSION_PATCH 2
#define LV_VERSION_CHECK(a, b, c) ((a) == 9 && (b) * 1000 + (c) <= 2002)
#define _lv_obj_t lv_obj_t
#define _lv_timer_t lv_timer_t
#define _lv_obj_class_t lv_obj_class_t
#define _lv_display_t lv_display_t
#define _lv_event_t lv_event_t
#define _lv_anim_t lv_anim_t
#endif
#if LVGL >= 90202 && LVGL < 90400
#define LV_FONT_SIMSUN_14_CJK 0
#endif
#if LVGL >= 90202 && LV_USE_LOTTIE
#define LV_USE_FLOAT 1
#endif
#if LVGL >= 90300
#define LVGL_VERSION_PATCH 0
#define LV_LABEL_LONG_SCROLL_CIRCULAR LV_LABEL_LONG_MODE_SCROLL_CIRCULAR
#define LV_LABEL_LONG_DOT LV_LABEL_LONG_MODE_DOTS
#define LV_LABEL_LONG_SCROLL LV_LABEL_LONG_MODE_SCROLL
#define LV_LABEL_LONG_WRAP LV_LABEL_LONG_MODE_WRAP
#define LV_LABEL_LONG_CLIP LV_LABEL_LONG_MODE_CLIP
#define LV_SCALE_LABEL_ROTATE_KEEP_UPRIGHT 524288
#define LV_SCALE_LABEL_ROTATE_MATCH_TICKS 1048576
#define LV_FONT_SOURCE_HAN_SANS_SC_16_CJK 0
#define LV_ANIM_PAUSE_FOREVER 4294967295U
#define LV_FONT_SOURCE_HAN_SANS_SC_14_CJK 0
#define LV_SCALE_ROTATION_ANGLE_MASK 524287
#define lv_chart_set_ext_y_array lv_chart_set_series_ext_y_array
#define LV_PRIX64 PRIX64
#define LV_PRIx64 PRIx64
#define lv_obj_update_flag lv_obj_set_flag
#define lv_anim_set_playback_duration lv_anim_set_reverse_duration
#define LV_ANIM_OFF false
#define lv_chart_get_y_array lv_chart_get_series_y_array
#define lv_spangroup_new_span lv_spangroup_add_span
#define lv_chart_get_x_array lv_chart_get_series_x_array
#define lv_chart_set_ext_x_array lv_chart_set_series_ext_x_array
#define lv_chart_set_value_by_id lv_chart_set_series_value_by_id
#define LV_ANIM_ON true
#define lv_calendar_header_arrow_create lv_calendar_add_header_arrow
#define lv_calendar_set_showed_date lv_calendar_set_month_shown
#define LV_PRId64 PRId64
#define lv_calendar_header_dropdown_create lv_calendar_add_header_dropdown
#define lv_gradient_stop_t lv_grad_stop_t
#define lv_spangroup_refr_mode lv_spangroup_refresh
#define lv_chart_set_all_value lv_chart_set_all_values
#define lv_anim_set_time lv_anim_set_duration
#define lv_anim_set_playback_delay lv_anim_set_reverse_delay
#define lv_anim_set_playback_time lv_anim_set_reverse_duration
#define LV_PRIu64 PRIu64
#define lv_chart_set_range lv_chart_set_axis_range
#define lv_slider_set_left_value lv_slider_set_start_value
#endif
#if LVGL >= 90300 && LVGL < 90400
#define LVGL_VERSION_MINOR 3
#define LV_VERSION_CHECK(a, b, c) ((a) == 9 && (b) * 1000 + (c) <= 3000)
#define LV_TEXT_LEN_MAX UINT32_MAX
#endif
#if LVGL >= 90400
#define LV_SCR_LOAD_ANIM_OUT_LEFT LV_SCREEN_LOAD_ANIM_OUT_LEFT
#define LV_SCR_LOAD_ANIM_FADE_OUT LV_SCREEN_LOAD_ANIM_FADE_OUT
#define LV_SCR_LOAD_ANIM_MOVE_LEFT LV_SCREEN_LOAD_ANIM_MOVE_LEFT
#define LV_SCR_LOAD_ANIM_OVER_LEFT LV_SCREEN_LOAD_ANIM_OVER_LEFT
#define LV_SCR_LOAD_ANIM_OVER_TOP LV_SCREEN_LOAD_ANIM_OVER_TOP
#define LV_SCR_LOAD_ANIM_OUT_RIGHT LV_SCREEN_LOAD_ANIM_OUT_RIGHT
#define LV_SCR_LOAD_ANIM_FADE_ON LV_SCREEN_LOAD_ANIM_FADE_ON
#define LV_SCR_LOAD_ANIM_NONE LV_SCREEN_LOAD_ANIM_NONE
#define LV_SCR_LOAD_ANIM_MOVE_RIGHT LV_SCREEN_LOAD_ANIM_MOVE_RIGHT
#define LV_PART_TEXTAREA_PLACEHOLDER LV_PART_CUSTOM_FIRST
#define LV_SCR_LOAD_ANIM_OVER_BOTTOM LV_SCREEN_LOAD_ANIM_OVER_BOTTOM
#define LV_SCR_LOAD_ANIM_OUT_TOP LV_SCREEN_LOAD_ANIM_OUT_TOP
#define LV_SCR_LOAD_ANIM_OUT_BOTTOM LV_SCREEN_LOAD_ANIM_OUT_BOTTOM
#define LV_SCR_LOAD_ANIM_FADE_IN LV_SCREEN_LOAD_ANIM_FADE_IN
#define LV_SCR_LOAD_ANIM_OVER_RIGHT LV_SCREEN_LOAD_ANIM_OVER_RIGHT
#define LV_SCR_LOAD_ANIM_MOVE_TOP LV_SCREEN_LOAD_ANIM_MOVE_TOP
#define LV_SCR_LOAD_ANIM_MOVE_BOTTOM LV_SCREEN_LOAD_ANIM_MOVE_BOTTOM
#define LV_IMAGE_FLAGS_USER_MASK 65280
#endif
#if LVGL >= 90400 && LVGL < 90500
#define LVGL_VERSION_MINOR 4
#define LV_VERSION_CHECK(a, b, c) ((a) == 9 && (b) * 1000 + (c) <= 4000)
#endif
#if LVGL >= 90500
#define LVGL_VERSION_MINOR 5
#define LV_VERSION_CHECK(a, b, c) ((a) == 9 && (b) * 1000 + (c) <= 5000)
#define lv_wayland_timer_handler lv_timer_handler
#define lv_tabview_rename_tab lv_tabview_set_tab_text
#endif
#if LVGL >= 90500 && !LV_USE_LOTTIE
#define LV_DRAW_LINE_POINT_NONE INT32_MAX
#endif
#if LVGL >= 90500 && LV_USE_LOTTIE
#define LV_DRAW_LINE_POINT_NONE FLT_MAX
#endif

// Fonts of FreeType
#if LVGL < 90202
enum { FT_FONT_STYLE_NORMAL, FT_FONT_STYLE_ITALIC, FT_FONT_STYLE_BOLD };
typedef struct { const char *name; const void *mem; size_t mem_size; lv_font_t *font; uint16_t weight; uint16_t style; } lv_ft_info_t;
bool lv_ft_font_init(lv_ft_info_t *);
#else
typedef enum { LV_FREETYPE_FONT_STYLE_NORMAL, LV_FREETYPE_FONT_STYLE_ITALIC, LV_FREETYPE_FONT_STYLE_BOLD } lv_freetype_font_style_t;
typedef enum { LV_FREETYPE_FONT_RENDER_MODE_BITMAP, LV_FREETYPE_FONT_RENDER_MODE_OUTLINE } lv_freetype_font_render_mode_t;
lv_font_t *lv_freetype_font_create(const char *, lv_freetype_font_render_mode_t, uint32_t, lv_freetype_font_style_t);
#endif
#ifdef __cplusplus
}
#endif
#if LV_USE_PRIVATE_API
#include "src/lvgl_private.h"
#endif
#endif
