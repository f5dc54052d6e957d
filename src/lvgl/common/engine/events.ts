import type { LvObject } from '../objects/object.ts';

/** What can happen to an object. LVGL has more events; these are the ones that the engine sends. */
export type EventName =
    | 'PRESSED'
    | 'PRESSING'
    | 'PRESS_LOST'
    | 'SHORT_CLICKED'
    | 'SINGLE_CLICKED'
    | 'DOUBLE_CLICKED'
    | 'TRIPLE_CLICKED'
    | 'LONG_PRESSED'
    | 'LONG_PRESSED_REPEAT'
    | 'CLICKED'
    | 'RELEASED'
    | 'SCROLL_BEGIN'
    | 'SCROLL_THROW_BEGIN'
    | 'SCROLL_END'
    | 'SCROLL'
    | 'GESTURE'
    | 'KEY'
    | 'ROTARY'
    | 'FOCUSED'
    | 'DEFOCUSED'
    | 'LEAVE'
    | 'HOVER_OVER'
    | 'HOVER_LEAVE'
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
    /** Nobody else shall hear of it. */
    isOver?: boolean;
}

/** These stay with the object that they happen to, whatever its flags say. */
const ofOneObject: ReadonlySet<EventName> = new Set<EventName>(['DRAW_PART_BEGIN', 'REFRESH', 'DELETE', 'SIZE_CHANGED']);

export const canBubble = (name: EventName): boolean => !ofOneObject.has(name);
