/** An expression part of a text: the offset of its "{", and the one just after its "}". */
export interface TemplatePart {
    start: number;
    end: number;
}

/** A brace, something that is no white space, more, and a closing brace. `{}` and `{x}` are too short and stay plain text. */
const PART = /\{[^\s}][^}]+\}/g;

export function templateLiteralToExpressions(text: string): TemplatePart[] {
    // Without what follows the last brace: else each "{" there would be followed to the end of the text.
    const searched = text.slice(0, text.lastIndexOf('}') + 1);
    return Array.from(searched.matchAll(PART), ({ 0: part, index }) => ({ start: index, end: index + part.length }));
}

/** One expression that joins the plain pieces of a text and its expression parts. */
export function templateLiteralToExpression(text: string): string {
    const parts = templateLiteralToExpressions(text);
    // Two parts at the beginning are joined, not added, even when both are numbers.
    const pieces = parts[0]?.start === 0 && parts[0].end === parts[1]?.start ? ['""'] : [];
    let position = 0;
    for (const { start, end } of parts) {
        if (start > position) pieces.push(toStringLiteral(text.slice(position, start)));
        pieces.push(`(${text.slice(start + 1, end - 1)})`);
        position = end;
    }
    if (position < text.length) pieces.push(toStringLiteral(text.slice(position)));
    return pieces.join(' + ');
}

/** The text as it is written in an expression. */
export function toStringLiteral(text: string): string {
    return `"${text.replace(/["\\]/g, '\\$&').replaceAll('\n', '\\n')}"`;
}
