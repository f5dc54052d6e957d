import { isFrom, type LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';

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
const flags8: LvglCodes = Object.fromEntries(flagNames.map((name, bit) => [name, 2 ** bit]));
const flags9: LvglCodes = { ...flags8, OVERFLOW_VISIBLE: 2 ** 20 };

export const LV_OBJ_FLAG_ENUM_NAME = 'LV_OBJ_FLAG';
export const flagsOf = (version: LvglVersion): LvglCodes => (isFrom(version, '9.2.2') ? flags9 : flags8);
/** Flags that a widget has as properties of their own, because they can follow an expression. */
export const LVGL_REACTIVE_FLAGS = ['HIDDEN', 'CLICKABLE'];

export const LV_STATE_ENUM_NAME = 'LV_STATE';
const states8 = {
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
const states9_5: typeof states8 = {
    ...states8,
    CHECKED: 4,
    FOCUSED: 8,
    FOCUS_KEY: 16,
    EDITED: 32,
    HOVERED: 64,
    PRESSED: 128,
    SCROLLED: 256,
    DISABLED: 512
};

export const statesOf = (version: LvglVersion): typeof states8 => (isFrom(version, '9.5.0') ? states9_5 : states8);
/** States that a widget may begin in. */
export const LVGL_STATES = ['CHECKED', 'DISABLED', 'FOCUSED', 'FOCUS_KEY', 'PRESSED', 'HOVERED'];
export const LVGL_REACTIVE_STATES = ['CHECKED', 'DISABLED'];
/** What the style editor has a row for. */
export const LVGL_STYLE_STATES = ['DEFAULT', 'CHECKED', 'PRESSED', 'CHECKED|PRESSED', 'DISABLED', 'FOCUSED', 'FOCUS_KEY', 'EDITED', 'HOVERED', 'SCROLLED'];

export const LV_PART_ENUM_NAME = 'LV_PART';
const part = (number: number) => number << 16;
const firstParts = { MAIN: part(0), SCROLLBAR: part(1), INDICATOR: part(2), KNOB: part(3), SELECTED: part(4), ITEMS: part(5) };
const lastParts = { CUSTOM1: part(8), TEXTAREA_PLACEHOLDER: part(8), ANY: part(15) };
const parts8: LvglCodes = { ...firstParts, TICKS: part(6), CURSOR: part(7), ...lastParts };
const parts9: LvglCodes = { ...firstParts, CURSOR: part(6), ...lastParts };
export const partsOf = (version: LvglVersion): LvglCodes => (isFrom(version, '9.2.2') ? parts9 : parts8);
