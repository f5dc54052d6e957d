/** What pages tell their flows, in the order in which engines number it. */
export const FLOW_EVENTS = ['page_open', 'page_close', 'keydown'];

export const FLOW_EVENT_OPEN_PAGE = 0;
export const FLOW_EVENT_CLOSE_PAGE = 1;
export const FLOW_EVENT_KEYDOWN = 2;
