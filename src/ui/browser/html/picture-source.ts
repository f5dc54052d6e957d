/** Where the address stands that a picture had in foreign markup: the page itself doesn't ask for it. */
export const PICTURE_SOURCE = 'data-source';
