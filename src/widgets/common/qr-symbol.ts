import { encode } from 'uqr';

const LEVELS = { low: 'L', medium: 'M', quartile: 'Q', high: 'H' } as const;

/** How much of a symbol may be lost. Any other text means "high". */
export type ErrorCorrection = keyof typeof LEVELS;

/** The rows of a symbol, true where it is dark. A text that is too long for any symbol gives an empty one. */
export function getQrSymbol(text: string, errorCorrection: ErrorCorrection | undefined): boolean[][] {
    try {
        return encode(text, { ecc: LEVELS[errorCorrection ?? 'high'] ?? 'H', border: 0, boostEcc: false }).data;
    } catch {
        return [];
    }
}
