/** Characters that are parsed in one step: a millisecond or two. */
const PIECE = 1 << 18;

/**
 * Parses JSON as `JSON.parse` does, with a pause after each piece, so that a long text holds up nobody. Lists and records that are longer
 * than a piece are taken apart; whatever is wrong in a text is told by `JSON.parse` itself.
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

const CODES = { space: 32, quote: 34, comma: 44, list: 91, listEnd: 93, record: 123, recordEnd: 125 };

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
        const end = this.findEnd(this.at + this.piece);
        if (end !== undefined) return this.take(end);
        return this.text[this.at] === '{' ? yield* this.record() : yield* this.list();
    }

    end(): void {
        this.skipSpace();
        if (this.at < this.text.length) throw new Error('More follows');
    }

    private *record(): Generator<void, Record<string, unknown>> {
        const record: Record<string, unknown> = {};
        let isFirst = true;
        while (this.goesOn('}', isFirst)) {
            isFirst = false;
            this.skipSpace();
            if (this.text[this.at] !== '"') throw new Error('No name');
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

    /** Where the value ends that begins here; nothing for a list or record that goes on behind the limit. */
    private findEnd(limit: number): number | undefined {
        const { text } = this;
        let depth = 0;
        for (let at = this.at; at < text.length; at++) {
            const code = text.charCodeAt(at);
            if (code === CODES.quote) at = this.endOfText(at) - 1;
            else if (code === CODES.record || code === CODES.list) {
                depth++;
                continue;
            } else if (code === CODES.recordEnd || code === CODES.listEnd) {
                if (depth === 0) return at;
                depth--;
            } else {
                if (depth === 0 && (code === CODES.comma || code <= CODES.space)) return at;
                continue;
            }
            if (depth === 0) return at + 1;
            if (at > limit) return undefined;
        }
        return text.length;
    }

    private endOfText(start = this.at): number {
        const { text } = this;
        for (let end = text.indexOf('"', start + 1); end >= 0; end = text.indexOf('"', end + 1)) {
            let escapes = 0;
            while (text[end - 1 - escapes] === '\\') escapes++;
            if (escapes % 2 === 0) return end + 1;
        }
        throw new Error('The text has no end');
    }
}
