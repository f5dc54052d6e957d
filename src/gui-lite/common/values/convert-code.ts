import { type Code, isFraction, isWhole, type LiteType, textLiteral } from './code.ts';

/* How values become those of another type, as C does it, and as texts. */

/** "%d" for a number, and so on, with the value that belongs to it. A text that is put together already brings its own format. */
export function toFormat(code: Code): { format: string; values: readonly Code[] } {
    if (code.kind === 'format') return code;
    if (code.kind === 'literal' && code.type === 'string') return { format: (code.value as string).replaceAll('%', '%%'), values: [] };
    if (code.type === 'string') return { format: '%s', values: [code] };
    if (code.type === 'boolean') return { format: '%s', values: [toText(code)] };
    return { format: isFraction(code.type) ? '%.4g' : '%d', values: [code] };
}

export function joinTexts(left: Code, right: Code): Code {
    const [a, b] = [toFormat(left), toFormat(right)];
    return makeText(a.format + b.format, [...a.values, ...b.values]);
}

export const makeText = (format: string, values: readonly Code[]): Code =>
    values.length === 0 ? textLiteral(format.replaceAll('%%', '%')) : { kind: 'format', type: 'string', format, values };

export function toText(code: Code): Code {
    if (code.type === 'string') return code;
    if (code.type === 'boolean') return { kind: 'conditional', type: 'string', test: code, yes: textLiteral('true'), no: textLiteral('false') };
    // Whole numbers are written in the same way everywhere.
    if (code.kind === 'literal' && !isFraction(code.type)) return textLiteral(String(code.value));
    return { kind: 'format', type: 'string', ...toFormat(code) };
}

/** What counts as true: any number but 0, and a text that isn't empty. */
export const toCondition = (code: Code): Code =>
    code.type === 'string' ? { kind: 'compare-texts', type: 'boolean', operator: '!=', left: code, right: textLiteral('') } : code;

const isEnum = (type: LiteType) => type.startsWith('enum:');

/** Variables of an enumeration have no sign in C, so they become whole numbers before they meet others. */
export const toNumber = (code: Code): Code => (isEnum(code.type) && code.kind !== 'member' ? { kind: 'convert', type: 'integer', operand: code } : code);

/** Answers nothing when there is no way. */
export function convertTo(code: Code, type: LiteType): Code | undefined {
    if (type === 'string') return toText(code);
    if (type === 'boolean') return toCondition(code);
    if (code.type === 'string') return undefined;
    if (isWhole(type) && isFraction(code.type)) return { kind: 'convert', type: 'integer', operand: code };
    return isFraction(type) ? toNumber(code) : code;
}
