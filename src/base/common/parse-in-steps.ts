/** Characters that are parsed in one step: a millisecond or two. */
const PIECE = 1 << 18;

/**
 * Parses JSON as `JSON.parse` does, with a pause after each piece, so that a long text holds up nobody. It takes lists and records apart
 * that are longer than a piece and stand in lines with indentation, as this application writes them. All else, and whatever is wrong in a
 * text, is left to `JSON.parse`.
 */
export function* parseInSteps(text: string, piece = PIECE): Generator<void, unknown> {
    try {
        const parser = new Parser(text, piece);
        const value = yield* parser.value();
        parser.end();
        return value;
    } catch {
        return JSON.parse(text);
    }
}

const CLOSING: Record<string, string> = { '{': '}', '[': ']' };

class Parser {
    private at = 0;
    private nextPause = 0;

    constructor(
        private readonly text: string,
        private readonly piece: number
    ) {}

    *value(): Generator<void, unknown> {
        this.skipSpace();
        if (this.at > this.nextPause) {
            this.nextPause = this.at + this.piece;
            yield;
        }
        const end = this.guessEnd();
        if (end !== undefined) return this.take(end);
        return this.text[this.at] === '{' ? yield* this.record() : yield* this.list();
    }

    end(): void {
        this.skipSpace();
        if (this.at < this.text.length) throw new Error('More follows');
    }

    private *record(): Generator<void, Record<string, unknown>> {
        const record: Record<string, unknown> = {};
        for (let isFirst = true; this.goesOn('}', isFirst); isFirst = false) {
            this.skipSpace();
            const name = this.take(this.endOfText()) as string;
            // Set like any other it would be no value of the record.
            if (name === '__proto__') throw new Error('A name with a meaning');
            this.skipSpace();
            if (this.text[this.at++] !== ':') throw new Error('No value');
            record[name] = yield* this.value();
        }
        return record;
    }

    private *list(): Generator<void, unknown[]> {
        const list: unknown[] = [];
        while (this.goesOn(']', list.length === 0)) list.push(yield* this.value());
        return list;
    }

    /** Passes the bracket that opens, or the comma before the next item. False behind the one that closes. */
    private goesOn(closing: string, isFirst: boolean): boolean {
        if (isFirst) this.at++;
        this.skipSpace();
        const character = this.text[this.at];
        if (character === closing) {
            this.at++;
            return false;
        }
        if (!isFirst && this.text[this.at++] !== ',') throw new Error('No comma');
        return true;
    }

    private take(end: number): unknown {
        const value: unknown = JSON.parse(this.text.slice(this.at, end));
        this.at = end;
        return value;
    }

    private skipSpace(): void {
        while (' \n\r\t'.includes(this.text[this.at] ?? '-')) this.at++;
    }

    /**
     * Where the value ends that begins here; nothing for a list or record that is longer than a piece. These end where a line with the same
     * indentation closes them, for texts hold no lines. A wrong guess does no harm: a part of a value is no JSON.
     */
    private guessEnd(): number | undefined {
        const { text, at } = this;
        const closing = CLOSING[text[at]!];
        if (text[at] === '"') return this.endOfText();
        if (closing === undefined) return at + /[^\s,\]}]*/.exec(text.slice(at, at + 40))![0].length;
        if (text[at + 1] === closing) return at + 2;
        if (!/[\r\n]/.test(text[at + 1]!)) throw new Error('No lines with indentation');
        const indentation = /^[ \t]*/.exec(text.slice(text.lastIndexOf('\n', at) + 1))![0];
        const end = text.slice(at, at + this.piece).indexOf(`\n${indentation}${closing}`);
        return end < 0 ? undefined : at + end + indentation.length + 2;
    }

    private endOfText(): number {
        const { text } = this;
        for (let end = text.indexOf('"', this.at + 1); end >= 0; end = text.indexOf('"', end + 1)) {
            let escapes = 0;
            while (text[end - 1 - escapes] === '\\') escapes++;
            if (escapes % 2 === 0) return end + 1;
        }
        throw new Error('The text has no end');
    }
}
