/*
 * Tells which LVGL functions a version has and under what name. One table pairs earlier names with
 * present ones, the other lists the spans of versions in which a function exists. When the module
 * loads, both are turned into maps for lookup by name. getFunctionName takes a present name, asks
 * hasFunction whether the version knows it, and falls back on the earlier name if not. A renamed
 * function therefore needs its place in both tables: without a span for the new name, hasFunction
 * would accept it for every version and the earlier name would never be used.
 */
import { isFrom, type LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';

/** Names that functions had in earlier versions of LVGL, and the ones that they have now. */
export const earlierFunctionNames: { readonly [name: string]: string } = {
    lv_anim_del_all: 'lv_anim_delete_all',
    lv_btn_create: 'lv_button_create',
    lv_btnmatrix_clear_btn_ctrl: 'lv_buttonmatrix_clear_button_ctrl',
    lv_btnmatrix_clear_btn_ctrl_all: 'lv_buttonmatrix_clear_button_ctrl_all',
    lv_btnmatrix_create: 'lv_buttonmatrix_create',
    lv_btnmatrix_get_btn_text: 'lv_buttonmatrix_get_button_text',
    lv_btnmatrix_get_selected_btn: 'lv_buttonmatrix_get_selected_button',
    lv_btnmatrix_has_btn_ctrl: 'lv_buttonmatrix_has_button_ctrl',
    lv_btnmatrix_set_btn_ctrl: 'lv_buttonmatrix_set_button_ctrl',
    lv_btnmatrix_set_btn_ctrl_all: 'lv_buttonmatrix_set_button_ctrl_all',
    lv_btnmatrix_set_btn_width: 'lv_buttonmatrix_set_button_width',
    lv_btnmatrix_set_ctrl_map: 'lv_buttonmatrix_set_ctrl_map',
    lv_btnmatrix_set_map: 'lv_buttonmatrix_set_map',
    lv_btnmatrix_set_one_checked: 'lv_buttonmatrix_set_one_checked',
    lv_btnmatrix_set_selected_btn: 'lv_buttonmatrix_set_selected_button',
    lv_calendar_header_arrow_create: 'lv_calendar_add_header_arrow',
    lv_calendar_header_dropdown_create: 'lv_calendar_add_header_dropdown',
    lv_calendar_set_showed_date: 'lv_calendar_set_month_shown',
    lv_chart_set_range: 'lv_chart_set_axis_range',
    lv_dropdown_get_option_cnt: 'lv_dropdown_get_option_count',
    lv_img_create: 'lv_image_create',
    lv_img_get_angle: 'lv_image_get_rotation',
    lv_img_get_zoom: 'lv_image_get_scale',
    lv_img_set_angle: 'lv_image_set_rotation',
    lv_img_set_antialias: 'lv_image_set_antialias',
    lv_img_set_offset_x: 'lv_image_set_offset_x',
    lv_img_set_offset_y: 'lv_image_set_offset_y',
    lv_img_set_pivot: 'lv_image_set_pivot',
    lv_img_set_src: 'lv_image_set_src',
    lv_img_set_zoom: 'lv_image_set_scale',
    lv_imgbtn_create: 'lv_imagebutton_create',
    lv_imgbtn_set_src: 'lv_imagebutton_set_src',
    lv_label_set_text_sel_end: 'lv_label_set_text_selection_end',
    lv_label_set_text_sel_start: 'lv_label_set_text_selection_start',
    lv_list_add_btn: 'lv_list_add_button',
    lv_menu_set_mode_root_back_btn: 'lv_menu_set_mode_root_back_button',
    lv_obj_clear_flag: 'lv_obj_remove_flag',
    lv_obj_clear_state: 'lv_obj_remove_state',
    lv_obj_del: 'lv_obj_delete',
    lv_obj_get_child_cnt: 'lv_obj_get_child_count',
    lv_obj_set_tile: 'lv_tileview_set_tile',
    lv_obj_set_tile_id: 'lv_tileview_set_tile_by_index',
    lv_roller_get_option_cnt: 'lv_roller_get_option_count',
    lv_scr_act: 'lv_screen_active',
    lv_scr_load: 'lv_screen_load',
    lv_scr_load_anim: 'lv_screen_load_anim',
    lv_slider_set_left_value: 'lv_slider_set_start_value',
    lv_spangroup_new_span: 'lv_spangroup_add_span',
    lv_spangroup_refr_mode: 'lv_spangroup_refresh',
    lv_table_get_col_cnt: 'lv_table_get_column_count',
    lv_table_get_col_width: 'lv_table_get_column_width',
    lv_table_get_row_cnt: 'lv_table_get_row_count',
    lv_table_set_col_cnt: 'lv_table_set_column_count',
    lv_table_set_col_width: 'lv_table_set_column_width',
    lv_table_set_row_cnt: 'lv_table_set_row_count',
    lv_tabview_get_tab_act: 'lv_tabview_get_tab_active',
    lv_tabview_get_tab_btns: 'lv_tabview_get_tab_bar',
    lv_tabview_rename_tab: 'lv_tabview_set_tab_text',
    lv_tabview_set_act: 'lv_tabview_set_active',
    lv_textarea_del_char: 'lv_textarea_delete_char',
    lv_win_add_btn: 'lv_win_add_button'
};

/** Functions that only some versions have: the first of these versions, the first one without, and the names. */
const functionsOfVersions: readonly (readonly [first: LvglVersion, end: LvglVersion | undefined, names: string])[] = [
    [
        '8.4.0', '9.2.2',
        'lv_anim_del_all lv_btn_create lv_btnmatrix_clear_btn_ctrl lv_btnmatrix_clear_btn_ctrl_all lv_btnmatrix_create lv_btnmatrix_get_btn_text ' +
        'lv_btnmatrix_get_selected_btn lv_btnmatrix_has_btn_ctrl lv_btnmatrix_set_btn_ctrl lv_btnmatrix_set_btn_ctrl_all lv_btnmatrix_set_btn_width lv_btnmatrix_set_ctrl_map ' +
        'lv_btnmatrix_set_map lv_btnmatrix_set_one_checked lv_btnmatrix_set_selected_btn lv_chart_set_axis_tick lv_colorwheel_create lv_colorwheel_set_mode ' +
        'lv_colorwheel_set_mode_fixed lv_dropdown_get_option_cnt lv_img_create lv_img_get_angle lv_img_get_zoom lv_img_set_angle lv_img_set_antialias ' +
        'lv_img_set_offset_x lv_img_set_offset_y lv_img_set_pivot lv_img_set_size_mode lv_img_set_src lv_img_set_zoom lv_imgbtn_create lv_imgbtn_set_src ' +
        'lv_label_set_recolor lv_label_set_text_sel_end lv_label_set_text_sel_start lv_list_add_btn lv_menu_set_mode_root_back_btn lv_meter_add_arc ' +
        'lv_meter_add_needle_img lv_meter_add_needle_line lv_meter_add_scale lv_meter_add_scale_lines lv_meter_create lv_meter_set_indicator_end_value ' +
        'lv_meter_set_indicator_start_value lv_meter_set_indicator_value lv_meter_set_scale_major_ticks lv_meter_set_scale_range lv_meter_set_scale_ticks ' +
        'lv_msgbox_get_btns lv_msgbox_get_close_btn lv_obj_clear_flag lv_obj_clear_state lv_obj_del lv_obj_get_child_cnt lv_obj_set_tile lv_obj_set_tile_id lv_roller_get_option_cnt lv_scr_act lv_scr_load lv_scr_load_anim ' +
        'lv_spangroup_set_lines lv_table_get_col_cnt lv_table_get_col_width lv_table_get_row_cnt lv_table_set_col_cnt lv_table_set_col_width ' +
        'lv_table_set_row_cnt lv_tabview_get_tab_act lv_tabview_get_tab_btns lv_tabview_set_act lv_textarea_del_char lv_win_add_btn'
    ],
    [
        '8.4.0', '9.3.0',
        'lv_calendar_header_arrow_create lv_calendar_header_dropdown_create lv_calendar_set_showed_date lv_chart_set_range lv_slider_set_left_value ' +
        'lv_spangroup_new_span lv_spangroup_refr_mode lv_table_add_cell_ctrl'
    ],
    [
        '8.4.0', '9.5.0',
        'lv_tabview_rename_tab'
    ],
    [
        '9.2.2', undefined,
        'lv_anim_delete_all lv_arc_get_rotation lv_bar_set_orientation lv_button_create lv_buttonmatrix_clear_button_ctrl lv_buttonmatrix_clear_button_ctrl_all ' +
        'lv_buttonmatrix_create lv_buttonmatrix_get_button_text lv_buttonmatrix_get_selected_button lv_buttonmatrix_has_button_ctrl ' +
        'lv_buttonmatrix_set_button_ctrl lv_buttonmatrix_set_button_ctrl_all lv_buttonmatrix_set_button_width lv_buttonmatrix_set_ctrl_map ' +
        'lv_buttonmatrix_set_map lv_buttonmatrix_set_one_checked lv_buttonmatrix_set_selected_button lv_calendar_set_chinese_mode lv_dropdown_get_option_count ' +
        'lv_event_get_current_target_obj lv_event_get_target_obj lv_image_create lv_image_get_rotation lv_image_get_scale lv_image_set_antialias ' +
        'lv_image_set_inner_align lv_image_set_offset_x lv_image_set_offset_y lv_image_set_pivot lv_image_set_rotation lv_image_set_scale lv_image_set_scale_x ' +
        'lv_image_set_scale_y lv_image_set_src lv_imagebutton_create lv_imagebutton_set_src lv_label_set_text_selection_end lv_label_set_text_selection_start ' +
        'lv_list_add_button lv_lottie_create lv_menu_set_mode_root_back_button lv_msgbox_add_close_button lv_msgbox_add_footer_button ' +
        'lv_msgbox_add_header_button lv_msgbox_add_text lv_msgbox_add_title lv_obj_delete lv_obj_get_child_count lv_obj_remove_flag lv_obj_remove_state ' +
        'lv_obj_set_state lv_qrcode_set_dark_color lv_qrcode_set_light_color lv_qrcode_set_size lv_roller_get_option_count lv_scale_add_section lv_scale_create ' +
        'lv_scale_get_range_max_value lv_scale_get_range_min_value lv_scale_section_set_range lv_scale_section_set_style lv_scale_set_angle_range ' +
        'lv_scale_set_draw_ticks_on_top lv_scale_set_image_needle_value lv_scale_set_label_show lv_scale_set_line_needle_value lv_scale_set_major_tick_every ' +
        'lv_scale_set_mode lv_scale_set_post_draw lv_scale_set_range lv_scale_set_rotation lv_scale_set_text_src lv_scale_set_total_tick_count lv_screen_active ' +
        'lv_screen_load lv_screen_load_anim lv_span_get_style lv_spangroup_delete_span lv_spangroup_set_max_lines lv_spinner_set_anim_params lv_table_get_column_count ' +
        'lv_table_get_column_width lv_table_get_row_count lv_table_set_column_count lv_table_set_column_width lv_table_set_row_count lv_table_set_selected_cell ' +
        'lv_tabview_get_tab_active lv_tabview_get_tab_bar lv_tabview_get_tab_count lv_tabview_set_active lv_tabview_set_tab_bar_position ' +
        'lv_tabview_set_tab_bar_size lv_textarea_delete_char lv_tileview_set_tile lv_tileview_set_tile_by_index lv_win_add_button'
    ],
    [
        '9.3.0', undefined,
        'lv_calendar_add_header_arrow lv_calendar_add_header_dropdown lv_calendar_set_month_shown lv_chart_set_axis_range lv_label_set_recolor lv_obj_set_flag ' +
        'lv_scale_get_rotation lv_scale_set_section_range lv_scale_set_section_style_indicator lv_scale_set_section_style_items lv_scale_set_section_style_main ' +
        'lv_slider_set_orientation lv_slider_set_start_value lv_spangroup_add_span lv_spangroup_refresh lv_table_set_cell_ctrl'
    ],
    [
        '9.4.0', undefined,
        'lv_scale_set_section_max_value lv_scale_set_section_min_value'
    ],
    [
        '9.5.0', undefined,
        'lv_tabview_set_tab_text'
    ]
];

/**
 * The spans of versions for each listed name; the first version belongs to a span, the end does
 * not, and an undefined end means that it is still open. A name can have several:
 * lv_label_set_recolor has one from 8.4.0 up to 9.2.2 and one from 9.3.0 on, so hasFunction gives
 * true for 8.4.0, false for 9.2.2 and true again for 9.3.0. A name that is absent from this map
 * counts as present in every version, so a misspelt or unknown one gives true as well.
 */
const spans = new Map<string, [first: LvglVersion, end: LvglVersion | undefined][]>();
// Adds to the spans already found for a name instead of replacing them, or a function that went
// and came back would keep only its last span. The names are split at single spaces, so each piece
// of a joined string above needs a space at its end unless it is the last. Without it two names
// would run together into one that nobody asks for, and both real names would lose this span; with
// no other span they would count as present in every version.
for (const [first, end, names] of functionsOfVersions) for (const name of names.split(' ')) spans.set(name, [...(spans.get(name) ?? []), [first, end]]);

/** Whether the version has the function, as far as it is one that some versions lack. */
export const hasFunction = (version: LvglVersion, name: string): boolean =>
    spans.get(name)?.some(([first, end]) => isFrom(version, first) && !(end && isFrom(version, end))) ?? true;

/**
 * The first table turned round, from the present name to the earlier one. Each present name should
 * occur there once, since of two earlier names the later entry would win. For 8.4.0,
 * lv_image_set_scale has no span that fits, so getFunctionName finds lv_img_set_zoom here; for
 * 9.2.2 it keeps the name. A function that is new rather than renamed, such as lv_scale_create,
 * has no entry and comes back unchanged even for 8.4.0, so the result alone does not show that the
 * version has it: hasFunction tells that.
 */
const earlierNames = new Map(Object.entries(earlierFunctionNames).map(([earlier, name]) => [name, earlier]));

/** What a function of the newest version is called in this one. */
export const getFunctionName = (version: LvglVersion, name: string): string => (hasFunction(version, name) ? name : (earlierNames.get(name) ?? name));
