/*
 * Holds the numbers behind LVGL's named choices, and gathers those that widgets may pass by name
 * into one table. Some groups are exported as objects keyed by short names, others as single
 * constants. The table puts the LVGL prefix before the short names; constantsOf then adds the
 * parts, states and object flags, whose numbers depend on the version. A constant exported here is
 * not in that table unless it is listed there: the flex, grid and screen animation numbers are
 * not.
 */
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { flagsOf, inOrder, type LvglCodes, partsOf, statesOf } from './object-codes.ts';

/** Colour formats of bitmaps, by the numbers that project files hold; LVGL has others. */
export const CF_ALPHA_1_BIT = 1;
/**
 * The name and the number differ: 2 bits is format 2, but 4 bits is 3 and 8 bits is 4. As project
 * files hold these numbers, changing one would change the meaning of saved bitmaps.
 */
export const CF_ALPHA_2_BIT = 2;
export const CF_ALPHA_4_BIT = 3;
export const CF_ALPHA_8_BIT = 4;
export const CF_L8 = 6;
export const CF_RGB565 = 15;
export const CF_RGB565A8 = 16;
export const CF_TRUE_COLOR = 24;
export const CF_TRUE_COLOR_ALPHA = 32;
export const CF_TRUE_COLOR_CHROMA = 33;
export const CF_INDEXED_1_BIT = 41;
export const CF_INDEXED_2_BIT = 42;
export const CF_INDEXED_4_BIT = 43;
export const CF_INDEXED_8_BIT = 44;
export const CF_RAW = 51;
export const CF_RAW_CHROMA = 52;
export const CF_RAW_ALPHA = 53;

/** Choices of widget properties, stored by name. */
export const LONG_MODE_CODES = { WRAP: 0, DOT: 1, SCROLL: 2, SCROLL_CIRCULAR: 3, CLIP: 4 };
export const SLIDER_MODES = { NORMAL: 0, SYMMETRICAL: 1, RANGE: 2 };
export const ROLLER_MODES = { NORMAL: 0, INFINITE: 1 };
export const BAR_MODES = { NORMAL: 0, SYMMETRICAL: 1, RANGE: 2 };
export const ARC_MODES = { NORMAL: 0, SYMMETRICAL: 1, REVERSE: 2 };
export const COLORWHEEL_MODES = { HUE: 0, SATURATION: 1, VALUE: 2 };
export const KEYBOARD_MODES = { TEXT_LOWER: 0, TEXT_UPPER: 1, SPECIAL: 2, NUMBER: 3, USER_1: 4, USER_2: 5, USER_3: 6, USER_4: 7 };
/**
 * Not consecutive, unlike the modes above: after 1 the numbers double, so there is no mode 3.
 */
export const SCALE_MODES = { HORIZONTAL_TOP: 0, HORIZONTAL_BOTTOM: 1, VERTICAL_LEFT: 2, VERTICAL_RIGHT: 4, ROUND_INNER: 8, ROUND_OUTER: 16 };
/**
 * The numbers agree with ImageAlign in codes.ts. 10 is left out here, and the table of constants
 * below puts it back as AUTO_TRANSFORM.
 */
export const LV_IMAGE_ALIGN = {
    DEFAULT: 0,
    TOP_LEFT: 1,
    TOP_MID: 2,
    TOP_RIGHT: 3,
    BOTTOM_LEFT: 4,
    BOTTOM_MID: 5,
    BOTTOM_RIGHT: 6,
    LEFT_MID: 7,
    RIGHT_MID: 8,
    CENTER: 9,
    STRETCH: 11,
    TILE: 12
};
export const LV_IMG_SIZE_MODE = { VIRTUAL: 0, REAL: 1 };

/** The bits below 16 are the relative width of a button. */
export const LV_BUTTONMATRIX_CTRL = {
    HIDDEN: 16,
    NO_REPEAT: 32,
    DISABLED: 64,
    CHECKABLE: 128,
    CHECKED: 256,
    CLICK_TRIG: 512,
    POPOVER: 1024,
    RECOLOR: 2048,
    CUSTOM_1: 16384,
    CUSTOM_2: 32768
};

export const LV_LAYOUT_NONE = 0;
export const LV_LAYOUT_FLEX = 1;
export const LV_LAYOUT_GRID = 2;

/**
 * A flow is a sum of bits: column 1, wrap 4, reverse 8. A row is the absence of the column bit,
 * hence 0. A wrapped, reversed column is 1 | 4 | 8 = 13, and the same for a row is 12.
 */
