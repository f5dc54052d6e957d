#ifndef LVGL_PRIVATE_H
#define LVGL_PRIVATE_H
/* The fields of objects, which version 9 keeps in headers of their own. */
#include "../lvgl.h"
#ifdef __cplusplus
extern "C" {
#endif

#if LVGL >= 90300
struct _lv_display_t { int32_t hor_res; int32_t ver_res; int32_t physical_hor_res; int32_t physical_ver_res; int32_t offset_x; int32_t offset_y;
    uint32_t dpi; lv_draw_buf_t *buf_1; lv_draw_buf_t *buf_2; lv_draw_buf_t *buf_3; lv_draw_buf_t *buf_act; lv_display_flush_cb_t flush_cb;
    lv_display_flush_wait_cb_t flush_wait_cb; volatile int flushing; volatile int flushing_last; volatile uint32_t last_area:1; volatile uint32_t
    last_part:1; lv_display_render_mode_t render_mode; uint32_t antialiasing:1; uint32_t tile_cnt:8; uint32_t stride_is_auto:1; uint32_t
    rendering_in_progress:1; lv_color_format_t color_format; lv_area_t inv_areas[32]; uint8_t inv_area_joined[32]; uint32_t inv_p; int32_t inv_en_cnt;
    lv_ll_t sync_areas; lv_draw_buf_t _static_buf1; lv_draw_buf_t _static_buf2; lv_layer_t *layer_head; void (*layer_init)(lv_display_t *, lv_layer_t *);
    void (*layer_deinit)(lv_display_t *, lv_layer_t *); lv_obj_t **screens; lv_obj_t *sys_layer; lv_obj_t *top_layer; lv_obj_t *act_scr; lv_obj_t
    *bottom_layer; lv_obj_t *prev_scr; lv_obj_t *scr_to_load; uint32_t screen_cnt; uint8_t draw_prev_over_act:1; uint8_t del_prev:1; void *driver_data;
    void *user_data; lv_event_list_t event_list; uint32_t rotation:3; uint32_t matrix_rotation:1; lv_theme_t *theme; lv_timer_t *refr_timer; uint32_t
    last_activity_time; lv_area_t refreshed_area; uint32_t vsync_count; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_display_t { int32_t hor_res; int32_t ver_res; int32_t physical_hor_res; int32_t physical_ver_res; int32_t offset_x; int32_t offset_y;
    uint32_t dpi; lv_draw_buf_t *buf_1; lv_draw_buf_t *buf_2; lv_draw_buf_t *buf_act; lv_display_flush_cb_t flush_cb; lv_display_flush_wait_cb_t
    flush_wait_cb; volatile int flushing; volatile int flushing_last; volatile uint32_t last_area:1; volatile uint32_t last_part:1;
    lv_display_render_mode_t render_mode; uint32_t antialiasing:1; uint32_t rendering_in_progress:1; lv_color_format_t color_format; lv_area_t
    inv_areas[32]; uint8_t inv_area_joined[32]; uint32_t inv_p; int32_t inv_en_cnt; lv_ll_t sync_areas; lv_draw_buf_t _static_buf1; lv_draw_buf_t
    _static_buf2; lv_layer_t *layer_head; void (*layer_init)(lv_display_t *, lv_layer_t *); void (*layer_deinit)(lv_display_t *, lv_layer_t *); lv_obj_t
    **screens; lv_obj_t *sys_layer; lv_obj_t *top_layer; lv_obj_t *act_scr; lv_obj_t *bottom_layer; lv_obj_t *prev_scr; lv_obj_t *scr_to_load; uint32_t
    screen_cnt; uint8_t draw_prev_over_act:1; uint8_t del_prev:1; void *driver_data; void *user_data; lv_event_list_t event_list; uint32_t rotation:3;
    lv_theme_t *theme; lv_timer_t *refr_timer; uint32_t last_activity_time; lv_area_t refreshed_area; };
#endif
#if LVGL >= 90300 && LVGL < 90400
struct _lv_obj_t { const lv_obj_class_t *class_p; lv_obj_t *parent; lv_obj_spec_attr_t *spec_attr; lv_obj_style_t *styles; void *user_data; lv_area_t
    coords; lv_obj_flag_t flags; lv_state_t state; uint16_t layout_inv:1; uint16_t readjust_scroll_after_layout:1; uint16_t scr_layout_inv:1; uint16_t
    skip_trans:1; uint16_t style_cnt:6; uint16_t h_layout:1; uint16_t w_layout:1; uint16_t is_deleting:1; };
#endif
#if LVGL >= 90400 && LVGL < 90500
struct _lv_obj_t { const lv_obj_class_t *class_p; lv_obj_t *parent; lv_obj_spec_attr_t *spec_attr; lv_obj_style_t *styles; void *user_data; lv_area_t
    coords; lv_obj_flag_t flags; uint16_t state; uint16_t layout_inv:1; uint16_t readjust_scroll_after_layout:1; uint16_t scr_layout_inv:1; uint16_t
    skip_trans:1; uint16_t style_cnt:6; uint16_t h_layout:1; uint16_t w_layout:1; uint16_t is_deleting:1; };
#endif
#if LVGL >= 90500
struct _lv_obj_t { const lv_obj_class_t *class_p; lv_obj_t *parent; lv_obj_spec_attr_t *spec_attr; lv_obj_style_t *styles; void *user_data; lv_area_t
    coords; lv_obj_flag_t flags; uint16_t state; uint16_t layout_inv:1; uint16_t readjust_scroll_after_layout:1; uint16_t scr_layout_inv:1; uint16_t
    skip_trans:1; uint16_t style_cnt:6; uint16_t h_layout:1; uint16_t w_layout:1; uint16_t h_ignore_size:1; uint16_t w_ignore_size:1; uint16_t
    is_deleting:1; uint16_t radio_button:1; uint16_t rendered:1; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_obj_t { const lv_obj_class_t *class_p; lv_obj_t *parent; lv_obj_spec_attr_t *spec_attr; lv_obj_style_t *styles; void *user_data; lv_area_t
    coords; lv_obj_flag_t flags; lv_state_t state; uint16_t layout_inv:1; uint16_t readjust_scroll_after_layout:1; uint16_t scr_layout_inv:1; uint16_t
    skip_trans:1; uint16_t style_cnt:6; uint16_t h_layout:1; uint16_t w_layout:1; uint16_t is_deleting:1; };
#endif
#if LVGL >= 90300
struct _lv_draw_label_hint_t { int32_t line_start; int32_t y; int32_t coord_y; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_draw_label_hint_t { int32_t line_start; int32_t y; int32_t coord_y; };
#endif
#if LVGL >= 90300
struct _lv_bar_anim_t { lv_obj_t *bar; int32_t anim_start; int32_t anim_end; int32_t anim_state; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_bar_anim_t { lv_obj_t *bar; int32_t anim_start; int32_t anim_end; int32_t anim_state; };
#endif
#if LVGL >= 90300
struct _lv_bar_t { lv_obj_t obj; int32_t cur_value; int32_t min_value; int32_t max_value; int32_t start_value; lv_area_t indic_area; bool
    val_reversed; lv_bar_anim_t cur_value_anim; lv_bar_anim_t start_value_anim; lv_bar_mode_t mode:3; lv_bar_orientation_t orientation:3; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_bar_t { lv_obj_t obj; int32_t cur_value; int32_t min_value; int32_t max_value; int32_t start_value; lv_area_t indic_area; bool val_reversed;
    lv_bar_anim_t cur_value_anim; lv_bar_anim_t start_value_anim; lv_bar_mode_t mode:3; lv_bar_orientation_t orientation:3; };
#endif
#if LVGL >= 90300 && LVGL < 90400
struct _lv_timer_t { uint32_t period; uint32_t last_run; lv_timer_cb_t timer_cb; void *user_data; int32_t repeat_count; uint32_t paused:1; uint32_t
    auto_delete:1; };
#endif
#if LVGL >= 90400
struct _lv_timer_t { uint32_t period; uint32_t last_run; lv_timer_cb_t timer_cb; void *user_data; int32_t repeat_count; volatile int paused; uint32_t
    auto_delete:1; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_timer_t { uint32_t period; uint32_t last_run; lv_timer_cb_t timer_cb; void *user_data; int32_t repeat_count; uint32_t paused:1; uint32_t
    auto_delete:1; };
#endif
#if LVGL >= 90300
struct _lv_image_t { lv_obj_t obj; const void *src; const lv_image_dsc_t *bitmap_mask_src; lv_point_t offset; int32_t w; int32_t h; uint32_t rotation;
    uint32_t scale_x; uint32_t scale_y; lv_point_t pivot; uint32_t src_type:2; uint32_t cf:5; uint32_t antialias:1; uint32_t align:4; uint32_t
    blend_mode:4; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_image_t { lv_obj_t obj; const void *src; const lv_image_dsc_t *bitmap_mask_src; lv_point_t offset; int32_t w; int32_t h; uint32_t rotation;
    uint32_t scale_x; uint32_t scale_y; lv_point_t pivot; uint32_t src_type:2; uint32_t cf:5; uint32_t antialias:1; uint32_t align:4; uint32_t
    blend_mode:4; };
#endif
#if LVGL >= 90300
struct _lv_obj_class_t { const lv_obj_class_t *base_class; void (*constructor_cb)(const lv_obj_class_t *, lv_obj_t *); void (*destructor_cb)(const
    lv_obj_class_t *, lv_obj_t *); void (*event_cb)(const lv_obj_class_t *, lv_event_t *); void *user_data; const char *name; int32_t width_def; int32_t
    height_def; uint32_t editable:2; uint32_t group_def:2; uint32_t instance_size:16; uint32_t theme_inheritable:1; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_obj_class_t { const lv_obj_class_t *base_class; void (*constructor_cb)(const lv_obj_class_t *, lv_obj_t *); void (*destructor_cb)(const
    lv_obj_class_t *, lv_obj_t *); void (*event_cb)(const lv_obj_class_t *, lv_event_t *); void *user_data; const char *name; int32_t width_def; int32_t
    height_def; uint32_t editable:2; uint32_t group_def:2; uint32_t instance_size:16; uint32_t theme_inheritable:1; };
#endif
#if LVGL >= 90300
struct _lv_group_t { lv_ll_t obj_ll; lv_obj_t **obj_focus; lv_group_focus_cb_t focus_cb; lv_group_edge_cb_t edge_cb; void *user_data; uint8_t
    frozen:1; uint8_t editing:1; uint8_t refocus_policy:1; uint8_t wrap:1; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_group_t { lv_ll_t obj_ll; lv_obj_t **obj_focus; lv_group_focus_cb_t focus_cb; lv_group_edge_cb_t edge_cb; void *user_data; uint8_t frozen:1;
    uint8_t editing:1; uint8_t refocus_policy:1; uint8_t wrap:1; };
#endif
#if LVGL >= 90300 && LVGL < 90400
struct _lv_event_t { void *current_target; void *original_target; lv_event_code_t code; void *user_data; void *param; lv_event_t *prev; uint8_t
    deleted:1; uint8_t stop_processing:1; uint8_t stop_bubbling:1; };
#endif
#if LVGL >= 90400
struct _lv_event_t { void *current_target; void *original_target; lv_event_code_t code; void *user_data; void *param; lv_event_t *prev; uint8_t
    deleted:1; uint8_t stop_processing:1; uint8_t stop_bubbling:1; uint8_t stop_trickling:1; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_event_t { void *current_target; void *original_target; lv_event_code_t code; void *user_data; void *param; lv_event_t *prev; uint8_t
    deleted:1; uint8_t stop_processing:1; uint8_t stop_bubbling:1; };
#endif
#if LVGL >= 90300
struct _lv_slider_t { lv_bar_t bar; lv_area_t left_knob_area; lv_area_t right_knob_area; lv_point_t pressed_point; int32_t *value_to_set; uint8_t
    dragging:1; uint8_t left_knob_focus:1; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_slider_t { lv_bar_t bar; lv_area_t left_knob_area; lv_area_t right_knob_area; lv_point_t pressed_point; int32_t *value_to_set; uint8_t
    dragging:1; uint8_t left_knob_focus:1; };
#endif
#if LVGL >= 90300 && LVGL < 90500
struct _lv_textarea_t { lv_obj_t obj; lv_obj_t *label; char *placeholder_txt; char *pwd_tmp; char *pwd_bullet; const char *accepted_chars; uint32_t
    max_length; uint32_t pwd_show_time; struct { int32_t valid_x; uint32_t pos; lv_area_t area; uint32_t txt_byte_pos; uint8_t show:1; uint8_t
    click_pos:1; } cursor; uint32_t sel_start; uint32_t sel_end; uint8_t text_sel_in_prog:1; uint8_t text_sel_en:1; uint8_t pwd_mode:1; uint8_t
    one_line:1; };
#endif
#if LVGL >= 90500
struct _lv_textarea_t { lv_obj_t obj; lv_obj_t *label; char *placeholder_txt; char *pwd_tmp; char *pwd_bullet; char *accepted_chars; uint32_t
    max_length; uint32_t pwd_show_time; struct { int32_t valid_x; uint32_t pos; lv_area_t area; uint32_t txt_byte_pos; uint8_t show:1; uint8_t
    click_pos:1; } cursor; uint32_t sel_start; uint32_t sel_end; uint8_t text_sel_in_prog:1; uint8_t text_sel_en:1; uint8_t pwd_mode:1; uint8_t
    one_line:1; uint8_t static_accepted_chars:1; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_textarea_t { lv_obj_t obj; lv_obj_t *label; char *placeholder_txt; char *pwd_tmp; char *pwd_bullet; const char *accepted_chars; uint32_t
    max_length; uint32_t pwd_show_time; struct { int32_t valid_x; uint32_t pos; lv_area_t area; uint32_t txt_byte_pos; uint8_t show:1; uint8_t
    click_pos:1; } cursor; uint32_t sel_start; uint32_t sel_end; uint8_t text_sel_in_prog:1; uint8_t text_sel_en:1; uint8_t pwd_mode:1; uint8_t
    one_line:1; };
#endif
#if LVGL >= 90300
struct _lv_roller_t { lv_obj_t obj; uint32_t option_cnt; uint32_t sel_opt_id; uint32_t sel_opt_id_ori; uint32_t inf_page_cnt; lv_roller_mode_t mode:2;
    uint32_t moved:1; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_roller_t { lv_obj_t obj; uint32_t option_cnt; uint32_t sel_opt_id; uint32_t sel_opt_id_ori; uint32_t inf_page_cnt; lv_roller_mode_t mode:2;
    uint32_t moved:1; };
#endif
#if LVGL >= 90300 && LVGL < 90500
struct _lv_dropdown_t { lv_obj_t obj; lv_obj_t *list; const char *text; const void *symbol; char *options; uint32_t option_cnt; uint32_t sel_opt_id;
    uint32_t sel_opt_id_orig; uint32_t pr_opt_id; uint8_t dir:4; uint8_t static_txt:1; uint8_t selected_highlight:1; };
#endif
#if LVGL >= 90500
struct _lv_dropdown_t { lv_obj_t obj; lv_obj_t *list; char *text; const void *symbol; char *options; uint32_t option_cnt; uint32_t sel_opt_id;
    uint32_t sel_opt_id_orig; uint32_t pr_opt_id; uint8_t dir:4; uint8_t static_options:1; uint8_t selected_highlight:1; uint8_t static_text:1; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_dropdown_t { lv_obj_t obj; lv_obj_t *list; const char *text; const void *symbol; char *options; uint32_t option_cnt; uint32_t sel_opt_id;
    uint32_t sel_opt_id_orig; uint32_t pr_opt_id; uint8_t dir:4; uint8_t static_txt:1; uint8_t selected_highlight:1; };
#endif
#if LVGL >= 90300
struct _lv_scale_section_t { const lv_style_t *main_style; const lv_style_t *indicator_style; const lv_style_t *items_style; int32_t range_min;
    int32_t range_max; uint32_t first_tick_idx_in_section; uint32_t last_tick_idx_in_section; int32_t first_tick_in_section_width; int32_t
    last_tick_in_section_width; lv_point_t first_tick_in_section; lv_point_t last_tick_in_section; uint32_t first_tick_idx_is_major:1; uint32_t
    last_tick_idx_is_major:1; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_scale_section_t { lv_style_t *main_style; lv_style_t *indicator_style; lv_style_t *items_style; int32_t minor_range; int32_t major_range;
    uint32_t first_tick_idx_in_section; uint32_t last_tick_idx_in_section; uint32_t first_tick_idx_is_major; uint32_t last_tick_idx_is_major; int32_t
    first_tick_in_section_width; int32_t last_tick_in_section_width; lv_point_t first_tick_in_section; lv_point_t last_tick_in_section; };
#endif
#if LVGL >= 90300
struct _lv_led_t { lv_obj_t obj; lv_color_t color; uint8_t bright; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_led_t { lv_obj_t obj; lv_color_t color; uint8_t bright; };
#endif
#if LVGL >= 90300
struct _lv_arc_t { lv_obj_t obj; int32_t rotation; lv_value_precise_t indic_angle_start; lv_value_precise_t indic_angle_end; lv_value_precise_t
    bg_angle_start; lv_value_precise_t bg_angle_end; int32_t value; int32_t min_value; int32_t max_value; uint32_t dragging:1; uint32_t type:2; uint32_t
    min_close:1; uint32_t in_out:1; uint32_t chg_rate; uint32_t last_tick; lv_value_precise_t last_angle; int16_t knob_offset; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_arc_t { lv_obj_t obj; int32_t rotation; lv_value_precise_t indic_angle_start; lv_value_precise_t indic_angle_end; lv_value_precise_t
    bg_angle_start; lv_value_precise_t bg_angle_end; int32_t value; int32_t min_value; int32_t max_value; uint32_t dragging:1; uint32_t type:2; uint32_t
    min_close:1; uint32_t in_out:1; uint32_t chg_rate; uint32_t last_tick; lv_value_precise_t last_angle; int16_t knob_offset; };
#endif
#if LVGL >= 90300
struct _lv_span_t { char *txt; lv_style_t style; uint32_t static_flag:1; lv_point_t trailing_pos; int32_t trailing_height; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_span_t { char *txt; lv_obj_t *spangroup; lv_style_t style; uint32_t static_flag:1; };
#endif
#if LVGL >= 90300 && LVGL < 90500
struct _lv_label_t { lv_obj_t obj; char *text; char dot[4]; uint32_t dot_begin; lv_draw_label_hint_t hint; uint32_t sel_start; uint32_t sel_end;
    lv_point_t size_cache; lv_point_t offset; lv_label_long_mode_t long_mode:4; uint8_t static_txt:1; uint8_t recolor:1; uint8_t expand:1; uint8_t
    invalid_size_cache:1; lv_point_t text_size; };
#endif
#if LVGL >= 90500
struct _lv_label_t { lv_obj_t obj; char *text; char dot[4]; uint32_t dot_begin; lv_draw_label_hint_t hint; uint32_t sel_start; uint32_t sel_end;
    lv_point_t size_cache; lv_point_t offset; lv_label_long_mode_t long_mode:4; uint8_t static_txt:1; uint8_t recolor:1; uint8_t expand:1; uint8_t
    invalid_size_cache:1; uint8_t need_refr_text:1; lv_point_t text_size; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_label_t { lv_obj_t obj; char *text; union { char *tmp_ptr; char tmp[4]; } dot; uint32_t dot_end; lv_draw_label_hint_t hint; uint32_t
    sel_start; uint32_t sel_end; lv_point_t size_cache; lv_point_t offset; lv_label_long_mode_t long_mode:3; uint8_t static_txt:1; uint8_t expand:1;
    uint8_t dot_tmp_alloc:1; uint8_t invalid_size_cache:1; };
#endif
#if LVGL >= 90300 && LVGL < 90500
struct _lv_tabview_t { lv_obj_t obj; uint32_t tab_cur; lv_dir_t tab_pos; };
#endif
#if LVGL >= 90500
struct _lv_tabview_t { lv_obj_t obj; uint32_t tab_cur; lv_dir_t tab_pos; int32_t tab_bar_size; };
#endif
#if LVGL >= 90202 && LVGL < 90300
struct lv_tabview_t { lv_obj_t obj; uint32_t tab_cur; lv_dir_t tab_pos; };
#endif
#if LVGL >= 90300
struct _lv_obj_spec_attr_t { lv_obj_t **children; lv_group_t *group_p; lv_event_list_t event_list; lv_point_t scroll; int32_t ext_click_pad; int32_t
    ext_draw_size; uint16_t child_cnt; uint16_t scrollbar_mode:2; uint16_t scroll_snap_x:2; uint16_t scroll_snap_y:2; uint16_t scroll_dir:4; uint16_t
    layer_type:2; uint16_t name_static:1; };
#endif
#if LVGL >= 90202
#define LV_INV_BUF_SIZE 32
#endif
#if LVGL >= 90400
#define LV_TEXT_LEN_MAX UINT32_MAX
#endif
#ifdef __cplusplus
}
#endif
#endif
