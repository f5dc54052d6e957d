/**
 * Cuts SCPI text into tokens in one pass from left to right and closes the list with an end token.
 * The first character of a token decides how it is read; the reading method then finds where the
 * token ends, stores it and moves the shared index there. Line ends are stored in their own way,
 * because they also start a new line for the columns. Text that fits no token throws, so a caller
 * gets the whole list or none.
 */
export type ScpiTokenTag =
    | 'mnemonic'
    | 'numeric'
    | 'numeric_with_unit'
    | 'string'
    | 'binary'
    | 'hexnum'
    | 'input'
    | 'channels'
    | 'symbol'
    | 'space'
    | 'newline'
    | 'end';

/**
 * A piece of SCPI text. The position is that of the token's last character for symbols, strings, blocks and channel
 * lists, that of the opening brace for inputs, and that of the character after the token for all others.
 */
export interface ScpiToken {
    tag: ScpiTokenTag;
    value: string;
    offset: number;
    /** Counted from 0, as the column. */
    line: number;
    column: number;
}

/**
 * An at sign or closing bracket becomes a symbol only outside of a channel list. The parser
 * accepts neither, so its error names the symbol.
 */
const SYMBOLS = '=*:?,;@)';

/** Damaged project files may hold anything in the place of a text. */
export function tokenizeScpi(text: string): ScpiToken[] {
    return new ScpiTokenizer(String(text)).tokenize();
}

class ScpiTokenizer {
    private readonly tokens: ScpiToken[] = [];
    /** Where the next token begins. */
    private index = 0;
    private line = 0;
    /**
     * Offset at which the current line begins; a column is an offset less this one.
     */
    private lineStart = 0;

    constructor(private readonly text: string) {}

    tokenize(): ScpiToken[] {
        // Each call must move the index on or throw, or this loop would not end.
        while (this.index < this.text.length) this.readToken(this.text[this.index]!);
        this.add('end', this.index, this.index);
        return this.tokens;
    }

    private readToken(first: string): void {
        const start = this.index;
        if (/[0-9+.-]/.test(first)) this.readNumber();
        else if (/[A-Za-z]/.test(first)) this.addWithPositionAfter('mnemonic', this.skip(/\w*/y, start));
        else if (first === '"' || first === "'") this.readString(first);
        else if (first === '#') this.readBlock();
        else if (first === '{') this.add('input', this.find('}', 'input spec') + 1, start);
        else if (first === '(') this.readChannels();
        else if (first === ' ' || first === '\t') this.addWithPositionAfter('space', this.skip(/[ \t]*/y, start), ' ');
        else if (first === '\n' || first === '\r') this.readNewline(first);
        else if (SYMBOLS.includes(first)) this.add('symbol', start + 1, start);
        else this.failAt(start);
    }

    private readNumber(): void {
        const start = this.index;
        let end = this.skip(/[+-]?[0-9]*/y, start);
        if (end === this.text.length && end === start + 1 && /[+-]/.test(this.text[start]!)) this.failAtEnd('integer part of numeric');
        // A point needs a digit behind it but none in front: ".5" passes with an empty integer
        // part, "1." fails.
        if (this.text[end] === '.') end = this.skipDigits(end + 1, 'fraction');
        // An E directly behind the number is read as an exponent, not as the start of a unit. It
        // takes no sign, so "1e-3" fails at the minus.
        if (/^[eE]$/.test(this.text.charAt(end))) end = this.skipDigits(end + 1, 'exponent');
        // One space may stand before the unit, so "10 mV" is a single token of five characters. A
        // space without letters is taken too, and the tag is then the one with a unit.
        const unitEnd = this.skip(/(?:[A-Za-z ][A-Za-z]*)?/y, end);
        this.addWithPositionAfter(unitEnd > end ? 'numeric_with_unit' : 'numeric', unitEnd);
    }

