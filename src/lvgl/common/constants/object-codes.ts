/** The numbers of LVGL's object flags, states and parts, in the order in which users see their names. */
export type LvglCodes = { readonly [name: string]: number };

/** Numbers the names of a text: "NONE VER HOR". */
export const inOrder = (names: string): LvglCodes => Object.fromEntries(names.split(' ').map((name, code) => [name, code]));

const flagNames = [
    'HIDDEN',
    'CLICKABLE',
    'CLICK_FOCUSABLE',
    'CHECKABLE',
    'SCROLLABLE',
    'SCROLL_ELASTIC',
    'SCROLL_MOMENTUM',
    'SCROLL_ONE',
    'SCROLL_CHAIN_HOR',
    'SCROLL_CHAIN_VER',
    'SCROLL_ON_FOCUS',
    'SCROLL_WITH_ARROW',
    'SNAPPABLE',
    'PRESS_LOCK',
    'EVENT_BUBBLE',
    'GESTURE_BUBBLE',
    'ADV_HITTEST',
    'IGNORE_LAYOUT',
    'FLOATING',
    'OVERFLOW_VISIBLE'
];
const flags: LvglCodes = Object.fromEntries(flagNames.map((name, bit) => [name, 2 ** bit]));

export const LV_OBJ_FLAG_ENUM_NAME = 'LV_OBJ_FLAG';
export const LVGL_FLAG_CODES: LvglCodes = flags;
export const LVGL_FLAG_CODES_90: LvglCodes = { ...flags, OVERFLOW_VISIBLE: 2 ** 20 };
/** Flags that a widget has as properties of their own, because they can follow an expression. */
export const LVGL_REACTIVE_FLAGS = ['HIDDEN', 'CLICKABLE'];

export const LV_STATE_ENUM_NAME = 'LV_STATE';
export const lvglStates = {
    DEFAULT: 0,
    CHECKED: 1,
    FOCUSED: 2,
    FOCUS_KEY: 4,
    EDITED: 8,
    HOVERED: 16,
    PRESSED: 32,
    SCROLLED: 64,
    DISABLED: 128,
    USER_1: 4096,
    USER_2: 8192,
    USER_3: 16384,
    USER_4: 32768,
    ANY: 65535
};
export const lvglStates_V9_5_0: typeof lvglStates = {
    ...lvglStates,
    CHECKED: 4,
    FOCUSED: 8,
    FOCUS_KEY: 16,
    EDITED: 32,
    HOVERED: 64,
    PRESSED: 128,
    SCROLLED: 256,
    DISABLED: 512
};

const stateCodes = ({ CHECKED, DISABLED, FOCUSED, FOCUS_KEY, PRESSED, HOVERED }: typeof lvglStates) => ({
    CHECKED,
    DISABLED,
    FOCUSED,
    FOCUS_KEY,
    PRESSED,
    HOVERED
});
const moreStateCodes = ({ DEFAULT, EDITED, SCROLLED, USER_1, USER_2, USER_3, USER_4, ANY }: typeof lvglStates) => ({
    DEFAULT,
    EDITED,
    SCROLLED,
    USER1: USER_1,
    USER2: USER_2,
    USER3: USER_3,
    USER4: USER_4,
    ALL: ANY
});
/** States that a widget may begin in. */
export const LVGL_STATE_CODES: LvglCodes = stateCodes(lvglStates);
export const LVGL_STATE_CODES_V9_5_0: LvglCodes = stateCodes(lvglStates_V9_5_0);
export const LVGL_STATE_CODES_MORE: LvglCodes = moreStateCodes(lvglStates);
export const LVGL_STATE_CODES_MORE_V9_5_0: LvglCodes = moreStateCodes(lvglStates_V9_5_0);
export const LVGL_REACTIVE_STATES = ['CHECKED', 'DISABLED'];
/** What the style editor has a row for. */
export const LVGL_STYLE_STATES = ['DEFAULT', 'CHECKED', 'PRESSED', 'CHECKED|PRESSED', 'DISABLED', 'FOCUSED', 'FOCUS_KEY', 'EDITED', 'HOVERED', 'SCROLLED'];

export const LV_PART_ENUM_NAME = 'LV_PART';
const part = (number: number) => number << 16;
const firstParts = { MAIN: part(0), SCROLLBAR: part(1), INDICATOR: part(2), KNOB: part(3), SELECTED: part(4), ITEMS: part(5) };
const lastParts = { CUSTOM1: part(8), TEXTAREA_PLACEHOLDER: part(8), ANY: part(15) };
export const LVGL_PARTS_8: LvglCodes = { ...firstParts, TICKS: part(6), CURSOR: part(7), ...lastParts };
export const LVGL_PARTS_9: LvglCodes = { ...firstParts, CURSOR: part(6), ...lastParts };
