import { encode } from 'uqr';

const LEVELS = { low: 'L', medium: 'M', quartile: 'Q', high: 'H' } as const;

/** How much of a symbol may be lost. Any other text means "high". */
export type ErrorCorrection = keyof typeof LEVELS;

const CODES = Object.keys(LEVELS) as ErrorCorrection[];

/** As the images of devices hold it: its number, and behind it the same with all bits turned. So nothing else is taken for it. */
export function toErrorCorrectionWord(errorCorrection: ErrorCorrection | undefined): number {
    const known = CODES.indexOf(errorCorrection ?? 'high');
    const code = known < 0 ? CODES.indexOf('high') : known;
    return code | ((~code & 0xff) << 8);
}

/** Images that were built before it was written have something else in its place. They mean "medium". */
export const fromErrorCorrectionWord = (word: number | undefined): ErrorCorrection => CODES.find(errorCorrection => toErrorCorrectionWord(errorCorrection) === word) ?? 'medium';

/** The rows of a symbol, true where it is dark. A text that is too long for any symbol gives an empty one. */
export function getQrSymbol(text: string, errorCorrection: ErrorCorrection | undefined): boolean[][] {
    try {
        return encode(text, { ecc: LEVELS[errorCorrection ?? 'high'] ?? 'H', border: 0, boostEcc: false }).data;
    } catch {
        return [];
    }
}
