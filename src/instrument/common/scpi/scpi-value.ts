import { filterFloat } from '../../../base/common/number-filters.ts';

/** An answer line that begins with "**ERROR". */
export interface ScpiError {
    error: string;
}

export type ScpiValue = number | string | ScpiError;

/** What an answer line says: a number, an error, or a text. */
export function parseScpiValue(line: string): ScpiValue {
    const text = line.trim();
    const number = filterFloat(text);
    if (!Number.isNaN(number)) return number;
    return text.startsWith('**ERROR') ? { error: text } : text;
}
