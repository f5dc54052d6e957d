/*
 * Gives the events of each LVGL version with their codes. A code follows from the place of its
 * name in a list, counted from 1, and versions differ in the names they have; CHECKED and
 * UNCHECKED are added to all with fixed codes.
 */
import { LVGL_VERSIONS, type LvglVersion, since } from '../../../project/common/project/settings/lvgl-version.ts';

export interface LvglEventRecord {
    code: number;
    /** The flow value type of what an event output carries. */
    paramExpressionType: 'event';
}
export type LvglEvents = { readonly [name: string]: LvglEventRecord };

/** Not LVGL's own: VALUE_CHANGED of an object that has, or lacks, the checked state. */
export const LV_EVENT_CHECKED = 126;
/**
 * Lies, like 126, above the highest listed code, which is 67 for VSYNC in 9.5.0.
 */
export const LV_EVENT_UNCHECKED = 127;

/**
 * The order is the numbering: an event put in the middle shifts all after it.
 */
const names8 =
    'PRESSED PRESSING PRESS_LOST SHORT_CLICKED LONG_PRESSED LONG_PRESSED_REPEAT CLICKED RELEASED SCROLL_BEGIN SCROLL_END SCROLL GESTURE KEY FOCUSED DEFOCUSED LEAVE HIT_TEST ' +
    'COVER_CHECK REFR_EXT_DRAW_SIZE DRAW_MAIN_BEGIN DRAW_MAIN DRAW_MAIN_END DRAW_POST_BEGIN DRAW_POST DRAW_POST_END DRAW_PART_BEGIN DRAW_PART_END VALUE_CHANGED INSERT REFRESH READY ' +
    'CANCEL DELETE CHILD_CHANGED CHILD_CREATED CHILD_DELETED SCREEN_UNLOAD_START SCREEN_LOAD_START SCREEN_LOADED SCREEN_UNLOADED SIZE_CHANGED STYLE_CHANGED LAYOUT_CHANGED GET_SELF_SIZE';
/**
 * The three multiple clicks exist from 9.3.0 on. Without them CLICKED is 7 in 9.2.2, with them it
 * is 10.
 */
const names9 =
    'PRESSED PRESSING PRESS_LOST SHORT_CLICKED SINGLE_CLICKED DOUBLE_CLICKED TRIPLE_CLICKED LONG_PRESSED LONG_PRESSED_REPEAT CLICKED RELEASED SCROLL_BEGIN SCROLL_THROW_BEGIN SCROLL_END ' +
    'SCROLL GESTURE KEY ROTARY FOCUSED DEFOCUSED LEAVE HIT_TEST INDEV_RESET HOVER_OVER HOVER_LEAVE COVER_CHECK REFR_EXT_DRAW_SIZE DRAW_MAIN_BEGIN DRAW_MAIN DRAW_MAIN_END ' +
    'DRAW_POST_BEGIN DRAW_POST DRAW_POST_END DRAW_TASK_ADDED VALUE_CHANGED INSERT REFRESH READY CANCEL CREATE DELETE CHILD_CHANGED CHILD_CREATED CHILD_DELETED SCREEN_UNLOAD_START ' +
    'SCREEN_LOAD_START SCREEN_LOADED SCREEN_UNLOADED SIZE_CHANGED STYLE_CHANGED LAYOUT_CHANGED GET_SELF_SIZE INVALIDATE_AREA RESOLUTION_CHANGED COLOR_FORMAT_CHANGED REFR_REQUEST ' +
    'REFR_START REFR_READY RENDER_START RENDER_READY FLUSH_START FLUSH_FINISH FLUSH_WAIT_START FLUSH_WAIT_FINISH VSYNC';

/**
 * The position passed to codeOf starts at 1. For 9.5.0 it leaves CANCEL at 39, but makes CREATE 41
 * instead of 40 and VSYNC 67 instead of 65.
 */
function makeEvents(names: string[], codeOf: (name: string, position: number) => number = (_name, position) => position): LvglEvents {
    const codes = names.map((name, index): [string, number] => [name, codeOf(name, index + 1)]);
    const all = [...codes, ['CHECKED', LV_EVENT_CHECKED], ['UNCHECKED', LV_EVENT_UNCHECKED]] as [string, number][];
    return Object.fromEntries(all.map(([name, code]) => [name, { code, paramExpressionType: 'event' }]));
}

const all9 = names9.split(' ');
const changes = {
    '8.4.0': makeEvents(names8.split(' ')),
    '9.2.2': makeEvents(all9.filter(name => !/^(SINGLE|DOUBLE|TRIPLE)_CLICKED$/.test(name))),
    '9.3.0': makeEvents(all9),
    // Two more events, which objects never get.
    '9.5.0': makeEvents(all9, (name, position) => position + (name === 'VSYNC' ? 2 : position > all9.indexOf('CANCEL') + 1 ? 1 : 0))
};

/**
 * Not every version has an entry in changes, 9.4.0 for one; since chooses the set that applies.
 */
export const eventsByVersion = Object.fromEntries(LVGL_VERSIONS.map(version => [version, since(version, changes)])) as { readonly [Version in LvglVersion]: LvglEvents };
