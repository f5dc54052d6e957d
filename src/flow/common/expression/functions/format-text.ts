/*
 * Formats values by a printf-style text. Each conversion found in the format takes its values from
 * one running position, is written by formatValue, and is then padded to its width. Signs are
 * split off before digits are written, so the number writers below see only finite magnitudes.
 * Rounding is corrected to C's rule on top of the built-in notations.
 */
import { clamp } from '../../../../base/common/numbers.ts';
import { cutText } from '../../../../base/common/text-parts.ts';
import { toNumber, toText, toWholeNumber } from '../dynamic-values.ts';

/**
 * Captures flags, width, precision and type. Length modifiers are matched but not captured, so
 * "%ld" acts as "%d".
 */
const CONVERSION = /%([-+ 0#]*)(\*|\d+)?(?:\.(\*|\d*))?(?:hh|h|ll|l|L|z|j|t)?([a-zA-Z%])/g;

/** Writes values into a text as `printf` of the C library does: "%d", "%5.2f", "%s" and so on. */
export function formatText(format: string, values: readonly unknown[]): string {
    let position = 0;
    // Order matters: a starred width comes first, then a starred precision, then the value.
    // "%*.*f" with 8, 2 and 3.14159 gives 3.14 after four spaces.
    const next = () => values[position++];
    return format.replace(CONVERSION, (whole, flags: string, widthText?: string, precisionText?: string, type?: string) => {
        if (type === '%') return '%';
        let width = widthText === '*' ? toNumber(next()) : Number(widthText ?? 0);
        // A dot without digits means precision 0, since Number('') is 0; no dot at all leaves the
        // default to the conversion.
        const precision = precisionText === '*' ? toNumber(next()) : precisionText === undefined ? undefined : Number(precisionText);
        const isLeft = flags.includes('-') || width < 0;
        // NaN becomes 0, and the cap keeps a huge width from building a huge text.
        width = Math.min(Math.abs(width) || 0, 10_000);
        const text = formatValue(type!, next(), precision, flags);
        if (text === undefined) return whole;
        if (isLeft) return text.padEnd(width);
        if (!flags.includes('0') || !takesZeros(type!, text, precision)) return text.padStart(width);
        // Zeros go between sign or prefix and digits: "%06d" of -42 gives "-00042", and "%#06x" of
        // 255 gives "0x00ff".
        const sign = /^([-+ ]|0[xX])*/.exec(text)![0];
        return sign + text.slice(sign.length).padStart(width - sign.length, '0');
    });
}

/** Zeros fill up finite numbers, and of whole ones only those whose digits aren't counted already. */
function takesZeros(type: string, text: string, precision: number | undefined): boolean {
    return !/[sc]/.test(type) && !/nan|inf/i.test(text) && (precision === undefined || !/[diuxo]/i.test(type));
}

/** Nothing for a conversion that `printf` doesn't know. */
function formatValue(type: string, value: unknown, precision: number | undefined, flags: string): string | undefined {
    switch (type) {
        case 's':
            return cutText(toText(value), precision);
        case 'c':
            // Clamped because String.fromCodePoint throws for numbers outside this range.
            return typeof value === 'string' ? cutText(value, 1) : String.fromCodePoint(clamp(toWholeNumber(value), 0, 0x10ffff));
        case 'd':
        case 'i':
            // Adding 0 turns the -0 that truncating -0.5 leaves into 0, which would otherwise be
            // written "-0".
            return withSign(Math.trunc(toNumber(value)) + 0, flags, number => formatWhole(number, 10, precision));
        case 'u':
            return formatWhole(toUnsigned(value), 10, precision);
        case 'o':
            // Adds a zero only where none leads already: 8 becomes "010", while 0 stays "0".
            return formatWhole(toUnsigned(value), 8, precision).replace(/^(?!0)/, flags.includes('#') ? '0' : '');
        case 'x':
        case 'X': {
            const number = toUnsigned(value);
            return withCase(type, (flags.includes('#') && number !== 0 ? '0x' : '') + formatWhole(number, 16, precision));
        }
        case 'f':
        case 'F':
            return withSign(toNumber(value), flags, number => toFixed(number, precision ?? 6));
        case 'e':
        case 'E':
            return withCase(type, withSign(toNumber(value), flags, number => toExponential(number, precision ?? 6)));
        case 'g':
        case 'G':
            return withCase(type, withSign(toNumber(value), flags, number => toGeneral(number, precision ?? 6, flags.includes('#'))));
        default:
            return undefined;
    }
}

function withSign(number: number, flags: string, write: (magnitude: number) => string): string {
    const isNegative = number < 0 || Object.is(number, -0);
    const sign = isNegative ? '-' : flags.includes('+') ? '+' : flags.includes(' ') ? ' ' : '';
    if (!Number.isFinite(number)) return Number.isNaN(number) ? 'nan' : `${sign}inf`;
    return sign + write(Math.abs(number));
}

const withCase = (type: string, text: string) => (type === type.toUpperCase() ? text.toUpperCase() : text);
/**
 * The built-in toFixed and toExponential throw a RangeError outside 0 to 100 digits.
 */
const limitDigits = (digits: number) => clamp(digits, 0, 100);
const toUnsigned = (value: unknown) => {
    const number = toWholeNumber(value);
    // Negative numbers wrap to 32 bits, so -1 becomes 4294967295; larger positive ones keep their
    // value.
    return number < 0 || number === Infinity ? number >>> 0 : number;
};

function formatWhole(number: number, base: number, precision = 1): string {
    // BigInt writes all digits where a plain number would turn to an exponent, but throws for NaN
    // and infinities, hence the test. Precision is the least number of digits: 5 with precision 3
    // is "005".
    return (Number.isFinite(number) ? BigInt(number).toString(base) : '0').padStart(limitDigits(precision), '0');
}

/** Digits that tell whether a number stands exactly between two roundings. */
const DIGITS_BEHIND = 25;

/** C rounds what is exactly half to the even digit, the built-in notations away from zero: 2.5 is "2", 0.125 is "0.12". */
function roundHalfToEven(write: (digits: number) => string, digits: number): string {
    const rounded = write(digits);
    const [whole, fraction = '', exponent = ''] = write(limitDigits(digits + DIGITS_BEHIND)).split(/[.e]/);
    // Only a 5 followed by nothing but zeros is a tie. 1.005 is stored slightly below its
    // notation, so the longer text shows 4999… and the normal rounding stands.
    if (!/^50*$/.test(fraction.slice(digits))) return rounded;
    const lower = digits > 0 ? `${whole}.${fraction.slice(0, digits)}` : whole!;
    // On a tie the cut-off digits win if they end even: 2.5 gives "2", but 3.5 has "3" and keeps
    // the rounded "4".
    return /[02468]$/.test(lower) ? lower + (exponent && `e${exponent}`) : rounded;
}

/** Fixed notation at any size; the built-in one turns to exponents at 1e21. */
function toFixed(number: number, digits: number): string {
    if (number < 1e21) return roundHalfToEven(places => number.toFixed(places), limitDigits(digits));
    // Numbers this large have no fraction, so the decimals are zeros.
    return BigInt(number).toString() + (digits > 0 ? `.${'0'.repeat(limitDigits(digits))}` : '');
}

/** At least two digits of exponent, as C writes it. */
function toExponential(number: number, digits: number): string {
    // With just two groups in the pattern, "$10" reads as the first group followed by a 0: "e+5"
    // becomes "e+05".
    return roundHalfToEven(places => number.toExponential(places), limitDigits(digits)).replace(/e([+-])(\d)$/, 'e$10$2');
}

function toGeneral(number: number, precision: number, keepZeros: boolean): string {
    const digits = Math.max(limitDigits(precision), 1);
    // Taken after rounding, because that can raise it: 999999.7 with 6 digits rounds to
    // 1.00000e+6, so it is written "1e+06".
    const exponent = number === 0 ? 0 : Number(number.toExponential(digits - 1).split('e')[1]);
    const text = exponent < -4 || exponent >= digits ? toExponential(number, digits - 1) : toFixed(number, digits - 1 - exponent);
    // Both alternatives need a decimal point, so the zeros of 100000 stay, while "0.000100000"
    // becomes "0.0001".
    return keepZeros ? text : text.replace(/\.0*(?=e|$)|(\.\d*[1-9])0+(?=e|$)/, '$1');
}
