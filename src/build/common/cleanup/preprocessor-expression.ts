/** A whole number as the preprocessor of C has it: 64 bits, with or without a sign. */
interface KnownValue {
    /**
     * Kept in range: -2^63 to 2^63 - 1 with a sign, 0 to 2^64 - 1 without one. Both flag and wrap,
     * which make these values, see to that.
     */
    bits: bigint;
    isUnsigned: boolean;
}
/** Undefined: a division by zero, which may go unused. */
type Value = KnownValue | 'unknown' | undefined;

/** Stands in an expression for a value that only the compiler knows. */
export const UNKNOWN = '\0';

/**
 * Sticky, so a token has to begin exactly where the one before ended. The signs of two characters
 * come before the single ones, or "<<" would be read as "<" twice. A number that runs on into a
 * letter or a point, such as 12ab or 1.5, matches nothing and so makes the text a syntax error.
 */
const TOKEN =
    /\s*(?:(0[xX][\da-fA-F]+|0[bB][01]+|\d+)([uU]?(?:ll|LL|[lL])?|(?:ll|LL|[lL])[uU])(?![\w.])|'(\\[0-7]{1,3}|\\x[\da-fA-F]+|\\.|[^'\\\n])'|(true|false)\b|(\0)|(<<|>>|<=|>=|==|!=|&&|\|\||[-+~!*/%<>&^|?:()]))/y;

const ESCAPES: Record<string, number> = { n: 10, t: 9, r: 13, a: 7, b: 8, f: 12, v: 11 };

const isKnown = (value: Value): value is KnownValue => typeof value === 'object';
const flag = (value: boolean): KnownValue => ({ bits: value ? 1n : 0n, isUnsigned: false });
/**
 * Overflow wraps around here instead of failing: -1 becomes 18446744073709551615 without a sign,
 * and 2^63 becomes -2^63 with one.
 */
const wrap = (bits: bigint, isUnsigned: boolean): KnownValue => ({ bits: isUnsigned ? BigInt.asUintN(64, bits) : BigInt.asIntN(64, bits), isUnsigned });

type Calculation = (a: bigint, b: bigint) => bigint | boolean | undefined;

/** From the ones that are carried out last to the ones that are carried out first. "&&" and "||" don't need both sides. */
const LEVELS: Record<string, Calculation | 'and' | 'or'>[] = [
    { '||': 'or' },
    { '&&': 'and' },
    { '|': (a, b) => a | b },
    { '^': (a, b) => a ^ b },
    { '&': (a, b) => a & b },
    { '==': (a, b) => a === b, '!=': (a, b) => a !== b },
    { '<': (a, b) => a < b, '<=': (a, b) => a <= b, '>': (a, b) => a > b, '>=': (a, b) => a >= b },
    { '<<': (a, b) => shift(a, b), '>>': (a, b) => shift(a, -b) },
    { '+': (a, b) => a + b, '-': (a, b) => a - b },
    { '*': (a, b) => a * b, '/': (a, b) => (b === 0n ? undefined : a / b), '%': (a, b) => (b === 0n ? undefined : a % b) }
];

/** Nobody needs more, and more would take all memory. */
function shift(value: bigint, by: bigint): bigint {
    // A negative count shifts to the right. From 64 places on no bit of the value is left, only
    // copies of its sign: -5 >> 70 is -1, and 5 >> 70 is 0.
    if (by >= 64n || by <= -64n) return by < 0n && value < 0n ? -1n : 0n;
    return by < 0n ? value >> -by : value << by;
}

/** Whether a constant expression of the preprocessor is true; nothing when it can't be evaluated, or depends on what is unknown. */
export function evaluateCondition(text: string): boolean | undefined {
    try {
        const value = new Parser(text).parse();
        // An unknown value and a division by zero both end as undefined here, so a caller can't
        // tell them apart.
        return isKnown(value) ? value.bits !== 0n : undefined;
    } catch (error) {
        // Thrown by the parser for text it can't read, which then counts as undecided. Other
        // errors are passed on.
        if (error instanceof SyntaxError) return undefined;
        throw error;
    }
}

/**
 * Reads by recursive descent with one token of lookahead: parseConditional calls parseBinary,
 * which climbs through LEVELS down to parseUnary, and brackets lead back to the start. Values are
 * calculated while reading, so no tree is built.
 */
class Parser {
    private position = 0;
    private token: { sign: string } | { value: KnownValue | 'unknown' } | undefined;

    constructor(private readonly text: string) {
        this.advance();
    }

    parse(): Value {
        const value = this.parseConditional();
        // A token that is left over makes the whole text invalid: "1 2" must not count as 1.
        if (this.token) throw new SyntaxError();
        return value;
    }

