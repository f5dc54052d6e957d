/** Why an expression can't be used. The message says it all; the offsets, where known, mark the place in the text. */
export class ExpressionError extends Error {
    override name = 'ExpressionError';

    constructor(
        message: string,
        readonly start?: number,
        readonly end?: number
    ) {
        super(message);
    }

    /** The same problem as seen from a text that holds the expression at an offset. */
    within(_text: string, offset: number): ExpressionError {
        const shift = (place: number | undefined) => (place === undefined ? undefined : place + offset);
        return new ExpressionError(this.message, shift(this.start), shift(this.end));
    }
}

/** The text is no expression. The message names the place. */
export class ExpressionSyntaxError extends ExpressionError {
    override name = 'ExpressionSyntaxError';

    constructor(
        private readonly problem: string,
        source: string,
        override readonly start: number,
        override readonly end: number
    ) {
        super(`${problem} (${describePlace(source, start)})`, start, end);
    }

    override within(text: string, offset: number): ExpressionSyntaxError {
        return new ExpressionSyntaxError(this.problem, text, this.start + offset, this.end + offset);
    }
}

/** A value that the expression needs was missing while it was evaluated. */
export class ExpressionEvalError extends ExpressionError {
    override name = 'ExpressionEvalError';
}

/** "column 3", or "line 2, column 3" in a text of several lines; both count from 1. */
export function describePlace(source: string, offset: number): string {
    const lines = source.slice(0, offset).split('\n');
    const column = `column ${lines.at(-1)!.length + 1}`;
    return source.includes('\n') ? `line ${lines.length}, ${column}` : column;
}
