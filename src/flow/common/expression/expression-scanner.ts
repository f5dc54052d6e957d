/*
 * Cuts the text of an expression into tokens, one at a time. The constructor reads the first
 * token, so the fields are valid at once; the caller looks at them and calls next() to go on.
 * next() skips blanks and picks a reader by the first character, and that reader leaves behind the
 * kind, the value or sign, and the end, where the following call starts. Tables filled once at
 * load time, by character code, drive these choices. Text that forms no token ends in fail(),
 * which throws.
 */
import { ExpressionSyntaxError } from './expression-error.ts';

export type TokenKind = 'number' | 'string' | 'name' | 'text-resource' | 'json' | 'punctuator' | 'end';

export interface Punctuator {
    text: string;
    /** How strongly it binds two operands; 0 when it does not stand between operands. */
    precedence: number;
    nodeType: 'BinaryExpression' | 'LogicalExpression';
}

/** As in C, the weakest first. */
const BINARY_PRECEDENCE = ['||', '&&', '|', '^', '&', '== !=', '< > <= >=', '<< >>', '+ -', '* / %'].map(signs => signs.split(' '));

/** Signs of other languages, with what to write instead. */
const FOREIGN_SIGNS: Record<string, string> = {
    '=': 'to compare, write "=="',
    '===': 'to compare, write "=="',
    '!==': 'to compare, write "!="',
    '<>': 'to compare, write "!="'
};

/** One- and two-character signs, by their character codes. */
const punctuators: (Punctuator | undefined)[] = [];
/**
 * Both codes must be below 128: the second then fits into seven bits and no two pairs share an
 * index. A sign of one character has 0 as its second code. For "<=" the index is 60 * 128 + 61 =
 * 7741.
 */
const punctuatorIndex = (first: number, second: number) => (first << 7) | second;

// findIndex gives -1 for a sign that is in no group, so adding 1 makes its precedence 0; "||" gets
// 1 and "*" gets 10.
for (const text of ['(', ')', '[', ']', '{', '}', ',', ':', '?', '.', '~', '!', ...BINARY_PRECEDENCE.flat()])
    punctuators[punctuatorIndex(text.charCodeAt(0), text.length > 1 ? text.charCodeAt(1) : 0)] = {
        text,
        precedence: BINARY_PRECEDENCE.findIndex(signs => signs.includes(text)) + 1,
        nodeType: text === '&&' || text === '||' ? 'LogicalExpression' : 'BinaryExpression'
    };

/**
 * Each class is a bit of its own, so that one mask can ask for two of them, as isNamePart does.
 * Other characters stay 0.
 */
const DIGIT = 1;
const LETTER = 2;
const SPACE = 4;
const characterClasses = new Uint8Array(128);
for (let code = 0; code < 128; code++) {
    const character = String.fromCharCode(code);
    if (/[0-9]/.test(character)) characterClasses[code] = DIGIT;
    if (/[A-Za-z_]/.test(character)) characterClasses[code] = LETTER;
    if (/\s/.test(character)) characterClasses[code] = SPACE;
}

/**
 * The patterns are sticky and shared by all scanners, so lastIndex must be set before each use.
 * The document pattern steps over whole strings: in JSON({"a": ")"}) the bracket in quotes does
 * not end the document.
 */
interface JSONLiteralForm {
    opening: RegExp;
    document: RegExp;
    closing: string;
}

