/*
 * Pages that others have written (help, simulators, previews of devices) are all shown by one component, `ForeignPage`, and all may do the
 * same, which stands here.
 */

/**
 * They run their scripts, and nothing else: no dialogs, no printing, and nothing of the application is within their reach. Windows only open
 * where the browser sees to it that there is a click for each: `ContentHost` takes that back in the application's own windows.
 */
export const SANDBOX = 'allow-scripts allow-forms allow-popups';

/** The focus comes by the user's click alone. Not every browser knows that: see `guardFocus`. */
export const FOCUS_RULE = 'focus-without-user-activation';

/** The event by which a window learns that a frame has taken the focus without a click, as the rule allows for some seconds after one. */
export const FOCUS_TAKEN = 'frame-focus-taken';

/** Where the content host has the page that stands between a window and a page which speaks with it. What follows "#" is the path of that page. */
export const GATE_PATH = '/gate';

/** How many characters and bytes a page may be ahead of whoever listens to it. */
export const MOST_AHEAD = 64 << 20;
