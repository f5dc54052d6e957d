const address = new URLSearchParams(globalThis.location?.search);

/** False in a tab of the user's own browser, which closes and reloads without asking the application. */
export const isApplicationWindow = address.has('window');

/** The window that shows this page; it stays over a reload. In the user's own browser every page counts as a new one. */
export const windowId = address.get('window') ?? crypto.randomUUID();

/** Another home window was there when this one was opened. No address tells that in the user's own browser. */
export const isFurtherWindow = address.has('further');

/** What this window shows when it is not a home window, such as the id of an instrument. */
export const shownInWindow = address.get('show') ?? undefined;
