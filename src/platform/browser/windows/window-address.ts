const address = new URLSearchParams(location.search);

/** False in a tab of the user's own browser, which closes and reloads without asking the application. */
export const isApplicationWindow = address.has('window');

/** The window that shows this page, or the tab; it stays over a reload. */
export const windowId = address.get('window') ?? tabId();

/** What this window shows when it is not a home window, such as the id of an instrument. */
export const shownInWindow = address.get('show') ?? undefined;

function tabId(): string {
    const id = sessionStorage.getItem('window-id') ?? crypto.randomUUID();
    sessionStorage.setItem('window-id', id);
    return id;
}
