/**
 * Pictures that do no harm where they are merely shown, by their type. Drawings are none: one can name itself again and again, and the
 * window would stand still with whatever lists it.
 */
export const isSafePicture = (type: string): boolean => /^image\/(png|jpe?g|gif|webp|bmp|x-icon|vnd\.microsoft\.icon)\s*(;|$)/i.test(type);

/** The same for an address that holds the picture itself. */
export const isSafePictureAddress = (address: string): boolean => /^data:[^;,]*;base64,/i.test(address) && isSafePicture(address.slice('data:'.length));
