/** What settings, and lists from elsewhere, may name as a place in the web. */
export const isWebAddress = (text: string): boolean => /^https?:\/\//i.test(text) && URL.canParse(text);
