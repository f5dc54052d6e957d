/** Whether a text names a place in the web. Of what settings, catalogs and other lists from elsewhere name, only such places are read or opened. */
export const isWebAddress = (text: string): boolean => /^https?:\/\//i.test(text) && URL.canParse(text);