const _LV_FLEX_COLUMN = 1;
const _LV_FLEX_WRAP = 4;
const _LV_FLEX_REVERSE = 8;
export const LV_FLEX_FLOW_ROW = 0;
export const LV_FLEX_FLOW_COLUMN = _LV_FLEX_COLUMN;
export const LV_FLEX_FLOW_ROW_WRAP = LV_FLEX_FLOW_ROW | _LV_FLEX_WRAP;
export const LV_FLEX_FLOW_ROW_REVERSE = LV_FLEX_FLOW_ROW | _LV_FLEX_REVERSE;
export const LV_FLEX_FLOW_ROW_WRAP_REVERSE = LV_FLEX_FLOW_ROW | _LV_FLEX_WRAP | _LV_FLEX_REVERSE;
export const LV_FLEX_FLOW_COLUMN_WRAP = LV_FLEX_FLOW_COLUMN | _LV_FLEX_WRAP;
export const LV_FLEX_FLOW_COLUMN_REVERSE = LV_FLEX_FLOW_COLUMN | _LV_FLEX_REVERSE;
export const LV_FLEX_FLOW_COLUMN_WRAP_REVERSE = LV_FLEX_FLOW_COLUMN | _LV_FLEX_WRAP | _LV_FLEX_REVERSE;

/**
 * The order differs from that of the grid below: END is 1 and CENTER 2 here, while the grid has
 * CENTER 1 and END 2. The two sets can't stand in for each other.
 */
export const LV_FLEX_ALIGN_START = 0;
export const LV_FLEX_ALIGN_END = 1;
export const LV_FLEX_ALIGN_CENTER = 2;
export const LV_FLEX_ALIGN_SPACE_EVENLY = 3;
export const LV_FLEX_ALIGN_SPACE_AROUND = 4;
export const LV_FLEX_ALIGN_SPACE_BETWEEN = 5;

/**
 * STRETCH takes 3 here, which moves the three SPACE choices one up from their flex numbers:
 * SPACE_EVENLY is 4 instead of 3.
 */
export const LV_GRID_ALIGN_START = 0;
export const LV_GRID_ALIGN_CENTER = 1;
export const LV_GRID_ALIGN_END = 2;
export const LV_GRID_ALIGN_STRETCH = 3;
export const LV_GRID_ALIGN_SPACE_EVENLY = 4;
export const LV_GRID_ALIGN_SPACE_AROUND = 5;
export const LV_GRID_ALIGN_SPACE_BETWEEN = 6;

/**
 * One bit for each side, so that sides can be combined: HOR is 1 | 2 = 3, VER is 4 | 8 = 12 and
 * ALL is 15, as in Direction of codes.ts.
 */
export const LV_DIR_NONE = 0;
export const LV_DIR_LEFT = 1;
export const LV_DIR_RIGHT = 2;
export const LV_DIR_TOP = 4;
export const LV_DIR_BOTTOM = 8;
export const LV_DIR_HOR = LV_DIR_LEFT | LV_DIR_RIGHT;
export const LV_DIR_VER = LV_DIR_TOP | LV_DIR_BOTTOM;
export const LV_DIR_ALL = LV_DIR_HOR | LV_DIR_VER;

/**
 * The arrows have numbers among the control characters, so they can't clash with printable text.
 * ESC, DEL, BACKSPACE and ENTER have their ASCII codes, with line feed for ENTER, and NEXT has
 * that of the tab.
 */
export const LV_KEY_UP = 17;
export const LV_KEY_DOWN = 18;
export const LV_KEY_RIGHT = 19;
export const LV_KEY_LEFT = 20;
export const LV_KEY_ESC = 27;
export const LV_KEY_DEL = 127;
export const LV_KEY_BACKSPACE = 8;
export const LV_KEY_ENTER = 10;
export const LV_KEY_NEXT = 9;
export const LV_KEY_PREV = 11;
export const LV_KEY_HOME = 2;
export const LV_KEY_END = 3;

export const LV_ANIM_OFF = 0;
export const LV_ANIM_ON = 1;

export const LV_SCR_LOAD_ANIM_NONE = 0;
/**
 * OVER, MOVE and OUT each run left, right, top, bottom: 1 to 4, 5 to 8 and 11 to 14. The two fades
 * sit between MOVE and OUT.
 */
export const LV_SCR_LOAD_ANIM_OVER_LEFT = 1;
export const LV_SCR_LOAD_ANIM_OVER_RIGHT = 2;
export const LV_SCR_LOAD_ANIM_OVER_TOP = 3;
export const LV_SCR_LOAD_ANIM_OVER_BOTTOM = 4;
export const LV_SCR_LOAD_ANIM_MOVE_LEFT = 5;
export const LV_SCR_LOAD_ANIM_MOVE_RIGHT = 6;
export const LV_SCR_LOAD_ANIM_MOVE_TOP = 7;
export const LV_SCR_LOAD_ANIM_MOVE_BOTTOM = 8;
export const LV_SCR_LOAD_ANIM_FADE_IN = 9;
export const LV_SCR_LOAD_ANIM_FADE_OUT = 10;
export const LV_SCR_LOAD_ANIM_OUT_LEFT = 11;
export const LV_SCR_LOAD_ANIM_OUT_RIGHT = 12;
export const LV_SCR_LOAD_ANIM_OUT_TOP = 13;
export const LV_SCR_LOAD_ANIM_OUT_BOTTOM = 14;

