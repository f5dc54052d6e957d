import type { LvObject } from '../objects/object.ts';

/** What can happen to an object. LVGL has more events; these are the ones that the engine sends. */
export type EventName =
    | 'PRESSED'
    | 'PRESSING'
    | 'PRESS_LOST'
    | 'SHORT_CLICKED'
    | 'LONG_PRESSED'
    | 'LONG_PRESSED_REPEAT'
    | 'CLICKED'
    | 'RELEASED'
    | 'SCROLL_BEGIN'
    | 'SCROLL_END'
    | 'SCROLL'
    | 'GESTURE'
    | 'KEY'
    | 'ROTARY'
    | 'FOCUSED'
    | 'DEFOCUSED'
    | 'LEAVE'
    | 'DRAW_PART_BEGIN'
    | 'VALUE_CHANGED'
    | 'INSERT'
    | 'REFRESH'
    | 'READY'
    | 'CANCEL'
    | 'DELETE'
    | 'SCREEN_UNLOAD_START'
    | 'SCREEN_LOAD_START'
    | 'SCREEN_LOADED'
    | 'SCREEN_UNLOADED'
    | 'SIZE_CHANGED';

export interface LvEvent {
    name: EventName;
    /** The object that it happened to; `current` is the one that hears of it, a parent perhaps. */
    target: LvObject;
    current: LvObject;
    param: unknown;
}