    /** At least one digit must stand there. */
    private skipDigits(from: number, part: string): number {
        if (from === this.text.length) this.failAtEnd(`${part} part of numeric`);
        const end = this.skip(/[0-9]*/y, from);
        return end > from ? end : this.failAt(from, ` in ${part}`);
    }

    private readString(quote: string): void {
        // The search for the closing quote goes on behind both quotes of a pair. In "a"" the pair
        // uses up the last quote, so no end is found and it fails.
        let end = this.find(quote, 'string');
        // A doubled quote belongs to the string.
        while (this.text[end + 1] === quote) end = this.find(quote, 'string', end + 2);
        this.add('string', end + 1, end);
    }

    /** "#", the number of digits of the length, the length, and that many characters; or "#H" and a hexadecimal number. */
    private readBlock(): void {
        const start = this.index;
        if (this.text[start + 1] === 'H') return this.addWithPositionAfter('hexnum', this.skip(/[0-9A-Fa-f]*/y, start + 2));
        const digits = this.readBlockDigit(start + 1);
        if (digits === 0) this.failAt(start + 1, ' in arbitrary binary data');
        // With "#210" the two digits give 0 * 10 + 1 = 1 and then 1 * 10 + 0 = 10, so the token
        // has 2 + 2 + 10 = 14 characters. Semicolons and line ends among those ten separate
        // nothing.
        let length = 0;
        for (let index = 0; index < digits; index++) length = length * 10 + this.readBlockDigit(start + 2 + index);
        const end = start + 2 + digits + length;
        if (end > this.text.length) this.failAtEnd('binary');
        this.add('binary', end, end - 1);
    }

    private readBlockDigit(index: number): number {
        if (index >= this.text.length) this.failAtEnd('binary');
        return /[0-9]/.test(this.text[index]!) ? Number(this.text[index]) : this.failAt(index, ' in arbitrary binary data');
    }

    private readChannels(): void {
        const next = this.index + 1;
        // At the end of the text this check is passed over, so that the search below reports the
        // missing end.
        if (next < this.text.length && this.text[next] !== '@') this.failAt(next, ' in channels');
        const end = this.find(')', 'channels');
        this.add('channels', end + 1, end);
    }

    private readNewline(first: string): void {
        const after = this.index + 1;
        const end = first === '\r' && this.text[after] === '\n' ? after + 1 : after;
        // The value is the same for all kinds of line end. The offset is behind the first
        // character, but the column is that of the first character itself.
        this.tokens.push({ tag: 'newline', value: '\n', offset: after, line: this.line, column: this.index - this.lineStart });
        this.index = this.lineStart = end;
        this.line++;
    }

    private addWithPositionAfter(tag: ScpiTokenTag, end: number, value?: string): void {
        this.add(tag, end, end, value);
    }

    /**
     * The next token begins at the end given here, while the position is only what this token
     * reports: a string at offsets 8 to 10 has the end 11 and the position 10.
     */
    private add(tag: ScpiTokenTag, end: number, position: number, value = this.text.slice(this.index, end)): void {
        this.tokens.push({ tag, value, offset: position, line: this.line, column: position - this.lineStart });
        this.index = end;
    }

    /**
     * The patterns are sticky, so a match begins exactly at the given offset and lastIndex is its
     * end. A failed match would reset lastIndex to 0 and send the tokenizer back, so each pattern
     * must be able to match nothing.
     */
    private skip(pattern: RegExp, from: number): number {
        pattern.lastIndex = from;
        pattern.test(this.text);
        return pattern.lastIndex;
    }

    /**
     * By default the search starts behind the opening character, or a quote would find itself.
     */
    private find(character: string, what: string, from = this.index + 1): number {
        const found = this.text.indexOf(character, from);
        return found < 0 ? this.failAtEnd(what) : found;
    }

    private failAt(index: number, where = ''): never {
        throw new Error(`Unexpected "${this.text[index]}"${where} at line ${this.line + 1}, column ${index - this.lineStart + 1}`);
    }

    private failAtEnd(what: string): never {
        throw new Error(`Unexpected end of input while parsing ${what}`);
    }
}
