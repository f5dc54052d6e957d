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
}

/** The text is no expression. The message names the place. */
export class ExpressionSyntaxError extends ExpressionError {
    override name = 'ExpressionSyntaxError';

    constructor(problem: string, source: string, start: number, end: number) {
        super(`${problem} (${describePlace(source, start)})`, start, end);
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
