/*
 * Turns a printf-like format and its values into one text node: it walks over the conversions from
 * left to right, takes the next value for each and converts it to the type the letter needs. A
 * conversion without a value, or with one its letter can't show, ends in an ExpressionError.
 */
import { ExpressionError } from '../../../flow/common/expression/expression-error.ts';
import { type Code, isFraction } from './code.ts';
import { makeText, toNumber, toText } from './convert-code.ts';

/**
 * The length is matched but not captured, so "%5ld" becomes "%5d". A % that ends the text gives an
 * empty letter, which no value can satisfy.
 */
const CONVERSION = /%([-+ 0#]*)(\*|\d+)?(\.(?:\*|\d*))?(?:hh|h|ll|l|L|z|j|t)?(.?)/gs;

/** A text made by "String.format". Each value has the type that its letter asks for: C would take whatever comes. */
export function formatValues(format: string, values: readonly Code[]): Code {
    const taken: Code[] = [];
    const known = format.replace(CONVERSION, (whole: string, flags: string, width = '', precision = '', letter: string) => {
        if (letter === '%') return '%%';
        if (width === '*' || precision === '.*') throw new ExpressionError(`"${whole}": the device needs the width as a number in the text`);
        // The count of values taken so far is the index of the next one; "%%" returned earlier and
        // uses up none.
        const value = values[taken.length];
        if (!value) throw new ExpressionError(`There is no value for "${whole}"`);
        taken.push(convert(letter, value) ?? fail(whole, value));
        return `%${flags}${width}${precision}${letter}`;
    });
    return makeText(known, taken);
}

function convert(letter: string, value: Code): Code | undefined {
    if (letter === 's') return toText(value);
    if (value.type === 'string') return undefined;
    if (/[diuxXoc]/.test(letter)) return isFraction(value.type) ? { kind: 'convert', type: 'integer', operand: value } : value;
    if (/[fFeEgG]/.test(letter)) return isFraction(value.type) ? value : { kind: 'convert', type: 'double', operand: toNumber(value) };
    return undefined;
}

function fail(conversion: string, { type }: Code): never {
    throw new ExpressionError(`"${conversion}" can't show a value of the type ${type}`);
}
