const MIN_EXPONENT = -15;
const MAX_EXPONENT = 15;

const scalesOf = (mantissas: number[]): number[] =>
    Array.from({ length: MAX_EXPONENT - MIN_EXPONENT + 1 }, (_, index) => mantissas.map(mantissa => Number(`${mantissa}e${MIN_EXPONENT + index}`))).flat();

/** What one major division stands for when the user zooms by steps. */
const ZOOM_SCALES = scalesOf([1, 2, 5]);
/** To show a range, there are more: it fills at least three quarters of the divisions. */
const FITTING_SCALES = scalesOf([1, 1.2, 1.5, 2, 2.5, 3, 4, 5, 6, 8]);

/** Stored scales needn't be among these. */
const TOLERANCE = 1e-9;

/** The next smaller scale; at the end the same. */
export const scaleZoomIn = (scale: number): number => ZOOM_SCALES.findLast(each => each < scale * (1 - TOLERANCE)) ?? scale;

/** The next larger one. */
export const scaleZoomOut = (scale: number): number => ZOOM_SCALES.find(each => each > scale * (1 + TOLERANCE)) ?? scale;

/** The smallest scale with which the divisions hold the range, and where the first of them begins. */
export function calcSubdivisionScaleAndOffset(from: number, to: number, divisions: number): { scale: number; offset: number } {
    for (const scale of FITTING_SCALES) {
        const holds = (offset: number) => offset * scale <= from + scale * TOLERANCE && (offset + divisions) * scale >= to - scale * TOLERANCE;
        const lowest = Math.floor(from / scale + TOLERANCE);
        // What has negative values, too, is centred as well as whole divisions allow.
        const centred = Math.round((from + to) / 2 / scale - divisions / 2);
        const offset = from < 0 && holds(centred) ? centred : lowest;
        if (holds(offset)) return { scale, offset: offset * scale };
    }
    return { scale: (to - from) / divisions || 1, offset: from };
}