/**
 * These are only the names of the enumerations; their members are the constants above.
 */
export const LVGL_DIR_ENUM_NAME = '$LVGLDir';
export const LVGL_KEY_ENUM_NAME = '$LVGLKey';
export const LV_SCR_LOAD_ANIM_ENUM_NAME = 'LV_SCR_LOAD_ANIM';
export const LV_BUTTONMATRIX_CTRL_ENUM_NAME = 'LV_BUTTONMATRIX_CTRL';

/** Puts a prefix before the names of a table. */
const named = (prefix: string, codes: LvglCodes): LvglCodes => Object.fromEntries(Object.entries(codes).map(([name, value]) => [prefix + name, value]));
/**
 * No numbers are given, so they follow from the order of the words: a new state belongs where the
 * engine counts it. One table serves both the LV_IMAGEBUTTON and the LV_IMGBTN names.
 */
const imageButtonStates = inOrder('RELEASED PRESSED DISABLED CHECKED_RELEASED CHECKED_PRESSED CHECKED_DISABLED');
/**
 * Takes three members out, leaving the nine places inside a widget, 1 to 9. The table below can so
 * be written in the order of its numbers, with AUTO_TRANSFORM between CENTER and STRETCH.
 */
const { DEFAULT, STRETCH, TILE, ...alignsInside } = LV_IMAGE_ALIGN;

/**
 * The names that mean the same in every version, made once; constantsOf spreads them into a new
 * object at each call. REVERSE of ARC_MODES, for instance, becomes LV_ARC_MODE_REVERSE: 2. Some
 * groups are entered under both an earlier and a later prefix, such as BTNMATRIX and BUTTONMATRIX,
 * and both must keep giving the same numbers.
 */
const constants: LvglCodes = {
    NULL: 0,
    false: 0,
    true: 1,
    LV_ANIM_OFF,
    LV_ANIM_ON,
    LV_ANIM_REPEAT_INFINITE: 65535,
    LV_KEY_ENTER,
    LV_LED_BRIGHT_MIN: 80,
    LV_LED_BRIGHT_MAX: 255,
    ...named('LV_LABEL_LONG_', LONG_MODE_CODES),
    ...named('LV_ARC_MODE_', ARC_MODES),
    ...named('LV_BAR_MODE_', BAR_MODES),
    ...named('LV_COLORWHEEL_MODE_', COLORWHEEL_MODES),
    LV_DIR_NONE,
    LV_DIR_LEFT,
    LV_DIR_RIGHT,
    LV_DIR_TOP,
    LV_DIR_BOTTOM,
    LV_DIR_HOR,
    LV_DIR_VER,
    LV_DIR_ALL,
    ...named('LV_IMAGE_ALIGN_', { DEFAULT, ...alignsInside, AUTO_TRANSFORM: 10, STRETCH, TILE }),
    ...named('LV_IMG_SIZE_MODE_', LV_IMG_SIZE_MODE),
    ...named('LV_IMAGEBUTTON_STATE_', imageButtonStates),
    ...named('LV_IMGBTN_STATE_', imageButtonStates),
    ...named('LV_BUTTONMATRIX_CTRL_', LV_BUTTONMATRIX_CTRL),
    ...named('LV_BTNMATRIX_CTRL_', LV_BUTTONMATRIX_CTRL),
    ...named('LV_KEYBOARD_MODE_', KEYBOARD_MODES),
    ...named('LV_ROLLER_MODE_', ROLLER_MODES),
    ...named('LV_SCALE_MODE_', SCALE_MODES),
    ...named('LV_SLIDER_MODE_', SLIDER_MODES),
    ...named('LV_SCROLLBAR_MODE_', inOrder('OFF ON ACTIVE AUTO')),
    ...named('LV_SCROLL_SNAP_', inOrder('NONE START END CENTER')),
    ...named('LV_TEXT_DECOR_', inOrder('NONE UNDERLINE STRIKETHROUGH')),
    ...named('LV_SPAN_MODE_', inOrder('FIXED EXPAND BREAK')),
    ...named('LV_SPAN_OVERFLOW_', inOrder('CLIP ELLIPSIS')),
    ...named('LV_TEXT_ALIGN_', inOrder('AUTO LEFT CENTER RIGHT'))
};

/** What the names mean that widgets pass to the preview. */
export const constantsOf = (version: LvglVersion): LvglCodes => ({
    ...constants,
    ...named('LV_PART_', partsOf(version)),
    ...named('LV_STATE_', statesOf(version)),
    ...named('LV_OBJ_FLAG_', flagsOf(version))
});
