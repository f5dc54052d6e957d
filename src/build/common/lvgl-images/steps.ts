const PIXELS_IN_STEP = 16_384;

/** Whether work that goes through an image row by row may pause at this one. */
export const isPause = (y: number, width: number): boolean => y % Math.ceil(PIXELS_IN_STEP / Math.max(width, 1)) === 0;
