/** An answer line that begins with "**ERROR". */
export interface ScpiError {
    error: string;
}

export type ScpiValue = number | string | ScpiError;

const NUMBER = /^[+-]?(?:\d+(?:\.\d+)?(?:[eE][+-]?\d+)?|Infinity)$/;

/** What an answer line says: a number, an error, or a text. */
export function parseScpiValue(line: string): ScpiValue {
    const text = line.trim();
    if (NUMBER.test(text)) return Number(text);
    return text.startsWith('**ERROR') ? { error: text } : text;
}
