/** The product's sign: what a window shows in its title bar and in the list of open windows. */
const SIGN =
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 56 56"><rect width="56" height="56" rx="14" fill="#1f5fd0"/>' +
    '<path d="M10 32h7l4-17 7 29 6-22 3.5 10H46" fill="none" stroke="#fff" stroke-width="4" stroke-linecap="round" stroke-linejoin="round"/></svg>';

export const APPLICATION_ICON = `data:image/svg+xml,${encodeURIComponent(SIGN)}`;