    private parseConditional(): Value {
        const condition = this.parseBinary(0);
        if (!this.take('?')) return condition;
        // Both sides are read whatever the condition is, as the position has to move past them. A
        // division by zero on the side that isn't chosen does no harm: "1 ? 2 : 1 / 0" is 2.
        const first = this.parseConditional();
        this.expect(':');
        const second = this.parseConditional();
        if (!isKnown(condition)) return condition;
        const chosen = condition.bits !== 0n ? first : second;
        // The side that isn't chosen still has a say in the sign: "1 ? -1 : 0u" is 2^64 - 1.
        return isKnown(chosen) ? wrap(chosen.bits, [first, second].some(value => isKnown(value) && value.isUnsigned)) : chosen;
    }

    private parseBinary(level: number): Value {
        const operators = LEVELS[level];
        if (!operators) return this.parseUnary();
        let left = this.parseBinary(level + 1);
        for (;;) {
            const sign = this.token && 'sign' in this.token && Object.hasOwn(operators, this.token.sign) ? this.token.sign : undefined;
            if (!sign) return left;
            this.advance();
            // The right side is read one level further in, which groups equal operators from the
            // left: 8 - 2 - 1 is (8 - 2) - 1 = 5.
            left = combine(operators[sign]!, left, this.parseBinary(level + 1), '<<>>'.includes(sign) && sign.length === 2);
        }
    }

    private parseUnary(): Value {
        const { token } = this;
        if (!token) throw new SyntaxError();
        this.advance();
        if ('value' in token) return token.value;
        if (token.sign === '(') {
            const value = this.parseConditional();
            this.expect(')');
            return value;
        }
        if (!'+-~!'.includes(token.sign)) throw new SyntaxError();
        const value = this.parseUnary();
        if (!isKnown(value) || token.sign === '+') return value;
        if (token.sign === '!') return flag(value.bits === 0n);
        return wrap(token.sign === '-' ? -value.bits : ~value.bits, value.isUnsigned);
    }

    private take(sign: string): boolean {
        const isThere = this.token !== undefined && 'sign' in this.token && this.token.sign === sign;
        if (isThere) this.advance();
        return isThere;
    }

    private expect(sign: string): void {
        if (!this.take(sign)) throw new SyntaxError();
    }

    private advance(): void {
        this.token = undefined;
        if (!this.text.slice(this.position).trim()) return;
        // The expression is shared by all parsers and remembers its own place, so the place is set
        // before each match.
        TOKEN.lastIndex = this.position;
        const match = TOKEN.exec(this.text);
        if (!match) throw new SyntaxError();
        this.position = TOKEN.lastIndex;
        const [, digits, suffix = '', character, word, unknown, sign] = match;
        if (sign) this.token = { sign };
        else if (unknown) this.token = { value: 'unknown' };
        else if (word) this.token = { value: flag(word === 'true') };
        else this.token = { value: digits ? readNumber(digits, suffix) : wrap(BigInt(readCharacter(character!)), false) };
    }
}

function combine(operator: Calculation | 'and' | 'or', left: Value, right: Value, isShift: boolean): Value {
    if (typeof operator === 'string') {
        const isDeciding = (value: Value) => isKnown(value) && (value.bits !== 0n) === (operator === 'or');
        // A known side can decide alone: "unknown && 0" is false and "0 && 1 / 0" too. A left side
        // that divides by zero can't be rescued by the right one, because C evaluates it first.
        if (isDeciding(left) || (left && isDeciding(right))) return flag(operator === 'or');
        return isKnown(left) && isKnown(right) ? flag(operator === 'and') : left && right && 'unknown';
    }
    if (!isKnown(left) || !isKnown(right)) return left && right && 'unknown';
    // One side without a sign takes the sign from both: in "-1 < 0u" the -1 becomes 2^64 - 1, and
    // the result is false. A shift goes by its left side alone.
    const isUnsigned = left.isUnsigned || (!isShift && right.isUnsigned);
    const result = operator(wrap(left.bits, isUnsigned).bits, isShift ? right.bits : wrap(right.bits, isUnsigned).bits);
    return typeof result === 'boolean' ? flag(result) : result === undefined ? undefined : wrap(result, isUnsigned);
}

function readNumber(digits: string, suffix: string): KnownValue {
    const isOctal = /^0\d/.test(digits);
    if (isOctal && /[89]/.test(digits)) throw new SyntaxError();
    // BigInt reads 0x and 0b itself, but C's octal form needs another prefix: 010 becomes 0o10,
    // which is 8.
    const bits = BigInt(isOctal ? `0o${digits.slice(1)}` : digits);
    return wrap(bits, /u/i.test(suffix) || bits >= 1n << 63n);
}

function readCharacter(text: string): number {
    if (!text.startsWith('\\')) return text.charCodeAt(0);
    // Has to come before the table of escapes, which holds no digits: \101 is 65, while the
    // table's default would give the code of "1".
    if (/^\\[0-7]/.test(text)) return parseInt(text.slice(1), 8);
    if (text.startsWith('\\x')) return parseInt(text.slice(2), 16);
    return ESCAPES[text[1]!] ?? text.charCodeAt(1);
}
