/** How a number in a colour's text was written. */
export type NumberFormat = 'decimal' | 'hex' | 'percent';

export interface WrittenNumber {
    value: number;
    format: NumberFormat;
}

/** The arguments of a function, separated by commas or blanks; those of a function inside stay together. */
export function splitArguments(text: string): string[] {
    return splitOutside(text, /[\s,]/).filter(Boolean);
}

export const hasSeparatingComma = (text: string): boolean => splitOutside(text, /,/).length > 1;

function splitOutside(text: string, separator: RegExp): string[] {
    const items = [''];
    let depth = 0;
    for (const character of text) {
        if (character === '(') depth++;
        if (character === ')') depth--;
        if (depth === 0 && separator.test(character)) items.push('');
        else items[items.length - 1] += character;
    }
    return items;
}

/** What follows the number is ignored; nothing when there is none. */
export function readNumber(text: string): WrittenNumber | undefined {
    const format = text.endsWith('%') ? 'percent' : /^0x/i.test(text) ? 'hex' : 'decimal';
    const value = format === 'hex' ? parseInt(text.slice(2), 16) : parseFloat(text);
    return Number.isNaN(value) ? undefined : { value, format };
}

const toHex = (value: number) => `0x${Math.round(value).toString(16).padStart(2, '0')}`;

export function writeByte(value: number, format: NumberFormat): string {
    if (format === 'percent') return `${Math.round((value / 255) * 100)}%`;
    return format === 'hex' ? toHex(value) : String(Math.round(value));
}

export function writeOpacity(value: number, format: NumberFormat): string {
    if (format === 'percent') return `${Math.round(value * 100)}%`;
    return format === 'hex' ? toHex(value * 255) : value.toFixed(2);
}
