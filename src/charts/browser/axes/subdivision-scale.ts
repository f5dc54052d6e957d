/** What one major division may stand for: 1, 2 or 5, and a power of ten. */
const MANTISSAS = [1, 2, 5];
const MIN_EXPONENT = -15;
const MAX_EXPONENT = 15;

const SCALES = Array.from({ length: MAX_EXPONENT - MIN_EXPONENT + 1 }, (_, index) => MANTISSAS.map(mantissa => Number(`${mantissa}e${MIN_EXPONENT + index}`))).flat();

/** Stored scales needn't be among these. */
const TOLERANCE = 1e-9;

/** The next smaller scale; at the end the same. */
export const scaleZoomIn = (scale: number): number => SCALES.findLast(each => each < scale * (1 - TOLERANCE)) ?? scale;

/** The next larger one. */
export const scaleZoomOut = (scale: number): number => SCALES.find(each => each > scale * (1 + TOLERANCE)) ?? scale;

/** The smallest scale with which the divisions hold the range, and where the first of them begins. */
export function calcSubdivisionScaleAndOffset(from: number, to: number, divisions: number): { scale: number; offset: number } {
    for (const scale of SCALES) {
        const holds = (offset: number) => offset * scale <= from + scale * TOLERANCE && (offset + divisions) * scale >= to - scale * TOLERANCE;
        const lowest = Math.floor(from / scale + TOLERANCE);
        // What has negative values, too, is centred as well as whole divisions allow.
        const centred = Math.round((from + to) / 2 / scale - divisions / 2);
        const offset = from < 0 && holds(centred) ? centred : lowest;
        if (holds(offset)) return { scale, offset: offset * scale };
    }
    return { scale: (to - from) / divisions || 1, offset: from };
}
