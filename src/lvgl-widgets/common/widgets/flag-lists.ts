/* The flags that LVGL gives new objects. Where older files tell their flags in another way, what they began with and what LVGL gave then. */

export const STANDARD_FLAGS =
    'CLICKABLE|CLICK_FOCUSABLE|GESTURE_BUBBLE|PRESS_LOCK|SCROLLABLE|SCROLL_CHAIN_HOR|SCROLL_CHAIN_VER|SCROLL_ELASTIC|SCROLL_MOMENTUM|SCROLL_WITH_ARROW|SNAPPABLE';
export const NOT_CLICKABLE = STANDARD_FLAGS.replace('CLICKABLE|', '');
export const IMAGE_FLAGS = `ADV_HITTEST|${NOT_CLICKABLE}`;
export const SCREEN_FLAGS = 'CLICKABLE|PRESS_LOCK|CLICK_FOCUSABLE|GESTURE_BUBBLE|SNAPPABLE|SCROLLABLE|SCROLL_ELASTIC|SCROLL_MOMENTUM|SCROLL_CHAIN_HOR|SCROLL_CHAIN_VER';

const PLAIN = 'PRESS_LOCK|CLICK_FOCUSABLE|GESTURE_BUBBLE|SNAPPABLE';
const SCROLLING = `${PLAIN}|SCROLLABLE|SCROLL_ELASTIC|SCROLL_MOMENTUM|SCROLL_CHAIN`;

/** Of plain objects, which scrolled but were not made to. */
export const oldContainer = { oldInitFlags: `${PLAIN}|SCROLL_ELASTIC|SCROLL_MOMENTUM|SCROLL_CHAIN`, oldDefaultFlags: `CLICKABLE|${SCROLLING}` };
export const oldScrolling = { oldInitFlags: SCROLLING, oldDefaultFlags: `CLICKABLE|${SCROLLING}` };
export const oldPlain = { oldInitFlags: PLAIN, oldDefaultFlags: `CLICKABLE|${PLAIN}` };
/** Of objects that could not be clicked. */
export const oldLabel = { oldInitFlags: SCROLLING, oldDefaultFlags: SCROLLING };
export const oldBar = { oldInitFlags: PLAIN, oldDefaultFlags: PLAIN };
export const oldSpinner = { oldInitFlags: 'GESTURE_BUBBLE|SNAPPABLE|SCROLL_CHAIN', oldDefaultFlags: 'GESTURE_BUBBLE|SNAPPABLE|SCROLL_CHAIN' };
export const oldButton = {
    oldInitFlags: 'PRESS_LOCK|CLICK_FOCUSABLE|GESTURE_BUBBLE|SNAPPABLE|SCROLL_ELASTIC|SCROLL_ON_FOCUS|SCROLL_MOMENTUM|SCROLL_CHAIN',
    oldDefaultFlags: `CLICKABLE|${SCROLLING}`
};
export const oldCheckbox = { oldInitFlags: `${PLAIN}|SCROLL_ON_FOCUS`, oldDefaultFlags: `CLICKABLE|${PLAIN}|SCROLL_ON_FOCUS` };
export const oldImage = {
    oldInitFlags: 'PRESS_LOCK|ADV_HITTEST|CLICK_FOCUSABLE|GESTURE_BUBBLE|SNAPPABLE|SCROLL_ELASTIC|SCROLL_MOMENTUM|SCROLL_CHAIN',
    oldDefaultFlags: SCROLLING
};
