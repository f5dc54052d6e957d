/** Attributes whose pictures the browser asks for as soon as they stand in the page. */
export const PICTURE_ATTRIBUTES = ['src', 'srcset', 'background'];

/** Where the address stands that a picture had in foreign markup: the page itself doesn't ask for it. */
export const PICTURE_SOURCE = 'data-source';
