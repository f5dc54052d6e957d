/*
 * Turns the tokens of SCPI text into a flat list of parts by recursive descent. The reading
 * methods move a shared index over the tokens and fail once the text can no longer be right. A
 * statement is first only recognised; then its tokens are copied into the parts and its marker is
 * put behind them. An error ends the whole parse, so a caller gets a complete list or none.
 */
import { tokenizeScpi } from './scpi-tokenizer.ts';
import type { ScpiToken, ScpiTokenTag } from './scpi-tokenizer.ts';

// Built projects store these numbers.
export const SCPI_PART_STRING = 1;
export const SCPI_PART_EXPR = 2;
export const SCPI_PART_QUERY_WITH_ASSIGNMENT = 3;
export const SCPI_PART_QUERY = 4;
export const SCPI_PART_COMMAND = 5;
export const SCPI_PART_END = 6;

type Marker = typeof SCPI_PART_QUERY_WITH_ASSIGNMENT | typeof SCPI_PART_QUERY | typeof SCPI_PART_COMMAND;

export interface ScpiPart {
    tag: typeof SCPI_PART_STRING | typeof SCPI_PART_EXPR | Marker | typeof SCPI_PART_END;
    /** Text to send, an expression with its braces, or the target of an assignment. */
    value?: string;
    token: ScpiToken;
}

/**
 * Splits SCPI text of any number of commands and queries into literal text, expressions in braces, and a marker after
 * each command or query that tells whether an answer is expected and to which variable it goes.
 * Throws an error with the place of the first mistake.
 */
export function parseScpi(text: string): ScpiPart[] {
    return new ScpiParser(tokenizeScpi(text)).parse();
}

const PARAMETER_TAGS: readonly ScpiTokenTag[] = ['numeric', 'numeric_with_unit', 'string', 'binary', 'hexnum', 'input', 'mnemonic', 'channels'];

class ScpiParser {
    private readonly parts: ScpiPart[] = [];
    private index = 0;

    constructor(private readonly tokens: readonly ScpiToken[]) {}

    parse(): ScpiPart[] {
        // Goes on for as long as each line has a statement, so blank lines may stand only at the
        // end. With one between A and B, the loop stops there and B is met where the end must be.
        while (this.readLine() && this.accept('newline'));
        while (this.accept('newline'));
        // Kept now, because accepting the end moves the index behind the last token, where there
        // is nothing to read.
        const end = this.current;
        if (!this.accept('end')) this.fail();
        this.parts.push({ tag: SCPI_PART_END, token: end });
        return this.parts;
    }

    private readLine(): boolean {
        this.addSpace();
        if (!this.readStatement()) return false;
        this.addSpace();
        while (this.acceptSymbol(';')) {
            this.addSpace();
            // The result does not matter here: nothing needs to follow a semicolon, so "A;" is
            // complete.
            this.readStatement();
            this.addSpace();
        }
        return true;
    }

    /** A statement has a part in the list only once it is whole. */
    private readStatement(): boolean {
        const start = this.index;
        const marker = this.readAssignment() ?? this.readCommandOrQuery();
        if (!marker) return false;
        const first = this.tokens[start]!;
        // Leaves out the target and the equals sign, which are not to be sent: for "x =
        // MEAS:VOLT?" copying begins at MEAS.
        for (const token of this.tokens.slice(marker.textStart, this.index)) this.addToken(token);
        this.parts.push(marker.tag === SCPI_PART_QUERY_WITH_ASSIGNMENT ? { tag: marker.tag, value: first.value, token: first } : { tag: marker.tag, token: first });
        return true;
    }

    /** `target = query?`, or `target =? command`, whose answer is assigned too. */
    private readAssignment(): { tag: Marker; textStart: number } | undefined {
        const start = this.index;
        // A command can begin with the same word, so nothing is certain before the equals sign.
        // Without one, as in "VOLT 1", the index goes back and the word is read again as a header;
        // behind one, a mistake is final.
        if (this.accept('input', 'mnemonic')) {
            this.accept('space');
            if (this.acceptSymbol('=')) {
                const isCommand = this.acceptSymbol('?');
                this.accept('space');
                const textStart = this.index;
                if (!this.readHeader() || (!isCommand && !this.acceptSymbol('?'))) this.fail();
                this.readParameters();
                return { tag: SCPI_PART_QUERY_WITH_ASSIGNMENT, textStart };
            }
        }
        this.index = start;
        return undefined;
    }

    private readCommandOrQuery(): { tag: Marker; textStart: number } | undefined {
        const textStart = this.index;
        if (!this.readHeader()) return;
        const tag = this.acceptSymbol('?') ? SCPI_PART_QUERY : SCPI_PART_COMMAND;
        this.readParameters();
        return { tag, textStart };
    }

    private readHeader(): boolean {
        if (this.acceptSymbol('*')) return this.accept('mnemonic') || this.fail();
        // After a leading colon each further level must begin with a word. Without it a level can
        // be an expression alone, as in "SOUR{a}:{c}".
        const isAbsolute = this.acceptSymbol(':');
        if (isAbsolute) this.accept('space');
        // A missing word is no mistake yet, since the line may be empty or end with a semicolon.
        // Behind a colon it is one.
        if (!this.accept('mnemonic')) return isAbsolute ? this.fail() : false;
        this.skipInputs();
        while (this.acceptSymbol(':')) {
            this.accept('space');
            if (!(isAbsolute ? this.accept('mnemonic') : this.accept('input', 'mnemonic'))) this.fail();
            this.skipInputs();
        }
        return true;
    }

    private readParameters(): void {
        // Parameters need a space in front. It stays taken when none follows, and so becomes part
        // of the statement's text.
        if (!this.accept('space') || !this.readParameter()) return;
        for (;;) {
            this.accept('space');
            if (!this.acceptSymbol(',')) return;
            this.accept('space');
            if (!this.readParameter()) this.fail();
        }
    }

    private readParameter(): boolean {
        if (!this.accept(...PARAMETER_TAGS)) return false;
        this.skipInputs();
        return true;
    }

    private skipInputs(): void {
        while (this.accept('input'));
    }

    /**
     * The end token is accepted only in the last step of parse, so until then the index stays
     * within the list.
     */
    private get current(): ScpiToken {
        return this.tokens[this.index]!;
    }

    private accept(...tags: ScpiTokenTag[]): boolean {
        if (!tags.includes(this.current.tag)) return false;
        this.index++;
        return true;
    }

    private acceptSymbol(symbol: string): boolean {
        return this.current.value === symbol && this.accept('symbol');
    }

    /** A space outside of statements is sent in front of the next one. */
    private addSpace(): void {
        const token = this.current;
        if (this.accept('space')) this.addToken(token);
    }

    /**
     * Neighbouring text grows into one part, which keeps the token of its first piece. An
     * expression or a marker in between makes the next text a new part, so "CH{n}:VOLT?" gives CH,
     * {n} and :VOLT?.
     */
    private addToken(token: ScpiToken): void {
        const last = this.parts.at(-1);
        if (token.tag === 'input') this.parts.push({ tag: SCPI_PART_EXPR, value: token.value, token });
        else if (last?.tag === SCPI_PART_STRING) last.value += token.value;
        else this.parts.push({ tag: SCPI_PART_STRING, value: token.value, token });
    }

    private fail(): never {
        const { tag, line, column } = this.current;
        throw new Error(`Unexpected token "${tag}" at line ${line + 1}, column ${column + 1}`);
    }
}