/** A JSON document is written json`{"a": 1}`, or JSON({"a": 1}). */
const jsonLiterals = new Map<string, JSONLiteralForm>([
    ['json', { opening: /`/y, document: /((?:[^"`]|"(?:[^"\\]|\\.)*")*)`/sy, closing: '`' }],
    ['JSON', { opening: /\s*\(/y, document: /((?:[^")]|"(?:[^"\\]|\\.)*")*)\)/sy, closing: ')' }]
]);

const ESCAPES: Record<string, string> = { n: '\n', r: '\r', t: '\t', b: '\b', f: '\f', v: '\v', 0: '\0' };

/** Reads one token after the other; the fields describe the current one. */
export class ExpressionScanner {
    kind: TokenKind = 'end';
    start = 0;
    end = 0;
    /** The sign, when the token is a punctuator. */
    punctuator: Punctuator | undefined;
    /** The value of a number, the text of a string, a name, a resource ID or a JSON document. */
    value: number | string = '';
    /** End of the token before this one. */
    previousEnd = 0;

    constructor(readonly source: string) {
        this.next();
    }

    next(): void {
        const { source } = this;
        this.previousEnd = this.end;
        let offset = this.end;
        let code = source.charCodeAt(offset);
        while (code === 32 || isSpace(code)) code = source.charCodeAt(++offset);
        // Cleared for each token, while value is not: at a sign or at the end it still holds what
        // an earlier token left, so look at kind first.
        this.punctuator = undefined;
        if (offset >= source.length) {
            // What is missing at the end is missing behind the last sign, not behind the blanks after it.
            this.kind = 'end';
            // This makes an empty range, and since end does not move, calling next() again gives
            // the same end token.
            this.start = this.end;
            return;
        }
        this.start = offset;
        const characterClass = code < 128 ? characterClasses[code]! : 0;
        if (characterClass === LETTER || code === 36 /* $ */) this.readName(offset);
        else if (characterClass === DIGIT || (code === 46 /* . */ && isDigit(source.charCodeAt(offset + 1)))) this.readNumber(offset);
        else if (code === 34 /* " */ || code === 39 /* ' */) {
            this.kind = 'string';
            this.value = this.readString(offset);
        } else this.readPunctuator(offset, code);
    }

    /** The current token as it is written, for messages. */
    get text(): string {
        return this.source.slice(this.start, this.end);
    }

    /**
     * The readers pass a range of their own, because until one of them has finished, end still
     * belongs to the token before.
     */
    fail(problem: string, start = this.start, end = this.end): never {
        throw new ExpressionSyntaxError(problem, this.source, start, end);
    }

    private readName(start: number): void {
        const { source } = this;
        let end = start + 1;
        while (isNamePart(source.charCodeAt(end))) end++;
        // Only a name of one character can be a lone "$" or the prefix T, which needs the double
        // quote directly behind it.
        if (end === start + 1) {
            if (source[start] === '$') this.fail('"$" alone is no name', start, end);
            if (source[start] === 'T' && source[end] === '"') {
                this.kind = 'text-resource';
                this.value = this.readString(end);
                return;
            }
        }
        this.kind = 'name';
        this.value = source.slice(start, end);
        this.end = end;
        const form = jsonLiterals.get(this.value);
        if (form) this.readJSONLiteral(form, start, end);
    }

    /** What stands inside is taken as it is and read when it is needed. */
    private readJSONLiteral({ opening, document, closing }: JSONLiteralForm, start: number, nameEnd: number): void {
        opening.lastIndex = nameEnd;
        // Without its opening sign the word stays the plain name that readName has already set.
        if (!opening.test(this.source)) return;
        document.lastIndex = opening.lastIndex;
        const match = document.exec(this.source);
        if (!match) this.fail(`The closing ${closing} of the JSON value is missing`, start, nameEnd);
        this.kind = 'json';
        this.value = match[1]!.trim();
        this.end = document.lastIndex;
    }

    private readNumber(start: number): void {
        const { source } = this;
        let end = start;
        let value = 0;
        while (isDigit(source.charCodeAt(end))) value = value * 10 + source.charCodeAt(end++) - 48;
        const next = source.charCodeAt(end);
        // At most 15 digits, which a double holds exactly, so adding them up loses nothing. A 0
        // with more digits behind it takes the long way, and so does ".5", where the loop read no
        // digit and stopped at the point.
        const isPlain = next !== 46 /* . */ && !isNamePart(next) && end - start < 16 && (source[start] !== '0' || end === start + 1);
        if (!isPlain) ({ value, end } = this.readLongNumber(start));
        this.kind = 'number';
        this.value = value;
        this.end = end;
    }

    /** Number forms other than a few decimal digits: as in C, and `0b` and `0o` as in JavaScript. */
    private readLongNumber(start: number): { value: number; end: number } {
        const form = /0[xX][\da-fA-F]+|0[bB][01]+|0[oO][0-7]+|(?:\d+\.?\d*|\.\d+)(?:[eE][+-]?\d+)?/y;
        form.lastIndex = start;
        const text = form.exec(this.source)?.[0] ?? '';
        let end = start + text.length;
        // The suffix counts only when the number has a point: "1.5f" is 1.5, while "15f" is
        // refused below.
        if (text.includes('.') && /[fF]/.test(this.source[end] ?? '')) end++;
        let wordEnd = end;
        while (isNamePart(this.source.charCodeAt(wordEnd))) wordEnd++;
        const isOctal = /^0\d+$/.test(text);
        // No letter or digit may follow directly: "0b12" matches as "0b1", and the 2 left over
        // makes the whole word an error. "017" is octal and gives 15, but "08" is refused.
        if (wordEnd > end || (isOctal && /[89]/.test(text)))
            this.fail(`"${this.source.slice(start, wordEnd)}" is not a number`, start, wordEnd);
        return { value: isOctal ? parseInt(text, 8) : Number(text), end };
    }

    private readString(start: number): string {
        const { source } = this;
        const quote = source[start]!;
        let text = '';
        // Start of the stretch that is not yet in text, so a string without escapes is cut out in
        // one piece.
        let copied = start + 1;
        for (let offset = copied; ; offset++) {
            const character = source[offset];
            if (character === undefined) this.fail(`The closing ${quote} of the text is missing`, start, source.length);
            if (character === quote) {
                this.end = offset + 1;
                return text + source.slice(copied, offset);
            }
            if (character !== '\\') continue;
            text += source.slice(copied, offset);
            const escape = /\\(?:x([\da-fA-F]{2})|u([\da-fA-F]{4})|u\{0*(10[\da-fA-F]{4}|[\da-fA-F]{1,5})\})/y;
            escape.lastIndex = offset;
            const match = escape.exec(source);
            if (match) text += String.fromCodePoint(parseInt(match[1] ?? match[2] ?? match[3]!, 16));
            else text += ESCAPES[source[offset + 1]!] ?? source[offset + 1] ?? '';
            copied = offset + (match ? match[0].length : 2);
            // The loop adds 1, so reading goes on at copied. A backslash at the very end leads
            // behind the source, where the missing quote is reported.
            offset = copied - 1;
        }
    }

    private readPunctuator(start: number, code: number): void {
        const { source } = this;
        const second = source.charCodeAt(start + 1);
        // Has to be asked first, since "/" is itself a sign and would pass as a division.
        if (code === 47 /* / */ && (second === 42 || second === 47)) this.failAtComment(start);
        const double = second < 128 ? punctuators[punctuatorIndex(code, second)] : undefined;
        const punctuator = double ?? (code < 128 ? punctuators[punctuatorIndex(code, 0)] : undefined);
        // Has to run before the sign is accepted: the table alone would split "===" into "==" and
        // "=", and "<>" into "<" and ">".
        if (code === 61 /* = */ || second === 61 || second === 62 /* > */) this.refuseForeignSign(start);
        if (!punctuator) {
            // Takes a whole code point, so that a character of two UTF-16 units is not cut in half
            // in the message.
            const character = String.fromCodePoint(source.codePointAt(start)!);
            this.fail(`Unexpected character "${character}"`, start, start + character.length);
        }
        this.kind = 'punctuator';
        this.punctuator = punctuator;
        this.end = start + punctuator.text.length;
    }

    private refuseForeignSign(start: number): void {
        const sign = /===|!==|<>|=(?!=)/y;
        sign.lastIndex = start;
        const [text] = sign.exec(this.source) ?? [];
        if (text) this.fail(`"${text}" can not be used here: ${FOREIGN_SIGNS[text]}`, start, sign.lastIndex);
    }

    private failAtComment(start: number): never {
        const comment = /\/\*.*?(?:\*\/|$)|\/\/[^\n]*/sy;
        comment.lastIndex = start;
        const text = comment.exec(this.source)![0];
        const isPlaceholder = /^\/\*\s*\w+\s*\*\/$/.test(text);
        const problem = isPlaceholder ? `The placeholder ${text} is not replaced` : 'An expression can not hold comments';
        this.fail(problem, start, start + text.length);
    }
}

function isSpace(code: number): boolean {
    return code < 128 ? characterClasses[code] === SPACE : /\s/.test(String.fromCharCode(code)) && !Number.isNaN(code);
}

function isDigit(code: number): boolean {
    return code >= 48 && code <= 57;
}

function isNamePart(code: number): boolean {
    return code < 128 && (characterClasses[code]! & (DIGIT | LETTER)) !== 0;
}
