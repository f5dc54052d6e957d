import { LVGL_VERSIONS, type LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import type { Font } from '../text/font.ts';
import type { ImageSource } from '../draw/image.ts';

/** The numbers of LVGL's style properties in 8.4.0, 9.2.2, 9.3.0, 9.4.0, 9.5.0 and so on; 0 where a version lacks the property. */
export const styleCodes = {
    width: [1, 1, 1, 1, 1],
    height: [4, 2, 2, 2, 2],
    length: [0, 3, 3, 3, 3],
    transform_width: [105, 104, 106, 106, 4],
    transform_height: [106, 105, 107, 107, 5],
    min_width: [2, 4, 4, 4, 8],
    max_width: [3, 5, 5, 5, 9],
    min_height: [5, 6, 6, 6, 10],
    max_height: [6, 7, 7, 7, 11],
    translate_x: [107, 106, 108, 108, 12],
    translate_y: [108, 107, 109, 109, 13],
    radial_offset: [0, 0, 13, 13, 14],
    x: [7, 8, 8, 8, 16],
    y: [8, 9, 9, 9, 17],
    align: [9, 10, 10, 10, 18],
    pad_top: [16, 16, 16, 16, 24],
    pad_bottom: [17, 17, 17, 17, 25],
    pad_left: [18, 18, 18, 18, 26],
    pad_right: [19, 19, 19, 19, 27],
    pad_radial: [0, 0, 14, 14, 28],
    pad_row: [20, 20, 20, 20, 29],
    pad_column: [21, 21, 21, 21, 30],
    margin_top: [0, 24, 24, 24, 32],
    margin_bottom: [0, 25, 25, 25, 33],
    margin_left: [0, 26, 26, 26, 34],
    margin_right: [0, 27, 27, 27, 35],
    bg_grad: [38, 38, 38, 38, 40],
    bg_grad_dir: [35, 32, 32, 32, 41],
    bg_main_opa: [0, 36, 36, 36, 42],
    bg_grad_opa: [0, 37, 37, 37, 43],
    bg_grad_color: [34, 35, 35, 35, 44],
    bg_main_stop: [36, 33, 33, 33, 45],
    bg_grad_stop: [37, 34, 34, 34, 46],
    bg_image_src: [40, 40, 40, 40, 48],
    bg_image_opa: [41, 41, 41, 41, 49],
    bg_image_recolor_opa: [43, 43, 43, 43, 50],
    bg_image_tiled: [44, 44, 44, 44, 51],
    bg_image_recolor: [42, 42, 42, 42, 52],
    border_width: [50, 48, 48, 48, 56],
    border_color: [48, 49, 49, 49, 57],
    border_opa: [49, 50, 50, 50, 58],
    border_post: [52, 53, 53, 53, 59],
    border_side: [51, 52, 52, 52, 60],
    outline_width: [53, 56, 56, 56, 64],
    outline_color: [54, 57, 57, 57, 65],
    outline_opa: [55, 58, 58, 58, 66],
    outline_pad: [56, 59, 59, 59, 67],
    bg_opa: [33, 29, 29, 29, 72],
    bg_color: [32, 28, 28, 28, 73],
    shadow_width: [64, 60, 60, 60, 74],
    line_width: [73, 72, 72, 72, 75],
    arc_width: [80, 80, 80, 80, 76],
    text_font: [87, 90, 90, 90, 77],
    image_recolor_opa: [72, 70, 70, 70, 78],
    image_opa: [70, 68, 68, 68, 80],
    shadow_opa: [69, 62, 62, 62, 81],
    line_opa: [78, 77, 77, 77, 82],
    arc_opa: [83, 83, 83, 83, 83],
    text_opa: [86, 89, 89, 89, 84],
    shadow_color: [68, 61, 61, 61, 88],
    image_recolor: [71, 69, 69, 69, 89],
    line_color: [77, 76, 76, 76, 90],
    arc_color: [82, 82, 82, 82, 91],
    text_color: [85, 88, 88, 88, 92],
    arc_image_src: [84, 84, 84, 84, 96],
    shadow_offset_x: [65, 64, 64, 64, 97],
    shadow_offset_y: [66, 65, 65, 65, 98],
    shadow_spread: [67, 66, 66, 66, 99],
    line_dash_width: [74, 73, 73, 73, 100],
    text_align: [91, 94, 94, 94, 101],
    text_letter_space: [88, 91, 91, 91, 102],
    text_line_space: [89, 92, 92, 92, 103],
    line_dash_gap: [75, 74, 74, 74, 104],
    line_rounded: [76, 75, 75, 75, 105],
    image_colorkey: [0, 0, 0, 137, 106],
    text_outline_stroke_width: [0, 0, 95, 95, 107],
    text_outline_stroke_opa: [0, 0, 96, 96, 108],
    text_outline_stroke_color: [0, 0, 97, 97, 109],
    text_decor: [90, 93, 93, 93, 110],
    arc_rounded: [81, 81, 81, 81, 111],
    opa: [96, 95, 98, 98, 112],
    opa_layered: [97, 96, 99, 99, 113],
    color_filter_dsc: [98, 97, 100, 100, 114],
    color_filter_opa: [99, 98, 101, 101, 115],
    anim: [100, 99, 102, 102, 116],
    anim_duration: [101, 100, 103, 103, 117],
    transition: [103, 102, 104, 104, 118],
    radius: [11, 12, 12, 12, 120],
    bitmap_mask_src: [0, 115, 117, 117, 121],
    blend_mode: [104, 103, 105, 105, 122],
    rotary_sensitivity: [0, 116, 118, 118, 123],
    translate_radial: [0, 0, 119, 119, 124],
    clip_corner: [23, 45, 45, 45, 128],
    base_dir: [22, 39, 39, 39, 129],
    recolor: [0, 0, 120, 120, 130],
    recolor_opa: [0, 0, 121, 121, 131],
    layout: [10, 22, 22, 22, 132],
    blur_radius: [0, 0, 0, 0, 136],
    blur_backdrop: [0, 0, 0, 0, 137],
    blur_quality: [0, 0, 0, 0, 138],
    drop_shadow_radius: [0, 0, 0, 0, 144],
    drop_shadow_offset_x: [0, 0, 0, 0, 145],
    drop_shadow_offset_y: [0, 0, 0, 0, 146],
    drop_shadow_color: [0, 0, 0, 0, 147],
    drop_shadow_opa: [0, 0, 0, 0, 148],
    drop_shadow_quality: [0, 0, 0, 0, 149],
    transform_scale_x: [109, 108, 110, 110, 152],
    transform_scale_y: [0, 109, 111, 111, 153],
    transform_pivot_x: [111, 111, 113, 113, 154],
    transform_pivot_y: [112, 112, 114, 114, 155],
    transform_rotation: [110, 110, 112, 112, 156],
    transform_skew_x: [0, 113, 115, 115, 157],
    transform_skew_y: [0, 114, 116, 116, 158],
    flex_flow: [113, 125, 122, 122, 160],
    flex_main_place: [114, 126, 123, 123, 161],
    flex_cross_place: [115, 127, 124, 124, 162],
    flex_track_place: [116, 128, 125, 125, 163],
    flex_grow: [117, 129, 126, 126, 164],
    grid_column_dsc_array: [118, 133, 130, 130, 165],
    grid_row_dsc_array: [119, 132, 129, 129, 166],
    grid_column_align: [120, 130, 127, 127, 168],
    grid_row_align: [121, 131, 128, 128, 169],
    grid_cell_column_pos: [125, 134, 131, 131, 170],
    grid_cell_column_span: [124, 135, 132, 132, 171],
    grid_cell_x_align: [126, 136, 133, 133, 172],
    grid_cell_row_pos: [123, 137, 134, 134, 173],
    grid_cell_row_span: [122, 138, 135, 135, 174],
    grid_cell_y_align: [127, 139, 136, 136, 175],
    bg_dither_mode: [39, 0, 0, 0, 0],
    anim_speed: [102, 0, 0, 0, 0]
} as const;

export type StyleName = keyof typeof styleCodes;

/** 0 where the version lacks the property. A version that has no numbers here has those of the last one that does. */
export const getStyleCode = (name: StyleName, version: LvglVersion): number => {
    const codes: readonly number[] = styleCodes[name];
    return codes[LVGL_VERSIONS.indexOf(version)] ?? codes.at(-1)!;
};

/** How the animations of an object differ from what its widget does; times in milliseconds. */
export interface AnimationSettings {
    delay?: number;
    repeatDelay?: number;
    repeatCount?: number;
}

interface OtherValues {
    anim: AnimationSettings;
    text_font: Font;
    bg_image_src: ImageSource | string;
    arc_image_src: ImageSource | string;
    bitmap_mask_src: ImageSource | string;
    grid_column_dsc_array: number[];
    grid_row_dsc_array: number[];
}

/** Most values are numbers; colours are 0xRRGGBB. */
export type StyleValue<Name extends StyleName = StyleName> = Name extends keyof OtherValues ? OtherValues[Name] : number;
export type StyleValues = { [Name in StyleName]?: StyleValue<Name> | undefined };

/** What objects take over from their parents. */
export const inheritedStyles: ReadonlySet<StyleName> = new Set<StyleName>([
    'text_font',
    'text_opa',
    'text_color',
    'text_align',
    'text_letter_space',
    'text_line_space',
    'text_decor',
    'color_filter_dsc',
    'color_filter_opa',
    'base_dir'
]);

/** What can move or resize objects. */
export const layoutStyles: ReadonlySet<StyleName> = new Set<StyleName>([
    'width',
    'height',
    'min_width',
    'max_width',
    'min_height',
    'max_height',
    'translate_x',
    'translate_y',
    'x',
    'y',
    'align',
    'pad_top',
    'pad_bottom',
    'pad_left',
    'pad_right',
    'pad_row',
    'pad_column',
    'margin_top',
    'margin_bottom',
    'margin_left',
    'margin_right',
    'border_width',
    'border_side',
    'text_font',
    'text_align',
    'text_letter_space',
    'text_line_space',
    'base_dir',
    'layout',
    'flex_flow',
    'flex_main_place',
    'flex_cross_place',
    'flex_track_place',
    'flex_grow',
    'grid_column_dsc_array',
    'grid_row_dsc_array',
    'grid_column_align',
    'grid_row_align',
    'grid_cell_column_pos',
    'grid_cell_column_span',
    'grid_cell_x_align',
    'grid_cell_row_pos',
    'grid_cell_row_span',
    'grid_cell_y_align'
]);

/** What holds where no style says anything, if it isn't 0. */
export const styleDefaults: StyleValues = {
    max_width: 0x1fffffff,
    max_height: 0x1fffffff,
    bg_main_opa: 255,
    bg_grad_opa: 255,
    bg_grad_stop: 255,
    bg_image_opa: 255,
    border_opa: 255,
    border_side: 15,
    outline_opa: 255,
    bg_color: 0xffffff,
    image_opa: 255,
    shadow_opa: 255,
    line_opa: 255,
    arc_opa: 255,
    text_opa: 255,
    opa: 255,
    opa_layered: 255,
    rotary_sensitivity: 256,
    drop_shadow_quality: 2,
    transform_scale_x: 256,
    transform_scale_y: 256,
    grid_cell_column_span: 1,
    grid_cell_row_span: 1
};

/** Names that version 8 had for properties. */
export const earlierStyleNames: { [name: string]: StyleName } = {
    bg_img_src: 'bg_image_src',
    bg_img_opa: 'bg_image_opa',
    bg_img_recolor: 'bg_image_recolor',
    bg_img_recolor_opa: 'bg_image_recolor_opa',
    bg_img_tiled: 'bg_image_tiled',
    img_opa: 'image_opa',
    img_recolor: 'image_recolor',
    img_recolor_opa: 'image_recolor_opa',
    arc_img_src: 'arc_image_src',
    shadow_ofs_x: 'shadow_offset_x',
    shadow_ofs_y: 'shadow_offset_y',
    anim_time: 'anim_duration',
    transform_zoom: 'transform_scale_x',
    transform_angle: 'transform_rotation'
};
